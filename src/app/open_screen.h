// The short way to any screen, for who wants to look at it: ./run --open NAME.
#pragma once

#include <string_view>

#include "core/value.h"

namespace app {

// These run frames until the screen is there. When it doesn't come, they throw std::runtime_error with what
// the user has been told instead.
void enterTown(); // from the login
// A scene by its name or number, with one or two arguments, or a popup by its name. Without an argument it is
// entered as users do, and shows what they see.
void openScreen(std::string_view name, const Value& first = {}, const Value& second = {});

}
