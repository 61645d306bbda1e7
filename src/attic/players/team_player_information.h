// The older screen of one of the user's players, with all that there is of him on a single page. No button of
// the game leads to it any more, only the screens that it opens lead back:
//
//     SceneManager::openLayer("TeamPlayerInformation", {{"id", player}}, answer, z);
//
// It answers as TeamPlayerInfo does, which also follows it when equipment or skill have been changed.
#pragma once

#include "players/player_detail.h"

class TeamPlayerInformation : public PlayerDetail {
public:
    TeamPlayerInformation(const Value& argument, SceneManager::Answer roster);

private:
    void showWhoHeIs();
    void showEnergy();
    void showTalents();

    void wireButtons();
    void openTalent(int place);
    void updateTianfuLevel(const Value& news);
    void openSources();

    void showStarHint() override;
    void teachTalents() override;
};
