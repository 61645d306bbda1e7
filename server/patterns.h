// The server's files: JSON in which a text that begins with "$" stands for a value of the moment.
// $request.FIELD is from the request, $now the time in seconds, $seed a new number for a match, $token a new
// login token, $port where the server listens.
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
