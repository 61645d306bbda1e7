// Lets a manager play by himself for some weeks, and tells what has become of his club: how he got on, where
// his gold and diamonds came from, which goals he has reached and when, and what he has no use for.
#include <cstdio>
#include <cstdlib>
#include <map>
#include <string>
#include <vector>

#include "server/deeds.h"
#include "server/game_server.h"
#include "server/matches.h"
#include "server/robot/manager.h"
#include "server/tables.h"

namespace {

using server::Manager;
using server::table;
namespace id = server::id;

constexpr const char* usage = R"(usage: forty_days PACKAGE FOLDER [CLUB [DAYS [LUCK [VIP [cunning]]]]]
PACKAGE holds the game's files, FOLDER the server's: the one with start/ in it. CLUB is 1 to 30, VIP the level
that the manager pays for.
)";

constexpr int sessions[]{9, 12, 19}; // o'clock
constexpr int lastRenewal = 21;      // of the shops
// Both are exceeded before a stage is told: 11 matches, or 6 days, are the least.
constexpr int manyTries = 10, manyDays = 5;
constexpr int pointsForMatch = 6, matchesBetweenLooks = 5;
constexpr std::size_t mostTold = 25; // things and sources

// Matches on stages that he hadn't won yet.
struct Chapter {
    // The goals of both sides are summed here, and divided by the matches only when they are told.
    int firstDay, matches = 0, won = 0, own = 0, other = 0;
};
struct Stage {
    int firstDay, lastDay = 0, tries = 0;
};
struct League {
    std::map<int, Chapter> chapters;
    std::map<int, Stage> stages;
};

// Places in a Value's list count from one, so the size is also the place of the last stage.
int newestStage(const Manager& manager)
{
    const Value stages = manager.stages();
    return stages.at(stages.size())["stage_id"].integer();
}

// Call this straight after the match, for the score is read from manager.last, which the next
// match overwrites. The first match of a stage or chapter creates its entry with the current day;
// later ones find it, and firstDay stays as it was.
void count(League& league, int stage, const Manager& manager)
{
    Stage& tried = league.stages.try_emplace(stage, manager.ledger.day).first->second;
    ++tried.tries;
    tried.lastDay = manager.ledger.day;
    Chapter& chapter
        = league.chapters.try_emplace(table("jrv_stage")[stage]["StageID"].integer(), manager.ledger.day)
              .first->second;
    ++chapter.matches;
    // A draw counts as not won.
    chapter.won += manager.last.own > manager.last.other;
    chapter.own += manager.last.own;
    chapter.other += manager.last.other;
}

// One day is three sessions at fixed hours, then a last look after the club, and for a cunning
// manager a late visit to the shops. The clock is set before each login, so that the login happens
// at that hour. What is done here is stamped with ledger.day, which the caller sets first.
void playDay(Manager& manager, server::World& world, const clocks::Date& day, League& league)
{
    for (const int hour : sessions) {
        world.clock.hold({day.year, day.month, day.day, hour});
        manager.logIn();
        manager.lookAfterClub();
        if (hour != sessions[1]) // the second time for what has opened meanwhile
            manager.enjoyDay();
        // He plays while his action points cover another match, and looks after the club before
        // matches 0, 5, 10 and so on.
        for (int match = 0; manager.user().count(id::actionPoints) >= pointsForMatch; ++match) {
            if (match % matchesBetweenLooks == 0)
                manager.lookAfterClub();
            // The copy keeps the stars from before the match, since they are compared only after
            // playLeague has run. A match counts only if it was on the newest stage and that had
            // no stars yet. When he goes back to an older stage, or sweeps one and gets 0, the
            // numbers differ and nothing is counted.
            const Value newest = manager.stages().at(manager.stages().size()).copy();
            if (const int stage = newest["stage_id"].integer();
                manager.playLeague() == stage && newest["star_rating"] == Value(0))
                count(league, stage, manager);
        }
    }
    manager.lookAfterClub();
    if (manager.isCunning) {
        world.clock.hold({day.year, day.month, day.day, lastRenewal});
        manager.logIn();
        manager.dealer.takeWhatIsCheap();
    }
}

