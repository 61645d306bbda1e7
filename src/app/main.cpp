// Starts the game: finds the asset package, opens the window and shows the login.
#include <algorithm>
#include <array>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <filesystem>
#include <iostream>
#include <optional>
#include <string>
#include <thread>
#include <vector>

#include "app/open_screen.h"
#include "app/wiring.h"
#include "core/clock.h"
#include "core/credentials.h"
#include "core/files.h"
#include "core/json.h"
#include "core/log.h"
#include "core/temporary_folder.h"
#include "engine/stage/stage.h"
#include "foundation/data/global_data.h"
#include "shop/recharge/play_money.h"
#include "startup/services.h"

namespace {

constexpr const char* usage
    = R"(usage: club --package DIR [--size WIDTHxHEIGHT] [--server ADDRESS:PORT] [--settings FILE]
            [--pay CHANNEL] [--open SCREEN [ARGUMENT...]] [--picture FILE.png]
  --package   the folder of the asset package
  --size      of the window, in pixels (960x640)
  --server    where the login server listens (127.0.0.1:7100)
  --settings  tells where the other servers are, without which nobody can log in; the game then begins with its
              update, as on a phone
  --pay       lets the user buy with play money, as in that payment channel: velmor, appstore or itools; needs
              settings
  --open      enters the game and opens a screen: a scene by its name or number, or a popup by its name. Their
              arguments are JSON: --open playertips_layer '{"id": 100013}'
  --picture   enters the game, draws what it shows then into a file and ends; needs no display
)";

constexpr double settled = 2; // seconds until a screen has come to rest

struct Options {
    std::string package, picture, settings, payment;
    int width = 960, height = 640;
    std::string server = "127.0.0.1";
    int port = 7100;
    std::string screen;
    std::array<Value, 2> arguments; // of the screen
};

// An option with the words that follow it. Answers whether it makes sense.
bool read(Options& options, const std::string& name, const std::vector<std::string>& words)
{
    if (name == "--open") {
        if (words.empty() || words.size() > 1 + options.arguments.size())
            return false;
        options.screen = words.front();
        for (std::size_t i = 1; i < words.size(); ++i) {
            const json::Parsed argument = json::parse(words[i]);
            if (!argument.value)
                throw std::runtime_error("\"" + words[i] + "\" isn't JSON: " + argument.error);
            options.arguments[i - 1] = *argument.value;
        }
        return true;
    }
    if (words.size() != 1)
        return false;
    const std::string& value = words.front();
    if (name == "--package")
        options.package = value;
    else if (name == "--picture")
        options.picture = value;
    else if (name == "--settings")
        options.settings = value;
    else if (name == "--pay")
        options.payment = value;
    else if (name == "--size")
        return std::sscanf(value.c_str(), "%dx%d", &options.width, &options.height) == 2 && options.width > 0
            && options.height > 0;
    else if (const std::size_t colon = value.find(':'); name == "--server" && colon != std::string::npos) {
        options.server = value.substr(0, colon);
        options.port = std::atoi(value.c_str() + colon + 1);
    } else
        return false;
    return true;
}

std::optional<Options> readOptions(const std::vector<std::string>& words)
{
    Options options;
    const auto isName = [](const std::string& word) { return word.starts_with("--"); };
    for (auto word = words.begin(); word != words.end();) {
        const auto next = std::find_if(word + 1, words.end(), isName);
        if (!read(options, *word, {word + 1, next}))
            return std::nullopt;
        word = next;
    }
    return options.package.empty() ? std::nullopt : std::optional(options);
}

// Straight to the screen that was asked for, or to the town.
void showScreen(const Options& options)
{
    errors::setHook([](const std::string& what) { std::cerr << what << '\n'; });
    if (!options.settings.empty())
        services::settings().set("announcementServer", {}); // its popup would cover what was asked for
    app::start(options.server, options.port);
    if (const Value events = services::settings()["events"])
        global_data::state.fields[global_data::DATA::limit_time] = events;
    app::enterTown();
    if (!options.screen.empty())
        app::openScreen(options.screen, options.arguments[0], options.arguments[1]);
}

void drawPicture(const std::string& file)
{
    for (double passed = 0; passed < settled; passed += stage::frameSeconds) {
        stage::frame();
        std::this_thread::sleep_for(std::chrono::milliseconds(5)); // pictures may load in the background
    }
    stage::savePicture(file);
    std::cout << file << '\n';
}

struct CloseStage {
    ~CloseStage() { stage::close(); }
};

void play(const Options& options)
{
    const bool headless = !options.picture.empty();
    // Who only looks at a screen does so on a server that may have just begun, and knows none of his
    // accounts. So he comes as if he had never played here, and what he has stays as it is.
    std::optional<TemporaryFolder> visit;
    if (headless || !options.screen.empty()) {
        visit.emplace((std::filesystem::temp_directory_path() / "club-").string());
        credentials::useFileOnly(visit->path);
    }
    if (!files::start(options.package, visit ? visit->path : ""))
        throw std::runtime_error("The folder for settings can't be written: " + files::writableFolder());
    const CloseStage afterwards;
    if (!options.settings.empty())
        services::load(options.settings);
    if (!options.payment.empty())
        playMoney::install(options.payment);
    stage::open(
        {.width = options.width, .height = options.height, .headless = headless, .title = "篮球经理"});
    if (headless) {
        stage::drawFrames(false);
        showScreen(options);
        drawPicture(options.picture);
    } else if (!options.screen.empty()) {
        showScreen(options);
        clocks::release(); // the frames so far were stepped by hand
        stage::run();
    } else {
        options.settings.empty() ? app::start(options.server, options.port) : app::start();
        stage::run();
    }
}

}

int main(int count, char** words)
{
    bool played = false;
    try {
        const auto options = readOptions({words + 1, words + count});
        if (!options) {
            std::cerr << usage;
            return 2;
        }
        play(*options);
        played = global_data::loaded(); // without its tables it has only said so
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
    }
    return played ? 0 : 1;
}
