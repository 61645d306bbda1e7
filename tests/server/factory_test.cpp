// The drink factory: what its machines make, and who takes it.
#include "server/matches.h"
#include "server/support.h"

namespace {

// The mark for today's robbery is set from the start, so that the stock changes only by what a
// test does. It belongs to the day and has to be set again after midnight.
class FactoryRules : public WorldTest {
protected:
    FactoryRules() { user().today().set("robbed", true); }

    Value factory() { return user()["healthcenter"]["factory"]; }
    Value info() { return ask("healthcenter.HealthCenterInfoReq")["healthcenter_info"]; }
    // Gives all players of a club the same value in nine attributes. With 1 against 900 the winner
    // of a match is certain enough for the tests.
    void makePlayers(int strength, const std::string& whose)
    {
        const server::User owner = world.user(whose);
        for (const Value& role : owner.list("role", "role_info_vec"))
            for (const char* const attribute :
                {"rebound", "dunk", "disturb", "steal", "block", "point2", "point3", "pass", "dribble"})
                role.set(attribute, strength);
    }
};

TEST_F(FactoryRules, TheStoreFillsWithTheHours)
{
    // Eleven an hour are 5.5 in half an hour: 36 becomes 41.5, shown as 41, and then 47. If the
    // fraction were dropped at each look, the second one would give 46.
    const auto stock = [this] { return info()["current_goods_num"].number(); };
    EXPECT_EQ(stock(), 36);
    world.clock.advance(1800);
    EXPECT_EQ(stock(), 41) << "eleven an hour";
    world.clock.advance(1800);
    EXPECT_EQ(stock(), 47) << "and the half one wasn't lost";
    // A day would add 264, but the store holds 100.
    world.clock.advance(86400);
    user().today().set("robbed", true);
    EXPECT_EQ(stock(), 100) << "there is no more room";
}

TEST_F(FactoryRules, DrinksAreAsGoodAsTheirMachines)
{
    factory().set(
        "machine_vec", Value::list({{{"level", 4}}, {{"level", 8}}})); // 7 small ones and 4 large ones
    // 33 drinks are three hours of 11, so there are 3 * 7 = 21 small ones and 3 * 4 = 12 large
    // ones.
    factory().set("current_goods_num", 33);
    const int small = user().count(403001), large = user().count(403002);
    ask("healthcenter.GetGoodsReq");
    EXPECT_EQ(user().count(403001), small + 21);
    EXPECT_EQ(user().count(403002), large + 12);
    EXPECT_EQ(refusal("healthcenter.GetGoodsReq"), int(Refusal::drinksAreNotReady)) << "none are left";
    // There is something to take again, but the wait since the last time isn't over. Diamonds get
    // him the drinks without it.
    factory().set("current_goods_num", 10);
    EXPECT_EQ(refusal("healthcenter.GetGoodsReq"), int(Refusal::drinksAreNotReady)) << "he has to wait";
    const int diamonds = user().count(id::diamonds);
    ask("healthcenter.GetGoodsReq", {{"get_goods_way", "ByDiamond"}});
    EXPECT_EQ(user().count(id::diamonds), diamonds - 120);
}

TEST_F(FactoryRules, MachinesEndWithTheTables)
{
    user().give(id::diamonds, 10000);
    // The club starts with two machines, and each request unlocks the next one, up to the sixth.
    for (int machine = 3; machine <= 6; ++machine)
        ask("healthcenter.UnlockNewMachineReq");
    EXPECT_EQ(refusal("healthcenter.UnlockNewMachineReq"), int(Refusal::noMachineToUnlock));
    // The list counts from 1 and the request from 0: the sixth machine is index 5, and index 6 is
    // beyond the end.
    factory()["machine_vec"].at(6).set("level", 20);
    EXPECT_EQ(refusal("healthcenter.UpgradeMachineReq", {{"index", 5}}), int(Refusal::machineLevelIsHighest));
    EXPECT_EQ(refusal("healthcenter.UpgradeMachineReq", {{"index", 6}}), int(Refusal::badRequest));
}

TEST_F(FactoryRules, NobodyPaysForOpponentsWhomHeCantBeat)
{
    // The sixth of the rivals sets the bound. With players of strength 1 the user's club is as
    // weak as can be, and none of the repeated searches may offer him anybody stronger.
    const int strongest = server::rivalsByStrength(world).at(6)["fighting_capacity"].integer();
    const auto found = [this] { return ask("healthcenter.SearchTargetReq")["target_info_vec"]; };
    user().give(id::diamonds, 100);
    makePlayers(1, "1");
    for (int search = 0; search < 9; ++search)
        for (const Value& target : found())
            EXPECT_LE(target["user_info"]["fighting_capacity"].integer(), strongest);
}

TEST_F(FactoryRules, WhoIsRobbedHasPeaceForAWhileAndCanTakeRevenge)
{
    // The second club gets a name of its own, by which the search result is checked, and weak
    // players, so that the first attack succeeds.
    world.addUser("2", "grown").info().set("user_name", "邻居");
    makePlayers(900, "1");
    makePlayers(1, "2");
    const Value target = ask("healthcenter.SearchTargetReq")["target_info_vec"].at(1);
    ASSERT_EQ(target["user_info"]["user_name"], Value("邻居"));
    EXPECT_EQ(target["goods_num"], Value(36));
    const Value attack{{"user_id", target["user_info"]["user_id"]}};
    const auto stock
        = [this](int drinks) { world.user("2")["healthcenter"]["factory"].set("current_goods_num", drinks); };
    // The search has shown 36 drinks, but what counts is the stock at the moment of the attack.
    stock(0);
    EXPECT_EQ(refusal("healthcenter.ChallengeTargetReq", attack), int(Refusal::opponentHasNoDrinks))
        << "he has been faster";
    stock(36);
    // The winner takes 9 of the 36, a quarter, and the other club keeps 27.
    EXPECT_EQ(ask("healthcenter.ChallengeTargetReq", attack)["energy_bottle_num"], Value(9));
    EXPECT_EQ(refusal("healthcenter.ChallengeTargetReq", attack), int(Refusal::challengeIsCoolingDown));
    EXPECT_EQ(refusal("healthcenter.SearchTargetReq"), int(Refusal::challengeIsCoolingDown));
    // Ends the attacker's own wait, which is looked at first. Only then does the protection of the
    // robbed club show.
    ask("healthcenter.ResetSearchTimeReq");
    EXPECT_EQ(refusal("healthcenter.ChallengeTargetReq", attack), int(Refusal::opponentIsProtected));

    account = "2";
    EXPECT_EQ(info()["current_goods_num"], Value(27));
    EXPECT_EQ(info()["protect_time"], Value(7200));
    const auto avenge = [this] { return refusal("healthcenter.AvengeReq", {{"index", 0}}); };
    // The record and the mail tell the robbed club the same 9, and the match is noted from its
    // side, as lost. Row 0 of the revenge is this record, at position 1 here.
    const Value record = ask("healthcenter.RobBattleRecordReq")["defend_record_vec"].at(1);
    EXPECT_EQ(record["rob_num"], Value(9));
    const Value mails = user().list("mail", "mail_list");
    EXPECT_EQ(mails.at(mails.size())["mail_title"],
        Value("10009|" + world.user("1").info()["user_name"].text() + "|9"));
    EXPECT_EQ(record["battle_record_info"]["win_flag"], Value(false));
    // The strengths are turned round, so that the revenge is won.
    makePlayers(900, "2");
    makePlayers(1, "1");
    // The wait ends in the very second that is stored: one second earlier it still refuses, and
    // after the step it doesn't.
    factory().set("next_challenge_time", user().now() + 1);
    EXPECT_EQ(avenge(), int(Refusal::challengeIsCoolingDown));
    world.clock.advance(1);
    EXPECT_GT(ask("healthcenter.AvengeReq", {{"index", 0}})["energy_bottle_num"].number(), 0);
    EXPECT_EQ(avenge(), int(Refusal::badRequest)) << "once";

    account = "1";
    // The revenge stands in the first club's list as an attack, but the second club is still
    // protected.
    ask("healthcenter.RobBattleRecordReq");
    EXPECT_EQ(avenge(), int(Refusal::opponentIsProtected)) << "or they would rob each other without end";
}

TEST_F(FactoryRules, ASearchLeadsToOneRobbery)
{
    const Value clubs = ask("healthcenter.SearchTargetReq")["target_info_vec"];
    const auto rob = [&](std::size_t n) {
        return refusal("healthcenter.ChallengeTargetReq", {{"user_id", clubs.at(n)["user_info"]["user_id"]}});
    };
    EXPECT_EQ(rob(1), 0);
    // Without this the second attack would be refused for the wait, and not because the search has
    // been used up.
    ask("healthcenter.ResetSearchTimeReq");
    EXPECT_EQ(rob(2), int(Refusal::opponentHasChanged));
}

TEST_F(FactoryRules, WaitsThatAreOverCostNothing)
{
    factory().set("next_receive_time", user().now() + 1);
    factory().set("next_challenge_time", user().now() + 1);
    const int diamonds = user().count(id::diamonds);
    // The clock now stands at the very second for which both waits were set, so ending them is
    // free.
    world.clock.advance(1);
    ask("healthcenter.ResetReceiveTimeReq");
    ask("healthcenter.ResetSearchTimeReq");
    EXPECT_EQ(user().count(id::diamonds), diamonds);
}

// Somebody else may attack him between the look at the list and the tap on a row.
TEST_F(FactoryRules, RowsAreThoseOfTheListThatTheUserHasSeen)
{
    // Stores an attack on this user directly, without playing a match. The name takes the place of
    // the report, by which the tests tell the rows apart.
    const auto attackBy = [this](const std::string& name) {
        const server::Decided match{{.own = 90, .other = 80}, name};
        server::PastMatches(user(), "healthcenter", "defences").remember({{"rob_num", 1}}, match);
    };
    const auto shown = [this](int row) {
        return ask("healthcenter.RobBattleReportReq", {{"type", 1}, {"index", row}})["battle_report"].text();
    };
    attackBy("first");
    attackBy("second");
    ask("healthcenter.RobBattleRecordReq");
    // Comes after the list was fetched, so row 0 still means the second attack, until the list is
    // asked for again and begins with the third.
    attackBy("third");
    EXPECT_EQ(shown(0), "second");
    EXPECT_EQ(shown(1), "first");
    ask("healthcenter.RobBattleRecordReq");
    EXPECT_EQ(shown(0), "third");
    // Later attacks push the ones he has seen out of the stored matches. His row then leads to a
    // refusal and not to the report of another match.
    for (int n = 0; n < 10; ++n)
        attackBy("later");
    EXPECT_EQ(refusal("healthcenter.RobBattleReportReq", {{"type", 1}, {"index", 0}}),
        int(Refusal::opponentHasChanged));
}

}
