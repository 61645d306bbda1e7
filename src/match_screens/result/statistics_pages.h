// The three pages of a match's statistics.
#pragma once

#include <memory>

#include "engine/widgets/page_view.h"
#include "match_screens/result/match_outcome.h"

namespace statistics {

std::shared_ptr<Widget> teams(const MatchOutcome& match); // as a whole

std::shared_ptr<Widget> duel(const MatchOutcome& match, int slot); // the two starters of one position

// Every player of a team. What he did stands in columns, of which there is room for a part.
std::shared_ptr<Widget> players(const MatchOutcome& match, int team);
void turnColumns(const Widget& players); // to the other part, or back

}
