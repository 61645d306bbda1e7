// The lineup before a match: who plays and how tired he is, the tactics, the team's power and its salaries.
//
// Modes open it and say how their match begins. It stays open meanwhile, so that the user can try again when
// that has failed:
//
//     TeamSettingLayer::open([this] { beginMatch(); }, kept::innerTrialTeam);
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/widgets/text_label.h"
#include "foundation/screens/basic_layer.h"
#include "foundation/user/kept.h"
#include "lineup/player_place.h"

class TeamSettingLayer : public BasicLayer {
public:
    // Over the running scene, once the server has told of players, lineups and items anew.
    static void open(std::function<void()> start = {}, std::string_view teamType = kept::attackTeam);

    // Without `start` the user only looks after his lineup.
    explicit TeamSettingLayer(std::function<void()> start = {}, std::string_view teamType = kept::attackTeam);

    void oneKeyPower(); // shows all players fresh
    void onEnter() override;

private:
    void showPlayers();
    void showTactics();
    void showSalaries();
    void showOutPlayers(Widget& refillButton);

    void startMatch();
    void raiseSalaryCap();
    void refill();
    void changePlayers();
    void changeTactics();
    void teach();

    const std::function<void()> start;
    const std::string teamType;
    Widget &startButton, &changeButton;
    TextLabel& salaryFigures;
    double salaries = 0, salaryCap = 0;
    std::vector<PlayerPlace> places;
};
