// The new server's carnival: a card for each of its seven days, and how long it will last.
// ModeOpenManager::createRollActivitie asks for what it shows and opens it.
#pragma once

#include "engine/stage/timers.h"
#include "events/carnival/carnival.h"
#include "foundation/screens/basic_layer.h"

class ScrollActivitieMainLayer : public BasicLayer {
public:
    ScrollActivitieMainLayer();

private:
    struct Countdown {
        Widget& label;
        double seconds; // at the time of opening; below 0 when it had ended
    };

    Countdown countdownTo(std::string_view moment, std::string_view label) const;
    double left(const Countdown& countdown) const;
    void showCountdowns();

    void showGeneral();
    void showCards();
    void markNews();
    void openDay(int day);
    void close();

    const Carnival carnival;
    Widget& startPage;
    const Countdown closing, ending; // the carnival closes, and is no longer shown
    double passed = 0;               // seconds since it was opened
    TimerHandle timer;
};
