// The town, where the user is between matches: a map whose buildings lead to everything there is to play, and
// over it who he is, his menus, and what is new.
#pragma once

#include <memory>
#include <string_view>

#include "foundation/screens/basic_layer.h"
#include "foundation/screens/basic_scene.h"
#include "hub/town/town_buildings.h"
#include "hub/town/town_events.h"
#include "hub/town/town_guide.h"
#include "hub/town/town_map.h"
#include "hub/town/town_menus.h"

class TownScene : public BasicScene {
public:
    TownScene();

    void onEnter() override;
    void onTransitionFinish() override;
    void onExit() override;
    void updateUI(std::string_view event, const Value& data) override;
    void updateTime() override;
    // As it stands there: a town that came anew would tell again what the user has read.
    bool showAnew() override;

private:
    void addLogout();

    void tellWhatIsNew();
    void showNewLevel();
    void showPortrait();
    void refresh();
    bool isCovered() const;
    static void planNotices();
    void showNextNotice();
    void endNotice();

    BasicLayer& layer; // a child
    TownMap map;
    TownMenus menus;
    TownControls controls;
    TownEvents events;
    TownGuide guide;

    std::weak_ptr<Node> notice; // that scrolls now
};
