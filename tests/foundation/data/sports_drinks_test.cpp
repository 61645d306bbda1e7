// Which drinks a tired team is given.
#include "foundation/data/sports_drinks.h"

#include <gtest/gtest.h>

// Runs a table of cases through the choice of drinks: the fewest large ones that the smaller ones
// can't replace, and nothing if all together fall short.
TEST(SportsDrinks, LargeOnesFirstAndNoneTooMany)
{
    using sports_drinks::Counts;
    const Value items{
        {"403001", {{"PARAMETER", 20}}}, {"403002", {{"PARAMETER", 50}}}, {"403003", {{"PARAMETER", 100}}}};
    const struct {
        double energy;
        Counts held; // small, middle, large
        // No value means that the stock falls short: 20 + 100 is less than 130. Three zeros mean
        // that nothing is needed.
        std::optional<Counts> needed;
    } cases[]{
        {90, {2, 1, 1}, {{2, 1, 0}}},
        {45, {3, 1, 0}, {{3, 0, 0}}},
        {45, {2, 1, 0}, {{0, 1, 0}}}, // the middle one does without the small ones
        {95, {1, 0, 1}, {{0, 0, 1}}},
        {190, {1, 3, 1}, {{0, 2, 1}}},
        {190, {1, 1, 2}, {{0, 0, 2}}},
        {170, {1, 1, 1}, {{1, 1, 1}}},
        {130, {1, 0, 1}, {}},
        {0, {0, 0, 0}, {{0, 0, 0}}},
    };
    // Drink ids follow each other, so the distance from the first is the index into held.
    for (const auto& [energy, held, needed] : cases)
        EXPECT_EQ(sports_drinks::needed(energy, items,
                      [&](int drink) { return held.at(std::size_t(drink - thing_ids::energyDrinks[0])); }),
            needed)
            << energy;
}
