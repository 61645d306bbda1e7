// The asset package that the build has made, as the game sees it.
#include <filesystem>

#include "core/files.h"
#include "core/json.h"
#include "core/log.h"
#include "core/messages.h"
#include "engine/layouts/layout.h"
#include "engine/sprites/skeleton.h"
#include "engine/support.h"

namespace {

class KitPackageTest : public StageTest {
protected:
    KitPackageTest()
    {
        // Reads the package from the build folder and sends what is written to a folder for
        // temporary files.
        files::start(BUILD_DIR "/kit", testing::TempDir() + "kit_package_test");
        logging::setListener([this](std::string_view line) { log += std::string(line) + '\n'; });
    }
    void TearDown() override
    {
        // The listener points into this fixture and so is taken off while the log still exists.
        logging::setListener({});
        StageTest::TearDown();
    }

    std::string log;
};

TEST_F(KitPackageTest, EveryLayoutLoadsWithoutAComplaint)
{
    // The names come from the sources of the layouts, and each is then loaded from the package:
    // "x.ui" is looked up as "x.json".
    const std::filesystem::path texts = PROJECT_DIR "/assets/layouts";
    for (const auto& file : std::filesystem::directory_iterator(texts)) {
        const std::string name = file.path().stem().string() + ".json";
        // One that the build has refused, or has not seen yet, is the build's affair.
        if (file.path().extension() != ".ui" || !files::exists(name))
            continue;
        // Emptied for each layout, so that a complaint is reported under the name that caused it.
        log.clear();
        EXPECT_NE(layouts::load(name), nullptr) << name;
        EXPECT_EQ(log, "") << name;
    }
}

TEST_F(KitPackageTest, APlayerShootsAndTellsWhenTheBallLeaves)
{
    ASSERT_TRUE(Skeleton::exists("First-Player"));
    Skeleton player("First-Player.json", "First-Player.atlas");
    std::string told;
    player.onEvent([&](const SkeletonEvent& event) {
        // Two kinds of event are written by name, while others leave just the space that follows.
        // The two lone spaces in the expected text therefore stand for further events, one before
        // ball_leave and one before the end.
        told += event.type == SkeletonEvent::Type::event ? event.name
            : event.type == SkeletonEvent::Type::end     ? "end"
                                                         : "";
        told += ' ';
    });
    player.play("Shoot", false);
    // One large step has to deliver the events on the way in their order, though it goes past them
    // at once.
    player.advance(10);
    EXPECT_EQ(told, " ball_leave  end ");
    EXPECT_EQ(log, "");
}

TEST_F(KitPackageTest, TheListedMessageDescriptorsFitTogether)
{
    const json::Parsed list = json::parse(files::read("proto_list.txt").value_or(""));
    ASSERT_TRUE(list.value);
    // Registered in the order of the list. A file that can't be read is passed on as "?", and the
    // failure names it.
    for (const Value& name : *list.value)
        EXPECT_TRUE(messages::registerFile(files::read(name.text()).value_or("?"))) << name.text();
    EXPECT_TRUE(messages::encode("login.LoginReq", {{"uid", "7"}}).has_value());
    // Descriptors are kept outside the fixture, so they are dropped here for the tests that
    // follow.
    messages::forgetAll();
}

}
