/*
 * Builds a zip archive in memory with libzip and returns its bytes, so that tests need no archive
 * files on disk.
 */
#include "support_zip.h"

#include <zip.h>

std::string zipOf(const std::vector<ZipEntry>& entries)
{
    zip_source_t* target = zip_source_buffer_create(nullptr, 0, 0, nullptr);
    // zip_close() gives up the archive's hold on the source. This extra one keeps the written
    // bytes readable until zip_source_free().
    zip_source_keep(target);
    zip_t* archive = zip_open_from_source(target, ZIP_TRUNCATE, nullptr);
    for (const ZipEntry& entry : entries) {
        if (entry.name.ends_with('/')) {
            zip_dir_add(archive, entry.name.c_str(), ZIP_FL_ENC_UTF_8);
            continue;
        }
        // The bytes are not copied but read during zip_close(), so the entries have to live until
        // then.
        zip_source_t* content = zip_source_buffer(archive, entry.content.data(), entry.content.size(), 0);
        const zip_int64_t index = zip_file_add(archive, entry.name.c_str(), content, ZIP_FL_ENC_UTF_8);
        // Zip keeps Unix modes in the upper half of the attributes: 0755 becomes 0x01ED0000.
        if (entry.mode != 0)
            zip_file_set_external_attributes(
                archive, static_cast<zip_uint64_t>(index), 0, ZIP_OPSYS_UNIX, entry.mode << 16);
    }
    zip_close(archive);
    std::string bytes;
    char piece[65536];
    zip_source_open(target);
    for (zip_int64_t count; (count = zip_source_read(target, piece, sizeof piece)) > 0;)
        bytes.append(piece, static_cast<std::size_t>(count));
    zip_source_close(target);
    zip_source_free(target);
    return bytes;
}
