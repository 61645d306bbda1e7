// The older screens of players fill the window with the usual ground, whatever their layouts show there.
#pragma once

#include "engine/widgets/panel.h"

namespace players {

inline void showGround(const Node& screen)
{
    static_cast<Panel&>(*screen.children().front()).setPicture("Interface-Background-ip.png");
    for (const std::string_view shade : {"Background-Shadow", "Background_Shadow"})
        screen.maybe<Widget>(shade).setVisible(false);
}

}
