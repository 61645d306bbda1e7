// Small things that outlive a run: accounts, login state, a pending payment. Passwords belong in
// core/credentials.h.
#pragma once

#include <string_view>

#include "core/value.h"

namespace store {

// A text, number or truth value, or nothing when the key was never set: get("login_user_count").number(),
// get("user_1_userName").text().
Value get(std::string_view key);

// On disk when the call returns; false when that failed. Setting nothing removes the key.
bool set(std::string_view key, const Value& value);

}
