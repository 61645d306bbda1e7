// Keeps what was made from files, by resolved path, until files::forget().
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "core/files.h"

template <class Content> class FileCache {
public:
    using Shared = std::shared_ptr<const Content>;

    // `read` answers none for files that are missing or damaged; those are tried again next time.
    explicit FileCache(std::function<Shared(std::string_view file)> read)
        : make(std::move(read))
    {
        files::onForget([this] { known.clear(); });
    }
    FileCache(const FileCache&) = delete;
    FileCache& operator=(const FileCache&) = delete;

    Shared load(std::string_view file)
    {
        const std::optional<std::string> path = files::fullPath(file);
        if (!path)
            return make(file);
        if (const auto found = known.find(*path); found != known.end())
            return found->second;
        Shared content = make(file);
        if (content)
            known.emplace(*path, content);
        return content;
    }

private:
    std::function<Shared(std::string_view)> make;
    std::map<std::string, Shared, std::less<>> known;
};
