// The user's equipment, the fragments that it is composed from, and who wears it.
#include <algorithm>
#include <cmath>
#include <string>

#include "core/text.h"
#include "foundation/data/unlock_ids.h"
#include "server/handlers.h"
#include "server/tables.h"

namespace server {

namespace {

// enlargeBag stops here, and cuts its last step short to end exactly at this number.
constexpr int largestBag = 300;
constexpr int god = 7; // the type of god equipment
constexpr std::size_t mostMaterials = 5;
constexpr int mostOfMaterials = 10; // pieces of ordinary equipment from this level on aren't used up

// --- pieces

Value pieces(const User& user)
{
    return user.list("equip", "equip_info_vec");
}

// Looks only among the user's own pieces, so an id from a request can't reach anything else. The
// result is the entry in the list itself: callers change it with set and don't store it back.
Value pieceOf(const User& user, const Value& id)
{
    return require(find(pieces(user), "equip_id", id.number()), Refusal::noSuchEquipment);
}

Value rowOf(const Value& piece)
{
    return table("equip")[piece["equip_template_id"]];
}

bool isGod(const Value& piece)
{
    return rowOf(piece)["type_id"].integer() == god;
}

// A role of 0 stands for nobody; putOn and takeOff write it to free a piece.
bool isWorn(const Value& piece)
{
    return piece["role_template_id"].number() > 0;
}

void remove(const User& user, const Value& piece)
{
    const Value all = pieces(user);
    // Positions count from 1. The loop has to end with the removal, as the size and the positions
    // after it no longer hold.
    for (std::size_t n = 1; n <= all.size(); ++n)
        if (all.at(n).is(piece))
            return all.removeAt(n);
}

// Takes the pieces that something is made from. The same one can't be given twice, nor can the one that
// grows.
void consume(const User& user, const Value& ids, const Value& grown)
{
    for (const Value& id : ids) {
        // Each id is looked up after the pieces before it are gone. An id that is given twice is
        // thus not found the second time, and refused.
        const Value piece = pieceOf(user, id);
        require(!piece.is(grown), Refusal::badRequest);
        require(!isWorn(piece), Refusal::equipmentIsWorn);
        remove(user, piece);
    }
}

// --- who wears it

void needsToFit(const Value& equipment, const Value& role)
{
    // A position of 0 fits everybody. Otherwise one of the two positions on the player's card has
    // to match.
    const Value place = equipment["position"], card = table("player_data")[role["role_template_id"]];
    require(place.number() == 0 || place.number() == card["pos_1"].number()
            || place.number() == card["pos_2"].number(),
        Refusal::equipmentDoesNotFitPosition);
}

// Tells the pieces whose wearer has changed: this one, and the one that he wore in its place.
Value putOn(const User& user, const Value& request)
{
    // A piece that somebody else wears may be put on directly: setting the new role takes it from
    // him, as a piece holds just one wearer.
    const Value piece = pieceOf(user, request["equip_id"]), row = rowOf(piece);
    const Value role = user.role(request["role_template_id"].integer());
    require(role["level"].number() >= row["require"].number(), Refusal::equipmentNeedsPlayerLevel);
    needsToFit(row, role);
    // The piece is listed before its wearer is set below. The list holds the same entry, so the
    // reply still shows the new wearer.
    const Value changed = Value::list({piece});
    // A role wears one piece of each type. Whatever he has of this type is freed first, and the
    // piece itself is skipped, in case he already wears it.
    for (const Value& other : pieces(user))
        if (!other.is(piece) && other["role_template_id"] == role["role_template_id"]
            && rowOf(other)["type_id"] == row["type_id"]) {
            other.set("role_template_id", 0);
            changed.push(other);
        }
    piece.set("role_template_id", role["role_template_id"]);
    return {{"equip_info_vec", changed}};
}

Value takeOff(const User& user, const Value& request)
{
    const Value piece = pieceOf(user, request["equip_id"]);
    // The request has to name the actual wearer. Without isWorn, a role of 0 would match a piece
    // that nobody wears.
    require(isWorn(piece) && piece["role_template_id"] == request["role_template_id"], Refusal::badRequest);
    piece.set("role_template_id", 0);
    return {{"equip_info", piece}};
}

// --- strengthening

int highestLevel(const Value& piece)
{
    // The limit depends on the grade, which is part of the row's name: grade 3 reads the row
    // strength_3.
    return table("strength_rule")["strength_" + rowOf(piece)["grade"].text()]["value"].integer();
}

// Another piece of the same kind goes into it, the least strengthened one. Those that the user has made good
// are never used up.
Value materialFor(const User& user, const Value& piece)
{
    Value material;
    // Starting at the limit with a strict comparison leaves out pieces from level 10 on, and keeps
    // the first of equals. Of levels 12, 4, 2 and 2, the first 2 is taken. If none qualifies, the
    // result stays empty, which strengthen allows.
    int lowest = mostOfMaterials;
    for (const Value& other : pieces(user))
        if (!other.is(piece) && !isWorn(other) && other["equip_template_id"] == piece["equip_template_id"]
            && other["level"].integer() < lowest) {
            material = other;
            lowest = other["level"].integer();
        }
    return material;
}

Value strengthen(const User& user, const Value& request)
{
    const Value piece = pieceOf(user, request["equip_id"]);
    const int level = piece["level"].integer(), highest = highestLevel(piece);
    // God equipment grows in strengthenGod instead, and pieces that can be exchanged aren't
    // strengthened at all.
    require(!isGod(piece) && !table("equip_exchange").has(piece["equip_template_id"].number()),
        Refusal::badRequest);
    require(level < highest, Refusal::strengthIsHighest);
    // Levels start at 0 but lists at 1, so the price of the step from level 0 is entry 1. One step
    // is paid for, however many levels the material adds.
    user.pay(id::gold, table("strength")[rowOf(piece)["grade"]]["gold"].at(std::size_t(level) + 1).integer());
    const Value material = materialFor(user, piece);
    // The material brings its own levels and one more. A piece at level 3 with a material at level
    // 2 gets to 6, without any to 4. What goes beyond the highest level is lost.
    const int gain = material ? material["level"].integer() + 1 : 1;
    piece.set("level", std::min(level + gain, highest));
    if (material)
        remove(user, material);
    return {{"equip_info", piece}, {"use_equip_id", material["equip_id"]}};
}

// --- god equipment grows by other god equipment

int experienceFrom(const Value& piece)
{
    // What a piece is worth as material: the experience of its levels, what it has gathered since
    // and its basic worth, times a factor for its level. The refinement is added after the factor.
    // With 100 gathered, a basic worth of 50, a factor of 0.5 and 30 for the refinement it is 105.
    const Value row = rowOf(piece), steps = table("god_strength")[row["grade"]];
    const auto level = std::size_t(piece["level"].integer()),
               refinement = std::size_t(piece["refine_level"].integer());
    // exp_total is read at the level itself, while the factor and the refinement are read one
    // further on. Keep this difference when changing the tables.
    const double gathered = steps["exp_total"].at(level).number() + piece["exp"].number();
    return int(
        std::floor((gathered + row["god_exp"].number()) * steps["strength_exp_factor"].at(level + 1).number()
            + table("god_refine")[row["grade"]]["refine_exp"].at(refinement + 1).number()));
}

Value strengthenGod(const User& user, const Value& request)
{
    const Value piece = pieceOf(user, request["equip_id"]), materials = request["use_equip_id"];
    require(isGod(piece), Refusal::badRequest);
    require(!materials.empty() && materials.size() <= mostMaterials, Refusal::nothingToStrengthenWith);
    const double highest = table("strength_rule")["god_strength_level"]["value"].number();
    double level = piece["level"].number();
    require(level < highest, Refusal::strengthIsHighest);
    // This pass only adds up the experience, because the price depends on the sum. Nothing is used
    // up until it is paid.
    int gained = 0;
    for (const Value& id : materials) {
        const Value material = pieceOf(user, id);
        require(isGod(material), Refusal::badRequest);
        gained += experienceFrom(material);
    }
    user.pay(id::gold, int(std::floor(gained * setting("god_strength_gold"))));
    // Here the materials are also checked for being worn, given twice, or the growing piece
    // itself.
    consume(user, materials, piece);

    // The entry at level + 1 is what the next level costs. At level 2 with 240 in all, and entries
    // 3 and 4 being 100 and 140, the piece gets to level 3 with 140 left, and stays there, since
    // 140 isn't more than 140.
    const Value needed = table("god_strength")[rowOf(piece)["grade"]]["exp"];
    double experience = piece["exp"].number() + gained;
    // Experience that just reaches the next level stays below it.
    for (; level < highest && experience > needed.at(std::size_t(level) + 1).number(); ++level)
        experience -= needed.at(std::size_t(level) + 1).number();
    piece.set("level", level);
    // The rest is kept for the next time. At the highest level the loop ends, and all that is left
    // over stays here.
    piece.set("exp", experience);
    return {{"equip_info", piece}, {"use_equip_id", materials}};
}

// Refining uses up copies of the same piece along with gold and stones, and raises the refinement
// by exactly one. The strength level isn't touched.
Value refineGod(const User& user, const Value& request)
{
    user.needsUnlocked(unlock_ids::refining);
    const Value piece = pieceOf(user, request["equip_id"]), copies = request["consume_equip_id"];
    require(isGod(piece), Refusal::badRequest);
    const int level = piece["refine_level"].integer();
    require(
        level < table("strength_rule")["god_refine_level"]["value"].number(), Refusal::refinementIsHighest);
    const Value steps = table("god_refine")[rowOf(piece)["grade"]];
    // Reads a column for the coming step: at refinement 0 that is entry 1.
    const auto step
        = [&](std::string_view column) { return steps[column].at(std::size_t(level) + 1).integer(); };
    // The number of copies has to be exact; more are refused just as fewer are.
    require(int(copies.size()) == step("refine_cost"), Refusal::nothingToStrengthenWith);
    for (const Value& id : copies)
        require(pieceOf(user, id)["equip_template_id"] == piece["equip_template_id"], Refusal::badRequest);
    user.pay(id::gold, step("gold_cost"));
    user.pay(step("stone_id"), step("stone_number"), Refusal::notEnoughRefiningStones);
    consume(user, copies, piece);
    piece.set("refine_level", level + 1);
    return {{"equip_info", piece}, {"consume_equip_id", copies},
        {"consume_item", {{"item_template_id", step("stone_id")}, {"item_count", step("stone_number")}}}};
}

// --- the bag

int priceOf(const Value& piece)
{
    // Strength and refinement add to the basic price by the level. With 100, 20 for each level and
    // 50 for each refinement, a piece at level 3 refined once brings 210.
    const Value row = rowOf(piece);
    return int(row["sell"].number() + row["sell_strength"].number() * piece["level"].number()
        + row["sell_refine"].number() * piece["refine_level"].number());
}

Value sell(const User& user, const Value& request)
{
    user.needsUnlocked(unlock_ids::sellingEquipment);
    int gold = 0;
    for (const Value& id : request["equip_id_vec"]) {
        const Value piece = pieceOf(user, id);
        require(!isWorn(piece), Refusal::equipmentIsWorn);
        require(priceOf(piece) > 0, Refusal::equipmentNotForSale);
        gold += priceOf(piece);
        // Removed within the loop, so that an id given twice is refused by pieceOf rather than
        // paid for again.
        remove(user, piece);
    }
    user.give(id::gold, gold);
    return {{"coin", gold}, {"equip_id_vec", request["equip_id_vec"]}};
}

Value enlargeBag(const User& user, const Value&)
{
    const int places = user["equip"]["max_equip_count"].integer();
    require(places < largestBag, Refusal::equipmentBagIsLargest);
    user.pay(id::diamonds, int(setting("UNLOCK_EQUIP_BAG_BASE_CONSUME")));
    // The last step may be smaller at the same price: from 295 places with a step of 10 the bag
    // gets to 300.
    const int more = std::min(places + int(setting("ONCE_UNLOCK_EQUIP_BAG_SLOTS")), largestBag);
    user["equip"].set("max_equip_count", more);
    return {{"max_slot", more}};
}

// --- fragments

bool isFragment(int id)
{
    // A fragment is an item whose row names the equipment that it makes. The same test picks the
    // fragments out of the user's items for EquipPieceInfoReq.
    return table("item")[id]["equipment_id"].number() > 0;
}

Value compose(const User& user, const Value& request)
{
    const int fragment = request["itemplate_id"].integer();
    require(isFragment(fragment), Refusal::noSuchItem);
    const Value row = table("item")[fragment];
    // Room is asked for first, so that no fragments are spent on a piece that has no place.
    user.needsRoom(row["equipment_id"].integer(), 1);
    user.pay(fragment, row["piece"].integer(), Refusal::notEnoughEquipmentPieces);
    user.give(row["equipment_id"].integer(), 1);
    // The new piece is read from the end of the list, which relies on give adding it there.
    return {{"itemplate_id", fragment}, {"count", user.count(fragment)},
        {"equip_info", pieces(user).at(pieces(user).size())}};
}

// --- exchange

void needsToBeOffered(const std::string& targets, const Value& target)
{
    // The targets are one text with commas between the ids, so whole entries are compared: with
    // "101,102" the target 102 is offered, 10 isn't.
    const auto offered = text::split(targets, ",");
    require(target && std::ranges::find(offered, target.text()) != offered.end(), Refusal::notExchangeable);
}

Value exchange(const User& user, const Value& request)
{
    const Value piece = pieceOf(user, request["equip_id"]), target = request["target_equip_template_id"];
    needsToBeOffered(table("equip_exchange")[piece["equip_template_id"]]["relation_id"].text(), target);
    // The wearer keeps the piece through the exchange, so the new kind has to fit his position. An
    // unworn piece can become any that is offered.
    if (isWorn(piece))
        needsToFit(table("equip")[target], user.role(piece["role_template_id"].integer()));
    // Only the kind changes. The id, the level and the wearer stay with the piece.
    piece.set("equip_template_id", target);
    return {{"exchange_equip_info", piece}};
}

Value exchangeFragments(const User& user, const Value& request)
{
    const int fragment = request["equip_piece_id"].integer(), count = request["num"].integer();
    const Value target = request["target_equip_piece_id"];
    needsToBeOffered(table("fragment_exchange")[fragment]["new_id"].text(), target);
    // A negative count would pass the test for the stack below, so it has to be refused here.
    require(count > 0, Refusal::badRequest);
    // The whole count has to fit: with a stack of 99 and 95 in it, 4 can be exchanged and 5 are
    // refused.
    require(count <= table("item")[target]["STACK"].integer() - user.count(target.integer()),
        Refusal::itemStackIsFull);
    user.pay(fragment, count, Refusal::notEnoughEquipmentPieces);
    user.give(target.integer(), count);
    return {};
}

const Handlers handlers{
    {"equip.EquipInfoReq", [](const User& user, const Value&) { return user["equip"]; }},
    {"equip.EquipPieceInfoReq", [](const User& user, const Value&) { return user.items(isFragment); }},
    {"equip.EquipItemReq", putOn},
    {"equip.UnequipItemReq", takeOff},
    {"equip.UpgradeEquipReq", strengthen},
    {"equip.StrengthenGoldEquipReq", strengthenGod},
    {"equip.RefineGoldEquipReq", refineGod},
    {"equip.SellEquipReq", sell},
    {"equip.UnlockEquipBagReq", enlargeBag},
    {"equip.ComposeEquipPieceReq", compose},
    {"equip.ExchangeEquipReq", exchange},
    {"equip.ExchangeEquipPieceReq", exchangeFragments},
};

const News news{
    [](const User& user, const Value& told) { told.set("euqip_bag_full", user.freePlaces() == 0); }};

}

}
