// Signing in, and what the user is reminded of.
#include "server/support.h"

using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// Walks a user through a month's sign-in calendar, through the luxury rounds that ask for money
// paid on the same day, and through the flags and guide steps the server keeps for him. The tests
// hold the clock at chosen dates, because the day, the month and the year each decide whether
// signing in is possible and where the count stands. Where a certain progress is needed, they
// write it straight into the stored calendar instead of signing in day by day.
struct SignTest : WorldTest { };

}

TEST_F(SignTest, SigningInPaysOncePerDay)
{
    // Months take turns between two reward tables, and cfg_idx tells which one applies. Rewards
    // have to be read from that same table, or the amounts below wouldn't match.
    const Value days = table(ask("sign.SignInfoReq")["cfg_idx"] == Value(0) ? "check_in" : "check_in_1");
    // Makes it look as if he had signed in on the first count days. The counter and the list are
    // written together so that they agree, and the list is emptied first, or a second call would
    // add to the entries of the first.
    const auto signedBefore = [this](int count) {
        user()["sign"]["calendar"].set("cur_idx", count);
        user()["sign"]["calendar"].set("sign_vec", Value::list());
        for (int day = 1; day <= count; ++day)
            user()["sign"]["calendar"]["sign_vec"].push(1);
    };
    int today = 1; // one that pays twice from some VIP level on
    // Needs a table that has such a day; the search has no other end.
    while (days[today]["vip_level"].integer() == 0)
        ++today;
    signedBefore(today - 1);
    // Below the level which that day asks for, so the first signing pays a single share.
    user().info().set("vip_level", 0);
    const int reward = days[today]["normal_id"].integer(), amount = days[today]["normal_num"].integer();
    const int owned = user().count(reward);

    EXPECT_EQ(ask("sign.SignReq")["cur_sign"], Value(1));
    EXPECT_EQ(user().count(reward), owned + amount);
    EXPECT_EQ(refusal("sign.SignReq"), int(Refusal::signedToday));
    // Reaching exactly the level is enough for the second share. After it nothing is left for the
    // day, and a third request is refused.
    user().info().set("vip_level", days[today]["vip_level"]);
    EXPECT_EQ(ask("sign.SignReq")["cur_sign"], Value(2)) << "the second share, later on the same day";
    EXPECT_EQ(user().count(reward), owned + 2 * amount);
    EXPECT_EQ(refusal("sign.SignReq"), int(Refusal::signedToday));

    world.clock.hold({2015, 6, 11});
    ask("sign.SignReq");
    // The two shares of the day before counted as one day: from today - 1 the counter went to
    // today, and now to today + 1.
    EXPECT_EQ(ask("sign.SignInfoReq")["cur_idx"], Value(today + 1));
    world.clock.hold({2015, 6, 12});
    // The date is a new one, so the refusal can't be signedToday: it is the calendar that has no
    // day left.
    signedBefore(int(days.size()));
    EXPECT_EQ(refusal("sign.SignReq"), int(Refusal::signedAllDays));
    world.clock.hold({2015, 7, 1});
    EXPECT_EQ(ask("sign.SignInfoReq")["cur_idx"], Value(0)) << "a new month";
    // Signs in during July 2015, so that there is something to forget a year later. Comparing the
    // number of the month alone would keep this count.
    ask("sign.SignReq");
    world.clock.hold({2016, 7, 1});
    EXPECT_EQ(ask("sign.SignInfoReq")["cur_idx"], Value(0)) << "the same month of the next year";
}

TEST_F(SignTest, EachDayOfAMonthHasAReward)
{
    // July and August follow each other with 31 days each, so they have to share a table, while
    // June needs the one with 30.
    for (const auto& [month, days] : {std::pair(6, 30), std::pair(7, 31), std::pair(8, 31)}) {
        world.clock.hold({2015, month, 1});
        const Value calendar = ask("sign.SignInfoReq")["cfg_idx"];
        EXPECT_EQ(table(calendar == Value(0) ? "check_in" : "check_in_1").size(), days) << month;
    }
}

TEST_F(SignTest, NobodyHasSignedInOnMoreDaysThanTheMonthHasHad)
{
    // On the first morning of a year nothing can have been signed yet, whatever the stored
    // calendar still says.
    world.clock.hold({2027, 1, 1, 10});
    EXPECT_EQ(ask("sign.SignInfoReq")["cur_idx"], Value(0));
}

TEST_F(SignTest, LuxuryRoundsArePaidFor)
{
    // The reply is sent back as the request further down, so it names the round to be paid out.
    const Value round = ask("sign.MoneySignInfoReq");
    EXPECT_EQ(round["nstate"], Value(0));
    EXPECT_EQ(refusal("sign.MoneySignReq", round), int(Refusal::taskIsNotDone));
    // Pretends that he has paid today just what the first row asks for, which lifts the refusal
    // above.
    user().today().set("paid", table("luxury_signin")[1]["money"]);
    const int diamonds = user().count(id::diamonds);
    EXPECT_EQ(ask("sign.MoneySignReq", round)["nstate"], Value(2));
    EXPECT_GT(user().count(id::diamonds), diamonds);
    EXPECT_EQ(refusal("sign.MoneySignReq", round), int(Refusal::signedToday));
    world.clock.advance(86'400);
    EXPECT_EQ(ask("sign.MoneySignInfoReq")["round"], Value(round["round"].number() + 1));
}

TEST_F(SignTest, TheTownHearsWhatIsNew)
{
    ask("module.UserModuleInfoReq");
    // pushed() also empties the queue, so each check sees only what came since the one before.
    // ElementsAre with one matcher demands exactly one push.
    EXPECT_THAT(pushed(), ElementsAre(HasSubstr(R"("sign_flag":true)")));
    ask("sign.SignReq");
    EXPECT_THAT(pushed(), ElementsAre(HasSubstr(R"("sign_flag":false)")));
    // Today's signing is done, so only the luxury round can turn the flag on again.
    user().today().set("paid", table("luxury_signin")[1]["money"]);
    ask("module.UserModuleInfoReq");
    EXPECT_THAT(pushed(), ElementsAre(HasSubstr(R"("sign_flag":true)"))) << "a luxury round waits";
}

TEST_F(SignTest, GuidesAndReminderAreRemembered)
{
    account = "new";
    ask("guide.UserGuideUpdateReq", {{"user_guide", 4}});
    ask("guide.UserGuideUpdateReq", {{"user_guide", 10004}});
    // Sent twice but listed once in all_process. The 4 goes to user_guide_progress instead and
    // doesn't appear in the list.
    ask("guide.UserGuideUpdateReq", {{"user_guide", 10004}});
    EXPECT_EQ(
        json::write(ask("guide.UserGuideInfoReq")), R"({"user_guide_progress":4,"all_process":[10004]})");
    EXPECT_EQ(ask("notify.LoginNoticeReq")["change_team_flag"], Value(true));
    // The reminder stays on until this request turns it off; being asked about doesn't clear it.
    ask("notify.ChangeTeamFlagReq");
    EXPECT_EQ(ask("notify.LoginNoticeReq")["change_team_flag"], Value(false));
}
