// The game in its town, as a newcomer has it before him: the tutorial is on, and stands at its beginning.
#pragma once

#include "app/support.h"
#include "engine/widgets/button.h"
#include "foundation/data/global_data.h"
#include "tutorial/guide_manager.h"

class TutorialTest : public TownTest {
protected:
    TutorialTest()
    {
        GuideManager::state() = {};
        server.requests();
    }

    // A button of the running scene that counts its taps.
    Button& addButton(Rect place, int& taps)
    {
        auto& button = stage::runningScene()->make<Button>();
        button.setSize(place.size);
        button.setPosition(place.centre());
        button.onTap([&taps] { ++taps; });
        return button;
    }

    // What the server was told of the tutorial.
    std::vector<int> saved()
    {
        std::vector<int> ids;
        for (const GameServer::Request& request : server.requests())
            if (request.name == "guide.UserGuideUpdateReq")
                ids.push_back(request.fields["user_guide"].integer());
        return ids;
    }
};
