// Raising the salary cap: once, or as often as a lineup needs it.
#include "foundation/data/global_data.h"
#include "lineup/support.h"
#include "lineup/team_add_gong_zi_mao_layer.h"
#include "protocol/actions/user.h"

namespace {

class SalaryCapTest : public LineupTest {
protected:
    // From these prices, three purchases cost 50 + 100 + 150 = 300 and raise the cap by 300.
    static constexpr int cap = 5450, step = 100; // the first purchases cost 50, 100 and 150 diamonds

    // Writes the record on the server, has the client fetch it and only then opens the layer.
    // `needed` is the salary that the lineup asks for, `made` the number of purchases so far.
    // Dropping the requests at the end lets asked() tell only what the test itself causes.
    void open(double needed, int made, int diamonds)
    {
        {
            const auto user = server.user("1");
            user->info().set("salary_cap", cap);
            user->info().set("promote_salary_cap_count", made);
            user->info().set("money", diamonds);
            // So that `diamonds` is all he can pay with, and held() can be compared with it.
            user->info().set("gift_money", 0);
        }
        Actions::UserInfoReq();
        SceneManager::openLayer<TeamAddGongZiMaoLayer>([this] { ++raised; }, needed);
        pass(0.5);
        server.requests();
    }

    // Hides the base's isOpen(), which takes a name; hence the qualified call.
    static bool isOpen() { return LineupTest::isOpen("Label_buy_times"); }
    int held() { return server.user("1")->count(server::id::diamonds); }

    int raised = 0;
};

TEST_F(SalaryCapTest, FillsUpToWhatALineupNeeds)
{
    const int allowed = global_data::salary[kept::userLevel()]["num_limit"].integer();
    const struct {
        // First case: 201 are missing, which takes three steps of 100, as a part counts as a whole
        // one. Second case: 300 are missing and take three as well, but only two purchases are
        // left, so the cap ends 100 short of the need.
        int needed, made;
        std::string question;
        int after;
    } cases[]{
        {cap + 2 * step + 1, 0, "需要购买3次,花费300钻石,是否确定购买?", cap + 3 * step},
        {cap + 3 * step, allowed - 2, "次数不足,需要购买3次,本次仅能提升2次。花费2700钻石,是否确定购买?",
            cap + 2 * step},
    };
    for (const auto& [needed, made, question, after] : cases) {
        open(needed, made, 2700);
        look("cap");
        tapOn("Button_Blue_Normal");
        pass(0.5);
        // alertText() has removed the line breaks, so the question can be compared in one piece.
        EXPECT_EQ(question, alertText());
        confirm();
        EXPECT_EQ(kept::userInfo()["salary_cap"], Value(after));
        EXPECT_FALSE(isOpen());
    }
    // Once for each confirmed question, however many purchases it covered.
    EXPECT_EQ(raised, 2);
    EXPECT_EQ(held(), 0);
}

TEST_F(SalaryCapTest, WhoGoesOnClickingHasNotSaidYes)
{
    open(cap + 1, 0, 2700);
    for (int clicks = 0; clicks < 3 && isOpen(); ++clicks, pass(0.5))
        tapOn("Button_Blue_Normal"); // its place, over which the question lies by now
    EXPECT_EQ(held(), 2700);
}

TEST_F(SalaryCapTest, IsRaisedOnceThoughTheAnswerWasLost)
{
    // 500 would pay for more than one purchase, so buying again after the lost answer would show
    // in the cap.
    open(cap + 1, 0, 500);
    server.next({.cut = true});
    tapOn("Button_Blue_Normal_0");
    EXPECT_TRUE(isOpen());
    confirmOne();
    pass(0.3);
    EXPECT_FALSE(isOpen());
    EXPECT_EQ(raised, 1);
    EXPECT_EQ(kept::userInfo()["salary_cap"], Value(cap + step));
}

TEST_F(SalaryCapTest, IsOfferedOnlyToALineupAboveTheCap)
{
    // A lineup that just meets the cap needs nothing; one more than the cap does.
    for (const auto& [needed, offered] : {std::pair{0, false}, {cap, false}, {cap + 1, true}}) {
        open(needed, 0, 0);
        EXPECT_EQ(stage::runningScene()->get<Widget>("Button_Blue_Normal").visible(), offered) << needed;
        tapOn("Button_close");
    }
    // With a step of 0 no number of purchases would reach the need.
    global_data::initial["once_salary_cap_buying"].set("value", 0);
    open(cap + 1, 0, 0);
    EXPECT_FALSE(stage::runningScene()->get<Widget>("Button_Blue_Normal").visible()) << "nothing would help";
}

TEST_F(SalaryCapTest, WhatCannotBeBoughtIsNotAskedFor)
{
    const int allowed = global_data::salary[kept::userLevel()]["num_limit"].integer();
    open(cap + 1, allowed, 10000);
    tapOn("Button_Blue_Normal_0");
    tapOn("Button_Blue_Normal");
    tapOn("Button_close");

    // One diamond less than the first purchase costs, so the client refuses by itself, with either
    // button.
    open(cap + 1, 0, 49);
    tapOn("Button_Blue_Normal_0");
    pass(0.5);
    EXPECT_EQ(text("Mention_Text"), "钻石不足");
    tapOn("Button_Sure");
    tapOn("Button_Blue_Normal");
    pass(0.5);
    confirm();
    EXPECT_THAT(asked(), testing::IsEmpty());

    // Now it is exactly 50, which is enough.
    server.user("1")->give(server::id::diamonds, 1);
    Actions::UserInfoReq();
    server.next({.fail = 1});
    tapOn("Button_Blue_Normal_0");
    pass(0.5);
    tapOn("Button_Sure");
    // After a failure the layer stays open for another try, and the callback isn't called.
    EXPECT_TRUE(isOpen());
    EXPECT_EQ(raised, 0);
    server.next({});
    server.next({.fail = 1}); // the user's record, which is asked for afterwards
    tapOn("Button_Blue_Normal_0");
    EXPECT_FALSE(isOpen());
    EXPECT_EQ(raised, 1);
    // The purchase went through though the record couldn't be fetched, so the client must have the
    // new cap without it.
    EXPECT_EQ(kept::userInfo()["salary_cap"], Value(cap + step));
    EXPECT_EQ(held(), 0);
}

}
