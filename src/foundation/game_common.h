// Whether the user can pay: each check tells him when he can't, or offers more.
#pragma once

#include <functional>
#include <memory>

#include "core/value.h"
#include "engine/node.h"

namespace game_common {

bool checkGoldSufficence(double cost);
bool checkGemSufficence(double cost);
bool checkAcitonPointSufficence(double cost);
bool checkReputationSufficence(double cost);

// Takes what was spent off the kept item list: records of item_template_id and item_count.
void updateItemInfoRes(const Value& spent);

// What the shop does here; it is set once, when the game starts.
struct Hooks {
    struct {
        std::function<void(int kind)> showExchange = [](int) {}; // for diamonds: 1 gold, 2 action points
        std::function<void()> purchaseAP = [] {};                // the offer of action points
    } exchangeLayer;
    struct {
        std::function<std::shared_ptr<Node>()> create = [] { return std::shared_ptr<Node>(); };
    } recharge_layer;
};
Hooks& hooks();

}
