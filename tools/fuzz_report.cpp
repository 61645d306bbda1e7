// Throws damaged reports and match inputs at the replay. Built on request, with clang:
// cmake -S . -B build-fuzz -G Ninja -DCMAKE_CXX_COMPILER=clang++ -DFUZZ=ON -DSANITIZE=ON
// ninja -C build-fuzz fuzz_report && build-fuzz/tools/fuzz_report FOLDER_OF_REPORTS
#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

#include "match/simulation/match_report.h"
#include "match/simulation/support_match.h"

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    static const std::string input = fixtureInput();
    static const auto tables = bound(fixtureTables());
    match_report::setTableSource([] { return tables; });
    const std::string text(reinterpret_cast<const char*>(data), size);
    // A match input is a list, a report a record.
    if (text.starts_with("["))
        match_report::checkMatchReport(R"({"turns":[],"scores":[1,0]})", text);
    else
        match_report::checkMatchReport(text, input);
    return 0;
}
