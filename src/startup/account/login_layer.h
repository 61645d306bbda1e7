// The form in which the user logs in to an account that he has already.
#pragma once

#include "startup/account/account_form.h"

class LoginLayer : public AccountForm {
public:
    explicit LoginLayer(std::weak_ptr<Node> opener);

private:
    std::string mistake() const; // what the user has typed wrong; "" for nothing
    void logIn();

    TextLabel& error;
    EditBox &account, &password;
};
