/*
 * Shows one player in full and leads on to the screens where he is changed. The constructor fills
 * the panels from his record, the tables and what the user owns, while `form` supplies the widget
 * names in which the layouts differ. Changing equipment or skill, and browsing, open another
 * screen instead of this one. Evolution opens above it and comes back through GPShow, which
 * redraws only what it affects. The roster is told of changes and of closing, and onEnter and
 * close() carry the tutorial on.
 */
#include "players/player_detail.h"

#include <string>
#include <utility>

#include "core/text.h"
#include "engine/widgets/bars.h"
#include "engine/widgets/image.h"
#include "engine/widgets/text_label.h"
#include "foundation/data/global_data.h"
#include "foundation/data/unlock_ids.h"
#include "foundation/data/user_table_manager.h"
#include "foundation/effects/effects.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/screens/heights.h"
#include "foundation/tips/unlocking.h"
#include "foundation/user/kept.h"
#include "foundation/user/lists.h"
#include "foundation/user/mvp_badges.h"
#include "foundation/user/power.h"
#include "foundation/user/roster.h"
#include "players/portrait.h"
#include "players/red_points.h"
#include "players/worn_piece.h"
#include "protocol/actions/matches.h"
#include "tutorial/guide_manager.h"

using GuideManager::mode;

namespace {

constexpr double layoutWidth = 1136; // that the close button was placed for
constexpr Vec2 evolvedLightPlace{-17, 142};
constexpr double levelInset = 5; // from the corner of a piece of equipment

// Where pieces of each type are worn.
struct Slot {
    std::string_view widget;
    int type;
};
// Widget numbers and types differ: the first place takes type 4. The types also index the array of
// eight in showEquipment, where 0 stays unused, so a type above 7 would need a larger array.
constexpr std::array<Slot, 7> slots{{
    {"player_equip_panel/Equipment1_bg", 4},
    {"player_equip_panel/Equipment2_bg", 1},
    {"player_equip_panel/Equipment3_bg", 2},
    {"player_equip_panel/Equipment4_bg", 5},
    {"player_equip_panel/Equipment5_bg", 6},
    {"player_equip_panel/Equipment6_bg", 3},
    {"Background_Icon_01", 7},
}};

// Of the week, and behind them of the month.
constexpr std::array<std::string_view, 4> badgePictures{"Icon-MVP-West-Week-ip.png",
    "Icon-MVP-East-Week-ip.png", "Icon-MVP-West-Month-ip.png", "Icon-MVP-East-Month-ip.png"};
// Titles count from 1, so title 3 is the third picture, the first of the month's.
constexpr int firstOfMonth = 3;

void breathe(Node& node)
{
    constexpr double seconds = 1.8;
    // Swings between 0.87 and 0.85 of full size, 3.6 seconds for a round, until the node goes.
    node.run(act::forever(act::sequence({act::scaleTo(seconds, 0.87), act::scaleTo(seconds, 0.85)})));
}

void showLevel(Widget& icon, int level)
{
    const auto label = std::make_shared<TextLabel>("+" + std::to_string(level),
        TextStyle{.font = "FZCuYuan.TTF", .size = 20, .colour = {255, 255, 255}, .outline = 2});
    // Anchored at its top right corner, the label grows to the left, so longer numbers stay
    // inside. On an icon 80 wide its right edge lies at 75.
    label->setAnchor({1, 1});
    label->setPosition(icon.size().width - levelInset, icon.size().height - levelInset);
    icon.add(label);
}

}

PlayerDetail::PlayerDetail(const Form& ownForm, const Value& argument, SceneManager::Answer roster)
    : PlayerScreen(ownForm.layout, argument, std::move(roster))
    , database(global_data::player_data[player])
    , form(ownForm)
    , evolution(get<Button>("Button_GP"))
{
    players::ownedRole(player);
    wireButtons();
    portrait::showName(get<Node>("player_info_panel"), database);
    auto& picture = get<Image>("JRVplayer_Show");
    portrait::showPicture(picture, player);
    breathe(picture);
    showEvolution();
    showTitles();
    portrait::showStars(root(), myinfo());
    showFragments();
    writePower();
    showEquipment();
    showSkill();
}

Widget& PlayerDetail::root() const
{
    // Relies on the layout's root being the first child. A node added before it would be taken for
    // the root, and the cast doesn't check.
    return static_cast<Widget&>(*children().front());
}

// --- who he is

void PlayerDetail::showTitles()
{
    auto &first = get<Image>(form.firstTitle), &second = get<Image>(form.secondTitle);
    // Both are hidden first because showing also marks a badge as taken in the loop below.
    first.setVisible(false);
    second.setVisible(false);
    for (const int title : getMVPInfo(player)) {
        // A monthly title moves to the second place only when the first is taken. Titles 1 and 3
        // fill both; title 3 alone goes into the first. This counts on weekly titles coming before
        // monthly ones.
        auto& badge = title >= firstOfMonth && first.visible() ? second : first;
        badge.setPicture(badgePictures.at(std::size_t(title) - 1));
        badge.setVisible(true);
    }
}

