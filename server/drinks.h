// The energy drinks that the user pays with wherever energy is asked for.
#pragma once

#include "server/user.h"

namespace server {

// Takes as many as that needs (foundation/data/sports_drinks.h), and answers how many of each size: a list of
// {item_template_id, item_count}. Refuses when he hasn't got them.
Value payEnergy(const User& user, double energy);

}
