/*
 * Shows the user's numbers in a bar and reads them anew in each frame, so that nobody has to
 * report a change. The bar starts on the node that asked for it. On entering it reserves a place
 * on the scene, and once things have settled it moves there or stays for good.
 */
#include "foundation/popups/ui_property.h"

#include "engine/layouts/layout.h"
#include "engine/stage/stage.h"
#include "foundation/device/game_config.h"
#include "foundation/device/native.h"
#include "foundation/effects/effects.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/game_common.h"
#include "foundation/screens/mylib.h"
#include "foundation/user/user_data.h"

namespace {

constexpr double rightMargin = 16;
constexpr double settlingTime = 0.5; // seconds until the bar looks where it belongs
constexpr std::string_view town = "MainScene";

// Climbs to the topmost node. For one that hangs on no scene this is not the running scene, which
// keeps settle waiting.
Node& sceneOf(Node& node)
{
    Node* highest = &node;
    while (highest->parent())
        highest = highest->parent();
    return *highest;
}

}

std::shared_ptr<cUIProperty> cUIProperty::createUserPropertyOn(Node& parent)
{
    auto bar = std::make_shared<cUIProperty>();
    parent.add(bar, heights::overScreen);
    return bar;
}

cUIProperty::cUIProperty()
    : bar(layouts::get("Panel_Usernum_Data.json"))
{
    const Vec2 origin = stage::visibleOrigin();
    const Size screen = stage::visibleSize();
    // Placed by its upper right corner, so its own width does not matter: on a screen 1024 wide
    // that starts at 0, it ends at 1008.
    bar->setAnchor({1, 1});
    bar->setPosition(origin.x + screen.width - rightMargin, origin.y + screen.height);
    add(bar);
    if (game_config::IS_XMAS_VERSION) {
        snow = cFX::createSnowFX();
        snow->setPosition(screen.width / 2, screen.height / 2);
        add(snow);
    }

    bar->get<Widget>("Button_user_zuanshi").onTap(openChargeLayer);
    bar->get<Widget>("Button_gold_add").onTap([] { game_common::hooks().exchangeLayer.showExchange(1); });
    bar->get<Widget>("Button_tili_add").onTap([] { game_common::hooks().exchangeLayer.showExchange(2); });
    // Fills the labels before the first frame, which would otherwise show the layout's own texts.
    refresh();
    everyFrame([this](const Tick& tick) {
        refresh();
        if (!settled)
            settle(tick.step);
    });
}

void cUIProperty::refresh()
{
    mylib::updateNumericalLabel(bar->get<Widget>("Label_user_zuanshi"), cUserData::diamonds());
    mylib::updateNumericalLabel(bar->get<Widget>("Label_user_gold"), cUserData::user().gold);
    mylib::updateNumericalLabel(
        bar->get<Widget>("Label_cur"), cUserData::getActionPoint() + cUserData::getAPRecoved());
}

// What is opened from now on lies over the bar, even before it moves.
void cUIProperty::onEnter()
{
    Node::onEnter();
    // The scene owns the seat and the bar only watches it. Entering again makes no second one
    // while the first exists.
    if (!settled && seat.expired())
        seat = sceneOf(*this).make<Node>().weak_from_this();
}

// Screens change their contents, and what they put the bar on may go: outside of the town it moves to the
// scene.
void cUIProperty::settle(double step)
{
    age += step;
    const auto scene = stage::runningScene(); // the next one already, when that has just been asked for
    // The age keeps growing meanwhile, so after a long transition the bar settles in the first
    // frame that allows it.
    if (age < settlingTime || cTools::runningIsTransition() || &sceneOf(*this) != scene.get())
        return;
    settled = true;
    if (const auto place = seat.lock(); place && scene->name() != town)
        place->add(shared_from_this(), 0);
    else if (snow)
        snow->play("xuehua", true);
}

// Stops at the first step that fails, so the layer stays shut unless both requests went through.
bool cUIProperty::openChargeLayer()
{
    return SceneManager::sendMessage("pay.CommodityBuyInfoReq")
        && SceneManager::sendMessage("server_time.ServerTimeReq")
        && SceneManager::openLayer("recharge_layer", {}, {}, heights::popup);
}
