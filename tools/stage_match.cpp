// Stages a match on the court without a window. It prints what each turn did there beside what the report
// says of it, or draws moments of it.
//
//     stage_match --seed 1 INPUT.json              a match input, as simulate takes it, decided turn by turn
//     stage_match --report REPORT.json             a whole report, as the game server sends it
//
//     --tables DIR      decide and stage it by these tables instead of the asset package's
//     --speed 3         of the match, 1 to 3
//     --look 7          another seed for what is random on the court; it changes no outcome
//     --log 12          every pass, shot and rebound of that turn
//     --picture OUT --turn 12 [--at 3.5] [--every 0.1] [--number 24] [--size 1136x640]
//                       OUT-001.png and so on, from so many seconds into that turn
#include <array>
#include <charconv>
#include <cstdio>
#include <ctime>
#include <exception>
#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "core/log.h"
#include "core/random.h"
#include "core/text.h"
#include "court/chronicle.h"
#include "engine/sprites/sprite.h"
#include "engine/stage/stage.h"
#include "foundation/data/global_data.h"
#include "foundation/device/game_config.h"
#include "match/court/view/court_view.h"
#include "match/simulation/match_report.h"
#include "match/simulation/report_text.h"
#include "read_files.h"
#include "render.h"

namespace {

// Lets the court play a match in steps of one frame, taken from a finished report or from a
// simulation that decides it. A Chronicle serves as the court's view, and print() and judge() set
// what it has seen beside the report. With --picture the run only leads up to the wanted moment,
// where draw() puts a real view in the Chronicle's place and saves frames. Otherwise the exit code
// is 0 only if the court finished with the score of the report.
constexpr double longestMatch = 3600; // seconds; a match that isn't over by then hangs

// All numbers are doubles so that readOptions() can fill them through one list of pointers; where
// whole ones are needed they are cast. The log's -1 stands for no turn.
struct Options {
    std::string input, report, tables, picture;
    double seed = 1, look = 1, speed = 1;
    double log = -1, turn = 1, at = 0, every = 0.1, number = 12, width = 1136, height = 640;
};

// The whole text has to be the number: "3s" is refused, not read as 3.
double numberOf(std::string_view text)
{
    double number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size())
        throw std::runtime_error("\"" + std::string(text) + "\" is no number");
    return number;
}

Options readOptions(const std::vector<std::string>& arguments)
{
    Options options;
    // Names beside pointers into `options`: a new option of either kind needs a field and an entry
    // here, but no branch in the loop.
    const std::array<std::pair<std::string_view, std::string*>, 3> texts{
        {{"--report", &options.report}, {"--tables", &options.tables}, {"--picture", &options.picture}}};
    const std::array<std::pair<std::string_view, double*>, 8> numbers{
        {{"--seed", &options.seed}, {"--look", &options.look}, {"--log", &options.log},
            {"--speed", &options.speed}, {"--turn", &options.turn}, {"--at", &options.at},
            {"--every", &options.every}, {"--number", &options.number}}};
    for (std::size_t i = 0; i < arguments.size(); ++i) {
        const std::string& name = arguments[i];
        // A later input replaces an earlier one.
        if (!name.starts_with("--")) {
            options.input = name;
            continue;
        }
        if (++i == arguments.size())
            throw std::runtime_error(name + " needs a value");
        const std::string& value = arguments[i];
        const auto text = std::ranges::find(texts, name, &std::pair<std::string_view, std::string*>::first);
        const auto number = std::ranges::find(numbers, name, &std::pair<std::string_view, double*>::first);
        if (text != texts.end()) {
            *text->second = value;
        } else if (number != numbers.end()) {
            *number->second = numberOf(value);
        } else if (const std::size_t x = value.find('x'); name == "--size" && x != std::string::npos) {
            // "1136x640" is cut at its first x into 1136 and 640.
            options.width = numberOf(std::string_view(value).substr(0, x));
            options.height = numberOf(std::string_view(value).substr(x + 1));
        } else {
            throw std::runtime_error(name + " " + value + ": unknown option");
        }
    }
    // The two are equal when both are given or both are absent, so exactly one source gets
    // through.
    if (options.input.empty() == options.report.empty())
        throw std::runtime_error(
            "usage: stage_match [options] INPUT.json | stage_match [options] --report REPORT.json");
    return options;
}

