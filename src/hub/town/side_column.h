// The round buttons below the user's panel, one below the other.
#pragma once

#include <memory>
#include <vector>

#include "engine/stage/node.h"

class SideColumn {
public:
    void add(Node& button);    // at the lower end
    void remove(Node& button); // takes it off the screen, and those below it move up

private:
    void lineUp() const;

    std::vector<std::weak_ptr<Node>> buttons; // whoever went without a word leaves an empty place
};
