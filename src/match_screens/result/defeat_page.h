// The page of a lost match: what would make the team stronger, each with the way there.
#pragma once

#include "match_screens/result/result_page.h"

class DefeatPage : public ResultPage {
public:
    explicit DefeatPage(const MatchOutcome& match);
};
