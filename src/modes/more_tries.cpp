/*
 * Asks the user about one more try and, if he agrees, buys it; limit, price and request come from
 * the caller's MoreTries, whose `bought` is read anew at every step.
 */
#include "modes/more_tries.h"

#include "foundation/data/global_data.h"
#include "foundation/scenes/price_question.h"
#include "foundation/screens/game_common.h"
#include "foundation/screens/mylib.h"
#include "foundation/user/game_texts.h"
#include "protocol/actions/user.h"

using modes::MoreTries;

namespace {

int left(const MoreTries& offer)
{
    return game_common::allowedToday(offer.privilege) - offer.bought();
}

double price(const MoreTries& offer)
{
    // The price goes by the number of the coming try: with 2 bought, the third one's is looked up.
    return global_data::diamondBuyingCost(offer.bought() + 1, offer.prices);
}

void buy(const MoreTries& offer)
{
    // The request stands last, so nothing is sent when tries or diamonds do not suffice.
    if (!game_common::checkpurchaseTimes(left(offer)) || !game_common::checkGemSufficence(price(offer))
        || !offer.request())
        return;
    mylib::showAlert("购买成功");
    offer.done();
    Actions::currencyReq(Value::list());
}

}

void modes::offerTries(const MoreTries& offer)
{
    const auto question = [offer] {
        return Global_Config::gameText(
            offer.question, {price(offer), left(offer), game_common::allowedToday(offer.privilege)});
    };
    price_question::ask(question, [offer] { buy(offer); });
}
