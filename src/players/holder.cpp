/*
 * Compares the holder with the player to decide which labels and which of the two buttons a row
 * shows.
 */
#include "players/holder.h"

#include "foundation/data/global_data.h"

void players::showHolder(const Widget& row, const Value& holder, const Value& player)
{
    // A holder of 0 means nobody, so he never counts as this player, and the giving button is
    // shown.
    const bool isHeld = holder.number() > 0, isHis = isHeld && holder.number() == player.number();
    for (const std::string_view part : {"Level_Text_01", "Level_Text_02", "Player_Name"})
        row.get<Widget>(part).setVisible(isHeld);
    row.get<Widget>("Player_Name").setText(global_data::player_data[holder]["name"].text());
    row.get<Widget>("Button_Blue_Normal_01").setVisible(isHis); // takes it away
    row.get<Widget>("Button_Blue_Normal_02").setVisible(!isHis);
}
