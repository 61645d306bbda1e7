// The club's home: the star player on the floor, the roster, the settings.
#pragma once

#include "engine/skeleton.h"
#include "foundation/basic_layer.h"
#include "foundation/basic_scene.h"

class ClubScene : public BasicScene {
public:
    ClubScene();

private:
    void showFigure();
    void playOnce(std::string_view clip);
    void rename();

    BasicLayer* layout;         // a child
    Skeleton* figure = nullptr; // a child of the layout
};
