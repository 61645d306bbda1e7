/*
 * Checks the random numbers and the sorting on which a repeatable match depends. ZeroRand is held
 * against fixed numbers and against the C library's random(), then its fractions, ranges and the
 * streams built on it are tried. The sorting tests pin down the order that engineSort gives to
 * equal elements, which a standard sort leaves open.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <array>
#include <cstdlib>
#include <numeric>
#include <vector>

#include "match/simulation/engine_sort.h"
#include "match/simulation/zero_rand.h"

namespace {

using namespace simulation;

TEST(ZeroRand, DrawsWhatTheServerDraws)
{
    struct Row {
        double seed;
        std::array<std::uint32_t, 3> numbers;
    };
    // Seeds 0, 1 and 1.9 must give the same numbers: a fraction is dropped, and 0 counts as 1.
    for (const Row& row :
        {Row{1, {1804289383, 846930886, 1681692777}}, Row{0, {1804289383, 846930886, 1681692777}},
            Row{1.9, {1804289383, 846930886, 1681692777}}, Row{761, {1521134217, 710491995, 629628065}},
            Row{2147483647, {1065668062, 2142264300, 1066566375}}}) {
        ZeroRand random(row.seed);
        for (const std::uint32_t number : row.numbers)
            EXPECT_EQ(random.raw(), number) << "seed " << row.seed;
    }
}

TEST(ZeroRand, FollowsTheLibraryFunctionForALongTime)
{
    for (const unsigned seed : {2u, 4711u, 127773u, 2147483646u}) {
        ZeroRand random(seed);
        // srandom() sets the library's one global generator, so nothing else may call random()
        // during the loop, or the two sequences drift apart.
        srandom(seed);
        for (int i = 0; i < 5000; ++i)
            ASSERT_EQ(random.raw(), std::uint32_t(::random())) << "seed " << seed << ", number " << i;
    }
}

TEST(ZeroRand, MapsToFractionsAndRanges)
{
    ZeroRand random(761);
    // The first raw number for 761 is 1521134217; divided by 2147483647 it gives 0.70833.
    EXPECT_EQ(random.random(), 0.7083333179859134);
    EXPECT_EQ(random.random(), 0.3308486171676072);
    EXPECT_EQ(random.random(), 0.29319341540950977);
    // The largest raw number would come out as 1 by that division, but has to give 0, which keeps
    // fractions below 1.
    EXPECT_EQ(ZeroRand::fraction(2147483647), 0);
    EXPECT_EQ(random.random(0), 1);
    std::array<int, 6> seen{};
    for (int i = 0; i < 200; ++i)
        ++seen.at(std::size_t(random.random(5, 2)));
    EXPECT_EQ(seen[0] + seen[1], 0);
    EXPECT_TRUE(std::all_of(seen.begin() + 2, seen.end(), [](int times) { return times > 0; }));
}

TEST(DrawStreams, RepeatAfterTheirLengthAndKeepApart)
{
    ZeroRand random(5);
    DrawStreams streams(random);
    // The copy is taken before any draw, so it shows what the organised stream gives when no other
    // stream has been used.
    DrawStreams untouched = streams;
    const double first = streams.draw(Stream::shotType);
    // With the first draw this makes 384, so the draw after the loop is number 385 and must start
    // the stream over.
    for (int i = 1; i < 384; ++i)
        streams.draw(Stream::shotType);
    EXPECT_EQ(streams.draw(Stream::shotType), first);
    EXPECT_EQ(streams.draw(Stream::organised), untouched.draw(Stream::organised));
}

TEST(EngineSort, FixesTheOrderOfEqualElements)
{
    struct Row {
        std::vector<double> keys;
        std::vector<int> order; // of the original positions
    };
    // Five equal keys end as 1, 4, 3, 2, 5, so the sort isn't stable, and the exact order is part
    // of what is expected.
    for (const Row& row : {Row{{1, 1, 1, 1, 1}, {1, 4, 3, 2, 5}}, Row{{1, 1, 1, 1}, {1, 3, 2, 4}},
             Row{{1, 1, 1}, {1, 2, 3}}, Row{{1, 1.1, 1.1, 1, 1}, {3, 2, 4, 1, 5}}, Row{{}, {}}}) {
        std::vector<int> places(row.keys.size());
        std::iota(places.begin(), places.end(), 1);
        // Places count from 1, keys from 0. The comparison uses >, so the highest key comes first.
        const auto key = [&](int place) { return row.keys[std::size_t(place) - 1]; };
        engineSort(std::span(places), [&](int a, int b) { return key(a) > key(b); });
        EXPECT_EQ(places, row.order);
    }
}

TEST(EngineSort, SortsAndSurvivesNonsense)
{
    std::vector<int> numbers(1000);
    ZeroRand random(3);
    std::ranges::generate(numbers, [&] { return random.random(100); });
    std::vector<int> sorted = numbers;
    std::ranges::sort(sorted);
    engineSort(std::span(numbers), std::less<>());
    EXPECT_EQ(numbers, sorted);

    // A comparison that is always true breaks the rules of std::sort. engineSort must still come
    // to an end and keep all elements; sorting them afterwards shows that none was lost or
    // doubled.
    engineSort(std::span(numbers), [](int, int) { return true; });
    std::ranges::sort(numbers);
    EXPECT_EQ(numbers, sorted);
}

}
