/*
 * Plays the part of a client: every action is a request to the server's handlers in the same
 * process, made for one account. Granted requests go into the ledger, and refused ones come back
 * as none. Matches are simulated here between a request to begin and one to end, and their score,
 * kept in last, decides whether the manager tries the newest stage again or goes back to an older
 * one.
 */
#include "server/robot/manager.h"

#include <algorithm>
#include <functional>
#include <ranges>
#include <utility>

#include "core/codecs.h"
#include "core/text.h"
#include "match/simulation/report_text.h"
#include "match/simulation/simulation.h"
#include "server/handlers.h"
#include "server/payments.h"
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

// A refusal skips the ledger and the level count and gives none. A granted request without a reply
// gives an empty record instead, so that does() can tell the two apart.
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

// Order and charge run in one attempt, since the charge needs the order's id. The ledger is
// entered by hand, because payments don't pass through ask.
void Manager::pay(const Value& package)
{
    const Value channel = package["channel_ab"];
    world.attempt([&] {
        const Value order = payments::answer(world, "/pay/order",
            {{"payment", package["paymentCode"]}, {"channel", channel},
                {"user", codecs::toBase64(text::number(user().info()["user_id"].number()))}});
        return payments::answer(world, "/pay/charge", {{"order", order["order_id"]}});
    });
    ledger.enter(user(), "/pay/charge", {});
}

// The month's card brings the most for its price. The first purchase of any other package is doubled, so he
// takes each once, the large ones first, and no larger ones than he needs.
void Manager::becomeVip(int level)
{
    constexpr std::string_view channel = "plon";
    constexpr int monthsCard = 2; // a reward_type
    std::vector<Value> packages;
    for (const auto& [id, package] : table("vip_buy").fields())
        if (package["channel_ab"] == Value(channel))
            packages.push_back(package);
    // The month's card is given a price of 1e9 for the sorting only, which puts it in front; the
    // others follow from dear to cheap.
    std::ranges::sort(packages, std::greater(), [](const Value& package) {
        return package["reward_type"] == Value(monthsCard) ? 1e9 : package["price"].number();
    });
    // What is still to be paid, at ten points of vip_exp for each unit of price: with 1000 needed
    // and 400 reached, 60.
    const auto missing = [&] {
        return (table("vip_function")[level]["diamond_quest"].number() - user().info()["vip_exp"].number())
            / 10;
    };
    for (const Value& package : packages)
        if (missing() >= package["price"].number())
            pay(package);
    // Searched from the cheap end, so the first that suffices is the smallest. With packages of
    // 100, 50 and 10, a missing 30 takes the 50, while a missing 300 takes the 100 and goes round
    // again. The loop ends only because each payment raises vip_exp.
    while (missing() > 0) {
        const auto enough = std::ranges::find_if(packages | std::views::reverse,
            [&](const Value& package) { return package["price"].number() >= missing(); });
        pay(enough == packages.rend() ? packages.at(1) : *enough); // or the largest, behind the month's card
    }
}

Value Manager::stages() const
{
    return user()["pve"]["league"]["normal_stage_info_vec"];
}

bool Manager::plays(const std::string& begin, const Value& what, const std::string& end)
{
    refreshTeam();
    // If the beginning is refused, last keeps the score of the match before and no time passes.
    if (!does(begin, what))
        return false;
    // Read only after the beginning was granted, as the input and the seed for the simulation are
    // taken from the user's match.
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

// Returns the stage chosen, or 0 if an older one was swept instead. After two matches in a row
// without a win he goes back, provided there is an older stage. If the sweep is refused he plays
// there, and lostInRow goes on as a counter, whatever the scores: 2, 3, 4, then 0. That makes
// three matches before he tries the newest stage again.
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
