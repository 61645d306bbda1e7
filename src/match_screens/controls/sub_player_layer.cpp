/*
 * Fills the layout with one team's players, once, in the constructor; what is shown isn't
 * refreshed while the layer is open. Each player goes to the panel of his position, and closing
 * hands the tutorial's steps to PausingLayer.
 */
#include "match_screens/controls/sub_player_layer.h"

#include <array>
#include <string_view>

#include "core/text.h"
#include "match_screens/controls/stamina.h"
#include "match_screens/player_card.h"
#include "tutorial/guide_manager.h"

namespace {

// The layout numbers its panels against the order of positions, C in "Panel_5" and PG in
// "Panel_1", and names the grades unevenly, so both names are listed.
struct Place {
    std::string_view panel, grade;
};
// By position: C, PF, SF, SG, PG.
constexpr std::array<Place, 5> places{{{"Panel_5", "Character_1"}, {"Panel_4", "Character"},
    {"Panel_3", "Character_0"}, {"Panel_2", "Character"}, {"Panel_1", "Character"}}};

constexpr double lightBelow = 3;

}

SubPlayerLayer::SubPlayerLayer(court::Match& ownMatch, int team)
    : PausingLayer(ownMatch, "Battle_JRV_Player_Dec.json")
{
    get<Widget>("Title_My").setVisible(team == match.userTeam);
    get<Widget>("Title_En").setVisible(team != match.userTeam);
    for (const court::Player* player : match.team(team).team_players)
        showPlayer(*player);
    get<Widget>("Close").onTap([this] { close({9, 10, "sceneGame.playerButton2"}); });
}

void SubPlayerLayer::showPlayer(const court::Player& player)
{
    // His position picks the panel, not his turn in the list, so two players of one position would
    // share a panel.
    const Place& place = places.at(std::size_t(player.position_id));
    auto& panel = get<Widget>("PVP-mainteam").get<Widget>(place.panel);
    panel.setVisible(player.isReal());
    if (!player.isReal())
        return;
    showPlayerCard(panel, player);
    BasicLayer::replaceRankSpriteWithIndex(
        panel.get<Widget>(place.grade), player.property["rank_id"].integer());
    panel.get<Widget>("Zhanli_Value").setText(text::number(player.power));

    auto& power = panel.get<Widget>("power");
    // The light is put into "TX" first, because showStamina() may change its clip at once.
    showStamina(power, *inMiddle(power.get<Widget>("TX"), staminaLight(), {0, -lightBelow}), player);
}

void SubPlayerLayer::onEnter()
{
    PausingLayer::onEnter();
    if (isTaught)
        GuideManager::removeGuide();
}
