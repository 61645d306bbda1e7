// The older screen for the training of tactics, which nothing in the game opens: the user chooses a player
// for each position from a list, and the screen counts down until the training is over.
#pragma once

#include <array>
#include <memory>
#include <vector>

#include "core/value.h"
#include "foundation/screens/basic_layer.h"
#include "skills/tactics/tactics_list.h"

class OldTacticsLayer : public BasicLayer {
public:
    OldTacticsLayer();

    void onEnter() override;
    void updateUI(std::string_view event, const Value& data) override;
    void updateTime() override;
    void takeOver(const Screen& before) override;

private:
    static constexpr std::size_t positions = 5; // C, PF, SF, SG, PG

    struct Candidate {
        int player;
        Widget* button;
    };

    void close();
    void showTints();

    void showUpgrade();
    void showBonuses();
    void showState();
    void showTime();
    void showPlayer();
    void showMarks();
    void showTrain();

    void choose(int player);
    void toggle();
    void finish(const Value& tactic);

    TacticsList& list;
    const std::shared_ptr<Widget> panel;
    int chosen = 0;                        // the tactic
    std::array<int, positions> assigned{}; // players by id, 0 on an empty position
    std::size_t selected = 0;              // the position
    std::vector<Candidate> candidates;
    bool isRunning = false; // the chosen tactic is trained
    int pause = 0;          // seconds until the server is asked again to finish a training
};
