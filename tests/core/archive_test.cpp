/*
 * Packs entries into a zip in the test's user folder, unpacks it to a folder beside it and
 * compares what then lies on disk. An archive is taken whole or refused whole, so the tests look
 * at the files left behind as well as at the result. The fixture does the packing and the listing,
 * and the test of damaged bytes calls the unpacker itself.
 */
#include "core/archive.h"

#include <sys/stat.h>
#include <zip.h>

#include "support_files.h"

namespace {

class ArchiveTest : public FilesTest {
protected:
    std::string target() const { return files::writableFolder() + "asset1_0_0/"; }

    // Checks the deletion on each call, so that refused archives are covered as well as accepted
    // ones.
    bool unpack(const std::vector<archive::Entry>& entries, const archive::Limits& limits = {}) const
    {
        const std::string file = folder + "user/package.zip";
        files::writeExact(file, archive::pack(entries));
        const bool done = archive::unpack(file, target(), limits);
        EXPECT_FALSE(std::filesystem::exists(file)) << "the archive is deleted in any case";
        return done;
    }

    // Cuts off the target, which ends in a slash, and sorts, as the order of a directory iterator
    // is unspecified. Folders are listed too.
    std::vector<std::string> unpacked() const
    {
        std::vector<std::string> names;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(target()))
            names.push_back(entry.path().string().substr(target().size()));
        std::sort(names.begin(), names.end());
        return names;
    }
};

}

TEST_F(ArchiveTest, SubfoldersAreUnpackedOverOlderFiles)
{
    ASSERT_TRUE(files::write("asset1_0_0/ui/my file.png", "old"));
    const std::string large(300000, 'x');
    // "data/" is an entry for a folder, while "data/a" has none of its own and must be made for
    // the file in it.
    EXPECT_TRUE(unpack({{"ui/my file.png", "new"}, {"data/"}, {"data/a/b.txt", large}, {"c.txt", ""}}));
    EXPECT_EQ(files::read(target() + "ui/my file.png"), "new");
    EXPECT_EQ(files::read(target() + "data/a/b.txt"), large);
    EXPECT_EQ(unpacked(),
        (std::vector<std::string>{"c.txt", "data", "data/a", "data/a/b.txt", "ui", "ui/my file.png"}));
}

TEST_F(ArchiveTest, OneBadEntryRefusesTheWholeArchive)
{
    // The good entry comes first in each archive and would replace this text, so "old" at the end
    // shows that nothing was written before the bad entry was met.
    ASSERT_TRUE(files::write("asset1_0_0/a.txt", "old"));
    const archive::Entry good{"a.txt", "new"};
    EXPECT_FALSE(unpack({good, {"../up.txt", "x"}}));
    EXPECT_FALSE(unpack({good, {"/tmp/absolute.txt", "x"}}));
    EXPECT_FALSE(unpack({good, {"a\\b.txt", "x"}}));
    EXPECT_FALSE(unpack({good, {"link", "/etc", S_IFLNK | 0777}}));
    // 2 MiB of zeros pack to very little, so the limit of 1 MiB has to count the unpacked bytes.
    EXPECT_FALSE(unpack({good, {"bomb.txt", std::string(2 << 20, '\0')}}, {.bytes = 1 << 20}));
    EXPECT_FALSE(unpack({good, {"b.txt", "x"}}, {.files = 1}));
    EXPECT_EQ(unpacked(), std::vector<std::string>{"a.txt"});
    EXPECT_EQ(files::read(target() + "a.txt"), "old");
    EXPECT_FALSE(std::filesystem::exists(folder + "user/up.txt"));
}

TEST_F(ArchiveTest, NothingIsWrittenThroughALink)
{
    ASSERT_TRUE(files::createFolder("asset1_0_0"));
    // The link leads to the test's own folder, where file.txt would turn up if it were followed.
    std::filesystem::create_directory_symlink(folder, target() + "out");
    EXPECT_FALSE(unpack({{"out/file.txt", "x"}}));
    EXPECT_FALSE(std::filesystem::exists(folder + "file.txt"));
}

TEST_F(ArchiveTest, DamagedArchivesAreRefused)
{
    const std::string sound = archive::pack({{"a.txt", std::string(1000, 'x') + "yz"}});
    std::string changed = sound;
    // A zip's local header takes 30 bytes and the name 5, so offset 45 lies behind both. The cut
    // to 60 bytes below loses the directory at the end.
    changed[45] ^= 0x55; // in the packed text
    for (const std::string& bytes : {std::string("no archive"), sound.substr(0, 60), changed}) {
        files::writeExact(folder + "user/package.zip", bytes);
        EXPECT_FALSE(archive::unpack(folder + "user/package.zip", target()));
    }
    EXPECT_FALSE(archive::unpack(folder + "user/missing.zip", target()));
    EXPECT_FALSE(files::exists(target() + "a.txt"));
}
