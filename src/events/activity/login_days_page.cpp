/*
 * Shows a row for each day of the check-in table. Its state follows from two values in the
 * activities of the window: con_login_status, which marks the days taken, and create_day_count,
 * which limits the days that are open. A claim asks the server first and then updates the
 * activities, the button and the news.
 */
#include "events/activity/login_days_page.h"

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/widgets/image.h"
#include "engine/widgets/scroll_view.h"
#include "events/activity/activitie_main_layer.h"
#include "foundation/data/global_data.h"
#include "foundation/scenes/scene_manager.h"
#include "protocol/actions/events.h"
#include "protocol/actions/user.h"

namespace {

constexpr int trackedDays = 14; // later ones count as claimed

}

LoginDaysPage::LoginDaysPage(ActivitieMainLayer& shownIn)
    : ActivityPage(shownIn, "Activitie_Check_In.json")
    , days(int(global_data::activitie_check_in.size()))
{
    get<Image>("Image").setPicture("Activity-Tomorrow-7-Day-Danvel-ip.png");
    for (int day = 1; day <= days; ++day)
        addDay(day);
    get<ScrollView>("ScrollView_Check_In").lineUp();
}

bool LoginDaysPage::hasNews() const
{
    for (int day = 1; day <= days; ++day)
        if (stateOf(day) == claims::State::claimable)
            return true;
    return false;
}

claims::State LoginDaysPage::stateOf(int day) const
{
    if (day > trackedDays || claims::isTaken(window.activities["con_login_status"], day))
        return claims::State::claimed;
    // With a count of 0 only day 1 is open, with 2 days 1 to 3. A day that was missed stays
    // claimable.
    return day <= window.activities["create_day_count"].integer() + 1 ? claims::State::claimable
                                                                      : claims::State::outOfReach;
}

void LoginDaysPage::addDay(int day)
{
    const auto row = layouts::get("Activitie_Check_In_Unit.json");
    const Value gift = global_data::activitie_check_in[day];
    row->get<Widget>("Label_Day_0").setText(text::format("第%d天", {day}));
    claims::showGifts(*row, gift["normal_id"], gift["normal_num"], "num");

    auto& button = row->get<Widget>("Button_Receive");
    // The handler hangs on the very button it refers to, so claim() can change its look without
    // building the list anew.
    button.onTap([this, day, &button] { claim(day, button); });
    claims::show(button, stateOf(day));
    get<ScrollView>("ScrollView_Check_In").add(row);
}

void LoginDaysPage::claim(int day, Widget& button)
{
    // Days are counted from 1 here but from 0 in the request: day 1 is sent as 0.
    if (!Actions::GetConLoginAwardReq(day - 1))
        return;
    const Value& known = window.activities;
    known.set("con_login_count", SceneManager::getKeepData("GetConLoginAwardRes")["con_login_count"]);
    // hasNews() reads this through stateOf(), so it must be written before markNews().
    known.set("con_login_status", claims::withTaken(known["con_login_status"], day));
    claims::show(button, claims::State::claimed);
    const Value gift = global_data::activitie_check_in[day];
    claims::receive(claims::rewards(gift["normal_id"], gift["normal_num"]));
    window.markNews();
    Actions::currencyReq(Value::list());
}
