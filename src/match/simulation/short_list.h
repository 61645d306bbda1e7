// A list that is nearly always very short: the usual number of items needs no memory of its own. A match
// report holds hundreds of them.
#pragma once

#include <array>
#include <cstddef>
#include <vector>

namespace simulation {

template <class Item, std::size_t Usual> class ShortList {
public:
    void push_back(const Item& item)
    {
        if (count < Usual) {
            few[count++] = item;
            return;
        }
        if (count == Usual)
            many.assign(few.begin(), few.end());
        many.push_back(item);
        ++count;
    }

    std::size_t size() const { return count; }
    bool empty() const { return count == 0; }
    const Item* data() const { return count <= Usual ? few.data() : many.data(); }
    Item* data() { return count <= Usual ? few.data() : many.data(); }
    const Item* begin() const { return data(); }
    const Item* end() const { return data() + count; }
    const Item& operator[](std::size_t place) const { return data()[place]; }
    Item& back() { return data()[count - 1]; }

private:
    std::array<Item, Usual> few;
    std::size_t count = 0;
    std::vector<Item> many; // all of them, once they are more than usual
};

}
