// Finds, reads and writes the game's files: packages on an ordered list of search paths, and the one
// folder in which the game may write.
#pragma once

#include <cstddef>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace files {

// Sets the package root and the writable folder (none given: the user's own data folder), makes "tmp/" in
// it, and starts over with the search paths "" and "tmp/". Answers whether the writable folder can be used.
bool start(std::string_view packageRoot, std::string_view writableFolder = "");
std::string packageRoot();    // ends with "/"
std::string writableFolder(); // ends with "/"

// Folders in the order in which they are searched; the first that holds a name wins. "" is the package
// root, and so are relative folders found in it. Appending a folder that is there already changes nothing.
std::vector<std::string> searchPaths();
void setSearchPaths(std::vector<std::string> folders);
void appendSearchPath(std::string_view folder);
void insertSearchPath(std::string_view folder, std::size_t position = 0);

// A name is relative to the search paths, or a full path inside one of them or the writable folder.
// Names that lead anywhere else, or through a link, are not found. Case counts.
std::optional<std::string> fullPath(std::string_view name);
bool exists(std::string_view name);
// None when there is no such file. May run on any thread.
std::optional<std::string> read(std::string_view name);

// These take a path relative to the writable folder, or a full path inside it. Missing folders are made.
// A file appears whole or not at all: it is written as NAME.new and renamed, also when several processes
// write it at once.
enum class Readers { everyone, owner };
bool write(std::string_view name, std::string_view bytes, Readers readers = Readers::everyone);
bool remove(std::string_view name);
bool createFolder(std::string_view name);

// Whether a name from a layout, table or archive stays inside the folder that it is looked up in: not
// absolute, no "..", no backslash, no NUL. Whether it leads through a link only the disk can tell.
bool isSafeName(std::string_view name);

// Drops everything that was cached from files, as is needed after an asset update: the resolved names,
// and what others registered for (layouts, sheets).
void forget();
void onForget(std::function<void()> callback); // for good, so it refers only to what lasts as long

// For tests: the next so many reads or writes fail as if the disk did.
enum class Operation { read, write };
void failNext(Operation operation, int times = 1);

// Any file by its exact path, for tools that are given one on the command line. Writing replaces it whole.
std::optional<std::string> readExact(const std::string& path);
bool writeExact(const std::string& path, std::string_view bytes, Readers readers = Readers::everyone);

}
