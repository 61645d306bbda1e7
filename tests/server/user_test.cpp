// What the user is told of himself, and what he buys.
#include <cmath>
#include <limits>

#include "server/matches.h"
#include "server/support.h"

using server::price;
using testing::ElementsAre;

namespace {

struct UserTest : WorldTest { };

}

TEST_F(UserTest, DiamondsBuyGoldAFewTimesADay)
{
    const int allowed = user().vipAllows("gold_buy"), diamonds = user().count(id::diamonds);
    // With a third argument, price adds up that many purchases from the given one on. So all
    // includes first, and is compared with the diamonds that were counted before the first
    // purchase.
    const int first = price("diamond_buying_gold_buying", 0),
              all = price("diamond_buying_gold_buying", 0, allowed);
    const double gifts = field("gift_money"), paid = field("money"), gold = field("coin");

    EXPECT_EQ(ask("user.BuyUserAttrReq", {{"type", "kBuyCoin"}})["user_info"]["buy_coin_count"], Value(1));
    EXPECT_EQ(field("gift_money"), gifts - first) << "presents go first";
    EXPECT_EQ(field("money"), paid);
    // The least that one purchase brings. At level 1 it would be floor(19.5 + 1582) * 10 = 16010.
    // The comparisons ask for at least this, because a purchase may bring more.
    const double usual = std::floor(std::pow(field("level"), 1.1) * 19.5 + 1582) * 10;
    EXPECT_GE(field("coin"), gold + usual);

    // With poker set, one request makes the purchases that are left for the day, here allowed - 1
    // of them.
    ask("user.BuyUserAttrReq", {{"type", "kBuyCoin"}, {"poker", true}});
    EXPECT_EQ(user().count(id::diamonds), diamonds - all);
    EXPECT_GE(field("coin"), gold + allowed * usual);
    EXPECT_EQ(refusal("user.BuyUserAttrReq", {{"type", "kBuyCoin"}}), int(Refusal::noPurchasesLeftToday));
    // On another day the count starts from 0, and refusal gives 0 where nothing is refused.
    world.clock.hold({2015, 6, 11});
    EXPECT_EQ(ask("user.UserInfoReq")["user_info"]["buy_coin_count"], Value(0));
    EXPECT_EQ(refusal("user.BuyUserAttrReq", {{"type", "kBuyCoin"}}), 0);
}

// The client adds to the points that it was told what has come back since it got the whole record.
TEST_F(UserTest, ActionPointsAreWhatTheClientCounts)
{
    const double full = setting("INIT_MOVE"), interval = setting("MOVE_RESTORE_INTERVAL");
    user().info().set("action_point", full - 5);
    Value told;
    std::int64_t since = 0;
    // Reckons as the client does: points as the server tells them, plus one portion for each whole
    // interval since the record was fetched, but not beyond full. This request doesn't move since,
    // so the server has to answer with points that fit the last whole record. If it added what had
    // come back meanwhile, that would count twice.
    const auto shown = [&] {
        const double points = ask(
            "user.UserResValueReq", {{"res_id_list", Value::list({id::actionPoints})}})["res_value_list"]
                                  .at(1)["res_val"]
                                  .number();
        const double back
            = std::floor(double(world.clock.now() - since) / interval) * setting("MOVE_RESTORE_POINT");
        return points >= full ? points : points + std::min(back, full - points);
    };
    const auto enterTown = [&] {
        told = ask("user.UserInfoReq")["user_info"];
        // The interval that had begun before the record was fetched belongs to the next point, so
        // since is put back by the time already elapsed.
        since = world.clock.now() - std::int64_t(told["ap_elapse_time"].number());
    };
    enterTown();
    // Two whole intervals bring two points, from full - 5 to full - 3. The half that remains has
    // to be kept for later.
    world.clock.advance(std::int64_t(interval * 2.5));
    EXPECT_EQ(shown(), full - 3);
    // Paying full - 4 out of full - 3 leaves 1 point, so the payment of 2 below must be refused.
    user().pay(id::actionPoints, int(full) - 4);
    EXPECT_EQ(shown(), 1);
    EXPECT_THROW(user().pay(id::actionPoints, 2), Refusal);
    // The half interval that was left and these 0.6 make 1.1, which is one point more and a tenth
    // left over. The tenth is what ap_elapse_time tells below, to within a second because the
    // advances are cut to whole seconds.
    world.clock.advance(std::int64_t(interval * 0.6));
    EXPECT_EQ(shown(), 2) << "the half interval from before counts";
    enterTown();
    EXPECT_EQ(told["action_point"], Value(2));
    EXPECT_NEAR(told["ap_elapse_time"].number(), interval * 0.1, 1);
    // Twice the time that filling up from nothing takes, so the limit is what stops the points.
    world.clock.advance(std::int64_t(interval * full * 2));
    EXPECT_EQ(shown(), full);
    user().give(id::actionPoints, 60);
    EXPECT_EQ(shown(), full + 60) << "presents know no limit";
}

