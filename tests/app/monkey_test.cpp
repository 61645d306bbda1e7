// Taps, drags and types on whatever is there, while the server refuses, dawdles and hangs up at random.
// Nothing may be reported, nobody may be stuck on a screen, and what has been left must be freed.
//
// For longer runs: MONKEY_SEED=7 MONKEY_STEPS=100000 build/tests/screens_tests --gtest_filter=Monkey*
#include <cstdlib>
#include <deque>
#include <iostream>
#include <map>
#include <random>

#include "app/support.h"
#include "core/text.h"
#include "engine/edit_box.h"
#include "tutorial/guide_manager.h"

namespace {

int setting(const char* name, int usual)
{
    const char* const given = std::getenv(name);
    return given ? std::atoi(given) : usual;
}

class MonkeyTest : public TownTest {
protected:
    MonkeyTest()
    {
        GuideManager::state() = {.modeSection = GuideManager::mode::finish};
        SceneManager::tranforScene(scene_mode::main);
        pass(1);
        server.user("1")->give(server::id::diamonds, 500'000);
        server.user("1")->give(server::id::gold, 100'000'000);
    }

    int below(int limit) { return std::uniform_int_distribution(0, limit - 1)(chance); }
    bool oneIn(int times) { return below(times) == 0; }

    void find(const Node& node, std::vector<Widget*>& widgets) const
    {
        for (const auto& child : node.children()) {
            if (!child->visible() || !child->takesTouches())
                continue;
            auto* const widget = dynamic_cast<Widget*>(child.get());
            const Vec2 middle = child->screenPoint({child->size().width / 2, child->size().height / 2});
            if (widget && widget->touchable() && middle.x > 0 && middle.x < 960 && middle.y > 0
                && middle.y < 640)
                widgets.push_back(widget);
            find(*child, widgets);
        }
    }

    static std::string pathOf(const Node& node)
    {
        return (node.parent() ? pathOf(*node.parent()) + "/" : "") + node.name();
    }

    // What lies on top is drawn last, and mostly covers the rest. What has been tapped often is less
    // interesting.
    Widget* choose()
    {
        std::vector<Widget*> widgets;
        find(*stage::runningScene(), widgets);
        if (widgets.empty())
            return nullptr;
        Widget* best = nullptr;
        int fewest = 0;
        for (int attempt = 0; attempt < 4; ++attempt) {
            const int last = int(widgets.size());
            const int from = oneIn(2) ? std::max(0, last - 12) : 0;
            Widget* const widget = widgets[std::size_t(from + below(last - from))];
            const int taps = tapped[pathOf(*widget)];
            if (!best || taps < fewest) {
                best = widget;
                fewest = taps;
            }
        }
        return best;
    }

    void remember(const std::string& deed)
    {
        trail.push_back(stage::runningScene()->name() + ": " + deed);
        if (trail.size() > 12)
            trail.pop_front();
    }

    void makeTrouble()
    {
        constexpr int refusals[]{1201, 1202, 1212, 2011};
        switch (below(4)) {
        case 0:
            return server.next({.fail = refusals[below(4)]});
        case 1:
            return server.next({.delay = 0.02 * below(5)});
        case 2:
            return server.next({.split = true});
        default:
            if (oneIn(5))
                server.next({.cut = true});
        }
    }

    void act()
    {
        if (oneIn(25))
            makeTrouble();
        const Vec2 anywhere{double(below(960)), double(below(640))};
        if (oneIn(12)) {
            remember("drag");
            drag(anywhere, {double(below(960)), double(below(640))});
        } else if (oneIn(30)) {
            remember("type");
            constexpr std::string_view texts[]{"12", "球王", "", "-1", "nan", "[ff0000]a[-]", "999999999999"};
            stage::typeText(texts[below(7)]);
        } else if (Widget* const widget = oneIn(10) ? nullptr : choose()) {
            const std::string path = pathOf(*widget);
            ++tapped[path];
            remember("tap " + path);
            tapOn(*widget);
        } else {
            remember("tap anywhere");
            stage::tap(anywhere);
        }
        pass(oneIn(6) ? 1.2 : 0.2);
    }

    std::string told() const
    {
        std::string told;
        for (const std::string& deed : trail)
            told += "\n  " + deed;
        return told;
    }

    std::mt19937 chance{unsigned(setting("MONKEY_SEED", 1))};
    std::map<std::string, int> tapped;
    std::deque<std::string> trail;
};

TEST_F(MonkeyTest, NothingBreaksWhateverTheUserDoes)
{
    const int steps = setting("MONKEY_STEPS", 700);
    constexpr int patience = 400; // steps on one screen
    std::string screen;
    int since = 0, visits = 0;
    std::map<std::string, int> seen;
    for (int step = 1; step <= steps; ++step) {
        act();
        if (!errors.empty()) {
            ADD_FAILURE() << "step " << step << ": " << errors.front() << told();
            errors.clear();
            if (++visits > 20)
                break;
        }
        const std::string now = stage::runningScene()->name();
        if (now != screen) {
            screen = now;
            since = step;
            ++seen[now];
        }
        if (now == "LoginScene" && step - since > 5) {
            SceneManager::tranforScene(scene_mode::login, {}, {}, true);
            pass(0.5);
            logIn();
            GuideManager::state() = {.modeSection = GuideManager::mode::finish};
        }
        if (step - since > patience) {
            look("stuck-" + std::to_string(step));
            if (now != "MainScene")
                std::cout << "long on " << now << " at step " << step << told() << "\n";
            SceneManager::tranforScene(scene_mode::main);
            pass(1);
            since = step;
        }
    }
    if (std::getenv("MONKEY_STEPS"))
        for (const auto& [name, count] : seen)
            std::cout << name << " " << count << "\n";
}

}
