// The match's own random generator. Client and game server must draw the same numbers from the same
// seed, so nothing here may depend on the platform.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <span>

namespace simulation {

class ZeroRand {
public:
    explicit ZeroRand(double seed = 1) { randomseed(seed); }

    void randomseed(double seed);

    double random();          // 0 <= f < 1
    int random(int m);        // 1 to m
    int random(int m, int n); // m to n, in either order

    // Numbers of 31 bits, as the others are made from.
    void fill(std::span<std::uint32_t> numbers);
    std::uint32_t raw();
    static double fraction(std::uint32_t raw)
    {
        constexpr std::uint32_t largest = 2147483647;
        return raw == largest ? 0 : raw / double(largest);
    }

private:
    void turn();

    std::array<std::uint32_t, 31> ring;
    std::size_t next = 0;
};

// What each of a match's draw streams decides.
enum class Stream : std::uint8_t {
    side,     // inside or outside attack
    position, // who attacks
    shotType,
    organised, // or stolen
    stealer,
    passiveSkill,
    shot,
    block,
    reboundSide,
    rebounder,
};

// One stream for each kind of decision, filled before the match and read round and round: how often one
// kind is drawn never changes what the others get.
class DrawStreams {
public:
    explicit DrawStreams(ZeroRand& random);
    double draw(Stream stream)
    {
        const auto n = std::size_t(stream);
        std::size_t& cursor = cursors[n];
        const std::uint32_t number = drawn[n * length + cursor];
        cursor = cursor + 1 == length ? 0 : cursor + 1;
        return ZeroRand::fraction(number);
    }

private:
    static constexpr std::size_t count = 10;
    static constexpr std::size_t length = 384;

    std::array<std::uint32_t, count * length> drawn; // one stream after the other
    std::array<std::size_t, count> cursors{};
};

}