TEST_F(UserTest, ExperienceRaisesTheUserAndHisSalaryCap)
{
    const int level = int(field("level"));
    // The row of a level holds the experience that leads out of it, so missing is what the user
    // still needs for the next level.
    const double cap = field("salary_cap"), missing = table("exp")[level]["exp"].number() - field("exp");
    user().give(id::userExperience, int(missing) - 1);
    EXPECT_THAT(pushed(), ElementsAre());
    const int points = user().count(id::actionPoints);
    // One point was missing. The gift completes this level with 1, the next with its whole row,
    // and leaves 7 of the 8.
    user().give(id::userExperience, int(table("exp")[level + 1]["exp"].number()) + 8);
    EXPECT_EQ(user().count(id::actionPoints), points + 2 * setting("LEVEL_UP_MOVE"));
    EXPECT_EQ(field("level"), level + 2);
    EXPECT_EQ(field("exp"), 7);
    // Levels that are passed on the way count too: the rows of both new levels are added to the
    // cap.
    EXPECT_EQ(field("salary_cap"),
        cap + table("salarycap")[level + 1]["salary_cap"].number()
            + table("salarycap")[level + 2]["salary_cap"].number());
    // Two levels at once are announced in a single message, which names the last one.
    EXPECT_THAT(
        pushed(), ElementsAre("1 notify.GameInfoNotify {\"new_level\":" + std::to_string(level + 2) + "}"));
}

