// A player's active skill on the court: when it can be cast, the show, and what it does there.
#pragma once

#include <array>

#include "match/court/kinds.h"

namespace court {

class Match;
class Player;

class Skill {
public:
    Skill(Match& match, Player& player, int id, int level);

    const int id;
    const int level;
    double cd;            // turns
    double mCD = 0;       // turns left
    bool inUsing = false; // cast, but without effect yet

    // The turn's casts are staged in any case; they need no cooldown, and the ball will come.
    bool isPrepared(bool ignoreCooldown = false, bool passAllowed = false) const;
    bool isInCD() const;
    bool isSpecial() const { return special; } // his own, with a clip for it
    bool isShot() const { return shoots; }
    bool isLayup() const; // his own drive to the basket

    void activelyRelease(); // the user casts it: it becomes part of the turn
    void useSkill();        // the cast is shown
    bool tryReleaseSkill(); // it takes effect, once the player is ready
    void update_turn();

private:
    struct Display { // of an attribute that it changes
        int kind, number;
    };

    bool fitsMoment() const;
    bool willHaveBall(bool passAllowed) const;
    bool canGetPass() const;
    void useSkill2();
    Status releaseStatus() const;
    void showEffects();
    void showEffects(Player& whom, bool raises);
    void stunOpponents();
    void applyEffects();

    Match& match;
    Player& player;
    int trigger, target, shootType; // as the skill table numbers them
    bool needsBall, shoots, special;
    bool nearOnly;   // stuns only those around him
    double duration; // turns
    double dizzy;    // seconds
    std::array<Display, 3> displays;
};

}
