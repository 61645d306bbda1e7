// Throws damaged reports and match inputs at the replay. Built on request, with clang:
// cmake -S . -B build-fuzz -G Ninja -DCMAKE_CXX_COMPILER=clang++ -DFUZZ=ON -DSANITIZE=ON
// ninja -C build-fuzz fuzz_report && build-fuzz/tools/fuzz_report FOLDER_OF_REPORTS
#include <cstddef>
#include <cstdint>
#include <string>
#include <string_view>

#include "core/files.h"
#include "core/json.h"
#include "match/simulation/match_report.h"

namespace {

const std::string folder = PROJECT_DIR "/tests/match/simulation/fixtures/";

std::shared_ptr<const simulation::Tables> fixtureTables()
{
    std::array<Value, simulation::tableNames.size()> rows;
    for (std::size_t i = 0; i < rows.size(); ++i)
        rows[i] = json::parse(
            files::readExact(folder + "tables/" + std::string(simulation::tableNames[i])).value())
                      .value.value();
    return std::make_shared<const simulation::Tables>(simulation::bindTables(rows));
}

}

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size)
{
    static const std::string input = files::readExact(folder + "input.json").value();
    static const auto tables = fixtureTables();
    match_report::setTableSource([] { return tables; });
    const std::string text(reinterpret_cast<const char*>(data), size);
    // A match input is a list, a report a record.
    if (text.starts_with("["))
        match_report::checkMatchReport(R"({"turns":[],"scores":[1,0]})", text);
    else
        match_report::checkMatchReport(text, input);
    return 0;
}
