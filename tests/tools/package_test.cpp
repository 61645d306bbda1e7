// The asset package is built only as far as something has changed.
#include "package.h"

#include <unistd.h>

#include <filesystem>
#include <mutex>
#include <stdexcept>

#include <gmock/gmock.h>

#include "core/files.h"

using testing::UnorderedElementsAre;

namespace {

// Builds small packages in a folder of its own and records which products were really made. A
// product's recipe serves as its content, so a test can tell from a file which recipe it came
// from. The names in `made` belong to the latest build alone, since build() empties the list
// first. The folder's name holds the process number, so that test programs running side by side
// don't disturb each other, and it is removed before and after each test.
class PackageTest : public testing::Test {
protected:
    PackageTest() { std::filesystem::remove_all(folder); }
    ~PackageTest() override { std::filesystem::remove_all(folder); }

    // Makes a file with the recipe as its content, and notes that it did.
    Product product(const std::string& name, const std::string& recipe, const std::string& remarks = "")
    {
        return {name, recipe, [this, name, recipe, remarks] {
                    // The list is shared by all products, so the lock lets them be made on several
                    // threads. The function keeps `this` and must not outlive the test.
                    const std::lock_guard guard(lock);
                    made.push_back(name);
                    return std::vector<PackageFile>{{name + ".txt", recipe, remarks}};
                }};
    }
    package::Outcome build(const std::vector<Product>& products)
    {
        made.clear();
        return package::build(folder, products);
    }
    std::string content(const std::string& file) const
    {
        return files::readExact(folder + '/' + file).value_or("(none)");
    }

    const std::string folder = testing::TempDir() + "package_test_" + std::to_string(getpid());
    std::mutex lock;
    std::vector<std::string> made;
};

TEST_F(PackageTest, MakesOnlyWhatChangedOrIsMissing)
{
    EXPECT_EQ(build({product("a", "1"), product("sub/b", "1"), product("c", "1")}).failures, 0);
    EXPECT_THAT(made, UnorderedElementsAre("a", "sub/b", "c"));

    // The recipe of c stays the same, but its file is gone; that alone has it made again. a is
    // made for its new recipe, and sub/b is left as it is.
    std::filesystem::remove(folder + "/c.txt");
    EXPECT_EQ(build({product("a", "2"), product("sub/b", "1"), product("c", "1")}).failures, 0);
    EXPECT_THAT(made, UnorderedElementsAre("a", "c"));
    EXPECT_EQ(content("a.txt"), "2");
    EXPECT_EQ(content("sub/b.txt"), "1");
}

TEST_F(PackageTest, RemovesFilesThatNobodyMakesAnyMore)
{
    build({product("a", "1"), product("b", "1")});
    build({product("b", "1")});
    EXPECT_EQ(content("a.txt"), "(none)");
    EXPECT_EQ(content("b.txt"), "1");
}

TEST_F(PackageTest, AFailureIsToldAndTriedAgain)
{
    // A failure counts, but doesn't keep a from being made. The second build fails again with the
    // same recipe, so a failed product isn't taken as finished.
    const Product broken{
        "broken", "1", []() -> std::vector<PackageFile> { throw std::runtime_error("no ink"); }};
    EXPECT_EQ(build({broken, product("a", "1")}).failures, 1);
    EXPECT_EQ(content("a.txt"), "1");
    EXPECT_EQ(build({broken, product("a", "1")}).failures, 1);
    EXPECT_EQ(build({product("broken", "1"), product("a", "1")}).failures, 0);
    // Name and recipe are those that failed before, yet it is made now, while a is kept.
    EXPECT_THAT(made, UnorderedElementsAre("broken"));
}

TEST_F(PackageTest, RemarksAreToldEachTimeUntilTheyAreMended)
{
    const std::vector<Product> tight{
        product("a", "1", "a lacks room\n"), product("b", "1"), product("c", "1", "c lacks room\n")};
    for (int times = 0; times < 2; ++times) {
        const package::Outcome outcome = build(tight);
        EXPECT_EQ(outcome.failures, 0);
        EXPECT_EQ(outcome.remarks, "a lacks room\nc lacks room\n");
        EXPECT_EQ(content("a.txt"), "1") << "the game can do with it";
    }
    // After the second build: b had no remarks and is kept, while a and c are made again with
    // unchanged recipes, so that their remarks are heard again.
    EXPECT_THAT(made, UnorderedElementsAre("a", "c"));
    EXPECT_EQ(build({product("a", "2"), product("b", "1"), product("c", "2")}).remarks, "");
}

}
