// How screens are changed, which requests come first, who hears of news, and what is remembered of replies.
#include "foundation/scenes/renewal.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/mylib.h"
#include "foundation/user/told_anew.h"

#include "foundation/support.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Drives SceneManager through changes of screens and checks which requests go out, which scene
// runs afterwards, who hears news and what is kept of replies. The fixture registers a TestScene
// for modes 1 to 26 and a TestLayer under its class name, and both write what they are told into
// this one list, so its order shows who was told first. The list outlives a single test, so the
// fixture's constructor empties it.
std::vector<std::string> heard; // by all screens, in order

// Stands in for a real screen. After noting an event it runs onNews, with which a test can throw,
// read kept data or change the scene in the middle of a round of news.
class TestScene : public BasicScene {
public:
    explicit TestScene(std::string_view name, const Value& first = {})
        : BasicScene(name)
        , given(first)
    {
    }
    void updateUI(std::string_view event, const Value&) override
    {
        // Noted before onNews runs, so the entry is there even when onNews throws.
        heard.push_back(name() + " " + std::string(event));
        if (onNews)
            onNews();
    }
    void updateTime() override { heard.push_back(name() + " tick"); }

    // What the factory got as its first value, for checks that arguments reach the new screen.
    Value given;
    std::function<void()> onNews;
};

class TestLayer : public BasicLayer {
public:
    void updateUI(std::string_view event, const Value&) override
    {
        heard.push_back("layer " + std::string(event));
    }
    void updateTime() override { heard.push_back("layer tick"); }
};

struct SceneManagerTest : GameTest {
    SceneManagerTest()
    {
        heard.clear();
        // Scenes are named by their mode number, which is what running() gives back: "9" for
        // equip, "3" for main, "14" for login. The match alone has a name in words.
        for (int mode = 1; mode <= 26; ++mode)
            SceneManager::registerScene(scene_mode(mode), [mode](const Value& first, const Value&) {
                const bool match = scene_mode(mode) == scene_mode::battle;
                return std::make_shared<TestScene>(match ? "sceneGame" : std::to_string(mode), first);
            });
        SceneManager::registerLayer<TestLayer>("TestLayer");
    }

    static std::string running() { return stage::runningScene()->name(); }

    // Looks just at the direct children of the running scene, so an alert that stayed behind on a
    // scene left earlier doesn't count.
    static std::vector<std::string> alerts()
    {
        std::vector<std::string> texts;
        for (const auto& child : stage::runningScene()->children())
            if (const auto* const text = child->find<TextLabel>("Mention_Text"))
                texts.push_back(text->text());
        return texts;
    }
};

// What each entry into the town asks for, in this order. The request for notices comes before
// these, but only while no notices are kept.
const std::vector<std::string> townRequests{"user.UserInfoReq", "module.UserModuleInfoReq",
    "activity.ActivityInfoReq", "task.RewardTaskInfoReq", "server_time.ServerTimeReq"};

}

TEST_F(SceneManagerTest, AsksForWhatAScreenNeedsUntilARequestFails)
{
    SceneManager::tranforScene(scene_mode::equip);
    SceneManager::addLayerClass("TestLayer");
    // The third request fails, so the four after it are never sent and scene 9 keeps running with
    // its layer.
    refused = {"team.TeamInfoReq"};
    SceneManager::tranforScene(scene_mode::player_cover);
    EXPECT_THAT(requests, ElementsAre("role.RoleInfoReq", "skill.SkillInfoReq", "team.TeamInfoReq"));
    EXPECT_EQ(running(), "9");
    SceneManager::notifyUpdateUI("news");
    EXPECT_THAT(heard, ElementsAre("9 news", "layer news")) << "it is still there, and so can be closed";

    requests.clear();
    refused.clear();
    // A second try starts from the beginning: the two requests that had succeeded are sent again
    // as well.
    SceneManager::tranforScene(scene_mode::player_cover);
    EXPECT_THAT(requests,
        ElementsAre("role.RoleInfoReq", "skill.SkillInfoReq", "team.TeamInfoReq", "item.ItemInfoReq",
            "user.GetEastWestMvpInfoReq", "equip.EquipInfoReq", "item.PracticeInfoReq"));
    EXPECT_EQ(running(), "2");
    // The layer belonged to scene 9 and went with it, which leaves the weak pointer empty.
    EXPECT_FALSE(SceneManager::state().cur_layer.lock());
}

