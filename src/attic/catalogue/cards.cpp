/*
 * Builds the cards that the catalogue shows for a player, a general or a piece of equipment. Each
 * constructor loads a layout, reads the entry's row from the game's tables by its id, fills the
 * widgets and lets the close button remove the card. Players and generals belong together in
 * pairs, so each of their cards has a button for its own sources and another for those of the
 * partner; without a partner that second one is made unavailable. The button handlers keep their
 * own copies of the ids, as the references passed in may not last as long as the card.
 */
#include "attic/catalogue/cards.h"

#include <array>
#include <cmath>
#include <string>

#include "attic/catalogue/cells.h"
#include "core/text.h"
#include "engine/widgets/image.h"
#include "foundation/data/global_data.h"
#include "foundation/data/user_table_manager.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/controls.h"
#include "foundation/screens/mylib.h"
#include "foundation/user/game_texts.h"
#include "players/portrait.h"
#include "players/stars/fragment_sources.h"
#include "players/stars/introduction.h"
#include "protocol/actions/matches.h"
#include "protocol/actions/team.h"
#include "skills/generals.h"
#include "skills/soul_sources_layer.h"

namespace catalogue {

namespace {

constexpr int talents = 3;

// In the order of the bits that say what a piece of equipment adds to. The last one adds to all others, and
// its value stands in the first one's column.
struct Attribute {
    std::string_view name, column;
};
constexpr std::array<Attribute, 10> attributes{{
    {"干扰", "disturb"},
    {"抢断", "steal"},
    {"盖帽", "block"},
    {"篮板", "rebound"},
    {"灌篮", "dunk"},
    {"运球", "dribble"},
    {"传球", "pass"},
    {"2分", "point2"},
    {"3分", "point3"},
    {"全属性", "disturb"},
}};
// Leaves out the tenth attribute, the one for all, which only equipment has and whose column would
// repeat disturb.
constexpr std::size_t ofPlayers = 9;

// Its rows stay empty while the campaign's stages can't be had.
void openSoulSources(const Value& skill)
{
    const auto popup = SoulSourcesLayer::open(skill, SoulSourcesLayer::Tries::ofReached, heights::popup);
    if (Actions::SanGuoStageMapReq())
        popup->showSources();
}

void openFragmentSources(const Value& player)
{
    // Without a package that drops him there is nothing to list, so an alert takes the popup's
    // place. Otherwise both requests have to succeed first; the second isn't sent when the first
    // fails.
    if (players::dropPackages(player).empty())
        mylib::showAlert("该球员可通过活动获取");
    else if (Actions::JRVStageMapReq() && Actions::RoleInfoReq())
        SceneManager::openLayer(
            "TeamPlayerUpgradeAddFriendlyLayer", {{"id", player}, {"untold", true}}, {}, heights::popup);
}

// The player who goes with a general; none for some.
Value partnerOf(const Value& general)
{
    // The pairs are searched for the general's name instead of being looked up by key, and the
    // first match wins. The empty Value at the end is what makes the card's button unavailable.
    for (const auto& [id, pair] : global_data::general_player_mapping_data.fields())
        if (pair["sanguo"].text() == general.text())
            return pair["player_id"];
    return {};
}

std::string effectOf(const Value& equipment)
{
    const int flags = equipment["flag"].integer();
    std::string text;
    // One line for each set bit. A flag of 5 has bits 0 and 2, so it gives 干扰 with the value of
    // disturb and 盖帽 with that of block. A flag of 512 has bit 9 alone and gives 全属性, again with
    // the value of disturb. A flag of 0 gives an empty text.
    for (std::size_t bit = 0; bit < attributes.size(); ++bit)
        if (flags >> bit & 1) {
            const auto& [name, column] = attributes[bit];
            text += std::string(name) + " : " + text::number(equipment[column].number()) + "\n";
        }
    return text;
}

}

PlayerCard::PlayerCard(const Value& player)
    : BasicLayer("Illustrations_Qiuyuan.json")
{
    const Value row = global_data::player_only_data[player];
    get<Image>("player_info_panel/player_rank")
        .setPicture(IconManager::playerQualityIcon(row["rank_id"].integer()));
    get<Widget>("player_info_panel/player_name").setText(row["name"].text());
    get<Widget>("player_info_panel/Player_Info").setText(Global_Config::positionNames(row));
    portrait::showPicture(get<Image>("Panel_Bg_Item_Detail_01/Jrvplayer_Show"), player);
    showAttributes(row);
    showTalents(row);
    showGeneral(player);
    get<Widget>("Button_Add_0").onTap([player] { openFragmentSources(player); });
    get<Widget>("Button_Close").onTap([this] { removeSelf(); });
}

// Two stand in each box.
void PlayerCard::showAttributes(const Value& row)
{
    // n / 2 + 1 is the box, and the parity of n picks the texts in it: 0 and 1 fill Text_01 to
    // Text_04 of box 01. With nine attributes the last, n = 8, stands alone in box 05, where
    // Text_03 and Text_04 aren't touched.
    for (std::size_t n = 0; n < ofPlayers; ++n) {
        const auto& box = get<Widget>(
            text::format("Panel_Bg_Item_Detail_02/Figure_Property_Background_%02d", {int(n / 2) + 1}));
        box.get<Widget>(n % 2 ? "Text_03" : "Text_01").setText(attributes[n].name);
        box.get<Widget>(n % 2 ? "Text_04" : "Text_02")
            .setText(text::number(row[attributes[n].column].number()));
    }
}

void PlayerCard::showTalents(const Value& row)
{
    const auto& place = get<Widget>("Panel_Bg_Item_Detail_02/Player_Head");
    for (int n = 1; n <= talents; ++n) {
        // The columns skillid_1 to skillid_3 number the talents as the widgets do, so n serves for
        // the row, the icon and the name. Without a talent there is no row, and talent is false
        // below.
        const Value id = row[text::format("skillid_%d", {n})], talent = global_data::passiveSkill_data[id];
        auto& icon
            = place.get<Image>(text::format("Icon_SanGuo_Skill_Frame_Big_%02d/Icon_Skill_Passive_Demo", {n}));
        IconManager::show(icon, IconManager::talent(id));
        icon.setVisible(bool(talent)); // the weakest players have none
        place.get<Widget>(text::format("Skil_%02d/Text_01", {n})).setText(talent["NAME"].text());
    }
}

void PlayerCard::showGeneral(const Value& player)
{
    // Leads from the player to the skill of his general; an empty row means that he has none. Both
    // branches set portrait and name, but only the first gives the button something to do.
    const Value row = UserTableManager::getPlayerToSkill()[player];
    auto& portrait = get<Image>("Panel_Bg_Item_Detail_02/Player_Head/JRVhead_18");
    auto& name = get<Widget>("Panel_Bg_Item_Detail_02/Achieve_Good_Opinion_Text");
    auto& way = get<Widget>("Button_Blue_Class");
    setAvailable(way, bool(row));
    if (row) {
        // Taken out of the row as a number, for the icon as well as for the handler, which
        // outlives the row.
        const Value skill = row["id"].number();
        IconManager::show(portrait, IconManager::generalPortrait(skill));
        name.setText(row["NAME"].text() + "/" + row["GENERAL"].text());
        way.onTap([skill] { openSoulSources(skill); });
    } else {
        portrait.setPicture("Icon-SanGuo-Soul-Nobody-Background-ip.png");
        name.setText("无");
    }
}

GeneralCard::GeneralCard(const Value& skill)
    : BasicLayer("Illustrations_Wujiang.json")
{
    // A general is known by the id of his skill: one row holds his own name in GENERAL and the
    // skill's in NAME.
    const Value row = global_data::activeSkill_data[skill];
    generals::showFigure(get<Image>("Panel_Bg_Item_Detail_01/Sanguo_General_Show"), skill);
    get<Widget>("player_info_panel/player_name").setText(row["GENERAL"].text());
    get<Widget>("player_info_panel/Player_Info").setText(generals::positionName(skill));
    const auto& details = get<Widget>("Panel_Bg_Item_Detail_02");
    const auto& frame = details.get<Widget>("Player_Head/Icon_SanGuo_Skill_Frame_Big");
    frame.get<Widget>("Label_105").setText(row["NAME"].text());
    IconManager::show(frame.get<Image>("Icon_Skill_Passive_Demo"), IconManager::generalSkill(skill));
    // REMARK is a list, and the card shows its first text.
    details.get<Widget>("5text").setText(row["REMARK"].at(1).text());
    details.get<Widget>("Player_Good_Opinion_Name").setText("羁绊球员");
    // The pairs go by the general's name, hence GENERAL here and not the skill's id.
    showPlayer(partnerOf(row["GENERAL"]));
    get<Widget>("Button_Add").onTap([skill] { openSoulSources(skill); });
    get<Widget>("Button_Close").onTap([this] { removeSelf(); });
}

void GeneralCard::showPlayer(const Value& player)
{
    auto& way = get<Widget>("Button_Blue_Class");
    setAvailable(way, bool(player));
    // With no partner the portrait and the name stay as the layout has them, unlike on the
    // player's card, which puts its own picture and text there.
    if (!player)
        return;
    IconManager::show(
        get<Image>("Panel_Bg_Item_Detail_02/Player_Head/JRVhead_18"), IconManager::playerPortrait(player));
    get<Widget>("Panel_Bg_Item_Detail_02/Achieve_Good_Opinion_Text")
        .setText(global_data::player_only_data[player]["name"].text());
    way.onTap([player] { openFragmentSources(player); });
}

EquipmentCard::EquipmentCard(const Value& equipment)
    : BasicLayer("Illustrations_Zhuangbei.json")
{
    const Value row = global_data::equip[equipment];
    const auto& words = get<Widget>("Equipment_Text");
    words.get<Widget>("Equipment_Name").setText(row["equip"].text());
    // A requirement of 0 is shown as 1.
    words.get<Widget>("Text_03").setText(std::to_string(std::max(row["require"].integer(), 1)));
    words.get<Widget>("Text_06").setText(effectOf(row));
    IconManager::showPicture(get<Image>("Button_Player/Icon_Equip_Orange_Background"), equipment);
    const std::string_view quality = IconManager::getQuality(equipment).image;
    auto& ground = get<Image>("Button_Player/Players_Background");
    ground.setPicture(quality);
    // Some pieces have no picture for their quality. The name is then empty, and the ground is
    // hidden.
    ground.setVisible(!quality.empty());
    get<Widget>("Slice9_Data_Background/Number").setText(text::number(row["sell"].number()));
    // These two parts stay visible only on pieces that isGodMysical accepts.
    if (!IconManager::isGodMysical(row))
        for (const std::string_view part : {"Image_58", "Label_2190"})
            get<Widget>(part).setVisible(false);
    get<Widget>("Button_Close").onTap([this] { removeSelf(); });
}

}
