// The small things that all screens use.
#include "foundation/screens/mylib.h"

#include <cmath>

#include "engine/layouts/layout.h"
#include "engine/sprites/canvas.h"
#include "engine/widgets/button.h"
#include "foundation/data/global_data.h"
#include "foundation/device/native.h"
#include "foundation/device/shader.h"
#include "foundation/effects/effect.h"
#include "foundation/popups/offers.h"
#include "foundation/support.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct MylibTest : GameTest {
    void TearDown() override
    {
        // StandardButtonsGlowOnce marks the tables as loaded. The state outlives a fixture, so it
        // is cleared here, or a later test would no longer start from unloaded tables.
        global_data::state = {};
        GameTest::TearDown();
    }
};

}

TEST(MylibTextTest, SplitsWithoutEmptyParts)
{
    EXPECT_THAT(mylib::split(",a,,b,", ","), ElementsAre("a", "b"));
    // Each character of the second argument separates by itself; ",;" is not one two-character
    // separator.
    EXPECT_THAT(mylib::split("a;b,c", ",;"), ElementsAre("a", "b", "c"));
    EXPECT_THAT(mylib::split("", ","), IsEmpty());
    EXPECT_EQ(mylib::lastComponent("user.UserInfoRes"), "UserInfoRes");
    EXPECT_EQ(mylib::firstComponent("user.UserInfoRes"), "user");
}

TEST(MylibTextTest, FindsTheFirstOfEqualItems)
{
    const Value list = Value::list({3, "a", 3});
    // Positions count from 1, as in list.at(), and -1 stands for an item that isn't there.
    EXPECT_EQ(mylib::index(list, 3), 1);
    EXPECT_EQ(mylib::index(list, "a"), 2);
    EXPECT_EQ(mylib::index(list, 4), -1);
}

TEST(MylibTextTest, SortsIntoANewList)
{
    const Value list = Value::list({"bb", "a", "cc", "d"});
    const auto shorter = [](const Value& a, const Value& b) { return a.text().size() < b.text().size(); };
    // Items of equal length keep their order: "a" stays before "d", and "bb" before "cc".
    EXPECT_EQ(mylib::sorted(list, shorter), Value::list({"a", "d", "bb", "cc"}));
    EXPECT_EQ(list.at(1), "bb");
}

TEST(MylibTextTest, WritesForDigitStripsAndIds)
{
    // A character becomes the one that lies as far behind '0' as its place in the strip. The colon
    // has place 12 and '0' + 12 is '<'. The space is not in the strip and drops out.
    EXPECT_EQ(mylib::convertNormalString2AtlasText("0123456789TH:SNRD", "12 :30"), "12<30");
    // The length is given because the text holds zero bytes and would otherwise end at the first
    // one. The highest byte comes first.
    EXPECT_EQ(mylib::showInt64(std::string_view("\0\0\0\0\0\1\xe2\x40", 8)), "000000000001e240");
}

TEST(MylibTimeTest, CountsDaysInTheServersZone)
{
    const auto at = [](int day, int hour, int minute) {
        return double(clocks::seconds({2024, 3, day, hour, minute, 0}, clocks::Zone::server));
    };
    EXPECT_FALSE(mylib::isSameDay(at(5, 23, 59), at(6, 0, 1)));
    // Both times are on 5 March in the server's zone, though the date in UTC changes at 8:00
    // there. Days counted in UTC would tell them apart.
    EXPECT_TRUE(mylib::isSameDay(at(5, 7, 59), at(5, 8, 1))) << "midnight in UTC lies between them";
    clocks::hold(at(5, 23, 59));
    // The argument is added to the held time in seconds, so 86400 gives the same minute of the
    // next day.
    EXPECT_EQ(mylib::getServerTime(86400), (clocks::Date{2024, 3, 6, 23, 59, 0}));
    clocks::release();
}

TEST(MylibGeometryTest, MeasuresDistancesFromAWay)
{
    const Vec2 a{0, 0}, b{10, 0};
    // The columns are the distances to the endless line, to the stretch from a to b, and to that
    // stretch only where the point lies beside it. {-3, 4} is 4 from the line, but 5 from the end
    // a (3, 4, 5). {10, 2} is level with the end b, which no longer counts as beside.
    const struct {
        Vec2 point;
        double line, way, beside;
    } cases[]{
        {{5, 3}, 3, 3, 3},
        {{-3, 4}, 4, 5, mylib::noDistance},
        {{13, 4}, 4, 5, mylib::noDistance},
        {{10, 2}, 2, 2, mylib::noDistance},
    };
    for (const auto& [point, line, way, beside] : cases) {
        EXPECT_EQ(mylib::distPoint2DLine(point, a, b), line);
        EXPECT_EQ(mylib::distPoint2Line(point, a, b), way);
        EXPECT_EQ(mylib::distPoint2LinePenatrate(point, a, b), beside);
    }
    // Where both ends are the same point there is no direction to measure against, and all three
    // give noDistance instead of dividing by zero.
    EXPECT_EQ(mylib::distPoint2DLine({1, 1}, a, a), mylib::noDistance);
    EXPECT_EQ(mylib::distPoint2Line({1, 1}, a, a), mylib::noDistance);
    EXPECT_EQ(mylib::distPoint2LinePenatrate({1, 1}, a, a), mylib::noDistance);
}

