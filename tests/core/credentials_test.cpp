/*
 * Stores secrets through the credentials functions and checks both what comes back and what lies
 * on disk. The entries stand together in one file in the user folder, and the key to it in a
 * separate settings folder. The tests damage, swap or remove either of them to see that nothing
 * false is returned and nothing stored is lost.
 */
#include "core/credentials.h"

#include <sys/stat.h>

#include "core/log.h"
#include "support_files.h"

namespace {

class CredentialsTest : public FilesTest {
protected:
    CredentialsTest() { credentials::useFileOnly(folder + "settings"); }

    // The struct starts zeroed, so a missing file gives mode 0 and fails the comparison with 0600.
    static mode_t modeOf(const std::string& path)
    {
        struct stat info { };
        stat(path.c_str(), &info);
        return info.st_mode & 0777;
    }
};

}

TEST_F(CredentialsTest, SecretsComeBackAndAreGoneWhenRemoved)
{
    EXPECT_EQ(credentials::get("user_1_password"), std::nullopt);
    EXPECT_TRUE(credentials::set("user_1_password", "geheim 密码"));
    // An empty secret is still a secret and differs from none.
    EXPECT_TRUE(credentials::set("user_2_password", ""));
    EXPECT_TRUE(credentials::set("user_1_password", "changed \xff"));
    EXPECT_EQ(credentials::get("user_1_password"), "changed \xff");
    EXPECT_EQ(credentials::get("user_2_password"), "");
    files::failNext(files::Operation::read);
    EXPECT_FALSE(credentials::set("user_3_password", "x")); // else the others would be lost
    EXPECT_TRUE(credentials::remove("user_1_password"));
    EXPECT_EQ(credentials::get("user_1_password"), std::nullopt);
    EXPECT_EQ(credentials::get("user_2_password"), "");
}

TEST_F(CredentialsTest, OnlyTheUserCanReadTheFilesAndNothingStandsInThemPlainly)
{
    std::string log;
    logging::setListener([&](std::string_view line) { log += line; });
    ASSERT_TRUE(credentials::set("user_1_password", "hunter2hunter2"));
    // The listener refers to a local string, so it's taken off before the test ends.
    logging::setListener({});
    EXPECT_EQ(log.find("hunter2"), std::string::npos);
    const std::string file = folder + "user/credentials.bin";
    const std::string key = folder + "settings/credentials.key";
    EXPECT_EQ(modeOf(file), 0600u);
    EXPECT_EQ(modeOf(key), 0600u);
    const std::string stored = *files::readExact(file);
    for (const char* plain : {"hunter2", "user_1", "aHVudGVyM"})
        EXPECT_EQ(stored.find(plain), std::string::npos) << plain;
}

TEST_F(CredentialsTest, AChangedFileOrAnotherKeyGivesNothingAway)
{
    ASSERT_TRUE(credentials::set("a", "secret"));
    const std::string stored = *files::readExact(folder + "user/credentials.bin");
    // One bit in every fifth byte is changed, and each change must spoil the whole entry.
    for (std::size_t place = 0; place < stored.size(); place += 5) {
        std::string changed = stored;
        changed[place] ^= 1;
        files::write("credentials.bin", changed);
        EXPECT_EQ(credentials::get("a"), std::nullopt) << place;
    }
    // The right bytes work again, so the failed reads before have left no lasting trace.
    files::write("credentials.bin", stored);
    EXPECT_EQ(credentials::get("a"), "secret");
    files::writeExact(folder + "settings/credentials.key", std::string(32, 'k'));
    EXPECT_EQ(credentials::get("a"), std::nullopt);
}

TEST_F(CredentialsTest, WhatCannotBeReadIsKeptAndTakenOverOnceItCan)
{
    const std::string file = folder + "user/credentials.bin", key = folder + "settings/credentials.key";
    ASSERT_TRUE(credentials::setAll({{"order_1", "paid"}, {"password", "old"}}));
    const std::string stored = *files::readExact(file), goodKey = *files::readExact(key);
    // Each case names the file to spoil, its right bytes and the bad ones. Without bad ones the
    // file is removed.
    const struct {
        const char* what;
        const std::string &path, &good;
        std::optional<std::string> damaged;
    } cases[]{{"no key", key, goodKey, {}}, {"another key", key, goodKey, std::string(32, 'k')},
        {"half a key", key, goodKey, "half"}, {"a damaged file", file, stored, "rust"}};
    for (const auto& [what, path, good, damaged] : cases) {
        SCOPED_TRACE(what);
        // Both folders are made anew, so that nothing set aside in one case reaches the next.
        std::filesystem::remove_all(folder + "user");
        std::filesystem::remove_all(folder + "settings");
        files::start(folder + "package", folder + "user");
        std::filesystem::create_directories(folder + "settings");
        files::writeExact(file, stored);
        files::writeExact(key, goodKey);
        damaged ? void(files::writeExact(path, *damaged)) : void(std::filesystem::remove(path));

        // New secrets are taken while the old file can't be opened, and the spoilt file must stay
        // untouched. In the first case that means no new key appears in the old one's place.
        EXPECT_TRUE(credentials::set("order_2", "paid too"));
        EXPECT_TRUE(credentials::set("password", "new"));
        EXPECT_EQ(credentials::get("order_1"), std::nullopt);
        EXPECT_EQ(files::readExact(path), damaged) << "it stays as it is";

        files::writeExact(path, good);
        // Once both files fit again, old and new entries are joined, and the newer password wins
        // over "old". The second round shows that the joined state lasts.
        for (int twice = 0; twice < 2; ++twice) {
            EXPECT_EQ(credentials::get("order_1"), "paid");
            EXPECT_EQ(credentials::get("order_2"), "paid too");
            EXPECT_EQ(credentials::get("password"), "new");
        }
        EXPECT_EQ(credentials::keys("order_").size(), 2u);
    }
}
