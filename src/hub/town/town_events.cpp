/*
 * Fills the town with the buttons of daily offers and events that are on now, and lights their red
 * dots. The constructor wires the fixed buttons, asks the server for the activities and calls
 * show(), which clears what it added before and builds everything again from the current state.
 * Buttons that come and go are clones of those in the layout; most stand in the side column, while
 * star cards, the buff and Christmas have places of their own. Each dot carries its own condition,
 * which showRedDots() asks anew at every call. When an event is over, its button is taken out of
 * the column again.
 */
#include "hub/town/town_events.h"

#include "core/text.h"
#include "engine/widgets/image.h"
#include "foundation/data/event_ids.h"
#include "foundation/data/unlock_ids.h"
#include "foundation/device/game_config.h"
#include "foundation/device/native.h"
#include "foundation/effects/effects.h"
#include "foundation/popups/ui_property.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/alert_layer.h"
#include "foundation/screens/controls.h"
#include "foundation/screens/mylib.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/tips/unlocking.h"
#include "foundation/user/kept.h"
#include "foundation/user/user_data.h"
#include "hub/mode_open_manager.h"
#include "hub/town/event_windows.h"
#include "hub/town/town_memory.h"
#include "protocol/actions/events.h"
#include "protocol/actions/shops.h"
#include "protocol/actions/user.h"

namespace {

using ModeOpenManager::isOpen;
using ModeOpenManager::Kind;
using SceneManager::getKeepData;

constexpr int doubleExperience = 200001; // a buff
constexpr Vec2 lightShift{0, -3};
constexpr double starCardScale = 0.95;
constexpr double christmasShift = 180; // to the right of the activities

// The key isn't copied, so it has to outlive the dot; the callers pass literals. The kept data is
// read at each asking, not now.
std::function<bool()> isKeptOn(std::string_view key)
{
    return [key] { return getKeepData(key).truth(); };
}

bool hasDoubleExperience()
{
    // 0 stands for no buff. The last second still counts.
    const double end = kept::userInfo()["double_exp_end"].number();
    return end != 0 && end >= cUserData::serverNow();
}

}

TownEvents::TownEvents(const Node& ownLayout)
    : signButton(ownLayout.get<Widget>("Button_comment"))
    , layout(ownLayout)
    , activityButton(layout.get<Widget>("Button_Activity"))
    , rechargeButton(layout.get<Widget>("Button_Store"))
{
    layout.get<Widget>("sign_charge_interface").setPosition(layout.get<Widget>("Panel_userinfo").position());
    wireDailyButtons();
    // Whether the carnival is over can be told only after a granted reply, and the old button has
    // to be judged before show() may put a new one into `roll`. The buttons are set up even when
    // the request is refused.
    if (Actions::ActivityInfoReq())
        removeEndedRoll();
    show();
}

void TownEvents::show()
{
    // Without this, each further call would lay new copies over the old ones. The three fixed
    // buttons belong to the layout and stay, but the dots on them are in `added` and go.
    for (const auto& each : added)
        if (const auto node = each.lock())
            node->removeSelf();
    added.clear();
    redDots.clear();
    // An empty column, since the fixed buttons are added again as its first ones.
    column = {};
    addDailyButtons();
    addEvents();
    addStarCards();
    addChristmas();
    showRedDots();
}

void TownEvents::wireDailyButtons()
{
    signButton.onTap(eventWindows::openCheckIn);
    activityButton.onTap(eventWindows::openActivities);
    rechargeButton.onTap(cUIProperty::openChargeLayer);
    if (cTools::isPubAdminVersion()) {
        mylib::lockButton(signButton);
        mylib::lockButton(rechargeButton);
    }
}

// The town that is being left may still show the button when the event is over.
void TownEvents::removeEndedRoll() const
{
    const auto shown = roll.lock();
    // Nothing to do while the carnival is on, or when its button is gone or off the stage.
    if (isOpen(Kind::roll) || !shown || !shown->onStage())
        return;
    shown->removeSelf();
    signButton.after(0, [] { mylib::showAlert("活动已经结束"); }); // when this town is there
}

