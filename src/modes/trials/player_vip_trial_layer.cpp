/*
 * Six VIP trials are leafed through in pages of three, with a panel for the chosen one, and a
 * second tab leads to the weekly trials. Page and item are kept in `visit`, and the number of a
 * trial is worked out from both. The VIP level and the tries are copied by showUser() and compared
 * every frame, so a payment or a new day shows without reopening. A fight goes from fight()
 * through the start layer and the lineup to the request, and changes the scene only if that
 * succeeds.
 */
#include "modes/trials/player_vip_trial_layer.h"

#include <array>
#include <string_view>

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/pictures/sheets.h"
#include "engine/stage/stage.h"
#include "foundation/data/global_data.h"
#include "foundation/data/unlock_ids.h"
#include "foundation/device/game_config.h"
#include "foundation/popups/ui_property.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/controls.h"
#include "foundation/screens/game_common.h"
#include "foundation/screens/mylib.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/tips/unlocking.h"
#include "foundation/user/kept.h"
#include "foundation/user/user_data.h"
#include "lineup/team_setting_layer.h"
#include "match/court/kinds.h"
#include "modes/more_tries.h"
#include "modes/trials/player_trial_layer.h"
#include "modes/trials/vip_trial_start_layer.h"
#include "protocol/actions/matches.h"

namespace {

// The values follow the order of the buttons given to `tabs`, counted from 1.
enum Tab { vipTrials = 1, weekly = 2 };

constexpr int vipTrialMatch = int(court::MATCH_MODE::VIP_TRIAL);
constexpr int itemsOnPage = 3;
constexpr double itemGap = 16;

struct Trial {
    std::string_view name, icon, largePicture, reward; // without a large picture the icon serves
};
constexpr std::array<Trial, 6> trials{{
    {"青鲛队试炼", "Item-Gold-1.png", "Item-Check-1.png", "球票"},
    {"铁犀队试炼", "Item-Exp-1.png", "Item-EXPDrink-3.png", "经验药水"},
    {"白隼队试炼", "Item-LevelstarPF-1.png", "", "随机升星材料"},
    {"赤鸢队试炼", "Eqpt-god-blue-1.png", "", "随机蓝色神装"},
    {"银獒队试炼", "Item-material-1.png", "", "神装精炼石"},
    {"金獾队试炼", "Item-BigStarStone.png", "", "巨星石"},
}};
// Rounded up, so that an incomplete page counts: (6 + 3 - 1) / 3 is 2, and a seventh trial would
// make it 3.
constexpr int pages = (int(trials.size()) + itemsOnPage - 1) / itemsOnPage;

const Trial& trialOf(int number)
{
    // Trials count from 1, like the rows of the tables and the number sent to the server. Zero
    // would run out of the array.
    return trials[std::size_t(number) - 1];
}

Value rowOf(int number)
{
    return global_data::vip_trial_resource[number];
}

bool isSacredEquipment(const Trial& trial)
{
    // Told by the icon's name alone, so a new picture for such a trial needs "-god-" in its name
    // to get the added background.
    return trial.icon.find("-god-") != std::string_view::npos;
}

Value today() // tries used and bought; purchases are written into it
{
    return SceneManager::getKeepData("pve.GetJRVDailyRes");
}

}

PlayerVipTrialLayer::PlayerVipTrialLayer(const std::shared_ptr<Node>& weeklyLayer)
    : BasicLayer("Game_PlayersTrial_VIP.json")
    , visit(SceneManager::lastVisit("PlayerVipTrialLayer"))
    , page(get<Node>("Panel_Page"))
    , chosenPanel(get<Image>("Subject_BG"))
    , previousPage(get<Widget>("Titel_BG/Button_Left"))
    , nextPage(get<Widget>("Titel_BG/Button_Right"))
    , currencies(*cUIProperty::createUserPropertyOn(*this))
    , weeklyTrials(weeklyLayer)
    , tabs({&get<Widget>("Panel_14/Button_VIP"), &get<Widget>("Panel_14/Button_Position")},
          [this](int tab) { showTab(tab); })
{
    // The sheets are loaded before any trial is shown, because the icons are taken from them as
    // frames.
    sheets::load("all_item_icon.plist");
    sheets::load("all_equipment_icon.plist");
    get<Widget>("Equipment-Button-Close").onTap([] { SceneManager::tranforScene(scene_mode::main); });
    previousPage.onTap([this] { turnPage(-1); });
    nextPage.onTap([this] { turnPage(1); });
    chosenPanel.get<Widget>("Button").onTap(cUIProperty::openChargeLayer);
    chosenPanel.get<Widget>("Label_Times/Button").onTap([this] { offerTry(); });
    chosenPanel.get<Widget>("Button_Left").onTap([this] { step(-1); });
    chosenPanel.get<Widget>("Button_Right").onTap([this] { step(1); });
    chosenPanel.get<Widget>("Button_Fight").onTap([this] { fight(); });

    // The order counts: addItems() makes the cells that showPage() fills, and showUser() sets the
    // level by which showPage() and select() decide what is locked.
    addItems();
    showUser();
    showPage();
    select(currentItem());
    everyFrame([this] { followUser(); });
    tabs.choose(weeklyLayer ? weekly : vipTrials);
}

