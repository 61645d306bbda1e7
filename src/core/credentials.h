// Secrets, kept apart from everything else in an encrypted file that only the user can read: passwords, login
// tokens, and the orders that he has paid for.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace credentials {

std::optional<std::string> get(std::string_view key);
// On disk when they return; false when that failed, and then nothing has changed.
bool set(std::string_view key, std::string_view secret);
bool setAll(const std::vector<std::pair<std::string, std::string>>& secrets);
bool remove(std::string_view key);

// Those that begin so, in the order in which they were first set.
std::vector<std::string> keys(std::string_view beginning);

// Whether nothing that was saved could be read, since its file or key is damaged. Says so once, to whoever
// tells the user.
bool takeLoss();

// For tests and short visits: asks no keyring, and keeps the file's key in this folder instead of the user's
// own.
void useFileOnly(std::string_view keyFolder);

}
