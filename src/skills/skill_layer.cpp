/*
 * Lists every general's skill as a cell in a scrolling grid and reacts to taps: a skill the user
 * has opens the details panel, another one opens the places where its souls are won. The cells are
 * built once, in the constructor; later news only refreshes their numbers through the stored
 * entries. An upgrade goes from the panel through upgrade() to the server, and its answer returns
 * through updateUI().
 */
#include "skills/skill_layer.h"

#include <algorithm>
#include <functional>
#include <string>
#include <tuple>

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "foundation/data/global_data.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/popups/ui_property.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/controls.h"
#include "foundation/user/kept.h"
#include "protocol/actions/team.h"
#include "protocol/actions/user.h"
#include "skills/generals.h"
#include "skills/soul_sources_layer.h"

namespace {

constexpr double gap = 5;
constexpr int abreast = 4;

void showSources(const Value& skill)
{
    SoulSourcesLayer::open(skill, SoulSourcesLayer::Tries::ofReached);
}

bool isCarried(const Value& skill)
{
    return kept::skill(skill)["role_template_id"].number() > 0;
}

// First those that players carry, then the user's others, then those that he hasn't got; in each group from
// the guards to the centres.
std::vector<Value> sortedSkills()
{
    std::vector<Value> skills;
    for (const auto& [id, row] : global_data::activeSkill_data.fields())
        skills.push_back(Value(id).number());
    // The tuples are compared from left to right, and std::greater puts true before false and high
    // POS_ID before low. So (true, true, 2) comes before (true, false, 5), and that before (false,
    // false, 5). Equal ones keep the table's order.
    std::ranges::stable_sort(skills, std::greater(), [](const Value& skill) {
        return std::tuple(bool(kept::skill(skill)), isCarried(skill),
            global_data::activeSkill_data[skill]["POS_ID"].number());
    });
    return skills;
}

void turnGrey(const Widget& cell)
{
    for (const std::string_view part : {"Background", "Icon_SanGuo_Soul_Background"})
        setGrey(cell.get<Widget>(part));
}

}

SkillLayer::SkillLayer()
    : BasicLayer("SanGuo_Military_List.json")
    , list(get<ScrollView>("Outline_3/ScrollView_20"))
    , details(make<GeneralSkillPanel>(GeneralSkillPanel::Screen{
          "没有可用将魂", [this](const Value& skill) { upgrade(skill); }, showSources}))
{
    cUIProperty::createUserPropertyOn(*this);
    get<Widget>("Button_Close_Normal").onTap([] { SceneManager::tranforScene(scene_mode::main); });
    generals::fetchMissing();
    showList();
}

void SkillLayer::showList()
{
    int owned = 0;
    for (const Value& skill : sortedSkills()) {
        const auto cell = layouts::get("Hero_Unit.json");
        list.add(cell);
        const Value row = global_data::activeSkill_data[skill];
        cell->get<Widget>("Military_Skill_Name").setText(row["NAME"].text());
        cell->get<Widget>("Hero_Name").setText(row["GENERAL"].text());
        cell->get<Widget>("Military_Exp_Text").setText("位置:" + generals::positionName(skill));
        IconManager::show(
            cell->get<Image>("Icon_SanGuo_Demol_Background"), IconManager::generalPortrait(skill));
        IconManager::show(cell->get<Image>("Image_Skill_Icon/Image_Skill"), IconManager::generalSkill(skill));
        cell->get<Widget>("Icon_Generals_Skills_Already_Possession").setVisible(isCarried(skill));
        // The cast to void gives both branches the same type, which the conditional operator needs
        // here.
        kept::skill(skill) ? void(++owned) : turnGrey(*cell);
        cell->onTap([this, skill] { choose(skill); });
        // The entry only refers to the cell. The local pointer ends with this turn of the loop, so
        // the cell must stay in the list for as long as the entries are used.
        showEntry(entries.emplace_back(skill, *cell));
    }
    // Done once all cells are in: ten of them make rows of four, four and two.
    list.lineUp(gap, abreast);
    get<Widget>("Slice9_Data_Background/Skills_Number").setText(std::to_string(owned));
}

// Also runs for skills without a record, which are shown at level 1.
void SkillLayer::showEntry(const Entry& entry)
{
    const Value known = kept::skill(entry.skill);
    entry.cell.get<Widget>("Image_24/Label_Level").setText(std::to_string(known["level"].integer(1)));
    entry.cell.get<Widget>("Military_Soul_Number").setText(text::number(known["soul_num"].number()));
}

void SkillLayer::choose(const Value& skill)
{
    kept::skill(skill) ? details.show(skill) : showSources(skill);
}

// What it has brought arrives as news. Even a refused request may have shown that the balances were wrong.
void SkillLayer::upgrade(const Value& skill)
{
    Actions::UpgradeSkillReq(skill, 1);
    Actions::currencyReq(Value::list());
    // Draws the price against the gold known at this moment; a later change of balance is drawn by
    // updateUI.
    details.showCost();
}

// A change of currency touches only the cost, and only while the panel is open. An upgrade's
// answer renews the panel and the numbers in all cells, whereas order, greying and the count of
// owned skills stay as showList made them.
void SkillLayer::updateUI(std::string_view event, const Value&)
{
    if (event == "currencyChanged" && details.visible())
        details.showCost();
    if (event != "skill.UpgradeSkillRes")
        return;
    details.renew();
    for (const Entry& entry : entries)
        showEntry(entry);
}

void SkillLayer::takeOver(const Screen& before)
{
    // The cast throws std::bad_cast if the earlier screen is of another type, so this may only be
    // called between two screens of this class.
    details.showSameAs(dynamic_cast<const SkillLayer&>(before).details);
}
