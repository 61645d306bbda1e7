// The page of a won match: what it has brought to the user, and how his players learn from it.
#pragma once

#include <optional>

#include "match_screens/result/experience_cards.h"
#include "match_screens/result/result_page.h"

class VictoryPage : public ResultPage {
public:
    explicit VictoryPage(const MatchOutcome& match);
    bool isAllSeen() const override { return isEndSeen() && (!cards || cards->haveLearnt()); }

private:
    std::optional<ExperienceCards> cards; // none when it was another user's things that were played for
};
