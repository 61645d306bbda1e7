/*
 * Checks an e-mail address and a password typed twice, then has LoginManager either bind the
 * current guest to them or register a new account. The mode given at construction settles which,
 * and also the button's caption. LoginManager's call waits for the service; success ends the form
 * through finish(), while whatever else comes back is shown in the error line and the form stays
 * open.
 */
#include "startup/account/email_form.h"

#include <utility>

#include "engine/widgets/button.h"
#include "foundation/screens/controls.h"
#include "foundation/user/game_texts.h"
#include "startup/account/agreement_layer.h"
#include "startup/account/login_manager.h"

EmailForm::EmailForm(register_layer::Mode mode, std::weak_ptr<Node> opener)
    : AccountForm(std::move(opener), "Register_Account.json")
    , binds(mode == register_layer::Mode::binds)
    , error(errorLine("Hint_Error"))
    , account(boxFor("Panel_UserName/TextField_UserName", {.placeholder = "输入邮箱地址"}))
    , password(boxFor("Panel_Password/TextField_Password", {.placeholder = "输入游戏密码", .password = true}))
    , confirmation(
          boxFor("Panel_Reconfirm/TextField_Reconfirm", {.placeholder = "再次输入密码", .password = true}))
{
    auto& button = get<Widget>("Button_Register");
    button.onTap([this] { send(); });
    sendByEnter({&account, &password, &confirmation}, button);
    if (binds)
        button.get<Widget>("Text").setText("绑定");
    auto& agreed = get<CheckBox>("CheckBox_Accept_User_Agreement");
    agreed.setChecked(true);
    agreed.onChange([&button](bool checked) { setAvailable(button, checked); });
    get<Widget>("Label_Accept_User_Agreement").onTap([this] { make<AgreementLayer>(); });
    get<Widget>("Button_Return").onTap([this] { goBack(); });
}

std::string EmailForm::mistake() const
{
    // The first mistake found is the one told, so each box is tested for being empty before its
    // content is judged.
    if (account.text().empty())
        return "账号不能为空";
    if (!Global_Config::isRightEmail(account.text()))
        return "请输入正确的邮箱地址!";
    if (password.text().empty())
        return "密码不能为空!";
    if (!isRightLength(password.text()))
        return "密码长度必须在6~15位之间并且不包含特殊字符!";
    if (confirmation.text().empty())
        return "请再次输入密码!";
    return confirmation.text() == password.text() ? "" : "两次密码不一致!";
}

void EmailForm::send()
{
    // Written even when it is "", which wipes the message of the last try; the label then tells
    // whether to go on.
    error.setText(mistake());
    if (!error.text().empty())
        return;
    const std::string outcome = binds ? LoginManager::bind(account.text(), password.text())
                                      : LoginManager::register_(account.text(), password.text());
    if (outcome == LoginManager::success)
        finish();
    else
        error.setText(outcome);
}
