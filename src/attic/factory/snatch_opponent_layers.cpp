/*
 * Two screens that lead to a robbery. The first shows the price of a search, sends the requests
 * and closes itself. The second shows up to three opponents for ten seconds; tapping one opens the
 * team setting, which is handed the robbery as a callback.
 */
#include "attic/factory/snatch_opponent_layers.h"

#include <array>
#include <string>

#include "core/text.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/controls.h"
#include "growth/factory/factory_rules.h"
#include "growth/factory/rob_match.h"
#include "lineup/team_setting_layer.h"
#include "protocol/actions/rivals.h"

namespace {

constexpr int timeToChoose = 10; // seconds
constexpr std::array<std::string_view, 3> numbers{"01", "02", "03"};

}

SnatchOpponentSearchLayer::SnatchOpponentSearchLayer()
    : BasicLayer("snatch_opponent_search.json")
{
    showAnew();
    get<Widget>("Equipment_Button_Close").onTap([this] { removeSelf(); });
    get<Widget>("Button_Gold_Search").onTap([this] { search(); });
}

bool SnatchOpponentSearchLayer::showAnew()
{
    get<Widget>("AtlasLabel_gold_num").setText(factory::searchPrice());
    return true;
}

// Whoever is found, the screen below hears of it.
void SnatchOpponentSearchLayer::search()
{
    // Both requests go out before the layer removes itself, since nothing of it should be used
    // after that.
    Actions::SearchPanelReq();
    Actions::SearchTargetReq();
    removeSelf();
}

SnatchOpponentChooseLayer::SnatchOpponentChooseLayer(const Value& opponents)
    : BasicLayer("snatch_opponent_choose.json")
    , secondsLeft(timeToChoose)
{
    get<Widget>("Opponent_Choose_Second_Number").setText(std::to_string(secondsLeft));
    // Without a kept reply the price stays as the layout has it.
    if (const Value panel = SceneManager::getKeepData("SearchPanelRes"))
        get<Widget>("AtlasLabel_zuanshi_num").setText(text::format("%d", {panel["search_consume"].number()}));
    for (std::size_t n = 0; n < numbers.size(); ++n) {
        // The list counts from 1 and the panels from 0, so panel "01" takes entry 1. With fewer
        // than three opponents the remaining panels get an empty value.
        const Value entry = opponents.at(n + 1);
        showOpponent(get<Widget>("Panel_userinfo_" + std::string(numbers[n])), std::string(numbers[n]),
            entry.has("user_info") ? entry["user_info"] : entry);
    }
    get<Widget>("Equipment-Button-Close").onTap([this] { removeSelf(); });
    every(1, [this](const Tick&) { countDown(); });
}

void SnatchOpponentChooseLayer::showOpponent(Widget& panel, const std::string& number, const Value& opponent)
{
    auto& challenge = panel.get<Widget>("Button_Challenge_" + number);
    // Set before the early return, so that the button of an empty panel can't be tapped.
    setAvailable(challenge, bool(opponent));
    if (!opponent)
        return;                                               // the layout says that nobody is there
    const std::string level = number == "02" ? "01" : number; // the second panel has the name of the first
    panel.get<Widget>("Label_userlevel_" + level).setText(text::format("%d", {opponent["level"].number()}));
    panel.get<Widget>("Label_username_" + number).setText(opponent["user_name"].text());
    panel.get<Widget>("Label_salary_" + number)
        .setText(text::format("战力 : %d", {opponent["fighting_capacity"].number()}));
    // The id is captured by value because the tap comes long after opponent has gone out of scope.
    challenge.onTap([id = opponent["user_id"]] { ChallengeBegin(id); });
}

void SnatchOpponentChooseLayer::ChallengeBegin(const Value& userId)
{
    TeamSettingLayer::open([userId] { factory::rob(userId); });
}

void SnatchOpponentChooseLayer::countDown()
{
    // The constructor shows 10, the first tick 9, and the tenth shows 0 and closes the screen.
    --secondsLeft;
    get<Widget>("Opponent_Choose_Second_Number").setText(std::to_string(secondsLeft));
    if (secondsLeft == 0)
        removeSelf();
}
