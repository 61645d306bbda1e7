/*
 * Sets up the drinks screen for experience potions and leads the tutorial through it. A held card
 * waits for the clock's next second and then drinks at every hundredth of a second. The tutorial
 * goes from a position tab, in onEnter(), to a card on it, in tabTapped(), and on with its script
 * once the card is released.
 */
#include "growth/drinks/player_center_add_exp_layer.h"

#include "foundation/data/global_data.h"
#include "foundation/data/thing_ids.h"
#include "foundation/user/user_data.h"
#include "growth/drinks/player_center_add_exp_node.h"
#include "tutorial/guide_manager.h"

using GuideManager::mode;

namespace {

constexpr Drinks potions{{{thing_ids::experienceDrinks[0], "小量经验药水不足"},
    {thing_ids::experienceDrinks[1], "普通经验药水不足"},
    {thing_ids::experienceDrinks[2], "高级经验药水不足"}}};

}

PlayerCenterAddExpLayer::PlayerCenterAddExpLayer()
    : DrinksLayer(
        {"Experience_Update.json", "Button_Close", 0.01, true}, potions, invite<PlayerCenterAddExpNode>)
{
}

// The tutorial begins with those who can use the user's first skill.
void PlayerCenterAddExpLayer::onEnter()
{
    constexpr int all = 6;
    DrinksLayer::onEnter();
    if (!GuideManager::isSection(mode::exp_begin))
        return;
    const Value skill = global_data::select_star[cUserData::user().jrv_team_id]["first_skill"];
    // Turns a position into an index of tabButtons, where 0 is the tab for all: 2 stays 2, while 6
    // becomes 0.
    const int position = global_data::activeSkill_data[skill]["POS_ID"].integer() % all;
    GuideManager::guideMainScene(*tabButtons.at(std::size_t(position)));
}

void PlayerCenterAddExpLayer::tabTapped()
{
    // The base class calls this after the tab was chosen, so shown already holds the new tab's
    // cards. The second card is preferred if there is one.
    if (GuideManager::isSection(mode::exp_begin) && !shown.empty())
        GuideManager::guideMainScene(shown.size() > 1 ? *shown[1] : *shown[0]);
    else if (GuideManager::isSection(mode::exp_other) && firstCard() && firstCard()->visible())
        GuideManager::guideMainScene(*firstCard());
}

void PlayerCenterAddExpLayer::cardReleased()
{
    using namespace GuideManager;
    if (isGuide(mode::exp_other) || isGuide(mode::exp_end) || isSection(mode::exp_end))
        guideScript();
}