TEST_F(MylibTest, ThePlayerReadsOneSentenceForAllErrorsAndTheLogTheRest)
{
    // Reads the alert text from each child of the scene, so nothing but alerts may be added to the
    // scene in this test.
    const auto alerts = [this] {
        std::vector<std::string> texts;
        for (const auto& alert : scene->children())
            texts.push_back(alert->get<Widget>("Mention_Text").text());
        return texts;
    };
    mylib::install();
    // A record marked as quiet brings no alert. The list at the end shows that it isn't counted
    // among the errors either.
    G_TRACKBACK(Value{{"quiet", true}});
    frames(2);
    EXPECT_THAT(alerts(), IsEmpty());

    // This one fails in every frame and the timer once, yet the player gets a single alert with a
    // general sentence. The details go to the log.
    scene->everyFrame([] { throw std::runtime_error("no token=7"); });
    scene->after(0.5, [] { throw std::runtime_error("no Label_1"); });
    pass(1);
    EXPECT_THAT(alerts(), ElementsAre("游戏出了点问题，\n请稍后再试。"));
    EXPECT_THAT(log, testing::IsSupersetOf({"error: update: no token=7", "error: timer: no Label_1"}));
    scene->removeChildren();
    pass(1);
    EXPECT_THAT(alerts(), IsEmpty()) << "it still comes in every frame";

    // The error would bring the general sentence, but a message of its own follows before the next
    // frame and is the only one shown.
    G_TRACKBACK("save.bin");
    mylib::showAlert("设置文件已损坏");
    pass(0.5);
    EXPECT_THAT(alerts(), ElementsAre("设置文件已损坏")) << "it says more";
    // The update failed in many frames and is listed once. Taking the errors out also leaves the
    // fixture's list empty.
    EXPECT_THAT(std::exchange(errors, {}),
        testing::UnorderedElementsAre("update: no token=7", "timer: no Label_1", "save.bin"));
}

TEST_F(MylibTest, CallsLaterOnceWhoeverHasGone)
{
    int calls = 0;
    mylib::callLater([&] { ++calls; }, 0.3, "test");
    // The new scene covers the one that was running when the call was ordered, so a timer bound to
    // that scene would stand still. One second is over three times the delay, so a repeating call
    // would show.
    SceneManager::pushScene(std::make_shared<Scene>());
    pass(1);
    EXPECT_EQ(calls, 1);
}

TEST_F(MylibTest, RoundsNumbersUp)
{
    TextLabel label("");
    mylib::updateNumericalLabel(label, 2.1);
    EXPECT_EQ(label.text(), "3");
    // Rounding -0.5 up gives a negative zero, which must be written without its sign.
    mylib::updateNumericalLabel(label, -0.5);
    EXPECT_EQ(label.text(), "0");
}

TEST_F(MylibTest, FitsLayoutsOfBothSizes)
{
    Widget root;
    root.setLayoutSize({2048, 1536});
    mylib::autoScaleWidget4DifferentResolution(root);
    EXPECT_EQ(root.scaleX(), 0.4);
    EXPECT_EQ(root.position(), (Vec2{480, 320}));
    root.setLayoutSize({960, 640});
    mylib::autoScaleWidget4DifferentResolution(root);
    EXPECT_EQ(root.scaleX(), 1);

    mylib::alignWidget2RightTop({400, 300}, root);
    // The place is half of the given size plus half of the root's: 400 / 2 + 960 / 2 and 300 / 2 +
    // 640 / 2.
    EXPECT_EQ(root.position(), (Vec2{200 + 480, 150 + 320}));
}

TEST_F(MylibTest, StandardButtonsGlowOnce)
{
    Widget root;
    auto& panel = root.make<Panel>(Size{300, 200});
    const auto button = [&](Size size, bool touchable) -> Button& {
        auto& made = panel.make<Button>();
        made.setSize(size);
        made.setTouchable(touchable);
        return made;
    };
    // A button glows if it is exactly 146 by 48 and can be touched. The other two each miss one of
    // these conditions, the last by a single pixel.
    const Button& usual = button({146, 48}, true);
    const Button& locked = button({146, 48}, false);
    const Button& other = button({147, 48}, true);

    mylib::setUI2Center(root);
    EXPECT_THAT(usual.children(), IsEmpty()) << "before the tables are loaded";
    global_data::state.loaded = true;
    mylib::setUI2Center(root);
    // The second call finds the glow of the first and adds no other, so a screen may be centred
    // repeatedly.
    mylib::setUI2Center(root);
    ASSERT_EQ(usual.children().size(), 1u);
    // The middle of the button: half of 146 by 48.
    EXPECT_EQ(usual.children()[0]->position(), (Vec2{73, 24}));
    EXPECT_EQ(dynamic_cast<const Effect&>(*usual.children()[0]).skeleton.clip(), "putong1");
    EXPECT_THAT(locked.children(), IsEmpty());
    EXPECT_THAT(other.children(), IsEmpty());
}

