// What screens ask of the tables: prices, pictures, schedules and clean texts.
#include <algorithm>

#include "core/text.h"
#include "foundation/data/global_data.h"

namespace global_data {

namespace {

constexpr int season = 31; // whose schedules are played

bool isPriceColumn(std::string_view name)
{
    return name.find("_buying") != std::string_view::npos || name == "Cost" || name == "price";
}

// The first column that counts as a price decides, even when it holds 0. Nothing comes back only
// if no column counts or that column is empty.
Value priceOf(const Value& row)
{
    for (const auto& [column, value] : row.fields())
        if (isPriceColumn(column))
            return value;
    return {};
}

Value schedule(Value& kept, std::string_view fileName)
{
    // Read only while `kept` is nothing, so later calls reuse what is stored there. The season
    // replaces %d, as in team_schedule31.txt.
    if (kept.isNone())
        kept = load_datafile(text::format(fileName, {season}));
    return kept;
}

std::string lowerCase(std::string text)
{
    // Only A to Z change, so the bytes of other characters stay as they are.
    std::ranges::transform(
        text, text.begin(), [](char c) { return c >= 'A' && c <= 'Z' ? char(c - 'A' + 'a') : c; });
    return text;
}

}

double diamondBuyingCost(double n, const Value& priceTable)
{
    if (const Value price = priceOf(priceTable[n]); !price.isNone())
        return price.number();
    // Without a price of its own, the n-th purchase costs as much as the dearest row: after 10, 20
    // and 50, a fourth costs 50. An empty table gives 0.
    double highest = 0;
    for (const Value& row : priceTable)
        highest = std::max(highest, priceOf(row).number());
    return highest;
}

Value atLevel(const Value& row, std::string_view column, double level, Listed counts)
{
    const Value levels = row["str_lv"];
    Value found;
    // Both lists run in parallel, with places from 1. For levels 1, 5, 5 and level 5,
    // Listed::first takes place 2, otherwise the last match, place 3, stays.
    for (std::size_t place = 1; place <= levels.size(); ++place)
        if (levels.at(place).number() == level) {
            found = row[column].at(place);
            if (counts == Listed::first)
                break;
        }
    return found;
}

std::string_view getCurrencyIconByType(double type)
{
    struct Icon {
        double type;
        std::string_view file;
    };
    constexpr std::array<Icon, 5> icons{{
        {2, "Icon-Diamond-ip.png"},
        {3, "Icon-Honor-ip.png"},
        {10, "Icon-Back-To-Back-ip.png"},
        {18, "Icon-Conference-Currency-Liveness-ip.png"},
        {406015, "Icon-Cross-Basketball-ip.png"},
    }};
    const auto icon = std::ranges::find(icons, type, &Icon::type);
    return icon == icons.end() ? "Icon-Gold-ip.png" : icon->file;
}

int convertTacticsID(int tacticsId)
{
    // 302 becomes 101, while 301 and below stay.
    return tacticsId >= 302 ? tacticsId - 201 : tacticsId;
}

int convertPlayerID4LoadTexture(int playerId)
{
    // Only the last three digits count from 120000 on: 123045 becomes 100045.
    return playerId >= 120000 ? 100000 + playerId % 1000 : playerId;
}

Value data_match_schedule()
{
    return schedule(state.schedule, "team_schedule%d.txt");
}

Value data_jingying_match_schedule()
{
    return schedule(state.eliteSchedule, "team_jingying_schedule%d.txt");
}

std::string withoutForbiddenWords(const std::string& text)
{
    std::string kept = text, searched = lowerCase(text);
    for (const Value& entry : censor["FORBIDDEN"]["TEXT"]) {
        // Hyphens are stored as "%-"; everything else is plain text.
        const std::string word = lowerCase(text::replace(entry.text(), "%-", "-"));
        // An empty word would be found in every text, so it is skipped. The first hit turns the
        // whole result to lower case; without one the text returns unchanged.
        if (!word.empty() && searched.find(word) != std::string::npos)
            kept = searched = text::replace(searched, word, "");
    }
    return kept;
}

}
