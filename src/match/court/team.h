// One side of a match: who plays and who sits on the bench, and its set play.
#pragma once

#include <array>
#include <deque>
#include <vector>

#include "foundation/device/game_config.h"
#include "match/court/formations.h"
#include "match/court/player.h"
#include "match/simulation/records.h"

namespace court {

class Match;

// Turns until the user may substitute again.
inline constexpr int TEAM_SUB_CD = (8 * game_config::MATCH_QUARTER_TURN + 29) / 30;

class Team {
public:
    Team(Match& match, int teamId, const std::vector<simulation::ReportPlayer>& players);

    const int team_id;           // 0 defends the left basket
    void update(double seconds); // one step: first the players', then that of the set play
    int club() const;            // whose kit it wears, 1 to 30

    // --- who plays
    std::deque<Player> team_players_raw;    // as the report lists them; never reordered
    std::array<Player*, 5> team_players{};  // on the court: C, PF, SF, SG, PG
    std::vector<Player*> team_subs_players; // on the bench
    std::vector<Player*> team_sub_seque;    // all of them, as the user wants them to play

    Player& at(int position) const { return *team_players.at(std::size_t(position)); }
    Player& inSlot(int slot) const; // from 1; the centre for a slot that isn't on the court
    void manuelSubstitute(simulation::TurnRecord& record);     // what the user wants becomes part of the turn
    void autoSubstitute(const simulation::TurnRecord& record); // shows what the turn has changed
    void syncrosizeTeamInfoWithMatchReport(const simulation::TurnRecord& record, bool noPanels); // seats them
    int team_subs_cd = 0; // turns until the user may substitute again

    // --- the set play of this possession
    void initRunOff();
    void finishRunoff(); // somebody shoots now
    bool isRunoffFinished() const { return runoff_timeline > int(play->steps.size()); }
    bool allTeamInPosition() const;
    bool isKeyPlayer(int position) const { return play->isKeyPlayer(position); }
    int ballHolder() const; // the position that is to have the ball now
    Spot attackSpot(int position) const { return spot(play->at(runoff_timeline).spots, position); }
    Vec2 defenceSpot(int position) const { return spot(*defence, position).at; }
    int runoff_timeline = 1;    // its step, from 1
    double runoff_duration = 0; // of this step, or since the last one

    // --- what it has done
    void updateTeamScore(int points) { team_score += points; }
    int team_score = 0;
    int score_inARow = 0; // since the others scored last
    void forgetPass();
    Player* mLastPasser = nullptr;
    double mLastPassTime = 0;
    int team_turn_skill_index = 1; // which of the turn's casts comes next
    double skill_global_cd = 0;    // seconds until anybody may cast again
    int tactics_id = 0;            // of the offence

private:
    Spot spot(const Spots& spots, int position) const;
    void changeTactics(int half);
    void resetTeamInPosition();
    void runPlay(double seconds);
    bool isStepOver() const;
    void passToHolder();
    void advance();

    Match& match;
    const Play* play = nullptr;
    const Spots* defence = nullptr;
};

}
