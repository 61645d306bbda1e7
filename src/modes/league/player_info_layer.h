// The players of the team that the user is about to meet: a club at a stage's strength, or another user's
// lineup.
#pragma once

#include <vector>

#include "foundation/basic_layer.h"

class PlayerInfoLayer : public BasicLayer {
public:
    // page 1, a club: clubID, and stageID of the league campaign or stageData {level, plevel, slevel,
    // coefficient, stars, frame}. Page 2, a rival in the arena: team, and info {rank, user_info}. Page 3, the
    // owner of a drink factory: team, and info, which is his user_info.
    explicit PlayerInfoLayer(const Value& opponent);

    void onEnter() override;

private:
    struct Player {
        Value id, role; // as roles are told, as far as it is shown
        std::string_view frame;
    };
    static std::vector<Player> clubPlayers(const Value& opponent);
    static std::vector<Player> usersPlayers(const Value& team);

    void showUser(const Value& user);
    void showPlayers(const std::vector<Player>& players);
    static void showPlayer(Widget& card, const Player& player);
    void close();
};
