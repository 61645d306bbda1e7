#include "match_screens/result/battle_report_layer.h"

#include <array>
#include <optional>
#include <utility>

#include "core/log.h"
#include "foundation/effects/effects.h"
#include "foundation/popups/get_gift_layer.h"
#include "foundation/popups/show_layer.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/settings/sound_manager.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/kept.h"
#include "match_screens/result/back_to_back_page.h"
#include "match_screens/result/chests.h"
#include "match_screens/result/competition_page.h"
#include "match_screens/result/defeat_page.h"
#include "match_screens/result/result_screens.h"
#include "match_screens/result/rewards.h"
#include "match_screens/result/victory_page.h"
#include "protocol/actions/user.h"
#include "tutorial/guide_manager.h"
#include "tutorial/level_up_layer.h"
#include "tutorial/new_guide_manager.h"

namespace {

using court::MATCH_MODE;
using GuideManager::mode;

constexpr double untilGeneral = 0.2; // seconds
constexpr double untilChest = 0.7;   // the user sees first that he has won

// The tutorial's sections that consist of a match, and those that follow when it is won.
constexpr std::array lessons{
    std::pair{mode::jrv_battle, mode::battle_end}, std::pair{mode::sanguo_battle, mode::sanguo_end}};

std::optional<mode> afterThisLesson()
{
    for (const auto& [lesson, next] : lessons)
        if (GuideManager::isSection(lesson))
            return next;
    return {};
}

bool isAgainstUser(MATCH_MODE played)
{
    return played == MATCH_MODE::PVP || played == MATCH_MODE::LEAGUE;
}

}

BattleReportLayer::BattleReportLayer(const Value& argument)
    : cUIBaseLayer({0, 0, 0}, 0)
    , match(MATCH_MODE(argument["mode"].integer()), argument["i"])
{
    soundManager::playMainBGMusic();
    Actions::UserInfoReq(); // his level and experience after the match
    everyFrame([this] { showWhatWaits(); });
}

void BattleReportLayer::onEnter()
{
    cUIBaseLayer::onEnter();
    if (page)
        return; // a scene that was covered lets it enter again
    const Value soul = match.general();
    const bool isOpen
        = errors::guard("result", [&] { match.firstWon() && soul ? showGeneral(soul) : showPage(); });
    if (!isOpen) // the match is over, so there is no way but this one
        match_screens::returnToMode(match.mode);
}

void BattleReportLayer::updateUI(std::string_view event, const Value& data)
{
    if (event == "new_level_event")
        celebrateLevel(data.integer());
    else if (event == "closeLevelUp")
        endCelebration();
}

// The victory page waits until he has been seen.
void BattleReportLayer::showGeneral(const Value& soul)
{
    after(untilGeneral, [this, soul] {
        const auto show = ShowLayer::open([this, self = weak_from_this()] {
            if (!self.expired())
                showWin();
        });
        show->playGeneral(soul);
    });
}

void BattleReportLayer::showPage()
{
    const bool won = match.userWon();
    if (match.mode == MATCH_MODE::BB)
        return show(std::make_shared<BackToBackPage>(match));
    if (!isAgainstUser(match.mode))
        return won ? showWin() : showFailure();
    show(std::make_shared<CompetitionPage>(match));
    if (won)
        offerChest();
}

void BattleReportLayer::showWin()
{
    endsLesson = true;
    show(std::make_shared<VictoryPage>(match));
    if (waitingLevel)
        celebrateLevel(waitingLevel);
    const bool isLesson = afterThisLesson().has_value();
    if (isLesson) {
        GuideManager::saveProgress(*afterThisLesson());
        GuideManager::guideAnimation(); // the hand's shade would lie over his stars
        // Even if the server has told meanwhile that he is further: under that sheet nothing can be tapped.
        cFX::addAnimationEndEventHandle(page->stars, [this] { pointAtOk(); });
    }
    if (match.settlement) {
        queueNewThings(match);
        if (!isLesson) // where only that button can be tapped: the town explains them
            explainNewThings();
    }
    if (match.mode == MATCH_MODE::GOD_EQUIP)
        offerChest();
}

void BattleReportLayer::showFailure()
{
    show(std::make_shared<DefeatPage>(match));
    if (afterThisLesson())
        pointAtOk();
    if (match.mode == MATCH_MODE::VIP_TRIAL)
        explainNewThings();
}

void BattleReportLayer::show(std::shared_ptr<ResultPage> next)
{
    page = next.get();
    page->buttonOk.onTap([this] { leave(); });
    add(std::move(next));
}

// A new level has a button of its own, and the hand comes back when that is closed.
void BattleReportLayer::pointAtOk()
{
    if (levelUp.expired())
        GuideManager::guideMainScene(page->buttonOk);
}

// A new level is celebrated instead, and leads on to them.
void BattleReportLayer::explainNewThings()
{
    if (kept::userInfo()["exp"].number() >= match.settlement["award_user_exp"].number())
        waitingNews = [] { NewGuideManager::showNext(); };
}

void BattleReportLayer::offerChest()
{
    const Value content = SceneManager::getKeepData("reward_box_item");
    if (content["item_template_id"].number() <= 0)
        return;
    const auto showContent = [this, content] {
        const auto found = get_gift_layer::create({{"item_info", content}});
        auto& icon = found->get<Widget>("Equipment");
        icon.get<Widget>("Account").setText("X" + content["item_count"].text());
        tips_layer::explainWhileHeld(icon, content["item_template_id"]);
        add(found, 1);
    };
    make<Chests>(showContent, untilChest);
}

// Then there is only the way into the town, which tells what is new.
bool BattleReportLayer::isInLesson() const
{
    return endsLesson && GuideManager::isGuide();
}

void BattleReportLayer::leave()
{
    if (isInLesson()) {
        if (const auto next = afterThisLesson()) {
            GuideManager::gotoGuide(*next);
            GuideManager::saveProgress(*next);
        }
        SceneManager::tranforScene(scene_mode::main);
    } else {
        match_screens::returnToMode(match.mode);
    }
    if (!isAgainstUser(match.mode))
        Actions::currencyReq(Value::list());
}

void BattleReportLayer::celebrateLevel(int level)
{
    if (!page) { // a general has his show before it
        waitingLevel = level;
        return;
    }
    if (const auto earlier = levelUp.lock())
        earlier->removeSelf();
    const auto popup = std::make_shared<LevelUpLayer>(kept::userLevel() - 1, level);
    popup->tellNews = [this, self = weak_from_this(), tell = popup->tellNews] {
        if (!self.expired() && !isInLesson())
            waitingNews = tell;
    };
    levelUp = waitingPopup = popup;
}

// First the user sees his stars, and before he is led to what is new, also what his players have learnt. If
// he leaves earlier, he hears of it in the town.
void BattleReportLayer::showWhatWaits()
{
    if (waitingPopup && page->isEndSeen())
        SceneManager::shownScene()->add(std::exchange(waitingPopup, {}), z());
    else if (waitingNews && levelUp.expired() && page->isAllSeen())
        std::exchange(waitingNews, {})();
}

void BattleReportLayer::endCelebration()
{
    const auto popup = levelUp.lock();
    if (!popup)
        return;
    levelUp.reset();
    waitingPopup.reset();
    popup->removeSelf();
    if (page && GuideManager::isGuide())
        pointAtOk();
}