void PlayerVipTrialLayer::addItems()
{
    auto& holder = get<Node>("Titel_BG");
    for (int item = 1; item <= itemsOnPage; ++item) {
        const auto cell = layouts::get("Game_PlayersTrial_VIP_Part.json");
        cell->setAnchor({0.5, 0.5});
        // The cells are spread around the middle of the holder. With a width of 200 the offsets
        // are -216, 0 and 216, as the second of three lies at (2 - 2) times 216.
        inMiddle(holder, cell, {(item - (itemsOnPage + 1) / 2.0) * (cell->size().width + itemGap), 0});
        cell->onTap([this, item] { select(item); });
        items.push_back(cell.get());
    }
}

// --- the tabs

void PlayerVipTrialLayer::showTab(int tab)
{
    if (tab == weekly && weeklyTrials.expired())
        openWeeklyTrials();
    const auto weeklyLayer = weeklyTrials.lock();
    // The weekly trials could not be opened, so the choice returns to the first tab instead of
    // leaving an empty one.
    if (tab == weekly && !weeklyLayer)
        return tabs.choose(vipTrials);
    // Changing tabs only hides the weekly layer, so it comes back as it was left.
    if (weeklyLayer)
        weeklyLayer->setVisible(tab == weekly);
    page.setVisible(tab == vipTrials);
    currencies.setVisible(!weeklyLayer); // which has brought the same bar
}

void PlayerVipTrialLayer::openWeeklyTrials()
{
    if (game_config::SWITCHER_TMP_CLOSE_TRIAL_BB)
        return tips_layer::createFadeTips("功能即将开启,请耐心等待。");
    // The lock is tested first, so a locked mode sends no request. The answer must have come
    // before the layer is opened, since that layer reads it from the kept data.
    if (!Global_Config::isModeUnLock(unlock_ids::weeklyTrials) || !Actions::WEMatchInfoReq())
        return;
    weeklyTrials = SceneManager::openLayer<PlayerTrialLayer>();
}

// --- the user's VIP level and his tries

void PlayerVipTrialLayer::showUser()
{
    // Both values are remembered as they are shown; followUser() compares with them to see whether
    // anything has changed.
    vipLevel = kept::vipLevel();
    shownTries = triesLeft();
    chosenPanel.get<Widget>("VIP").setText(text::format("VIP%d", {vipLevel}));
    chosenPanel.get<Widget>("Label_Times/Value").setText(text::number(shownTries));
}

// His level may rise while he is here, since he can pay from here. And a new day brings new tries.
void PlayerVipTrialLayer::followUser()
{
    // This runs every frame, so it leaves at once unless one of the two figures differs from what
    // is shown.
    if (kept::vipLevel() == vipLevel && triesLeft() == shownTries)
        return;
    showUser();
    showPage();
}

int PlayerVipTrialLayer::triesLeft() const
{
    // Despite its name, free_times counts the tries that are used up: 5 allowed and 2 used leave
    // 3.
    return game_common::allowedToday("basetrail") - today()["free_times"].integer();
}

// --- leafing through the trials

int PlayerVipTrialLayer::currentPage() const
{
    return visit["page"].integer();
}

int PlayerVipTrialLayer::currentItem() const
{
    // Items count from 1 and pages from 0. The 1 is the item for a first visit, when none is kept.
    return visit["item"].integer(1);
}

int PlayerVipTrialLayer::trialAt(int item) const
{
    // The second item on page 1 is trial 1 * 3 + 2 = 5.
    return currentPage() * itemsOnPage + item;
}

void PlayerVipTrialLayer::showPage()
{
    previousPage.setVisible(currentPage() > 0);
    nextPage.setVisible(currentPage() < pages - 1);
    for (int item = 1; item <= itemsOnPage; ++item) {
        auto& cell = *items[std::size_t(item) - 1];
        const int number = trialAt(item);
        // A last page that isn't full hides its spare cells. They must be skipped below, as
        // trialOf() has no entry for their numbers.
        cell.setVisible(number <= int(trials.size()));
        if (!cell.visible())
            continue;
        const Trial& trial = trialOf(number);
        const Value needed = rowOf(number)["previp"];
        const bool locked = vipLevel < needed.number();
        cell.get<Image>("Icon/Icon_Image").setPicture(trial.icon, From::frame);
        cell.get<Widget>("Icon/Icon_Add_Background").setVisible(isSacredEquipment(trial));
        cell.get<Widget>("Name").setText(trial.name);
        // The name exists twice, once plain and once beside the condition, and the lock decides
        // which of them is seen.
        cell.get<Widget>("Name").setVisible(!locked);
        cell.get<Widget>("Nam_Lock").setVisible(locked);
        cell.get<Widget>("Nam_Lock/TXT_NAME").setText(trial.name);
        cell.get<Widget>("Nam_Lock/Condition_Lock").setText(text::format("VIP%d开启", {needed}));
    }
    markItems();
}

