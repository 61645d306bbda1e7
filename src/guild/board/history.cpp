/*
 * Sorts entries by time and stacks rows upwards from 0.
 */
#include "guild/board/history.h"

#include <algorithm>

#include "foundation/screens/mylib.h"

Value guild::oldestFirst(const Value& entries, std::string_view timeField)
{
    return mylib::sorted(entries,
        [&](const Value& a, const Value& b) { return a[timeField].number() < b[timeField].number(); });
}

void guild::stackRows(ScrollView& list, double gap)
{
    double y = 0;
    for (const auto& row : list.children()) {
        const auto [width, height] = row->size();
        const Vec2 anchor = row->anchor();
        row->setPosition((list.size().width - width) / 2 + width * anchor.x, y + height * anchor.y);
        y += height + gap;
    }
    // The loop adds the gap after the last row too: two rows of 100 with gap -40 end at y 120 but
    // reach up to 160, so 40 is put back.
    list.setInnerSize({list.size().width, y + std::max(0.0, -gap)});
}
