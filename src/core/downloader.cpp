#include "core/downloader.h"

#include <cctype>
#include <cstdio>
#include <deque>
#include <fstream>
#include <utility>

#include "core/archive.h"
#include "core/background.h"
#include "core/files.h"
#include "core/transfer.h"

namespace {

constexpr std::size_t largestPackage = 1u << 30; // bytes
constexpr double stallLimit = 30;                // seconds without a byte

// What can't stand in an address is encoded; escapes that are there already stay.
std::string encodedAddress(std::string_view url)
{
    const auto isHex = [&](std::size_t place) {
        return place < url.size() && std::isxdigit(static_cast<unsigned char>(url[place]));
    };
    std::string result;
    for (std::size_t place = 0; place < url.size(); ++place) {
        const auto byte = static_cast<unsigned char>(url[place]);
        const bool isEscape = byte == '%' && isHex(place + 1) && isHex(place + 2);
        const bool isPlain = byte > ' ' && byte < 127
            && std::string_view("\"#%<>\\^`{|}").find(url[place]) == std::string_view::npos;
        if (isEscape || isPlain) {
            result += url[place];
            continue;
        }
        char escape[4];
        std::snprintf(escape, sizeof escape, "%%%02X", byte);
        result += escape;
    }
    return result;
}

}

struct Downloader::Work : std::enable_shared_from_this<Work> {
    std::string folder;
    double connectLimit = 0;
    Report report;
    std::deque<Task> tasks;

    Task current;
    bool busy = false;
    std::ofstream part;
    std::unique_ptr<transfer::Transfer> transfer;

    ~Work()
    {
        if (transfer)
            std::remove(partPath().c_str());
    }

    std::string path() const { return folder + current.file; }
    std::string partPath() const { return path() + ".part"; }

    void startNext();
    bool openPart();
    void arrived(int status);
    void finish(bool done);

    void later(std::function<void(Work&)> step);
};

// Takes a step in a later frame, unless the downloader has been released by then.
void Downloader::Work::later(std::function<void(Work&)> step)
{
    background::post([self = weak_from_this(), step = std::move(step)] {
        if (const auto alive = self.lock())
            step(*alive);
    });
}

void Downloader::Work::startNext()
{
    busy = !tasks.empty();
    if (!busy)
        return;
    current = std::move(tasks.front());
    tasks.pop_front();
    if (!openPart()) {
        later([](Work& self) { self.finish(false); });
        return;
    }
    transfer::Order order;
    order.url = encodedAddress(current.url);
    order.connectLimit = connectLimit;
    order.stallLimit = stallLimit;
    order.sizeLimit = largestPackage;
    order.receive = [this](std::string_view piece) {
        return bool(part.write(piece.data(), static_cast<std::streamsize>(piece.size())));
    };
    order.done = [this](int status) { later([status](Work& self) { self.arrived(status); }); };
    transfer = transfer::start(std::move(order));
}

bool Downloader::Work::openPart()
{
    if (!files::isSafeName(current.file) || !files::createFolder(path().substr(0, path().rfind('/') + 1)))
        return false;
    part = std::ofstream(partPath(), std::ios::binary);
    return part.is_open();
}

void Downloader::Work::arrived(int status)
{
    transfer.reset();
    part.close();
    if (status != 200 || !part || std::rename(partPath().c_str(), path().c_str()) != 0) {
        std::remove(partPath().c_str());
        finish(false);
    } else if (current.unpack) {
        const auto done = std::make_shared<bool>(false);
        background::run([done, file = path(), target = folder] { *done = archive::unpack(file, target); },
            [done, self = weak_from_this()] {
                if (const auto alive = self.lock())
                    alive->finish(*done);
            });
    } else {
        finish(true);
    }
}

void Downloader::Work::finish(bool done)
{
    const int id = current.id;
    startNext();
    if (const Report now = report) // the report may release the downloader
        now(id, done);
}

Downloader::Downloader(std::string_view folder, double connectLimit)
    : work(std::make_shared<Work>())
{
    work->folder
        = folder.starts_with('/') ? std::string(folder) : files::writableFolder() + std::string(folder);
    if (!work->folder.ends_with('/'))
        work->folder += '/';
    work->connectLimit = connectLimit;
}

Downloader::~Downloader()
{
    work->report = nullptr;
}

void Downloader::onReport(Report report)
{
    work->report = std::move(report);
}

void Downloader::add(Task task)
{
    work->tasks.push_back(std::move(task));
}

void Downloader::start()
{
    if (!work->busy)
        work->startNext();
}
