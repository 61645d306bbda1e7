/*
 * Draws the guild's home from the kept guild data and leads from its buttons to popups, the shop
 * and the town. One method, show(), fills the whole screen, and it runs at the start, when the
 * guild has changed, when the scene is shown anew and after the sponsorship popup. Where a popup
 * needs fresh data, the request is made first and the popup opens only if it succeeded.
 */
#include "guild/guild_scene.h"

#include "core/text.h"
#include "foundation/popups/ui_property.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/controls.h"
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
    // A row of the home offers nothing to do with a member, so these two parts of its layout stay
    // hidden.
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
    show();
}

void GuildScene::updateUI(std::string_view event, const Value&)
{
    if (event == guild::changed)
        show();
}

// Whoever isn't in the guild any more has no home there.
bool GuildScene::showAnew()
{
    // Without a record of the user among the members there is nothing to draw, and the scene is
    // left for the town.
    if (guild::self())
        show();
    else
        SceneManager::tranforScene(scene_mode::main);
    return true;
}

void GuildScene::wireButtons()
{
    const auto on = [this](std::string_view button, std::function<void()> action) {
        layer.get<Widget>(button).onTap(std::move(action));
    };
    // Read once, when the scene is made. The handlers keep this id even if the guild's record is
    // replaced later, whereas openSponsorship() reads it at each tap.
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

// An empty manifesto keeps its line.
void GuildScene::show()
{
    const Value brief = guild::brief();
    const std::string manifesto = guild::manifestoOf(brief);
    layer.get<Widget>("Union_Name").setText(guild::nameOf(brief));
    layer.get<Widget>("Union_Text").setText(manifesto.empty() ? " " : manifesto);
    layer.get<Widget>("Union_ID_Num").setText(brief["association_id"].text());
    guild::showSign(
        layer.get<Widget>("Icon_Bal_Society_Default_Background_0"), brief["logo_id"], brief["background_id"]);
    guild::showFigures(layer, brief);
    guild::showRows(
        layer.get<ScrollView>("ScrollView"), "JRV_Union_ScrollView.json", guild::ranked(), fillRow);
    // Roles are compared by their numbers, so every role from the officer's upwards can use the
    // button. As show() runs again after a change, a new role takes effect without reopening the
    // scene.
    setAvailable(layer.get<Widget>("Button_03"),
        guild::self()["position"].integer() >= guildMemberLayer::ROLE_OFFICER);
}

// It covers the whole screen. What a member has given counts in the list, too.
void GuildScene::openSponsorship()
{
    const Value id = guild::brief()["association_id"];
    if (!Actions::GetSponsorTimesReq(id))
        return;
    // A tier above 0 means that something was given. The members are then asked for again before
    // show(), which would otherwise draw the old contributions.
    const auto closed = [this, id](const Value& tier) {
        layer.setVisible(true);
        if (tier.number() > 0)
            Actions::GuildPlayerInfoReq(id);
        show();
    };
    // The home is hidden only once the popup is really there. Nothing but the popup's closing
    // makes it visible again, so hiding it after a failed opening would leave the screen empty.
    if (SceneManager::openLayer("guild_sponsor_layer", {}, closed, heights::belowCurrencies))
        layer.setVisible(false);
}
