/*
 * Shows one row for each level in the guild table, counted from 1 until a level has no entry. The
 * constructor collects the table's rows and fillRow writes them, marking those up to the guild's
 * present level as reached.
 */
#include "guild/guild_level_explain_layer.h"

#include <string>

#include "foundation/data/global_data.h"
#include "guild/guild.h"

namespace {

constexpr int highest = 10;

// The highest level leads to no other, so its second line is what it brings.
void fillRow(Widget& row, const Value& terms, int level)
{
    const auto write
        = [&](std::string_view label, const std::string& words) { row.get<Widget>(label).setText(words); };
    const std::string brings = terms["desc"].text();
    write("Label_02", std::to_string(level));
    write("Icon_Jurisdiction_Explain_Background/Label_02", "1.联盟成员数量" + terms["num"].text() + "名");
    // Below level 10 the second line names the experience for the next level and the third what
    // this level brings. Level 10 has that in its second line, so the third is emptied.
    write("Label_03",
        level < highest ? "2.升至" + std::to_string(level + 1) + "级所需经验为" + terms["level_exp"].text()
                        : "2." + brings);
    write("Label_04", level < highest ? "3." + brings : "");
    row.get<Widget>("Label_05").setVisible(false);
    // A guild at level 3 has rows 1 to 3 marked as reached and the later ones as not yet. A brief
    // without a level counts as level 1.
    const bool isReached = level <= guild::brief()["lv"].integer(1);
    row.get<Widget>("Label_Already").setVisible(isReached);
    row.get<Widget>("Label_Yet").setVisible(!isReached);
}

}

GuildLevelExplainLayer::GuildLevelExplainLayer()
    : BasicLayer("JRV_Union_Level.json")
{
    get<Widget>("Button_Close").onTap([this] { removeSelf(); });
    const Value levels = Value::list();
    for (int level = 1; global_data::guild_guild[level]; ++level)
        levels.push(global_data::guild_guild[level]);
    // Counts along with the rows, which showRows fills in the order of levels, so the first call
    // gets level 1.
    int level = 0;
    guild::showRows(get<ScrollView>("ScrollView"), "JRV_Union_Level_ScrollView.json", levels,
        [&level](Widget& row, const Value& terms) { fillRow(row, terms, ++level); });
}
