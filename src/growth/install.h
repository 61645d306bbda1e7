// The roster and what makes players better. Called once, when the game starts.
#pragma once

namespace growth {
void install();
}
