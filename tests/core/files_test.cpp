/*
 * Reads, writes and removes files below a test folder that holds a package and a user folder.
 * Reading goes through a list of search paths and takes the first match, while writing goes to the
 * user folder. Names that would lead out of these folders are refused. The later tests break off
 * or overlap saves, with child processes too, to show that a reader finds the old file or the new
 * one, but no mixture.
 */
#include "core/files.h"

#include <csignal>

#include <gmock/gmock.h>
#include <sys/wait.h>
#include <unistd.h>

#include "support_files.h"

using std::string_literals::operator""s;

namespace {

std::string user(const std::string& name)
{
    return files::writableFolder() + name;
}

}

TEST_F(FilesTest, TheFirstSearchPathThatHoldsANameWins)
{
    pack("a.png", "package");
    pack("GUI/a.png", "gui");
    ASSERT_TRUE(files::write("asset1_0_0/a.png", "update"));
    ASSERT_TRUE(files::write("tmp/a.png", "rendered"));

    EXPECT_EQ(files::read("a.png"), "package");
    // Without a position the path goes to the front, so the update now hides the package.
    files::insertSearchPath(user("asset1_0_0"));
    EXPECT_EQ(files::read("a.png"), "update");
    files::setSearchPaths({"GUI", "", user("tmp/")});
    EXPECT_EQ(files::read("a.png"), "gui");
    // A name with a folder is tried below every path as well: GUI/GUI/a.png doesn't exist, so the
    // empty path finds it.
    EXPECT_EQ(files::read("GUI/a.png"), "gui");
    files::setSearchPaths({user("tmp/"), ""});
    EXPECT_EQ(files::read("a.png"), "rendered");
    // Case counts, whatever the file system does.
    EXPECT_EQ(files::read("A.png"), std::nullopt);
}

TEST_F(FilesTest, SearchPathsAreListedAsSetAndInOrder)
{
    const std::string tmp = user("tmp/");
    EXPECT_EQ(files::searchPaths(), (std::vector<std::string>{"", tmp}));
    // Already in the list as "tmp/", so it isn't added twice. Missing slashes at the end are
    // added.
    files::appendSearchPath(user("tmp"));
    files::appendSearchPath("GUI");
    files::insertSearchPath("XMAS_Resources/", 1);
    EXPECT_EQ(files::searchPaths(), (std::vector<std::string>{"", "XMAS_Resources/", tmp, "GUI/"}));
}

TEST_F(FilesTest, AMissingFileIsNoneAndAnEmptyOneEmpty)
{
    pack("empty.txt", "");
    EXPECT_EQ(files::read("empty.txt"), "");
    EXPECT_EQ(files::read("missing.txt"), std::nullopt);
    EXPECT_FALSE(files::exists("missing.txt"));
    pack("folder/file.txt", "x");
    EXPECT_FALSE(files::exists("folder"));
}

TEST_F(FilesTest, WhatIsWrittenOrRemovedIsSeenAtOnce)
{
    pack("hero name.png", "package");
    files::setSearchPaths({user("tmp/"), ""});
    EXPECT_EQ(files::read("hero name.png"), "package");
    // The s suffix keeps the zero byte, which a plain literal would end at.
    EXPECT_TRUE(files::write("tmp/hero name.png", "new\0"s));
    EXPECT_EQ(files::read("hero name.png"), "new\0"s);
    EXPECT_TRUE(files::remove(user("tmp/hero name.png")));
    // With the written copy gone, the search falls through to the package again.
    EXPECT_EQ(files::read("hero name.png"), "package");
    EXPECT_FALSE(files::remove("tmp/hero name.png"));
}

TEST_F(FilesTest, NamesThatLeadOutOfTheirFolderAreRefused)
{
    files::writeExact(folder + "secret.txt", "secret");
    pack("sub/inside.txt", "inside");
    std::filesystem::create_symlink(folder + "secret.txt", folder + "package/link.txt");
    std::filesystem::create_directory_symlink(folder, folder + "package/linked");
    std::filesystem::create_directory_symlink(folder, folder + "user/linked");

    // One name begins with an allowed folder and still climbs out, two go through links, and the
    // one with a zero byte would end at "inside.txt" for a C function.
    for (const std::string& name : {"../secret.txt"s, "sub/../../secret.txt"s, "..\\secret.txt"s,
             folder + "secret.txt", folder + "package/../secret.txt", "link.txt"s, "linked/secret.txt"s,
             "sub/inside.txt\0.png"s, ""s}) {
        EXPECT_EQ(files::read(name), std::nullopt) << name;
    }
    for (const std::string& name :
        {"../new.txt"s, folder + "new.txt", "a\\b"s, "linked/new.txt"s, "tmp/"s, ""s})
        EXPECT_FALSE(files::write(name, "x")) << name;
    EXPECT_FALSE(files::createFolder("linked/new"));
    EXPECT_FALSE(files::remove("linked/secret.txt"));
    // The same file is found by its plain and its full name, so the refusals above don't come from
    // a broken search.
    EXPECT_EQ(files::read("sub/inside.txt"), "inside");
    EXPECT_EQ(files::read(folder + "package/sub/inside.txt"), "inside");
}

