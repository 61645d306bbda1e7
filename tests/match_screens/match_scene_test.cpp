// Matches as users play them: from the begin request over the court to the result, and out again.
#include "match_screens/match_scene.h"

#include <filesystem>

#include "core/json.h"
#include "engine/pictures/texture.h"
#include "engine/stage/audio.h"
#include "foundation/device/game_config.h"
#include "foundation/user/kept.h"
#include "match/simulation/attributes.h"
#include "match/simulation/match_report.h"
#include "match_screens/scene_game.h"
#include "match_screens/support_modes.h"
#include "protocol/actions/matches.h"
#include "protocol/actions/rivals.h"
#include "protocol/actions/user.h"
#include "protocol/support.h"
#include "server/handlers.h"
#include "tutorial/guide_manager.h"
#include "tutorial/guide_overlay.h"

using testing::ElementsAre;

namespace {

class MatchSceneTest : public ModesTest {
protected:
    // The helpers below build on each other: a mode's function sends the begin request and returns
    // a Begun, open() brings up its match and waits for the court, and play() goes on until the
    // clock runs. The tests then act through widgets and compare what the screen shows with the
    // server's records.
    MatchSceneTest()
    {
        refresh();
        GuideManager::state().guideCount = 0; // he knows all that the tutorial tells
    }

    void TearDown() override
    {
        // The flag is global, and one test clears it. Without this the matches of later tests
        // would be verified too.
        game_config::NO_VERIFY_PVE = true;
        ModesTest::TearDown();
    }

    static bool isMatch() { return stage::runningScene()->name() == "sceneGame"; }
    static bool isThere(std::string_view widget) { return stage::runningScene()->find<Widget>(widget); }
    // Asks for more than isThere(): the widget has to exist, and it must not be hidden.
    static bool isSeen(std::string_view widget)
    {
        return stage::runningScene()->get<Widget>(widget).visible();
    }
    static std::string label(std::string_view button) { return text(std::string(button) + "/Label_44"); }

    // Asks every 0.1 seconds, and once more at the end for the check. A condition may therefore
    // tap something, but it has to stay true when it is called again after it has held.
    template <class Condition> static void until(const Condition& holds, double most = 60)
    {
        for (double passed = 0; passed < most && !holds(); passed += 0.1)
            pass(0.1);
        EXPECT_TRUE(holds()) << "after " << most << " seconds";
    }

    // Until the players line up for the jump ball.
    static void open(const Value& entry)
    {
        // Some matches are already on the stage, because a button or the test itself has put them
        // there. Entering again would start a second one.
        if (!isMatch())
            SceneManager::tranforScene(scene_mode::battle, entry);
        until([] { return isThere("Top-Information"); });
        pass(0.1);
    }
    static void open(const Begun& begun)
    {
        // An ASSERT leaves only this helper. The test itself goes on after a refused request.
        ASSERT_TRUE(begun.accepted);
        open(begun.entry);
    }
    // Until the ball is in play.
    template <class Match> static void play(const Match& match)
    {
        open(match);
        // The shot clock stands at 24 until the jump ball is over.
        until([] { return text("matchTime") != "24"; });
    }
    static Value opponent() // the first one whom the arena offers
    {
        // Needs the answer to PVPRankMainReq, so that request must have been made before. Lists
        // count from 1.
        return SceneManager::getKeepData("PVPRankMainRes")["rank_info_vec"].at(1)["user_info"];
    }
    static Begun arena()
    {
        Actions::PVPRankMainReq();
        // Gives the ranking time to arrive, since opponent() reads it in the next line.
        pass(1);
        return {Actions::PVPRankChallengeReq(opponent()["user_id"]), {{"match", 3}, {"isHome", true}}};
    }
    static void closeAlert() // by its left button, if it has two
    {
        // Waits until the alert can take a tap.
        pass(0.5);
        tapOn("Button_Sure");
    }
    static const Node& hud()
    {
        // The node that holds all the controls over the court, two levels above the line with the
        // scores. Its own parent is the court.
        return *stage::runningScene()->get<Widget>("Top-Information").parent()->parent();
    }
    // Of a player who can cast his skill; none while nobody can.
    static const Widget* glow()
    {
        // Skill panels are direct children of the hud. The pointer belongs to the panel, so it
        // should be used before the match moves on.
        for (const auto& child : hud().children())
            if (const auto* const panel = dynamic_cast<const SkillPanel*>(child.get());
                panel && panel->glow.visible())
                return &panel->glow;
        return nullptr;
    }
    // What somebody says before the match goes on.
    static void hearOut()
    {
        // guideLayer is a weak pointer and expires when the layer leaves the stage. Waiting for it
        // first matters: before the speech begins it is expired as well, and the loop would end
        // without a tap.
        until([] { return !GuideManager::state().guideLayer.expired(); });
        while (!GuideManager::state().guideLayer.expired())
            stage::tap({100, 300});
    }
    static void exchangeCentres() // on the open substitution screen
    {
        const auto middle = [](std::string_view place) {
            const auto& widget = stage::runningScene()->get<Widget>(place);
            // Half the size in the widget's own coordinates, turned into a point of the screen: a
            // widget of 40 by 20 is taken at (20, 10).
            return widget.screenPoint({widget.size().width / 2, widget.size().height / 2});
        };
        drag(middle("Slice9_Unlock_Area_5"), middle("Char_C"));
        pass(0.1);
        // Dragging only proposes the exchange; this button confirms it.
        tapOn("ui-battle-switchPlayer _0");
    }
    // The result is the layer that SceneManager has open at the moment, so other layers opened
    // through it would count too.
    static bool isResult() { return !SceneManager::state().cur_layer.expired(); }

