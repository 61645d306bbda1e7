// A match that is just over, made up so that every number in it is known, and the page that follows it.
#pragma once

#include "app/support.h"
#include "core/json.h"
#include "match/court/support_court.h"
#include "match_screens/scene_game.h"
#include "protocol/actions/team.h"

// Describes a finished match in a few numbers and turns it into the state from which the result
// page is built. The fixture enters a PlayedMatch in place of the real match scene; play then
// writes mode, report and input into sceneGame::played(). end does the same and opens the page at
// once, while a test that calls play alone can let the page open through the matchSettled event,
// which PlayedMatch answers. The played match has to be written before the page opens.
struct MadeMatch {
    court::MATCH_MODE mode = court::MATCH_MODE::JRV;
    std::array<int, 2> scores{100, 90};
    std::array<Value, 2> clubs{11, 5}; // the user's is 11
    int ownPlayers = 10;
    // Counts from 1, so 0 empties no place. A number above ownPlayers has no effect.
    int emptySlot = 0;            // among them
    std::vector<Told> turns = {}; // the first team attacks in the first one, then they take turns
};

// In the place of the match's own scene.
struct PlayedMatch : BasicScene {
    PlayedMatch()
        : BasicScene(SceneManager::matchScene)
    {
    }
    void updateUI(std::string_view event, const Value& data) override
    {
        // Other events are ignored, so the page opens here on the settlement alone.
        if (event == SceneManager::matchSettled)
            sceneGame::openMatchResultLayer(data);
    }
};

class ResultTest : public TownTest {
protected:
    ResultTest()
    {
        // Simple scenes named "another" take the place of these three, so a test can see that the
        // user has left without the real screens being built.
        for (const scene_mode mode : {scene_mode::power_up, scene_mode::skill, scene_mode::equip})
            SceneManager::registerScene(
                mode, [](const Value&, const Value&) { return std::make_shared<BasicScene>("another"); });
        Actions::RoleInfoReq();
        enterMatch();
        // Takes out the requests made so far, so that asked starts with those the test itself
        // causes.
        server.requests();
    }

    static void enterMatch()
    {
        const auto match = std::make_shared<PlayedMatch>();
        inMiddle(*match, Sprite::create("League-Start-Background-ip.png"));
        stage::replaceAll(match);
        // Set by hand, because the scene was put on the stage directly and not through
        // SceneManager.
        SceneManager::state().cur_scene = match;
        SceneManager::state().cur_scene_module = match;
        stage::frame();
    }

    void end(const MadeMatch& played, const Value& settlement = {})
    {
        play(played);
        sceneGame::openMatchResultLayer(settlement);
        stage::frame();
    }

    void play(const MadeMatch& played) const
    {
        constexpr std::array own{
            100013, 100173, 100008, 100083, 100005, 100225, 100055, 100110, 100107, 100209};
        simulation::MatchReport report;
        for (int slot = 0; slot < 10; ++slot) {
            // The user's team may be shorter than ten, while the opponent gets ten players, 100001
            // to 100010. With ownPlayers 8 and emptySlot 3 the list has eight entries, the third
            // with id 0.
            if (slot < played.ownPlayers)
                report.reportPlayers[0].push_back(
                    {slot + 1 == played.emptySlot ? 0 : own.at(std::size_t(slot)), 100, 100, {}, {}});
            report.reportPlayers[1].push_back({100001 + slot, 100, 100, {}, {}});
        }
        report.teamIds = played.clubs;
        report.teamNames = {"篮球经理", "竹海熊猫"};
        report.scores = played.scores;
        report.attackTeamIndex = 1;
        for (const Told& turn : played.turns)
            report.turns.push_back(turnOf(turn, int(report.turns.size()) + 1));
        // input is written out here, so a test that wants other input must set it before play.
        sceneGame::played() = {played.mode, report, json::write(input)};
    }

    static bool isThere(std::string_view name) { return stage::runningScene()->findNode(name); }
    static bool isVisible(std::string_view name)
    {
        // get returns a reference and so expects the widget to exist; ask isThere where it may be
        // missing.
        return stage::runningScene()->get<Widget>(name).visible();
    }

    std::vector<std::string> asked()
    {
        // Covers the requests since the list was last taken, in the order in which the server
        // holds them.
        std::vector<std::string> names;
        for (const GameServer::Request& request : server.requests())
            names.push_back(request.name);
        return names;
    }

    Value input = Value::list(); // what the simulation was told of the teams
};
