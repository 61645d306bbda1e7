/*
 * Replays a match report turn by turn and credits each event to the player who stood in the slot
 * at that moment. Reports name slots, while the result is kept by player id; the list of ids by
 * slot links the two and changes with each substitution. Within a turn, minutes, shot and skills
 * are counted before the substitutions take effect. The teams' scores are copied from the report,
 * not summed from the players.
 */
#include "match_screens/box_score.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <string>
#include <utility>

#include "foundation/data/global_data.h"
#include "foundation/device/game_config.h"

namespace match_screens {

namespace {

using simulation::FailId;
using simulation::TurnRecord;

// The cast comes first so that nothing is divided in whole numbers: a quarter of 720 seconds in 50
// turns would give 0.24 minutes a turn, but 0 with integers.
constexpr double turnMinutes
    = double(game_config::MATCH_QUARTER_TIME_LENGTH) / game_config::MATCH_QUARTER_TURN / 60;
constexpr double countedAssists = 0.7; // of those that the set plays suggest

// Plays the match's substitutions again, so that a slot leads to whoever was there.
class Scorer {
public:
    Scorer(const simulation::MatchReport& matchReport, const Value& setPlays)
        : report(matchReport)
        , plays(setPlays)
    {
        for (std::size_t team = 0; team < 2; ++team)
            for (const simulation::ReportPlayer& player : report.reportPlayers[team]) {
                // Empty slots are kept as 0 so that later slots don't move up. They get no entry
                // in personal_datas, which leads at() to nobody.
                score.players[team].push_back(player.playerId);
                if (player.playerId != 0)
                    score.personal_datas[team][player.playerId];
            }
        score.scores = report.scores;
        slots = score.players;
    }

    BoxScore count();

private:
    PlayerScore& at(std::size_t team, int slot);
    void countMinutes();
    void countShot(const TurnRecord& turn);
    void countAssist(const TurnRecord& turn, std::size_t team);
    void substitute(const simulation::Substitutions& pairs);

    const simulation::MatchReport& report;
    const Value& plays;
    BoxScore score;
    std::array<std::vector<int>, 2> slots; // ids of the players who are there now
    // Takes the counts for empty, unknown or missing slots, so that callers needn't check. It
    // never reaches the result.
    PlayerScore nobody;
};

int& tried(PlayerScore& player, int kind)
{
    return kind == 3 ? player.shoot3 : kind == simulation::dunkScore ? player.shoot_dunk : player.shoot;
}

int& made(PlayerScore& player, int kind)
{
    return kind == 3 ? player.hit3 : kind == simulation::dunkScore ? player.hit_dunk : player.hit;
}

// Slots count from 1. One out of range is looked up as id 0, which has no entry. The reference
// stays valid while others are fetched, since the map gets no new entries after the constructor.
PlayerScore& Scorer::at(std::size_t team, int slot)
{
    const std::vector<int>& ids = slots[team];
    const bool taken = slot >= 1 && slot <= int(ids.size());
    const auto player = score.personal_datas[team].find(taken ? ids[std::size_t(slot) - 1] : 0);
    return player == score.personal_datas[team].end() ? nobody : player->second;
}

void Scorer::countMinutes()
{
    for (std::size_t team = 0; team < 2; ++team)
        for (int slot = 1; slot <= game_config::NUM_PLAYERS; ++slot)
            ++at(team, slot).time; // in turns for now: sums of fractions would drift
}

// The assist is that of the last player who had the ball before the shooter.
void Scorer::countAssist(const TurnRecord& turn, std::size_t team)
{
    std::string sequence = plays[turn.runoff]["Play_Sequence"].text();
    if (sequence.empty())
        return;
    // With "12321" the shooter is 1; taking out every 1 leaves "232", so the assist goes to 2. If
    // nobody else had the ball, nothing is left and there is no assist.
    std::erase(sequence, char{sequence.back()}); // a copy, since the last one goes, too
    // The plays number positions the other way round from the slots: digit 1 is slot 5, digit 5 is
    // slot 1.
    if (!sequence.empty())
        ++at(team, 6 - (sequence.back() - '0')).assists;
}

void Scorer::countShot(const TurnRecord& turn)
{
    const auto attackers = std::size_t(simulation::attackingTeam(report, turn.turnCnt));
    const std::size_t defenders = 1 - attackers;
    PlayerScore& shooter = at(attackers, turn.pos);
    // A stolen ball never became a shot. Every other outcome counts as a try, blocked and missed
    // shots included.
    if (turn.failId != FailId::steal)
        ++tried(shooter, turn.expScore);
    switch (turn.failId) {
    case FailId::none:
        ++made(shooter, turn.expScore);
        shooter.score += std::abs(turn.score);
        countAssist(turn, attackers);
        break;
    case FailId::steal:
        ++at(defenders, turn.failRelPos).steal;
        break;
    case FailId::block:
        ++at(defenders, turn.failRelPos).cap;
        break;
    case FailId::defensiveRebound:
        ++at(defenders, turn.failRelPos).rebound_def;
        break;
    case FailId::offensiveRebound: {
        // The first shot stays a miss for the shooter, and the rebounder shoots again at once.
        // Turn.score then belongs to this second shot, which brings no assist.
        PlayerScore& rebounder = at(attackers, turn.failRelPos);
        const int kind = turn.expScore2.value_or(2);
        ++rebounder.rebound_atk;
        ++tried(rebounder, kind);
        if (turn.score == 0) {
            // The second shot missed as well, so the defence has the ball. Without a position,
            // slot 0 sends the rebound to nobody.
            ++at(defenders, turn.failRelPos2.value_or(0)).rebound_def;
            break;
        }
        ++made(rebounder, kind);
        rebounder.score += std::abs(turn.score);
        break;
    }
    }
}

void Scorer::substitute(const simulation::Substitutions& pairs)
{
    for (std::size_t team = 0; team < 2; ++team)
        for (const simulation::Substitution& pair : pairs[team]) {
            std::vector<int>& ids = slots[team];
            const int last = int(ids.size());
            // The two players change places, so a later pair can bring the first one back: ids 7,
            // 8, 9 with 1 out and 3 in become 9, 8, 7. A pair that points outside the list is
            // passed over.
            if (std::min(pair.out, pair.in) >= 1 && std::max(pair.out, pair.in) <= last)
                std::swap(ids[std::size_t(pair.out) - 1], ids[std::size_t(pair.in) - 1]);
        }
}

BoxScore Scorer::count()
{
    for (const TurnRecord& turn : report.turns) {
        countMinutes();
        countShot(turn);
        for (std::size_t team = 0; team < 2; ++team)
            for (const simulation::ActiveCast& cast : turn.activeSkillTriggered[team])
                ++at(team, cast.pos).nSkill;
        if (turn.subs)
            substitute(*turn.subs);
    }
    for (auto& team : score.personal_datas)
        for (auto& [id, player] : team) {
            player.time *= turnMinutes;
            // Rounded down once per player, after all turns: 5 suggested assists give 3.5 and
            // count as 3, a single one counts as 0.
            player.assists = int(std::floor(player.assists * countedAssists));
        }
    // A member isn't moved from by itself on return. The scorer is spent after this.
    return std::move(score);
}

}

BoxScore analysis(const simulation::MatchReport& report, const Value& setPlays)
{
    return Scorer(report, setPlays).count();
}

BoxScore analysis(const simulation::MatchReport& report)
{
    return analysis(report, global_data::tac_runoff);
}

}
