// Gold and action points for diamonds. The user's VIP level says how often he may buy them in a day, and they
// grow dearer with each purchase.
#pragma once

namespace exchangeLayer {

inline constexpr int gold = 1, actionPoints = 2;

// Opens nothing while the scene has such a popup already.
void showExchange(int kind);
void purchaseAP();

}
