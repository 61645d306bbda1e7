// How everything that a user can own is shown. An id leads to the thing's kind, picture, name, quality and
// colours, and the icons and players' heads in layouts are filled with these. Ids come as numbers or as
// decimal text.
#pragma once

#include <array>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/value.h"
#include "engine/widgets/image.h"
#include "engine/widgets/text_label.h"
#include "foundation/data/global_data.h"
#include "foundation/data/unlock_ids.h"

namespace IconManager {

// --- kinds of things
bool isJRVPlayer(const Value& id);           // a player's card
bool isBuffer(const Value& id);              // a buff
bool isEquippment(const Value& id);          // a piece of equipment
bool isItem(const Value& id);                // an item; also training books and fragments of equipment
bool isTrainBook(const Value& id);           // a training book
bool isSanguoSoul(const Value& id);          // a general's soul
bool isJunshiSkillFragment(const Value& id); // a fragment of a strategist's skill
bool isGodPiece(const Value& id);            // a part of sacred equipment
bool isGodMysical(const Value& equipRow);    // sacred equipment, by its row in the table

// --- pictures that stand in sheets, by the ids of what they show
struct SheetPicture {
    std::string_view sheet;
    std::string frame;
};
SheetPicture playerPortrait(const Value& id);
SheetPicture generalPortrait(const Value& id); // any id that ends in his number, as that of his soul
SheetPicture generalSkill(const Value& id);
SheetPicture strategistSkill(const Value& id);
SheetPicture strategistFragment(const Value& id);
SheetPicture talent(const Value& id);
SheetPicture tactic(const Value& id);
bool show(Image& image, const SheetPicture& picture); // false without such a picture: the old one stays

// --- how one thing looks. What it doesn't have is "" or none.
struct ItemIcon {
    std::string image; // "" when there is none
    bool isPiece = false;
    int rank = 0; // of a player card
};
ItemIcon getItemIconByID(const Value& id);
struct Quality {
    std::string_view image, frame;
    std::optional<int> grade; // of a player's card: 7 minus its rank
};
Quality getQuality(const Value& id);
std::string getItemName(const Value& id);

// --- the icon that layouts show things in: "Icon_Image", "Icon_Quality_White", "Icon_Add_Background" and,
// where there is room for them, the marks "Icon_ItemPatch", "Icon_Fragment" and "Icon_Sanguo"
void loadItem(Widget& icon, const Value& id);
void setVisible(Widget& icon, bool on); // switch an empty icon off, and on before you fill it again
// Parts of it, for layouts that have their own names for them.
void showPicture(Image& image, const Value& id);
void showPieceMark(Image& mark, const Value& id); // a player's rank, or that it is a fragment; else hidden

// --- players' heads, with level and stars. The first two show the user's own player.
void loadPlayer(Widget& head, const Value& id);
void loadPlayerNew(Widget& head, const Value& id); // its stars stand in "Panel_Star"
void loadFightPlayer(Widget& head, const Value& id, const Value& role);
void loadFightPlayerNew(Widget& head, const Value& id, const Value& role); // its level stands directly on it
void loadQualityPlayer(Widget& head, const Value& id);                     // with his rank and his name

// --- how far a card has been trained: tiers 1 to 15
struct TrainingTier {
    int lv;
    std::string_view bicon, icon; // the card's frame in the roster, the background of the portrait
    std::string_view p, t;        // "+1", written after the player's name; the name of the colour
    Colour color;
};
const TrainingTier& playerBorder(int tier); // 0 is an untrained card; beyond the tiers it is the nearest one
// The tier of the given role, or without one of the user's own card. None when he hasn't got that card.
const TrainingTier* getPlayerBorder(const Value& id, const Value& role = {});

// --- what a piece of equipment adds to, by its row in the table: in the order of the bits of `flag`
struct EquipAttribute {
    std::string_view name, base, perLevel; // columns: its value at level 0, and what each level adds
    std::string_view percentage;           // of sacred equipment
};
std::vector<EquipAttribute> equipAttributes(const Value& equipRow);

// --- the same at a level, in words. Each attribute has a line.
struct EquipDesc {
    std::string text;
    int lines = 0;
};
EquipDesc getEquipDesc(const Value& id, int level, int refinement = 0);

// --- rewards, shown off. A panel holds an icon "Equipment" and a text "Label_Name".
struct Gift {
    std::weak_ptr<Widget> panel;
    Value itemID;
};
// They pop up one after the other, then `done` is called. With an empty list nothing happens. Only one list
// is revealed at a time: a new one replaces it, and its `done` is never called.
void playGiftAniList(std::vector<Gift> gifts, std::function<void()> done = {});
void drawCardAni(const Value& playerId, std::function<void()> done = {}); // a new player on the whole screen
void saveSanguoName(const Value& id);            // "tmp/hero_name.png", for the effects of generals
void savePng(Node& node, std::string_view file); // draws the node's children into an image of its size

// --- tables. For numbers that they don't list, the colour is white, the picture or name "".
struct ItemInfo {
    std::string_view icon, name, smallIcon;
};
ItemInfo itemInfo(int id); // currencies and the like, 1 to 20
struct GradePictures {
    std::string_view quality, frame;
};
GradePictures equipQuality(int grade);
Colour equipColor(int quality); // of equipment and items, 1 to 9
Colour player_rank_color(int rank);
Colour god_equip_font_color(int grade); // of sacred equipment: 1, 3, 5, 7
Colour title_color(int tier);
void colourName(TextLabel& name, Colour colour); // in one of these, with an edge to stand out by
std::string_view playerQualityIcon(int rank);    // the rank's letter
std::string_view skill_tag_img(int tag);
std::string_view title_rank_img(int tier);   // the background of a trained player's name
std::string_view title_rank_img_2(int tier); // the same for a superstar

// Where fragments can be bought.
struct ShopShortcut {
    std::string_view background, image;
    int unlockId; // for Global_Config::isModeUnLock
    std::string_view name;
};
inline constexpr std::array<ShopShortcut, 6> jumpIcon{{
    {"Icon-Quality-Blue-ip.png", "Button-Major-Qualifying-Part-ip.png", unlock_ids::arena, "排位赛商店"},
    {"Icon-Quality-Blue-ip.png", "Button-Peakedness-Store-Part-ip.png", unlock_ids::ladderShop, "背靠背商店"},
    {"Icon-Quality-Blue-ip.png", "Button-Ball-Club-Building-Part-ip.png", unlock_ids::guilds, "公会商店"},
    {"Icon-Quality-Purple-ip.png", "Icon-Activity-Part-ip.png", unlock_ids::events, "运营活动"},
    {"Icon-Quality-Purple-ip.png", "Button-Major-JRV-Store-Part-ip.png", unlock_ids::leagueShop, "JRV商店"},
    {"Icon-Quality-Orange-ip.png", "Button-Scout-Center-Part-ip.png", unlock_ids::scouts, "球探中心"},
}};

}
