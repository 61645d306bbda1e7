/*
 * Runs the screen of the league campaign: a chapter's stages as rows, the map and the panel beside
 * them, and the button to the chests. What is looked at is kept in visit: the mode, a chapter for
 * each campaign and selectID. Changes are written there first and then drawn: choose() and
 * turnChapter() lead to showChapter(), which loads the chapter, and on to showStages(), which
 * rebuilds the rows and ends in select(). From there the map and the panel get the chosen stage,
 * and the panel calls back through selectAgain() when something has changed.
 */
#include "modes/league/league_campaign_scene.h"

#include <algorithm>
#include <string>

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "foundation/effects/effects.h"
#include "foundation/popups/ui_property.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/mylib.h"
#include "modes/league/jrv_award_layer.h"
#include "protocol/actions/items.h"
#include "protocol/actions/user.h"
#include "tutorial/guide_manager.h"
#include "tutorial/level_up_layer.h"

using league::Campaign;

namespace {

constexpr double normalPage = 2; // stages of this type have rows of their own
constexpr int rowsBeside = 2;    // that are seen beyond the chosen one

std::string_view chapterField(Campaign campaign)
{
    return campaign == Campaign::elite ? "elite_chapter" : "normal_chapter";
}

std::string_view rowLayout(const league::Stage& stage)
{
    if (stage.campaign == Campaign::elite)
        return "Level-selective-interface_PageCut_Hardcore.json";
    return stage.row["TYPE"].number() == normalPage ? "Level-selective-interface_PageCut_Normal.json"
                                                    : "Level-selective-interface_PageCut.json";
}

}

std::shared_ptr<BasicScene> LeagueCampaignScene::create(const Value&, const Value& stage)
{
    const Value newest = league::StageMap().newest(Campaign::normal);
    // Chapter 0 means that the newest stage isn't in the table, or that there is none. No scene is
    // returned then, and the alert leads away.
    if (league::StageMap::chapterOf(Campaign::normal, newest) > 0)
        return std::make_shared<LeagueCampaignScene>(stage);
    mylib::showAlert("错误的关卡id:" + newest.text(), [] { SceneManager::tranforScene(scene_mode::main); });
    return nullptr;
}

LeagueCampaignScene::LeagueCampaignScene(const Value& stage)
    : BasicScene("scenePVE_JRV")
    , visit(SceneManager::lastVisit("scenePVE_JRV"))
    , layer(make<BasicLayer>("Level_Selective.json"))
    , leagueMap(layer.get<ScrollView>("background/Level-selective-interface-map-ScrollView"))
    , panel(layer, [this] { selectAgain(); })
    , list(layer.get<ScrollView>("background/Level-selective-interface-PageCut-ScrollView"))
    , previousButton(layer.get<Widget>("Button_Return_Left"))
    , nextButton(layer.get<Widget>("Button-Return_Right"))
    , chestButton(layer.get<Widget>("Button_Chests_Gold"))
    , closeButton(layer.get<Widget>("Equipment-Button-Close"))
    , campaigns({&layer.get<Widget>("Button_17"), &layer.get<Widget>("Button_21")},
          [this](int tab) { choose(Campaign(tab)); })
{
    cUIProperty::createUserPropertyOn(layer);
    list.setTouchable(false); // only its slider moves it
    closeButton.onTap([] { SceneManager::tranforScene(scene_mode::main); });
    chestButton.onTap([this] { openChests(); });
    previousButton.onTap([this] { turnChapter(-1); });
    nextButton.onTap([this] { turnChapter(1); });
    inMiddle(previousButton, cFX::createArrowAni(1));
    inMiddle(nextButton, cFX::createArrowAni(2));
    GuideManager::offer("scenePVE_JRV.ChallengeBtn", panel.challengeButton);
    GuideManager::offer("scenePVE_JRV.playerBUtton", layer.get<Widget>("Image_medium_box"));

    // goTo comes after goToNewest, so that a stage asked for wins over one that has just opened.
    goToNewest();
    goTo(stage);
    showCampaigns();
    campaigns.choose(int(campaign()));
}

// He stays at the stage that he looks at.
bool LeagueCampaignScene::showAnew()
{
    map = {};
    showCampaigns();
    // Read before showChapter, whose scrollToChosen moves the list to the chosen row, and put back
    // after it.
    const double place = list.percentY();
    showChapter();
    list.jumpTo({.y = place});
    return true;
}

Campaign LeagueCampaignScene::campaign() const
{
    return Campaign(visit["mode"].integer(int(Campaign::normal)));
}

