#include "modes/ladder/back_to_back_award_layer.h"

#include <algorithm>

#include "core/text.h"
#include "foundation/controls.h"
#include "foundation/data/global_data.h"
#include "protocol/actions.h"

namespace {

// Of all that may be in a chest only these are announced.
struct Announced {
    int id;
    std::string_view icon, amount;
};
constexpr Announced announced[]{
    {Actions::CURRENCY_ID::gold, "Icon_Gold", "Gold_Number"},
    {Actions::CURRENCY_ID::backtoback, "Icon_Back_To_Back", "Back_Number"},
};

}

BackToBackAwardLayer::BackToBackAwardLayer(int round, bool isClaimable)
    : BasicLayer("Back_To_Back_Award.json")
{
    showRewards(round);
    auto& drawButton = get<Widget>("Button_Award");
    drawButton.setVisible(isClaimable);
    drawButton.onTap([this, round] {
        removeSelf();
        Actions::GetBackToBackRewardReq(round - 1);
    });
    auto& lockedButton = get<Widget>("Button_Award_Cannot");
    lockedButton.setVisible(!isClaimable);
    setAvailable(lockedButton, false);
    get<Widget>("Button_Close").onTap([this] { removeSelf(); });
}

// The table has a text with the ids and one with the amounts.
void BackToBackAwardLayer::showRewards(int round)
{
    const Value row = global_data::bbconfigback_to_back[round];
    const auto things = text::split(row["item"].text(), ","), amounts = text::split(row["num"].text(), ",");
    for (const auto& [id, icon, amount] : announced) {
        const auto found = std::ranges::find(things, text::number(id));
        const auto place = std::size_t(found - things.begin());
        const bool isThere = found != things.end();
        get<Widget>(icon).setVisible(isThere);
        get<Widget>(amount).setVisible(isThere);
        get<Widget>(amount).setText(place < amounts.size() ? amounts[place] : "");
    }
}
