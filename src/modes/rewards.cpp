/*
 * Fills a layout's five reward icons from the front with picture and tip, and hides those for
 * which nothing is left.
 */
#include "modes/rewards.h"

#include "core/text.h"
#include "engine/widgets/widget.h"
#include "foundation/data/global_data.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/screens/heights.h"
#include "foundation/tips/tips_layer.h"

namespace modes {

namespace {

constexpr int rewardPlaces = 5;

}

void showRewards(const Node& layout, std::vector<Value> things)
{
    // The list is the function's own copy, so entries without a thing can be erased: {0, 12, 0, 7}
    // puts 12 and 7 into the first two icons. Things after the fifth are not shown.
    std::erase_if(things, [](const Value& thing) { return thing.number() <= 0; });
    for (int place = 1; place <= rewardPlaces; ++place) {
        auto& icon = layout.get<Widget>(text::format("Equipment-Icon-level-%02d", {place}));
        const bool isFilled = place <= int(things.size());
        icon.setVisible(isFilled);
        if (!isFilled)
            continue;
        const Value& thing = things[std::size_t(place) - 1];
        icon.setTag(thing.integer());
        IconManager::loadItem(icon, thing);
        tips_layer::explainWhileHeld(icon, thing, {}, heights::overScreen);
    }
}

Value iconOf(const Value& package)
{
    return package.number() > 0 ? global_data::drop_package[package]["icon"] : Value();
}

}