TEST_F(SceneManagerTest, TownNeedsNoticesOnceAndAllTheRest)
{
    SceneManager::tranforScene(scene_mode::main);
    std::vector<std::string> all = townRequests;
    all.insert(all.begin(), "notify.GetNoticeListReq");
    EXPECT_EQ(requests, all);
    EXPECT_EQ(running(), "3");
    EXPECT_TRUE(stage::depth() == 1);

    requests.clear();
    // An empty record is enough to count as kept notices, so the next entry doesn't ask for them.
    SceneManager::keepData("GetNoticeListRes", Value::record());
    SceneManager::tranforScene(scene_mode::main);
    EXPECT_EQ(requests, townRequests);

    // Keeping a none value takes the notices away again, and the request for them comes back.
    SceneManager::keepData("GetNoticeListRes", {});
    requests.clear();
    refused = {"notify.GetNoticeListReq"};
    SceneManager::tranforScene(scene_mode::main);
    EXPECT_EQ(requests, all) << "the others are asked for even so";
    // Unlike other screens, a town that can't be entered doesn't leave the user where he was but
    // leads to the login.
    EXPECT_EQ(running(), "14");
    stage::frame();
    EXPECT_FALSE(stage::fading());
    // The entry that failed is counted, too.
    EXPECT_EQ(SceneManager::state().ENTER_MAIIN_TIMES, 3);
}

TEST_F(SceneManagerTest, OnlyWhatKeepsTheUserFromTheTownIsStillToldAtTheLogin)
{
    SceneManager::tranforScene(scene_mode::equip);
    // This alert lies on the equip scene. It has to vanish with that scene, and its action must
    // not run on the way.
    mylib::showAlert("卖掉它?", [] { FAIL() << "the screen that asked has gone"; });
    // Every request fails, and one of them raises an alert while the equip scene is still running.
    // That alert has to be carried over to the login, or the user wouldn't learn why he is there.
    SceneManager::hooks().send = [](std::string_view request, const Value&) {
        if (request == "user.UserInfoReq")
            mylib::showAlert("连接超时 !");
        return false;
    };
    SceneManager::tranforScene(scene_mode::main);
    EXPECT_EQ(running(), "14");
    EXPECT_THAT(alerts(), ElementsAre("连接超时 !"));
}

TEST_F(SceneManagerTest, AScreenThatCantBeMadeLeavesAWayOn)
{
    mylib::install(); // whose alert for errors must not come on top
    const std::string shut = "这个界面打不开，\n请稍后再试。";
    const auto broken = [](const Value&, const Value&) -> std::shared_ptr<BasicScene> {
        throw std::runtime_error("There is no layout Town.json");
    };
    SceneManager::tranforScene(scene_mode::login);
    SceneManager::registerScene(scene_mode::equip, broken);
    // The factory throws, so the login is running afterwards, with an alert that tells why the
    // screen didn't open.
    SceneManager::tranforScene(scene_mode::equip);
    frames(2);
    EXPECT_EQ(running(), "14");
    EXPECT_THAT(alerts(), ElementsAre(shut));

    // Both logins are named "14", so only the pointers tell them apart. Holding this one also
    // keeps its address from being used again for the new scene.
    const std::shared_ptr<Scene> covered = stage::runningScene(); // by a loader
    SceneManager::registerScene(scene_mode::main, broken);
    SceneManager::tranforScene(scene_mode::main);
    frames(2);
    EXPECT_EQ(running(), "14");
    EXPECT_NE(stage::runningScene(), covered);
    EXPECT_THAT(alerts(), ElementsAre(shut));

    // Now the login, on which the other failures fell back, can't be made either. What remains is
    // an alert whose button closes the game.
    SceneManager::registerScene(scene_mode::login, broken);
    SceneManager::tranforScene(scene_mode::login);
    pass(0.5);
    EXPECT_THAT(alerts(), ElementsAre("游戏文件损坏，\n请重新安装。"));
    tapOn("Button_Sure");
    EXPECT_TRUE(stage::closing());
    // One entry for each failed scene, in the order of the attempts. The exchange also empties the
    // list.
    EXPECT_THAT(std::exchange(errors, {}),
        ElementsAre("scene 9: There is no layout Town.json", "scene 3: There is no layout Town.json",
            "scene 14: There is no layout Town.json"));
}

