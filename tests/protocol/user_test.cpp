// The user's own record and possessions, as the server tells of them.
#include "core/clock.h"
#include "core/json.h"
#include "foundation/user/kept.h"
#include "protocol/support.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Sets the recovery of action points to one per 360 s with a start value of 120, and holds the
// clock at a fixed time, so that times can be compared exactly.
struct UserTest : ServerTest {
    UserTest()
    {
        global_data::state.fields[global_data::DATA::initial]
            = {{"MOVE_RESTORE_INTERVAL", {{"value", 360}}}, {"INIT_MOVE", {{"value", 120}}}};
        clocks::hold(10'000);
        logIn();
    }

    static Value reply(std::string_view key) { return SceneManager::getKeepData(key); }
    // A reference, so that the checks see each later change of the user without asking for him
    // again.
    const cUserData::User& user = cUserData::user();
};

}

TEST_F(UserTest, ActionPointsAreCountedFromTheServersLastOne)
{
    arrive("user.UserInfoRes",
        R"({"user_info": {"user_name": "小王", "coin": 700, "ap_elapse_time": 400, "action_point": 50}})");
    EXPECT_EQ(user.user_name, "小王");
    EXPECT_EQ(user.gold, 700);
    EXPECT_EQ(cUserData::getActionPoint(), 50);
    const double now = cUserData::steadyNow();
    // Of the 400 s since the server's last point, 360 make up one whole interval, which leaves a
    // start time of now - 40. Without adding the 360, one point would be counted twice.
    EXPECT_EQ(user.ap_start_time_client, now - 400 + 360) << "the whole interval is in the 50 already";

    clocks::advance(100);
    arrive("user.UserInfoRes", R"({"user_info": {"coin": 800}})");
    EXPECT_EQ(user.user_name, "小王") << "what isn't told stays";
    EXPECT_EQ(cUserData::getActionPoint(), 50);
    // This reply names no points, so the 400 s kept from before are taken off the new time without
    // giving back an interval. That makes 300 s since the start, less than the 360 for a further
    // point, and the count stays at 50.
    EXPECT_EQ(user.ap_start_time_client, now + 100 - 400);
}

TEST_F(UserTest, BalancesReachTheUserAndTheKeptRecord)
{
    // The ids lead to different places: 1 is gold, 9 the gift gems, 4 the reputation and 5 the
    // action points, while 7 goes to the experience in the kept record.
    const auto balances = R"({"res_value_list": [{"res_id": 1, "res_val": 5}, {"res_id": 9, "res_val": 6},
        {"res_id": 4, "res_val": 7}, {"res_id": 5, "res_val": 8}, {"res_id": 7, "res_val": 99},
        {"res_id": 18, "res_val": 3}]})";
    arrive("user.UserResValueRes", balances);
    // Balances alone don't create a record of the user; they only change one that is already kept.
    EXPECT_FALSE(reply("UserInfoRes"));
    EXPECT_EQ(user.gold, 5);
    EXPECT_EQ(user.gift_gem, 6);
    EXPECT_EQ(user.reputation, 7);
    EXPECT_EQ(cUserData::getActionPoint(), 8);

    arrive("user.UserInfoRes", R"({"user_info": {"exp": 1, "level": 4, "money": 10}})");
    // Held on to before the next messages arrive. Their changes must show up in this very record,
    // since a screen may have taken it earlier.
    const Value info = reply("UserInfoRes")["user_info"];
    arrive("user.UserResValueRes", balances);
    EXPECT_EQ(info["exp"], Value(99));

    // A purchase tells only what it changed, and screens go on with the record they have.
    arrive("user.BuyUserAttrRes", R"({"user_info": {"money": 3, "buy_coin_count": 2, "level": 77}})");
    EXPECT_TRUE(reply("UserInfoRes")["user_info"].is(info));
    EXPECT_EQ(info["money"], Value(3));
    EXPECT_EQ(info["buy_coin_count"], Value(2));
    // The reply says 77, but the level isn't among the fields that a purchase may change.
    EXPECT_EQ(info["level"], Value(4));
    EXPECT_EQ(user.gem, 3);
    EXPECT_THAT(heard, ElementsAre("currencyChanged null", "currencyChanged null", "currencyChanged null"));
}

TEST_F(UserTest, WhatTheUserOwnsIsFoundInItsListAndByItsId)
{
    arrive("role.RoleInfoRes", R"({"role_info_vec": [{"role_template_id": 100007, "level": 3}]})");
    // The record found by the id is the one in the list, so a change through one way is seen
    // through the other.
    kept::role(100007).set("level", 4);
    EXPECT_EQ(kept::roles().at(1)["level"], Value(4));

    arrive("item.ItemInfoRes", R"({"item_info_vec": [{"item_template_id": 403001, "item_count": 3}]})");
    // The change is added to the count: 3 - 1 = 2, both by the id and in the list.
    kept::changeItemCount(403001, -1);
    EXPECT_EQ(kept::itemCount(403001), 2);
    EXPECT_EQ(kept::items().at(1)["item_count"], Value(2));

    arrive(
        "skill.MilitarySkillInfoRes", R"({"skill_info_vec": [{"skill_template_id": 514011, "level": 2}]})");
    // These skills are kept by their id instead of as the list that the server sends.
    EXPECT_EQ(reply("MilitarySkillInfoRes")[514011]["level"], Value(2));
}

