// Connects the folders: fills the calls that lower ones need of upper ones, and registers the screens.
#pragma once

#include <string>

namespace app {

// These come after the stage has been opened. Without a table that the game needs, it only says so and ends.
void start();                                    // as on a phone: update, logo, login
void start(const std::string& server, int port); // at the login, with one server to choose from

}
