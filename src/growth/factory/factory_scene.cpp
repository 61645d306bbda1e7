/*
 * Shows the user's drink factory and lets him collect drinks, end the wait, and upgrade or unlock
 * machines. Taps send requests; the replies come back through updateUI(), which takes the factory
 * anew and redraws it. The robbing panel gets every event first and shows some of the same
 * figures. Two countdowns run between replies, one for the protection and one for the wait until
 * drinks can be collected. The member stock is set by showStock() and read by the other methods,
 * so it has to be fresh before they run.
 */
#include "growth/factory/factory_scene.h"

#include <algorithm>
#include <string>

#include "core/text.h"
#include "engine/widgets/bars.h"
#include "engine/widgets/image.h"
#include "foundation/data/global_data.h"
#include "foundation/effects/effects.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/popups/ui_property.h"
#include "foundation/scenes/price_question.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/controls.h"
#include "foundation/user/game_texts.h"
#include "foundation/user/user_data.h"
#include "growth/factory/factory_rules.h"
#include "growth/factory/rob_match.h"
#include "protocol/actions/rivals.h"
#include "protocol/actions/user.h"
#include "tutorial/guide_manager.h"

using factory::base;
using GuideManager::mode;

namespace {

constexpr int places = 6; // for machines
constexpr double machineGap = 5;
constexpr Vec2 collectedAt{0, -15}; // from the panel's middle

}

FactoryScene::FactoryScene()
    : BasicScene("powerup_factory_layer")
    , panel(make<BasicLayer>("Player_Power_Up.json"))
    , robbing(make<RobbingPanel>())
    , records(make<RobRecords>())
    , machines(panel.get<ScrollView>("ScrollView_node"))
    , closeButton(panel.get<Widget>("Button_close"))
    , searchBtn(panel.get<Widget>("9slice_Black_Background/Button_lingqu_1"))
    , receiveBtn(panel.get<Widget>("9slice_Black_Background_0/Button_lingqu_01"))
    , waitBox(panel.get<Widget>("9slice_Black_Background_0/Panel_Have"))
{
    cUIProperty::createUserPropertyOn(*this);
    records.setZ(heights::overScreen);

    takeFactory();

    closeButton.onTap([] { SceneManager::tranforScene(scene_mode::main); });
    searchBtn.onTap([this] { robbing.open(); });
    robbing.offerRecords(panel.get<Widget>("9slice_Black_Background/Button_recorde"));
    receiveBtn.onTap([this] { collect(); });
    waitBox.get<Widget>("AtlasLabel_zuanshi_num_0").setText(base()["cost"].text("0"));
    waitBox.get<Widget>("Button_lingqu_0").onTap([this] { offerToCollectNow(); });
    GuideManager::offer("powerup_factory_layer.closeButton", closeButton);
    GuideManager::offer("powerup_factory_layer.searchBtn", searchBtn);
    GuideManager::offer("powerup_factory_layer.receiveBtn", receiveBtn);
}

// As the server has just told it: the protection is counted from now on.
void FactoryScene::takeFactory()
{
    // The server tells how many seconds are left, so this may start when a reply has just come.
    // showAnew() leaves it out, because starting again from an old reply would give back time that
    // has passed.
    protection = Countdown(factory::info()["protect_time"].number());
    showFactory();
}

void FactoryScene::showFactory()
{
    // This one comes from a point in time on the server's clock, so it can be worked out again at
    // any redraw.
    wait = Countdown(factory::secondsUntil(factory::info()["next_receive_time"]));
    // Goes before showMachine(), which compares with the stock read here.
    showStock();
    showProtection();
    updateWaitTime();
    showMachine();
}

void FactoryScene::onEnter()
{
    BasicScene::onEnter();
    if (GuideManager::isGuide(mode::get_power))
        GuideManager::guideScript();
    else if (GuideManager::isSection(mode::power_pvp))
        GuideManager::guideMainScene(searchBtn);
}

