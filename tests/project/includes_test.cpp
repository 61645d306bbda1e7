// The folders of src/ build on each other in one order. Names every file that reaches up.
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <regex>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace {

// The folders of src/. One includes only headers of its own and of folders above it.
const std::vector<std::string>& order()
{
    // Read once, at the first call. The order of the lines is the order of the folders. Without
    // the file the list is empty, and each source file is then reported as having no place.
    static const std::vector<std::string> folders = [] {
        std::vector<std::string> lines;
        std::ifstream in(PROJECT_DIR "/src/folders.txt");
        for (std::string line; std::getline(in, line);)
            if (!line.starts_with('#'))
                lines.push_back(line);
        return lines;
    }();
    return folders;
}

// The same holds inside the two largest ones.
const std::vector<std::string> rooms{"engine/pictures", "engine/stage", "engine/sprites", "engine/texts",
    "engine/widgets", "engine/layouts", "foundation/device", "foundation/user", "foundation/icons",
    "foundation/screens", "foundation/settings", "foundation/scenes", "foundation/tips", "foundation/popups"};

// The simulation is run by servers and tools, too.
const std::string alone = "match/simulation";

// Gives the index of the first folder that holds the file, or the size of the list if none does.
// The added slash keeps "core" from claiming "corelib/a.h".
std::size_t placeOf(const std::string& file, const std::vector<std::string>& folders = order())
{
    const auto holds = [&](const std::string& folder) { return file.starts_with(folder + "/"); };
    return std::size_t(std::ranges::find_if(folders, holds) - folders.begin());
}

bool mayInclude(const std::string& file, const std::string& header)
{
    const std::size_t own = placeOf(file), other = placeOf(header);
    // A header outside the listed folders is refused, even when it is named without a folder.
    if (other == order().size())
        return false;
    // The size is checked first, because a file without a place has no entry to compare.
    if (own < order().size() && order()[own] == alone)
        return other == own || order()[other] == "core";
    // Within one folder the rooms decide: engine/stage (1) may include engine/pictures (0), but
    // not engine/sprites (2). A file in no room gets 14, so it may include from the rooms beside
    // it while they may not include it.
    return other < own || (other == own && placeOf(header, rooms) <= placeOf(file, rooms));
}

std::vector<std::string> includesOf(const std::filesystem::path& file)
{
    // Only quoted names count; headers in angle brackets are passed over.
    static const std::regex include(R"re(^\s*#\s*include\s*"([^"]+)")re");
    std::vector<std::string> headers;
    std::ifstream in(file);
    for (std::string line; std::getline(in, line);)
        if (std::smatch match; std::regex_search(line, match, include))
            headers.push_back(match[1]);
    return headers;
}

}

TEST(Includes, NoFolderReachesUp)
{
    const std::filesystem::path source = std::filesystem::path(PROJECT_DIR) / "src";
    std::vector<std::string> faults;
    std::size_t files = 0;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(source)) {
        if (entry.path().extension() != ".h" && entry.path().extension() != ".cpp")
            continue;
        // Counted so that a folder without sources fails instead of passing with no faults.
        ++files;
        const std::string file = entry.path().lexically_relative(source);
        if (placeOf(file) == order().size())
            faults.push_back(file + " lies in a folder that has no place in the order");
        for (const std::string& header : includesOf(entry.path()))
            if (!mayInclude(file, header))
                faults.push_back(file + " includes " + header);
    }
    EXPECT_GT(files, 0u);
    EXPECT_THAT(faults, testing::IsEmpty());
}
