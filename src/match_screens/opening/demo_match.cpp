/*
 * Makes the demo match out of a simulated one. writeDemo() works on the report during loading: it
 * completes the simulation, then replaces the scores and the scripted turns. beginDemo() later
 * takes the place of the normal start, attaches a sentence to each of the same turns and jumps to
 * the first. Both count from firstScripted through `scripted`, which keeps turns and sentences
 * together.
 */
#include "match_screens/opening/demo_match.h"

#include <array>
#include <optional>

#include "foundation/device/game_config.h"

namespace {

using simulation::FailId;

constexpr int firstScripted = 117;                // turn
constexpr std::array<int, 2> scoreBefore{87, 89}; // of who attacks first and second
constexpr std::array<int, 2> finalScore{92, 91};
constexpr int attacksFirst = 2; // the team, counted from 1

struct Scripted {
    int pos, expScore;
    FailId failId;
    int failRelPos, runoff, score;
    int caster; // the slot of the opponent who casts his skill; 0 for nobody
    const char* said;
};
constexpr std::array scripted{
    Scripted{1, simulation::dunkScore, FailId::none, -1, 10111, simulation::dunkScore, 0,
        "十拿九稳了。最后几分钟，胜利就在眼前。"},
    Scripted{5, 2, FailId::none, -1, 10202, 2, 5, "回合6结束对话"},
    Scripted{3, 2, FailId::block, 1, 10101, 0, 1, "回合7结束对话"},
    Scripted{5, 3, FailId::none, -1, 10106, 3, 3, "回合8结束对话"},
};

// Turns until the user's players can cast their skills, by slot.
struct Rest {
    int slot, turns;
};
constexpr std::array rests{Rest{2, 2}, Rest{3, 0}, Rest{4, 26}};

simulation::TurnRecord recordOf(const Scripted& turn, int number, const simulation::MatchReport& report)
{
    simulation::TurnRecord record;
    record.turnCnt = number;
    record.pos = turn.pos;
    record.runoff = turn.runoff;
    record.expScore = turn.expScore;
    record.score = turn.score;
    record.failId = turn.failId;
    record.failRelPos = turn.failRelPos;
    // The caster's slot counts from 1, so slot 5 is read at index 4. A player without a skill is
    // recorded with 0.
    if (turn.caster > 0)
        record.activeSkillTriggered[1].push_back(
            {turn.caster, report.reportPlayers[1].at(std::size_t(turn.caster) - 1).skillId.value_or(0)});
    return record;
}

}

void writeDemo(simulation::Simulation& match)
{
    // The report needs all its turns, since the scripted ones are replaced in place; at() throws
    // if there are too few.
    while (match.step(true)) { }
    simulation::MatchReport& report = match.report();
    report.attackTeamIndex = attacksFirst;
    report.scores = finalScore;
    for (simulation::TurnRecord& turn : report.turns)
        turn.score = 0;
    // The whole score before the scripted turns is put into turns 1 and 2. With the others at 0,
    // the sums are 87 and 89 when turn 117 begins.
    for (std::size_t n = 0; n < scoreBefore.size(); ++n)
        report.turns.at(n).score = scoreBefore[n];
    for (std::size_t n = 0; n < scripted.size(); ++n) {
        const int number = firstScripted + int(n);
        // Turn 117 lies at index 116.
        report.turns.at(std::size_t(number) - 1) = recordOf(scripted[n], number, report);
    }
}

void beginDemo(court::Match& match)
{
    for (std::size_t n = 0; n < scripted.size(); ++n)
        match.turn_event[firstScripted + int(n)] = {scripted[n].said};
    match.skipTo(firstScripted);
    for (const Rest& rest : rests)
        if (std::optional<court::Skill>& skill = match.team(0).inSlot(rest.slot).skill)
            skill->mCD = rest.turns;
    match.ball.lastOwner = &match.team(1).at(game_config::ID_C);
    match.throwIn(0);
    match.ball.SetPos(match.ball.serverPoint);
    match.setMatchStatus(court::MatchStatus::server);
    match.fastForawrdMatchTime();
}
