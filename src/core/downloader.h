// Fetches asset packages into a folder, one after another; several downloaders work side by side. Each has a
// thread of its own, so that none waits for frames.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

class Downloader {
public:
    struct Task {
        std::string url;     // blanks and other bytes that an address can't hold are encoded here
        std::string file;    // below the folder
        bool unpack = false; // a zip archive: its files go into the folder, then it is deleted
        int id = 0;
    };
    // One report for each task, on the main thread.
    using Report = std::function<void(int id, bool done)>;

    // A folder inside the writable one, and the seconds that a connection may take to come about.
    explicit Downloader(std::string_view folder, double connectLimit = 5);
    // Ends what is under way, but waits for a package that is being unpacked. May happen in a report; none
    // comes after it.
    ~Downloader();
    Downloader(const Downloader&) = delete;
    Downloader& operator=(const Downloader&) = delete;

    void onReport(Report report);
    void add(Task task);
    void start();

private:
    struct Work;
    std::shared_ptr<Work> work;
};
