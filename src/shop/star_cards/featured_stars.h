// The stars whom the limited draws have this time, one after the other.
#pragma once

#include <cstddef>
#include <string>
#include <vector>

#include "engine/widgets/image.h"
#include "engine/widgets/text_label.h"

class FeaturedStars {
public:
    FeaturedStars(const Node& screen, std::vector<std::string> ids);
    FeaturedStars(const FeaturedStars&) = delete;

private:
    void turn(std::size_t steps); // to the right
    void show();

    const std::vector<std::string> players;
    std::size_t current = 0;
    TextLabel& name;
    Image& picture;
};
