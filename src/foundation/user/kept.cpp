/*
 * Reads and changes the user's things in the reply cache, so that screens share one state without
 * asking the server after each step. Players are kept twice, as a list in the roster's order and
 * by id. Skills and equipment stand in lists of their own and again as copies in the record of the
 * player who carries them, so an update goes to the kept list first, then moves the thing, then
 * reaches the copies. Rewards are counted in where a number suffices; otherwise the server is
 * asked, and the screens hear of it last.
 */
#include "foundation/user/kept.h"

#include <string>

#include "core/log.h"
#include "foundation/data/global_data.h"
#include "foundation/data/thing_ids.h"
#include "foundation/user/lists.h"
#include "foundation/user/replies.h"

namespace kept {

using Global_Config::getTableCell;
using SceneManager::getKeepData;

namespace {

constexpr std::string_view rolesReply = "RoleInfoRes", rolesById = "role.RoleInfoRes",
                           itemsReply = "ItemInfoRes";

// What the server hasn't told yet reads as nothing, which may well be taken for the truth.
Value told(std::string_view reply)
{
    const Value known = getKeepData(reply);
    if (!known)
        logging::write(std::string(reply) + " is read before the server has been asked for it");
    return known;
}

// For changes: whoever isn't known yet needs none.
Value knownRoles()
{
    return getKeepData(rolesReply)["role_info_vec"];
}

// The roster has put them into an order of its own, in which the user leafs through them. Who is new comes
// last.
Value inKnownOrder(const Value& roles, const Value& byId)
{
    // With 3, 1, 2 known and 1, 2, 3, 4 told, the first loop gives 3, 1, 2 and the second adds 4.
    // Who isn't told any more drops out, since `byId` has no record of him.
    const Value known = lists::byId(knownRoles(), "role_template_id"), ordered = Value::list();
    for (const Value& role : knownRoles())
        if (const Value told = byId[role["role_template_id"]])
            ordered.push(told);
    for (const Value& role : roles)
        if (!known[role["role_template_id"]])
            ordered.push(role);
    return ordered;
}

bool isFragment(const Value& id)
{
    return global_data::item[id]["equipment_id"].number() != 0;
}

// Has to draw the same lines as knownItems(): what passes here, that one looks for under
// `itemsReply`.
bool belongsInBag(const Value& id)
{
    return thing_ids::items.holds(id) && !thing_ids::trainingBooks.holds(id) && !isFragment(id);
}

// The server tells of them in three lists.
Value knownItems(const Value& id)
{
    const std::string_view reply = thing_ids::trainingBooks.holds(id) ? "item.PracticeInfoRes"
        : isFragment(id)                                              ? "EquipPieceInfoRes"
                                                                      : itemsReply;
    return getKeepData(reply)["item_info_vec"];
}

// Only a known list is changed, and only a gain makes a new entry: for an id that isn't in it, 5
// adds one with 5, while -5 does nothing.
void countIn(const Value& items, const Value& id, double count)
{
    if (items && !lists::changeCount(items, id, count) && count > 0)
        items.push({{"item_template_id", id.number()}, {"item_count", count}});
}

Value sacredPieces()
{
    return getKeepData("healthcenter.GodEquipCenterInfoRes")["god_equip_list"];
}

// False for what isn't kept. Of players one gets fragments.
bool take(const Value& id, double count)
{
    if (thing_ids::sacredPieces.holds(id)) {
        changeSacredPieces(id, count);
        return bool(sacredPieces());
    }
    if (thing_ids::items.holds(id)) {
        const Value items = knownItems(id);
        countIn(items, id, count);
        return bool(items);
    }
    // A player without a record isn't counted, by which receive() recognises one who is new.
    const Value role = getKeepData(rolesById)[id];
    if (role)
        role.set("same_role_num", role["same_role_num"].number() + count);
    return bool(role);
}

void putOn(const Value& role, const Value& piece)
{
    const auto typeOf
        = [](const Value& any) { return global_data::equip[any["equip_template_id"]]["type_id"]; };
    if (!role.has("equipped_info_vec"))
        role.set("equipped_info_vec", Value::list());
    const Value worn = role["equipped_info_vec"];
    for (const Value& former : worn)
        if (typeOf(former) == typeOf(piece)) {
            if (const Value known = equipment(former["equip_id"]))
                known.set("role_template_id", 0);
            lists::remove(worn, "equip_id", former["equip_id"]);
        }
    worn.push(piece.copy());
}

// Expects the piece's record to name its new wearer already. What each player has is compared with
// what he should have, so one who is right already isn't touched; with 0 the former wearer only
// loses it.
void movePiece(const Value& piece)
{
    const Value id = piece["equip_id"];
    for (const Value& role : knownRoles()) {
        const Value worn = role["equipped_info_vec"];
        const bool has = bool(getTableCell(worn, "equip_id", id)),
                   gets = role["role_template_id"].number() == piece["role_template_id"].number();
        if (has && !gets)
            lists::remove(worn, "equip_id", id);
        else if (gets && !has)
            putOn(role, piece);
    }
}

void write(const Value& from, const Value& to)
{
    if (to)
        for (const auto& [key, value] : from.fields())
            to.set(key, value);
}

// A player's whole list is replaced, so he carries one skill at most. Say player 11 carries skill
// 5, player 12 skill 7, and the record gives 5 to 12: the list of 11 becomes empty, skill 7 is
// marked as carried by 0, and the list of 12 becomes a copy of skill 5.
void moveSkill(const Value& record)
{
    const Value id = record["skill_template_id"], holder = record["role_template_id"];
    for (const Value& role : knownRoles()) {
        const Value carried = role["baskball_skill_vec"];
        const bool has = bool(getTableCell(carried, "skill_template_id", id));
        const bool gets = role["role_template_id"].number() == holder.number();
        if (has == gets)
            continue;
        if (gets)
            for (const Value& former : carried)
                write({{"role_template_id", 0}}, skill(former["skill_template_id"]));
        const Value known = skill(id);
        role.set("baskball_skill_vec", gets ? Value::list({(known ? known : record).copy()}) : Value::list());
    }
}

}

void install()
{
    for (const std::string_view reply : {rolesReply, rolesById, itemsReply})
        SceneManager::expectData(reply);
}

// The server is asked only for lists that are known already, as others have nothing to bring up to
// date. `|=` evaluates its right side in any case, so a request goes out even if something has
// changed before.
void receive(const Value& rewards, bool hasSigned)
{
    bool hasChanged = false, hasEquipment = false, hasNewPlayer = hasSigned;
    for (const Value& reward : rewards) {
        const Value id = reward["res_id"];
        const bool isCounted = take(id, reward["res_val"].number());
        hasChanged |= isCounted;
        hasEquipment |= thing_ids::equipment.holds(id);
        hasNewPlayer |= thing_ids::players.holds(id) && !isCounted;
    }
    if (hasEquipment && equipment()) // each piece has a number that only the server can tell
        hasChanged |= SceneManager::sendMessage("equip.EquipInfoReq");
    if (hasNewPlayer && knownRoles()) // whose attributes only the server can tell
        hasChanged |= SceneManager::sendMessage("role.RoleInfoReq");
    // Last, and once for all rewards, so that the screens find the new counts in place.
    if (hasChanged)
        SceneManager::notifyUpdateUI("updateItem", "");
}

Value userInfo()
{
    return getKeepData("UserInfoRes")["user_info"];
}

int userLevel()
{
    return userInfo()["level"].integer(1);
}

int vipLevel()
{
    return userInfo()["vip_level"].integer();
}

Value guildBrief()
{
    return getKeepData("association.FindAssociationRes")["asso_brief"].at(1);
}

void takeRoles(const Value& all)
{
    const Value byId = lists::byId(all, "role_template_id");
    // Both forms hold the same records, so a change to a player through one shows in the other.
    // The order is read from the old reply before this call replaces it.
    SceneManager::keepData(rolesReply, {{"role_info_vec", inKnownOrder(all, byId)}});
    SceneManager::keepData(rolesById, byId);
}

bool askRoles()
{
    return getKeepData(rolesReply) || SceneManager::sendMessage("role.RoleInfoReq");
}

Value roles()
{
    return told(rolesReply)["role_info_vec"];
}

Value role(const Value& id)
{
    return told(rolesById)[id];
}

void replaceRole(const Value& role)
{
    const Value id = role["role_template_id"];
    if (const std::size_t place = lists::placeOf(knownRoles(), "role_template_id", id))
        knownRoles().setAt(place, role);
    if (const Value byId = getKeepData(rolesById))
        byId.set(id.number(), role);
}

void takeItems(const Value& all)
{
    SceneManager::keepData(itemsReply, {{"item_info_vec", all}});
}

bool askItems()
{
    return getKeepData(itemsReply) || SceneManager::sendMessage("item.ItemInfoReq");
}

Value items()
{
    return told(itemsReply)["item_info_vec"];
}

double itemCount(const Value& id)
{
    return lists::countOf(items(), id);
}

double countOf(const Value& id)
{
    return lists::countOf(knownItems(id), id);
}

// Goes by the difference, so that changeItemCount() decides about new and used-up entries: with 5
// kept, 8 told adds 3, and 0 told takes 5 away, which removes the entry.
void setItemCount(const Value& id, double count)
{
    changeItemCount(id, count - itemCount(id));
}

void changeItemCount(const Value& id, double by)
{
    const Value all = items();
    if (belongsInBag(id))
        countIn(all, id, by);
    else
        lists::changeCount(all, id, by);
}

Value sacredPiece(const Value& id)
{
    return getTableCell(sacredPieces(), "piece_id", id);
}

// Unlike an item's, an entry that falls to 0 stays. A loss of pieces that were never held makes
// none.
void changeSacredPieces(const Value& id, double by)
{
    const Value all = sacredPieces();
    if (const Value piece = sacredPiece(id))
        piece.set("piece_num", piece["piece_num"].number() + by);
    else if (all && by > 0)
        all.push({{"piece_id", id.number()}, {"piece_num", by}});
}

Value skills()
{
    return getKeepData("SkillInfoRes")["skill_info_vec"];
}

Value skill(const Value& id)
{
    return getTableCell(skills(), "skill_template_id", id);
}

Value equipment()
{
    return getKeepData("EquipInfoRes")["equip_info_vec"];
}

Value equipment(const Value& id)
{
    return getTableCell(equipment(), "equip_id", id);
}

// The kept list comes first because moveSkill() copies from it. The last loop is needed for a
// record that names no player: nothing moves then, but the carrier's copy has to change.
void updateSkill(const Value& record)
{
    const Value id = record["skill_template_id"];
    write(record, skill(id));
    if (record.has("role_template_id"))
        moveSkill(record);
    for (const Value& role : knownRoles())
        write(record, getTableCell(role["baskball_skill_vec"], "skill_template_id", id));
}

// movePiece() needs the whole kept record, not the partial one, so that is written before. A piece
// that isn't in the kept list isn't moved.
void updateEquipment(const Value& record)
{
    const Value id = record["equip_id"];
    write(record, equipment(id));
    if (record.has("role_template_id") && equipment(id))
        movePiece(equipment(id));
    for (const Value& role : knownRoles())
        write(record, getTableCell(role["equipped_info_vec"], "equip_id", id));
}

void addEquipment(const Value& record)
{
    if (const Value all = equipment())
        all.push(record);
}

void removeEquipment(const Value& id)
{
    lists::remove(equipment(), "equip_id", id);
}

// While the number of places isn't known, nothing counts as full; with 80 places, the 80th piece
// fills them.
bool isEquipmentFull()
{
    const Value places = getKeepData("EquipInfoRes")["max_equip_count"];
    return places && double(equipment().size()) >= places.number();
}

Value tactics()
{
    return getKeepData("TacticsInfoRes")["tactics_info_vec"];
}

Value tactic(const Value& id)
{
    return getTableCell(tactics(), "tactics_id", id);
}

Value team(std::string_view type)
{
    for (const Value& team : getKeepData("TeamInfoRes")["team_info_vec"])
        if (team["team_type"].text() == type)
            return team;
    return {};
}

Value teamOrFirst(std::string_view type)
{
    const Value wanted = team(type);
    return wanted ? wanted : getKeepData("TeamInfoRes")["team_info_vec"].at(1);
}

}
