// The Three-Kingdoms campaign, played against a game server on the loopback by a user who has beaten two of
// the three guardians of 柴桑.
#include "modes/sanguo/sanguo_scene.h"

#include "app/support.h"
#include "engine/texts/label.h"
#include "engine/widgets/scroll_view.h"
#include "foundation/data/global_data.h"
#include "foundation/data/sanguo_stages.h"
#include "protocol/mode_entries.h"
#include "tutorial/guide_manager.h"

namespace {

// The item a sweep uses up. Tests bring the user's stock to a wanted number through give(), which
// takes a difference.
constexpr int sweepTicket = 406014;

// Turns the number under which a stage is shown into the one the server uses. Tests name stages by
// the shown number throughout; stage() converts it when it builds a server record.
double wire(int shown)
{
    return sanguo_stages::convertStageIdToData(shown);
}

// Each test first writes user 1's state on the server, then calls open() to let the scene read it,
// and then taps widgets and compares labels with the server's counts. State written after open()
// stays unseen until the scene asks again, so the order matters.
class SanguoTest : public TownTest {
protected:
    SanguoTest()
    {
        // Ends the tutorial so that it doesn't steer the other tests; the test about it sets the
        // state anew in its body, which runs after this constructor.
        GuideManager::guideFinish();
        server.user("1")->today().set("sanguo_tokens_given", true);
        // No match is played: the entry is kept for comparison and no scene is returned. The
        // lambda captures this, so it must not be called once the fixture is gone.
        SceneManager::registerScene(scene_mode::battle, [this](const Value& entry, const Value&) {
            battle = entry;
            return nullptr;
        });
    }

    // Without a target the scene picks the city and guardian itself. Otherwise cityid takes the
    // shown number, not the server's, and heroIndex counts the guardians from 1.
    static void open(const Value& target = {})
    {
        sceneMainMenu::openSanGuoMap(target);
        pass(0.5);
    }

    // Replaces the whole list rather than adding to it, so 柴桑 has to be named again if it is still
    // needed. An empty list makes the user a beginner.
    void setStages(std::initializer_list<Value> stages) // on the server
    {
        (*server.user("1"))["pve"].set("sanguo_stages", Value::list(stages));
    }
    // A record as the server keeps it. Progress is the number of guardians beaten, up to 3 for a
    // city, while 1 means a stronghold is won; the difficulty ranks the cities when one is chosen
    // by default.
    static Value stage(int shown, int progress, int difficulty)
    {
        return {{"stage_id", wire(shown)}, {"stage_progress", progress}, {"stage_difficult", difficulty}};
    }

    static bool isShown(std::string_view name) { return stage::runningScene()->get<Widget>(name).visible(); }
    static Node& map()
    {
        return *stage::runningScene()->get<ScrollView>("SanGuo_Map_ScrollView").children().at(0);
    }
    // Markers exist for hidden stages too, which is why tests can ask whether one is visible. The
    // result of child() is dereferenced unchecked, so the number must be one the map has.
    static Node& marker(int shown) { return *map().child(shown); }
    // Searches the tree depth first for a label with exactly this text, whether or not it is
    // visible. The default argument is evaluated at each call, so it is the scene running at that
    // moment.
    static bool says(std::string_view text, const Node& node = *stage::runningScene())
    {
        if (const auto* const label = dynamic_cast<const Label*>(&node); label && label->text() == text)
            return true;
        return std::ranges::any_of(node.children(), [&](const auto& child) { return says(text, *child); });
    }

    // The agreeing button is reached by its position, as the last child of the node that holds
    // Button_Sure. The first wait lets the alert appear, the second lets the answer take effect.
    void confirm() // in an alert that asks
    {
        pass(0.5);
        tapOn(*stage::runningScene()->get<Widget>("Button_Sure").parent()->children().back());
        pass(0.5);
    }

