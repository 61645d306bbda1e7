// What is seen and heard of a match. The match decides nothing by it: without a view it goes the same way,
// only nobody notices.
//
// A view draws from the match itself once a frame, after Match::update: where players and ball are
// (Actor::pos, height; Match::between), which clip each plays (Player::clip), the score, the clocks. The
// calls below tell of the rest at the moment it happens, inside a step; they may start effects, add nodes and
// play sounds, but leave the match as it is. Those with an `ended` stop the match until that is called, at
// once or many frames later. After the match is gone it must not be called any more.
#pragma once

#include <functional>
#include <string_view>

namespace court {

class Player;

enum class Sound {
    whistle,
    catching,
    bounce,
    shoe_squeak,
    net,
    dunk,
    rebound,
    cheer,
    loudcheer,
    shout,
    assault, // the crowd calls
};

// Of the hoop at the left (0) or right end (1). It hangs still again after each.
enum class HoopClip { toulan, tankuang, guanlan }; // a ball goes in, comes off the rim, is dunked

enum class Aura { none, buff, debuff, both };

class View {
public:
    using Ended = std::function<void()>;

    View() = default;
    View(const View&) = delete;
    View& operator=(const View&) = delete;
    virtual ~View() = default;

    virtual void playSound(Sound) { }
    virtual void playSkillSound(int /*skillId*/) { }

    virtual void step() { } // of the running match; what has to keep its pace moves on

    // --- on the court
    virtual void playHoop(int /*hoop*/, HoopClip) { }
    virtual void flashLight() { }                                         // the photographers, at every shot
    virtual void showStatus(const Player&, std::string_view /*text*/) { } // "盖帽", "抢断"
    virtual void showPassiveSkill(const Player&, int /*effect*/) { } // 1 to 6; goes on while the match stands
    virtual void showDizzy(const Player&) { }
    virtual void showAura(const Player&, Aura) { } // until the next call for him
    // A skill changes one of his attributes (cFX::createUpFX, createDownFX).
    virtual void showAttribute(const Player&, int /*kind*/, int /*number*/, bool /*rises*/) { }
    // A player casts his skill. The court stands still and is dark while Match::skillShowTime lasts.
    virtual void showSkill(const Player&, int /*skillId*/) { }
    // The strategist's skill fills the screen. The court stands still until `ended`, or for at most 99
    // frames.
    virtual void showJunshiSkill(int /*skillId*/, const Ended& ended) { ended(); }

    // --- around the court
    virtual void showTactics(int /*team*/, int /*tacticsId*/) { } // the offence's, for each half
    virtual void updateSkillPanel(int /*team*/, int /*slot*/) { } // somebody else sits there now, or may
    // The n-th exchange of this turn, from 0.
    virtual void showSubstitute(int /*team*/, const Player& /*out*/, const Player& /*in*/, int /*n*/) { }
    virtual void cleanSubsInfo() { } // these are out of date
    virtual void turnEnded() { }     // everything for the next one is in place

    // --- between turns
    virtual void showVersus(const Ended& ended) { ended(); } // the teams line up for the jump ball
    virtual void tippedOff() { }                             // the ball is in the air
    virtual void showQuarter(int /*quarter*/, const Ended& ended) { ended(); } // 5: the moment that decides
    virtual void showTurnEvent(std::string_view /*text*/, const Ended& closed) { closed(); }
    virtual void matchFinished() { }

    // --- the tutorial
    // Whether it leads the user to cast this skill himself. The match waits for Match::demo_tutorial_count
    // to be 0 again.
    virtual bool teachesSkill(const Player&) { return false; }
};

}
