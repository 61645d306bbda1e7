#include "tutorial/level_up_layer.h"

#include <algorithm>
#include <iterator>

#include "core/text.h"
#include "engine/text_label.h"
#include "foundation/data/global_data.h"
#include "foundation/data/unlock_ids.h"
#include "foundation/effects/effects.h"
#include "foundation/kept.h"
#include "foundation/scene_manager.h"
#include "foundation/user_data.h"
#include "protocol/actions/user.h"
#include "tutorial/guide_manager.h"
#include "tutorial/new_guide_manager.h"

namespace {

constexpr Size adviceBox{360, 60};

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

// All of its guides wait; the last one's popup is shown.
void announce(int oldLevel, int newLevel)
{
    const auto opening = std::ranges::find(openings, newLevel, levelOf);
    if (opening == std::end(openings)) {
        NewGuideManager::showNext();
        return;
    }
    const int further = newLevel - oldLevel > 1 ? opening->afterJump : 0;
    if (opening->guide && further)
        NewGuideManager::newGuideId().push_back({opening->guide, {}});
    if (const int shown = further ? further : opening->guide)
        NewGuideManager::open(shown);
}

double pointsNow()
{
    return cUserData::getActionPoint() + cUserData::getAPRecoved();
}

}

LevelUpLayer::LevelUpLayer(
    int oldLevel, int newLevel, std::optional<double> pointsBefore, std::optional<double> pointsAfter)
    : BasicLayer("Team_Level_Upgrade.json")
{
    kept::userInfo().set("level", newLevel);
    if (!pointsBefore)
        pointsBefore = cUserData::getLastActionPoint() + cUserData::getAPRecoved();
    if (!pointsAfter) {
        Actions::currencyReq(Value::list());
        pointsAfter = pointsNow();
    }

    const auto show
        = [this](std::string_view name, double number) { get<Widget>(name).setText(text::number(number)); };
    show("Text_Level1_Old", oldLevel);
    show("Text_Level1_New", newLevel);
    show("Text_Level2_Old", *pointsBefore);
    show("Text_Level2_New", *pointsAfter);
    show("Text_Level3_Old", global_data::exp[oldLevel]["player_level"].number());
    show("Text_Level3_New", global_data::exp[newLevel]["player_level"].number());
    get<Widget>("Text_Level4_Old")
        .setText(text::format("+%d万", {global_data::salary[newLevel]["salary_cap"].number()}));
    auto& advice = get<TextLabel>("Text_Dec");
    const Value prompt = global_data::levelup_prompt[newLevel];
    advice.setVisible(bool(prompt));
    advice.setBox(adviceBox);
    advice.setText(prompt["detail"].text());

    get<Widget>("Button_Sure").onTap([oldLevel, newLevel] {
        SceneManager::notifyUpdateUI("closeLevelUp");
        announce(oldLevel, newLevel);
    });
    inMiddle(*this, cFX::createTeamUpgrade());
}

std::shared_ptr<LevelUpLayer> LevelUpLayer::celebrate(int newLevel)
{
    auto popup = std::make_shared<LevelUpLayer>(kept::userLevel(), newLevel);
    SceneManager::getCurScene()->add(popup, 1); // above the scene's layer
    return popup;
}

void LevelUpLayer::onEnter()
{
    BasicLayer::onEnter();
    if (GuideManager::isGuide())
        GuideManager::guideMainScene(get<Widget>("Button_Sure"));
}