TEST_F(SceneManagerTest, TellsTheChannelOnceWhoPlaysWhere)
{
    bridge::settings().loginChannel = "2324";
    bridge::record(true);
    cUserData::user().user_name = "小林";
    // The id is eight raw bytes, highest first: 00 00 00 00 00 01 e2 40 is told as
    // "000000000001e240". The length has to be given, because the string would otherwise end at
    // the first zero byte.
    SceneManager::keepData(
        "UserInfoRes", {{"user_info", {{"user_id", std::string("\0\0\0\0\0\1\xe2\x40", 8)}}}});
    SceneManager::tranforScene(scene_mode::main);
    // The second entry must not tell the channel again: the list below has a single element.
    SceneManager::tranforScene(scene_mode::main);
    std::vector<std::string> told;
    for (const bridge::Call& call : bridge::calls())
        if (call.method == "setExtData")
            told.push_back(call.arguments.at(1).text());
    EXPECT_THAT(told, ElementsAre("000000000001e240,小林,1,"));
}

TEST_F(SceneManagerTest, OnlyOtherShopsLieOverTheRunningScene)
{
    SceneManager::tranforScene(scene_mode::guild);
    // A plain node serves as the current layer of the guild. It writes nothing to the list, but it
    // shows later whether the layer was remembered while a shop lay over it.
    SceneManager::addLayer(std::make_shared<Node>());
    SceneManager::tranforScene(scene_mode::shop, 4);
    // This shop is pushed, so the guild stays below it and is back after popScene. Until then news
    // goes to the shop alone, as "16 news".
    EXPECT_EQ(stage::depth(), 2);
    SceneManager::notifyUpdateUI("news");
    refused = {"limitcard.CardInfoReq"};
    // The refused request stops this change, so the stack is still guild and shop, and popScene
    // removes the shop.
    SceneManager::tranforScene(scene_mode::time_card);
    SceneManager::popScene();
    EXPECT_EQ(running(), "25");
    EXPECT_EQ(SceneManager::getCurScene(), stage::runningScene());
    EXPECT_TRUE(SceneManager::state().cur_layer.lock()) << "what was open there can be closed";
    SceneManager::notifyUpdateUI("news");
    EXPECT_THAT(heard, ElementsAre("16 news", "25 news"));

    SceneManager::popScene();
    EXPECT_EQ(SceneManager::getCurScene(), stage::runningScene()) << "the only scene stays";
    // With 0 the shop takes the place of the running scene instead of lying over it.
    SceneManager::tranforScene(scene_mode::shop, 0);
    EXPECT_EQ(stage::depth(), 1);
}

