/*
 * Lists the running events as banners that each open their own screen. One table holds, for each
 * banner, the event's number, a function that opens it and one that tells whether it is shown.
 * showList goes through this table from the top and builds rows for those that are open; a tap
 * calls the entry's opener. Adding or moving an event is thus a matter of the table alone, unless
 * it needs an opener or a test of its own.
 */
#include "events/activity/activitie_layer.h"

#include <string_view>
#include <vector>

#include "engine/layouts/layout.h"
#include "engine/widgets/image.h"
#include "foundation/data/event_ids.h"
#include "foundation/device/game_config.h"
#include "foundation/effects/effects.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/mylib.h"
#include "hub/mode_open_manager.h"
#include "hub/town/event_windows.h"
#include "protocol/actions/events.h"
#include "protocol/actions/shops.h"

namespace {

using ModeOpenManager::isOpen;
using ModeOpenManager::Kind;

constexpr double growth = 0.3;    // seconds in which the window opens
constexpr double blink = 0.5;     // and in which a hint comes or goes
constexpr Vec2 hintInset{62, 26}; // of the hint's middle from the banner's lower right corner
constexpr double hintScale = 0.6;
constexpr double rowGap = 6;

void openWindow(int activity)
{
    eventWindows::jump_activitie_main_layer(activity);
}

// The event may have ended since the list was drawn, so the server is asked again before opening.
// If the request fails nothing happens; if the event is over, the user is told and the other
// screens are notified with its number.
void openCarnival(int activity)
{
    if (!Actions::ActivityInfoReq())
        return;
    if (isOpen(Kind::roll))
        return ModeOpenManager::createRollActivitie();
    mylib::showAlert("活动已经结束");
    SceneManager::notifyUpdateUI("activityEnded", activity);
}

// The number isn't needed, but the parameter has to be there to fit the table's function type.
void openScouting(int)
{
    Actions::ScoutInfoReq(); // the reply opens the screen
}

void openStarCards(int)
{
    ModeOpenManager::createStarActivitie();
}

void openNewYear(int activity)
{
    eventWindows::openNewYear(activity);
}

bool isWindowOpen(int activity)
{
    return eventWindows::isActivityOpen(activity);
}

// One function per kind, made by the compiler. The table holds plain function pointers, which
// cannot carry the kind along as data.
template <Kind kind> bool isKindOpen(int)
{
    return isOpen(kind);
}

// Needs both the New Year's version and the event itself: in an ordinary version these banners
// stay away whatever the server says.
bool isNewYearOpen(int activity)
{
    return game_config::IS_NEWYEAR_VERSION && isOpen(Kind::newYear, activity);
}

// The New Year's window has a page for all that is paid, and the ordinary one a part of that.
bool isNewYearPayOpen(int)
{
    return game_config::IS_NEWYEAR_VERSION && eventWindows::hasTotalPay();
}

// The counterpart of isNewYearPayOpen. Both entries use the same banner, and as the two tests
// demand opposite versions, at most one of them is in the list.
bool isOrdinaryPayOpen(int activity)
{
    return !game_config::IS_NEWYEAR_VERSION && isWindowOpen(activity);
}

// An entry that gives only a banner and a number opens the ordinary event window and is shown
// while that event is open. Others name their own functions.
struct Entry {
    std::string_view banner;
    int activity;
    void (*open)(int activity) = openWindow;
    bool (*isShown)(int activity) = isWindowOpen;
};

// From top to bottom.
constexpr std::string_view presentBanner = "Activity-Recharge-Present-Brisco-PlayersActiveness-ip.png";
constexpr Entry entries[]{
    {"Activity-Hero-Greet-New-Year-ip.png", event_ids::springDays, openNewYear, isNewYearOpen},
    {"Activity-New-Year-Bonus-ip.png", event_ids::shopForItems, openNewYear, isNewYearOpen},
    {"Activity-Qualifying-Exclusive-Jersey-ip.png", event_ids::rankings, openNewYear, isNewYearOpen},
    {presentBanner, eventWindows::totalPayActivity, openNewYear, isNewYearPayOpen},
    {"Activity-Recharge-Superstar-ip.png", event_ids::starCards, openStarCards, isKindOpen<Kind::star>},
    {presentBanner, eventWindows::totalPayActivity, openWindow, isOrdinaryPayOpen},
    {"Activity-Roll-ip.png", event_ids::carnival, openCarnival, isKindOpen<Kind::roll>},
    {"Activity-Recharge-Newcomer-Big-Lotto-Pandect-ip.png", event_ids::lotto},
    {"Activity-Recharge-Vintrey-Ultimate-Combat-ip.png", event_ids::ultimateTrials},
    {"Activity-Recharge-Intense-Combat-Playoffs-Guess-ip.png", event_ids::quiz},
    {"Activity-Recharge-Ring-Kings-Championship-ip.png", event_ids::ring},
    {"Activity-Recharge-Meet-New-New-PlayersActiveness-ip.png", event_ids::gathering},
    {"Activity-Recharge-Tomorrow-Login-Gifts-ip.png", event_ids::loginDays},
    {"Activity-Recharge-30-Day-Check-ip.png", event_ids::checkIn},
    {"Activity-Recharge-First-Recharge-ip.png", event_ids::recharge},
    {"Activity-Recharge-6-RMB-ip.png", event_ids::firstRecharge},
    {"Activity-Recharge-Supplement-Energy-ip.png", event_ids::meals},
    {"Activity-Recharge-Sprint-Level-ip.png", event_ids::levelGifts},
    {"Activity-Open-Foundation-ip.png", event_ids::fund},
    {"Activity-Recharge-10-Succession-ip.png", event_ids::tenDraws},
    {"Activity-Recharge-Lotteryup-In-ip.png", event_ids::moreDraws, openScouting},
};

std::shared_ptr<Widget> rowFor(const Entry& entry)
{
    const auto row = layouts::get("Activitie_Unit.json");
    auto& banner = row->get<Image>("Image");
    banner.setPicture(entry.banner);
    // Keeps a reference to the entry, which is valid because the table lives as long as the
    // program. An entry from a local or temporary list would be gone by the time of the tap.
    banner.onTap([&entry] { entry.open(entry.activity); });
    auto& hint = banner.make<Image>("ArtText-Click-Advance-ip.png");
    hint.setScale(hintScale);
    // Measured from the banner's right edge: on one 600 wide the hint's middle is at 538, and 26
    // above the lower edge.
    hint.setPosition(banner.size().width - hintInset.x, hintInset.y);
    // Half a second in and half a second out, so the hint blinks once a second until the row is
    // removed.
    hint.run(act::forever(act::sequence({act::fadeIn(blink), act::fadeOut(blink)})));
    return row;
}

}

ActivitieLayer::ActivitieLayer()
    : BasicLayer(game_config::IS_NEWYEAR_VERSION ? "NY_Activitive_All.json" : "Activitie.json")
    , list(get<ScrollView>("Image_Background/ScrollView"))
{
    auto& window = get<Widget>("Image_Background");
    const auto [ribbons, stars] = cFX::createActivitie();
    // Depth decides what covers what: the ribbons lie behind the window, the stars over its
    // contents, and the title above the stars.
    inMiddle(*this, ribbons, {}, -1);
    inMiddle(window, stars, {}, 1);
    window.get<Widget>("Image_Title").setZ(2);
    mylib::growOpen(window, growth);
    get<Widget>("Button_close").onTap([] { SceneManager::removeCurLayer(); });
    showList();
}

// Fills the open list again instead of building a new layer, so the opening animation isn't
// repeated.
bool ActivitieLayer::showAnew()
{
    showList();
    return true;
}

// Old rows are removed first, or a second call would show the events twice. Each test is run
// again, so ended events drop out and new ones appear.
void ActivitieLayer::showList()
{
    list.removeChildren();
    for (const Entry& entry : entries)
        if (entry.isShown(entry.activity))
            list.add(rowFor(entry));
    list.lineUp(rowGap);
}
