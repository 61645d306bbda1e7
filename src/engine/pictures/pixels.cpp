#include "engine/pictures/pixels.h"

#include <png.h>

namespace {

constexpr png_uint_32 longestSide = 8192;
constexpr std::size_t mostPixels = 1u << 25; // 128 MB

// Whether its parts follow each other up to the last one, as they don't when the end of the file is missing.
bool isWhole(std::string_view png)
{
    constexpr std::size_t signature = 8, frame = 12; // bytes: a part has its length, kind and a checksum
    for (std::size_t at = signature; at + frame <= png.size();) {
        if (png.substr(at + 4, 4) == "IEND")
            return true;
        std::size_t length = 0;
        for (const char byte : png.substr(at, 4))
            length = length << 8 | std::uint8_t(byte);
        at += frame + length;
    }
    return false;
}

// Answers whether it is a PNG that isn't too large; the image is then to be read or freed.
bool beginReading(png_image& image, std::string_view bytes)
{
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&image, bytes.data(), bytes.size()))
        return false;
    if (image.width <= longestSide && image.height <= longestSide
        && std::size_t(image.width) * image.height <= mostPixels)
        return true;
    png_image_free(&image);
    return false;
}

bool lacksAlpha(const png_image& image)
{
    return (image.format & PNG_FORMAT_FLAG_ALPHA) == 0;
}

}

std::optional<Pixels> Pixels::sizeFromPng(std::string_view bytes)
{
    png_image image{};
    if (!isWhole(bytes) || !beginReading(image, bytes))
        return std::nullopt;
    const Pixels result{int(image.width), int(image.height), {}, lacksAlpha(image)};
    png_image_free(&image);
    return result;
}

std::optional<Pixels> Pixels::fromPng(std::string_view bytes)
{
    png_image image{};
    if (!beginReading(image, bytes))
        return std::nullopt;
    const bool isOpaque = lacksAlpha(image);
    image.format = PNG_FORMAT_RGBA;
    Pixels result{
        int(image.width), int(image.height), std::vector<std::uint8_t>(PNG_IMAGE_SIZE(image)), isOpaque};
    if (!png_image_finish_read(&image, nullptr, result.rgba.data(), 0, nullptr))
        return std::nullopt;
    return result;
}

std::string Pixels::toPng() const
{
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    image.width = png_uint_32(width);
    image.height = png_uint_32(height);
    image.format = PNG_FORMAT_RGBA;
    // Speed counts more than size here: the game writes pictures while a screen is loading.
    image.flags = PNG_IMAGE_FLAG_FAST;
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(image);
    std::string bytes(size, '\0');
    if (!png_image_write_to_memory(&image, bytes.data(), &size, 0, rgba.data(), 0, nullptr))
        return "";
    bytes.resize(size);
    return bytes;
}
