// The limited draws of star cards: rounds, points and prizes.
#include "server/support.h"

namespace {

struct LimitCardTest : WorldTest {
    Value info() { return ask("limitcard.CardInfoReq"); }
    int draw(const char* kind) { return refusal("limitcard.DrawCardReq", {{"draw_card_type", kind}}); }
    void wait(double seconds)
    {
        world.clock.advance(std::int64_t(seconds));
        letHappen(world);
    }
    std::size_t mails() { return user().list("mail", "mail_list").size(); }
};

constexpr const char *one = "kDiamondLimitOneDraw", *ten = "kDiamondLimitTenDraw";
constexpr double day = 86'400;

}

TEST_F(LimitCardTest, DrawsEarnPointsAndOneADayIsFree)
{
    EXPECT_EQ(info()["self_rank_info"]["rank"], Value(0));
    EXPECT_EQ(info()["card_info_vec"].at(1)["timeout"], Value(0));
    user().pay(id::diamonds, user().count(id::diamonds));
    EXPECT_EQ(draw(one), 0);
    EXPECT_EQ(info()["card_info_vec"].at(1)["timeout"], Value(day));
    EXPECT_EQ(draw(one), int(Refusal::notEnoughDiamonds));
    EXPECT_EQ(info()["self_rank_info"]["rank_param"], Value(10)) << "nothing for a refused one";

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
        EXPECT_EQ(reply["item_template_vec"].size() + reply["role_card_vec"].size(), 11u);
        for (const Value& thing : reply["item_template_vec"])
            if (table("player_data")[thing["item_template_id"]]["rank_id"] == Value(1)) {
                ++drawn;
                EXPECT_THAT(stars, testing::HasSubstr(thing["item_template_id"].text()));
            }
    }
    EXPECT_GT(drawn, 20);
}

TEST_F(LimitCardTest, TheBestAreSentPrizesOnceAndANewRoundBegins)
{
    draw(one);
    const Value before = info();
    const std::size_t received = mails();
    wait(before["surplus_time"].number() - 1);
    EXPECT_GT(info()["rank_info_vec"].at(1)["rank_param"].number(),
        before["rank_info_vec"].at(1)["rank_param"].number())
        << "the others go on";
    EXPECT_EQ(mails(), received);
    wait(1);
    wait(60);
    ASSERT_EQ(mails(), received + 1);
    const Value mail = user().list("mail", "mail_list").at(received + 1);
    EXPECT_EQ(mail["mail_title"], Value("10014|11"));
    EXPECT_EQ(mail["attach_list"].at(2)["item_id"], Value(410011));
    EXPECT_EQ(info()["surplus_time"], Value(0));
    EXPECT_EQ(draw(one), int(Refusal::drawEventIsOver));

    wait(day);
    EXPECT_EQ(info()["cycle_id"].number(), before["cycle_id"].number() + 1);
    EXPECT_EQ(info()["self_rank_info"]["rank_param"], Value(0));
    EXPECT_EQ(draw(one), 0);
    wait(40 * day);
    EXPECT_GT(info()["surplus_time"].number() + info()["cycle_id"].number(), 0);
    EXPECT_EQ(mails(), received + 2);
}
