// A new folder that only the user can read. It is gone, with all that is in it, when this ends.
#pragma once

#include <filesystem>
#include <stdexcept>
#include <string>
#include <string_view>

#include <stdlib.h>

class TemporaryFolder {
public:
    explicit TemporaryFolder(std::string_view beginning) // of its path
        : path(std::string(beginning) + "XXXXXX")
    {
        if (!mkdtemp(path.data()))
            throw std::runtime_error("can't make the folder " + path);
    }
    ~TemporaryFolder()
    {
        std::error_code ignored;
        std::filesystem::remove_all(path, ignored);
    }
    TemporaryFolder(const TemporaryFolder&) = delete;
    TemporaryFolder& operator=(const TemporaryFolder&) = delete;

    std::string path;
};
