// What the user carries: his bag, training books, and what he sells and opens.
#include "server/handlers.h"
#include "server/ids.h"
#include "server/mails.h"
#include "server/tables.h"

namespace server {

namespace {

constexpr int jerseyMail = 10019;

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
    user.give(id::gold, price * count);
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
    sendMail(user, jerseyMail, {codes.at(1)});
    codes.removeAt(1);
    return {{"item_id", id::jerseyVoucher}, {"item_count", 1}};
}

// A chest holds several lots, and of each the user gets one thing.
Value use(const User& user, const Value& request)
{
    const int id = request["item_id"].integer(), count = request["item_count"].integer();
    if (id == id::jerseyVoucher)
        return orderJersey(user);
    const Value lots = require(user.world["item"]["chests"][id], Refusal::notForUse);
    user.pay(id, count);
    const Value found = Value::list();
    for (int n = 0; n < count; ++n)
        for (const Value& lot : lots)
            found.push(user.world.oneOf(lot));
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
