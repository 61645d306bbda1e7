/*
 * Lays out the month's rewards and lets the user sign for today, a second time where his VIP level
 * allows it. What a cell looks like and what its tap does both come from stateOf, given the day
 * and the times signed. Signing sends the request, books the reward, updates the kept record,
 * redraws the cell and only then tells the owner.
 */
#include "events/check_in/sign_calendar.h"

#include "core/text.h"
#include "engine/widgets/image.h"
#include "events/check_in/reward_cells.h"
#include "events/claims.h"
#include "foundation/data/global_data.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/kept.h"
#include "foundation/user/user_data.h"
#include "protocol/actions/events.h"

namespace {

constexpr std::string_view partlyTaken = "9slice-Award-Purple-Background-ip.png",
                           twiceTaken = "Icon-Completed-ip.png";
constexpr int endOfList = 18; // from this day on the list opens at its lower end

// Level 0 hides the flag, and level 3 puts the V3 picture on it.
void showFlag(const Widget& cell, int vipLevel)
{
    cell.get<Widget>("Panel_Red_Flag").setVisible(vipLevel > 0);
    if (vipLevel > 1) // the layout has the first one
        cell.get<Image>("Image_VIP_Level")
            .setPicture(text::format("ArtText-Check-Label-Number-V%d-ip.png", {vipLevel}));
}

}

// With 5 days signed, today is day 5 if the last signing was today, and otherwise day 6. The cells
// are made from days, which has to be initialised before them.
SignCalendar::SignCalendar(ScrollView& ownList, Signed onSigned)
    : info(SceneManager::getKeepData("SignInfoRes"))
    , days(daysOf(info["cfg_idx"]))
    , vipLevel(kept::vipLevel())
    , todaysDay(info["cur_idx"].integer() + (claims::wasToday(info["last_sign_time"]) ? 0 : 1))
    , signedIn(std::move(onSigned))
    , cells(rewardCells::addTo(ownList, int(days.size())))
{
    for (int day = 1; day <= int(cells.size()); ++day) {
        Widget& cell = *cells[std::size_t(day) - 1];
        rewardCells::showReward(cell, row(day)["normal_id"], row(day)["normal_num"].number());
        showFlag(cell, row(day)["vip_level"].integer());
        showState(day, timesSigned(day));
    }
    if (todaysDay >= endOfList)
        ownList.jumpTo({.y = 100});
}

// There is one for months with 30 days, and one for those with 31.
Value SignCalendar::daysOf(const Value& calendar)
{
    // Another number gives an empty calendar, thus no cells and nothing to sign.
    return calendar == Value(0) ? global_data::check_in
        : calendar == Value(1)  ? global_data::check_in_1
                                : Value::record();
}

Value SignCalendar::row(int day) const
{
    return days[day];
}

int SignCalendar::timesSigned(int day) const
{
    return info["sign_vec"].at(std::size_t(day)).integer();
}

Widget* SignCalendar::cellToSign() const
{
    // Today may lie past the calendar's end, such as day 31 with 30 cells.
    const bool isThere = todaysDay >= 1 && todaysDay <= int(cells.size());
    return isThere && stateOf(todaysDay, timesSigned(todaysDay)).tap == Tap::signIn
        ? cells[std::size_t(todaysDay) - 1]
        : nullptr;
}

// Days other than today merely explain their reward. On a day doubled from VIP 2, a user with one
// signing sees it as partly taken; at VIP 2 he can sign again, at VIP 1 he can't.
SignCalendar::State SignCalendar::stateOf(int day, int times) const
{
    if (day != todaysDay)
        return {times > 0 ? Look::done : Look::plain, Tap::explain};
    const int doubledFrom = row(day)["vip_level"].integer();
    const bool isDoubled = doubledFrom <= vipLevel;
    if (doubledFrom <= 0)
        return times > 0 ? State{Look::done, Tap::nothing} : State{};
    if (times == 1)
        return {Look::partly, isDoubled ? Tap::signIn : Tap::nothing};
    if (times == 2 && isDoubled)
        return {Look::doneTwice, Tap::nothing};
    return {};
}

void SignCalendar::showState(int day, int times)
{
    Widget& cell = *cells[std::size_t(day) - 1];
    const auto [look, tap] = stateOf(day, times);
    if (look == Look::partly)
        cell.get<Image>("Background_shadow_0").setPicture(partlyTaken);
    if (look == Look::doneTwice)
        cell.get<Image>("Image_11").setPicture(twiceTaken);
    if (look == Look::done || look == Look::doneTwice)
        rewardCells::markDone(cell);

    // The action is fixed when the handler is set, so showState has to run again after each
    // signing.
    cell.onTap([this, day, action = tap] {
        if (action == Tap::signIn)
            signIn(day);
        else if (action == Tap::explain)
            rewardCells::explain([&](const Widget& sheet) {
                return tips_layer::createTips(row(day)["normal_id"], {}, sheet);
            });
    });
}

void SignCalendar::signIn(int day)
{
    if (!Actions::SignReq())
        return;
    const Value reward = row(day);
    const int doubledFrom = reward["vip_level"].integer();
    // With 50 doubled from VIP 2, a first signing at VIP 2 gives 100. One at VIP 1 gives 50, and a
    // second after reaching VIP 2 gives the other 50. This must be read before noteSigning changes
    // the count.
    const bool isDouble = doubledFrom > 0 && vipLevel >= doubledFrom && timesSigned(day) == 0;
    // Cloned before showState, so the copy lacks the marks of this signing.
    const std::shared_ptr<Widget> copy = cells[std::size_t(day) - 1]->clone();
    const double count = reward["normal_num"].number() * (isDouble ? 2 : 1);
    rewardCells::showCount(*copy, count);
    kept::receive(Value::list({{{"res_id", reward["normal_id"]}, {"res_val", count}}}));

    const int times = SceneManager::getKeepData("SignRes")["cur_sign"].integer();
    noteSigning(day, times);
    showState(day, times);
    signedIn(copy, reward["normal_id"]);
}

// As the server would tell it now.
void SignCalendar::noteSigning(int day, int times) const
{
    if (!info.has("sign_vec"))
        info.set("sign_vec", Value::list());
    info["sign_vec"].setAt(std::size_t(day), times);
    // The day and the time belong together: after signing day 6, a new calendar finds 6 signed
    // today and stays at day 6. Without the time it would move on to day 7.
    info.set("cur_idx", day);
    info.set("last_sign_time", cUserData::serverNow());
}
