/*
 * Puts the town together from its layout, map, menus, events and guide, and keeps names, levels,
 * red dots and notices current. The constructor wires the parts, onEnter brings news, notices and
 * the tutorial's step, and updateUI and updateTime carry changes in afterwards, mostly by way of
 * refresh. Notices go from the kept server messages into townMemory; updateTime starts the first
 * that is due, and a banner that has scrolled out calls for the next.
 */
#include "hub/town/town_scene.h"

#include <algorithm>
#include <array>
#include <string>

#include "core/clock.h"
#include "engine/pictures/sheets.h"
#include "engine/widgets/image.h"
#include "engine/widgets/text_label.h"
#include "foundation/data/global_data.h"
#include "foundation/data/unlock_ids.h"
#include "foundation/device/game_config.h"
#include "foundation/device/native.h"
#include "foundation/icons/portraits.h"
#include "foundation/popups/ui_property.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/mylib.h"
#include "foundation/settings/notification_push_manager.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/tips/unlocking.h"
#include "foundation/user/kept.h"
#include "foundation/user/user_data.h"
#include "hub/town/event_windows.h"
#include "hub/town/meals.h"
#include "hub/town/new_functions.h"
#include "hub/town/ornaments.h"
#include "hub/town/resource_centre.h"
#include "hub/town/town_memory.h"
#include "protocol/actions/guild.h"
#include "protocol/actions/user.h"
#include "protocol/hooks.h"
#include "protocol/mode_entries.h"
#include "protocol/network.h"
#include "startup/login_loading.h"
#include "tutorial/guide_manager.h"

namespace {

using SceneManager::getKeepData;

constexpr std::array sheetsShown{"all_player_portrait_130.plist", "all_item_icon.plist",
    "all_equipment_icon.plist", "all_sanguo_portrait_102.plist"};
constexpr double roomForHelp = 80; // to the right of the currencies
constexpr double logoutSize = 40;

bool drawIsFree()
{
    return cUserData::user().draw_card_time <= cUserData::serverNow();
}

struct RedDot {
    std::string_view place;
    bool (*isOn)();
};
// The conditions are functions, so they are asked anew at each refresh and the table itself holds
// no state.
constexpr RedDot redDots[]{
    {"Achievement/Icon_Prompt_Point", [] { return cUserData::user().achievement_flag; }},
    {"Panel_team/Icon_Prompt_Point", [] { return cUserData::user().mail_flag; }},
    {"Mission/Icon_Prompt_Point", [] { return cUserData::user().task_flag; }},
    {"Equipment/Icon_Prompt_Point_Full", [] { return cUserData::user().bag_flag; }},
    {"Panel_drink_factory/Icon_Prompt_Point", drinkIsReady},
    {"Panel_scout_center/Icon_Prompt_Point", drawIsFree},
};

void openHelp()
{
    SceneManager::openLayer("help_layer", {}, {}, heights::popup);
}

// It shows his guild and his experience, too. When his guild is gone, his record is asked for anew.
void openProfile()
{
    if (!sceneGuild::askMembership())
        return;
    const Value guild = kept::userInfo()["guild_id"];
    const bool hasGuild = guild.number() > 0;
    // The requests run in order and the first that fails ends it, leaving the profile closed. The
    // guild is asked for only if the user's record names one.
    if (!Actions::currencyReq(Value::list({Actions::CURRENCY_ID::team_exp}))
        || (hasGuild && !Actions::GuildInfoReq(guild)))
        return;
    // A guild that still exists is answered with exactly one brief. hasGuild has to be tested
    // first: without a guild nothing was asked, and the kept answer would say nothing about him.
    const bool isGone = hasGuild && getKeepData("association.FindAssociationRes")["asso_brief"].size() != 1;
    if (!isGone || Actions::UserInfoReq())
        SceneManager::openLayer("userInfoLayer");
}

// Runs in the initialiser list, because map, menus and events already look up their widgets in the
// layer. The sheets are loaded before the layout is made.
BasicLayer& makeInterface(Node& scene)
{
    for (const std::string_view sheet : sheetsShown)
        sheets::load(sheet);
    return scene.make<BasicLayer>("mainInterface.json");
}

}

