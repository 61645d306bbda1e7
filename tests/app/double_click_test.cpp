// A triple click does what a single one does: nobody pays, sells or begins anything twice, nor what has only
// just come to lie under his finger. Here are the screens where that has happened. Whoever changes how
// touches are heard tries all that there are, which takes half a minute:
//
//     SCREENS=all build/tests/screens_tests --gtest_filter='DoubleClickTest.*'
#include <cstdlib>
#include <iterator>
#include <set>
#include <sstream>

#include "app/everything.h"
#include "engine/stage/touch.h"
#include "hub/town/support.h"
#include "protocol/actions/request.h"
#include "server/ids.h"

namespace {

constexpr double betweenClicks = 0.2;   // seconds
constexpr std::size_t mostButtons = 30; // of a screen, which lead on to others

void click(Vec2 point)
{
    stage::touchBegan(point);
    stage::frame();
    stage::touchEnded(point);
    stage::frame();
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

    // Since the last call.
    std::vector<std::string> deeds()
    {
        std::vector<std::string> names = asked();
        std::erase_if(names, Actions::isRepeatable);
        return names;
    }

    void clickThrice(Vec2 point)
    {
        click(point);
        deeds();
        for (int more = 0; more < 2; ++more) {
            pass(betweenClicks);
            click(point);
        }
        EXPECT_THAT(deeds(), testing::IsEmpty());
    }

    // Buttons of the same path are those of a list.
    void clickThriceOnAll(const Way& way)
    {
        goFromTown(way);
        for (std::size_t n = 0; n < touchable().size(); ++n) {
            const Widget& widget = *touchable()[n];
            const std::string path = pathOf(widget);
            if (touches::topmost(middleOf(widget)) != &widget || !tried.insert(path).second)
                continue;
            SCOPED_TRACE(path);
            clickThrice(middleOf(widget));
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
        clickThriceOnAll({screen});
        goFromTown({screen});
        const std::size_t buttons = std::min<std::size_t>(touchable().size(), mostButtons);
        for (std::size_t button = 0; button < buttons; ++button)
            clickThriceOnAll({screen, button});
    }
    errors.clear();
}

TEST_F(DoubleClickTest, SwitchesOnce)
{
    const struct {
        std::string screen, opener, clicked, shown;
    } switches[]{
        {"9", "Button_sell", "ScrollView_Equip/Icon_Image", "Equipment_Number"},
        {"god_equip_layer", "Background_Icon_01", "Icon_Completed", "Slice9_Data_Background_03/Text_02"},
        {"guild_set_layer", "", "Button_Left_01", "Slice9_Data_Background_02/Label"},
    };
    for (const auto& row : switches) {
        SCOPED_TRACE(row.screen);
        goFromTown({row.screen});
        if (!row.opener.empty())
            tapOn(row.opener);
        pass(0.5);
        const std::string before = text(row.shown);
        for (int clicks = 0; clicks < 2; ++clicks)
            click(middleOf(widget(row.clicked)));
        EXPECT_NE(text(row.shown), before);
    }
}

}
