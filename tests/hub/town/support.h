// The town as a user has it who has left the tutorial behind him.
#pragma once

#include <string>
#include <vector>

#include "app/support.h"
#include "foundation/screens/alert_layer.h"
#include "server/edition.h"
#include "tutorial/guide_manager.h"

class InTownTest : public TownTest {
protected:
    InTownTest()
    {
        GuideManager::state() = {.modeSection = GuideManager::mode::finish};
        enter();
    }

    // From any other screen.
    void enter()
    {
        SceneManager::tranforScene(scene_mode::main);
        pass(1);
        server.requests();
    }

    std::vector<std::string> asked()
    {
        std::vector<std::string> names;
        for (const GameServer::Request& request : server.requests())
            names.push_back(request.name);
        return names;
    }

    // Drags the map by so much.
    static void swipe(double way)
    {
        drag({480, 40}, {480 + way, 40});
        pass(0.1);
    }

    // What stands on the land is first brought to the middle of the screen.
    void visit(std::string_view place)
    {
        const auto middle = [&] { return widget(place).screenPoint({90, 80}).x; };
        const bool isOnLand = widget(place).parent()->name() == "Panel_scroll_menu";
        for (int n = 0; n < 4 && isOnLand && std::abs(middle() - 480) > 200; ++n)
            swipe(std::clamp(480 - middle(), -400.0, 400.0));
        tapOn(place);
        pass(0.3);
    }

    static Widget& widget(std::string_view name) { return stage::runningScene()->get<Widget>(name); }
    static bool isShown(std::string_view name) { return widget(name).visible(); }

    // What the alert says that is open; closes it.
    static std::string alert()
    {
        if (!cAlertLayer::isOpen())
            return "";
        pass(0.5); // it pops in
        const std::string words = text("Mention_Text");
        tapOn("Button_Sure");
        pass(0.1);
        return words;
    }
};
