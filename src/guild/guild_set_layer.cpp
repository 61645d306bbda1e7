#include "guild/guild_set_layer.h"

#include <optional>
#include <string>

#include "foundation/scene_manager.h"
#include "guild/guild.h"
#include "guild/guild_scene.h"

GuildSetLayer::GuildSetLayer()
    : BasicLayer("JRV_Union_Set.json")
    , name(guild::addInput(get<Widget>("Slice9_Data_Background_01"), "label", guild::brief()["name"].text()))
    , terms(*this, guild::brief())
{
    name.setText(guild::brief()["name"].text());
    get<Widget>("Button_Close").onTap([this] { removeSelf(); });
    get<Widget>("Button_03").onTap([this] { save(); });
}

void GuildSetLayer::save()
{
    const std::optional<std::string> newName = guild::nameIn(name);
    if (!newName)
        return;
    const Value changes = terms.chosen();
    changes.set("association_id", guild::brief()["association_id"]);
    changes.set("name", *newName);
    if (!SceneManager::sendMessage("association.SetAssociationReq", changes))
        return;
    guild::brief().set("name", *newName); // for the sponsorship screen
    if (const auto home = GuildScene::shown()) {
        home->showName(*newName);
        home->showSign(changes["logo_id"], changes["background_id"]);
    }
    removeSelf();
}
