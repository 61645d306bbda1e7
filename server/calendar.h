// When the timed events run, so that they end when they say so. How long each lasts stands in the table
// `limit_time`, whose dates themselves are long past: those of a season begin together on its first day, and
// the others follow each other by the calendar, so that something always runs.
#pragma once

#include <optional>

#include "server/world.h"

namespace server {

struct Period {
    int number = 1; // of the event's, the first that this world has seen being 1
    double start = 0;
    double end = 0;   // its last second
    double close = 0; // and the last in which rewards can be taken

    int dayOf(double time) const; // 1 on its first
    double startOf(int day) const;
};

// None for an event whose own rules say when it runs.
std::optional<Period> periodOf(World& world, int event);

// The table as the game gets it, with the dates of now.
Value datedEvents(World& world);

// For the start of the server: when the season's last event has closed, they come again from today on, and
// users can do and take everything anew.
void beginNextSeason(World& world);

}
