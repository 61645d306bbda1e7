/*
 * Fills a popup with five equal rows, each of which counts the taps on its button. rowOf builds a
 * row from its layout and the constructor stacks them; nothing outside the popup learns of the
 * counts, as the closing call passes an empty value.
 */
#include "attic/factory/player_center_tili_recover.h"

#include <string>
#include <utility>

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/widgets/scroll_view.h"

namespace {

struct Item {
    int id;
    std::string_view name;
    int energy;
};
constexpr Item example{1, "TILI BAG", 20};
constexpr int rows = 5;
constexpr double rowGap = 10;

std::shared_ptr<Widget> rowOf(const Item& item)
{
    const auto row = layouts::get("player_center_tili_recover_node.json");
    auto& button = row->get<Widget>("Button_item_bg");
    // When no sprite comes back for the id, the default picture takes its place.
    const auto icon = Sprite::create(text::format("daoju-%d.png", {item.id}));
    inMiddle(button, icon ? icon : Sprite::create("daoju-default.png"));
    row->get<Widget>("Label_name").setText(item.name);
    row->get<Widget>("AtlasLabel_add_num").setText(text::format(":%d", {item.energy})); // ":" is drawn as "+"
    auto& chosen = row->get<Widget>("AtlasLabel_up_num");
    // The text is the counter itself. It must hold a number before the first tap, because
    // std::stoi throws on anything else.
    chosen.setText("0");
    button.onTap([&chosen] { chosen.setText(std::to_string(std::stoi(chosen.text()) + 1)); });
    return row;
}

}

PlayerCenterTiliRecover::PlayerCenterTiliRecover(SceneManager::Answer closed)
    : BasicLayer("player_center_tili_recover.json")
{
    get<Widget>("Panel_player_info/Label_name").setText("Corvo");
    auto& items = get<ScrollView>("ScrollView_items");
    for (int row = 0; row < rows; ++row)
        items.add(rowOf(example));
    items.lineUp(rowGap);
    // The popup is taken away before the caller is told. An empty function is allowed and is
    // passed over.
    get<Widget>("Button_close").onTap([this, closed = std::move(closed)] {
        removeSelf();
        if (closed)
            closed({});
    });
}