    // A copy, so that it stays the same whatever is later done to the server's record.
    Value serversScore() { return server.user("1")->records["match"]["scores"].copy(); }
    // Brought into the form of the server's record, a list, so that the two can be compared
    // directly.
    static Value shownScore()
    {
        const auto& scores = sceneGame::played().report.scores;
        return Value::list({scores[0], scores[1]});
    }
    // Counts in the requests since the log was last fetched. Tests call server.requests() on its
    // own to drop the earlier ones.
    int asked(std::string_view request)
    {
        return int(std::ranges::count(server.requests(), request, &GameServer::Request::name));
    }
};

}

TEST_F(MatchSceneTest, FromTheTownToTheResultAndBack)
{
    constexpr std::string_view menuImage = "Login-Background-ip.png", courtImage = "all_pitch_img.png";
    const auto isLoaded = [](std::string_view image) {
        return std::ranges::any_of(
            textures::names(), [&](const std::string& name) { return name.ends_with(image); });
    };
    // Loaded on purpose: the check further down that it is gone would prove nothing if it had
    // never been there.
    textures::load(menuImage);
    for (const int item : {10001, 10002, 10003}) // he has had such rewards
        server.user("1")->list("guide", "all_process").push(item);
    const int depth = stage::depth();
    server.requests();
    tapOn("Panel_jrv_stadium");
    for (const char* const step : {"Button_challenge", "Button_startGame"}) {
        until([&] { return isThere(step); });
        pass(0.5);
        tapOn(step);
    }
    // The button has begun the match already, so the empty entry isn't used and open() just waits
    // for the court.
    open(Value());
    EXPECT_FALSE(isLoaded(menuImage));
    pass(1.5);
    look("versus");
    EXPECT_EQ(text("playerName") + " : " + text("enemyName"), "篮球经理 : 黄金狮");
    hearOut();
    for (const char* const speed : {"x 2", "x 3"}) {
        tapOn("ui-battle-speed");
        EXPECT_EQ(label("ui-battle-speed"), speed);
    }
    tapOn("ui-battle-auto");
    EXPECT_EQ(label("ui-battle-auto"), "自动");
    // Taps again and again, because the button doesn't open the screen at every moment of the
    // match.
    until([] {
        tapOn("ui-battle-switchPlayer ");
        return isThere("Char_C");
    });
    exchangeCentres();
    for (int quarter = 1; quarter <= 3; ++quarter) {
        const std::string before = text("quartersName");
        // Looks at the quarter before it taps, and taps only while it is unchanged. Tapping first
        // would skip one more quarter when until() asks for the last time.
        until([&] {
            const bool over = text("quartersName") != before;
            if (!over) // a skill's show may hide the button
                tapOn("ui-battle-next");
            return over;
        });
    }
    EXPECT_FALSE(isSeen("ui-battle-next")) << "the last quarter is played";
    // The last quarter can't be skipped and is played to its end, which takes longer than the
    // usual 60 seconds.
    until(isResult, 400);
    EXPECT_EQ(asked("pve.JRVBattleEndReq"), 1);
    EXPECT_EQ(serversScore(), shownScore());
    EXPECT_EQ(text("playerScore"), shownScore().at(1).text());
    // The exchange of the centres must be in the report exactly once, as a substitution of the
    // first team.
    const auto& turns = sceneGame::played().report.turns;
    EXPECT_EQ(
        std::ranges::count_if(turns, [](const auto& turn) { return turn.subs && !(*turn.subs)[0].empty(); }),
        1);
    pass(3);
    look("result");
    tapOn("Button_OK");
    until([] { return isThere("Button_challenge"); });
    EXPECT_FALSE(isLoaded(courtImage));
    EXPECT_EQ(stage::depth(), depth);
}

