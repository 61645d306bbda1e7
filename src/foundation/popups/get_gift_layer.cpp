/*
 * Turns a reward record into panels, arranges them in centred rows and has
 * IconManager::playGiftAniList reveal them in turn. The constructor does all the building, while
 * the reveal waits until the layer first enters the stage. Its end leads to complete(), which
 * requests the user's values and shows the button that closes the popup.
 */
#include "foundation/popups/get_gift_layer.h"

#include <algorithm>

#include "engine/layouts/layout.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/mylib.h"

namespace {

constexpr double usualDistance = 200; // from one reward's middle to the next one's
constexpr double nameGap = 10;        // between names that stand side by side
constexpr double nameHeight = 30;     // each stands below its panel
// Where several rows stand: so high, about a line so far above the layout's middle.
constexpr double rowsHeight = 224, rowsAbove = 28;

struct Reward {
    Value id, count;
};

// Both forms are read: a record with `items` and `item_info` gives the single item last.
std::vector<Reward> listOf(const Value& rewards)
{
    std::vector<Reward> list;
    for (const Value& item : rewards["items"])
        list.push_back({item["res_id"], item["res_val"]});
    if (const Value single = rewards["item_info"]; single["item_template_id"])
        list.push_back({single["item_template_id"], single["item_count"]});
    return list;
}

void fill(const Widget& panel, const Reward& reward)
{
    auto& icon = panel.get<Widget>("Equipment");
    IconManager::setVisible(icon, true);
    IconManager::loadItem(icon, reward.id);
    auto& count = icon.get<Widget>("Account");
    count.setVisible(true);
    count.setText(reward.count.text());
    panel.get<Widget>("Label_Name").setText(IconManager::getItemName(reward.id));
}

struct Grid {
    int rows, perRow;
    double distance, scale;
};

// One row as long as the names have room side by side, then more and smaller ones.
Grid gridFor(const std::vector<IconManager::Gift>& gifts, Size panel)
{
    double widest = panel.width;
    for (const auto& gift : gifts)
        widest = std::max(widest, gift.panel.lock()->get<Widget>("Label_Name").size().width);
    const int count = int(gifts.size());
    // Rows are added until the names fit side by side, at the latest with one gift per row. The
    // division rounds up, so 7 gifts in 2 rows stand as 4 and 3.
    for (int rows = 1;; ++rows) {
        const int perRow = (count + rows - 1) / rows;
        // Several rows share the fixed height. With 2 rows and a panel 130 high, the scale is 112
        // / (130 + 30) = 0.7.
        const double scale = rows == 1 ? 1 : std::min(1.0, rowsHeight / rows / (panel.height + nameHeight));
        const double needed = (widest + nameGap) * scale;
        // Half a name sticks out at either end of the row, so one `needed` comes off the width
        // before the gaps share it. A single gift has no gap, and the 1 avoids a division by zero.
        const double room = (stage::visibleSize().width - needed) / std::max(perRow - 1, 1);
        if (room >= needed || perRow == 1)
            return {rows, perRow, std::min(room, std::max(usualDistance * scale, needed)), scale};
    }
}

// The panels' lower left corners go to their places; `middle` is where a single row stands.
void arrange(const std::vector<IconManager::Gift>& gifts, Size panel, Vec2 middle)
{
    const Grid grid = gridFor(gifts, panel);
    const double rowHeight = rowsHeight / grid.rows;
    const int count = int(gifts.size());
    for (int n = 0; n < count; ++n) {
        // The last row may be shorter and is centred by its own length: two gifts get the columns
        // -0.5 and 0.5.
        const int row = n / grid.perRow, inRow = std::min(grid.perRow, count - row * grid.perRow);
        const double column = n % grid.perRow - (inRow - 1) / 2.0;
        // The name hangs below its panel, so the panel is lifted by the name's scaled height. With
        // 2 rows at scale 0.7 the upper one stands at 28 + 112 - 112 + 21 = 49, the lower one at
        // -63.
        const double above = grid.rows == 1
            ? 0
            : rowsAbove + rowsHeight / 2 - (row + 1) * rowHeight + nameHeight * grid.scale;
        const auto shown = gifts[std::size_t(n)].panel.lock();
        shown->setScale(grid.scale);
        shown->setPosition(
            middle.x + column * grid.distance - panel.width * grid.scale / 2, middle.y + above);
    }
}

}

std::shared_ptr<get_gift_layer> get_gift_layer::create(const Value& rewards)
{
    return std::make_shared<get_gift_layer>(rewards);
}

get_gift_layer::get_gift_layer(const Value& rewards)
    : root(layouts::get("Loot_Gift.json"))
{
    mylib::setUI2Center(*root);
    add(root);
    auto& button = root->get<Widget>("Button");
    button.onTap([this] { removeSelf(); });
    button.setVisible(false); // until everything has been revealed

    const std::shared_ptr<Widget> pattern = layouts::get("Gift_Info.json");
    pattern->setAnchor({0, 0});
    pattern->setVisible(false);
    for (const Reward& reward : listOf(rewards)) {
        const std::shared_ptr<Widget> panel = pattern->clone();
        // The name has to be set before arrange() measures how wide it is.
        fill(*panel, reward);
        root->add(panel);
        gifts.push_back({panel, reward.id});
    }
    const double middle = root->ownPoint(stage::middle()).x;
    arrange(gifts, pattern->size(), {middle, root->size().height / 2});
}

void get_gift_layer::onEnter()
{
    Layer::onEnter();
    // By a second entry `gifts` has been moved away, and reveal() could then call complete()
    // before the effects have ended.
    if (!std::exchange(revealed, true)) // a scene that was covered lets it enter again
        reveal();
}

void get_gift_layer::reveal()
{
    // playGiftAniList doesn't call back for an empty list, so the button would stay hidden.
    if (gifts.empty())
        return complete();
    IconManager::playGiftAniList(std::move(gifts), [popup = weak_from_this()] {
        if (const auto open = std::static_pointer_cast<get_gift_layer>(popup.lock()))
            open->complete();
    });
}

void get_gift_layer::complete()
{
    SceneManager::sendMessage("user.UserResValueReq", {{"res_id_list", Value::list()}});
    root->get<Widget>("Button").setVisible(true);
}
