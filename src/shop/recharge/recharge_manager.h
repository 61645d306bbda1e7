// Sells diamonds for money, through the payment channel that this build was made for. The game server gives
// the diamonds and says when they are there.
//
// In the channel "velmor" the game itself tells the server of a paid order. It keeps the order until the
// server has acknowledged it by its number, and the town tells of it anew each time that it is entered. One
// that the server refuses holds up no other: it is tried again after the next login.
#pragma once

#include <string>

#include "core/value.h"

namespace RechargeManager {

// The user's id is the Base64 of its decimal digits; the price is in yuan.
void doCharge(
    const std::string& paymentCode, const std::string& user, const std::string& server, double price);

// --- paid orders, each a text of 12 fields
void sendVelmorPayInfo(const std::string& order); // waits for the server; the others follow
void sendWaitingOrders();
std::string getVelmorPayInfo(); // the next that the server has to acknowledge; "" when there is none
void saveSendPayStatus(const std::string& status);
std::string getSendPayStatus(); // "sending", then "done"

// Keeps what the channel tells of a payment until the town is entered. So it can hand over after a restart
// what it couldn't before. The user's id comes URL-encoded. False when the disk refuses it: the channel has
// to come again.
bool keepResult(const std::string& paymentCode, const std::string& user, const std::string& result);

// --- what the analytics service of the App Store's builds is told. The order's total is in fen.
void onDecodeResult(const Value& order, double total, const std::string& currency);
void onCreateOrder(const Value& order, double total, const std::string& currency, const std::string& category,
    const std::string& name, double unitPrice, const Value& count);
void onPaySuccess(const Value& order, double amount, const std::string& currency, const std::string& payment);

void install();

}
