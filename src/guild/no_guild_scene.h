// For users without a guild: pages on which they join one, found one or look one up. Whoever opens the scene
// has asked for the guilds that can be joined.
#pragma once

#include <array>
#include <string_view>

#include "foundation/screens/basic_layer.h"
#include "foundation/screens/basic_scene.h"
#include "foundation/screens/controls.h"
#include "guild/create_page.h"

class NoGuildScene : public BasicScene {
public:
    NoGuildScene();

    bool showAnew() override; // with what he has typed and chosen

private:
    Widget& addPage(std::string_view layout);
    void prepareJoining();
    void prepareSearch();
    void search();
    void showGuilds(const Widget& page); // that the server has told for it

    BasicLayer& layer;
    Widget &guildJoin, &guildCreate, &guildFind;
    const Widget* asked = &guildJoin; // the page for which guilds were asked for last
    const double guildBefore;         // of the user; 0 for those who come here from the town
    CreatePage founding;
    EditBox& number;
    Tabs tabs;
};
