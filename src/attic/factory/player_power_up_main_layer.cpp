/*
 * Shows a factory with its stock, two clocks and a list of machines, and lets the user collect,
 * upgrade and unlock. takeFactory copies the last reply into data_tab, setData spreads that over
 * the labels, and countDown lowers separate copies of the two clocks each second. Requests that
 * change something go through ask, which takes the factory anew when the news comes and then
 * redraws the part concerned.
 */
#include "attic/factory/player_power_up_main_layer.h"

#include <algorithm>
#include <string>

#include "core/files.h"
#include "core/text.h"
#include "engine/widgets/bars.h"
#include "engine/widgets/image.h"
#include "foundation/data/global_data.h"
#include "foundation/popups/offers.h"
#include "foundation/scenes/notification_center.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/user/game_texts.h"
#include "foundation/user/user_data.h"
#include "growth/factory/factory_rules.h"
#include "protocol/actions/rivals.h"
#include "protocol/actions/user.h"

namespace {

constexpr int usualPrice = 100; // shown until the first second has been counted
constexpr int secondsInMinute = 60;
constexpr double machineGap = 10;
// Each name that is given to ask has to stand here too, because the destructor removes the
// observers by this list.
constexpr std::string_view heardNews[]{ObserverName::PlayerPowerUpLingQu,
    ObserverName::PlayerPowerUpProducerLock, ObserverName::PlayerPowerUpNodeUpgrade};

}

PlayerPowerUpMainLayer::PlayerPowerUpMainLayer()
    : BasicLayer("player_power_up.json")
    , machines(get<ScrollView>("ScrollView_node"))
{
    get<Widget>("Button_lingqu").onTap([this] { collect(); });
    get<Widget>("Button_recorde").onTap([] { SceneManager::openLayer("PlayerPowerUpRecord"); });
    get<Widget>("Button_rugu").onTap([] { SceneManager::openLayer("SnatchOpponentSearchLayer"); });
    get<Widget>("Button_close").onTap([this] { removeSelf(); });
    // The data comes first, since setData starts the clocks from it and countDown runs on from
    // there.
    getDataFromServer();
    setData();
    every(1, [this](const Tick&) { countDown(); });
}

PlayerPowerUpMainLayer::~PlayerPowerUpMainLayer()
{
    for (const std::string_view news : heardNews)
        NotificationCenter::removeObserver(news);
}

// The popup for searches closes before anybody could be shown there.
void PlayerPowerUpMainLayer::updateUI(std::string_view event, const Value& data)
{
    if (event == "healthcenter.SearchPanelRes")
        SceneManager::keepData("SearchPanelRes", data);
    else if (event == "healthcenter.SearchTargetRes")
        SceneManager::openLayer("SnatchOpponentChooseLayer", data["target_info_vec"]);
}

// Its clocks go on.
bool PlayerPowerUpMainLayer::showAnew()
{
    takeFactory();
    setData();
    // Has to follow setData, which writes the usual price into the same label; this replaces it by
    // the price for the time left.
    updateZuanShiNum();
    return true;
}

// As the last reply about it tells.
void PlayerPowerUpMainLayer::takeFactory()
{
    const Value info = factory::info();
    data_tab.building_level = info["level"].integer();
    data_tab.protect_time = info["protect_time"].integer();
    data_tab.current_goods_num = info["current_goods_num"].integer();
    // The reply names a moment, not a duration, so the seconds left are worked out anew each time.
    // The protection is taken as it stands.
    data_tab.waitTimeToGet = factory::secondsUntil(info["next_receive_time"]);
    data_tab.producerVec = info["machine_vec"];
}

void PlayerPowerUpMainLayer::getDataFromServer()
{
    // After a failed request data_tab stays as it was, and the constructor still shows it.
    if (!Actions::HealthCenterInfoReq())
        return;
    takeFactory();
    Factory& data = data_tab;
    // These limits don't come from the reply about the factory, so takeFactory leaves them alone:
    // after an upgrade or a collection they are still those read here.
    const Value row = factory::base();
    data.producerMaxLevel = row["material_max"].integer();
    data.maxNumOnceTime = row["receive"].integer();
    data.maxNumInStore = row["stock"].integer();
    data.waitTimeAfterOnceGet = row["rec_cd"].integer();
    data.zuanshiGetCost = usualPrice;
    data.junshiji_id = cUserData::user().user_skill_id;
}

