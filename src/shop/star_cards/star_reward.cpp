/*
 * Writes up to three prizes of one ranking place into a label and copies of it. The ids, names and
 * counts are split into cells and read side by side; wordsFor() turns each triple into a text and
 * a colour, and showStarReward() finds a place for it.
 */
#include "shop/star_cards/star_reward.h"

#include <algorithm>
#include <array>
#include <string>

#include "core/text.h"
#include "foundation/data/global_data.h"
#include "foundation/data/table_cells.h"
#include "foundation/icons/icon_manager.h"
#include "shop/scouting/drawn.h"

namespace {

constexpr std::size_t mostThings = 3;
constexpr double fontSize = 18, lineGap = 5;
constexpr Colour itemColour{245, 70, 240};
constexpr std::array ranks{"S级", "A级", "B级", "C级"};

struct Words {
    std::string text; // "" for what isn't told
    Colour colour;
};

Words wordsFor(const Value& id, const std::string& name, int count)
{
    if (IconManager::isJRVPlayer(id)) {
        const Value player = global_data::player_data[id];
        const int rank = player["rank_id"].integer();
        // The ranks 1 to 4 pick a letter, so 2 gives "A级"; any other rank leaves the letter out
        // instead of reading beyond the array.
        const char* const letter = rank >= 1 && rank <= int(ranks.size()) ? ranks[std::size_t(rank - 1)] : "";
        return {text::format("%s%d星%s  ", {letter, scouting::starsFor(player, count), name}),
            IconManager::player_rank_color(rank)};
    }
    if (IconManager::isItem(id))
        return {text::format("%s x %d   ", {name, count}), itemColour};
    return {};
}

}

void showStarReward(TextLabel& label, const Value& ids, const Value& names, const Value& counts)
{
    const Value allIds = global_data::cells(ids), allNames = global_data::cells(names),
                allCounts = global_data::cells(counts);
    // The shortest list decides: with 3 ids, 2 names and 3 counts, two things are shown.
    const std::size_t things = std::min({allIds.size(), allNames.size(), allCounts.size(), mostThings});
    label.setFontSize(fontSize);
    for (std::size_t n = 1; n <= things; ++n) {
        const Value count = allCounts.at(n);
        const auto [words, colour] = wordsFor(allIds.at(n), allNames.at(n).text(), count.integer());
        // A thing without a count or of an unknown sort is passed over. Its place stays empty,
        // because the positions below go by n and not by how many have been shown.
        if (count.text().empty() || words.empty())
            continue;
        TextLabel* shown = &label;
        if (n > 1) {
            const auto copy = std::static_pointer_cast<TextLabel>(label.clone());
            // The second thing stands to the right of the label and the third below it. The
            // label's width is measured after the first words have been set, so the first thing
            // has to be handled before the second.
            copy->setPosition(label.position()
                + (n == 2 ? Vec2{label.size().width, 0} : Vec2{0, -label.size().height - lineGap}));
            // The copies stay with the parent, and a second call for the same label would add more
            // on top of them. Call it once for each label.
            label.parent()->add(copy);
            shown = copy.get();
        }
        shown->setText(words);
        IconManager::colourName(*shown, colour);
    }
}