TEST_F(FilesTest, APackageMayBeReachedThroughALink)
{
    pack("a.txt", "a");
    std::filesystem::create_directory_symlink(folder + "package", folder + "installed");
    // The package folder may itself be a link; what's refused above are links inside it that lead
    // out.
    files::start(folder + "installed", folder + "user");
    EXPECT_EQ(files::read("a.txt"), "a");
}

TEST_F(FilesTest, AFailedWriteLeavesTheOldFile)
{
    ASSERT_TRUE(files::write("save.bin", "old"));
    // Fails just the next write, and the old content must survive it.
    files::failNext(files::Operation::write);
    EXPECT_FALSE(files::write("save.bin", "new"));
    EXPECT_EQ(files::read(user("save.bin")), "old");
    // A folder in the way: the rename fails, and no temporary file stays behind.
    ASSERT_TRUE(files::createFolder("busy/inside"));
    EXPECT_FALSE(files::write("busy", "new"));
    int entries = 0;
    for ([[maybe_unused]] const auto& entry : std::filesystem::directory_iterator(folder + "user"))
        ++entries;
    EXPECT_EQ(entries, 3); // busy, save.bin, tmp
}

TEST_F(FilesTest, WhatAKilledSaveHasLeftIsUsedUpByTheNext)
{
    const pid_t killed = fork();
    // The child saves in an endless loop and never returns into the test.
    if (killed == 0)
        while (true)
            files::write("save.bin", std::string(1 << 20, 'a'));
    // The temporary file shows that a save is under way, so the kill is likely to leave it behind.
    while (!std::filesystem::exists(user("save.bin.new")))
        usleep(100);
    kill(killed, SIGKILL);
    // Waits until the child is really gone, so that it can't write along with the save below.
    waitpid(killed, nullptr, 0);

    EXPECT_TRUE(files::write("save.bin", "b"));
    EXPECT_EQ(files::read(user("save.bin")), "b");
    std::vector<std::string> names;
    for (const auto& entry : std::filesystem::directory_iterator(folder + "user"))
        names.push_back(entry.path().filename());
    EXPECT_THAT(names, testing::UnorderedElementsAre("save.bin", "tmp"));
}

TEST_F(FilesTest, ProcessesThatSaveAtOnceLeaveAWholeFile)
{
    constexpr int times = 300;
    std::vector<pid_t> others;
    // Each letter has its own length, 50,000, 100,000 or 150,000 bytes, so a mixture of two saves
    // shows by length or by letter.
    for (const char letter : {'a', 'b', 'c'}) {
        others.push_back(fork());
        if (others.back() != 0)
            continue;
        bool done = true;
        // The write stands before "&& done", so it still runs after a failure.
        for (int n = 0; n < times; ++n)
            done = files::write("tmp/shared.txt", std::string(std::size_t(letter - 'a' + 1) * 50'000, letter))
                && done;
        // Leaves at once, without running the rest of the tests a second time in the child.
        _exit(done ? 0 : 1);
    }
    for (const pid_t other : others) {
        int status = -1;
        // WNOHANG returns 0 while the child runs, so the parent keeps reading during the saves.
        // Empty text is accepted, as there may be no file yet.
        while (waitpid(other, &status, WNOHANG) == 0) {
            const std::string text = files::readExact(user("tmp/shared.txt")).value_or("");
            const bool isWhole = text.empty()
                || (text.size() == std::size_t(text[0] - 'a' + 1) * 50'000
                    && text.find_first_not_of(text[0]) == std::string::npos);
            ASSERT_TRUE(isWhole) << text.size();
        }
        EXPECT_EQ(status, 0);
    }
}

TEST_F(FilesTest, ForgettingTellsThoseWhoRegistered)
{
    // Static, because the registered function stays known after this test and still counts here.
    static int told = 0;
    files::onForget([] { ++told; });
    told = 0;
    files::forget();
    EXPECT_EQ(told, 1);
}
