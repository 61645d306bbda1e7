/*
 * Pairs the widgets of an old and a newly made tree by kind, name and place among namesakes, and
 * repeats on the new ones what was chosen, typed and scrolled. Tabs come first, since their pages
 * may hold further widgets; the later kinds are collected only after that, so they include those.
 */
#include "foundation/scenes/carry_over.h"

#include <map>
#include <string>
#include <typeinfo>
#include <vector>

#include "engine/widgets/button.h"
#include "engine/widgets/edit_box.h"
#include "engine/widgets/scroll_view.h"
#include "foundation/screens/controls.h"
#include "foundation/screens/screen.h"

namespace {

// Those of one kind, by name. Where several have the same, they stand in the order of the tree.
using Places = std::map<std::string, std::vector<Widget*>>;

void collect(const Node& node, WidgetKind kind, Places& places)
{
    for (const auto& child : node.children()) {
        auto* const widget = dynamic_cast<Widget*>(child.get());
        if (widget && widget->kind() == kind)
            places[widget->name()].push_back(widget);
        collect(*child, kind, places);
    }
}

struct Pair {
    Widget &before, &now;
};

std::vector<Pair> pairs(const Node& old, const Node& made, WidgetKind kind)
{
    Places before, now;
    collect(old, kind, before);
    collect(made, kind, now);
    std::vector<Pair> found;
    for (const auto& [name, widgets] : now) {
        const std::vector<Widget*>& others = before[name];
        // With three of one name before and two now, the first two are paired and the third is
        // left out.
        for (std::size_t n = 0; n < widgets.size() && n < others.size(); ++n)
            found.push_back({*others[n], *widgets[n]});
    }
    return found;
}

bool isMarked(const Widget& widget)
{
    if (const auto* const box = dynamic_cast<const CheckBox*>(&widget))
        return box->checked();
    const auto* const button = dynamic_cast<const Button*>(&widget);
    return button && button->highlighted();
}

// A tab shows its page, which may bring lists and texts of its own. Whatever else is marked may do anything
// when it is tapped.
void choose(const Node& old, const Node& made, WidgetKind kind)
{
    for (const auto& [before, now] : pairs(old, made, kind))
        if (isMarked(before) && !isMarked(now) && isTab(now) && now.touchable() && now.visible())
            now.tap();
}

}

void carryOver(const Node& old, Node& made)
{
    choose(old, made, WidgetKind::button);
    choose(old, made, WidgetKind::checkBox);
    auto* const screen = dynamic_cast<Screen*>(&made);
    // Only between equal classes, so takeOver can rely on getting a screen of its own class.
    if (screen && typeid(old) == typeid(made))
        screen->takeOver(dynamic_cast<const Screen&>(old));
    for (const auto& [before, now] : pairs(old, made, WidgetKind::editBox)) {
        now.setText(before.text());
        if (dynamic_cast<const EditBox&>(before).typing())
            dynamic_cast<EditBox&>(now).beginInput();
    }
    for (const auto& [before, now] : pairs(old, made, WidgetKind::scrollView)) {
        // Taken as a percentage, so the place still fits when the list has become longer or
        // shorter.
        const auto& from = dynamic_cast<const ScrollView&>(before);
        dynamic_cast<ScrollView&>(now).jumpTo({.x = from.percentX(), .y = from.percentY()});
    }
}