TownScene::TownScene()
    : BasicScene("MainScene")
    , layer(makeInterface(*this))
    , map(layer)
    , menus(layer)
    , events(layer)
    , guide(map, menus, controls)
{
    // Both calls have to come before refresh below, since helpNewcomer looks up pveButton in
    // controls. The guide holds controls by reference, so it sees what is added after its own
    // construction.
    openBuildings(layer, map, controls);
    openMenus(layer, controls);
    // This button belongs to events, but the tutorial finds it by name like the others.
    controls.add("signButton", events.signButton);
    layer.get<Widget>("Button_Help").onTap(openHelp);
    layer.get<Widget>("ImageView_user_touxiang").onTap(openProfile);
    // Some packages have them.
    for (const std::string_view unused : {"Button_Handbook", "ui-Interface-chat"})
        layer.maybe<Widget>(unused).setVisible(false);

    cUIProperty::createUserPropertyOn(layer)->setPosition(-roomForHelp, 0);
    adornTown(layer);
    if (cTools::isDebugVersion())
        addLogout();
    showPortrait();
    refresh();
    // A notice under a popup is hidden rather than removed, so it shows again when the popup
    // closes. The weak pointer allows for a banner that has already gone.
    everyFrame([this] {
        if (const auto banner = notice.lock())
            banner->setVisible(!isCovered());
    });
}

void TownScene::addLogout()
{
    auto& logout
        = make<TextLabel>("注销", TextStyle{.font = std::string(game_config::GAME_FONT), .size = logoutSize});
    logout.setAnchor({1, 1});
    logout.setPosition(size().width, size().height);
    logout.onTap([] {
        cNetwork::closeConnection();
        SceneManager::tranforScene(scene_mode::login, {}, {}, true);
    });
}

void TownScene::onEnter()
{
    BasicScene::onEnter();
    // The server's time is asked for last, so the request is sent only on a first visit without
    // tutorial. If it fails, isFirstVisit stays true and the next entry tries again.
    if (townMemory().isFirstVisit && !GuideManager::isGuide() && Actions::ServerTimeReq())
        tellWhatIsNew();
    // The waiting notices are taken over first, so that skipUntil reaches them, too.
    planNotices();
    townMemory().notices.skipUntil(cUserData::serverNow());
    guide.enter();
    refresh();
}

void TownScene::onTransitionFinish()
{
    BasicScene::onTransitionFinish();
    mylib::checkCachedTexture();
    cNetwork::hooks().RechargeManager.sendWaitingOrders();
    LoginLoading::end();
    NotificationPushManager::registeNotification_ACTIONPOINT_GAIN();
    explainNextGuide(map, controls);
}

void TownScene::onExit()
{
    // The banner's callback points at this scene, so the banner must not stay behind when the
    // scene goes.
    endNotice();
    BasicScene::onExit();
}

void TownScene::updateUI(std::string_view event, const Value& data)
{
    // Events without an answer of their own lead to a refresh, except "animation", which is left
    // to the guide.
    if (event == "updateUserPortrait")
        showPortrait();
    else if (event == "activityEnded")
        events.end(data.integer());
    else if (event == "closeLevelUp")
        showNewLevel();
    else if (event != "animation")
        refresh();
    // The guide hears every event, and does so after the town has dealt with it.
    guide.hear(event, data);
}

// A window over the town has brought it. Its popup is to close before the server answers what waits in the
// parts of the town that have opened.
void TownScene::showNewLevel()
{
    after(0, [this] {
        // The result is not looked at: the town is shown anew even if the request fails.
        Actions::UserModuleInfoReq();
        showAnew();
    });
}

