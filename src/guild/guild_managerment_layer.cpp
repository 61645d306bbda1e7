/*
 * Opens the popups for leading a guild and decides which buttons the user may press. Editors and
 * applications open after a successful request, so they start from fresh data. The rights are read
 * from the kept member list at the start and again in showAnew, which updateUI also calls when
 * another screen reports a change.
 */
#include "guild/guild_managerment_layer.h"

#include <string_view>

#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/controls.h"
#include "foundation/screens/mylib.h"
#include "foundation/user/game_texts.h"
#include "foundation/user/kept.h"
#include "guild/guild.h"
#include "protocol/actions/guild.h"

namespace {

Value guildId()
{
    return kept::userInfo()["guild_id"];
}

// They show what the server says now.
void openEditor(std::string_view popup)
{
    if (Actions::GuildInfoReq(guildId()))
        SceneManager::openLayer(popup);
}

void showApplicants()
{
    if (Actions::GuildApplyInfoReq(guildId()))
        SceneManager::openLayer("guildApplyLayer");
}

void dissolve()
{
    if (Actions::GuildDismissReq(guildId()))
        SceneManager::tranforScene(scene_mode::main);
}

void confirmDissolving()
{
    // Of the two actions the first does nothing, so dissolving needs the user's second choice.
    mylib::showAlert(
        Global_Config::gameText("GUILD_DISMISS_CONFIRM"), [] {}, dissolve);
}

}

GuildManagermentLayer::GuildManagermentLayer()
    : BasicLayer("JRV_Union_Manage.json")
{
    get<Widget>("Button_Close").onTap([this] { removeSelf(); });
    get<Widget>("Button_01").onTap(showApplicants);
    get<Widget>("Button_02").onTap([] { SceneManager::openLayer("guildMemberLayer"); });
    get<Widget>("Button_03").onTap([] { openEditor("guild_notice_layer"); });
    get<Widget>("Button_04").onTap([] { openEditor("guild_set_layer"); });
    get<Widget>("Button_05").onTap(confirmDissolving);
    showRights();
}

void GuildManagermentLayer::showRights()
{
    // The role is read anew each time, since the president may have handed over his office while
    // the menu was open.
    const bool isPresident = guild::self()["position"].integer() == guildMemberLayer::ROLE_PRESIDENT;
    for (const std::string_view editor : {"Button_03", "Button_04"})
        setAvailable(get<Widget>(editor), isPresident);
    // This depends on the number of members alone: the guild can be dissolved when one is left.
    setAvailable(get<Widget>("Button_05"), guild::members().size() == 1);
}

void GuildManagermentLayer::updateUI(std::string_view event, const Value&)
{
    // Goes through showAnew rather than showRights, because a change may take the user's office.
    // When he makes somebody else president, his own position becomes 1, below the officer's 2,
    // and the menu closes.
    if (event == guild::changed)
        showAnew();
}

// Who has handed over his office, or dissolved his guild, has nothing to lead any more.
bool GuildManagermentLayer::showAnew()
{
    if (guild::self()["position"].integer() < guildMemberLayer::ROLE_OFFICER)
        removeSelf();
    else
        showRights();
    return true;
}
