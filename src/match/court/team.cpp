#include "match/court/team.h"

#include <algorithm>
#include <utility>

#include "foundation/data/match_teams.h"
#include "foundation/device/game_config.h"
#include "match/court/match.h"
#include "match/court/pitch.h"
#include "match/simulation/match_report.h"

namespace court {

namespace {

constexpr std::size_t starters = game_config::NUM_PLAYERS;

// Seconds until a step of the set play ends, ready or not.
constexpr double firstStepLimit = 4, stepLimit = 1.5;
constexpr double holderLimit = 15; // until then nobody passes to one who is still in his own half

// Seats a team's players for the match report, which knows who is in which slot now.
class Seats : public simulation::CourtTeam {
public:
    explicit Seats(Match& ownMatch, Team& ownTeam)
        : match(ownMatch)
        , team(ownTeam)
    {
    }
    int teamId() const override { return team.team_id; }
    simulation::CourtPlayer& seat(int slot, int oriSlot) override
    {
        seated.player = &team.team_players_raw.at(std::size_t(oriSlot) - 1);
        const auto place = std::size_t(slot) - 1;
        (place < starters ? team.team_players[place] : team.team_subs_players.at(place - starters))
            = seated.player;
        return seated;
    }
    void updateSkillPanel(int slot) override { match.view().updateSkillPanel(team.team_id, slot); }

private:
    struct Seated : simulation::CourtPlayer {
        explicit Seated(Match& ownMatch)
            : match(ownMatch)
        {
        }
        bool isReal() const override { return player->isReal(); }
        double y() const override { return player->pos.y; }
        void place(double x, double y) override { player->putDown({x, y}); }
        void runOff() override // onto the court
        {
            player->setPlayerStatus(Status::runoff);
            entering.push_back(player);
        }
        void update(double) override { } // he is drawn where he is
        void setPositionId(int position) override { player->position_id = position; }
        void setSkillCooldown(double turns) override
        {
            if (player->skill)
                player->skill->mCD = turns;
        }
        // Who comes on for him takes it over where he stands: mostly in his position, unless a team-mate has
        // moved there. If it fell, the others might get it, and the next turn would be over.
        void loseBall() override
        {
            if (!player->isBallOwner())
                return;
            match.ball.owner = nullptr;
            if (entering.empty())
                return;
            const auto same = std::ranges::find(entering, player->position_id, &Player::position_id);
            Player& successor = same == entering.end() ? *entering.front() : **same;
            successor.SetPos(player->pos);
            match.ball.owner = match.ball.lastOwner = &successor;
            match.ball.velocity = {}; // a shot that he has just blocked
        }

        Match& match;
        Player* player = nullptr;
        std::vector<Player*> entering;
    };

