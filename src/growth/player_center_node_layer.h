// A player's card in the roster: who he is, how strong and how fresh he is, how many fragments the user has
// of him, and whether there is something to do for him.
//
// Cards last as long as the roster is open. Each is bound to another player whenever the order changes, and
// the screens on which players drink borrow them.
#pragma once

#include <memory>

#include "engine/widgets/bars.h"
#include "engine/widgets/image.h"
#include "foundation/effects/effect.h"
#include "players/red_points.h"

class PlayerCenterNodeLayer : public Widget {
public:
    PlayerCenterNodeLayer();

    // Shows this player, whatever the card has shown before and whoever has changed its looks. His place in
    // the lineup and whether the card is in sight are the screen's to say.
    void bind(const Role& role, const players::FreeSkills& free);
    const Role& role() const { return player; }

    bool isOwned() const; // else the user has only fragments of him
    double fragments() const;
    double fragmentsNeeded() const;      // for his next step
    bool isPosRight(int position) const; // 1 to 5 from centre to point guard, 0 for all
    void showUp(std::size_t place);      // in the lineup: 1 to 5 start, 6 to 10 are the bench, 0 is none
    void redPointUpdate(const players::FreeSkills& free);

private:
    void restore();
    void showPlayer();
    void showFragments();
    void showEnergy();
    void showStars();
    void showEffects();
    void showEvolution();

    const std::shared_ptr<Widget> card;
    Image &portrait, &portraitFrame;
    Image& onStage;
    EffectPtr training, recruitable;
    std::shared_ptr<Node> evolution;
    Role player;
    Value row; // his in the table of players
};
