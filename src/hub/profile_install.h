// The help and the user's profile. Called by the town's install().
#pragma once

namespace hub {
void installProfile();
}
