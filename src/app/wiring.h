// Connects the folders: fills the calls that lower ones need of upper ones, and registers the screens.
#pragma once

#include <string>

namespace app {

void install(const std::string& server, int port); // after the stage has been opened

}
