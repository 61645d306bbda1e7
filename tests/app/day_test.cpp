// A day of the grown club: every red dot of the town leads to something to take, and goes out with the last
// of it; every mode is played once, from the town to the court and back.
#include "core/clock.h"
#include "engine/widgets/scroll_view.h"
#include "hub/town/support.h"
#include "protocol/mode_entries.h"

namespace {

class ClubDayTest : public InTownTest {
protected:
    using Widgets = std::vector<Widget*>;

    static void collect(const Node& node, Widgets& found)
    {
        for (const auto& child : node.children()) {
            if (!child->visible() || !child->takesTouches())
                continue;
            if (auto* const widget = dynamic_cast<Widget*>(child.get()))
                found.push_back(widget);
            collect(*child, found);
        }
    }

    // Buttons with that caption which can be tapped, those further down in a list included.
    static Widgets buttons(std::string_view caption)
    {
        Widgets found;
        collect(*stage::runningScene(), found);
        std::erase_if(found, [&](const Widget* each) {
            return each->kind() != WidgetKind::button || !each->touchable() || each->text() != caption;
        });
        return found;
    }

    // Scrolls the list around it until it can be seen.
    static void tapInList(const Widget& button)
    {
        for (Node* around = button.parent(); around; around = around->parent())
            if (auto* const list = dynamic_cast<ScrollView*>(around))
                list->reveal(button);
        tapOn(button);
        pass(1);
    }

    // A new level is celebrated over all else, and nothing below can be tapped until he has read it.
    static void closeCelebration()
    {
        if (!stage::runningScene()->findNode("Team_Level_Upgrade"))
            return;
        pass(1);
        tapOn("Button_Close");
        pass(0.5);
        tapOn("Team_Level_Upgrade/Button_Sure");
        pass(0.5);
    }

    // Every tap must bring something, or this would never end.
    static void takeAll()
    {
        for (int taps = 0; !buttons("领取").empty(); ++taps) {
            ASSERT_LT(taps, 80) << "what has been taken can still be taken";
            tapInList(*buttons("领取").front());
            ASSERT_EQ(alert(), "");
            closeCelebration();
        }
    }

    // The uppermost widget of that name or with that caption.
    static Widget* reachable(std::string_view what)
    {
        Widgets found;
        collect(*stage::runningScene(), found);
        std::erase_if(found, [&](const Widget* each) {
            return !each->touchable() || (each->name() != what && each->text() != what);
        });
        return found.empty() ? nullptr : found.back();
    }
    static void press(std::string_view what)
    {
        for (int seconds = 0; seconds < 8 && !reachable(what); ++seconds)
            pass(1);
        Widget* const widget = reachable(what);
        if (!widget)
            throw std::runtime_error("nothing to tap: " + std::string(what));
        tapOn(*widget);
    }

    // Through what is said before the match, its result and the gifts after it.
    static void leaveMatch()
    {
        for (int taps = 0; taps < 40 && stage::runningScene()->name() == "sceneGame"; ++taps) {
            pass(2);
            constexpr std::array<std::string_view, 4> ways{"Button_Gift_1", "确定", "继续挑战", "退出"};
            const auto* const way
                = std::ranges::find_if(ways, [](std::string_view name) { return reachable(name); });
            if (way != ways.end())
                press(*way);
            else if (taps % 4 == 3) // who has lost would be led to his players from there
                stage::tap(stage::middle());
        }
        pass(1);
    }

    // The activity windows have a row of pictures for tabs.
    static void onEachTab(const std::function<void()>& act)
    {
        auto& menu = stage::runningScene()->get<ScrollView>("ScrollView_Menu");
        for (std::size_t tab = 0; tab < menu.children().size(); ++tab) {
            menu.reveal(*menu.children()[tab]);
            tapOn(*menu.children()[tab]);
            pass(0.5);
            act();
        }
    }

