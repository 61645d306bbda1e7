/*
 * Draws one player's fragment count, introduction and fragment sources once, in the constructor.
 * Later events are only passed on to renewal::outdateCovered().
 */
#include "players/stars/team_player_upgrade_add_friendly_layer.h"

#include "engine/widgets/bars.h"
#include "foundation/scenes/renewal.h"
#include "foundation/user/kept.h"
#include "foundation/user/role.h"
#include "players/red_points.h"
#include "players/stars/fragment_sources.h"
#include "players/stars/introduction.h"

namespace {

constexpr players::SourceStyle sourceStyle{.match = "Panel_Text",
    .lock = "JRV_Player_Update_Good_Opinion_Lock.json",
    .found = "该碎片在",
    .room = {190, 100},
    .cutsMotto = true};

}

TeamPlayerUpgradeAddFriendlyLayer::TeamPlayerUpgradeAddFriendlyLayer(const Value& argument)
    : BasicLayer("JRV_Player_Update_Good_Opinion_1136x640.json")
{
    const Value player = argument["id"];
    const Role role = kept::role(player);
    // An argument without "untold" counts as told, so openers need not mention it. When it is
    // true, both the number held and the number needed are given as 0, whatever the record says.
    const bool isTold = !argument["untold"].truth();
    players::showFragments(get<Widget>("Text_Opinion_Number"), get<LoadingBar>("ProgressBar_Opinion"),
        isTold ? role.fragments() : 0, isTold ? players::fragmentsNeeded(role) : Value(0));
    players::introduce(*this, player, role.stars());
    players::listSources(get<ScrollView>("ScrollView"), player, sourceStyle);
    get<Widget>("Button_Close").onTap([this] { removeSelf(); });
}

void TeamPlayerUpgradeAddFriendlyLayer::updateUI(std::string_view event, const Value&)
{
    renewal::outdateCovered(*this, event);
}
