// The home of the user's guild: its card, its members, and the ways to all that they do together. Whoever
// opens it has asked for the guild and its members before.
#pragma once

#include <memory>
#include <string>

#include "engine/image.h"
#include "foundation/basic_layer.h"
#include "foundation/basic_scene.h"

class GuildScene : public BasicScene {
public:
    GuildScene();

    static std::shared_ptr<GuildScene> shown(); // none when another scene runs

    // --- for popups that change what it shows
    void createPlayerList(); // from the kept replies, with the number of members and what the user may do
    const Value& userMember() const { return own; } // his record among the members, with his role
    void showName(const std::string& name);
    void showManifesto(const std::string& manifesto);
    void showSign(const Value& logo, const Value& colour);

private:
    void wireButtons();
    void openSponsorship();

    BasicLayer& layer;
    Value own;
};
