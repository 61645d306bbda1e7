// What users call themselves, their guilds and their accounts: others load and read it.
#pragma once

#include <string>
#include <string_view>

namespace server {

// Nothing in it begins a new line or is no character at all.
bool isOneLine(std::string_view text);

// Refuses a name that is empty, has several lines or is longer than so many Chinese characters.
void checkName(const std::string& name, std::size_t longest);

}
