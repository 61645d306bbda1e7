// The desktop's keyring, as far as passwords need it. Every call answers within a short time: where no
// keyring answers, or it is locked, the game goes on without it.
#pragma once

#include <optional>
#include <string>

namespace secretService {

bool isAvailable();
std::optional<std::string> get(const std::string& key);
bool set(const std::string& key, const std::string& secret);
bool remove(const std::string& key); // true also when it held no such key

}
