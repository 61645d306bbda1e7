/*
 * Compares the manifest at hand with the server's, downloads the packages that differ, installs
 * them together and then shows the logo. create() decides whether there is anything to fetch, and
 * respone() hands the packages out to three downloaders. From there on report() drives the update:
 * each package that comes in or fails brings the pass nearer to finishPass(), which installs,
 * retries or gives up. They share one State, which create() empties except for the choice of the
 * server.
 */
#include "startup/update/hot_update.h"

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "core/bridge.h"
#include "core/codecs.h"
#include "core/downloader.h"
#include "core/files.h"
#include "core/http.h"
#include "core/log.h"
#include "foundation/device/native.h"
#include "foundation/screens/alert_layer.h"
#include "foundation/screens/mylib.h"
#include "startup/logo_scene.h"
#include "startup/update/package_folder.h"
#include "startup/update/package_server.h"
#include "startup/update/update_screen.h"
#include "startup/update/version_gate.h"

namespace assetsDownLoad {

namespace {

constexpr double requestLimit = 10, connectLimit = 5;                        // seconds
constexpr double nextSceneDelay = 0.1, alertDelay = 0.3, failureDelay = 0.2; // seconds
constexpr std::size_t downloaders = 3;
constexpr int retries = 5; // each for all packages that have failed

struct State {
    bool usesBackup = false;
    Fetched fetched;
    std::string manifestText;
    std::vector<std::unique_ptr<Downloader>> downloaders;
    std::weak_ptr<UpdateScreen> screen;
    // completed runs on through all passes, while failed is emptied by each retry.
    int completed = 0, tries = 0;
    std::vector<int> failed; // in this pass; packages are numbered by their place in the manifest, from 1
};

State& state()
{
    static State& state = *new State;
    return state;
}

void startLoading()
{
    state().downloaders.clear();
    // The delay lets create() return its scene first, which the logo then replaces.
    mylib::callLater([] { stage::replaceAll(std::make_shared<sceneLogo>()); }, nextSceneDelay, "logo");
}

// --- what has to be fetched

void learnWhatIsHere(const std::string& manifestText)
{
    const Manifest manifest = readManifest(manifestText).value_or(Manifest());
    state().fetched.watched = manifest.watched;
    state().fetched.before = indexOf(manifest);
    // Without their old digests hasChanged() takes these files for new, so they are ordered even
    // if the manifest is the same.
    for (const std::string& file : packageFolder::discarded())
        state().fetched.before.erase(file);
}

// A failed request ends the start, but developers can go on without an update.
void stopWithout(int request)
{
    if (cTools::isDebugVersion())
        return startLoading();
    mylib::callLater(
        [request] {
            cAlertLayer::showStartAlert("网络连接错误,ID:" + std::to_string(request) + "\n请检查网络");
        },
        alertDelay);
}

std::optional<std::string> fetchManifest(const std::string& address)
{
    const http::Reply stream = http::get(address + ".bin");
    // The signature covers the stream as it was sent, so it is checked before anything is
    // inflated, and asked for only when the stream has come.
    const bool counts = stream.succeeded()
        && (!packageServer::wantsSignature()
            || packageServer::isSigned(stream.body, http::get(address + ".sig").body));
    return counts ? codecs::inflate(stream.body) : std::nullopt;
}

// --- fetching

void report(int package, bool done);

Downloader& addDownloader()
{
    auto& all = state().downloaders;
    all.push_back(std::make_unique<Downloader>(packageFolder::arrivals(), connectLimit));
    all.back()->onReport(report);
    return *all.back();
}

void order(Downloader& downloader, int package)
{
    const std::string& path = state().fetched.files[std::size_t(package) - 1].path;
    downloader.add({packageServer::package(path, state().usesBackup), path + ".zip", true, package});
}

void startDownloaders()
{
    for (const auto& downloader : state().downloaders)
        downloader->start();
}

void retry()
{
    ++state().tries;
    state().downloaders.clear();
    Downloader& downloader = addDownloader();
    // The list is emptied as it is read, so that the next pass counts afresh: of 10 packages with
    // 2 failed, completed is 8, and the pass ends when both have reported again.
    for (const int package : std::exchange(state().failed, {}))
        order(downloader, package);
    downloader.start();
}

void giveUp()
{
    stage::replaceAll(std::make_shared<Scene>());
    files::forget();
    reset();
    files::setSearchPaths(packageFolder::searchPaths());
    // The switch has to come after reset(), which clears it, and before create(), which carries it
    // over.
    const auto again = [] {
        changeBackupDownloadServerIP();
        stage::replaceAll(create());
    };
    mylib::callLater(
        [again] { cAlertLayer::showStartAlert("更新过程发生了错误,ID:2。是否尝试重新更新？\n", {}, again); },
        failureDelay);
}

void finishPass()
{
    // With nothing failed but the installation refused, a retry would have no package to order, so
    // that case goes straight to giveUp().
    if (state().failed.empty() && packageFolder::install(state().manifestText))
        startLoading();
    else if (!state().failed.empty() && state().tries < retries)
        retry();
    else
        giveUp();
}

void report(int package, bool done)
{
    const std::shared_ptr<UpdateScreen> screen = state().screen.lock();
    const AssetFile& file = state().fetched.files[std::size_t(package) - 1];
    if (done && packageFolder::accept(file))
        ++state().completed;
    else
        state().failed.push_back(package);
    // Copied, like the screen's pointer above, because finishPass() can reset the state and
    // replace the scene.
    const int completed = state().completed, all = state().fetched.count;
    if (completed + int(state().failed.size()) == all)
        finishPass(); // which may end all this
    if (screen)
        screen->show(completed, all);
}

std::shared_ptr<Scene> respone(const std::string& text, const Manifest& manifest)
{
    state().manifestText = text;
    state().fetched.files = manifest.files;
    if (manifest.watched)
        state().fetched.watched = manifest.watched;
    for (std::size_t n = 0; n < downloaders; ++n)
        addDownloader();
    for (int package = 1; package <= int(manifest.files.size()); ++package)
        if (hasChanged(manifest.files[std::size_t(package) - 1], state().fetched.before)) {
            ++state().fetched.count;
            // Spreads the packages by remainder: with three downloaders, 1 goes to the second, 2
            // to the third, 3 to the first.
            order(*state().downloaders[std::size_t(package) % downloaders], package);
        }
    const auto screen = std::make_shared<UpdateScreen>();
    state().screen = screen;
    // Starts after all orders, so that report() compares with the final count; a smaller one would
    // end the pass too early.
    if (state().fetched.count > 0)
        startDownloaders();
    else
        startLoading(); // the manifest isn't saved: what is here stays as it is
    return screen;
}

}

std::shared_ptr<Scene> create()
{
    const bool usesBackup = state().usesBackup;
    reset();
    state().usesBackup = usesBackup;
    const auto empty = std::make_shared<Scene>("assetsDownLoad");
    packageFolder::recover();
    files::createFolder(packageFolder::name());
    // Read after recover(), which may just have put a newer manifest in place.
    const std::optional<std::string> manifest = files::read(packageFolder::manifestName());
    // Discarded files call for an update even when the digests agree. If there is no manifest
    // either, before stays empty and all packages count as changed.
    const bool isRepair = !packageFolder::discarded().empty();
    if (manifest)
        learnWhatIsHere(*manifest);
    http::setLimit(requestLimit);
    if (!versionGate::isPassed(versionGate::Stage::update))
        return empty;

    const std::string address = packageServer::manifest();
    const http::Reply digest = http::get(address + ".md5");
    if (!digest.succeeded()) {
        stopWithout(0);
        return empty;
    }
    // Without a manifest, in the app neither, nothing is ever fetched.
    if (!isRepair && (!manifest || codecs::md5(*manifest) == digest.body)) {
        startLoading();
        return empty;
    }
    const std::optional<std::string> text = fetchManifest(address);
    const std::optional<Manifest> newest = text ? readManifest(*text) : std::nullopt;
    if (!newest) {
        stopWithout(1);
        return empty;
    }
    return respone(*text, *newest);
}

void changeBackupDownloadServerIP()
{
    state().usesBackup = true;
    logging::write("Change to backup CDN");
}

const Fetched& fetched()
{
    // A reference to the live state: reset(), and with it the next create(), empties what the
    // caller sees.
    return state().fetched;
}

void reset()
{
    state() = {};
}

}
