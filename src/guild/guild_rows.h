// Lists of guilds that a user can join. Some take whoever has the level, others decide on applications.
#pragma once

#include "core/value.h"
#include "engine/widgets/scroll_view.h"

namespace guild {
void showGuilds(ScrollView& list, const Value& briefs);
}
