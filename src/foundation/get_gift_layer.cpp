/*
 * Shows received rewards as a row of panels in a popup. The constructor only builds the window and
 * locks its button; the first onEnter lays out the panels and starts their animation, and
 * complete() unlocks the button when that ends.
 */
#include "foundation/get_gift_layer.h"

#include <algorithm>
#include <vector>

#include "engine/layout.h"
#include "foundation/icon_manager.h"
#include "foundation/mylib.h"
#include "foundation/scene_manager.h"

namespace {

constexpr double usualDistance = 200; // from one reward's middle to the next one's

struct Reward {
    Value id, count;
};

// Accepts both shapes of a reply: the list "items" and the single "item_info". If both are there,
// the single one comes last.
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
}

}

std::shared_ptr<get_gift_layer> get_gift_layer::create(const Value& rewards)
{
    return std::make_shared<get_gift_layer>(rewards);
}

get_gift_layer::get_gift_layer(const Value& received)
    : rewards(received)
    , root(layouts::get("Loot_Gift.json"))
{
    mylib::setUI2Center(*root);
    add(root);
    auto& button = root->get<Widget>("Button");
    button.onTap([this] { removeSelf(); });
    // Locked until complete(), so the popup can't be closed by it during the animation.
    button.setTouchable(false);
}

void get_gift_layer::onEnter()
{
    Layer::onEnter();
    // This can't move to the constructor: weak_from_this() in reveal() is empty until the shared
    // pointer exists.
    if (!std::exchange(revealed, true)) // a scene that was covered lets it enter again
        reveal();
}

void get_gift_layer::reveal()
{
    const std::vector<Reward> list = listOf(rewards);
    const std::shared_ptr<Widget> pattern = layouts::get("Gift_Info.json");
    pattern->setAnchor({0, 0});
    pattern->setVisible(false);
    const Size screen = stage::visibleSize(), panelSize = pattern->size();
    const double middle
        = root->ownPoint(stage::middle()).x;
    // There is one row: many rewards move together rather than leave the screen.
    const double room = (screen.width - panelSize.width) / std::max(1.0, double(list.size()) - 1);
    // With a screen of 1000, panels of 200 and nine rewards, room is 800 / 8 = 100, which replaces
    // the usual 200. The max above avoids dividing by zero for a single reward.
    const double distance = std::min(usualDistance, room);
    // The left edge of the first panel, as the anchor is at 0. Three rewards 200 apart have their
    // middles at -200, 0 and 200 from the centre.
    double x = middle - distance / 2 * (double(list.size()) - 1) - panelSize.width / 2;

    std::vector<IconManager::Gift> gifts;
    for (const Reward& reward : list) {
        const std::shared_ptr<Widget> panel = pattern->clone();
        fill(*panel, reward);
        panel->setPosition(x, root->size().height / 2);
        root->add(panel);
        gifts.push_back({panel, reward.id});
        x += distance;
    }
    // Without rewards there is no animation to call back, and the button would stay locked.
    if (gifts.empty())
        return complete();
    // The weak pointer lets the popup go before the animation ends; the callback then does
    // nothing.
    IconManager::playGiftAniList(std::move(gifts), [popup = weak_from_this()] {
        if (const auto open = std::static_pointer_cast<get_gift_layer>(popup.lock()))
            open->complete();
    });
}

void get_gift_layer::complete()
{
    SceneManager::sendMessage("user.UserResValueReq", {{"res_id_list", Value::list()}});
    root->get<Widget>("Button").setTouchable(true);
}
