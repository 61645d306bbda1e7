/*
 * Joins the rules into one text, with an empty line between them, and puts it into the scroll
 * view.
 */
#include "foundation/popups/rule_layer.h"

#include <string>

#include "engine/widgets/scroll_view.h"
#include "engine/widgets/text_label.h"

namespace {

const TextStyle style{.size = 24, .colour = {255, 255, 205}};
constexpr double margin = 14; // points, on either side

}

RuleLayer::RuleLayer(std::string_view title, const Value& rules)
    : BasicLayer("Game_PlayersTrial_Rule_BG.json")
{
    get<Widget>("Text_Total_Title").setText(title);
    get<Widget>("Button_4").onTap([this] { removeSelf(); });

    std::string text;
    // Stops at the first missing number: of rows 1, 2 and 4, the last is left out.
    for (int n = 1; rules.has(n); ++n)
        text += (text.empty() ? "" : "\n\n") + rules[n]["rules"].text();
    auto& view = get<ScrollView>("ScrollView");
    view.make<TextLabel>(text, style, Size{view.size().width - 2 * margin, 0});
    view.lineUp();
}
