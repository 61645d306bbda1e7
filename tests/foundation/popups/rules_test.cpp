// Combat power, the order of the roster, what a level opens, and the small texts that screens share.
#include "core/text.h"
#include "foundation/data/global_data.h"
#include "foundation/popups/offers.h"
#include "foundation/support.h"
#include "foundation/tips/unlocking.h"
#include "foundation/user/game_texts.h"
#include "foundation/user/kept.h"
#include "foundation/user/lists.h"
#include "foundation/user/mvp_badges.h"
#include "foundation/user/power.h"
#include "foundation/user/roster.h"
#include "match/simulation/tables.h"

namespace {

using namespace Global_Config;

// The order matters: "rebound" stands at index 8, the same index at which the fixture reads its
// weight.
constexpr std::string_view attributes[]{
    "dribble", "pass", "disturb", "steal", "point2", "point3", "dunk", "block", "rebound"};

// A centre whose only attribute is `rebound`, so that powers can be worked out on paper.
class RulesTest : public GameTest {
protected:
    RulesTest()
    {
        global_data::load();
        // Row 1 of the weights goes with the pos_1 of the player below, and entry 8 is the
        // rebound.
        weight = global_data::matchTables()->powerWeights.at(1)[8];
        global_data::player_data.set(id, {{"pos_1", 1}, {"rank_id", 2}, {"star_favor", 30}});
        // Superstar level 0 gets a value of 0, so roles without that level have their plain power.
        global_data::legend.set(0, {{"value", 0}});
    }

    // Sets the other attributes to zero rather than leaving them out, so just the rebound adds to
    // the power. The Value is const, but its fields can be set, and copies share them.
    static Value role(double rebound)
    {
        const Value role{{"role_template_id", id}, {"level", 10}};
        for (const auto attribute : attributes)
            role.set(attribute, 0);
        role.set("rebound", rebound);
        return role;
    }
    double weighted(double rebound) const { return rebound * weight; }

    static constexpr int id = 100045;
    double weight;
};

}

TEST_F(RulesTest, PowerGrowsWithTheSuperstarLevel)
{
    // With a weight of zero the comparisons would hold as 0 == 0 and prove nothing.
    ASSERT_GT(weight, 0);
    global_data::legend.set(5, {{"value", 0.05}});
    global_data::legend.set(6, {{"value", 0.29}});
    const Value player = role(1000);
    // The percentage is cut to a whole number: 0.29 * 100 is slightly below 29 as a double, so
    // level 6 gives 128 and not 129. Level 999 has no row and adds nothing.
    const std::pair<int, double> cases[]{{0, 100}, {5, 105}, {6, 128}, {999, 100}};
    for (const auto& [level, percent] : cases) {
        player.set("superstar_level", level);
        EXPECT_EQ(getPlayerZhanDouLi(id, player), std::floor(weighted(1000) * percent / 100)) << level;
    }
    EXPECT_EQ(getPlayerZhanDouLi(0, player), 0);
    EXPECT_EQ(getPlayerZhanDouLi(id), 0) << "the user hasn't got him";
}

