// The match simulation as the rest of the game calls it: one match at a time, the game's own tables, and
// the seed that the server sent for the next match.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "core/value.h"
#include "match/simulation/court_effects.h"
#include "match/simulation/seating.h"
#include "match/simulation/simulation.h"

namespace match_report {

inline constexpr double ENERGY_CONSUME = simulation::energyConsumed;
inline constexpr double ENERGY_RECOVER = simulation::energyRecovered;

// The game's own tables, asked for before every match. While there are none, plain JSON files are read.
void setTableSource(std::function<std::shared_ptr<const simulation::Tables>()> source);
// Called with every match's seed, for what is random on the court but decides nothing.
void setCosmeticRandom(std::function<void(double seed)> reseed);

void loadAllData();
Value load_datafile(std::string_view name); // nothing when it cannot be read
void reset();                               // as after the start of the program, but for the two calls above

void setRandomSeed(double seed);
simulation::Pace& pace(); // of the matches that begin from now on

// A whole match; its report as JSON. Throws what stopped it.
std::string genMatchReport(std::string inputText, std::optional<double> seed = std::nullopt);

// A match that the user plays turn by turn: see Simulation::step. It is the current one, and there to be
// referred to, until the next begins or createPVPMatchTeams is called, also when it is over.
simulation::Simulation& beginMatch(std::string inputText, std::optional<double> seed = std::nullopt);
simulation::Simulation* currentMatch();

// Whether a replay of the report has the same winner. Any text will do.
bool checkMatchReport(std::string_view reportText, std::string inputText);

// The player's battle power, which is also stored in his `power` unless one of the flags is set.
double preCalcPlayer(const Value& player, bool noStore = false, bool attrsOnly = false);

// Between two steps of the current match.
bool manuelReleaseActiveSkill(
    int type, int team, int slot, simulation::TurnRecord& record, bool noReroll = false);
void useJunshiSkill(int team, int skillId, double level); // counts teams from 0

// For the court's own players, who only show what acts on them.
void applyActiveSkillEffect(const simulation::CourtCast& cast, const simulation::CourtTargets& teams);
void buff_fade(simulation::SkillTarget& player);

// Seats the court's players after a turn. A match decided by the server is followed by its report alone.
void createPVPMatchTeams(const simulation::MatchReport& report);
void syncTeam(simulation::CourtTeam& team, bool serverDecided, const simulation::TurnRecord& record,
    bool noPanelUpdate = false);

// --- for scripts and tools
void changeMatchQuarterLength(int turns);

}
