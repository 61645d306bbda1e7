// What only scripts and developer tools ask of the simulation.
#include <cmath>

#include "match/simulation/match_report.h"

void match_report::changeMatchQuarterLength(int turns)
{
    constexpr simulation::Pace usual;
    const double substitutions = double(usual.substitutionTurns) * turns / usual.quarterTurns;
    pace() = {turns, int(std::ceil(substitutions))};
}
