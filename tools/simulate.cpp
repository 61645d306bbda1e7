// Plays matches without the game, and prints their reports: a whole one, one with a user's actions from a
// script, or the replay of a report.
//
//     simulate --tables DIR --seed N [--live SCRIPT.json] INPUT.json
//     simulate --tables DIR --verify REPORT.json INPUT.json
//
// An input is what match_input prints.
#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdio>
#include <exception>
#include <limits>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "match/simulation/active_skills.h"
#include "match/simulation/match_input.h"
#include "match/simulation/report_text.h"
#include "match/simulation/simulation.h"
#include "read_files.h"

namespace {

using simulation::Simulation;
using simulation::Tables;

// Decides a match from tables, an input and a seed, or checks a report against them, and prints
// the report or the verdict. The options are checked together before a file is read; run() then
// binds the tables and hands them to play() or verify(). play() steps the simulation and lets the
// script act between turns. Errors travel as exceptions up to main and give exit code 1, whereas a
// report found invalid is an answer like any other and gives 0.
constexpr std::string_view usage = "usage: simulate --tables DIR --seed N [--live SCRIPT.json] INPUT.json"
                                   " | simulate --tables DIR --verify REPORT.json INPUT.json";

// Empty text means that an option wasn't given. The seed is optional instead, because 0 is a seed
// too.
struct Options {
    std::string tables;
    std::optional<double> seed;
    std::string script;
    std::string report;
    std::string input;
};

// Being [[noreturn]], it lets run() end in catch blocks that return nothing.
[[noreturn]] void fail(const std::string& what)
{
    throw std::runtime_error(what);
}

[[noreturn]] void fail(const std::string& where, const std::string& what)
{
    fail(where + ": " + what);
}

double readSeed(const std::string& text)
{
    double seed = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), seed);
    // from_chars stops at the first character that doesn't fit, so "12x" is caught by its end. It
    // also accepts "inf" and "nan", which isfinite() turns away.
    if (error != std::errc() || end != text.data() + text.size() || !std::isfinite(seed))
        fail("--seed", "\"" + text + "\" is no number");
    return seed;
}

Options readOptions(const std::vector<std::string>& arguments)
{
    Options options;
    for (std::size_t i = 0; i < arguments.size(); ++i) {
        const std::string& name = arguments[i];
        // Moves the loop's own i, so that the value isn't read as an option afterwards. A value
        // may therefore begin with a dash, as in --seed -3.
        const auto next = [&] {
            if (++i == arguments.size())
                fail(name, "needs a value");
            return arguments[i];
        };
        if (name == "--tables")
            options.tables = next();
        else if (name == "--seed")
            options.seed = readSeed(next());
        else if (name == "--live")
            options.script = next();
        else if (name == "--verify")
            options.report = next();
        else if (name.starts_with("-"))
            fail(name, "unknown option");
        else if (!options.input.empty())
            fail(name, "only one match input can be given");
        else
            options.input = name;
    }
    // Playing needs a seed. A replay does without one, but takes no script, as the report already
    // holds what was done.
    const bool verifies = !options.report.empty();
    if (options.tables.empty() || options.input.empty() || (!verifies && !options.seed)
        || (verifies && !options.script.empty()))
        fail(std::string(usage));
    return options;
}

// What the user does while the match waits after a turn.
struct Action {
    // Both count from 1, unlike the strategist's team.
    struct Cast {
        int team;
        int slot;
    };
    struct Strategist {
        int team; // from 0
        int skill;
        double level;
    };

    // Compared with the turnCnt of the turn just played. Several actions may name the same turn;
    // they are carried out in the order of the script.
    int afterTurn = 0;
    std::optional<Cast> cast;
    std::optional<Strategist> strategist;
    std::optional<std::vector<simulation::Substitution>> subs;
    bool finish = false;
};

// Reads all actions when it is made, so a malformed script fails before the match begins. Whether
// a slot is filled can only be told from the match, and is checked when the action is carried out.
// The match doesn't change the script.
class Script {
public:
    explicit Script(const std::string& scriptPath)
        : path(scriptPath)
    {
        const Value list = readJson(path);
        // Something empty of another kind passes as a script without actions: the user plays, but
        // does nothing.
        if (list.kind() != Value::Kind::list && !list.empty())
            fail(path, "expected a list of actions");
        for (const Value& action : list)
            actions.push_back(readAction(action));
    }

    // Answers whether the user goes on playing.
    bool apply(Simulation& match, int turn) const
    {
        bool playsOn = true;
        for (const Action& action : actions)
            if (action.afterTurn == turn) {
                apply(match, action);
                // A finish doesn't cut off later actions of the same turn; it only decides the
                // answer.
                playsOn = playsOn && !action.finish;
            }
        return playsOn;
    }

private:
    // A value that is missing or no number becomes NaN, which differs from itself and so fails the
    // first test. The upper limit is tested before the cast, which would be undefined for a number
    // that int can't hold.
    int whole(const Value& value, std::string_view field, int least) const
    {
        const double number = value.number(std::numeric_limits<double>::quiet_NaN());
        if (number != std::trunc(number) || number < least || number > std::numeric_limits<int>::max())
            fail(path, std::string(field) + ": expected whole numbers from " + std::to_string(least));
        return static_cast<int>(number);
    }

