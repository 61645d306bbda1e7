// The way into the game. Called once, when it starts.
#pragma once

namespace startup {
void install();
}
