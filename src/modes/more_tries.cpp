#include "modes/more_tries.h"

#include "foundation/data/global_data.h"
#include "foundation/game_common.h"
#include "foundation/game_texts.h"
#include "foundation/mylib.h"
#include "protocol/actions/user.h"

void modes::offerTries(const MoreTries& offer)
{
    const int allowed = game_common::allowedToday(offer.privilege), left = allowed - offer.bought;
    const double price = global_data::diamondBuyingCost(offer.bought + 1, offer.prices);
    const auto buy = [price, left, request = offer.request, done = offer.done] {
        if (!game_common::checkpurchaseTimes(left) || !game_common::checkGemSufficence(price) || !request())
            return;
        mylib::showAlert("购买成功");
        done();
        Actions::currencyReq(Value::list());
    };
    mylib::showAlert(
        Global_Config::gameText(offer.question, {price, left, allowed}), [] {}, buy);
}
