/*
 * Turns names into paths on the disk and reads or writes what lies there. One state behind a mutex
 * holds the roots, the search list and the names resolved so far. Reads by name go through
 * fullPath(), which walks the search list; writes by name accept only what lies in the writable
 * folder, fill a locked side file and rename it over the target. New files, removed files and
 * changed search lists drop the resolved names. start() has to come first, since writes by name
 * fail without a writable folder. The functions for exact paths skip the name checks.
 */
#include "core/files.h"

#include <algorithm>
#include <cerrno>
#include <cstdlib>
#include <filesystem>
#include <map>
#include <mutex>

#include <fcntl.h>
#include <pwd.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

#include "core/log.h"

namespace files {

namespace {

// Empty stays empty, since "" stands for the package root in the search list and "/" would be the
// root of the disk.
std::string withSlash(std::string_view folder)
{
    std::string result(folder);
    if (!result.empty() && result.back() != '/')
        result += '/';
    return result;
}

// Takes out "." and "..", so that later checks can compare beginnings as plain text: from "/g",
// "data/../x" gives "/g/x/".
std::string absoluteFolder(std::string_view folder)
{
    return withSlash(std::filesystem::absolute(folder.empty() ? "." : folder).lexically_normal().string());
}

struct State {
    std::string packageRoot = absoluteFolder(".");
    std::string writableFolder;
    std::vector<std::string> searchPaths{""};
    // Holds only names that were found. The transparent comparison lets a view be looked up
    // without making a string of it.
    std::map<std::string, std::string, std::less<>> resolved;
    int readsToFail = 0;
    int writesToFail = 0;
};

// The background loader reads files while the main thread looks names up.
std::mutex mutex;
State state;

// Modules register before main() too, so this cannot be a plain global.
std::vector<std::function<void()>>& forgetCallbacks()
{
    static std::vector<std::function<void()>> callbacks;
    return callbacks;
}

std::string userDataFolder()
{
    if (const char* data = std::getenv("XDG_DATA_HOME"); data && data[0] == '/')
        return withSlash(data) + "club/";
    const char* home = std::getenv("HOME");
    // An unset or relative home falls back to the user database, and "/tmp" is the last resort.
    if (!home || home[0] != '/') {
        const passwd* user = getpwuid(getuid());
        home = user ? user->pw_dir : "/tmp";
    }
    return withSlash(home) + ".local/share/club/";
}

// Where an entry of the search list lies on the disk.
std::string folderOf(const std::string& entry)
{
    return entry.starts_with('/') ? entry : state.packageRoot + entry;
}

// The roots themselves may be reached through links; what lies below them may not.
bool leadsThroughLink(const std::string& folder, std::string_view name)
{
    // Checks each folder on the way but not the last part: for "a/b/c.png" these are "a" and
    // "a/b". A part that doesn't exist counts as no link, so that files can be written into
    // folders still to be made.
    for (std::size_t end = name.find('/'); end != std::string_view::npos; end = name.find('/', end + 1)) {
        struct stat info;
        if (end > 0 && lstat((folder + std::string(name.substr(0, end))).c_str(), &info) == 0
            && S_ISLNK(info.st_mode))
            return true;
    }
    return false;
}

bool isPlainFile(const std::string& folder, std::string_view name)
{
    struct stat info;
    // lstat() looks at the entry itself, so a link in the file's own place is refused too.
    return lstat((folder + std::string(name)).c_str(), &info) == 0 && S_ISREG(info.st_mode)
        && !leadsThroughLink(folder, name);
}

bool isInside(std::string_view path, std::string_view folder)
{
    // The folder ends with a slash, so "/data/ab/x" isn't taken to lie in "/data/a/". The rest is
    // checked as well: "/data/a/../x" begins rightly but leads out.
    return !folder.empty() && path.size() > folder.size() && path.starts_with(folder)
        && isSafeName(path.substr(folder.size()));
}

// Expects the caller to hold the mutex. The order of the roots doesn't matter here, as the path
// comes back just as it was given.
std::optional<std::string> resolveFull(std::string_view path)
{
    std::vector<std::string> roots{state.writableFolder, state.packageRoot};
    for (const std::string& entry : state.searchPaths)
        roots.push_back(folderOf(entry));
    for (const std::string& root : roots) {
        if (isInside(path, root) && isPlainFile(root, path.substr(root.size())))
            return std::string(path);
    }
    return std::nullopt;
}

std::optional<std::string> resolveRelative(std::string_view name)
{
    if (!isSafeName(name))
        return std::nullopt;
    for (const std::string& entry : state.searchPaths) {
        const std::string folder = folderOf(entry);
        if (isPlainFile(folder, name))
            return folder + std::string(name);
    }
    return std::nullopt;
}

// The counter belongs to the shared state, so it is read and lowered under the lock. After
// failNext(Operation::read, 2) two reads fail and the third goes through.
bool takeFailure(int& remaining)
{
    const std::lock_guard lock(mutex);
    if (remaining == 0)
        return false;
    --remaining;
    return true;
}

// The full path of a name that is to be written, or none where the game may not write.
std::optional<std::string> writablePath(std::string_view name)
{
    const std::lock_guard lock(mutex);
    const std::string& folder = state.writableFolder;
    std::string_view inside = name;
    if (name.starts_with('/')) {
        if (!isInside(name, folder))
            return std::nullopt;
        // Cut down to the part below the folder, so that full and relative names pass the same
        // checks.
        inside = name.substr(folder.size());
    }
    // The last part may be a link here, unlike in reading: the rename puts the new file in the
    // link's place and doesn't follow it.
    if (folder.empty() || !isSafeName(inside) || leadsThroughLink(folder, inside))
        return std::nullopt;
    return folder + std::string(inside);
}

void forgetNames()
{
    const std::lock_guard lock(mutex);
    state.resolved.clear();
}

bool makeFolders(const std::string& folder)
{
    std::error_code error;
    std::filesystem::create_directories(folder, error);
    // create_directories() answers false for folders that exist already, so what is on the disk
    // afterwards decides.
    return std::filesystem::is_directory(folder, error);
}

bool writeAll(int file, std::string_view bytes)
{
    while (!bytes.empty()) {
        // One call may take only some of the bytes; the loop offers the rest again. An
        // interruption by a signal is no failure.
        const ssize_t count = ::write(file, bytes.data(), bytes.size());
        if (count < 0 && errno == EINTR)
            continue;
        if (count <= 0)
            return false;
        bytes.remove_prefix(std::size_t(count));
    }
    return true;
}

bool readAll(int file, std::string& bytes)
{
    for (std::size_t filled = 0; filled < bytes.size();) {
        const ssize_t count = ::read(file, bytes.data() + filled, bytes.size() - filled);
        if (count < 0 && errno == EINTR)
            continue;
        // Zero means that the file ended before the measured size, as when it was cut short
        // meanwhile. That fails, so half a file isn't passed off as a whole one.
        if (count <= 0)
            return false;
        filled += std::size_t(count);
    }
    return true;
}

std::optional<std::string> readWhole(const std::string& path, int flags)
{
    const int file = open(path.c_str(), O_RDONLY | O_CLOEXEC | flags);
    if (file < 0)
        return std::nullopt;
    struct stat info;
    // Asked of the open file and not of its path, so type and size belong to what is read. An
    // empty file gives an empty string, not none.
    const bool isPlain = fstat(file, &info) == 0 && S_ISREG(info.st_mode);
    std::string bytes(isPlain ? std::size_t(info.st_size) : 0, '\0');
    const bool done = isPlain && readAll(file, bytes);
    close(file);
    return done ? std::optional(std::move(bytes)) : std::nullopt;
}

enum class Durable { yes, no };

bool isNamed(int file, const std::string& path)
{
    struct stat opened, named;
    // Inode numbers are unique only within one device, so both have to match.
    return fstat(file, &opened) == 0 && lstat(path.c_str(), &named) == 0 && opened.st_dev == named.st_dev
        && opened.st_ino == named.st_ino;
}

// Opens the file that takes the new content until it is whole; -1 when that can't be done. A target has one
// such file: the next save uses up what a killed one has left. Who saves the same target meanwhile is waited
// for, in other processes too.
int openUnfinished(const std::string& path)
{
    while (true) {
        // Not emptied while opening, since another save may still be filling it. replaceFile()
        // does that once it holds the lock.
        const int file = open(path.c_str(), O_WRONLY | O_CREAT | O_NOFOLLOW | O_CLOEXEC, 0600);
        if (file < 0)
            return -1;
        while (flock(file, LOCK_EX) != 0 && errno == EINTR) { }
        // The lock belongs to the opened file, not to its name. A save that waited here may wake
        // up holding the file that the one before has renamed to the target, and writing to it
        // would spoil finished content. A mismatch, or a name that is gone, starts over with a new
        // file.
        if (isNamed(file, path))
            return file;
        close(file); // the one before has finished it: by now it is the target itself
    }
}

// Without it a power cut may bring the old file back.
void saveNamesBeside(const std::string& path)
{
    // The new name is an entry in the folder, so the folder has to be synced as well as the file.
    // Failing here doesn't fail the save, as the content is already in place.
    const int folder = open(path.substr(0, path.rfind('/') + 1).c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (folder < 0)
        return;
    fsync(folder);
    close(folder);
}

bool replaceFile(const std::string& path, std::string_view bytes, Readers readers, Durable durable)
{
    const std::string unfinished = path + ".new";
    const int file = openUnfinished(unfinished);
    if (file < 0)
        return false;
    const mode_t mode = readers == Readers::owner ? 0600 : 0644;
    // The order matters. The mode is set before any bytes arrive, also on a file left by a killed
    // save, so secrets aren't readable by others even for a moment. Syncing comes before the
    // rename, or a power cut could leave the target's name on missing content. The first step that
    // fails skips the rest, and the old target stays.
    const bool done = fchmod(file, mode) == 0 && ftruncate(file, 0) == 0 && writeAll(file, bytes)
        && (durable == Durable::no || fsync(file) == 0) && rename(unfinished.c_str(), path.c_str()) == 0;
    // The lock is still held, so this removes the save's own file and not that of the next one.
    if (!done)
        unlink(unfinished.c_str());
    else if (readers == Readers::owner) // his accounts and payments
        saveNamesBeside(path);
    close(file); // last, as it lets the next one in
    return done;
}

}

bool start(std::string_view packageRoot, std::string_view writableFolder)
{
    // Built aside and moved in as a whole, so other threads see either the old setup or the new
    // one, with no names resolved and no failures pending.
    State fresh;
    fresh.packageRoot = absoluteFolder(packageRoot);
    fresh.writableFolder = writableFolder.empty() ? userDataFolder() : absoluteFolder(writableFolder);
    fresh.searchPaths = {"", fresh.writableFolder + "tmp/"};
    const std::string temporary = fresh.writableFolder + "tmp";
    {
        // Held only for the move: forget() takes the same mutex, which can't be locked twice by
        // one thread.
        const std::lock_guard lock(mutex);
        state = std::move(fresh);
    }
    forget();
    if (makeFolders(temporary))
        return true;
    errors::report("the writable folder cannot be used: " + temporary);
    return false;
}

std::string packageRoot()
{
    const std::lock_guard lock(mutex);
    return state.packageRoot;
}

std::string writableFolder()
{
    const std::lock_guard lock(mutex);
    return state.writableFolder;
}

std::vector<std::string> searchPaths()
{
    const std::lock_guard lock(mutex);
    return state.searchPaths;
}

void setSearchPaths(std::vector<std::string> folders)
{
    for (std::string& folder : folders)
        folder = withSlash(folder);
    const std::lock_guard lock(mutex);
    state.searchPaths = std::move(folders);
    state.resolved.clear();
}

void appendSearchPath(std::string_view folder)
{
    std::vector<std::string> folders = searchPaths();
    // Stored entries end with a slash, so the new one is compared in that form: "hd" counts as
    // "hd/".
    if (std::find(folders.begin(), folders.end(), withSlash(folder)) != folders.end())
        return;
    folders.emplace_back(folder);
    setSearchPaths(std::move(folders));
}

void insertSearchPath(std::string_view folder, std::size_t position)
{
    std::vector<std::string> folders = searchPaths();
    // A position past the end means the end: 9 in a list of two inserts at 2.
    const auto place = folders.begin() + std::ptrdiff_t(std::min(position, folders.size()));
    folders.emplace(place, folder);
    setSearchPaths(std::move(folders));
}

std::optional<std::string> fullPath(std::string_view name)
{
    // Held from the lookup on the disk until the result is stored, so a forgetNames() can't fall
    // in between and leave an outdated path behind.
    const std::lock_guard lock(mutex);
    if (const auto known = state.resolved.find(name); known != state.resolved.end())
        return known->second;
    std::optional<std::string> path = name.starts_with('/') ? resolveFull(name) : resolveRelative(name);
    // What is missing is looked for again each time: it may be written or downloaded meanwhile.
    if (path)
        state.resolved.emplace(name, *path);
    return path;
}

bool exists(std::string_view name)
{
    return fullPath(name).has_value();
}

std::optional<std::string> read(std::string_view name)
{
    if (takeFailure(state.readsToFail))
        return std::nullopt;
    const std::optional<std::string> path = fullPath(name);
    // The path may come from the stored names, so a link that has since taken the file's place is
    // refused once more on opening.
    return path ? readWhole(*path, O_NOFOLLOW) : std::nullopt;
}

bool write(std::string_view name, std::string_view bytes, Readers readers)
{
    if (takeFailure(state.writesToFail))
        return false;
    const std::optional<std::string> path = writablePath(name);
    // A slash at the end would name a folder. Otherwise everything before the last slash is made:
    // for "a/b/c.json" that is "a/b".
    if (!path || path->ends_with('/') || !makeFolders(path->substr(0, path->rfind('/'))))
        return false;
    // Asked before the write, since afterwards the file is there either way.
    const bool isNew = access(path->c_str(), F_OK) != 0;
    // Pictures rendered for one screen need not outlive a power cut, and there are many of them.
    const bool isPassing = path->starts_with(writableFolder() + "tmp/");
    if (!replaceFile(*path, bytes, readers, isPassing ? Durable::no : Durable::yes))
        return false;
    if (isNew)
        forgetNames(); // it may now win over a file of the same name in a later search path
    return true;
}

bool remove(std::string_view name)
{
    const std::optional<std::string> path = writablePath(name);
    if (!path || unlink(path->c_str()) != 0)
        return false;
    forgetNames();
    return true;
}

bool createFolder(std::string_view name)
{
    // The folder doesn't count as lying inside itself, so writablePath() would refuse it.
    if (name == writableFolder())
        return makeFolders(std::string(name));
    // With a slash at the end the last part is checked as a folder too, so a link there is
    // refused.
    const std::optional<std::string> path = writablePath(withSlash(name));
    return path && makeFolders(*path);
}

bool isSafeName(std::string_view name)
{
    if (name.empty() || name.front() == '/' || name.find('\\') != std::string_view::npos
        || name.find('\0') != std::string_view::npos)
        return false;
    for (std::size_t start = 0; start <= name.size();) {
        const std::size_t end = std::min(name.find('/', start), name.size());
        // Parts are compared whole: "a/../b" is refused, "a..b" is not.
        if (name.substr(start, end - start) == "..")
            return false;
        start = end + 1;
    }
    return true;
}

void forget()
{
    // Names go first, so a callback that looks files up again gets fresh paths. Callbacks run
    // without the mutex and may therefore use these functions, but they mustn't register others
    // while the list is being walked.
    forgetNames();
    for (const auto& callback : forgetCallbacks())
        errors::guard("forgetting cached files", callback);
}

void onForget(std::function<void()> callback)
{
    forgetCallbacks().push_back(std::move(callback));
}

void failNext(Operation operation, int times)
{
    const std::lock_guard lock(mutex);
    (operation == Operation::read ? state.readsToFail : state.writesToFail) = times;
}

std::optional<std::string> readExact(const std::string& path)
{
    // No flag against links here: an exact path may be one.
    return readWhole(path, 0);
}

bool writeExact(const std::string& path, std::string_view bytes, Readers readers)
{
    // Only what the owner alone may read is synced. Resolved names are left as they are.
    return replaceFile(path, bytes, readers, readers == Readers::owner ? Durable::yes : Durable::no);
}

}
