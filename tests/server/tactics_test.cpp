// The training of tactics: who may train, what it costs, and how it ends.
#include "server/edition.h"
#include "server/few_tactics.h"
#include "server/matches.h"
#include "server/support.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Follows a training from its start to its end, by time or by cancelling, and checks who is let in
// and what it costs. Starting one spends a drink and marks the players as training, which keeps
// them from playing matches. Nothing runs by itself here: the tests move the clock and then call
// letHappen(), which ends what is due and pushes the result. Apart from training, tactics are
// learnt and raised as the user's level grows, except in the review edition, where the level only
// brings new ones.
constexpr int strongInside = 101, outsideShot = 102;

struct TacticsTest : WorldTest {
    TacticsTest()
    {
        // This prepares the default account only. Tests that switch to a newcomer afterwards start
        // without these tactics and drinks.
        knowFewTactics(user());
        user().give(403001, 10);
    }

    // Returns the stored entry itself, so that set() on it changes the level or experience the
    // server reckons with.
    Value tactic(int id)
    {
        return server::find(user().list("tactics", "tactics_info_vec"), "tactics_id", id);
    }

    // Experience per hour for the five players of training() together, each adding what the table
    // gives for his stars. The tests scale it by time: 1800 seconds are worth half of it.
    double hourly()
    {
        double all = 0;
        for (const std::string_view position : {"pg", "sg", "sf", "pf", "c"})
            all += table(
                "tactics_player_exp")[role(training()[position].integer())["stars"].number()]["exp_hour"]
                       .number();
        return all;
    }
    // Gives in each round just what the current level asks for, and reads the level anew, since
    // each gift is expected to raise it. Without a rise the loop wouldn't end.
    void reach(int level)
    {
        while (field("level") < level)
            user().give(id::userExperience, table("exp")[field("level")]["exp"].integer());
    }
};

// Edition stands first because bases are constructed in the order they are listed: the edition is
// chosen before the world is built, and given up only after the world is gone.
struct ReviewTest : Edition, TacticsTest {
    ReviewTest()
        : Edition(game_config::review)
    {
    }
};

}

