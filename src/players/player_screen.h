// What the screens have in common that take the place of a player's own screen for a while:
//
//     SceneManager::openLayer("TeamPlayerUpStarLayer", {{"id", player}}, answer, z());
//
// The answer is that of the roster, which is hidden meanwhile.
#pragma once

#include <memory>
#include <string_view>

#include "foundation/scenes/scene_manager.h"
#include "foundation/user/role.h"

namespace players {

// The record of a player whom the user has, for screens that can't do without it. They can be opened outside
// of the roster, too, where nobody has asked for it yet.
Value ownedRole(const Value& player);

}

class PlayerScreen : public BasicLayer {
public:
    void updateUI(std::string_view event, const Value& data) override;

protected:
    PlayerScreen(std::string_view layout, const Value& argument, SceneManager::Answer answer);

    Role myinfo() const; // his record as it is kept now; nothing when he isn't the user's
    Value skill() const; // the one that he carries; nothing without one
    void tellRoster(std::string_view news) const;
    void cover(std::shared_ptr<Node> show) const; // until the user has seen it, nothing changes here
    void openInstead(std::string_view screen, const Value& argument); // which gets the same answer
    void leave(std::string_view back = "TeamPlayerInfo"); // to his own screen; without a record to the roster

    const Value player; // his id

private:
    const SceneManager::Answer answer;
};
