#include "guild/guild_managerment_layer.h"

#include <functional>
#include <string_view>

#include "foundation/controls.h"
#include "foundation/game_texts.h"
#include "foundation/kept.h"
#include "foundation/mylib.h"
#include "foundation/scene_manager.h"
#include "guild/guild.h"
#include "guild/guild_scene.h"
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
    mylib::showAlert(
        Global_Config::gameText("GUILD_DISMISS_CONFIRM"), [] {}, dissolve);
}

}

GuildManagermentLayer::GuildManagermentLayer()
    : BasicLayer("JRV_Union_Manage.json")
{
    const auto offer = [this](std::string_view button, bool available, std::function<void()> action) {
        get<Widget>(button).onTap(std::move(action));
        setAvailable(get<Widget>(button), available);
    };
    const auto home = GuildScene::shown();
    const bool isPresident
        = home && home->userMember()["position"].integer() == guildMemberLayer::ROLE_PRESIDENT;
    get<Widget>("Button_Close").onTap([this] { removeSelf(); });
    offer("Button_01", true, showApplicants);
    offer("Button_02", true, [] { SceneManager::openLayer("guildMemberLayer"); });
    offer("Button_03", isPresident, [] { openEditor("guild_notice_layer"); });
    offer("Button_04", isPresident, [] { openEditor("guild_set_layer"); });
    offer("Button_05", guild::members().size() == 1, confirmDissolving);
}