// MATCHES=200 plays more of them.
TEST_F(MatchSceneTest, AnyNumberOfMatchesLeavesNothingBehind)
{
    const auto foundIn = [this](const char* list) {
        return server.user("1")->list("healthcenter", list).at(1)["user_info"]["user_id"].number();
    };
    // Sets back what limits the number of matches: daily counts, waiting times and equipment
    // already won. Otherwise the server would refuse a mode when its turn comes again.
    const auto letHimTryAgain = [this] {
        const auto user = server.user("1");
        for (const char* const tries : {"arena_matches", "snatches"})
            user->today().set(tries, 0);
        (*user)["pvp"].set("ready_at", 0);
        (*user)["healthcenter"].set("god_equip_list", Value::list());
        (*user)["healthcenter"]["factory"].set("next_challenge_time", 0);
        (*user)["league"].set("panel", {{"already_open", true}});
    };
    // The order matters: modes from index 8 on are pushed over the running scene further down. A
    // new mode has to go on the right side of that border.
    const std::function<Begun()> modes[]{
        league,
        campaign,
        allStars,
        trial,
        ladder,
        vipTrial,
        arena,
        [] {
            Actions::LeagueSearchTargetReq();
            return Begun{Actions::LeagueChallengeTargetReq(), {{"match", 9}, {"stage", 8001}}};
        },
        [&] {
            Actions::SearchTargetReq();
            return Begun{Actions::ChallengeTargetReq(foundIn("factories")), {{"match", 5}, {"stage", 8001}}};
        },
        [&] {
            Actions::GodEquipSearchTargetReq(600003);
            return Begun{Actions::GodEquipChallengeTargetReq(foundIn("owners")), {{"match", 10}}};
        },
    };
    const auto leftBehind = [] {
        // An empty scene takes the place of all others, and a second passes for what is still
        // ending. Only then are unused textures dropped, so the counts hold just what something
        // still keeps alive.
        stage::replaceAll(std::make_shared<Scene>()); // the town has more to tell at some times
        pass(1);
        textures::dropUnused();
        return stage::counts();
    };
    const char* const wanted = std::getenv("MATCHES");
    // Two rounds of the ten modes, 20 matches, unless MATCHES says otherwise. It has to be at
    // least 10, since the counts to compare with are taken after the first full round.
    const std::size_t round = std::size(modes), matches = wanted ? std::stoul(wanted) : 2 * round;
    stage::Counts before{};
    const int depth = stage::depth();
    for (std::size_t n = 0; n < matches; ++n) {
        refresh();
        letHimTryAgain();
        learnOfPlayers();
        const Begun match = modes[n % round]();
        SCOPED_TRACE(json::write(match.entry));
        const bool isPushed = n % round >= 8; // over the screen from which it was started
        if (isPushed)
            SceneManager::pushScene(std::make_shared<MatchScene>(match.entry));
        open(match);
        cGameSave::settings().match_speed = 3;
        // Skips 0 to 4 quarters, depending on the number of the match: number 7 skips two. So
        // matches are left at different stages, and the fourth skip comes when there is no quarter
        // left to go to.
        for (std::size_t quarter = n % 5; quarter > 0; --quarter) {
            pass(3);
            stage::runningScene()->get<Widget>("ui-battle-next").tap();
        }
        stage::runningScene()->get<Widget>("ui-battle-options").tap();
        ASSERT_TRUE(isResult());
        // A mode without an end request, such as the arena, leaves no new score on the server to
        // compare with.
        if (!match.end.empty()) {
            EXPECT_EQ(serversScore(), shownScore());
        }
        pass(1);
        SceneManager::tranforScene(scene_mode::main);
        pass(2);
        ASSERT_FALSE(isMatch());
        EXPECT_EQ(stage::depth(), depth);
        // By now each mode has run once, so whatever is loaded once and kept is already counted.
        // Growth after this point is what the test looks for.
        if (n + 1 == round)
            before = leftBehind();
    }
    const stage::Counts after = leftBehind();
    EXPECT_EQ(after.nodes, before.nodes);
    EXPECT_EQ(after.timers, before.timers);
    EXPECT_LE(after.textures, before.textures + 10) << "sheets that rewards have brought in stay";
    EXPECT_EQ(after.scenes, before.scenes);
}

