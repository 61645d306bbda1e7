// The list of the asset packages that belong to a version of the game, with the digests of their files.
#pragma once

#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

struct AssetFile {
    std::string path;  // in the package folder
    std::string check; // MD5, in lower-case hexadecimal
};

struct Manifest {
    std::vector<AssetFile> files;
    // Those that are checked at every start. Their digests are of the files' base64 text.
    std::optional<std::vector<AssetFile>> watched;
};

// None when it can't be read, with a log line that says why.
std::optional<Manifest> readManifest(std::string_view text);

using AssetIndex = std::map<std::string, std::string, std::less<>>; // digests by path
AssetIndex indexOf(const Manifest& manifest);
bool hasChanged(const AssetFile& file, const AssetIndex& before);
