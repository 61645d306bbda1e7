// What the client does with each of the server's messages. A message has one branch, found by its full name:
// a row that lists the branch's effects in order.
//
//     {"equip.UpgradeEquipRes", {keep(), event(shortName)}},
//     {"building.BuildingInfoRes", {keep(shortName, "building_info_vec")}},
//     {"user.UserInfoRes", {keep(), takeUserInfo}},
//
// An effect is a call of its own (takeUserInfo) or one of those below, which many branches share.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "core/value.h"
#include "foundation/scene_manager.h"

namespace dispatcher {

struct Reply {
    std::string_view name; // full, as "user.UserInfoRes"
    Value fields;
    Value operator[](std::string_view field) const { return fields[field]; }
};
using Effect = std::function<void(const Reply& reply)>;

struct Branch {
    std::string_view message;
    std::vector<Effect> effects;
    // What the request that waits for this message is told; without it the message counts as success.
    bool (*outcome)(const Reply& reply) = nullptr;
};
using Branches = std::vector<Branch>;

// The branches by family, each in a file of its own.
Branches outcomeBranches(); // how requests ended
Branches loginBranches();   // also what lets a new user in
// Also role, item, equip, skill, tactics, team, module, building, guide and server_time.
Branches userBranches();
Branches matchBranches(); // pve, pvp, league, wematch, healthcenter
Branches shopBranches();  // shop, card, limitcard, pay, vip_shop, diamond_shop, exchange
Branches eventBranches(); // activity, opt_open_server, quizzes, sign, task, mail, notify, association

// Login replies are taken only from the connection that has just asked for them.
enum class Origin { gameServer, loginExchange };
void install(); // at start-up: tells the reply cache what will be kept

// Answers what the waiting request is told. Messages without a branch do nothing and count as success.
bool dispatchMessage(std::string_view name, std::string_view body, Origin origin = Origin::gameServer);

// --- names of keys and events
inline constexpr std::string_view fullName = "*";  // the message's own: "mail.MailInfoRes"
inline constexpr std::string_view shortName = "."; // without its package: "MailInfoRes"
inline constexpr std::string_view wholeReply = "";

// --- effects that many branches share. Where a field is named, only that goes there, not the whole reply.
struct keep { // in the reply cache
    std::string_view key = shortName, field = wholeReply;
    void operator()(const Reply& reply) const;
};
Effect event(std::string_view name = fullName, std::string_view field = wholeReply); // to the screens
Effect bus(std::string_view observerName);                          // NotificationCenter, one of ObserverName
Effect scene(scene_mode mode, std::string_view field = wholeReply); // changes to it and hands it the reply
Effect sceneWithNothing(scene_mode mode);
Effect seed();               // the next match is decided by the reply's rand_seed
Effect shopBalances();       // asks for the balances of what the shops take, also the usual ones
Effect later(Effect effect); // 0.01 s from now, outside the wait in which the message came
Effect whileRunning(std::string_view sceneName, Effect effect); // else nothing: "scenePVP", "sceneGame"

// The reward toast, from a list of the reply. Other field names become res_id and res_val.
enum class Amounts { all, positive }; // positive: entries of 0 and less are left out
struct RewardFields {
    std::string_view id = "res_id", amount = "res_val";
};
Effect toast(std::string_view listField, Amounts amounts = Amounts::all, const RewardFields& fields = {});

// --- the same as plain calls, for branches that need more than a row
Value rewardList(const Value& entries, Amounts amounts = Amounts::all, const RewardFields& fields = {});
std::string errorText(int code);             // for the user
bool isRunning(std::string_view sceneName);  // the scene on top
bool isCurrent(std::string_view sceneName);  // the scene manager's current one, as "sceneGame" during a match
void offerNewCard(const Value& itemId);      // opens the tutorial of a player's first card, when it is one
void offerLastNewCard(const Value& rewards); // for the last player card among them

}
