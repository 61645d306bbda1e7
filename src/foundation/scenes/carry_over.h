// What the user has done on a screen is taken over by the one that is made anew in its place.
#pragma once

class Node;

// The tabs that he had chosen, what he had typed, where he had scrolled, and what Screen::takeOver knows of.
void carryOver(const Node& old, Node& made);
