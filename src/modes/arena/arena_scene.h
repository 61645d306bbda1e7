// The arena: three rivals whom the user may challenge for their ranks, and the lineup that defends his own.
#pragma once

#include <string_view>

#include "foundation/screens/basic_layer.h"
#include "foundation/screens/basic_scene.h"
#include "modes/arena/tries.h"

class ArenaScene : public BasicScene {
public:
    ArenaScene(); // as the server has just told of the arena

    void updateUI(std::string_view event, const Value& data) override;
    bool showAnew() override;
    void onEnter() override;

private:
    void showArena();
    void takeTries();
    void showRivals(const Value& entries); // each {rank, user_info}
    void openRanking();
    Value rival(int place) const; // counted from 1; nothing where nobody is shown
    void challenge(const Value& entry);
    void lookUp(const Value& entry);
    void replay(const Value& report);

    void openHonourShop();

    BasicLayer& layer;
    arena::Tries tries;
    Widget& challengeButton; // of the first rival: the tutorial points at it
    Value rivals = Value::list(), lookedUp;
};
