// The limited draws of star cards: rounds, points and prizes.
#include "server/support.h"

namespace {

// Follows a limited draw through its rounds by drawing, letting time pass and reading the info
// again. `draw` gives 0 when a draw went through and the refusal otherwise, and `wait` moves the
// clock and then lets the world act on it. Prizes arrive as mails, which `prizes` picks out by the
// number that their titles begin with. A round ends, stays closed for a while and is followed by
// one in which points start from 0.
struct LimitCardTest : WorldTest {
    Value info() { return ask("limitcard.CardInfoReq"); }
    int draw(const char* kind) { return refusal("limitcard.DrawCardReq", {{"draw_card_type", kind}}); }
    void wait(double seconds)
    {
        world.clock.advance(std::int64_t(seconds));
        letHappen(world);
    }
    // The mails with prizes.
    std::vector<Value> prizes()
    {
        std::vector<Value> prizes;
        for (const Value& mail : user().list("mail", "mail_list"))
            if (mail["mail_title"].text().starts_with("10014|"))
                prizes.push_back(mail);
        return prizes;
    }
};

constexpr const char *one = "kDiamondLimitOneDraw", *ten = "kDiamondLimitTenDraw";
constexpr double day = 86'400;

}

TEST_F(LimitCardTest, DrawsEarnPointsAndOneADayIsFree)
{
    EXPECT_EQ(info()["self_rank_info"]["rank"], Value(0));
    EXPECT_EQ(info()["card_info_vec"].at(1)["timeout"], Value(0));
    // Without a single diamond the next draw can succeed only as the free one, and the one after
    // it must be refused.
    user().pay(id::diamonds, user().count(id::diamonds));
    EXPECT_EQ(draw(one), 0);
    EXPECT_EQ(info()["card_info_vec"].at(1)["timeout"], Value(day));
    EXPECT_EQ(draw(one), int(Refusal::notEnoughDiamonds));
    EXPECT_EQ(info()["self_rank_info"]["rank_param"], Value(10)) << "nothing for a refused one";

    // The price of exactly nine draws of ten, hence the 0 diamonds afterwards.
    user().give(id::diamonds, table("draw")[6]["diamond"].integer() * 9);
    for (int times = 0; times < 9; ++times)
        EXPECT_EQ(draw(ten), 0);
    EXPECT_EQ(user().count(id::diamonds), 0);
    EXPECT_EQ(info()["self_rank_info"]["rank"], Value(1));
    EXPECT_EQ(draw("kDiamondOther"), int(Refusal::badRequest));
}

TEST_F(LimitCardTest, ThePlayersOfTheHighestRankAreThisRoundsStars)
{
    const std::string stars = table("limit_star_points2")[info()["cycle_id"]]["show_playerid"].text();
    int drawn = 0;
    for (int times = 0; times < 20; ++times) {
        user().give(id::diamonds, table("draw")[6]["diamond"].integer());
        const Value reply = ask("limitcard.DrawCardReq", {{"draw_card_type", ten}});
        // A draw of ten brings eleven things, split between two lists whose sizes must be added.
        EXPECT_EQ(reply["item_template_vec"].size() + reply["role_card_vec"].size(), 11u);
        for (const Value& thing : reply["item_template_vec"])
            if (table("player_data")[thing["item_template_id"]]["rank_id"] == Value(1)) {
                ++drawn;
                EXPECT_THAT(stars, testing::HasSubstr(thing["item_template_id"].text()));
            }
    }
    // Of 220 things more than 20 must be of the highest rank, which also proves that the check in
    // the loop was reached.
    EXPECT_GT(drawn, 20);
}

TEST_F(LimitCardTest, TheBestAreSentPrizesOnceAndANewRoundBegins)
{
    user().give(id::diamonds, table("draw")[6]["diamond"].integer() * 3);
    for (int times = 0; times < 3; ++times)
        draw(ten);
    const Value before = info();
    // One second before the end: the round still runs and no prize has been sent.
    wait(before["surplus_time"].number() - 1);
    EXPECT_GT(info()["rank_info_vec"].at(1)["rank_param"].number(),
        before["rank_info_vec"].at(1)["rank_param"].number())
        << "the others go on";
    EXPECT_EQ(prizes().size(), 0u);
    wait(1);
    // Another minute must not bring a second prize.
    wait(60);
    ASSERT_EQ(prizes().size(), 1u);
    const Value place = info()["self_rank_info"]["rank"], prize = prizes().front();
    // The attachment checked below belongs to places 6 to 20, so the test stops here if his draws
    // have led him elsewhere.
    ASSERT_TRUE(place.number() > 5 && place.number() <= 20) << place.text();
    EXPECT_EQ(prize["mail_title"], Value("10014|" + place.text()));
    EXPECT_EQ(prize["attach_list"].at(2)["item_id"], Value(410011));
    EXPECT_EQ(info()["surplus_time"], Value(0));
    EXPECT_EQ(draw(one), int(Refusal::drawEventIsOver));

    wait(day);
    EXPECT_EQ(info()["cycle_id"].number(), before["cycle_id"].number() + 1);
    EXPECT_EQ(info()["self_rank_info"]["rank_param"], Value(0));
    EXPECT_EQ(draw(one), 0);
    wait(40 * day);
    EXPECT_GT(info()["surplus_time"].number() + info()["cycle_id"].number(), 0);
}

TEST_F(LimitCardTest, FreeDrawsAloneBringNoPrize)
{
    wait(info()["surplus_time"].number() + day); // until the next round begins
    for (int today = 1; today <= 7; ++today) {
        EXPECT_EQ(draw(one), 0);
        wait(day);
    }
    // Seven days at 10 points each make 70, so all of them fell into one round.
    EXPECT_EQ(info()["self_rank_info"]["rank_param"], Value(70));
    EXPECT_EQ(prizes().size(), 0u);
}
