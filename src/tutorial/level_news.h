// What a new level opens: the popup that celebrates the level tells it when the user closes it. If he leaves
// the popup by another way, he hears of it as soon as he is in the town.
#pragma once

namespace LevelNews {

void expect(int oldLevel, int newLevel); // the popup has opened
void tell(int oldLevel, int newLevel);   // it is closed
bool tellMissed(); // of all popups that were left otherwise; false when there is nothing
void forget();     // another user plays

}
