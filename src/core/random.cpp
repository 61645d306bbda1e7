/*
 * Takes random numbers from one 64-bit Mersenne Twister, shared by the process and seeded at its
 * first use; integer() scales what fraction() draws.
 */
#include "core/random.h"

#include <cstdlib>
#include <random>

#include "core/clock.h"

namespace chance {

namespace {

std::mt19937_64& generator()
{
    static std::mt19937_64 generator{now()};
    return generator;
}

}

std::optional<std::uint64_t> given()
{
    const char* const number = std::getenv("CLUB_CHANCE");
    return number ? std::optional(std::strtoull(number, nullptr, 10)) : std::nullopt;
}

std::uint64_t now()
{
    return given().value_or(std::uint64_t(clocks::now()));
}

void seed(std::uint64_t seed)
{
    generator().seed(seed);
}

int integer(int lowest, int highest)
{
    if (highest <= lowest)
        return lowest;
    // Counted in doubles, since the span of the widest range overflows an int. From 1 to 6 the
    // count is 6, and a fraction of 0.5 gives 1 + 3 = 4.
    const double count = double(highest) - lowest + 1;
    return int(lowest + std::int64_t(fraction() * count));
}

double fraction()
{
    constexpr double steps = 1ull << 53; // as many as a double tells apart below 1
    return double(generator()() >> 11) / steps;
}

}
