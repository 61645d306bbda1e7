// The game server as a program: listens on the loopback and takes commands on its standard input.
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <iostream>
#include <optional>
#include <sstream>
#include <string>

#include <unistd.h>

#include "core/json.h"
#include "core/text.h"
#include "server/game_server.h"

namespace {

constexpr int usualPort = 7100;

constexpr const char* usage = R"(usage: game_server PACKAGE REPLIES [PORT]
PACKAGE holds the game's files, REPLIES the reply files.
Commands:
  push MESSAGE {FIELDS}     to everybody who is logged in
  reply MESSAGE {FIELDS}    in place of the file's
  fail CODE, delay SECONDS, split, cut, silent     the next answer
  disconnect                everybody
  requests                  that came since the last time
)";

// The rest of a command. None, and the reason on the screen, when it is no JSON.
std::optional<Value> readFields(std::istream& line)
{
    const std::string text{std::istreambuf_iterator<char>(line), {}};
    if (text::trim(text).empty())
        return Value::record();
    const json::Parsed parsed = json::parse(text);
    if (!parsed.value)
        std::printf("%s\n", parsed.error.c_str());
    return parsed.value;
}

std::optional<GameServer::Mishap> readMishap(const std::string& command, std::istream& line)
{
    GameServer::Mishap mishap;
    if (command == "fail")
        line >> mishap.fail;
    else if (command == "delay")
        line >> mishap.delay;
    else if (command == "split")
        mishap.split = true;
    else if (command == "cut")
        mishap.cut = true;
    else if (command == "silent")
        mishap.silent = true;
    else
        return std::nullopt;
    return mishap;
}

void obey(GameServer& server, std::istringstream line)
{
    std::string command, message;
    line >> command;
    if (command == "push" || command == "reply") {
        line >> message;
        if (const std::optional<Value> fields = readFields(line))
            command == "push" ? server.push(message, *fields) : server.setReply(message, *fields);
    } else if (const auto mishap = readMishap(command, line))
        server.next(*mishap);
    else if (command == "disconnect")
        server.disconnect();
    else if (command == "requests") {
        for (const GameServer::Request& request : server.requests())
            std::printf("%s %s\n", request.name.c_str(), json::write(request.fields).c_str());
    } else if (!command.empty())
        std::fputs(usage, stdout);
    std::fflush(stdout);
}

}

int main(int count, char** arguments)
try {
    if (count < 3) {
        std::fputs(usage, stderr);
        return 2;
    }
    GameServer server({arguments[2], arguments[1], count > 3 ? std::atoi(arguments[3]) : usualPort});
    std::printf("The game server listens at port %d.\n", server.port());
    std::fflush(stdout);
    for (std::string line; std::getline(std::cin, line);)
        obey(server, std::istringstream(line));
    pause(); // started without a terminal: serves until it is stopped
} catch (const std::exception& error) {
    std::fprintf(stderr, "game_server: %s\n", error.what());
    return 1;
}
