/*
 * Turns the id of a thing or player into the picture, ground, frame, name and colours that stand
 * for it, and puts these into the widgets of icons and heads. The range that an id falls into
 * decides which data table is read, with the general item table as the last resort. For icons,
 * loadItem joins the lookups of picture, piece mark and quality; the picture's sheet is loaded
 * just before its frame is set. Heads of players share one loader, which shows the portrait first
 * and adds level and stars only if there is a role. The remaining lookups are small tables counted
 * from 1 that answer numbers outside of them with an empty value, except for the training borders,
 * which clamp the tier.
 */
#include "foundation/icon_manager.h"

#include <algorithm>

#include "core/text.h"
#include "engine/image.h"
#include "engine/sheets.h"
#include "foundation/data/match_teams.h"
#include "foundation/data/thing_ids.h"
#include "foundation/game_config.h"
#include "foundation/kept.h"
#include "foundation/star_row.h"

namespace {

using namespace IconManager;

// Ids up to this one are described by the table in itemInfo, whose length it also sets. A new
// currency needs both changed together.
constexpr int lastCurrency = 20;
constexpr int lastCurrencyFile = 10; // their icons are files; all later ones stand in sheets
// Ids below this get no quality, and their names come from itemInfo instead of the data tables.
constexpr int firstWithQuality = 1000;
constexpr double sacredType = 7; // of equipment

// Sizes that the icons of some kinds are shown in.
constexpr double cardScale = 0.65;
constexpr double soulScale = 0.75;
constexpr double soulGroundScale = 41.0 / 58;
constexpr double fragmentMarkScale = 0.7;
constexpr Vec2 fragmentMarkPlace{10, 16};

// Cards of every rank have this orange look. Their rank shows in the letter on the mark and in the
// grade that getQuality returns.
constexpr GradePictures cardPictures{"Icon-Quality-Orange-ip.png", "Icon-Equip-Orange-Background-ip.png"};
constexpr std::string_view sacredFrame = "Icon-Sacred-Border-Background-ip.png";
// The pictures of all rank letters begin with this text, and showPieceMark recognises a letter by
// it. A letter picture with another beginning would stay on the icon when a different piece
// follows.
constexpr std::string_view letterPictures = "Text-Character-", usualPieceMark = "Icon-Fragment-ip.png";

Value rowOf(const Value& table, const Value& id)
{
    return table[id];
}

// Goes through two tables: the piece's row in the item table names the equipment, whose row is
// then returned. Picture and grade of a piece are thus those of the whole thing.
Value equipmentOfPiece(const Value& id)
{
    return rowOf(global_data::equip, rowOf(global_data::item, id)["equipment_id"]);
}

// The table holds names without an ending. An empty one stays empty, as ".png" alone would count
// as a picture and keep showPicture from hiding the image.
std::string pngOf(const Value& equipRow)
{
    const std::string picture = equipRow["picture"].text();
    return picture.empty() ? "" : picture + ".png";
}

// Being sacred changes only the frame; ground and grade still follow the grade. Without a grade
// the result is empty, and loadItem then hides both ground and frame.
Quality qualityOf(const Value& grade, bool sacred)
{
    if (grade.isNone())
        return {};
    const GradePictures pictures = equipQuality(grade.integer());
    return {pictures.quality, sacred ? sacredFrame : pictures.frame, grade.integer()};
}

// This has to agree with getItemIconByID: the sheet chosen here must hold the frame that is named
// there for the same id. A new kind of thing whose pictures stand in a sheet of their own needs a
// branch in both.
std::string_view sheetOf(const Value& id)
{
    if (isJRVPlayer(id))
        return playerPortraits;
    if (isSanguoSoul(id))
        return generalPortraits;
    if (isJunshiSkillFragment(id))
        return "all_sanguo_Technicaldebris_114.plist";
    if (isEquippment(id) || isGodPiece(id) || thing_ids::equipmentPieces.holds(id))
        return "all_equipment_icon.plist";
    return "all_item_icon.plist";
}

void showOrHide(Image& image, std::string_view picture)
{
    // An empty name means no picture. The image keeps its former one but is hidden, and the next
    // name shows it again.
    image.setVisible(!picture.empty());
    if (!picture.empty())
        image.setPicture(picture, From::file);
}

// --- players' heads

struct HeadLayout {
    // If this is empty, the label stands directly in the ground.
    std::string_view level; // where in the head's ground its label stands
    // This is looked up from the head itself, not from its ground, so it may name the ground or a
    // panel beside it.
    std::string_view stars; // what holds them
};
constexpr std::string_view headGround = "Players_Avatar_Background";
constexpr HeadLayout usualHead{"Players_Level_Background", headGround};

// Finds the role by the same id that the portrait uses. If there is none, loadHead stops after the
// portrait.
Value ownRole(const Value& id)
{
    return kept::role(id);
}

void showPortrait(Image& image, const Value& player)
{
    sheets::load(playerPortraits);
    image.setPicture(playerPortrait(player), From::frame);
}

// The portrait is set in any case. Without a role the function returns early and leaves the level
// and stars of the widget as they were.
void loadHead(Widget& head, int portrait, const Value& role, const HeadLayout& layout)
{
    const auto& ground = head.get<Widget>(headGround);
    showPortrait(ground.get<Image>("JRV_Head_Demo"), portrait);
    if (!role)
        return;
    const Node* const level = layout.level.empty() ? &ground : ground.findNode(layout.level);
    // A layout may lack the part for the level; then only the stars are shown.
    if (level)
        setText(level->findNode("Player_Text"), role["level"].text());
    star_row::show(head.get<Widget>(layout.stars), role["stars"]);
}

// Ids in a match are converted for the choice of the picture alone. The role comes from the caller
// and isn't looked up with the converted number.
int portraitInMatch(const Value& id)
{
    return global_data::convertPlayerID4LoadTexture(id.integer());
}

// --- tables

// Counted from 1; `otherwise` outside of it.
template <class Row, std::size_t count>
Row rowAt(const std::array<Row, count>& table, int number, Row otherwise = {})
{
    // Number 1 is the first row. 0, negative numbers and those above the length give `otherwise`,
    // so callers needn't check the range.
    return number >= 1 && number <= int(count) ? table[std::size_t(number) - 1] : otherwise;
}

constexpr Colour grey{185, 185, 185}, green{100, 240, 95}, blue{20, 90, 255}, violet{245, 70, 240},
    orange{255, 170, 25};

// Trained cards have five colours, with up to four steps in each.
constexpr std::array<int, 15> colourOfTier{0, 1, 1, 2, 2, 2, 3, 3, 3, 3, 4, 4, 4, 4, 4};

template <class Row> Row byTierColour(const std::array<Row, 5>& colours, int tier)
{
    // Tier 8 is the eighth entry, colour 3, which is violet. Outside is marked by -1 because 0 is
    // a real colour, the grey one.
    const int colour = rowAt(colourOfTier, tier, -1);
    return colour < 0 ? Row() : colours[std::size_t(colour)];
}

// The order grey, green, blue, violet, orange is the one that colourOfTier counts in. Each table
// given to byTierColour must keep it.
constexpr std::array<Colour, 5> tierColours{
    {{205, 210, 214}, {70, 215, 60}, {55, 170, 255}, {230, 90, 245}, {255, 190, 15}}};

// The place of a row is its tier, from 0, because playerBorder uses the tier directly as index.
// Tier 0 looks like tier 1, so a card without training has a grey border too.
constexpr std::array<TrainingTier, 16> trainingTiers{{
    {0, "Players-Dormitory-Gray-Frame-Background-ip.png", "Players-Avatar-Quality-Gray-Background-ip.png", "",
        "", tierColours[0]},
    {1, "Players-Dormitory-Gray-Frame-Background-ip.png", "Players-Avatar-Quality-Gray-Background-ip.png", "",
        "", tierColours[0]},
    {2, "Players-Dormitory-Green-Frame-Background-ip.png", "Players-Avatar-Quality-Green-Background-ip.png",
        "", "绿", tierColours[1]},
    {3, "Players-Dormitory-Green-1-Frame-Background-ip.png",
        "Players-Avatar-Quality-Green-1-Background-ip.png", "+1", "绿", tierColours[1]},
    {4, "Players-Dormitory-Blue-Frame-Background-ip.png", "Players-Avatar-Quality-Blue-Background-ip.png", "",
        "蓝", tierColours[2]},
    {5, "Players-Dormitory-Blue-1-Frame-Background-ip.png", "Players-Avatar-Quality-Blue-1-Background-ip.png",
        "+1", "蓝", tierColours[2]},
    {6, "Players-Dormitory-Blue-2-Frame-Background-ip.png", "Players-Avatar-Quality-Blue-2-Background-ip.png",
        "+2", "蓝", tierColours[2]},
    {7, "Players-Dormitory-Violet-Frame-Background-ip.png", "Players-Avatar-Quality-Violet-Background-ip.png",
        "", "紫", tierColours[3]},
    {8, "Players-Dormitory-Violet-1-Frame-Background-ip.png",
        "Players-Avatar-Quality-Violet-1-Background-ip.png", "+1", "紫", tierColours[3]},
    {9, "Players-Dormitory-Violet-2-Frame-Background-ip.png",
        "Players-Avatar-Quality-Violet-2-Background-ip.png", "+2", "紫", tierColours[3]},
    {10, "Players-Dormitory-Violet-3-Frame-Background-ip.png",
        "Players-Avatar-Quality-Violet-3-Background-ip.png", "+3", "紫", tierColours[3]},
    {11, "Players-Dormitory-Orange-Frame-Background-ip.png",
        "Players-Avatar-Quality-Orange-Background-ip.png", "", "橙", tierColours[4]},
    {12, "Players-Dormitory-Orange-1-Frame-Background-ip.png",
        "Players-Avatar-Quality-Orange-1-Background-ip.png", "+1", "橙", tierColours[4]},
    {13, "Players-Dormitory-Orange-2-Frame-Background-ip.png",
        "Players-Avatar-Quality-Orange-2-Background-ip.png", "+2", "橙", tierColours[4]},
    {14, "Players-Dormitory-Orange-3-Frame-Background-ip.png",
        "Players-Avatar-Quality-Orange-3-Background-ip.png", "+3", "橙", tierColours[4]},
    {15, "Players-Dormitory-Orange-4-Frame-Background-ip.png",
        "Players-Avatar-Quality-Orange-4-Background-ip.png", "+4", "橙", tierColours[4]},
}};

}

