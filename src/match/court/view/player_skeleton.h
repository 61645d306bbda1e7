// What a player looks like: his own figure, or the usual one in his skin, with his head and his club's kit.
// The figure's atlas is put together for him while the game runs (foundation/effects/run_time_atlas.h).
//
// Ids from 110000 on are the generals of the Three-Kingdoms campaign, those from 111000 on its soldiers.
#pragma once

#include <functional>
#include <memory>
#include <optional>

#include "engine/sprites/skeleton.h"

namespace cPlayer {

struct Record {
    int player_id = 0;
    std::optional<int> report_skill_id = {};                  // tells a general which of the figures is his
    enum class Show { none, bb, training } show = Show::none; // the figures that perform alone on a screen
};

// The home team wears the home kit: that is team 0 when `home` is set. On 25 December both wear the festive
// ones of their clubs.
std::shared_ptr<Skeleton> createPlayerSkeleton(const Record& record, int teamId, int club, bool home);

// The bones and clips of the same figure; none when its file is missing.
std::shared_ptr<const SkeletonData> figureData(const Record& record);

// He performs at that place of the parent until he is removed. Without a club he wears his own one's kit.
Node& showBBPlayerAnimation(int playerId, Node& parent, Vec2 position, std::optional<int> club = {});

// The same, but whoever puts him there tells him what to play.
struct Performer {
    Node& node;
    Skeleton& skeleton;
};
Performer put(Node& parent, Vec2 position, const Record& record, std::optional<int> club);
inline constexpr int sampleId = 100472; // who performs when nobody is named

// --- for scripts and tools
// Once, the drill of his position; then he is gone.
Node& showPlayerTrainingAnimation(int playerId, Node& parent, Vec2 position, std::optional<int> club = {},
    std::function<void()> done = {}, double speed = 1);

}
