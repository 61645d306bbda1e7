/*
 * Turns the id of a thing into its picture, name and quality, and fills the icons and players'
 * heads of layouts with them. An id is first sorted into a kind by thing_ids, then its row is read
 * from the table in global_data that belongs to that kind. loadItem joins the picture, the marks
 * and the quality in one icon. The heads with level and stars share loadHead and differ in their
 * layout, in the portrait's id and in where the role comes from. An icon can be filled again with
 * another thing, so loadItem also hides or resets parts that the new thing doesn't use.
 */
#include "foundation/icons/icon_manager.h"

#include "core/text.h"
#include "engine/pictures/sheets.h"
#include "engine/widgets/image.h"
#include "foundation/data/match_teams.h"
#include "foundation/data/thing_ids.h"
#include "foundation/device/game_config.h"
#include "foundation/icons/star_row.h"
#include "foundation/user/kept.h"

namespace {

using namespace IconManager;

// Up to here getItemIconByID asks itemInfo instead of the item table, so this has to match the
// number of rows there.
constexpr int lastCurrency = 20;
constexpr int lastCurrencyFile = 10; // their icons are files; all later ones stand in sheets
// Below this a thing has no quality and takes its name from itemInfo, which gives "" for 21 to
// 999.
constexpr int firstWithQuality = 1000;

// Sizes that the icons of some kinds are shown in.
constexpr double cardScale = 0.65;
constexpr double soulScale = 0.75;
constexpr double soulGroundScale = 41.0 / 58;
constexpr double fragmentMarkScale = 0.7;
constexpr Vec2 fragmentMarkPlace{10, 16};

// Every player card gets these two, whatever its rank. The rank shows in the letter and in the
// grade.
constexpr GradePictures cardPictures{"Icon-Quality-Orange-ip.png", "Icon-Equip-Orange-Background-ip.png"};
constexpr std::string_view sacredFrame = "Icon-Sacred-Border-Background-ip.png";
constexpr std::string_view unknownThing = "Item-Gift-1.png"; // of which the tables tell nothing yet
constexpr std::string_view letterPictures = "Text-Character-", usualPieceMark = "Icon-Fragment-ip.png";

// Goes from the piece's row in the item table to the row of the whole equipment, which holds the
// picture and the grade.
Value equipmentOfPiece(const Value& id)
{
    return global_data::equip[global_data::item[id]["equipment_id"]];
}

// The equipment table has picture names without their ending. An empty name must stay empty, as
// ".png" alone would pass for a picture in showPicture.
std::string pngOf(const Value& equipRow)
{
    const std::string picture = equipRow["picture"].text();
    return picture.empty() ? "" : picture + ".png";
}

// Sacred things differ from others of their grade only in the frame. Sacred grade 7 keeps the
// orange quality picture but gets sacredFrame, where equipQuality has "".
Quality qualityOf(const Value& grade, bool sacred)
{
    if (grade.isNone())
        return {};
    const GradePictures pictures = equipQuality(grade.integer());
    return {pictures.quality, sacred ? sacredFrame : pictures.frame, grade.integer()};
}

// Has to agree with getItemIconByID, which gives the frame's name without its sheet: a kind with a
// sheet of its own needs a branch in both. The view may outlive the temporary SheetPicture because
// it points to a literal.
std::string_view sheetOf(const Value& id)
{
    if (isJRVPlayer(id))
        return playerPortrait(id).sheet;
    if (isSanguoSoul(id))
        return generalPortrait(id).sheet;
    if (isJunshiSkillFragment(id))
        return strategistFragment(id).sheet;
    if (isEquippment(id) || isGodPiece(id) || thing_ids::equipmentPieces.holds(id))
        return "all_equipment_icon.plist";
    return "all_item_icon.plist";
}

// The server knows new things before the client does.
std::string nameIn(const Value& row, std::string_view column, std::string_view unknown = "未知物品")
{
    // Only a missing row gets the substitute. What an existing row has in the column is returned
    // as it is.
    return row ? row[column].text() : std::string(unknown);
}

void showOrHide(Image& image, std::string_view picture)
{
    // With an empty name the old picture stays set but hidden.
    image.setVisible(!picture.empty());
    if (!picture.empty())
        image.setPicture(picture, From::file);
}

// --- players' heads

struct HeadLayout {
    std::string_view level; // where in the head's ground its label stands
    std::string_view stars; // what holds them
};
constexpr std::string_view headGround = "Players_Avatar_Background";
constexpr HeadLayout usualHead{"Players_Level_Background", headGround};

// The portrait needs only the id and is drawn first. Without a role the function ends there, and
// level and stars stay as they were.
void loadHead(Widget& head, int portrait, const Value& role, const HeadLayout& layout)
{
    const auto& ground = head.get<Widget>(headGround);
    show(ground.get<Image>("JRV_Head_Demo"), playerPortrait(portrait));
    if (!role)
        return;
    // An empty name means that the label stands directly in the ground, as in loadFightPlayerNew.
    const Node* const level = layout.level.empty() ? &ground : ground.findNode(layout.level);
    if (level)
        setText(level->findNode("Player_Text"), role["level"].text());
    star_row::show(head.get<Widget>(layout.stars), role["stars"]);
}

// Only the portrait uses the converted id. The role comes from the caller and isn't looked up by
// it.
int portraitInMatch(const Value& id)
{
    return global_data::convertPlayerID4LoadTexture(id.integer());
}

}

