// The tutorial's later chapters, which newcomers are spared. Whoever stands in one is led on through the
// screens that it speaks of, and is free at its end.
#include <functional>
#include <set>

#include "protocol/actions/request.h"
#include "protocol/support_doubt.h"
#include "tutorial/follow.h"
#include "tutorial/guide_overlay.h"
#include "tutorial/support.h"

using GuideManager::mode;
using GuideManager::state;

namespace {

constexpr double betweenTaps = 0.6;
constexpr int mostTaps = 150, patience = 8; // taps, and as many moments in which something may still play

class ChapterTest : public TutorialTest {
protected:
    static bool tapFirstShown(std::initializer_list<std::string_view> names)
    {
        const auto* const found = std::ranges::find_if(names, isShown);
        if (found != names.end())
            tapOn(*found);
        return found != names.end();
    }

    // What he has read, then what the tutorial says. When that is silent he goes back to where he came from.
    void act()
    {
        if (tapFirstShown(
                {"cAlertLayer/Button_Sure", "Check_In_Success/Button_OK", "JRV_Shop_Sold/Button_Close"}))
            return;
        idle = followGuide() ? 0 : idle + 1;
        if (idle >= patience)
            tapFirstShown(
                {"Button_4", "button_close", "Button_close", "Button_Close", "Button_Close_Normal"});
    }

    // `changed` hears of each step.
    void play(mode before, const std::function<void()>& changed)
    {
        state() = {.modeSection = before};
        SceneManager::tranforScene(before == mode::add_exp ? scene_mode::player_cover : scene_mode::main);
        pass(2);
        for (int n = 0; n < mostTaps && (GuideManager::isGuide() || !state().guideLayer.expired()); ++n) {
            changed();
            act();
            pass(betweenTaps);
        }
    }

    void playAll(const std::function<void()>& changed = [] {})
    {
        const Value lineup = server.user("1")->lineup("kTeamAttack")["role_info_vec"];
        while (lineup.size() > 6) // the first chapter has him fill the bench
            lineup.removeAt(lineup.size());
        for (const auto& [before, end] :
            {std::pair{mode::add_exp, mode::first_finish}, {mode::second_begin, mode::second_finish},
                {mode::third_begin, mode::third_finish}, {mode::forth_begin, mode::forth_finish},
                {mode::sanguo_end, mode::fifth_end}, {mode::sixth_begin, mode::sixth_finish},
                {mode::power_finish, mode::sixth_finish}, {mode::seven_begin, mode::seven_finish},
                {mode::eight_begin, mode::eight_finish}, {mode::night_begin, mode::night_finish},
                {mode::tenth_begin, mode::tenth_finish}, {mode::eleventh_begin, mode::finish}}) {
            SCOPED_TRACE(int(before));
            play(before, changed);
            EXPECT_EQ(state().modeSection, end);
            EXPECT_FALSE(isCovered()) << "nothing is out of his reach any more";
        }
    }

    static bool isCovered()
    {
        return std::ranges::any_of(stage::runningScene()->children(),
            [](const auto& child) { return dynamic_cast<const GuideOverlay*>(child.get()) != nullptr; });
    }

    int idle = 0;
};

TEST_F(ChapterTest, EachLeadsToItsEnd)
{
    playAll();
}

// The screens beneath the tutorial's hand are made anew, once at each step.
TEST_F(ChapterTest, NobodyIsHeldUpByWhatIsToldAnew)
{
    std::set<std::string> seen;
    playAll([&] {
        if (!seen.insert(guideProgress()).second)
            return;
        server.user("1")->give(server::id::gold, 1);
        raiseDoubt();
        pass(1);
    });
}

TEST_F(ChapterTest, NobodyIsHeldUpByLostAnswers)
{
    std::set<std::string, std::less<>> lost;
    const auto send = SceneManager::hooks().send;
    SceneManager::hooks().send = [&](std::string_view request, const Value& fields) {
        if (!Actions::isRepeatable(request) && !isInDoubt() && lost.emplace(request).second)
            server.next({.cut = true});
        return send(request, fields);
    };
    playAll();
    SceneManager::hooks().send = send;
    EXPECT_GE(lost.size(), 5U);
}

}
