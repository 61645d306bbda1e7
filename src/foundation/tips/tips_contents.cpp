// What the tooltips say of players, skills, equipment and all else that a user can own.
#include <array>
#include <cmath>

#include "engine/widgets/image.h"
#include "foundation/data/global_data.h"
#include "foundation/data/match_teams.h"
#include "foundation/data/thing_ids.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/screens/basic_layer.h"
#include "foundation/tips/tips_parts.h"
#include "foundation/user/game_texts.h"
#include "foundation/user/kept.h"
#include "foundation/user/lists.h"
#include "foundation/user/role.h"

namespace {

using tips_layer::Tip;
using Columns = Tip::Columns;

// Where the caption and the value begin, from left to right.
constexpr Columns usual{12, 65};

// --- the nine attributes, in three columns

constexpr double firstAttributes = 200, attributeRow = 35; // below the upper edge
constexpr std::array<Columns, 3> attributeColumns{{{12, 65}, {130, 183}, {245, 298}}};

struct Attribute {
    std::string_view caption, column;
    double gap = 0; // more than usual, before the value
};
// The order decides the place in the grid: three to a row, from the left.
constexpr std::array<Attribute, 9> attributesOfPlayers{
    {{"篮板", "rebound"}, {"扣篮", "dunk"}, {"干扰", "disturb"}, {"抢断", "steal"}, {"盖帽", "block"},
        {"2分", "point2"}, {"3分", "point3"}, {"传球", "pass", 2}, {"控球", "dribble"}}};
constexpr std::array<Attribute, 9> attributesOfEquipment{
    {{"篮板", "rebound"}, {"灌篮", "dunk"}, {"干扰", "disturb"}, {"抢断", "steal"}, {"盖帽", "block"},
        {"2分", "point2"}, {"3分", "point3"}, {"传球", "pass"}, {"运球", "dribble"}}};

// Places count from 0. Place 7 of a player, "pass", stands in the middle column of the third row:
// 200 + 2 * 35 = 270 down, the caption at 130 and the value at 183 + 2 = 185.
void showAttribute(Tip& tip, int place, const Attribute& attribute, const Value& owner)
{
    Columns columns = attributeColumns[std::size_t(place % 3)];
    columns.value += attribute.gap;
    // The division must come first and drop the remainder, so that three places share a row.
    tip.line(firstAttributes + place / 3 * attributeRow, columns, attribute.caption, owner[attribute.column]);
}

// --- one function for each kind of thing

struct Thing {
    double id;
    // The player who has the talent, or the user's own piece of equipment. The other kinds don't
    // read it.
    Value subId;
    Value row; // in its table
};

// The default serves things without an entry of the user's own: 1 for players and skills, 0 for
// equipment.
double levelOr(double otherwise, const Value& entry)
{
    return entry["level"].number(otherwise);
}

void createCurrencyTips(Tip& tip, const Thing& currency)
{
    constexpr int actionPoints = 5, token = 11, lottery = 20;
    const int id = int(currency.id);
    tip.open(70,
        id == actionPoints  ? "【Korvan】游戏比赛中消耗物品"
            : id == token   ? "【Korvan】三国地域中消耗物品"
            : id == lottery ? "用于“选秀大乐透”活动中兑换奖励。"
                            : "【Korvan】游戏中通用的货币");
    tip.title(usual, currency.row["name"].text(), {});
}

void createPlayerTips(Tip& tip, const Thing& player)
{
    constexpr double star = 38, firstStar = 75, starScale = 0.8;
    const Role role = kept::role(player.id);
    // Salary and attributes are the user's own figures if he has the player, else those of the
    // table. Name, rank and position come from the table in both cases.
    const Value& card = role ? role : player.row;
    tip.open(315, "球星详情可在【菜单】【球员】中查看");
    tip.title(usual, "球星", player.row["name"]);
    tip.title({255, 325}, "等级", levelOr(1, role));

    tip.line(60, usual, "品质");
    const auto rank = std::make_shared<Image>();
    BasicLayer::replaceRankSpriteWithIndex(*rank, player.row["rank_id"].integer());
    tip.image(60, 80, rank);

    tip.line(95, usual, "星阶");
    // The third star stands at 75 + 2 * 38 = 151.
    for (int n = 0; n < role.stars(); ++n) {
        const auto picture = std::make_shared<Image>("Evaluate-Star-ip.png");
        picture->setScale(starScale);
        tip.image(95, firstStar + n * star, picture);
    }
    tip.line(130, usual, "位置", Global_Config::positionNames(player.row));
    tip.line(165, usual, "工资", card["salary"]);
    int place = 0;
    for (const Attribute& attribute : attributesOfPlayers)
        showAttribute(tip, place++, attribute, card);
}

void createBuffTips(Tip& tip, const Thing& buff)
{
    tip.open({350, 120});
    tip.title({12, 107}, "状态增益", buff.row["name"]);
    tip.paragraph(80, buff.row["describe"].text());
}

// Texts of skills have an entry for each level.
void createActiveSkillTips(Tip& tip, const Thing& skill)
{
    const Value learned = kept::skill(skill.id);
    const double level = levelOr(1, learned);
    tip.open(200, "技能详情可在【菜单】【武将】中查看");
    tip.title({12, 96}, "附体技能", skill.row["GENERAL"].text() + "·" + skill.row["NAME"].text());
    tip.title({225, 275}, "等级", level);
    // Entries count from 1 like the levels, so a skill not yet learned shows the text of level 1.
    tip.paragraph(157, skill.row["REMARK"].at(std::size_t(level)).text());
    tip.line(130, {12, 110}, "附身位置", Global_Config::positionName(skill.row["POS"]));
    // The bound general is looked up among the players, by the id in the skill's row.
    tip.line(160, {12, 110}, "羁绊武将", global_data::player_data[skill.row["binding"]]["name"]);
}

void createTalentSkillTips(Tip& tip, const Thing& talent)
{
    // A talent's level belongs to a player, not to the user: it is sought among the talents of the
    // player named by `subId`, and is 1 when that one doesn't have it.
    const Role role = kept::role(talent.subId);
    const double level
        = levelOr(1, Global_Config::getTableCell(role.talents(), "skill_template_id", talent.id));
    tip.open(130, "天赋详情可以在【球员】信息中查看");
    tip.title(usual, "天赋", talent.row["NAME"]);
    tip.title({250, 300}, "等级", level);
    tip.paragraph(80, talent.row["REMARK"].at(std::size_t(level)).text());
}

// As the tooltip counts it; other screens weigh attributes and refinement otherwise.
double powerOfEquipment(const Value& row, double level)
{
    double total = 0;
    // Attributes that would lower the sum count as 0. The mean of all nine is then taken times 2.5
    // and rounded down: 30, 20 and 10 with six zeros give 60 / 9 * 2.5 = 16.67, shown as 16.
    for (const Attribute& attribute : attributesOfEquipment)
        total += std::max(0.0, match_teams::addedBy(row, level, attribute.column));
    return std::floor(total / 9 * 2.5);
}

void createEquipTips(Tip& tip, const Thing& piece)
{
    constexpr std::array<std::string_view, 8> qualities{
        "普通", "优秀", "精良", "完美", "至尊", "史诗", "传奇", "永恒"};
    constexpr std::array<std::string_view, 6> parts{"护具", "纹身", "戒指", "头饰", "衣服", "鞋子"};
    const Value& row = piece.row;
    const Value own = kept::equipment(piece.subId);
    const double level = levelOr(0, own);
    const int grade = row["grade"].integer(), part = row["type_id"].integer();
    // The grade is an index into `qualities` below, so it is checked here. One outside 1 to 8
    // shows no quality and takes the colour of grade 1.
    const bool graded = grade >= 1 && grade <= int(qualities.size());
    const Colour colour = IconManager::equipColor(graded ? grade : 1);

    tip.open(315, "装备详情可以在【菜单】【装备】中查看");
    tip.title(usual, "装备", row["equip"], colour);
    tip.title({240, 345}, "强化等级", level);
    tip.line(60, {12, 120}, "可穿戴等级", row["require"]);
    tip.line(95, usual, "品质", graded ? qualities[std::size_t(grade) - 1] : "", colour);
    // Sacred equipment has a part of its own.
    const bool usualPart = part >= 1 && part <= int(parts.size());
    // A type outside the six parts is shown by the text in its own row.
    tip.line(130, usual, "部位", usualPart ? Value(parts[std::size_t(part) - 1]) : row["type"]);
    tip.line(165, usual, "战力", powerOfEquipment(row, level));
    // The place moves on only for attributes that are shown, so no holes are left: a piece with
    // only "rebound" and "steal" fills the first two columns of the first row. Whether one is
    // shown depends on the table's value, not on the level.
    int place = 0;
    for (const Attribute& attribute : attributesOfEquipment)
        if (row[attribute.column].number() > 0)
            showAttribute(tip, place++, attribute, row);
}

void createPropTips(Tip& tip, const Thing& prop)
{
    using namespace thing_ids;
    // The first id of the range is no book for equipment, so its hint leads to the items menu like
    // that of other items.
    const bool isBook = trainingBooks.holds(prop.id) && prop.id != trainingBooks.first;
    const bool forEquipment = equipmentPieces.holds(prop.id) || isBook;
    tip.open(150, forEquipment ? "道具详情可在【菜单】【装备】中查看" : "道具详情可在【菜单】【道具】中查看");
    tip.title(usual, "道具", prop.row["NAME"], IconManager::equipColor(prop.row["QUALITY"].integer()));
    tip.paragraph(110, prop.row["DESCRIBE"].text());
}

// Opens a card of its own and leaves the tip it is given untouched. The unused parameter is there
// to fit Kind::describe.
void openTacticsCard(Tip&, const Thing& tactic)
{
    tips_layer::createTacticsTips(tactic.id);
}

// Tables are held by reference, because the list of kinds is built only once: rows that come into
// a table later are found all the same.
struct Kind {
    thing_ids::Range ids;
    const Value& table;
    void (*describe)(Tip&, const Thing&);
};

}

namespace tips_layer {

void describe(Tip& tip, double id, const Value& subId)
{
    // The first one counts whose range holds the id and whose table knows it: fragments of strategists'
    // skills stand among the generals' skills, but are items.
    static const std::array kinds{
        Kind{thing_ids::currencies, global_data::currency, createCurrencyTips},
        Kind{{101, 400}, global_data::all_tactics, openTacticsCard},
        Kind{{1000, 3000}, global_data::passiveSkill_data, createTalentSkillTips},
        Kind{thing_ids::players, global_data::player_data, createPlayerTips},
        Kind{thing_ids::buffs, global_data::buff, createBuffTips},
        Kind{thing_ids::equipment, global_data::equip, createEquipTips},
        Kind{thing_ids::items, global_data::item, createPropTips},
        Kind{thing_ids::generals, global_data::activeSkill_data, createActiveSkillTips},
        Kind{thing_ids::generals, global_data::item, createPropTips},
    };
    // For the generals' range the skills must stand before the items, as the first table with a
    // row ends the search. An id that no kind knows leaves the tip as it was, not even opened.
    for (const Kind& kind : kinds)
        if (kind.ids.holds(id))
            if (const Value row = kind.table[id])
                return kind.describe(tip, {id, subId, row});
}

}
