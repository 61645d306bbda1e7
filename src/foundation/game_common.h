// Checks whether the user can pay. When he can't, they tell him so or offer him more.
#pragma once

#include <functional>

#include "core/value.h"

namespace game_common {

bool checkGoldSufficence(double cost);
bool checkGemSufficence(double cost);
bool checkAcitonPointSufficence(double cost);
bool checkReputationSufficence(double cost);
bool checkpurchaseTimes(double left); // of those that he is allowed today

// Subtracts spent items, a list of {item_template_id, item_count}, from the item list in the reply cache.
void updateItemInfoRes(const Value& spent);

// Popups of the shop, which sets these calls once, when the game starts.
struct Hooks {
    struct {
        std::function<void(int kind)> showExchange = [](int) {}; // sells gold (1) or action points (2)
        std::function<void()> purchaseAP = [] {};                // offers action points
    } exchangeLayer;
};
Hooks& hooks();

}
