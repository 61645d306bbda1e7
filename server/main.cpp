// The game server as a program: listens on the loopback and takes commands on its standard input.
#include <algorithm>
#include <array>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <functional>
#include <istream>
#include <map>
#include <optional>
#include <sstream>
#include <stdexcept>
#include <string>
#include <string_view>

#include <poll.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/signalfd.h>
#include <unistd.h>

#include "core/files.h"
#include "core/json.h"
#include "core/text.h"
#include "server/game_server.h"
#include "server/patterns.h"

namespace {

constexpr int usualPort = 7100;

constexpr const char* usage
    = R"(usage: game_server [--parent PROCESS] PACKAGE FOLDER [PORT [SETTINGS [SEASON [WORLD]]]]
PACKAGE holds the game's files, FOLDER this server's: the one with start/ in it.
SETTINGS is the file that tells a client where the services are; it is written anew.
SEASON is XMAS or NewYear: their events are on then. Review is the edition for reviews, whose clients ask for
port 7100 only. "" is the usual edition.
WORLD is the file in which the world goes on the next time; without it, it ends with this.
With --parent it ends when the process does that has started it, however that ends.
Commands:
  users                     who has been here
  show USER [PATH]          what he has, as: show 1 role.role_info_vec.1
  set USER PATH VALUE       changes that, as: set 1 user.user_info.level 40
  give USER ID [COUNT]      as: give 1 403001 5
  pass SECONDS              on the server's clock
  push MESSAGE {FIELDS}     to everybody who is logged in
  reply MESSAGE {FIELDS}    in place of the server's own
  fail CODE, delay SECONDS, split, cut, silent     the next answer
  disconnect                everybody
  requests                  that came since the last time
)";

// The rest of a command. None, and the reason on the screen, when it is no JSON.
std::optional<Value> readJson(std::istream& line)
{
    const std::string text{std::istreambuf_iterator<char>(line), {}};
    // Nothing but blanks stands for an empty record, so that a message can be pushed without
    // writing {}.
    if (text::trim(text).empty())
        return Value::record();
    const json::Parsed parsed = json::parse(text);
    if (!parsed.value)
        std::printf("%s\n", parsed.error.c_str());
    return parsed.value;
}

template <class Type> Type readWord(std::istream& line, Type otherwise = {})
{
    Type word;
    // A word that is absent or can't be read as this type gives the fallback, so commands go on
    // with 0, an empty text or what the caller has named.
    return line >> word ? word : otherwise;
}

void showUsers(GameServer& server, std::istream&)
{
    const auto world = server.world();
    for (const server::User& user : world->users())
        std::printf("%s %s\n", user.account.c_str(), user.info()["user_name"].text().c_str());
}

void change(GameServer& server, const std::function<void(server::World& world)>& deed)
{
    const auto world = server.world();
    // The deed works on the world by side effects only; the empty Value is there because attempt
    // wants an answer. What the deed throws is told by obey.
    world->attempt([&] {
        deed(*world);
        return Value();
    });
}

// For the user whose account is the next word. A mistyped one founds nobody.
void forUser(
    GameServer& server, std::istream& line, const std::function<void(const server::User& user)>& deed)
{
    const auto account = readWord<std::string>(line);
    change(server, [&](server::World& world) {
        // This is asked before world.user, so that a typing error ends in a message.
        if (!world.knows(account))
            throw std::runtime_error("there is no user " + account);
        deed(world.user(account));
    });
}

void showUser(GameServer& server, std::istream& line)
{
    forUser(server, line, [&](const server::User& user) {
        std::printf("%s\n", json::write(server::part(user.records, readWord<std::string>(line))).c_str());
    });
}

