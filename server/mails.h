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

}
