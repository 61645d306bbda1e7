/*
 * Sends the chosen terms and, once the server has agreed, copies them into the kept brief, tells
 * the other screens and closes.
 */
#include "guild/guild_editor.h"

#include <algorithm>
#include <string_view>

#include "foundation/scenes/scene_manager.h"
#include "guild/guild.h"

namespace {

std::string_view recordNameOf(std::string_view term)
{
    // The request and the kept record use different names for this one term.
    return term == "min_lv" ? "need_lv" : term;
}

}

void GuildEditor::save(const Value& terms)
{
    const Value brief = guild::brief();
    // Copied before the guild's id is added, so sent holds just what the user chose. It is set
    // before sending because showAnew compares it with the record when no answer came.
    sent = terms.copy();
    terms.set("association_id", brief["association_id"]);
    if (!SceneManager::sendMessage("association.SetAssociationReq", terms))
        return;
    for (const auto& [term, value] : sent.fields())
        brief.set(recordNameOf(term), value);
    SceneManager::notifyUpdateUI(guild::changed);
    removeSelf();
}

// The answer may have been lost.
bool GuildEditor::showAnew()
{
    const Value brief = guild::brief();
    // With nothing sent the loop has nothing to compare, and an untouched popup would count as
    // saved and close.
    bool isSaved = !sent.empty();
    for (const auto& [term, value] : sent.fields())
        isSaved &= brief[recordNameOf(term)] == value;
    if (isSaved)
        removeSelf();
    return true;
}