TEST_F(SceneManagerTest, SomeScreensStayShut)
{
    SceneManager::tranforScene(scene_mode::equip);
    int gate = 0;
    // Keeps the number it was asked about and says no. The change then ends without an alert,
    // since telling the user is left to this hook.
    SceneManager::hooks().isModeUnLock = [&](int unlock) {
        gate = unlock;
        return false;
    };
    SceneManager::tranforScene(scene_mode::pve_SANGUO);
    EXPECT_EQ(gate, 1101);
    EXPECT_THAT(alerts(), IsEmpty()) << "the gate has told him";

    const std::string shut = "功能暂未开放";
    SceneManager::tranforScene(scene_mode::military);
    // The fixture registers modes up to 26, so there is no factory for 99.
    SceneManager::tranforScene(scene_mode(99));
    SceneManager::openLayer("nothing");
    SceneManager::createLayer("nothing");
    EXPECT_EQ(running(), "9");
    // Four calls leave three alerts on the scene, which is still the equip scene.
    EXPECT_THAT(alerts(), ElementsAre(shut, shut, shut));

    SceneManager::tranforScene(scene_mode::battle);
    // From a match, a shut screen leads to the town rather than back, and the alert appears there.
    SceneManager::tranforScene(scene_mode::military);
    EXPECT_EQ(running(), "3") << "nobody stays in a match that is over";
    EXPECT_THAT(alerts(), ElementsAre(shut));
}

TEST_F(SceneManagerTest, MatchesComeAndGoByAPassage)
{
    std::vector<std::string> led;
    std::shared_ptr<Scene> match;
    // Gets the scene that is to come and gives back the one to run meanwhile. Keeping the scene in
    // match lets the test bring it on later, as this bare passage never does.
    SceneManager::hooks().passage = [&](const std::shared_ptr<Scene>& next) {
        led.push_back(next->name());
        match = next;
        return std::make_shared<Scene>("passage");
    };
    SceneManager::tranforScene(scene_mode::equip);
    SceneManager::tranforScene(scene_mode::battle, {{"stage", 7}});
    EXPECT_THAT(led, ElementsAre("sceneGame"));
    // The record given to tranforScene has reached the factory as its first value.
    EXPECT_EQ(std::static_pointer_cast<TestScene>(match)->given["stage"].integer(), 7);
    // With the match on the stage, layers have to go to it and not to the passage below.
    stage::push(match);
    EXPECT_EQ(SceneManager::getCurScene(), match) << "and not the passage that led to it";
    SceneManager::addLayerClass("TestLayer");
    EXPECT_EQ(match->children().size(), 1u);
    SceneManager::addLayer(std::make_shared<Node>());
    EXPECT_EQ(match->children().size(), 1u) << "in place of the other";

    // Leaving a match takes the passage, too, while entering the equip scene before it did not:
    // led has no "9" ahead of "sceneGame".
    SceneManager::tranforScene(scene_mode::equip);
    EXPECT_THAT(led, ElementsAre("sceneGame", "9"));
    EXPECT_EQ(running(), "passage");
}

TEST_F(SceneManagerTest, NewsReachTheSceneFirstAndTheTickTheLayer)
{
    SceneManager::tranforScene(scene_mode::equip);
    SceneManager::tranforScene(scene_mode::skill);
    SceneManager::addLayerClass("TestLayer");
    pass(0.5); // the fade
    SceneManager::notifyUpdateUI("news");
    // The equip scene was replaced by skill, so there is no "9 news".
    EXPECT_THAT(heard, ElementsAre("10 news", "layer news"));
    heard.clear();
    // One second brings one tick, and here the layer comes before the scene, the other way round
    // than for news.
    pass(1);
    EXPECT_THAT(heard, ElementsAre("layer tick", "10 tick"));

    // A popup is added beside the current layer and doesn't replace it, so two layers hear the
    // next news.
    const auto popup = SceneManager::openLayer("TestLayer");
    heard.clear();
    SceneManager::notifyUpdateUI("news");
    EXPECT_THAT(heard, ElementsAre("10 news", "layer news", "layer news")) << "popups hear them, too";
    popup->removeSelf();

    // With the popup gone as well, this leaves the scene as the only listener.
    SceneManager::removeCurLayer();
    heard.clear();
    SceneManager::notifyUpdateUI("news");
    EXPECT_THAT(heard, ElementsAre("10 news"));
}

