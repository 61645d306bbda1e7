/*
 * Checks that saved entries survive restarts, failed reads and writes, and damaged files. The
 * store keeps its entries in memory and in store.json. files::forget() or a new files::start()
 * makes it read the file again, which shows what was really saved, and files::failNext() makes one
 * operation fail.
 */
#include "core/store.h"

#include "core/log.h"
#include "support_files.h"

using StoreTest = FilesTest;

TEST_F(StoreTest, EntriesOutliveARunAndAbsentDiffersFromEmpty)
{
    EXPECT_TRUE(store::set("channel_login_user", "球迷\n\"1\""));
    EXPECT_TRUE(store::set("channel_login_time", 1767225600));
    EXPECT_TRUE(store::set("channel_login_is_temp", false));
    EXPECT_TRUE(store::set("channel_login_token", ""));
    EXPECT_TRUE(store::set("gone", 1));
    // Setting none removes the entry, whereas the empty text above stays one.
    EXPECT_TRUE(store::set("gone", {}));

    files::start(folder + "package", folder + "user"); // as the next run does

    EXPECT_EQ(store::get("channel_login_user"), Value("球迷\n\"1\""));
    EXPECT_EQ(store::get("channel_login_time"), Value(1767225600));
    EXPECT_EQ(store::get("channel_login_is_temp"), Value(false));
    EXPECT_EQ(store::get("channel_login_token"), Value(""));
    EXPECT_TRUE(store::get("gone").isNone());
    EXPECT_EQ(store::get("login_user_count").integer(7), 7);
}

TEST_F(StoreTest, NoFailureCostsTheOtherEntries)
{
    ASSERT_TRUE(store::set("user_1_userName", "a"));
    files::failNext(files::Operation::write);
    EXPECT_FALSE(store::set("user_2_userName", "b"));
    EXPECT_EQ(store::get("user_2_userName").text(), "b"); // holds for this run at least

    // The second user was never saved and is lost here.
    files::forget();
    files::failNext(files::Operation::read);
    // With the file unreadable, saving would replace it with this one entry, so set() refuses and
    // keeps nothing in memory either.
    EXPECT_FALSE(store::set("user_3_userName", "c"));
    EXPECT_EQ(store::get("user_1_userName").text(), "a");
    EXPECT_TRUE(store::get("user_3_userName").isNone());
}

TEST_F(StoreTest, ADamagedFileIsPutAsideAndStartsAnew)
{
    files::write("store.json", "{\"a\":");
    files::forget();
    std::string log;
    logging::setListener([&](std::string_view line) { log += line; });
    EXPECT_TRUE(store::get("a").isNone());
    logging::setListener({});
    EXPECT_NE(log.find("store.json"), std::string::npos);
    EXPECT_TRUE(store::set("a", 1));
    // Gives the name of the file put aside, but only once.
    const std::string kept = store::takeDamagedFile();
    EXPECT_EQ(files::readExact(folder + "user/" + kept), "{\"a\":");
    EXPECT_EQ(store::takeDamagedFile(), "");

    // Sound JSON but no record, which counts as damage too.
    files::write("store.json", "[1]");
    files::forget();
    EXPECT_TRUE(store::get("a").isNone());
    EXPECT_NE(store::takeDamagedFile(), kept) << "which nobody overwrites";
}

TEST_F(StoreTest, WhatBelongsTogetherIsSavedTogetherOrNotAtAll)
{
    ASSERT_TRUE(store::setAll({{"name", "a"}, {"time", 1}}));
    files::failNext(files::Operation::write);
    EXPECT_FALSE(store::setAll({{"name", "b"}, {"time", {}}}));
    // This save succeeds and writes the whole store. It must not carry along the name and time
    // that failed before, so setAll() has to take them back from memory, unlike a single set().
    EXPECT_TRUE(store::set("other", 1));
    files::forget();
    EXPECT_EQ(store::get("name").text(), "a");
    EXPECT_EQ(store::get("time"), Value(1));
}
