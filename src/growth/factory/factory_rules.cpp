/*
 * Reads the factory from the last reply kept by the scene manager and from the game's tables, and
 * builds the machines' places from both. Nothing is stored here, so each call sees the newest
 * reply.
 */
#include "growth/factory/factory_rules.h"

#include <algorithm>

#include "engine/layouts/layout.h"
#include "engine/widgets/image.h"
#include "foundation/data/global_data.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/user/user_data.h"

namespace factory {

Value info()
{
    return SceneManager::getKeepData("HealthCenterInfoRes")["healthcenter_info"];
}

Value base()
{
    return global_data::drink_factory[1];
}

std::string searchPrice()
{
    return SceneManager::getKeepData("HealthCenterInfoRes")["search_consume"].text("0");
}

int secondsUntil(const Value& serverTime)
{
    // Measured against the server's clock, not the device's. A time of 1000 gives 60 at 940 and 0
    // at 1010.
    return int(std::max(0.0, serverTime.number() - cUserData::serverNow()));
}

int cooldownPrice(int seconds)
{
    constexpr int step = 300, pricePerStep = 5;
    // Whole steps are counted, plus one that has begun: 299 seconds cost 10, 300 cost 15 and 750
    // cost 20.
    return (seconds / step + 1) * pricePerStep + 5;
}

Value modelOf(const Value& machine)
{
    return global_data::material[machine["level"]];
}

std::shared_ptr<Widget> machine(std::string_view layout, std::string_view levelLabel, const Value& machine)
{
    const auto place = layouts::get(layout);
    place->get<Widget>(levelLabel).setText(machine["level"].text());
    // A machine's level picks its row, and from it come the speed, the drink and the price.
    place->get<Widget>("AtlasLabel_speed").setText(modelOf(machine)["produce"].text("0"));
    IconManager::showPicture(place->get<Image>("Image_Drink"), modelOf(machine)["item"]); // of which size
    place->get<Widget>("AtlasLabel_num").setText(modelOf(machine)["gold"].text("0"));
    return place;
}

std::shared_ptr<Widget> lockedMachine(std::string_view layout, int slot)
{
    const auto place = layouts::get(layout);
    place->get<Widget>("AtlasLabel_num").setText(std::to_string(unlockPrice(slot)));
    return place;
}

int unlockPrice(int slot)
{
    return global_data::mater_num[slot]["diamond"].integer();
}

}
