// A whole lineup drinks at once: who may do so, what it takes, and what happens when that isn't there.
#include "lineup/support.h"
#include "protocol/actions/user.h"

namespace {

// Prepares the server's records and then opens the screens on them. The checks compare three
// places: the bar on the screen, what the client has kept and what the server holds.
class RefillTest : public LineupTest {
protected:
    // Gives the difference to what is there, which may be negative: who has 7 and shall have 2 is
    // given -5.
    void holdDrinks(int small, int middle, int large)
    {
        const auto user = server.user("1");
        for (const auto& [drink, count] : {std::pair{403001, small}, {403002, middle}, {403003, large}})
            user->give(drink, count - user->count(drink));
    }
    void openTired()
    {
        // Set before the lineup is opened, so that it shows the tired player. Full energy is 200,
        // so 5 is 2.5 percent.
        setRole(centre, "energy", 5);
        openLineup();
        tapOn("Button_add_strength");
        pass(0.5);
    }
    static double shownEnergy() // in percent
    {
        return stage::runningScene()->get<Widget>("Panel_c").get<LoadingBar>("LoadingBar").percent();
    }
};

TEST_F(RefillTest, EverybodyDrinksWhatWasShown)
{
    holdDrinks(2, 5, 0); // the last middle one does without the small ones
    openTired();
    look("refill");
    const std::pair<int, const char*> drinks[]{
        {403001, "Consume_Text_08"}, {403002, "Consume_Text_03"}, {403003, "Consume_Text_04"}};
    // Worked out before the tap, while the labels still tell what is going to be drunk.
    std::vector<double> expected;
    for (const auto& [id, label] : drinks)
        expected.push_back(kept::itemCount(id) - number(label));
    tapOn("Button_Blue_Normal_Define");
    EXPECT_EQ(shownEnergy(), 100);
    EXPECT_EQ(kept::role(centre)["energy"], Value(200));
    for (std::size_t size = 0; size < expected.size(); ++size)
        EXPECT_EQ(kept::itemCount(drinks[size].first), expected[size]);
    tapOn("Button_add_strength");
    pass(0.5);
    EXPECT_EQ(text("Mention_Text"), "球员体能已经最佳");
}

TEST_F(RefillTest, WhoTrainsDoesNotDrink)
{
    constexpr int inTraining = 100173;
    {
        const auto user = server.user("1");
        // Everybody is full except the one in training. With the centre made tired by openTired(),
        // just one player is left who may drink.
        for (const Value& role : user->list("role", "role_info_vec"))
            role.set("energy", 200);
        user->role(inTraining).set("energy", 50);
        user->role(inTraining).set("role_status", "kUpdateTastics");
    }
    openTired();
    // The centre's 200 - 5. The one in training would add another 150.
    EXPECT_EQ(number("Consume_Text_02"), 195);
    tapOn("Button_Blue_Normal_Define");
    pass(0.3);
    EXPECT_EQ(shownEnergy(), 100);
    EXPECT_EQ(server.user("1")->role(inTraining)["energy"], Value(50));
    EXPECT_EQ(kept::role(inTraining)["energy"], Value(50));
    tapOn("Button_add_strength");
    pass(0.5);
    // He still has only 50, but as he may not drink, nobody is left to refill.
    EXPECT_EQ(text("Mention_Text"), "球员体能已经最佳");
}

TEST_F(RefillTest, AFailedRequestChangesNothingOnTheScreen)
{
    for (const int failing : {1, 2}) { // the drinking, or the question of what is left
        openTired();
        // An empty entry lets the first request pass, so the failure below meets the second.
        if (failing == 2)
            server.next({});
        server.next({.fail = 1});
        tapOn("Button_Blue_Normal_Define");
        pass(0.5);
        tapOn("Button_Sure");
        EXPECT_FALSE(isOpen("Consume_Text_02"));
        EXPECT_EQ(shownEnergy(), 2.5) << failing;
        // In the second round the server has already poured the drinks, yet the client keeps its
        // old value until it hears what is left. openTired() sets the server's energy back for
        // each round.
        EXPECT_EQ(kept::role(centre)["energy"], Value(5)) << failing;
        tapOn("Button_close");
    }
}

TEST_F(RefillTest, NothingIsAskedForInVain)
{
    holdDrinks(0, 0, 0);
    openTired();
    look("shortage");
    EXPECT_EQ(text("Consume_Number"), "当前体力药水不足（无法补充）");
    tapOn("Button_Blue_Normal_Define");
    EXPECT_FALSE(isOpen("Consume_Number"));

    server.user("1")->info().set("vip_level", 1);
    // Brings the new VIP level to the client; setting it above changed only the server's record.
    Actions::UserInfoReq();
    // Throws away the requests made so far, so that the list below belongs to the next tap alone.
    asked();
    tapOn("Button_add_strength");
    EXPECT_FALSE(isOpen("Consume_Number"));
    EXPECT_THAT(asked(), testing::IsEmpty());
    pass(0.6);
    look("refill-refused");
    // The advice is found as the scene's newest child, with its label as the first child. The cast
    // to a reference throws if that is something else, and the test fails.
    const Node& advice = *stage::runningScene()->children().back();
    EXPECT_THAT(
        dynamic_cast<const Label&>(*advice.children().front()).text(), testing::HasSubstr("“运动饮料”"))
        << "there is a way for everybody";
}

}