TEST_F(RulesTest, EquipmentAndBadgesAreRoundedDownEachAndTheRestOnlyAtTheEnd)
{
    // The steal starts at 0, so its large growth of 99 must not count. At level 3 the rebound is
    // 10 + 2.3 * 3 = 16.9.
    global_data::equip.set(399001,
        {{"type_id", 6}, {"grade", 3}, {"rebound", 10}, {"rebound_value", 2.3}, {"steal", 0},
            {"steal_value", 99}});
    global_data::equip.set(
        399002, {{"type_id", 7}, {"grade", 3}, {"rebound", 100}, {"rebound_percentage", 0.5}});
    // For a sacred piece level 2 adds 20, and refinement 1 multiplies by 1.25.
    global_data::god_strength.set(
        3, {{"str_lv", Value::list({0, 1, 2})}, {"strength_value_total", Value::list({0, 7, 20})}});
    global_data::god_refine.set(
        3, {{"str_lv", Value::list({0, 1})}, {"refine_value_total", Value::list({0.01, 0.25})}});
    global_data::mvp_buff.set(1, {{"rebound", 10.1}});
    global_data::mvp_buff.set(4, {{"rebound", 40.3}});
    // He holds the western weekly and the eastern monthly title, which lead to the badges 1 and 4.
    // The eastern weekly one belongs to someone else.
    SceneManager::keepData("user.GetEastWestMvpInfoRes",
        {{"west_weekly_mvp", {{"mvp_id", id}}}, {"east_weekly_mvp", {{"mvp_id", 5}}},
            {"east_monthly_mvp", {{"mvp_id", id}}}});
    EXPECT_EQ(getMVPInfo("100045"), (std::vector{1, 4}));

    // The two badges are added first and rounded down once, as one sum.
    const double badges = std::floor(weighted(10.1 + 40.3));
    // The second piece gives (100 + 20) * 1.25 = 150. Without levels the row for 0 applies, with
    // its 0.01. Levels that the tables don't list fall back to the piece's own share of 0.5, hence
    // 100 * 1.5.
    const struct {
        Value piece;
        double rebound;
    } cases[]{
        {{{"equip_template_id", 399001}, {"level", 3}}, 10 + 2.3 * 3},
        {{{"equip_template_id", 399002}, {"level", 2}, {"refine_level", 1}}, 120 * 1.25},
        {{{"equip_template_id", 399002}}, 100 * 1.01},
        {{{"equip_template_id", 399002}, {"level", 9}, {"refine_level", 9}}, 100 * 1.5},
    };
    for (const auto& [piece, rebound] : cases) {
        const Value player = role(50.7);
        // The same piece twice shows that each is rounded down before they are added: two of 16.9
        // weighted points don't merge their fractions.
        player.set("equipped_info_vec", Value::list({piece, piece}));
        player.set("passive_skill_vec", Value::list({{{"skill_template_id", 1001}, {"level", 3}}}));
        // A talent adds its level times a fixed value from the tables, without any weight.
        const double talents = 3 * global_data::initial["passive_skill_combat_power"]["value"].number();
        EXPECT_EQ(getPlayerZhanDouLi(id, player),
            std::floor(badges + 2 * std::floor(weighted(rebound)) + weighted(50.7) + talents))
            << rebound;
    }
}

TEST_F(RulesTest, TheBenchCountsHalf)
{
    const Value star = role(1001);
    kept::takeRoles(Value::list({star}));
    const Value slots = Value::list();
    // The first five places are the starters and the last three the bench. He stands once among
    // the starters and twice on the bench; 0 marks an empty place.
    for (const int player : {id, 0, 0, 0, 0, id, id, 0})
        slots.push({{"role_template_id", player}});
    // The defending team comes first and is empty, so the attacking one must be found by its type
    // and not by its place.
    SceneManager::keepData("TeamInfoRes",
        {{"team_info_vec",
            Value::list({{{"team_type", "kTeamDefend"}, {"role_info_vec", Value::list()}},
                {{"team_type", "kTeamAttack"}, {"role_info_vec", slots}}})}});
    const double power = getPlayerZhanDouLi(id);
    // Each half is rounded down by itself before the sum is made.
    EXPECT_EQ(getTeamZhanDouLi(), power + 2 * std::floor(power / 2));

    // The kept list shares this role, so the changes are seen without keeping it again. The salary
    // is text and still counts as 12 for each of three places, bench included.
    star.set("salary", "12");
    star.set("energy", 70);
    EXPECT_EQ(getAllUserPlayerSalary(), 36);
    // Adds 130 for each of the three filled places, and not the energy of 70 itself.
    EXPECT_EQ(getRoleEnergy(), 3 * 130);
    EXPECT_EQ(getRoleMinEnergy(), 70);
    // An energy beyond the maximum is cut down to it.
    star.set("energy", 5000);
    EXPECT_EQ(getRoleMinEnergy(), player_total_tili());

    // Team and roles handed in with the call take the place of the user's own, so the result is 5
    // and not 36.
    const Value ladder{{"my_team", {{"role_info_vec", Value::list({{{"role_template_id", 7}}})}}},
        {"my_role_vec", Value::list({{{"role_template_id", 7}, {"salary", 5}}})}};
    EXPECT_EQ(getAllUserPlayerSalary("kTeamBackToBack", ladder), 5);
}

