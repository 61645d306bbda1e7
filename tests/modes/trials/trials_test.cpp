// The weekly and the VIP trials, played against a game server on the loopback by a user of level 32 with VIP
// level 3.
#include "engine/widgets/image.h"
#include "engine/widgets/scroll_view.h"
#include "foundation/data/global_data.h"
#include "foundation/user/kept.h"
#include "modes/support.h"
#include "protocol/actions/matches.h"
#include "protocol/actions/user.h"
#include "protocol/mode_entries.h"

namespace {

// The helpers look their nodes up in the running scene at each call, so they stay right after the
// scene has been changed. What they return doesn't: a pointer from vipTrials() or the reference
// from list() belongs to the scene it was read from and mustn't be kept over openVip() or
// comeBack().
class TrialsTest : public ModeTest {
protected:
    // The pause gives the server on the loopback time to answer before the test reads the screen.
    static void openBoth()
    {
        sceneMainMenu::openTrials();
        pass(0.5);
    }

    // A second call is a new visit: it asks again and builds the scene anew, which the tests use
    // to compare the client's own count with the server's.
    static void openVip() // as the town does
    {
        Actions::VIPTrialInfoReq();
        SceneManager::tranforScene(scene_mode::player_trial, {}, true);
        pass(0.5);
    }

    // The scene is handed a 1 here, where openVip() hands it an empty value. With it the tests
    // expect to land at the stage that was chosen last, not at the two lines.
    static void comeBack() // from a match of the weekly trials
    {
        Actions::WEMatchInfoReq();
        SceneManager::tranforScene(scene_mode::player_trial, 1);
        pass(0.5);
    }

    // The value is changed at the server and then asked for, so the client takes it from a reply
    // and an open screen can react to it as it would in play.
    void setUser(std::string_view field, int value)
    {
        server.user("1")->info().set(field, value);
        Actions::UserInfoReq();
        pass(0.1);
    }

