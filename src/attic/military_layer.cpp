/*
 * Shows the strategist's skills in a grid, with one panel for the details of a skill and another
 * for raising it. Names and texts come from global_data, levels and fragments from the kept reply
 * MilitarySkillInfoRes, which is the only store of what the user has. An upgrade travels from the
 * button to the server; its answer comes to updateUI, is written into that kept reply, and the
 * screen is filled from there again.
 */
#include "attic/military_layer.h"

#include <string>

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/widgets/image.h"
#include "foundation/data/global_data.h"
#include "foundation/effects/effects.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/scenes/scene_manager.h"
#include "protocol/actions/team.h"

namespace {

constexpr double gap = 6;
constexpr int abreast = 4;

// By the skills' ids. One without a record hasn't been learnt.
Value known()
{
    return SceneManager::getKeepData("MilitarySkillInfoRes");
}

std::string level(const Value& skill)
{
    return std::to_string(known()[skill]["level"].integer());
}

// Relies on Values sharing their contents: known() returns a Value, and what is set in it has to
// show up in the next call of known().
void write(const Value& told)
{
    const Value skill = told["skill_template_id"];
    if (!known()) // the server has told them neither before nor when the screen was opened
        SceneManager::keepData("MilitarySkillInfoRes", Value::record());
    // A skill learnt just now has no record yet, and the loop below needs one to write into.
    if (!known()[skill])
        known().set(skill.number(), {{"skill_template_id", skill}});
    for (const std::string_view field : {"soul_num", "level"})
        known()[skill].set(field, told[field].number());
}

}

MilitaryLayer::MilitaryLayer()
    : BasicLayer("Military_Skills_List.json")
    , list(get<ScrollView>("Military_Skills_List_ScrollView"))
    , skillPanel(make<BasicLayer>("Military_Skills_Information.json"))
    , upgradePanel(make<BasicLayer>("Military_Skills_Update.json"))
{
    // Asked only when no reply is kept, and before showList, which reads the levels.
    if (!known())
        Actions::MilitarySkillInfoReq();
    skillPanel.setVisible(false);
    upgradePanel.setVisible(false);

    get<Widget>("SanGuo_Button_Close_Normal").onTap([] { SceneManager::tranforScene(scene_mode::main); });
    skillPanel.get<Widget>("SanGuo_Button_Close_Normal").onTap([this] { skillPanel.setVisible(false); });
    skillPanel.get<Widget>("SanGuo_Button_Normal").onTap([this] { showUpgrade(shown); });
    upgradePanel.get<Widget>("SanGuo-Button-Close_Normal").onTap([this] { upgradePanel.setVisible(false); });
    upgradePanel.get<Widget>("Button_Update").onTap([this] { Actions::UpgradeMilitarySkillReq(shown); });
    showList();
}

void MilitaryLayer::showList()
{
    for (const auto& [id, row] : global_data::military.fields()) {
        // The key is turned into a number, the form in which the skill is later looked up and
        // sent.
        const Value skill = Value(id).number();
        const auto cell = layouts::get("Military_Skills_List_ScrollView.json");
        list.add(cell);
        cell->get<Widget>("Military_Skills_List_Text").setText(row["NAME"].text());
        IconManager::show(cell->get<Image>("Technical_4061"), IconManager::strategistSkill(skill));
        cell->onTap([this, skill] { showMilitary(skill); });
        // The list owns the cell and this is just a reference, so emptying the list would mean
        // emptying cells too.
        cells.push_back({skill, *cell});
    }
    list.lineUp(gap, abreast);
    updatePanel();
}

void MilitaryLayer::showMilitary(const Value& skill)
{
    // Remembered first, because both the way to the upgrade panel and the upgrade request use
    // shown.
    shown = skill;
    const Value row = global_data::military[skill];
    std::string lines;
    // A slash in the text stands for a line break: "a/b" becomes two lines.
    for (const std::string& line : text::split(row["REMARK"].text(), "/"))
        lines += line + "\n";
    const auto& page = skillPanel.get<Widget>("Military_Skill");
    page.get<Widget>("Skills_Name").setText(row["NAME"].text());
    page.get<Widget>("Skills_Text").setText(lines);
    page.get<Widget>("Skills_Level_Number").setText(level(skill));
    IconManager::show(page.get<Image>("Technical_4061"), IconManager::strategistSkill(skill));
    auto& stage = skillPanel.get<Widget>("Image_Position");
    // Otherwise the effect of the skill viewed before would go on playing beneath the new one.
    stage.removeChildren();
    inMiddle(stage, cFX::createJunshiSkillShow(skill));
    skillPanel.setVisible(true);
}

// Doesn't set shown, which is what the update button sends, so showMilitary has to have run for
// the same skill.
void MilitaryLayer::showUpgrade(const Value& skill)
{
    upgradePanel.get<Widget>("Panel_Text/Text_Skill_Name")
        .setText(global_data::military[skill]["NAME"].text());
    IconManager::show(upgradePanel.get<Image>("Skill_Update_Background/SanGuo_Technical_Frame_Background"),
        IconManager::strategistFragment(skill));
    upgradePanel.setVisible(true);
}

// What the user has of each skill now.
void MilitaryLayer::updatePanel()
{
    for (const auto& [skill, cell] : cells) {
        cell.get<Widget>("Level_Text").setText(level(skill));
        cell.get<Widget>("Military_Text_03").setText(text::number(known()[skill]["soul_num"].number()));
    }
    // Runs even while the panel is hidden and no skill has been chosen; showMilitary writes the
    // level anew when it opens the panel.
    skillPanel.get<Widget>("Military_Skill/Skills_Level_Number").setText(level(shown));
}

void MilitaryLayer::takeOver(const Screen& before)
{
    // The cast to a reference throws when the earlier screen is of another class.
    const auto& other = dynamic_cast<const MilitaryLayer&>(before);
    // The details come first, since showMilitary also sets shown for the upgrade panel.
    if (other.skillPanel.visible())
        showMilitary(other.shown);
    if (other.upgradePanel.visible())
        showUpgrade(other.shown);
}

void MilitaryLayer::updateUI(std::string_view event, const Value& data)
{
    if (event != "skill.UpgradeMilitarySkillRes")
        return;
    // Has to come before updatePanel, which reads the kept records and not this message.
    write(data["skill_info"]);
    upgradePanel.setVisible(false);
    updatePanel();
}
