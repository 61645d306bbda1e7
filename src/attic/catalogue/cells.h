// The catalogue's entries as they stand in its grid. Tapping one opens its card.
#pragma once

#include <memory>

#include "attic/catalogue/entries.h"
#include "engine/widgets/image.h"
#include "engine/widgets/widget.h"

namespace catalogue {

std::shared_ptr<Widget> makeCell(Page page, const Value& id);

}
