/*
 * Reckons a tactic's effect for a position from its row, and filters all_tactics for those with no
 * relation to it.
 */
#include "foundation/data/tactic_rules.h"

#include <algorithm>
#include <array>

#include "foundation/data/global_data.h"

namespace tactic_rules {

double effect(const Value& tactic, std::string_view position, double level)
{
    struct Columns {
        std::string_view position, effect, growth;
    };
    static constexpr Columns all[]{{"C", "C_effect", "c_up"}, {"PF", "PF_effect", "pf_up"},
        {"SF", "SF_effect", "sf_up"}, {"SG", "SG_effect", "sg_up"}, {"PG", "PG_effect", "pg_up"}};
    // `position` must be one of the five above, as the search has no fallback.
    const Columns& columns = *std::ranges::find(all, position, &Columns::position);
    // Level 1 adds no growth: an effect of 1.2 growing by 0.05 gives 1.3 at level 3.
    return tactic[columns.effect].number() + (level - 1) * tactic[columns.growth].number();
}

std::vector<Value> neutral(const Value& tactic)
{
    constexpr std::array related{"restrained_id1", "restrained_id2", "suppress_id1", "suppress_id2"};
    std::vector<Value> neutral;
    for (const auto& [key, row] : global_data::all_tactics.fields()) {
        const double id = row["ID"].number();
        const bool isRelated
            = std::ranges::any_of(related, [&](const char* column) { return tactic[column].number() == id; });
        // The same ATT_ID also rules out the tactic itself. Relations go by the ID column,
        // beginners' tactics by the table's key.
        if (row["ATT_ID"].number() != tactic["ATT_ID"].number() && !isRelated && !isBeginners(Value(key)))
            neutral.push_back(row);
    }
    return neutral;
}

bool isBeginners(const Value& id)
{
    return id.number() >= 300 && id.number() <= 303;
}

}
