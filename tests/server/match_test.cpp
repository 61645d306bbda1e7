// Matches of all modes, as far as the rules go: who may play, what it costs, what it brings.
#include <algorithm>
#include <set>

#include "core/codecs.h"
#include "core/text.h"
#include "match/simulation/report_text.h"
#include "match/simulation/simulation.h"
#include "server/edition.h"
#include "server/matches.h"
#include "server/support.h"

namespace {

// Plays whole matches against the server's rules: a request begins a match, the server keeps its
// input and seed, `finish` plays these to the end and sends the report, and the test compares
// costs and rewards. Matches between users take one request, whose reply carries a report that
// `decided` unpacks. `makePlayers` settles who wins, with 900 for a victory and 1 for a defeat. A
// `Value` taken from the user, the world or a table refers to the same data, so setting something
// through it changes the original, and a list fetched earlier shows later additions.
class MatchTest : public WorldTest {
protected:
    // A fixed seed gives each test the same course of chance in every run.
    MatchTest() { world.chance.randomseed(1); }

    // Plays the match that has begun as the client would, and gives the answer. True in `won` tells who won.
    Value finish(const std::string& message)
    {
        // The kept input and seed determine the match, so what is played here is the match that
        // the server has begun, not merely a similar one.
        const Value match = user()["match"];
        simulation::Simulation played(server::matchTables(), match["input"].text(), match["seed"].number());
        while (played.step(false)) { }
        const auto [own, other] = played.report().scores;
        // A draw would count as not won, as it does in `isWon`.
        won = own > other;
        return ask(message,
            {{"battle_report",
                {{"attack_score", own}, {"defend_score", other},
                    {"report", codecs::deflate(simulation::writeReport(played.report()))}}}});
    }

    // From now on all his players are as good, or as bad.
    void makePlayers(double attributes)
    {
        for (const Value& role : user().list("role", "role_info_vec"))
            for (const char* const name :
                {"dunk", "disturb", "pass", "point2", "point3", "dribble", "rebound", "steal", "block"})
                role.set(name, attributes);
    }

    double energy(int player) { return role(player)["energy"].number(); }
    Value leagueStage(const char* list, int id)
    {
        // Asks anew at each call, so it sees what the last match has changed. A stage that isn't
        // open yet isn't in the list, and the result is then false as a condition.
        return server::find(ask("pve.JRVStageMapReq")[list], "stage_id", id);
    }

    bool won = false;
    const int centre = 100013; // of his lineup
};

// The report of a match that was decided here, as the client stages it.
simulation::MatchReport decided(const Value& reply)
{
    // Text that can't be inflated or parsed ends up as an empty value, so `readReport` is called
    // in either case and the test fails at its own checks.
    const auto text = codecs::inflate(reply["battle_report"].text());
    return simulation::readReport(text ? json::parse(*text).value.value_or(Value()) : Value());
}

bool isWon(const Value& reply)
{
    const auto scores = decided(reply).scores;
    return scores[0] > scores[1];
}

}

TEST_F(MatchTest, LeagueStagesOpenOneByOne)
{
    // The first stage doesn't exist at all; the second does, but 96 has to be won before it.
    EXPECT_EQ(refusal("pve.JRVBattleBeginReq", {{"stage_id", 2999}}), int(Refusal::noSuchStage));
    EXPECT_EQ(refusal("pve.JRVBattleBeginReq", {{"stage_id", 97}}), int(Refusal::stageIsLocked));
    const int points = user().count(id::actionPoints);
    const double before = energy(centre), gold = user().count(id::gold);
    makePlayers(1);
    ask("pve.JRVBattleBeginReq", {{"stage_id", 96}});
    // Points and energy are paid when the match begins, so a defeat costs them as well.
    EXPECT_EQ(user().count(id::actionPoints), points - 6);
    EXPECT_EQ(energy(centre), before - setting("BATTLE_CONSUME_HP"));
    const Value lost = finish("pve.JRVBattleEndReq")["settlement_info"];
    EXPECT_FALSE(won);
    EXPECT_EQ(lost["award_money"], Value(0));
    EXPECT_EQ(user().count(id::gold), gold);
    // A lost match brings no gold and doesn't open the next stage.
    EXPECT_FALSE(leagueStage("normal_stage_info_vec", 97));

    makePlayers(900);
    ask("pve.JRVBattleBeginReq", {{"stage_id", 96}});
    const Value settled = finish("pve.JRVBattleEndReq")["settlement_info"], row = table("jrv_stage")[96];
    EXPECT_TRUE(won);
    EXPECT_EQ(settled["battle_star_rating"], Value(3));
    EXPECT_EQ(settled["award_money"], row["GOLD"]);
    EXPECT_EQ(user().count(id::gold), gold + row["GOLD"].number());
    EXPECT_GE(settled["item_tempalte_id_vec"].size(), 1u);
    EXPECT_EQ(leagueStage("normal_stage_info_vec", 96)["star_rating"], Value(3));
    // The defeat and the victory both count as tries, hence 2.
    EXPECT_EQ(leagueStage("normal_stage_info_vec", 96)["stage_action_count"], Value(2));
    // Stage 97 is listed now, with 0 stars: open, but not won yet.
    EXPECT_EQ(leagueStage("normal_stage_info_vec", 97)["star_rating"], Value(0));
}

TEST_F(MatchTest, AMatchThatIsBegunAgainIsPaidForOnce)
{
    // The seed stands for the match: the same seed means that the match under way was handed out
    // again, another one that a new match was made.
    const auto begin = [this] { return ask("pve.JRVBattleBeginReq", {{"stage_id", 96}})["rand_seed"]; };
    const auto energyInMatch = [this] {
        // The input is a list of both teams, his own first. The energy in it is what his player
        // takes to the court, as opposed to what is left in his record.
        return json::parse(user()["match"]["input"].text()).value->at(1)["players"].at(1)["energy"];
    };
    makePlayers(900);
    const Value seed = begin(), fresh = energyInMatch();
    // Measured after the first beginning, when the price has been paid. Until the match is
    // properly ended, nothing more may be taken.
    const int points = user().count(id::actionPoints);
    const double left = energy(centre);
    EXPECT_EQ(begin(), seed) << "the same one: its answer had been lost";

    makePlayers(800);
    const Value anew = begin();
    EXPECT_NE(anew, seed) << "his team has changed";
    // The team is put together anew, but with the energy from before the payment. Otherwise the
    // player would enter the court more tired with each beginning.
    EXPECT_EQ(energyInMatch(), fresh);
    EXPECT_EQ(begin(), anew);
    // An empty report can't be a match that was played, so the end is refused. That uses up the
    // seed, but the price stays paid and the next beginning is free.
    EXPECT_EQ(refusal("pve.JRVBattleEndReq", {{"battle_report", {{"attack_score", 1}, {"report", ""}}}}),
        int(Refusal::matchIsVoid));
    EXPECT_NE(begin(), anew) << "its end was refused";
    EXPECT_EQ(user().count(id::actionPoints), points);
    EXPECT_EQ(energy(centre), left);
    // Only now is the match over, and the beginning that follows costs energy again.
    finish("pve.JRVBattleEndReq");
    begin();
    EXPECT_LT(energy(centre), left) << "another match";

    // Here the number of tries is what a second beginning must leave alone: two beginnings, one
    // try.
    for (int n = 0; n < 2; ++n)
        ask("wematch.BattleBeginReq", {{"id", 4001}});
    EXPECT_EQ(ask("wematch.WEMatchInfoReq")["data_list"].at(1)["battle_cnt"], Value(1));
}