void FactoryScene::updateUI(std::string_view event, const Value& data)
{
    // Passed on before this scene reacts, whatever the event is.
    robbing.updateUI(event, data);
    if (event == "healthcenter.GetGoodsRes") {
        takeGoods();
    } else if (event == "healthcenter.ResetReceiveTimeRes") {
        // Ends the wait at once, so the button for collecting takes the box's place without a look
        // at the factory.
        wait = {};
        updateWaitTime();
        cUserData::user().drink_recv_time = 0; // the town marks its building
    } else if (event == "healthcenter.UpgradeMachineRes" || event == "healthcenter.UnlockNewMachineRes") {
        takeFactory();
    } else if (event == "toldAnew") {
        protection = Countdown(factory::info()["protect_time"].number()); // whatever lies over the scene
    } else if (event == "healthcenter.SearchTargetRes") {
        protection = {}; // who looks for others gives it up: the next second shows it
    } else if (event == "healthcenter.RobBattleRecordRes") {
        records.open(data);
    } else if (event == "healthcenter.RobBattleReportRes" || event == "healthcenter.AvengeRes") {
        factory::watch(data);
    }
}

// Its panels stay open.
bool FactoryScene::showAnew()
{
    showFactory();
    robbing.takeFactory();
    return true;
}

void FactoryScene::updateTime()
{
    // When the wait runs out, this brings the button back without a word from the server.
    updateWaitTime();
    showProtection();
    robbing.updateTime();
}

// --- the store

// The panel for robberies shows the user's own factory, too.
void FactoryScene::showOnBoth(std::string_view label, std::string_view text)
{
    // A braced list needs one pointer type, hence the cast. The label has to exist under the same
    // path in both layouts.
    for (const BasicLayer* const each : {&panel, static_cast<BasicLayer*>(&robbing)})
        each->get<Widget>(label).setText(text);
}

void FactoryScene::showStock()
{
    // The capacity depends on the factory's level, which counts as 1 if the reply names none.
    const Value info = factory::info(),
                capacity = global_data::drink_factory[info["level"].integer(1)]["stock"];
    stock = info["current_goods_num"].integer();
    showOnBoth("Panel_progressbar/AtlasLabel_ys_num", text::format("%d/%d", {stock, capacity.number()}));
    // number() makes this a division of fractions: 45 of 60 gives 75. Without a capacity the bar
    // stays empty.
    for (const BasicLayer* const each : {&panel, static_cast<BasicLayer*>(&robbing)})
        each->get<LoadingBar>("ProgressBar_num")
            .setPercent(capacity.number() > 0 ? stock / capacity.number() * 100 : 0);
    setAvailable(receiveBtn, stock > 0);
}

void FactoryScene::showProtection()
{
    showOnBoth("Panel_47/AtlasLabel_cover_time", Global_Config::getTimerShow(protection.left(), true));
}

void FactoryScene::updateWaitTime()
{
    // The button and the box with the price of not waiting share a place, and exactly one of them
    // is visible.
    receiveBtn.setVisible(wait.left() == 0);
    waitBox.setVisible(wait.left() > 0);
    waitBox.get<Widget>("AtlasLabel_wait_time_0").setText(Global_Config::getTimerShow(wait.left(), true));
}

void FactoryScene::collect()
{
    if (stock == 0)
        return;
    // Saved before the request, because leadOut() acts only at power_finish.
    if (GuideManager::isSection(mode::get_power))
        GuideManager::saveProgress(mode::power_finish);
    // On success the reply reaches takeGoods(), which calls leadOut() itself. After a failure no
    // such event can be relied on, so it is called here.
    if (!Actions::GetGoodsReq())
        leadOut();
}

// The tutorial's end here, whatever has come of the drinks. It takes away what lies over the screen.
void FactoryScene::leadOut()
{
    if (!GuideManager::isGuide(mode::power_finish))
        return;
    GuideManager::guideFinish(mode::sixth_finish);
    GuideManager::guideMainScene(closeButton);
}

void FactoryScene::takeGoods()
{
    // The stock and the next wait come from the new reply, so they are redrawn before the tutorial
    // points at anything.
    takeFactory();
    leadOut();
    inMiddle(panel, cFX::createPowerUpAni(2), collectedAt);
    Actions::currencyReq(Value::list());
}

