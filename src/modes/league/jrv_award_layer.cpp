/*
 * Fills a layer with three chests for one chapter, each with the stars it needs, its rewards and a
 * button that asks the server for it. The constructor takes the chapter and the claimed chests
 * from a fresh StageMap and draws each chest once. A tap notes the chapter in the kept visit
 * before the request goes out, and updateUI opens the chest only if the answer comes while that
 * same chapter is shown. Chests are numbered from 0 here, in the request and in the answer.
 */
#include "modes/league/jrv_award_layer.h"

#include <array>
#include <string>

#include "core/text.h"
#include "engine/widgets/image.h"
#include "foundation/data/global_data.h"
#include "foundation/data/table_cells.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/controls.h"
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
    const auto campaign = league::Campaign(mode.integer());
    const league::StageMap map;
    const league::Chapter told = map.chapter(campaign, stage.integer());
    // A bit for each chest: 5 means that the first and the third are claimed.
    const int open = map.claimedChests(campaign, stage.integer());
    get<Widget>("Panel_Label/Title_Number").setText(text::number(told.stars()));
    for (int chest = 0; chest < int(chests.size()); ++chest)
        showChest(chest, told, open & 1 << chest);
    get<Widget>("Button_Close").onTap(SceneManager::removeCurLayer);
}

void JRVAwardLayer::showChest(int chest, const league::Chapter& told, bool isOpen)
{
    const bool isElite = mode.integer() == int(league::Campaign::elite);
    // With 8 stages the chests need 8, 16 and 24 stars, the same steps that Chapter::reachedChests
    // counts.
    const int needed = (chest + 1) * int(told.stages.size());
    const auto& group = get<Widget>(chestAt(chest).group);
    group.get<Widget>(std::string(chestAt(chest).level) + "/Num_Value").setText(text::format("%d", {needed}));
    group.get<Widget>("Label_Green").setText(text::format("%d", {needed}));
    showRewards(chest, (isElite ? global_data::reward_elite : global_data::reward_jrv)[stage]);

    // A claimed chest gets no tap handler, and its button is hidden.
    if (isOpen)
        return showOpened(chest);
    auto& button = get<Widget>(chestAt(chest).button);
    button.onTap([this, chest, kind = isElite ? "kJRVElite" : "kJRVNormal"] {
        // These writes go through a temporary, and count because asked() gives the kept visit
        // itself rather than a copy.
        asked().set("mode", mode);
        asked().set("stage", stage);
        Actions::GetStarRewardReq(stage, kind, chest);
    });
    setAvailable(button, told.stars() >= needed);
}

// The table has a text for each chest, with the ids or the counts of what is in it.
void JRVAwardLayer::showRewards(int chest, const Value& rewards)
{
    const auto listed = [&](std::string_view column) {
        // Lists count from 1, so chest 0 reads the first text of the column.
        return global_data::cells(rewards[column].at(std::size_t(chest) + 1));
    };
    const Value things = listed("item"), counts = listed("num");
    for (std::size_t place = 1; place <= rewardPlaces; ++place) {
        auto& icon = get<Widget>(text::format("%s/Equipment-Icon-level-%02d", {chestAt(chest).group, place}));
        const Value thing = things.at(place);
        icon.setVisible(thing.number() > 0);
        // Without an item the icon is hidden and its count left alone.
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
    // The range is tested first, since the number indexes the table of chests.
    if (event == "pve.GetStarRewardRes" && chest >= 0 && chest < int(chests.size()) && asked()["mode"] == mode
        && asked()["stage"] == stage)
        showOpened(chest);
}