TEST_F(MatchSceneTest, AMatchIsReportedOnceHoweverOftenItIsEnded)
{
    play(ladder());
    server.requests();
    // Makes the server refuse the next request, which is the report of the result.
    server.next({.fail = 5});
    tapOn("ui-battle-options");
    look("refused");
    EXPECT_FALSE(isResult());
    closeAlert();
    const std::string quarter = text("quartersName");
    tapOn("ui-battle-next"); // there is only the way out
    EXPECT_EQ(text("quartersName"), quarter);
    tapOn("ui-battle-options");
    EXPECT_TRUE(isResult());
    stage::runningScene()->get<Widget>("ui-battle-options").tap();
    pass(3);
    // One request was refused and one accepted. The third tap, with the result already shown, must
    // not send another.
    EXPECT_EQ(asked("pve.BackToBackBattleEndReq"), 2);
}

// Its buttons stand in one row, and the width of the window says which of them a cross would lie over.
TEST_F(MatchSceneTest, WhoTapsACrossTwiceNeitherLeavesNorSkips)
{
    const auto boundsOf
        = [](std::string_view name) { return onScreen(stage::runningScene()->get<Widget>(name)); };
    play(leagueStage(12));
    // The second opener belongs to the match as well, so its turn also needs the match to be there
    // still after the first cross.
    for (const char* const opener : {"playerTactics", "JRV-LOGO-1"}) {
        tapOn(opener);
        pass(0.1);
        EXPECT_LT(boundsOf("Close").top(), boundsOf("ui-battle-options").bottom()) << opener;
        tapOn("Close");
        pass(0.1);
    }
}

TEST_F(MatchSceneTest, AMatchThatTheServerRefusesTwiceCanBeLeft)
{
    play(leagueStage(12));
    // Each refusal leaves him in the match, so he can try again.
    for (int n = 0; n < 2; ++n) {
        server.next({.fail = 5});
        tapOn("ui-battle-options");
        closeAlert();
        EXPECT_TRUE(isMatch());
    }
    // Forgets the two refused reports. The third tap has to leave without sending one, and so
    // without a result.
    server.requests();
    tapOn("ui-battle-options");
    pass(2);
    EXPECT_FALSE(isMatch());
    EXPECT_FALSE(isResult());
    EXPECT_TRUE(audio::musicPlaying());
    EXPECT_EQ(asked("pve.JRVBattleEndReq"), 0);
}

