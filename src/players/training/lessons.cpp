/*
 * Derives a player's training state from the list of lessons in his record and compares what a
 * lesson takes with the kept item list. Nothing is cached: tierOf() and materials() work it out
 * anew at each call, so callers see a change only when they ask again.
 */
#include "players/training/lessons.h"

#include <algorithm>

#include "foundation/data/global_data.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/user/lists.h"

namespace lessons {

namespace {

constexpr int perPosition = 100'000, perPart = 1000; // in the ids of lessons

struct Columns {
    std::string_view item, count;
};
constexpr std::array<Columns, 3> needs{{{"item1", "num1"}, {"item2", "num2"}, {"item3", "num3"}}};

Value held(const Value& item)
{
    const Value items = SceneManager::getKeepData("item.PracticeInfoRes")["item_info_vec"];
    return Global_Config::getTableCell(items, "item_template_id", item);
}

}

int Tier::lessonsDone() const
{
    // Stops before the fifth flag, the breakthrough.
    return int(std::count(done.begin(), done.begin() + parts, true));
}

Tier tierOf(const Role& role)
{
    Tier tier;
    // The lower bound is the best level so far, so this finds the highest one, limited to
    // highestTier: levels 3 and 2 give 3. Without lessons it stays 1.
    for (const Value& lesson : role.lessons())
        tier.number = std::clamp(lesson["level"].integer(), tier.number, highestTier);
    // Needs a second pass, because only lessons of the highest level count. Parts outside 1 to 5
    // are ignored.
    for (const Value& lesson : role.lessons())
        if (const int part = lesson["apart"].integer();
            lesson["level"].integer() == tier.number && part >= 1 && part <= breakthrough)
            tier.done[std::size_t(part) - 1] = true;
    // A finished breakthrough in tier 3 gives tier 4 with nothing done. In tier 10 there is no
    // next one, so all flags stay.
    if (tier.done.back() && tier.number < highestTier)
        return {.number = tier.number + 1};
    return tier;
}

Value idOf(const Value& card, int part, int tier)
{
    // Position 2, part 3 and tier 4 give 203004.
    return card["pos_1"].integer() * perPosition + part * perPart + tier;
}

Value row(const Value& lesson)
{
    return global_data::lesson[lesson];
}

std::vector<Material> materials(const Value& row)
{
    std::vector<Material> found;
    // Slots without an item id are left out, so the result may be shorter than `needs`.
    for (const auto& [item, count] : needs)
        if (const Value id = row[item]; id.number() > 0)
            found.push_back({id, row[count].number(), held(id)["item_count"].number()});
    return found;
}

void consume(const Value& row)
{
    for (const Material& material : materials(row))
        if (const Value entry = held(material.id))
            entry.set("item_count", std::max(0.0, material.held - material.needed));
}

bool isReady(const Value& row, const Role& role)
{
    const auto needed = materials(row);
    // A row that names no materials is never ready; all_of alone would say yes to an empty list.
    return !needed.empty() && role.level() >= row["prelevel"].number()
        && std::ranges::all_of(needed, [](const Material& one) { return one.held >= one.needed; });
}

}
