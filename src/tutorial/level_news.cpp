#include "tutorial/level_news.h"

#include <algorithm>
#include <iterator>
#include <set>

#include "foundation/data/global_data.h"
#include "foundation/data/unlock_ids.h"
#include "foundation/tips/unlocking.h"
#include "tutorial/guide_manager.h"
#include "tutorial/new_guide_manager.h"

namespace {

// What a level opens. It is the one that a row of the table `unlock` names, or a fixed one.
struct Opening {
    int unlock, level;
    int guide;
};

// Only the first that fits the new level counts.
constexpr Opening openings[]{
    {unlock_ids::signingIn, 0, 11001},
    {unlock_ids::sanguo, 0, 11002},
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
    {0, 5, 10009},
    {0, 15, 10008},
};

int levelOf(const Opening& opening)
{
    return opening.unlock ? global_data::unlock[opening.unlock]["level"].integer() : opening.level;
}

// 0 when the level opens nothing that this edition has.
int guideOf(int newLevel)
{
    const auto opening = std::ranges::find_if(openings, [newLevel](const Opening& each) {
        return levelOf(each) == newLevel && Global_Config::isOffered(each.unlock);
    });
    return opening == std::end(openings) ? 0 : opening->guide;
}

std::set<int>& untold() // levels
{
    static auto& levels = *new std::set<int>;
    return levels;
}

}

namespace LevelNews {

void expect(int oldLevel, int newLevel)
{
    untold().insert(newLevel);
    for (int level = oldLevel + 1; level < newLevel; ++level) // ten matches at once may bring several
        untold().insert(level);
}

void tell(int oldLevel, int newLevel)
{
    untold().erase(newLevel);
    if (const int guide = guideOf(newLevel))
        NewGuideManager::open(guide);
    else if (newLevel - oldLevel > 1)
        tell(oldLevel, newLevel - 1);
    else
        NewGuideManager::showNext();
}

void goOn(int z)
{
    NewGuideManager::showNext(z);
    while (!NewGuideManager::next() && !untold().empty() && !GuideManager::isGuide()) {
        const int level = *untold().rbegin();
        tell(level - 1, level);
    }
}

void forget()
{
    untold().clear();
}

}
