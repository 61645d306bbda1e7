/*
 * Gathers the players from the goods in ShopInfoRes, shows up to three of them in the layout's
 * fixed places and hides the places left over. A shown place gets name and stars from the player's
 * row, his picture, and a tap that opens his card.
 */
#include "shop/goods/honor_shop_player_view_layer.h"

#include "core/text.h"
#include "engine/widgets/image.h"
#include "foundation/data/global_data.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/icons/star_row.h"
#include "foundation/scenes/scene_manager.h"

namespace {

constexpr int places = 3;

}

// They are those that the user found when he came, also after he has had the goods renewed.
HonorShopPlayerViewLayer::HonorShopPlayerViewLayer()
    : BasicLayer("Honour_Shop_01.json")
{
    get<Widget>("Button_back").onTap([this] { removeSelf(); });
    const Value players = Value::list();
    for (const Value& goods : SceneManager::getKeepData("ShopInfoRes")["item_list"])
        if (IconManager::isJRVPlayer(goods["item_id"]))
            players.push(goods["item_id"]);
    for (int n = 1; n <= places; ++n) {
        auto& place = get<Widget>(text::format("Button_Player_%02d", {n}));
        const Value player = players.at(std::size_t(n));
        place.setVisible(bool(player));
        if (player)
            show(place, player);
    }
}

void HonorShopPlayerViewLayer::show(Widget& place, const Value& player)
{
    const Value card = global_data::player_data[player];
    place.get<Widget>("Figure_Property_Background/Player_Name").setText(card["name"].text());
    star_row::show(place, card["start_star"]);
    IconManager::showPicture(place.get<Image>("Image_15"), player);
    // The handler holds the id by value, since the reference it came by is gone once the
    // constructor's loop has moved on.
    place.onTap([player] {
        SceneManager::openLayer("playertips_layer", {{"id", player}}, {}, heights::overScreen);
    });
}
