// The back-to-back ladder, played against a game server on the loopback by a user who has won two rounds.
#include "engine/widgets/image.h"
#include "engine/widgets/scroll_view.h"
#include "foundation/user/kept.h"
#include "modes/ladder/back_to_back_scene.h"
#include "modes/ladder/record.h"
#include "modes/support.h"
#include "protocol/actions/user.h"
#include "protocol/mode_entries.h"
#include "server/matches.h"

namespace {

// Two records are in play here. record() is the server's and ladder::record() the client's, and a
// change of the first reaches the second through open(). Tests that set up a situation therefore
// write to record() before they open the scene.
class LadderTest : public ModeTest {
protected:
    Value record() { return (*server.user("1"))["pve"]["ladder"]; } // the server's own

    // Reads the client's record, so it needs an open() before it. Rounds count from 1.
    static Value opponent(int round) { return ladder::opponent(ladder::record(), round); }

    static void open()
    {
        sceneMainMenu::openBackToBack();
        pass(0.6);
    }
    // The index is the number of rounds won, so the current round is one above it: index 2 makes
    // round 3 the current one, and with 15 all rounds are won.
    static void openAt(LadderTest& test, int index)
    {
        test.record().set("index", index);
        open();
    }

    static ScrollView& list() { return stage::runningScene()->get<ScrollView>("ScrollView"); }
    // Rounds count from 1 and children from 0. Round 0 would wrap around to a huge index, which
    // at() refuses by throwing.
    static Node& card(int round) { return *list().children().at(std::size_t(round) - 1); }
    static Widget& part(int round, std::string_view name) { return card(round).get<Widget>(name); }
    static bool isFaceUp(int round) { return part(round, "Panel_Opponent").visible(); }
    // False for a hidden widget and for one that doesn't exist, so it can be asked about popups
    // that have been closed.
    static bool isShown(std::string_view name)
    {
        const auto* const widget = stage::runningScene()->find<Widget>(name);
        return widget && widget->visible();
    }
    // Several popups have buttons of the same name. The last child of the scene is the one added
    // last, so the search is kept to it.
    static void tapLatest(std::string_view name) // of popups that lie over each other
    {
        tapOn(stage::runningScene()->children().back()->get<Widget>(name));
    }
};

// The user has won two rounds, so cards 1 to 3 are face up and the match can be prepared from card
// 3 alone of those two that are checked.
TEST_F(LadderTest, CardsLieFaceDownUntilTheirRound)
{
    open();
    look("ladder");
    EXPECT_EQ(text("Rest_Time_Number"), "1");
    ASSERT_EQ(list().children().size(), 15u);
    for (const int round : {1, 2, 3})
        EXPECT_TRUE(isFaceUp(round)) << round;
    EXPECT_FALSE(isFaceUp(4));
    EXPECT_EQ(part(3, "Player_Name").text(), opponent(3)["user_name"].text());
    EXPECT_EQ(part(3, "Power_Number").text(), opponent(3)["fighting_capacity"].text());
    EXPECT_FALSE(part(2, "Button_Battle_Prepare").touchable());
    EXPECT_TRUE(part(3, "Button_Battle_Prepare").touchable());
}

TEST_F(LadderTest, TheListBeginsAtTheCurrentRoundOrWhereItWasLeft)
{
    struct Case {
        int index;
        double percent;
    };
    for (const Value& club : server::rivals(*server.world()))
        if (club["fighting_capacity"].number() > 17500) { // the last two
            club.set("user_name", "七个字的用户名");
            club.set("fighting_capacity", 9999999);
        }
    for (const auto& [index, percent] : {Case{2, 0}, {3, 100 / 6.0}, {11, 75}, {15, 100}}) {
        // A position left by the turn before would win over the current round, so it is cleared
        // before each case.
        SceneManager::lastVisit("BackToBackScene").clear();
        openAt(*this, index);
        EXPECT_NEAR(list().percentX(), percent, 0.1) << index;
        look("ladder-" + std::to_string(index));
    }
    EXPECT_FALSE(part(15, "Button_Battle_Prepare").touchable()) << "all are won";
    // Moves away from where index 15 would put the list, at 100. Finding 50 again after leaving
    // and coming back then proves that the position was remembered.
    list().jumpTo({.x = 50});
    tapOn("Button_Close");
    pass(1);
    open();
    EXPECT_NEAR(list().percentX(), 50, 0.1);

    logInAnew();
    open();
    EXPECT_NEAR(list().percentX(), 100, 0.1) << "another user has left nothing there";
}

TEST_F(LadderTest, ANewRoundIsAnnouncedWhereItCanBeSeen)
{
    // A remembered position at the very beginning, where card 7 can't be seen. The announcement
    // has to win over it and scroll to the new round.
    SceneManager::lastVisit("BackToBackScene").set("scrollView_x", 0);
    // Has to be set before the scene opens, since the scene plays the announcement on entering.
    // The check after the wait shows that the flag is used up by it.
    SceneManager::keepData(sceneMainMenu::isShowNextAnimation, true);
    // Six bits for the six rounds won, so their first draws are done and index 6 makes round 7 the
    // new one.
    record().set("award_status", 0b111111);
    openAt(*this, 6);
    EXPECT_NEAR(list().percentX(), 50, 0.1);
    // The card begins without face or back, and turns up within the seconds that pass below.
    EXPECT_FALSE(isFaceUp(7));
    EXPECT_FALSE(part(7, "Avatar_Back_To_Back_Players_Back_Background").visible());
    look("ladder-new-round");
    pass(4);
    EXPECT_TRUE(isFaceUp(7));
    tapOn("Button_Rules");
    look("ladder-rules");
    EXPECT_FALSE(GameRoundLayer::isShowNextAnimation());
    tapOn("Button_4");
    EXPECT_FALSE(isShown("Button_4"));
}

TEST_F(LadderTest, TheMatchBeginsFromTheOpponentsPlayers)
{
    open();
    const Value record = ladder::record(), players = record["target_team"]["role_info_vec"];
    // Changed in the client's record after open(), as the popup is built from it when the button
    // is tapped. An unknown player must leave a place with its background but no name, and must
    // not stop the popup.
    players.at(2).set("role_template_id", 199999); // nobody knows him
    tapOn(part(3, "Button_Battle_Prepare"));
    pass(0.3);
    look("ladder-opponent");
    EXPECT_EQ(text("Label_Info"), "3/15");
    EXPECT_EQ(text("Force_Value"), opponent(3)["fighting_capacity"].text());
    EXPECT_TRUE(isShown("Panel_5/Player_Name")) << "the centre";
    EXPECT_FALSE(isShown("Panel_4/Player_Name"));
    EXPECT_TRUE(isShown("Panel_4/Players_Avatar_Background"));
    tapOn("Button_Challenge");
    pass(0.3);
    EXPECT_FALSE(isShown("Button_Challenge"));
    EXPECT_EQ(text("Slice9_Data_Background_02/Text_02"), "背靠背阵容");
    // The next request is refused. The match must not begin, and after the alert is closed the
    // same button has to work again.
    server.next({.fail = 1});
    tapOn("Button_startGame");
    pass(0.3);
    EXPECT_FALSE(battle);
    tapOn("Button_Sure");
    tapOn("Button_startGame");
    EXPECT_EQ(battle,
        (Value{{"match", 8}, {"stage", 1}, {"isHome", false}, {"hadWon", false},
            {"club_id", opponent(3)["jrv_team_id"]}}));
}

TEST_F(LadderTest, AChestIsDrawnFromTwice)
{
    // No chest has been drawn from. With two rounds won, chests 1 and 2 are ready and chest 3 is
    // closed.
    record().set("award_status", 0);
    record().set("second_award_status", 0);
    open();
    // Looks the chest up at each call, because the scene is entered again below and a reference to
    // the old card would dangle.
    const auto chest = [](int round) -> Widget& { return part(round, "Icon_Rewards_Chests_Gold"); };
    tapOn(chest(3));
    EXPECT_FALSE(isShown("Button_Award")) << "not won yet";
    EXPECT_TRUE(isShown("Button_Award_Cannot"));
    // The numbers in the popup have to be the first two of the round's entry in the table, which
    // is a text separated by commas.
    EXPECT_THAT(global_data::bbconfigback_to_back["3"]["num"].text(),
        testing::StartsWith(text("Gold_Number") + "," + text("Back_Number") + ","));
    look("ladder-chest-closed");
    tapLatest("Button_Close");

    const int coins = server.user("1")->count(server::id::peakCoins);
    const int diamonds = server.user("1")->count(server::id::diamonds);
    // Waits until the gifts lie there, opens them and waits again for the unpacking before
    // closing. Taps go to the latest popup, as the chest's scene lies below with buttons of its
    // own.
    const auto unpack = [](const char* picture) {
        pass(3);
        look(picture);
        tapLatest("Button_Gift_2");
        pass(6);
        look(std::string(picture) + "-unpacked");
        tapLatest("Button");
        pass(0.1);
    };
    tapOn(chest(2));
    look("ladder-chest");
    server.next({.fail = 1});
    tapOn("Button_Award");
    pass(0.5);
    EXPECT_FALSE(isShown("Button_Award"));
    tapOn("Button_Sure");
    EXPECT_FALSE(isShown("Panel_Gifts")) << "refused";
    // The refusal has closed the popup, so the chest is tapped again. The twenty coins counted
    // further down are those of one draw, so the refused one has given nothing.
    tapOn(chest(2));
    tapOn("Button_Award");
    unpack("ladder-gifts");
    EXPECT_EQ(server.user("1")->count(server::id::peakCoins), coins + 20);

    SceneManager::tranforScene(scene_mode::backtoback); // as after a rematch, without asking the server
    pass(0.6);
    tapOn(chest(2));
    look("ladder-chest-again");
    EXPECT_EQ(text("Diamond_Number"), "30");
    tapOn("Button_Award_Again");
    unpack("ladder-gifts-again");
    EXPECT_EQ(server.user("1")->count(server::id::peakCoins), coins + 40);
    EXPECT_EQ(server.user("1")->count(server::id::diamonds), diamonds - 30);
    // Both draws of round 2 are done, which ends that chest. Chest 1 has not been touched and must
    // still be open to a tap.
    EXPECT_FALSE(chest(2).touchable());
    EXPECT_TRUE(chest(1).touchable());
}

// The gifts were given, but the answer was lost: what was free isn't free any more, and says so.
TEST_F(LadderTest, ALostAnswerTurnsNoFreeDrawIntoAPaidOne)
{
    record().set("award_status", 0);
    record().set("second_award_status", 0);
    open();
    const auto chest = []() -> Widget& { return part(2, "Icon_Rewards_Chests_Gold"); };
    const int diamonds = server.user("1")->count(server::id::diamonds);
    tapOn(chest());
    // The server carries the draw out, but the client doesn't hear of it. The chest must then
    // offer the paid draw under its own button, and the unchanged diamonds show that none was made
    // unasked.
    loseAnswer([] { tapOn("Button_Award"); });
    tapOn(chest());
    pass(0.3);
    look("ladder-chest-after-silence");
    EXPECT_TRUE(isShown("Button_Award_Again"));
    EXPECT_EQ(server.user("1")->count(server::id::diamonds), diamonds);
}

TEST_F(LadderTest, TheChestFollowsTheMasks)
{
    using ladder::Chest;
    // Each mask holds a round in bit round - 1: 0b100 belongs to round 3 and 1 << 14 to round 15.
    struct Case {
        int round, index, drawn, drawnAgain;
        Chest state;
    };
    // The bits of rounds 1 and 2 don't matter to round 3, so 0b011 leaves it ready. Where both
    // bits are set the chest is done, even with index 0, so the masks are looked at before the
    // index. A second draw without a first one counts for nothing and the chest stays closed.
    constexpr Case cases[]{{3, 3, 0b011, 0b011, Chest::ready}, {3, 2, 0, 0, Chest::closed},
        {3, 3, 0b100, 0, Chest::drawnOnce}, {3, 3, 0b100, 0b100, Chest::done},
        {3, 0, 0b100, 0b100, Chest::done}, {3, 3, 0, 0b100, Chest::closed},
        {15, 15, 1 << 14, 0, Chest::drawnOnce}};
    for (const auto& [round, index, drawn, drawnAgain, state] : cases)
        EXPECT_EQ(
            ladder::chest(
                {{"index", index}, {"award_status", drawn}, {"second_award_status", drawnAgain}}, round),
            state)
            << round << ' ' << index << ' ' << drawn << ' ' << drawnAgain;
}

TEST_F(LadderTest, ANewScheduleTakesATry)
{
    open();
    tapOn("Button_New_Game");
    pass(0.3);
    look("ladder-new-game");
    EXPECT_FALSE(list().visible());
    tapOn("Button_No");
    EXPECT_TRUE(list().visible());
    tapOn("Button_New_Game");
    // Refused, so the index must still be 2. The alert now lies over the question and both have a
    // Button_Sure, which is why the taps below name the popup or take the latest.
    server.next({.fail = 1});
    tapOn("Button_Sure");
    pass(4);
    EXPECT_EQ(ladder::record()["index"], Value(2));
    tapLatest("Button_Sure"); // the alert's
    server.next({.fail = 1});
    tapOn("Back_To_Back_Interface_New_Game/Button_Sure"); // the question stays
    pass(4);
    tapLatest("Button_Sure");
    tapOn("Button_No");
    tapOn("Button_New_Game");
    tapOn("Button_Sure");
    pass(0.5);
    // The server has agreed by now, and the tap comes while the new schedule is being announced.
    // It must not call it off: the index goes to 0, the try is used up and card 1 alone of the
    // first two is face up.
    tapOn("Button_No"); // it has been announced already
    pass(8);
    EXPECT_EQ(ladder::record()["index"], Value(0));
    EXPECT_EQ(text("Rest_Time_Number"), "0");
    EXPECT_TRUE(isFaceUp(1));
    EXPECT_FALSE(isFaceUp(2));
}

// Else it would be sold once more, for diamonds.
TEST_F(LadderTest, AScheduleThatHasBegunThoughTheAnswerWasLostIsShown)
{
    open();
    tapOn("Button_New_Game");
    pass(0.3);
    // The path names the question's own button, as others share its name. The schedule has begun
    // at the server, so the client has to find that out by itself and close the question without a
    // second tap.
    loseAnswer([] { tapOn("Back_To_Back_Interface_New_Game/Button_Sure"); }, 4);
    pass(3);
    look("ladder-begun-in-silence");
    EXPECT_FALSE(isShown("Back_To_Back_Interface_New_Game"));
    EXPECT_EQ(text("Rest_Time_Number"), "0");
    EXPECT_TRUE(isFaceUp(1));
    EXPECT_FALSE(isFaceUp(2));
}

TEST_F(LadderTest, MidnightBringsATryAndMovesNothingElse)
{
    // The server gives the day's try on this visit. Without it the try would come with openAt()
    // below and the count of 0 would not last.
    open(); // today's has come
    record().set("count", 0);
    openAt(*this, 11);
    ASSERT_EQ(text("Rest_Time_Number"), "0");
    // Index 11 would put the list at 75, so a scene that was built anew at midnight would be
    // noticed by its position.
    list().jumpTo({.x = 50});
    sleepUntilMidnight();
    EXPECT_EQ(text("Rest_Time_Number"), "1");
    EXPECT_NEAR(list().percentX(), 50, 0.1);
}

TEST_F(LadderTest, WithoutATryOneIsBought)
{
    (*server.user("1"))["pve"].set("ladder", {{"count", 1}});
    open();
    look("ladder-first");
    EXPECT_TRUE(isShown("Button_Sure")) << "there is nothing else to do";
    // Without a schedule and without a try there is nothing to confirm, so the question must not
    // come up by itself.
    record().set("count", 0);
    open();
    look("ladder-empty");
    EXPECT_FALSE(isShown("Button_Sure"));
    EXPECT_EQ(text("Rest_Time_Number"), "0");
    const int diamonds = server.user("1")->count(server::id::diamonds);
    // The alert that asks has two buttons side by side. The one that agrees is the last child of
    // the parent they share.
    const auto confirm = [] {
        tapOn("Button_New_Game");
        pass(0.5);
        tapOn(*stage::runningScene()->get<Widget>("Button_Sure").parent()->children().back());
        pass(0.5);
    };
    confirm();
    EXPECT_EQ(text("Mention_Text"), "购买成功");
    EXPECT_EQ(text("Rest_Time_Number"), "1");
    // The price of the day's first purchase is taken from the same table as the game's, so the
    // test holds when the price changes.
    const int left
        = diamonds - int(global_data::diamondBuyingCost(1, global_data::diamond_buying_back_to_back_buying));
    EXPECT_EQ(server.user("1")->count(server::id::diamonds), left);

    tapOn("Button_Sure");
    server.user("1")->info().set("vip_level", 0);
    // The VIP level was changed at the server. Without this request the client would go on with
    // the old limit of purchases.
    Actions::UserInfoReq();
    record().set("count", 0);
    open();
    confirm();
    EXPECT_EQ(server.user("1")->count(server::id::diamonds), left) << "he may buy one a day";
}

}
