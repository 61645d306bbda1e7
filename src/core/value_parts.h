// What lists and records are made of inside. Only value.cpp and those who build values in bulk look in here.
#pragma once

#include <bit>
#include <limits>
#include <span>
#include <vector>

#include "core/value.h"

// The field names of a record, in order. The rows of a table mostly have the same ones, so records
// share them until one changes its own.
struct Value::Keys {
    static constexpr std::size_t missing = std::numeric_limits<std::size_t>::max();

    std::size_t find(std::string_view name) const;
    void add(std::string_view name); // one that is not there yet
    void remove(std::size_t place);

    std::uint32_t references = 1;
    std::vector<Value> names;

private:
    struct Slot {
        std::uint32_t hash = 0;
        std::uint32_t place = 0; // counted from 1; 0 is free
    };
    void index();
    void enter(std::size_t place); // of a name, counted from 1

    std::vector<Slot> slots; // a hash table of the names, once there are more than a few
};

struct Value::Container : Value::Box {
    explicit Container(Kind k) noexcept { kind = k; }
    Container(const Container&) = delete;
    Container& operator=(const Container&) = delete;
    ~Container() { shareKeys(nullptr); }

    std::size_t find(std::string_view name) const { return keys ? keys->find(name) : Keys::missing; }
    void shareKeys(Keys* others) noexcept;
    Keys& ownKeys();
    void remove(std::size_t place);

    std::vector<Value> items;
    Keys* keys = nullptr;        // none in lists, and in records that never had a field
    Iterator* loops = nullptr;   // those under way over the items
    Container* doomed = nullptr; // the next one to be freed
};

// Makes whole lists and records at once, from items that it takes over.
class ValueBuilder {
public:
    using Keys = Value::Keys;
    static Value list(std::span<Value> items);
    static Value record(Keys& keys, std::span<Value> items);
    static void release(Keys* keys) noexcept;
};
