// The events of Christmas. eventWindows::openChristmas asks for what the pages show and opens it.
#pragma once

#include "events/seasons/season_layer.h"
#include "hub/town/event_windows.h"

class ChristmasLayer : public SeasonLayer {
public:
    explicit ChristmasLayer(const Value& activity); // whose page is shown; without it the first

    // The user's tickets for the quiz, as far as the window knows.
    static double tickets();
    void setTickets(double count) const;
    void upTicket(double more) const; // does nothing while the quiz isn't on

private:
    std::shared_ptr<Node> openAnew(int activity) const override
    {
        return eventWindows::openChristmas(activity);
    }
};
