// New features: which level announces what, and how one guide after the other is read.
#include "foundation/tips/tips_layer.h"
#include "foundation/user/kept.h"
#include "tutorial/guide_layer.h"
#include "tutorial/level_up_layer.h"
#include "tutorial/new_guide_manager.h"
#include "tutorial/support.h"

using testing::ElementsAre;

namespace {

// The fixture for the news that comes after the tutorial. Its tests share one queue,
// NewGuideManager::newGuideId(), which they fill by level-up popups or by hand; the helpers look
// into the queue or read and close what is open in the running scene.
class NewGuideTest : public TutorialTest {
protected:
    // The base constructor has just put the tutorial's state back to its defaults. A count of 0
    // switches the tutorial off, so that its own lessons don't mix with the popups tested here.
    NewGuideTest() { GuideManager::state().guideCount = 0; }

    // Gives the ids in queue order and leaves the queue alone, so it may be asked before and after
    // a step. Parameters are dropped.
    static std::vector<int> waiting()
    {
        std::vector<int> ids;
        for (const auto& guide : NewGuideManager::newGuideId())
            ids.push_back(guide.id);
        return ids;
    }

    // What the open popup announces; takes it away.
    static std::string announced()
    {
        // Only popups that announce a function are recognised, as their words stand in this label.
        // With no such label in the scene the answer is "", which the tests use for "nothing
        // announced".
        const auto* const words = stage::runningScene()->find<Widget>("Label_Novice_5");
        if (!words)
            return "";
        // The text is copied before the node two levels above the label is removed, so nothing is
        // read through words afterwards.
        const std::string text = words->text();
        words->parent()->parent()->removeSelf();
        return text;
    }

    // Time passes before the tap, so that the button has come in, and after it, so that whatever
    // follows is there when the caller looks.
    static void tapWhenRead(std::string_view button)
    {
        pass(2);
        tapOn(button);
        pass(2);
    }

    // Popups and pages, until none follows.
    static std::string readAll()
    {
        // Each round looks at the scene afresh, as a tap may bring a page, a popup or nothing.
        // Every entry ends in ", ", the last one too, and "" comes back if nothing was open. The
        // loop relies on the tap closing what it has read.
        for (std::string all;;)
            if (isShown("Novice_Guide")) {
                all += "page, ";
                tapWhenRead("Novice_Guide/Button_OK");
            } else if (isShown("Function_Opening")) {
                all += text(isShown("Label_Novice_5") ? "Label_Novice_5" : "Label_Novice_2") + ", ";
                tapWhenRead("Function_Opening/Button_OK");
            } else
                return all;
    }
};

TEST_F(NewGuideTest, ALevelAnnouncesWhatItOpens)
{
    struct Case {
        int from, to;
        std::vector<int> queue;
        std::string shown;
    };
    // Levels that are skipped count as well: from 9 to 11 the queue gets 11002 alone, the same as
    // from 10 to 11, so level 10 adds nothing. From 50 to 51 nothing opens, and nothing may be
    // shown.
    const Case cases[]{
        {2, 3, {11001}, "签到功能已解锁"},
        {10, 11, {11002}, "三国地域已解锁"},
        {9, 11, {11002}, "三国地域已解锁"},
        {11, 12, {10007}, "制造中心-饮品抢夺已解锁"},
        {4, 5, {10009}, "球员天赋升级已解锁"},
        {50, 51, {}, ""},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.to);
        // A guide stays in the queue while its popup is open, as the check after the tap shows.
        // Without clearing, the next case would find the ids of the one before.
        NewGuideManager::newGuideId().clear();
        auto& popup = stage::runningScene()->make<LevelUpLayer>(c.from, c.to);
        // The user's level is already the new one when the popup has been made, before its button
        // is tapped.
        EXPECT_EQ(kept::userLevel(), c.to);
        popup.get<Widget>("Button_Sure").tap();
        EXPECT_EQ(waiting(), c.queue);
        EXPECT_EQ(announced(), c.shown);
        EXPECT_FALSE(stage::runningScene()->findNode("Button_Sure")) << "whoever has opened it";
    }

    // Level 51 adds nothing, so the popup has to turn to what waits already. The entry at the back
    // comes first: 11002 is announced, not 10004.
    NewGuideManager::newGuideId() = {{10004, 100021}, {11002, {}}};
    auto& popup
        = stage::runningScene()->make<LevelUpLayer>(50, 51); // opens nothing: whoever waits has his turn
    popup.get<Widget>("Button_Sure").tap();
    EXPECT_EQ(announced(), "三国地域已解锁");
}

TEST_F(NewGuideTest, WhoLeavesTheLevelUpPopupHearsOfTheNewsInTheTown)
{
    // No button is tapped here, so 11001 and 11002 are still waiting when the town is left.
    for (const int level : {3, 11, 51}) // the last one opens nothing
        stage::runningScene()->make<LevelUpLayer>(level - 1, level);
    SceneManager::tranforScene(scene_mode::player_cover);
    pass(1);
    EXPECT_EQ(announced(), "");
    // One return to the town brings one piece of news, the latest first: that of level 11, then
    // that of level 3. The third return finds nothing more.
    for (const char* const news : {"三国地域已解锁", "签到功能已解锁", ""}) {
        SceneManager::tranforScene(scene_mode::main);
        pass(3);
        EXPECT_EQ(announced(), news);
    }
}

