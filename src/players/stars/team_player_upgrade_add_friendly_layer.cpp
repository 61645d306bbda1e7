#include "players/stars/team_player_upgrade_add_friendly_layer.h"

#include "engine/bars.h"
#include "foundation/kept.h"
#include "foundation/role.h"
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
    players::showFragments(get<Widget>("Text_Opinion_Number"), get<LoadingBar>("ProgressBar_Opinion"),
        argument["held"].number(), argument["needed"]);
    players::introduce(*this, player, Role(kept::role(player)).stars());
    players::listSources(get<ScrollView>("ScrollView"), player, sourceStyle);
    get<Widget>("Button_Close").onTap([this] { removeSelf(); });
}
