// Leads a new user through the demo match: it stops when there is something to learn, somebody says the
// tutorial's next row, and it goes on.
#pragma once

#include <deque>
#include <functional>

#include "engine/stage/node.h"
#include "match/court/match.h"

class DemoLesson {
public:
    explicit DemoLesson(court::Match& match);

    // `afterwards` is called when the row has been read, or at once when there is none left.
    void stop(std::function<void()> afterwards = [] {});
    void stopFor(const Node& glow); // until the user has tapped it
    void goOn();                    // the row has been read

private:
    void speak();

    court::Match& match;
    std::deque<std::function<void()>> stops; // the first one's row is being read
};
