// The club's home as the game opens: the star player on the floor, the roster, the settings.
#pragma once

#include "engine/skeleton.h"
#include "engine/stage.h"
#include "engine/widget.h"

class FirstScene : public Scene {
public:
    FirstScene();

private:
    void showFigure();
    void playOnce(std::string_view clip);
    void rename();
    void switchMusic(bool on);

    std::shared_ptr<Widget> layout;
    Skeleton* figure = nullptr; // a child of the layout
};
