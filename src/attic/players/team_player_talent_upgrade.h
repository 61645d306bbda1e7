// The older popup that raises a player's talent for gold; its arrows lead to his other talents:
//
//     SceneManager::openLayer("TeamPlayerTalentUpgrade", {{"id", player}, {"place", 1}}, answer);
//
// It answers "raised", or "renewed" when all players have been asked for anew.
#pragma once

#include "engine/widgets/widget.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/basic_layer.h"

class TeamPlayerTalentUpgrade : public BasicLayer {
public:
    TeamPlayerTalentUpgrade(const Value& argument, SceneManager::Answer answer);
    void updateUI(std::string_view event, const Value& data) override;

private:
    Value talent() const;
    bool isComplete() const; // it can't rise any more
    bool canPay() const;

    void setData();
    void showCost();
    void showNeeds();

    void press();
    void upgrade();
    void browse(int step);
    void close();

    void onEnter() override;

    const Value player;
    const int place; // among his talents, from 1
    const SceneManager::Answer answer;
    Widget& upgradeButton;
    bool ready = true; // he has grown enough
};
