// Talents, and what makes attributes larger than a player's own.
#include "foundation/data/global_data.h"
#include "players/attribute_bonus.h"
#include "players/support.h"
#include "protocol/actions/user.h"
#include "tutorial/follow.h"

namespace {

using testing::ElementsAre;

class PlayerTalentTest : public PlayerTest { };

TEST_F(PlayerTalentTest, GoldRaisesThemAsFarAsHisLevelAllows)
{
    open(star);
    tap(tab(3));
    // Lists count from 1, so this is the talent of Button_Add_01. The value shares the kept
    // record: its level is read again below without fetching it, and setting it changes what the
    // screen is built from.
    const Value talent = kept::role(star)["passive_skill_vec"].at(1);
    const double gold = cUserData::user().gold, power = number("Character_Back/AtlasLabel_150");
    tap("Button_Add_01"); // from the third level
    pass(0.1);
    look("talent");
    EXPECT_EQ(says("Unlock_Area_01/Text_01"), "Lv.4");
    EXPECT_EQ(talent["level"], Value(4));
    // The price stands in the row of the level he leaves, 3, not of the one he reaches.
    EXPECT_EQ(cUserData::user().gold, gold - global_data::passiveSkill_upgrade_data["3"]["gold"].number());
    EXPECT_GT(number("Character_Back/AtlasLabel_150"), power);
    server.requests();

    cUserData::user().gold = 7999;
    tap("Button_Add_01");
    EXPECT_TRUE(isTold("金币不足"));
    talent.set("level", 5); // the next one takes more than his 31 levels
    // The screen is taken away and shown again because the levels are changed behind its back. The
    // second talent gets as many levels as there are rows, which is the highest, so its button is
    // gone.
    screen().removeSelf();
    kept::role(star)["passive_skill_vec"].at(2).set("level", global_data::passiveSkill_upgrade_data.size());
    show(star);
    look("talent-limits");
    EXPECT_FALSE(shows("Unlock_Area_01/Slice9_Data_Background"));
    EXPECT_EQ(says("Unlock_Area_01/Text_02"),
        "需要球员等级Lv." + global_data::passiveSkill_upgrade_data["6"]["lev_limit"].text());
    EXPECT_FALSE(shows("Button_Add_02"));
    tap("Button_Add_01");
    EXPECT_TRUE(isTold("球员等级不足"));
    // Now the level of the whole team is too low, which is told before anything about the talent
    // itself.
    kept::userInfo().set("level", 4);
    tap("Button_Add_03");
    EXPECT_TRUE(isTold("球队达到5级开放球员天赋"));
    EXPECT_THAT(asked(), ElementsAre());
}

TEST_F(PlayerTalentTest, TheTutorialAsksForTheFirstStep)
{
    // Opened once so that the roles are kept, then closed again: talent, tutorial and gold must be
    // set before the screen is built.
    open(star);
    screen().removeSelf();
    const Value talent = kept::role(star)["passive_skill_vec"].at(1);
    talent.set("level", 1);
    GuideManager::state() = {.modeSection = GuideManager::mode::gift};
    cUserData::user().gold = 0;
    show(star);
    EXPECT_TRUE(GuideManager::isSection(GuideManager::mode::gift_finish))
        << "he can't pay, and isn't held up";
    screen().removeSelf();

    // Takes the real gold back from the server, so that this time the step can be paid and has to
    // be done by following the guide.
    Actions::currencyReq(Value::list());
    GuideManager::gotoGuide(GuideManager::mode::gift);
    show(star);
    look("talent-tutorial");
    EXPECT_TRUE(followGuide());
    EXPECT_TRUE(GuideManager::isSection(GuideManager::mode::gift_finish));
    EXPECT_EQ(asked(), std::vector<std::string>({"skill.UpgradePassiveSkillReq", "user.UserResValueReq"}));
}

TEST_F(PlayerTalentTest, EquipmentTitlesAndSuperstarLevelAddToAttributes)
{
    // Rows made up for easy sums. The first grows by a fixed value for each level, the second has
    // a share in percent.
    global_data::equip.set(1, {{"type_id", 1}, {"rebound", 10}, {"rebound_value", 2}, {"dunk_value", 9}});
    global_data::equip.set(2, {{"type_id", 7}, {"grade", 1}, {"rebound", 20}, {"rebound_percentage", 0.29}});
    global_data::legend.set(1, {{"value", 0.1}});
    const Value role{{"role_template_id", 100013}, {"rebound", 100}};
    // Puts one piece of equipment on him in place of the last and gives the bonus of the first
    // attribute, here the rebound. Titles and superstar level set further down stay in force for
    // later calls.
    const auto bonus = [&](int equipment, const Value& level, const Value& refinement) {
        role.set("equipped_info_vec",
            Value::list(
                {{{"equip_template_id", equipment}, {"level", level}, {"refine_level", refinement}}}));
        return players::bonusesOf(role)[0];
    };
    EXPECT_EQ(bonus(0, 0, 0), 0);
    // 10 and three levels of 2 make 16.
    EXPECT_EQ(bonus(1, 3, {}), 16);
    EXPECT_EQ(players::bonusesOf(role)[1], 0) << "what adds nothing doesn't grow";
    // 20 and 0.29 of it make 25.8, cut to 25. A refinement of 99 adds nothing.
    EXPECT_EQ(bonus(2, {}, 99), 25) << "its own share of 20";
    // 50 and 0.0725 of it make 53.625, again without the fraction.
    EXPECT_EQ(bonus(2, 10, 10), 53) << "20 and 30, and 0.0725 of that";
    SceneManager::keepData("user.GetEastWestMvpInfoRes", {{"west_weekly_mvp", {{"mvp_id", 100013}}}});
    EXPECT_EQ(bonus(1, 3, {}), 22);
    role.set("superstar_level", 1);
    // His own 100 and the bonus of 22 make 122. A tenth is 12.2, of which 12 is added to the 22.
    EXPECT_EQ(bonus(1, 3, {}), 34) << "a tenth of 122 more, without its fraction";
}

}
