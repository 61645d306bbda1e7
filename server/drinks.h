// The energy drinks that the user pays with wherever energy is asked for.
#pragma once

#include "server/user.h"

namespace server {

// One of his players, who is about to drink. Who is in tactics training drinks nothing.
Value thirstyRole(const User& user, int player);

// Takes as many as cover that energy, the largest first, and answers how many of each size: a list of
// {item_template_id, item_count}. Refuses when he hasn't got so many.
Value payEnergy(const User& user, double energy);

}