TEST_F(RulesTest, FindsEntriesByNumbersAndLongIds)
{
    // The length of 8 is needed, since the text would otherwise end at its first zero byte. The
    // two ids differ in nothing but their last byte.
    const std::string user("\0\0\0\0\0\1\xe2\x40", 8), other("\0\0\0\0\0\1\xe2\x41", 8);
    const Value members
        = Value::list({{{"user_id", other}, {"rank", 0}}, {{"user_id", user}, {"rank", "2"}}});
    // Places count from 1. Numbers and their texts match in both directions, 2 with "2" and "0"
    // with 0, but 0 must not match an id made of bytes, and an empty wanted value matches nothing.
    const struct {
        std::string_view field;
        Value wanted, place;
    } cases[]{{"user_id", user, 2}, {"user_id", 0, {}}, {"user_id", "nobody", {}}, {"rank", 2, 2},
        {"rank", "0", 1}, {"rank", user, {}}, {"rank", {}, {}}};
    for (const auto& [field, wanted, place] : cases)
        EXPECT_EQ(getTableCell(members, field, wanted, true), place) << field << " " << wanted.text();
}

TEST_F(RulesTest, SortsTheRoster)
{
    for (const int player : {100009, 100010, 100011})
        global_data::player_data.set(player, {{"rank_id", 3}, {"star_favor", 30}});
    global_data::player_data.set(100012, {{"rank_id", 1}, {"star_favor", 30}});
    const auto card = [](int player, int level, int stars, int fragments) {
        return Value{
            {"role_template_id", player}, {"level", level}, {"stars", stars}, {"same_role_num", fragments}};
    };
    // Level goes before stars: 30 without stars beats 29 with five. Among the three at level 1,
    // the card with 29 fragments misses its star_favor of 30 by one and comes last, in spite of
    // its other rank.
    const Value roster = Value::list({card(100012, 1, 0, 29), card(100009, 1, 0, 30), card(100010, 1, 0, 99),
        card(100011, 29, 5, 0), card(100045, 30, 0, 0)});
    // Sorts the list in place.
    getUserPaixu(roster);
    std::vector<int> order;
    for (const Value& role : roster)
        order.push_back(role["role_template_id"].integer());
    EXPECT_EQ(order, (std::vector{100045, 100011, 100010, 100009, 100012}));
}

TEST_F(RulesTest, EvolvingTakesFragmentsAndTheCard)
{
    global_data::gp_player_data.set(420099, {{"relation_id", id}, {"cost_favor", 60}});
    const Value player = role(1);
    // It takes 60 fragments and one card of the evolved player. One missing fragment or the
    // missing card is enough to say no, while the id is given in any case.
    for (const auto& [fragments, cards, ready] : {std::tuple{60, 1, true}, {59, 1, false}, {60, 0, false}}) {
        player.set("same_role_num", fragments);
        kept::takeItems(Value::list({{{"item_template_id", 420099}, {"item_count", cards}}}));
        const auto gp = getIsUpGPPlayer(player);
        ASSERT_TRUE(gp);
        EXPECT_EQ(gp->ready, ready);
        EXPECT_EQ(gp->id, 420099);
    }
    // No row refers to player 7, so there is no evolved form at all, which differs from one that
    // isn't ready.
    EXPECT_FALSE(getIsUpGPPlayer({{"role_template_id", 7}}));
}

