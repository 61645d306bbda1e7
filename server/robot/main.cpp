// Lets a manager play by himself for some weeks, and tells what has become of his club: where he is stuck,
// what he can't reach, and what he has no use for.
#include <cstdio>
#include <cstdlib>
#include <map>
#include <string>

#include "server/deeds.h"
#include "server/game_server.h"
#include "server/robot/manager.h"
#include "server/tables.h"

namespace {

using server::Manager;
using server::table;
namespace id = server::id;

constexpr const char* usage = R"(usage: forty_days PACKAGE FOLDER [CLUB [DAYS [LUCK]]]
PACKAGE holds the game's files, FOLDER the server's: the one with start/ in it. CLUB is 1 to 30.
)";

constexpr int sessions[]{9, 12, 19}; // o'clock
constexpr int pointsForMatch = 6;

struct Chapter {
    int matches = 0, won = 0, own = 0, other = 0;
};

void playDay(
    Manager& manager, server::World& world, const clocks::Date& day, std::map<int, Chapter>& chapters)
{
    for (const int hour : sessions) {
        world.clock.hold({day.year, day.month, day.day, hour});
        manager.lookAfterClub();
        if (hour == sessions[0])
            manager.enjoyDay();
        while (manager.user().count(id::actionPoints) >= pointsForMatch) {
            const Value stage = manager.stages().at(manager.stages().size())["stage_id"];
            manager.lookAfterClub();
            manager.playLeague();
            Chapter& chapter = chapters[table("jrv_stage")[stage]["StageID"].integer()];
            ++chapter.matches;
            chapter.won += manager.last.own > manager.last.other;
            chapter.own += manager.last.own;
            chapter.other += manager.last.other;
        }
    }
}

void tellDay(const Manager& manager, int day)
{
    const server::User user = manager.user();
    std::printf("day %2d: level %2d, %2d players, stage %3d, %9d gold, %6d diamonds, %3d lessons\n", day,
        user.info()["level"].integer(), int(manager.players().size()), int(manager.stages().size()),
        user.count(id::gold), user.count(id::diamonds), manager.lessons);
    std::fflush(stdout);
}

void tellChapters(const std::map<int, Chapter>& chapters)
{
    std::puts("\nchapter: matches, won, usual score");
    for (const auto& [number, chapter] : chapters)
        std::printf("%2d: %3d, %3d %%, %3d to %3d\n", number, chapter.matches,
            100 * chapter.won / chapter.matches, chapter.own / chapter.matches,
            chapter.other / chapter.matches);
}

void tellGoals(const server::User& user)
{
    std::puts("\nachievements with no progress at all:");
    for (const auto& [key, goal] : table("achievement").fields()) {
        const server::Goal first(goal["Conditions"].at(1));
        if (first.progress(user) == 0 && !first.isReached(user))
            std::printf("  %s %s\n", std::string(key).c_str(), goal["Detail"].at(1).text().c_str());
    }
}

void tellThings(const server::User& user)
{
    std::puts("\nwhat he holds most of:");
    std::multimap<double, std::string, std::greater<>> held;
    for (const Value& item : user.list("item", "item_info_vec"))
        held.emplace(item["item_count"].number(), table("item")[item["item_template_id"]]["NAME"].text());
    int told = 0;
    for (const auto& [count, name] : held)
        if (++told <= 25)
            std::printf("  %5.0f %s\n", count, name.c_str());
}

}

int main(int count, char** arguments)
{
    if (count < 3) {
        std::fputs(usage, stderr);
        return 2;
    }
    const auto number
        = [&](int place, int usual) { return count > place ? std::atoi(arguments[place]) : usual; };
    const int club = number(3, 1), days = number(4, 40);
    GameServer server({arguments[2], arguments[1]});
    const auto world = server.world();
    world->chance.randomseed(unsigned(number(5, 1)));
    world->clock.hold({2027, 1, 4, 9});
    Manager manager(*world, "robot");
    manager.foundClub(club);
    std::map<int, Chapter> chapters;
    for (int day = 1; day <= days; ++day) {
        playDay(manager, *world, {2027, 1, 3 + day}, chapters);
        tellDay(manager, day);
    }
    tellChapters(chapters);
    tellGoals(manager.user());
    tellThings(manager.user());
    return 0;
}
