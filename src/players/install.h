#pragma once

namespace players {
void install(); // registers the screens of single players, when the game starts
}
