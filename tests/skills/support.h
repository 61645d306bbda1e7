// Tactics, and their training on the server.
#pragma once

#include "modes/support.h"
#include "server/handlers.h"

class TrainingTest : public ModeTest {
protected:
    // The second one is in training from the start.
    static constexpr int strongInside = 101, outsideShot = 102;

    void endTraining()
    {
        const auto user = server.user("1");
        server::handle(user->world, "1", "tactics.TacticsStudyCancelReq", {{"tactics_id", outsideShot}});
        user->give(403001, 5);
    }
    static void tapTactic(int tactic)
    {
        tapOn((tactic < 200 ? "Tactic_Button_" : "Tactic_Button_0") + std::to_string(tactic % 100));
    }
};
