// Once a day a member gives gold or diamonds for his guild. What all have given on a day opens three boxes
// for everybody. Whoever opens the screen has asked for the day's sponsorships.
#pragma once

#include <array>

#include "foundation/effects/effect.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/basic_layer.h"

class GuildSponsorLayer : public BasicLayer {
public:
    // The guild's record is kept up to date; `closed` is told which tier the user has given, 0 for none.
    explicit GuildSponsorLayer(const SceneManager::Answer& closed);

    bool showAnew() override;

private:
    static constexpr std::size_t boxes = 3;
    enum class BoxState { claimable, opened, locked };

    void setInfo(); // all that a sponsorship or an opened box changes
    void showLog();
    void showBox(std::size_t box);
    BoxState stateOf(std::size_t box) const;
    void tapBox(std::size_t box);
    void openBox(std::size_t box);

    void setData(); // what the tiers cost and bring
    void sponsor(int tier);
    bool canPay(const Value& terms) const;
    int timesLeft() const;

    Value guild_info, netdata; // the kept record and reply
    const SceneManager::Answer onClose;
    int sponsor_return_type = 0;
    std::array<EffectPtr, boxes> glows; // made when first needed
};
