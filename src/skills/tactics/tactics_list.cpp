/*
 * Fills up to twelve prepared buttons with the tactics that aren't for beginners, in the order of
 * their ids, and locks those that the club doesn't own. The constructor asks for missing records
 * first, then gives each id the next button by its name. The pairs stay in `all`, through which
 * the owner of the list reaches the buttons later.
 */
#include "skills/tactics/tactics_list.h"

#include <algorithm>

#include "core/text.h"
#include "foundation/data/global_data.h"
#include "foundation/data/tactic_rules.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/user/kept.h"
#include "lineup/looks.h"
#include "protocol/actions/items.h"
#include "protocol/actions/team.h"
#include "protocol/actions/user.h"
#include "skills/tactics/tactics_records.h"

namespace {

constexpr std::size_t perRow = 6, places = 12;
constexpr std::string_view background = "Interface-Background-ip.png";

std::vector<int> trainableTactics()
{
    std::vector<int> ids;
    for (const auto& [id, row] : global_data::all_tactics.fields())
        if (!tactic_rules::isBeginners(Value(id)))
            ids.push_back(row["ID"].integer());
    std::ranges::sort(ids);
    // The sort comes before the cut, so the lowest ids stay. The minimum keeps a shorter list from
    // being filled up with zeros.
    ids.resize(std::min(ids.size(), places));
    return ids;
}

// The town has asked for all this already; who comes by another way hasn't.
void askForMissing()
{
    // The chain stops at the first request that fails, and the later ones aren't sent.
    if (!kept::tactics() && Actions::RoleInfoReq() && Actions::ItemInfoReq() && Actions::TeamInfoReq()
        && Actions::TacticsInfoReq())
        Actions::ServerTimeReq();
}

std::string buttonName(std::size_t place)
{
    // Places 0 to 5 give Tactic_Button_1 to Tactic_Button_6, places 6 to 11 give Tactic_Button_01
    // to Tactic_Button_06.
    return text::format(
        place < perRow ? "Tactic_Button_%d" : "Tactic_Button_0%d", {double(place % perRow) + 1});
}

}

TacticsList::TacticsList(const std::function<void(int tactic)>& choose)
    : BasicLayer("Tactics_Information.json")
{
    askForMissing();
    get<Image>("Image_33").setPicture(background);
    get<Widget>("Tactics_Button/Equipment_Button_Close").onTap([] {
        SceneManager::tranforScene(scene_mode::main);
    });
    const auto& icons = get<Node>("All_Tactics_Skills_icons");
    for (const int tactic : trainableTactics()) {
        // The size before the push is the number of buttons used so far, and so the place of this
        // one.
        auto& button = icons.get<Widget>(buttonName(all.size()));
        all.push_back({tactic, &button});
        lineup::showTactic(
            button.get<Image>("Icon-Skill-1"), button.get<Widget>("All_Tactics_Skills_Name_Text_02"), tactic);
        const bool isOwned = bool(skills::tactic(tactic));
        button.get<Widget>("Icon_Tactic_Lock_01").setVisible(!isOwned);
        button.setTouchable(isOwned);
        if (isOwned)
            button.onTap([choose, tactic] { choose(tactic); });
    }
}
