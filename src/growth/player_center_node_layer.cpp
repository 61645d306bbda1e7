/*
 * Fills a clone of the card layout with one player's record and keeps it fit for being bound
 * again. bind() stores the record and the player's row first, and the show methods then read these
 * two members instead of taking arguments. Whether he is signed decides most of the looks: the
 * grey parts, the energy bar and the effects. The effects and the evolution badge are held between
 * two bindings, so each binding has to settle what is left of the last one. redPointUpdate() and
 * showUp() also work alone, when only the prompts or the lineup have changed.
 */
#include "growth/player_center_node_layer.h"

#include <array>
#include <string>

#include "core/text.h"
#include "engine/pictures/program.h"
#include "engine/sprites/sprite.h"
#include "foundation/device/shader.h"
#include "foundation/effects/effects.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/icons/star_row.h"
#include "foundation/screens/basic_layer.h"
#include "foundation/screens/mylib.h"
#include "foundation/user/roster.h"
#include "lineup/looks.h"
#include "lineup/team_record.h"

namespace {

// What is grey while the user has only fragments of a player.
constexpr std::array<std::string_view, 4> greyParts{
    "JRV_Head_Demo", "Players_Avatar_Background", "Image_23", "Image_player_rank"};
constexpr std::array<std::string_view, 4> energyParts{
    "Text_Stamina", "ProgressBar_33", "AtlasLabel_progressbar_num_youhao_0", "Image_22"};
constexpr std::array<std::string_view, 4> fragmentParts{"Text_Friendly", "ProgressBar_background_purple",
    "ProgressBar_youhao", "AtlasLabel_progressbar_num_youhao"};

constexpr Vec2 onStagePlace{20, 179}, evolutionPlace{61, 112};
constexpr double evolutionScale = 0.65;
// Above the card, which lies at -1, and above the training effect at 0.
constexpr int recruitableOrder = 100;

// 30 of 120 give 25. A need of 0 gives 0 instead of a division by zero; there is no upper limit,
// so 150 of 120 give 125.
double percent(double held, double needed)
{
    return needed > 0 ? held * 100 / needed : 0;
}

}

// The portrait references point into the clone, so `card` has to be declared before them and is
// never exchanged.
PlayerCenterNodeLayer::PlayerCenterNodeLayer()
    : card(mylib::getNodeWidgetPlayerCenter()->clone())
    , portrait(card->get<Image>("JRV_Head_Demo"))
    , portraitFrame(card->get<Image>("Players_Avatar_Background"))
    , onStage(make<Image>("Text-Red-On-Stage-ip.png"))
{
    setAnchor({0, 0});
    setSize(card->size());
    card->setAnchor({0, 0});
    card->setPosition({});
    // Below zero, so that what this node gets at 0 is drawn over the card.
    add(card, -1);
    onStage.setPosition(onStagePlace);
    showUp(0);
}

// The order counts: everything after the first two lines reads `player` or `row`, and restore()
// has to put the fragment widgets back before showFragments() fills them. showUp() isn't called,
// so the last player's lineup mark stays until the screen sets it.
void PlayerCenterNodeLayer::bind(const Role& role, const players::FreeSkills& free)
{
    player = role;
    row = role.card();
    setTag(role.id());
    restore();
    redPointUpdate(free);
    showPlayer();
    showFragments();
    showEnergy();
    showStars();
    showEffects();
    showEvolution();
}

bool PlayerCenterNodeLayer::isOwned() const
{
    return player.isSigned();
}

double PlayerCenterNodeLayer::fragments() const
{
    return player.fragments();
}

double PlayerCenterNodeLayer::fragmentsNeeded() const
{
    return players::fragmentsNeeded(player).number();
}

// A player can stand under two tabs: with pos_1 at 2 and pos_2 at 3, he is right for 0, 2 and 3.
bool PlayerCenterNodeLayer::isPosRight(int position) const
{
    return position == 0 || row["pos_1"].number() == position || row["pos_2"].number() == position;
}

// With five starters, place 5 is still red and 6 is green; 0 only hides the mark and leaves its
// picture alone.
void PlayerCenterNodeLayer::showUp(std::size_t place)
{
    onStage.setVisible(place > 0);
    if (place > 0)
        onStage.setPicture(
            place > lineup::starters ? "Text-Green-On-Stage-ip.png" : "Text-Red-On-Stage-ip.png");
}

// One reason of the three is enough for the point. Only the lack of a skill depends on `free`; the
// other two go by the record alone.
void PlayerCenterNodeLayer::redPointUpdate(const players::FreeSkills& free)
{
    card->get<Widget>("Icon_Prompt_Point_1")
        .setVisible(players::lacksSkill(player, free) || players::canRaiseTalent(player)
            || players::canGainStar(player));
}