// Starts from the game's tables and lays those of the folder, if one is given, over them. It has
// to run before a match begins, since it also sets the source from which match_report takes its
// tables; decision and staging then go by the same rules.
court::Tables readTables(const std::string& folder)
{
    court::Tables tables = court::Tables::ofGame();
    auto rules = global_data::matchTables();
    if (!folder.empty()) {
        const std::array all = readMatchTables(folder);
        rules = std::make_shared<const simulation::Tables>(simulation::bindTables(all));
        // These indices follow the order of simulation::tableNames and have to change with it.
        tables.passiveSkills = all[1];
        tables.activeSkills = all[2];
        tables.strategistSkills = all[4];
    }
    // The function holds its own share of the rules, which keeps them alive after this one has
    // returned.
    match_report::setTableSource([rules] { return rules; });
    return tables;
}

// Runs until the match is over or `seen` says that it's enough; answers whether it hasn't hung.
bool run(court::Match& match, const std::function<bool()>& seen)
{
    match.start();
    for (double seconds = 0; seconds < longestMatch; seconds += stage::frameSeconds) {
        // Asked before each update, so the match stands still at the very moment that `seen` has
        // accepted. stageMatch() counts on exactly one question for each frame.
        if (match.isFinished() || seen())
            return true;
        match.update(stage::frameSeconds);
    }
    return false;
}

// An asterisk marks a turn that ended differently on the court than in the report.
void print(const Chronicle& chronicle)
{
    std::puts("turn  play  seconds  passes  shots  on the court   in the report  score");
    for (const StagedTurn& turn : chronicle.turns())
        std::printf("%4d  %4d  %7.1f  %6d  %5d  %-13s  %-13s%s %d:%d%s\n", turn.number, turn.play,
            turn.seconds, turn.passes, turn.shots, nameOf(turn.seen).c_str(), nameOf(turn.told).c_str(),
            turn.seen == turn.told ? " " : "*", turn.scores[0], turn.scores[1],
            turn.corrected ? " corrected" : "");
}

// Answers whether the court has shown the match that the report tells of.
bool judge(const court::Match& match, const Chronicle& chronicle, double cpu)
{
    int differing = 0, corrected = 0;
    double longest = 0;
    for (const StagedTurn& turn : chronicle.turns()) {
        // Adds 1 for a turn that differs and 0 for one that agrees, as the next line does for
        // corrected scores.
        differing += turn.seen != turn.told;
        corrected += turn.corrected;
        longest = std::max(longest, turn.seconds);
    }
    const Chronicle::Faults& faults = chronicle.faults();
    const std::array<int, 2> board{match.team(0).team_score, match.team(1).team_score};
    // Turns that differ and corrected scores are counted in the line below, but don't make the
    // match wrong. It has to be finished, with the reported score on the board and no fault of
    // notANumber.
    const bool right = match.isFinished() && board == match.report().scores && !faults.notANumber;
    std::printf(
        "%s: %zu turns in %.2f s of CPU, the longest %.1f s; %d differ, %d scores corrected; players in each "
        "other for %.1f s, at most %.1f s; the ball jumped %d times; %d twitches, %d flinches\n",
        right ? "staged" : "WRONG", chronicle.turns().size(), cpu, longest, differing, corrected,
        faults.overlaps, faults.longestOverlap, faults.jumps, faults.twitches, faults.flinches);
    return right;
}

// Goes on from where run() has stopped. Only now is a stage opened, as the turns before were
// played without one.
void draw(court::Match& match, const Options& options)
{
    stage::open({.width = static_cast<int>(options.width),
        .height = static_cast<int>(options.height),
        .headless = true});
    const auto view = std::make_shared<court::CourtView>();
    match.setView(view.get());
    view->show(match, {.place = {.club = match.team(0).club()}});
    const auto scene = std::make_shared<Scene>("court");
    scene->add(view);
    stage::replace(scene);
    stage::frame(0); // the scene enters
    // By default this makes 12 pictures 0.1 s apart, so OUT-012.png shows the match 1.1 s after
    // OUT-001.png.
    for (int i = 1; i <= static_cast<int>(options.number); ++i) {
        // A frame of no length draws the present moment without moving it on.
        stage::frame(0);
        const std::string file = text::format("%s-%03d.png", {options.picture, i});
        stage::savePicture(std::filesystem::absolute(file).string());
        // Match, view and stage move on by the same time; if one were left out, the picture would
        // no longer fit the match.
        match.update(options.every);
        view->follow(options.every);
        stage::frame(options.every);
    }
    // The match belongs to the caller and outlives this view, so it mustn't keep the pointer.
    match.setView(nullptr);
    stage::close();
}

