#include "server/roles.h"

#include <array>
#include <cmath>
#include <string>
#include <string_view>

#include "server/tables.h"

namespace server {

namespace {

constexpr std::array<std::string_view, 9> attributes{
    "rebound", "dunk", "disturb", "steal", "block", "point2", "point3", "pass", "dribble"};

constexpr int usualStarLevel = 101; // of cards that name none

// Cards and GP forms have a value for level 1, and what each further level adds.
double atLevel(const Value& card, std::string_view attribute, double level)
{
    return card[attribute].number() + card[std::string(attribute) + "_up2"].number() * (level - 1);
}

double lessons(const Value& role, const Value& card, std::string_view attribute)
{
    double sum = 0;
    for (const Value& done : role["practice_list"]) {
        const double lesson
            = card["pos_1"].number() * 100'000 + done["apart"].number() * 1000 + done["level"].number();
        sum += table("lesson")[lesson][attribute].number();
    }
    return sum;
}

double highestLevel(double userLevel)
{
    return table("exp")[userLevel]["player_level"].number();
}

double needed(double level) // experience for the next one
{
    return table("player_exp")[level]["exp"].number();
}

}

Value newRole(int card)
{
    const Value row = table("player_data")[card], talents = Value::list();
    for (const std::string_view column : {"skillid_1", "skillid_2", "skillid_3"})
        if (row[column].number() > 0)
            talents.push({{"skill_template_id", row[column]}, {"level", 1}});
    const Value role{{"role_template_id", card}, {"level", 1}, {"exp", 0}, {"stars", 0}, {"same_role_num", 0},
        {"salary", row["salary"]}, {"energy", setting("INIT_PLAYER_HP")}, {"passive_skill_vec", talents}};
    updateAttributes(role);
    return role;
}

void updateAttributes(const Value& role)
{
    const Value card = table("player_data")[role["role_template_id"].number()];
    const double level = role["level"].number();
    const Value factors = table("star_level")[card["star_level"].number(usualStarLevel)]["star_up"];
    const double factor = factors.at(std::size_t(role["stars"].integer()) + 1).number();
    for (const std::string_view attribute : attributes) {
        double value = std::floor(atLevel(card, attribute, level) * factor) + lessons(role, card, attribute);
        for (const Value& form : role["gp_list"])
            value += atLevel(table("gp_player_data")[form.number()], attribute, level);
        role.set(attribute, std::floor(value));
    }
}

void addExperience(const Value& role, double experience, double userLevel)
{
    const double highest = highestLevel(userLevel);
    double level = role["level"].number();
    for (experience += role["exp"].number(); level <= highest && experience >= needed(level); ++level)
        experience -= needed(level);
    if (level > highest) {
        level = highest;
        experience = needed(highest) - 1;
    }
    role.set("level", level);
    role.set("exp", experience);
    updateAttributes(role);
}

bool canLearn(const Value& role, double userLevel)
{
    const double highest = highestLevel(userLevel), level = role["level"].number();
    return level < highest || (level == highest && role["exp"].number() < needed(highest) - 1);
}

bool canCarry(const Value& player, const Value& skill)
{
    const Value card = table("player_data")[player], general = table("active_skill")[skill];
    return general["binding"].number() == player.number() || general["POS_ID"] == card["pos_1"]
        || general["POS_ID"] == card["pos_2"];
}

}
