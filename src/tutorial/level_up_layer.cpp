/*
 * Shows what a new level brings, old values beside new ones, and passes the news on when it is
 * closed. celebrate() makes the popup and lays it over the scene. The constructor announces the
 * levels with LevelNews::expect(), and the button posts "closeLevelUp", removes the popup and
 * calls tellNews, which hands the same levels to LevelNews::tell().
 */
#include "tutorial/level_up_layer.h"

#include "core/text.h"
#include "engine/widgets/text_label.h"
#include "foundation/data/global_data.h"
#include "foundation/effects/effects.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/kept.h"
#include "foundation/user/user_data.h"
#include "protocol/actions/user.h"
#include "tutorial/guide_manager.h"
#include "tutorial/level_news.h"

namespace {

constexpr Size adviceBox{360, 60};
constexpr int shade = 160;        // opacity
constexpr double untilRead = 1.5; // seconds in which no tap closes the popup

double pointsNow()
{
    return cUserData::getActionPoint() + cUserData::getAPRecoved();
}

}

LevelUpLayer::LevelUpLayer(
    int oldLevel, int newLevel, std::optional<double> pointsBefore, std::optional<double> pointsAfter)
    : BasicLayer("Team_Level_Upgrade.json")
    , fromLevel(oldLevel)
    , toLevel(newLevel)
    , fromPoints(pointsBefore.value_or(cUserData::getLastActionPoint() + cUserData::getAPRecoved()))
{
    kept::userInfo().set("level", newLevel);
    // fromPoints was set in the initialiser list, before this request brings the balances up to
    // date; taken afterwards, it would show the new points as the old ones.
    if (!pointsAfter) {
        Actions::currencyReq(Value::list());
        pointsAfter = pointsNow();
    }

    const auto show
        = [this](std::string_view name, double number) { get<Widget>(name).setText(text::number(number)); };
    show("Text_Level1_Old", oldLevel);
    show("Text_Level1_New", newLevel);
    show("Text_Level2_Old", fromPoints);
    show("Text_Level2_New", *pointsAfter);
    const double oldCap = global_data::exp[oldLevel]["player_level"].number(),
                 newCap = global_data::exp[newLevel]["player_level"].number();
    show("Text_Level3_Old", oldCap);
    show("Text_Level3_New", newCap);
    get<Widget>("Players_Limit").setVisible(newCap != oldCap); // the first levels don't raise it
    double raise = 0;
    // From level 3 to 5 this adds the salary_cap of 4 and of 5; that of the old level is left out.
    for (int level = oldLevel + 1; level <= newLevel; ++level)
        raise += global_data::salary[level]["salary_cap"].number();
    get<Widget>("Text_Level4_Old").setText(text::format("+%d万", {raise}));
    auto& advice = get<TextLabel>("Text_Dec");
    const Value prompt = global_data::levelup_prompt[newLevel];
    advice.setVisible(bool(prompt));
    advice.setBox(adviceBox);
    advice.setText(prompt["detail"].text());

    // It holds two numbers and not the popup, so a copy of it can outlive the popup.
    tellNews = [oldLevel, newLevel] { LevelNews::tell(oldLevel, newLevel); };
    get<Widget>("Button_Sure").onTap([this] {
        SceneManager::notifyUpdateUI("closeLevelUp");
        removeSelf(); // who has opened it may be gone
        tellNews();
    });
    auto& shadow = make<ColourLayer>(Colour{0, 0, 0}, shade);
    shadow.setZ(-1);
    shadow.blockTouches(); // or a tap beside the popup would do something below it
    inMiddle(*this, cFX::createTeamUpgrade());
    // It can't be seen and is there only to take taps, those on the button included, until it
    // removes itself.
    auto& sheet = make<ColourLayer>(Colour{}, 0);
    sheet.blockTouches();
    sheet.after(untilRead, [&sheet] { sheet.removeSelf(); });
    tips_layer::holdRewardsDuring(*this);
    LevelNews::expect(oldLevel, newLevel);
}

std::shared_ptr<LevelUpLayer> LevelUpLayer::celebrate(int newLevel, const std::shared_ptr<LevelUpLayer>& open)
{
    if (open && open->toLevel == newLevel)
        return open;
    if (open)
        open->removeSelf();
    // `open` still owns the old popup, so its values can be read after removeSelf(). If 5 to 6 is
    // open and 7 is reached, the new one tells of 5 to 7, with the points from before the first.
    // Otherwise userLevel() is read before the constructor stores the new level.
    auto popup = open ? std::make_shared<LevelUpLayer>(open->fromLevel, newLevel, open->fromPoints)
                      : std::make_shared<LevelUpLayer>(kept::userLevel(), newLevel);
    SceneManager::getCurScene()->add(popup, heights::overScreen);
    Actions::UserInfoReq(); // the salary cap has grown, too
    return popup;
}

void LevelUpLayer::onEnter()
{
    BasicLayer::onEnter();
    // This is done here because in the constructor the popup isn't in the scene yet.
    if (GuideManager::isGuide())
        GuideManager::guideMainScene(get<Widget>("Button_Sure"));
}