    Value battle; // what the match was entered with
};

TEST_F(SanguoTest, TheMapShowsWhatLiesNextToVictories)
{
    // A stronghold's number joins those of the two cities it lies between: 10161019 is between
    // 1016 and 1019. With two guardians of 1016 beaten both its strongholds are revealed, but not
    // yet the cities beyond.
    open();
    look("sanguo");
    EXPECT_EQ(text("Label_tarvens"), "柴桑 周瑜");
    EXPECT_TRUE(marker(1016).visible());
    EXPECT_TRUE(marker(10131016).visible());
    EXPECT_TRUE(marker(10161019).visible());
    EXPECT_FALSE(marker(1013).visible()) << "behind a stronghold that holds out";
    // One star for each guardian beaten: two are, so the second star shows and the third doesn't.
    EXPECT_TRUE(marker(1016).get<Widget>("SanGuo-Evaluate-Star-02").visible());
    EXPECT_FALSE(marker(1016).get<Widget>("SanGuo-Evaluate-Star-03").visible());
    EXPECT_FALSE(marker(10131016).get<Widget>("Image_43").visible());
    // A cloud is named after its city with a 1 appended, so 10161 covers 1016 and 10131 covers
    // 1013.
    EXPECT_FALSE(map().get<Node>("10161").visible()) << "the clouds have parted";
    EXPECT_TRUE(map().get<Node>("10131").visible());
}

TEST_F(SanguoTest, TheMapCanBeDraggedFromAMarker)
{
    open();
    const auto& view = stage::runningScene()->get<ScrollView>("SanGuo_Map_ScrollView");
    // Starts inside a marker, so the same touch could be taken for a tap. It has to scroll the map
    // and leave the chosen stage alone.
    const Vec2 before = view.innerPosition(), from = marker(10161019).screenPoint({45, 50});
    drag(from, from - Vec2{60, 0});
    EXPECT_LT(view.innerPosition().x, before.x);
    EXPECT_EQ(text("Label_tarvens"), "柴桑 周瑜");
    // Tapping the picture of the chosen stage brings the map back to it; the second that follows
    // is for the scrolling.
    tapOn("Sanguo_Image");
    pass(1);
    EXPECT_EQ(view.innerPosition().x, before.x);
}

TEST_F(SanguoTest, ABeginnerStartsAtHisClubsFirstCity)
{
    setStages({});
    open();
    look("sanguo-first");
    EXPECT_EQ(text("Label_tarvens"), "柴桑 黄盖");
    // Compared with the table instead of a fixed number, so that a change of the balance doesn't
    // break the test.
    EXPECT_EQ(text("Label_power_number"), global_data::pve_sanguo_stage_config[4]["CPU"].text());
    EXPECT_EQ(text("Label_challenge_number_0"), "3/3");
    EXPECT_FALSE(isShown("Button_blue_x3"));
    int shown = 0;
    // Only children with a positive tag are markers; the map holds other nodes, such as the
    // clouds, which must not be counted.
    for (const auto& node : map().children())
        shown += node->tag() > 0 && node->visible();
    EXPECT_EQ(shown, 1);
    // The second guardian can't be chosen before the first is beaten, so the tap changes nothing.
    tapOn("Equipment_Icon_02");
    EXPECT_EQ(text("Label_tarvens"), "柴桑 黄盖") << "out of turn";
}

TEST_F(SanguoTest, RevealedStages)
{
    // Lists the revealed stages, with a question mark after those that are revealed but still
    // locked. No scene is needed, since the rules are called directly.
    const auto ids = [](const Value& stages) {
        std::vector<std::string> all;
        for (const auto& [id, record] : sanguo::allUnlockedStages(stages).byId.fields())
            all.push_back(std::string(id) + (record["bUnlocked"].truth() ? "" : "?"));
        return all;
    };
    using testing::ElementsAre;
    EXPECT_THAT(ids(Value::list({stage(1001, 0, 1)})), ElementsAre("1001"));
    // One victory in 1018 reveals the stronghold towards 1017. Its number begins with 1017
    // although the victory was in 1018; joined the other way round it would name no marker.
    EXPECT_THAT(ids(Value::list({stage(1018, 1, 1)})), ElementsAre("1018", "10171018?"))
        << "the smaller city first";
    EXPECT_THAT(ids(Value::list({stage(10011005, 0, 1), stage(1001, 0, 1)})), ElementsAre("1001"))
        << "nobody has been beaten beside the stronghold";
    // A won stronghold reveals the cities at both ends. Neither has a record of its own, so both
    // are locked, and the stronghold itself is left out.
    EXPECT_THAT(ids(Value::list({stage(10011005, 1, 1)})), ElementsAre("1001?", "1005?"));

    const Value told = Value::list({stage(1001, 3, 4), stage(1005, 1, 7), stage(10011005, 1, 9)});
    const sanguo::Revealed revealed = sanguo::allUnlockedStages(told);
    // Here at(1) is the first element. Values share their data, so sorting or converting numbers
    // in place would alter the list the client keeps.
    EXPECT_EQ(told.at(1), stage(1001, 3, 4)) << "what is kept stays as the server has told it";
    // The stronghold has the highest difficulty, 9, but is passed over; of the cities, 1005 with 7
    // goes before 1001 with 4.
    EXPECT_EQ(sanguo::defaultStage(revealed.list), "1005") << "the hardest city";
}

TEST_F(SanguoTest, StrongholdsAreFoughtOnce)
{
    open();
    tapOn(marker(10161019));
    look("sanguo-stronghold");
    EXPECT_EQ(text("Label_tarvens"), "夏口水寨");
    EXPECT_EQ(text("Label_challenge_number_0"), "1/1");
    EXPECT_FALSE(isShown("Figure_Property_Background"));
    tapOn("Button_challenge");
    pass(0.5);
    tapOn("Button_startGame");
    // The stage is entered under its shown number, as text. A stronghold has no choice of
    // guardians, so the index is 1.
    EXPECT_EQ(battle,
        (Value{{"match", 2}, {"stage", "10161019"}, {"club_id", 2100}, {"select_general_index", 1},
            {"hadWon", false}}));

    // The stronghold is won, was chosen last and has the higher difficulty, 2 against 1. The map
    // must still open at the city, since a won stronghold can't be fought again.
    setStages({stage(1016, 3, 1), stage(10161019, 1, 2)});
    open();
    EXPECT_EQ(text("Label_tarvens"), "柴桑 周瑜") << "not where he was";
    tapOn(marker(10161019));
    EXPECT_TRUE(says("据点不能反复攻打"));
    EXPECT_EQ(text("Label_tarvens"), "柴桑 周瑜");
}

TEST_F(SanguoTest, GuardiansAreFoughtInTurn)
{
    open();
    tapOn("Equipment_Icon_01");
    EXPECT_EQ(text("Label_tarvens"), "柴桑 黄盖");
    // Opened without a target, the scene would choose 周瑜, the next to be beaten; it shows 黄盖
    // because the last choice outlives the scene.
    open();
    EXPECT_EQ(text("Label_tarvens"), "柴桑 黄盖") << "remembered";
    tapOn("Button_challenge");
    pass(0.5);
    // Stops the test here if the button is missing, because the tap below needs it.
    ASSERT_TRUE(stage::runningScene()->findNode("Button_startGame"));
    tapOn("Button_startGame");
    EXPECT_EQ(battle,
        (Value{{"match", 2}, {"stage", "1016"}, {"club_id", 2018}, {"select_general_index", 1},
            {"hadWon", true}}));
    EXPECT_EQ(cUserData::user().action_point, 1);

    // Nothing near 1001 has been won. The requested second guardian gives way to the first, his
    // power is left blank and there is nothing to challenge.
    open({{"cityid", 1001}, {"heroIndex", 2}});
    look("sanguo-hidden");
    EXPECT_EQ(text("Label_tarvens"), "北平 文丑") << "not revealed: the first one";
    EXPECT_EQ(text("Label_power_number"), "");
    EXPECT_FALSE(isShown("Button_challenge"));
}

TEST_F(SanguoTest, CitiesBehindStrongholdsAreUnlockedForPrestige)
{
    setStages({stage(1016, 3, 1), stage(10161019, 1, 2), stage(10131016, 1, 1)});
    const int prestige = server.user("1")->count(server::id::prestige);
    open({{"cityid", 1019}, {"heroIndex", 1}});
    look("sanguo-locked");
    tapOn("Button_challenge");
    pass(0.5);
    look("sanguo-unlock");
    // The first attempt is refused by the server. The second Button_Sure closes the error, the
    // prestige must be untouched, and the same button must work again without reopening the map.
    server.next({.fail = 1});
    confirm();
    tapOn("Button_Sure");
    EXPECT_EQ(server.user("1")->count(server::id::prestige), prestige);
    tapOn("Button_challenge");
    confirm();
    EXPECT_EQ(text("Mention_Text"), "城池解锁成功，三位武将正在热身");
    tapOn("Button_Sure");
    EXPECT_EQ(text("Label_83"), std::to_string(prestige - 65));

    open({{"cityid", 1013}, {"heroIndex", 1}});
    tapOn("Button_challenge");
    confirm();
    tapOn("Button_Sure");
    // The first city unlocked costs 65 and the second 84, so 149 are gone in all. The price
    // follows the count of unlocked cities.
    EXPECT_EQ(text("Label_83"), std::to_string(prestige - 65 - 84)) << "each costs more than the one before";
    tapOn("Button_challenge");
    pass(0.5);
    EXPECT_TRUE(stage::runningScene()->findNode("Button_startGame"));
}

TEST_F(SanguoTest, MoreTriesCostDiamonds)
{
    // One decimal digit for each guardian, the first one's leading: 130 is one battle with the
    // first and three with the second. Hence 0/3 for the second and 2/3 for the first.
    server.user("1")->today().set("sanguo_battles", {{"1016", 130}});
    open({{"cityid", 1016}, {"heroIndex", 2}});
    EXPECT_EQ(text("Label_challenge_number_0"), "0/3");
    EXPECT_EQ(text("Label_challenge"), "购买次数");
    const int diamonds = server.user("1")->count(server::id::diamonds);
    tapOn("Button_challenge");
    confirm();
    EXPECT_EQ(text("Mention_Text"), "购买成功");
    tapOn("Button_Sure");
    EXPECT_EQ(text("Label_challenge_number_0"), "3/3");
    EXPECT_EQ(server.user("1")->count(server::id::diamonds), diamonds - 20);
    tapOn("Equipment_Icon_01");
    EXPECT_EQ(text("Label_challenge_number_0"), "2/3") << "another guardian's are as they were";

    // Uses up the tries again on the server, while the purchase made above still counts for the
    // day.
    server.user("1")->today().set("sanguo_battles", {{"1016", 130}});
    open({{"cityid", 1016}, {"heroIndex", 2}});
    tapOn("Button_challenge");
    // Empties the log of requests; otherwise the loop below would find the purchase made earlier.
    server.requests();
    confirm();
    for (const auto& request : server.requests())
        EXPECT_NE(request.name, "pve.BuyStageBattleCntReq") << "his VIP level allows one a day";
}

TEST_F(SanguoTest, WithoutTokensOnlyTokensAreOffered)
{
    server.user("1")->info().set("sanguo_token", 0);
    setStages({stage(1016, 3, 1), stage(10161019, 1, 2)});
    open({{"cityid", 1019}, {"heroIndex", 1}});
    EXPECT_EQ(text("Label_sanguo_token"), "0/12");
    // The city is still locked, but the lack of tokens comes first: the offer is for tokens, not
    // for unlocking.
    tapOn("Button_challenge");
    pass(0.5);
    look("sanguo-tokens");
    confirm();
    EXPECT_EQ(text("Label_sanguo_token"), "4/12");
    EXPECT_EQ(server.user("1")->count(server::id::cityTokens), 4);
    EXPECT_EQ(cUserData::user().st_buy_cnt, 1);
    // Sets the client's own count to reach the limits without buying. At 3 a higher VIP level
    // would allow more; at 12 he is told to come back tomorrow.
    cUserData::user().st_buy_cnt = 3;
    tapOn("Sanguo_Tili_Plus");
    EXPECT_TRUE(says("当天次数购买完毕,请提升VIP等级"));
    cUserData::user().st_buy_cnt = 12;
    tapOn("Sanguo_Tili_Plus");
    EXPECT_TRUE(says("当天次数已购买完毕,土豪请明天再来吧"));
}

TEST_F(SanguoTest, ASweepUsesTriesTokensAndTickets)
{
    {
        const auto user = server.user("1");
        // Values refer to shared data, so setting a field through a const reference still changes
        // the role on the server.
        for (const Value& role : user->list("role", "role_info_vec"))
            role.set("energy", 200);
        user->info().set("sanguo_token", 2);
        user->give(sweepTicket, 1 - user->count(sweepTicket));
    }
    setStages({stage(1016, 3, 1)});
    open({{"cityid", 1016}, {"heroIndex", 2}});
    look("sanguo-won");
    EXPECT_EQ(text("Label_Count"), "3");
    EXPECT_EQ(text("Label_100"), "1");
    tapOn("Button_blue_x3");
    confirm(); // a ticket is missing
    pass(3);
    look("sanguo-sweep");
    tapOn("Equipment_Button_Close");
    // Three tries are left but only two tokens, so two sweeps are made: 3 - 2 leaves 1/3, and the
    // tokens fall to 0. Two tickets are needed, the one he had and the one just bought.
    EXPECT_EQ(text("Label_challenge_number_0"), "1/3");
    EXPECT_EQ(text("Label_sanguo_token"), "0/12");
    EXPECT_EQ(text("Label_100"), "0");
    EXPECT_EQ(text("Label_83"), std::to_string(server.user("1")->count(server::id::prestige)));
    // Until now the labels showed the client's own reckoning; opening again compares it with the
    // server's.
    open();
    EXPECT_EQ(text("Label_challenge_number_0"), "1/3") << "so says the server";
    EXPECT_EQ(text("Label_sanguo_token"), "0/12");
}

TEST_F(SanguoTest, TheWholeEmpire)
{
    const Value all = Value::list();
    // The difficulty is the length of the list so far plus one, so each city gets its own rank: 1,
    // 2, 3 and so on.
    for (const auto& [id, row] : global_data::pve_sanguo_stage.fields())
        all.push(stage(Value(id).integer(), 3, int(all.size()) + 1));
    for (const auto& [id, row] : global_data::sanguo_prestige_name.fields())
        all.push(stage(Value(id).integer(), 1, 60));
    (*server.user("1"))["pve"].set("sanguo_stages", all);
    server.user("1")->give(server::id::prestige, 9999999 - server.user("1")->count(server::id::prestige));
    server.user("1")->give(sweepTicket, 9999 - server.user("1")->count(sweepTicket));
    open({{"cityid", 1012}, {"heroIndex", 3}});
    look("sanguo-all");
    // Works on a copy, because the list itself now belongs to the server's user.
    for (const auto& [id, record] : sanguo::allUnlockedStages(all.copy()).byId.fields())
        EXPECT_TRUE(marker(Value(id).integer()).visible()) << id;
    // Near an edge the map can't be scrolled far enough to centre a city, so it is enough that the
    // marker lies within the visible area.
    for (const int id : {1001, 1004, 1015, 1018}) { // in the corners
        open({{"cityid", id}, {"heroIndex", 1}});
        const auto& place = marker(id);
        EXPECT_TRUE(stage::runningScene()
                        ->get<ScrollView>("SanGuo_Map_ScrollView")
                        .visibleArea()
                        .contains(place.screenPoint({45, 50})))
            << id;
    }
}

TEST_F(SanguoTest, TheTutorialLeadsToTheMatch)
{
    // Has to be set before the scene opens, as opening it is what moves the tutorial on to the
    // battle section.
    GuideManager::state() = {.modeSection = GuideManager::mode::sanguo};
    open();
    EXPECT_TRUE(GuideManager::isSection(GuideManager::mode::sanguo_battle));
    tapOn("Equipment-Button-Close");
    tapOn("Button_challenge");
    EXPECT_TRUE(stage::runningScene()->findNode("Button_startGame"));
}

TEST_F(SanguoTest, TheStrategistsBattles)
{
    open();
    stage::runningScene()->get<Widget>("Button_Battle").tap(); // it is hidden
    pass(0.2);
    look("sanguo-battles");
    EXPECT_EQ(stage::runningScene()->get<ScrollView>("SanGuo_ScrollView").children().size(), 10u);
}

}
