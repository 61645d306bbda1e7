// One range of numbers names everything that can be a price or a reward. The client knows the same ones.
#pragma once

#include "foundation/data/thing_ids.h"

namespace server {
namespace id = thing_ids;
}
