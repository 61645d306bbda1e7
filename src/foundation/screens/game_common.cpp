/*
 * Compares what the user holds with a cost and answers whether it is enough. Diamonds, reputation
 * and daily tries share one check that shows an alert when they fall short, while missing action
 * points open the shop's offer through a hook. Nothing is spent by the checks; spent items are
 * subtracted separately.
 */
#include "foundation/screens/game_common.h"

#include <string_view>

#include "core/text.h"
#include "foundation/data/global_data.h"
#include "foundation/screens/mylib.h"
#include "foundation/user/game_texts.h"
#include "foundation/user/kept.h"
#include "foundation/user/lists.h"
#include "foundation/user/user_data.h"

namespace {

bool enough(double held, double cost, std::string_view textWhenShort)
{
    if (held >= cost)
        return true;
    mylib::showAlert(Global_Config::gameText(textWhenShort));
    return false;
}

}

namespace game_common {

int allowedToday(std::string_view privilege)
{
    return global_data::vip_function[kept::vipLevel()][privilege].integer();
}

Hooks& hooks()
{
    // Never destroyed, so the hooks can still be called while the program ends.
    static Hooks& hooks = *new Hooks;
    return hooks;
}

bool checkGemSufficence(double cost)
{
    return enough(cUserData::diamonds(), cost, "NOT_ENOUGH_GEM");
}

bool checkAcitonPointSufficence(double cost)
{
    // Points recovered count too: 3 held and 2 recovered pay a cost of 5.
    if (cUserData::getActionPoint() + cUserData::getAPRecoved() >= cost)
        return true;
    hooks().exchangeLayer.purchaseAP();
    return false;
}

bool checkReputationSufficence(double cost)
{
    return enough(cUserData::user().reputation, cost, "NOT_ENOUGH_REPUTATION");
}

bool checkpurchaseTimes(double left)
{
    // One more try is the cost, so 1 left passes and 0 does not.
    return enough(left, 1, "NOT_ENOUGH_TIMES");
}

void showPrice(TextLabel& label, double price, double held, Colour usual)
{
    label.setText(text::number(price));
    label.setColour(held >= price ? usual : mylib::redColor);
}

void updateItemInfoRes(const Value& spent)
{
    // Counts in the list are positive and are negated here.
    for (const Value& item : spent)
        kept::changeItemCount(item["item_template_id"], -item["item_count"].number());
}

}
