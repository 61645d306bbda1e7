// What one screen changes of the kept replies shows in every list that holds it.
#include "foundation/user/kept.h"

#include "foundation/data/global_data.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/support.h"

namespace {

using testing::Contains;
using testing::IsEmpty;
using testing::StartsWith;

// Fills the kept replies before each test with two pieces of equipment, one skill and one player.
// The player has records of his own for equipment 7 and the skill, so a test can see whether a
// change reaches both places.
struct KeptTest : GameTest {
    KeptTest()
    {
        SceneManager::keepData("EquipInfoRes",
            {{"equip_info_vec", Value::list({{{"equip_id", 7}, {"level", 1}}, {{"equip_id", 8}}})}});
        SceneManager::keepData("SkillInfoRes",
            {{"skill_info_vec", Value::list({{{"skill_template_id", 500001}, {"level", 1}}})}});
        // Members are initialised before the constructor's body runs, so wearer is ready here
        // although it is declared further down.
        kept::takeRoles(Value::list({wearer}));
    }

    const Value wearer{{"equipped_info_vec", Value::list({{{"equip_id", 7}, {"level", 1}}})},
        {"baskball_skill_vec", Value::list({{{"skill_template_id", 500001}, {"level", 1}}})}};
};

}

TEST_F(KeptTest, APlayerCarriesWhatHisEquipmentAndSkillHaveBecome)
{
    // The update names just the id and what has changed. It has to reach the equipment list and
    // the player's own record, which both start at level 1.
    kept::updateEquipment({{"equip_id", 7}, {"level", 5}});
    kept::updateSkill({{"skill_template_id", 500001}, {"level", 2}});

    EXPECT_EQ(kept::equipment(7)["level"], 5);
    // Places in a list count from 1, so this is the first record. It is read through wearer
    // itself, which sees the change because the kept list shares its contents.
    EXPECT_EQ(wearer["equipped_info_vec"].at(1)["level"], 5);
    EXPECT_EQ(kept::skill(500001)["level"], 2);
    EXPECT_EQ(wearer["baskball_skill_vec"].at(1)["level"], 2);

    kept::removeEquipment(8);
    EXPECT_EQ(kept::equipment().size(), 1u);
}

TEST_F(KeptTest, WhatIsUsedUpLeavesTheBagAndWhatIsNewComesIntoIt)
{
    global_data::load();
    kept::takeItems(Value::list({{{"item_template_id", 403001}, {"item_count", 3}}}));

    // Taking 5 from 3 must remove the record, not leave it with a count of -2.
    kept::changeItemCount(403001, -5);
    EXPECT_TRUE(kept::items().empty());

    kept::changeItemCount(403002, 2);
    // An id given as text finds the record that was made with a number, and the count is replaced:
    // 2 becomes 7, not 9, and no second record appears.
    kept::setItemCount("403002", 7);
    // These four ids must not get a record among the items, so the list below holds 403002 alone.
    for (const int keptElsewhere : {100007, 300001, 407001, 500001})
        kept::changeItemCount(keptElsewhere, 1);
    EXPECT_EQ(kept::items(), Value::list({{{"item_template_id", 403002}, {"item_count", 7}}}));
}

TEST_F(KeptTest, TheLogTellsWhoReadsWhatTheServerHasNotTold)
{
    // Drops what the constructor has kept, so the reads below find no reply at all.
    SceneManager::forgetUser();
    kept::changeItemCount(403001, 2);
    EXPECT_EQ(kept::itemCount(403001), 0) << "nobody knows how many there were";
    EXPECT_FALSE(kept::role(100007));
    EXPECT_THAT(log, Contains(StartsWith("ItemInfoRes is read before")));
    EXPECT_THAT(log, Contains(StartsWith("role.RoleInfoRes is read before")));

    log.clear();
    // An empty reply still counts as told. The same reads give the same results as before, but
    // nothing is logged.
    kept::takeItems(Value::list());
    kept::takeRoles(Value::list());
    EXPECT_EQ(kept::itemCount(403001), 0);
    EXPECT_FALSE(kept::role(100007));
    // With both replies there, asking returns true at once and sends no request.
    EXPECT_TRUE(kept::askItems() && kept::askRoles());
    EXPECT_THAT(log, IsEmpty());
    EXPECT_THAT(requests, IsEmpty());
}

TEST_F(KeptTest, ASkillHasOneHolderAndAPlayerOneSkill)
{
    // The skill inside the player has no level. The level 3 expected below can therefore come only
    // from the skill list.
    const auto player = [](int id, int skill) {
        return Value{{"role_template_id", id},
            {"baskball_skill_vec", Value::list({{{"skill_template_id", skill}, {"role_template_id", id}}})}};
    };
    const Value first = player(1, 500001), second = player(2, 500002);
    kept::takeRoles(Value::list({first, second}));
    SceneManager::keepData("SkillInfoRes",
        {{"skill_info_vec",
            Value::list({{{"skill_template_id", 500001}, {"role_template_id", 1}, {"level", 3}},
                {{"skill_template_id", 500002}, {"role_template_id", 2}}})}});

    // Player 2 takes skill 500001 from player 1. His former skill 500002 is set free, which shows
    // as holder 0, so one update changes both players and two skill records.
    kept::updateSkill({{"skill_template_id", 500001}, {"role_template_id", 2}});
    EXPECT_TRUE(first["baskball_skill_vec"].empty());
    EXPECT_EQ(second["baskball_skill_vec"].size(), 1u);
    EXPECT_EQ(second["baskball_skill_vec"].at(1)["level"], 3);
    EXPECT_EQ(kept::skill(500001)["role_template_id"], 2);
    EXPECT_EQ(kept::skill(500002)["role_template_id"], 0);

    // Holder 0 takes the skill from whoever has it and gives it to nobody.
    kept::updateSkill({{"skill_template_id", 500001}, {"role_template_id", 0}});
    EXPECT_TRUE(second["baskball_skill_vec"].empty());
}
