// The league campaign: the stages of a chapter beside the map of the league, and the stage that is chosen.
// The stars of a chapter open its chests.
#pragma once

#include <memory>
#include <vector>

#include "foundation/effects/effect.h"
#include "foundation/screens/basic_layer.h"
#include "foundation/screens/basic_scene.h"
#include "foundation/screens/controls.h"
#include "modes/league/league_map.h"
#include "modes/league/stage_map.h"
#include "modes/league/stage_panel.h"

class LevelUpLayer;

class LeagueCampaignScene : public BasicScene {
public:
    // With a stage it is the one that is chosen. Without chapters there is no scene: the user is told, and
    // led to the town. The stages are read from the kept reply.
    static std::shared_ptr<BasicScene> create(const Value& stages, const Value& stage);
    explicit LeagueCampaignScene(const Value& stage);

    void updateUI(std::string_view event, const Value& data) override;
    bool showAnew() override;
    void onEnter() override;

private:
    enum class Move { scroll, jump };

    void goToNewest();
    void goTo(const Value& stage);
    void showCampaigns();
    void choose(league::Campaign campaign);
    void turnChapter(int by);
    void showChapter();

    void showStages();
    void addRow(const league::Stage& stage);
    void scrollToChosen();
    void select(const league::Stage* stage, Move move);
    void selectAgain();

    void showChestGlow();
    void openChests() const;
    void takeChest(int chest);
    void endCelebration();
    void guide();

    league::Campaign campaign() const;
    int current() const; // chapter

    league::StageMap map;
    const Value visit; // what he has looked at last, where the next visit begins
    BasicLayer& layer;
    league::LeagueMap leagueMap;
    league::StagePanel panel;
    ScrollView& list;
    Widget &previousButton, &nextButton, &chestButton, &closeButton;
    Tabs campaigns;

    league::Chapter chapter;
    std::vector<Widget*> rows; // of the chapter's stages
    Widget* chosenRow = nullptr;
    EffectPtr chestGlow;
    std::weak_ptr<LevelUpLayer> levelUp;
};
