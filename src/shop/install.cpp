/*
 * Makes the shops reachable for the rest of the game: it ties names to popups and scene modes to
 * scenes, fills the hook for exchanges with two functions, and lets RechargeManager enter its own
 * hooks for the network.
 */
#include "shop/install.h"

#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/game_common.h"
#include "shop/exchange_layer.h"
#include "shop/get_package_layer.h"
#include "shop/goods/honor_shop_player_view_layer.h"
#include "shop/goods/shop_item_info_layer.h"
#include "shop/goods/shop_scene.h"
#include "shop/recharge/recharge_layer.h"
#include "shop/recharge/recharge_manager.h"
#include "shop/scouting/scouting_scene.h"
#include "shop/star_cards/star_activity_layer.h"
#include "shop/vip_layer.h"
#include "shop/vip_shop.h"

void shop::install()
{
    SceneManager::registerLayer<GetPackageLayer>("GetPackageLayer");
    SceneManager::registerLayer<HonorShopPlayerViewLayer>("honorShopPlayerViewLayer");
    SceneManager::registerLayer<RechargeLayer>("recharge_layer");
    SceneManager::registerLayer<ShopItemInfoLayer>("shop_item_info_layer");
    // RechargeLayer::openPrivileges opens this popup by exactly this string, so both places have
    // to change together.
    SceneManager::registerLayer<VipLayer>("vip_layer");
    SceneManager::registerLayer<VipShop>("vip_shop");
    SceneManager::registerScene<ScoutingScene>(scene_mode::scout);
    SceneManager::registerScene<ShopScene>(scene_mode::shop);
    SceneManager::registerScene<StarActivityLayer>(scene_mode::time_card);
    game_common::hooks().exchangeLayer = {exchangeLayer::showExchange, exchangeLayer::purchaseAP};
    RechargeManager::install();
}
