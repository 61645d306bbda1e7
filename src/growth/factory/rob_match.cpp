/*
 * Both ways into a robbery end in playReport, which pushes a match scene with a fixed mode and
 * stage. The report lies in SceneManager's kept data: rob looks for it there after its request,
 * while watch puts it there itself, with the drinks. A report without text brings up an alert and
 * no scene.
 */
#include "growth/factory/rob_match.h"

#include <memory>
#include <string_view>

#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/mylib.h"
#include "match_screens/match_scene.h"
#include "protocol/actions/rivals.h"

namespace {

constexpr std::string_view keptReport = "user_define_pvp_battle_report", keptDrinks = "pvp_battle_value";
constexpr int stage = 8001;

// Over the factory, which goes when the user comes back to a new one.
void playReport()
{
    SceneManager::pushScene(
        std::make_shared<MatchScene>(Value{{"match", int(court::MATCH_MODE::Challenge)}, {"stage", stage}}));
}

bool isSound(const Value& report)
{
    if (report.text().empty())
        mylib::showAlert("战报错误");
    return !report.text().empty();
}

}

void factory::rob(const Value& userId)
{
    // The order matters: before the request has succeeded, the kept report may still be that of an
    // earlier match.
    if (Actions::ChallengeTargetReq(userId) && isSound(SceneManager::getKeepData(keptReport)))
        playReport();
}

void factory::watch(const Value& past)
{
    if (!isSound(past["battle_report"]))
        return;
    SceneManager::keepData(keptReport, past["battle_report"]);
    SceneManager::keepData(keptDrinks, past["energy_bottle_num"]);
    playReport();
}
