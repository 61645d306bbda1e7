// The zip archives in which asset packages come.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace archive {

// What an archive may unfold to; one that holds more is refused.
struct Limits {
    std::uint64_t bytes = 2ull << 30;
    int files = 50000;
};

// Unpacks into a folder inside the writable one and deletes the archive, whatever came of it. Everything is
// unpacked aside first and moved only when the whole archive is sound. Names that lead out of the folder,
// and links, are refused. May run on any thread.
bool unpack(const std::string& file, const std::string& folder, const Limits& limits = {});

struct Entry {
    std::string name; // a folder when it ends with "/"
    std::string content = "";
    unsigned mode = 0; // as Unix has it, links included; 0: not stated
};
std::string pack(const std::vector<Entry>& entries); // the archive's bytes

}
