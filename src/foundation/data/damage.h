// What the game lacks of its design tables.
#pragma once

namespace global_data {

// Whether a table is damaged, or missing though screens read it. True only once after each loading, for
// whoever tells the user: the game goes on without it.
bool takeDamage();

}