    // `first` is the number of the first team, and two are allowed: 1 and 2 for a cast, 0 and 1
    // for a strategist.
    int team(const Value& value, std::string_view field, int first) const
    {
        const int index = whole(value, field, first);
        if (index > first + 1)
            fail(path, std::string(field) + ": no team " + std::to_string(index));
        return index;
    }

    // Lists count from 1 here: {"after_turn": 3, "cast": [2, 1]} casts for slot 1 of team 2 after
    // turn 3. What a record leaves out stays empty and is passed over later.
    Action readAction(const Value& record) const
    {
        Action action;
        action.afterTurn = whole(record["after_turn"], "after_turn", 1);
        if (const Value cast = record["cast"]; !cast.isNone())
            action.cast = {team(cast.at(1), "cast", 1), whole(cast.at(2), "cast", 1)};
        if (const Value skill = record["strategist"]; !skill.isNone())
            action.strategist = {team(skill.at(1), "strategist", 0), whole(skill.at(2), "strategist", 0),
                skill.at(3).number()};
        // The pairs lie one level deeper than one might expect, in the first element: [[[3, 7]]]
        // holds a single pair.
        if (const Value subs = record["subs"]; !subs.isNone()) {
            action.subs.emplace();
            for (const Value& pair : subs.at(1))
                action.subs->push_back({whole(pair.at(1), "subs", 1), whole(pair.at(2), "subs", 1)});
        }
        action.finish = record["finish"].truth();
        return action;
    }

    // Teams count from 1 and reportPlayers from 0. Only the upper end needs a test, since whole()
    // has refused slots below 1.
    void requireSlot(const Simulation& match, int teamIndex, int slot, std::string_view field) const
    {
        const auto& players = match.report().reportPlayers[static_cast<std::size_t>(teamIndex) - 1];
        if (slot > static_cast<int>(players.size()))
            fail(path, std::string(field) + ": nobody in slot " + std::to_string(slot));
    }

    void apply(Simulation& match, const Action& action) const
    {
        // What is done between turns goes into the record of the turn just played, so there has to
        // be one: play() calls this only after a step.
        simulation::TurnRecord& record = match.report().turns.back();
        if (action.cast) {
            const auto [teamIndex, slot] = *action.cast;
            requireSlot(match, teamIndex, slot, "cast");
            castSkill(match, teamIndex, slot, record);
        }
        if (action.strategist)
            simulation::useJunshiSkill(
                match.state(), action.strategist->team, action.strategist->skill, action.strategist->level);
        if (action.subs) {
            // A second action of the same turn adds to the pairs already there instead of
            // replacing them.
            if (!record.subs)
                record.subs.emplace();
            for (const simulation::Substitution& pair : *action.subs) {
                // The larger slot of the pair stands for both. Substitutions are the first team's
                // alone, hence team 1 here and index 0 below.
                requireSlot(match, 1, std::max(pair.out, pair.in), "subs");
                (*record.subs)[0].push_back(pair);
            }
        }
    }

    // As the court does it: a player without a skill has nothing to press.
    static void castSkill(Simulation& match, int teamIndex, int slot, simulation::TurnRecord& record)
    {
        const simulation::ActiveSkillState& skill = match.state().team(teamIndex).at(slot).activeSkill;
        const int type = skill.row ? skill.row->att : simulation::absent;
        simulation::manuelReleaseActiveSkill(
            match.state(), {.type = type, .team = teamIndex, .slot = slot}, record);
    }

    std::string path;
    std::vector<Action> actions;
};

std::string play(const Options& options, std::shared_ptr<const Tables> tables)
{
    const std::optional<Script> script
        = options.script.empty() ? std::nullopt : std::optional<Script>(options.script);
    // The seed is there: readOptions() lets it be absent only when there is a report to verify.
    Simulation match(std::move(tables), readMatchInput(options.input), *options.seed);
    bool userPlays = script.has_value();
    // Without a script userPlays stays false throughout. With one, its answer after each turn goes
    // into the next step, and a match that is over is offered no more actions.
    while (match.step(userPlays))
        if (script && !match.isOver())
            userPlays = script->apply(match, match.report().turns.back().turnCnt);
    // An error can end the loop as well as the end of the match can, so it is asked for before a
    // report is written.
    if (!match.error().empty())
        fail(options.tables + "/" + match.error()); // which begins with the table's file name
    return simulation::writeReport(match.report());
}

std::string verify(const Options& options, std::shared_ptr<const Tables> tables)
{
    const Value report = readJson(options.report);
    const double seed = options.seed.value_or(0); // for reports that name none
    const bool valid
        = simulation::replayAgrees(std::move(tables), report, readMatchInput(options.input), seed);
    return valid ? "valid" : "invalid";
}

std::string run(const Options& options)
{
    // Stands outside the try because readJson() already puts the path into what it throws.
    auto tables = std::make_shared<const Tables>(simulation::bindTables(readMatchTables(options.tables)));
    // The simulation knows no paths, so its errors get the file or folder they concern here.
    try {
        return options.report.empty() ? play(options, std::move(tables)) : verify(options, std::move(tables));
    } catch (const simulation::InputError& error) {
        fail(options.input, error.what());
    } catch (const simulation::TableError& error) {
        fail(options.tables + "/" + error.what());
    }
}

}

int main(int argc, char** argv)
{
    try {
        const std::string answer = run(readOptions({argv + 1, argv + argc}));
        std::puts(answer.c_str());
        return 0;
    } catch (const std::exception& error) {
        std::fprintf(stderr, "simulate: %s\n", error.what());
        return 1;
    }
}