TEST_F(MatchSceneTest, NoQuarterIsAnnouncedOverTheResult)
{
    play(ladder());
    // From 2 the button goes on to 3, the highest speed.
    cGameSave::settings().match_speed = 2;
    tapOn("ui-battle-speed");
    const auto& turns = match_report::currentMatch()->report().turns;
    // A match has 48 minutes and a turn takes 0.4, so a quarter has 30 turns, and turn 31 is the
    // first of the second quarter.
    until([&] { return turns.size() > 30; }, 200); // the first quarter is over, the second not yet named
    tapOn("ui-battle-options");
    ASSERT_TRUE(isResult());
    const Node& court = *hud().parent();
    // An announcement would be one more child of the court. The number must stay the same while
    // the result stands there.
    const std::size_t shown = court.children().size();
    pass(1.5);
    look("left");
    EXPECT_EQ(court.children().size(), shown);
}

// For builds that don't trust their own simulation.
TEST_F(MatchSceneTest, AMatchThatDoesntHoldIsKeptAndYetSubmitted)
{
    learnOfPlayers();
    // With every base attribute at 1 on the client's side alone, its own simulation comes to
    // another match than the server's.
    for (const Value& role : kept::roles()) // the client takes them for weaker than the server does
        for (std::size_t key = 0; key < simulation::baseAttributeCount; ++key)
            role.set(simulation::attributeNames[key], 1);
    cUserData::user().game_server_ip = "10.0.0.1";
    game_config::NO_VERIFY_PVE = false;
    play(leagueStage(12)); // against a club that he beats
    tapOn("ui-battle-options");
    EXPECT_EQ(text("Mention_Text"), "比赛校验失败 client！！！");
    // The report is written to disk for later study, and the match is submitted all the same, as
    // the result and the equal scores show.
    EXPECT_TRUE(std::filesystem::exists(folder + "/tmp/battle_report.bin"));
    EXPECT_TRUE(isResult());
    EXPECT_EQ(serversScore(), shownScore());
}

TEST_F(MatchSceneTest, ALadderMatchCanBePlayedAgain)
{
    // The button for a rematch is found by its place, as the last in the row of the options
    // button.
    const auto again
        = [] { tapOn(*stage::runningScene()->get<Widget>("ui-battle-options").parent()->children().back()); };
    // A changed match clock proves that the match is running again and wasn't just left on the
    // screen.
    const auto goesOn = [] {
        const std::string before = text("matchTime_All");
        until([&] { return text("matchTime_All") != before; });
    };
    play(ladder());
    // A refused rematch must not end the match that is being played.
    server.next({.fail = 5});
    again();
    closeAlert();
    goesOn();
    again();
    EXPECT_FALSE(isMatch()) << "the first time is free";
    pass(2);
    EXPECT_TRUE(audio::musicPlaying());

    play(ladder());
    again();
    look("rematch");
    EXPECT_TRUE(isThere("Button_Sure"));
    // The left button declines, so nothing is paid and the old match continues.
    closeAlert(); // no
    goesOn();
}

TEST_F(MatchSceneTest, ARematchWhoseAnswerIsLostIsntPaidAgain)
{
    for (const int left : {1, 0}) { // then it costs diamonds
        (*server.user("1"))["pve"]["ladder"].set("refight_count", left);
        Actions::BackToBackInfoReq();
        play(ladder());
        const auto again = [] {
            tapOn(*stage::runningScene()->get<Widget>("ui-battle-options").parent()->children().back());
        };
        // Does on the server what a request with a lost answer would have done: the rematch is
        // granted and, with none left, paid for. The diamonds are counted after that, so any
        // further payment shows.
        server::handle(*server.world(), "1", "pve.BackToBackRefightReq", {});
        const int diamonds = server.user("1")->count(server::id::diamonds);
        server.next({.silent = true});
        {
            // Lives just for this block, in which the client waits for an answer that doesn't
            // come.
            const FastWaits fast;
            again();
            // The question about the price comes only when no free rematch is left.
            if (left == 0)
                confirm();
        }
        // The client may still be in the match after the failed attempt, and then he leaves it by
        // the ordinary way.
        if (isMatch()) {
            closeAlert();
            tapOn("ui-battle-options");
        }
        pass(2);
        EXPECT_EQ(stage::runningScene()->name(), "BackToBackScene");
        EXPECT_EQ(server.user("1")->count(server::id::diamonds), diamonds);
        refresh();
    }
}

