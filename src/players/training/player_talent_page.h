// The player's talents. Gold raises them, as far as his own level allows.
#pragma once

#include "players/player_page.h"

class PlayerTalentPage : public PlayerPage {
public:
    explicit PlayerTalentPage(TeamPlayerInfo& screen);

    void teach() const; // the tutorial's lesson: the first talent's first step

private:
    void showTalent(int line);
    void showRedPoint();
    void upgrade(int line);
    void celebrate(int line);
    Value talent(int line) const;
    Widget& row(int line) const;

    std::weak_ptr<Node> upgradeFx;
};
