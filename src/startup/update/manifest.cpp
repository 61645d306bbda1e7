/*
 * Turns the server's text into lists of paths and digests, and tells which files differ from an
 * earlier list. One unsound entry makes readManifest() refuse the whole text, so callers get a
 * complete list or none. indexOf() makes a list searchable by path, which hasChanged() needs to
 * look up a new entry.
 */
#include "startup/update/manifest.h"

#include <stdexcept>

#include "core/files.h"
#include "core/log.h"
#include "startup/update/table_text.h"

namespace {

bool isDigest(std::string_view text)
{
    // Digests are compared as text later, so just one spelling is let in.
    return text.size() == 32 && text.find_first_not_of("0123456789abcdef") == std::string_view::npos;
}

std::vector<AssetFile> readFiles(const Value& entries)
{
    std::vector<AssetFile> files;
    for (const Value& entry : entries) {
        const AssetFile file{entry["path"].text(), entry["check"].text()};
        if (!files::isSafeName(file.path) || file.path.ends_with('/') || !isDigest(file.check))
            throw std::runtime_error("the entry \"" + file.path + "\" has no sound path and digest");
        files.push_back(file);
    }
    return files;
}

}

std::optional<Manifest> readManifest(std::string_view text)
try {
    const Value tables = table_text::read(text);
    if (!tables.has("checkAsset"))
        throw std::runtime_error("checkAsset is missing");
    Manifest manifest{readFiles(tables["checkAsset"]), {}};
    // A missing list leaves watched unset, which differs from a list without entries: the update
    // then keeps the older list.
    if (tables.has("checkAsset_plus"))
        manifest.watched = readFiles(tables["checkAsset_plus"]);
    return manifest;
} catch (const std::runtime_error& error) {
    logging::write(std::string("the manifest can't be read: ") + error.what());
    return std::nullopt;
}

AssetIndex indexOf(const Manifest& manifest)
{
    AssetIndex index;
    // If a path is listed twice, the later digest stands.
    for (const AssetFile& file : manifest.files)
        index[file.path] = file.check;
    return index;
}

bool hasChanged(const AssetFile& file, const AssetIndex& before)
{
    const auto known = before.find(file.path);
    return known == before.end() || known->second != file.check;
}
