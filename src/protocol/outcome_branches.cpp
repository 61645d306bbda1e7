// How a request ended, which the server tells by a message of its own.
#include <algorithm>
#include <array>

#include "foundation/data/global_data.h"
#include "foundation/screens/mylib.h"
#include "protocol/dispatcher.h"
#include "protocol/hooks.h"
#include "protocol/session.h"

namespace dispatcher {

namespace {

constexpr int noSettlement = 2000; // the match counts, but brings nothing
constexpr int backToTown = 8210;
// Others have changed what the user sees. A piece of what he composes has been snatched; or a guild has gone
// or is full, he has got into one or out of it, has lost his office, an application or a member has gone, or
// somebody has joined whom he would leave without a guild.
constexpr std::array changesByOthers{2604, 5001, 5002, 5003, 5004, 5007, 5010, 5014, 5015};
constexpr int untold = -1; // only a 0 that the server has sent is a success

constexpr std::array<std::string_view, 5> matchEnds{"pve.JRVBattleEndReq", "pve.SanGuoBattleEndReq",
    "pve.AllStarBattleEndReq", "pve.BackToBackBattleEndReq", "wematch.BattleEndReq"};

bool endsMatch(std::string_view request)
{
    return std::find(matchEnds.begin(), matchEnds.end(), request) != matchEnds.end();
}

Value emptySettlement()
{
    return {{"award_money", 0}, {"award_player_exp", 0}, {"award_prestige", 0}, {"award_role_exp", 0},
        {"award_user_exp", 0}, {"battle_star_rating", 1}, {"item_tempalte_id_vec", Value::list()}};
}

int codeOf(const Reply& reply)
{
    return reply["result_id"].integer(untold);
}

// Requests without a reply of their own tell their screens in this way.
void tellScreens(const Reply& reply)
{
    SceneManager::notifyUpdateUI(reply["message_req_name"].text(), codeOf(reply));
}

void goToTown()
{
    SceneManager::tranforScene(scene_mode::main);
}

bool outcome(const Reply& reply)
{
    const std::string request = reply["message_req_name"].text();
    const int code = codeOf(reply);
    if (code == 0)
        return true;
    if (code == noSettlement && endsMatch(request) && isCurrent("sceneGame")) {
        SceneManager::notifyUpdateUI(SceneManager::matchSettled, emptySettlement());
        return true;
    }
    if (request == "pay.OrderPaidReq" && !cNetwork::hooks().RechargeManager.hearRefusal())
        return false;
    // What the game asks anew by itself may have ended meanwhile, as an event, or as his time in a guild.
    // That is no news to the user.
    if (cNetwork::session().doubt.waitsFor(cNetwork::replyTo(request)))
        return false;
    if (std::ranges::find(changesByOthers, code) != changesByOthers.end())
        cNetwork::session().doubt.raise();
    if (code == backToTown)
        mylib::showAlert(errorText(code), goToTown);
    else
        mylib::showAlert(errorText(code));
    return false;
}

}

std::string errorText(int code)
{
    const Value row = global_data::error_code[code];
    if (!row)
        return "illegal request ";
    const std::string text = row["TEXT"].text();
    return text.empty() ? row["DESC"].text() : text;
}

Branches outcomeBranches()
{
    return {{"result.ResultInfoPush", {tellScreens}, outcome}};
}

}
