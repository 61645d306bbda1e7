// For users without a guild: pages on which they join one, found one or look one up. Whoever opens the scene
// has asked for the guilds that can be joined.
#pragma once

#include <array>
#include <string_view>

#include "foundation/basic_layer.h"
#include "foundation/basic_scene.h"
#include "foundation/controls.h"
#include "guild/create_page.h"

class NoGuildScene : public BasicScene {
public:
    NoGuildScene();

private:
    Widget& addPage(std::string_view layout);
    void prepareJoining();
    void prepareSearch();
    void search();

    BasicLayer& layer;
    Widget &guildJoin, &guildCreate, &guildFind;
    CreatePage founding;
    EditBox& number;
    Tabs tabs;
};
