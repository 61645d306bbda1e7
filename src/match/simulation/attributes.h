// The fourteen numbers that a match knows of every player, always gone through in this order.
#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <string_view>

namespace simulation {

enum class Attribute : std::uint8_t {
    dribble,
    pass,
    disturb,
    steal,
    point2,
    point3,
    dunk,
    block,
    rebound,
    // Skill values: added to chances as they are, whatever the player's energy.
    atk,
    def,
    hitRate,
    hitRate3,
    hitDunk,
};

inline constexpr std::size_t attributeCount = 14;
inline constexpr std::size_t baseAttributeCount = 9;

// As tables and match inputs spell them.
inline constexpr std::array<std::string_view, attributeCount> attributeNames{"dribble", "pass", "disturb",
    "steal", "point2", "point3", "dunk", "block", "rebound", "atk", "def", "hit_rate", "hit_rate3",
    "hit_dunk"};

class AttributeValues {
public:
    double& operator[](Attribute key) { return values[std::size_t(key)]; }
    double operator[](Attribute key) const { return values[std::size_t(key)]; }
    double& operator[](std::size_t n) { return values[n]; }
    double operator[](std::size_t n) const { return values[n]; }

private:
    std::array<double, attributeCount> values{};
};

}
