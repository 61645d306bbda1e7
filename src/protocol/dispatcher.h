// What the client does with each of the server's messages. A message has one branch, found by its full name:
// a row that lists the branch's steps in order.
//
//     {"equip.UpgradeEquipRes", {keep(), event(shortName)}},
//     {"building.BuildingInfoRes", {keep(shortName, "building_info_vec")}},
//     {"user.UserInfoRes", {keep(), takeUserInfo}},
//
// A step is a function: one of the branch's own (takeUserInfo), or one of those below that many branches
// use.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "core/value.h"
#include "foundation/scenes/scene_manager.h"

namespace dispatcher {

struct Reply {
    std::string_view name; // full, as "user.UserInfoRes"
    Value fields;
    Value operator[](std::string_view field) const { return fields[field]; }
};
using Step = std::function<void(const Reply& reply)>;

struct Branch {
    std::string_view message;
    std::vector<Step> steps;
    // Whether the request that waits for this message has succeeded. Without this function it has.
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

// Answers whether the request that waits for this message has succeeded. Messages without a branch do nothing
// and count as success.
bool dispatchMessage(std::string_view name, std::string_view body, Origin origin = Origin::gameServer);

// --- names of keys and events
inline constexpr std::string_view fullName = "*";  // the message's own: "mail.MailInfoRes"
inline constexpr std::string_view shortName = "."; // without its package: "MailInfoRes"
inline constexpr std::string_view wholeReply = "";

// --- steps that many branches use. They pass on the whole reply, or only the field that is named.
struct keep { // in the reply cache
    std::string_view key = shortName, field = wholeReply;
    void operator()(const Reply& reply) const;
};
Step event(std::string_view name = fullName, std::string_view field = wholeReply); // to the screens shown
Step bus(std::string_view observerName); // posts that name, one of ObserverName, to the NotificationCenter
// What leads the user on happens only while his request still waits. A reply that comes late has nobody to
// lead.
Step whenAwaited(Step step);
Step scene(scene_mode mode, std::string_view field = wholeReply); // the new scene gets the reply
Step sceneWithNothing(scene_mode mode);
Step seed();           // seeds the next match with the reply's rand_seed
Step shopBalances();   // asks for the balances of all currencies that shops take
Step later(Step step); // 0.01 s from now, when the waiting request has returned

// Shows the rewards in a list of the reply as toasts. Some lists have other names for the two fields.
enum class Amounts { all, positive }; // positive: entries of 0 and less are left out
struct RewardFields {
    std::string_view id = "res_id", amount = "res_val";
};
inline constexpr RewardFields asItems{"item_template_id", "item_count"};
Step toast(std::string_view listField, Amounts amounts = Amounts::all, const RewardFields& fields = {});

// Counts them, or the only one, into what is known of the user's things.
Step receive(std::string_view listField, const RewardFields& fields = {});

// --- the same as plain calls, for branches that need more than a row
Value rewardList(const Value& entries, Amounts amounts = Amounts::all, const RewardFields& fields = {});
std::string errorText(int code);             // for the user
bool isRunning(std::string_view sceneName);  // that scene is on top
bool isCurrent(std::string_view sceneName);  // the scene manager has it as the current one
void markFullStore(bool isFull);             // of equipment; when it has just become full, he is warned
void offerNewCard(const Value& itemId);      // for a player's card: opens the tutorial about new ones, once
void offerLastNewCard(const Value& rewards); // the same for the last card among the rewards

}
