// Keeps passwords so that nobody can read them, not even whoever gets hold of the world's file.
#pragma once

#include <string>

namespace server::passwords {

std::string lock(const std::string& password); // what to keep in its place
bool opens(const std::string& lock, const std::string& password);

}
