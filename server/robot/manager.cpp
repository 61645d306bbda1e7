#include "server/robot/manager.h"

#include <algorithm>
#include <utility>

#include "core/codecs.h"
#include "match/simulation/report_text.h"
#include "match/simulation/simulation.h"
#include "server/handlers.h"
#include "server/tables.h"

namespace server {

namespace {

constexpr int minutesPerMatch = 3;
constexpr int triesBeforeBooks = 2, matchesForBooks = 3;

}

Manager::Manager(World& ownWorld, std::string ownAccount)
    : world(ownWorld)
    , account(std::move(ownAccount))
{
}

User Manager::user() const
{
    return world.user(account);
}

Value Manager::ask(const std::string& message, const Value& request)
try {
    const int level = user().info()["level"].integer();
    const Value reply = handle(world, account, message, request);
    mostLevelsAtOnce = std::max(mostLevelsAtOnce, user().info()["level"].integer() - level);
    ledger.enter(user(), message, request);
    return reply ? reply : Value::record();
} catch (const Refusal) {
    return {};
}

bool Manager::does(const std::string& message, const Value& request)
{
    return !ask(message, request).isNone();
}

void Manager::foundClub(int club)
{
    ask("user.CreatePlayerReq", {{"user_name", "新人"}});
    ask("team.CreateTeamReq", {{"team_id", club}});
    ask("card.DrawCardReq", {{"draw_card_type", 1}});
    ask("card.DrawCardReq", {{"draw_card_type", 3}});
}

Value Manager::stages() const
{
    return user()["pve"]["league"]["normal_stage_info_vec"];
}

bool Manager::plays(const std::string& begin, const Value& what, const std::string& end)
{
    refreshTeam();
    if (!does(begin, what))
        return false;
    const Value match = user()["match"];
    simulation::Simulation played(matchTables(), match["input"].text(), match["seed"].number());
    while (played.step(false)) { }
    const auto [own, other] = played.report().scores;
    last = {own, other};
    Value request{{"battle_report",
        {{"attack_score", own}, {"defend_score", other},
            {"report", codecs::deflate(simulation::writeReport(played.report()))}}}};
    if (what.has("id"))
        request.set("id", what["id"]);
    does(end, request);
    world.clock.advance(minutesPerMatch * 60);
    return true;
}

int Manager::playLeague()
{
    const int newest = stages().at(stages().size())["stage_id"].integer();
    const bool goesBack = lostInRow >= triesBeforeBooks && stages().size() > 1;
    const int stage = goesBack ? stageForBooks() : newest;
    if (goesBack && does("pve.SweepBattleReq", {{"stage_id", stage}})) {
        lostInRow = 0;
        return 0;
    }
    plays("pve.JRVBattleBeginReq", {{"stage_id", stage}}, "pve.JRVBattleEndReq");
    if (goesBack)
        lostInRow = lostInRow + 1 < triesBeforeBooks + matchesForBooks ? lostInRow + 1 : 0;
    else
        lostInRow = last.own > last.other ? 0 : lostInRow + 1;
    return stage;
}

}
