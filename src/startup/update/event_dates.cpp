/*
 * Fetches the manifest and one table, checks the table's digest against the manifest and, when it
 * matches, puts the contents into the game's global data. readAnew() orders the files; report()
 * counts them in and, after the last, lets take() judge them before goOn() calls back. A timer
 * calls goOn() as well, so the callback doesn't depend on the files. One State holds the
 * downloader, the count and the callback.
 */
#include "startup/update/event_dates.h"

#include <algorithm>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>

#include "core/codecs.h"
#include "core/downloader.h"
#include "core/files.h"
#include "core/log.h"
#include "foundation/data/global_data.h"
#include "foundation/screens/mylib.h"
#include "startup/services.h"
#include "startup/update/manifest.h"
#include "startup/update/package_folder.h"
#include "startup/update/package_server.h"

namespace eventDates {

namespace {

constexpr double patience = 3; // seconds
constexpr std::string_view table = "limit_time.txt";

struct State {
    std::unique_ptr<Downloader> downloader;
    int awaited = 0; // files
    std::function<void()> then;
};

State& state()
{
    static State& state = *new State;
    return state;
}

void goOn()
{
    // Emptied before the call, so that of report() and the timer the second finds nothing left to
    // run.
    if (const auto then = std::exchange(state().then, nullptr))
        then();
}

std::string arrived(std::string_view file)
{
    return files::writableFolder() + packageFolder::arrivals() + std::string(file);
}

bool isAsPublished()
{
    const std::string list = arrived(packageFolder::manifestName());
    const std::string stream = files::read(list + ".bin").value_or("");
    if (packageServer::wantsSignature()
        && !packageServer::isSigned(stream, files::read(list + ".sig").value_or("")))
        return false;
    // A missing file reads as empty text, which ends in an empty manifest without the entry, so
    // the answer is no rather than an error.
    const Manifest manifest = readManifest(codecs::inflate(stream).value_or("")).value_or(Manifest());
    const auto entry = std::ranges::find(manifest.files, table, &AssetFile::path);
    return entry != manifest.files.end()
        && codecs::md5(files::read(arrived(table)).value_or("")) == entry->check;
}

void take()
{
    const Value dates = isAsPublished() ? global_data::load_datafile(arrived(table)) : Value();
    if (dates)
        global_data::state.fields[global_data::DATA::limit_time] = dates;
    else
        logging::write("nobody knows when today's events run");
}

void report(int, bool)
{
    // A failed file counts as well, for take() finds out by itself what is usable. With a
    // signature three reports are awaited, else two.
    if (--state().awaited > 0)
        return;
    take();
    goOn();
}

}

void readAnew(std::function<void()> then)
{
    state() = {};
    state().then = std::move(then);
    if (services::updateServer().empty())
        return goOn();
    state().downloader = std::make_unique<Downloader>(packageFolder::arrivals(), patience);
    state().downloader->onReport(report);
    const auto order = [](const std::string& url, const std::string& file, bool unpack = false) {
        state().downloader->add({url, file, unpack});
        ++state().awaited;
    };
    const std::string list = packageFolder::manifestName();
    order(packageServer::manifest() + ".bin", list + ".bin");
    if (packageServer::wantsSignature())
        order(packageServer::manifest() + ".sig", list + ".sig");
    order(packageServer::package(table), std::string(table) + ".zip", true);
    state().downloader->start();
    mylib::callLater(goOn, patience);
}

}