void PlayerDetail::showEvolution()
{
    const auto card = Global_Config::getIsUpGPPlayer(myinfo());
    // Without a card there is no button. The evolved look is decided by his record alone, so it
    // appears with or without a card; the effect of readiness is only for those not yet evolved.
    evolution.setVisible(bool(card));
    if (myinfo().isEvolved())
        lookEvolved();
    else if (card && card->ready)
        inMiddle(evolution, cFX::createGPPlayer(player, 1));
}

void PlayerDetail::lookEvolved()
{
    // After an evolution on this screen the button may still carry the effect of readiness, which
    // has to go before the new one is added.
    evolution.removeChildren();
    evolution.setPicture("Button-GP-Players-Normal-ip.png");
    inMiddle(evolution, cFX::createGPPlayer(player, 2));
    get<Image>(form.ground).setPicture("Players-Details-New-Background-ip.png");
    const auto light = cFX::createGPPlayerBG();
    light->setPosition(evolvedLightPlace);
    auto& panel = get<Node>(form.light);
    // Emptied first, so that a second call doesn't lay one light over another.
    panel.removeChildren();
    panel.add(light);
}

// --- what he has

void PlayerDetail::writePower()
{
    get<Widget>(form.power).setText(text::number(Global_Config::getPlayerZhanDouLi(player)));
}

void PlayerDetail::showFragments()
{
    // The namespace is needed here, since the plain name would find this method itself.
    players::showFragments(get<Widget>("Player_Information_Good_Opinion_Number_0"),
        get<LoadingBar>("9slice_Favor_Advanced"), myinfo().fragments(), players::fragmentsNeeded(myinfo()));
}

void PlayerDetail::showEquipment()
{
    // Collects which types are worn while the icons are drawn; showHints needs the complete result
    // and so comes last.
    std::array<bool, 8> filled{}; // by type
    for (const auto& [name, type] : slots) {
        auto& icon = get<Widget>(name);
        icon.onTap([this, type = type] {
            openInstead("TeamPlayerChangeEquipment", {{"id", player}, {"type", type}});
        });
        for (const Value& piece : myinfo().equipment()) {
            const Value equipment = piece["equip_template_id"];
            // A worn piece knows only its template; its type comes from the equipment table. Each
            // slot goes through all his pieces and takes those of its own type.
            if (global_data::equip[equipment]["type_id"].integer() != type)
                continue;
            filled.at(std::size_t(type)) = true;
            IconManager::setVisible(icon, true);
            IconManager::loadItem(icon, equipment);
            // A piece at level 0 gets no label.
            if (const int level = piece["level"].integer(); level > 0)
                showLevel(icon, level);
        }
    }
    showHints(filled);
}

// Where nothing is worn: green for a free piece that he can wear, yellow when his level is too low for it.
void PlayerDetail::showHints(const std::array<bool, 8>& filled)
{
    const auto fits = [&](const Value& piece, const Value& row) {
        // Free means that no player wears it. `offersAll` drops the question whether it suits him;
        // his level is left to the loop, where it decides the colour.
        return piece["role_template_id"].number() == 0 && (form.offersAll || players::suits(row, database));
    };
    for (const auto& [name, type] : slots) {
        if (filled.at(std::size_t(type)))
            continue;
        std::string_view hint;
        for (const Value& piece : kept::equipment()) {
            const Value row = global_data::equip[piece["equip_template_id"]];
            if (row["type_id"].integer() != type || !fits(piece, row))
                continue;
            // Green wins in whatever order the pieces come. At level 20, a piece that requires 30
            // sets yellow and one that requires 20 then turns it green; yellow is only set while
            // there is no hint.
            if (myinfo().level() >= row["require"].number())
                hint = "Icon-Unequip-Green-ip.png";
            else if (hint.empty())
                hint = "Icon-Unequip-Yellow-ip.png";
        }
        if (!hint.empty())
            inMiddle(get<Widget>(name), Sprite::create(hint));
    }
}