// The rank and the stars of each who starts, as S3.
std::string starsOf(const Manager& manager)
{
    std::string text;
    for (const Value& player : manager.starters())
        text
            += " " + table("player_data")[player["role_template_id"]]["rank"].text() + player["stars"].text();
    return text;
}

// One row under the heading that main prints; the widths must be changed in both together.
void tellDay(const Manager& manager)
{
    const server::User user = manager.user();
    const Value newest = table("jrv_stage")[newestStage(manager)];
    std::printf("%3d  %5d  %7d  %6d  %7d  %8d  %8d  %8d %s\n", manager.ledger.day,
        user.info()["level"].integer(), newest["StageID"].integer(), int(manager.stages().size()),
        int(manager.players().size()), server::teamPower(user), user.count(id::gold),
        user.count(id::diamonds), starsOf(manager).c_str());
    // Flushed each day, so that progress can be followed during a long run even when the output
    // goes to a file.
    std::fflush(stdout);
}

void tellLeague(const League& league)
{
    std::puts("\nThe league, without stages that he had won before\nchapter  from day  matches  won    usual "
              "score");
    // A chapter exists only once a match was counted in it, so matches is never zero here. The
    // divisions drop the rest: 7 won of 9 is told as 77 %, and 20 goals in 9 matches as 2.
    for (const auto& [number, chapter] : league.chapters)
        std::printf("%7d  %8d  %7d  %3d %%  %3d to %d\n", number, chapter.firstDay, chapter.matches,
            100 * chapter.won / chapter.matches, chapter.own / chapter.matches,
            chapter.other / chapter.matches);
    std::printf("\nStages that took more than %d matches, or %d days:\n", manyTries, manyDays);
    // Both ends count, so a stage tried first on day 3 and last on day 5 took 3 days.
    for (const auto& [id, stage] : league.stages)
        if (const int days = stage.lastDay - stage.firstDay + 1; stage.tries > manyTries || days > manyDays)
            std::printf("  %d: %d matches, %d days\n", id, stage.tries, days);
}

// Each message gets one line, with a column for each period that shows what came in less what went
// out. The lines are ordered by turnover, in and out added, so a request that brings 500 and takes
// 500 stands high although its column shows 0.
void tellSources(const char* what, const server::Sources& sources, int days)
{
    // A multimap, because two messages may have the same turnover and both need their line.
    std::multimap<double, std::string, std::greater<>> lines;
    for (const auto& [message, periods] : sources) {
        double all = 0;
        std::string line;
        // The last period is that of the last day: 40 days give periods 0 to 3, and 41 days a
        // fifth column.
        for (int period = 0; period <= (days - 1) / server::Ledger::daysInPeriod; ++period) {
            // A period without any flow still gets its zero, or the later columns would slip to
            // the left.
            const auto found = periods.find(period);
            const server::Flow flow = found == periods.end() ? server::Flow() : found->second;
            all += flow.in + flow.out;
            char text[40];
            std::snprintf(text, sizeof text, "%10.0f", flow.in - flow.out);
            line += text;
        }
        lines.emplace(all, line + "  " + message);
    }
    std::printf(
        "\n%s that requests have brought and taken, in %d days each\n", what, server::Ledger::daysInPeriod);
    // The map is sorted with the greatest first, so the limit cuts off the smallest.
    std::size_t told = 0;
    for (const auto& [all, line] : lines)
        if (++told <= mostTold)
            std::puts(line.c_str());
}

// In diamonds, by the lowest prices that he has seen. Of most fragments he has no use, so they don't count.
server::Sources worthOfAll(const Manager& manager)
{
    // Sums over all things by message and period, which gives the same shape as the sources of a
    // single thing, so tellSources can print it.
    server::Sources all;
    for (const auto& [thing, sources] : manager.ledger.sourcesOf) {
        // One price, asked for now, is applied to all periods. Fragments are entered at nought
        // rather than skipped, so a request that brought only these keeps its entry.
        const double worth = id::players.holds(thing) ? 0 : manager.dealer.market.worthOf(thing);
        for (const auto& [message, periods] : sources)
            for (const auto& [period, flow] : periods) {
                all[message][period].in += worth * flow.in;
                all[message][period].out += worth * flow.out;
            }
    }
    return all;
}

