/*
 * Shows how much of two currencies the chest of a round holds, and offers either the draw or a
 * locked button in its place. The contents come from the round's table row, while the caller
 * decides with isClaimable whether a draw is possible.
 */
#include "modes/ladder/back_to_back_award_layer.h"

#include "core/text.h"
#include "foundation/data/global_data.h"
#include "foundation/data/table_cells.h"
#include "foundation/screens/controls.h"
#include "foundation/screens/mylib.h"
#include "protocol/actions/matches.h"
#include "protocol/actions/user.h"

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
        // Rounds count from 1 here and from 0 in the request: round 15 is sent as 14.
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
    // The lists run in parallel: an amount belongs to the id at the same place.
    const Value things = global_data::cells(row["item"]), amounts = global_data::cells(row["num"]);
    for (const auto& [id, icon, amount] : announced) {
        // Places count from 1, and anything lower means that the id isn't there. With ids 5,7 and
        // amounts 100,20, a search for 7 gives place 2 and so the amount 20.
        const int place = mylib::index(things, text::number(id));
        get<Widget>(icon).setVisible(place > 0);
        get<Widget>(amount).setVisible(place > 0);
        get<Widget>(amount).setText(place > 0 ? amounts.at(std::size_t(place)).text() : "");
    }
}