int LeagueCampaignScene::current() const
{
    return visit[chapterField(campaign())].integer();
}

// --- where a visit begins

// A stage that has opened since the last visit is what he comes for.
void LeagueCampaignScene::goToNewest()
{
    // Each campaign remembers its own chapter, so a change of tabs leads back to where he was in
    // the other one.
    for (const Campaign each : {Campaign::normal, Campaign::elite})
        if (!visit.has(chapterField(each)))
            visit.set(chapterField(each), map.lastChapter(each));
    // stageCount is what choose() noted for the campaign then in view. With 12 noted and 13
    // records now, the selection moves to the newest stage and its chapter.
    if (map.records(campaign()).size() > std::size_t(visit["stageCount"].integer())) {
        visit.set("selectID", map.newest(campaign()));
        visit.set(chapterField(campaign()), map.lastChapter(campaign()));
    }
}

void LeagueCampaignScene::goTo(const Value& stage)
{
    // An id that neither campaign holds leaves the visit as it is; if both held it, the elite one
    // would be written last and stay.
    for (const Campaign each : {Campaign::normal, Campaign::elite})
        if (stage && map.holds(each, stage)) {
            visit.set("mode", int(each));
            visit.set("selectID", stage.number());
            visit.set(chapterField(each), league::StageMap::chapterOf(each, stage));
        }
}

// --- chapters

void LeagueCampaignScene::showCampaigns()
{
    setAvailable(layer.get<Widget>("Button_21"), !map.records(Campaign::elite).empty());
}

void LeagueCampaignScene::choose(Campaign wanted)
{
    // The mode goes first, as showChapter reads it back through campaign().
    visit.set("mode", int(wanted));
    visit.set("stageCount", map.records(wanted).size());
    showChapter();
}

void LeagueCampaignScene::turnChapter(int by)
{
    // The limits are kept by showChapter, which hides the arrow that would lead past the first or
    // the last open chapter.
    visit.set(chapterField(campaign()), current() + by);
    showChapter();
}

void LeagueCampaignScene::showChapter()
{
    previousButton.setVisible(current() > map.firstChapter(campaign()));
    nextButton.setVisible(current() < map.lastChapter(campaign()));
    chapter = map.chapter(campaign(), current());
    // A selection from another chapter, or a locked one, gives way to the newest open stage. With
    // all stages locked selectID stays, and select() later gets null and does nothing.
    if (const league::Stage* const newest = chapter.newest();
        newest && !chapter.open(visit["selectID"].integer()))
        visit.set("selectID", newest->id());
    showStages();
}

// --- the stages of the chapter

void LeagueCampaignScene::showStages()
{
    // Cleared before the rows go, or select() would reach for the outline of a removed row.
    chosenRow = nullptr;
    rows.clear();
    list.removeChildren();
    for (const league::Stage& stage : chapter.stages)
        addRow(stage);
    list.lineUp();
    scrollToChosen();
    // The map comes before select(), since show() forgets the chosen club and repaints the logos.
    leagueMap.show(chapter);
    layer.get<Widget>("Panel_Star_Number/Star_Number_01").setText(text::number(chapter.stars()));
    layer.get<Widget>("Panel_Star_Number/Star_Number_02").setText(text::number(chapter.mostStars()));
    showChestGlow();
    select(chapter.open(visit["selectID"].integer()), Move::jump);
}

void LeagueCampaignScene::addRow(const league::Stage& stage)
{
    const auto row = layouts::get(rowLayout(stage));
    row->get<Widget>("9slice-Select-List-Current").setVisible(stage.isOpen());
    row->get<Widget>("9slice-Select-List-1").setVisible(!stage.isOpen());
    row->get<Widget>("9slice-Select-List-Stroke").setVisible(false);
    for (int star = 1; star <= league::mostStars; ++star)
        row->get<Widget>("SanGuo-Evaluate-Star-01-" + std::to_string(star)).setVisible(star <= stage.stars());
    row->get<Widget>("Level-selective-interface-ChangCi-date")
        .setText(text::format("%s(%s)", {stage.club()["CLUB"], stage.isHome() ? "主" : "客"}));
    // The tap keeps the id and not a pointer, because showChapter replaces the chapter together
    // with the stages it would lead to.
    row->onTap([this, id = stage.id()] { select(chapter.open(id), Move::scroll); });
    rows.push_back(row.get());
    list.add(row);
}