void setPart(GameServer& server, std::istream& line)
{
    forUser(server, line, [&](const server::User& user) {
        const auto path = readWord<std::string>(line);
        // For role.role_info_vec.1 the package is role, the part to change is role.role_info_vec
        // and the step in it is 1. Without a dot rfind gives npos, which becomes 0 by adding 1:
        // then the part is the whole of the records and the path itself is the step.
        const std::size_t package = path.find('.'), last = path.rfind('.') + 1; // 0 when there is no dot
        if (last > 0)
            user[path.substr(0, package)]; // says that it will change
        const Value whole = server::part(user.records, path.substr(0, std::max<std::size_t>(last, 1) - 1));
        const Value step = path.substr(last);
        // In a list the step is a position, elsewhere it is a key. When the text is no JSON,
        // readJson has printed why and nothing is set.
        if (const std::optional<Value> value = readJson(line))
            whole.kind() == Value::Kind::list ? whole.setAt(std::size_t(step.integer()), *value)
                                              : whole.set(step.text(), *value);
    });
}

void give(GameServer& server, std::istream& line)
{
    forUser(server, line, [&](const server::User& user) {
        const int id = readWord<int>(line);
        user.give(id, readWord(line, 1));
    });
}

// The next server goes on at the same time, or what has begun since then would lie in its future.
void passTime(GameServer& server, std::istream& line)
{
    const auto seconds = readWord<std::int64_t>(line);
    change(server, [&](server::World& world) {
        // The sum of all passed seconds is kept with the world, while the call after this block
        // moves the clock that is running now. One without the other would let the two differ
        // after a restart.
        const Value clock = world["clock"];
        clock.set("ahead", clock["ahead"].number() + double(seconds));
    });
    server.world()->clock.advance(seconds);
}

void showRequests(GameServer& server, std::istream&)
{
    for (const GameServer::Request& request : server.requests())
        std::printf("%s %s\n", request.name.c_str(), json::write(request.fields).c_str());
}

using Command = void (*)(GameServer& server, std::istream& line);
// The functions here capture nothing, so they turn into plain function pointers. Each gets the
// stream just behind the command's name and reads its own arguments from it.
const std::map<std::string, Command> commands{
    {"users", showUsers},
    {"show", showUser},
    {"set", setPart},
    {"give", give},
    {"pass", passTime},
    {"push",
        [](GameServer& server, std::istream& line) {
            const auto message = readWord<std::string>(line);
            if (const std::optional<Value> fields = readJson(line))
                server.push(message, *fields);
        }},
    {"reply",
        [](GameServer& server, std::istream& line) {
            const auto message = readWord<std::string>(line);
            if (const std::optional<Value> fields = readJson(line))
                server.setReply(message, *fields);
        }},
    {"fail", [](GameServer& server, std::istream& line) { server.next({.fail = readWord<int>(line)}); }},
    {"delay", [](GameServer& server, std::istream& line) { server.next({.delay = readWord<double>(line)}); }},
    {"split", [](GameServer& server, std::istream&) { server.next({.split = true}); }},
    {"cut", [](GameServer& server, std::istream&) { server.next({.cut = true}); }},
    {"silent", [](GameServer& server, std::istream&) { server.next({.silent = true}); }},
    {"disconnect", [](GameServer& server, std::istream&) { server.disconnect(); }},
    {"requests", showRequests},
};

void obey(GameServer& server, std::istringstream line)
try {
    // An empty line finds no command and is passed over without a word; anything else that is
    // unknown prints the usage.
    const auto command = commands.find(readWord<std::string>(line));
    if (command != commands.end())
        command->second(server, line);
    else if (!line.str().empty())
        std::fputs(usage, stdout);
    // Output into a pipe is buffered in blocks, so without this a program that drives the server
    // would wait for its answer.
    std::fflush(stdout);
} catch (const std::exception& error) {
    std::printf("That can't be done: %s\n", error.what());
    std::fflush(stdout);
} catch (const server::Refusal refusal) {
    // A Refusal isn't caught as a std::exception, so it needs a handler of its own. Without it a
    // refused command would end the whole server.
    std::printf("That can't be done: the rules refuse it with %d\n", int(refusal));
    std::fflush(stdout);
}

