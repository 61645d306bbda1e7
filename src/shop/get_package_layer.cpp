#include "shop/get_package_layer.h"

#include "foundation/scenes/scene_manager.h"
#include "foundation/tips/tips_layer.h"
#include "protocol/actions/shops.h"
#include "protocol/actions/user.h"

GetPackageLayer::GetPackageLayer()
    : BasicLayer("Present_Exchange_Code.json")
    , code(get<EditBox>("Code"))
{
    get<Widget>("Button_Close").onTap([this] { close(); });
    get<Widget>("Button_Sure").onTap([this] { redeem(); });
}

void GetPackageLayer::close()
{
    code.endInput();
    removeSelf();
}

// What the server refuses stays in the box, to be corrected.
void GetPackageLayer::redeem()
{
    if (code.text().empty() || !Actions::ExchangeCodeActiveReq(code.text()))
        return;
    tips_layer::createGetCodeTips(SceneManager::getKeepData("ExchangeCodeActiveRes"));
    code.setText("");
    Actions::currencyReq(); // all of them: codes bring any
}
