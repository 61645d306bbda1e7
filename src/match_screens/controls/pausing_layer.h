// What the user opens over the court: a layout on a dark ground. The match stands until he closes it.
#pragma once

#include <string_view>

#include "foundation/screens/basic_layer.h"
#include "match/court/match.h"

class PausingLayer : public cUIBaseLayer {
public:
    void onEnter() override;

protected:
    PausingLayer(court::Match& match, std::string_view layoutFile);
    void close();

    // In the tutorial's first league match the user looks at his own team's panel, then at the opponent's.
    // What he opens by himself, without a hand that points at it, is no lesson.
    const bool isTaught;
    struct Lesson {
        int ownClosed, otherClosed; // the tutorial's steps at which he closes them
        std::string_view otherButton;
    };
    void close(const Lesson& lesson);

    court::Match& match;
};
