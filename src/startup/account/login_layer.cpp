/*
 * Logs in with a name and password that LoginManager checks with the service, after testing them
 * here first. Success ends the form through finish(); otherwise the reason goes into the error
 * line and the user can try again.
 */
#include "startup/account/login_layer.h"

#include <utility>

#include "foundation/user/game_texts.h"
#include "startup/account/login_manager.h"
#include "startup/account/register_layer.h"

LoginLayer::LoginLayer(std::weak_ptr<Node> opener)
    : AccountForm(std::move(opener), "Login.json")
    , error(errorLine("Hint_Error"))
    , account(boxFor("Panel_UserName/TextField_UserName", {.placeholder = "请输入您的账号"}))
    , password(boxFor("Panel_Password/TextField_Password", {.placeholder = "输入游戏密码", .password = true}))
{
    get<Widget>("Button_Login/Text").setText("登　　录");
    // This button is captioned "back" here and does the same as Button_Return.
    get<Widget>("Button_Register/Text").setText("返回");
    get<Widget>("Button_Login").onTap([this] { logIn(); });
    sendByEnter({&account, &password}, get<Widget>("Button_Login"));
    get<Widget>("Button_Register").onTap([this] { goBack(); });
    get<Widget>("Button_Return").onTap([this] { goBack(); });
    const std::string known = LoginManager::getUserName();
    // A guest's name isn't filled in, so the boxes stay empty for him as for a new user.
    if (!known.empty() && !LoginManager::isGuestName(known)) {
        account.setText(known);
        password.setText(LoginManager::getPassword());
    }
}

std::string LoginLayer::mistake() const
{
    if (account.text().empty())
        return "账号不能为空!";
    // With the lock set, names that aren't e-mail addresses pass too; the tests of the password
    // stay.
    if (!register_layer::lock && !Global_Config::isRightEmail(account.text()))
        return "请输入正确的邮箱地址!";
    if (password.text().empty())
        return "密码不能为空!";
    return isRightLength(password.text()) ? "" : "密码输入规则有误或者含有非法字符!";
}

void LoginLayer::logIn()
{
    // Holds the typing mistake first, and the login's outcome only if there was none. An empty
    // text is therefore never shown as a result.
    std::string problem = mistake();
    if (problem.empty())
        problem = LoginManager::login(account.text(), password.text());
    if (problem == LoginManager::success)
        return finish();
    error.setText(problem);
}