// --- what it shows

void PlayerPowerUpMainLayer::setData()
{
    const Factory& data = data_tab;
    const auto show
        = [this](std::string_view label, int number) { get<Widget>(label).setText(std::to_string(number)); };
    show("AtlasLabel_str_level", data.building_level);
    get<Widget>("Label_top_level").setText(text::format("Lv.%d", {data.producerMaxLevel}));
    show("Label_most_num", data.maxNumInStore);
    show("Label_most_num2", data.maxNumInStore);
    show("Label_canget_most_num", data.maxNumOnceTime);
    // Whole minutes, rounded down: 1800 seconds show as 30, 90 as 1.
    show("Label_canget_most_num_2", data.waitTimeAfterOnceGet / secondsInMinute);
    show("AtlasLabel_zuanshi_num", data.zuanshiGetCost);
    // The clocks run on these copies, while data_tab keeps what the last reply said.
    protect_time = data.protect_time;
    timeLingQu = data.waitTimeToGet;
    get<Widget>("AtlasLabel_cover_time").setText(Global_Config::getTimerShow(protect_time, true));
    get<Widget>("AtlasLabel_wait_time").setText(Global_Config::getTimerShow(timeLingQu, true));
    showStock();
    showLingQuButtonText();
    setJunShiJi();
    setScrollViewContent();
}

void PlayerPowerUpMainLayer::showStock()
{
    const Factory& data = data_tab;
    // A reply may tell of more goods than the store holds; the label and the bar stop at the full
    // store.
    const int stock = std::min(data.current_goods_num, data.maxNumInStore);
    get<Widget>("AtlasLabel_ys_num").setText(std::to_string(stock));
    // Multiplied before it is divided, as whole numbers would otherwise give 0 for every store
    // that isn't full: 30 of 40 is 3000 / 40 = 75. A store of size 0 shows an empty bar instead of
    // dividing by zero.
    get<LoadingBar>("ProgressBar_num")
        .setPercent(data.maxNumInStore > 0 ? stock * 100 / data.maxNumInStore : 0);
}

// The user's strategist.
void PlayerPowerUpMainLayer::setJunShiJi()
{
    const int skill = data_tab.junshiji_id;
    get<Image>("Image_junshiji")
        .setPicture(
            Global_Config::getFileNameWithExist(text::format("SanGuo_%d.png", {skill}), "SanGuo_default.png"),
            From::file);
    get<Widget>("Label_5").setText(global_data::military[skill]["NAME"].text());
}

void PlayerPowerUpMainLayer::showLingQuButtonText()
{
    // The same test as in collect, so the caption matches the way in which the goods will be asked
    // for.
    get<Widget>("Label_zuanshi_lingqu").setVisible(timeLingQu > 0);
    get<Widget>("Label_lingqu").setVisible(timeLingQu <= 0);
}

void PlayerPowerUpMainLayer::updateZuanShiNum()
{
    // Each minute begun is paid in full: 61 seconds give 120 / 60 = 2, 60 give 119 / 60 = 1, and 0
    // give 59 / 60 = 0.
    const int minutes = (timeLingQu + secondsInMinute - 1) / secondsInMinute;
    get<Widget>("AtlasLabel_zuanshi_num")
        .setText(std::to_string(minutes * Global_Config::player_tili_lingqu_nowait_zuanshicost));
}

void PlayerPowerUpMainLayer::countDown()
{
    // Both stop at 0, so the clocks and the price never go below it, however long the screen stays
    // open.
    protect_time = std::max(0, protect_time - 1);
    timeLingQu = std::max(0, timeLingQu - 1);
    get<Widget>("AtlasLabel_cover_time").setText(Global_Config::getTimerShow(protect_time, true));
    get<Widget>("AtlasLabel_wait_time").setText(Global_Config::getTimerShow(timeLingQu, true));
    updateZuanShiNum();
    showLingQuButtonText();
}

