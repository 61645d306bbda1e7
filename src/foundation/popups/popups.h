// Popups that several screens share: rules, the offer of a ticket, and drinks for tired players. Each becomes
// the scene manager's current layer; every button closes it first.
#pragma once

#include <functional>
#include <string_view>

#include "core/value.h"
#include "foundation/scenes/price_question.h"

namespace Global_Config {

using Action = std::function<void()>;
void showRule(std::string_view title, const Value& rules); // each of the rows "1", "2" ... has a text `rules`
void showRuleByContent();                                  // the rules of the quiz
// Offers to buy a thing for diamonds, or to use one that the user has. The terms are {price, times}: `times`
// is a text that says how often it can still be bought.
void showBuyItem(const Value& itemId, const price_question::Terms& terms, const Action& onBuy = {},
    const Action& onUse = {});
// Offers to restore so much energy with the user's sports drinks, or tells him that they are not enough.
void showRoleEnergy(double energy, Action onConfirm = {});
bool isPowerupFull(double energy); // the user's drinks can restore that much

}
