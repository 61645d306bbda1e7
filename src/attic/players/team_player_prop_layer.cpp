/*
 * Lists a player's attributes with two numbers each: the value in his record, and what equipment
 * and titles add to it. bonusOf() works out the second for one attribute at a time, going through
 * his pieces and then his titles, and calls godGrowth() for god pieces. Nothing is written back.
 */
#include "attic/players/team_player_prop_layer.h"

#include <cmath>
#include <string>

#include "core/text.h"
#include "foundation/data/global_data.h"
#include "foundation/data/match_teams.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/user/mvp_badges.h"
#include "players/player_screen.h"
#include "players/role_update.h"

namespace {

// Of the first so many levels.
double sumOf(const Value& steps, int levels)
{
    // A level beyond the list counts as its last one: steps of 5, 7 and 9 give 12 at level 2 and
    // 21 at level 5.
    double sum = 0;
    for (int level = 1; level <= levels && level <= int(steps.size()); ++level)
        sum += steps.at(std::size_t(level)).number();
    return sum;
}

double godGrowth(const Value& row, const Value& piece, double own, const std::string& attribute)
{
    const Value grade = row["grade"];
    const double share = row[attribute + "_percentage"].number()
        + sumOf(global_data::god_refine[grade]["refine_value"], piece["refine_level"].integer());
    // Only the share is rounded down: 0.13 of an own value of 250 is 32.5 and adds 32.
    return sumOf(global_data::god_strength[grade]["strength_value"], piece["level"].integer())
        + std::floor(own * share);
}

// A god piece makes better what it gives itself, and what pieces before it in the list have given.
double bonusOf(const Value& role, const std::string& attribute)
{
    double bonus = 0;
    for (const Value& piece : role["equipped_info_vec"]) {
        const Value row = global_data::equip[piece["equip_template_id"]];
        if (!IconManager::isGodMysical(row)) {
            bonus += match_teams::addedBy(row, piece["level"].number(), attribute);
            continue;
        }
        bonus += row[attribute].number();
        // A piece that gives 0 itself still grows after one that gave 12, but not when it comes
        // first.
        if (bonus > 0)
            bonus += godGrowth(row, piece, role[attribute].number(), attribute);
    }
    // Titles come last, so they can't set off the growth of a god piece.
    for (const int title : getMVPInfo(role["role_template_id"]))
        bonus += global_data::mvp_buff[title][attribute].number();
    return bonus;
}

}

TeamPlayerPropLayer::TeamPlayerPropLayer(const Value& argument)
    : BasicLayer("JRV_Player_Information_Attribute.json")
{
    const Value role = players::ownedRole(argument["id"]);
    int number = 0;
    for (const std::string_view attribute : role_update::attributes) {
        // Rows are numbered from 01 in the order of role_update::attributes, which has to fit the
        // layout.
        const auto& row = get<Widget>(text::format("Attribute/Figure_Property_Background_%02d", {++number}));
        row.get<Widget>("Attribute_Numbe_01").setText(text::number(role[attribute].number()));
        row.get<Widget>("Attribute_Numbe_03").setText(text::number(bonusOf(role, std::string(attribute))));
    }
    for (const std::string_view button : {"Button_Close", "Button_Blue_Normal_Sure"})
        get<Widget>(button).onTap([this] { removeSelf(); });
}
