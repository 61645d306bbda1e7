/*
 * Carries an active skill from the user's wish to its effect on the court. A cast goes through two
 * stages: useSkill shows it and sets inUsing, then tryReleaseSkill holds it back until the player
 * is running freely and, where needed, has the ball. Only then do the stun, the player's new
 * status, the team's cooldown and the changed attributes follow. isPrepared tells beforehand
 * whether a cast fits the moment, and activelyRelease enters the user's cast into the turn and may
 * call for a pass. The skill's own cooldown counts turns, while the team's shared one blocks every
 * skill of that team.
 */
#include "match/court/skill.h"

#include <algorithm>
#include <cmath>

#include "foundation/device/game_config.h"
#include "foundation/effects/effects.h"
#include "match/court/match.h"
#include "match/court/pitch.h"
#include "match/simulation/match_report.h"

namespace court {

namespace {

constexpr double castTime = 0.5;    // seconds in which he does nothing else
constexpr int showLength = 40;      // frames, of real time
// Taken off the end of the show, so the shaking stops this much before the show does.
constexpr double shakes = 0.5;      // seconds of match time
constexpr double displayTime = 1.5; // seconds until the next attribute is shown

// The skill table numbers them.
constexpr int attackSkill = 1;
constexpr int defenceSkill = 2;
// The order matters: showEffects takes everything up to allTeamMates as a gain for his own side
// and the rest as a loss for the other.
enum Aim { self, teamMate, allTeamMates, opposite, allFoes };
enum ShotType { layup = 1, dunk = 2 };

// Most columns list a value for each level, some have one for all.
double atLevel(const Value& column, int level)
{
    // The level itself is the index, and a level below 1 reads the entry for level 1.
    return column.kind() == Value::Kind::list ? column.at(std::size_t(std::max(level, 1))).number()
                                              : column.number();
}

}

// Reads the skill's table row once; only mCD and inUsing change during play. If the row is bound
// to this very player, he gets a shorter cooldown and larger displayed numbers.
Skill::Skill(Match& ownMatch, Player& owner, int skillId, int skillLevel)
    : id(skillId)
    , level(skillLevel)
    , match(ownMatch)
    , player(owner)
{
    const Value row = match.tables().activeSkills[id];
    const bool bound = row["binding"].integer() == player.player_id;
    cd = row["CD"].number() - (bound ? row["exclusive_cd"].number() : 0);
    trigger = row["ATT"].integer();
    needsBall = row["ball_owner"].integer() == 1;
    shoots = row["is_shoot"].integer() == 1;
    shootType = row["skill_shoot_type"].integer();
    // Being bound is not enough for a clip of his own: a pos_restrict of -1 rules it out as well.
    special = bound && row["pos_restrict"].integer() != -1;
    target = row["target"].integer();
    duration = std::max(1.0, row["last"].number());
    dizzy = atLevel(row["dizzy"], level);
    nearOnly = row["distance"].number() > 0;
    for (std::size_t i = 0; i < displays.size(); ++i) {
        const std::string n = std::to_string(i + 1);
        const Value numbers = row["display_number" + n];
        const double number = numbers.isNone() ? 1 : atLevel(numbers, level);
        // A bound skill shows a tenth more, rounded up: 15 becomes 16.5 and then 17. Multiplying
        // by 11 before dividing keeps 50 at exactly 55, where a factor of 1.1 would come out a
        // trace above it and be rounded up to 56.
        displays[i]
            = {row["display_effect" + n].integer(), int(std::ceil(bound ? number * 11 / 10 : number))};
    }
}

bool Skill::isInCD() const
{
    return mCD > 0 || match.team(player.team_id).skill_global_cd > 0;
}

bool Skill::isPrepared(bool ignoreCooldown, bool passAllowed) const
{
    // The team's cooldown is tested by itself although isInCD covers it too, because
    // ignoreCooldown may waive only the skill's own turns.
    if (match.team(player.team_id).skill_global_cd > 0 || inUsing || match.team_attack_times >= 1
        || (isInCD() && !ignoreCooldown))
        return false;
    return fitsMoment() && (!needsBall || player.isBallOwner() || willHaveBall(passAllowed));
}

bool Skill::fitsMoment() const
{
    if (match.status() != MatchStatus::normal || !player.isAvailable())
        return false;
    const bool attacks = player.isTeamAttack(), defends = player.isTeamDefend();
    if ((trigger == defenceSkill && !defends) || (trigger == attackSkill && !attacks))
        return false;
    // Defenders cast in their own half, attackers in the other one.
    if ((defends && !player.inSelfYard()) || (attacks && player.inSelfYard()))
        return false;
    if (trigger == defenceSkill && player.distance2SelfGoal() >= cPitch::SHOOT_LINE)
        return false;
    // Whoever is about to catch a pass may cast too, as the skill waits in tryReleaseSkill until
    // he runs freely again.
    return player.getStatus() == Status::runoff
        || (player.getStatus() == Status::wait2receive && match.mode != MATCH_MODE::DEMO);
}

// Only the user's players have the ball passed to them for it.
bool Skill::willHaveBall(bool passAllowed) const
{
    if (isPVPMatch(match.mode) || player.team_id != match.userTeam || match.mode == MATCH_MODE::DEMO)
        return false;
    return match.ball.receiver == &player || passAllowed || canGetPass();
}

bool Skill::canGetPass() const
{
    const Player* owner = match.ball.owner;
    return !player.inSelfYard() && owner && owner->getStatus() == Status::runoff && !owner->hasSkillInUsing();
}

// Does not start the show itself. If the match report turns the cast down, nothing happens, not
// even the pass. Team and position go there counted from 1.
void Skill::activelyRelease()
{
    if (!match_report::manuelReleaseActiveSkill(trigger, player.team_id + 1, player.position_id + 1,
            match.turn(), match.mode == MATCH_MODE::DEMO))
        return;
    // No pass is needed if he has the ball or it is already on its way to him.
    const bool wantsPass = needsBall && !isPVPMatch(match.mode) && player.team_id == match.userTeam
        && !player.isBallOwner() && match.ball.receiver != &player;
    if (!wantsPass || !canGetPass())
        return;
    if (shoots)
        match.team(player.team_id).finishRunoff();
    match.ball.owner->passBall(&player);
}

// The cast has no effect on play yet apart from holding the player for castTime. mCD is set here
// and again in useSkill2, so the turns count from the moment of effect.
void Skill::useSkill()
{
    Team& team = match.team(player.team_id);
    mCD = cd;
    player.mActionTime = castTime;
    inUsing = true;
    match.view().showSkill(player, id);
    // Frames of real time are turned into match time, so the show keeps its length on the screen
    // at any match speed.
    match.skillShowTime = frames(showLength) * match.matchTimeScale();
    match.skillShakeEndTime = match.skillShowTime - shakes;
    ++team.team_turn_skill_index;
    if (shoots)
        team.finishRunoff();
    match.view().playSkillSound(id);
    // The queued call holds a pointer to this skill, so the skill must stay alive and in place
    // until it has run.
    match.addEvent(0, [this] { showEffects(); });
}

void Skill::showEffects()
{
    const bool raises = target <= allTeamMates;
    const int side = raises ? player.team_id : 1 - player.team_id;
    if (target < allTeamMates)
        showEffects(player, raises);
    else if (target == opposite)
        showEffects(player.foePlayer(), raises);
    else
        for (Player* each : match.team(side).team_players)
            showEffects(*each, raises);
}

void Skill::showEffects(Player& whom, bool raises)
{
    int shown = 0;
    for (const Display& display : displays) {
        if (display.kind < 1 || display.kind > int(cFX::skill_property_attachment_name.size()))
            continue;
        // Only valid kinds take up a place in the row: if the second of three is skipped, the
        // others appear after 0 and 1.5 seconds.
        match.addEvent(displayTime * shown++, [this, &whom, display, raises] {
            match.view().showAttribute(whom, display.kind, display.number, raises);
        });
    }
    whom.update_buff(raises);
}

// As long as this returns false, inUsing stays set and the cast is still pending. A shot also
// waits until he stands where he can shoot from.
bool Skill::tryReleaseSkill()
{
    if (!inUsing || player.getStatus() != Status::runoff)
        return false;
    const bool hasBall = player.isBallOwner();
    if (needsBall && (!hasBall || (shoots && !player.isPlayerInRightPosition2shot(true))))
        return false;
    useSkill2();
    return true;
}

void Skill::useSkill2()
{
    // What is left of the cast's hold ends here, so that it doesn't outlast the cast.
    player.mActionTime = 0;
    inUsing = false;
    mCD = cd;
    stunOpponents();
    player.resetVelocity();
    // Only his own has a clip. A shot would come before the steal that ends the turn.
    const bool hasClip = special && !(shoots && match.turn().failId == simulation::FailId::steal);
    player.setPlayerStatus(hasClip ? releaseStatus() : Status::runoff);
    if (shoots)
        player.steering.target = {player.pos};
    match.team(player.team_id).skill_global_cd = game_config::SKILL_GLOBAL_CD;
    applyEffects();
}

// Player::skillStep breaks off skillWithoutBall once he has the ball, and the other four once he
// has lost it, so the choice here must agree with needsBall. A shot that is neither layup nor dunk
// becomes skillBackShoot.
Status Skill::releaseStatus() const
{
    if (shoots)
        return shootType == layup ? Status::skillLayup
            : shootType == dunk   ? Status::skillDunk
                                  : Status::skillBackShoot;
    return needsBall ? Status::skillWithBall : Status::skillWithoutBall;
}

bool Skill::isLayup() const
{
    return special && releaseStatus() == Status::skillLayup;
}

void Skill::stunOpponents()
{
    if (dizzy <= 0)
        return;
    // The distance column only switches the limit on; the radius itself is the pitch's
    // ZONE_DEFEND_RADIUS.
    for (Player* foe : match.team(1 - player.team_id).team_players)
        if (!nearOnly || vec::distance(foe->pos, player.pos) <= cPitch::ZONE_DEFEND_RADIUS)
            foe->stun(dizzy);
}

void Skill::applyEffects()
{
    // Both teams are handed over whatever the skill aims at, in the order of team_id. The pointers
    // lead to the players' own effects, not to copies.
    simulation::CourtTargets targets;
    for (int side = 0; side < 2; ++side)
        for (Player* each : match.team(side).team_players)
            targets[std::size_t(side)].push_back(&each->effects);
    match_report::applyActiveSkillEffect(
        {id, double(level), duration, player.team_id + 1, player.position_id + 1}, targets);
}

void Skill::update_turn()
{
    // Stops at zero, so a fraction costs a whole turn: 2.5 needs three calls.
    mCD = std::max(0.0, mCD - 1);
}

}
