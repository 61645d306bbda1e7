// Texts of which one goes on where the other ends.
#pragma once

#include "engine/stage/node.h"

// Both stand in the same parent. Once the first has its words, the next one follows it on its line.
inline void follow(const Node& first, Node& next, double gap = 5)
{
    next.setPosition(first.box().right() + gap + next.size().width * next.anchor().x, next.position().y);
}
