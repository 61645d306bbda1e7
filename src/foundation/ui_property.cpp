#include "foundation/ui_property.h"

#include <algorithm>

#include "engine/layout.h"
#include "engine/stage.h"
#include "foundation/effects/effects.h"
#include "foundation/game_common.h"
#include "foundation/game_config.h"
#include "foundation/mylib.h"
#include "foundation/native.h"
#include "foundation/scene_manager.h"
#include "foundation/user_data.h"

namespace {

constexpr double rightMargin = 16;
constexpr double settlingTime = 0.5; // seconds until the bar looks where it belongs
constexpr std::string_view town = "MainScene";
constexpr int rechargeOrder = 1000;

const Node* sceneOf(const Node& node)
{
    const Node* highest = &node;
    while (highest->parent())
        highest = highest->parent();
    return highest;
}

// By a popup, say, which has been opened over the screen that has the node.
bool isCovered(const Node& node, const Scene& scene)
{
    const Node* screen = &node;
    while (screen->parent() != &scene)
        screen = screen->parent();
    const auto& all = scene.children();
    const auto own = std::ranges::find(all, screen, &std::shared_ptr<Node>::get);
    return std::any_of(own + 1, all.end(), [](const auto& above) { return above->visible(); });
}

}

std::shared_ptr<cUIProperty> cUIProperty::createUserPropertyOn(Node& parent)
{
    auto bar = std::make_shared<cUIProperty>();
    parent.add(bar, 1);
    return bar;
}

cUIProperty::cUIProperty()
    : bar(layouts::get("Panel_Usernum_Data.json"))
{
    const Vec2 origin = stage::visibleOrigin();
    const Size screen = stage::visibleSize();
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

// Screens change their contents, and what they put the bar on may go: outside of the town it moves to the
// scene, as soon as nothing lies over the screen: it would come to lie above that.
void cUIProperty::settle(double step)
{
    age += step;
    const auto scene = stage::runningScene(); // the next one already, when that has just been asked for
    if (age < settlingTime || cTools::runningIsTransition() || sceneOf(*this) != scene.get()
        || (scene->name() != town && isCovered(*this, *scene)))
        return;
    settled = true;
    if (scene->name() != town)
        scene->add(shared_from_this(), 0);
    else if (snow)
        snow->play("xuehua", true);
}

bool cUIProperty::openChargeLayer()
{
    return SceneManager::sendMessage("pay.CommodityBuyInfoReq")
        && SceneManager::sendMessage("server_time.ServerTimeReq")
        && SceneManager::openLayer("recharge_layer", {}, {}, rechargeOrder);
}
