// The popup that celebrates the team's new level. When it is closed, tutorial/level_news.h tells what that
// opens.
#pragma once

#include <functional>
#include <optional>

#include "foundation/screens/basic_layer.h"

// Its button closes it and posts "closeLevelUp", for those who go on then.
class LevelUpLayer : public BasicLayer {
public:
    // Action points that aren't given are the user's, before and after the balances are brought up to date.
    LevelUpLayer(int oldLevel, int newLevel, std::optional<double> pointsBefore = {},
        std::optional<double> pointsAfter = {});

    // Over the current scene, from the level that the user had until now. One that is still open gives way to
    // one that tells of all levels since.
    static std::shared_ptr<LevelUpLayer> celebrate(int newLevel, const std::shared_ptr<LevelUpLayer>& open);

    void onEnter() override;

    std::function<void()> tellNews; // of what the level opens, once the popup is closed

private:
    const int fromLevel, toLevel;
    const double fromPoints;
};
