#include "startup/account/manage_layer.h"

#include "startup/account/login_manager.h"
#include "startup/account/login_mode_layer.h"

ManageLayer::ManageLayer()
    : BasicLayer("Manage_Account.json")
{
    if (!LoginManager::isTemp())
        get<Widget>("Label_Text_02").setText(LoginManager::getUserName());
    maybe<Widget>("Button_Manage_Account").setVisible(false); // some packages still have it
    get<Widget>("Button_Close").onTap([this] { removeSelf(); });
    get<Widget>("Button_Logout").onTap([this] { logOut(); });
}

// The chooser still offers the account that is left.
void ManageLayer::logOut()
{
    auto& chooser = stage::runningScene()->make<LoginModeLayer>();
    removeSelf();
    LoginManager::reset();
    chooser.showActions();
}