void TownScene::updateTime()
{
    townMemory().canPower = isMealTime(cUserData::serverNow());
    refresh();
    // Starts a chain only if no banner is left; a running one goes on through the callback in
    // showNextNotice.
    if (onStage() && notice.expired()) // or it would scroll on the dark way from a match
        showNextNotice();
}

bool TownScene::showAnew()
{
    showLocks(layer);
    events.show();
    showPortrait();
    refresh();
    return true;
}

// The events that are on, then a reminder of the arena.
void TownScene::tellWhatIsNew()
{
    // Cleared before the requests below, so a failed one is not repeated at the next visit.
    townMemory().isFirstVisit = false;
    eventWindows::showActivityList();
    if (Actions::LoginNoticeReq() && getKeepData("notify.LoginNoticeRes")
        && Global_Config::isModeUnLock(unlock_ids::arena, false))
        add(SceneManager::createLayer("notice_layer"));
}

void TownScene::showPortrait()
{
    cUserData::showPortrait(layer.get<Image>("ImageView_user_touxiang"), cUserData::user().user_portrait_id);
}

void TownScene::refresh()
{
    // Runs from the constructor as well as after many events, so it has to bear repetition: it
    // sets texts and dots afresh and adds nothing, and helpNewcomer limits itself to one hand.
    setText(layer.get<Widget>("Label_username"), cUserData::user().user_name);
    setText(layer.get<Widget>("Label_userlevel"), std::to_string(kept::userLevel()));
    setText(layer.get<Widget>("AtlasLabel_6"), std::to_string(kept::vipLevel()));
    for (const auto& [place, isOn] : redDots)
        layer.get<Widget>(place).setVisible(isOn());
    events.showRedDots();
    guide.helpNewcomer();
}

// By a popup. Notices scroll where most have their title and the button that closes them, so they wait.
bool TownScene::isCovered() const
{
    // Looks at the scene's direct children only. The town's own layer is a BasicLayer, too, and
    // would count as a cover if it were not left out.
    return std::ranges::any_of(children(), [this](const std::shared_ptr<Node>& child) {
        const Node* const node = child.get();
        return node != &layer && node->visible()
            && (dynamic_cast<const BasicLayer*>(node) || dynamic_cast<const cUIBaseLayer*>(node));
    });
}

// Whichever screen was shown when they came, they are repeated from that moment on. After each login the
// server sends them all again.
void TownScene::planNotices()
{
    const Value visit = SceneManager::lastVisit("MainScene");
    // The mark is kept with the visit, next to the map's offset, whereas townMemory outlives the
    // user. If it is missing, the notices there are from an earlier login and would be planned
    // twice.
    if (!visit["hasNotices"])
        townMemory().notices = {};
    visit.set("hasNotices", true);
    for (const Value& told : getKeepData("NewNoticeNotify")) {
        // The age is carried over to the server's clock: arrived at 100 and now 130 makes 30
        // seconds, so at server time 5000 the notice is planned from 4970. The monotonic clock
        // makes this independent of changes to the device's time.
        const double ago = clocks::monotonic() - told["arrived"].number();
        townMemory().notices.plan(told["notice"], cUserData::serverNow() - ago);
    }
    // Emptied once taken over, or the next call would plan the same notices again.
    SceneManager::keepData("NewNoticeNotify", {});
}

// Those that are due follow each other, each when the one before has scrolled out.
void TownScene::showNextNotice()
{
    // Picks up what has arrived since the last call before choosing the next one.
    planNotices();
    endNotice();
    // Leaves before a notice is taken from the plan, so none is lost; with no banner up,
    // updateTime tries again. The same happens if none is due.
    if (isCovered())
        return;
    if (const auto text = townMemory().notices.next(cUserData::serverNow()))
        notice = tips_layer::createNoticeTips(*text, [this] { showNextNotice(); });
}

void TownScene::endNotice()
{
    if (const auto banner = notice.lock())
        banner->removeSelf();
    // Makes expired() true at once, even if something else still holds the banner for a moment.
    notice.reset();
}
