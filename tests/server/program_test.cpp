// The server as a program, which others start and may leave behind.
#include <cstdio>
#include <string>

#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <poll.h>
#include <signal.h>

using testing::HasSubstr;

namespace {

constexpr int patience = 60'000; // milliseconds, for the slowest machine

// With a world of its own, at any port that is free.
FILE* start(const std::string& before, const std::string& parent)
{
    const std::string command = before + BUILD_DIR "/server/game_server --parent " + parent
        + " " BUILD_DIR "/kit " PROJECT_DIR "/server 0 </dev/null 2>&1";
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
    FILE* const output = start("echo $$; ", "$$");
    const int shell = std::stoi(readLine(output));
    EXPECT_THAT(readLine(output), HasSubstr("listens"));
    kill(shell, SIGKILL);
    EXPECT_EQ(readLine(output), "");
    pclose(output);
}

TEST(ServerProgram, DoesntBeginWhenThatHasEndedAlready)
{
    FILE* const output = start("", "1");
    EXPECT_THAT(readLine(output), HasSubstr("process 1"));
    EXPECT_NE(pclose(output), 0);
}

}