// Some of the rows beyond the chosen one are to be seen, too.
void LeagueCampaignScene::scrollToChosen()
{
    const auto found = std::ranges::find(chapter.stages, visit["selectID"].integer(), &league::Stage::id);
    if (found == chapter.stages.end())
        return;
    const double place = double(found - chapter.stages.begin()) + 1, count = double(chapter.stages.size());
    // Of 10 stages, the third aims at row 1 and so at 10 percent, the seventh at row 9 and 90. The
    // first would give -10 and the last 120, hence the clamp.
    const double wanted = place < count / 2 ? place - rowsBeside : place + rowsBeside;
    list.jumpTo({.y = std::clamp(wanted / count * 100, 0.0, 100.0)});
}

// Locked stages can't be chosen.
void LeagueCampaignScene::select(const league::Stage* stage, Move move)
{
    if (!stage)
        return;
    const auto outline
        = [](const Widget& row) -> Widget& { return row.get<Widget>("9slice-Select-List-Stroke"); };
    if (chosenRow)
        outline(*chosenRow).setVisible(false);
    // The stage must point into chapter.stages: its distance from the first one is the index of
    // its row, as addRow keeps the rows in the same order.
    chosenRow = rows[std::size_t(stage - chapter.stages.data())];
    outline(*chosenRow).setVisible(true);
    leagueMap.choose(stage->club(), move == Move::jump);
    visit.set("selectID", stage->id());
    panel.show(*stage);
}

void LeagueCampaignScene::selectAgain()
{
    select(chapter.open(visit["selectID"].integer()), Move::scroll);
}

// --- the chests

// While one that he has reached is closed, a glowing chest takes the place of the button's picture.
void LeagueCampaignScene::showChestGlow()
{
    // Reached chests fill the bits from the lowest, giving 0, 1, 3 or 7. As long as only reached
    // ones are claimed, a smaller number of claimed means that one is left: 2 against 3 glows for
    // the first chest.
    const bool isWaiting = map.claimedChests(campaign(), current()) < chapter.reachedChests();
    // The old glow goes first, as this runs again after a rebuild or a claim, and the effects
    // would pile up.
    if (chestGlow)
        chestGlow->removeSelf();
    chestGlow = isWaiting ? inMiddle(chestButton, cFX::createBoxLighting()) : nullptr;
    chestButton.setOpacity(isWaiting ? 0 : 255);
}

void LeagueCampaignScene::openChests() const
{
    SceneManager::addLayerClass("jrv_award_layer", {{"mode", int(campaign())}, {"stage", current()}});
}

// --- news

void LeagueCampaignScene::updateUI(std::string_view event, const Value& data)
{
    if (event == "updateItem")
        panel.showTickets();
    else if (event == "new_level_event")
        levelUp = LevelUpLayer::celebrate(data.integer(), levelUp.lock());
    else if (event == "closeLevelUp")
        endCelebration();
    else if (event == "pve.GetStarRewardRes")
        takeChest(data["index"].integer());
}

void LeagueCampaignScene::takeChest(int chest)
{
    // The chest is booked to the chapter that was asked for, while the glow is worked out for the
    // one in view; they may differ.
    const Value asked = JRVAwardLayer::asked();
    map.claimChest(Campaign(asked["mode"].integer()), asked["stage"].integer(), chest);
    showChestGlow();
    Actions::currencyReq(Value::list());
    if (Actions::ItemInfoReq())
        panel.showTickets(); // some may have been in it
}

void LeagueCampaignScene::endCelebration()
{
    if (const auto popup = levelUp.lock())
        popup->removeSelf();
    if (GuideManager::isGuide())
        GuideManager::guideMainScene(closeButton);
}

void LeagueCampaignScene::onEnter()
{
    BasicScene::onEnter();
    showStages(); // anew, since he may come back from a screen that lay over this one
    guide();
}

void LeagueCampaignScene::guide()
{
    using GuideManager::mode;
    // The order matters: a script takes pve_jrv first, so the next branch sees that section only
    // without one. enter_battle_again without a script does nothing, and keeps the last branch
    // from being tried.
    if (GuideManager::isSection(mode::pve_jrv) && GuideManager::isScript())
        GuideManager::guideScript();
    else if (GuideManager::isSection(mode::pve_jrv) || GuideManager::isSection(mode::enter_pve))
        GuideManager::guideMainScene(panel.challengeButton);
    else if (GuideManager::isGuide(mode::enter_battle_again)) {
        if (GuideManager::isScript())
            GuideManager::guideScript();
    } else if (GuideManager::isSection(mode::jrv_battle))
        GuideManager::guideMainScene(panel.challengeButton);
}
