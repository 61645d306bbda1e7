// The drink factory's screens.
#pragma once

namespace factory {
void install();
}
