// What only scripts and developer tools let players show.
#include <algorithm>
#include <functional>
#include <optional>
#include <utility>

#include "foundation/data/global_data.h"
#include "foundation/device/game_config.h"
#include "match/court/view/player_skeleton.h"

namespace cPlayer {

// The performer comes from put(), which leaves the choice of clip to its caller. Id 0 stands for
// sampleId.
Node& showPlayerTrainingAnimation(int playerId, Node& parent, Vec2 position, std::optional<int> club,
    std::function<void()> done, double speed)
{
    const int id = playerId == 0 ? sampleId : playerId;
    const auto [node, skeleton] = put(parent, position, {id, {}, Record::Show::training}, club);
    // `done` runs while the node still exists, and the node is removed after it.
    skeleton.onEvent([&node = node, done = std::move(done)](const SkeletonEvent& event) {
        if (event.type != SkeletonEvent::Type::end)
            return;
        if (done)
            done();
        node.removeSelf();
    });
    // Places count from 1, the list from 0: place 3 takes entry 2, and 0 or less the first.
    const int place = global_data::player_data[id]["pos_1"].integer();
    skeleton.play(game_config::ALL_POSITION.at(std::size_t(std::max(place, 1)) - 1).name, false);
    skeleton.setSpeed(speed);
    return node;
}

}
