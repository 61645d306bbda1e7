// The methods of the native classes that a desktop build answers by itself.
#pragma once

#include <map>
#include <string>

#include "core/bridge.h"

namespace bridge {

// By class and method, joined by a dot.
std::map<std::string, Method, std::less<>> ownMethods();

}
