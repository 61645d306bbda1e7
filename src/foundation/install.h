// Connects the foundation with what lies below it. The game calls this once, after its files have been found.
#pragma once

namespace foundation {
void install();
}
