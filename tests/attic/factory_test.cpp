// The first drink factory, and the draft of a popup that gives energy.
#include "growth/support.h"
#include "protocol/actions/user.h"

using testing::HasSubstr;

namespace {

// Shows the old factory's layers against the test server, whose factory, machines and answers are
// set before a layer opens. From the main layer the way leads to the search, then to the choice of
// an opponent and on to the lineup; the records and the energy draft are opened by themselves.
// Failed answers have a place here too: a layer must then close or show itself empty.
class OldFactoryTest : public FactoryTest { };

TEST_F(OldFactoryTest, ItStillWorks)
{
    setMachines(2, 3);
    factory().set("current_goods_num", 250);
    // Just over a minute ahead, so that the price for taking the drinks early passes a step during
    // the test. The label keeps its 100 until the first second has gone; then it shows 4 with
    // about 63 seconds left, and 2 once no more than a minute remains.
    factory().set("next_receive_time", now() + 64);
    Actions::ServerTimeReq();
    SceneManager::addLayerClass("PlayerPowerUpMainLayer");
    pass(0.1);
    look("old-factory");
    EXPECT_EQ(text("AtlasLabel_ys_num"), "100") << "no more than there is room for";
    EXPECT_EQ(text("AtlasLabel_zuanshi_num"), "100");
    EXPECT_EQ(places().size(), 6u);
    pass(1.05);
    EXPECT_EQ(text("AtlasLabel_zuanshi_num"), "4");
    pass(3);
    EXPECT_EQ(text("AtlasLabel_zuanshi_num"), "2");
    const int diamonds = user().count(server::id::diamonds), drinks = user().count(403001);
    tapOn("Button_lingqu");
    pass(0.1);
    // The waiting time isn't over, so the drinks are paid for with diamonds.
    EXPECT_LT(user().count(server::id::diamonds), diamonds);
    EXPECT_EQ(user().count(403001), drinks + 40);
    EXPECT_EQ(text("player_power_up/AtlasLabel_zuanshi_num"), "100");
    // The fifth place is tapped, but the new machine appears in the third: machines fill the
    // places in the order of machine_vec, without gaps. A free place carries Button_add_0, a taken
    // one Button_add, which raises the machine, here from 3 to 4.
    tapOn(*places()[4]->find<Widget>("Button_add_0"));
    pass(0.1);
    EXPECT_EQ(factory()["machine_vec"].size(), 3u);
    EXPECT_TRUE(places()[2]->find<Widget>("Button_add"));
    tapOn(*places()[1]->find<Widget>("Button_add"));
    pass(0.1);
    EXPECT_EQ(places()[1]->get<Widget>("AtlasLabel_level").text(), "4");

    tapOn("Button_rugu");
    pass(0.1);
    look("old-search");
    tapOn("Button_Gold_Search");
    pass(0.1);
    look("old-choice");
    EXPECT_THAT(text("Label_salary_01"), HasSubstr("战力 : "));
    EXPECT_NE(text("Label_username_03"), "暂无对手");
    tapOn("Button_Challenge_02");
    pass(0.3);
    EXPECT_TRUE(scene().findNode("Team_Main")) << "first he sees his lineup";
}

TEST_F(OldFactoryTest, ASearchClosesWhateverComesOfIt)
{
    SceneManager::openLayer("SnatchOpponentSearchLayer");
    // The search fails, and its layer has to go away all the same, after a single search request.
    server.next({.fail = 5});
    server.next({.fail = 5});
    server.requests();
    tapOn("Button_Gold_Search");
    EXPECT_EQ(asked("healthcenter.SearchTargetReq"), 1u);
    EXPECT_FALSE(scene().findNode("snatch_opponent_search"));
}

TEST_F(OldFactoryTest, AChoiceIsOfferedForTenSeconds)
{
    const Value opponent{{"user_id", "1000200003"}, {"user_name", "a"}, {"fighting_capacity", 12345}};
    // Opponents come in two shapes, bare or wrapped in user_info, and both must be read alike. The
    // list has two, so the third place says that there is nobody and its button can't be used.
    SceneManager::openLayer("SnatchOpponentChooseLayer", Value::list({opponent, {{"user_info", opponent}}}));
    look("old-choice-of-two");
    EXPECT_EQ(text("Label_salary_01"), "战力 : 12345");
    EXPECT_EQ(text("Label_salary_02"), "战力 : 12345");
    EXPECT_EQ(text("Label_username_03"), "暂无对手");
    EXPECT_FALSE(isAvailable("Button_Challenge_03"));
    // Half a second is left and is shown as 1, so the number is rounded up. The next second passes
    // the end of the ten, and the layer closes by itself.
    pass(9.5);
    EXPECT_EQ(text("Opponent_Choose_Second_Number"), "1");
    pass(1);
    EXPECT_FALSE(scene().findNode("snatch_opponent_choose"));
}

TEST_F(OldFactoryTest, WithoutAnAnswerItIsEmpty)
{
    server.next({.fail = 5});
    SceneManager::addLayerClass("PlayerPowerUpMainLayer");
    // Three labels joined to be compared at once; the layer must fill them without any factory
    // data.
    EXPECT_EQ(text("AtlasLabel_str_level") + text("Label_most_num") + text("AtlasLabel_zuanshi_num"), "010");
    EXPECT_EQ(places().size(), 6u);
    EXPECT_TRUE(places()[0]->find<Widget>("Button_add_0"));
}

TEST_F(OldFactoryTest, RecordsShowWhatWasLost)
{
    // Both kinds of record carry rob_num, but the number is shown just where win_flag is false,
    // since only a lost defence cost something.
    const auto record = [this](bool won, double minutesAgo) {
        return Value{{"battle_record_info",
                         {{"win_flag", won}, {"user_name", "a"}, {"begin_time", now() - minutesAgo * 60}}},
            {"rob_num", 3}};
    };
    // Times are in hours with one decimal, cut and not rounded: 90 minutes are 1.5, and 119 are
    // 1.98, shown as 1.9.
    const Value defences = Value::list({record(false, 90), record(true, 119)});
    while (defences.size() < 7)
        defences.push(record(true, 0));
    server.setReply("healthcenter.RobBattleRecordRes",
        {{"attack_record_vec", Value::list()}, {"defend_record_vec", defences}});
    // The layer is opened twice, because rows added to those of the first time would make 14.
    for (int again = 0; again < 2; ++again) {
        SceneManager::addLayerClass("PlayerPowerUpRecord");
        const auto rows = scene().get<ScrollView>("ScrollView_record").children();
        ASSERT_EQ(rows.size(), 7u) << "they don't add up";
        EXPECT_EQ(rows[0]->get<Widget>("AtlasLabel_num").text(), "3");
        EXPECT_EQ(rows[0]->get<Widget>("Label_time").text(), "1.5");
        EXPECT_FALSE(rows[1]->findNode("AtlasLabel_num"));
        EXPECT_EQ(rows[1]->get<Widget>("Label_time").text(), "1.9");
    }
    look("old-records");
    tapOn("Button_jingong");
    EXPECT_TRUE(scene().get<ScrollView>("ScrollView_record").children().empty());
}

TEST_F(OldFactoryTest, TheDraftForEnergyCountsTaps)
{
    int closed = 0;
    SceneManager::openLayer("PlayerCenterTiliRecover", {}, [&](const Value&) { ++closed; });
    pass(0.1);
    const auto rows = scene().get<ScrollView>("ScrollView_items").children();
    ASSERT_EQ(rows.size(), 5u);
    tapOn(rows[0]->get<Widget>("Button_item_bg"));
    tapOn(rows[0]->get<Widget>("Button_item_bg"));
    look("energy-draft");
    // Taps are counted by row: two on the first leave the second at 0.
    EXPECT_EQ(rows[0]->get<Widget>("AtlasLabel_up_num").text(), "2");
    EXPECT_EQ(rows[1]->get<Widget>("AtlasLabel_up_num").text(), "0");
    tapOn("player_center_tili_recover/Button_close");
    EXPECT_EQ(closed, 1);
    EXPECT_FALSE(scene().findNode("player_center_tili_recover"));
}

}
