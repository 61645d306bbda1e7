// The strategist's skills.
#include "engine/widgets/scroll_view.h"
#include "modes/support.h"

namespace {

// Opens the strategist's layer, raises the first skill through its two panels, and checks that the
// row in the list follows. The server's answer updates that row without the layer being opened
// again.
class MilitaryTest : public ModeTest { };

TEST_F(MilitaryTest, SkillsAreRaisedWithFragments)
{
    SceneManager::addLayerClass("military_layer");
    pass(0.1);
    look("strategist");
    auto& list = stage::runningScene()->get<ScrollView>("Military_Skills_List_ScrollView");
    auto& first = dynamic_cast<Widget&>(*list.children().front());
    auto& last = dynamic_cast<Widget&>(*list.children().back());
    // Level and fragments are joined to be compared at once: a skill not yet gained shows 0 for
    // both. Further down, 38 is level 3 with 8 fragments.
    EXPECT_EQ(last.get<Widget>("Level_Text").text() + last.get<Widget>("Military_Text_03").text(), "00");
    tapOn(first);
    pass(0.5);
    look("strategist-skill");
    EXPECT_EQ(text("Skills_Text"), "对手命中率降低5-14%\n持续7回合，冷却22回合\n");
    tapOn("Panel_Skill/SanGuo_Button_Normal");
    look("strategist-upgrade");
    tapOn("Button_Update");
    EXPECT_FALSE(stage::runningScene()->get<Widget>("Panel_Update").parent()->visible());
    EXPECT_EQ(text("Skills_Level_Number"), "3");
    EXPECT_EQ(first.get<Widget>("Level_Text").text() + first.get<Widget>("Military_Text_03").text(), "38");

    SceneManager::keepData("MilitarySkillInfoRes", {}); // as when the server hasn't told them
    // With no kept skills to change, the row must take level 1 and 2 fragments from the news
    // itself.
    SceneManager::notifyUpdateUI("skill.UpgradeMilitarySkillRes",
        {{"skill_info", {{"skill_template_id", 514011}, {"level", 1}, {"soul_num", 2}}}});
    EXPECT_EQ(first.get<Widget>("Level_Text").text() + first.get<Widget>("Military_Text_03").text(), "12");
}

}