void PlayerDetail::showSkill()
{
    auto& slot = get<Image>("Icon_Frame_SanGuo1");
    auto& icon = slot.get<Image>("Icon_SanGuo_Skill_Frame/Icon_Skill_Demo");
    auto& general = slot.get<Image>("JRV_Head_Demo");
    const Value worn = skill();
    // The casts give the list a single element type; a mixture of Widget and Image pointers
    // wouldn't compile in this loop.
    for (Widget* const part : {&slot.get<Widget>("Icon_SanGuo_Skill_Frame/Icon_SanGuo_Skill_Frame_Bloom"),
             (Widget*)&icon, (Widget*)&general})
        part->setVisible(bool(worn));
    slot.get<Widget>("Nobody_Background").setVisible(!worn);
    // The point depends on the skills that are still free as well as on his own record.
    slot.get<Widget>("Icon_Prompt_Point").setVisible(players::lacksSkill(myinfo(), players::freeSkills()));
    slot.onTap([this] { openSkill(); });
    if (!worn)
        return;

    slot.setPicture("Icon-SanGuo-Soul-Background-ip.png");
    IconManager::show(icon, IconManager::generalSkill(worn));
    IconManager::show(general, IconManager::generalPortrait(worn));
    // The effect is kept for the skill that the table assigns to this very player; another skill
    // shows just its pictures.
    if (UserTableManager::getPlayerToSkill()[player]["id"].number() == worn.number())
        inMiddle(root(), cFX::createShowSkillFX(), {}, 2);
}

// --- where the buttons lead

void PlayerDetail::wireButtons()
{
    auto& back = get<Widget>("button_close");
    // Shifts the button by half the difference to the layout's width, so that it keeps its
    // distance from the edge of a centred layout. At a visible width of 1336 it moves 100 to the
    // left, at 1136 not at all.
    back.setPosition(back.position() + Vec2{(layoutWidth - stage::visibleSize().width) / 2, 0});
    back.onTap([this] { close(); });
    get<Widget>("Button_Left_Light_Normal").onTap([this] { browse(-1); });
    get<Widget>("Button_Left_Light_Normal_0").onTap([this] { browse(1); });
    evolution.onTap([this] { openEvolution(); });
}

void PlayerDetail::openSkill()
{
    // The order matters: the mode must be unlocked before anything is requested, and the request
    // is sent only when no stage map is kept. If it fails, the skill screen doesn't open.
    if (Global_Config::isModeUnLock(unlock_ids::sanguo, true, true)
        && (SceneManager::getKeepData("SanGuoStageMapRes") || Actions::SanGuoStageMapReq()))
        openInstead("TeamPlayerChangeSkill", {{"id", player}});
}

void PlayerDetail::openEvolution()
{
    const auto card = Global_Config::getIsUpGPPlayer(myinfo());
    if (!card)
        return;
    // The answer may come when this screen is already gone. The weak pointer is tested before
    // `this` is touched.
    const auto evolved = [this, self = weak_from_this()](const Value& role) {
        if (!self.expired())
            GPShow(role);
    };
    SceneManager::openLayer(
        "PlayerGPLayer", {{"id", player}, {"item", card->id}}, evolved, heights::overScreen);
}

// He has been evolved; his record knows it already.
void PlayerDetail::GPShow(const Role& role)
{
    // The roster and the power are brought up to date in any case, the look only if he really is
    // evolved now.
    tellRoster("changed");
    writePower();
    if (!role.isEvolved())
        return;
    lookEvolved();
    showFragments();
    showStarHint();
}

// The roster's order, around in a circle. Nothing happens when the user has no other player.
void PlayerDetail::browse(int step)
{
    const Value roles = kept::roles();
    const int count = int(roles.size());
    const int place = int(lists::placeOf(roles, "role_template_id", player));
    // Stops before a full circle, so he never finds himself again. Players who aren't signed are
    // passed over.
    for (int away = 1; away < count; ++away) {
        // Places count from 1. Adding count * away keeps the left side of % from going negative:
        // with 5 roles, from place 1 one step back gives (0 - 1 + 5) % 5 + 1 = 5.
        const Role other = roles.at(std::size_t((place - 1 + step * away + count * away) % count + 1));
        if (other.isSigned())
            return openInstead(form.name, {{"id", other.id()}});
    }
}

void PlayerDetail::close()
{
    // The roster hears of it before the screen is removed. The tutorial goes on afterwards,
    // through calls that use no member of this object.
    tellRoster("closed");
    removeSelf();
    if (GuideManager::isGuide(mode::add_power) || GuideManager::isSection(mode::gift_finish))
        GuideManager::guideScript();
}

// --- the tutorial

void PlayerDetail::onEnter()
{
    PlayerScreen::onEnter();
    using GuideManager::isSection;
    // At most one branch runs. A section that teaches something here points at its widget or opens
    // its lesson; one that has just ended lets the script go on.
    if (isSection(mode::equip))
        GuideManager::guideMainScene(get<Widget>("Equipment2_bg"));
    else if (isSection(mode::player_skill))
        GuideManager::guideMainScene(get<Widget>("Icon_Frame_SanGuo1"));
    else if (isSection(mode::gift))
        teachTalents();
    else if (isSection(mode::equip_finish) || isSection(mode::skill_end))
        GuideManager::guideScript();
}
