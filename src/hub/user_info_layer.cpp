/*
 * Fills the profile window from the kept user records and wires its buttons. All of it is done
 * once, in the constructor, which also asks the server for achievements if they are unlocked.
 * Nothing here redraws the window later, so the actions that change what it shows, choosing a
 * portrait and quitting the guild, close it. The id passes through shownId both for display and
 * for copying, so the two agree.
 */
#include "hub/user_info_layer.h"

#include <cctype>
#include <string>

#include "core/bridge.h"
#include "core/codecs.h"
#include "core/text.h"
#include "engine/widgets/image.h"
#include "foundation/data/global_data.h"
#include "foundation/data/unlock_ids.h"
#include "foundation/device/game_config.h"
#include "foundation/device/native.h"
#include "foundation/icons/portraits.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/alert_layer.h"
#include "foundation/screens/mylib.h"
#include "foundation/tips/unlocking.h"
#include "foundation/user/game_texts.h"
#include "foundation/user/kept.h"
#include "foundation/user/user_data.h"
#include "hub/game_set_layer.h"
#include "hub/user_portrait_choose.h"
#include "protocol/actions/events.h"
#include "protocol/actions/guild.h"
#include "protocol/actions/team.h"
#include "protocol/hooks.h"

namespace {

using game_config::Platform;

constexpr int giftCodes = 1118; // a part of the game that the server switches
constexpr int bindsAccount = 1; // what the account's form is opened for

bool canRedeemCodes()
{
    // Stays false if the server has not listed the part at all, which hides the button.
    bool isOn = false;
    for (const Value& module : SceneManager::getKeepData("UserModuleInfoRes")) // the last one counts
        if (module["module_id"] == Value(giftCodes))
            isOn = module["module_state"] == Value(1);
    return isOn;
}

bool isGuest()
{
    // Both must hold: the login came by this one channel, and the account there is a temporary
    // one.
    return SdkManager::getLoginChannel() == "plon" && cNetwork::hooks().LoginManager.isTemp();
}

void showStaff()
{
    const auto staff = std::make_shared<BasicLayer>("Production_Staff.json");
    // Captures a plain reference, as a shared pointer held by the popup's own button would keep
    // the popup alive for ever.
    staff->get<Widget>("Button_39").onTap([&popup = *staff] { popup.removeSelf(); });
    stage::runningScene()->add(staff, heights::popup);
}

// --- the id: its kinds of characters have colours of their own

std::string shownId()
{
    // Base64 of the id's text: the id 12 is shown as MTI=.
    return codecs::toBase64(kept::userInfo()["user_id"].text());
}

std::string coloured(char character)
{
    // The character functions are undefined for negative values, which a plain char can have.
    const auto sign = static_cast<unsigned char>(character);
    // Capitals get no markup and keep the label's own colour.
    if (std::isupper(sign))
        return {character};
    // Digits, small letters and remaining signs differ: a7 becomes [fdc300]a[-][FF0000]7[-].
    // Base64 has no square brackets, so the id itself cannot be taken for markup.
    const std::string colour = std::isdigit(sign) ? "[FF0000]" : std::islower(sign) ? "[fdc300]" : "[00FF00]";
    return colour + character + "[-]";
}

bool copy(const std::string& text)
{
    // Android takes its arguments as a list, the other platforms by name. There, a bridge call
    // that could not be made is followed by a second way through ffi_func.
    if (game_config::targetPlatform == Platform::android)
        return bridge::call(native::androidApp, "setPasteboard", Value::list({text})).made;
    return bridge::call("AppController", "setPasteboard", {{"text", text}}).made
        || ffi_func::setPasteboard(text);
}

void copyId()
{
    // The message appears only if the copying was reported as done; otherwise the tap has no
    // visible effect.
    if (copy(shownId()))
        mylib::showAlert("复制ID成功");
}

// --- achievements

int countAchievements()
{
    // Counts names, not rows: used rows with 3 and 2 names make 5, and a row whose first Used
    // value is not above 0 adds nothing.
    std::size_t count = 0;
    for (const Value& row : global_data::achievement)
        if (row["Used"].at(1).number() > 0)
            count += row["Name"].size();
    return int(count);
}

std::string achieved()
{
    // The request is sent only if achievements are unlocked. A locked part and a failed request
    // look the same to the user.
    if (!Global_Config::isModeUnLock(unlock_ids::achievements, false) || !Actions::AchievementInfoReq())
        return "0/0";
    const Value done = SceneManager::getKeepData("task.AchievementInfoRes")["finish_num"];
    return text::format("%d/%d", {done.integer(), countAchievements()});
}

void searchGuilds()
{
    // The scene changes only after the guilds are unlocked and the server has answered.
    if (Global_Config::isModeUnLock(unlock_ids::guilds) && Actions::GuildInfoReq())
        SceneManager::tranforScene(scene_mode::noGuild);
}

}

UserInfoLayer::UserInfoLayer()
    : BasicLayer("Game_Player_Information.json")
{
    const cUserData::User& user = cUserData::user();
    cUserData::showPortrait(get<Image>("JRV_Head_Demo"), user.user_portrait_id);
    get<Widget>("Figure_Property_Background/Player_Name").setText(user.user_name);
    wireButtons();
    showId();
    showProgress();
    showGuild();
}