    static Widget& inColumn(std::string_view caption)
    {
        for (const auto& each : widget("sign_charge_interface").children())
            if (each->get<Widget>("Text_Name").text() == caption)
                return dynamic_cast<Widget&>(*each);
        throw std::runtime_error("no button " + std::string(caption));
    }
    static bool isLit(std::string_view caption) { return inColumn(caption).children().back()->visible(); }
};

TEST_F(ClubDayTest, RedDotsGoOutWithTheLastReward)
{
    const struct {
        std::string_view dot, opens;
        std::vector<std::string_view> tabs;
    } places[]{
        {"Mission/Icon_Prompt_Point", "Mission", {"Tab_Main_Mission", "Tab_Daily_Mission"}},
        {"Achievement/Icon_Prompt_Point", "Achievement",
            {"Check_Box_01", "Check_Box_02", "Check_Box_03", "Check_Box_04", "Check_Box_05"}},
    };
    for (const auto& [dot, opens, tabs] : places) {
        SCOPED_TRACE(opens);
        EXPECT_TRUE(isShown(dot));
        tapOn(opens);
        pass(0.5);
        for (const std::string_view tab : tabs) {
            tapOn(tab);
            pass(0.3);
            takeAll();
        }
        look(std::string(opens));
        tapOn("Button_Close");
        pass(1.5);
        EXPECT_FALSE(isShown(dot));
    }
}

TEST_F(ClubDayTest, EventsGoOutWithTheLastReward)
{
    clocks::Date noon = server.world()->clock.date(); // lunch is served, too
    noon.hour = 12;
    noon.minute = 30;
    server.world()->clock.hold(noon);
    enter();
    ASSERT_TRUE(isLit("活动"));
    tapOn(inColumn("活动"));
    pass(1);
    onEachTab([] {
        takeAll();
        for (Widget* const sponsor : buttons("联络赞助商"))
            tapInList(*sponsor);
    });
    look("activities");
    tapOn("Button_close");
    pass(1.5);
    EXPECT_FALSE(isLit("活动"));

    ASSERT_TRUE(isLit("狂欢"));
    tapOn(inColumn("狂欢"));
    pass(1);
    tapOn("Image_Day1");
    pass(1);
    onEachTab([] {
        for (const std::string_view page : {"Button_21", "Button_17", "Button_14"}) {
            tapOn(page);
            pass(0.3);
            takeAll();
        }
    });
    look("carnival");
    press("Button_close");
    pass(1.5);
    EXPECT_FALSE(isLit("狂欢"));
}

TEST_F(ClubDayTest, MidnightLightsTheTown)
{
    server.user("1")->today().set("signed", true);
    (*server.user("1"))["sign"].set(
        "calendar", {{"cfg_idx", 0}, {"cur_idx", 1}, {"sign_vec", Value::list({2})}});
    enter();
    ASSERT_FALSE(isLit("签到"));
    constexpr int halfDay = 12 * 3600; // it is noon
    server.world()->clock.advance(halfDay);
    clocks::advance(halfDay);
    pass(6);
    EXPECT_TRUE(isLit("签到"));
}

TEST_F(ClubDayTest, EveryModeIsPlayedAndLeadsBack)
{
    server.world()->chance.randomseed(1);
    server.user("1")->give(server::id::diamonds, 1000);
    const struct {
        std::string_view building;         // none: a mission leads there
        std::vector<std::string_view> way; // captions and names of what he taps
    } modes[]{
        {"Panel_equip_menu", {"搜索对手", "补充体力", "Button_Blue_Normal_Define", "开始比赛"}},
        {"Panel_jrv_stadium", {"挑战", "开始比赛"}},
        {"Button_sanguo_chuanyu", {"挑战", "开始比赛"}},
        {"", {"Button_East_Background-01", "开始挑战", "开始比赛"}},
        {"Panel_qualifying", {"挑战"}},
        {"Panel_backToBack", {"挑战", "挑战", "开始比赛"}},
        {"Panel_battle_east_west", {"挑战", "开始挑战", "开始比赛"}},
        {"Panel_battle_east_west", {"球员试炼", "Mod_Nei", "挑战", "开始比赛"}},
        {"Panel_drink_factory", {"Mod_Mystical_Equipment", "Background_Icon_03", "抢夺"}},
        {"Panel_drink_factory", {"Mod_Drink", "抢夺饮品", "Button_lingqu_1", "抢夺"}},
    };
    for (const auto& [building, way] : modes) {
        SCOPED_TRACE(building);
        enter();
        building.empty() ? sceneMainMenu::openEastWest() : visit(building);
        pass(1);
        std::string mode;
        for (const std::string_view step : way) {
            mode = stage::runningScene()->name();
            press(step);
            pass(2);
            ASSERT_EQ(alert(), "") << step;
        }
        ASSERT_EQ(stage::runningScene()->name(), "sceneGame");
        leaveMatch();
        EXPECT_EQ(stage::runningScene()->name(), mode);
    }
}

}
