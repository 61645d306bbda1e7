// Stores pictures as PNG, quickly: the package is built often, and looked at more often than sent.
#include <algorithm>
#include <array>
#include <cstdint>
#include <cstdlib>
#include <stdexcept>
#include <vector>

#include <zlib.h>

#include "canvas.h"

namespace {

constexpr int effort = 3; // of 9; more makes files a tenth smaller and the build twice as long

void putNumber(std::string& out, std::uint32_t value)
{
    // Highest byte first, as PNG wants its numbers on every machine: 258 becomes 0, 0, 1, 2.
    for (int shift = 24; shift >= 0; shift -= 8)
        out += static_cast<char>(value >> shift);
}

void putChunk(std::string& out, std::string_view kind, std::string_view content)
{
    putNumber(out, static_cast<std::uint32_t>(content.size()));
    // The checksum covers the kind and the content but not the length, so its start is marked
    // after the length has been written.
    const std::size_t start = out.size();
    out += kind;
    out += content;
    const auto* bytes = reinterpret_cast<const Bytef*>(out.data() + start);
    putNumber(out, static_cast<std::uint32_t>(crc32(0, bytes, static_cast<uInt>(out.size() - start))));
}

// Red, green, blue and straight alpha; without alpha when all of the picture is opaque.
std::vector<std::uint8_t> texels(const std::uint8_t* row, int width, bool isOpaque)
{
    std::vector<std::uint8_t> result;
    result.reserve(static_cast<std::size_t>(width) * 4);
    for (int x = 0; x < width; ++x) {
        std::uint32_t texel;
        // Copying the four bytes into an integer avoids any demand on how the row is aligned.
        std::copy_n(row + x * 4, 4, reinterpret_cast<std::uint8_t*>(&texel));
        const std::uint32_t alpha = texel >> 24;
        for (const int shift : {16, 8, 0}) {
            const std::uint32_t part = texel >> shift & 255;
            // Cairo stores colours already multiplied by alpha, PNG does not. The division undoes
            // it, rounded to the nearest: 64 at alpha 128 gives (16320 + 64) / 128 = 128. Clear
            // texels become 0, which also avoids dividing by zero.
            result.push_back(static_cast<std::uint8_t>(alpha == 0 ? 0 : (part * 255 + alpha / 2) / alpha));
        }
        if (!isOpaque)
            result.push_back(static_cast<std::uint8_t>(alpha));
    }
    return result;
}

// Each row is stored as its difference to the left or to the row above, whichever is smaller.
void putRow(std::string& out, const std::vector<std::uint8_t>& row, const std::vector<std::uint8_t>& above,
    std::size_t step)
{
    constexpr std::size_t kinds = 2;
    std::array<std::string, kinds> filtered;
    std::array<long, kinds> sums{};
    for (std::size_t kind = 0; kind < kinds; ++kind) {
        filtered[kind].resize(row.size() + 1);
        // Each row begins with PNG's number for its filter: 1 for the left neighbour, 2 for the
        // row above.
        filtered[kind][0] = static_cast<char>(kind + 1);
        for (std::size_t n = 0; n < row.size(); ++n) {
            const std::uint8_t guess = kind == 1 ? above[n] : n < step ? std::uint8_t(0) : row[n - step];
            // The difference wraps round at 256: 3 after 250 is stored as 9, and a reader gets 3
            // back from 250 + 9. As a signed byte it also counts as a small step in the sum.
            const auto difference = static_cast<std::int8_t>(row[n] - guess);
            filtered[kind][n + 1] = static_cast<char>(difference);
            sums[kind] += std::abs(difference);
        }
    }
    out += filtered[sums[1] < sums[0] ? 1 : 0];
}

}

std::string Canvas::png() const
{
    // Cairo may still hold back drawing, so it must be flushed before the bytes are read directly.
    cairo_surface_flush(surface.get());
    const unsigned char* rows = cairo_image_surface_get_data(surface.get());
    const int stride = cairo_image_surface_get_stride(surface.get()), w = width(), h = height();
    bool isOpaque = true;
    for (int y = 0; y < h && isOpaque; ++y)
        for (int x = 0; x < w && isOpaque; ++x)
            isOpaque = rows[y * stride + x * 4 + 3] == 255;

    std::string raw;
    const std::size_t step = isOpaque ? 3 : 4;
    // Starts as zeros, which is what PNG takes as the row above the first one.
    std::vector<std::uint8_t> above(static_cast<std::size_t>(w) * step);
    for (int y = 0; y < h; ++y) {
        std::vector<std::uint8_t> row = texels(rows + y * stride, w, isOpaque);
        putRow(raw, row, above, step);
        above = std::move(row);
    }
    uLongf length = compressBound(raw.size());
    std::string packed(length, '\0');
    if (compress2(reinterpret_cast<Bytef*>(packed.data()), &length,
            reinterpret_cast<const Bytef*>(raw.data()), raw.size(), effort)
        != Z_OK)
        throw std::runtime_error("a picture cannot be stored as PNG");
    // compressBound gave only an upper limit; compress2 has replaced it with the length really
    // used.
    packed.resize(length);

    std::string header;
    putNumber(header, static_cast<std::uint32_t>(w));
    putNumber(header, static_cast<std::uint32_t>(h));
    // Eight bits a channel, then colour type 2 for RGB or 6 for RGBA, which must agree with the
    // step used for the rows.
    header += {8, static_cast<char>(isOpaque ? 2 : 6), 0, 0, 0};
    std::string out = "\x89PNG\r\n\x1a\n";
    putChunk(out, "IHDR", header);
    putChunk(out, "IDAT", packed);
    putChunk(out, "IEND", "");
    return out;
}
