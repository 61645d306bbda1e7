// Checks the files that updates have brought, before the game relies on them.
#pragma once

#include "startup/update/hot_update.h"

namespace verification {

// When some are missing or damaged they will be fetched anew, and an alert follows that offers to do so at
// once.
bool isPassed(const assetsDownLoad::Fetched& fetched);

}
