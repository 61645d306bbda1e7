// The user himself and what is his: balances, players, items, equipment, skills, tactics, lineups, and how
// far he has come in the tutorial.
#include <span>

#include "foundation/data/global_data.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/kept.h"
#include "foundation/user/lists.h"
#include "foundation/user/user_data.h"
#include "protocol/actions/user.h"
#include "protocol/dispatcher.h"
#include "protocol/hooks.h"

namespace dispatcher {

namespace {

using cUserData::User;
using cUserData::user;
namespace id = Actions::CURRENCY_ID;

constexpr int firstSection = 1, lastTaughtSection = 12, finishedSection = 1299; // of the tutorial

// --- the user's record

struct UserField {
    // The field's name in the server's record. The pointer to member beside it says where the
    // number goes, so that one loop serves whole tables of fields.
    std::string_view name;
    double User::*place;
};
// The server's names differ from the user's: "money" is his gem and "coin" his gold. Both
// takeUserInfo and takePurchase copy by this table, so a balance added here is taken from either
// reply.
constexpr UserField balances[]{{"money", &User::gem}, {"gift_money", &User::gift_gem},
    {"velmor_money", &User::velmor_gem}, {"velmor_gift_money", &User::velmor_gift_gem},
    {"coin", &User::gold}};
constexpr UserField otherNumbers[]{{"ap_start_time", &User::ap_start_time},
    {"ap_elapse_time", &User::ap_elapse_time}, {"prestige", &User::reputation},
    {"sanguo_token", &User::sanguo_token}};

// A field that the reply lacks leaves the old number alone. Without the test a partial record
// would set the balances it doesn't mention to 0.
void copyNumbers(const Value& info, std::span<const UserField> fields)
{
    for (const auto& [name, place] : fields) {
        if (info.has(name))
            user().*place = info[name].number();
    }
}

void takeUserInfo(const Reply& reply)
{
    const Value info = reply["user_info"];
    if (info.has("user_name"))
        user().user_name = info["user_name"].text();
    // The present value serves as the fallback, so a reply without the field changes nothing. The
    // same holds for the next two.
    user().jrv_team_id = info["jrv_team_id"].integer(user().jrv_team_id);
    user().user_portrait_id = info["head"].integer(user().user_portrait_id);
    user().st_buy_cnt = info["st_buy_cnt"].integer(user().st_buy_cnt);
    copyNumbers(info, balances);
    // This must precede the next step, which subtracts the ap_elapse_time copied here. With 40
    // elapsed and a steady clock at 1000, the start on the client's clock is 960.
    copyNumbers(info, otherNumbers);

    // The points are counted from this moment on, so it has to be known first.
    user().ap_start_time_client = cUserData::steadyNow() - user().ap_elapse_time;
    if (info.has("action_point"))
        cUserData::setActionPoint(info["action_point"].number(), true);
}

// The same members of User as in the table of balances, plus reputation, but found by currency id,
// since UserResValueRes names its entries by number.
constexpr struct {
    int id;
    double User::*place;
} currencies[]{{id::gold, &User::gold}, {id::gem, &User::gem}, {id::gift_gem, &User::gift_gem},
    {id::velmor_gem, &User::velmor_gem}, {id::velmor_gift_gem, &User::velmor_gift_gem},
    {id::reputation, &User::reputation}};

// An amount is stored under its id in any case, and then wherever else the game reads it: a member
// of User, the action points, or the kept record. A currency missing from the table above is still
// found in balances.
void takeBalance(int currency, double amount)
{
    user().balances.set(currency, amount);
    for (const auto& known : currencies) {
        if (known.id == currency)
            user().*known.place = amount;
    }
    if (currency == id::acition_point)
        cUserData::setActionPoint(amount);
    // The kept record is changed in place. It may not have come yet, and then there is nothing to
    // change.
    if (const Value info = kept::userInfo(); info && currency == id::team_exp)
        info.set("exp", amount);
}

void takeBalances(const Reply& reply)
{
    for (const Value& entry : reply["res_value_list"])
        takeBalance(entry["res_id"].integer(), entry["res_val"].number());
}

// What was bought is told alone: the rest of the kept record stays true.
void takePurchase(const Reply& reply)
{
    const Value bought = reply["user_info"], known = kept::userInfo();
    for (const std::string_view field : {"money", "coin", "action_point", "buy_coin_count",
             "buy_action_point_count", "gift_money", "velmor_money", "velmor_gift_money"}) {
        // Two conditions guard the kept record: it has to exist, and the reply has to name the
        // field. Without a record, User below is still brought up to date.
        if (known && bought.has(field))
            known.set(field, bought[field]);
    }
    // The balances lie in the kept record and in User as well. Both have to change together, or
    // screens that read different ones would show different amounts.
    copyNumbers(bought, balances);
    if (bought.has("action_point"))
        cUserData::setActionPoint(bought["action_point"].number());
}

void tellBalances(const Reply&)
{
    SceneManager::notifyUpdateUI("currencyChanged");
}

void askUserInfo(const Reply&)
{
    Actions::currencyReq_deprecated();
}

// --- players, items, skills

void keepStrategistsSkills(const Reply& reply)
{
    // What is kept is not the message, as with keep(), but its list rearranged by
    // skill_template_id. Readers of "MilitarySkillInfoRes" therefore depend on this form.
    SceneManager::keepData("MilitarySkillInfoRes", lists::byId(reply["skill_info_vec"], "skill_template_id"));
}

void offerNewCards(const Reply& reply)
{
    offerLastNewCard(reply["res_list"]);
}

void takeComposed(const Reply& reply)
{
    const Value piece = reply["equip_info"];
    kept::addEquipment(piece);
    // The tip takes a list of rewards, so the one piece is put into that form, with an amount of
    // 1.
    tips_layer::createGetCodeTips(Value::list({{{"res_id", piece["equip_template_id"]}, {"res_val", 1}}}));
}

// What isn't told is 0.
void takeStone(const Reply& reply)
{
    const Value told = reply["role_info"];
    if (const Value role = kept::role(told["role_template_id"]))
        for (const std::string_view field : {"superstar_level", "superstar_exp"})
            role.set(field, told[field].number());
    // item_num is the count that remains, so it replaces the known one. It is set even if the role
    // isn't among those kept.
    kept::setItemCount(reply["item_id"], reply["item_num"].number());
}

// --- tactics and lineups

void takeTactic(const Value& tactic)
{
    // Builds the user's entry from a tactic as the server describes it, under other names:
    // begin_time becomes study_begin_time. The players are copied so that the entry has a list of
    // its own, apart from that of the kept tactic.
    const Value id = tactic["tactics_id"];
    user().user_tactics_inuse.set(id.number(),
        {{"id", id}, {"level", tactic["level"]}, {"study_begin_time", tactic["begin_time"]},
            {"study_end_time", tactic["end_time"]}, {"train_player_vec", tactic["train_player_vec"].copy()},
            {"tactics_exp", tactic["tactics_exp"].number()}});
}

void takeTactics(const Reply& reply)
{
    for (const Value& tactic : reply["tactics_info_vec"])
        takeTactic(tactic);
}

// Trainings begin and end here, since the user may be looking at any screen when the server ends one.
void changeTraining(const Value& tactic, const Value& players, double begin, double end)
{
    // The former players are released before the new ones are marked, and before their list is
    // replaced below. With 3 and 5 before and 5 and 7 now, 3 ends as "kNormal", while 5 and 7 end
    // as "kUpdateTastics". In the opposite order 5 would be released although he trains.
    for (const Value& player : tactic["train_player_vec"])
        if (const Value role = kept::role(player))
            role.set("role_status", "kNormal");
    for (const Value& player : players)
        if (const Value role = kept::role(player))
            role.set("role_status", "kUpdateTastics");
    tactic.set("train_player_vec", players);
    tactic.set("begin_time", begin);
    tactic.set("end_time", end);
    // Comes last, because the user's entry is built from the kept tactic and has to see its new
    // players and times.
    takeTactic(tactic);
}

// The reply doesn't say how long it will take; the table does.
void beginTraining(const Reply& reply)
{
    // The reply brings the id and the players; the level comes from the kept tactic. If that isn't
    // known, nothing is changed.
    const Value tactic = kept::tactic(reply["tactics_id"]);
    if (!tactic)
        return;
    const double now = cUserData::serverNow();
    // The length is looked up by the level the tactic has now, before the training raises it. With
    // a server time of 5000 and a CD of 600, the training ends at 5600.
    const double length = global_data::tactics_up[tactic["level"]]["CD"].number();
    changeTraining(tactic, reply["players"], now, now + length);
}

// Serves the end of a training and its cancelling alike. An empty list of players releases those
// who trained, and times of 0 mark that no training runs.
void endTraining(const Reply& reply)
{
    const Value tactic = kept::tactic(reply["tactics_id"]);
    if (!tactic)
        return;
    // A level or experience that the reply doesn't tell stays as it was, unlike in takeTactic,
    // where missing experience becomes 0.
    tactic.set("level", reply["tactics_lv"].number(tactic["level"].number()));
    tactic.set("tactics_exp", reply["tactics_exp"].number(tactic["tactics_exp"].number()));
    changeTraining(tactic, Value::list(), 0, 0);
}

// --- equipment: what the server makes of a piece shows at once in the kept list and at who wears it

void loseUsedPieces(const Value& ids)
{
    for (const Value& id : ids)
        kept::removeEquipment(id);
}

// The mark "full" follows what is known of the store.
void markStore(const Reply&)
{
    // Before any equipment is kept there is nothing to judge by, and the mark stays as it is. In
    // the table this step stands behind those that change the pieces or the places, since it reads
    // their result.
    if (kept::equipment())
        markFullStore(kept::isEquipmentFull());
}

void takePlaces(const Reply& reply)
{
    // Changes one field of what EquipInfoRes has left and keeps its list of pieces. Without that
    // record the new number of places is dropped.
    if (const Value store = SceneManager::getKeepData("EquipInfoRes"))
        store.set("max_equip_count", reply["max_slot"]);
}

void takeSale(const Reply& reply)
{
    loseUsedPieces(reply["equip_id_vec"]);
}

void takeStrengthened(const Reply& reply)
{
    // Here use_equip_id is a single id, whereas takeGodEquipment goes through the field of the
    // same name as a list.
    kept::removeEquipment(reply["use_equip_id"]);
    kept::updateEquipment(reply["equip_info"]);
}

// A level that isn't told is 0.
void takeGodEquipment(const Reply& reply)
{
    loseUsedPieces(reply["use_equip_id"]);
    loseUsedPieces(reply["consume_equip_id"]);
    // The used pieces are already gone at this point, so a reply without equip_info still removes
    // them.
    const Value piece = reply["equip_info"];
    if (!piece)
        return;
    // The zeros are written into the piece itself, so that updateEquipment is handed all three
    // fields and no former level can outlast the change.
    for (const std::string_view field : {"level", "refine_level", "exp"})
        if (!piece.has(field))
            piece.set(field, 0);
    kept::updateEquipment(piece);
}

void loseStones(const Reply& reply)
{
    // item_count tells how many were used, not how many remain, hence the minus: 3 stones used
    // change the count by -3. Without an id no stones were consumed, and nothing happens.
    const Value stones = reply["consume_item"], id = stones["item_template_id"];
    if (id)
        kept::changeItemCount(id, -stones["item_count"].number());
}

// Hands over the id and the wearer alone. A missing wearer becomes 0 through number(), so a piece
// that was taken off doesn't keep its former one. Both putting on and taking off come through
// here.
void takeWearer(const Value& piece)
{
    kept::updateEquipment(
        {{"equip_id", piece["equip_id"]}, {"role_template_id", piece["role_template_id"].number()}});
}

// All pieces whose wearer has changed.
void takeWearers(const Reply& reply)
{
    for (const Value& piece : reply["equip_info_vec"])
        takeWearer(piece);
}

// The piece keeps its equip_id and becomes one of another template, so its entry is updated rather
// than removed and added.
void takeExchanged(const Reply& reply)
{
    const Value piece = reply["exchange_equip_info"];
    kept::updateEquipment(
        {{"equip_id", piece["equip_id"]}, {"equip_template_id", piece["equip_template_id"]}});
}

// --- skills

// A count that isn't told is 0: the last soul is gone, or a new level has just begun.
void takeSkill(const Reply& reply)
{
    // The id and the level are passed on as they came; the fallback to 0 applies to the two
    // counts.
    const Value skill = reply["skill_info"];
    kept::updateSkill({{"skill_template_id", skill["skill_template_id"]}, {"level", skill["level"]},
        {"exp", skill["exp"].number()}, {"soul_num", skill["soul_num"].number()}});
}

// The first team is the one that attacks.
void takeTeam(const Reply& reply)
{
    // Lists count from 1 here. Without a team the known lineup stays, and the screens aren't told.
    const Value team = reply["team_info_vec"].at(1);
    if (!team)
        return;
    // Starts from an empty record, so that tactics which have left the team don't linger.
    user().user_tactics_list = Value::record();
    for (const Value& tactic : team["tactics_info_vec"]) {
        const Value id = tactic["tactics_id"];
        user().user_tactics_list.set(id.number(), {{"id", id}, {"level", tactic["level"]}});
    }
    user().user_skill_id = team["coach_skill_info"]["skill_template_id"].integer();
    // The screens are told last, when the tactics and the coach's skill are already in place for
    // them to read.
    SceneManager::notifyUpdateUI(reply.name, reply.fields);
}

// --- the tutorial and the clock

void takeProgress(const Reply& reply)
{
    // Section 5 is set and the tutorial goes on. Section 12 is set, switched off and finished by
    // guideFinish. Section 1299 is set and switched off, but guideFinish isn't called, as that
    // stage is already behind the user.
    const auto& tutorial = cNetwork::hooks().GuideManager;
    const int section = reply["user_guide_progress"].integer();
    // A user without progress is told as 0 and starts at section 1.
    tutorial.setSection(section == 0 ? firstSection : section);
    if (section < lastTaughtSection)
        return;
    tutorial.switchOff();
    if (section != finishedSection)
        tutorial.guideFinish();
}

void setClock(const Reply& reply)
{
    cUserData::setServerTime(reply["server_timestamp"].number());
}

}

// Within an entry, what writes stands before what reads: keep() precedes markStore, which looks at
// the kept pieces, and takeBalances precedes tellBalances, which makes the screens look. Keep that
// order when adding steps. An empty list is for a reply that changes nothing here.
Branches userBranches()
{
    return {
        {"user.UserInfoRes", {keep(), takeUserInfo}},
        {"user.UserResValueRes", {keep(), takeBalances, tellBalances}},
        {"user.BuyUserAttrRes", {takePurchase, tellBalances}},
        {"user.LookUpUserInfoRes", {event()}},
        {"user.PromoteSalaryCapRes", {keep(), askUserInfo}},
        {"user.GetEastWestMvpInfoRes", {keep(fullName)}},

        {"role.RoleInfoRes", {[](const Reply& reply) { kept::takeRoles(reply["role_info_vec"]); }}},
        {"role.AddRoleAttrsRes", {keep(shortName, "role_info")}},
        {"role.UpgradeRoleQualityRes", {keep()}},
        {"role.IncRoleExpRes", {keep()}},
        {"role.IncRolePowerRes", {keep()}},
        {"role.EvolutionGpRes", {keep()}},
        {"role.UseSuperStarStoneRes", {takeStone, event()}},
        {"role.PreviewNextStarRes", {keep(fullName, "role_info")}},
        {"role.PracticeRoleRes", {keep(fullName)}},
        {"role.BreakThroughRoleRes", {keep(fullName, "role_info")}},

        {"item.ItemInfoRes", {[](const Reply& reply) { kept::takeItems(reply["item_info_vec"]); }}},
        {"item.SellItemRes", {event(shortName)}},
        {"item.SellGarbageRes", {}},
        {"item.UseItemRes",
            {toast("res_list", Amounts::positive), offerNewCards, event(fullName), event(shortName)}},
        {"item.PracticeInfoRes", {keep(fullName), event()}},

        {"equip.EquipInfoRes", {keep(), markStore}},
        {"equip.EquipPieceInfoRes", {keep(), event()}},
        {"equip.SellEquipRes", {takeSale, markStore, event(shortName)}},
        {"equip.UpgradeEquipRes", {keep(), takeStrengthened, markStore, event(shortName)}},
        {"equip.ComposeEquipPieceRes", {takeComposed, markStore, event()}},
        {"equip.EquipItemRes", {keep(), takeWearers}},
        {"equip.UnequipItemRes", {keep(), [](const Reply& reply) { takeWearer(reply["equip_info"]); }}},
        {"equip.UnlockEquipBagRes", {takePlaces, markStore, event()}},
        {"equip.StrengthenGoldEquipRes", {keep(), takeGodEquipment, markStore, event()}},
        {"equip.RefineGoldEquipRes", {keep(), takeGodEquipment, markStore, loseStones, event()}},
        {"equip.ExchangeEquipRes", {keep(fullName, "exchange_equip_info"), takeExchanged}},
        {"equip.ExchangeEquipPieceRes", {keep(fullName)}},

        {"skill.SkillInfoRes", {keep()}},
        {"skill.UpgradePassiveSkillRes", {keep(shortName, "role_info")}},
        {"skill.ActivateSkillRes", {keep()}},
        {"skill.DeactivateSkillRes", {keep()}},
        {"skill.MilitarySkillInfoRes", {keepStrategistsSkills}},
        {"skill.UpgradeMilitarySkillRes", {event()}},
        {"skill.UpgradeSkillRes", {keep(shortName, "skill_info"), takeSkill, event()}},

        {"tactics.TacticsInfoRes", {keep(), takeTactics}},
        {"tactics.UpgradeTacticsRes", {event(shortName)}},
        {"tactics.TacticsStudyRes", {beginTraining, event()}},
        {"tactics.TacticsStudyFinishRes", {endTraining, event()}},
        {"tactics.TacticsStudyCancelRes", {endTraining, event()}},
        {"team.TeamInfoRes", {keep(), takeTeam}},
        {"team.IncTeamEnergyRes", {}},

        {"module.UserModuleInfoRes", {keep(shortName, "value_list")}},
        {"building.BuildingInfoRes", {keep(shortName, "building_info_vec")}},
        {"guide.UserGuideInfoRes", {takeProgress, keep(shortName, "all_process")}},
        {"server_time.ServerTimeRes", {setClock}},
    };
}

}
