// The user's drink factory, on the server and on the screen.
#pragma once

#include "app/support.h"
#include "core/clock.h"
#include "engine/widgets/scroll_view.h"
#include "protocol/mode_entries.h"
#include "tutorial/guide_manager.h"

// Base of the tests that need the drink factory. It reaches the server's record and the nodes on
// the screen side by side, so a test can change the one and read the other.
class FactoryTest : public TownTest {
protected:
    FactoryTest()
    {
        // A tutorial still running would lay its guide over the screens under test.
        GuideManager::guideFinish();
        user().today().set("robbed", true);
    }

    server::User user() { return *server.user("1"); }
    Value factory() { return user()["healthcenter"]["factory"]; }
    double now() { return double(server.world()->clock.now()); }
    void setMachines(int count, int level = 1)
    {
        // The whole list is replaced: setMachines(3, 2) leaves exactly three machines of level 2,
        // and a count of 0 leaves none.
        const Value machines = Value::list();
        while (int(machines.size()) < count)
            machines.push({{"level", level}});
        factory().set("machine_vec", machines);
    }
    static void open()
    {
        sceneMainMenu::openDrinkFactory();
        pass(0.5);
    }
    void openRobbing()
    {
        open();
        tapOn("Player_Power_Up/Button_lingqu_1");
        pass(0.1);
    }

    // Real time passes, as while the device sleeps: the screen hears of it once.
    void sleep(int seconds)
    {
        // Both clocks move by the same amount, or the device and the server would disagree about
        // the time left.
        server.world()->clock.advance(seconds);
        clocks::advance(seconds);
        SceneManager::updateTime();
    }

    static Node& scene() { return *stage::runningScene(); }
    static Widget& widget(const std::string& name) { return scene().get<Widget>(name); }
    static bool isShown(const std::string& name)
    {
        // A node counts as shown only if all its parents are visible too.
        for (const Node* node = &widget(name); node; node = node->parent())
            if (!node->visible())
                return false;
        return true;
    }
    static std::string on(std::string_view screen, const std::string& name)
    {
        return text(std::string(screen) + "/" + name);
    }
    static std::vector<std::shared_ptr<Node>> places()
    {
        return scene().get<ScrollView>("ScrollView_node").children();
    }
    static bool isAvailable(const std::string& name)
    {
        // A button with a program set counts as unavailable even if it still takes touches.
        return widget(name).touchable() && !widget(name).program();
    }
    static std::string alertText()
    {
        std::string words;
        for (const auto& part : widget("Mention_Text").parent()->children())
            if (!dynamic_cast<const Widget*>(part.get())) // the coloured runs
                for (const auto& run : part->children())
                    words += dynamic_cast<Widget&>(*run).text();
        // Line breaks come from the layout of the alert, so they are taken out before the words
        // are compared.
        std::erase(words, '\n');
        return words;
    }
    std::size_t asked(std::string_view request)
    {
        // This empties the list of requests: a second call counts only what was asked since the
        // first.
        const auto requests = server.requests();
        return std::size_t(std::ranges::count(requests, request, [](const auto& each) { return each.name; }));
    }
};