// --- the machines: one for each row of the table

void PlayerPowerUpMainLayer::setScrollViewContent()
{
    // This also runs after an upgrade or an unlocking, when the list still holds the old nodes.
    machines.removeChildren();
    int slot = 0;
    for (const Value& machine : data_tab.producerVec)
        machines.add(unlockNode(slot++, machine));
    // Machines are counted from 0, the rows of mater_num from 1. With two machines slot is 2 here,
    // so the first locked one is row 3. The loop ends at the first row that is missing, so the
    // table must have no gaps.
    while (global_data::mater_num[++slot])
        machines.add(lockNode(slot));
    machines.lineUp(machineGap);
}

std::shared_ptr<Widget> PlayerPowerUpMainLayer::unlockNode(int position, const Value& machine)
{
    const auto node = factory::machine("player_power_up_unlock_node.json", "AtlasLabel_level", machine);
    const Value drink = factory::modelOf(machine)["item"];
    replaceSpriteWithPicName(
        node->get<Widget>("Image_Bottle"), text::format("daoju-%d.png", {drink.number()}));
    // The position in the reply's list is what the request sends, so the nodes have to be made in
    // that order.
    node->get<Widget>("Button_add").onTap([this, position] {
        ask(
            ObserverName::PlayerPowerUpNodeUpgrade, [=] { return Actions::UpgradeMachineReq(position); },
            &PlayerPowerUpMainLayer::setScrollViewContent);
    });
    return node;
}

// Whichever is tapped, the next one is unlocked.
std::shared_ptr<Widget> PlayerPowerUpMainLayer::lockNode(int slot)
{
    const auto node = factory::lockedMachine("player_power_up_lock_node.json", slot);
    node->get<Widget>("Button_add_0").onTap([this] {
        if (!ask(
                ObserverName::PlayerPowerUpProducerLock, [] { return Actions::UnlockNewMachineReq(); },
                &PlayerPowerUpMainLayer::setScrollViewContent))
            Actions::currencyReq(Value::list());
    });
    return node;
}

// --- requests. When one has succeeded the news comes by the notification centre.

bool PlayerPowerUpMainLayer::ask(
    std::string_view news, const std::function<bool()>& request, void (PlayerPowerUpMainLayer::*heard)())
{
    // The layer is taken from the node that is handed in, not from a captured this. The cast
    // throws if that node is of another class.
    const auto hear = [heard](Node& node, const Value&) {
        auto& layer = dynamic_cast<PlayerPowerUpMainLayer&>(node);
        layer.takeFactory();
        (layer.*heard)();
    };
    // Registered before the request, so that news which comes while it is still running finds its
    // observer. The weak pointer is empty until a shared pointer owns the layer, so ask must not
    // be called from the constructor.
    NotificationCenter::registeObserver({weak_from_this(), hear, std::string(news)});
    const bool isDone = request();
    // No news will follow a failed request, so its observer must not stay behind. After a success
    // it is left in place here, as the news may be still to come.
    if (!isDone)
        NotificationCenter::removeObserver(news);
    return isDone;
}

void PlayerPowerUpMainLayer::collect()
{
    // Decided by the clock on the screen: with one second left the goods still cost diamonds.
    const std::string_view way = timeLingQu <= 0 ? "ByFree" : "ByDiamond";
    ask(
        ObserverName::PlayerPowerUpLingQu, [=] { return Actions::GetGoodsReq(way); },
        &PlayerPowerUpMainLayer::updateDataAfterLingQu);
}

void PlayerPowerUpMainLayer::updateDataAfterLingQu()
{
    showStock();
    // The wait begins again at its full length, by the limit read at the start, and not from the
    // moment in the reply that has just been taken.
    timeLingQu = data_tab.waitTimeAfterOnceGet;
    get<Widget>("AtlasLabel_wait_time").setText(Global_Config::getTimerShow(timeLingQu, true));
    // Stands until countDown next runs and works out the price from the new wait.
    get<Widget>("AtlasLabel_zuanshi_num").setText(std::to_string(usualPrice));
    showLingQuButtonText();
}
