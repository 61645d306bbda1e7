// What the scouts' draws cost and bring.
#include "server/support.h"

namespace {

// Kinds are counted from 1, as lists are: info() takes the entry at that position. draw() gives
// the number of the refusal, 0 when the draw goes through.
struct CardTest : WorldTest {
    Value info(int kind) { return ask("card.CardInfoReq")["card_info_vec"].at(std::size_t(kind)); }
    int draw(int kind) { return refusal("card.DrawCardReq", {{"draw_card_type", kind}}); }
};

}

TEST_F(CardTest, FreeDrawsComeBack)
{
    const int gold = user().count(id::gold);
    const int wait = table("draw")[1]["CD"].integer(), free = table("draw")[1]["free_times"].integer();
    // Each free draw raises the count and starts the whole wait again. The clock then moves by
    // exactly that wait; with less, the next draw would cost gold and the comparison after the
    // loop would fail.
    for (int n = 1; n <= free; ++n) {
        EXPECT_EQ(draw(1), 0);
        EXPECT_EQ(info(1)["free_count"], Value(n));
        EXPECT_EQ(info(1)["timeout"], Value(wait));
        world.clock.advance(wait);
    }
    EXPECT_EQ(user().count(id::gold), gold);
    // The wait is over here too, but the day's free draws are used up, so this one takes the gold
    // in the table.
    EXPECT_EQ(draw(1), 0) << "has to be paid";
    EXPECT_EQ(user().count(id::gold), gold - table("draw")[1]["gold"].integer());
    // A whole day passes midnight wherever it starts, and the count of free draws goes back to 0.
    world.clock.advance(86400);
    EXPECT_EQ(info(1)["free_count"], Value(0));
    EXPECT_EQ(draw(9), int(Refusal::badRequest));
}

TEST_F(CardTest, WhatIsDrawnIsThereAfterwards)
{
    for (const int kind : {2, 4}) {
        user().give(id::gold, 1'000'000);
        user().give(id::diamonds, 10'000);
        const Value reply = ask("card.DrawCardReq", {{"draw_card_type", kind}});
        // Things and players come in separate lists, so the eleven are found by adding both sizes.
        EXPECT_EQ(reply["item_template_vec"].size() + reply["role_card_vec"].size(), 11u);
        for (const Value& player : reply["role_card_vec"])
            EXPECT_EQ(role(player["template_id"].integer())["stars"], player["stars"]);
        // At least as many, since he may have owned some before.
        for (const Value& thing : reply["item_template_vec"])
            EXPECT_GE(user().count(thing["item_template_id"].integer()), thing["item_count"].integer());
    }
    user().pay(id::diamonds, user().count(id::diamonds));
    EXPECT_EQ(draw(4), int(Refusal::notEnoughDiamonds));
}

TEST_F(CardTest, ATicketTakesThePlaceOfDiamonds)
{
    constexpr int ticket = 406002;
    user().pay(id::diamonds, user().count(id::diamonds));
    // With neither diamonds nor tickets left, the one ticket given later pays for exactly one
    // draw.
    user().pay(ticket, user().count(ticket));
    EXPECT_EQ(draw(4), int(Refusal::notEnoughDiamonds));
    user().give(ticket, 1);
    EXPECT_EQ(draw(4), 0);
    EXPECT_EQ(draw(4), int(Refusal::notEnoughDiamonds));
}

TEST_F(CardTest, ANewcomersFirstDrawsBringPlayers)
{
    account = "somebody";
    for (const int kind : {1, 3}) {
        const Value reply = ask("card.DrawCardReq", {{"draw_card_type", kind}});
        EXPECT_EQ(reply["item_template_vec"].size() + reply["role_card_vec"].size(), 2u);
        EXPECT_EQ(reply["role_card_vec"].size(), 1u);
    }
}

TEST_F(CardTest, TheTownHearsWhenADrawIsFreeAgain)
{
    const auto wait = [&] {
        // The request makes the server push its news. Taking all pushes out leaves none for the
        // next call, and the last of them holds the time, turned here into seconds from now.
        ask("module.UserModuleInfoReq");
        const Value news = std::exchange(world.pushes, {}).back().fields;
        return int(news["next_free_draw_card_time"].number() - double(world.clock.now()));
    };
    draw(1);
    EXPECT_LE(wait(), 0) << "one for diamonds";
    draw(3);
    EXPECT_EQ(wait(), table("draw")[1]["CD"].integer());
    // With no free draw of kind 1 left today, its wait no longer counts: from noon to midnight are
    // 12 hours.
    user().today().set("free_draws_1", table("draw")[1]["free_times"]);
    EXPECT_EQ(wait(), 12 * 3600) << "at midnight";
}
