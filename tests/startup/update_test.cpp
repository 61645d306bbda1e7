// The update at the start: what is fetched, what goes wrong with it, and what a killed game leaves.
#include "core/archive.h"
#include "core/codecs.h"
#include "engine/texts/label.h"
#include "foundation/data/event_ids.h"
#include "startup/support.h"

using testing::AllOf;
using testing::Contains;
using testing::Each;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::StartsWith;

namespace {

// Runs the update against the loopback web server and looks at three things: what was asked for,
// what lies in the package folder, and which scene or alert comes up. The fixture publishes one
// file that the app lacks, so a first start has something to fetch. Tests queue mishaps with
// next() or lay files on the disk, and only then call start(), which forgets earlier requests and
// puts up a fresh update scene. Frames have to run after that, through reaches, happens or alert,
// before results can be checked.
constexpr std::string_view packages = "/download/upload/plon/asset/";
const std::string ballPackage = "/download/upload/plon/asset/ui/my ball.png.zip";

struct UpdateTest : StartTest {
    UpdateTest() { server.web().publish("ui/my ball.png", "ball"); }

    void start()
    {
        // Reading the requests also empties the list, so what the test did earlier is not counted.
        server.web().requests();
        stage::replaceAll(assetsDownLoad::create());
    }

    static std::string installed(const std::string& file)
    {
        // Reads the package folder alone, not the search paths, so a copy in the app can't pass
        // for an installed one.
        return files::readExact(packageFolder::path() + file).value_or("missing");
    }
    // The manifest counts too: with the file but without its manifest, the update is not finished.
    static bool isComplete()
    {
        return installed("ui/my ball.png") == "ball" && installed("asset_check_1_0_0") != "missing";
    }
    static std::vector<std::string> leftovers() // beside the package folder
    {
        std::vector<std::string> names;
        // Finds what an update keeps beside its folder while it works, such as asset1_0_0.arriving
        // and asset1_0_0.next.
        for (const auto& entry : std::filesystem::directory_iterator(files::writableFolder()))
            if (const std::string name = entry.path().filename();
                name.starts_with("asset") && name != "asset1_0_0")
                names.push_back(name);
        return names;
    }
    int asked(const std::string& path) // since the start
    {
        // This takes the whole list, so a second call without new requests in between gives 0,
        // whatever the path.
        const auto all = server.web().requests();
        return int(std::ranges::count_if(all, [&](const std::string& one) { return one.starts_with(path); }));
    }
};

}

TEST_F(UpdateTest, FetchesWhatHasChangedAndThenNothing)
{
    // Holds the ball back long enough for the progress to be seen resting at 66%.
    server.web().next(ballPackage, {.delay = 0.2});
    start();
    const Scene& progress = *stage::runningScene();
    const auto shown = [&] { return progress.find<Label>("Percentage")->text(); };
    ASSERT_TRUE(happens([&] { return shown() == "66%"; })) << shown();
    pass(0.5);
    look("update-progress");
    ASSERT_TRUE(reaches("sceneLogo"));
    EXPECT_TRUE(isComplete());
    EXPECT_THAT(leftovers(), IsEmpty());
    start();
    ASSERT_TRUE(reaches("sceneLogo"));
    // When the digest matches, neither the manifest nor its signature is asked for.
    EXPECT_THAT(server.web().requests(), ElementsAre("/download/upload/plon/asset_check_1_0_0.md5"));

    server.web().publish("ui/my ball.png", "new ball");
    start();
    ASSERT_TRUE(happens([] { return installed("ui/my ball.png") == "new ball"; }));
    EXPECT_EQ(asked(std::string(packages)), 1);
}

TEST_F(UpdateTest, EventsTellTheDatesOfNow)
{
    start();
    ASSERT_TRUE(reaches("sceneLogo"));
    global_data::load();
    const Value ring = global_data::activitie_mode[event_ids::ring];
    // The server's clock is the measure here, not that of the machine.
    const double now = double(server.world()->clock.now());
    EXPECT_LE(ring["start"].number(), now);
    EXPECT_GE(ring["display_end"].number(), now);
}

