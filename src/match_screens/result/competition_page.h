// The page of a match against another user's team: how the starters of each position did against each other.
#pragma once

#include "match_screens/result/result_page.h"

class CompetitionPage : public ResultPage {
public:
    explicit CompetitionPage(const MatchOutcome& match);
};
