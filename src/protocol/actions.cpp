#include "protocol/actions/guild.h"
#include "protocol/actions/shops.h"
#include "protocol/actions/team.h"
#include "protocol/actions/user.h"

#include <algorithm>

#include "foundation/native.h"
#include "foundation/scene_manager.h"

namespace Actions {

namespace {

constexpr std::array alwaysShown{CURRENCY_ID::gold, CURRENCY_ID::gem, CURRENCY_ID::acition_point,
    CURRENCY_ID::gift_gem, CURRENCY_ID::velmor_gem, CURRENCY_ID::velmor_gift_gem};

bool givesAnything(const Value& items)
{
    return std::any_of(
        items.begin(), items.end(), [](const Value& item) { return item["res_val"].number() > 0; });
}

Value orElse(const Value& given, const Value& usual)
{
    return given ? given : usual;
}

bool saveTeam(std::string_view message, const Value& roles, const Value& tactics,
    const Value& strategistSkill, const Value& type)
{
    const Value team{{"role_info_vec", orElse(roles, Value::list())},
        {"tactics_info_vec", orElse(tactics, Value::list())}, {"coach_skill_info", strategistSkill},
        {"team_type", type}};
    return SceneManager::sendMessage(message, {{"team_info", team}});
}

}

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
        for (const int id : alwaysShown)
            ids.push(id);
    }
    return SceneManager::sendMessage("user.UserResValueReq", {{"res_id_list", orElse(ids, Value::list())}});
}

bool PromoteSalaryCapReq(const Value& times)
{
    return SceneManager::sendMessage("user.PromoteSalaryCapReq", {{"value", orElse(times, 1)}});
}

bool IncRolePowerReq(const Value& role, const Value& items)
{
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
    return saveTeam("team.SaveTeamInfoReq", roles, tactics, strategistSkill, orElse(type, "kTeamAttack"));
}

bool SaveBBTeamInfoReq(
    const Value& roles, const Value& tactics, const Value& strategistSkill, const Value& type)
{
    return saveTeam(
        "pve.SaveBBTeamInfoReq", roles, tactics, strategistSkill, orElse(type, "kTeamBackToBack"));
}

bool IncTeamEnergyReq(const Value& type)
{
    return SceneManager::sendMessage("team.IncTeamEnergyReq", {{"team_type", orElse(type, "kTeamAttack")}});
}

bool GuildDeletePlayerReq(const Value& user)
{
    return SceneManager::sendMessage("association.DeletePlayerReq", {{"user_id", Value::list({user})}});
}

bool checkOutOrderInfo(const PaidOrder& order)
{
    const Value user = order.user_id ? Value(SdkManager::urlDecode(order.user_id.text())) : Value();
    return SceneManager::sendMessage("pay.OrderPaidReq",
        {{"order_id", order.order_id}, {"commodity_id", order.commodity_id}, {"channel", order.channel},
            {"sign", order.sign}, {"time", order.time}, {"paymentcode", order.paymentcode},
            {"openid", order.openid}, {"openkey", order.openkey}, {"pay_token", order.pay_token},
            {"pf", order.pf}, {"pfkey", order.pfkey}, {"user_id", user}});
}

bool sendUserInfo(const Value& openid, const Value& openkey, const Value& pay_token, const Value& pf,
    const Value& pfkey, const Value& channel)
{
    const Value user{{"openid", openid}, {"openkey", openkey}, {"pf", pf}, {"pfkey", pfkey},
        {"pay_token", pay_token}, {"channel", channel}, {"zoneid", 1}};
    return SceneManager::sendMessage("user.UpdateVelmorUserInfoReq", {{"velmor_user_info", user}});
}

}