TEST_F(UpdateTest, APackageIsTriedSixTimes)
{
    // The second entry climbs out of the package folder; if it were unpacked, up.txt would lie in
    // the writable folder, where the end of the test looks for it.
    const std::string other = archive::pack({{"ui/my ball.png", "no ball"}, {"../up.txt", "x"}});
    const struct {
        const char* what;
        server::Web::Mishap mishap;
    } cases[]{
        {"missing", {.times = 5, .status = 404, .body = "not here"}},
        {"cut off", {.times = 2, .cut = true}},
        {"no archive", {.body = "<html>Log in to the hotel's network</html>"}},
        {"another content", {.body = archive::pack({{"ui/my ball.png", "no ball"}})}},
        {"out of its folder", {.body = other}},
    };
    // Each case fails mishap.times times and then gets the real package. The first goes to the
    // limit: five failures, and the sixth try succeeds.
    for (const auto& [what, mishap] : cases) {
        // Otherwise the files of the case before would be up to date and the package wouldn't be
        // asked for.
        std::filesystem::remove_all(packageFolder::path());
        server.web().next(ballPackage, mishap);
        start();
        ASSERT_TRUE(reaches("sceneLogo")) << what;
        EXPECT_TRUE(isComplete()) << what;
        EXPECT_EQ(asked(ballPackage), mishap.times + 1) << what;
    }
    EXPECT_FALSE(std::filesystem::exists(files::writableFolder() + "up.txt"));
}

TEST_F(UpdateTest, AfterThatTheUserDecides)
{
    // Matches every package on the main server, more often than the update will ask. The other
    // server's paths begin with /backup, so they are spared.
    server.web().next(std::string(packages), {.times = 1000, .status = 404, .body = "not here"});
    start();
    EXPECT_THAT(alert(), StartsWith("更新过程发生了错误,ID:2"));
    look("update-failed");
    EXPECT_EQ(asked(ballPackage), 6);
    EXPECT_EQ(installed("UserAgreement.txt"), "missing") << "no half of an update";

    // The button on the right tries the other server.
    const auto& button = stage::runningScene()->get<Widget>("Button_Sure");
    // The point is given from the left button's own corner: at a width of 100, x is 162, the
    // middle of an equally wide neighbour that begins 12 further on.
    stage::tap(button.screenPoint({button.size().width * 1.5 + 12, 20}));
    ASSERT_TRUE(reaches("sceneLogo"));
    EXPECT_TRUE(isComplete());
    EXPECT_THAT(server.web().requests(), Contains("/backup" + ballPackage));
}

TEST_F(UpdateTest, OnlyAManifestThatIsSignedByTheKnownKeyCounts)
{
    const std::string manifest = "/download/upload/plon/asset_check_1_0_0";
    const struct {
        const char* file;
        server::Web::Mishap mishap;
        const char* alert;
    } cases[]{
        {".md5", {.status = 404, .body = "not here"}, "网络连接错误,ID:0\n请检查网络"},
        {".bin", {.cut = true}, "网络连接错误,ID:1\n请检查网络"},
        {".bin", {.body = codecs::deflate("checkAsset = {}")}, "网络连接错误,ID:1\n请检查网络"},
        {".sig", {.body = std::string(64, 'x')}, "网络连接错误,ID:1\n请检查网络"},
    };
    // A missing digest gives ID:0, while a manifest that is cut off, exchanged or wrongly signed
    // gives ID:1. In each case no package may be asked for.
    for (const auto& [file, mishap, text] : cases) {
        server.web().next(manifest + file, mishap);
        start();
        EXPECT_EQ(alert(), text) << file;
        EXPECT_EQ(asked(std::string(packages)), 0) << file;
    }
    look("update-offline");
    // Unlike the alert for failed packages, this one ends the game.
    tapOn("Button_Sure");
    EXPECT_TRUE(stage::closing());
}

TEST_F(UpdateTest, WithoutAPublishersKeyNoSignatureIsAskedFor)
{
    services::settings().set("manifestKey", {});
    start();
    ASSERT_TRUE(reaches("sceneLogo"));
    EXPECT_TRUE(isComplete());
    EXPECT_THAT(server.web().requests(), Not(Contains(HasSubstr(".sig"))));
}