// Gives "day 3, 7, 12", or an empty text if there are no days, which tellGoals relies on to place
// its semicolon.
std::string daysOf(const std::vector<int>& days)
{
    std::string text;
    for (const int day : days)
        text += (text.empty() ? "day " : ", ") + std::to_string(day);
    return text;
}

// Every one with the days on which its stages were paid, or how far it has come.
void tellGoals(
    const Manager& manager, const char* title, std::string_view missions, const std::string& message)
{
    std::printf("\n%s\n", title);
    for (const auto& [key, mission] : table(missions).fields()) {
        // The mission's key in the table is looked up as the task_id of the request, because the
        // ledger files grants under the message and the text of that id.
        const std::vector<int>& days = manager.ledger.daysOf(message, Value(key));
        // Some missions have a list of conditions, one for each stage, others a single one; that
        // is wrapped into a list so that both can be counted alike.
        const Value conditions
            = mission["Conditions"].size() > 0 ? mission["Conditions"] : Value::list({mission["Conditions"]});
        std::string state = daysOf(days);
        // Each grant stands for one paid stage, so their number leads to the next condition. With
        // two of three paid, the third is told with its progress; with all paid, only the days
        // are.
        if (days.size() < conditions.size()) {
            const server::Goal next(conditions.at(days.size() + 1));
            state += (state.empty() ? "" : "; ") + std::to_string(next.progress(manager.user())) + " of "
                + std::to_string(next.target);
        }
        // The tables name the text differently; the last resort is a list, of which the first
        // entry is taken.
        const Value name = mission["Details"] ? mission["Details"] : mission["details"];
        std::printf("  %s %s: %s\n", std::string(key).c_str(),
            (name ? name : mission["Detail"].at(1)).text().c_str(), state.c_str());
    }
}

void tellDailyMissions(const Manager& manager)
{
    std::puts("\nDaily missions: on how many days they were paid, and the first of them");
    for (const auto& [key, mission] : table("daily_task").fields()) {
        const std::vector<int>& days = manager.ledger.daysOf("task.GetDailyTaskRewardReq", Value(key));
        std::printf("  %s %s: %d%s\n", std::string(key).c_str(), mission["Details"].text().c_str(),
            int(days.size()), days.empty() ? "" : (", from day " + std::to_string(days.front())).c_str());
    }
}

// The ledger appends grants in the order they come, and main only ever raises the day, so the
// front and the back of a list are the first and the last day.
void tellGifts(const Manager& manager)
{
    std::puts("\nOther gifts and prizes: how often, and the first and the last day");
    // Only the first pair spells out its type; the others, in plain braces, take it from there.
    for (const auto& [what, message] :
        {std::pair("check-ins", "sign.SignReq"), {"level gifts", "activity.GetLevelAwardReq"},
            {"first days' gifts", "activity.GetConLoginAwardReq"},
            {"the carnival's gifts", "opt_open_server.TakeRewardReq"},
            {"meals", "task.GetRewardTaskRewardReq"},
            {"boxes for activity, and rings", "activity.TakeOptActivityRewardReq"},
            {"the guild's boxes", "association.GetSponsorBoxReq"},
            {"chapters' chests", "pve.GetStarRewardReq"},
            {"the ladder's chests", "pve.GetBackToBackRewardReq"},
            {"players' best seasons", "role.EvolutionGpReq"},
            {"sacred pieces composed", "healthcenter.GodEquipComposeReq"}})
        if (const std::vector<int>& days = manager.ledger.daysOf(message); days.empty())
            std::printf("  %s: never\n", what);
        else
            std::printf("  %s: %d, day %d to %d\n", what, int(days.size()), days.front(), days.back());
}

std::string nameOf(int thing)
{
    // Currencies are searched before items, and in each table both spellings of the column. An id
    // without a name is told as its number.
    for (const std::string_view things : {"currency", "item"})
        for (const char* const column : {"NAME", "name"})
            if (const Value name = table(things)[thing][column])
                return name.text();
    return std::to_string(thing);
}

