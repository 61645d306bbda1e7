// The players of the team that the user is about to meet: a club at a stage's strength, or another user's
// lineup.
#pragma once

#include <vector>

#include "foundation/screens/basic_layer.h"

class PlayerInfoLayer : public BasicLayer {
public:
    // page 1, a club: clubID, and stageID of the league campaign or stageData {level, plevel, slevel,
    // coefficient, stars, frame}. Page 2, a rival in the arena: team, and info {rank, user_info}. Page 3, the
    // owner of a drink factory: team, and info, which is his user_info.
    explicit PlayerInfoLayer(const Value& opponent);

    void onEnter() override;

protected:
    // For popups that show another user's players on a layout of their own.
    explicit PlayerInfoLayer(std::string_view layout);

    struct Player {
        Value id, role; // as roles are told, as far as it is shown
        std::string_view frame;
    };
    enum class Empty { hidden, frame }; // what is seen of a place on which nobody stands
    static std::vector<Player> usersPlayers(const Value& team);
    void showUser(const Value& user);
    void showPlayers(std::string_view group, const std::vector<Player>& players, Empty empty = Empty::hidden);

private:
    static std::vector<Player> clubPlayers(const Value& opponent);
    static void leaveFrame(Widget& card);
    static void showPlayer(Widget& card, const Player& player);
    void close();
};
