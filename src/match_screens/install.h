// Matches, and the screens around them. Called once, when the game starts.
#pragma once

namespace match_screens {
void install();
}