void UserInfoLayer::wireButtons()
{
    get<Widget>("Button_39").onTap([this] { removeSelf(); });
    const auto& buttons = get<Widget>("Information_Button");
    buttons.get<Widget>("Information_Button_01").setVisible(false);
    buttons.get<Widget>("Information_Button_02").onTap([] {
        stage::runningScene()->add(std::make_shared<GameSetLayer>(), heights::popup);
    });
    buttons.get<Widget>("Information_Button_05").onTap([this] { choosePortrait(); });
    buttons.get<Widget>("Information_Button_07").onTap(showStaff);

    auto& codes = buttons.get<Widget>("Information_Button_06");
    codes.setVisible(canRedeemCodes());
    codes.onTap([] { SceneManager::openLayer("GetPackageLayer", {}, {}, heights::popup); });

    auto& binding = buttons.get<Widget>("Information_Button_03");
    binding.get<Widget>("Information_Button_Text").setText("绑定账号");
    // The window may be gone after removeSelf, so what follows must not touch its members.
    binding.onTap([this] {
        removeSelf();
        SceneManager::openLayer("register_layer", bindsAccount, {}, heights::popup);
    });
    // Binding is for guests; whoever has a full account sees the button locked.
    if (!isGuest())
        mylib::lockButton(binding);
}

void UserInfoLayer::showId()
{
    // The layout's label serves as a pattern: it gives style, place and parent to the coloured
    // label and is itself hidden.
    auto& pattern = get<TextLabel>("Player_Information/Player_Inforamtion_01_1");
    TextStyle style = pattern.style();
    style.font = "Georgia-BoldItalic";
    style.size = 24;
    pattern.setStyle(style);
    pattern.setVisible(false);
    std::string markup;
    for (const char character : shownId())
        markup += coloured(character);
    const cAlertLayer::RichLabel id = cAlertLayer::richLable(pattern, markup);
    // Aligns the left edge with the pattern and sets the middle 2 above its position. For left 10,
    // bottom -20 and top 4 the shift is -10 and 2 + 8 = 10, which lifts the middle from -8 to 2.
    id.node->setPosition(pattern.position() + Vec2{-id.left, 2 - (id.bottom + id.top) / 2});
    pattern.parent()->add(id.node);

    auto& button = get<Widget>("Button_Information_01");
    button.onTap(copyId);
    // On Android the button depends on whether the app has the function it needs; elsewhere it
    // stays as the layout has it.
    if (game_config::targetPlatform == Platform::android)
        button.setVisible(bridge::has("cTools", "canAccessPasteboard_android"));
}

void UserInfoLayer::showProgress()
{
    const auto& facts = get<Widget>("Player_Information");
    const Value info = kept::userInfo(), club = global_data::all_club_data[cUserData::user().jrv_team_id];
    const int level = kept::userLevel();
    facts.get<Widget>("Player_Inforamtion_02_1").setText(club["CLUB"].text());
    facts.get<Widget>("Player_Inforamtion_03_1").setText(std::to_string(level));
    // The points reached, or 0 if the record has none, before those the level needs, as in
    // 150/600.
    facts.get<Widget>("Player_Inforamtion_04_1")
        .setText(info["exp"].text("0") + "/" + global_data::exp[level]["exp"].text());
    facts.get<Widget>("Player_Inforamtion_05_1").setText(achieved());
}

void UserInfoLayer::showGuild()
{
    const auto& facts = get<Widget>("Player_Information");
    const Value id = kept::userInfo()["guild_id"];
    // An id of 0 or none at all means no guild; quitGuild writes that 0.
    const bool isMember = id.number() > 0;
    const Value guild = kept::guildBrief();
    // A member whose guild's brief has no name sees "unknown" instead of an empty line.
    if (isMember)
        facts.get<Widget>("Player_Inforamtion_06_1").setText(guild["name"].text("unknown"));
    facts.get<Widget>("Player_Inforamtion_07_1").setText(isMember ? id.text() : "");

    auto& button = facts.get<Widget>("Button_Information_02");
    // One button has two faces, leaving and joining, and its action below is chosen by the same
    // condition, so they have to change together.
    button.get<Widget>("Button_Guild_Out").setVisible(isMember);
    button.get<Widget>("Button_Guild_In").setVisible(!isMember);
    if (isMember)
        button.onTap([this] {
            // The first callback does nothing; quitting hangs on the second.
            mylib::showAlert(
                Global_Config::gameText("GUILD_QUIT_CONFIRM"), [] {}, [this] { quitGuild(); });
        });
    else
        button.onTap(searchGuilds);
}

// The choice comes in the place of the profile.
void UserInfoLayer::choosePortrait()
{
    // If the request fails or no player can be chosen, the profile stays open.
    if (!Actions::RoleInfoReq())
        return;
    if (UserPortraitChoose::players().empty())
        return mylib::showAlert("您还没有可用的[fdc300]S[-]等级球员");
    // Opened before this window goes, because z() is read from it and puts the choice at the same
    // height.
    SceneManager::openLayer([] { return std::make_shared<UserPortraitChoose>(); }, z());
    removeSelf();
}

void UserInfoLayer::quitGuild()
{
    const Value info = kept::userInfo();
    // The server has to agree first; on failure both record and window stay as they are.
    if (!Actions::GuildQuitReq(info["guild_id"], info["user_id"]))
        return;
    // The kept record is changed here, so that a profile opened next shows him without a guild.
    kept::userInfo().set("guild_id", 0);
    removeSelf();
}
