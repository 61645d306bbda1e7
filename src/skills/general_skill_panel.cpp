/*
 * Fills a popup for one general's skill from three places: the skill's table row, the user's
 * record of it and the price of its next level. The panel stores only the skill's id and the level
 * last drawn; record() and price() look their values up afresh, so a redraw shows what is kept by
 * then. show() has to come first, because renew(), showCost() and the buttons work on the id it
 * stores. The panel checks an upgrade itself but leaves the request to its owner, which calls
 * renew() afterwards.
 */
#include "skills/general_skill_panel.h"

#include <utility>

#include "core/text.h"
#include "engine/widgets/bars.h"
#include "engine/widgets/text_label.h"
#include "foundation/data/global_data.h"
#include "foundation/effects/effects.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/screens/game_common.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/kept.h"
#include "foundation/user/user_data.h"
#include "skills/generals.h"

GeneralSkillPanel::GeneralSkillPanel(Screen owner)
    : BasicLayer("SanGuo_Military_Hero.json")
    , screen(std::move(owner))
{
    setVisible(false);
    get<Widget>("SanGuo_Button_Close_Normal").onTap([this] { setVisible(false); });
    // The handlers read the member at the tap, so they follow the skill shown and are set just
    // once.
    get<Widget>("Sanguo_Button_Add_Normal").onTap([this] { screen.showSources(skill); });
    get<Widget>("SanGuo_Button_Normal").onTap([this] { upgrade(); });
}

Value GeneralSkillPanel::record() const
{
    return kept::skill(skill);
}

bool GeneralSkillPanel::isHighest() const
{
    return record()["level"].integer() >= generals::highestLevel();
}

// The highest level gets an empty value in place of a row, so showProgress finds no experience to
// divide by and upgrade has to test for that level before it compares gold.
Value GeneralSkillPanel::price() const
{
    return isHighest() ? Value() : global_data::skill_up[record()["level"]];
}

void GeneralSkillPanel::show(const Value& chosen)
{
    // The id has to be stored before the helpers run, as they all read it.
    skill = chosen;
    showGeneral();
    showProgress();
    showCost();
    setVisible(true);
}

void GeneralSkillPanel::renew()
{
    if (!visible())
        return;
    // Taken before showProgress overwrites the member. With 3 on show and 4 now kept, 4 > 3 plays
    // the effect; if only experience was gained, the numbers change without it.
    const int before = level;
    showProgress();
    showCost();
    if (level > before)
        cFX::playAlone(*this, cFX::createShowSkillUpFX(), {}, 1);
}

void GeneralSkillPanel::showSameAs(const GeneralSkillPanel& before)
{
    // The earlier panel must be open, and its skill must still have a kept record; otherwise this
    // one stays hidden.
    if (before.visible() && kept::skill(before.skill))
        show(before.skill);
}

void GeneralSkillPanel::showGeneral()
{
    const Value row = global_data::activeSkill_data[skill];
    const auto& page = get<Widget>("SanGuo_Military_Hero_Information");
    generals::showFigure(page.get<Image>("Image_Position/Image_Hero_Bg"), skill);
    page.get<Widget>("Military_Hero_Name").setText(row["GENERAL"].text());
    page.get<Widget>("Military_Hero_Text").setText(generals::positionName(skill));
    page.get<Widget>("Military_Hero_Text_02_0").setText(generals::boundPlayer(skill));
    page.get<Widget>("Skills_Text_01_0").setText(row["exclusive_dec"].text());
    page.get<Widget>("Skills_Name_Text").setText(row["NAME"].text());
    IconManager::show(page.get<Image>("Icon_SanGuo_Demol_Background"), IconManager::generalPortrait(skill));
    IconManager::show(page.get<Image>("Icon_Skill_Demo_1"), IconManager::generalSkill(skill));
    generals::showTag(get<Image>("SKILL_TAG"), skill);
}

void GeneralSkillPanel::showProgress()
{
    const Value known = record(), needed = price()["exp"];
    level = known["level"].integer();
    const auto& page = get<Widget>("SanGuo_Military_Hero_Information");
    page.get<Widget>("Military_Hero_Level_Number").setText(std::to_string(level));
    const std::string holder = generals::playerName(known["role_template_id"]);
    // The list of remarks is indexed with the level itself, without subtracting one.
    page.get<Widget>("Military_Hero_Text_02").setText(holder.empty() ? "无" : holder);
    page.get<Widget>("Skills_Text_01")
        .setText(global_data::activeSkill_data[skill]["REMARK"].at(std::size_t(level)).text());

    const auto& bar = page.get<Widget>("Slice9_Favor_Advanced_Background");
    bar.get<Widget>("Label_Level")
        .setText(isHighest() ? "MAX" : text::format("%d/%d", {known["exp"].number(), needed}));
    // With 30 of 120 experience the bar stands at 25 percent. When nothing is needed, as at the
    // highest level, the other branch avoids a division by zero and shows it full.
    bar.get<LoadingBar>("ProgressBar_84")
        .setPercent(needed.number() > 0 ? known["exp"].number() * 100 / needed.number() : 100);
    get<Widget>("Slice9_Data_Background/Jianghun_Number").setText(text::number(known["soul_num"].number()));
}

void GeneralSkillPanel::showCost()
{
    game_common::showPrice(get<TextLabel>("Slice9_Data_Background_Up/Update_Cost_0"),
        price()["gold"].number(), cUserData::user().gold);
}

// The first obstacle found is the one the user reads. Gold equal to the price is enough, and so is
// any number of souls above zero; only then does the owner get the request.
void GeneralSkillPanel::upgrade()
{
    if (isHighest())
        tips_layer::createFadeTips("等级已满");
    else if (cUserData::user().gold < price()["gold"].number())
        tips_layer::createFadeTips("金币不足");
    else if (record()["soul_num"].number() <= 0)
        tips_layer::createFadeTips(screen.noSouls);
    else
        screen.upgrade(skill);
}
