// Watches a match on the court and writes down what each turn came to there, to be compared with what the
// report says, and what would look wrong to anybody who watches.
#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

#include "match/court/match.h"

// How a turn has ended, and by whom.
struct Outcome {
    enum class Kind { goal, steal, block, rebound, lost };
    Kind kind = Kind::lost; // lost: the ball was out, which no report knows
    int team = 0;           // from 0
    int position = 0;       // from 0
    friend bool operator==(const Outcome&, const Outcome&) = default;
};
std::string nameOf(const Outcome& outcome);

struct StagedTurn {
    int number = 0;
    int play = 0;       // the set play's id
    double seconds = 0; // of match time
    int passes = 0, shots = 0;
    Outcome seen, told;
    std::array<int, 2> scores{}; // on the court
    bool corrected = false;      // they weren't the report's, and the board was set to those
};

class Chronicle : public court::View {
public:
    void watch(const court::Match& match) { watched = &match; }
    const std::vector<StagedTurn>& turns() const { return staged; }

    struct Faults {
        double longestOverlap = 0; // seconds in which two players stood in each other
        double overlaps = 0;       // seconds in which anybody did, in sum
        int jumps = 0;             // the ball was suddenly in hands far away
        int twitches = 0;          // somebody turned round again and again while he played along
        int flinches = 0;          // a runner stood for a moment, and ran on
        double backwards = 0;      // seconds in which somebody ran with his back to his way, of all in sum
        bool notANumber = false;   // a place or a direction
    };
    const Faults& faults() const { return wrong; }

    void playSound(court::Sound sound) override;
    void flashLight() override;
    void showStatus(const court::Player& player, std::string_view text) override;
    void step() override;
    void turnEnded() override;

private:
    std::array<int, 2> board() const;
    Outcome seenOutcome() const;
    void findJumps();
    void findOverlaps();
    void findTwitches();
    void findFlinches();
    void findBackwards();

    const court::Match* watched = nullptr;
    std::vector<StagedTurn> staged;
    StagedTurn current;
    const court::Player* scorer = nullptr; // in this turn
    bool offRim = false;                   // the latest shot
    std::array<int, 2> scores{};
    Faults wrong;
    const court::Player* owner = nullptr; // after the latest step
    Vec2 ballAt;
    std::array<std::array<double, 10>, 10> together{}; // seconds
    struct Look {
        bool mirrored = false;
        double seconds = 0;
    };
    std::array<Look, 10> looks; // since when each looks that way
    struct Pace {
        bool hasRun = false;
        double stands = 0; // seconds
    };
    std::array<Pace, 10> paces;
};
