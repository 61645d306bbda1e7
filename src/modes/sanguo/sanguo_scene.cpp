/*
 * Ties the campaign's map, panel and battles together. A stage or guardian that is chosen ends up
 * in show, which notes it in `visit` and gives the panel a target; the buttons then act on that
 * target through `battles`. `visit` comes from the SceneManager and outlives the scene, so the
 * user returns to the stage he left. News arrives by name in updateUI and is passed on to the part
 * that shows it.
 */
#include "modes/sanguo/sanguo_scene.h"

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/widgets/image.h"
#include "foundation/data/global_data.h"
#include "foundation/data/sanguo_stages.h"
#include "foundation/popups/ui_property.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/tips/tips_layer.h"
#include "tutorial/guide_manager.h"
#include "tutorial/level_up_layer.h"

namespace {

constexpr int strategists = 10; // who have a battle of their own

// The match asks for the difficulties of what is revealed here.
sanguo::Revealed reveal()
{
    // The reply with the stages must have been kept before the scene is built, because the
    // constructor calls this for its first member.
    const auto stages
        = sanguo::allUnlockedStages(SceneManager::getKeepData("SanGuoStageMapRes")["stage_info_vec"]);
    SceneManager::keepData(sanguo_stages::revealed, stages.list);
    return stages;
}

}

void SanguoScene::install()
{
    SceneManager::registerScene<SanguoScene>(scene_mode::pve_SANGUO);
    SceneManager::expectData(sanguo_stages::revealed);
}

// The map's callback uses the panel, which is built later. That works because it runs on a tap and
// not during construction.
SanguoScene::SanguoScene(const Value&, const Value& target)
    : BasicScene("scenePVE_Sanguo")
    , stages(reveal())
    , visit(SceneManager::lastVisit("scenePVE_Sanguo"))
    , layer(make<BasicLayer>("JRV_Sanguo_Map.json"))
    , map(layer.get<ScrollView>("SanGuo_Map_ScrollView"), layer.get<Widget>("Botton"),
          [this](const std::string& stage) { select(stage); })
    , panel(layer)
    , battles(panel)
{
    cUIProperty::createUserPropertyOn(layer);
    layer.get<Widget>("Equipment-Button-Close").onTap([] { SceneManager::tranforScene(scene_mode::main); });
    layer.get<Widget>("Button_Battle").onTap([this] { showBattles(); });
    layer.get<Widget>("Button_Battle").setVisible(false); // the strategists are not ready yet
    layer.get<Widget>("Sanguo_Tili_Plus").onTap([this] { battles.offerTokens(); });
    layer.get<Widget>("Button_blue_x3").onTap([this] { battles.offerSweep(); });
    layer.get<Widget>("Sanguo_Image").onTap([this] { map.centre(panel.shown().stage, false); });
    panel.challengeButton.onTap([this] { battles.challenge(); });
    for (int guardian = 1; guardian <= sanguo_stages::guardians; ++guardian)
        layer.get<Widget>(text::format("Figure_Property_Background/Equipment_Icon_%02d", {guardian}))
            .onTap([this, guardian] { selectGuardian(guardian); });
    GuideManager::offer("scenePVE_Sanguo.battleBtn", panel.challengeButton);

    map.reveal(stages.byId);
    begin(target);
}

// He stays at the stage that he looks at.
bool SanguoScene::showAnew()
{
    stages = reveal();
    map.reveal(stages.byId);
    // Goes to show and not through select, which would refuse a stronghold that has just been won.
    // The target is made anew, as the panel's old one has the record from before.
    show(visit["lastStageId"].text(), visit["select_general_index"].integer());
    panel.showReputation();
    return true;
}

// Where he was last, unless it was a stronghold: those are fought only once.
void SanguoScene::begin(const Value& target)
{
    // A given target comes before the last visit. Clearing the visit also forgets the guardian, so
    // that select picks the next one to be fought.
    if (target) {
        visit.set("lastStageId", target["cityid"].text());
        visit.set("select_general_index", target["heroIndex"].number());
    } else if (const Value last = stages.byId[visit["lastStageId"]];
               !last || last["stage_id"].number() >= sanguo_stages::firstStronghold)
        visit.clear();
    // From here on `visit` has a stage, on which onEnter and showAnew rely.
    if (!visit.has("lastStageId"))
        visit.set("lastStageId", sanguo::defaultStage(stages.list));
    const Value guardian = visit["select_general_index"];
    select(visit["lastStageId"].text(), guardian ? std::optional(guardian.integer()) : std::nullopt);
}

