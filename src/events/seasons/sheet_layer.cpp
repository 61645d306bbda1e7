/*
 * Shows a layout over the scene and removes it at a tap.
 */
#include "events/seasons/sheet_layer.h"

SheetLayer::SheetLayer(std::string_view layout)
    : BasicLayer(layout)
{
    // The root widget is named like its file: NY_Reward.json gives NY_Reward.
    const std::string_view root = layout.substr(0, layout.rfind('.'));
    for (const std::string_view part :
        {root, std::string_view("Background_Shadow"), std::string_view("Button_close")})
        get<Widget>(part).onTap([this] { removeSelf(); });
}

SheetLayer::SheetLayer(std::string_view layout, std::string_view label, std::string_view text)
    : SheetLayer(layout)
{
    get<Widget>(label).setText(text);
}
