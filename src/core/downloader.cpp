/*
 * Runs queued downloads one after another on a worker thread. Callers queue tasks under the mutex
 * and then start a thread unless one is busy; it takes tasks until the queue is empty or the
 * downloader is released. Each package is written to a side file, takes its real name once it is
 * whole, and is unpacked if the task asks for it. Results go back as posted callbacks that hold
 * the shared state only weakly.
 */
#include "core/downloader.h"

#include <atomic>
#include <cctype>
#include <cstdio>
#include <deque>
#include <exception>
#include <fstream>
#include <mutex>
#include <optional>
#include <thread>
#include <utility>

#include "core/archive.h"
#include "core/background.h"
#include "core/files.h"
#include "core/log.h"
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
        // "%20" stays as it is, while the sign in "100%" has no two hex digits behind it and
        // becomes "%25".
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
    // Read in the posted callback and not by the worker, so it needs no lock while the downloader
    // is used on the main thread.
    Report report;

    std::mutex mutex;
    std::deque<Task> tasks;
    bool busy = false; // the thread takes what is added
    std::atomic<bool> released = false;
    std::thread thread;

    void serve();
    std::optional<Task> next();
    bool fetch(const Task& task);
    bool download(const std::string& url, const std::string& path);
    void tell(int id, bool done);
};

void Downloader::Work::serve()
{
    while (const std::optional<Task> task = next()) {
        bool done = false;
        // An exception that left the thread's function would end the program. Here it counts as a
        // failed task, and the loop goes on.
        try {
            done = fetch(*task);
        } catch (const std::exception& error) {
            logging::write("downloading " + task->file + ": " + error.what());
        }
        tell(task->id, done);
    }
}

std::optional<Downloader::Task> Downloader::Work::next()
{
    const std::lock_guard lock(mutex);
    // Finding the queue empty and going idle happen under one lock. A task added before is still
    // taken; one added after finds busy false, so the next start() makes a thread for it.
    busy = !tasks.empty() && !released;
    if (!busy)
        return std::nullopt;
    Task task = std::move(tasks.front());
    tasks.pop_front();
    return task;
}

bool Downloader::Work::fetch(const Task& task)
{
    const std::string path = folder + task.file, part = path + ".part";
    // The name is judged before a folder is made for it: "a/b.zip" needs "a/" below the folder.
    if (!files::isSafeName(task.file) || !files::createFolder(path.substr(0, path.rfind('/') + 1)))
        return false;
    // The side file lies beside its target, so the rename replaces an older package in one step.
    // Until then the older one stays whole.
    if (!download(task.url, part) || std::rename(part.c_str(), path.c_str()) != 0) {
        std::remove(part.c_str());
        return false;
    }
    return !task.unpack || archive::unpack(path, folder);
}

bool Downloader::Work::download(const std::string& url, const std::string& path)
{
    std::ofstream file(path, std::ios::binary);
    if (!file)
        return false;
    transfer::Order order;
    order.url = encodedAddress(url);
    order.connectLimit = connectLimit;
    order.stallLimit = stallLimit;
    order.sizeLimit = largestPackage;
    order.receive = [&file](std::string_view piece) {
        return bool(file.write(piece.data(), static_cast<std::streamsize>(piece.size())));
    };
    const int status = transfer::carryOut(std::move(order), [this] { return !released; });
    // Closing writes out what is still buffered and can fail, so the stream is judged only
    // afterwards.
    file.close();
    return status == 200 && file;
}

void Downloader::Work::tell(int id, bool done)
{
    background::post([self = weak_from_this(), id, done] {
        // The locked pointer keeps the state, and the copy below keeps the report, while it runs:
        // the destructor empties the stored one.
        const auto alive = self.lock();
        if (const Report now = alive ? alive->report : nullptr) // the report may release the downloader
            now(id, done);
    });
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
    // Set before the join, which would otherwise wait for the whole queue.
    work->released = true;
    if (work->thread.joinable())
        work->thread.join();
}

void Downloader::onReport(Report report)
{
    work->report = std::move(report);
}

void Downloader::add(Task task)
{
    const std::lock_guard lock(work->mutex);
    work->tasks.push_back(std::move(task));
}

void Downloader::start()
{
    const std::lock_guard lock(work->mutex);
    if (work->busy)
        return;
    // Assigning to a thread that is still joinable would end the program. Joining with the mutex
    // held can't block, as an idle worker doesn't take it again.
    if (work->thread.joinable())
        work->thread.join(); // it has nothing more to do
    work->busy = true;
    // A bare pointer is enough, since the destructor joins the thread before it lets go of the
    // state.
    work->thread = std::thread([own = work.get()] { own->serve(); });
}
