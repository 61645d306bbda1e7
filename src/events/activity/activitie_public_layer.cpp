/*
 * Fills the shared page layout with twelve numbered sample rows and as many tabs, all with one
 * icon, and wires the arrows and the closing button. No request is sent, and tapping a tab only
 * moves the frame.
 */
#include "events/activity/activitie_public_layer.h"

#include "engine/layouts/layout.h"

namespace {

constexpr int samples = 12; // of rows and tabs
constexpr double rowGap = 8;
constexpr double scrolling = 0.3; // seconds

}

ActivitiePublicLayer::ActivitiePublicLayer()
    : BasicLayer("Activitie_Public_BG.json")
    , tabs(get<ScrollView>("ScrollView_Menu"))
{
    const auto page = layouts::get("Activitie_Public.json");
    page->setAnchor({0, 0});
    page->setPosition(0, 0);
    get<ScrollView>("ScrollView_Main").add(page);
    auto& list = page->get<ScrollView>("ScrollView_Check_In");
    for (int n = 1; n <= samples; ++n) {
        const auto row = layouts::get("Activitie_Public_Frame.json");
        row->get<Widget>("Activitie_Level_Up_Unit/Label_Level").setText(std::to_string(n));
        list.add(row);
        // The tab is looked up by its tag when this runs, not when it is made, since add() needs
        // the callback before the tab exists.
        const auto framed = [this, n] { tabs.frame(*get<ScrollView>("ScrollView_Menu").child(n)); };
        tabs.add("Icon-Activity-Level-Present-ip.png", framed);
        if (n == 1)
            framed();
    }
    list.lineUp(rowGap);
    for (const auto& [button, end] : {std::pair("Button_Left", 0), std::pair("Button_Right", 100)})
        get<Widget>(button).onTap(
            [this, end] { get<ScrollView>("ScrollView_Menu").scrollTo({.x = end}, scrolling); });
    get<Widget>("Button_close").onTap([this] { removeSelf(); });
}
