// The shops and what belongs to them. Called once, when the game starts.
#pragma once

namespace shop {
void install();
}