TEST_F(SceneManagerTest, ALayerCanBeAWholeScreen)
{
    // Takes the place of the fixture's factory for this mode. The scene is built around a layer
    // and hands news and ticks on to it, each of them once.
    SceneManager::registerScene(scene_mode::equip, [](const Value&, const Value&) {
        return std::make_shared<BasicScene>(std::make_shared<TestLayer>());
    });
    SceneManager::tranforScene(scene_mode::equip);
    SceneManager::notifyUpdateUI("news");
    SceneManager::updateTime();
    EXPECT_THAT(heard, ElementsAre("layer news", "layer tick"));
}

TEST_F(SceneManagerTest, AScreenThatFailsOrLeavesKeepsNobodyFromTheNews)
{
    SceneManager::tranforScene(scene_mode::equip);
    SceneManager::addLayerClass("TestLayer");
    const auto equipment = std::static_pointer_cast<TestScene>(stage::runningScene());
    // The error must end up in the list of errors without ending the round: the layer comes after
    // the scene and still has to hear the news.
    equipment->onNews = [] { throw std::runtime_error("no such widget"); };
    SceneManager::notifyUpdateUI("news");
    EXPECT_THAT(heard, ElementsAre("9 news", "layer news"));
    EXPECT_THAT(errors, ElementsAre(testing::HasSubstr("no such widget")));
    errors.clear();

    heard.clear();
    // Changes the scene in the middle of a round. Neither the old layer nor the new scene 10 may
    // hear the rest of it, while the shared pointer held here keeps the old scene alive.
    equipment->onNews = [] { SceneManager::tranforScene(scene_mode::skill); };
    SceneManager::notifyUpdateUI("news");
    EXPECT_THAT(heard, ElementsAre("9 news")) << "the layer went with the scene";
}

TEST_F(SceneManagerTest, AFullStoreIsToldOfAfterTheLogin)
{
    SceneManager::tranforScene(scene_mode::login);
    // The scene hears the event at the login as well; just the alert is held back there.
    SceneManager::notifyUpdateUI("new_bg_event", true);
    EXPECT_FALSE(stage::runningScene()->findNode("Mention_Text"));
    SceneManager::tranforScene(scene_mode::equip);
    SceneManager::notifyUpdateUI("new_bg_event", true);
    EXPECT_TRUE(stage::runningScene()->findNode("Mention_Text"));
    EXPECT_THAT(heard, ElementsAre("14 new_bg_event", "9 new_bg_event"));
}

TEST_F(SceneManagerTest, APopupLiesOverTheWindowThatHasOpenedIt)
{
    SceneManager::tranforScene(scene_mode::equip);
    EXPECT_EQ(SceneManager::openLayer<TestLayer>()->z(), 0);
    // Raises the height for what follows. The next two popups name no height, yet both get that of
    // the window, whether opened by name or by type.
    SceneManager::openLayer("TestLayer", {}, {}, heights::window);
    EXPECT_EQ(SceneManager::openLayer("TestLayer")->z(), heights::window);
    EXPECT_EQ(SceneManager::openLayer<TestLayer>()->z(), heights::window);
}

TEST_F(SceneManagerTest, RepliesAreSharedUntilTheUserLeaves)
{
    const Value reply{{"gold", 5}};
    SceneManager::keepData("UserInfoRes", reply);
    // The kept value and reply are the same record, so a change through one is seen through the
    // other.
    SceneManager::getKeepData("UserInfoRes").set("gold", 7);
    EXPECT_EQ(reply["gold"].integer(), 7);

    // False is treated like nothing, while the number 0 further down is a value that is kept.
    SceneManager::keepData("signPoint", false);
    EXPECT_TRUE(SceneManager::getKeepData("signPoint").isNone());
    SceneManager::keepData("count", 0);
    EXPECT_FALSE(SceneManager::getKeepData("count").isNone());

    const Value visit = SceneManager::lastVisit("shop");
    // A const Value can still be written to, because it refers to a shared record. The next call
    // of lastVisit finds the page in it.
    visit.set("page", 2);
    EXPECT_EQ(SceneManager::lastVisit("shop")["page"], Value(2));

    cUserData::user().gem = 100;
    SceneManager::forgetUser();
    // The old record can still be changed through this handle, but lastVisit has a new one by now,
    // so a late write doesn't reach the next user.
    visit.set("page", 3); // by the screen, which still fades out
    EXPECT_FALSE(SceneManager::lastVisit("shop").has("page"));
    EXPECT_TRUE(SceneManager::getKeepData("UserInfoRes").isNone());
    EXPECT_EQ(cUserData::diamonds(), 0);
}