// The screens on which players drink show something else in the place of the fragments.
void PlayerCenterNodeLayer::restore()
{
    // The number and the filling of the bar aren't reset here, since showFragments() sets both.
    for (const std::string_view part : fragmentParts)
        card->get<Widget>(part).setVisible(true);
    card->get<Widget>("Text_Friendly").setText("碎片");
    card->get<LoadingBar>("ProgressBar_youhao").setPicture("9slice-Favor-Advanced-ip.png");
}

void PlayerCenterNodeLayer::showPlayer()
{
    card->get<Widget>("Label_player_name").setText(IconManager::getItemName(player["role_template_id"]));
    card->get<Widget>("AtlasLabel_player_level").setText(text::number(player["level"].number(1)));
    auto& rank = card->get<Widget>("Image_player_rank");
    BasicLayer::replaceRankSpriteWithIndex(rank, row["rank_id"].integer());
    rank.setVisible(bool(row)); // of a player whom the tables lack nobody knows it
    lineup::showPortrait(portrait, portraitFrame, player);
    // The null program takes the grey off again, which the card may still wear from an unsigned
    // player.
    for (const std::string_view part : greyParts)
        card->get<Widget>(part).setProgram(isOwned() ? nullptr : programs::get(cShader::gray));

    const auto* const tier = IconManager::getPlayerBorder(player.id(), player);
    card->get<Image>("Players_Outside").setPicture(tier->bicon);
    auto& title = card->get<TextLabel>("Label_player_name_Level");
    title.setColour(tier->color);
    title.setText(tier->p.empty() ? " " : tier->p);
}

void PlayerCenterNodeLayer::showFragments()
{
    // An empty need becomes 0 for an unsigned player but is passed on empty for a signed one, so
    // the two cases stay distinct.
    const Value needed = players::fragmentsNeeded(player);
    players::showFragments(card->get<Widget>("AtlasLabel_progressbar_num_youhao"),
        card->get<LoadingBar>("ProgressBar_youhao"), fragments(), isOwned() || needed ? needed : Value(0));
}

void PlayerCenterNodeLayer::showEnergy()
{
    const double energy = player.energy(), full = Global_Config::player_total_tili();
    for (const std::string_view part : energyParts)
        card->get<Widget>(part).setVisible(isOwned());
    // Filled even while the parts are hidden. An energy of 45 out of 120 gives 37.5 percent and
    // the text 45/120.
    card->get<LoadingBar>("ProgressBar_33").setPercent(percent(energy, full));
    card->get<Widget>("AtlasLabel_progressbar_num_youhao_0").setText(text::format("%d/%d", {energy, full}));
}

void PlayerCenterNodeLayer::showStars()
{
    star_row::show(*card, player.stars(), star_row::inLineups);
}

void PlayerCenterNodeLayer::showEffects()
{
    // Compares what is due with what is running and acts only on a difference, so that an effect
    // which is still due isn't started afresh by another binding.
    const auto keep = [this](EffectPtr& effect, bool due, const auto& create, int z) {
        if (due && !effect)
            effect = inMiddle(*this, create(), {}, z);
        else if (!due && effect) {
            // Both steps are needed: with the pointer left set, the effect would pass for a
            // running one and never be created again.
            effect->removeSelf();
            effect = nullptr;
        }
    };
    keep(training, Global_Config::isTraining(player), cFX::createPlayerTrain, 0);
    // Reaching the need is enough: 30 of 30 fragments start the effect, 29 don't. A signed player
    // never has it.
    keep(recruitable, !isOwned() && fragments() >= fragmentsNeeded(), cFX::createRecruitableEffect,
        recruitableOrder);
}

// A badge for those who have a peak season of their own: whether they can be evolved to it, or have been.
void PlayerCenterNodeLayer::showEvolution()
{
    // Unlike the effects, the badge is always built anew, because its picture, its grey and its
    // glow all depend on the record.
    if (evolution)
        evolution->removeSelf();
    evolution = nullptr;
    const auto item = Global_Config::getIsUpGPPlayer(player);
    if (!item)
        return;
    // There are four looks: the finished mark for the evolved, a grey badge for the unsigned, a
    // glowing one when the item is ready, and otherwise the plain badge.
    const bool evolved = isOwned() && player.isEvolved();
    if (evolved)
        evolution = lineup::evolvedMark(evolutionScale);
    else if (const auto badge = Sprite::create("Button-GP-Players-Nonactivated-ip.png")) {
        badge->setScale(evolutionScale);
        if (!isOwned())
            badge->setProgram(programs::get(cShader::gray));
        else if (item->ready)
            inMiddle(*badge, cFX::createGPPlayer({}, 1));
        evolution = badge;
    }
    if (evolution)
        evolution->setPosition(evolutionPlace);
    add(evolution);
}
