// Small things that outlive a run: accounts, login state, a pending payment. Passwords belong in
// core/credentials.h.
#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "core/value.h"

namespace store {

// A text, number or truth value, or nothing when the key was never set: get("login_user_count").number(),
// get("user_1_userName").text().
Value get(std::string_view key);

// On disk when the call returns. False when that failed: the value then holds for this run only. Setting
// nothing removes the key.
bool set(std::string_view key, const Value& value);
// All of them, or none at all when it answers false.
using Entries = std::vector<std::pair<std::string, Value>>;
bool setAll(const Entries& changed);

// When the file was damaged, everything has started anew. The old one was kept under this name, which is
// given once, to whoever tells the user; "" when all is well.
std::string takeDamagedFile();

}
