// The accounts, the login and a new user's first steps.
#pragma once

namespace startup {
void installLogin(); // called once, when the game starts
}
