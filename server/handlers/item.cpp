// What the user carries: his bag, training books, and what he sells and opens.
#include "server/handlers.h"
#include "server/ids.h"
#include "server/mails.h"
#include "server/tables.h"

namespace server {

namespace {

bool isBook(int id)
{
    return id::trainingBooks.holds(id);
}

// Pieces of equipment have a page of their own, too (equip.cpp).
bool isInBag(int id)
{
    return !isBook(id) && table("item")[id]["equipment_id"].number() == 0;
}

Value sell(const User& user, const Value& request)
{
    const int id = request["item_template_id"].integer(), count = request["item_count"].integer();
    const int price = table("item")[id]["GOLD"].integer();
    require(price > 0, Refusal::notForSale);
    user.pay(id, count);
    user.give(id::gold, Value(double(price) * count).integer());
    return {{"item_template_id", id}, {"item_count", user.count(id)}};
}

Value sellJunk(const User& user, const Value& request)
{
    for (const Value& junk : request["item_list"])
        sell(user, junk);
    return {};
}

// The voucher brings a code for a real jersey. When all codes are gone the user keeps it.
Value orderJersey(const User& user)
{
    constexpr int ended = 1;
    const Value codes = user.world["item"]["jersey_codes"];
    if (codes.empty())
        return {{"item_id", id::jerseyVoucher}, {"item_count", 0}, {"err_code", ended}};
    user.pay(id::jerseyVoucher, 1);
    sendMail(user, mail_ids::jerseyCode, {codes.at(1)});
    codes.removeAt(1);
    return {{"item_id", id::jerseyVoucher}, {"item_count", 1}};
}

// Fragments for anybody turn into those of his first five, of whom they need them more who can gain stars.
Value turnIntoFragments(const User& user, int count)
{
    constexpr std::size_t starters = 5;
    constexpr int mostStars = 5;
    const Value places = user.lineup("kTeamAttack")["role_info_vec"], all = Value::list(),
                inNeed = Value::list(), found = Value::list();
    for (std::size_t place = 1; place <= starters; ++place) {
        const Value player = places.at(place)["role_template_id"];
        all.push(player);
        if (user.role(player.integer())["stars"].integer() < mostStars)
            inNeed.push(player);
    }
    for (; count > 0; --count) {
        const double player = user.world.oneOf(inNeed.empty() ? all : inNeed).number();
        const Value before = find(found, "res_id", player);
        if (before)
            before.set("res_val", before["res_val"].number() + 1);
        else
            found.push({{"res_id", player}, {"res_val", 1}});
    }
    return found;
}

// A chest holds several lots, and of each the user gets one thing.
Value open(const User& user, int chest, int count)
{
    const Value lots = user.world["item"]["chests"][chest], found = Value::list();
    for (; count > 0; --count)
        for (const Value& lot : lots)
            found.push(user.world.oneOf(lot));
    return found;
}

Value use(const User& user, const Value& request)
{
    const int id = request["item_id"].integer(), count = request["item_count"].integer();
    if (id == id::jerseyVoucher)
        return orderJersey(user);
    require(id == id::anyFragments || user.world["item"]["chests"][id], Refusal::notForUse);
    user.pay(id, count);
    const Value found = id == id::anyFragments ? turnIntoFragments(user, count) : open(user, id, count);
    return {{"item_id", id}, {"item_count", count}, {"res_list", user.give(found)}};
}

const Handlers handlers{
    {"item.ItemInfoReq", [](const User& user, const Value&) { return user.items(isInBag); }},
    {"item.PracticeInfoReq", [](const User& user, const Value&) { return user.items(isBook); }},
    {"item.SellItemReq", sell},
    {"item.SellGarbageReq", sellJunk},
    {"item.UseItemReq", use},
};

}

}
