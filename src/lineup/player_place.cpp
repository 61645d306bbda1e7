/*
 * Sets up one place when it is constructed: the card's parts, the heart, the energy bar and the
 * marks over the card. The heart and the training flag are kept, so that showFresh() can later
 * show full energy without building the place again. The widgets are held by reference and must
 * outlive this object.
 */
#include "lineup/player_place.h"

#include "core/text.h"
#include "foundation/effects/effects.h"
#include "foundation/icons/star_row.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/roster.h"
#include "lineup/looks.h"

namespace {

constexpr double heartScale = 0.7, outScale = 0.9, evolvedScale = 0.65;
constexpr Vec2 trainingPlace{0, -2}, evolvedPlace{0, 64}; // from the middle of the card

constexpr std::string_view cardParts[]{"Common_Honeycomb_Background", "Avatar_Quality_Violet_2_Background",
    "JRV_Head_Demo", "Label_10", "Panel_Star"};

}

PlayerPlace::PlayerPlace(
    Widget& ownCard, LoadingBar& ownBar, Node& heartPlace, const Role& player, bool inLadder)
    : card(ownCard)
    , bar(ownBar)
{
    // Set either way, so that widgets which were hidden for a gap come back for a player.
    bar.parent()->setVisible(bool(player));
    for (const std::string_view part : cardParts)
        card.get<Widget>(part).setVisible(bool(player));
    // The heart stays null for a gap, and showFresh() relies on that.
    if (!player)
        return;
    const double energy = lineup::energyShare(player);
    heart = cFX::createPowerStatusFX(lineup::energyLook(energy).clip, heartScale);
    heartPlace.add(heart);
    // Training doesn't count in the ladder. This must be known before addMarks(), which reads the
    // flag.
    trains = !inLadder && Global_Config::isTraining(player);
    showEnergy(energy);
    showCard(player);
    addMarks(player, inLadder);
}

// Changes the display alone; the player's own energy isn't touched.
void PlayerPlace::showFresh() const
{
    if (heart && !trains)
        showEnergy(1);
}

void PlayerPlace::showCard(const Role& player) const
{
    const int id = player.id();
    card.setTag(id);
    tips_layer::explainWhileHeld(card, id);
    lineup::showPortrait(
        card.get<Image>("JRV_Head_Demo"), card.get<Image>("Avatar_Quality_Violet_2_Background"), player);
    card.get<Widget>("Label_10").setText(text::format("%d", {player.level()}));
    star_row::show(card, player.stars(), star_row::inLineups);
}

void PlayerPlace::addMarks(const Role& player, bool inLadder) const
{
    if (inLadder && lineup::isOut(player))
        inMiddle(card, lineup::outMark(outScale));
    if (trains)
        inMiddle(card, cFX::createPlayerTrain(), trainingPlace);
    if (player.isEvolved())
        inMiddle(card, lineup::evolvedMark(evolvedScale), evolvedPlace);
}

// Needs the heart, so it may be called only when there is a player. A share of 0.5 gives the tired
// look and a bar at 50 percent.
void PlayerPlace::showEnergy(double share) const
{
    const lineup::EnergyLook& look = lineup::energyLook(share);
    heart->play(look.clip, true);
    bar.setPicture(look.bar);
    bar.setPercent(share * 100);
}