TEST_F(MatchSceneTest, AResultThatComesLateStandsOverTheCourtAlone)
{
    play(ladder());
    // The report is sent but gets no answer, so the client gives up waiting and shows an alert.
    server.next({.silent = true});
    {
        const FastWaits fast;
        tapOn("ui-battle-options");
    }
    closeAlert();
    EXPECT_FALSE(isResult());
    EXPECT_TRUE(hud().visible());
    // The answer arrives after all, without a request waiting for it. The result must open, and
    // the controls under it must go.
    server.push("pve.BackToBackBattleEndRes", {{"settlement_info", {{"battle_star_rating", 1}}}});
    pass(1);
    look("result-late");
    EXPECT_TRUE(isResult());
    EXPECT_FALSE(hud().visible());
}

TEST_F(MatchSceneTest, WhatCannotBePlayedLeadsBack)
{
    // Each pair holds the mode to which the player has to return and a way into a match whose data
    // is unusable.
    const std::pair<scene_mode, std::function<void()>> matches[]{
        {scene_mode::player_trial, // the server hasn't said who plays
            [] {
                ASSERT_TRUE(vipTrial().accepted);
                // Empties the answer that the client has kept, so the match scene finds no teams
                // in it.
                SceneManager::getKeepData("pve.VipTrainBattleBeginRes").set("data", {});
                SceneManager::tranforScene(scene_mode::battle, {{"match", 11}, {"club_id", 1}});
            }},
        {scene_mode::pvp, // a damaged report
            [] {
                SceneManager::keepData("user_define_pvp_battle_report", "x");
                SceneManager::tranforScene(scene_mode::battle, {{"match", 3}});
            }},
    };
    for (const auto& [mode, begin] : matches) {
        begin();
        until([] { return isThere("Button_Sure"); });
        pass(0.5);
        look("failed");
        closeAlert();
        pass(2);
        EXPECT_FALSE(isMatch());
        EXPECT_EQ(SceneManager::state().cur_mode, mode);
    }
    // Takes the messages out and leaves the list empty. Both failures were provoked, and their
    // order is that of the pairs above.
    EXPECT_THAT(std::exchange(errors, {}),
        ElementsAre(testing::HasSubstr("VipTrainBattleBeginRes doesn't say who plays"),
            testing::HasSubstr("match report is missing or damaged")));
}

TEST_F(MatchSceneTest, AMatchThatNobodyCanDecideEndsWithoutAResult)
{
    play(ladder());
    server.requests();
    // Changes the running match itself. Both teams get the unknown tactic, so the simulation fails
    // whichever of them attacks next.
    for (simulation::Team& team : match_report::currentMatch()->state().teams)
        team.tactics[0].offence = 999; // no table has it
    until([] { return isThere("Button_Sure"); });
    closeAlert();
    pass(2);
    EXPECT_FALSE(isMatch());
    for (const auto& request : server.requests())
        EXPECT_FALSE(request.name.ends_with("BattleEndReq"));
}

TEST_F(MatchSceneTest, TheUserCastsSkillsThatGlow)
{
    play(ladder());
    until([] { return glow() != nullptr; });
    look("glow");
    // A reference to the live report, which grows with the match. back() is read before and after
    // the tap, so the pause in between is kept short enough to stay in the same turn.
    const auto& turns = match_report::currentMatch()->report().turns;
    const std::size_t before = turns.back().activeSkillTriggered[0].size();
    tapOn(*glow());
    pass(0.3);
    look("skill");
    ASSERT_EQ(turns.back().activeSkillTriggered[0].size(), before + 1);
    pass(2);
    tapOn("ui-battle-options");
    // The server must arrive at the same score, which it can do only if the cast skill is taken
    // into account.
    EXPECT_EQ(serversScore(), shownScore());
}

