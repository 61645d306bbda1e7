/*
 * A name is tried as a frame of the loaded sheets first, then as an image file, and From narrows
 * the search to one of the two. An image file becomes a Picture that covers its whole texture.
 * When find comes back empty, orSubstitute asks the hook for another name.
 */
#include "engine/pictures/picture.h"

#include <utility>

#include "core/log.h"
#include "engine/pictures/sheets.h"

namespace {

std::function<std::string(std::string_view)> substituteFor; // none: there are no substitutes

}

namespace pictures {

std::optional<Picture> find(std::string_view name, From from)
{
    if (from != From::file)
        if (std::optional<Picture> frame = sheets::frame(name))
            return frame;
    if (from == From::frame || name.empty())
        return std::nullopt;
    const TexturePtr texture = textures::load(name);
    if (!texture)
        return std::nullopt;
    const Size size = texture->size();
    return Picture{texture, {{0, 0}, size}, false, {}, size, std::string(name)};
}

std::optional<Picture> orSubstitute(std::string_view name, From from)
{
    if (name.size() < 2)
        return std::nullopt;
    if (std::optional<Picture> found = find(name, from))
        return found;
    if (from == From::frame)
        logging::write("no sheet has the frame " + std::string(name));
    const std::string other = substituteFor ? substituteFor(name) : "";
    // Looked up by plain find, as frame or file whatever was asked for at first; a substitute that
    // is missing too gives none, without asking the hook again.
    return other.empty() ? std::nullopt : find(other);
}

void setSubstitute(std::function<std::string(std::string_view missing)> hook)
{
    substituteFor = std::move(hook);
}

}
