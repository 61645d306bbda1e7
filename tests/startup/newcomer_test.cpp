// A newcomer's first hour, from the first frame of the game to the free town. He does what the tutorial says
// and makes the choices that it leaves to him, so he gets stuck wherever a player would.
#include <set>

#include "app/wiring.h"
#include "protocol/actions/request.h"
#include "protocol/hooks.h"
#include "protocol/network.h"
#include "protocol/support.h"
#include "protocol/support_doubt.h"
#include "server/ids.h"
#include "startup/login_loading.h"
#include "startup/support.h"
#include "tutorial/follow.h"

using GuideManager::mode;
using testing::ElementsAre;
using testing::StartsWith;

namespace {

constexpr double patience = 400; // seconds with nothing to do but to watch: a whole quarter may be played
constexpr int mostTaps = 60;     // that change nothing
constexpr double betweenTaps = 0.3;

class NewcomerTest : public StartTest {
protected:
    NewcomerTest()
    {
        services::settings().set("account", {});
        services::settings().set("announcementServer", {});
        server.world()->chance.randomseed(7);
        app::start();
        EXPECT_TRUE(reaches("LoginScene")); // updates come first
    }

    void TearDown() override
    {
        cNetwork::closeConnection();
        cNetwork::hooks() = {};
        StartTest::TearDown();
    }

    static mode section() { return GuideManager::state().modeSection; }
    static bool isFree() { return stage::runningScene()->name() == "MainScene" && section() == mode::finish; }

    // False while there is nothing to do.
    bool act()
    {
        if (isShown("Mention_Text")) {
            told.push_back(stage::runningScene()->get<Widget>("Mention_Text").text());
            tapOn("cAlertLayer/Button_Sure"); // no, where there is a choice
            return true;
        }
        if (!GuideManager::state().guideLayer.expired())
            return followGuide();
        if (touchesScoreBoard && section() == mode::jrv_battle && isShown("JRV-LOGO-1"))
            touchScoreBoard();
        const std::string_view choices[]{"Button_Quick", "Button_Upper",
            "Button_login",                            // in his account's name
            "Name_Background/Button_Sure", "Ok", club, // his own, then his club's
            "Button_confirm",                          // he has seen whom the scouts have found
            "Close", "ui-battle-next"};
        for (const std::string_view choice : choices)
            if (isShown(choice)) {
                tapOn(choice);
                return true;
            }
        // The match is over, but nobody has answered how it is to count: it is told again.
        const bool isOver = section() == mode::jrv_battle && isShown("ui-battle-options")
            && !stage::runningScene()->get<Widget>("ui-battle-options").program();
        if (isOver)
            tapOn("ui-battle-options");
        return isOver;
    }

    // His finger is on a team's badge when the tip-off comes.
    void touchScoreBoard()
    {
        const auto& badge = stage::runningScene()->get<Widget>("JRV-LOGO-1");
        const Vec2 middle = badge.screenPoint({badge.size().width / 2, badge.size().height / 2});
        for (int attempt = 0; attempt < 200 && touchesScoreBoard; ++attempt) {
            stage::touchBegan(middle);
            frames(6);
            touchesScoreBoard = GuideManager::state().guideLayer.expired();
            if (touchesScoreBoard)
                stage::touchMoved({480, 20}); // it was too early: nothing is tapped
            stage::touchEnded(touchesScoreBoard ? Vec2{480, 20} : middle);
        }
        stage::frame();
        EXPECT_FALSE(isShown("Battle_JRV_Player_Dec")) << "it takes the tutorial's place";
    }

    // Until he is free, or can't go on. `changed` hears of each step.
    void play(const std::function<void()>& changed = [] {})
    {
        std::string last;
        int taps = 0;
        for (double idle = 0; !isFree() && idle < patience && taps < mostTaps; pass(betweenTaps)) {
            if (LoginLoading::isLoginLoading()) // which takes real time
                happens([] { return !LoginLoading::isLoginLoading(); });
            if (const std::string now = guideProgress(); now != last) {
                last = now;
                taps = 0;
                look("newcomer-" + std::to_string(pictures++));
                changed();
            }
            const bool acted = act();
            idle = acted ? 0 : idle + betweenTaps;
            taps += acted;
        }
        EXPECT_TRUE(isFree()) << "stuck in " << guideProgress();
    }

    std::string_view club = "Button_JRVLOGO_16";
    std::vector<std::string> told; // in alerts
    int pictures = 100;
    bool touchesScoreBoard = false; // just when the tutorial of his first match begins
};

}

TEST_F(NewcomerTest, TheTutorialLeadsToTheFreeTown)
{
    touchesScoreBoard = true;
    play();
    EXPECT_FALSE(touchesScoreBoard);
    EXPECT_THAT(told, ElementsAre(StartsWith("系统已为您创建了访客账号")));
    look("newcomer-free");
}

// Once in the midst of every section.
TEST_F(NewcomerTest, WhoeverQuitsIsLedOn)
{
    club = "Button_JRVLOGO_18";
    std::set<mode> begun, quit;
    play([&] {
        if (begun.insert(section()).second || !quit.insert(section()).second)
            return;
        cNetwork::closeConnection();
        SceneManager::tranforScene(scene_mode::login, {}, {}, true);
        pass(0.5);
    });
    EXPECT_GE(quit.size(), 8u);
}

// The screens beneath the tutorial's hand are made anew.
TEST_F(NewcomerTest, WhoeverIsToldAnewIsLedOn)
{
    std::set<std::string> seen;
    play([&] {
        if (!seen.insert(guideProgress()).second)
            return; // the section has begun again
        const auto world = server.world();
        for (const server::User& user : world->users())
            user.give(server::id::gold, 1);
        raiseDoubt();
    });
}

// Nobody waits any more for every second one, and he has tapped on.
TEST_F(NewcomerTest, LateAnswersHoldNobodyUp)
{
    int changes = 0;
    const auto send = SceneManager::hooks().send;
    SceneManager::hooks().send = [&](std::string_view request, const Value& fields) {
        if (Actions::isRepeatable(request) || isInDoubt() || ++changes % 2 != 0)
            return send(request, fields);
        server.next({.delay = 0.05});
        const FastWaits fast(3);
        return send(request, fields);
    };
    play();
    EXPECT_GE(changes, 2);
}

TEST_F(NewcomerTest, LostAnswersHoldNobodyUp)
{
    std::set<mode> begun;
    play([&] {
        if (begun.insert(section()).second)
            server.next({.cut = true});
    });
}
