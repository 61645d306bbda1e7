/*
 * Fills ready-made layouts with texts, numbers and buttons and hands them to the scene manager. A
 * popup is loaded and filled first and becomes a layer last, so that a button can close it by
 * removing the current layer. The rule sheets also size the inside of a scroll view. The offer to
 * buy runs through price_question, which may open the same popup again with new terms. The drinks
 * popup and the question whether the drinks suffice share one calculation, so that their answers
 * agree.
 */
#include "foundation/popups/popups.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/widgets/scroll_view.h"
#include "engine/widgets/text_label.h"
#include "foundation/data/global_data.h"
#include "foundation/data/sports_drinks.h"
#include "foundation/device/game_config.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/mylib.h"
#include "foundation/user/kept.h"

namespace {

constexpr std::string_view rulesLayout = "PVP_Qualifying_Rule_BG.json";
// Rows after the 100th are left out of the sheet.
constexpr int mostRules = 100;
constexpr double rulesMargin = 10;
const TextStyle rulesStyle{
    .font = std::string(game_config::GAME_FONT), .size = 24, .colour = {255, 255, 205}};

// It is filled before it is shown: one that fails half-way could not be closed.
std::shared_ptr<Widget> loadPopup(std::string_view file)
{
    const std::shared_ptr<Widget> popup = layouts::get(file);
    mylib::autoScaleWidget4DifferentResolution(*popup);
    return popup;
}

// The layer goes before the action runs. The other way round, a popup opened by the action would
// be the current layer and would be removed in place of this one.
void closeOnTap(Widget& button, const Global_Config::Action& action = {})
{
    button.onTap([action] {
        SceneManager::removeCurLayer();
        if (action)
            action();
    });
}

// --- rules

struct Rules {
    std::string text;
    double height = 0;
};

Rules layRules(const Value& rules, double width)
{
    Rules sheet;
    double lines = 0, lineHeight = 0;
    for (int n = 1; n <= mostRules && rules.has(n); ++n) {
        const std::string rule = rules[n]["rules"].text();
        const Label line(rule, rulesStyle);
        lines += std::ceil(line.size().width / width);
        lineHeight = line.size().height;
        sheet.text += (n > 1 ? "\n" : "") + rule;
    }
    sheet.height = lines * lineHeight;
    return sheet;
}

// --- drinks

std::optional<sports_drinks::Counts> drinksFor(double energy)
{
    kept::askItems(); // without an answer there are no drinks
    return sports_drinks::needed(energy, global_data::item, kept::itemCount);
}

void showNumber(const Node& popup, std::string_view label, double number)
{
    popup.get<Widget>(label).setText(text::number(number));
}

}

namespace Global_Config {

void showRule(std::string_view title, const Value& rules)
{
    const auto popup = loadPopup(rulesLayout);
    popup->get<Widget>("Text_Total_Title").setText(title);
    closeOnTap(popup->get<Widget>("Button_Close"));

    auto& view = popup->get<ScrollView>("ScrollView");
    const double width = view.size().width - rulesMargin;
    const Rules sheet = layRules(rules, width);
    auto& text = view.make<TextLabel>(sheet.text, rulesStyle, Size{width, 0});
    // The largest of the estimate, the label's own height and the view's: 120, 150 and 400 give
    // 400. The inside of the view is thus not lower than the view itself.
    const double height = std::max({sheet.height, text.size().height, view.size().height});
    text.setBox({width, height});
    text.setAnchor({0, 0});
    text.setPosition(0, 0);
    view.setInnerSize({view.size().width, height});
    SceneManager::addLayer(popup);
}

void showRuleByContent()
{
    constexpr int shade = 135;
    constexpr double belowContent = 180;
    const auto popup = loadPopup(rulesLayout);
    popup->get<Widget>("Background_Shadow").setOpacity(shade);
    popup->get<Widget>("Text_Total_Title").setText("竞猜规则");
    closeOnTap(popup->get<Widget>("Button_Close"));

    auto& view = popup->get<ScrollView>("ScrollView");
    const std::shared_ptr<Widget> content = layouts::get("PVP_Qualifying_Rule_For_Quiz_Rule.json");
    // The layout hangs by its top edge from the top of the inner area. One that is 300 high gives
    // 2 * 300 + 180 = 780, and its box lies from 480 to 780.
    const double height = 2 * content->size().height + belowContent;
    content->setAnchor({0, 1});
    content->setPosition(0, height);
    view.add(content);
    view.setInnerSize({view.size().width, height});
    // One step higher than the other popups here, so that it covers a layer that lies at their
    // height.
    SceneManager::addLayer(popup, heights::popup + 1);
}

void showBuyItem(
    const Value& itemId, const price_question::Terms& terms, const Action& onBuy, const Action& onUse)
{
    // May run more than once for one offer, so it reads the user's stock and the terms anew. It
    // holds copies, because it is still needed after showBuyItem has returned.
    const auto open = [itemId, onUse](const Value& now, const Action& buy) {
        const auto popup = loadPopup("Global_Mention_Props.json");
        const auto& panel = popup->get<Widget>("Mystical_Equipment_Tips_02");
        IconManager::loadItem(panel.get<Widget>("Item_Icon"), itemId.number());
        panel.get<Widget>("Item_Name").setText(global_data::item[itemId]["NAME"].text());
        panel.get<Widget>("Text_Have_Value").setText(text::format("%d个", {kept::itemCount(itemId)}));
        panel.get<Widget>("Text_Times_Value").setText(now["times"].text());
        panel.get<Widget>("Label_money").setText(now["price"].text());

        // `buy` does not pay at once: it first compares the terms with those shown here. Using an
        // item skips that comparison.
        closeOnTap(panel.get<Widget>("Button_Choose_01"), buy);
        closeOnTap(panel.get<Widget>("Button_Choose_02"), onUse);
        closeOnTap(popup->get<Widget>("Button_Close"));
        SceneManager::addLayer(popup);
    };
    // askBy calls `pay` without a look whether there is one, and calling an empty std::function
    // throws.
    const Action nothing = [] {};
    price_question::askBy(open, terms, onBuy ? onBuy : nothing);
}

bool isPowerupFull(double energy)
{
    return drinksFor(energy).has_value();
}

void showRoleEnergy(double energy, Action onConfirm)
{
    const auto drinks = drinksFor(energy);
    const auto popup = loadPopup(drinks ? "Quick_Drink.json" : "Quick_Drink_Failure.json");
    showNumber(*popup, "Consume_Text_02", energy);
    closeOnTap(popup->get<Widget>("Button_Close"));
    auto& confirm = popup->get<Widget>("Consume_Button").get<Widget>("Button_Blue_Normal_Define");
    // Nothing is consumed here: that is left to `onConfirm`. With too few drinks the button only
    // closes the popup.
    closeOnTap(confirm, drinks ? onConfirm : Action());
    if (drinks) {
        const auto [small, middle, large] = *drinks;
        showNumber(*popup, "Consume_Text_04", large);
        showNumber(*popup, "Consume_Text_03", middle);
        showNumber(*popup, "Consume_Text_08", small);
    }
    SceneManager::addLayer(popup, drinks ? heights::popup : 0);
}

}
