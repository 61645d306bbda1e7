// What client and game server can say to each other, by the files that describe it.
#pragma once

#include <filesystem>
#include <regex>
#include <string>
#include <vector>

#include "core/files.h"

// The full names of the messages whose own names match: "\\w+Req" for all requests.
inline std::vector<std::string> messagesLike(const std::string& pattern)
{
    const std::regex message("message (" + pattern + ") ");
    std::vector<std::string> names;
    for (const auto& file : std::filesystem::directory_iterator(PROJECT_DIR "/assets/proto")) {
        const std::string text = files::readExact(file.path()).value();
        for (std::sregex_iterator found(text.begin(), text.end(), message), end; found != end; ++found)
            names.push_back(file.path().stem().string() + "." + found->str(1));
    }
    return names;
}