// From here on a signal to end ends nothing by itself, but arrives in the file that this answers. So the
// world is closed first, and its own file is whole. What is ignored, as nohup wants it, stays ignored.
int holdSignals()
{
    sigset_t held;
    sigemptyset(&held);
    for (const int signal : {SIGINT, SIGTERM, SIGHUP}) {
        struct sigaction given { };
        // With no new action given, this only asks for the present one.
        sigaction(signal, nullptr, &given);
        if (given.sa_handler != SIG_IGN)
            sigaddset(&held, signal);
    }
    pthread_sigmask(SIG_BLOCK, &held, nullptr);
    // A signal can be read from this file only while it is blocked, hence the mask is set first.
    return signalfd(-1, &held, SFD_CLOEXEC);
}

// A parent that is gone before this is asked for would never be missed.
void endWithParent(int parent)
{
    prctl(PR_SET_PDEATHSIG, SIGTERM);
    // A process whose parent has ended gets another one, so a different number here means that the
    // parent is gone or was never this one. The order closes the gap: if it ends after prctl, the
    // signal comes.
    if (getppid() != parent)
        throw std::runtime_error("process " + std::to_string(parent) + " hasn't started it, or is gone");
}

// Obeys what is typed until there is a signal. Without a terminal the server only serves.
void obeyUntil(int signals, GameServer& server)
{
    std::array<pollfd, 2> watched{{{signals, POLLIN, 0}, {STDIN_FILENO, POLLIN, 0}}};
    std::string typed;
    while (watched[0].revents == 0) {
        // A poll that fails, as when it is interrupted, or that has only a signal to tell goes
        // back to the loop's condition.
        if (poll(watched.data(), watched.size(), -1) < 0 || watched[1].revents == 0)
            continue;
        char piece[4096];
        const ssize_t count = read(STDIN_FILENO, piece, sizeof piece);
        // At the end of the input, or when it can't be read, a line break is added, so that a last
        // command without one is still obeyed.
        typed += count > 0 ? std::string_view(piece, std::size_t(count)) : "\n";
        // poll skips negative files and sets their revents to 0. Otherwise an input at its end
        // would be ready each time and the loop would never rest.
        if (count <= 0)
            watched[1].fd = -1; // is watched no more
        // A piece may hold several commands or only a part of one. After "users\npass 6" the first
        // is obeyed, and "pass 6" waits in typed for the rest of its line.
        for (std::size_t end; (end = typed.find('\n')) != std::string::npos; typed.erase(0, end + 1))
            obey(server, std::istringstream(typed.substr(0, end)));
    }
}

}

int main(int count, char** arguments)
try {
    // This comes before the server is built, as new threads inherit the mask of the one that
    // starts them. A thread from before it could still be hit by a signal in the usual way, which
    // ends the process.
    const int signals = holdSignals();
    if (count > 2 && arguments[1] == std::string_view("--parent")) {
        endWithParent(std::atoi(arguments[2]));
        count -= 2;
        // After this shift PACKAGE is arguments[1] again, with or without --parent.
        arguments += 2;
    }
    if (count < 3) {
        std::fputs(usage, stderr);
        return 2;
    }
    GameServer server({arguments[2], arguments[1], count > 3 ? std::atoi(arguments[3]) : usualPort,
        count > 5 ? arguments[5] : "", count > 6 ? arguments[6] : ""});
    // The settings are written once the server exists, since they come from it, and before the
    // line about the port is printed. Whoever waits for that line finds the file complete.
    if (count > 4
        && !files::writeExact(
            arguments[4], json::write(server.web().clientSettings()), files::Readers::owner))
        throw std::runtime_error(std::string(arguments[4]) + " can't be written");
    std::printf("The game server listens at port %d.\n", server.port());
    std::fflush(stdout);
    // This returns when a signal has come. The server is then destroyed on leaving the block,
    // which is how an ordered end differs from being killed.
    obeyUntil(signals, server);
} catch (const std::exception& error) {
    std::fprintf(stderr, "game_server: %s\n", error.what());
    return 1;
}
