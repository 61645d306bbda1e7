// Passwords, kept apart from everything else and readable by the user only: by the desktop's secret service
// where there is one, else in an encrypted file.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace credentials {

// A keyring may be locked when the game next starts. What mustn't be out of reach then is kept in the
// encrypted file, wherever there is a keyring.
enum class Keeper { keyring, file };

std::optional<std::string> get(std::string_view key, Keeper keeper = Keeper::keyring);
bool set(std::string_view key, std::string_view secret, Keeper keeper = Keeper::keyring);
bool remove(std::string_view key);

// For tests: asks no secret service, and keeps the file's key in this folder instead of the user's own.
void useFileOnly(std::string_view keyFolder);

}
