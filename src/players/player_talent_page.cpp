/*
 * Shows up to three talents of a player and lets the user raise each by one level for gold. The
 * talent is read from the kept record, and stepFrom() looks up what its next level takes;
 * showTalent(), showRedPoint() and upgrade() all judge by that step. After a successful request
 * upgrade() sees to the record and the gold first and to the line, the red point and the power
 * afterwards, since the display reads both.
 */
#include "players/player_talent_page.h"

#include <algorithm>
#include <string>

#include "core/text.h"
#include "engine/image.h"
#include "engine/sheets.h"
#include "foundation/data/global_data.h"
#include "foundation/effects/effects.h"
#include "foundation/global_config.h"
#include "foundation/mylib.h"
#include "foundation/tips_layer.h"
#include "foundation/user_data.h"
#include "players/role_update.h"
#include "protocol/actions.h"

namespace {

constexpr int lines = 3;           // a player has no more talents
constexpr int talentUnlock = 1109; // in the table `unlock`
constexpr double effectScale = 0.5;

// What leads from a level to the next one.
struct Step {
    double gold, playerLevel;
    bool exists; // else the level is the highest
};
// The gold stands in the row of the present level, the player level in that of the next. From
// level 4 the gold is that of row 4 and lev_limit that of row 5; if there is no row 5, exists is
// false.
Step stepFrom(const Value& talent)
{
    const double level = talent["level"].number();
    const Value next = global_data::passiveSkill_upgrade_data[level + 1];
    return {global_data::passiveSkill_upgrade_data[level]["gold"].number(), next["lev_limit"].number(),
        bool(next)};
}

}

PlayerTalentPage::PlayerTalentPage(TeamPlayerInfo& owner)
    : PlayerPage(owner, "New_Info_ScrollView_05.json")
{
    sheets::load("passive_skill.plist");
    for (int line = 1; line <= lines; ++line) {
        auto& button = layout->get<Widget>(text::format("Button_Add_%02d", {line}));
        const Value id = talent(line)["skill_template_id"];
        row(line).setVisible(bool(id));
        button.setVisible(bool(id));
        if (!id)
            continue;
        auto& holder = row(line).get<Widget>("Player_Tianfu_Back");
        holder.get<Image>("Icon_Skill_Demo")
            .setPicture(text::format("passiveSkill_%d.png", {id}), From::frame);
        tips_layer::explainWhileHeld(holder, id, screen.id);
        row(line).get<Widget>("Title").setText(global_data::passiveSkill_data[id]["NAME"].text());
        button.onTap([this, line] { upgrade(line); });
        showTalent(line);
    }
    showRedPoint();
}

Value PlayerTalentPage::talent(int line) const
{
    // Looked up at each call and not held by the page, as a late reply can replace all records.
    return screen.myinfo()["passive_skill_vec"].at(std::size_t(line));
}

Widget& PlayerTalentPage::row(int line) const
{
    return layout->get<Widget>(text::format("Unlock_Area_%02d", {line}));
}

void PlayerTalentPage::showTalent(int line)
{
    const Step step = stepFrom(talent(line));
    const bool grownUp = screen.myinfo()["level"].number() >= step.playerLevel;
    auto &cost = row(line).get<Widget>("Slice9_Data_Background"), &need = row(line).get<Widget>("Text_02");
    row(line).get<Widget>("Text_01").setText(text::format("Lv.%d", {talent(line)["level"]}));
    // One of three states: the price, the level he still needs, or neither at the highest level.
    // At player level 20 with a limit of 25 the need is shown, at 25 the price.
    cost.setVisible(step.exists && grownUp);
    need.setVisible(step.exists && !grownUp);
    need.setText(text::format("需要球员等级Lv.%d", {step.playerLevel}));
    layout->get<Widget>(text::format("Button_Add_%02d", {line})).setVisible(step.exists);

    auto& price = cost.get<TextLabel>("Coins_Number");
    price.setText(text::number(step.gold));
    price.setColour(cUserData::user().gold < step.gold ? mylib::redColor : Colour{255, 255, 255});
}

void PlayerTalentPage::showRedPoint()
{
    const Value role = screen.myinfo();
    // Gold isn't looked at: the point says that his level allows a step, even if the user can't
    // pay for it yet.
    const bool canGrow = std::ranges::any_of(role["passive_skill_vec"], [&](const Value& one) {
        const Step step = stepFrom(one);
        return step.exists && role["level"].number() >= step.playerLevel;
    });
    screen.get<Widget>("Background/Icon_Prompt_Point_03").setVisible(canGrow);
}

void PlayerTalentPage::upgrade(int line)
{
    const Step step = stepFrom(talent(line));
    if (!Global_Config::isModeUnLock(talentUnlock) || !step.exists)
        return;
    if (screen.myinfo()["level"].number() < step.playerLevel)
        return tips_layer::createFadeTips("球员等级不足");
    if (step.gold > cUserData::user().gold)
        return tips_layer::createFadeTips("金币不足");
    if (!Actions::UpgradePassiveSkillReq(screen.id, talent(line)["skill_template_id"]))
        return;

    // The reply only has to confirm whom it is about; the new level is counted up here, in the
    // kept record.
    if (role_update::isAbout(screen.id, SceneManager::getKeepData("UpgradePassiveSkillRes")))
        talent(line).set("level", talent(line)["level"].number() + 1);
    else
        screen.tellRoster(); // all players have been asked for anew
    Actions::currencyReq(Value::list());
    showTalent(line);
    showRedPoint();
    screen.showPower(TeamPlayerInfo::Power::celebrated);

    // A quick second upgrade takes away the effect of the last one, whichever line it was on. The
    // weak pointer is empty if that effect has already gone.
    if (const auto last = upgradeFx.lock())
        last->removeSelf();
    const auto effect = cFX::talentUpgrade();
    effect->setScale(effectScale);
    upgradeFx = inMiddle(row(line).get<Widget>("Icon_Skill_Demo"), effect);
}
