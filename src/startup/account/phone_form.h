// An account that goes by a phone number: the number, the code that comes to it in a text message, and a
// password. Each has a page of its own, and what was asked for on one is of no interest on the next.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "startup/account/account_form.h"
#include "startup/account/account_service.h"
#include "startup/account/register_layer.h"

class PhoneForm : public AccountForm {
public:
    PhoneForm(register_layer::Mode mode, std::weak_ptr<Node> opener);

private:
    void askForPhone();
    void askForCode();
    void askForPassword();
    EditBox& boxOfPage(const mylib::EditStyle& style);

    using Answered = std::function<void(const accountService::Reply&)>;
    void ask(const accountService::Request& question, TextLabel& error, Answered answered);
    void sendCode(const std::string& number, TextLabel& error, std::function<void()> sent);
    void checkCode(const std::string& code, TextLabel& error);
    void create(const std::string& password, TextLabel& error);

    void count(int seconds); // until the user may ask for another code
    void showCount();

    const bool binds;
    std::string phone, account;
    std::weak_ptr<Node> asking; // the line for the errors of a question that isn't answered yet
    TimerHandle ticker;
    int secondsLeft = 0;
};