void tellThings(const Manager& manager)
{
    std::puts("\nWhat he holds most of, of what he got in all, and what he never used");
    std::multimap<double, std::string, std::greater<>> held;
    // The ledger counts every thing from zero, so in less out is what he holds now: 120 in and 45
    // out is told as 75 of 120. Things that are used up are left out, as are gold and diamonds,
    // which have their own tables.
    for (const auto& [thing, flow] : manager.ledger.things)
        if (thing != id::gold && thing != id::diamonds && !id::players.holds(thing) && flow.in > flow.out) {
            char text[120];
            // A long name is cut to fit the buffer.
            std::snprintf(text, sizeof text, "%7.0f of %7.0f %s%s", flow.in - flow.out, flow.in,
                nameOf(thing).c_str(), flow.out > 0 ? "" : " (never used)");
            held.emplace(flow.in - flow.out, text);
        }
    std::size_t told = 0;
    for (const auto& [count, line] : held)
        if (++told <= 2 * mostTold)
            std::puts(line.c_str());
}

void tellFragments(const Manager& manager)
{
    // Fragments share their ids with the players, so the player's own row gives the rank under
    // which they are summed.
    std::map<std::string, server::Flow> ranks;
    for (const auto& [thing, flow] : manager.ledger.things)
        if (id::players.holds(thing)) {
            server::Flow& sum = ranks[table("player_data")[thing]["rank"].text()];
            sum.in += flow.in;
            sum.out += flow.out;
        }
    std::puts("\nFragments of players, by rank: how many came, and how many he has used");
    for (const auto& [rank, flow] : ranks)
        std::printf("  %s: %.0f, %.0f\n", rank.c_str(), flow.in, flow.out);
}

}

int main(int count, char** arguments)
{
    // The count includes the program's own name, so 3 means that both PACKAGE and FOLDER are
    // given.
    if (count < 3) {
        std::fputs(usage, stderr);
        return 2;
    }
    // Takes the argument at that place, or the usual value if there are fewer. Text that isn't a
    // number becomes 0.
    const auto number
        = [&](int place, int usual) { return count > place ? std::atoi(arguments[place]) : usual; };
    const int club = number(3, 1), days = number(4, 40);
    // The server takes the folder first and the package second, the reverse of the command line.
    GameServer server({arguments[2], arguments[1]});
    const auto world = server.world();
    // Seeded before the club is founded, so that the first requests, too, draw from the chance
    // that LUCK has set.
    world->chance.randomseed(unsigned(number(5, 1)));
    // The morning of day 1, the same date that the loop below gives for it. What is done before
    // the loop is entered under day 1, the ledger's initial value.
    world->clock.hold({2027, 1, 4, 9});
    Manager manager(*world, "robot");
    manager.foundClub(club);
    manager.becomeVip(number(6, 0));
    // Any seventh argument will do; its text isn't compared.
    manager.isCunning = count > 7;
    League league;
    std::puts("day  level  chapter  stages  players     power      gold  diamonds  who starts");
    for (int day = 1; day <= days; ++day) {
        manager.ledger.day = day;
        // The day of the month runs on past the end of January: day 29 gives 32, so the clock must
        // carry it into February.
        playDay(manager, *world, {2027, 1, 3 + day}, league);
        tellDay(manager);
    }
    tellLeague(league);
    tellSources("Gold", manager.ledger.sourcesOf[id::gold], days);
    tellSources("Diamonds", manager.ledger.sourcesOf[id::diamonds], days);
    tellSources("Tickets for ten scouts", manager.ledger.sourcesOf[id::tenScoutsTicket], days);
    tellSources("The worth in diamonds of all", worthOfAll(manager), days);
    tellGoals(manager, "Main missions", "main_task", "task.GetTaskRewardReq");
    tellGoals(manager, "Achievements", "achievement", "task.GetAchievementRewardReq");
    tellGoals(
        manager, "The carnival of the first week", "newserver_operations", "task.GetNewserverRewardReq");
    tellDailyMissions(manager);
    tellGifts(manager);
    tellThings(manager);
    tellFragments(manager);
    return 0;
}
