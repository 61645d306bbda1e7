/*
 * Blurs a mask by going down its columns, turning it on its side, going down the columns again and
 * turning it back, as a Gaussian may be split into its two directions. Narrow blurs weigh each
 * neighbour, wide ones take running means at a cost that doesn't grow with the width. Inverting
 * and multiplying serve to make shade within a shape.
 */
#include "blur.h"

#include <algorithm>
#include <cmath>

namespace {

// Narrow blurs need the true bell curve; wide ones are made of three running means, whatever their width.
constexpr double widestBell = 3;

// All of these work down the columns, a whole row at a time, which is how memory likes it.
void bell(Mask& mask, double deviation)
{
    // The rows are read from a copy, as those above have already been overwritten.
    const Mask before = mask;
    const int reach = static_cast<int>(std::ceil(deviation * 3)), width = mask.width;
    std::vector<float> weights(static_cast<std::size_t>(reach) + 1);
    float sum = 0;
    for (int n = 0; n <= reach; ++n) {
        weights[n] = static_cast<float>(std::exp(-n * n / (2 * deviation * deviation)));
        // All but the middle weight are used twice, above and below. With a deviation of 1 the sum
        // is about 2.51 and the middle gets 0.4 of it; dividing by the sum keeps an even area as
        // it is.
        sum += n == 0 ? weights[n] : 2 * weights[n];
    }
    for (int y = 0; y < mask.height; ++y) {
        float* row = &mask.at(0, y);
        const float* middle = &before.cover[static_cast<std::size_t>(y) * width];
        for (int x = 0; x < width; ++x)
            row[x] = middle[x] * (weights[0] / sum);
        for (int n = 1; n <= reach; ++n) {
            const float weight = weights[n] / sum;
            const float* above = &before.cover[static_cast<std::size_t>(std::max(0, y - n)) * width];
            const float* below
                = &before.cover[static_cast<std::size_t>(std::min(mask.height - 1, y + n)) * width];
            for (int x = 0; x < width; ++x)
                row[x] += (above[x] + below[x]) * weight;
        }
    }
}

void runningMean(Mask& mask, int reach)
{
    const Mask before = mask;
    const int width = mask.width;
    const auto rowAt = [&](int y) {
        return &before.cover[static_cast<std::size_t>(std::clamp(y, 0, mask.height - 1)) * width];
    };
    // Holds, for each column, the sum of the 2 * reach + 1 rows around the current one. Going down
    // a row adds the one that enters and takes off the one that leaves; doubles keep rounding
    // errors from piling up.
    std::vector<double> sums(static_cast<std::size_t>(width));
    for (int n = -reach; n <= reach; ++n)
        for (int x = 0; x < width; ++x)
            sums[x] += rowAt(n)[x];
    const double share = 1.0 / (2 * reach + 1);
    for (int y = 0; y < mask.height; ++y) {
        float* row = &mask.at(0, y);
        const float *entering = rowAt(y + reach + 1), *leaving = rowAt(y - reach);
        for (int x = 0; x < width; ++x) {
            row[x] = static_cast<float>(sums[x] * share);
            sums[x] += entering[x] - leaving[x];
        }
    }
}

Mask turned(const Mask& mask)
{
    // Reads along rows but writes along columns; small blocks keep both within the cache.
    constexpr int block = 16;
    Mask result(mask.height, mask.width);
    for (int top = 0; top < mask.height; top += block)
        for (int left = 0; left < mask.width; left += block)
            for (int y = top; y < std::min(top + block, mask.height); ++y)
                for (int x = left; x < std::min(left + block, mask.width); ++x)
                    result.at(y, x) = mask.at(x, y);
    return result;
}

void soften(Mask& mask, double deviation)
{
    if (deviation <= widestBell) {
        bell(mask, deviation);
        return;
    }
    // Three means over 2r + 1 rows have a variance of ((2r + 1)² - 1) / 4, solved here for r. A
    // deviation of 5.5 gives r = 5, which is 11 rows and a true deviation of 5.48.
    const int reach
        = std::max(1, static_cast<int>(std::lround((std::sqrt(4 * deviation * deviation + 1) - 1) / 2)));
    for (int pass = 0; pass < 3; ++pass)
        runningMean(mask, reach);
}

}

void Mask::blur(double deviation)
{
    // Too little to be seen, and 0 would make bell divide by zero.
    if (deviation < 0.05)
        return;
    soften(*this, deviation);
    Mask across = turned(*this);
    soften(across, deviation);
    *this = turned(across);
}

void Mask::invert()
{
    for (float& value : cover)
        value = 1 - value;
}

void Mask::multiply(const Mask& other)
{
    // Both masks must have the same size.
    for (std::size_t n = 0; n < cover.size(); ++n)
        cover[n] *= other.cover[n];
}
