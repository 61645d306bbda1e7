// Connects the tutorial with the folders below, which ask for it. The game calls this once, when it starts.
#pragma once

namespace tutorial {
void install();
}
