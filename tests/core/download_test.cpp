/*
 * Runs downloads against a small web server inside the test and checks the reports and the files
 * they leave. Tasks are added with an address, a file name, whether to unpack and an id, and begin
 * with start(). The work goes on in the background, but its reports wait until
 * background::deliver() hands them over, which here stands for a frame. The fixture collects them
 * as pairs of id and success.
 */
#include "core/downloader.h"

#include <map>
#include <optional>

#include "core/archive.h"
#include "core/background.h"
#include "support_files.h"
#include "support_network.h"

namespace {

class DownloadTest : public FilesTest {
protected:
    DownloadTest()
        : server([this](const std::string& path) {
            // The path is looked up as it was sent, with its escapes, so the keys of pages are
            // written escaped.
            const auto found = pages.find(path);
            return found == pages.end() ? response(404, "not here") : response(200, found->second);
        })
    {
    }

    std::string target() const { return files::writableFolder() + "asset1_0_0"; }

    // Frames until that many reports have come, and some more in which none may.
    void runUntilReported(std::size_t count) const
    {
        // The countdown of 20 frames begins once enough reports are there, so a surplus one still
        // has time to show up. The 2000 frames bound a wait for reports that don't come.
        for (int frame = 0, rest = 20; frame < 2000 && rest > 0; ++frame) {
            background::deliver();
            std::this_thread::sleep_for(std::chrono::milliseconds(2));
            rest -= reports.size() >= count;
        }
        EXPECT_EQ(reports.size(), count);
    }

    Downloader::Report keep()
    {
        return [this](int id, bool done) { reports.emplace_back(id, done); };
    }

    // Declared before the server, so the pages exist as long as it may ask for them.
    std::map<std::string, std::string> pages;
    std::vector<std::pair<int, bool>> reports;
    WebServer server;
};

}

TEST_F(DownloadTest, EveryTaskIsReportedOnce)
{
    pages["/asset/ui/my%20file.png.zip"] = archive::pack({{"ui/my file.png", "picture"}});
    pages["/%E7%90%83.txt"] = "plain";
    pages["/damaged.zip"] = "no archive";
    Downloader downloader(target());
    downloader.onReport(keep());
    // Addresses may come plain or escaped. The space becomes %20, and the escapes in the tasks
    // below aren't escaped again, or task 6 would get a 404.
    downloader.add({server.url("/asset/ui/my file.png.zip"), "ui/my file.png.zip", true, 1});
    downloader.add({server.url("/球.txt"), "plain.txt", false, 2});
    downloader.add({server.url("/missing.zip"), "missing.zip", true, 3});
    downloader.add({server.url("/damaged.zip"), "damaged.zip", true, 4});
    // The page exists, so it's the file name leading out of the target that makes this task fail.
    downloader.add({server.url("/%E7%90%83.txt"), "../outside.txt", false, 5});
    downloader.add({server.url("/%E7%90%83.txt"), "again.txt", false, 6});
    downloader.start();
    EXPECT_TRUE(reports.empty());
    runUntilReported(6);

    EXPECT_EQ(reports,
        (std::vector<std::pair<int, bool>>{
            {1, true}, {2, true}, {3, false}, {4, false}, {5, false}, {6, true}}));
    EXPECT_EQ(files::read(target() + "/ui/my file.png"), "picture");
    EXPECT_EQ(files::read(target() + "/plain.txt"), "plain");
    EXPECT_FALSE(files::exists(target() + "/ui/my file.png.zip"));
    EXPECT_FALSE(std::filesystem::exists(target() + "/missing.zip.part"));
    EXPECT_FALSE(std::filesystem::exists(folder + "user/outside.txt"));
}

TEST_F(DownloadTest, ADownloaderReleasedInItsOwnReportIsSilent)
{
    pages["/a"] = pages["/b"] = "x";
    // Held in an optional so that the report can destroy its own downloader. Tasks 2 to 5 must
    // then stay silent.
    std::optional<Downloader> released(target());
    std::optional<Downloader> other(target());
    for (int id = 1; id <= 5; ++id)
        released->add({server.url("/a"), "a" + std::to_string(id), false, id});
    released->onReport([&](int id, bool done) {
        reports.emplace_back(id, done);
        released.reset();
    });
    other->add({server.url("/b"), "b", false, 10});
    other->onReport(keep());
    released->start();
    other->start();
    runUntilReported(2);
    // Nothing fixes the order between two downloaders.
    std::sort(reports.begin(), reports.end());
    EXPECT_EQ(reports, (std::vector<std::pair<int, bool>>{{1, true}, {10, true}}));
}

TEST_F(DownloadTest, ManyPackagesArriveBetweenTwoFrames)
{
    Downloader downloader(target());
    downloader.onReport(keep());
    constexpr int count = 50;
    for (int id = 1; id <= count; ++id) {
        const std::string file = std::to_string(id);
        pages["/" + file] = archive::pack({{file, "content"}});
        downloader.add({server.url("/" + file), file + ".zip", true, id});
    }
    downloader.start();
    // Waits for the last package on disk without delivering, so that the finished tasks pile up
    // for one frame.
    for (int wait = 0; wait < 5000 && !std::filesystem::exists(target() + "/" + std::to_string(count));
         ++wait)
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    EXPECT_TRUE(reports.empty());
    runUntilReported(count);
    EXPECT_TRUE(std::ranges::all_of(reports, &std::pair<int, bool>::second));
}

TEST_F(DownloadTest, WhatIsCutOffLeavesNoFile)
{
    // Promises 1000 bytes and sends 4, so the transfer ends too early.
    LocalServer broken([](int socket) {
        receive(socket, 10);
        sendAll(socket, "HTTP/1.1 200 OK\r\nContent-Length: 1000\r\n\r\nhalf");
    });
    Downloader downloader(target());
    downloader.onReport(keep());
    downloader.add({broken.url("/a"), "a", false, 1});
    downloader.start();
    runUntilReported(1);
    EXPECT_FALSE(reports.front().second);
    // Neither the file nor a partial one may remain.
    EXPECT_TRUE(std::filesystem::is_empty(target()));
}