void PlayerVipTrialLayer::markItems()
{
    for (int item = 1; item <= itemsOnPage; ++item) {
        const auto& cell = *items[std::size_t(item) - 1];
        const bool isChosen = item == currentItem();
        const bool locked = vipLevel < rowOf(trialAt(item))["previp"].number();
        cell.get<Widget>("Target_BG").setVisible(isChosen);
        // The lock takes precedence: a locked item keeps the lock picture even when it is chosen,
        // and only Target_BG marks it.
        cell.get<Image>("Target").setPicture(locked ? "Button-Players-Training-Lock-ip.png"
                : isChosen                          ? "Button-Players-Training-Selection-ip.png"
                                                    : "Button-Players-Training-Normal-ip.png");
    }
}

void PlayerVipTrialLayer::turnPage(int by)
{
    // Adding `pages` keeps the sum from being negative: from page 0 backwards it is (0 - 1 + 2) %
    // 2 = 1.
    visit.set("page", (currentPage() + by + pages) % pages);
    showPage();
    // Going back lands on the last item and going forward on the first, so that step() moves from
    // trial 3 to 4 and back again.
    select(by < 0 ? itemsOnPage : 1);
}

void PlayerVipTrialLayer::select(int item)
{
    // Stored first, because markItems() asks currentItem() which cell to mark.
    visit.set("item", item);
    markItems();
    const int number = trialAt(item);
    const Trial& trial = trialOf(number);
    const Value row = rowOf(number);
    chosenPanel.get<Widget>("Label_Cost/Value").setText(row["cost"].text());
    chosenPanel.get<Widget>("Gift_Value").setText(row["desc"].text());
    chosenPanel.get<Image>("Icon/Icon_Image")
        .setPicture(trial.largePicture.empty() ? trial.icon : trial.largePicture, From::frame);
    chosenPanel.get<Widget>("Icon/Icon_Add_Background").setVisible(isSacredEquipment(trial));
    // The backgrounds are numbered the other way round: trial 1 has picture 6, and trial 6 has
    // picture 1.
    chosenPanel.setPicture(text::format(
        "Players-Training-Show-Original-%d-Background-ip.png", {int(trials.size()) + 1 - number}));

    // Remembered for fight(), which answers a tap on the grey button with the reason.
    isLocked = vipLevel < row["previp"].number();
    setGrey(chosenPanel.get<Widget>("Button_Fight"), isLocked);
}

// To the next trial, over the edge of the page if there is another one.
void PlayerVipTrialLayer::step(int by)
{
    // Item 4 or 0 lies beyond the page, and then the neighbouring page is tried. At the first and
    // the last trial there is none, and nothing happens.
    const int item = currentItem() + by, pageBeyond = currentPage() + by;
    if (item >= 1 && item <= itemsOnPage)
        select(item);
    else if (pageBeyond >= 0 && pageBeyond < pages)
        turnPage(by);
}

// --- more tries

void PlayerVipTrialLayer::offerTry()
{
    modes::offerTries({.question = "PURCHASE_CHALLENGE_TIME_ONCE",
        .privilege = "extratrail",
        .prices = global_data::vip_trial_buy,
        .bought = [] { return today()["buy_times"].integer(); },
        .request = [] { return Actions::BuyJRVDailyReq(); },
        .done =
            [this] {
                // The server's count replaces the old one, and `.bought` above reads it from the
                // same place.
                today().set(
                    "buy_times", SceneManager::getKeepData("pve.BuyJRVDailyRes")["buy_times"].integer());
                // A bought try is booked as one used less: with 5 allowed and 5 used, 4 remain
                // used and one try is left. The figure may go below zero, which leaves more than
                // the daily allowance.
                today().set("free_times", today()["free_times"].integer() - 1);
                showUser();
            }});
}

// --- the match

void PlayerVipTrialLayer::fight()
{
    if (isLocked)
        return tips_layer::createFadeTips("VIP等级不足");
    const int number = trialAt(currentItem());
    // The number is captured now, so the lineup is opened for the trial that was shown when the
    // user tapped.
    SceneManager::openLayer<VipTrialStartLayer>(trialOf(number).name, trialOf(number).reward,
        global_data::vip_trial_reward[number], [this, number] { openLineup(number); });
}

void PlayerVipTrialLayer::openLineup(int number)
{
    const Value row = rowOf(number);
    // Tries and action points are tested only here, after the start layer, so its rewards can be
    // looked at without either.
    if (triesLeft() <= 0)
        return mylib::showAlert("今日挑战次数已尽");
    if (!game_common::checkAcitonPointSufficence(row["cost"].number()))
        return;
    TeamSettingLayer::open([number, row] {
        cUserData::user().action_point = row["cost"].number();
        // If the request fails the scene stays as it is, and the user is still at his lineup.
        if (Actions::VipTrainBattleBeginReq(number))
            SceneManager::tranforScene(scene_mode::battle,
                {{"match", vipTrialMatch}, {"club_id", row["battle"]}, {"isHome", false}, {"hadWon", false}});
    });
}
