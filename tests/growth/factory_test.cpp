// The drink factory and its robberies, played against a game server on the loopback.
#include "engine/widgets/bars.h"
#include "foundation/user/kept.h"
#include "foundation/user/user_data.h"
#include "growth/support.h"
#include "match_screens/match_scene.h"
#include "protocol/actions/items.h"
#include "protocol/actions/user.h"
#include "protocol/support_doubt.h"

using GuideManager::mode;
using testing::AnyOf;

namespace {

// Plays the drink factory scene and the robbery panel inside it against the test server. Tests
// mostly change the server's factory record first, open the scene, tap, and then compare the
// labels with both the server's record and the client's copy. A change made on the server while
// the scene is open reaches the screen only with the next reply, and several tests rest on that.
// Time is moved on by pass and sleep, which drive the countdowns.
constexpr std::string_view robbing = "Snatch-Opponent-Choose-Interface",
                           past = "Physical_Power_Factory_Battle_Record_Interface";

TEST_F(FactoryTest, DrinksAreCollectedOnceAnHour)
{
    factory().set("current_goods_num", 50);
    // 3725 seconds are 1 hour, 2 minutes and 5 seconds, which is what the label must show.
    factory().set("protected_until", now() + 3725);
    open();
    look("factory");
    EXPECT_EQ(text("Panel_progressbar/AtlasLabel_ys_num"), "50/100");
    EXPECT_EQ(scene().get<LoadingBar>("ProgressBar_num").percent(), 50);
    EXPECT_EQ(text("Panel_Produce/AtlasLabel_ys_num"), "11");
    EXPECT_EQ(text("AtlasLabel_cover_time"), "01:02:05");
    EXPECT_EQ(text("Label_Lingqu_Value"), "40") << "two machines give 20 each";
    sleep(60);
    EXPECT_EQ(text("AtlasLabel_cover_time"), "01:01:05");

    // Loads the items first, so that the client's own count can be compared after the collection.
    Actions::ItemInfoReq();
    const int drinks = user().count(403001);
    tapOn("Button_lingqu_01");
    EXPECT_EQ(user().count(403001), drinks + 40);
    EXPECT_EQ(kept::itemCount(403001), drinks + 40) << "tired players can drink them at once";
    // Of the 50 in stock 40 are taken, two machines at 20 each, and 10 stay.
    EXPECT_EQ(text("Panel_progressbar/AtlasLabel_ys_num"), "10/100");
    EXPECT_FALSE(isShown("Button_lingqu_01"));
    // A second may have gone by between the reply and the reading, so both values are right.
    EXPECT_THAT(text("AtlasLabel_wait_time_0"), AnyOf("01:00:00", "00:59:59"));
    pass(1);
    look("factory-collected");

    const int diamonds = user().count(server::id::diamonds);
    tapOn("Button_lingqu_0");
    pass(0.3);
    look("factory-wait");
    EXPECT_EQ(alertText(), "是否花费20钻石立即清除领取冷却时间？");
    confirm();
    EXPECT_EQ(user().count(server::id::diamonds), diamonds - 20);
    EXPECT_EQ(cUserData::diamonds(), diamonds - 20);
    EXPECT_TRUE(isShown("Button_lingqu_01"));
    // Zero means that no wait is left. It is the client's copy that is checked, since the main
    // scene goes by it.
    EXPECT_EQ(cUserData::user().drink_recv_time, 0) << "the town marks its building";

    // The second collection takes the 10 that were left, after which there is nothing to offer and
    // the button is off.
    tapOn("Button_lingqu_01");
    EXPECT_EQ(text("Label_Lingqu_Value"), "0");
    EXPECT_FALSE(isAvailable("Button_lingqu_01"));
    tapOn("Button_close");
    pass(1);
    EXPECT_EQ(scene().name(), "MainScene");
    EXPECT_FALSE(isShown("Panel_drink_factory/Icon_Prompt_Point")) << "there is nothing to collect";
}

// How long it still lasts is told as seconds from the answer on, whatever lies over the scene then.
TEST_F(FactoryTest, WhoIsRobbedWhileHisFactoryIsOpenIsProtected)
{
    factory().set("current_goods_num", 90);
    open();
    EXPECT_EQ(text("AtlasLabel_cover_time"), "00:00:00");
    // Set behind the open scene's back. The client learns of it only from the reply to the
    // collection that follows.
    factory().set("protected_until", now() + 3600);
    tapOn("Button_lingqu_01");
    EXPECT_EQ(text("AtlasLabel_cover_time"), "01:00:00");

    // Leaves the question about the waiting time open, so that the next news arrives while a box
    // lies over the factory.
    tapOn("Button_lingqu_0");
    factory().set("protected_until", now() + 7200);
    // Doubt makes the client ask for everything anew, which brings the new protection without a
    // tap in the factory.
    raiseDoubt();
    pass(1);
    EXPECT_FALSE(isInDoubt());
    sleep(600);
    tapOn("Button_Sure"); // no
    pass(1);
    // 7200 seconds less the 600 slept and the two of passing frames are about 6598, or 01:49:58.
    // Counting from the closing of the box instead would give nearly two hours.
    EXPECT_THAT(text("AtlasLabel_cover_time"), testing::StartsWith("01:49:5"));
}

TEST_F(FactoryTest, MachinesAreUnlockedInTheirOrderAndImproved)
{
    factory().set("current_goods_num", 0);
    open();
    look("factory-empty");
    EXPECT_FALSE(isAvailable("Button_lingqu_01"));
    ASSERT_EQ(places().size(), 6u);
    // Places are counted from 1 as the player sees them, the list from 0.
    const auto isOffered = [](int place) {
        return places()[std::size_t(place) - 1]->get<Widget>("Image_Bottom_Background").visible();
    };
    // With two machines owned only the third place is for sale; the fourth has to wait until the
    // third is bought.
    EXPECT_TRUE(isOffered(3));
    EXPECT_FALSE(isOffered(4));
    EXPECT_EQ(places()[2]->get<Widget>("AtlasLabel_num").text(), "100");

    const int gold = user().count(server::id::gold);
    tapOn(*places()[0]->find<Widget>("Button_add"));
    EXPECT_EQ(places()[0]->get<Widget>("Label_Level").text(), "4");
    EXPECT_EQ(user().count(server::id::gold), gold - 18000);
    EXPECT_EQ(cUserData::user().gold, gold - 18000);

    // The screen still believes the stock to be 0. The reply to the improvement carries the 50,
    // and with it the button to collect comes alive.
    factory().set("current_goods_num", 50); // the machines have worked meanwhile
    tapOn(*places()[1]->find<Widget>("Button_add"));
    EXPECT_TRUE(isAvailable("Button_lingqu_01"));

    tapOn(*places()[2]->find<Widget>("Button_add_0"));
    pass(0.3);
    EXPECT_EQ(alertText(), "是否花费100钻石开启第3台设备？");
    confirm();
    EXPECT_EQ(factory()["machine_vec"].size(), 3u);
    EXPECT_TRUE(isOffered(4));

    // Six machines and a stock of 100 fill the factory, and each machine turns red. One drink
    // less, as tried below, must take the red away.
    setMachines(6, 20);
    factory().set("current_goods_num", 100);
    open();
    look("factory-full");
    ASSERT_EQ(places().size(), 6u);
    for (const auto& machine : places())
        EXPECT_TRUE(machine->get<Widget>("Image_Red_Background").visible());
    factory().set("current_goods_num", 99);
    // The record was changed directly on the server, so the scene has to be opened anew to show
    // it.
    open();
    EXPECT_FALSE(places()[0]->get<Widget>("Image_Red_Background").visible());
    // The server refuses to go beyond the highest level, and the label must stay at 20 rather than
    // count on.
    server.next({.fail = int(server::Refusal::machineLevelIsHighest)});
    tapOn(*places()[5]->find<Widget>("Button_add"));
    EXPECT_EQ(places()[5]->get<Widget>("Label_Level").text(), "20");
}

TEST_F(FactoryTest, AMachineWhoseAnswerWasLostIsShown)
{
    open();
    tapOn(*places()[2]->find<Widget>("Button_add_0"));
    // Set after the tap, which only asks. The cut thus falls on the purchase that the yes sends:
    // the server carries it out and the answer is lost.
    server.next({.cut = true});
    confirm();
    EXPECT_EQ(text("Mention_Text"), "连接超时 !\n");
    // Agreeing to the message leads the client to load the state again, so the third machine
    // appears and the fourth is the next on offer.
    confirm();
    EXPECT_EQ(factory()["machine_vec"].size(), 3u);
    EXPECT_EQ(cUserData::diamonds(), user().count(server::id::diamonds));
    tapOn(*places()[3]->find<Widget>("Button_add_0"));
    pass(0.3);
    EXPECT_EQ(alertText(), "是否花费200钻石开启第4台设备？");
}

// As when the answer to an earlier yes comes late.
TEST_F(FactoryTest, WhoSaysYesPaysWhatHeHasRead)
{
    constexpr int day = 86'400;
    open();
    tapOn(*places()[2]->find<Widget>("Button_add_0"));
    pass(0.3);
    // The third machine is now his on the server, while the question on the screen still names it
    // and its 100 diamonds.
    setMachines(3);
    sleep(day); // then all is told anew
    pass(1);
    const int diamonds = user().count(server::id::diamonds);
    // This yes was given to an offer that no longer stands, so nothing is paid and the question
    // comes back with the fourth machine and its price. Only the second yes costs the 200.
    confirm();
    EXPECT_EQ(user().count(server::id::diamonds), diamonds);
    EXPECT_EQ(alertText(), "是否花费200钻石开启第4台设备？");
    confirm();
    EXPECT_EQ(user().count(server::id::diamonds), diamonds - 200);
    EXPECT_EQ(factory()["machine_vec"].size(), 4U);
}

TEST_F(FactoryTest, ASearchFindsWhomToRobForHalfAMinute)
{
    // He starts out protected, so that the zero after the search shows that searching has ended
    // it.
    factory().set("protected_until", now() + 1000);
    openRobbing();
    look("robbing");
    EXPECT_FALSE(isShown("Panel_userinfo_01"));
    EXPECT_EQ(on(robbing, "AtlasLabel_zuanshi_num_0"), "5");
    // Two targets with different stocks; the second has no level and no strength, so the panel
    // must cope with missing fields.
    server.setReply("healthcenter.SearchTargetRes",
        {{"target_info_vec",
            Value::list({{{"user_info",
                              {{"user_id", "1000200003"}, {"user_name", "七个字的用户名"}, {"level", 100},
                                  {"fighting_capacity", 999999}, {"head", 100229}}},
                             {"goods_num", 30}},
                {{"user_info", {{"user_id", "1000200004"}, {"user_name", "夜训狂人"}, {"head", 199998}}},
                    {"goods_num", 10}}})}});
    tapOn(widget(std::string(robbing) + "/Button_lingqu_1"));
    sleep(1);
    look("robbing-found");
    EXPECT_EQ(text("Panel_userinfo_01/Label_username-01"), "七个字的用户名");
    EXPECT_EQ(scene().get<LoadingBar>("Panel_userinfo_01/9slice-Progress-Blue-01").percent(), 100);
    // Ten goods fill 40 percent of the bar. Measured against the first target's 30 it would be 33,
    // so the scale doesn't depend on who else was found.
    EXPECT_EQ(scene().get<LoadingBar>("Panel_userinfo_02/9slice-Progress-Blue-01").percent(), 40);
    EXPECT_FALSE(isShown("Panel_userinfo_03"));
    EXPECT_EQ(on(robbing, "AtlasLabel_cover_time"), "00:00:00") << "who searches gives up his protection";
    EXPECT_EQ(text("Opponent-Choose-Second-Number"), "29");

    tapOn("Panel_userinfo_01/MainInterface-HeadPortraits-Background-1");
    pass(0.3);
    look("robbing-looked-up");
    EXPECT_EQ(text("Snatch_Competitor_Information/Label_username"), "七个字的用户名");
    tapOn("Snatch_Competitor_Information/Close");

    // With the second slept before, these 29 make up the full 30, at which the targets and the
    // countdown vanish.
    sleep(29);
    EXPECT_FALSE(isShown("Panel_userinfo_01"));
    EXPECT_FALSE(isShown("Opponent-Choose-Second-Number"));
    // A refused search must leave the panel empty, though the earlier targets were there a moment
    // ago.
    server.next({.fail = 5});
    tapOn(widget(std::string(robbing) + "/Button_lingqu_1"));
    EXPECT_FALSE(isShown("Panel_userinfo_01")) << "those of the last search don't come back";
}

TEST_F(FactoryTest, TheWaitBetweenRobberiesHasItsPrice)
{
    // 602 seconds lie just above ten minutes, where clearing the wait costs 20. Four seconds later
    // 598 are left and it costs 15.
    factory().set("next_challenge_time", now() + 602);
    openRobbing();
    look("robbing-wait");
    const std::string box = std::string(robbing) + "/Panel_Fight/";
    // Sleeps first and reads then; with 0 it reads the price as it stands.
    const auto pricesAfter = [&](int seconds) {
        sleep(seconds);
        return text(box + "AtlasLabel_zuanshi_num");
    };
    EXPECT_EQ(pricesAfter(0), "20");
    EXPECT_EQ(pricesAfter(4), "15") << text(box + "AtlasLabel_wait_time");
    EXPECT_FALSE(isShown(std::string(robbing) + "/Button_lingqu_1"));
    tapOn(widget(box + "Button_lingqu"));
    pass(0.3);
    EXPECT_EQ(alertText(), "是否花费15钻石立即清除挑战冷却时间？");
    confirm();
    EXPECT_TRUE(isShown(std::string(robbing) + "/Button_lingqu_1"));
    EXPECT_EQ(factory()["next_challenge_time"], Value(0));
}

TEST_F(FactoryTest, ARobberyIsWatchedAndLeadsBack)
{
    Actions::ItemInfoReq();
    openRobbing();
    // Remembered so as to show later that the match was put on top and that coming back leaves no
    // extra scene behind.
    const int depth = stage::depth();
    tapOn(widget(std::string(robbing) + "/Button_lingqu_1"));
    pass(0.1);
    tapOn("Panel_userinfo_01/Button-Challenge-01");
    // The robbed drinks are already in the client's count when the match begins, not only after it
    // has been watched.
    EXPECT_EQ(kept::itemCount(403001), user().count(403001));
    ASSERT_TRUE(std::dynamic_pointer_cast<MatchScene>(stage::runningScene()));
    EXPECT_EQ(stage::depth(), depth + 1);
    // Waits at most 60 times half a second for the options to appear, then goes on; if they are
    // still missing, the lookup below fails.
    for (int tries = 0; tries < 60 && !scene().find<Widget>("ui-battle-options"); ++tries)
        pass(0.5);
    pass(6);
    scene().get<Widget>("ui-battle-options").tap();
    pass(3);
    look("robbing-result");
    scene().get<Widget>("Button_OK").tap();
    pass(2);
    EXPECT_EQ(scene().name(), "powerup_factory_layer");
    EXPECT_EQ(stage::depth(), depth) << "the old factory has gone";
    tapOn("Player_Power_Up/Button_lingqu_1");
    // The robbery has started the wait, so the panel with its countdown stands there in place of
    // the search.
    EXPECT_TRUE(isShown(std::string(robbing) + "/Panel_Fight"));

    tapOn(widget(std::string(robbing) + "/Button_recorde"));
    pass(0.1);
    look("robbing-remembered");
    tapOn("Button-Battle-Record");
    EXPECT_TRUE(std::dynamic_pointer_cast<MatchScene>(stage::runningScene())) << "he can watch it again";
    EXPECT_EQ(stage::depth(), depth + 1);
    pass(3);
    look("robbing-again");
}

TEST_F(FactoryTest, WhoIsFoundLateIsShownAllTheSame)
{
    openRobbing();
    // The robbing panel is closed before the targets arrive, as with a slow answer.
    tapOn(widget(std::string(robbing) + "/Equipment-Button-Close"));
    const Value found{{"user_info", {{"user_id", "1000200003"}, {"user_name", "a"}}}, {"goods_num", 30}};
    // Hands the reply straight to the screens without any request, with only the id, the name and
    // the goods in it.
    SceneManager::notifyUpdateUI("healthcenter.SearchTargetRes", {{"target_info_vec", Value::list({found})}});
    EXPECT_TRUE(isShown("Panel_userinfo_01"));
}

TEST_F(FactoryTest, PastRobberiesAreWatchedAgainAndAvenged)
{
    // Builds one entry as the server sends it; only the outcome and the right to revenge differ
    // between the cases.
    const auto record = [](bool won, bool canAvenge) {
        return Value{{"battle_record_info",
                         {{"win_flag", won}, {"user_name", "七个字的用户名"}, {"user_level", 100},
                             {"head_id", 100083}, {"begin_time", 1433900000}}},
            {"rob_num", 12}, {"avenge_flag", canAvenge}};
    };
    server.setReply("healthcenter.RobBattleRecordRes",
        {{"attack_record_vec", Value::list({record(true, true)})},
            {"defend_record_vec", Value::list({record(true, false), record(false, true)})}});
    open();
    tapOn("Player_Power_Up/Button_recorde");
    pass(0.1);
    look("rob-records");
    // A function rather than a list, because the rows are replaced when the other tab is chosen
    // and must be read afresh.
    const auto rows = [] { return scene().get<ScrollView>("ScrollView_6").children(); };
    const auto isSeen
        = [&](std::size_t row, const char* part) { return rows()[row]->get<Widget>(part).visible(); };
    ASSERT_EQ(rows().size(), 1u);
    // A won attack shows this node, whatever its name suggests.
    EXPECT_TRUE(isSeen(0, "Fail_Text_0"));
    EXPECT_TRUE(isSeen(0, "Battle_Text_03"));
    EXPECT_FALSE(isSeen(0, "Button_Revenge")) << "there is nothing to avenge";
    tapOn("Button_Defends");
    look("rob-defences");
    ASSERT_EQ(rows().size(), 2u);
    EXPECT_FALSE(isSeen(0, "Button_Revenge"));
    EXPECT_TRUE(isSeen(1, "Button_Revenge"));
    // The 12 are written with a minus here, since the second defence was lost.
    EXPECT_EQ(rows()[1]->get<Widget>("Battle_Text_03_0").text(), "-12");

    // The reply has the bottles but no battle to show, so a message comes up and the factory stays
    // on the screen.
    server.setReply("healthcenter.AvengeRes", {{"energy_bottle_num", 2}});
    // Called before the tap so that the list read afterwards ends with the request for revenge.
    server.requests();
    tapOn(*rows()[1]->find<Widget>("Button_Revenge"));
    pass(0.3);
    const auto requests = server.requests();
    ASSERT_FALSE(requests.empty());
    // The request names the row by its place in the list of defences, counted from 0.
    EXPECT_EQ(requests.back().fields, (Value{{"index", 1}}));
    EXPECT_EQ(text("Mention_Text"), "战报错误");
    EXPECT_EQ(scene().name(), "powerup_factory_layer");
}

TEST_F(FactoryTest, RobberiesOpenAtALevel)
{
    user().info().set("level", 9);
    // The level is lowered on the server, so the client has to ask for it before the factory opens
    // and decides by it.
    Actions::UserInfoReq();
    open();
    EXPECT_FALSE(isAvailable("Player_Power_Up/Button_recorde"));
    tapOn("Player_Power_Up/Button_lingqu_1");
    EXPECT_FALSE(isShown(std::string(robbing)));
}

TEST_F(FactoryTest, TheTutorialLeadsToTheDrinksAndOut)
{
    // The guide is put right at the chapter that opening the factory continues; from there it
    // moves on to the drinks by itself.
    GuideManager::state() = {.modeSection = mode::power_up};
    open();
    EXPECT_TRUE(GuideManager::isSection(mode::get_power));
    look("factory-guide");
    // The assistant's words have to be tapped away first, or they would take the taps that follow.
    stage::tap(stage::middle()); // the assistant has said it
    pass(0.5);
    tapOn("Button_close");
    EXPECT_EQ(scene().name(), "powerup_factory_layer") << "only the drinks can be tapped";
    tapOn("Button_lingqu_01");
    pass(0.5);
    look("factory-guide-out");
    EXPECT_TRUE(GuideManager::isSection(mode::sixth_finish));
    tapOn("Button_lingqu_1");
    EXPECT_FALSE(isShown(std::string(robbing))) << "nor anything but the way out";
    tapOn("Button_close");
    pass(1);
    EXPECT_EQ(scene().name(), "MainScene");
}

TEST_F(FactoryTest, TheTutorialLeadsToRobberies)
{
    GuideManager::state() = {.modeSection = mode::power_pvp};
    open();
    // This tap must do nothing: if it closed the factory, the button on the next line would be
    // gone.
    tapOn("Button_close");
    tapOn("Player_Power_Up/Button_lingqu_1");
    pass(0.5);
    look("robbing-guide");
    EXPECT_TRUE(isShown(std::string(robbing)));
    EXPECT_TRUE(GuideManager::isSection(mode::power_pvp_finish));
    stage::tap(stage::middle());
    // The last section is left by tapping the words away, after which no guide is active.
    pass(0.5);
    EXPECT_FALSE(GuideManager::isGuide()) << "the chapter ends here";
}

}
