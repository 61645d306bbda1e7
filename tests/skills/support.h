// Tactics, and their training on the server.
#pragma once

#include "modes/support.h"
#include "server/few_tactics.h"
#include "server/handlers.h"

// Starts each test with outsideShot in training by five players, set directly in the server's
// data. A test that needs the camp idle calls endTraining() before the client fetches anything,
// because that too changes the server alone.
class TrainingTest : public ModeTest {
protected:
    static constexpr int strongInside = 101, outsideShot = 102;

    TrainingTest() // the second one is in training
    {
        const auto user = server.user("1");
        knowFewTactics(*user);
        const Value trainees = Value::list({100152, 100205, 100006, 100012, 100194});
        for (const Value& player : trainees)
            user->role(player.integer()).set("role_status", "kUpdateTastics");
        const Value tactic
            = server::find(user->list("tactics", "tactics_info_vec"), "tactics_id", outsideShot);
        tactic.set("train_player_vec", trainees);
        tactic.set("begin_time", user->now());
    }

    void endTraining()
    {
        const auto user = server.user("1");
        server::handle(user->world, "1", "tactics.TacticsStudyCancelReq", {{"tactics_id", outsideShot}});
        user->give(403001, 5);
    }
    static void tapTactic(int tactic)
    {
        // The second series has a zero in its names: 102 becomes Tactic_Button_2, while 202
        // becomes Tactic_Button_02.
        tapOn((tactic < 200 ? "Tactic_Button_" : "Tactic_Button_0") + std::to_string(tactic % 100));
    }
};
