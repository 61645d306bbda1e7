// A small game that was begun and never finished: two circles go round a piece of equipment. It stands on a
// scene of its own, which every way out leaves again. The game never opens it; ./run --open
// TinyGameStartLayer does.
#pragma once

#include <memory>

#include "core/value.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/basic_layer.h"

enum class TinyGameKind { equip = 1, skill }; // there is no game for skills yet

class TinyGameStartLayer : public BasicLayer {
public:
    // Opens the scene for it. The argument is the kind of game.
    static std::shared_ptr<Node> create(const Value& kind, const SceneManager::Answer& answer);

    explicit TinyGameStartLayer(TinyGameKind kind);
    bool showAnew() override { return true; } // it tells nothing of the user, and has a scene of its own
};

class EquipTinyGame : public BasicLayer {
public:
    EquipTinyGame();

private:
    void placeCircles();

    Widget &greenCircle, &bigCircle;
    const Vec2 circleCenter;
    const double circleRadius;
};

class TinyGameEndLayer : public BasicLayer {
public:
    TinyGameEndLayer();
};