TEST_F(TacticsTest, ATrainingEndsByItselfAndRaisesTheTactic)
{
    const int drinks = user().count(403001);
    const Value reply = ask("tactics.TacticsStudyReq", training());
    EXPECT_EQ(json::write(reply["players"]), "[100107,100083,100008,100173,100013]");
    EXPECT_EQ(user().count(403001), drinks - 1) << "20 points of energy";
    EXPECT_EQ(role(100013)["role_status"], Value("kUpdateTastics"));

    const double level = tactic(strongInside)["level"].number();
    const double length = table("tactics_up")[level]["CD"].number();
    const Value told = ask("tactics.TacticsInfoReq")["tactics_info_vec"].at(1);
    EXPECT_EQ(told["end_time"], Value(world.clock.now() + std::int64_t(length)));
    EXPECT_EQ(refusal("tactics.TacticsStudyFinishReq", {{"tactics_id", strongInside}}),
        int(Refusal::trainingIsNotDone));
    // One second before the end nothing may happen yet.
    world.clock.advance(std::int64_t(length) - 1);
    server::letHappen(world);
    EXPECT_THAT(pushed(), IsEmpty());

    const double needed = table("tactics_level")[level]["exp"].number(), gained = hourly() * length / 3600;
    // One point short of the next level. What is gained is added to this, and the level costs
    // needed, so needed - 1 + gained - needed leaves gained - 1, as the push has to say.
    tactic(strongInside).set("tactics_exp", needed - 1);
    // Goes far beyond the end. Still only the planned length counts for the experience, not the
    // time that has passed.
    world.clock.advance(100'000); // nobody was there when it ended
    server::letHappen(world);
    EXPECT_THAT(pushed(),
        ElementsAre("1 tactics.TacticsStudyFinishRes {\"tactics_id\":101,\"tactics_lv\":"
            + Value(level + 1).text() + ",\"tactics_exp\":" + Value(gained - 1).text() + "}"));
    EXPECT_EQ(role(100013)["role_status"], Value("kNormal"));
    // A training that has ended is gone, so it can't pay or report twice.
    server::letHappen(world);
    EXPECT_THAT(pushed(), IsEmpty());
}

TEST_F(TacticsTest, WhoCancelsKeepsWhatHasBeenLearnt)
{
    const double before = tactic(strongInside)["tactics_exp"].number();
    ask("tactics.TacticsStudyReq", training());
    // Half an hour, which is why half of hourly() is expected on top of what he had.
    world.clock.advance(1800);
    const Value reply = ask("tactics.TacticsStudyCancelReq", {{"tactics_id", strongInside}});
    EXPECT_EQ(reply["tactics_exp"], Value(before + hourly() / 2));
    EXPECT_EQ(role(100013)["role_status"], Value("kNormal"));
    // Starting again at once shows that the players and the training place are both free.
    EXPECT_EQ(refusal("tactics.TacticsStudyReq", training()), 0);
}

TEST_F(TacticsTest, NotEverybodyMayTrain)
{
    struct Case {
        std::string_view field;
        Value value;
        Refusal refused;
    };
    for (const Case& c : {
             // Each case spoils one field of a request that is otherwise good, so the refusal can
             // only come from that field.
             Case{"tactics_id", 999, Refusal::noSuchTactic}, {"tactics_id", 106, Refusal::tacticIsLocked},
             {"pg", Value(), Refusal::playerNotSigned}, {"pg", 100013, Refusal::wrongPosition},
             {"sf", 100083, Refusal::playerMayNotTrain}, // he is the shooting guard already
         }) {
        // A fresh request each time, or the field spoilt in one case would still be wrong in the
        // next.
        const Value request = training();
        request.set(c.field, c.value);
        EXPECT_EQ(refusal("tactics.TacticsStudyReq", request), int(c.refused)) << c.field;
    }
    EXPECT_EQ(role(100083)["role_status"], Value()) << "what is refused changes nothing";

    EXPECT_EQ(refusal("tactics.TacticsStudyReq", training()), 0);
    // There is a single training place, and the first tactic holds it.
    EXPECT_EQ(refusal("tactics.TacticsStudyReq", training(outsideShot)), int(Refusal::noTrainingPlaceLeft));
    ask("tactics.TacticsStudyCancelReq", {{"tactics_id", strongInside}});
    // All three kinds have to go, because any of them might pay for the energy.
    for (const int drink : {403001, 403002, 403003})
        user().pay(drink, user().count(drink));
    EXPECT_EQ(refusal("tactics.TacticsStudyReq", training()), int(Refusal::notEnoughItems));
    // The drinks are still missing, so this answer shows that the level is checked before the
    // cost.
    tactic(strongInside).set("level", 10);
    EXPECT_EQ(refusal("tactics.TacticsStudyReq", training()), int(Refusal::tacticLevelIsHighest));
}

TEST_F(TacticsTest, ANewcomerLearnsThemAsHisClubRises)
{
    account = "newcomer";
    const auto known = [&] { return user().list("tactics", "tactics_info_vec").size(); };
    EXPECT_EQ(known(), 2u);
    reach(5);
    EXPECT_EQ(known(), 4u);
    // Raised by the club's level alone; no training was started.
    EXPECT_EQ(tactic(strongInside)["level"], 2);
    reach(40);
    EXPECT_EQ(known(), 12u);
    EXPECT_EQ(tactic(strongInside)["level"], 10) << "the highest";
    EXPECT_EQ(tactic(106)["level"], 3);
}

TEST_F(ReviewTest, OnlyTrainingRaisesThem)
{
    account = "newcomer";
    reach(40);
    EXPECT_EQ(user().list("tactics", "tactics_info_vec").size(), 12u);
    // The rise to level 40 brings the same 12 tactics as elsewhere but leaves their levels alone.
    EXPECT_EQ(tactic(strongInside)["level"], 1);
}

TEST_F(TacticsTest, WhoTrainsDoesNotPlay)
{
    const Value match{{"stage_id", 11}};
    ask("tactics.TacticsStudyReq", training());
    EXPECT_EQ(refusal("pve.JRVBattleBeginReq", match), int(Refusal::playerInTraining));
    // The ban is only for matches he begins himself. The defending team must be available even
    // while its players train.
    EXPECT_NO_THROW(server::ownTeam(user(), "kTeamDefend")) << "others attack him all the same";
    ask("tactics.TacticsStudyCancelReq", {{"tactics_id", strongInside}});
    EXPECT_EQ(refusal("pve.JRVBattleBeginReq", match), 0);
}