TEST_F(RulesTest, AGateOpensWithTheLevelAndSaysSoBefore)
{
    // Reads the newest message and removes it, so the next call can tell that nothing new has
    // come.
    const auto toast = [this]() -> std::string {
        if (scene->children().empty())
            return "";
        // Holds the node, because removeSelf() takes it from the scene and its text is read
        // afterwards.
        const std::shared_ptr<Node> frame = scene->children().back();
        frame->removeSelf();
        return dynamic_cast<const Label&>(*frame->children().front()).text();
    };
    // The %d is filled with the level, while the %s stays in the message as it is.
    global_data::unlock.set(9001, {{"level", 12}, {"dec", "球队达到%d级开放%s"}});
    // Exactly the level asked for is enough.
    SceneManager::keepData("UserInfoRes", {{"user_info", {{"level", 12}}}});
    EXPECT_TRUE(isModeUnLock(9001));
    SceneManager::keepData("UserInfoRes", {{"user_info", {{"level", 11}}}});
    // The second argument turns the message off; the third, further down, chooses the other
    // wording.
    EXPECT_FALSE(isModeUnLock(9001, false));
    EXPECT_EQ(toast(), "");
    EXPECT_FALSE(isModeUnLock(9001));
    EXPECT_EQ(toast(), "球队达到12级开放%s");
    EXPECT_FALSE(isModeUnLock(9001, true, true));
    EXPECT_EQ(toast(), "该功能模块需要12级开启");
}

TEST_F(RulesTest, WritesDurations)
{
    EXPECT_EQ(getTimerShow({}), "00:00");
    // Without further arguments the minutes run past 59: 3700 seconds are 61 * 60 + 40.
    EXPECT_EQ(getTimerShow(3700), "61:40");
    // 90061 seconds are 25 hours, one minute and one second, or a day and 01:01:01. When both
    // forms are asked for, the hours win.
    EXPECT_EQ(getTimerShow(90061, true), "25:01:01");
    EXPECT_EQ(getTimerShow(90061, true, true), "25:01:01");
    EXPECT_EQ(getTimerShow(90061, false, true), "1天01:01:01");
}

TEST_F(RulesTest, CutsNumbersAtTheDot)
{
    // A third is 33.3 percent and is cut, not rounded; a missing number counts as 0.
    EXPECT_EQ(getIntPercent(1, 3), "33");
    EXPECT_EQ(getIntPercent({}, 3), "0");
    EXPECT_EQ(getIntFromFloat(7200, 3600), "2");
    EXPECT_EQ(getIntFromFloat(7201, 3600), "2");
    // The place counts from 1, so the dot of "12.5" is at 3. A whole number has none and gives an
    // empty result.
    EXPECT_EQ(findDotInString(12.5), 3);
    EXPECT_FALSE(findDotInString(12));
}

TEST_F(RulesTest, ChecksMailAddresses)
{
    // The second one has four parts after the @, which is still accepted; five parts are refused
    // below.
    for (const auto good : {"ab@c.d", "a_.9@x.y.z.cn"})
        EXPECT_TRUE(isRightEmail(good)) << good;
    // Each breaks one rule, such as too short a name, a missing or second @, a space, a foreign
    // letter, or a dot at the edge, doubled or absent.
    for (const auto bad : {"a@c.d", "abc.def", "@club.cn", "a b@club.cn", "队@club.cn", "ab@.club.cn",
             "ab@club..cn", "ab@club.cn.", "ab@clubcn", "ab@a.b.c.d.e", "ab@cl@ub.cn"})
        EXPECT_FALSE(isRightEmail(bad)) << bad;
}

TEST_F(RulesTest, NamesLayoutsAndPositions)
{
    // The suffix goes in front of the extension.
    EXPECT_EQ(getFileNameWithSuffix("team_zhanshu_info.json"), "team_zhanshu_info_2048x1536.json");
    // The second name is used only when the first file doesn't exist.
    EXPECT_EQ(getFileNameWithExist("no-such.png", "daoju-default.png"), "daoju-default.png");
    EXPECT_EQ(getFileNameWithExist("daoju-bag.png", "daoju-default.png"), "daoju-bag.png");
    EXPECT_EQ(getUserOccupationText("5"), "控卫");
    // 0 has a text of its own, unlike a missing value or a number past 5, which give nothing.
    EXPECT_EQ(getUserOccupationText(0), "通用");
    EXPECT_EQ(getUserOccupationText(6), "");
    EXPECT_EQ(getUserOccupationText({}), "");
    // Two separators in a row leave an empty part, so the places of later parts don't shift.
    EXPECT_THAT(splitString("a;;b", ';'), testing::ElementsAre("a", "", "b"));
}
