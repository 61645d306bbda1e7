// The strategist's skill: it helps the user's whole team for some turns.
#pragma once

namespace court {

class Match;

class JunshiSkill {
public:
    JunshiSkill(Match& match, int id, double level, int team); // counted from 0

    const int id;
    const double level;
    const int team_id;
    double cd;      // turns
    double mCD = 0; // turns left
    bool inUsing = false;

    bool isPrepared() const { return !inUsing && mCD == 0; }
    bool isInCD() const { return mCD > 0; }
    double processingBar() const { return cd > 0 ? 100 * mCD / cd : 0; } // percent
    void useSkill();
    void update_turn();

private:
    void useSkill2();

    Match& match;
};

}
