// A player on the court. He decides nothing: the turn's record says who scores, steals, blocks and rebounds,
// and he stages it by running, jumping and playing his clips.
//
// player.cpp       who he is and what he sees
// player_status    what he is doing, step by step, and how it looks
// player_behaviour where he goes while he is doing nothing in particular
// player_actions   what he does with the ball, or against it
// player_skills    skills of his own, and those of others that act on him
// offers           what only scripts and tools ask of him
#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "core/value.h"
#include "match/court/actor.h"
#include "match/court/clips.h"
#include "match/court/kinds.h"
#include "match/court/skill.h"
#include "match/court/steering.h"
#include "match/court/view.h"
#include "match/simulation/court_effects.h"
#include "match/simulation/passive_skills.h"
#include "match/simulation/records.h"

namespace court {

class Match;
class Team;

inline constexpr double PLAYER_HEIGHT = 90;
inline constexpr double ANIM_TIME_PIECE = 0.033; // a frame of the clips, in seconds
constexpr double frames(int number)
{
    return number * ANIM_TIME_PIECE;
}

class Player : public Actor {
public:
    // Without a player id in the record it is an empty place, which does nothing.
    Player(Match& match, const simulation::ReportPlayer& record, int team, int position);
    Player(const Player&) = delete;
    Player& operator=(const Player&) = delete;

    // --- who he is
    const int player_id;
    const int team_id; // 0 or 1
    int position_id;   // 0 to 4: C, PF, SF, SG, PG
    const std::optional<int> report_skill_id;
    double stamina, max_stamina; // percent
    Value property;              // a copy of his row in the player table; attributes of 0 are 60 in it
    std::optional<Skill> skill;
    simulation::SkillTarget effects; // of everybody's skills on him
    double power = 0;                // this and the next are for the screens around the court
    int star = 1, level = 1, rank_id = 1, train_lv = 1;

    bool isReal() const { return player_id != 0; }
    Team& team() const;

    // --- what he does
    void update(double seconds); // one step
    void setPlayerStatus(Status next);
    Status getStatus() const { return status; }
    void prepareTipOff() { setPlayerStatus(Status::prepare_tipoff); }
    Vec2 throwInSpot() const; // where he stands while the ball is thrown in
    ClipRun clip;
    bool mirrored = false;
    SteeringBehaviors steering;
    bool runoff_done = false; // his part in this step of the set play

    // --- what he sees
    bool isBallOwner() const;
    bool isTeamCompeteBall() const; // nobody has the ball or is about to get it
    bool isTeamAttack() const;
    bool isTeamDefend() const;
    bool isAvailable() const; // on the floor and free to act
    bool inSelfYard() const;
    bool isKeyPlayer() const;
    Player& foePlayer() const; // his direct opponent
    const std::array<Player*, 5>& getFoeList() const;
    Vec2 foeGoal() const; // the basket that he attacks
    Vec2 selfGoal() const;
    double distance2FoeGoal() const { return vec::distance(pos, foeGoal()); }
    double distance2SelfGoal() const { return vec::distance(pos, selfGoal()); }
    double distance2Ball() const;

    // --- what he does with the ball
    void pickBall();
    void passBall(Player* receiver = nullptr); // by default the centre, and from him the power forward
    bool isPlayerInRightPosition2shot(bool fromSkill); // if he isn't, he goes there
    bool isReady2shoot() const;
    void tryScore();

    // --- skills
    void tryReleaseActiveSkill(); // stages what the turn's record says of him
    bool hasSpecialActiveSkill() const { return skill && skill->isSpecial(); }
    bool hasSkillInUsing() const { return skill && skill->inUsing; }
    void showPassiveSkill(simulation::Event event);
    void update_buff();             // a turn has ended
    void update_buff(bool raising); // a skill has just changed him
    void stun(double seconds);
    double mActionTime = 0; // seconds in which he is busy casting