TEST_F(MylibTest, CoversAWidgetAtItsPlace)
{
    Widget root;
    Widget* siblings[]{&root.make<Widget>(), &root.make<Widget>(), &root.make<Widget>()};
    siblings[1]->setPosition(30, 40);
    siblings[1]->setAnchor({1, 0});
    const auto cover = std::make_shared<Node>();
    // Without a cover the widget has to stay visible, or its place would be empty.
    mylib::coverWidgetWith(*siblings[1], nullptr);
    EXPECT_TRUE(siblings[1]->visible());
    mylib::coverWidgetWith(*siblings[1], cover);
    EXPECT_FALSE(siblings[1]->visible());
    // The siblings are numbered in steps of ten by their order. The cover takes 20, the number of
    // the widget it hides, and so lies between the same neighbours.
    EXPECT_EQ(siblings[0]->z(), 10);
    EXPECT_EQ(siblings[2]->z(), 30);
    EXPECT_EQ(cover->z(), 20);
    EXPECT_EQ(cover->position(), (Vec2{30, 40}));
    EXPECT_EQ(cover->anchor(), (Vec2{1, 0}));
}

TEST_F(MylibTest, LooksOfTreesLeaveTextsAlone)
{
    cShader::registerShader();
    Button button;
    button.setText("锁");
    mylib::recursiveSetWidgetShader(button, cShader::gray);
    EXPECT_EQ(button.program(), programs::get("shader_gray"));
    // The caption is a node inside the button, and the walk through the tree passes it over.
    EXPECT_FALSE(button.caption().program());
}

TEST_F(MylibTest, SlidersFollowLists)
{
    Slider slider;
    ScrollView view({100, 200});
    mylib::updateSliderManually(slider, view);
    EXPECT_EQ(slider.percent(), 0) << "nothing to scroll";
    view.setInnerSize({100, 500});
    // The inner part is 300 higher than the view, so y runs from -300 at the top to 0 at the
    // bottom. At -200 a third of the way is done, and 33.3 is cut to 33.
    const std::pair<double, double> cases[]{{-300, 0}, {-200, 33}, {0, 100}};
    for (const auto& [y, percent] : cases) {
        view.setInnerPosition({0, y});
        mylib::updateSliderManually(slider, view);
        EXPECT_EQ(slider.percent(), percent) << y;
    }
}

TEST_F(MylibTest, ShrinksOnNarrowScreens)
{
    // The fixture has already opened a stage, which must be closed before one of another shape is
    // opened. 1024 / 768 is 1.333, and against the 1.5 of 960 by 640 that leaves a scale of 0.889.
    stage::close();
    stage::open({.width = 1024, .height = 768, .headless = true});
    Node node;
    mylib::keepAspectRatio(node);
    EXPECT_NEAR(node.scaleX(), 0.889, 0.001);
    EXPECT_NEAR(node.scaleY(), 0.889, 0.001);
}

TEST_F(MylibTest, DebugBuildsTellOfPicturesLoadedTwice)
{
    // Holding the pointers keeps the pictures in use until the check has looked at them.
    std::vector<TexturePtr> loaded;
    for (const auto* file :
        {"tmp/menu/coin.png", "tmp/match/coin.png", "tmp/menu/1/star.png", "tmp/star.png"}) {
        Canvas(4, 4).save(file);
        loaded.push_back(textures::load(files::writableFolder() + file));
        ASSERT_TRUE(loaded.back());
    }
    log.clear();
    mylib::checkCachedTexture();
    EXPECT_THAT(log, IsEmpty());
    bridge::settings().debugVersion = true;
    mylib::checkCachedTexture();
    // Two folders hold a coin.png, and the check goes by the bare file name. star.png is loaded
    // from two folders as well, one of them named "1", and is not told of.
    EXPECT_THAT(log, testing::Contains("texture leak:coin.png"));
    EXPECT_THAT(log, testing::Not(testing::Contains("texture leak:star.png")));
}

TEST_F(MylibTest, TheGameEndsThroughTheBridge)
{
    native::install();
    EXPECT_FALSE(cTools::runningIsTransition());
    // The fade is still running after two frames, which is what makes the transition visible here.
    stage::replace(std::make_shared<Scene>(), stage::usualFade);
    frames(2);
    EXPECT_TRUE(cTools::runningIsTransition());
    bridge::call("AppController", "exitGame", Value::record());
    EXPECT_TRUE(stage::closing());
}