void TownEvents::addDailyButtons()
{
    for (Widget* const button : {&signButton, &activityButton, &rechargeButton})
        column.add(*button);
    const bool canSign = Global_Config::isModeUnLock(unlock_ids::signingIn, false);
    // In the other version the lock from wireDailyButtons() is left as it is.
    if (!cTools::isPubAdminVersion())
        setAvailable(signButton, canSign);
    if (canSign)
        light(signButton, isKeptOn("signPoint"));
    // Two reasons share this dot: a new activity, or action points that can be had.
    light(activityButton, [] { return getKeepData("activitePoint").truth() || townMemory().canPower; });
    light(
        add("Icon-Diamondstore-ip.png", "商店", eventWindows::openDiamondShop), isKeptOn("diamondShopPoint"));
}

void TownEvents::addEvents()
{
    // Kept weakly, so that end() can find the button later without keeping it alive.
    if (isOpen(Kind::normal, event_ids::quiz))
        quiz = add("Icon-Activity-Guess-Entrance-ip.png", "竞猜", [this] { openQuiz(); }).weak_from_this();
    if (getKeepData("PayBackRes"))
        rebate = add("Icon-Rebate-ip.png", "返利", [this] { offerRebate(); }).weak_from_this();
    if (cTools::isDebugVersion())
        add("Icon-Activity-Time-Limit-ip.png", "测试",
            [] { SceneManager::openLayer("activitie_public_layer", {}, {}, heights::window); });
    if (game_config::IS_NEWYEAR_VERSION && eventWindows::isNewYearOn()) {
        // Added without a handler at first, because the handler needs the very button that add()
        // returns.
        Widget& newYear = add("Icon-NewYear-Activity-ip.png", "春节", {});
        newYear.onTap([&newYear] {
            eventWindows::openNewYear();
            // Asked again, as the feast may have ended while the town was open. The column isn't
            // told, so the buttons below keep their places.
            if (!eventWindows::isNewYearOn())
                newYear.removeSelf();
        });
    }
    if (isOpen(Kind::roll)) {
        Widget& button = add("Icon-All-Servicer-Orgy-ip.png", "狂欢", ModeOpenManager::createRollActivitie);
        light(button, isKeptOn("openActivitePoint"));
        roll = button.weak_from_this();
    }
}

void TownEvents::addStarCards()
{
    auto& upper = layout.get<Widget>("Present");
    auto& lower = layout.get<Widget>("Button_Present");
    upper.setVisible(false); // these two only lend their places
    lower.setVisible(false);

    const bool hasStarCards = isOpen(Kind::star);
    // Made even when there are no star cards, for the buff takes its place from this button.
    Widget& starCards = copyOf(lower, "Icon-Limit-Time-Sacred-ip.png", "巨星");
    starCards.setScale(starCardScale);
    starCards.setPosition(lower.position().x, upper.position().y);
    starCards.setVisible(hasStarCards);
    starCards.onTap(ModeOpenManager::createStarActivitie);
    light(starCards, [] { return cUserData::user().limit_card_time <= cUserData::serverNow(); });

    Widget& buff = copyOf(upper, "Icon-Activity-Tomorrow-Cheering-ip.png", "双倍");
    // With upper at (300, 200) and lower at (400, 100), the cards stand at (400, 200). The buff
    // stands at (300, 100) beside them, or at (400, 200) when there are none.
    buff.setPosition(hasStarCards ? Vec2{upper.position().x, lower.position().y} : starCards.position());
    buff.setVisible(hasDoubleExperience());
    // The tag tells which buff it is; the tip is given nothing but the widget.
    buff.setTag(doubleExperience);
    tips_layer::explainWhileHeld(buff);
}

