// Mail that the server writes by itself.
#pragma once

#include <initializer_list>

#include "server/user.h"

namespace server {

// Its texts are those of a row of the table `mail`, with these pieces put in. Attachments are a list of
// {item_id, item_num}. The user hears of it at once.
void sendMail(
    const User& user, int row, std::initializer_list<Value> pieces, const Value& attachments = Value::list());

// Rewards, {res_id, res_val}, as what a mail carries.
Value attached(const Value& rewards);

// Those of an event that he hasn't taken while he could. Without any he gets no mail.
void sendLeftRewards(const User& user, const Value& event, const Value& rewards);

}
