// What the user sees while packages are fetched: a bar that fills, and a ball that runs ahead of it.
#pragma once

#include "engine/sprites/sprite.h"
#include "engine/stage/stage.h"
#include "engine/texts/label.h"

class UpdateScreen : public Scene {
public:
    UpdateScreen();
    void show(int done, int all); // packages

private:
    std::shared_ptr<ClipNode> unfilled; // hides the bar where it isn't filled yet
    std::shared_ptr<Node> ball;
    std::shared_ptr<Label> percentage;
};