// Who chooses an opponent goes by what is told of his strength, in which tired players count as rested ones.
TEST_F(MatchTest, ClubsAreAsGoodAsTheirStrengthTells)
{
    // The strength counts everybody as rested, so they have to be rested on the court too, or the
    // comparison would be unfair.
    for (const Value& role : user().list("role", "role_info_vec"))
        role.set("energy", setting("INIT_PLAYER_HP"));
    const int own = teamPower(user());
    int played = 0, wins = 0;
    for (const Value& club : server::rivals(world)) {
        const auto power = [&](int level) {
            club.set("level", level);
            // The known strength is cleared, so that `knownRival` has to work it out for the new
            // level instead of giving the former one.
            club.set("fighting_capacity", {});
            return server::knownRival(world, club["user_id"])["fighting_capacity"].number();
        };
        int level = 1;
        // Climbs to the lowest level at which the club has at least 98% of his strength. A level
        // may be a big step, so a club beyond 102% is left out: with 10,000 of his own, 9,800 to
        // 10,200 are accepted.
        while (power(level) < 0.98 * own)
            ++level;
        if (club["fighting_capacity"].number() > 1.02 * own)
            continue; // no level makes them equal
        const Value team = server::rival(world, club["user_id"]).team;
        for (int match = 0; match < 10; ++match, ++played)
            wins += server::decideMatch(world, server::ownTeam(user()), team).score.won();
    }
    // Equal strength should mean about as many victories as defeats; a share from 0.3 to 0.7
    // passes.
    EXPECT_NEAR(double(wins) / played, 0.5, 0.2);
}

TEST_F(MatchTest, OpponentsAreAsStrongAsTheirStagesTell)
{
    const auto strength = [this](const char* schedule, const Value& id, const Value& stage) {
        const Value match = table(schedule)[id];
        auto opposition = match_teams::opposition(stage);
        // The strength is taken with skills in use, whatever the stage itself says about them.
        opposition.usesSkills = true;
        // The opponent is the visiting club of the match, or the home club where no visitor is
        // given.
        const Value team = server::clubTeam(
            world, match["AWAY"].number() > 0 ? match["AWAY"] : match["HOME"], opposition, stage);
        // A simulation needs two teams, so the same one is put on both sides. It isn't played: the
        // strength can be read from its first state, where teams count from 0.
        return simulation::Simulation(server::matchTables(), json::write(Value::list({team, team})), 1)
            .state()
            .teams[1]
            .power;
    };
    for (const auto& [stages, schedule] :
        {std::pair("jrv_stage", "team_schedule31"), {"elite_stage", "team_jingying_schedule31"}})
        for (const auto& [id, stage] : table(stages).fields())
            EXPECT_NEAR(strength(schedule, id, stage) / stage["CPU"].number(), 1, 0.05) << id;
}

