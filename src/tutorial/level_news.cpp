#include "tutorial/level_news.h"

#include <algorithm>
#include <iterator>
#include <map>
#include <optional>
#include <utility>
#include <vector>

#include "foundation/data/global_data.h"
#include "foundation/data/unlock_ids.h"
#include "foundation/tips/unlocking.h"
#include "tutorial/new_guide_manager.h"

namespace {

// What a level opens. It is the one that a row of the table `unlock` names, or a fixed one.
struct Opening {
    int unlock, level;
    int guide;         // 0: none
    int afterJump = 0; // a further one when more than one level was gained
};

// Only the first that fits the new level counts.
constexpr Opening openings[]{
    {unlock_ids::signingIn, 0, 11001},
    {unlock_ids::sanguo, 0, 11002, 10009},
    {unlock_ids::drinkFactory, 0, 11003},
    {unlock_ids::leagueShop, 0, 11004},
    {unlock_ids::arena, 0, 11005},
    {unlock_ids::guilds, 0, 11006},
    {unlock_ids::weeklyTrials, 0, 11007},
    {unlock_ids::ladder, 0, 11008},
    {unlock_ids::snatch, 0, 11009},
    {unlock_ids::contest, 0, 11010},
    {unlock_ids::refining, 0, 10005},
    {unlock_ids::superstars, 0, 10006},
    {unlock_ids::robbingDrinks, 0, 10007},
    {0, 10, 0, 10007},
    {0, 12, 0, 11004},
    {0, 5, 10009},
    {0, 15, 10008},
};

int levelOf(const Opening& opening)
{
    return opening.unlock ? global_data::unlock[opening.unlock]["level"].integer() : opening.level;
}

// Guides lead to a place in the town, which not every edition has.
bool hasPlace(const Opening& opening)
{
    const int guide = opening.guide ? opening.guide : opening.afterJump;
    const auto usual = std::ranges::find(openings, guide, &Opening::guide);
    return usual == std::end(openings) || Global_Config::isOffered(usual->unlock);
}

// None when the level isn't in the list.
std::optional<std::vector<int>> guidesOf(int oldLevel, int newLevel)
{
    const auto opening = std::ranges::find_if(
        openings, [newLevel](const Opening& each) { return levelOf(each) == newLevel && hasPlace(each); });
    if (opening == std::end(openings))
        return {};
    std::vector<int> guides;
    if (opening->guide)
        guides.push_back(opening->guide);
    if (opening->afterJump && newLevel - oldLevel > 1)
        guides.push_back(opening->afterJump);
    return guides;
}

// All of them wait; the last one's popup is shown.
void announce(std::vector<int> guides)
{
    if (guides.empty())
        return;
    const int shown = guides.back();
    guides.pop_back();
    for (const int guide : guides)
        NewGuideManager::newGuideId().push_back({guide, {}});
    NewGuideManager::open(shown);
}

std::map<int, int>& untold() // by the new level, the one before it
{
    static auto& levels = *new std::map<int, int>;
    return levels;
}

}

namespace LevelNews {

void expect(int oldLevel, int newLevel)
{
    untold()[newLevel] = oldLevel;
}

void tell(int oldLevel, int newLevel)
{
    untold().erase(newLevel);
    if (const auto guides = guidesOf(oldLevel, newLevel))
        announce(*guides);
    else
        NewGuideManager::showNext();
}

bool tellMissed()
{
    std::vector<int> missed;
    for (const auto& [newLevel, oldLevel] : std::exchange(untold(), {}))
        for (const int guide : guidesOf(oldLevel, newLevel).value_or(std::vector<int>()))
            missed.push_back(guide);
    announce(missed);
    return !missed.empty();
}

void forget()
{
    untold().clear();
}

}
