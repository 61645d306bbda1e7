// Checks whether the user can pay, or may buy more today. When he can't, they tell him so or offer him more.
#pragma once

#include <functional>
#include <string_view>

#include "core/value.h"
#include "engine/widgets/text_label.h"

namespace game_common {

bool checkGemSufficence(double cost);
bool checkAcitonPointSufficence(double cost);
bool checkReputationSufficence(double cost);
bool checkpurchaseTimes(double left); // of those that he is allowed today

// How often the user's VIP level lets him do something in a day, by the column in the table `vip_function`.
int allowedToday(std::string_view privilege);

// Red when the user holds less than that.
void showPrice(TextLabel& label, double price, double held, Colour usual = {});

// Subtracts spent items, a list of {item_template_id, item_count}, from what the user has.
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
