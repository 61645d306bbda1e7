// The catalogue's entries as they stand in its grid. Tapping one opens its card.
#pragma once

#include <memory>

#include "attic/catalogue/entries.h"
#include "engine/image.h"
#include "engine/widget.h"

namespace catalogue {

std::shared_ptr<Widget> makeCell(Page page, const Value& id);

}
