// For tests that go everywhere: the screens that a user in the town can see, and what he could tap on them.
#pragma once

#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

#include "app/open_screen.h"
#include "app/support.h"
#include "engine/stage/stage.h"
#include "engine/widgets/widget.h"
#include "foundation/scenes/scene_manager.h"

// By the names that app::openScreen takes. Other editions have more.
inline std::vector<std::string> everyScreen()
{
    std::vector<std::string> screens;
    for (const std::string& popup : SceneManager::registeredLayers())
        if (!popup.starts_with("XMAS") && !popup.starts_with("NY") && popup != "battle_report_layer")
            screens.push_back(popup);
    for (const scene_mode mode : SceneManager::registeredScenes())
        if (mode != scene_mode::login && mode != scene_mode::pick_name && mode != scene_mode::choose_team)
            screens.push_back(std::to_string(int(mode)));
    return screens;
}

inline bool isInside(const Node& node, Vec2 point)
{
    for (const Node* around = &node; around; around = around->parent())
        if (!around->shows(around->ownPoint(point)))
            return false;
    return true;
}

inline Vec2 middleOf(const Node& node)
{
    return node.screenPoint({node.size().width / 2, node.size().height / 2});
}

// In the order of drawing, without what is covered.
inline void findTouchable(const Node& node, std::vector<Widget*>& found)
{
    if (dynamic_cast<const cUIBaseLayer*>(&node))
        found.clear();
    for (const auto& child : node.children()) {
        if (!child->visible() || !child->takesTouches())
            continue;
        auto* const widget = dynamic_cast<Widget*>(child.get());
        if (widget && widget->touchable()) {
            std::erase_if(found, [&](const Widget* below) {
                return below != child->parent() && widget->holds(middleOf(*below));
            });
            const Rect screen{stage::visibleOrigin(), stage::visibleSize()};
            if (const Vec2 middle = middleOf(*widget); screen.contains(middle) && isInside(*widget, middle))
                found.push_back(widget);
        }
        findTouchable(*child, found);
    }
}

inline std::vector<Widget*> touchable()
{
    std::vector<Widget*> found;
    findTouchable(*stage::runningScene(), found);
    return found;
}

inline std::string pathOf(const Node& node)
{
    return (node.parent() ? pathOf(*node.parent()) + "/" : "") + node.name();
}

// A screen, and a button on it that opens something else, by its place among those that can be tapped.
struct Way {
    std::string screen;
    std::optional<std::size_t> button = {};
};

// As `./run --open` does it. Some can't.
inline void go(const Way& way)
{
    try {
        app::openScreen(way.screen);
    } catch (const std::runtime_error&) {
    }
    pass(1);
    const std::vector<Widget*> widgets = way.button ? touchable() : std::vector<Widget*>();
    if (way.button && *way.button < widgets.size()) {
        tapOn(*widgets[*way.button]);
        pass(0.5);
    }
}
