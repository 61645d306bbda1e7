// Mail that the server writes by itself.
#pragma once

#include <initializer_list>

#include "server/user.h"

namespace server {

// What it tells, by the rows of the table `mail`.
namespace mail_ids {
inline constexpr int arenaReward = 10002, arenaRankLost = 10003, pieceSnatched = 10008, drinksRobbed = 10009;
inline constexpr int guildAdmits = 10010, guildRefuses = 10011, guildDismisses = 10012;
inline constexpr int leftRewards = 10013, starCardsPrize = 10014, quizWon = 10016, quizLost = 10017;
inline constexpr int jerseyCode = 10019, chapterReward = 10020;
}

// Its texts are those of the row, with these pieces put in. Attachments are a list of {item_id, item_num}.
// The user hears of it at once.
void sendMail(
    const User& user, int row, std::initializer_list<Value> pieces, const Value& attachments = Value::list());

// Rewards, {res_id, res_val}, as what a mail carries.
Value attached(const Value& rewards);

// Those of an event that he hasn't taken while he could. Without any he gets no mail.
void sendLeftRewards(const User& user, const Value& event, const Value& rewards);

}