namespace IconManager {

void install()
{
    // Hands the icon lookup to the data module as a function, so that it can ask for icons by id.
    // This has to run before anything there needs one.
    global_data::setItemIcons(getItemIconByID);
}

bool isJRVPlayer(const Value& id)
{
    return thing_ids::players.holds(id);
}

bool isBuffer(const Value& id)
{
    return thing_ids::buffs.holds(id);
}

bool isEquippment(const Value& id)
{
    return thing_ids::equipment.holds(id);
}

bool isItem(const Value& id)
{
    return thing_ids::items.holds(id);
}

bool isTrainBook(const Value& id)
{
    return thing_ids::trainingBooks.holds(id);
}

bool isSanguoSoul(const Value& id)
{
    return thing_ids::souls.holds(id);
}

bool isJunshiSkillFragment(const Value& id)
{
    return thing_ids::strategistFragments.holds(id);
}

bool isGodPiece(const Value& id)
{
    return thing_ids::sacredPieces.holds(id);
}

bool isGodMysical(const Value& equipRow)
{
    // This looks at a row of the equipment table, not at an id, so the caller must have fetched
    // the row first.
    return equipRow["type_id"].number() == sacredType;
}

std::string playerPortrait(const Value& id)
{
    return text::format("jrvhead_ip_%d.png", {id.number()});
}

std::string generalPortrait(const Value& id)
{
    // Only the last four digits count, without leading zeros: an id ending in 0034 gives
    // "sanguo_portrait_34.png".
    return text::format("sanguo_portrait_%d.png", {id.integer() % 10000});
}

// Returns only the name of a picture, and for pieces that they are pieces; loading it is left to
// showPicture. The kinds with their own ranges are tested first, then the currencies, and what
// remains is looked up as an item.
ItemIcon getItemIconByID(const Value& id)
{
    if (isSanguoSoul(id))
        return {generalPortrait(id)};
    if (isJunshiSkillFragment(id))
        return {text::format("Technicaldebris_%d.png", {id.number()})};
    if (isEquippment(id))
        return {pngOf(rowOf(global_data::equip, id))};
    if (isGodPiece(id))
        return {rowOf(global_data::god_component, id)["picture"].text()};
    // A piece borrows the picture of the equipment that it belongs to, and `true` makes the piece
    // mark visible.
    if (thing_ids::equipmentPieces.holds(id))
        return {pngOf(equipmentOfPiece(id)), true};
    // Cards count as pieces too, because the same mark carries the letter of their rank, which is
    // why the rank is returned with them.
    if (isJRVPlayer(id))
        return {playerPortrait(id), true, rowOf(global_data::player_data, id)["rank_id"].integer()};
    if (isBuffer(id))
        return {rowOf(global_data::buff, id)["icon"].text()};
    // Ids of currencies are positions in the table of itemInfo, so they must not reach the item
    // table below. Unused positions give an empty name.
    if (id.number() <= lastCurrency)
        return {std::string(itemInfo(id.integer()).icon)};
    return {rowOf(global_data::item, id)["ICON"].text()};
}

// The picture is the ground, the frame lies around it, and an empty name hides either. Ordinary
// items fall through to the end and get neither.
Quality getQuality(const Value& id)
{
    if (id.number() < firstWithQuality)
        return {};
    if (isJRVPlayer(id)) {
        const Value rank = rowOf(global_data::player_data, id)["rank_id"];
        // Ranks count down from the best, grades count up, so the rank is turned round: rank 1
        // becomes grade 6 and rank 4 becomes 3. A card without a rank keeps its pictures but has
        // no grade.
        return {cardPictures.quality, cardPictures.frame,
            rank.isNone() ? std::nullopt : std::optional(7 - rank.integer())};
    }
    if (isEquippment(id)) {
        const Value row = rowOf(global_data::equip, id);
        return qualityOf(row["grade"], isGodMysical(row));
    }
    if (isGodPiece(id))
        return qualityOf(rowOf(global_data::god_component, id)["quality"], true);
    // The piece itself has no grade here; it is taken from the row of its equipment.
    if (thing_ids::equipmentPieces.holds(id))
        return qualityOf(equipmentOfPiece(id)["grade"], false);
    // Souls have a ground of their own, kept as the tenth row of the equipment grades. They have
    // no frame and report no grade.
    if (isSanguoSoul(id))
        return {.image = equipQuality(10).quality, .frame = "", .grade = {}};
    return {};
}

std::string getItemName(const Value& id)
{
    if (id.number() < firstWithQuality)
        return std::string(itemInfo(id.integer()).name);
    if (isJRVPlayer(id))
        return rowOf(global_data::player_data, id)["name"].text();
    if (isGodPiece(id))
        return rowOf(global_data::god_component, id)["name"].text();
    // Here a row in the equipment table decides, not the range of the id. Pieces of equipment and
    // other things without such a row take their name from the item table.
    const Value equipment = rowOf(global_data::equip, id);
    return equipment ? equipment["equip"].text() : rowOf(global_data::item, id)["NAME"].text();
}

void showPicture(Image& image, const Value& id)
{
    // The name alone doesn't tell where the picture is. The first currencies are single files,
    // training books are files in their own folder, and the rest are frames of the sheet that
    // sheetOf names.
    const std::string name = getItemIconByID(id).image;
    if (id.number() <= lastCurrencyFile)
        image.setPicture(name, From::file);
    else if (isTrainBook(id))
        image.setPicture(std::string(game_config::PATH_TRAIN_ICON) + name, From::file);
    else {
        // Frames are found by name, so their sheet must be loaded before the picture is set.
        sheets::load(sheetOf(id));
        image.setPicture(name, From::frame);
    }
    image.setVisible(!name.empty()); // else it would still show the thing before
}

// On player cards it is the letter of their rank. Other pieces have the mark of the layout, or the usual one
// where a letter stood before.
void showPieceMark(Image& mark, const Value& id)
{
    const ItemIcon icon = getItemIconByID(id);
    const std::string_view letter = playerQualityIcon(icon.rank);
    // This has to be read before the picture is changed below. An icon that is used again after a
    // card may still carry a letter; one with the layout's own mark is left alone.
    const bool isLetter = mark.picture() && mark.picture()->name.starts_with(letterPictures);
    if (!letter.empty())
        mark.setPicture(letter, From::file);
    else if (isLetter)
        mark.setPicture(usualPieceMark, From::file);
    mark.setVisible(icon.isPiece);
}

// Icons are used again for other things, so both branches of each choice are set: what one thing
// shows, the next has to hide. The image, the ground and the frame must be in the layout, while
// the patch and the fragment may be missing.
void loadItem(Widget& icon, const Value& id)
{
    auto& image = icon.get<Image>("Icon_Image");
    showPicture(image, id);
    if (auto* const mark = icon.find<Image>("Icon_ItemPatch"))
        showPieceMark(*mark, id);

    const Quality quality = getQuality(id);
    auto& ground = icon.get<Image>("Icon_Quality_White");
    showOrHide(ground, quality.image);
    showOrHide(icon.get<Image>("Icon_Add_Background"), quality.frame);

    // Only cards show this part, and its scale, anchor and place are set only for them, since it
    // is hidden otherwise.
    if (auto* const fragment = icon.find<Widget>("Icon_Fragment")) {
        fragment->setVisible(isJRVPlayer(id));
        if (isJRVPlayer(id)) {
            fragment->setScale(fragmentMarkScale);
            fragment->setAnchor({0.5, 0.5});
            fragment->setPosition(fragmentMarkPlace);
        }
    }
    icon.maybe<Widget>("Icon_Sanguo").setVisible(isSanguoSoul(id));
    if (isSanguoSoul(id))
        ground.setScale(soulGroundScale); // and it stays like that
    // The scale is set for other kinds as well, back to 1, or an icon that showed a card before
    // would stay at 0.65.
    image.setScale(isJRVPlayer(id) ? cardScale : isSanguoSoul(id) ? soulScale : 1);
}

// Switches the parts together without knowing which thing the icon shows. With `on` this includes
// parts that loadItem had hidden, such as an empty frame; another loadItem sets the visibility of
// each part anew. The part for souls is hidden either way.
void setVisible(Widget& icon, bool on)
{
    for (const std::string_view part : {"Icon_Image", "Icon_Quality_White", "Icon_Add_Background"})
        icon.get<Widget>(part).setVisible(on);
    for (const std::string_view mark : {"Icon_Fragment", "Icon_ItemPatch"})
        icon.maybe<Widget>(mark).setVisible(on);
    icon.maybe<Widget>("Icon_Sanguo").setVisible(false);
}

void loadPlayer(Widget& head, const Value& id)
{
    loadHead(head, id.integer(), ownRole(id), usualHead);
}

void loadPlayerNew(Widget& head, const Value& id)
{
    // Differs from loadPlayer only in the stars, which stand in a panel of their own and not in
    // the ground.
    loadHead(head, id.integer(), ownRole(id), {usualHead.level, "Panel_Star"});
}

void loadFightPlayer(Widget& head, const Value& id, const Value& role)
{
    loadHead(head, portraitInMatch(id), role, usualHead);
}

void loadFightPlayerNew(Widget& head, const Value& id, const Value& role)
{
    // The empty name makes loadHead look for the level's label directly in the ground.
    loadHead(head, portraitInMatch(id), role, {"", headGround});
}

// Reads only the table of players, so it also works for one that the user doesn't have. Letter and
// portrait are filled in only where the layout has them.
void loadQualityPlayer(Widget& head, const Value& id)
{
    const Value player = rowOf(global_data::player_data, id);
    if (auto* const letter = head.find<Image>("Player_S"))
        letter->setPicture(playerQualityIcon(player["rank_id"].integer()), From::file);
    if (auto* const portrait = head.find<Image>("Player_head"))
        showPortrait(*portrait, id);
    setText(head.findNode("Player_Name"), player["name"].text());
}

const TrainingTier& playerBorder(int tier)
{
    // The tier is clamped, so there is a border for any number: -1 gives tier 0 and 20 gives tier
    // 15. The reference points into a constant table and stays valid.
    return trainingTiers[std::size_t(std::clamp(tier, 0, int(trainingTiers.size()) - 1))];
}

const TrainingTier* getPlayerBorder(const Value& id, const Value& role)
{
    // A role from the caller goes first; only without one is the user's own looked up by id. With
    // neither there is no border, and callers must expect a null pointer.
    const Value card = role ? role : kept::role(id);
    if (!card)
        return nullptr;
    // An empty practice list is replaced by a new one first, so that trainingTier is given a list.
    if (card["practice_list"].empty())
        card.set("practice_list", Value::list());
    return &playerBorder(match_teams::trainingTier(card["practice_list"]));
}

ItemInfo itemInfo(int id)
{
    // The place in the table is the id, from 1. The empty rows hold the places of 12, 13, 14 and
    // 19; removing one would shift every later currency to a wrong id.
    static constexpr std::array<ItemInfo, lastCurrency> things{{
        {"Item-Gold-1.png", "金币", "Icon-Gold-ip.png"},
        {"Item-Diamond-1.png", "钻石", "Icon-Diamond-ip.png"},
        {"Item-Honor-1.png", "荣誉", ""},
        {"Icon-Prestige-ip.png", "威望", ""},
        {"Item-PhysicalPower-1.png", "行动力", ""},
        {"MainInterface-Icon-Diamond-ip.png", "球员体力", ""},
        {"Item-Exp-1.png", "球队经验", ""},
        {"MainInterface-Icon-Diamond-ip.png", "球员经验", ""},
        {"Item-Diamond-1.png", "钻石", ""},
        {"Item-Back-To-Back-1.png", "巅峰币", ""},
        {"Item-Token-1.png", "三国令牌", ""},
        {},
        {},
        {},
        {"Item-Luxury-Signin.png", "豪华签到礼包", ""},
        {"Item-Ticket-4.png", "刷新券", ""},
        {"Icon-Quizpoint-1.png", "竞猜点", ""},
        {"Item-Currency-1.png", "联盟币", ""},
        {},
        {"Icon-Letou-1.png", "乐透签", ""},
    }};
    return rowAt(things, id);
}

GradePictures equipQuality(int grade)
{
    // Some grades differ in one picture only: 5 and 6 share the purple ground but not the frame,
    // and 3 and 4 look the same. 7 and 8 have no frame of their own; qualityOf still adds the
    // sacred one. The tenth row is for souls.
    static constexpr std::array<GradePictures, 10> grades{{
        {"Icon-Quality-White-ip.png", "Icon-Equip-Grey-Background-ip.png"},
        {"Icon-Quality-Green-ip.png", "Icon-Equip-Green-Background-ip.png"},
        {"Icon-Quality-Blue-ip.png", "Icon-Equip-Blue-Background-ip.png"},
        {"Icon-Quality-Blue-ip.png", "Icon-Equip-Blue-Background-ip.png"},
        {"Icon-Quality-Purple-ip.png", "Icon-Equip-Violet-0-Background-ip.png"},
        {"Icon-Quality-Purple-ip.png", "Icon-Equip-Violet-1-Background-ip.png"},
        {"Icon-Quality-Orange-ip.png", ""},
        {"Icon-Quality-Orange-ip.png", ""},
        {},
        {"Icon-SanGuo-Soul-Background-ip.png", ""},
    }};
    return rowAt(grades, grade);
}

Colour equipColor(int quality)
{
    // Neighbouring grades share a colour, so 5 and 6 are both violet. Unlike the ranks of players,
    // higher numbers are better here.
    static constexpr std::array<Colour, 9> colours{
        grey, green, blue, blue, violet, violet, orange, orange, Colour{}};
    return rowAt(colours, quality);
}

Colour player_rank_color(int rank)
{
    // Rank 1 is the best and orange, so the order is the reverse of that in equipColor.
    static constexpr std::array<Colour, 5> colours{orange, violet, blue, green, grey};
    return rowAt(colours, rank);
}

Colour god_equip_font_color(int grade)
{
    // Only the odd grades up to 7 have a colour: 1 green, 3 blue, 5 violet and 7 orange. The even
    // ones get the default colour, as do numbers outside.
    static constexpr std::array<Colour, 7> colours{green, Colour{}, blue, Colour{}, violet, Colour{}, orange};
    return rowAt(colours, grade);
}

void colourName(TextLabel& name, Colour colour)
{
    constexpr Colour darkEdge{19, 26, 72}, lightEdge{225, 235, 255};
    // Starting from the label's present style keeps its other settings; only the colour and the
    // edge change.
    TextStyle style = name.style();
    style.colour = colour;
    // The light edge depends on exactly this blue. The blue of the training tiers has other values
    // and gets the dark edge.
    style.outlineColour = colour == blue ? lightEdge : darkEdge;
    name.setStyle(style);
}

Colour title_color(int tier)
{
    // Steps within a colour make no difference: tiers 4 to 6 are all blue. Tier 0 gives the
    // default colour here, though playerBorder has a row for it.
    return byTierColour(tierColours, tier);
}

std::string_view playerQualityIcon(int rank)
{
    static constexpr std::string_view S = "Text-Character-S-ip.png", D = "Text-Character-D-ip.png";
    // Several ranks share a letter: 5 to 7 are D, and 8 and 9 are S like rank 1. Other ranks give
    // an empty text, by which showPieceMark knows that there is no letter.
    static constexpr std::array<std::string_view, 9> letters{
        S, "Text-Character-A-ip.png", "Text-Character-B-ip.png", "Text-Character-C-ip.png", D, D, D, S, S};
    return rowAt(letters, rank);
}

std::string_view skill_tag_img(int tag)
{
    static constexpr std::array<std::string_view, 7> images{"Icon-Defender-ip.png", "Icon-Middleshot-ip.png",
        "Icon-Breakthrough-ip.png", "Icon-Threeshot-ip.png", "Icon-Flyers-ip.png", "Icon-Control-ip.png",
        "Icon-Allround-ip.png"};
    return rowAt(images, tag);
}

std::string_view title_rank_img(int tier)
{
    static constexpr std::array<std::string_view, 5> images{"Icon-Training-Name-Quality-Gray-ip.png",
        "Icon-Training-Name-Quality-Green-ip.png", "Icon-Training-Name-Quality-Blue-ip.png",
        "Icon-Training-Name-Quality-Violet-ip.png", "Icon-Training-Name-Quality-Orange-ip.png"};
    // The five images follow the order of the tier colours, so tiers 11 to 15 share the orange
    // one. Outside 1 to 15 the name is empty.
    return byTierColour(images, tier);
}

std::string_view title_rank_img_2(int tier)
{
    static constexpr std::array<std::string_view, 5> images{"Icon-Superstar-Quality-Colour-Grey-ip.png",
        "Icon-Superstar-Quality-Colour-Green-ip.png", "Icon-Superstar-Quality-Colour-Blue-ip.png",
        "Icon-Superstar-Quality-Colour-Violet-ip.png", "Icon-Superstar-Quality-Colour-Orange-ip.png"};
    return byTierColour(images, tier);
}

}
