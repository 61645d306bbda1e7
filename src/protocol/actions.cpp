// All are included here, so that each request is known by its name, whoever sends it.
#include "protocol/actions/events.h"
#include "protocol/actions/guild.h"
#include "protocol/actions/items.h"
#include "protocol/actions/matches.h"
#include "protocol/actions/rivals.h"
#include "protocol/actions/shops.h"
#include "protocol/actions/team.h"
#include "protocol/actions/user.h"

#include <algorithm>
#include <set>

#include "foundation/device/native.h"
#include "foundation/scenes/scene_manager.h"

namespace Actions {

namespace {

// Requests that take more than a list of arguments.
const UserQuestion balances{"user.UserResValueReq", {"res_id_list"}};
// The whole lineup travels as one record in this single field; saveTeam builds it.
const Repeatable saveLineup{"team.SaveTeamInfoReq", {"team_info"}};
const Repeatable saveLadderLineup{"pve.SaveBBTeamInfoReq", {"team_info"}};
// Has no field names, since checkOutOrderInfo builds the record itself. The object still enters
// the message among the repeatable ones.
const Repeatable reportOrder{"pay.OrderPaidReq"};
const Repeatable reportChannelUser{"user.UpdateVelmorUserInfoReq", {"velmor_user_info"}};

constexpr std::array alwaysShown{CURRENCY_ID::gold, CURRENCY_ID::gem, CURRENCY_ID::acition_point,
    CURRENCY_ID::gift_gem, CURRENCY_ID::velmor_gem, CURRENCY_ID::velmor_gift_gem};

// By their names. Each request enters itself, before main() begins.
struct Known {
    // Every user question is in both sets, because its constructor runs that of Repeatable first.
    // The views don't own their text, so the names must be string literals or live as long.
    std::set<std::string_view> repeatable, userQuestions;
};
Known& known()
{
    // Made on first use, so a request built during start-up finds the sets whatever the order in
    // which the source files are initialised. It is never destroyed, so lookups during exit still
    // work.
    static Known& known = *new Known;
    return known;
}

// One amount above 0 is enough, and the callers then send the whole list, with any zeros in it.
bool givesAnything(const Value& items)
{
    return std::any_of(
        items.begin(), items.end(), [](const Value& item) { return item["res_val"].number() > 0; });
}

Value orElse(const Value& given, const Value& usual)
{
    return given ? given : usual;
}

bool saveTeam(const Request& request, const Value& roles, const Value& tactics, const Value& strategistSkill,
    const Value& type)
{
    // Roles and tactics that are left out go as empty lists, while the strategist's skill is
    // passed on as it came. The outer braces make one record, hence one argument for the request's
    // one field.
    return request(Value{{"role_info_vec", orElse(roles, Value::list())},
        {"tactics_info_vec", orElse(tactics, Value::list())}, {"coach_skill_info", strategistSkill},
        {"team_type", type}});
}

}

Repeatable::Repeatable(std::string_view name, std::initializer_list<std::string_view> itsFields)
    : Request{name}
{
    // At most seven names fit into the array, and the copy doesn't check that.
    std::ranges::copy(itsFields, fields.begin());
    known().repeatable.insert(name);
}

UserQuestion::UserQuestion(std::string_view name, std::initializer_list<std::string_view> itsFields)
    : Repeatable(name, itsFields)
{
    known().userQuestions.insert(name);
}

// Knows just the requests built as Repeatable or UserQuestion. A plain Request enters itself
// nowhere, so its message gives false.
bool isRepeatable(std::string_view message)
{
    return known().repeatable.contains(message);
}

bool isUserQuestion(std::string_view message)
{
    return known().userQuestions.contains(message);
}

// Names and values are paired by position alone. The counter moves on for an argument that is
// nothing as well, so those after it keep their own names; an eighth value makes at() throw.
bool Request::send(std::initializer_list<Value> values) const
{
    const Value record = Value::record();
    std::size_t n = 0;
    for (const Value& value : values)
        record.set(fields.at(n++), value);
    return SceneManager::sendMessage(message, record);
}

bool currencyReq(const Value& ids)
{
    if (ids) {
        // These are appended without a look at what is there: an empty list becomes 1, 2, 5, 9,
        // 14, 15, and a list that already holds gold names it twice.
        for (const int id : alwaysShown)
            ids.push(id);
    }
    return balances(orElse(ids, Value::list()));
}

bool PromoteSalaryCapReq(const Value& times)
{
    return SceneManager::sendMessage("user.PromoteSalaryCapReq", {{"value", orElse(times, 1)}});
}

bool IncRolePowerReq(const Value& role, const Value& items)
{
    // Stops at the first half when there is nothing to give, so true here doesn't prove that a
    // reply came.
    return !givesAnything(items)
        || SceneManager::sendMessage("role.IncRolePowerReq", {{"role_id", role}, {"item_list", items}});
}

bool IncRoleExpReq(const Value& role, const Value& items)
{
    return !givesAnything(items)
        || SceneManager::sendMessage("role.IncRoleExpReq", {{"role_id", role}, {"item_list", items}});
}

bool SaveTeamInfoReq(
    const Value& roles, const Value& tactics, const Value& strategistSkill, const Value& type)
{
    return saveTeam(saveLineup, roles, tactics, strategistSkill, orElse(type, "kTeamAttack"));
}

bool SaveBBTeamInfoReq(
    const Value& roles, const Value& tactics, const Value& strategistSkill, const Value& type)
{
    return saveTeam(saveLadderLineup, roles, tactics, strategistSkill, orElse(type, "kTeamBackToBack"));
}

bool IncTeamEnergyReq(const Value& type)
{
    return SceneManager::sendMessage("team.IncTeamEnergyReq", {{"team_type", orElse(type, "kTeamAttack")}});
}

bool GuildDeletePlayerReq(const Value& user)
{
    // The field takes a list, so the single user is wrapped in one.
    return SceneManager::sendMessage("association.DeletePlayerReq", {{"user_id", Value::list({user})}});
}

bool checkOutOrderInfo(const PaidOrder& order)
{
    // Decoded only when there is one; otherwise it stays nothing.
    const Value user = order.user_id ? Value(SdkManager::urlDecode(order.user_id.text())) : Value();
    // Twelve fields are more than a Request can name, so the record is written out here. The
    // message is taken from reportOrder, which keeps the name sent equal to the one entered as
    // repeatable.
    return SceneManager::sendMessage(reportOrder.message,
        {{"order_id", order.order_id}, {"commodity_id", order.commodity_id}, {"channel", order.channel},
            {"sign", order.sign}, {"time", order.time}, {"paymentcode", order.paymentcode},
            {"openid", order.openid}, {"openkey", order.openkey}, {"pay_token", order.pay_token},
            {"pf", order.pf}, {"pfkey", order.pfkey}, {"user_id", user}});
}

bool sendUserInfo(const Value& openid, const Value& openkey, const Value& pay_token, const Value& pf,
    const Value& pfkey, const Value& channel)
{
    // Gathers the six arguments and a fixed zone into one record, which goes out as the request's
    // only field.
    const Value user{{"openid", openid}, {"openkey", openkey}, {"pf", pf}, {"pfkey", pfkey},
        {"pay_token", pay_token}, {"channel", channel}, {"zoneid", 1}};
    return reportChannelUser(user);
}

}
