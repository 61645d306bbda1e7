// Zip archives for tests of package downloads.
#pragma once

#include <string>
#include <vector>

struct ZipEntry {
    std::string name; // a folder when it ends with "/"
    std::string content = "";
    unsigned mode = 0; // as Unix has it, links included; 0: not stated
};

std::string zipOf(const std::vector<ZipEntry>& entries);
