// The training camp: the user looks at the club's tactics and has five players train one of them at a time.
// The server ends a training when its time is over.
#pragma once

#include "foundation/effects/effect.h"
#include "foundation/screens/basic_scene.h"
#include "skills/tactics/tactics_info_panel.h"
#include "skills/tactics/tactics_list.h"
#include "skills/tactics/tactics_training_page.h"

class TacticsTrainLayer : public BasicScene {
public:
    TacticsTrainLayer(); // the town has asked for players, items, lineups, tactics and the time

    void updateUI(std::string_view event, const Value& data) override;
    void updateTime() override;
    bool showAnew() override;

private:
    void choose(int tactic);
    void showList();
    void showTactics(); // the list, and the panel of the chosen one

    int selected = 0;
    EffectPtr mark; // on the tactic in training
    TacticsList& list;
    TacticsTrainingPage& page;
    TacticsInfoPanel& panel;
};
