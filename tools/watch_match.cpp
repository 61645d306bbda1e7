// Shows a whole match in a window: that of an input, as the game sends it to be simulated, or one between any
// of the game's players. stage_match draws pictures of one.
//
//     watch_match [INPUT.json] [--speed 3] [--seed 7] [--size 1136x640] [--sanguo 4]
//
// With `--measure 600` it tells what so many frames cost, and needs no display.
#include <chrono>
#include <cstdio>
#include <ctime>
#include <exception>
#include <iostream>
#include <map>
#include <stdexcept>
#include <string>

#include "core/json.h"
#include "core/random.h"
#include "engine/stage/stage.h"
#include "foundation/data/global_data.h"
#include "foundation/device/game_config.h"
#include "match/court/view/court_view.h"
#include "match/simulation/match_report.h"
#include "render.h"

namespace {

using Options = std::map<std::string, std::string, std::less<>>;

// The caller works out the default even when the option is given. A word that is no number makes
// std::stod throw, which ends in main.
double number(const Options& options, std::string_view name, double otherwise)
{
    const auto found = options.find(name);
    return found == options.end() ? otherwise : std::stod(found->second);
}

Value randomPlayer(int position)
{
    const Value& players = global_data::player_only_data;
    Value card;
    // Draws cards until one has the position, so the player data must hold a card for each
    // position asked for, or this never ends.
    do
        card = players.at(static_cast<std::size_t>(chance::integer(1, static_cast<int>(players.size()))));
    while (card["pos_1"].integer() != position);
    const Value player{{"player_id", card["id"]}, {"pos_1", position}, {"energy", 200}, {"max_energy", 200}};
    for (const std::string_view key : global_data::all_player_property_keys)
        if (key != game_config::KEY_MAX_SPEED)
            player.set(key, card[key]);
    // A card may have fewer than three talents: an id of 0 leaves no entry.
    const Value talents = Value::list();
    for (const std::string_view talent : {"skillid_1", "skillid_2", "skillid_3"})
        if (card[talent].integer() > 0)
            talents.push(Value::list({card[talent], 5}));
    player.set("passiveSkills", talents);
    player.set("activeSkill", Value::list({500000 + chance::integer(1, 60), 5}));
    return player;
}

// Gives JSON text, so that made-up teams take the same way into beginMatch as those from a file.
std::string randomInput()
{
    const Value teams = Value::list();
    for (const std::string_view name : {"主队", "客队"}) {
        const Value players = Value::list();
        // The positions begin again at 1 after the starting players: if NUM_PLAYERS were 5, slots
        // 0 to 4 would get 1 to 5 and slot 5 would get 1.
        for (int slot = 0; slot < game_config::NUM_PLAYERS + game_config::NUM_SUBS_PLAYERS; ++slot)
            players.push(randomPlayer(slot % game_config::NUM_PLAYERS + 1));
        // A function rather than a value, so that the two lists of tactics are drawn separately.
        const auto tactics = [] {
            return Value::list({100 + chance::integer(1, 6), 5, 200 + chance::integer(1, 6), 5});
        };
        teams.push({{"team_id", chance::integer(1, 30)}, {"name", name}, {"players", players},
            {"tactics", Value::list({tactics(), tactics()})}, {"junshiSkill", Value::list()}});
    }
    return json::write(teams);
}

// Plays a match from a simulation's report. The view is shown before the match starts, and in a
// frame the match is updated first, so that the view follows where things have just moved.
class MatchScene : public Scene {
public:
    MatchScene(simulation::MatchReport& report, int speed, int sanguoPitch)
        : Scene("match")
        , view(make<court::CourtView>())
        , match({.report = report,
              .tables = court::Tables::ofGame(),
              .speed = speed,
              .view = &view,
              .clips = court::clipsOfFigure})
    {
        view.show(match, {.place = {.club = match.team(0).club(), .sanguoPitch = sanguoPitch}});
        match.start();
        everyFrame([this](const Tick& tick) {
            match.update(tick.step);
            view.follow(tick.step);
        });
    }

    // Declared above match, because members are initialised in this order and match takes the
    // address of the view.
    court::CourtView& view;
    court::Match match;
};

// Milliseconds that the game's own thread has worked.
double worked()
{
    timespec time{};
    // Counts the processor time of the calling thread, so waiting and the work of other threads
    // stay out of it.
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return static_cast<double>(time.tv_sec) * 1e3 + static_cast<double>(time.tv_nsec) * 1e-6;
}

// Compares two clocks: a frame that works for 2 ms and waits for 14 ms shows as 2 and 16. The
// scene has to be in place before, and frames has to be above 0, as it is divided by.
void measure(int frames)
{
    const double before = worked();
    const auto begin = std::chrono::steady_clock::now();
    for (int n = 0; n < frames; ++n)
        stage::frame();
    const std::chrono::duration<double, std::milli> passed = std::chrono::steady_clock::now() - begin;
    std::printf("a frame costs the game's thread %.2f ms, and is there after %.2f ms\n",
        (worked() - before) / frames, passed.count() / frames);
}

// The order counts: randomInput picks from the global data, so these are loaded first, and chance
// is seeded before it draws, so that the same --seed can bring back the same made-up teams.
int show(const Options& options, const std::string& input)
{
    const bool measures = options.contains("--measure");
    const auto size = options.find("--size");
    stage::Settings window{.headless = measures, .title = "Match"};
    // sscanf tells how many numbers it has filled, so 1136 alone gives 1 and is turned down.
    if (size != options.end()
        && std::sscanf(size->second.c_str(), "%dx%d", &window.width, &window.height) != 2)
        throw std::runtime_error("--size takes a width and a height, as 1136x640");
    stage::open(window);
    global_data::load();
    match_report::setTableSource(global_data::matchTables);
    if (const auto seed = options.find("--seed"); seed != options.end())
        chance::seed(static_cast<std::uint64_t>(std::stoi(seed->second)));
    simulation::Simulation& simulation
        = match_report::beginMatch(input.empty() ? randomInput() : files::readExact(input).value_or(""),
            number(options, "--seed", chance::integer(1, 100000)));
    simulation.step(true);
    // Both options are cut to whole numbers: --speed 1.5 plays as 1.
    const auto scene = std::make_shared<MatchScene>(simulation.report(),
        static_cast<int>(number(options, "--speed", 1)), static_cast<int>(number(options, "--sanguo", 0)));
    stage::replace(scene);
    if (measures)
        measure(static_cast<int>(number(options, "--measure", 600)));
    else
        stage::run();
    stage::close();
    return 0;
}

}

int main(int count, char** arguments)
{
    try {
        std::string input;
        Options options;
        // An option takes the word after it as its value, and if it comes twice the later value
        // counts. Of several input names the last is used.
        for (int i = 1; i < count; ++i)
            if (const std::string word = arguments[i]; word.starts_with("--") && i + 1 < count)
                options[word] = arguments[++i];
            else
                input = word;
        render::openPackage("watch_match");
        return show(options, input);
    } catch (const std::exception& error) {
        std::cerr << error.what() << '\n';
        return 1;
    }
}
