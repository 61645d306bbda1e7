/*
 * Leads the user through three pages, for the number, the code and the password, and ends with an
 * account that is registered or bound. A tap on a page's button sends one request; its reply
 * either opens the next page or fills the error line of the present one. The pages build on each
 * other: `phone` is set once a code has been sent, and `account` once that code has been accepted.
 * The countdown to the next code runs on while the user moves between the code page and the
 * password page.
 */
#include "startup/account/phone_form.h"

#include <utility>

#include "core/bridge.h"
#include "foundation/screens/controls.h"
#include "startup/account/login_manager.h"

namespace {

constexpr int untilNextCode = 60; // seconds

}

PhoneForm::PhoneForm(register_layer::Mode mode, std::weak_ptr<Node> opener)
    : AccountForm(std::move(opener))
    , binds(mode == register_layer::Mode::binds)
{
    askForPhone();
}

void PhoneForm::askForPhone()
{
    // Going back to the number ends the running count; the next code that is sent starts it
    // afresh.
    ticker.cancel();
    Widget& page = turnTo("Phone_Account_Phone.json");
    TextLabel& error = errorLine("Label_20");
    EditBox& box = boxOfPage({.placeholder = "用于接收验证短信", .mode = InputMode::phone});
    if (binds) {
        page.get<Widget>("Password_Set_Title").setText("手机账号绑定");
        page.get<Widget>("Label_Accept_User_Agreement").setText("");
    }
    page.get<Widget>("Button_Register").onTap([this, &box, &error] {
        // The number is copied at the tap, so `phone` is the one the code went to, even if the box
        // is edited before the reply comes.
        sendCode(box.text(), error, [this, number = box.text()] {
            phone = number;
            // The count is set before the page is built; askForCode() ends with showCount(), which
            // then puts "(60s)" on the new button.
            count(untilNextCode);
            askForCode();
        });
    });
    page.get<Widget>("Button_Return").onTap([this] { goBack(); });
}

void PhoneForm::askForCode()
{
    Widget& page = turnTo("Phone_Account_Text.json");
    TextLabel& error = errorLine("Label_21");
    EditBox& box = boxOfPage({.placeholder = "请输入验证码", .mode = InputMode::any});
    page.get<Widget>("Button_Register").onTap([this, &box, &error] { checkCode(box.text(), error); });
    page.get<Widget>("Button_Text").onTap([this, &error] {
        sendCode(phone, error, [this, &error] {
            error.setText("");
            count(untilNextCode);
        });
    });
    page.get<Widget>("Button_Return").onTap([this] { askForPhone(); });
    // After a return from the password page the count may stand at 25: the fresh button shows
    // "(25s)" at once instead of waiting for the next tick.
    showCount();
}

void PhoneForm::askForPassword()
{
    Widget& page = turnTo("Phone_Account_Password.json");
    TextLabel& error = errorLine("Label_22");
    EditBox& box = boxOfPage({.placeholder = "请输入密码", .password = true, .mode = InputMode::any});
    auto& button = page.get<Widget>("Button_Register");
    if (binds)
        button.get<Widget>("Text").setText("完成绑定");
    button.onTap([this, &box, &error] { create(box.text(), error); });
    page.get<Widget>("Button_Return").onTap([this] { askForCode(); });
}

EditBox& PhoneForm::boxOfPage(const mylib::EditStyle& style)
{
    // The box brings its own placeholder, so the layout's hint is hidden where there is one.
    maybe<Widget>("Panel_Password/Hint_Password").setVisible(false);
    EditBox& box = boxFor("Panel_Password/TextField_Password", style);
    sendByEnter({&box}, get<Widget>("Button_Register"));
    return box;
}

// One question at a time: until it's answered, another tap would only send it once more.
void PhoneForm::ask(const accountService::Request& question, TextLabel& error, Answered answered)
{
    if (!asking.expired())
        return;
    asking = error.weak_from_this(); // which goes with its page
    accountService::post(
        question, error, [this, answered = std::move(answered)](const accountService::Reply& reply) {
            // After a refusal the page and its error line stay, so without this reset the user
            // could not try again.
            asking.reset();
            answered(reply);
        });
}

// The first page and the button for another code share this request; `sent` holds what each does
// after a success.
void PhoneForm::sendCode(const std::string& number, TextLabel& error, std::function<void()> sent)
{
    constexpr std::string_view query = "buildGetVerificationParams";
    if (!bridge::has("SdkManager", query))
        return;
    ask({"/mobileauth/getVerification", query, Value::list({number})}, error,
        [&error, sent = std::move(sent)](const accountService::Reply& reply) {
            if (reply.succeeded())
                sent();
            else
                error.setText(reply.problem());
        });
}

void PhoneForm::checkCode(const std::string& code, TextLabel& error)
{
    constexpr std::string_view query = "buildVerifyParams";
    if (!bridge::has("SdkManager", query))
        return;
    ask({"/mobileauth/verify", query, Value::list({phone, code})}, error,
        [this, &error](const accountService::Reply& reply) {
            if (!reply.succeeded())
                return error.setText(reply.problem());
            // The name for the account comes from the server with the accepted code; create() uses
            // it rather than the number.
            account = reply.fields["user_account"].text();
            askForPassword();
        });
}

void PhoneForm::create(const std::string& password, TextLabel& error)
{
    if (password.empty())
        return error.setText("密码不能为空!");
    // Both calls answer with a text: either the success mark or the message to show as it is.
    const std::string outcome
        = binds ? LoginManager::bindPhone(account, password) : LoginManager::register_(account, password);
    if (outcome == LoginManager::success)
        finish();
    else
        error.setText(outcome);
}

void PhoneForm::count(int seconds)
{
    // Stops an earlier count, so that one timer at a time takes the seconds off.
    ticker.cancel();
    secondsLeft = seconds;
    ticker = every(1, [this] {
        // The timer ticks on after zero. Below zero the button would stay disabled, because
        // showCount() enables it at exactly 0.
        if (secondsLeft > 0)
            --secondsLeft;
        showCount();
    });
    showCount();
}

// The page with the button may have been left meanwhile.
void PhoneForm::showCount()
{
    auto* const button = find<Widget>("Button_Text");
    if (!button)
        return;
    button->get<Widget>("Time").setText(secondsLeft > 0 ? "(" + std::to_string(secondsLeft) + "s)" : "");
    setAvailable(*button, secondsLeft == 0);
}
