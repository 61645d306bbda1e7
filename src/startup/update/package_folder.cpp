/*
 * Brings downloaded packages into the folder that the game reads, in steps that can be taken up
 * again after a sudden end. Files pass through three folders: arrivals(), where they are unpacked,
 * waiting(), where accept() moves those with the right digest, and name(), where install() moves
 * them together. The manifest marks how far this has come: in waiting() it says that the move can
 * be finished, in name() that it is done. recover() goes by the first mark and has to run before
 * packages are ordered, since it empties the first two folders.
 */
#include "startup/update/package_folder.h"

#include <algorithm>
#include <filesystem>
#include <iterator>
#include <string>

#include <fcntl.h>
#include <unistd.h>

#include "core/codecs.h"
#include "core/files.h"
#include "core/log.h"
#include "core/store.h"
#include "foundation/device/native.h"
#include "foundation/screens/mylib.h"

namespace packageFolder {

namespace {

namespace fs = std::filesystem;

constexpr std::string_view pictures = "UI_Resources/";        // of the present look
constexpr std::string_view standIns = "UI_res_missing/";      // for what layouts name and packages lack
constexpr std::string_view discardedKey = "discarded_assets"; // a path a line

// What has been accepted waits here. The manifest comes last: with it the update is complete.
std::string waiting()
{
    return name() + ".next/";
}

std::string full(const std::string& folder)
{
    return files::writableFolder() + folder;
}

void removeFolder(const std::string& folder)
{
    std::error_code ignored;
    fs::remove_all(full(folder), ignored);
}

bool move(const std::string& file, const std::string& from, const std::string& to)
{
    const std::string target = to + file;
    std::error_code error;
    // Packages may lie in subfolders that the target lacks: for "ui/ball.png" the folder up to
    // "ui" is created first, without which the rename would fail.
    if (files::createFolder(target.substr(0, target.rfind('/'))))
        fs::rename(full(from + file), full(target), error);
    else
        error = std::make_error_code(std::errc::not_a_directory);
    if (error)
        logging::write("the update's " + file + " can't take its place: " + error.message());
    return !error;
}

// So that a power cut can't empty files that a manifest on the disk calls complete.
void flushDisk()
{
    const int folder = open(files::writableFolder().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    syncfs(folder);
    close(folder);
}

// Gives paths relative to the folder, which has to end with "/", since its length is cut from the
// front. A missing folder gives an empty list.
std::vector<std::string> filesIn(const std::string& folder)
{
    std::vector<std::string> found;
    std::error_code missing;
    for (const auto& entry : fs::recursive_directory_iterator(folder, missing))
        if (entry.is_regular_file())
            found.push_back(entry.path().string().substr(folder.size()));
    return found;
}

// Can be repeated until it is done: what has been moved no longer waits.
bool takePlace()
{
    std::vector<std::string> arrived = filesIn(full(waiting()));
    // Puts the manifest behind all others. Killed after the first of three files, the next start
    // still finds it waiting and moves the other two.
    std::ranges::stable_partition(arrived, [](const std::string& file) { return file != manifestName(); });
    for (const std::string& file : arrived)
        if (!move(file, waiting(), name() + "/"))
            return false;
    flushDisk();
    removeFolder(waiting());
    removeFolder(arrivals());
    // Cleared after the flush: done earlier, a power cut could lose both the replacements and the
    // note that they are needed.
    if (!discarded().empty())
        store::set(discardedKey, {});
    return true;
}

}

std::string version()
{
    return cTools::isPubAdminVersion() ? "9_9_9" : "1_0_0";
}

std::string name()
{
    return "asset" + version();
}

std::string path()
{
    return full(name() + "/");
}

std::string manifestName()
{
    return "asset_check_" + version();
}

std::string savedManifest()
{
    return path() + manifestName();
}

std::string arrivals()
{
    return name() + ".arriving/";
}

void recover()
{
    if (fs::exists(full(waiting() + manifestName())) && !takePlace())
        files::remove(savedManifest()); // it tells no longer what the folder holds
    removeFolder(waiting());
    removeFolder(arrivals());
}

bool accept(const AssetFile& file)
{
    const std::optional<std::string> bytes = files::read(full(arrivals() + file.path));
    // The digest is compared before the move, so a file with a wrong one stays in arrivals() and
    // install() doesn't see it.
    return bytes && codecs::md5(*bytes) == file.check && move(file.path, arrivals(), waiting());
}

bool install(std::string_view manifest)
{
    // The accepted files reach the disk before the manifest that vouches for them is written. If
    // takePlace() then fails, the manifest goes on waiting and recover() tries again.
    flushDisk();
    return files::write(waiting() + manifestName(), manifest) && takePlace();
}

void discard(const std::vector<std::string>& damaged)
{
    std::string all = store::get(discardedKey).text();
    for (const std::string& file : damaged)
        all += file + "\n";
    store::set(discardedKey, all); // first: a missing file that nobody knows of would stay missing
    for (const std::string& file : damaged)
        files::remove(files::fullPath(file).value_or("")); // what lies in the app stays
}

std::vector<std::string> discarded()
{
    std::vector<std::string> unknown = mylib::split(store::get(discardedKey).text(), "\n");
    if (!files::exists(savedManifest()))
        std::ranges::copy(filesIn(path()), std::back_inserter(unknown));
    return unknown;
}

std::vector<std::string> firstSearchPaths()
{
    return {path(), "", files::writableFolder() + "tmp/", std::string(pictures), std::string(standIns)};
}

std::vector<std::string> searchPaths(std::string_view season)
{
    std::vector<std::string> paths{path(), path() + std::string(pictures), path() + std::string(standIns), "",
        files::writableFolder() + "tmp/", std::string(pictures), std::string(standIns)};
    if (season.empty())
        return paths;
    const std::string first = std::string(season) + "_Resources/", second = std::string(season) + "_res_all/";
    // For a season "snow" the order becomes: the updates' snow_Resources/ and snow_res_all/, the
    // updates' other folders, the app's two snow folders, then the rest. This insertion finds its
    // place by the entry "", which stands for the app.
    paths.insert(std::ranges::find(paths, ""), {first, second});
    paths.insert(paths.begin(), {path() + first, path() + second});
    return paths;
}

}