    // A node inside a hidden parent may itself be marked visible, so the whole way up to the root
    // is walked. If nothing has this name, the loop is skipped and isOpen() gives the answer.
    static bool isShown(std::string_view name)
    {
        for (const Node* node = stage::runningScene()->find<Node>(name); node; node = node->parent())
            if (!node->visible())
                return false;
        return isOpen(name);
    }
    // Grey is told by the node having a shader program set; which program it is isn't looked at.
    static bool isGrey(std::string_view name)
    {
        return bool(stage::runningScene()->get<Node>(name).program());
    }
    // In the order of the list, so index 0 is the first stage.
    static std::vector<std::shared_ptr<Node>> stages() { return list().children(); }
    static ScrollView& list()
    {
        return stage::runningScene()->get<ScrollView>("Level-selective-interface-map-ScrollView");
    }
    // Titel_BG has other children besides the cells, so they are picked by name. A page holds
    // three trials: on the second page index 0 is trial 4.
    static std::vector<Node*> vipTrials()
    {
        std::vector<Node*> cells;
        for (const auto& each : stage::runningScene()->get<Node>("Titel_BG").children())
            if (each->name() == "Game_PlayersTrial_VIP_Part")
                cells.push_back(each.get());
        return cells;
    }
    // A toast is taken to be the child that was added to the scene last, with its label as first
    // child. If the last child is built otherwise the result is empty, so a comparison fails
    // instead of crashing.
    static std::string lastToast()
    {
        const auto frame = stage::runningScene()->children().back();
        const auto* label
            = frame->children().empty() ? nullptr : dynamic_cast<Label*>(frame->children().front().get());
        return label ? label->text() : "";
    }
};

TEST_F(TrialsTest, OneLineOfTheWeekIsOpen)
{
    openBoth();
    look("trials-lines");
    EXPECT_TRUE(isGrey("Mod_Wai"));
    tapOn("Mod_Wai");
    EXPECT_FALSE(isOpen("Label_Times_Value"));
    tapOn("Mod_Nei");
    look("trials-stages");
    EXPECT_EQ(text("Label_Times_Value"), "2");
    ASSERT_EQ(stages().size(), 6u);
    EXPECT_EQ(text("Label_tarvens"), "低位脚步课");
    // A locked stage can be tapped, but the choice stays where it was. The user has level 32 and
    // this stage takes 38.
    tapOn(*stages()[2]);
    EXPECT_EQ(text("Label_tarvens"), "低位脚步课") << "needs a higher level";
    EXPECT_EQ(stages()[2]->get<Widget>("Label_Disable").text(), "38级开启");
    tapOn(*stages()[1]);
    EXPECT_EQ(text("Label_tarvens"), "篮板争夺战");
    EXPECT_EQ(text("Panel_text/Label_12"), "8");
    EXPECT_TRUE(isShown("Equipment-Icon-level-03"));
    EXPECT_FALSE(isShown("Equipment-Icon-level-04"));

    tapOn("Button_Rule");
    look("trials-rules");
    tapOn("Button_4");
    tapOn("Image_medium_box");
    EXPECT_EQ(text("Panel_5/Player_Text"), "28") << "the opponent plays at the level of the stage";
    tapOn("Close");
    // Closing the stages leads back to the choice of lines, not out of the scene.
    tapOn("Game_PlayersTrial_Main/Equipment-Button-Close");
    EXPECT_FALSE(isOpen("Label_Times_Value"));
    EXPECT_TRUE(isShown("Mod_Nei"));
}

TEST_F(TrialsTest, TheLinesTakeTurnsAtMidnight)
{
    openBoth();
    tapOn("Mod_Nei");
    tapOn("Button_challenge");
    pass(0.5);
    // The day must turn while the lineup is open: the stages below may not vanish under it, and
    // are closed once the user comes back to them.
    sleepUntilMidnight();
    EXPECT_TRUE(isOpen("Label_Times_Value")) << "the lineup lies over it";
    // Only now is the change of day acted on: the stages are gone, and the two lines have swapped
    // their colours.
    tapOn("Team_Main/Button_close");
    pass(0.2);
    EXPECT_FALSE(isOpen("Label_Times_Value"));
    EXPECT_TRUE(isGrey("Mod_Nei"));
    tapOn("Mod_Wai");
    EXPECT_TRUE(isOpen("Label_Times_Value"));
}

TEST_F(TrialsTest, AfterAMatchTheUserIsBackAtItsStage)
{
    openBoth();
    tapOn("Mod_Nei");
    tapOn(*stages()[1]);
    tapOn("Button_challenge");
    pass(0.5);
    EXPECT_EQ(text("Slice9_Data_Background_02/Text_02"), "内线试炼阵容");
    tapOn("Button_startGame");
    // ModeTest registers a battle scene that just keeps its entry, so this is what a real match
    // would start from. Stage 4002 is the second one, which was tapped as index 1.
    EXPECT_EQ(
        battle, (Value{{"match", 7}, {"stage", 4002}, {"club_id", 6}, {"isHome", false}, {"hadWon", false}}));
    EXPECT_EQ(cUserData::user().action_point, 8);

    // At level 32 the sixth stage would be locked, and the tap on it below would leave the second
    // one chosen.
    setUser("level", 100);
    comeBack();
    EXPECT_EQ(text("Label_Times_Value"), "1");
    EXPECT_EQ(text("Label_tarvens"), "篮板争夺战");
    tapOn(*stages()[5]);
    // Two tries a day, both marked as used at the server. The client learns of it through the
    // request in comeBack().
    server.user("1")->today()["trials"].set(4, 2);
    comeBack();
    look("trials-used-up");
    EXPECT_EQ(text("Label_tarvens"), "内线王座");
    tapOn("Button_challenge");
    EXPECT_EQ(lastToast(), "今天的挑战次数用尽，请明天再来吧。");

    // The seventh stage makes the list longer than its view, so it can scroll at all. The sixth is
    // still the chosen one, and showing it takes the list to its end.
    global_data::week_match.set(4007, global_data::week_match[4006]); // more than there is room for
    comeBack();
    EXPECT_EQ(list().percentX(), 100) << "the chosen one is at the far end";
    logInAnew();
    openBoth();
    tapOn("Mod_Nei");
    EXPECT_EQ(list().percentX(), 0);
    EXPECT_EQ(text("Label_tarvens"), "低位脚步课") << "another user begins at the first stage";
    // An empty list is a valid answer. The user must land at the lines instead of at a stage of a
    // line that is unknown, and tapping the line then opens nothing.
    server.setReply("wematch.WEMatchInfoRes", {{"data_list", Value::list()}});
    comeBack();
    EXPECT_TRUE(isShown("Mod_Nei")) << "the server no longer tells of the line";
    EXPECT_FALSE(isGrey("Mod_Nei"));
    tapOn("Mod_Nei");
    EXPECT_FALSE(isOpen("Label_Times_Value"));
}

TEST_F(TrialsTest, TheWeeklyTrialsAreBehindTheSecondTab)
{
    openVip();
    EXPECT_TRUE(isShown("Subject_BG"));
    EXPECT_FALSE(isOpen("Mod_Nei"));
    // Level 18 opens the tab, so 17 and 18 test both sides of the limit. The user needn't leave
    // the scene in between.
    setUser("level", 17);
    tapOn("Button_Position");
    EXPECT_EQ(lastToast(), "球队达到18级开放球员试炼");
    EXPECT_TRUE(isShown("Subject_BG"));
    setUser("level", 18);
    tapOn("Button_Position");
    EXPECT_TRUE(isShown("Mod_Nei"));
    EXPECT_FALSE(isShown("Subject_BG"));
    tapOn("Button_VIP");
    EXPECT_FALSE(isShown("Mod_Nei"));
    EXPECT_TRUE(isShown("Subject_BG"));
    // Called for its side effect: it takes the requests made so far, so the next call tells only
    // of those that the tab itself sends.
    asked();
    tapOn("Button_Position");
    EXPECT_TRUE(isShown("Mod_Nei"));
    EXPECT_TRUE(asked().empty()) << "they are made once";
}

TEST_F(TrialsTest, TheArrowsLeafThroughSixVipTrials)
{
    openVip();
    look("trials-vip");
    // The reward text stands for the chosen trial, as each check compares it with the row of the
    // trial that is expected.
    const auto reward = [] { return text("Subject_BG/Gift_Value"); };
    const auto rewardOf = [](int trial) { return global_data::vip_trial_resource[trial]["desc"].text(); };
    EXPECT_EQ(reward(), rewardOf(1));
    tapOn("Subject_BG/Button_Left");
    EXPECT_EQ(reward(), rewardOf(1)) << "the first one";
    for (int trial = 2; trial <= 6; ++trial) {
        tapOn("Subject_BG/Button_Right");
        EXPECT_EQ(reward(), rewardOf(trial));
    }
    look("trials-vip-last");
    EXPECT_FALSE(isShown("Titel_BG/Button_Right"));
    tapOn("Subject_BG/Button_Right");
    EXPECT_EQ(reward(), rewardOf(6)) << "the last one";
    // The arrows of Subject_BG go one trial on, those of Titel_BG a whole page. From 6, on the
    // page of 4 to 6, the page before is entered at its last trial, 3; going forward again enters
    // the next page at its first, 4.
    tapOn("Titel_BG/Button_Left");
    EXPECT_EQ(reward(), rewardOf(3));
    tapOn("Subject_BG/Button_Right");
    tapOn("Subject_BG/Button_Left");
    EXPECT_EQ(reward(), rewardOf(3));
    tapOn("Titel_BG/Button_Right");
    EXPECT_EQ(reward(), rewardOf(4));
    // The second cell of the page of 4 to 6 is trial 5, which the next visit must still have
    // chosen.
    tapOn(*vipTrials()[1]);
    openVip();
    EXPECT_EQ(reward(), rewardOf(5)) << "the next visit begins there";
}

TEST_F(TrialsTest, AVipLevelOpensTrialsWhileTheyAreLookedAt)
{
    openVip();
    tapOn("Titel_BG/Button_Right");
    // The name is visible on an open trial, where a locked one tells its condition. The cell is
    // looked up anew each time, as the page may have been rebuilt since.
    const auto name = [](std::size_t cell) { return vipTrials()[cell]->get<Widget>("Name").visible(); };
    EXPECT_FALSE(name(0));
    EXPECT_EQ(vipTrials()[0]->get<Widget>("Condition_Lock").text(), "VIP5开启");
    EXPECT_TRUE(isGrey("Subject_BG/Button_Fight"));
    tapOn("Subject_BG/Button_Fight");
    EXPECT_EQ(lastToast(), "VIP等级不足");
    // No visit lies between this and the checks: the open screen itself must take in the new
    // level. Level 6 is enough for trial 4, which takes 5, but not for trial 5.
    setUser("vip_level", 6);
    EXPECT_TRUE(name(0));
    EXPECT_FALSE(name(1));
    EXPECT_EQ(text("Subject_BG/VIP"), "VIP6");
    EXPECT_EQ(text("Label_Times/Value"), "2");
    // The cell is open already, but the button stays grey until the trial is chosen again.
    EXPECT_TRUE(isGrey("Subject_BG/Button_Fight"));
    tapOn(*vipTrials()[0]);
    EXPECT_FALSE(isGrey("Subject_BG/Button_Fight"));
}

TEST_F(TrialsTest, ABoughtTryIsPlayed)
{
    // One try has been used today, which leaves none at this VIP level, so the start is refused
    // until one is bought.
    server.user("1")->today().set("vip_trials", 1);
    openVip();
    tapOn("Subject_BG/Button_Right");
    tapOn("Subject_BG/Button_Fight");
    pass(0.5);
    look("trials-vip-start");
    EXPECT_EQ(text("Title_Details_Name_Background/Label"), "铁犀队试炼");
    EXPECT_EQ(text("Value_04/Gift"), "高级经验药水×3");
    tapOn("Game_PlayersTrial_VIP_Start/Button_Fight");
    EXPECT_EQ(text("Mention_Text"), "今日挑战次数已尽");
    pass(0.5);
    tapOn("Button_Sure");

    const int diamonds = server.user("1")->count(server::id::diamonds);
    // The price rises with each purchase, 50 and then 80, and the question counts down what may
    // still be bought. Together that is the 130 diamonds checked below.
    for (int bought = 0; bought < 2; ++bought) {
        tapOn("Label_Times/Button");
        pass(0.5);
        EXPECT_NE(alertText().find(bought == 0 ? "50钻石购买1次挑战机会？今日还可购买2/2次"
                                               : "80钻石购买1次挑战机会？今日还可购买1/2次"),
            std::string::npos)
            << alertText();
        confirm();
        pass(0.5);
        EXPECT_EQ(text("Mention_Text"), "购买成功");
        tapOn("Button_Sure");
        EXPECT_EQ(number("Label_Times/Value"), bought + 1);
    }
    EXPECT_EQ(server.user("1")->count(server::id::diamonds), diamonds - 130);
    // Empties the record of requests, so that the third attempt can be shown to be refused by the
    // client alone.
    asked();
    tapOn("Label_Times/Button");
    pass(0.5);
    confirm();
    EXPECT_TRUE(asked().empty()) << "his VIP level allows no more";
    pass(0.5);
    tapOn("Button_Sure");
    // Until now the count shown was kept by the client while it bought. A new visit takes it from
    // the server, and both must come to 2.
    openVip();
    EXPECT_EQ(text("Label_Times/Value"), "2") << "the server counts alike";

    tapOn("Subject_BG/Button_Fight");
    pass(0.5);
    tapOn("Game_PlayersTrial_VIP_Start/Button_Fight");
    pass(0.5);
    EXPECT_FALSE(isOpen("Game_PlayersTrial_VIP_Start"));
    tapOn("Button_startGame");
    EXPECT_EQ(battle, (Value{{"match", 11}, {"club_id", 102}, {"isHome", false}, {"hadWon", false}}));
}

}
