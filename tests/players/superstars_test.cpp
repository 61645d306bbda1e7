// Feeding superstar stones to a player, by taps and by holding them, and what comes of it.
#include "engine/widgets/bars.h"
#include "engine/widgets/text_label.h"
#include "foundation/user/kept.h"
#include "foundation/user/lists.h"
#include "modes/support.h"
#include "protocol/actions/items.h"
#include "protocol/actions/team.h"

namespace {

// Tests here share one course: open() puts the player and the stock in a known state, answer()
// scripts the reply to a use, and then touches on Cost_Image are judged by the labels and by
// asked().
class SuperstarsTest : public ModeTest {
protected:
    static constexpr int player = 100005, stone = 406031; // level 2 with 30 points; a use takes two stones

    // Whatever was set on the server reaches the client through the two requests that follow the
    // changes, so they must come before the layer opens. The last line empties the request log, so
    // that asked() reports only what the test itself causes.
    void open(int stones, int level = 2, int points = 30)
    {
        // Stands in for the screen the user returns to, and notes whose id it was given.
        SceneManager::registerLayer("TeamPlayerInfo", [this](const Value& shown, const auto&) {
            opened = shown["id"];
            return std::make_shared<Node>();
        });
        Actions::RoleInfoReq();
        // Gives the difference to what the user has: with 12 in stock and 9 wanted it gives -3, so
        // the count ends at exactly the number asked for.
        server.user("1")->give(stone, stones - server.user("1")->count(stone));
        setRole(player, "superstar_level", level);
        setRole(player, "superstar_exp", points);
        Actions::RoleInfoReq();
        Actions::ItemInfoReq();
        SceneManager::openLayer("bigStar_layer", {{"id", player}});
        pass(0.2);
        server.requests();
    }
    // What the server says to the next stone.
    void answer(int level, int points, int left)
    {
        // These are totals after the use, not gains: from 30 points and 9 stones, a reply of 130
        // and 7 means 100 points won and two stones spent. The same reply serves repeated uses.
        server.setReply("role.UseSuperStarStoneRes",
            {{"role_info",
                 {{"role_template_id", player}, {"superstar_level", level}, {"superstar_exp", points}}},
                {"item_id", stone}, {"item_num", left}});
    }
    static Vec2 stoneOnScreen()
    {
        const auto& button = stage::runningScene()->get<Widget>("Cost_Image");
        return button.screenPoint({button.size().width / 2, button.size().height / 2});
    }
    static bool shown(std::string_view name) { return stage::runningScene()->get<Widget>(name).visible(); }

