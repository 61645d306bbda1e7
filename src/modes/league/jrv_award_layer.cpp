#include "modes/league/jrv_award_layer.h"

#include <array>
#include <string>

#include "core/text.h"
#include "engine/image.h"
#include "foundation/controls.h"
#include "foundation/data/global_data.h"
#include "foundation/data/table_cells.h"
#include "foundation/icon_manager.h"
#include "foundation/scene_manager.h"
#include "modes/league/stage_map.h"
#include "protocol/actions/matches.h"

namespace {

constexpr std::size_t rewardPlaces = 4;

struct Chest {
    std::string_view group, level, opened, button;
};
constexpr std::array<Chest, 3> chests{{
    {"Award_01", "Label_Fresh", "Icon-Rewards-Chests-Open-Coppery-ip.png", "Button_Award_01"},
    {"Award_02", "Label_Oldbird", "Icon-Rewards-Chests-Open-Silver-ip.png", "Button_Award_02"},
    {"Award_03", "Label_Gaintstar", "Icon-Rewards-Chests-Open-Gold-ip.png", "Button_Award_03"},
}};

const Chest& chestAt(int chest)
{
    return chests[std::size_t(chest)];
}

}

JRVAwardLayer::JRVAwardLayer(const Value& chapter)
    : BasicLayer("Level_Selective_Award.json")
    , mode(chapter["mode"])
    , stage(chapter["stage"])
{
    get<Widget>("Panel_Label/Title_Number").setText(chapter["stars"].text());
    for (int chest = 0; chest < int(chests.size()); ++chest)
        showChest(chest, chapter);
    get<Widget>("Button_Close").onTap(SceneManager::removeCurLayer);
}

void JRVAwardLayer::showChest(int chest, const Value& chapter)
{
    const bool isElite = mode.integer() == int(league::Campaign::elite);
    const double needed = (chest + 1) * chapter["max"].number() / double(chests.size());
    const auto& group = get<Widget>(chestAt(chest).group);
    group.get<Widget>(std::string(chestAt(chest).level) + "/Num_Value").setText(text::format("%d", {needed}));
    group.get<Widget>("Label_Green").setText(text::format("%d", {needed}));
    showRewards(chest, (isElite ? global_data::reward_elite : global_data::reward_jrv)[stage]);

    if (chapter["award"].integer() & 1 << chest)
        return showOpened(chest);
    auto& button = get<Widget>(chestAt(chest).button);
    button.onTap([this, chest, kind = isElite ? "kJRVElite" : "kJRVNormal"] {
        asked().set("mode", mode);
        asked().set("stage", stage);
        Actions::GetStarRewardReq(stage, kind, chest);
    });
    setAvailable(button, chapter["stars"].number() >= needed);
}

// The table has a text for each chest, with the ids or the counts of what is in it.
void JRVAwardLayer::showRewards(int chest, const Value& rewards)
{
    const auto listed = [&](std::string_view column) {
        return global_data::cells(rewards[column].at(std::size_t(chest) + 1));
    };
    const Value things = listed("item"), counts = listed("num");
    for (std::size_t place = 1; place <= rewardPlaces; ++place) {
        auto& icon = get<Widget>(text::format("%s/Equipment-Icon-level-%02d", {chestAt(chest).group, place}));
        const Value thing = things.at(place);
        icon.setVisible(thing.number() > 0);
        if (thing.number() <= 0)
            continue;
        IconManager::loadItem(icon, thing);
        icon.get<Widget>("Account").setText(counts.at(place).text());
    }
}

void JRVAwardLayer::showOpened(int chest)
{
    get<Image>(std::string(chestAt(chest).level) + "/Box").setPicture(chestAt(chest).opened);
    get<Widget>(chestAt(chest).button).setVisible(false);
}

Value JRVAwardLayer::asked()
{
    return SceneManager::lastVisit("jrv_award_layer");
}

void JRVAwardLayer::updateUI(std::string_view event, const Value& data)
{
    const int chest = data["index"].integer();
    if (event == "pve.GetStarRewardRes" && chest >= 0 && chest < int(chests.size()) && asked()["mode"] == mode
        && asked()["stage"] == stage)
        showOpened(chest);
}
