// What new levels open: the popup that celebrates a level tells it when the user closes it. Levels that he
// has jumped over, or whose popup he has left otherwise, follow when he knows of all else.
#pragma once

#include "foundation/screens/heights.h"

namespace LevelNews {

void expect(int oldLevel, int newLevel); // the popup has opened
void tell(int oldLevel, int newLevel);   // it is closed
void goOn(int z = heights::popup);       // something has been explained: tells what is next, if anything is
void forget();                           // another user plays

}
