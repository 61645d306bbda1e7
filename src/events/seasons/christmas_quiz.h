// The Christmas quiz: the user backs teams in matches of the league, each with a ticket, and is given more
// the more of them win.
#pragma once

#include "events/seasons/christmas_layer.h"

class ChristmasQuizPage : public EventPage {
public:
    explicit ChristmasQuizPage(ChristmasLayer& shownIn);

    void show(); // anew, from what the server has told last

private:
    void addMatch(const Value& quiz);
    void offerBet(Widget& button, const Value& quiz, std::string_view side);
    void askForBet(Widget& button, const Value& bet, const Value& club);
    void takeFreeTicket();

    ChristmasLayer& window;
};