TEST_F(UserTest, OnlyTheFirstTeamCounts)
{
    // The second team has other tactics and another skill, so taking the last one, or mixing both,
    // would show in the checks below.
    arrive("team.TeamInfoRes", R"({"team_info_vec": [
        {"tactics_info_vec": [{"tactics_id": 101, "level": 2}], "coach_skill_info": {"skill_template_id": 514011}},
        {"tactics_info_vec": [{"tactics_id": 102, "level": 9}], "coach_skill_info": {"skill_template_id": 514021}}]})");
    EXPECT_EQ(json::write(user.user_tactics_list), R"({"101":{"id":101,"level":2}})");
    EXPECT_EQ(user.user_skill_id, 514011);
    EXPECT_EQ(heard.size(), 1u);

    // An empty list is kept as it came, but the skill of the earlier team stays with the user and
    // the screen isn't told.
    arrive("team.TeamInfoRes", R"({"team_info_vec": []})");
    EXPECT_TRUE(reply("TeamInfoRes")["team_info_vec"].empty());
    EXPECT_EQ(user.user_skill_id, 514011);
    EXPECT_EQ(heard.size(), 1u) << "no news of no team";
}

TEST_F(UserTest, TacticsThatAReplyDoesNotNameStay)
{
    arrive("tactics.TacticsInfoRes", R"({"tactics_info_vec": [{"tactics_id": 101, "level": 2},
        {"tactics_id": 201, "level": 1, "tactics_exp": 5, "begin_time": 7, "train_player_vec": [100007]}]})");
    // The second reply names only 101. Its level rises from 2 to 3 and its missing experience is
    // taken as 0, while 201 must keep all it had.
    arrive("tactics.TacticsInfoRes", R"({"tactics_info_vec": [{"tactics_id": 101, "level": 3}]})");
    const Value tactics = user.user_tactics_inuse;
    EXPECT_EQ(tactics[101]["level"], Value(3));
    EXPECT_EQ(tactics[101]["tactics_exp"], Value(0));
    // The fields have other names on the user's side: begin_time becomes study_begin_time, and
    // tactics_id becomes id.
    EXPECT_EQ(json::write(tactics[201]),
        R"({"id":201,"level":1,"study_begin_time":7,"train_player_vec":[100007],"tactics_exp":5})");
}

TEST_F(UserTest, TheTutorialGoesOnWhereItWasLeft)
{
    std::vector<std::string> calls;
    cNetwork::hooks().GuideManager.setSection
        = [&](int section) { calls.push_back("section " + std::to_string(section)); };
    cNetwork::hooks().GuideManager.switchOff = [&] { calls.emplace_back("off"); };
    cNetwork::hooks().GuideManager.guideFinish = [&] { calls.emplace_back("finish"); };
    // A progress of 0 starts at section 1, other numbers are taken as they are. From the cases
    // here, 12 switches the guide off and finishes it, whereas 1299 only switches it off.
    const struct {
        int progress;
        std::vector<std::string> calls;
    } cases[]{
        {0, {"section 1"}},
        {11, {"section 11"}},
        {12, {"section 12", "off", "finish"}},
        {1299, {"section 1299", "off"}},
    };
    for (const auto& [progress, expected] : cases) {
        calls.clear();
        arrive("guide.UserGuideInfoRes",
            json::write({{"user_guide_progress", progress}, {"all_process", Value::list({10004})}}));
        EXPECT_EQ(calls, expected) << progress;
    }
    // What is kept in the end is just the list of all_process, not the whole reply.
    EXPECT_EQ(json::write(reply("UserGuideInfoRes")), "[10004]");
}

TEST_F(UserTest, WhatAnItemGivesIsShownBeforeTheScreensHearOfIt)
{
    nameRewards();
    // The guide counts as unfinished and each player as fit for it, so that nothing but the reply
    // decides which card is shown.
    cNetwork::hooks().NewGuideManager.isFinish = [](int) { return false; };
    cNetwork::hooks().NewGuideManager.canGuidePlayer = [](const Value&) { return true; };
    cNetwork::hooks().NewGuideManager.open = [this](int guide, const Value& card) {
        heard.push_back(std::to_string(guide) + " " + card.text());
    };
    // Two players and an item; the second player has an amount of 0. He is still the one the guide
    // opens with, but no toast tells of him.
    const char* used = R"({"res_list": [{"res_id": 100001, "res_val": 1},
        {"res_id": 100002, "res_val": 0}, {"res_id": 403001, "res_val": 2}]})";
    arrive("item.UseItemRes", used);
    ASSERT_EQ(heard.size(), 3u);
    EXPECT_EQ(heard[0], "10004 100002") << "the last player among them, whatever his amount";
    EXPECT_TRUE(heard[1].starts_with("item.UseItemRes {"));
    EXPECT_TRUE(heard[2].starts_with("UseItemRes {"));
    EXPECT_THAT(toasts(), ElementsAre("获得 甲 球员碎片 x 1", "获得 球票 x 2"));

    // Gives the toasts of the first reply time to go, so they aren't taken for those of the
    // second.
    pass(2);
    // Stopping the scene's actions at the first news drops the toasts that are still waiting
    // there. None is seen afterwards, so all had been set going before the screen heard of the
    // item.
    onNews = [] { stage::runningScene()->stopActions(); }; // toasts to come among them
    arrive("item.UseItemRes", used);
    EXPECT_THAT(toasts(), IsEmpty());
}
