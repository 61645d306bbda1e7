// A match on the court. What happens in it is decided already, turn by turn, by its report; the court stages
// that in steps of a thirtieth of a second of match time.
//
//     court::Match match({.report = report, .tables = court::Tables::ofGame(), .view = &view});
//     match.start();
//     match.update(seconds); // every frame, until isFinished()
//
// match.cpp  the loop, the clocks and the state of play
// turns.cpp  what the report says of this turn, and what happens between two turns
#pragma once

#include <array>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "core/value.h"
#include "match/court/ball.h"
#include "match/court/calls.h"
#include "match/court/contest.h"
#include "match/court/formations.h"
#include "match/court/kinds.h"
#include "match/court/strategist.h"
#include "match/court/team.h"
#include "match/court/view.h"
#include "match/simulation/records.h"

namespace court {

inline constexpr double stepTime = 1.0 / 30;

// What the court knows of the design tables.
struct Tables {
    Formations formations;
    Value players, activeSkills, passiveSkills, strategistSkills;

    static Tables ofGame();
};

struct Setup {
    // Whole, when the server has decided the match. Otherwise that of match_report::currentMatch() after its
    // first step: the court has each further turn decided when it gets there. Report and view have to outlive
    // the match.
    simulation::MatchReport& report;
    Tables tables;
    MATCH_MODE mode = MATCH_MODE::JRV;
    int userTeam = 0; // the second one only in matches that the server has decided
    int speed = 1;    // 1 to 3
    View* view = nullptr;
    // The clips of the figure that somebody gets; without it they are the usual ones.
    std::function<std::shared_ptr<const ClipTimings>(const Player&)> clips = {};
};

class Match {
public:
    explicit Match(Setup setup); // throws when the report has no turn
    Match(const Match&) = delete;
    Match& operator=(const Match&) = delete;

    // --- running it
    void start();                                           // the teams line up for the jump ball
    void update(double seconds);                            // of real time, since the last frame
    void matchStep();                                       // one step of match time
    double between() const { return unstepped / stepTime; } // 0 to 1: how far the next step has come
    void setSpeed(int speed);
    double matchTimeScale() const { return timeScale; } // match seconds in a real one
    void pauseGame() { pausedByUser = true; }
    void resumeGame() { pausedByUser = false; }
    bool isGamePaused() const;
    bool isFinished() const { return finished; }

    // Calls at a later time, by the match's clock or by the real one. Both stand while the match is paused.
    void addEvent(double delay, std::function<void()> call) { events.add(delay, std::move(call)); }
    void later(double delay, std::function<void()> call) { realEvents.add(delay, std::move(call)); }

    // --- who takes part
    const MATCH_MODE mode;
    const int userTeam; // the user's, 0 or 1
    Ball ball;
    Team& team(int id) const { return *teams.at(std::size_t(id)); }
    Team& usersTeam() const { return team(userTeam); }
    std::optional<JunshiSkill> junshiSkill; // of the user's team
    bool releasesSkills = false;            // the user leaves his players' skills to the court
    const Tables& tables() const { return setup.tables; }
    View& view() const { return *setup.view; }
    void setView(View* view) { setup.view = view ? view : &noView; } // from now on
    std::shared_ptr<const ClipTimings> clipsOf(const Player& player) const;

    // --- the state of play
    MatchStatus status() const { return matchStatus; }
    void setMatchStatus(MatchStatus next, QUARTER_SKIP skip = QUARTER_SKIP::HAS_ALL);
    double mMatchTimelapsed = 0;        // since the status has changed
    double mPlayerControllBallTime = 0; // since the ball's owner has got it
    int team_attack_times = 0;          // shots in this turn
    Contest contest;
    Player* closestToBall(int team) const { return chasers.at(std::size_t(team)); }
    std::span<Actor* const> obstacles() const { return onCourt; } // everybody who plays
    void throwIn(int team);            // is prepared; the shooting guard serves the point guard
    const Player* whoThrowsIn() const; // while he goes to the ball; nobody at other times

    // --- shows, in seconds of match time. All but the dunk's hold the match.
    double skillShowTime = 0, skillShakeEndTime = 0;
    double junshiSkillShowTime = 0;
    double slamDunkShowTime = 0;
    bool isDark() const { return skillShowTime > 0; } // only who casts a skill is in the light
    bool isShaking() const { return shaking; }

    // --- the clocks, in seconds
    struct Clock {
        int match = 0, shot = 0;
    };
    const Clock& shownTime() const { return shown; }
    int end_match_cd = 0;        // ticks until the user may skip to the end of a quarter
    void fastForawrdMatchTime(); // to the beginning of this turn
    void reset24SecTime();

    // --- turns
    int turn_cnt = 0;      // 1 to 120; 0 until the jump ball is won, 121 after the last one
    int match_quarter = 1; // 5 when the match is over
    const simulation::MatchReport& report() const { return setup.report; }
    simulation::TurnRecord& turn() const; // what happens in this one
    int attackingTeam(int turn) const;
    bool shotGoesIn() const;
    Player& getReboundWinner() const;
    bool isReboundWinner(const Player& player) const;
    void turnAcc(QUARTER_SKIP skip = QUARTER_SKIP::HAS_ALL, bool noPanels = false); // it is over
    void nextQuarter(bool sameQuarter = false);
    void skip2QuarterEnd();
    void skipTo(int turn); // nothing of what lies before it is seen

    // --- the tutorial
    std::map<int, std::vector<std::string>> turn_event; // texts to be shown after a turn
    int demo_tutorial_count = 0;                        // the match waits while it is above 0
    Skill* playerSkill = nullptr;                       // that the user is to cast

private:
    void checkReport();
    void formationTipOff();
    void tipOff();
    void playerStandInPosition();
    void pausedStep();
    void runningStep();
    void showNextTurnEvent();
    void calcCloestPlayers();
    void keepApart();
    void stopEverybody();
    void finishQuarter(QUARTER_SKIP skip);
    void showQuarter(int quarter, bool sameQuarter);
    void lineUp();
    void endDemo();
    void matchFinished();
    void updateMatchTime();

    void startCooldowns(const simulation::TurnRecord& ended);
    void decideNextTurn(simulation::TurnRecord& ended);
    void callCrowd();
    void tickSkills();
    void tickTeam(Team& team, const simulation::TurnRecord& ended, bool noPanels);
    void checkScore();
    void startSetPlays();

    Setup setup;
    View noView;
    std::array<std::unique_ptr<Team>, 2> teams;
    std::array<Player*, 2> chasers{};
    std::array<Actor*, 10> onCourt{};

    MatchStatus matchStatus = MatchStatus::normal;
    int speed = 1;
    double timeScale = 0;
    double unstepped = 0;  // match time
    int stepsInSecond = 0; // of open play
    Calls events, realEvents;
    Clock clock, shown;
    bool pausedByUser = false, shaking = false, finished = false;
    std::vector<std::string> turnEvents; // still to be shown, the last one first
    bool turnEventOpen = false;
    int assaultTurn = 1;    // when the crowd calls next
    double untilResult = 0; // seconds of real time after the last turn; its ball falls through the net first
};

}
