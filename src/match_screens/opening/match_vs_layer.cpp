/*
 * Draws each starter's card and both team plates into picture files, then starts the versus effect
 * and, a little later, its sound. The constructor does the drawing itself and only then sets the
 * timers, so the effect finds the pictures of this match and not those of an earlier one. Slots
 * and teams count from 0 on the court but from 1 in the file names.
 */
#include "match_screens/opening/match_vs_layer.h"

#include <array>
#include <cmath>
#include <memory>
#include <string>
#include <string_view>
#include <utility>

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/pictures/texture.h"
#include "engine/texts/label.h"
#include "engine/widgets/image.h"
#include "foundation/device/game_config.h"
#include "foundation/device/native.h"
#include "foundation/effects/effects.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/settings/sound_manager.h"
#include "foundation/user/user_data.h"
#include "match_screens/player_card.h"

namespace {

constexpr int darkness = 220;
constexpr double untilShow = 0.1, untilSound = 0.6; // seconds
constexpr double powerAbove = 100, powerFont = 30;  // points

constexpr std::array<std::string_view, 2> plates{"Team_Name_Left.json", "Team_Name_Right.json"};

std::shared_ptr<Widget> cardOf(const court::Player& player, std::string_view position)
{
    const std::shared_ptr<Widget> card = layouts::get("Battle_Ready.json");
    if (!player.isReal()) { // an empty card: the file may still hold somebody of an earlier match
        card->removeChildren();
        return card;
    }
    BasicLayer::replaceRankSpriteWithIndex(card->get<Widget>("Character"), player.rank_id);
    card->get<Widget>("PG_Text").setText(position);
    showPlayerCard(*card, player);
    return card;
}

std::shared_ptr<Widget> plateOf(const court::Match& match, int team)
{
    // The team's number picks both the plate and the name in the report, so it must be 0 for the
    // left side or 1 for the right.
    const auto place = std::size_t(team);
    const std::shared_ptr<Widget> plate = layouts::get(plates.at(place));
    plate->get<Image>("Logo").setPicture(cUserData::clubLogo(match.team(team).club(), true), From::file);
    plate->get<Widget>("Name").setText(match.report().teamNames.at(place).text());
    return plate;
}

// The effect puts its cards and plates together from these files.
void drawTeam(const court::Match& match, int team)
{
    for (int slot = 0; slot < game_config::NUM_PLAYERS; ++slot) {
        const auto card
            = cardOf(match.team(team).at(slot), game_config::ALL_POSITION.at(std::size_t(slot)).chinese);
        // Team 0's first starter goes to tmp_img_vs_11.png, and team 1's fifth to
        // tmp_img_vs_25.png.
        IconManager::savePng(*card, text::format("tmp/tmp_img_vs_%d%d.png", {team + 1, slot + 1}));
    }
    IconManager::savePng(*plateOf(match, team), text::format("tmp/tmp_img_team_%d.png", {team + 1}));
}

// Starters count in full and substitutes by half, each half rounded down by itself: substitutes of
// 101 and 103 add 50 + 51 = 101, not 102.
double powerOf(const court::Team& team)
{
    double power = 0;
    for (const court::Player* player : team.team_players)
        power += player->power;
    for (const court::Player* player : team.team_subs_players)
        power += std::floor(player->power / 2);
    return power;
}

}

MatchVsLayer::MatchVsLayer(const court::Match& match, Ended ended)
    : ShowLayer(darkness, std::move(ended))
{
    textures::load("VS.png"); // so that the show begins without a stop
    for (const int team : {0, 1})
        drawTeam(match, team);
    // Written out now and captured as text, so that the timer's function needn't hold on to the
    // match, which is here only by reference.
    const std::string powers = text::format("%d - %d ", {powerOf(match.team(0)), powerOf(match.team(1))});
    after(untilShow, [this, powers](const Tick&) {
        play([](Node& stand) { return inMiddle(stand, cFX::createVSEffect()); });
        if (cTools::isDebugVersion() || cUserData::isOnTestServer()) // for those who balance the game
            make<Label>(powers, TextStyle{.size = powerFont}).setPosition(size().width / 2, powerAbove);
    });
    after(untilSound, [](const Tick&) { soundManager::playSound_VS(); });
}