// A replay in which he was the defender.
TEST_F(MatchSceneTest, AServersMatchIsWatched)
{
    const Begun match = arena();
    // Gives the user the name of the one who is challenged, so that he finds himself on the other
    // side of this match.
    cUserData::user().user_name = opponent()["user_name"].text();
    play(match);
    look("watched");
    for (const char* const button :
        {"ui-battle-switchPlayer ", "ui-battle-SanGuotechnical", "ui-battle-auto"})
        EXPECT_FALSE(isSeen(button)) << button;
    EXPECT_EQ(text("enemyName"), cUserData::user().user_name);
    // The server has decided this match already, so leaving it must show the result without
    // reporting anything.
    server.requests();
    tapOn("ui-battle-options");
    EXPECT_TRUE(isResult());
    for (const auto& request : server.requests())
        EXPECT_FALSE(request.name.ends_with("BattleEndReq"));
}

TEST_F(MatchSceneTest, NewUsersAreLedThroughTheDemoMatch)
{
    // A high count turns the tutorial on again, which the constructor has switched off with 0.
    GuideManager::state().guideCount = 100000;
    GuideManager::gotoGuide(GuideManager::mode::begin);
    GuideManager::hooks().openDemoMatch();
    until([] { return isThere("Top-Information"); });
    pass(0.2);
    EXPECT_EQ(text("playerScore") + ":" + text("enemyScore") + " " + text("matchTime_All"), "89:87 01<36");
    server.requests();
    std::vector<int> rows;
    std::string score;
    until(
        [&] {
            // guideID already points to the row that comes next, so the one on the screen is one
            // less.
            const int row = GuideManager::state().guideID - 1;
            // The condition runs many times while a row is shown. Comparing with the last entry
            // lists it once.
            if (row > 0 && (rows.empty() || rows.back() != row)) {
                rows.push_back(row);
                look("demo-" + std::to_string(row));
            }
            // The labels go away with the match, so the last score seen while it ran is kept for
            // the check below.
            if (isMatch())
                score = text("playerScore") + ":" + text("enemyScore");
            const auto overlay = GuideManager::state().guideLayer.lock();
            if (!overlay || !isMatch())
                return !isMatch();
            stage::tap({100, 300});
            // Where the demo waits for a skill, a tap beside it isn't enough, so a glowing one is
            // cast.
            if (const Widget* const light = glow())
                tapOn(*light);
            return !isMatch();
        },
        200);
    // The demo plays on the client alone, without a word to the server.
    EXPECT_THAT(server.requests(), testing::IsEmpty());
    EXPECT_THAT(rows, ElementsAre(1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11));
    EXPECT_EQ(score, "91:92");
    pass(1);
    EXPECT_TRUE(isThere("TextField_InputName"));
    EXPECT_EQ(cGameSave::settings().match_speed, 2);
}