namespace IconManager {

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
    return match_teams::isGodEquipment(equipRow);
}

SheetPicture playerPortrait(const Value& id)
{
    return {"all_player_portrait_130.plist", text::format("jrvhead_ip_%d.png", {id.number()})};
}

// Keeps the last four digits: 30012 becomes 12, so the frame is "sanguo_portrait_12.png".
SheetPicture generalPortrait(const Value& id)
{
    return {"all_sanguo_portrait_102.plist", text::format("sanguo_portrait_%d.png", {id.integer() % 10000})};
}

SheetPicture generalSkill(const Value& id)
{
    return {"activeskill.plist", text::format("activeskill_%d.png", {id.number()})};
}

SheetPicture strategistSkill(const Value& id)
{
    return {"all_sanguo_Technical_102.plist", text::format("Technical_%d.png", {id.number()})};
}

SheetPicture strategistFragment(const Value& id)
{
    return {"all_sanguo_Technicaldebris_114.plist", text::format("Technicaldebris_%d.png", {id.number()})};
}

SheetPicture talent(const Value& id)
{
    return {"passive_skill.plist", text::format("passiveSkill_%d.png", {id.number()})};
}

SheetPicture tactic(const Value& id)
{
    return {"all_tactics_icon_80.plist",
        text::format("tactics_icon_%d.png", {global_data::convertTacticsID(id.integer())})};
}

// The sheet is loaded first, as the frame is then asked for by its name alone.
bool show(Image& image, const SheetPicture& picture)
{
    sheets::load(picture.sheet);
    return image.setPicture(picture.frame, From::frame);
}

// The first kind that fits decides. The result is a bare name; showPicture works out whether it is
// a file or a frame, and in which sheet.
ItemIcon getItemIconByID(const Value& id)
{
    if (isSanguoSoul(id))
        return {generalPortrait(id).frame};
    if (isJunshiSkillFragment(id))
        return {strategistFragment(id).frame};
    if (isEquippment(id))
        return {pngOf(global_data::equip[id])};
    if (isGodPiece(id))
        return {global_data::god_component[id]["picture"].text()};
    // A piece borrows the picture of the whole equipment, so the flag for the mark is what tells
    // them apart.
    if (thing_ids::equipmentPieces.holds(id))
        return {pngOf(equipmentOfPiece(id)), true};
    // A card isn't a fragment, but the flag makes showPieceMark show the mark, which then holds
    // the letter of the rank.
    if (isJRVPlayer(id))
        return {playerPortrait(id).frame, true, global_data::player_data[id]["rank_id"].integer()};
    if (isBuffer(id))
        return {global_data::buff[id]["icon"].text()};
    if (id.number() <= lastCurrency)
        return {std::string(itemInfo(id.integer()).icon)};
    return {global_data::item[id]["ICON"].text()};
}

Quality getQuality(const Value& id)
{
    if (id.number() < firstWithQuality)
        return {};
    if (isJRVPlayer(id)) {
        const Value rank = global_data::player_data[id]["rank_id"];
        // A lower rank number gives a higher grade: rank 1 becomes 6, rank 3 becomes 4. Without a
        // rank the pictures remain and the grade is none.
        return {cardPictures.quality, cardPictures.frame,
            rank.isNone() ? std::nullopt : std::optional(7 - rank.integer())};
    }
    if (isEquippment(id)) {
        const Value row = global_data::equip[id];
        return qualityOf(row["grade"], isGodMysical(row));
    }
    if (isGodPiece(id))
        return qualityOf(global_data::god_component[id]["quality"], true);
    if (thing_ids::equipmentPieces.holds(id))
        return qualityOf(equipmentOfPiece(id)["grade"], false);
    // Row 10 of equipQuality holds the background of souls. The 10 is only a place in that table,
    // so the grade is left out.
    if (isSanguoSoul(id))
        return {.image = equipQuality(10).quality, .frame = "", .grade = {}};
    return {};
}

