// The modes in which the user fights. Called once, when the game starts.
#pragma once

namespace modes {
void install();
}
