/*
 * Shows two pages in one window, the month's calendar and the paid rounds, with a tab and a red
 * dot for each. SignCalendar and LuxuryRounds fill their lists and send the requests; they report
 * back through callbacks, upon which the window clears the dot and, for the calendar, opens a
 * popup with the reward. In the tutorial the window also points first at the cell to sign and then
 * at the button that closes it.
 */
#include "events/check_in/checkin_layer.h"

#include <string>

#include "core/clock.h"
#include "engine/layouts/layout.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/scenes/renewal.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/mylib.h"
#include "foundation/user/game_texts.h"
#include "foundation/user/user_data.h"
#include "protocol/actions/user.h"
#include "tutorial/guide_manager.h"
#include "tutorial/new_guide_manager.h"

namespace {

using GuideManager::mode;

constexpr double growth = 0.2; // seconds in which a popup opens

// The layout has one list, so the second page gets a clone beside it, owned by the same parent.
// This must happen while the list is still empty, or the clone would carry the month's cells too.
ScrollView& copyOf(const ScrollView& list)
{
    const auto copy = std::dynamic_pointer_cast<ScrollView>(list.clone());
    list.parent()->add(copy);
    return *copy;
}

void setRedDot(const Widget& tab, bool on)
{
    tab.get<Widget>("Icon_Prompt_Point").setVisible(on);
}

int month()
{
    const auto time = std::int64_t(cUserData::serverNow());
    return clocks::date(time, clocks::Zone::device).month;
}

std::string today()
{
    return Global_Config::dayOf(cUserData::serverNow());
}

}

// The members depend on their order of declaration: luxuryList is cloned before calendar fills
// monthList, and both lists exist before calendar and rounds receive them.
CheckinLayer::CheckinLayer()
    : BasicLayer("Check_In.json")
    , monthList(get<ScrollView>("ScrollView_Check_In_List"))
    , luxuryList(copyOf(monthList))
    , closeButton(get<Widget>("Button_Close"))
    , calendar(monthList,
          [this](const std::shared_ptr<Widget>& cell, const Value& reward) { hearOfSigning(cell, reward); })
    , rounds(luxuryList, [this] { setRedDot(get<Widget>("Button_Super_Check_In"), false); })
    , tabs({&get<Widget>("Button_Check_In"), &get<Widget>("Button_Super_Check_In")},
          [this](int tab) { showTab(tab); })
    , day(today())
{
    get<Widget>("Label_Month").setText(std::to_string(month()));
    get<Widget>("Label_Check_In_Time").setText(SceneManager::getKeepData("SignInfoRes")["cur_idx"].text("0"));
    get<Widget>("Label_Super_Check_In_02").setText(Value(LuxuryRounds::price()).text());
    get<Widget>("Button_Reward_Desc").setVisible(false);
    setRedDot(get<Widget>("Button_Check_In"), calendar.cellToSign() != nullptr);
    setRedDot(get<Widget>("Button_Super_Check_In"), rounds.canTake());
    // During the tutorial the list can't be scrolled, so the cell that onEnter points at stays
    // where it is.
    monthList.setTouchable(!GuideManager::isGuide());
    closeButton.onTap([this] { close(); });
    tabs.choose(1);
    every(1, [this] { followDay(); });
}

// Both lists lie in the same place, so exactly one of them may be visible.
void CheckinLayer::showTab(int tab)
{
    const bool isMonth = tab == 1;
    for (const std::string_view name : {"ArtText", "Panel_Check_In_Time"})
        get<Widget>(name).setVisible(isMonth);
    for (int n = 1; n <= 3; ++n)
        get<Widget>("Label_Super_Check_In_0" + std::to_string(n)).setVisible(!isMonth);
    monthList.setVisible(isMonth);
    luxuryList.setVisible(!isMonth);
}

// --- after signing in

void CheckinLayer::hearOfSigning(const std::shared_ptr<Widget>& cell, const Value& reward)
{
    setRedDot(get<Widget>("Button_Check_In"), false);
    get<Widget>("Label_Check_In_Time").setText(std::to_string(calendar.today()));
    showSuccess(cell);
    Actions::currencyReq(Value::list());
    if (IconManager::isJRVPlayer(reward))
        NewGuideManager::offerNewCard(reward);
}

// The cell is a copy made for this popup, so it can be stripped of its marks and flag without
// changing the calendar.
void CheckinLayer::showSuccess(const std::shared_ptr<Widget>& cell)
{
    for (const std::string_view part : {"Background_shadow_0", "Panel_24", "Image_11", "Panel_Red_Flag"})
        cell->get<Widget>(part).setVisible(false);
    cell->setTouchable(false);

    const auto layer = std::make_shared<BasicLayer>("Check_In_Success.json");
    inMiddle(layer->get<Widget>("Panel_Reward"), cell);
    mylib::growOpen(layer->get<Widget>("Check_In_Success"), growth);
    layer->get<Widget>("Button_OK").onTap([this, popup = layer.get()] {
        popup->removeSelf();
        leadOut();
    });
    stage::runningScene()->add(layer, heights::popup);
}

// After midnight there is another day to sign in for. What the user has just got he may look at first.
void CheckinLayer::followDay()
{
    // The day stays the one of opening, so after midnight this calls outdate each second for as
    // long as the window remains.
    if (day != today())
        renewal::outdate(*this);
}

void CheckinLayer::close()
{
    // What follows uses nothing of the window, which may be gone by then.
    removeSelf();
    if (GuideManager::isGuide(mode::strength)) {
        GuideManager::saveProgress(mode::sign_finish);
        GuideManager::guideMainScene("MainScene.equipButton");
    }
}

// --- the tutorial

void CheckinLayer::onEnter()
{
    BasicLayer::onEnter();
    if (!GuideManager::isGuide())
        return;
    // Without a cell to sign, today is already done or isn't in the calendar, and the tutorial
    // goes straight on to closing.
    if (const Widget* const cell = calendar.cellToSign())
        pointAt(*cell);
    else
        leadOut();
}

// Hints usually lie below windows.
void CheckinLayer::pointAt(const Node& target) const
{
    GuideManager::guideMainScene(target);
    // The hint is held weakly elsewhere, so there may be none to raise.
    if (const auto hint = GuideManager::state().guideLayer.lock())
        hint->setZ(z());
}

// Reached from onEnter and from the popup's button. Outside that step of the tutorial it does no
// more than remove the hint.
void CheckinLayer::leadOut() const
{
    GuideManager::removeGuide();
    if (!GuideManager::isGuide(mode::sign_finish))
        return;
    GuideManager::saveProgress(mode::sign_finish);
    pointAt(closeButton);
}