TEST_F(MatchTest, EliteStagesAreTriedThreeTimesADay)
{
    // With such players the tries are lost, and lost ones count like the others.
    makePlayers(1);
    for (int n = 0; n < 3; ++n) {
        ask("pve.JRVBattleBeginReq", {{"stage_id", 3056}});
        finish("pve.JRVBattleEndReq");
    }
    EXPECT_EQ(refusal("pve.JRVBattleBeginReq", {{"stage_id", 3056}}), int(Refusal::noTriesLeftToday));
    world.clock.advance(86'400);
    makePlayers(900);
    ask("pve.JRVBattleBeginReq", {{"stage_id", 3056}});
    finish("pve.JRVBattleEndReq");
    EXPECT_TRUE(leagueStage("elite_stage_info_vec", 3057)) << "next in its chapter";
    EXPECT_FALSE(leagueStage("elite_stage_info_vec", 3061)) << "waits for the last one of this chapter";
    // Gives three stars to what is open, so that the missing last stage is all that keeps the next
    // chapter closed.
    for (const Value& stage : user()["pve"]["league"]["elite_stage_info_vec"])
        stage.set("star_rating", 3);
    const Value last = user()["pve"]["league"]["elite_stage_info_vec"];
    // `last` is the user's own list, so this enters 3059 as won. The victory in 3057 then lets the
    // server look again at what may open.
    last.push({{"stage_id", 3059}, {"star_rating", 3}});
    ask("pve.JRVBattleBeginReq", {{"stage_id", 3057}});
    finish("pve.JRVBattleEndReq");
    EXPECT_TRUE(leagueStage("elite_stage_info_vec", 3061));
    // Only the next chapter opens, not the one after it.
    EXPECT_FALSE(leagueStage("elite_stage_info_vec", 3071));
}

TEST_F(MatchTest, MoreTriesAreBoughtForTheDay)
{
    const Value stage{{"stage_type", "kJRVElite"}, {"stage_id", 3055}};
    // Tries are kept for the day by the stage's id as text. Writing 3 uses them up without playing
    // three matches.
    user().today().set("league_battles", {{"3055", 3}});
    const int diamonds = user().count(id::diamonds), allowed = user().vipAllows("elite_reset");
    ASSERT_GT(allowed, 0);
    const Value bought = ask("pve.BuyStageBattleCntReq", stage)["stage_info"];
    // A purchase sets the used tries back to 0 and counts itself in `stage_buy`.
    EXPECT_EQ(bought["stage_action_count"], Value(0));
    EXPECT_EQ(bought["stage_buy"], Value(1));
    // The price depends on how many were bought today; row 1 holds that of the first.
    EXPECT_EQ(user().count(id::diamonds),
        diamonds - table("diamond_buying_elite_buying")[1]["elite_buying"].integer());
    const int left = user().count(id::diamonds);
    ask("pve.BuyStageBattleCntReq", stage);
    EXPECT_EQ(user().count(id::diamonds), left) << "he has tries, and only hasn't heard of them";
    // Begins at 1 because one purchase has been made already; the request that cost nothing wasn't
    // one. The tries are used up each time, since with some left nothing would be sold.
    for (int n = 1; n < allowed; ++n) {
        user().today().set("league_battles", {{"3055", 3}});
        ask("pve.BuyStageBattleCntReq", stage);
    }
    user().today().set("league_battles", {{"3055", 3}});
    EXPECT_EQ(refusal("pve.BuyStageBattleCntReq", stage), int(Refusal::noPurchasesLeftToday));
    // Without the elite type the stage is looked for elsewhere and isn't found.
    EXPECT_EQ(refusal("pve.BuyStageBattleCntReq", {{"stage_id", 95}}), int(Refusal::noSuchStage));
}

TEST_F(MatchTest, SweepsTakeTicketsOrDiamonds)
{
    constexpr int ticket = 406014;
    const auto sweep = [](int stage) { return Value{{"stage_type", 1}, {"stage_id", stage}}; };
    EXPECT_EQ(refusal("pve.SweepBattleReq", sweep(94)), int(Refusal::sweepNeedsThreeStars));
    for (const Value& role : user().list("role", "role_info_vec"))
        role.set("energy", 35); // for three matches
    // Leaves him exactly one ticket, whatever he had: if he owned 5, he is given -4.
    user().give(ticket, 1 - user().count(ticket));
    const int diamonds = user().count(id::diamonds), points = user().count(id::actionPoints),
              gold = user().count(id::gold);
    EXPECT_EQ(ask("pve.SweepBattleReq", sweep(95))["settlement_info_vec"].size(), 3u);
    EXPECT_EQ(user().count(ticket), 0);
    // Three matches were swept, one for the ticket and two for diamonds.
    EXPECT_EQ(user().count(id::diamonds), diamonds - 2 * setting("SWEEP_TICKET_DIAMONDS"));
    EXPECT_EQ(user().count(id::actionPoints), points - 3 * 6);
    EXPECT_EQ(user().count(id::gold), gold + 3 * table("jrv_stage")[95]["GOLD"].integer());
    // The energy was enough for just these three, so it is his players who stop the next sweep,
    // not the price.
    EXPECT_EQ(refusal("pve.SweepBattleReq", sweep(95)), int(Refusal::playerTooTired));
}

TEST_F(MatchTest, EachChestOfAChapterIsOpenedOnce)
{
    const auto chest = [](int chapter, int index) {
        return Value{{"chapter_id", chapter}, {"chapter_type", "kJRVNormal"}, {"index", index}};
    };
    // The three refusals differ: this chest was opened before, the next one needs more stars, and
    // the third has an index that doesn't exist, as they count from 0 to 2.
    EXPECT_EQ(refusal("pve.GetStarRewardReq", chest(2, 1)), int(Refusal::chestIsOpen));
    EXPECT_EQ(refusal("pve.GetStarRewardReq", chest(9, 1)), int(Refusal::notEnoughChapterStars));
    EXPECT_EQ(refusal("pve.GetStarRewardReq", chest(9, 3)), int(Refusal::badRequest));
    const int gold = user().count(id::gold);
    const Value items = ask("pve.GetStarRewardReq", chest(9, 0))["items"];
    EXPECT_EQ(items.at(1), (Value{{"res_id", id::gold}, {"res_val", 29000}}));
    EXPECT_EQ(user().count(id::gold), gold + 29000);
    EXPECT_EQ(ask("pve.JRVStageMapReq")["narmal_chapter_award_vec"].at(9), Value(1));
}

TEST_F(MatchTest, CitiesFallGuardianByGuardian)
{
    const Value city = table("sanguo_stage")[1016];
    const auto attack = [&](int guardian) {
        // The request names a guardian by his team, which the city's row keeps under a numbered
        // name: guardian 3 is found in "team_configuration3".
        return Value{
            {"stage_id", 1016}, {"stage_team_id", city["team_configuration" + std::to_string(guardian)]}};
    };
    const auto stage = [this] { return ask("pve.SanGuoStageMapReq")["stage_info_vec"].at(1); };
    // The first guardian is beaten, so the second comes next and the third has to wait.
    user()["pve"]["sanguo_stages"].at(1).set("stage_progress", 1);
    EXPECT_EQ(refusal("pve.SanGuoBattleBeginReq", attack(3)), int(Refusal::generalBeforeIsUndefeated));
    EXPECT_EQ(refusal("pve.SanGuoBattleBeginReq", {{"stage_id", 1001}, {"stage_team_id", 2044}}),
        int(Refusal::cityIsLocked));

    makePlayers(900);
    user().info().set("vip_level", 12); // souls come in pairs from here on
    // Changes the table itself, so that the soul is sure to drop and the reward below can be
    // compared exactly.
    city.set("drop_pro02", 100);
    const int tokens = user().count(id::cityTokens), prestige = user().count(id::prestige);
    ask("pve.SanGuoBattleBeginReq", attack(2));
    EXPECT_EQ(user().count(id::cityTokens), tokens - 1);
    const Value settled = finish("pve.SanGuoBattleEndReq")["settlement_info"];
    EXPECT_EQ(settled["item_tempalte_id_vec"].at(1),
        (Value{{"item_template_id", city["ITEM02"]}, {"item_count", 2}}));
    EXPECT_EQ(stage()["stage_progress"], Value(2));
    // The second guardian has the tens, so one attack on him is 10; one on the first would add 1.
    EXPECT_EQ(stage()["stage_action_count"], Value(10)) << "a digit for each guardian";
    EXPECT_GT(settled["award_prestige"].number(), 0);
    EXPECT_EQ(user().count(id::prestige), prestige + settled["award_prestige"].number());

    // A stronghold beside the city, which the server hasn't listed yet.
    const int neighbour = Value(text::split(city["stronghold"].text(), ",").front()).integer();
    // A road's id is made of its two cities, the smaller id times 65,536 plus the larger. From
    // 1016 to 1019 it is 66,584,576 + 1,019 = 66,585,595. Taking the smaller one first gives the
    // same id from both ends.
    const Value road{{"stage_id", std::min(1016, neighbour) * 65'536 + std::max(1016, neighbour)},
        {"stage_team_id", 2100}};
    // The id is well formed, but no road joins these two cities.
    const Value nowhere{{"stage_id", 1016 * 65'536 + 1017}, {"stage_team_id", 2100}};
    EXPECT_EQ(refusal("pve.SanGuoBattleBeginReq", nowhere), int(Refusal::noSuchStage));
    ask("pve.SanGuoBattleBeginReq", road);
    finish("pve.SanGuoBattleEndReq");
    EXPECT_EQ(refusal("pve.SanGuoBattleBeginReq", road), int(Refusal::strongholdIsTaken));
    user().info().set("sanguo_token", 0);
    EXPECT_EQ(refusal("pve.SanGuoBattleBeginReq", attack(3)), int(Refusal::notEnoughCityTokens));
}

TEST_F(MatchTest, TheWayToACityLeadsThroughItsStronghold)
{
    const Value city{{"stage_id", 1019}};
    // Even with three guardians beaten the next city stays locked, because the stronghold between
    // the two isn't taken.
    user()["pve"]["sanguo_stages"].at(1).set("stage_progress", 3);
    EXPECT_EQ(refusal("pve.SanGuoUnlockReq", city), int(Refusal::cityIsLocked));
    // The road from 1016 to 1019, entered as taken without a match.
    user()["pve"]["sanguo_stages"].push(
        {{"stage_id", 1016 * 65'536 + 1019}, {"stage_difficult", 2}, {"stage_progress", 1}});
    const int prestige = user().count(id::prestige);
    ask("pve.SanGuoUnlockReq", city);
    EXPECT_EQ(user().count(id::prestige), prestige - table("sanguo_prestige")[3]["Cost"].integer());
    EXPECT_EQ(refusal("pve.SanGuoUnlockReq", city), int(Refusal::cityIsUnlocked));

    const Value sweep{{"stage_type", "kSanguo"}, {"stage_id", 1019}, {"sub_stage_id", 2056}};
    // The city has just been unlocked and none of its guardians beaten, so there is nothing to
    // sweep yet.
    EXPECT_EQ(refusal("pve.SweepBattleReq", sweep), int(Refusal::sweepNeedsThreeStars));
    EXPECT_EQ(refusal("pve.BuyStageBattleCntReq",
                  {{"stage_type", "kSanguo"}, {"stage_id", 1019}, {"sub_stage_id", 2018}}),
        int(Refusal::badRequest))
        << "that guardian defends another city";

    user().info().set("vip_level", 0);
    user().info().set("sanguo_token", 3);
    // With the new day his 3 tokens become 12. Asking a second time shows that the request itself
    // adds none.
    world.clock.hold({2015, 6, 12});
    EXPECT_EQ(ask("pve.SanGuoStageMapReq")["sanguo_token"], Value(12));
    EXPECT_EQ(ask("pve.SanGuoStageMapReq")["sanguo_token"], Value(12));
    const int tokens = user().count(id::cityTokens);
    EXPECT_EQ(ask("pve.SanGuoBuyTokenReq")["token_count"], Value(tokens + 4));
    // At VIP level 0 one purchase a day is allowed.
    EXPECT_EQ(refusal("pve.SanGuoBuyTokenReq"), int(Refusal::noPurchasesLeftToday));
}

TEST_F(MatchTest, TheLadderTiresItsPlayers)
{
    const auto ladder = [this] { return ask("pve.BackToBackInfoReq"); };
    // This is the energy that the ladder keeps for a player. It is separate from `energy`, which
    // other matches use.
    const auto left
        = [&] { return server::find(ladder()["my_role_vec"], "role_template_id", centre)["energy"]; };
    // Without any entries the players count as fresh, so the 180 below is the cost of a single
    // beginning.
    user()["pve"]["ladder"].set("energies", Value::record());
    makePlayers(900);
    ask("pve.BackToBackBattleBeginReq");
    EXPECT_EQ(left(), Value(180));
    EXPECT_EQ(energy(centre), 200) << "elsewhere he is fresh";
    EXPECT_GT(finish("pve.BackToBackBattleEndReq")["settlement_info"]["battle_star_rating"].number(), 0);
    EXPECT_EQ(ladder()["index"], Value(3));
    // Three rounds are won, so the team shown must be that of the fourth opponent, whose players
    // come from his club's row.
    EXPECT_EQ(ladder()["target_team"]["role_info_vec"].at(1)["role_template_id"],
        table("club")[ladder()["target_user_vec"].at(4)["jrv_team_id"]]["Num"].at(1));

    const int diamonds = user().count(id::diamonds);
    // The first refight is free and the second costs 5. As `diamonds` was read before the loop,
    // the price is also the sum paid so far.
    for (const int price : {0, 5}) {
        ask("pve.BackToBackBattleBeginReq");
        ask("pve.BackToBackRefightReq");
        EXPECT_EQ(user().count(id::diamonds), diamonds - price);
        // The refight has dropped the match, so there is none to end, and the energy it had cost
        // is given back.
        EXPECT_EQ(refusal("pve.BackToBackBattleEndReq"), int(Refusal::matchNotStarted));
        EXPECT_EQ(left(), Value(180)) << "as if it had never begun";
    }
    EXPECT_EQ(ladder()["refight_count"], Value(-1)) << "so the client sees that the last one has happened";
    EXPECT_EQ(refusal("pve.BackToBackRefightReq"), int(Refusal::matchNotStarted)) << "and costs nothing";
    // One below the energy that a player needs here; a single tired player is enough for a
    // refusal.
    user()["pve"]["ladder"]["energies"].set(centre, setting("back_hp_death") - 1);
    EXPECT_EQ(refusal("pve.BackToBackBattleBeginReq"), int(Refusal::tooTiredForLadder));
    account = "new";
    EXPECT_EQ(refusal("pve.BackToBackBattleBeginReq"), int(Refusal::ladderNotStarted));
}

TEST_F(MatchTest, TheLadderBeginsAnewAndRewardsEachRoundTwice)
{
    const auto draw = [this](int round) {
        // The request counts rounds from 0, so round 1 is sent as index 0.
        return refusal("pve.GetBackToBackRewardReq", {{"index", round - 1}});
    };
    EXPECT_EQ(draw(3), int(Refusal::badRequest)) << "not won yet";
    EXPECT_EQ(draw(1), int(Refusal::rewardIsTaken));
    const Value drawn = ask("pve.GetBackToBackRewardReq", {{"index", 1}});
    EXPECT_EQ(drawn["second_award_status"], Value(3));
    EXPECT_EQ(draw(2), int(Refusal::rewardIsTaken));

    ask("pve.StartNewBBFightReq");
    const Value ladder = ask("pve.BackToBackInfoReq");
    EXPECT_EQ(ladder["index"], Value(0));
    EXPECT_EQ(ladder["award_status"], Value(0));
    // One new start was free, and the next has to be bought.
    EXPECT_EQ(refusal("pve.StartNewBBFightReq"), int(Refusal::noResetsLeft));
    EXPECT_EQ(ask("pve.BuyBackToBackCountReq")["count"], Value(1));
    ask("pve.StartNewBBFightReq");
    // The bought start has been used, so the 1 that is there after a day can't be left over from
    // it.
    world.clock.advance(86400);
    EXPECT_EQ(ask("pve.BackToBackInfoReq")["count"], Value(1)) << "the next day's";

    // Tires out the whole lineup. In contrast to one tired player, this ends the ladder.
    for (const Value& place : user()["pve"]["ladder"]["my_team"]["role_info_vec"])
        user()["pve"]["ladder"]["energies"].set(place["role_template_id"].number(), 0);
    EXPECT_EQ(refusal("pve.BackToBackBattleBeginReq"), int(Refusal::ladderIsOver)) << "too many are out";
}

TEST_F(MatchTest, ANewLadderDropsTheMatchThatWasUnderWay)
{
    const auto opponent = [this] {
        ask("pve.BackToBackBattleBeginReq");
        // Reads the opponent from the match that has really begun, not from the list shown to the
        // user.
        return json::parse(user()["match"]["input"].text()).value.value_or(Value()).at(2)["name"];
    };
    const Value former = opponent();
    ask("pve.StartNewBBFightReq");
    const Value first = ask("pve.BackToBackInfoReq")["target_user_vec"].at(1)["user_name"];
    EXPECT_NE(first, former);
    // A second beginning usually hands out the match under way. After a new start that would be
    // one against a former opponent, so it has to be dropped.
    EXPECT_EQ(opponent(), first);
}

TEST_F(MatchTest, EveryWeekHasAContestOfItsOwn)
{
    const auto panel = [this] { return ask("league.LeaguePanelReq"); };
    world.clock.hold({2027, 1, 3, 23, 59, 59}); // a Sunday
    const Value before = panel();
    EXPECT_EQ(before["season_cycle"], Value("2026.12.28-2027.01.03"));
    EXPECT_GT(before["current_score"].number(), 0);
    // One second takes him from Sunday to Monday, into another week. The week before began in the
    // old year, so this also tries weeks that span two years.
    world.clock.advance(1);
    const Value next = panel();
    EXPECT_EQ(next["season_cycle"], Value("2027.01.04-2027.01.10"));
    // The theme announced a week ahead is the one that then comes.
    EXPECT_EQ(next["theme_id"], before["show_theme_id"]);
    EXPECT_EQ(next["current_score"], Value(0));
}

TEST_F(MatchTest, WhoHasFoundAnOpponentInTheContestMayRefreshHisLineup)
{
    user().info().set("vip_level", 0);
    // Makes him tired, so there is something to refresh.
    role(centre).set("energy", 20);
    EXPECT_EQ(refusal("team.IncTeamEnergyReq"), int(Refusal::vipLevelTooLow));
    EXPECT_EQ(ask("league.SearchTargetReq")["team_energy_full"], Value(false));
    // The exception is for the lineup that attacks, and it lasts until the challenge has been
    // played.
    EXPECT_EQ(refusal("team.IncTeamEnergyReq", {{"team_type", "kTeamDefend"}}), int(Refusal::vipLevelTooLow));
    ask("team.IncTeamEnergyReq");
    ask("league.ChallengeTargetReq");
    EXPECT_EQ(refusal("team.IncTeamEnergyReq"), int(Refusal::vipLevelTooLow));
}

TEST_F(MatchTest, ContestsAreEnteredOneAfterTheOther)
{
    EXPECT_EQ(refusal("league.StartLeagueReq"), int(Refusal::badRequest)) << "four matches are left";
    const auto panel = [this] { return user()["league"]["panel"]; };
    ask("league.ReceiveRewardReq");
    EXPECT_EQ(refusal("league.ReceiveRewardReq"), int(Refusal::contestRewardIsTaken));
    makePlayers(900);
    // The server closes the contest after the fifth match, one of which was in the record from the
    // start. An opponent serves for one challenge, so each round has to search again.
    while (panel()["already_open"].truth()) {
        EXPECT_EQ(refusal("league.ChallengeTargetReq"), int(Refusal::noOpponentFound));
        ask("league.SearchTargetReq");
        ask("league.ChallengeTargetReq");
    }
    EXPECT_EQ(panel()["record_vec"].size(), 5u);
    EXPECT_EQ(panel()["award_type"], Value("kProgress"));
    // Turns the last match into a defeat and lowers the reward to match, so that a rematch has
    // something to mend.
    panel()["record_vec"].at(5).set("win_flag", false);
    panel().set("award_type", "kKeep");
    // The index counts from 0, so 4 is the fifth record.
    ask("league.RematchReq", {{"index", 4}});
    EXPECT_EQ(panel()["award_type"], Value("kProgress")) << "the match that was played again counts";
    EXPECT_EQ(refusal("league.SearchTargetReq"), int(Refusal::contestIsClosed));
    ask("league.StartLeagueReq");
    EXPECT_EQ(panel()["award_type"], Value("kNone"));
    // This start follows without the reward having been fetched, so it has to be sent by mail
    // before the panel is cleared.
    const Value mails = user().list("mail", "mail_list");
    EXPECT_EQ(mails.at(mails.size())["attach_list"].size(), 3u) << "the reward that he hasn't taken";
    EXPECT_EQ(panel()["record_vec"].size(), 0u);
    // Closed by hand, so that the next start depends on tickets and the hour, not on five more
    // matches.
    panel().set("already_open", false);
    EXPECT_EQ(refusal("league.StartLeagueReq"), int(Refusal::notEnoughContestTickets));
    ask("league.BuyTicketReq", {{"item_id", 406020}});
    world.clock.advance(10 * 3600);
    EXPECT_EQ(refusal("league.StartLeagueReq"), int(Refusal::contestIsClosed)) << "at 22 o'clock";
    // Back to noon, to show that the ticket wasn't spent by the refusal.
    world.clock.advance(-10 * 3600);
    EXPECT_EQ(ask("league.StartLeagueReq")["today_join_count"], Value(2));
}

TEST_F(MatchTest, TheContestRanksAllWhoTakePart)
{
    const auto places = [this] {
        std::string all;
        // Puts the whole ranking into one text of places and names, so that order and numbering
        // are checked together.
        for (const Value& entry : ask("league.LeagueRankPanelReq")["rank_info_vec"])
            all += entry["rank"].text() + entry["user_info"]["user_name"].text() + " ";
        return all;
    };
    world.addUser("other", "grown").info().set("user_name", "邻居");
    world.user("other")["league"]["panel"].set("current_score", 119);
    user().info().set("user_name", "自己");
    // Creates a user who has never entered; he must not appear, as the end of the text shows.
    world.user("newcomer");
    EXPECT_TRUE(places().starts_with("1最后一投 2邻居 3老队长")) << places();
    EXPECT_TRUE(places().ends_with(ask("league.LeaguePanelReq")["current_rank"].text() + "自己 "));
    // Others may read this entry, so it must not carry what belongs to the user alone.
    EXPECT_FALSE(ask("league.LeagueRankPanelReq")["rank_info_vec"].at(2)["user_info"].has("money"));
    account = "newcomer";
    EXPECT_EQ(ask("league.LeaguePanelReq")["join_count"], Value(0)) << "who has never entered reads that";
}

TEST_F(MatchTest, TrialsAndAllStarsHaveTheirOwnRewards)
{
    makePlayers(900);
    ask("pve.VipTrainBattleBeginReq", {{"stage_id", 2}});
    const Value items = finish("pve.VipTrainBattleEndReq")["settlement_info"]["item_tempalte_id_vec"];
    // What he gets for playing and for winning is listed separately, so one thing may occur twice:
    // 403005 comes as 3 and as 6.
    EXPECT_EQ(json::write(items),
        R"([{"item_template_id":403004,"item_count":5},{"item_template_id":403005,"item_count":3},)"
        R"({"item_template_id":403005,"item_count":6},{"item_template_id":403006,"item_count":3}])");
    EXPECT_EQ(refusal("pve.VipTrainBattleBeginReq", {{"stage_id", 6}}), int(Refusal::vipLevelTooLow));
    makePlayers(1);
    user().today().set("vip_trials", 0);
    ask("pve.VipTrainBattleBeginReq", {{"stage_id", 2}});
    EXPECT_EQ(finish("pve.VipTrainBattleEndReq")["settlement_info"]["item_tempalte_id_vec"].size(), 1u)
        << "for having played";
    // Uses up the free trials. The purchases below add new ones, so the trial after them can
    // begin.
    user().today().set("vip_trials", user().vipAllows("basetrail"));
    EXPECT_EQ(refusal("pve.VipTrainBattleBeginReq", {{"stage_id", 2}}), int(Refusal::noTrialsLeftToday));
    for (int n = 1; n <= user().vipAllows("extratrail"); ++n)
        EXPECT_EQ(ask("pve.BuyJRVDailyReq")["buy_times"], Value(n));
    EXPECT_EQ(refusal("pve.BuyJRVDailyReq"), int(Refusal::noPurchasesLeftToday));
    ask("pve.VipTrainBattleBeginReq", {{"stage_id", 2}});

    makePlayers(900);
    EXPECT_EQ(refusal("wematch.BattleBeginReq", {{"id", 5001}}), int(Refusal::trialIsClosed));
    EXPECT_EQ(refusal("wematch.BattleBeginReq", {{"id", 4006}}), int(Refusal::userLevelTooLow));
    for (int n = 1; n <= 2; ++n) {
        ask("wematch.BattleBeginReq", {{"id", 4001}});
        const Value rewards = finish("wematch.BattleEndReq")["data_list"];
        EXPECT_EQ(rewards.at(1)["res_id"], table("week_match")[4001]["item01"]);
        EXPECT_EQ(ask("wematch.WEMatchInfoReq")["data_list"].at(1)["battle_cnt"], Value(n));
    }
    EXPECT_EQ(refusal("wematch.BattleBeginReq", {{"id", 4001}}), int(Refusal::noTrialsLeftToday));
    std::string week; // from Wednesday on
    for (int day = 0; day < 7; ++day, world.clock.advance(86'400)) {
        const Value lines = ask("wematch.WEMatchInfoReq")["data_list"];
        // One digit a day: 1 for the inner line, 2 for the outer one, 3 for both. From Wednesday,
        // "1212312" puts the 3 on the fifth day, which is Sunday.
        week += std::to_string(lines.at(1)["status"].integer() + 2 * lines.at(2)["status"].integer());
    }
    EXPECT_EQ(week, "1212312") << "the inner line, the outer one; both on Sunday";

    EXPECT_EQ(ask("pve.AllStarStageMapReq")["stage_info_vec"].size(), 2u)
        << "so two difficulties are offered";
    EXPECT_EQ(refusal("pve.AllStarBattleBeginReq", {{"stage_id", 2003}}), int(Refusal::allStarsAreClosed));
    EXPECT_EQ(ask("pve.AllStarBattleBeginReq", {{"stage_id", 2005}})["stage_id"], Value(2005));
    // Begins another stage while 2005 is under way; the end that follows then belongs to 2001.
    EXPECT_EQ(ask("pve.AllStarBattleBeginReq", {{"stage_id", 2001}})["stage_id"], Value(2001));
    EXPECT_EQ(finish("pve.AllStarBattleEndReq")["settlement_info"]["award_money"],
        table("east_west")[2001]["GOLD"]);
    EXPECT_EQ(refusal("pve.AllStarBattleBeginReq", {{"stage_id", 2001}}), int(Refusal::noTriesLeftToday))
        << "it costs no action points";
}

TEST_F(MatchTest, MatchesAgainstOthersAreDecidedHere)
{
    const auto rival = [&](const Value& info) { return Value{{"user_id", info["user_id"]}}; };
    makePlayers(900);
    const Value factory = ask("healthcenter.SearchTargetReq")["target_info_vec"].at(2);
    const int drinks = user().count(403001);
    const Value robbed = ask("healthcenter.ChallengeTargetReq", rival(factory["user_info"]));
    EXPECT_GT(robbed["energy_bottle_num"].number(), 0);
    EXPECT_EQ(user().count(403001), drinks + robbed["energy_bottle_num"].number());
    ask("healthcenter.HealthCenterInfoReq"); // somebody has come by
    EXPECT_EQ(ask("healthcenter.RobBattleRecordReq")["attack_record_vec"].at(1)["rob_num"],
        robbed["energy_bottle_num"]);
    // Type 1 asks for the attacks that he has suffered, hence his own name in second place.
    EXPECT_EQ(decided(ask("healthcenter.RobBattleReportReq", {{"type", 1}, {"index", 0}})).teamNames[1],
        user().info()["user_name"])
        << "he was the defender";

    makePlayers(1);
    ask("league.SearchTargetReq");
    ask("league.ChallengeTargetReq");
    const auto records = [this] { return ask("league.LeaguePanelReq")["record_vec"]; };
    // Records count from 1 and the request's index from 0, so `at(2)` and index 1 are the same
    // match.
    EXPECT_EQ(records().at(2)["win_flag"], Value(false));
    makePlayers(900);
    EXPECT_TRUE(isWon(ask("league.RematchReq", {{"index", 1}})));
    EXPECT_EQ(records().at(2)["win_flag"], Value(true));
    // It is won now, and a won match can't be played again.
    EXPECT_EQ(refusal("league.RematchReq", {{"index", 1}}), int(Refusal::noRematchPossible));
}

TEST_F(MatchTest, WhoBeatsABetterOneInTheArenaTakesHisRank)
{
    const auto challenge = [](const Value& entry) {
        return Value{{"user_id", entry["user_info"]["user_id"]}};
    };
    const auto arena = [this] { return ask("pvp.PVPRankMainReq"); };
    const double last = arena()["self_rank"].number();
    EXPECT_EQ(ask("pvp.PVPRankPanelReq")["rank_info_vec"].size(), last) << "he begins at the end";
    EXPECT_EQ(refusal("pvp.PVPRankChallengeReq", {{"user_id", "1000200014"}}), int(Refusal::ranksHaveChanged))
        << "the leader is out of reach";

    makePlayers(900);
    // Taken from the rivals he is offered, since a challenge to anybody else is refused.
    Value opponent = arena()["rank_info_vec"].at(2);
    const Value victory = ask("pvp.PVPRankChallengeReq", challenge(opponent));
    EXPECT_EQ(decided(victory).turns.size(), 120u);
    EXPECT_EQ(decided(victory).teamNames[0], user().info()["user_name"]);
    EXPECT_TRUE(isWon(victory));
    EXPECT_GT(victory["item_info"]["item_count"].number(), 0);
    const Value record = ask("pvp.PVPRankRecordReq")["record_vec"].at(1);
    EXPECT_EQ(record["battle_record_info"]["win_flag"], Value(true));
    // The places he has gained: from the 20th to the 12th would be 8.
    EXPECT_EQ(record["change_rank"], Value(last - opponent["rank"].number()));
    // The report is kept and given again unchanged, so it can be watched later.
    EXPECT_EQ(ask("pvp.PVPRankReportReq", {{"index", 0}})["battle_report"], victory["battle_report"]);
    EXPECT_EQ(arena()["self_rank"], opponent["rank"]);
    // The two have changed places, so the loser now has the rank that the winner left.
    EXPECT_EQ(ask("pvp.PVPRankPanelReq")["rank_info_vec"].at(std::size_t(last))["user_info"]["user_id"],
        opponent["user_info"]["user_id"]);

    // This challenge would be lost, but it isn't played: so soon after the last one it is refused
    // until the waiting time has been paid off.
    makePlayers(1);
    opponent = arena()["rank_info_vec"].at(1);
    EXPECT_EQ(refusal("pvp.PVPRankChallengeReq", challenge(opponent)), int(Refusal::challengeIsCoolingDown));
    const int diamonds = user().count(id::diamonds);
    ask("pvp.PVPRankResetTimeReq");
    EXPECT_EQ(user().count(id::diamonds), diamonds - setting("PVP_COOLDOWN_DIAMONDS"));
    const Value before = arena()["self_rank"];
    EXPECT_FALSE(isWon(ask("pvp.PVPRankChallengeReq", challenge(arena()["rank_info_vec"].at(1)))));
    EXPECT_EQ(arena()["self_rank"], before);
    // The best rank stays as it was, since the defeat moved nobody.
    EXPECT_EQ(arena()["top_rank"], before);
}

// The game looks at the arena anew every midnight, and nobody likes to lose whom he has chosen.
TEST_F(MatchTest, RivalsInTheArenaWaitUntilHeHasPlayedOrWantsOthers)
{
    // Copied, because otherwise the earlier answer might change along with the later one and a
    // comparison would prove nothing.
    const auto rivals = [this] { return ask("pvp.PVPRankMainReq")["rank_info_vec"].copy(); };
    const auto challenge = [&] {
        // A day passes before each challenge, so neither the waiting time nor the number of tries
        // can refuse it.
        world.clock.advance(86'400);
        return Value{{"user_id", rivals().at(1)["user_info"]["user_id"]}};
    };
    const auto changesThem = [&](const std::function<void()>& deed) {
        const Value before = rivals();
        for (int tries = 0; tries < 10 && rivals() == before; ++tries) // chance may draw the same ones
            deed();
        return rivals() != before;
    };
    makePlayers(1);
    // Midnight alone must leave the rivals as they are, even ten times over. Asking for others or
    // playing a match, even a lost one, replaces them.
    EXPECT_FALSE(changesThem([this] { world.clock.advance(86'400); }));
    EXPECT_TRUE(changesThem([this] { ask("pvp.PVPRankRefreshReq"); }));
    EXPECT_TRUE(changesThem([&] { EXPECT_FALSE(isWon(ask("pvp.PVPRankChallengeReq", challenge()))); }));

    const Value ranking = world["pvp"]["ranking"];
    const auto taken = std::size_t(rivals().at(1)["rank"].integer());
    // Inserting at the top moves the rest down by one, so his old entry is then at `taken + 1`:
    // from place 5 to place 6.
    ranking.insertAt(1, ranking.at(taken)); // he has risen to the top
    ranking.removeAt(taken + 1);
    EXPECT_EQ(refusal("pvp.PVPRankChallengeReq", challenge()), 0) << "he can fight whom he sees";
}

// The mission to win once a day needs it.
TEST_F(MatchTest, AmongStrongerOnesInTheArenaIsSomebodyWhomHeCanBeat)
{
    // The first look enters him in the ranking, at its end, where the next line finds him.
    ask("pvp.PVPRankMainReq");
    const Value ranking = world["pvp"]["ranking"], own = ranking.at(ranking.size());
    // He is taken out and put back at one place after another. Each round removes him again, so
    // that he is never in the ranking twice.
    ranking.removeAt(ranking.size());
    for (const std::size_t place : {1, 2, 9}) { // where all before him are stronger
        ranking.insertAt(place, own);
        const Value rivals = ask("pvp.PVPRankRefreshReq")["rank_info_vec"];
        EXPECT_LT(rivals.at(1)["user_info"]["fighting_capacity"].number(), teamPower(user())) << place;
        // The third rival ranks above him, except when he is first himself, as nobody is above him
        // then.
        EXPECT_EQ(rivals.at(3)["rank"].number() < double(place), place > 1) << "there is a way up";
        ranking.removeAt(place);
    }
    makePlayers(1); // so that he can't be sure of anybody
    ranking.insertAt(9, own);
    // With nobody he can surely beat, the first rival offered is the last of the ranking.
    EXPECT_EQ(ask("pvp.PVPRankRefreshReq")["rank_info_vec"].at(1)["rank"], Value(ranking.size()));
}

TEST_F(MatchTest, ARankThatSomebodyHasTakenMeanwhileCostsNoTry)
{
    const Value arena = ask("pvp.PVPRankMainReq"), opponent = arena["rank_info_vec"].at(1);
    world.addUser("other", "grown");
    account = "other";
    ask("pvp.PVPRankMainReq");
    makePlayers(900);
    // Offers the second user the same opponent that the first has been offered, as chance might
    // not.
    user()["pvp"].set("offered",
        Value::list(
            {{{"user_id", Value(opponent["user_info"]["user_id"].number())}, {"rank", opponent["rank"]}}}));
    const Value attack{{"user_id", opponent["user_info"]["user_id"]}};
    ASSERT_TRUE(isWon(ask("pvp.PVPRankChallengeReq", attack)));
    account = "1";
    // The opponent no longer has the rank that was offered to the first user, so the challenge is
    // refused before it costs a try.
    EXPECT_EQ(refusal("pvp.PVPRankChallengeReq", attack), int(Refusal::ranksHaveChanged));
    EXPECT_EQ(ask("pvp.PVPRankMainReq")["surplus_num"], arena["surplus_num"]);
}

TEST_F(MatchTest, ArenaTriesAreForADay)
{
    // Five matches are free each day. A purchase raises the limit by one, so after 5 matches there
    // is 1 left of 6.
    user().today().set("arena_matches", 5);
    const Value tired = ask("pvp.PVPRankMainReq");
    EXPECT_EQ(tired["surplus_num"], Value(0));
    const Value opponent{{"user_id", tired["rank_info_vec"].at(1)["user_info"]["user_id"]}};
    EXPECT_EQ(refusal("pvp.PVPRankChallengeReq", opponent), int(Refusal::noChallengesLeftToday));
    EXPECT_EQ(ask("pvp.PVPRankBuyNumReq"), (Value{{"surplus_num", 1}, {"max_num", 6}}));
    EXPECT_EQ(ask("pvp.PVPRankMainReq")["remain_buy_count"], Value(1));
    user().today().set("arena_matches", 6);
    ask("pvp.PVPRankBuyNumReq");
    // Two purchases allow 7 matches, and these are used up too; a third purchase isn't allowed.
    user().today().set("arena_matches", 7);
    EXPECT_EQ(refusal("pvp.PVPRankBuyNumReq"), int(Refusal::noPurchasesLeftToday));
    world.clock.advance(86'400);
    // The purchases were for that day only, so the limit is 5 again and not 7.
    EXPECT_EQ(ask("pvp.PVPRankMainReq")["surplus_num"], Value(5));
}

// Whoever has used up all and stays where he is still sees none after midnight.
TEST_F(MatchTest, WhatIsFreeAgainSinceMidnightIsNotSold)
{
    user().today().set("arena_matches", 5);
    // Each mode is looked at before its count is set to 0. The server then has this day's state on
    // record, and only midnight can renew it.
    ask("pve.GetJRVDailyReq");
    ask("pve.BackToBackInfoReq");
    user()["pve"]["ladder"].set("count", 0);
    ask("pve.SanGuoStageMapReq");
    user().info().set("sanguo_token", 0);
    world.clock.advance(86'400);
    const int diamonds = user().count(id::diamonds);
    // The request finds the tries renewed, so it answers with these and takes no diamonds.
    EXPECT_EQ(ask("pvp.PVPRankBuyNumReq"), (Value{{"surplus_num", 5}, {"max_num", 5}}));
    EXPECT_EQ(ask("pve.BuyJRVDailyReq")["buy_times"], Value(0));
    EXPECT_EQ(ask("pve.BuyBackToBackCountReq"), (Value{{"count", 1}, {"buy_count", 0}}));
    EXPECT_EQ(ask("pve.SanGuoBuyTokenReq")["token_count"], Value(12));
    EXPECT_EQ(user().count(id::diamonds), diamonds);
    // No trial has been used since, so this is a real purchase and must cost something.
    ask("pve.BuyJRVDailyReq");
    EXPECT_LT(user().count(id::diamonds), diamonds) << "one more than the free ones";
}

TEST_F(MatchTest, TheLaddersOpponentsGrowStrongerAndOthersComeWithTheNextSchedule)
{
    const Value first = ask("pve.BackToBackInfoReq")["target_user_vec"],
                second = ask("pve.StartNewBBFightReq")["target_user_vec"];
    for (const Value& met : {first, second}) {
        ASSERT_EQ(met.size(), table("bbconfigback_to_back").size());
        // Each opponent must be stronger than the one before; equal strength isn't enough.
        for (std::size_t round = 2; round <= met.size(); ++round)
            EXPECT_GT(
                met.at(round)["fighting_capacity"].number(), met.at(round - 1)["fighting_capacity"].number());
    }
    // Nobody from the first schedule may return in the one that follows it.
    for (const Value& club : second)
        EXPECT_FALSE(server::find(first, "user_id", club["user_id"].number())) << club["user_name"].text();
}

TEST_F(MatchTest, ARankIsPaidEveryEvening)
{
    const auto mails = [this] {
        // The evening's mail is sent when the world is let go on, not when the clock moves, so
        // this comes before counting.
        server::letHappen(world);
        return user().list("mail", "mail_list").size();
    };
    const std::size_t before = mails();
    // Asking for the rank enters him in the arena, but he hasn't played yet.
    const Value rank = ask("pvp.PVPRankMainReq")["self_rank"];
    EXPECT_EQ(mails(), before);
    world.clock.advance(86'400);
    EXPECT_EQ(mails(), before) << "nothing is paid for looking";
    user()["pvp"].set("has_played", true);
    EXPECT_EQ(mails(), before) << "nor for an evening before his first match";
    world.clock.advance(9 * 3600); // to 21 o'clock
    EXPECT_EQ(mails(), before + 1);
    // Counting lets the world go on once more, and the same evening must not be paid twice.
    EXPECT_EQ(mails(), before + 1);
    const Value mail = user().list("mail", "mail_list").at(before + 1);
    EXPECT_EQ(mail["mail_title"], Value("10002|" + rank.text()));
    // Row 9 of the rewards is for ranks beyond 16 and row 8 for those just above.
    EXPECT_EQ(
        mail["attach_list"].at(1)["item_num"], table("pvp_reward")[rank.integer() > 16 ? 9 : 8]["diamond"])
        << "one of the last";
    world.clock.advance(3 * 86'400);
    // Three evenings have passed unseen, and one mail comes for them.
    EXPECT_EQ(mails(), before + 2) << "the last one";
}

TEST_F(MatchTest, UsersMeetInTheArenaAndLoseSparePieces)
{
    world.addUser("other", "grown");
    const Value defender = user().info()["user_id"], rank = ask("pvp.PVPRankMainReq")["self_rank"];
    // Two pieces, so that one is to spare and one must stay.
    user().give(600003, 2);
    account = "other";
    makePlayers(900);
    ask("pvp.PVPRankMainReq");
    user()["pvp"].set("offered", // chance would have it sooner or later
        Value::list({{{"user_id", defender}, {"rank", rank}}}));
    ASSERT_TRUE(isWon(ask("pvp.PVPRankChallengeReq", {{"user_id", defender}})));

    const auto search = [&] { return ask("healthcenter.GodEquipSearchTargetReq", {{"piece_id", 600003}}); };
    const Value owner = search()["target_info_vec"].at(1);
    EXPECT_EQ(owner["robot_flag"], Value(false));
    EXPECT_EQ(owner["user_info"]["user_id"], defender);
    EXPECT_FALSE(owner["user_info"].has("money"));
    const Value attack{{"user_id", defender}};
    // The attacker shields himself first, so that the test can see his shield end with the attack.
    ask("healthcenter.GodEquipBuyProtectionReq", {{"item_id", 406021}});
    ask("healthcenter.GodEquipUseProtectionReq", {{"item_id", 406021}});
    // A won snatch needn't bring the piece, so he tries until it does. The day's count is set back
    // each time, or the limit would stop him.
    while (user().count(600003) == 0) {
        user().today().set("snatches", 0);
        ask("healthcenter.GodEquipChallengeTargetReq", attack);
    }
    EXPECT_EQ(ask("healthcenter.GodEquipCenterInfoReq")["protect_end_time"], Value(0))
        << "he attacked a user";
    EXPECT_EQ(refusal("healthcenter.GodEquipChallengeTargetReq", attack), int(Refusal::opponentHasLostPiece));
    EXPECT_EQ(refusal("healthcenter.GodEquipSearchTargetReq", {{"piece_id", 600003}}),
        int(Refusal::hasGodPieceAlready));

    account = "1";
    EXPECT_EQ(user().count(600003), 1) << "the last one is safe";
    EXPECT_EQ(ask("pvp.PVPRankRecordReq")["record_vec"].at(1)["attack"], Value(false));
    ask("healthcenter.GodEquipBuyProtectionReq", {{"item_id", 406022}});
    const Value end = ask("healthcenter.GodEquipUseProtectionReq", {{"item_id", 406022}})["protect_end_time"];
    EXPECT_EQ(end, Value(double(world.clock.now()) + 8 * 3600));
    EXPECT_EQ(
        refusal("healthcenter.GodEquipUseProtectionReq", {{"item_id", 406022}}), int(Refusal::shieldFailed));
    // The defender has a spare piece again and the attacker gives his away, so the shield alone
    // can keep the defender out of the search.
    user().give(600003, 1);
    account = "other";
    user().pay(600003, 1);
    for (const Value& target : search()["target_info_vec"])
        EXPECT_EQ(target["robot_flag"], Value(true)) << "he is protected";
}

TEST_F(MatchTest, AShieldKeepsPiecesFromTheDailySnatcherAsLongAsItLasts)
{
    makePlayers(1);
    user().give(600003, 9);
    const auto pieces = [this] {
        double all = 0;
        for (const Value& piece : user().list("healthcenter", "god_equip_list"))
            all += piece["piece_num"].number();
        return all;
    };
    const double before = pieces(), noon = user().now(), hour = 3600;
    world.clock.advance(std::int64_t(9 * hour)); // the server hasn't run meanwhile
    // Nine hours later both shields have run out, yet what counts is the hour of the visit, two
    // hours after noon. A shield of three hours covers it and nothing is lost; one of a single
    // hour doesn't, and one piece goes.
    for (const auto& [shieldsEnd, lost] : {std::pair{noon + 3 * hour, 0}, {noon + hour, 1}}) {
        awaitSnatcher(noon + 2 * hour);
        user()["healthcenter"].set("protect_end_time", shieldsEnd);
        server::letHappen(world);
        EXPECT_EQ(pieces(), before - lost);
    }
    // Four days in steps of an hour: 4 more pieces, 5 with the one above.
    for (int n = 1; n <= 4 * 24; ++n) {
        world.clock.advance(std::int64_t(hour));
        server::letHappen(world);
    }
    EXPECT_EQ(pieces(), before - 5) << "one a day";
    world.clock.advance(std::int64_t(30 * 24 * hour));
    for (int n = 0; n < 9; ++n)
        server::letHappen(world);
    // After a month away at most two more are gone, 7 of them in all, even though the world is let
    // go on nine times.
    EXPECT_GE(pieces(), before - 7) << "and not all, when he comes back after a month";

    awaitSnatcher(0); // as for whoever has just reached the level
    world.clock.hold({2015, 8, 1, 23});
    const double left = pieces();
    for (int n = 0; n < 2; ++n)
        server::letHappen(world);
    EXPECT_EQ(pieces(), left) << "nobody has come today before he could see it";
}

TEST_F(MatchTest, WhoeverHasSparePiecesMayBeFound)
{
    // Two each, as with a single piece there is nothing to spare.
    for (const char* const owner : {"2", "3", "4", "5"})
        world.addUser(owner, "grown").give(600003, 2);
    std::set<std::string> found;
    // A search shows a few owners by chance, so it takes many until each of the four has turned
    // up. The set counts each of them once.
    for (int search = 0; search < 50; ++search)
        for (const Value& target :
            ask("healthcenter.GodEquipSearchTargetReq", {{"piece_id", 600003}})["target_info_vec"])
            if (!target["robot_flag"].truth())
                found.insert(target["user_info"]["user_id"].text());
    EXPECT_THAT(found, testing::SizeIs(4));
}

TEST_F(MatchTest, SnatchesAreLimitedAndPiecesAreComposed)
{
    // He hasn't searched yet, so there is nobody whom he could challenge.
    EXPECT_EQ(refusal("healthcenter.GodEquipChallengeTargetReq", {{"user_id", 5}}),
        int(Refusal::opponentHasChanged));
    const Value owner
        = ask("healthcenter.GodEquipSearchTargetReq", {{"piece_id", 600003}})["target_info_vec"].at(3);
    const Value attack{{"user_id", owner["user_info"]["user_id"]}};
    makePlayers(900);
    // Leaves nine snatches: 6 + 9 = 15, and the next is refused.
    user().today().set("snatches", 6);
    int pieces = 0;
    // A victory may bring no piece at all, so the pieces are counted instead of expecting nine.
    for (int n = 0; n < 9; ++n)
        pieces += int(ask("healthcenter.GodEquipChallengeTargetReq", attack)["items"].size());
    EXPECT_GT(pieces, 0);
    EXPECT_EQ(user().count(600003), pieces);
    EXPECT_EQ(refusal("healthcenter.GodEquipChallengeTargetReq", attack), int(Refusal::noSnatchesLeft));
    EXPECT_EQ(refusal("healthcenter.GodEquipUseTicketReq"), int(Refusal::notEnoughItems));
    EXPECT_EQ(ask("healthcenter.GodEquipBuyTicketReq"), (Value{{"item_id", 406019}, {"item_num", 1}}));
    EXPECT_EQ(ask("healthcenter.GodEquipUseTicketReq")["search_count"], Value(5));
    EXPECT_EQ(ask("healthcenter.GodEquipCenterInfoReq")["buy_count"], Value(1));

    const int owned = user().count(390001);
    ask("healthcenter.GodEquipComposeReq", {{"god_equip_id", 390001}});
    EXPECT_EQ(user().count(390001), owned + 1);
    // Composing takes one piece of each kind that is needed. He has more of this one, but the
    // second try lacks another.
    EXPECT_EQ(user().count(600003), pieces - 1);
    EXPECT_EQ(refusal("healthcenter.GodEquipComposeReq", {{"god_equip_id", 390001}}),
        int(Refusal::notEnoughGodPieces));
    EXPECT_EQ(refusal("healthcenter.GodEquipComposeReq", {{"god_equip_id", 390013}}),
        int(Refusal::noSuchEquipment));
    // There is no room for the result, so the request must be refused before it takes the pieces,
    // as the last check shows.
    user()["equip"].set("max_equip_count", 1);
    EXPECT_EQ(refusal("healthcenter.GodEquipComposeReq", {{"god_equip_id", 390005}}),
        int(Refusal::equipmentBagIsFull));
    EXPECT_EQ(user().count(600013), 1);
}

TEST_F(MatchTest, WhatTheUserHasImprovedCountsOnTheCourt)
{
    // The team is put together anew at each call, so it shows the latest changes.
    const auto player = [&] { return server::ownTeam(user())["players"].at(1); };
    const Value row = table("equip")[390010], levels = table("god_strength")[row["grade"]];
    // What he has from other equipment. It is taken off below, so that only the new piece is
    // measured.
    const double before = player()["equip_plus"]["pass"].number();
    user().give(390010, 1);
    // A new piece is added at the end of the list.
    const Value pieces = user().list("equip", "equip_info_vec"), piece = pieces.at(pieces.size());
    piece.set("role_template_id", centre);
    const double own = row["pass"].number();
    const auto added = [&] { return player()["equip_plus"]["pass"].number() - before; };
    EXPECT_EQ(added(), own);
    piece.set("level", 20);
    // The totals begin with level 0 and the list counts from 1, so level 20 is found at 21.
    EXPECT_EQ(added(), own + levels["strength_value_total"].at(21).number());
    piece.set("refine_level", 10);
    EXPECT_GT(added(), own + levels["strength_value_total"].at(21).number());

    EXPECT_FALSE(player().has("star_buff"));
    role(centre).set("superstar_level", 10);
    EXPECT_EQ(player()["star_buff"], 130) << "percent";
}

// The edition is the first base and therefore set before the world of `MatchTest` is made, which
// would otherwise be built for another one. Swapping the two bases would undo this.
struct ChristmasMatchTest : Edition, MatchTest {
    ChristmasMatchTest()
        : Edition(game_config::christmas)
    {
    }
};

TEST_F(ChristmasMatchTest, WhoWinsAChaptersLastMatchIsSentDiamondsOnce)
{
    makePlayers(900);
    const Value stages = table("jrv_stage");
    // Starts inside a chapter and goes on while the next row has the same `StageID`; it stops at
    // the chapter's last stage.
    int last = 11;
    while (stages[last + 1]["StageID"] == stages[last]["StageID"])
        ++last;
    const Value mails = user().list("mail", "mail_list");
    const std::size_t before = mails.size();
    // The stage before the last must send nothing, the last one sends the mail, and winning it
    // again sends no second one.
    for (const int stage : {last - 1, last, last}) {
        ask("pve.JRVBattleBeginReq", {{"stage_id", stage}});
        finish("pve.JRVBattleEndReq");
        ASSERT_TRUE(won);
    }
    // `mails` is the user's own list and has grown since `before` was read.
    ASSERT_EQ(mails.size(), before + 1);
    EXPECT_EQ(mails.at(before + 1)["mail_title"], Value("10020|1|10"));
}
