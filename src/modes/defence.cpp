/*
 * Fills five starter panels and a power label from the defence lineup, and opens the lineup editor
 * for that same team when the change button is tapped.
 */
#include "modes/defence.h"

#include <array>

#include "core/text.h"
#include "engine/widgets/image.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/user/kept.h"
#include "foundation/user/power.h"
#include "lineup/team_setting_layer.h"

namespace {

// The order is that of the places in role_info_vec: the first panel shows place 1, the last place
// 5.
constexpr std::array panels{"Panel_C", "Panel_PF", "Panel_SF", "Panel_SG", "Panel_PG"};

void showStarter(Widget& panel, const Value& player)
{
    // Without an id above 0 the place counts as empty: picture and stars are hidden and no icon is
    // loaded.
    const bool isTaken = player.number() > 0;
    for (const char* const part : {"Players_Avatar_Background", "Panel_Star"})
        panel.get<Widget>(part).setVisible(isTaken);
    if (!isTaken)
        return;
    IconManager::loadPlayerNew(panel, player);
    // If no border is found, the panel keeps the picture it has.
    if (const auto* const tier = IconManager::getPlayerBorder(player))
        panel.get<Image>("Players_Avatar_Background/Avatar_Quality_Violet_2_Background")
            .setPicture(tier->icon);
}

}

void modes::showDefence(const Node& screen)
{
    const Value team = kept::teamOrFirst(kept::defenceTeam);
    // The panels are counted from 0, the team's places from 1, so Panel_PG with index 4 takes
    // at(5).
    for (std::size_t place = 0; place < panels.size(); ++place)
        showStarter(
            screen.get<Widget>(panels[place]), team["role_info_vec"].at(place + 1)["role_template_id"]);
    screen.get<Widget>("Label_Defensegroup_Power_Value")
        .setText(text::number(Global_Config::getTeamZhanDouLi(team["team_type"].text())));
    screen.get<Widget>("Button_Defense_Change").onTap([] { TeamSettingLayer::open({}, kept::defenceTeam); });
}
