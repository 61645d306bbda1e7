// Players: how they are signed, trained and kept fresh.
#include <cmath>

#include "server/roles.h"
#include "server/support.h"

namespace {

// Checks the requests about players against the game's own tables. Each test puts the user into a
// known state by changing his records directly, sends a request through ask or refusal, and
// compares the reply and the records with values worked out from table rows. Counts and attributes
// have to be read before the request that changes them. The fixture adds nothing to WorldTest and
// only gives these tests a suite of their own.
struct RoleTest : WorldTest { };

}

TEST_F(RoleTest, ARefusedRequestHasChangedNothing)
{
    constexpr int player = 100008; // two stars
    // Fragments and gold are plentiful, so that the material alone is missing.
    user().give(player, 1000);
    user().give(id::gold, 10'000'000);
    // A copy is needed, since a Value taken from the records still refers to them and would change
    // along with them.
    const Value before = user().records.copy();
    // Comparing all records afterwards shows a payment that was taken before the failing check.
    EXPECT_EQ(refusal("role.UpgradeRoleQualityReq", {{"role_template_id", player}}),
        int(Refusal::notEnoughStarMaterial));
    EXPECT_EQ(user().records, before) << "not even the fragments are gone";
}

TEST_F(RoleTest, StarsCostFragmentsMaterialAndGold)
{
    constexpr int player = 100008;
    // Lists are counted from 1, so at(3) in the prices is what the third star costs.
    const Value card = table("player_data")[player], prices = table("star_num")[card["rank_id"].number()];
    user().give(player, 1000);
    user().give(id::gold, 10'000'000);
    // Fills each material up to exactly 100, whatever the user had, so that what remains is 100
    // less the number in the reply.
    for (int material = 404001; material <= 404015; ++material)
        user().give(material, 100 - user().count(material));
    const int fragments = user().count(player), gold = user().count(id::gold);
    // Has to come before the upgrade, as it tells of the star that is next at that moment.
    const Value preview = ask("role.PreviewNextStarReq", {{"role_id", player}})["role_info"];
    const Value reply = ask("role.UpgradeRoleQualityReq", {{"role_template_id", player}});
    EXPECT_EQ(reply["role_info"]["stars"], Value(3));
    EXPECT_EQ(reply["role_info"]["dunk"], preview["dunk"]);
    EXPECT_EQ(user().count(player), fragments - prices["favor"].at(3).integer());
    EXPECT_EQ(user().count(id::gold), gold - prices["gold"].at(3).integer());
    EXPECT_EQ(user().count(reply["item_vec"].at(1).integer()), 100 - reply["num_vec"].at(1).integer());
    // The growth is added 27 times, then multiplied by the factor for three stars, and only the
    // end result is rounded down. With 100 to begin with, 2 for each step and a factor of 1.1 that
    // is 154 * 1.1 = 169.4, so 169.
    const double factor = table("star_level")[card["star_level"].number(101)]["star_up"].at(4).number();
    EXPECT_EQ(reply["role_info"]["dunk"],
        Value(std::floor((card["dunk"].number() + card["dunk_up2"].number() * 27) * factor)));
}

