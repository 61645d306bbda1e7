// The energy drinks that the user pays with wherever energy is asked for.
#pragma once

#include "server/user.h"

namespace server {

// Takes as many as cover that energy, the largest first, and answers how many of each size: a list of
// {item_template_id, item_count}. Refuses when he hasn't got so many.
Value payEnergy(const User& user, double energy);

}
