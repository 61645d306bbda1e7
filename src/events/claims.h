// What events give: rewards in their places, and the buttons that claim them.
//
//     claims::showReward(row->get<Widget>("Background_Icon_1"), 406014);
//     claims::show(button, claims::State::claimed);
#pragma once

#include <string_view>

#include "core/value.h"
#include "engine/widgets/widget.h"

namespace claims {

// Pressing the icon explains the reward. Without an id the place is empty.
void showReward(Widget& icon, const Value& id);

// Up to four of them, in "Background_Icon_1" and so on; their counts stand in the label of that name in the
// icon.
void showGifts(const Widget& row, const Value& ids, const Value& counts, std::string_view countLabel);

enum class State { claimable, claimed, outOfReach };
// The caption stands in the button's "Get_Label": "领取", "已领取" or "待领取" unless the screen says
// otherwise.
void show(Widget& button, State state, std::string_view caption = {});
// The same for rewards of which the server tells the state: 0 is not earned yet, 1 can be taken, 2 has been.
void showTold(Widget& button, const Value& state);
// The same for a tier of payments. It has a record once it is reached, with the value 1 when it was taken.
void showTier(Widget& button, const Value& record);

// As toasts and popups take them: a list of {res_id, res_val}, from two lists of the same length.
Value rewards(const Value& ids, const Value& counts);

// He has got what the table says, and the server's reply doesn't.
void receive(const Value& rewards);

// Which gifts have been taken, as bits of a number: the first gift's is the lowest.
bool isTaken(const Value& bits, int gift);
Value withTaken(const Value& bits, int gift);

// Whether something was claimed on the server's present day, as days are where the device is.
bool wasToday(const Value& time);

// What there is for payments. The server tells of several events in one list: of tiers that were reached, and
// of rounds with their rewards.
Value payRecords(bool areRounds);

}
