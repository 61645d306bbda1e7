/*
 * Builds a player from his record in the report and his row in the tables, then answers what he
 * sees of the play. Those answers are worked out at each call from the ball and the two teams, so
 * they hold no state of their own. Attack, defence and a loose ball exclude one another: they
 * follow from the ball's owner, or from its receiver while nobody owns it.
 */
#include "match/court/player.h"

#include <string>

#include "foundation/data/global_data.h"
#include "foundation/device/game_config.h"
#include "match/court/log.h"
#include "match/court/match.h"
#include "match/court/pitch.h"

namespace court {

namespace {

constexpr double yardOverlap = 50; // how far over the centre line one's own half reaches

// Without a row he gets an empty record, in which no attribute is filled in. A maximum speed of 0
// is left as it is.
Value cardOf(const Match& match, int playerId)
{
    constexpr double least = 60;
    const Value row = match.tables().players[playerId];
    const Value card = row.isNone() ? Value::record() : row.copy();
    for (const std::string_view key : global_data::all_player_property_keys)
        if (key != game_config::KEY_MAX_SPEED && card.has(key) && card[key].number() == 0) {
            log("  player : %d has a nil property : %s , set with 60", playerId, key);
            card.set(key, least);
        }
    return card;
}

}

// Members are initialised in the order of their declaration, and match comes after property, so
// cardOf has to be given the parameter. clipsOf gets a player whose id and property are set, but
// whose body hasn't run yet.
Player::Player(Match& ownMatch, const simulation::ReportPlayer& record, int team, int position)
    : player_id(record.playerId)
    , team_id(team)
    , position_id(position)
    , report_skill_id(record.skillId)
    , stamina(record.energy)
    , max_stamina(record.maxEnergy)
    , property(cardOf(ownMatch, player_id))
    , effects{.playerId = player_id, .buffs = {}, .debuffs = {}}
    , match(ownMatch)
    , timings(ownMatch.clipsOf(*this))
{
    // A missing skill id compares as not above 0, so the dereference behind it is reached only
    // with a value.
    if (report_skill_id > 0 && !match.tables().activeSkills[*report_skill_id].isNone())
        skill.emplace(match, *this, *report_skill_id, int(record.skillLevel.value_or(1)));
    setPlayerStatus(Status::prepare_tipoff);
}

Team& Player::team() const
{
    return match.team(team_id);
}

bool Player::isBallOwner() const
{
    return match.ball.owner == this;
}

bool Player::isTeamCompeteBall() const
{
    return !match.ball.owner && !match.ball.receiver;
}

bool Player::isTeamAttack() const
{
    const Player* holder = match.ball.owner ? match.ball.owner : match.ball.receiver;
    return holder && holder->team_id == team_id;
}

bool Player::isTeamDefend() const
{
    return !isTeamCompeteBall() && !isTeamAttack();
}

bool Player::isAvailable() const
{
    return height == 0 && stunTime == 0 && mActionTime == 0;
}

bool Player::inSelfYard() const
{
    // The halves overlap: between -50 and 50 a player of either team is in his own.
    return selfGoal().x < 0 ? pos.x < yardOverlap : pos.x > -yardOverlap;
}

bool Player::isKeyPlayer() const
{
    return team().isKeyPlayer(position_id);
}

Player& Player::foePlayer() const
{
    return match.team(1 - team_id).at(position_id);
}

const std::array<Player*, 5>& Player::getFoeList() const
{
    return match.team(1 - team_id).team_players;
}

Vec2 Player::foeGoal() const
{
    return cPitch::getGoalLogicPosition(1 - team_id);
}

Vec2 Player::selfGoal() const
{
    return cPitch::getGoalLogicPosition(team_id);
}

double Player::distance2Ball() const
{
    return vec::distance(pos, match.ball.pos);
}

}
