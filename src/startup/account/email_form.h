// An account that goes by an e-mail address: the address, a password and the same once more.
#pragma once

#include <string>

#include "startup/account/account_form.h"
#include "startup/account/register_layer.h"

class EmailForm : public AccountForm {
public:
    EmailForm(register_layer::Mode mode, std::weak_ptr<Node> opener);

private:
    std::string mistake() const; // what the user has typed wrong; "" for nothing
    void send();

    const bool binds;
    TextLabel& error;
    EditBox &account, &password, &confirmation;
};
