/*
 * Shows the carnival's start page: a card for each day, the general to be won on the last one, and
 * two countdowns. The countdowns are worked out once from the server's time and then run down by
 * the seconds that a timer adds up. A card that can be opened hides the start page and puts the
 * day's layer in its place; when that closes, the page comes back with fresh marks, or goes as
 * well if the user has left to pay.
 */
#include "events/carnival/scroll_activitie_main_layer.h"

#include <cmath>
#include <string>

#include "core/text.h"
#include "engine/widgets/image.h"
#include "engine/widgets/text_label.h"
#include "events/carnival/carnival_day_layer.h"
#include "events/claims.h"
#include "foundation/data/event_ids.h"
#include "foundation/data/global_data.h"
#include "foundation/data/table_cells.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/game_texts.h"
#include "foundation/user/user_data.h"
#include "skills/generals.h"

namespace {

constexpr Colour generalColour{165, 70, 255}, lockedColour{255, 255, 255};
constexpr std::size_t generalsPlace = 3; // among the last day's gifts

std::string nameOf(std::string_view widget, int day)
{
    return std::string(widget) + std::to_string(day);
}

}

ScrollActivitieMainLayer::ScrollActivitieMainLayer()
    : BasicLayer("Scroll_Activitie_Start.json")
    , startPage(get<Widget>("Scroll_Activitie_Start"))
    , closing(countdownTo("close_time", "EndTime/EndTime_Value"))
    , ending(countdownTo("display_end_time", "EndTime_Gift/EndTime_Value"))
{
    showCountdowns();
    // Real time is added up, so a late tick doesn't make the countdowns lag. The timer runs until
    // the later stage, the end of showing, is past.
    timer = every(1, [this](const Tick& tick) {
        passed += tick.real;
        showCountdowns();
        if (left(ending) < 0)
            timer.cancel();
    });
    get<Widget>("Button_close").onTap([this] { close(); });
    showGeneral();
    showCards();
    markNews();
}

// Runs while the members are being initialised and reads carnival, which must therefore stay
// declared before the countdowns. A moment that is already reached gives -1, so that it reads as
// ended from the start.
ScrollActivitieMainLayer::Countdown ScrollActivitieMainLayer::countdownTo(
    std::string_view moment, std::string_view label) const
{
    const double seconds = carnival.info[moment].number() - cUserData::serverNow();
    return {get<Widget>(label), seconds > 0 ? seconds : -1};
}

double ScrollActivitieMainLayer::left(const Countdown& countdown) const
{
    // With 10.4 seconds at opening, 10 passed give 0, which still shows as time, and 11 passed
    // give -1, which shows as ended.
    return std::round(countdown.seconds - passed);
}

void ScrollActivitieMainLayer::showCountdowns()
{
    // The list holds copies, but their labels still refer to the widgets on the page.
    for (const Countdown& countdown : {closing, ending}) {
        const double seconds = left(countdown);
        countdown.label.setText(seconds >= 0 ? Global_Config::getTimerShow(seconds, false, true) : "已结束");
    }
}

// The last day's login gift has a general's souls.
void ScrollActivitieMainLayer::showGeneral()
{
    const Value gifts = global_data::cells(global_data::newsever_daily_gift[Carnival::days]["item"]);
    const Value skill = gifts.at(generalsPlace), row = global_data::activeSkill_data[skill];
    const auto& label = get<Widget>(nameOf("Label_Day", Carnival::days));
    auto& portrait = label.get<Image>("JRV_Head_Demo");
    IconManager::show(portrait, IconManager::generalPortrait(skill));
    tips_layer::explainWhileHeld(portrait, skill);
    IconManager::show(label.get<Image>("Icon_Skill_Demo"), IconManager::generalSkill(skill));
    label.get<Widget>("Label_1").setText(text::format("领取 %s 武将", {generals::boundPlayer(skill)}));
    label.get<Widget>("Label_2").setText(row["NAME"].text() + "/" + row["GENERAL"].text());
}

// The card's picture hides that its day is locked.
void ScrollActivitieMainLayer::showCards()
{
    const auto& general = get<Widget>(nameOf("Label_Day", Carnival::days));
    // This comes before the loop, which overrides it with the locked colour if the last day isn't
    // reached yet.
    general.get<TextLabel>("Label_2").setColour(generalColour);
    for (int day = 1; day <= Carnival::days; ++day) {
        auto& card = get<Widget>(nameOf("Image_Day", day));
        if (day <= carnival.reached) {
            card.onTap([this, day] { openDay(day); });
            continue;
        }
        // A transparent card would still take taps, so they are turned off separately.
        card.setOpacity(0);
        card.setTouchable(false);
        // The last day's label is a group with two texts of its own, so these are coloured one by
        // one.
        if (day < Carnival::days)
            get<TextLabel>(nameOf("Label_Day", day)).setColour(lockedColour);
        else
            for (const std::string_view label : {"Label_1", "Label_2"})
                general.get<TextLabel>(label).setColour(lockedColour);
    }
}

// Called again after each return from a day, since claiming there can settle what was new.
void ScrollActivitieMainLayer::markNews()
{
    for (int day = 1; day <= Carnival::days; ++day)
        get<Widget>(nameOf("Image_Day", day) + "/Tips")
            .setVisible(day <= carnival.reached && carnival.hasNews(day));
}

// The day's layer holds a callback to this one, so this layer has to stay, merely with its page
// hidden, until the day closes.
void ScrollActivitieMainLayer::openDay(int day)
{
    const auto closed = [this](CarnivalDayLayer::Leads where) {
        if (where == CarnivalDayLayer::Leads::away)
            return removeSelf();
        startPage.setVisible(true);
        markNews();
    };
    startPage.setVisible(false);
    SceneManager::openLayer([=] { return std::make_shared<CarnivalDayLayer>(day, closed); }, z());
}

void ScrollActivitieMainLayer::close()
{
    // At 0 the countdown still shows a time, yet here the carnival already counts as over.
    if (left(ending) <= 0)
        SceneManager::notifyUpdateUI("activityEnded", event_ids::carnival);
    removeSelf();
}
