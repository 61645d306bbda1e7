// Screens that came before the present ones, drafts, and what was never opened. No button of the game leads
// to them; ./run --open shows them by the names that they are registered by.
#pragma once

namespace attic {
void install();
}