TEST_F(UpdateTest, DevelopersGoOnWithoutAnUpdate)
{
    bridge::settings().debugVersion = true;
    server.web().next("/download", {.status = 404, .body = "not here"});
    start();
    EXPECT_TRUE(reaches("sceneLogo"));
    EXPECT_FALSE(isComplete());
}

TEST_F(UpdateTest, WithoutAManifestInTheAppNothingIsFetched)
{
    // Leaves only the package folder to search, and nothing has been installed there yet. Later
    // tests set the same path after a finished update, and there it does lead to a fetch.
    files::setSearchPaths({packageFolder::path()});
    start();
    EXPECT_THAT(server.web().requests(), ElementsAre(HasSubstr(".md5")));
}

// What lies there when the game was killed: packages that have arrived, then an update that takes its place.
TEST_F(UpdateTest, AKilledUpdateIsCompletedOrDropped)
{
    start();
    ASSERT_TRUE(reaches("sceneLogo"));
    // Kept for the second half, which needs a genuine manifest to lay into the .next folder.
    const std::string manifest = installed("asset_check_1_0_0");
    // The name is joined directly to the folder's: "/x" lies within it, ".next/x" beside it. A
    // failed ASSERT leaves only this lambda, not the test.
    const auto lie = [](const std::string& name, const std::string& bytes) {
        ASSERT_TRUE(files::write("asset1_0_0" + name, bytes));
    };

    // First the killed download: a package half arrived, and a .next folder without a manifest.
    // None of it may be used, so the ball is fetched again.
    std::filesystem::remove_all(packageFolder::path());
    lie(".arriving/ui/my ball.png.zip.part", "ha");
    lie(".next/ui/my ball.png", "half");
    start();
    ASSERT_TRUE(reaches("sceneLogo"));
    EXPECT_TRUE(isComplete());

    // Now the kill came while the new folder was taking its place: one file is already moved, and
    // .next still holds the rest with the manifest. The next start finishes the move without
    // asking for a package.
    std::filesystem::remove_all(packageFolder::path());
    lie("/UserAgreement.txt", "moved before");
    lie(".next/ui/my ball.png", "ball");
    lie(".next/asset_check_1_0_0", manifest);
    start();
    ASSERT_TRUE(reaches("sceneLogo"));
    EXPECT_TRUE(isComplete());
    EXPECT_THAT(leftovers(), IsEmpty());
    EXPECT_EQ(asked(std::string(packages)), 0);
}

TEST_F(UpdateTest, DamagedFilesAreToldOfAndFetchedAnew)
{
    start();
    ASSERT_TRUE(reaches("sceneLogo"));
    // As long as "ball", so the size alone doesn't give the damage away.
    files::writeExact(packageFolder::path() + "ui/my ball.png", "rust");
    EXPECT_THAT(alert(), HasSubstr("文件校验失败:ui/my ball.png"));
    look("verification-failed");
    EXPECT_EQ(installed("ui/my ball.png"), "missing");
    // The manifest goes with the damaged file; if it stayed, the next start would take the folder
    // for up to date.
    EXPECT_EQ(installed("asset_check_1_0_0"), "missing");

    // The app's own manifest may say that nothing is to be fetched, or not be there.
    files::setSearchPaths({packageFolder::path()});
    start();
    ASSERT_TRUE(reaches("sceneLogo"));
    EXPECT_TRUE(isComplete());
    EXPECT_THAT(packageFolder::discarded(), IsEmpty());
}

// The login server has the manifest deleted when it finds the game too old.
TEST_F(UpdateTest, WithoutItsManifestAllIsFetchedAnew)
{
    start();
    ASSERT_TRUE(reaches("sceneLogo"));
    ASSERT_TRUE(files::remove(packageFolder::savedManifest()));
    // A file of the right name but old content: isComplete() below holds only if it is replaced
    // and not merely found.
    files::writeExact(packageFolder::path() + "ui/my ball.png", "old ball");
    files::setSearchPaths({packageFolder::path()}); // the app has no manifest of its own
    start();
    ASSERT_TRUE(reaches("sceneLogo"));
    EXPECT_TRUE(isComplete());
}
