// The snatch for god equipment, played against a game server on the loopback.
#include "engine/widgets/scroll_view.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/user/kept.h"
#include "foundation/user/user_data.h"
#include "modes/support.h"
#include "protocol/actions/items.h"
#include "protocol/actions/rivals.h"
#include "protocol/actions/user.h"

namespace {

// A ticket buys five more tries; a golden shield adds eight hours of protection. Both are counted
// as items of the user.
constexpr int ticket = 406019, goldenShield = 406022;

// A test prepares user 1 on the server, opens the scene, taps a missing piece to search for
// opponents and challenges one of the rows found. The base class supplies the server and the
// record of the match entered. Popups stay in the tree when closed, so tests ask isOpen() instead
// of looking for the node.
class SnatchTest : public ModeTest {
protected:
    // Asks for the user's snatch data, the time and the items before the scene is entered, since
    // the scene is built from them. An empty value instead of an equipment's id returns to the one
    // chosen last.
    static void open(const Value& equipment = 390001)
    {
        Actions::GodEquipCenterInfoReq();
        Actions::ServerTimeReq();
        Actions::ItemInfoReq();
        SceneManager::tranforScene(scene_mode::GodMysical, equipment);
        pass(0.5);
    }

    // Returned by value, yet give(), pay() and set() on it change the server's user: it is a
    // handle, not a copy of the data.
    server::User user() { return *server.user("1"); }
    static Node& scene() { return *stage::runningScene(); }
    static bool isShown(const std::string& name) { return scene().get<Widget>(name).visible(); }
    // The node that is shown and hidden is the popup's parent, so the visibility of the popup
    // itself would tell nothing.
    static bool isOpen(const std::string& popup) { return scene().get<Widget>(popup).parent()->visible(); }
    static std::vector<std::shared_ptr<Node>> offered()
    {
        return scene().get<ScrollView>("ScrollView_Choose").children();
    }
    static std::vector<std::string> names()
    {
        std::vector<std::string> all;
        for (const auto& row : offered())
            all.push_back(row->get<Widget>("Label_Orange").text());
        return all;
    }
    // Of the board for so many pieces.
    static std::string onBoard(int pieces, const std::string& name)
    {
        // The boards are numbered against the count of pieces: three pieces are on board 03, four
        // on 02 and five on 01, hence 6 - pieces.
        return text("Mystical_Equipment_ScrollView_Compound_0" + std::to_string(6 - pieces) + "/" + name);
    }
    // Places count from 1. Tapping a missing piece starts a search for those who may hold it.
    static Widget& piece(int pieces, int place)
    {
        return scene().get<Widget>("Mystical_Equipment_ScrollView_Compound_0" + std::to_string(6 - pieces)
            + "/Background_Icon_0" + std::to_string(place));
    }
    // An icon is drawn grey by a shader program of its own, so having one marks a piece the user
    // lacks.
    static bool isGrey(const Widget& icon) { return bool(icon.get<Widget>("Icon_Image").program()); }

    // Also closes the alert, so tests call it even when they ignore the text; left open, the alert
    // would stay above the scene for the taps that follow.
    static std::string alert()
    {
        pass(0.5);
        const std::string told = text("Mention_Text");
        tapOn("Button_Sure");
        return told;
    }
    static void confirm() // in an alert that asks
    {
        pass(0.5);
        tapOn(*scene().get<Widget>("Button_Sure").parent()->children().back());
        pass(0.5);
    }
    // Reading the log empties it, so a second call sees only what was sent since the first.
    bool wasAsked(const std::string& request)
    {
        const auto requests = server.requests();
        return std::ranges::any_of(requests, [&](const auto& each) { return each.name == request; });
    }

