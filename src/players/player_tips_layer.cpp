/*
 * Shows the card of a player from table data, without a kept record, so it also works for one whom
 * the user doesn't have. The constructor looks up his row once, and the show methods each fill
 * their own part of the layout; none depends on another having run. General, talents and tags for
 * which the tables hold nothing are hidden. Holding a finger on one that is shown explains it.
 */
#include "players/player_tips_layer.h"

#include <array>
#include <string>

#include "core/text.h"
#include "engine/widgets/image.h"
#include "engine/widgets/text_label.h"
#include "foundation/data/global_data.h"
#include "foundation/data/user_table_manager.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/icons/star_row.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/game_texts.h"
#include "foundation/user/power.h"
#include "players/portrait.h"
#include "players/role_update.h"
#include "players/stars/introduction.h"

namespace {

constexpr int lastColouredRank = 5;
constexpr double tagTipHeight = 125; // above the tag's lower edge
constexpr int forSkills = 1;

// In the order of the card's columns, whatever the names say.
constexpr std::array<std::string_view, 4> tagImages{
    "Icon_Control", "Icon_Flyers", "Icon_Defender", "Icon_Allround"};

}

PlayerTipsLayer::PlayerTipsLayer(const Value& argument)
    : BasicLayer("Honour_Shop_02.json")
    , player(argument["id"])
    , card(global_data::player_data[player])
{
    showCard();
    showAttributes();
    showGeneral();
    showTalents();
    showTags();
    get<Widget>("Button_back").onTap([this] { removeSelf(); });
}

void PlayerTipsLayer::showCard()
{
    star_row::show(get<Widget>("Player_Info"), card["start_star"]);
    auto& name = get<TextLabel>("Player_Name");
    name.setText(card["name"].text());
    const int rank = card["rank_id"].integer();
    // Ranks 1 to 5 have a colour here; with 0 or 6 the name keeps that of the layout.
    if (rank >= 1 && rank <= lastColouredRank)
        IconManager::colourName(name, IconManager::player_rank_color(rank));
    replaceRankSpriteWithIndex(get<Widget>("Text_Character_S"), rank);
    get<Widget>("Player_Attr").setText(Global_Config::positionNames(card));
    portrait::showPicture(get<Image>("JRVplayer_Show"), player);
}

void PlayerTipsLayer::showAttributes()
{
    int number = 0;
    // The number counts up before it is used, so the places run from 01 for "rebound" to 09 for
    // "dribble", in the order of role_update::attributes.
    for (const std::string_view attribute : role_update::attributes)
        get<Widget>(
            text::format("Panel_Attribute/Figure_Property_Background_%02d/Attribute_Number", {++number}))
            .setText(text::number(
                Global_Config::getPlayerPopValue(card, attribute, 1, card["start_star"].integer())));
}

// The one whose skill belongs to him, if any.
void PlayerTipsLayer::showGeneral()
{
    const Value skill = UserTableManager::getPlayerToSkill()[player];
    // These four parts belong to the general and go together: they are all shown, or all hidden
    // when no skill is tied to the player.
    for (const std::string_view part : {"Icon_SanGuo_Soul_Background", "Icon_SanGuo_Skill_Frame_Big",
             "SanGuo_Skill_Text", "ArtText_Fetters_General"})
        get<Widget>(part).setVisible(bool(skill));
    if (!skill)
        return;
    const Value id = skill["id"];
    auto& portrait = get<Image>("Icon_SanGuo_Soul_Background/Icon_SanGuo_Demol_Background");
    IconManager::show(portrait, IconManager::generalPortrait(id));
    tips_layer::explainWhileHeld(portrait, id);
    IconManager::show(
        get<Image>("Icon_SanGuo_Skill_Frame_Big/Icon-Skill_Passive_Demo"), IconManager::generalSkill(id));
    get<Widget>("SanGuo_Skill_Text").setText(players::skillName(skill));
}

// Some players have fewer than three.
void PlayerTipsLayer::showTalents()
{
    for (int number = 1; number <= 3; ++number) {
        const Value id = card[text::format("skillid_%d", {number})],
                    talent = global_data::passiveSkill_data[id];
        auto& button = get<Widget>(text::format("Skill_Button_%02d", {number}));
        // The talent's row decides, not the id, so an id that the table doesn't know hides the
        // button as well.
        button.setVisible(bool(talent));
        if (!talent)
            continue;
        auto& icon = button.get<Image>("Icon_Skill_Passive_Demo");
        IconManager::show(icon, IconManager::talent(id));
        tips_layer::explainWhileHeld(icon, id);
        button.get<Widget>("Skill_Text").setText(talent["NAME"].text());
    }
}

void PlayerTipsLayer::showTags()
{
    // Each column has its fixed image: place 0 shows skill_tag1 in Icon_Control. A tag without a
    // picture leaves its place empty, and the others don't move up as they do in
    // portrait::showTags().
    for (std::size_t place = 0; place < tagImages.size(); ++place) {
        const int tag = card[text::format("skill_tag%d", {int(place) + 1})].integer();
        const std::string_view picture = IconManager::skill_tag_img(tag);
        auto& image = get<Image>(tagImages[place]);
        image.setVisible(!picture.empty());
        if (picture.empty())
            continue;
        image.setPicture(picture);
        tips_layer::explainTagWhileHeld(image, tag, forSkills, tagTipHeight);
    }
}
