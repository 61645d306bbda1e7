/*
 * Fills one layout with the stage in the current target. show() stores the target, empties the
 * reward places and then branches on whether the stage has a city row: a city gets its guardians,
 * rewards and remaining tries, a stronghold a few fixed texts. The buttons come after that branch
 * because they depend on the record and may blank a text that the branch has written. Reputation,
 * tokens and tickets are read afresh from the user's data and can also be renewed alone.
 */
#include "modes/sanguo/stage_panel.h"

#include "core/text.h"
#include "engine/widgets/image.h"
#include "foundation/data/global_data.h"
#include "foundation/data/sanguo_stages.h"
#include "foundation/data/thing_ids.h"
#include "foundation/device/native.h"
#include "foundation/effects/effects.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/screens/controls.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/kept.h"
#include "foundation/user/user_data.h"
#include "modes/rewards.h"
#include "modes/sweep_layer.h"

namespace sanguo {

namespace {

// The layout numbers these icons 01 to 05. A city fills at most the first three, a stronghold
// none.
constexpr int rewardPlaces = 5;
constexpr int fullTokens = 12; // those of the user are shown beside it

std::string frameOf(int guardian)
{
    return text::format("Equipment_Icon_%02d", {guardian});
}

void tellDesigners(double difficulty)
{
    if (cTools::isDebugVersion())
        tips_layer::createFadeTips(text::format("难度: %d", {difficulty}));
}

}

// The layout is held by reference, so it must outlive the panel. The selection effect becomes a
// child of the guardians' widget and so disappears with it when a stronghold is shown.
StagePanel::StagePanel(const Node& ownLayout)
    : challengeButton(ownLayout.get<Widget>("Panel_box_menu/Button_challenge"))
    , layout(ownLayout)
    , guardians(ownLayout.get<Widget>("Figure_Property_Background"))
    , selection(cFX::createSanguoSelected_General())
{
    selection->setPosition(guardians.get<Widget>(frameOf(1)).box().centre());
    guardians.add(selection);
    showReputation();
}

void StagePanel::showReputation() const
{
    layout.get<Widget>("Sanguo_Value/Label_83").setText(text::number(cUserData::user().reputation));
}

void StagePanel::showTokens() const
{
    layout.get<Widget>("Sanguo_Tili/Label_sanguo_token")
        .setText(text::format("%d/%d", {cUserData::user().sanguo_token, fullTokens}));
}

void StagePanel::showTickets() const
{
    layout.get<Widget>("Panel_text/Label_100").setText(text::number(kept::itemCount(thing_ids::sweepTicket)));
}

void StagePanel::show(const Target& chosen)
{
    target = chosen;
    layout.get<Widget>("Panel_text/Label_12").setText(text::number(movesForMatch));
    showTokens();
    // Places are hidden first, since the last stage may have filled some that this one leaves
    // empty.
    for (int place = 1; place <= rewardPlaces; ++place)
        showReward(place, {});
    const Value city = target.city();
    // A stronghold has no row in the city table, and that alone decides which of the two views is
    // built.
    guardians.setVisible(bool(city));
    city ? showCity(city) : showStronghold();
    showButtons();
    showTickets();
    tellDesigners(target.difficulty());
}

void StagePanel::showCity(const Value& city)
{
    for (int guardian = 1; guardian <= sanguo_stages::guardians; ++guardian)
        showGuardian(guardian, city);
    selection->setPosition(guardians.get<Widget>(frameOf(target.guardian)).box().centre());
    // The first reward goes with the chosen guardian, so guardian 2 reads ITEM02. The other two
    // belong to the city as a whole.
    showReward(1, city[text::format("ITEM%02d", {target.guardian})]);
    showReward(2, modes::iconOf(city["BAG01"]));
    showReward(3, modes::iconOf(city["BAG02"]));

    const Value general = city[text::format("Guardian_ID%d", {target.guardian})];
    layout.get<Widget>("Panel_text/Label_tarvens")
        .setText(city["NAME"].text() + " " + global_data::general_player_map[general]["sanguo"].text());
    layout.get<Image>("Image_medium_box/Sanguo_Image").setPicture(city["icon"].text());
    layout.get<Widget>("Panel_text/Label_challenge_number_0")
        .setText(text::format("%d/%d", {target.triesLeft(), sanguo_stages::dailyTries}));
    // Without tries left the same button offers to buy more of them instead of a challenge.
    layout.get<Widget>("Button_challenge/Label_challenge")
        .setText(target.triesLeft() == 0 ? "购买次数" : "挑战");
}

// Only those whom the user has beaten, and the next one, have colours.
void StagePanel::showGuardian(int guardian, const Value& city)
{
    auto& frame = guardians.get<Widget>(frameOf(guardian));
    IconManager::show(frame.get<Image>("JRVhead_18"),
        IconManager::generalPortrait(city[text::format("Guardian_ID%d", {guardian})]));
    // With two beaten, guardians 1 to 3 keep their colours and later ones turn grey. Without a
    // record they are all grey.
    const bool canMeet = target.record && guardian <= target.beaten() + 1;
    setGrey(frame, !canMeet);
}

void StagePanel::showStronghold()
{
    layout.get<Widget>("Panel_text/Label_tarvens")
        .setText(global_data::sanguo_prestige_name[target.stage]["stage_name"].text("不知名据点"));
    layout.get<Image>("Image_medium_box/Sanguo_Image").setPicture("MAP-SanGuo-Avatar-ip.png");
    layout.get<Widget>("Panel_text/Label_challenge_number_0").setText("1/1");
    layout.get<Widget>("Button_challenge/Label_challenge").setText("挑战");
}

void StagePanel::showReward(int place, const Value& thing) const
{
    auto& icon = layout.get<Widget>(text::format("Panel_small_box/Equipment-Icon-opp-%02d", {place}));
    // An empty value or 0 hides the place, and neither picture nor tip is loaded for it.
    const bool isFilled = thing.number() > 0;
    icon.setVisible(isFilled);
    if (!isFilled)
        return;
    IconManager::loadItem(icon, thing);
    tips_layer::explainWhileHeld(icon, thing);
}

// A city can be swept when all its guardians are beaten. Of a stage that isn't revealed only the name is
// known.
void StagePanel::showButtons() const
{
    const bool canSweep = target.beaten() >= sanguo_stages::guardians;
    for (const char* const name :
        {"Panel_text/Text_Tickets", "Panel_text/Label_100", "Panel_box_menu/Button_blue_x3"})
        layout.get<Widget>(name).setVisible(canSweep);
    layout.get<Widget>("Button_blue_x3/Label_Count").setText(text::number(target.triesLeft()));
    // The same rule as in showGuardian(): the button is there just for a guardian who isn't grey.
    challengeButton.setVisible(target.record && target.guardian <= target.beaten() + 1);
    layout.get<Widget>("Panel_text/Label_power_number").setText(target.record ? target.power().text() : "");
    // This blanks the count that showCity() or showStronghold() has just written, so it has to run
    // after them.
    if (!target.record)
        layout.get<Widget>("Panel_text/Label_challenge_number_0").setText("");
}

}
