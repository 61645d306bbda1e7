// The names that users give themselves and their guilds. Client and server clean them alike.
#pragma once

#include <string>
#include <string_view>

namespace names {

// Of any kind: else two names could look the same, or one like none.
std::string withoutBlanks(std::string_view name);

}
