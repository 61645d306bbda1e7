// A match as the user has it before him: the court, and around it the score board, his players and his
// buttons. It also shows what comes between the turns, and lets the tutorial speak.
#pragma once

#include <array>
#include <functional>
#include <memory>
#include <optional>

#include "match/court/view/court_view.h"
#include "match_screens/controls/match_controls.h"
#include "match_screens/controls/score_board.h"
#include "match_screens/controls/skill_panel.h"
#include "match_screens/controls/strategist_panel.h"
#include "match_screens/match_entry.h"
#include "match_screens/opening/demo_lesson.h"

class MatchView : public court::CourtView {
public:
    // `end` is called when the match is over, and when the user leaves it.
    MatchView(court::Match& match, const MatchEntry& entry, std::function<void()> end);

    void update(double seconds); // of real time, since the last frame
    void close();                // the match is over: only the exit can still be tapped
    void leaveCourt();           // what follows stands over the court alone

    // --- the tutorial
    void captionEnded(); // that of the demo match, which waits for it
    void turnEventRead();

    // --- what the court tells
    void step() override;
    void showTactics(int team, int tacticsId) override { board.showTactics(team, tacticsId); }
    void updateSkillPanel(int team, int slot) override;
    void showSubstitute(int team, const court::Player& out, const court::Player& in, int n) override;
    void cleanSubsInfo() override;
    void turnEnded() override;
    void showVersus(const Ended& ended) override;
    void tippedOff() override;
    void showQuarter(int quarter, const Ended& ended) override;
    void showTurnEvent(std::string_view text, const Ended& closed) override;
    void matchFinished() override { end(); }
    bool teachesSkill(const court::Player& player) override;

protected:
    void hideGameUI() override { hud.setVisible(false); }
    void showGameUI() override { hud.setVisible(true); }
    std::optional<Vec2> skillPanel(const court::Player& player) const override;

private:
    SkillPanel& addPanel(int position);
    void wireScoreBoard();
    void castSkill(int position);
    void teach();

    court::Match& match;
    const Value stageId;
    const std::function<void()> end;

    Layer& hud;
    Widget& layout;
    ScoreBoard board;
    std::array<SkillPanel*, 5> panels{}; // by position
    MatchControls controls;
    StrategistPanel strategist;
    std::array<Node*, 2> substitutes; // the names of who comes and goes, by team; hidden with the rest
    Node* lock = nullptr;             // lies over the buttons when the match is over

    std::optional<DemoLesson> lesson; // while the tutorial leads through the demo match
    Ended eventRead;                  // called when the user has read what was said after a turn
    int substitutionRest = 0;         // as in the last turn
    bool isTaught = false;            // what the tutorial says after the jump ball
};
