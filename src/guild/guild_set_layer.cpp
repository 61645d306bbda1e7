/*
 * Joins a field for the name with the choices of GuildTerms and hands both to the editor's save()
 * as one record.
 */
#include "guild/guild_set_layer.h"

#include <optional>
#include <string>

#include "guild/guild.h"

GuildSetLayer::GuildSetLayer()
    : GuildEditor("JRV_Union_Set.json")
    , name(guild::addInput(get<Widget>("Slice9_Data_Background_01"), "label", guild::brief()["name"].text()))
    , terms(*this, guild::brief())
{
    name.setText(guild::brief()["name"].text());
    get<Widget>("Button_Close").onTap([this] { removeSelf(); });
    get<Widget>("Button_03").onTap([this] { confirm(); });
}

void GuildSetLayer::confirm()
{
    // A name that nameIn() doesn't accept ends the matter here: nothing is saved, and the popup
    // stays open with all that was chosen.
    const std::optional<std::string> newName = guild::nameIn(name);
    if (!newName)
        return;
    const Value chosen = terms.chosen();
    chosen.set("name", *newName);
    save(chosen);
}
