/*
 * Turns a roster card into a player who drinks, and keeps the account of it. drink() asks the
 * subclass whether it accepts, then books the drink twice: the stock that the screen shares goes
 * down and his own count in drunk goes up. send() later makes one request of that count and takes
 * the amounts from the user's items once the server has agreed. The constructor alters a borrowed
 * card, so the destructor has to run before the roster uses it again.
 */
#include "growth/drinks/drinking_player.h"

#include <algorithm>

#include "core/text.h"
#include "foundation/settings/sound_manager.h"
#include "foundation/user/kept.h"
#include "foundation/user/roster.h"
#include "protocol/doubt.h"

namespace {

constexpr double trainingMoved = 20; // points to the right of the card's middle

}

DrinkingPlayer::DrinkingPlayer(PlayerCenterNodeLayer& ownCard, Drinks& allDrinks, std::string_view caption)
    : card(ownCard)
    , id(ownCard.tag())
    , bar(card.get<LoadingBar>("ProgressBar_youhao"))
    , label(card.get<Widget>("AtlasLabel_progressbar_num_youhao"))
    , drinks(allDrinks)
    , labelPlace(label.position())
{
    card.get<Widget>("Text_Friendly").setText(caption);
    card.get<Widget>("Icon_Prompt_Point_1").setVisible(false);
    card.onTap({}); // it no longer leads to the player
    if (!isThirsty())
        showTraining();
}

DrinkingPlayer::~DrinkingPlayer()
{
    label.setPosition(labelPlace);
    card.onTouch({});
}

bool DrinkingPlayer::isThirsty() const
{
    return !Global_Config::isTraining(card.role());
}

void DrinkingPlayer::showTraining()
{
    for (const std::string_view part :
        {"ProgressBar_youhao", "ProgressBar_background_purple", "Text_Friendly"})
        card.get<Widget>(part).setVisible(false);
    label.setText("战术训练中...");
    label.setPosition(card.size().width / 2 + trainingMoved, labelPlace.y);
    card.setTouchable(false);
}

void DrinkingPlayer::showBar(std::string_view picture, double amount, double full)
{
    bar.setPicture(picture);
    // Without a full amount there is nothing to divide by and the bar stays empty; 30 of 120 gives
    // 25.
    bar.setPercent(full > 0 ? amount * 100 / full : 0);
    label.setText(text::format("%d/%d", {amount, full}));
}

bool DrinkingPlayer::drink(std::size_t size)
{
    if (!accepts(drinks[size]))
        return false;
    soundManager::playSound_drink();
    --drinks[size].held;
    ++drunk[size];
    take(drinks[size].worth);
    return true;
}

double DrinkingPlayer::unsentWorth() const
{
    double worth = 0;
    for (std::size_t size = 0; size < drinks.size(); ++size)
        worth += drinks[size].worth * drunk[size];
    return worth;
}

void DrinkingPlayer::send()
{
    if (std::ranges::count(drunk, 0) == std::ssize(drunk))
        return;
    const Value amounts = Value::list();
    for (std::size_t size = 0; size < drinks.size(); ++size)
        amounts.push({{"res_id", drinks[size].id}, {"res_val", drunk[size]}});
    // After agreement the count starts again from zero. After a refusal it stays as it is, so the
    // next call sends the same amounts along with newer ones. Without an answer it is dropped and
    // the items are left alone.
    if (tell(amounts))
        for (const Value& amount : amounts)
            kept::changeItemCount(amount["res_id"], -amount["res_val"].number());
    else if (cNetwork::isAnswering())
        return;
    drunk = {};
}

void DrinkingPlayer::hasDrunk(const Amounts& amounts)
{
    // Replaces the count and replays its total worth through grow() instead of take(), so no
    // effect plays. The shared stock isn't touched here; countDrinks() subtracts these drinks.
    drunk = amounts;
    if (const double worth = unsentWorth(); worth > 0) {
        grow(worth);
        show();
    }
}
