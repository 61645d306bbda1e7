/*
 * Joins the rules from all rows of a table into one text that the user can scroll. In the
 * back_rule section of the tutorial, opening the layer removes the guide and closing it lets the
 * script go on.
 */
#include "modes/ladder/back_to_back_rule_layer.h"

#include <string>

#include "engine/layouts/layout.h"
#include "engine/widgets/scroll_view.h"
#include "foundation/data/global_data.h"
#include "foundation/data/table_cells.h"
#include "tutorial/guide_manager.h"

namespace {

std::string rules()
{
    std::string all;
    // The blank line goes before each rule but the first, so the text neither begins nor ends with
    // one.
    for (const auto& [id, row] : global_data::inOrder(global_data::back_to_back))
        all += (all.empty() ? "" : "\n\n") + row["rules"].text();
    return all;
}

}

BackToBackRuleLayer::BackToBackRuleLayer()
    : BasicLayer("Back_To_Back_Rule_BG.json")
{
    const auto text = layouts::get("Back_To_Back_Rule.json");
    text->setText(rules());
    text->setSize({text->size().width, 0}); // as high as it needs
    auto& sheet = get<ScrollView>("ScrollView");
    sheet.add(text);
    sheet.lineUp();
    get<Widget>("Button_4").onTap([this] { close(); });
    if (GuideManager::isSection(GuideManager::mode::back_rule))
        GuideManager::removeGuide();
}

void BackToBackRuleLayer::close()
{
    removeSelf();
    if (GuideManager::isSection(GuideManager::mode::back_rule))
        GuideManager::guideScript();
}