TEST_F(SceneManagerTest, APopupThatIsMadeAnewKeepsItsPlaceBelowMessages)
{
    class Message : public Node {
    public:
        // A message that was taken off and put back would enter twice; the count of 1 at the end
        // rules that out.
        void onEnter() override { ++entered; }
        int entered = 0;
    };
    SceneManager::tranforScene(scene_mode::equip);
    // Weak, so that the test doesn't keep the old popup alive: it expires once the scene has let
    // go of it.
    const std::weak_ptr<Node> popup = SceneManager::openLayer("TestLayer");
    const auto message = std::make_shared<Message>();
    stage::runningScene()->add(message);
    pass(0.5); // the fade
    renewal::outdate(*popup.lock());
    frames(3);
    EXPECT_TRUE(popup.expired());
    const auto& children = stage::runningScene()->children();
    ASSERT_EQ(children.size(), 2U);
    // The new popup took the old one's index 0 and wasn't added at the end, where it would have
    // come after the message.
    EXPECT_TRUE(dynamic_cast<const TestLayer*>(children[0].get()));
    EXPECT_EQ(children[1], message);
    EXPECT_EQ(message->entered, 1) << "it goes on as it was";
}

// What a covered screen reads while it hears news is nothing to the popup over it.
TEST_F(SceneManagerTest, OnlyWhoHasReadWhatComesOutOtherwiseIsMadeAnew)
{
    const Value info{{"level", 1}};
    SceneManager::keepData("UserInfoRes", info);
    SceneManager::tranforScene(scene_mode::equip);
    const auto covered = std::static_pointer_cast<TestScene>(stage::runningScene());
    // The covered scene reads the record during the news, with the popup open over it. The reading
    // must count for the scene alone.
    covered->onNews = [] { SceneManager::getKeepData("UserInfoRes"); };
    const auto popup = SceneManager::openLayer("TestLayer");
    pass(0.5); // the fade
    SceneManager::notifyUpdateUI("news");

    told_anew::begin();
    // Changes the kept record in place, so it already says 2 when the new reply comes. Comparing
    // just those two would show no difference, though the scene had read 1.
    info.set("level", 2); // as a late reply does
    SceneManager::keepData("UserInfoRes", {{"level", 2}});
    renewal::heardNews();
    frames(3);
    // The popup itself read nothing, so it has no reason to be made anew.
    EXPECT_TRUE(popup->onStage());
    EXPECT_EQ(stage::runningScene(), covered) << "it is still covered";
    // Uncovers the scene, which is replaced within the next frames. Until then its renewal had to
    // wait.
    popup->removeSelf();
    frames(3);
    EXPECT_NE(stage::runningScene(), covered);
}

// While the server tells all anew, records that say the same may stay. What others are to change stays
// shared.
TEST_F(SceneManagerTest, WhoeverKeepsSomethingStillHoldsWhatOthersRead)
{
    // Keeps two records with equal content under one key and asks whether the second is the very
    // one that is kept. False means that the first has stayed in its place.
    const auto isShared = [](std::string_view key) {
        SceneManager::keepData(key, {{"count", 1}});
        const Value same{{"count", 1}};
        SceneManager::keepData(key, same);
        return SceneManager::getKeepData(key).is(same);
    };
    told_anew::begin();
    EXPECT_FALSE(isShared("UserInfoRes"));
    EXPECT_TRUE(isShared("stages that a map has revealed"));
    // Also ends the time in which equal replies may stay, so the same key that gave false above
    // now gives true.
    SceneManager::forgetUser();
    EXPECT_TRUE(isShared("UserInfoRes")) << "of the next user";
}