// A line of the court's log, with the time since the ball was thrown in and who stands where.
void printLine(const court::Match& match, std::string_view line)
{
    // The line is a string_view, which needn't end in a zero, so its length is passed along.
    std::printf("%6.2f  %.*s\n        ball %.0f,%.0f", match.mMatchTimelapsed, static_cast<int>(line.size()),
        line.data(), match.ball.pos.x, match.ball.pos.y);
    for (int team = 0; team < 2; ++team)
        for (const court::Player* player : match.team(team).team_players)
            std::printf("  %d%s%s %.0f,%.0f", team + 1,
                game_config::ALL_POSITION.at(static_cast<std::size_t>(player->position_id)).name.data(),
                player->isBallOwner() ? "*" : "", player->pos.x, player->pos.y);
    std::puts("");
}

// The order matters: the package is opened before the tables are loaded from it, and the tables
// are chosen before the match that is decided by them.
int stageMatch(const Options& options)
{
    render::openPackage("stage_match");
    global_data::load();
    const court::Tables tables = readTables(options.tables);
    simulation::MatchReport whole;
    if (!options.report.empty()) {
        whole = simulation::readReport(readJson(options.report));
        match_report::createPVPMatchTeams(whole);
    } else {
        // One step decides the first turn, so that the court has something to begin with.
        match_report::beginMatch(readMatchInput(options.input), options.seed).step(true);
    }
    // Tells the two cases apart from here on: with a simulation the court stages its report as a
    // JRV match, and with null the report that was read, as a PVP one.
    simulation::Simulation* const decided = match_report::currentMatch();
    chance::seed(static_cast<std::uint64_t>(options.look));

    // Declared before the match, which gets a pointer to it, so that it is destroyed after it.
    Chronicle chronicle;
    const std::clock_t begin = std::clock();
    court::Match match({.report = decided ? decided->report() : whole,
        .tables = tables,
        .mode = decided ? court::MATCH_MODE::JRV : court::MATCH_MODE::PVP,
        .speed = static_cast<int>(options.speed),
        .view = &chronicle});
    chronicle.watch(match);

    logging::setListener([&](std::string_view line) {
        if (match.turn_cnt == options.log)
            printLine(match, line);
    });

    // Both count the match's seconds, not the clock's.
    double turnBegan = 0, seconds = 0;
    const bool draws = !options.picture.empty();
    // While the wanted turn hasn't come, turnBegan moves along with seconds; after that their
    // difference is the time spent in the turn. With --turn 12 --at 3.5 the run stops 3.5 s into
    // turn 12. Without --picture the answer stays false and the match is played to its end.
    const bool ran = run(match, [&] {
        seconds += stage::frameSeconds;
        if (match.turn_cnt < options.turn)
            turnBegan = seconds;
        return draws && match.turn_cnt >= options.turn && seconds - turnBegan >= options.at;
    });
    if (draws) {
        draw(match, options);
        return 0;
    }
    // Processor time, with the making of the match included.
    const double cpu = static_cast<double>(std::clock() - begin) / CLOCKS_PER_SEC;
    print(chronicle);
    // For a match that hangs the turns are still printed, but judge() isn't reached, and the exit
    // code is 1.
    return ran && judge(match, chronicle, cpu) ? 0 : 1;
}

}

int main(int count, char** arguments)
{
    try {
        return stageMatch(readOptions({arguments + 1, arguments + count}));
    } catch (const std::exception& error) {
        std::fprintf(stderr, "stage_match: %s\n", error.what());
        return 1;
    }
}