TEST_F(UserTest, TheSalaryCapCanBeBoughtSomeTimesForEachLevel)
{
    // Enough to pay for the whole rest, so that the refusal below comes from the limit and not
    // from a lack of diamonds.
    user().give(id::diamonds, 100'000);
    const int made = int(field("promote_salary_cap_count")),
              left = table("salarycap")[field("level")]["num_limit"].integer() - made;
    // Counted before the refused request, so the last comparison also shows that the refusal cost
    // nothing.
    const int diamonds = user().count(id::diamonds);
    EXPECT_EQ(refusal("user.PromoteSalaryCapReq", {{"value", left + 1}}), int(Refusal::salaryCapIsHighest));
    const double cap = field("salary_cap");
    EXPECT_EQ(ask("user.PromoteSalaryCapReq", {{"value", left}})["user_info"]["salary_cap"],
        Value(cap + left * setting("once_salary_cap_buying")));
    // The price depends on how many were bought before, so it is summed from made on.
    EXPECT_EQ(user().count(id::diamonds), diamonds - price("diamond_buying_salary_cap_buying", made, left));
}

TEST_F(UserTest, OthersAreSeenInTheirDefence)
{
    const Value id = user().info()["user_id"];
    account = "new";
    const Value team = ask("user.LookUpUserInfoReq", {{"user_id", id}})["team_info"];
    EXPECT_EQ(team["team_type"], Value("kTeamDefend"));
    EXPECT_GT(team["role_info_vec"].at(5)["dunk"].number(), 0);
    EXPECT_FALSE(team["role_info_vec"].at(5)["equipped_info_vec"].empty());
}

TEST_F(UserTest, HisPowerIsThatOfHisTeam)
{
    const auto power = [this] { return ask("user.UserInfoReq")["user_info"]["fighting_capacity"].number(); };
    const double before = power();
    // The abilities are changed in the record itself, without a request, so the power has to
    // follow from the players whenever it is asked for.
    for (const char* const name : {"dunk", "point2", "steal"})
        role(100013).set(name, role(100013)[name].number() + 100);
    EXPECT_GT(power(), before);
    EXPECT_EQ(server::publicInfo(user())["fighting_capacity"], Value(power()));
    account = "new";
    EXPECT_GT(power(), 0);
}

TEST_F(UserTest, NoAmountWrapsAround)
{
    constexpr int most = std::numeric_limits<int>::max();
    user().give(id::gold, most);
    EXPECT_EQ(user().count(id::gold), most);
    user().give(id::diamonds, most);
    EXPECT_EQ(user().count(id::diamonds), most) << "with the presents";
    constexpr int precious = 401008;
    // With the gold spent, the sale must reach the largest int by itself. That takes about 21,475
    // or more for each of the 100,000 pieces, so price times count mustn't be reckoned in an int
    // that wraps.
    user().pay(id::gold, most);
    user().give(precious, 100'000);
    ask("item.SellItemReq", {{"item_template_id", precious}, {"item_count", 100'000}});
    EXPECT_EQ(user().count(id::gold), most);
}

TEST_F(UserTest, OnlyTheBestPlayersLendTheirPortrait)
{
    // Two conditions with a refusal each: the portrait must be one that is lent, and its player
    // must be signed.
    EXPECT_EQ(refusal("user.ChangeHeadReq", {{"head", 100013}}), int(Refusal::portraitIsLocked));
    EXPECT_EQ(refusal("user.ChangeHeadReq", {{"head", 100001}}), int(Refusal::playerNotSigned));
    user().sign(100001);
    EXPECT_EQ(refusal("user.ChangeHeadReq", {{"head", 100001}}), 0);
    EXPECT_EQ(field("head"), 100001);
}

TEST_F(UserTest, NoNumberIsLargeEnoughToPassALimit)
{
    // A copy, because a Value shares its record. Without it, the record would be compared with
    // itself.
    const Value before = user().info().copy();
    // The largest int: added to the purchases already made, it would wrap to a negative number and
    // seem to be below the limit.
    EXPECT_EQ(refusal("user.PromoteSalaryCapReq", {{"value", 2147483647}}), int(Refusal::salaryCapIsHighest));
    EXPECT_EQ(user().info(), before);
}

TEST_F(UserTest, ANameIsOneShortLine)
{
    EXPECT_EQ(
        refusal("user.CreatePlayerReq", {{"user_name", std::string(22, 'a')}}), int(Refusal::badRequest));
    // Seven characters, which are 21 bytes in UTF-8, one fewer than the name that is refused
    // above.
    EXPECT_EQ(refusal("user.CreatePlayerReq", {{"user_name", "乌鲁木齐篮球王"}}), 0);
}

TEST_F(UserTest, PartsOfTheGameOpenAtTheirLevels)
{
    user().info().set("level", 1);
    // The requests carry no fields, so the level must be checked before the fields are.
    for (const char* const request :
        {"healthcenter.GetGoodsReq", "league.StartLeagueReq", "pve.StartNewBBFightReq",
            "pve.SanGuoBattleBeginReq", "pve.VipTrainBattleBeginReq", "shop.BuyItemReq"})
        EXPECT_EQ(refusal(request), int(Refusal::userLevelTooLow)) << request;
}
