// A double click does what a single one does: nobody pays twice, nor for what has only just come to lie under
// his finger. Here are the screens where that has happened. Whoever changes how touches are heard tries all
// that there are, which takes some minutes:
//
//     SCREENS=all build/tests/screens_tests --gtest_filter='DoubleClickTest.*'
#include <SDL.h>

#include <cstdlib>
#include <iterator>
#include <set>
#include <sstream>

#include "app/everything.h"
#include "engine/stage/touch.h"
#include "hub/town/support.h"
#include "server/ids.h"

namespace {

constexpr double betweenClicks = 0.2;   // seconds
constexpr std::size_t mostButtons = 30; // of a screen, which lead on to others

// Nobody gets there. It sells machines as fast as anybody can tap.
constexpr std::string_view leftAlone = "player_power_up/";

// As from the window: what a test taps otherwise is a single click each.
void click(Vec2 point)
{
    SDL_Event event{};
    event.button.button = SDL_BUTTON_LEFT;
    event.button.x = int(point.x);
    event.button.y = int(stage::visibleSize().height - point.y);
    for (const auto type : {SDL_MOUSEBUTTONDOWN, SDL_MOUSEBUTTONUP}) {
        event.type = type;
        SDL_PushEvent(&event);
        stage::frame();
    }
}

class DoubleClickTest : public InTownTest {
protected:
    DoubleClickTest()
    {
        for (const int currency : {server::id::diamonds, server::id::gold})
            server.user("1")->give(currency, 50'000'000);
        enter();
    }

    static void goFromTown(const Way& way)
    {
        SceneManager::tranforScene(scene_mode::main);
        pass(0.5);
        go(way);
    }

    struct Purse {
        int diamonds, gold;
    };
    Purse purse()
    {
        const auto user = server.user("1");
        return {user->count(server::id::diamonds), user->count(server::id::gold)};
    }

    bool hasBegunAMatch()
    {
        return std::ranges::any_of(
            asked(), [](const std::string& name) { return name.ends_with("BeginReq"); });
    }

    void clickTwice(Vec2 point)
    {
        click(point);
        const Purse before = purse();
        asked();
        pass(betweenClicks);
        click(point);
        const Purse after = purse();
        EXPECT_GE(after.diamonds, before.diamonds);
        EXPECT_GE(after.gold, before.gold);
        EXPECT_FALSE(hasBegunAMatch());
    }

    // Buttons of the same path are those of a list.
    void clickTwiceOnAll(const Way& way)
    {
        goFromTown(way);
        for (std::size_t n = 0; n < touchable().size(); ++n) {
            const Widget& widget = *touchable()[n];
            const std::string path = pathOf(widget);
            if (touches::topmost(middleOf(widget)) != &widget || !tried.insert(path).second
                || path.find(leftAlone) != std::string::npos)
                continue;
            SCOPED_TRACE(path);
            clickTwice(middleOf(widget));
            goFromTown(way);
        }
    }

    std::set<std::string> tried;
};

std::vector<std::string> screens()
{
    const char* const given = std::getenv("SCREENS");
    if (!given)
        return {"4", "7", "12", "22", "vip_shop"};
    if (given == std::string("all"))
        return everyScreen();
    std::istringstream names(given);
    return {std::istream_iterator<std::string>(names), {}};
}

TEST_F(DoubleClickTest, DoesWhatASingleOneDoes)
{
    for (const std::string& screen : screens()) {
        SCOPED_TRACE(screen);
        clickTwiceOnAll({screen});
        goFromTown({screen});
        const std::size_t buttons = std::min<std::size_t>(touchable().size(), mostButtons);
        for (std::size_t button = 0; button < buttons; ++button)
            clickTwiceOnAll({screen, button});
    }
    errors.clear();
}

}