    Match& match;
    Team& team;
    Seated seated{match};
};

}

// Whoever is missing in the report leaves an empty place.
Team::Team(Match& ownMatch, int teamId, const std::vector<simulation::ReportPlayer>& players)
    : team_id(teamId)
    , match(ownMatch)
{
    const std::size_t size = std::max(players.size(), starters);
    for (std::size_t slot = 0; slot < size; ++slot) {
        Player& player = team_players_raw.emplace_back(match,
            slot < players.size() ? players[slot] : simulation::ReportPlayer{}, team_id,
            int(slot % starters));
        team_sub_seque.push_back(&player);
        if (slot < starters)
            team_players[slot] = &player;
        else
            team_subs_players.push_back(&player);
    }
}

// Opponents that are no clubs have ids of their own.
int Team::club() const
{
    return match_teams::clubNumber(match.report().teamIds[std::size_t(team_id)].number());
}

Player& Team::inSlot(int slot) const
{
    return at(slot >= 1 && slot <= int(starters) ? slot - 1 : game_config::ID_C);
}

// --- substitutions

// Those who have changed places on the court come first, then those who come from the bench.
void Team::manuelSubstitute(simulation::TurnRecord& record)
{
    if (!record.subs)
        record.subs.emplace();
    simulation::Pairs& pairs = (*record.subs)[std::size_t(team_id)];
    const std::size_t before = pairs.size();
    std::array<Player*, starters> seated = team_players;
    const auto wantedSlot = [&](std::size_t place) { // of who sits there, from 0
        return std::size_t(std::ranges::find(team_sub_seque, seated[place]) - team_sub_seque.begin());
    };
    std::array<bool, starters> moved{};
    for (std::size_t place = 0; place < starters; ++place) {
        const std::size_t wanted = wantedSlot(place);
        if (wanted == place || wanted >= starters || moved[place])
            continue;
        moved[place] = moved[wanted] = true;
        pairs.push_back({int(place) + 1, int(wanted) + 1});
        std::swap(seated[place], seated[wanted]);
    }
    for (std::size_t place = 0; place < starters; ++place)
        if (const std::size_t wanted = wantedSlot(place); wanted >= starters)
            pairs.push_back({int(place) + 1, int(wanted) + 1});
    if (pairs.size() > before)
        team_subs_cd = TEAM_SUB_CD + 1;
}

void Team::autoSubstitute(const simulation::TurnRecord& record)
{
    if (!record.subs)
        return;
    int shown = 0;
    for (const simulation::Substitution& pair : (*record.subs)[std::size_t(team_id)]) {
        const auto out = std::size_t(pair.out) - 1, in = std::size_t(pair.in) - 1;
        if (in >= starters)
            match.view().showSubstitute(
                team_id, *team_players.at(out), *team_subs_players.at(in - starters), shown);
        else
            std::swap(team_players.at(out), team_players.at(in));
        ++shown;
    }
}

void Team::syncrosizeTeamInfoWithMatchReport(const simulation::TurnRecord& record, bool noPanels)
{
    Seats seats(match, *this);
    match_report::syncTeam(seats, isPVPMatch(match.mode), record, noPanels);
}

// --- the set play

void Team::initRunOff()
{
    changeTactics((match.match_quarter - 1) / 2 + 1);
    const int runoff = match.turn().runoff;
    play = &match.tables().formations.play(runoff);
    defence = &match.tables().formations.defence(runoff);
    runoff_timeline = 1;
    runoff_duration = 0;
    resetTeamInPosition();
}

void Team::changeTactics(int half)
{
    const Value choice = match.report().tactics[std::size_t(team_id)].at(std::size_t(half));
    const int offence = choice.at(1).integer();
    if (choice.isNone() || offence == tactics_id)
        return;
    tactics_id = offence;
    match.view().showTactics(team_id, offence);
}

// The plays are drawn for team 0.
Spot Team::spot(const Spots& spots, int position) const
{
    Spot found = spots.at(std::size_t(position));
    if (cPitch::getGoalLogicPosition(team_id).x > 0)
        found.at.x = -found.at.x;
    return found;
}

// At last it is the one whom the report names: a skill may have made somebody else the shooter, or he loses
// the ball.
int Team::ballHolder() const
{
    const simulation::TurnRecord& turn = match.turn();
    const int slot = turn.failId == simulation::FailId::steal ? turn.failRelPos : turn.pos;
    const bool last = runoff_timeline == int(play->steps.size());
    return last && slot >= 1 && slot <= int(starters) ? slot - 1 : play->at(runoff_timeline).holder;
}

void Team::finishRunoff()
{
    runoff_timeline = 100;
    runoff_duration = 0;
}

bool Team::allTeamInPosition() const
{
    return std::ranges::all_of(
        team_players, [&](const Player* player) { return player->runoff_done || !player->isKeyPlayer(); });
}

void Team::resetTeamInPosition()
{
    for (Player* player : team_players)
        player->runoff_done = false;
}

void Team::update(double seconds)
{
    skill_global_cd = std::max(0.0, skill_global_cd - seconds);
    for (std::size_t slot = 0; slot < starters; ++slot)
        team_players[slot]->update(seconds);
    const bool attacks = team_players.front()->isTeamAttack();
    if (attacks && match.status() != MatchStatus::quarter_finish
        && match.status() != MatchStatus::skip2_key_turn)
        runPlay(seconds);
}

void Team::runPlay(double seconds)
{
    runoff_duration += seconds;
    if (isRunoffFinished() || !isStepOver())
        return;
    passToHolder();
    const Player* const holder = match.ball.owner ? match.ball.owner : match.ball.receiver;
    if (holder && holder->position_id == ballHolder())
        advance();
}

bool Team::isStepOver() const
{
    return runoff_duration > (runoff_timeline == 1 ? firstStepLimit : stepLimit) || allTeamInPosition();
}

void Team::passToHolder()
{
    Player* const owner = match.ball.owner;
    Player& holder = at(ballHolder());
    if (owner && owner != &holder && owner->isAvailable() && owner->getStatus() == Status::runoff
        && (!holder.inSelfYard() || runoff_duration > holderLimit))
        owner->passBall(&holder);
}

// The last step waits until the pass is caught.
void Team::advance()
{
    Player* const owner = match.ball.owner;
    if (runoff_timeline >= int(play->steps.size()) && !owner)
        return;
    runoff_duration = 0;
    ++runoff_timeline;
    resetTeamInPosition();
    if (isRunoffFinished() && owner && owner->isReady2shoot())
        owner->tryScore();
}

void Team::forgetPass()
{
    mLastPasser = nullptr;
    mLastPassTime = 0;
}

}
