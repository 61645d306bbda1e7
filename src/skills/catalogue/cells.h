// The catalogue's entries as they stand in its grid. Tapping one opens its card.
#pragma once

#include <memory>

#include "engine/image.h"
#include "engine/widget.h"
#include "skills/catalogue/entries.h"

namespace catalogue {

std::shared_ptr<Widget> makeCell(Page page, const Value& id);

}
