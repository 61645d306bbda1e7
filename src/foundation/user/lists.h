// Finding, changing and removing records in the lists that the server sends. A field of each record tells
// which one it is.
#pragma once

#include <cstddef>
#include <string_view>

#include "core/value.h"

namespace Global_Config {

// The first entry whose field holds that number or long id, or the entry's key. Also of a design table.
Value getTableCell(const Value& table, std::string_view field, const Value& wanted, bool wantKey = false);

}

namespace lists {

std::size_t placeOf(
    const Value& list, std::string_view field, const Value& id);         // from 1; 0 when it isn't there
bool remove(const Value& list, std::string_view field, const Value& id); // whether it was there

// The same records by what that field of each says: a change to one shows in both.
Value byId(const Value& list, std::string_view field);

// In a list of {item_template_id, item_count}. What is used up leaves the list.
double countOf(const Value& items, const Value& id);
void setCount(const Value& items, const Value& id, double count);
bool changeCount(const Value& items, const Value& id, double by); // false when the list doesn't have it
Value merged(const Value& items); // a list of its own with each thing once, in the order of the first ones

}
