// JSON in which a text that begins with "$" stands for a value of the moment: in the server's files $now, the
// time in seconds, and $now-86400 a day earlier; in the reply to a login $port, where the server listens, and
// $token, a new one for it.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "core/value.h"

namespace server {

// All files of a folder, by their names without ".json". Throws std::runtime_error, with the file's name.
Value readFolder(const std::string& folder);

using Moment = std::function<Value(std::string_view name)>; // gives what stands behind the "$"
Value fill(const Value& pattern, const Moment& moment);

// "role_info_vec.2.energy": fields by their names, items by their numbers. "" is the whole.
Value part(Value whole, std::string_view path);

}