TEST_F(RoleTest, StonesRaiseTheSuperstarLevelInTheEnd)
{
    constexpr int player = 100005, stone = 406031; // level 2 with 30 points
    const auto use = [&] { return ask("role.UseSuperStarStoneReq", {{"role_id", player}}); };
    // Exactly 1000 stones, so that the 998 below proves a price of two.
    user().give(stone, 1000 - user().count(stone));
    world.chance.randomseed(1); // else the first stones may raise it already
    const Value reply = use();
    EXPECT_EQ(reply["item_num"], Value(998)) << "the third level takes two at a time";
    EXPECT_GT(reply["role_info"]["superstar_exp"].number(), 30);
    // Begins at 1 for the use above. Even 12 uses at two stones each take only 24 of the 1000, so
    // the loop doesn't run out of them.
    int uses = 1;
    for (; role(player)["superstar_level"] == Value(2); ++uses)
        use();
    EXPECT_LE(uses, 12);
    EXPECT_EQ(role(player)["superstar_exp"], Value(0));

    // The rise has left no points, so some have to be gained first, or there would be nothing that
    // could lapse in a day.
    while (role(player)["superstar_exp"] == Value(0))
        use();
    world.clock.advance(86'400);
    ask("role.RoleInfoReq");
    EXPECT_EQ(role(player)["superstar_exp"], Value(0)) << "points last for a day";

    // From here on each obstacle stays when the next is added. The codes therefore show the order
    // of the checks as well: the user's level comes first, then the highest superstar level, then
    // the stones.
    user().pay(stone, user().count(stone));
    EXPECT_EQ(
        refusal("role.UseSuperStarStoneReq", {{"role_id", player}}), int(Refusal::notEnoughSuperstarStones));
    role(player).set("superstar_level", 20);
    EXPECT_EQ(
        refusal("role.UseSuperStarStoneReq", {{"role_id", player}}), int(Refusal::superstarLevelIsHighest));
    user().info().set("level", 29);
    EXPECT_EQ(refusal("role.UseSuperStarStoneReq", {{"role_id", player}}), int(Refusal::userLevelTooLow));
}

TEST_F(RoleTest, LessonsAndFormsAddToTheCard)
{
    const Value player = role(100083);
    const double level = player["level"].number(), position = table("player_data")[100083]["pos_1"].number();
    // Without lessons the attributes are worked out again for a baseline. Whatever else adds to
    // them is in both results and drops out of the difference.
    player.set("practice_list", Value::list());
    server::updateAttributes(player);
    // The key of a lesson is position * 100'000 + part * 1000 + tier: at position 4 the first part
    // of the first tier is 401001.
    const Value before = player.copy(), lesson = table("lesson")[position * 100'000 + 1001],
                form = table("gp_player_data")[420001];
    player.set("practice_list", Value::list({{{"apart", 1}, {"level", 1}}}));
    player.set("gp_list", Value::list({420001}));
    server::updateAttributes(player);
    for (const char* attribute :
        {"dunk", "disturb", "pass", "point2", "point3", "dribble", "rebound", "steal", "block"}) {
        // A form adds its own value and its growth for each level above the first. Lesson and form
        // are summed before rounding: a lesson of 3 and a form of 2.5 that grows by 0.3 give 3 +
        // 2.5 + 1.2 = 6.7 at level 5, so 6.
        const double grown
            = form[attribute].number() + form[std::string(attribute) + "_up2"].number() * (level - 1);
        EXPECT_EQ(player[attribute].number() - before[attribute].number(),
            std::floor(lesson[attribute].number() + grown))
            << attribute;
    }
}

TEST_F(RoleTest, FourLessonsAndABreakthroughLeadToTheNextTier)
{
    constexpr int player = 100083, position = 4;
    const auto lesson = [&](int part, int tier) {
        return Value{{"role_template_id", player}, {"apart", part}, {"level", tier}};
    };
    ASSERT_EQ(table("player_data")[player]["pos_1"], Value(position));
    // Only the first of the four lessons is done, which leaves parts 2 to 4 to be learnt before
    // the breakthrough, part 5.
    role(player).set("practice_list", Value::list({{{"apart", 1}, {"level", 1}}}));
    const Value row = table("lesson")[position * 100'000 + 2001];
    const int book = row["item1"].integer(), needed = row["num1"].integer();
    // Down to none, first for the refusal, and then so that the 20 given below are all there are
    // when the price is checked.
    user().pay(book, user().count(book));
    EXPECT_EQ(refusal("role.PracticeRoleReq", lesson(2, 1)), int(Refusal::notEnoughTrainingMaterial));
    for (int any = 421001; any <= 421040; ++any)
        user().give(any, 20);
    EXPECT_EQ(refusal("role.PracticeRoleReq", lesson(1, 1)), int(Refusal::lessonIsDone));
    EXPECT_EQ(refusal("role.PracticeRoleReq", lesson(1, 2)), int(Refusal::lessonsBeforeAreMissing));
    EXPECT_EQ(refusal("role.PracticeRoleReq", lesson(5, 1)), int(Refusal::badRequest));
    // Part 5 is no lesson to practise but the breakthrough. Even its own request refuses it while
    // parts 2 to 4 are missing.
    EXPECT_EQ(refusal("role.BreakThroughRoleReq", lesson(5, 1)), int(Refusal::lessonsBeforeAreMissing));

    // 3 * 1000 - 999 is 2001, which is also the key of part 2 in tier 1. The tier has to be
    // checked by itself, because the row for that sum does exist.
    EXPECT_EQ(refusal("role.PracticeRoleReq", lesson(3, -999)), int(Refusal::badRequest)) << "it isn't 2, 1";

    const int gold = user().count(id::gold);
    EXPECT_EQ(ask("role.PracticeRoleReq", lesson(2, 1))["apart"], Value(2));
    EXPECT_EQ(user().count(book), 20 - needed);
    EXPECT_EQ(user().count(id::gold), gold - row["price"].integer());
    ask("role.PracticeRoleReq", lesson(3, 1));
    ask("role.PracticeRoleReq", lesson(4, 1));
    EXPECT_EQ(ask("role.BreakThroughRoleReq", lesson(5, 1))["role_info"]["practice_list"].size(), 5U);
    // The second tier begins at level 8, so 7 and 8 try both sides of the limit. The same lesson
    // was refused above for another reason, as the first tier wasn't complete.
    role(player).set("level", 7);
    EXPECT_EQ(refusal("role.PracticeRoleReq", lesson(1, 2)), int(Refusal::lessonNeedsPlayerLevel));
    role(player).set("level", 8);
    EXPECT_EQ(refusal("role.PracticeRoleReq", lesson(1, 2)), 0);
}

TEST_F(RoleTest, TalentsGrowWithThePlayer)
{
    // The row of the level to be reached holds the player level it needs, while the gold is in the
    // row of the level he has: from 3 to 4 it is the limit of row 4 and the price of row 3.
    const Value request{{"role_template_id", 100083}, {"skill_template_id", 1008}},
        next = table("passive_skill_up")[4];
    // Looks the talent up at each call, so that it shows what the last request has left.
    const auto talent = [this] { return role(100083)["passive_skill_vec"].at(1); };
    ASSERT_EQ(talent()["level"], Value(3));
    role(100083).set("level", next["lev_limit"].number() - 1);
    EXPECT_EQ(refusal("skill.UpgradePassiveSkillReq", request), int(Refusal::talentNeedsPlayerLevel));
    role(100083).set("level", next["lev_limit"]);
    const int gold = user().count(id::gold);
    ask("skill.UpgradePassiveSkillReq", request);
    EXPECT_EQ(talent()["level"], Value(4));
    EXPECT_EQ(user().count(id::gold), gold - table("passive_skill_up")[3]["gold"].integer());
    // The table has one row for each level, so its size is the highest.
    talent().set("level", table("passive_skill_up").size());
    EXPECT_EQ(refusal("skill.UpgradePassiveSkillReq", request), int(Refusal::talentLevelIsHighest));
}

TEST_F(RoleTest, FragmentsOfAStrangerSignHim)
{
    constexpr int stranger = 100050;
    EXPECT_EQ(refusal("role.UpgradeRoleQualityReq", {{"role_template_id", stranger}}),
        int(Refusal::notEnoughFragments));
    // Just the fragments that signing costs, so that none remain and same_role_num is 0 below.
    // Having them signs nobody yet, as the next refusal shows.
    user().give(stranger, table("player_data")[stranger]["star_favor"].integer());
    EXPECT_EQ(refusal("role.IncRolePowerReq", {{"role_id", stranger}}), int(Refusal::playerNotSigned));
    user().give(id::gold, 10'000'000);
    // The request that adds a star to a signed player signs one who isn't.
    const Value signedOn = ask("role.UpgradeRoleQualityReq", {{"role_template_id", stranger}})["role_info"];
    EXPECT_EQ(signedOn["stars"], table("player_data")[stranger]["start_star"]);
    EXPECT_EQ(signedOn["same_role_num"], Value(0));
    EXPECT_EQ(signedOn["energy"], Value(setting("INIT_PLAYER_HP")));
}

TEST_F(RoleTest, PlayersDrinkWhatTheUserHas)
{
    constexpr int player = 100181, inTraining = 100012;
    role(inTraining).set("role_status", "kUpdateTastics");
    const auto drinks = [](int id, int count) { return Value::list({{{"res_id", id}, {"res_val", count}}}); };
    // 403001 is refused as a drink for experience, yet with the request for energy it gets as far
    // as the check whether the player needs any.
    const struct {
        const char* request;
        int player, drink, count;
        Refusal code;
    } refused[]{
        {"role.IncRoleExpReq", player, 403004, 9999, Refusal::notEnoughItems},
        {"role.IncRoleExpReq", player, 403004, -1, Refusal::badRequest},
        {"role.IncRoleExpReq", player, 403001, 1, Refusal::notForUse},
        {"role.IncRoleExpReq", inTraining, 403004, 1, Refusal::playerInTraining},
        {"role.IncRolePowerReq", player, 403001, 1, Refusal::playerIsFresh},
    };
    for (const auto& [request, who, drink, count, code] : refused)
        EXPECT_EQ(refusal(request, {{"role_id", who}, {"item_list", drinks(drink, count)}}), int(code))
            << int(code);

    const double level = role(player)["level"].number(), dunk = role(player)["dunk"].number();
    user().give(403004, 1000);
    const int owned = user().count(403004);
    const double needed = table("player_exp")[level]["exp"].number() - role(player)["exp"].number();
    // One more than the whole number of drinks that fit, so that it is enough in each case: 250
    // points at 100 a drink give int(2.5) + 1 = 3, and 200 points give 3 as well.
    const int count = int(needed / table("item")[403004]["PARAMETER"].number()) + 1;
    const Value reply
        = ask("role.IncRoleExpReq", {{"role_id", player}, {"item_list", drinks(403004, count)}});
    EXPECT_GT(reply["level"].number(), level);
    EXPECT_GT(reply["role_info"]["dunk"].number(), dunk);
    EXPECT_EQ(user().count(403004), owned - count);

    // Far more than he can use: his level stops at the one that the user's own level allows, and
    // one more drink is refused after that.
    user().give(403006, 1000);
    ask("role.IncRoleExpReq", {{"role_id", player}, {"item_list", drinks(403006, 1000)}});
    EXPECT_EQ(role(player)["level"], table("exp")[field("level")]["player_level"])
        << "higher only with the user";
    user().give(403004, 1);
    EXPECT_EQ(refusal("role.IncRoleExpReq", {{"role_id", player}, {"item_list", drinks(403004, 1)}}),
        int(Refusal::playerLevelIsHighest));

    // From almost no energy, 100 drinks have to end exactly at the full value and not above it.
    role(player).set("energy", 1);
    user().give(403003, 100);
    EXPECT_EQ(
        ask("role.IncRolePowerReq", {{"role_id", player}, {"item_list", drinks(403003, 100)}})["energy"],
        Value(setting("INIT_PLAYER_HP")));
}

TEST_F(RoleTest, AGPCardEvolvesItsPlayerOnce)
{
    constexpr int player = 100005, card = 420015;
    const int fragments = user().count(player);
    const double dunk = role(player)["dunk"].number();
    user().pay(card, user().count(card));
    EXPECT_EQ(refusal("role.EvolutionGpReq", {{"gp_id", card}}), int(Refusal::noGpCard));
    // Two cards, so that the second attempt can't fail for want of one. One is left at the end,
    // which shows that the refused attempt took nothing.
    user().give(card, 2);
    const Value told = ask("role.EvolutionGpReq", {{"gp_id", card}})["role_info"];
    EXPECT_EQ(told["gp_list"], Value::list({card}));
    EXPECT_GT(told["dunk"].number(), dunk);
    EXPECT_EQ(user().count(player), fragments - table("gp_player_data")[card]["cost_favor"].integer());
    EXPECT_EQ(refusal("role.EvolutionGpReq", {{"gp_id", card}}), int(Refusal::gpFormIsUnlocked));
    EXPECT_EQ(user().count(card), 1);
    EXPECT_EQ(refusal("role.EvolutionGpReq", {{"gp_id", 420005}}), int(Refusal::playerNotSigned));
}