std::string getItemName(const Value& id)
{
    if (id.number() < firstWithQuality)
        return std::string(itemInfo(id.integer()).name);
    if (isJRVPlayer(id))
        return nameIn(global_data::player_data[id], "name", "未知球员");
    if (isGodPiece(id))
        return nameIn(global_data::god_component[id], "name");
    // Decided by whether there is a row, not by the kind. Pieces of equipment have no branch of
    // their own and go on to the item table.
    if (const Value equipment = global_data::equip[id])
        return equipment["equip"].text();
    if (isJunshiSkillFragment(id))
        return global_data::item[id]["NAME"].text(); // most have only a picture
    return nameIn(global_data::item[id], "NAME");
}

// Ids up to 10 and training books are files, the rest are frames. An id from 1000 on whose picture
// can't be set gets the unknown-thing picture; a smaller one, such as 12 with its empty name, is
// hidden.
void showPicture(Image& image, const Value& id)
{
    const std::string name = getItemIconByID(id).image;
    bool isThere = false;
    if (id.number() <= lastCurrencyFile)
        isThere = image.setPicture(name, From::file);
    else if (isTrainBook(id))
        isThere = image.setPicture(std::string(game_config::PATH_TRAIN_ICON) + name, From::file);
    else {
        sheets::load(sheetOf(id));
        isThere = !name.empty() && image.setPicture(name, From::frame);
    }
    if (!isThere && id.number() >= firstWithQuality)
        isThere = show(image, {"all_item_icon.plist", std::string(unknownThing)});
    image.setVisible(isThere); // else it would still show the thing before
}

// On player cards it is the letter of their rank. Other pieces have the mark of the layout, or the usual one
// where a letter stood before.
void showPieceMark(Image& mark, const Value& id)
{
    const ItemIcon icon = getItemIconByID(id);
    const std::string_view letter = playerQualityIcon(icon.rank);
    // Tells a letter left by a player card from the layout's own mark, which must not be replaced.
    // It has to be read before the picture is set.
    const bool isLetter = mark.picture() && mark.picture()->name.starts_with(letterPictures);
    if (!letter.empty())
        mark.setPicture(letter, From::file);
    else if (isLetter)
        mark.setPicture(usualPieceMark, From::file);
    mark.setVisible(icon.isPiece);
}

// The image and the two quality pictures are required; the marks may be absent from a layout.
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

    // This mark is for player cards only. Its scale, anchor and place needn't be reset for other
    // things, as it is hidden for them.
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
    // Set for each thing, so that an ordinary item doesn't inherit the 0.65 of a card or the 0.75
    // of a soul.
    image.setScale(isJRVPlayer(id) ? cardScale : isSanguoSoul(id) ? soulScale : 1);
}

// Switching on shows both marks whatever the icon holds; the next loadItem sorts out which ones
// belong. The mark of souls is off either way, since loadItem alone turns it on.
void setVisible(Widget& icon, bool on)
{
    for (const std::string_view part : {"Icon_Image", "Icon_Quality_White", "Icon_Add_Background"})
        icon.get<Widget>(part).setVisible(on);
    for (const std::string_view mark : {"Icon_Fragment", "Icon_ItemPatch"})
        icon.maybe<Widget>(mark).setVisible(on);
    icon.maybe<Widget>("Icon_Sanguo").setVisible(false);
}

// When the user has no role for this id, only the portrait changes.
void loadPlayer(Widget& head, const Value& id)
{
    loadHead(head, id.integer(), kept::role(id), usualHead);
}

void loadPlayerNew(Widget& head, const Value& id)
{
    loadHead(head, id.integer(), kept::role(id), {usualHead.level, "Panel_Star"});
}

void loadFightPlayer(Widget& head, const Value& id, const Value& role)
{
    loadHead(head, portraitInMatch(id), role, usualHead);
}

void loadFightPlayerNew(Widget& head, const Value& id, const Value& role)
{
    loadHead(head, portraitInMatch(id), role, {"", headGround});
}

// Reads only the player table, so it also works for players whom the user doesn't own. Letter and
// portrait are each skipped when the layout lacks them.
void loadQualityPlayer(Widget& head, const Value& id)
{
    const Value player = global_data::player_data[id];
    if (auto* const letter = head.find<Image>("Player_S"))
        letter->setPicture(playerQualityIcon(player["rank_id"].integer()), From::file);
    if (auto* const portrait = head.find<Image>("Player_head"))
        show(*portrait, playerPortrait(id));
    setText(head.findNode("Player_Name"), player["name"].text());
}

// A given role goes before the user's own. The pointer leads into the constant table behind
// playerBorder, so the caller may keep it and must not delete it.
const TrainingTier* getPlayerBorder(const Value& id, const Value& role)
{
    const Value card = role ? role : kept::role(id);
    if (!card)
        return nullptr;
    // trainingTier is to get a list even when the card has no training yet.
    if (card["practice_list"].empty())
        card.set("practice_list", Value::list());
    return &playerBorder(match_teams::trainingTier(card["practice_list"]));
}

}