void TownEvents::addChristmas()
{
    if (!game_config::IS_XMAS_VERSION || !isOpen(Kind::xmas))
        return;
    Widget& button = copyOf(activityButton, "Icon-XMAS-Space-Activity-ip.png", "圣诞");
    // The activities' button has its final place by now, because addDailyButtons() ran earlier in
    // show(). This one stands outside the column.
    button.setPosition(activityButton.position() + Vec2{christmasShift, 0});
    button.onTap([] { eventWindows::openChristmas(); });
}

Widget& TownEvents::copyOf(const Widget& button, std::string_view picture, std::string_view caption)
{
    const std::shared_ptr<Widget> copy = button.clone();
    copy->get<Image>("Image_Icon").setPicture(picture);
    copy->get<Widget>("Text_Name").setText(caption);
    // The button it was cloned from may be hidden, as the two for the star cards are.
    copy->setVisible(true);
    button.parent()->add(copy);
    // Noted for the next show(), which removes it. The parent owns the copy, so the reference
    // holds while it stays there.
    added.push_back(copy);
    return *copy;
}

Widget& TownEvents::add(std::string_view picture, std::string_view caption, std::function<void()> open)
{
    Widget& button = copyOf(activityButton, picture, caption);
    button.onTap(std::move(open));
    column.add(button);
    return button;
}

void TownEvents::light(Widget& button, std::function<bool()> isOn)
{
    redDots.push_back({inMiddle(button, cFX::mainMenuIcon(), lightShift), std::move(isOn)});
    // Noted apart from its button, because a fixed button outlives the dot.
    added.push_back(redDots.back().light);
}

void TownEvents::showRedDots() const
{
    for (const auto& [light, isOn] : redDots)
        if (const auto shown = light.lock())
            shown->setVisible(isOn());
}

void TownEvents::openQuiz()
{
    // The reply brings the state of the activities up to date. Whether it was granted isn't asked:
    // isOpen() decides by what is known afterwards.
    Actions::ActivityInfoReq();
    if (isOpen(Kind::normal, event_ids::quiz))
        eventWindows::jump_activitie_main_layer(event_ids::quiz);
    else
        mylib::showAlert("该活动已经结束", [this] { end(event_ids::quiz); });
}

// The carnival's button is the last.
void TownEvents::end(int activity)
{
    // Other activities have no button to take away here, and one that is already gone is passed
    // over.
    const auto button = activity == event_ids::quiz ? quiz.lock()
        : activity == event_ids::carnival           ? roll.lock()
                                                    : nullptr;
    if (button)
        column.remove(*button);
}

void TownEvents::offerRebate()
{
    // Tells those who paid during the closed test that they get five times the diamonds back and
    // keep their VIP experience. The key reads "claim", and only it leads on to the request.
    cAlertLayer::showAlert(
        "封测期间充值的用户，能够获得5倍钻石返还，并继承原有的VIP经验", [this] { takeRebate(); }, {}, {},
        "领取");
}

void TownEvents::takeRebate()
{
    // On a refusal, or a reply without the user's data, the offer and its button stay, and he can
    // try again.
    if (!Actions::ReceivePayBackReq() || !getKeepData("ReceivePayBackRes").has("user_info"))
        return;
    // Taken out before the entry is emptied, as the message below still needs the figures. Once it
    // is empty, addEvents() offers no rebate any more.
    const Value paid = getKeepData("PayBackRes");
    SceneManager::keepData("PayBackRes", {});
    mylib::showAlert(text::format("您封测期间共充值%d元，VIP等级为%d。可返还钻石%d，VIP经验%d",
        {paid["pay_money"], paid["vip_level"], paid["pay_back_diamond"], paid["vip_exp"]}));
    // Diamonds and VIP level have changed on the server, so they are fetched before the screens
    // are told. If that fails, the button goes all the same, for the rebate has been paid.
    if (Actions::UserInfoReq())
        SceneManager::notifyUpdateUI("new_vip_event");
    if (const auto button = rebate.lock())
        column.remove(*button);
}
