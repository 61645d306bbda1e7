// What the user has done on a screen is taken over by the one that is made anew in its place.
#pragma once

class Node;

// The tabs that he had chosen, what he had typed, and where he had scrolled.
void carryOver(const Node& old, const Node& made);
