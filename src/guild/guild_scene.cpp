#include "guild/guild_scene.h"

#include "core/text.h"
#include "foundation/controls.h"
#include "foundation/scene_manager.h"
#include "foundation/ui_property.h"
#include "guild/guild.h"
#include "protocol/actions/guild.h"
#include "protocol/actions/user.h"
#include "protocol/mode_entries.h"

namespace {

void fillRow(Widget& row, const Value& member)
{
    guild::showMemberName(row.get<TextLabel>("Player_Name"), member);
    row.get<Widget>("Player_Act_Num").setText(member["active_contibute"].text("0"));
    row.get<Widget>("Player_Grade_01").setText(guild::roleName(member));
    row.get<Widget>("Player_Level").setText(text::format("Lv.%d", {member["player_lv"].number()}));
    row.get<Widget>("Image_9").setVisible(false);
    row.get<Widget>("Button").setVisible(false);
}

// Each opens a popup when the server has told what it shows.
void openWhen(bool answered, std::string_view popup, const Value& argument = {})
{
    if (answered)
        SceneManager::openLayer(popup, argument);
}

}

GuildScene::GuildScene()
    : BasicScene("sceneGuild")
    , layer(make<BasicLayer>("JRV_Union.json"))
{
    cUIProperty::createUserPropertyOn(layer);
    wireButtons();
    const Value brief = guild::brief();
    showName(guild::nameOf(brief));
    showManifesto(guild::manifestoOf(brief));
    showSign(brief["logo_id"], brief["background_id"]);
    layer.get<Widget>("Union_ID_Num").setText(brief["association_id"].text());
    guild::showFigures(layer, brief);
    createPlayerList();
}

std::shared_ptr<GuildScene> GuildScene::shown()
{
    return std::dynamic_pointer_cast<GuildScene>(SceneManager::getCurScene());
}

void GuildScene::wireButtons()
{
    const auto on = [this](std::string_view button, std::function<void()> action) {
        layer.get<Widget>(button).onTap(std::move(action));
    };
    const Value id = guild::brief()["association_id"];
    on("Button_Close", [] { SceneManager::tranforScene(scene_mode::main); });
    on("Button_01", [id] { openWhen(Actions::GuildLogReq(id), "guildLogLayer"); });
    on("Button_02", [] { openWhen(true, "guild_level_explain_layer"); });
    on("Button_03", [] { openWhen(true, "guildManagermentLayer"); });
    on("Button_04", [this] { openSponsorship(); });
    on("Button_05",
        [] { sceneShop::tryEnterShop(Actions::CURRENCY_ID::guild, sceneShop::SHOP_TYPE::guild); });
    on("Button_11", [id] { openWhen(Actions::GetLeaveMessageListReq(id), "guild_message_layer", id); });
}

void GuildScene::showName(const std::string& name)
{
    layer.get<Widget>("Union_Name").setText(name);
}

// An empty one keeps its line.
void GuildScene::showManifesto(const std::string& manifesto)
{
    layer.get<Widget>("Union_Text").setText(manifesto.empty() ? " " : manifesto);
}

void GuildScene::showSign(const Value& logo, const Value& colour)
{
    const auto& sign = layer.get<Widget>("Icon_Bal_Society_Default_Background_0");
    guild::showSign(sign, logo, colour);
}

void GuildScene::createPlayerList()
{
    layer.get<Widget>("Union_Member_Num").setText(guild::headCount(guild::brief()));
    guild::sortMembers();
    own = {};
    for (const Value& member : guild::members())
        if (guild::isUser(member))
            own = member;
    guild::showRows(
        layer.get<ScrollView>("ScrollView"), "JRV_Union_ScrollView.json", guild::members(), fillRow);
    setAvailable(layer.get<Widget>("Button_03"), own["position"].integer() >= guildMemberLayer::ROLE_OFFICER);
}

// It covers the whole screen, and writes what has changed into the guild's record. What a member has given
// counts in the list, too.
void GuildScene::openSponsorship()
{
    const Value brief = guild::brief();
    if (!Actions::GetSponsorTimesReq(brief["association_id"]))
        return;
    const auto closed = [this](const Value& tier) {
        layer.setVisible(true);
        guild::showFigures(layer, guild::brief());
        if (tier.number() > 0 && Actions::GuildPlayerInfoReq(guild::brief()["association_id"]))
            createPlayerList();
    };
    if (SceneManager::openLayer("guild_sponsor_layer", brief, closed, heights::belowCurrencies))
        layer.setVisible(false);
}
