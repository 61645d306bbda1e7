// The players and the ball as they are seen. They stand on the court's picture, in its points.
#pragma once

#include <memory>
#include <string>

#include "engine/sprites/skeleton.h"
#include "engine/sprites/sprite.h"
#include "foundation/effects/effect.h"
#include "match/court/ball.h"
#include "match/court/player.h"

namespace court {

// Somebody or something on the floor: a shadow, and above it what is lifted by its height.
class Figure : public Node {
public:
    Figure();
    Node& shadow;
    Node& spr;

protected:
    void stand(const Actor& actor, double between); // of the latest two steps, 0 to 1
    double lifted = 0;                              // the height that it has now
};

class PlayerFigure : public Figure {
public:
    PlayerFigure(const Player& player, std::shared_ptr<Skeleton> figure);
    void follow(const Ball& ball, double between, double seconds); // of match time, since the last frame

    const Player& player;
    Effect& aura;

    void showBall(bool inHand);
    Vec2 hand() const; // where the ball lies in it, on the court's picture
    Facing facing() const { return side; }

private:
    void startClip(const Ball& ball);
    void run(double seconds);

    Skeleton& skeleton;
    int clip = 0; // which of his clips it plays
    std::string clipName;
    Facing side;
    double shownTime = 0;
    double speed = 0; // court units in a second, without jerks
    // The clip before flows into this one.
    std::string lastClip;
    double lastProgress = 0, fading = 0;
    bool hasBall = false;
};

// It flies from hand to hand and into the basket. In a hand it is part of the player's figure.
class BallFigure : public Figure {
public:
    BallFigure();
    void follow(const Ball& ball, PlayerFigure* holder, double between, double seconds);
    Vec2 seen() const { return seenAt; } // its middle, on the court's picture; in a hand, too

private:
    Vec2 placeOfFree(const Ball& ball, double between);

    Node& picture;
    const PlayerFigure* holder = nullptr;
    Facing side;         // of the holder: when he turns, the ball changes its hand
    Vec2 seenAt, astray; // from where it really is
    double straying = 0, strayTime = 1;
};

}