void FactoryScene::offerToCollectNow()
{
    const auto question = [this]() -> Value {
        // Looked at when the question is put together, not when the button is tapped. Once the
        // wait has run out there is nothing to pay for, and the question is empty.
        if (wait.left() == 0)
            return {};
        return Global_Config::gameText("RESET_POWER_CD", {base()["cost"].number()});
    };
    price_question::ask(question, [] {
        // The currency is asked for again only if the request went through.
        if (Actions::ResetReceiveTimeReq())
            Actions::currencyReq(Value::list());
    });
}

// --- the machines

void FactoryScene::showMachine()
{
    const Value owned = factory::info()["machine_vec"];
    const bool isFull = base()["stock"].number() <= stock;
    // The list is built from scratch, so widgets taken from it earlier are no longer in it.
    machines.removeChildren();
    int place = 0, production = 0;
    for (const Value& machine : owned) {
        machines.add(machineAt(++place, machine, isFull));
        production += factory::modelOf(machine)["produce"].integer();
    }
    // With two machines place is 2 here, so 3 is next and 3 to 6 are added as locked. With all six
    // owned next is 7 and none is added.
    const int next = place + 1;
    while (++place <= places)
        machines.add(lockedAt(place, place == next));
    machines.lineUp(machineGap);
    showOnBoth("Panel_Produce/AtlasLabel_ys_num", std::to_string(production));
    // One collection brings a fixed amount for each machine, but no more than there is: three
    // machines at 50 allow 150, and a stock of 120 makes it 120.
    const int most = int(owned.size()) * base()["receive"].integer();
    receiveBtn.get<Widget>("Label_Lingqu_Value").setText(std::to_string(std::min(most, stock)));
}

std::shared_ptr<Widget> FactoryScene::machineAt(int place, const Value& machine, bool isFull)
{
    const auto slot = factory::machine("Player_Power_Up_Unlock_Node.json", "Label_Level", machine);
    slot->get<Widget>("Text_Name").setText(text::format("设备 %d", {place}));
    const Value drink = factory::modelOf(machine)["item"];
    IconManager::showPicture(slot->get<Image>("Image_Red_Background/Image_Can"), drink);
    // Either the red background with the can's picture shows or the animation runs, never both.
    slot->get<Widget>("Image_Red_Background").setVisible(isFull);
    // The skeleton's can is exchanged for the drink that this machine makes.
    if (!isFull)
        inMiddle(*slot, cFX::createPowerUpAni(1))->skeleton.setAttachment("can", "can/" + drink.text());
    slot->get<Widget>("Button_add").onTap([place] {
        // Places count from 1 on the screen and from 0 in the request, so the first machine is
        // sent as 0.
        if (Actions::UpgradeMachineReq(place - 1))
            Actions::currencyReq(Value::list());
    });
    return slot;
}

// They are unlocked one after the other.
std::shared_ptr<Widget> FactoryScene::lockedAt(int place, bool isNext)
{
    // Places 1 and 2 use one layout, 3 to 6 the other; both must have the widgets named below.
    const bool isSmall = place < 3;
    const auto slot = factory::lockedMachine(
        isSmall ? "Player_Power_Up_Lock_Node.json" : "Player_Power_Up_Lock_Other.json", place);
    slot->get<Widget>("Image_Bottom_Background").setVisible(isNext);
    // The tap carries no place: whichever locked machine is tapped, offerMachine() works out which
    // one is next.
    slot->get<Widget>("Button_add_0").onTap([] { offerMachine(); });
    return slot;
}

void FactoryScene::offerMachine()
{
    const auto question = []() -> Value {
        // Counted from the newest reply each time the question is made, so price and number fit
        // the machines owned at that moment. With six owned it would be the seventh, and the
        // question stays empty.
        const int next = int(factory::info()["machine_vec"].size()) + 1;
        if (next > places)
            return {};
        return Global_Config::gameText("OPEN_MACHINE_UNLOCK", {factory::unlockPrice(next), next});
    };
    price_question::ask(question, [] {
        Actions::UnlockNewMachineReq();
        Actions::currencyReq(Value::list()); // they may have been the reason why it was refused
    });
}
