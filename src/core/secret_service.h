// The desktop's keyring, in which earlier versions kept passwords.
#pragma once

#include <functional>
#include <string>

namespace secretService {

// Hands over what an open keyring holds of this game's, and deletes there what has been taken. Answers
// whether that was all. A locked keyring is left alone: the user is never asked to open it, nor waited for.
using Take = std::function<bool(const std::string& key, const std::string& secret)>;
bool moveOut(const Take& take);

}
