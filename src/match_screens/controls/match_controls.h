// The buttons around the court: what the user can do while his players play.
#pragma once

#include <functional>
#include <memory>

#include "engine/stage/stage.h"
#include "engine/widgets/bars.h"
#include "engine/widgets/button.h"
#include "match/court/match.h"

// Drawing orders on the match's screen.
inline constexpr int ZORDER_BATTLE = 1000, ZORDER_SUBSTITUTE_LAYER = 1010;

class MatchControls {
public:
    // What the buttons open lies on the screen. Who has won this match before may end it and its quarters as
    // he likes. `leave` ends it, however far it is.
    MatchControls(Layer& screen, const Widget& matchLayout, court::Match& match, bool hadWon,
        std::function<void()> leave);

    void update();    // every frame
    void close();     // the match is over: what can be tapped no more is grey
    void forceExit(); // the exit is there for everybody, whatever his level
    Button& exit;

private:
    void placeAtEdges();

    void substitute();
    void wireExit();
    void tryToLeave();
    void addRematch();
    void askForRematch();
    void rematch();
    bool isGivenUp();
    static void openLadder();
    void showSpeed();
    void showAutomatic();
    void skip();

    Layer& screen;
    court::Match& match;
    const bool hadWon;
    const std::function<void()> leave;
    int rematches = 0;       // that were left when the last one was asked for
    bool isDoubtful = false; // whether the match is still under way, since that wasn't answered

    Button &substitution, &speed, &automatic, &next;
    Progress& substitutionRest;          // until players can be exchanged again
    Label& nextRest;                     // and until the quarter may be skipped
    std::weak_ptr<Widget> rematchButton; // on the ladder
    bool isForced = false, isClosed = false;
};