    // --- for scripts and tools
    Player* closestPlayer(int team) const; // who is available; none when nobody is
    Player* closestSelfTeamPlayer() const { return closestPlayer(team_id); }
    Player* closestFoeTeamPlayer() const { return closestPlayer(1 - team_id); }
    Player* foeInDirectionToDest(Vec2 destination) const; // who stands in his way
    bool isFoeInDangerousDistance(const Player& foe) const;
    int numberOfFoeWhoDefendCloseOnMe() const;
    int nClubMate() const; // how many of the team are of his club, he included
    bool isSameTeam(const Player& other) const { return other.team_id == team_id; }
    std::string primaryPosition() const { return property["position"].text(); } // "PG"
    std::string secondaryPosition() const { return property["position2"].text(); }
    bool availableForSpecialPosition(std::string_view letters) const;
    bool isInPrimaryPosition() const;
    bool isInSecondaryPosition() const;
    void runOff();
    void wander();      // about the middle of the court
    void beKnockDown(); // he lies there for a while
    void battleRoar();  // nobody steals from him for a while

private:
    void enterStatus();
    void stepStatus();
    void runOffStep();
    void playRunOffClip();
    void closeIn();
    void receiveStep();
    void shootStep();
    void dunkStep();
    void boxOutStep();
    void skillStep();
    void endSkillClip();
    void moveAsClipSays();
    void runOffWhen(bool done);
    void tryEnterRunOffNoWaitAnimEnded();
    bool hasLanded() const { return clip.ended && height == 0; }
    bool after(int frameCount) const { return statusTime > frames(frameCount); }
    static constexpr int catchFrames = 11; // of its clip, until the hands close around the ball
    void skipFrames(int frameCount) { advanceClip(frames(frameCount)); }
    void hold() { clipStep = 0; }
    void moveOn(double seconds);
    void stopAtLines();

    void setPlayerAnimation(Clip next, std::optional<Sector> sector = std::nullopt);
    Sector sectorOfLoop() const;
    bool isCalm() const;
    Sector facing(Vec2 point) const { return sectorOf(point - pos); }
    void advanceClip(double seconds);
    void onAnimationEvent(ClipEvent event);

    void resetSteeringAISwitcher();
    void arriveAt(const Target& target);
    void pursueBall();
    void update_match_normal();
    void update_match_dead(bool serving);
    bool catchPass();
    bool fetchBall();
    void takePosition();
    void competePosition();
    void attackPosition();
    Player& guardedFoe() const;
    void defendPosition();
    void serveBall();
    void releaseSkillAutomatically();

    void passBall2(Player& receiver);
    bool willBallPenetrateMe() const;
    int shotKind() const;
    bool willBeBlocked() const;
    bool passesToNamed();
    bool awaitsDefender() const;
    void jumpShoot();
    bool isGuardedBy(const Player& foe) const;
    void callBlockers();
    void shootBall(bool dunk, bool layup);
    void throwBall(bool layup);
    void slamBall();
    void planBlock(double flight);
    void cap();
    void slamDunk();
    void slamDunk2();
    void jumpBlock();
    bool canSteal() const;
    void stealBall();
    void stealBall2();
    void tryScreen(Player& opponent);
    bool tryRebound();
    void getRebound();
    void dribble() { arriveAt({foeGoal()}); }

    void showAura(bool buffed, bool debuffed);

    Match& match;
    const std::shared_ptr<const ClipTimings> timings;

    Status status = Status::prepare_tipoff;
    double statusTime = 0; // seconds since it was set
    double clipTime = 0;   // since the clip began, held or not
    double lookTime = 0;   // since it did, or since he has turned round
    double clipStep = 0;   // how far the clip goes on in this step
    Vec2 pull;             // how his velocity changes in a second, by his own will
    Sector lastDirection = 0;
    // What the clip asks for.
    bool holdsPosition = false, movesForward = false, teleports = false;
    double stunTime = 0, invincibleTime = 0; // seconds left
    double sinceDecision = 0;                // since he has last decided something
};

}
