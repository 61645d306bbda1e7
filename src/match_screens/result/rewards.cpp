/*
 * Fills the reward widgets of the result pages. showSettlement() tells what the server has given,
 * showRobbed() the drinks and showSnatched() the piece taken from another user; all three put up
 * their icons through showReward(). queueNewThings() draws nothing: it compares the merged items
 * with a table and hands the guides that are still to be shown to NewGuideManager.
 */
#include "match_screens/result/rewards.h"

#include <algorithm>
#include <string>

#include "core/text.h"
#include "engine/widgets/text_label.h"
#include "foundation/data/global_data.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/kept.h"
#include "foundation/user/lists.h"
#include "tutorial/new_guide_manager.h"

namespace {

using court::MATCH_MODE;

constexpr std::size_t iconsOnPage = 5;

// One record for each thing.
Value itemsOf(const Value& settlement)
{
    return lists::merged(settlement["item_tempalte_id_vec"]);
}

void showReward(Widget& icon, const Value& id, double amount)
{
    IconManager::setVisible(icon, true);
    IconManager::loadItem(icon, id);
    auto& count = icon.get<Widget>("Account");
    count.setVisible(true);
    count.setText(text::number(amount));
    tips_layer::explainWhileHeld(icon, id);
}

std::string gain(const Value& amount)
{
    return text::format("+%d", {amount.number()});
}

// --- what is explained once

bool isOfClass(const Value& item, std::string_view name)
{
    return global_data::item[item]["CLASS"].text() == name;
}

// In the mode in which it is first won.
struct NewThing {
    // The number that NewGuideManager knows the guide by; it is both checked and queued with it.
    int guide;
    MATCH_MODE mode;
    // A plain function pointer, which lambdas without captures turn into, so the table can be
    // constexpr.
    bool (*fits)(const Value& id);
    // Asked only about an item that fits. An entry that leaves it out accepts whatever count there
    // is.
    bool (*isUseful)(const Value& id, double count) = [](const Value&, double) { return true; };
};
// The order matters: guides are queued as they stand here.
constexpr NewThing newThings[]{
    {10001, MATCH_MODE::JRV, [](const Value& id) { return isOfClass(id, "训练书"); },
        NewGuideManager::canTrain},
    {10002, MATCH_MODE::SANGUO, [](const Value& id) { return isOfClass(id, "三国武将魂"); }},
    {10003, MATCH_MODE::JRV, [](const Value& id) { return bool(global_data::equip[id]); }},
    {10004, MATCH_MODE::JRV, [](const Value& id) { return bool(global_data::player_data[id]); },
        [](const Value& id, double) { return NewGuideManager::canGuidePlayer(id); }},
};

}

void showSettlement(const Node& page, const MatchOutcome& match)
{
    const Value& given = match.settlement;
    page.get<Widget>("Level_Value").setText(std::to_string(kept::userLevel()));
    page.get<Widget>("EXP_Value").setText(gain(given["award_user_exp"]));
    // Money is written even when none was given, unlike the prestige below, whose text is then
    // left as it was.
    page.get<Widget>("Gold_Value").setText(given.has("award_money") ? gain(given["award_money"]) : "0");
    page.get<Widget>("Weiwang").setVisible(match.mode == MATCH_MODE::SANGUO);
    if (given.has("award_prestige"))
        page.get<Widget>("Weiwang_Value").setText(gain(given["award_prestige"]));

    const Value items = itemsOf(given);
    // Records and icon widgets are both counted from 1. Of seven items the first five are shown;
    // with two, the icons from the third on aren't touched.
    for (std::size_t n = 1; n <= std::min(items.size(), iconsOnPage); ++n)
        showReward(page.get<Widget>(text::format("Items_%02d/Equipment_Icon", {n})),
            items.at(n)["item_template_id"], items.at(n)["item_count"].number());
}

void showRobbed(const Node& page, const MatchOutcome& match)
{
    // The first team is the one that robs, so a user whose team is the second has defended
    // himself.
    const bool hasDefended = !match.isUsers(0);
    // A defender is shown no drinks, even if the match carries some.
    const Value drinks = hasDefended ? Value() : match.loot;
    page.get<Widget>("Panel_Defended").setVisible(hasDefended);
    page.get<Widget>("Equipment_Icon").setVisible(!hasDefended);
    page.get<Widget>("Panel_Secceed").setVisible(!drinks.isNone());
    if (drinks.isNone())
        return;
    const Value drink = global_data::material[1]["item"];
    showReward(page.get<Widget>("Equipment_Icon"), drink, drinks.number());
    page.get<Widget>("Report_Succeed_Value").setText(global_data::item[drink]["NAME"].text() + "x");
    page.get<Widget>("Report_Succeed_Value_Num").setText(drinks.text());
}

void showSnatched(const Node& page, const Value& items)
{
    // The first item listed in god_component is taken for the piece, and others in the list are
    // passed over. An empty list counts as a failed snatch.
    const auto piece = std::find_if(items.begin(), items.end(),
        [](const Value& item) { return bool(global_data::god_component[item["res_id"]]); });
    const bool isWon = piece != items.end();
    page.get<Widget>("Equipment_Icon").setVisible(isWon);
    page.get<Widget>("Panel_Secceed").setVisible(isWon);
    page.get<Widget>("Panel_Failed").setVisible(!isWon);
    if (!isWon)
        return;
    const Value won = *piece, row = global_data::god_component[won["res_id"]];
    // Kept only after a win; a failed snatch has returned above and leaves the key alone.
    SceneManager::keepData("equip_god_item", won); // for the screen of the snatch
    showReward(page.get<Widget>("Equipment_Icon"), won["res_id"], won["res_val"].number());
    auto& name = page.get<TextLabel>("Report_Succeed_Value");
    name.setText(row["name"].text());
    IconManager::colourName(name, IconManager::god_equip_font_color(row["quality"].integer()));
}

void queueNewThings(const MatchOutcome& match)
{
    const Value items = itemsOf(match.settlement);
    for (const NewThing& thing : newThings) {
        // Only the first item that fits is looked at, and its usefulness decides for the whole
        // entry.
        const auto won = std::find_if(items.begin(), items.end(),
            [&](const Value& item) { return thing.fits(item["item_template_id"]); });
        // Past this check won points to an item and may be read.
        if (thing.mode != match.mode || won == items.end() || NewGuideManager::isFinish(thing.guide))
            continue;
        const Value item = *won, id = item["item_template_id"];
        // A JRV match that brings equipment and a player queues 10003 and then 10004, if neither
        // guide is finished and the player passes canGuidePlayer(). The id goes along, so that the
        // guide knows which thing it is about.
        if (thing.isUseful(id, item["item_count"].number()))
            NewGuideManager::newGuideId().push_back({thing.guide, id});
    }
}
