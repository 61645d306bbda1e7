// The home of the user's guild: its card, its members, and the ways to all that they do together. Whoever
// opens it has asked for the guild and its members before.
#pragma once

#include "foundation/screens/basic_layer.h"
#include "foundation/screens/basic_scene.h"

class GuildScene : public BasicScene {
public:
    GuildScene();

    void updateUI(std::string_view event, const Value& data) override;
    bool showAnew() override;

private:
    void wireButtons();
    void show(); // what is known of the guild and its members
    void openSponsorship();

    BasicLayer& layer;
};
