// The notation of the lists that the update server hands out, which reads like this:
//
//     checkAsset = {{path = "ui/ball.png", check = "0cc1…", len = 3052}, {path = "a.txt"}}
//     global_data.game_servers = {{{name = "一区", port = 7100, isDefault = true}}}
//
// It is data and nothing else: nothing in it is ever carried out.
#pragma once

#include <string_view>

#include "core/value.h"

namespace table_text {

// What the text sets, by the names in front of the "=". Lists whose items have names are records; an item
// without a name among them stands under its number. Throws std::runtime_error, with the line.
Value read(std::string_view text);

}