TEST_F(NewGuideTest, EachOfSeveralLevelsTellsOnceWhatItOpens)
{
    struct Case {
        std::vector<int> levels; // at which a popup has celebrated the way from the one before
        bool isLeft = false;     // without its button
    };
    // Three ways lead to the same news: one popup for 13 to 15, one for 13 to 16, and two popups,
    // 13 to 14 and 14 to 15, which are left by a change of scene. Only the first case names its
    // type, since none can be deduced from bare braces.
    for (const Case& c : {Case{{13, 15}}, {{13, 16}}, {{13, 14, 15}, true}}) { // 16 opens nothing
        SCOPED_TRACE(testing::PrintToString(c.levels));
        // Each popup takes two neighbouring levels, hence the start at 1: two entries make one
        // popup, three make two.
        for (std::size_t n = 1; n < c.levels.size(); ++n)
            stage::runningScene()->make<LevelUpLayer>(c.levels[n - 1], c.levels[n]);
        if (c.isLeft) {
            SceneManager::tranforScene(scene_mode::main);
            pass(2);
        } else
            tapWhenRead("Team_Level_Upgrade/Button_Sure");
        // The first function is followed by its page, the second by none. A guide queued twice
        // would show up here as a repeated entry.
        EXPECT_EQ(readAll(), "球员升星功能已解锁, page, 排位赛已解锁, ");
    }
}

TEST_F(NewGuideTest, TheLevelUpPopupTellsWhatHasChanged)
{
    stage::runningScene()->make<LevelUpLayer>(8, 10, 61, 120);
    pass(1);
    look("level-up-effect");
    pass(3);
    look("level-up");
    // The texts are joined, not added: "8" and "10" give "810", and below "61" and "120" give
    // "61120".
    EXPECT_EQ(text("Text_Level1_Old") + text("Text_Level1_New"), "810");
    EXPECT_EQ(text("Text_Level2_Old") + text("Text_Level2_New"), "61120");
    EXPECT_EQ(text("Text_Level3_New"), global_data::exp[10]["player_level"].text());
    const auto& salaries = global_data::salary;
    // The rows of the levels reached are summed. From 8 to 10 these are 9 and 10; row 8 belongs to
    // the level the user had already.
    const Value raise = salaries[9]["salary_cap"].number() + salaries[10]["salary_cap"].number();
    EXPECT_EQ(text("Text_Level4_Old"), "+" + raise.text() + "万") << "by both levels";

    // This popup is asked directly for its widget, because the test hasn't closed the first one,
    // which has widgets of the same names.
    const auto& early = stage::runningScene()->make<LevelUpLayer>(4, 5, 61, 120);
    pass(4);
    look("level-up-early");
    EXPECT_FALSE(early.get<Widget>("Players_Limit").visible()) << "it stays as it is";
}

TEST_F(NewGuideTest, RewardsAreToldWhenTheNewLevelHasBeenCelebrated)
{
    // The reward is told before the popup exists, yet it must wait: the toast is still empty after
    // a while and comes only once the button is tapped.
    tips_layer::createGetCodeTips(Value::list({{{"res_id", 403001}, {"res_val", 2}}}));
    auto& popup = stage::runningScene()->make<LevelUpLayer>(50, 51); // that the same reply has brought
    pass(1);
    EXPECT_EQ(toast(), "");
    popup.get<Widget>("Button_Sure").tap();
    pass(0.1);
    EXPECT_THAT(toast(), testing::HasSubstr("获得 "));
    // The first toast has to be gone before the second half starts, or the check for an empty one
    // would fail.
    pass(3);

    // Now the order is reversed, and level 3 opens a function. The reward therefore waits for two
    // popups, the level's and the function's.
    auto& opening = stage::runningScene()->make<LevelUpLayer>(2, 3);
    tips_layer::createGetCodeTips(Value::list({{{"res_id", 403001}, {"res_val", 2}}}));
    pass(2);
    opening.get<Widget>("Button_Sure").tap();
    pass(2);
    EXPECT_EQ(toast(), "") << "what has opened is celebrated, too";
    tapOn("Button_OK");
    pass(0.6);
    EXPECT_THAT(toast(), testing::HasSubstr("获得 ")) << "in the town, where that leads";
}

