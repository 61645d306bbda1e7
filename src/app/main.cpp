// Starts the game: finds the asset package, opens the window and shows the login.
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <exception>
#include <iostream>
#include <optional>
#include <string>
#include <thread>
#include <vector>

#include "app/wiring.h"
#include "core/files.h"
#include "core/log.h"
#include "engine/button.h"
#include "engine/stage.h"
#include "foundation/data/global_data.h"
#include "startup/services.h"

namespace {

constexpr const char* usage
    = R"(usage: club --package DIR [--size WIDTHxHEIGHT] [--server ADDRESS:PORT] [--settings FILE] [--picture FILE.png]
  --package   the folder of the asset package
  --size      of the window, in pixels (960x640)
  --server    where the login server listens (127.0.0.1:7100)
  --settings  tells where the other servers are, without which nobody can log in; the game then begins with its
              update, as on a phone
  --picture   enters the game, draws the town into a file and ends; needs no display
)";

constexpr double settled = 2;          // seconds until a screen has come to rest
constexpr int longestLoading = 10'000; // frames of a millisecond

struct Options {
    std::string package, picture, settings;
    int width = 960, height = 640;
    std::string server = "127.0.0.1";
    int port = 7100;
};

std::optional<Options> readOptions(const std::vector<std::string>& words)
{
    Options options;
    for (std::size_t i = 0; i < words.size(); i += 2) {
        const std::string& name = words[i];
        const std::string value = i + 1 < words.size() ? words[i + 1] : "";
        const std::size_t colon = value.find(':');
        if (name == "--package")
            options.package = value;
        else if (name == "--picture")
            options.picture = value;
        else if (name == "--settings")
            options.settings = value;
        else if (name == "--size"
            && std::sscanf(value.c_str(), "%dx%d", &options.width, &options.height) == 2)
            continue;
        else if (name == "--server" && colon != std::string::npos) {
            options.server = value.substr(0, colon);
            options.port = std::atoi(value.c_str() + colon + 1);
        } else
            return std::nullopt;
    }
    const bool sound
        = words.size() % 2 == 0 && !options.package.empty() && options.width > 0 && options.height > 0;
    return sound ? std::optional(options) : std::nullopt;
}

void settle()
{
    for (double passed = 0; passed < settled; passed += 1.0 / 30)
        stage::frame();
}

// The town waits for pictures that load in the background, which takes real time.
void enterTown()
{
    stage::runningScene()->maybe<Button>("Button_login").tap();
    for (int frame = 0; frame < longestLoading && stage::runningScene()->name() != "MainScene"; ++frame) {
        stage::frame();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
}

void drawPicture(const std::string& file)
{
    settle();
    enterTown();
    settle();
    stage::savePicture(file);
    std::cout << file << '\n';
}

void play(const Options& options)
{
    if (!files::start(options.package))
        throw std::runtime_error("The folder for settings can't be written: " + files::writableFolder());
    if (!options.settings.empty())
        services::load(options.settings);
    const bool headless = !options.picture.empty();
    stage::open(
        {.width = options.width, .height = options.height, .headless = headless, .title = "篮球经理"});
    if (headless || options.settings.empty())
        app::start(options.server, options.port);
    else
        app::start();
    if (headless)
        drawPicture(options.picture);
    else
        stage::run();
    stage::close();
}

}

int main(int count, char** words)
{
    const auto options = readOptions({words + 1, words + count});
    if (!options) {
        std::cerr << usage;
        return 2;
    }
    try {
        play(*options);
    } catch (const std::exception& error) {
        std::cerr << "The game can't start: " << error.what() << '\n';
        return 1;
    }
    return global_data::loaded() ? 0 : 1; // without its tables it has only said so
}