    // The search finds one who is a user and one who isn't.
    void findBoth()
    {
        // The prepared answer puts a user with a chance of 99 in row 0 and a robot with 80 in row
        // 1; tests rely on that order when they call challenge(). The server knows nothing of this
        // search, so it refuses a challenge unless that answer is prepared too.
        const auto target = [](const char* id, int rate, bool robot) {
            return Value{{"user_info",
                             {{"user_id", id}, {"user_name", "七个字的用户名"}, {"level", 100},
                                 {"fighting_capacity", 999999}}},
                {"success_rate", rate}, {"robot_flag", robot}};
        };
        server.setReply("healthcenter.GodEquipSearchTargetRes",
            {{"target_info_vec",
                Value::list({target("1000200003", 99, false), target("1000200004", 80, true)})}});
    }
    static void challenge(std::size_t row)
    {
        tapOn(scene()
                  .get<ScrollView>("Mystical_Equipment_Goal/ScrollView")
                  .children()[row]
                  ->get<Widget>("Button_Fight_Objective"));
    }
};

TEST_F(SnatchTest, TheBoardShowsWhatIsMissing)
{
    user().give(600002, 1);
    open();
    look("snatch");
    EXPECT_THAT(names(),
        testing::ElementsAre("疾风之靴", "守望者之冠", "回声指环", "磐石之靴", "凤羽之冠", "苍龙之冠"))
        << "of the larger ones those of which he holds something";
    // Pieces held against pieces needed. The gift above made a second copy of the second piece, so
    // it reads 2/1, and the third is missing.
    EXPECT_EQ(onBoard(3, "Number_01"), "1/1");
    EXPECT_EQ(onBoard(3, "Figure_Property_Background_02/Number_01"), "2/1");
    EXPECT_EQ(onBoard(3, "Figure_Property_Background_03/Number_01"), "0/1");
    EXPECT_FALSE(isGrey(piece(3, 2)));
    EXPECT_TRUE(isGrey(piece(3, 3)));
    // The arrows tell where more rows are: at the top only the lower one shows, at the end only
    // the upper one.
    EXPECT_FALSE(isShown("Button_Up"));
    EXPECT_TRUE(isShown("Button_Down"));
    scene().get<ScrollView>("ScrollView_Choose").jumpTo({.y = 100});
    EXPECT_TRUE(isShown("Button_Up"));
    EXPECT_FALSE(isShown("Button_Down"));
    tapOn(*offered()[5]);
    pass(0.2);
    look("snatch-five");
    EXPECT_EQ(onBoard(5, "Figure_Property_Background/Text_01"), "苍龙之冠");
    // A piece he already holds starts no search; he is only told so.
    tapOn(piece(5, 1));
    EXPECT_EQ(alert(), "该碎片已经存在！");

    // As a match leaves it behind: the piece won waits in the kept data until the board of its
    // equipment is shown. 600003 belongs to 疾风之靴, so it survives the opening of 苍龙之冠 and is taken
    // when the first row is tapped.
    SceneManager::keepData("equip_god_item", {{"res_id", 600003}, {"res_val", 1}});
    open({});
    EXPECT_EQ(onBoard(5, "Figure_Property_Background/Text_01"), "苍龙之冠") << "as before the match";
    EXPECT_TRUE(SceneManager::getKeepData("equip_god_item")) << "it belongs to another one";
    tapOn(*offered()[0]);
    EXPECT_FALSE(SceneManager::getKeepData("equip_god_item"));
    EXPECT_TRUE(std::filesystem::exists(folder + "/tmp/god_piece_item.png"));
    pass(0.8);
    look("snatch-won");
}

TEST_F(SnatchTest, APieceIsTakenFromOthers)
{
    findBoth();
    open();
    // The failed search must not open the list of opponents, and the piece can be tapped again
    // once the alert is closed.
    server.next({.fail = 2606});
    tapOn(piece(3, 3));
    EXPECT_FALSE(isOpen("Mystical_Equipment_Goal"));
    alert();
    tapOn(piece(3, 3));
    pass(0.3);
    look("snatch-search");
    EXPECT_EQ(text("Equipment_Name"), "疾风之靴·靴翼");
    EXPECT_EQ(text("Mystical_Equipment_Goal/Text_04"), "低") << "no row for that chance";
    challenge(0);
    EXPECT_FALSE(battle) << "the server hasn't found that one itself";
    alert();

    server.setReply("healthcenter.GodEquipChallengeTargetRes", {{"battle_report", "report"}});
    challenge(0);
    EXPECT_EQ(battle, (Value{{"match", 10}}));
}

TEST_F(SnatchTest, AShieldIsGivenUpKnowingly)
{
    findBoth();
    server.setReply("healthcenter.GodEquipChallengeTargetRes", {{"battle_report", "report"}});
    // 3595 seconds are 59 minutes and 55 seconds. Only hours and minutes are compared below, so
    // the few seconds the test takes don't matter.
    user()["healthcenter"].set("protect_end_time", double(clocks::now()) + 3595);
    // More than the day's 15, to see that the tries left stop at 0 instead of turning negative.
    user().today().set("snatches", 17);
    open();
    EXPECT_EQ(text("Times/Text_01"), "0/15");
    EXPECT_EQ(text("Time_Number").substr(0, 5), "00:59");
    tapOn(piece(3, 3));
    challenge(0);
    pass(0.5);
    look("snatch-warning");
    EXPECT_EQ(text("Mention_Text"), "攻击玩家您的保护盾将失效， 是否继续？");
    EXPECT_FALSE(battle);
    confirm();
    EXPECT_TRUE(battle) << "the tries are left to the server";
    // Cleared so that the next check speaks of the second challenge alone. The robot in row 1
    // brings no warning about the shield, but there the lack of tries stops the user at once.
    battle = {};
    challenge(1);
    EXPECT_FALSE(battle);
    EXPECT_TRUE(scene().findNode("Text_Times_Value")) << "a ticket is offered";
}

TEST_F(SnatchTest, TicketsBringMoreTries)
{
    findBoth();
    user().today().set("snatches", 15);
    open();
    tapOn(piece(3, 3));
    challenge(1);
    pass(0.5);
    look("snatch-ticket");
    EXPECT_EQ(text("Text_Times_Value"), "3/3次");
    EXPECT_EQ(text("Global_Mention_Props/Label_money"), "30");
    // The first button buys a ticket and the second uses one. Buying lowers the day's purchases
    // left from 3 to 2 and leaves the tries as they are.
    tapOn("Global_Mention_Props/Button_Choose_01");
    EXPECT_EQ(kept::itemCount(ticket), 1);
    challenge(1);
    pass(0.5);
    EXPECT_EQ(text("Text_Times_Value"), "2/3次");
    tapOn("Global_Mention_Props/Button_Choose_02");
    // One ticket turns 0/15 into 5/15, and both the scene and the open list of opponents have to
    // show it.
    EXPECT_EQ(text("Times/Text_01"), "5/15");
    EXPECT_EQ(text("Mystical_Equipment_Goal/Text_01"), "5/15");
    EXPECT_EQ(kept::itemCount(ticket), 0);

    // Puts both counts at their ends: all three tickets of the day bought and no tries left.
    user().today().set("tickets_bought", 3);
    user().today().set("snatches", 20);
    open();
    tapOn(piece(3, 3));
    challenge(1);
    pass(0.5);
    EXPECT_EQ(text("Text_Times_Value"), "0/3次");
    // Empties the log, which still holds the purchase made above. The refusal has to come from the
    // client, without a request.
    server.requests();
    tapOn("Global_Mention_Props/Button_Choose_01");
    EXPECT_EQ(alert(), "神装争夺券购买次数不够");
    EXPECT_FALSE(wasAsked("healthcenter.GodEquipBuyTicketReq"));
}

TEST_F(SnatchTest, ShieldsAreBoughtAndUsed)
{
    open();
    EXPECT_EQ(text("Time_Number"), "未开启");
    tapOn("Icon_Silver_Shield");
    pass(0.3);
    look("snatch-shields");
    EXPECT_EQ(text("Icon_Golden_Shield/Text_02"), "8");
    // Three popups follow each other: the first offers the kinds of shield, the second buys or
    // uses one, and the third asks before it is used.
    tapOn("Mystical_Equipment_Tips_01/Button_Choose_02");
    EXPECT_EQ(text("Mystical_Equipment_Tips_02/Text_03"), "0个");
    EXPECT_EQ(text("Mystical_Equipment_Tips_02/Label_money"), "60");
    const int diamonds = user().count(server::id::diamonds);
    tapOn("Mystical_Equipment_Tips_02/Button_Choose_01");
    EXPECT_EQ(user().count(server::id::diamonds), diamonds - 60);
    EXPECT_EQ(text("Mystical_Equipment_Tips_02/Text_03"), "1个");
    pass(2);
    look("snatch-shield");
    tapOn("Mystical_Equipment_Tips_02/Button_Choose_02");
    EXPECT_EQ(text("Mystical_Equipment_Tips_03/Text_01"), "保护时间将延长8小时");
    pass(0.2);
    look("snatch-use-shield");
    // When the server refuses, the third popup stays open, so the second tap can try again with
    // the same shield.
    server.next({.fail = 2605});
    tapOn("Mystical_Equipment_Tips_03/Button_Choose_02");
    alert();
    EXPECT_TRUE(isOpen("Mystical_Equipment_Tips_03"));
    tapOn("Mystical_Equipment_Tips_03/Button_Choose_02");
    EXPECT_FALSE(isOpen("Mystical_Equipment_Tips_03"));
    EXPECT_EQ(text("Mystical_Equipment_Tips_02/Text_03"), "0个");
    pass(1);
    // Eight hours less the second that has passed.
    EXPECT_EQ(text("Time_Number").substr(0, 5), "07:59");
    EXPECT_EQ(user().count(goldenShield), 0);

    user()["healthcenter"].set("protect_end_time", 0); // by an attack whose answer was lost
    tellAnew(Actions::GodEquipCenterInfoReq);
    pass(1);
    // A shield that ends while the scene is open leaves the clock at zero, whereas a user who came
    // without one sees 未开启.
    EXPECT_EQ(text("Time_Number"), "00:00:00");
}

TEST_F(SnatchTest, WhatWasDoneInSilenceIsOfferedNoMore)
{
    // The third piece completes 疾风之靴, so that it can be composed.
    user().give(600003, 1);
    user().give(goldenShield, 1);
    open();
    // The server composes the equipment but the client never hears of it. The scene has to learn
    // it from fresh data: the pieces are gone and the button goes dead.
    loseAnswer([] { tapOn("Button_Compound"); });
    EXPECT_EQ(onBoard(3, "Number_01"), "0/1");
    EXPECT_FALSE(scene().get<Widget>("Button_Compound").touchable());

    findBoth();
    tapOn(piece(3, 1));
    ASSERT_TRUE(isOpen("Mystical_Equipment_Goal"));
    // The piece being searched for arrives by another way. With the next data the search has lost
    // its purpose, so its popup closes.
    user().give(600001, 1); // as by a match whose answer was lost
    tellAnew(Actions::GodEquipCenterInfoReq);
    EXPECT_FALSE(isOpen("Mystical_Equipment_Goal"));

    tapOn("Icon_Silver_Shield");
    tapOn("Mystical_Equipment_Tips_01/Button_Choose_02");
    tapOn("Mystical_Equipment_Tips_02/Button_Choose_02");
    loseAnswer([] { tapOn("Mystical_Equipment_Tips_03/Button_Choose_02"); });
    EXPECT_FALSE(isOpen("Mystical_Equipment_Tips_03"));
    EXPECT_EQ(text("Mystical_Equipment_Tips_02/Text_03"), "0个");
}

TEST_F(SnatchTest, WhatIsComposedLeavesTheListWhenNothingIsLeftOfIt)
{
    // Takes away the spare copy of one piece, so composing uses up all he has of 凤羽之冠.
    user().pay(600015, 1);
    open(390005);
    look("snatch-ready");
    tapOn("Button_Compound");
    EXPECT_EQ(user().count(390005), 1);
    // The server has already composed it, but the board keeps its look for a moment because the
    // flying icons are taken from it. Only then do the counts fall, while the row stays in the
    // list until the animation is over.
    EXPECT_FALSE(isGrey(piece(4, 1))) << "they fly as they are";
    pass(0.2);
    EXPECT_EQ(onBoard(4, "Number_01"), "0/1");
    EXPECT_TRUE(isGrey(piece(4, 1)));
    EXPECT_EQ(offered().size(), 6u);
    // During the animation neither the close button nor another row may react; otherwise the board
    // would change under the flying pieces.
    tapOn("Button_Close");
    tapOn(*offered()[0]);
    EXPECT_EQ(onBoard(4, "Figure_Property_Background/Text_01"), "凤羽之冠") << "out of reach meanwhile";
    pass(0.9);
    look("snatch-composing");
    EXPECT_FALSE(piece(4, 1).visible());
    pass(1);
    look("snatch-composed");
    pass(0.5);
    look("snatch-detail");
    EXPECT_TRUE(piece(4, 1).visible());
    EXPECT_EQ(text("Mystical_Equipment_Detail/Label_name"), "凤羽之冠");
    // An equipment of four pieces is listed only while he holds one of them. With its row gone,
    // closing the details leads to the first equipment in the list.
    EXPECT_THAT(names(), testing::Not(testing::Contains("凤羽之冠")));
    tapOn("Mystical_Equipment_Detail/Button_back");
    pass(0.1);
    EXPECT_EQ(onBoard(3, "Figure_Property_Background/Text_01"), "疾风之靴");
    // One piece of 疾风之靴 is still missing, so the tap must not use up the others.
    tapOn("Button_Compound");
    EXPECT_EQ(user().count(600001), 1) << "a piece is missing";
}

TEST_F(SnatchTest, WhatIsLeftOfItStays)
{
    user().give(600003, 1);
    // Neither row goes away: 疾风之靴 is of three pieces, which are listed even when none is held, and
    // of 凤羽之冠 a spare piece remains, as the 1/1 below shows.
    for (const int equipment : {390001, 390005}) {
        open(equipment);
        tapOn("Button_Compound");
        pass(3);
        EXPECT_EQ(offered().size(), 6u);
        tapOn("Mystical_Equipment_Detail/Button_back");
    }
    EXPECT_EQ(onBoard(4, "Figure_Property_Background_03/Number_01"), "1/1");
    // Tapping the equipment's own icon opens the same details that follow composing.
    tapOn("Mystical_Equipment_ScrollView_Compound_02/Background_Icon");
    pass(0.3);
    EXPECT_TRUE(scene().findNode("Mystical_Equipment_Detail"));
    tapOn("Mystical_Equipment_Detail/Button_back");
    tapOn("Button_Rule");
    pass(0.3);
    look("snatch-rules");
    EXPECT_EQ(text("Text_Total_Title"), "神装抢夺规则说明");
}

}
