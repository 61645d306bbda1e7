// The server as a program, which others start and may leave behind.
#include <cstdio>
#include <filesystem>
#include <string>

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <poll.h>
#include <signal.h>

#include "core/temporary_folder.h"

using testing::HasSubstr;

namespace {

constexpr int patience = 60'000; // milliseconds, for the slowest machine

// At any port that is free.
FILE* start(const std::string& before, const std::string& parent, const std::string& folder)
{
    const std::string command = before + BUILD_DIR "/server/game_server --parent " + parent
        + " " BUILD_DIR "/kit " PROJECT_DIR "/server 0 " + folder + "/settings.json '' " + folder
        + "/world.db </dev/null 2>&1";
    FILE* const output = popen((command + " & wait $!").c_str(), "r");
    std::setvbuf(output, nullptr, _IONBF, 0); // so that poll sees all that is left
    return output;
}

// "" when all have ended who could write one.
std::string readLine(FILE* output)
{
    pollfd news{fileno(output), POLLIN, 0};
    char line[200] = "";
    if (poll(&news, 1, patience) < 1)
        return "Nothing comes.";
    return std::fgets(line, sizeof line, output) ? line : "";
}

TEST(ServerProgram, EndsWithTheProcessThatHasStartedIt)
{
    const TemporaryFolder folder((std::filesystem::temp_directory_path() / "program_test-").string());
    FILE* const output = start("echo $$; ", "$$", folder.path);
    const int shell = std::stoi(readLine(output));
    EXPECT_THAT(readLine(output), HasSubstr("listens"));
    kill(shell, SIGKILL);
    EXPECT_EQ(readLine(output), "");
    pclose(output);
    const std::filesystem::directory_iterator left(folder.path);
    EXPECT_EQ(std::distance(begin(left), end(left)), 2) << "the settings, and the world in one file";
}

TEST(ServerProgram, DoesntBeginWhenThatHasEndedAlready)
{
    FILE* const output = start("", "1", "");
    EXPECT_THAT(readLine(output), HasSubstr("process 1"));
    EXPECT_NE(pclose(output), 0);
}

}