// As the lineup editor begins it.
TEST_F(MatchSceneTest, TheTutorialExplainsTheFirstLeagueMatch)
{
    GuideManager::state().guideCount = 100000;
    GuideManager::gotoGuide(GuideManager::mode::jrv_battle);
    // A reference to the guide's own counter: setting it chooses the row to begin with, and
    // reading it later shows how far he has come.
    int& row = GuideManager::state().guideID;
    row = 7;
    // Waits a moment for each row, takes its picture and taps it away.
    const auto read = [&](int rows) {
        for (int n = 0; n < rows; ++n) {
            pass(0.3);
            look("taught-" + std::to_string(row));
            stage::tap({100, 300});
        }
    };
    const auto tapOnHud = [](std::string_view widget) { // skills' shows hide it for a while
        pass(0.3);
        until([] { return hud().visible(); });
        tapOn(widget);
        pass(0.3);
    };
    ASSERT_TRUE(Actions::JRVBattleBeginReq(1, 11));
    open(Value{{"match", 1}, {"stage", 11}, {"isHome", true}, {"club_id", 27}});
    EXPECT_FALSE(isSeen("ui-battle-options"));
    until([] { // between the announcement of the quarter and the jump ball he looks for himself
        tapOn("playerTactics/Image_41");
        return isThere("Close");
    });
    tapOn("Close");
    // Looking at the tactics on his own must not use up a row of the tutorial.
    EXPECT_EQ(row, 7);
    until([] { return !GuideManager::state().guideLayer.expired(); });
    while (row == 7) // the stage's own story
        read(1);
    // The match clock and the shot clock together, so that a standstill of just one of them would
    // show.
    const auto clocks = [] { return text("matchTime_All") + " " + text("matchTime"); };
    const std::string time = clocks();
    pass(5);
    read(1);
    // The tap before this has closed a row, but the match must still wait, because the next thing
    // to do is a tap on the tactics.
    pass(5);
    EXPECT_EQ(clocks(), time) << "the match waits while he reads, and until he has tapped";
    for (const char* const tactics : {"playerTactics/Image_41", "enemyTactics/Image_41"}) {
        tapOnHud(tactics);
        read(1);
        tapOn("Close");
    }
    read(1);
    for (const char* const logo : {"JRV-LOGO-1", "JRV-LOGO-2"}) {
        tapOnHud(logo);
        tapOn("Close");
    }
    read(2);

    tapOnHud("ui-battle-switchPlayer ");
    exchangeCentres();
    read(3);
    EXPECT_EQ(row, 11);
    // The guide moves on by itself once the exchange has taken place in the match, so this waits
    // and doesn't tap.
    until([&] { return row == 13; });
    look("exchanged");
    read(1);
    tapOnHud("ui-battle-options");
    EXPECT_TRUE(isResult());
}

TEST_F(MatchSceneTest, WhoSkipsTheFirstQuarterIsTaughtInTheSecond)
{
    GuideManager::state().guideCount = 100000;
    GuideManager::gotoGuide(GuideManager::mode::jrv_battle);
    GuideManager::state().guideID = 7;
    ASSERT_TRUE(Actions::JRVBattleBeginReq(1, 12));
    open(Value{{"match", 1}, {"stage", 12}, {"isHome", true}, {"club_id", 27}});
    const std::string before = text("quartersName");
    // The same care as with skipping elsewhere: no tap once the name has changed, or the second
    // quarter would be skipped too.
    until([&] { // before the jump ball
        const bool isSkipped = text("quartersName") != before;
        if (!isSkipped)
            tapOn("ui-battle-next");
        return isSkipped;
    });
    EXPECT_FALSE(GuideManager::state().guideLayer.expired());
    // The counter started at 7 and is one ahead of the row on the screen, so 8 means that row 7 is
    // being read.
    EXPECT_EQ(GuideManager::state().guideID, 8) << "he reads the first row";
    pass(0.5);
    look("taught-late");
    stage::tap({100, 300});
    pass(0.1);
    // With the row tapped away the tactics must open, as they do for someone who is taught in the
    // first quarter.
    tapOn("playerTactics/Image_41");
    EXPECT_TRUE(isThere("Close"));
}

TEST_F(MatchSceneTest, NewUsersWaitUntilTheyMaySkip)
{
    ASSERT_TRUE(trial().accepted);
    // Changes the level on the server alone; the request in the next line is what tells the
    // client.
    server.user("1")->info().set("level", 5);
    Actions::UserInfoReq();
    play(Value{{"match", 7}, {"stage", 4001}, {"club_id", 3}});
    const std::string quarter = text("quartersName");
    tapOn("ui-battle-next");
    look("wait");
    // The tap came too early and must leave the quarter as it is.
    EXPECT_EQ(text("quartersName"), quarter);
    // About 16.7 seconds, after which skipping should soon be possible. The loop below covers what
    // is left of the wait.
    pass(25 / 1.5);
    until([&] {
        // Here the tap comes before the look, so until() taps once more at the end. That does no
        // harm, since the name is compared with that of the first quarter.
        tapOn("ui-battle-next");
        return text("quartersName") != quarter;
    });
}
