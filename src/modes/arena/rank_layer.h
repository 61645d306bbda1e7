// A ranking of users: of the arena, and of the league contest, which shows their points.
#pragma once

#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/basic_layer.h"

class RankLayer : public BasicLayer {
public:
    enum class Mode { arena = 1, contest = 2 };

    // {mode}: the ranking that the server has told last, the first place first. `chosen` is told whose
    // portrait has been tapped, an entry {rank, user_info}, just before the server is asked for his team.
    RankLayer(const Value& ranking, const SceneManager::Answer& chosen);

private:
    std::shared_ptr<Widget> rowOf(const Value& entry, int place, Mode mode) const;

    const SceneManager::Answer chosen;
};
