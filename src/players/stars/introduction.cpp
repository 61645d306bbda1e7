/*
 * Fills the part of a screen that presents a player: portrait, stars, name, positions and skill.
 * The card gives name and positions, while the skill comes from a table of its own and is put into
 * words by skillName().
 */
#include "players/stars/introduction.h"

#include "engine/widgets/image.h"
#include "foundation/data/global_data.h"
#include "foundation/data/user_table_manager.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/icons/star_row.h"
#include "foundation/user/game_texts.h"

namespace players {

std::string skillName(const Value& skill)
{
    return skill ? skill["NAME"].text() + "/" + skill["GENERAL"].text() : "无";
}

void introduce(const Node& screen, const Value& player, int stars)
{
    const Value card = global_data::player_data[player];
    IconManager::show(screen.get<Image>("JRVhead_18"), IconManager::playerPortrait(player));
    star_row::show(screen, stars, star_row::icons);
    screen.get<Widget>("Player_Good_Opinion_Name").setText(card["name"].text());
    // The layout opens the bracket.
    const std::string second = Global_Config::positionName(card["position2"]);
    screen.get<Widget>("Position_02").setText(Global_Config::positionName(card["position"]));
    // The bracket is closed in both cases: with a second position X the label reads "/X）", without
    // one only "）".
    screen.get<Widget>("Position_03").setText(second.empty() ? "）" : "/" + second + "）");
    screen.get<Widget>("Partner_Hero_Name").setText(skillName(UserTableManager::getPlayerToSkill()[player]));
}

}