void SanguoScene::select(const std::string& stage, std::optional<int> guardian)
{
    if (!map.has(stage))
        return;
    const sanguo::Target target{.stage = stage, .record = stages.byId[stage]};
    // A stage that is on the map but not revealed is shown with its first guardian and is not
    // marked as selected.
    if (!target.record)
        return show(stage, 1);
    // Returns before show, so the panel and `visit` stay with the stage chosen before.
    if (!target.city() && target.beaten() > 0)
        return tips_layer::createFadeTips("据点不能反复攻打");
    // A tap on the map names no guardian and gets the next one; a return to the scene brings its
    // own.
    show(stage, guardian.value_or(target.next()));
    map.select(stage);
}

void SanguoScene::selectGuardian(int guardian)
{
    const sanguo::Target& target = panel.shown();
    // Beaten guardians and the one after them can be chosen: with 1 beaten these are 1 and 2, but
    // not 3. The name is copied, because `target` belongs to the panel and show replaces it while
    // still using the name.
    if (target.record && guardian <= target.beaten() + 1)
        show(std::string(target.stage), guardian);
}

void SanguoScene::show(const std::string& stage, int guardian)
{
    visit.set("lastStageId", stage);
    visit.set("select_general_index", guardian);
    panel.show({stage, guardian, stages.byId[stage]});
}

void SanguoScene::showBattles() const
{
    const auto page = std::make_shared<BasicLayer>("JRV_Sanguo_Battle.json");
    // Captures a plain reference: a shared pointer inside the page's own button would keep the
    // page alive for good.
    page->get<Widget>("Equipment-Button-Close").onTap([&shown = *page] { shown.removeSelf(); });
    auto& list = page->get<ScrollView>("SanGuo_ScrollView");
    for (int n = 1; n <= strategists; ++n) {
        const Value row = global_data::sanguo_battle[n];
        const auto item = layouts::get("JRV_Sanguo_Battle_Scrollview.json");
        item->get<Widget>("Battle").setText(row["name"].text());
        item->get<Image>("SanGuo_Campaign_Military_Skills")
            .setPicture(text::format("SanGuo-Campaign-Military-Skills-%d-ip.png", {row["militaryskill_id"]}));
        list.add(item);
    }
    list.lineUp(10);
    // Added beside the layer and not into it, so that it lies over the whole map screen.
    layer.parent()->add(page);
}

// --- news

void SanguoScene::updateUI(std::string_view event, const Value& data)
{
    // `levelUp` does not own the popup, so lock gives null once that is gone. A popup that is
    // still open is handed to celebrate.
    if (event == "new_level_event")
        levelUp = LevelUpLayer::celebrate(data.integer(), levelUp.lock());
    else if (event == "closeLevelUp") {
        if (const auto popup = levelUp.lock())
            popup->removeSelf();
    } else if (event == "updateItem")
        panel.showTickets();
    else if (event == "sweepItemBegin")
        battles.refreshReputation();
    else if (event == "pve.SanGuoBuyTokenRes")
        battles.takeTokens(data);
}

void SanguoScene::onEnter()
{
    BasicScene::onEnter();
    // The stage is in view at once, without a scroll, before the tutorial starts to point at
    // things.
    map.centre(visit["lastStageId"].text(), true);
    guide();
}

void SanguoScene::guide() const
{
    using GuideManager::mode;
    // A guide that is running is asked about before the section. Thus sanguo_again gets its script
    // even while the section is that of sanguo_battle.
    if (GuideManager::isGuide(mode::sanguo_battle))
        GuideManager::guideMainScene(panel.challengeButton);
    else if (GuideManager::isGuide(mode::sanguo_again))
        GuideManager::guideScript();
    else if (GuideManager::isSection(mode::sanguo_battle))
        GuideManager::guideMainScene(panel.challengeButton);
}
