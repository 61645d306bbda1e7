// How much of each point a shape covers, 0 to 1, and the soft edges made from that.
#pragma once

#include <vector>

struct Mask {
    Mask(int w, int h)
        : width(w)
        , height(h)
        , cover(static_cast<std::size_t>(w) * h)
    {
    }
    float& at(int x, int y) { return cover[static_cast<std::size_t>(y) * width + x]; }
    float at(int x, int y) const { return cover[static_cast<std::size_t>(y) * width + x]; }

    void blur(double deviation); // Gaussian; what lies outside counts like the border
    void invert();
    void multiply(const Mask& other);

    int width, height;
    std::vector<float> cover;
};
