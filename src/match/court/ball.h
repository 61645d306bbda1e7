// The ball: held, flying, bouncing. When a shot comes down to the rim it does what the report says of this
// turn.
#pragma once

#include "match/court/actor.h"

namespace court {

class Match;
class Player;

inline constexpr double BALL_DRIBBLE_HEIGHT = 40;
inline constexpr double BALL_DISTANCE_STEAL = 3 * BOUNDING_RADIUS;
inline constexpr double DISTANCE_TO_PICK = 60;
inline constexpr double DISTANCE_TO_PICK_REBOUND = 1.75 * DISTANCE_TO_PICK;

class Ball : public Actor {
public:
    explicit Ball(Match& ownMatch)
        : match(ownMatch)
    {
    }

    void update(double seconds);
    void beCapped(Player& blocker);

    Player* owner = nullptr;
    Player* lastOwner = nullptr;   // his team attacks
    Player* receiver = nullptr;    // of a pass in flight
    Player* tmpReceiver = nullptr; // of a pass that is still in the hand
    double passProtectedTime = 0;  // since the last pass
    double passTime = 0;           // that it takes
    bool rebounced = false;        // this shot has come off the rim
    bool shooting = false;
    bool dunk = false; // this shot is one

    Vec2 serverPoint; // the throw-in
    int serverPosition = 0, serverReceiverPosition = 0;

    // Until it is at rim height on the way down; negative when it won't be.
    double time2Fall2BasketLine = 0;

    // --- for scripts and tools
    bool hasOwner() const { return owner != nullptr; }
    void setOwner(Player* player) { owner = player; }
    bool chechOutOfField(); // whether its last step crossed a line; the throw-in there is prepared

private:
    void carry();
    void fly();
    bool fallsThroughRim() const;
    void score();
    void rebound();
    void leaveCourt();
    void dribble();
    void touchFloor();

    Match& match;
};

}
