// The folder that updates fill. It holds one version whole, whenever the game may be killed: what is fetched
// waits beside it until all has arrived and is as the manifest says.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "startup/update/manifest.h"

namespace packageFolder {

std::string version(); // of the app, as its files' names have it: "1_0_0"
std::string name();    // below the writable folder
std::string path();    // ends with "/"
std::string manifestName();
std::string savedManifest(); // the full path, whether it is there or not

// Completes an update that was interrupted while it took its place, and drops one that had not arrived.
void recover();
std::string arrivals();             // the folder, below the writable one, into which packages are unpacked
bool accept(const AssetFile& file); // whether it has arrived as promised; only then it will take its place
bool install(std::string_view manifest); // all has been accepted

// Files that turned out damaged are deleted, and fetched by the next update whatever its manifest says. So is
// all that lies in the folder without a manifest: nobody knows which version it is of.
void discard(const std::vector<std::string>& files);
std::vector<std::string> discarded();

// Where files are looked up: before the updates' own files are in force, and from then on. In a season its
// pictures go before all others.
std::vector<std::string> firstSearchPaths();
std::vector<std::string> searchPaths(std::string_view season = "");

}
