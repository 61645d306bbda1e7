#include "match/simulation/zero_rand.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace simulation {

namespace {

constexpr std::size_t separation = 3;
constexpr std::size_t discarded = 310;                // ten turns of the ring
constexpr double largestSeed = 4611686018427387904.0; // 2^62: far beyond what a double can count to

std::int64_t floorDivide(std::int64_t a, std::int64_t b)
{
    const std::int64_t quotient = a / b;
    return a % b < 0 ? quotient - 1 : quotient;
}

std::int64_t parkMiller(std::int64_t word)
{
    const std::int64_t high = floorDivide(word, 127773);
    const std::int64_t low = word - 127773 * high;
    const std::int64_t next = 16807 * low - 2836 * high;
    return next < 0 ? next + 2147483647 : next;
}

}

// The ring keeps only the low 32 bits of its words. The seed itself may be longer, and so may sums of it,
// but no output ever shows a higher bit, and no carry comes down from there.
void ZeroRand::randomseed(double seed)
{
    const double whole = std::floor(std::clamp(seed, -largestSeed, largestSeed));
    std::int64_t word = whole == 0 ? 1 : std::int64_t(whole);
    for (std::uint32_t& place : ring) {
        place = std::uint32_t(word);
        word = parkMiller(word);
    }
    // The first word to change is the fourth one.
    std::rotate(ring.begin(), ring.begin() + separation, ring.end());
    for (std::size_t i = 0; i < discarded; i += ring.size())
        turn();
    next = ring.size();
}

void ZeroRand::fill(std::span<std::uint32_t> numbers)
{
    while (!numbers.empty()) {
        if (next == ring.size())
            turn();
        const std::size_t count = std::min(numbers.size(), ring.size() - next);
        for (std::size_t i = 0; i < count; ++i)
            numbers[i] = ring[next + i] >> 1;
        next += count;
        numbers = numbers.subspan(count);
    }
}

std::uint32_t ZeroRand::raw()
{
    std::uint32_t number;
    fill({&number, 1});
    return number;
}

// Every word grows by the one three places before it, round the ring.
void ZeroRand::turn()
{
    for (std::size_t i = 0; i < separation; ++i)
        ring[i] += ring[ring.size() - separation + i];
    for (std::size_t i = separation; i < ring.size(); ++i)
        ring[i] += ring[i - separation];
    next = 0;
}

double ZeroRand::random()
{
    return fraction(raw());
}

int ZeroRand::random(int m)
{
    return 1 + int(std::floor(random() * m));
}

int ZeroRand::random(int m, int n)
{
    if (n < m)
        std::swap(m, n);
    return int(m + std::floor(random() * (double(n) - m + 1)));
}

DrawStreams::DrawStreams(ZeroRand& random)
{
    random.fill(drawn);
}

}
