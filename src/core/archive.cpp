/*
 * Unpacks zip files into a folder and packs entries into a zip in memory, with libzip. Unpacking
 * checks the names of all entries first, then writes them to a temporary folder while counting
 * bytes, and moves them into place only when everything has come out whole. A refused or damaged
 * archive thus leaves the files in the folder as they were. The steps report trouble by throwing,
 * and unpack() turns that into a log line and false.
 */
#include "core/archive.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string_view>
#include <vector>

#include <sys/stat.h>
#include <unistd.h>
#include <zip.h>

#include "core/files.h"
#include "core/log.h"
#include "core/temporary_folder.h"

namespace archive {

namespace {

// Closes without writing anything back, which suits an archive that is only read.
struct CloseArchive {
    void operator()(zip_t* archive) const { zip_discard(archive); }
};
struct CloseEntry {
    void operator()(zip_file_t* entry) const { zip_fclose(entry); }
};
using Archive = std::unique_ptr<zip_t, CloseArchive>;

bool isLink(zip_t* archive, zip_uint64_t entry)
{
    // A link with the mode 0120777, or 0xA1FF, has the attributes 0xA1FF0000, and the shift brings
    // the mode back.
    zip_uint8_t system = 0;
    zip_uint32_t attributes = 0;
    // A Unix file's mode stands in the upper half, whatever system the archive claims to come from.
    return zip_file_get_external_attributes(archive, entry, 0, &system, &attributes) == 0
        && S_ISLNK(attributes >> 16);
}

// The names of all entries, in order; folders end with a slash.
std::vector<std::string> checkedNames(zip_t* archive, const Limits& limits)
{
    const zip_int64_t count = zip_get_num_entries(archive, 0);
    // Folders count as entries too; exactly the limit is still allowed.
    if (count > limits.files)
        throw std::runtime_error("it holds too many files");
    std::vector<std::string> names;
    for (zip_int64_t entry = 0; entry < count; ++entry) {
        // The raw name is taken without conversion, so the name that is checked is the one that is
        // written later.
        const char* name = zip_get_name(archive, static_cast<zip_uint64_t>(entry), ZIP_FL_ENC_RAW);
        if (!name || !files::isSafeName(name) || isLink(archive, static_cast<zip_uint64_t>(entry)))
            throw std::runtime_error("it holds an unsafe name");
        names.emplace_back(name);
    }
    return names;
}

// Counts what really comes out: the sizes that an archive states may be false.
void unpackEntry(zip_t* archive, std::size_t entry, const std::string& path, std::uint64_t& bytesLeft)
{
    const std::unique_ptr<zip_file_t, CloseEntry> source(zip_fopen_index(archive, entry, 0));
    std::ofstream target(path, std::ios::binary);
    char piece[65536];
    // Stays -1 when the entry or the target can't be opened, which the test after the loop
    // reports. An empty file gives 0 at once and passes.
    zip_int64_t count = -1;
    while (source && target && (count = zip_fread(source.get(), piece, sizeof piece)) > 0) {
        // Compared before subtracting, as the unsigned number would wrap around below 0.
        if (std::uint64_t(count) > bytesLeft)
            throw std::runtime_error("it unfolds to too much");
        bytesLeft -= std::uint64_t(count);
        target.write(piece, count);
    }
    // Closing writes out what is still buffered, so a full disk may show only here; the target is
    // tested afterwards.
    target.close();
    if (count != 0 || !target)
        throw std::runtime_error("it is damaged or the disk is full");
}

void unpackAll(
    zip_t* archive, const std::vector<std::string>& names, const std::string& aside, std::uint64_t limit)
{
    // One limit is used up by all entries together: with 1000 bytes allowed, entries of 600 and
    // 500 fail at the second.
    for (std::size_t entry = 0; entry < names.size(); ++entry) {
        const std::filesystem::path path = aside + "/" + names[entry];
        // An archive needn't list its folders. For an entry like a/b/ the parent path is a/b, so
        // this makes the folder itself as well.
        std::filesystem::create_directories(path.parent_path());
        if (!names[entry].ends_with('/'))
            unpackEntry(archive, entry, path, limit);
    }
}

void moveAll(const std::vector<std::string>& names, const std::string& aside, const std::string& folder)
{
    for (const std::string& name : names) {
        const std::string target = folder + name;
        // Making the folder also refuses one that is reached through a link.
        if (!files::createFolder(target.substr(0, target.rfind('/') + 1)))
            throw std::runtime_error("can't write to " + folder);
        // A rename replaces a file of the same name.
        if (!name.ends_with('/'))
            std::filesystem::rename(aside + "/" + name, target);
    }
}

void unpackInto(const std::string& file, const std::string& folder, const Limits& limits)
{
    const Archive archive(zip_open(file.c_str(), ZIP_RDONLY, nullptr));
    if (!archive)
        throw std::runtime_error("it is missing or damaged");
    const std::vector<std::string> names = checkedNames(archive.get(), limits);
    // Comes after the check of the names, so a refused archive doesn't even make the folder, and
    // before the temporary folder, which lies inside it.
    if (!files::createFolder(folder))
        throw std::runtime_error("can't write to " + folder);
    // The folder ends with a slash, so data/ gives a name that begins with data/.unpack-. Lying
    // inside the target, it normally shares its file system, which rename() needs.
    const TemporaryFolder aside(folder + ".unpack-");
    unpackAll(archive.get(), names, aside.path, limits.bytes);
    moveAll(names, aside.path, folder);
}

}

bool unpack(const std::string& file, const std::string& folder, const Limits& limits)
{
    bool done = false;
    try {
        // The slash is added because moveAll() joins folder and name directly.
        unpackInto(file, folder.ends_with('/') ? folder : folder + "/", limits);
        done = true;
    } catch (const std::exception& error) {
        logging::write("unpacking " + file + ": " + error.what());
    }
    // The file goes after a failure too, so another try needs a new copy. The archive has been
    // closed by now.
    std::remove(file.c_str());
    return done;
}

std::string pack(const std::vector<Entry>& entries)
{
    zip_source_t* const target = zip_source_buffer_create(nullptr, 0, 0, nullptr);
    // zip_close() gives up the archive's hold on the buffer; this second hold keeps it for reading
    // until zip_source_free().
    zip_source_keep(target);
    zip_t* const archive = zip_open_from_source(target, ZIP_TRUNCATE, nullptr);
    for (const Entry& entry : entries) {
        if (entry.name.ends_with('/')) {
            zip_dir_add(archive, entry.name.c_str(), ZIP_FL_ENC_UTF_8);
            continue;
        }
        // The content isn't copied: the entries have to stay as they are until zip_close() has
        // read them.
        zip_source_t* content = zip_source_buffer(archive, entry.content.data(), entry.content.size(), 0);
        const zip_int64_t index = zip_file_add(archive, entry.name.c_str(), content, ZIP_FL_ENC_UTF_8);
        // A mode of 0 keeps the library's default. Others go into the upper half, where isLink()
        // looks for them.
        if (entry.mode != 0)
            zip_file_set_external_attributes(
                archive, static_cast<zip_uint64_t>(index), 0, ZIP_OPSYS_UNIX, entry.mode << 16);
    }
    // The archive is written into the buffer only here, so reading has to come afterwards.
    zip_close(archive);
    std::string bytes;
    char piece[65536];
    zip_source_open(target);
    for (zip_int64_t count; (count = zip_source_read(target, piece, sizeof piece)) > 0;)
        bytes.append(piece, std::size_t(count));
    zip_source_close(target);
    zip_source_free(target);
    return bytes;
}

}
