// A match before its jump ball, and the scene over which the user's overlays open.
#pragma once

#include <utility>

#include "app/support.h"
#include "foundation/data/global_data.h"
#include "match/court/support_court.h"

// Sets up a match that has not begun and a scene with a background, over which a test opens the
// overlay it wants to try. The constructor puts the scene on the stage, and open adds an overlay
// to ground and lets a moment pass. Tests that need other players change report and build a match
// of their own from it.
class OverlayTest : public TownTest {
protected:
    OverlayTest()
    {
        scene = std::make_shared<Scene>("sceneGame");
        inMiddle(*ground, Sprite::create("League-Start-Background-ip.png"));
        scene->add(ground);
        stage::replaceAll(scene);
        stage::frame();
    }

    static simulation::MatchReport reportToShow()
    {
        simulation::MatchReport report = serverReport();
        report.teamIds = {7, 12};
        report.teamNames = {"西部全明星队员", "竹海熊猫"};
        int skill = 500000;
        // Counts up before assigning, so the first player gets 500001 and no two share a skill id.
        for (simulation::ReportPlayer& player : report.reportPlayers[0])
            player.skillId = ++skill;
        // By half: the attack's tactic and its level, then the defence's.
        report.tactics = {Value::list({Value::list({101, 3, 201, 2}), Value::list({102, 1, 202, 1})}),
            Value::list({Value::list({103, 4, 204, 5}), Value::list({104, 1, 206, 20})})};
        return report;
    }

    template <class Overlay, class... Arguments> Overlay& open(Arguments&&... arguments)
    {
        constexpr int drawingOrder = 1010;
        const auto overlay = std::make_shared<Overlay>(std::forward<Arguments>(arguments)...);
        ground->add(overlay, drawingOrder);
        pass(0.1);
        // The reference is good for as long as ground or someone else holds the overlay.
        return *overlay;
    }

    // Positions count from 0.
    court::Player& player(int team, int position) const { return match.team(team).at(position); }

    const std::shared_ptr<Layer> ground = std::make_shared<Layer>();
    // Must stay above match, which is initialised from it; members are built in the order of their
    // declaration.
    simulation::MatchReport report = reportToShow();
    court::Match match{{.report = report, .tables = court::Tables::ofGame()}};
};
