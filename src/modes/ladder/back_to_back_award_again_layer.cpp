/*
 * Shows the price of another draw, taken from back_flop_cost, and requests the draw when the user
 * agrees.
 */
#include "modes/ladder/back_to_back_award_again_layer.h"

#include "foundation/data/global_data.h"
#include "protocol/actions/matches.h"

BackToBackAwardAgainLayer::BackToBackAwardAgainLayer(int round)
    : BasicLayer("Back_To_Back_Award_Again.json")
{
    get<Widget>("Panel_Diamond/Diamond_Number")
        .setText(global_data::initial["back_flop_cost"]["value"].text());
    get<Widget>("Button_Award_Again").onTap([this, round] {
        removeSelf();
        // The request counts rounds from 0, so round 1 is sent as 0.
        Actions::GetBackToBackRewardReq(round - 1);
    });
    get<Widget>("Button_Close").onTap([this] { removeSelf(); });
}