    Value opened;
};

TEST_F(SuperstarsTest, ATapUsesOneStoneAndItsPointsFloatUp)
{
    open(9);
    look("superstar");
    EXPECT_EQ(text("SuperStar_Level"), "巨星2级");
    EXPECT_EQ(text("Advanced_Value"), "30:480");
    EXPECT_EQ(text("Value_Old_BG/Value5/Value"), "+4%");
    EXPECT_EQ(text("Value_New_BG/Value5/Value"), "+6%");
    EXPECT_TRUE(shown("Probability_Image"));

    answer(2, 130, 7);
    tapOn("Cost_Image");
    EXPECT_EQ(asked(), std::vector<std::string>{"role.UseSuperStarStoneReq"});
    // The gain is worked out from the totals: 130 in the reply less the 30 known before.
    EXPECT_EQ(text("addTextclone"), "巨星值 +100");
    EXPECT_EQ(text("Have_Label"), "7");
    EXPECT_TRUE(shown("Probability_Image_2"));
    EXPECT_EQ(kept::role(player)["superstar_exp"], Value(130));
    pass(0.5);
    // 30 of 480 points is 6.25 percent and 130 is about 27, so halfway through its run the bar
    // must lie between the two.
    const double percent = stage::runningScene()->get<LoadingBar>("Advanced").percent();
    EXPECT_GT(percent, 12) << "the bar is on its way";
    EXPECT_LT(percent, 20);
    look("superstar-fed");

    answer(2, 20, 0); // the points have begun anew at midnight
    tapOn("Cost_Image");
    // The total has fallen from 130 to 20, so the difference would be -110; the new total is shown
    // as the gain instead.
    EXPECT_EQ(text("addTextclone"), "巨星值 +20");
    EXPECT_EQ(text("Have_Label"), "0");
    // A count of 0 takes the whole row out of the kept items.
    EXPECT_FALSE(Global_Config::getTableCell(kept::items(), "item_template_id", stone));
}

TEST_F(SuperstarsTest, WhileItIsHeldOneStoneFollowsTheOther)
{
    open(1000);
    // 40 points are far from the next level and 900 stones are plenty, so neither can end the hold
    // early.
    answer(2, 40, 900);
    stage::touchBegan(stoneOnScreen());
    // The first use of a hold goes out between 0.7 and 0.9 seconds after the touch.
    pass(0.7);
    EXPECT_TRUE(asked().empty());
    pass(0.2);
    EXPECT_EQ(asked().size(), 1U);
    pass(1);
    // asked() empties the log as it reads, so the size is stored once for both checks.
    const std::size_t uses = asked().size();
    EXPECT_GE(uses, 6U);
    EXPECT_LE(uses, 10U);
    // Lifting must not count as a tap as well, or a hold would cost one use more.
    stage::touchEnded(stoneOnScreen());
    frames(2);
    EXPECT_TRUE(asked().empty()) << "the finger has been lifted after a hold";

    stage::touchBegan(stoneOnScreen());
    frames(1);
    stage::touchMoved({5, 5});
    stage::touchEnded({5, 5});
    frames(2);
    EXPECT_TRUE(asked().empty()) << "lifted elsewhere";

    stage::touchBegan({5, 5});
    pass(1);
    stage::touchEnded({5, 5});
    EXPECT_TRUE(asked().empty()) << "held beside the stone";

    server.next({.fail = 1});
    stage::touchBegan(stoneOnScreen());
    // Three seconds would have room for many uses, so a single request proves that the refusal
    // stopped them.
    pass(3);
    EXPECT_EQ(asked().size(), 1U) << "a refusal ends the hold";
    stage::touchEnded(stoneOnScreen());
}

TEST_F(SuperstarsTest, ANewLevelIsCelebrated)
{
    open(9);
    // A level above the present 2 in the reply is what starts the show.
    answer(3, 0, 7);
    tapOn("Cost_Image");
    pass(0.1);
    tapOn("Button_Return");
    EXPECT_TRUE(isOpen("SuperStar")) << "not during the show";
    pass(1.4);
    look("superstar-show");
    pass(2.5);
    look("superstar-success");
    EXPECT_EQ(text("Panel_Title/Label_01"), "巨星2级");
    EXPECT_EQ(text("Panel_Title/Label_01_1"), "巨星3级");
    EXPECT_EQ(text("Avatar_Background_09/Label_02"), "+4%");
    EXPECT_EQ(text("Avatar_Background_09/Label_03"), "+6%");
    EXPECT_TRUE(shown("JRVplayer_Show"));
    tapOn("Breakthrough_Succeed_Background/Button_Sure");
    EXPECT_TRUE(shown("SuperStar"));
    EXPECT_EQ(text("SuperStar_Level"), "巨星3级");

    // The new level begins with 0 points, so the screen leaves at once, without the question that
    // 30 points would raise.
    tapOn("Button_Return");
    EXPECT_EQ(opened, Value(player)) << "without points there is nothing to lose";
}

TEST_F(SuperstarsTest, PointsThatWouldBeLostAreSpokenOf)
{
    open(9);
    tapOn("Button_Return");
    pass(0.3);
    EXPECT_THAT(text("Mention_Text"), testing::HasSubstr("巨星值隔日会清零"));
    EXPECT_FALSE(opened);
    confirm();
    pass(0.3);
    EXPECT_EQ(opened, Value(player));
}

TEST_F(SuperstarsTest, APlayerWhoHasGoneLeadsBackToTheRoster)
{
    std::string news;
    // Goes past open(), as it needs another player and a listener for the answer.
    SceneManager::openLayer(
        "bigStar_layer", {{"id", 100001}}, [&](const Value& told) { news = told.text(); });
    frames(2);
    tapOn("Button_Return");
    EXPECT_EQ(news, "closed");
    EXPECT_FALSE(isOpen("SuperStar"));
}

TEST_F(SuperstarsTest, WithoutStonesTheShopIsOffered)
{
    int visits = 0;
    SceneManager::registerLayer("vip_shop", [&](const Value&, const auto&) {
        ++visits;
        const auto window = std::make_shared<BasicLayer>();
        // Takes a plain pointer: a shared one, held by the window's own timer, would keep the
        // window alive.
        window->after(0.5, [self = window.get()] {
            kept::receive(Value::list({{{"res_id", stone}, {"res_val", 4}}}));
            self->removeSelf();
        });
        return window;
    });
    // One stone is not none, but a use takes two, so the tap must lead to the shop's offer and
    // send nothing.
    open(1);
    tapOn("Cost_Image");
    pass(0.3);
    EXPECT_THAT(text("Mention_Text"), testing::HasSubstr("巨星石不足"));
    EXPECT_TRUE(asked().empty());
    confirm();
    pass(0.3);
    EXPECT_EQ(visits, 1);
    // The shop is open by now but its half second is not over, so the count is still 1; the 4
    // bought stones then make it 5.
    EXPECT_EQ(text("Have_Label"), "1");
    pass(0.5);
    EXPECT_EQ(text("Have_Label"), "5") << "he has bought some";
}

TEST_F(SuperstarsTest, TheHighestLevelNeedsNoStones)
{
    // Nine stones would pay for a use, so it is level 20 alone that keeps the tap from sending
    // one.
    open(9, 20, 0);
    look("superstar-highest");
    EXPECT_TRUE(shown("Advanced_Max"));
    EXPECT_FALSE(shown("Advanced_Value") || shown("Value_New_BG") || shown("Probability_Image"));
    EXPECT_EQ(text("Pay_Label"), "0");
    tapOn("Cost_Image");
    EXPECT_TRUE(asked().empty());
}

}
