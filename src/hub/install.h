// The town. Called once, when the game starts.
#pragma once

namespace hub {
void install();
}
