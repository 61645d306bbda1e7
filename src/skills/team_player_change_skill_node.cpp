/*
 * Writes one skill into a piece of layout: names, pictures, position and level. It serves both the
 * rows of the list and the panel above them, whose picture widgets have different names and are
 * therefore passed in. What the buttons do is left to the screen, which gets at them through the
 * public references. The node owns no widget, so the layout must live as long as it does.
 */
#include "skills/team_player_change_skill_node.h"

#include <string>

#include "engine/widgets/image.h"
#include "engine/widgets/text_label.h"
#include "foundation/data/global_data.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/screens/controls.h"
#include "foundation/user/kept.h"
#include "skills/generals.h"

TeamPlayerChangeSkillNode::TeamPlayerChangeSkillNode(
    Widget& ownRoot, Pictures pictures, const Value& ownSkill)
    : skill(ownSkill)
    , root(ownRoot)
    , portraitFrame(root.get<Widget>("Icon_Sanguo_BG"))
    , takeAwayButton(root.get<Widget>("Button_Blue_Normal_01"))
    , giveButton(root.get<Widget>("Button_Blue_Normal_02"))
{
    const Value row = global_data::activeSkill_data[skill];
    IconManager::show(portraitFrame.get<Image>(pictures.portrait), IconManager::generalPortrait(skill));
    IconManager::show(root.get<Image>(pictures.icon), IconManager::generalSkill(skill));
    auto& name = root.get<TextLabel>("Skill_Text");
    name.setText(row["NAME"].text() + "/" + row["GENERAL"].text());
    generals::addTag(name, skill);
    root.get<Widget>("Level_Text_04").setText(generals::positionName(skill));
    showLevel();
}

void TeamPlayerChangeSkillNode::showLevel()
{
    // The level is read from the kept records at each call, so a call after an upgrade shows the
    // new one. It appears in two labels, which must agree.
    const std::string level = std::to_string(kept::skill(skill)["level"].integer());
    root.get<Widget>("Level_Number").setText(level);
    root.get<Widget>("Head_Level_BG/Head_Level_Label").setText(level);
}

void TeamPlayerChangeSkillNode::setPosError()
{
    setAvailable(takeAwayButton, false);
    setAvailable(giveButton, false);
    // Pointers, because a braced list can't hold references.
    for (Widget* const frame : {&portraitFrame, &root.get<Widget>("Icon_Sanguo_Skill")})
        setGrey(*frame);
}
