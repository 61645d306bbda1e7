/*
 * Shows up to three talents of a player and raises one when its button is tapped. The constructor
 * wires each line that holds a talent; a tap runs through upgrade, which checks the conditions
 * here, leaves the request to talents::raise and lets celebrate redraw the line. Nothing about the
 * talents is kept in the page: each method reads the player's record again, so a redraw after the
 * request shows the new level.
 */
#include "players/training/player_talent_page.h"

#include <algorithm>
#include <string>

#include "core/text.h"
#include "engine/widgets/image.h"
#include "foundation/data/global_data.h"
#include "foundation/data/unlock_ids.h"
#include "foundation/effects/effects.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/screens/game_common.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/tips/unlocking.h"
#include "foundation/user/user_data.h"
#include "players/training/talents.h"
#include "tutorial/guide_manager.h"

namespace {

constexpr double effectScale = 0.5;

}

PlayerTalentPage::PlayerTalentPage(TeamPlayerInfo& owner)
    : PlayerPage(owner, "New_Info_ScrollView_05.json")
{
    for (int line = 1; line <= talents::most; ++line) {
        auto& button = layout->get<Widget>(text::format("Button_Add_%02d", {line}));
        const Value id = talent(line)["skill_template_id"];
        row(line).setVisible(bool(id));
        button.setVisible(bool(id));
        // A line without a talent stays hidden and gets no handler, so the methods below are not
        // called from it by a tap.
        if (!id)
            continue;
        auto& holder = row(line).get<Widget>("Player_Tianfu_Back");
        IconManager::show(holder.get<Image>("Icon_Skill_Demo"), IconManager::talent(id));
        tips_layer::explainWhileHeld(holder, id, screen.id);
        row(line).get<Widget>("Title").setText(global_data::passiveSkill_data[id]["NAME"].text());
        button.onTap([this, line] { upgrade(line); });
        showTalent(line);
    }
    showRedPoint();
}

Value PlayerTalentPage::talent(int line) const
{
    // Lines count from 1, like the numbers in the widgets' names, and index the list of talents
    // unchanged.
    return screen.myinfo().talents().at(std::size_t(line));
}

Widget& PlayerTalentPage::row(int line) const
{
    return layout->get<Widget>(text::format("Unlock_Area_%02d", {line}));
}

void PlayerTalentPage::showTalent(int line)
{
    const talents::Step step = talents::stepFrom(talent(line));
    const bool grownUp = screen.myinfo().level() >= step.playerLevel;
    auto &cost = row(line).get<Widget>("Slice9_Data_Background"), &need = row(line).get<Widget>("Text_02");
    row(line).get<Widget>("Text_01").setText(text::format("Lv.%d", {talent(line)["level"]}));
    // Price and level demand take turns. With a step that needs level 20, a player of level 18
    // shows the demand and one of level 20 the price; at the highest talent level both vanish, and
    // the button too.
    cost.setVisible(step.exists && grownUp);
    need.setVisible(step.exists && !grownUp);
    need.setText(text::format("需要球员等级Lv.%d", {step.playerLevel}));
    layout->get<Widget>(text::format("Button_Add_%02d", {line})).setVisible(step.exists);

    game_common::showPrice(cost.get<TextLabel>("Coins_Number"), step.gold, cUserData::user().gold);
}

void PlayerTalentPage::showRedPoint()
{
    const Role role = screen.myinfo();
    // One talent within the player's level is enough for the point. Gold is left out here, so it
    // can show while the user is short of it.
    const bool canGrow = std::ranges::any_of(role.talents(), [&](const Value& one) {
        const talents::Step step = talents::stepFrom(one);
        return step.exists && role.level() >= step.playerLevel;
    });
    screen.get<Widget>("Background/Icon_Prompt_Point_03")
        .setVisible(canGrow && Global_Config::isModeUnLock(unlock_ids::talents, false));
}

void PlayerTalentPage::upgrade(int line)
{
    const talents::Step step = talents::stepFrom(talent(line));
    if (!Global_Config::isModeUnLock(unlock_ids::talents) || !step.exists)
        return;
    if (screen.myinfo().level() < step.playerLevel)
        return tips_layer::createFadeTips("球员等级不足");
    if (step.gold > cUserData::user().gold)
        return tips_layer::createFadeTips("金币不足");
    // The callback runs when the reply was about another player, and the line is still redrawn
    // then, because raise returns true.
    if (talents::raise(screen.id, talent(line), [this] { screen.tellRoster(); }))
        celebrate(line);
    // Reached after a failed request too, but not after the early returns above.
    talents::teachNext();
}

void PlayerTalentPage::celebrate(int line)
{
    showTalent(line);
    showRedPoint();
    screen.showPower(TeamPlayerInfo::Power::celebrated);

    // One effect is remembered for all lines, so raising a second talent also ends the effect on
    // the first. The weak pointer yields nothing once the effect is gone.
    if (const auto last = upgradeFx.lock())
        last->removeSelf();
    const auto effect = cFX::talentUpgrade();
    effect->setScale(effectScale);
    upgradeFx = inMiddle(row(line).get<Widget>("Icon_Skill_Demo"), effect);
}

// Where it has been taken, or can't be, there is nothing to point at.
void PlayerTalentPage::teach() const
{
    const Value first = talent(1);
    // The test for a talent comes first, as the later ones read its level and its step.
    const bool canGrow = first && first["level"].number() <= 1 && talents::canRise(first, screen.myinfo())
        && talents::stepFrom(first).gold <= cUserData::user().gold
        && Global_Config::isModeUnLock(unlock_ids::talents, false);
    if (canGrow)
        GuideManager::guideMainScene(layout->get<Widget>("Button_Add_01"));
    else
        talents::teachNext();
}
