// The all-star challenge: the user's team against the all-stars of the east or of the west, at three
// difficulties.
#pragma once

#include <array>
#include <vector>

#include "engine/widgets/widget.h"
#include "foundation/screens/basic_layer.h"
#include "foundation/screens/basic_scene.h"

class EastWestScene : public BasicScene {
public:
    EastWestScene(); // as the server has told of the open stages

    bool showAnew() override;

private:
    enum Page { sides, warning, difficulties, starStore };

    void show(Page page);
    void addCells();
    void showOpen();
    void chooseAt(Vec2 point);
    void chooseSide(int firstStage);
    void choose(int difficulty);
    void showDrops();
    void showBeaten();
    void openLineup();

    int stage() const { return firstStage + chosen - 1; }

    const std::array<BasicLayer*, 4> pages;
    std::vector<Widget*> cells; // one for each difficulty
    int open = 0;               // so many of them can be chosen, on either side
    int firstStage = 0, chosen = 1;
};
