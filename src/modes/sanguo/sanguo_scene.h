// The Three-Kingdoms campaign: the map of the old empire, and beside it the stage that the user has chosen.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "foundation/screens/basic_layer.h"
#include "foundation/screens/basic_scene.h"
#include "modes/sanguo/battles.h"
#include "modes/sanguo/empire_map.h"
#include "modes/sanguo/stage_panel.h"
#include "modes/sanguo/stages.h"

class LevelUpLayer;

class SanguoScene : public BasicScene {
public:
    static void install();

    // The stages are read from the kept reply. `target` leads to a guardian: {cityid, heroIndex}.
    SanguoScene(const Value& stages, const Value& target);

    void updateUI(std::string_view event, const Value& data) override;
    bool showAnew() override;
    void onEnter() override;

private:
    void begin(const Value& target);
    void select(const std::string& stage, std::optional<int> guardian = {});
    void selectGuardian(int guardian);
    void show(const std::string& stage, int guardian);
    void showBattles() const;
    void guide() const;

    sanguo::Revealed stages;
    const Value visit; // what he has looked at last, where the next visit begins
    BasicLayer& layer;
    sanguo::EmpireMap map;
    sanguo::StagePanel panel;
    sanguo::Battles battles;
    std::weak_ptr<LevelUpLayer> levelUp;
};