TEST_F(NewGuideTest, OneGuideAfterTheOtherIsRead)
{
    NewGuideManager::newGuideId() = {{10003, 350001}, {10006, {}}};
    // next() gives the entry at the back, 10006, so its page is read first and 10003 is left for
    // the popup.
    stage::runningScene()->add(std::make_shared<GuidePage>(NewGuideManager::next()->id), 10000);
    pass(1);
    look("page");
    tapOn("Novice_Guide/Button_OK");
    // A second tap must not count as reading the next guide: 10003 has to be still in the queue
    // afterwards.
    tapOn("Novice_Guide/Button_OK"); // the page is going already
    EXPECT_THAT(waiting(), ElementsAre(10003));
    pass(1);
    look("popup-item");

    // Earlier requests are thrown away, so that saved() below sees only what the popup's button
    // sends.
    server.requests();
    tapOn("Button_OK");
    EXPECT_THAT(saved(), ElementsAre(10003));
    EXPECT_THAT(waiting(), ElementsAre(10003)); // the town explains it and takes it out
    pass(1);
    EXPECT_EQ(stage::runningScene()->name(), "MainScene");
    EXPECT_FALSE(stage::runningScene()->find<Widget>("Label_Novice_1"));
}

TEST_F(NewGuideTest, EveryGuideHasItsLook)
{
    struct Case {
        int id;
        Value parameter;
        std::vector<std::string> shown;
    };
    // An empty parameter stands for a guide that is about no particular item or player. The
    // expected names must keep the order of the list that is looped over below, since the vectors
    // are compared element by element.
    const Case cases[]{
        {10001, 421001, {"Icon", "Label_Novice_3"}},
        {10002, 500036, {"Icon_SanGuo_Soul_Background", "Label_Novice_4"}},
        {10003, 350001, {"Icon", "Label_Novice_1"}},
        {10004, 100021, {"Player", "Label_Novice_2"}},
        {10006, {}, {"Label_Novice_5", "Label_Novice_6"}},
        {10008, {}, {"Player", "Label_Novice_2"}},
        {11008, {}, {"Label_Novice_5"}},
    };
    for (const Case& c : cases) {
        auto& popup = stage::runningScene()->make<GuidePopup>(c.id, c.parameter);
        pass(1.2); // all has come out of the light
        look("popup-" + std::to_string(c.id));
        std::vector<std::string> shown;
        for (const char* const name : {"Icon", "Player", "Icon_SanGuo_Soul_Background", "Label_Novice_1",
                 "Label_Novice_2", "Label_Novice_3", "Label_Novice_4", "Label_Novice_5", "Label_Novice_6"})
            if (popup.get<Widget>(name).visible())
                shown.emplace_back(name);
        EXPECT_EQ(shown, c.shown) << c.id;
        popup.removeSelf();
    }
    // A page carries nine pictures, Novice_1 to Novice_9, and the id decides which one is visible.
    // The sum catches both a page with none and a page with two.
    for (int id = 10001; id <= 10009; ++id) {
        auto& page = stage::runningScene()->make<GuidePage>(id);
        pass(0.7);
        look("page-" + std::to_string(id));
        int shown = 0;
        for (int n = 1; n <= 9; ++n)
            shown += page.get<Widget>("Novice_" + std::to_string(n)).visible();
        EXPECT_EQ(shown, 1) << id;
        page.removeSelf();
    }
}

TEST_F(NewGuideTest, OnlyNewsIsAnnounced)
{
    // What is finished is decided by the list, not by the progress number: with 1299 stored, 10003
    // is done because it is listed, and 10004 isn't.
    server.setReply("guide.UserGuideInfoRes",
        {{"user_guide_progress", 1299}, {"all_process", Value::list({10003, 11002})}});
    EXPECT_TRUE(NewGuideManager::isFinish(10003));
    EXPECT_FALSE(NewGuideManager::isFinish(10004));

    // The threshold is looked up as the game's tables have it: the player's row gives his rank,
    // and the rank's row in star_num gives the fragments.
    const Value needed = global_data::star_num[global_data::player_data["100021"]["rank_id"]]["favor"].at(1);
    const auto has = [&](int stars, double fragments) {
        const Value role{{"role_template_id", 100021}, {"stars", stars}, {"same_role_num", fragments}};
        server.setReply("role.RoleInfoRes", {{"role_info_vec", Value::list({role})}});
        return NewGuideManager::canGuidePlayer(100021);
    };
    // Exactly enough fragments will do, and one fewer won't. A player who has a star already is no
    // news, nor is 100022, whom the server's list doesn't contain.
    EXPECT_TRUE(has(0, needed.number()));
    EXPECT_FALSE(has(0, needed.number() - 1));
    EXPECT_FALSE(has(1, needed.number()));
    EXPECT_FALSE(NewGuideManager::canGuidePlayer(100022));

    // The second lesson needs four of 421006 and nothing else.
    const Value held{{"item_template_id", 421006}, {"item_count", 2}};
    server.setReply("item.PracticeInfoRes", {{"item_info_vec", Value::list({held})}});
    // The second argument is what has just been gained on top of the two held: 2 + 2 reaches the
    // four needed, 2 + 1 doesn't. Five of 421003 don't help, as the lesson doesn't ask for that
    // item.
    EXPECT_TRUE(NewGuideManager::canTrain(421006, 2));
    EXPECT_FALSE(NewGuideManager::canTrain(421006, 1));
    EXPECT_FALSE(NewGuideManager::canTrain(421003, 5));

    // The same question was answered with yes above. Only the failed request makes the difference,
    // and it counts as no.
    server.next({.fail = 1});
    EXPECT_FALSE(NewGuideManager::canTrain(421006, 2));
}

}
