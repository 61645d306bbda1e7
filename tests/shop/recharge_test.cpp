// Diamonds for money: the popup, and the way of a purchase through each payment channel, with play money.
#include <csignal>
#include <cstdlib>
#include <optional>

#include <sys/time.h>
#include <sys/wait.h>

#include "app/support.h"
#include "core/bridge.h"
#include "core/clock.h"
#include "core/codecs.h"
#include "core/credentials.h"
#include "core/http.h"
#include "core/json.h"
#include "core/log.h"
#include "core/messages.h"
#include "core/store.h"
#include "engine/widgets/bars.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll_view.h"
#include "foundation/data/global_data.h"
#include "foundation/device/native.h"
#include "foundation/popups/offers.h"
#include "foundation/screens/alert_layer.h"
#include "foundation/user/kept.h"
#include "foundation/user/user_data.h"
#include "shop/recharge/play_money.h"
#include "shop/recharge/recharge_layer.h"
#include "shop/recharge/recharge_manager.h"
#include "startup/account/login_manager.h"
#include "startup/account/sdk_login.h"
#include "startup/services.h"
#include "tutorial/guide_manager.h"

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

namespace {

constexpr int smallest = 1101, card = 1102, larger = 1103; // packages of the channel velmor

// Looks through the direct children of the running scene and gives nullptr when no popup is open,
// which the tests use to see that it has closed.
RechargeLayer* popup()
{
    for (const auto& child : stage::runningScene()->children())
        if (auto* const found = dynamic_cast<RechargeLayer*>(child.get()))
            return found;
    return nullptr;
}

// Works only while the popup is open, since the result of popup() is dereferenced unchecked. The
// reference cast throws if the child isn't a widget, so a wrong id ends the test instead of
// yielding a null pointer.
Widget& package(int id)
{
    return dynamic_cast<Widget&>(*popup()->get<ScrollView>("ScrollView").child(id));
}

// Goes from the back of the scene's children, where the latest are, to the first one that contains
// a Mention_Text. At least one must be there, as the iterator is dereferenced without a check;
// agree() asks isOpen() before.
const Node& newestAlert()
{
    const auto& all = stage::runningScene()->children();
    return **std::find_if(
        all.rbegin(), all.rend(), [](const auto& child) { return child->findNode("Mention_Text"); });
}

// Taps the right button of the newest alert and tells what it says; "" when there is none.
std::string agree()
{
    if (!cAlertLayer::isOpen())
        return "";
    pass(0.5);
    const Node& alert = newestAlert();
    const std::string words = alert.get<Widget>("Mention_Text").text();
    // The last Button beside Button_Sure wins. Where two stand side by side that is the right one,
    // and where Button_Sure stands alone it is Button_Sure itself, so the same loop serves
    // questions and plain messages.
    const Node* last = nullptr;
    for (const auto& child : alert.get<Widget>("Button_Sure").parent()->children())
        if (dynamic_cast<const Button*>(child.get()))
            last = child.get();
    tapOn(*last);
    pass(0.2);
    return words;
}

// Unlike agree() it doesn't ask whether an alert is open, so call it only when one is.
void cancel()
{
    pass(0.5);
    tapOn("Button_Sure"); // the left one
    pass(0.2);
}

// Shared by the fixture and by the separate client processes. Both need the same things before a
// purchase: the server's settings, keys in a file below the test's folder, and a login for the
// channel plon, whose time decides later whether a new login is wanted.
void useSettings(const Value& settings, const std::string& folder)
{
    services::settings() = settings;
    services::settings().set("announcementServer", {}); // it would interrupt
    credentials::useFileOnly(folder + "/keys");
    LoginManager::saveChannelLogin("1", "local", "plon");
}

class RechargeTest : public TownTest {
protected:
    RechargeTest()
    {
        GuideManager::guideFinish();
        useSettings(server.web().clientSettings(), folder);
    }

    // Undoes what the tests change outside the fixture: the recorded bridge calls and its
    // settings, the service settings and the log listener. Otherwise the next test in the same
    // process would start with them.
    void TearDown() override
    {
        bridge::reset();
        services::settings() = {};
        logging::setListener({});
        TownTest::TearDown();
    }

    // Play money has to be installed before the tap, because the popup shows the packages of a
    // channel. The last line throws away the requests made so far, so that confirmed() counts from
    // the opened popup on.
    void open(const std::string& channel = "velmor")
    {
        playMoney::install(channel);
        tapOn("Button_user_zuanshi");
        pass(0.5);
        server.requests();
    }

    // Changes to the main scene, which is one of the moments when orders that are still kept get
    // sent again.
    void enterTown()
    {
        SceneManager::tranforScene(scene_mode::main);
        pass(1);
    }

    // Reading the requests also empties the list. That is why some tests call this and ignore the
    // result: it sets the count back to zero.
    int confirmed() // how often since the last call
    {
        return int(std::ranges::count(server.requests(), "pay.OrderPaidReq", &GameServer::Request::name));
    }

    static std::string offer(int id) { return package(id).get<Widget>("Label_Preferential").text(); }
    // A hidden label counts as "", whatever text it still holds.
    static std::string limit(int id)
    {
        const auto& label = package(id).get<Widget>("Label_Times_Left");
        return label.visible() ? label.text() : "";
    }

    // What the server has booked, not what the client shows; the two are compared where that
    // matters.
    int diamonds() { return server.user("1")->count(server::id::diamonds); }
};

TEST_F(RechargeTest, WhatOpensOverItCanBeSeenAndUsed)
{
    open();
    const auto above = SceneManager::openLayer("GetPackageLayer");
    pass(0.5);
    look("recharge-below");
    tapOn(above->get<Widget>("Button_Close"));
    EXPECT_FALSE(above->onStage());
    EXPECT_TRUE(stage::runningScene()->findNode("Panel_Title"));
}

TEST_F(RechargeTest, APurchaseShowsInThePopupAtOnce)
{
    open();
    look("recharge");
    // The address is remembered to prove, after two purchases, that the row was updated in place
    // and not built anew.
    const Widget* const node = &package(smallest);
    EXPECT_EQ(offer(smallest), "首次购买额外赠送60钻石");
    EXPECT_EQ(limit(smallest), "（限购1次）");
    // The first purchase brings 60 diamonds and the extra 60 that the offer promises, together
    // 120. The second brings the plain 60, and the offer and the limit have changed accordingly.
    for (const int more : {120, 60}) {
        const int before = diamonds();
        tapOn(package(smallest));
        // A purchase shows two alerts in turn: the question of the play money, then the success.
        // If the first were missing, the second comparison would fail too.
        EXPECT_EQ(agree(), "模拟支付\n60钻石，6元");
        EXPECT_EQ(agree(), "充值成功");
        EXPECT_EQ(diamonds(), before + more);
        EXPECT_EQ(cUserData::diamonds(), diamonds());
        EXPECT_EQ(confirmed(), 1);
        EXPECT_EQ(RechargeManager::getVelmorPayInfo(), "");
        EXPECT_EQ(RechargeManager::getSendPayStatus(), "done");
    }
    EXPECT_EQ(&package(smallest), node);
    EXPECT_EQ(offer(smallest), "可获得60钻石");
    EXPECT_EQ(limit(smallest), "");
    EXPECT_EQ(text("Label_VIP_Progress"), "570/1000");

    tapOn(package(card));
    agree();
    EXPECT_EQ(agree(), "充值成功");
    EXPECT_EQ(offer(card), "剩余30天\n每日至【日常】中领取");
    look("recharge-bought");

    // Forgets the request of the card just bought, so that the zero below speaks of the cancelled
    // purchase alone.
    confirmed();
    tapOn(package(smallest));
    cancel();
    EXPECT_EQ(confirmed(), 0);
    tapOn("Panel_Title/Button_Close");
    pass(0.1);
    EXPECT_FALSE(popup());
}

TEST_F(RechargeTest, PrivilegesLeadIntoTheDiamondShopAndThatBack)
{
    open();
    // Counted with the popup open. Going round twice and coming back to the same number shows that
    // neither layer stays behind under the other.
    const std::size_t layers = stage::runningScene()->children().size();
    for (int n = 0; n < 2; ++n) {
        tapOn("Button_Privilege");
        pass(0.5);
        EXPECT_TRUE(popup());
        tapOn("Button_VIP_Gift");
        pass(0.5);
        EXPECT_FALSE(popup());
        tapOn("Button_Receive");
        pass(0.5);
        // Has to be an ASSERT: package() below would dereference a null popup.
        ASSERT_TRUE(popup());
        EXPECT_EQ(stage::runningScene()->children().size(), layers) << "nothing is left below";
    }
    tapOn(package(smallest));
    agree();
    EXPECT_EQ(agree(), "充值成功");
    EXPECT_EQ(offer(smallest), "可获得60钻石");
}

// Until the server has acknowledged it the order is kept, where nobody else can read it.
TEST_F(RechargeTest, AnOrderIsKeptUntilTheServerHasAcknowledgedIt)
{
    std::string log;
    logging::setListener([&](std::string_view line) { log += line; });
    open();
    const int before = diamonds();
    // Three tries, three bad outcomes: refused, unanswered, refused. Because one of them got no
    // answer, the server may have booked the order after all, so it remains the current one with
    // the status "sending".
    server.next({.fail = 1});
    server.next({.silent = true});
    server.next({.fail = 1});
    tapOn(package(smallest));
    agree();
    EXPECT_EQ(confirmed(), 3);
    const std::string order = RechargeManager::getVelmorPayInfo();
    // Eleven commas make twelve fields. The order is split by position, so an empty field must not
    // vanish.
    EXPECT_EQ(std::ranges::count(order, ','), 11);
    EXPECT_THAT(order, HasSubstr(",desktop,,")) << "an empty field keeps its place";
    EXPECT_EQ(RechargeManager::getSendPayStatus(), "sending");
    // Searches the files below the test's folder, and after that the log, for a word from the
    // order in plain text. An unreadable file counts as empty.
    for (const auto& file : std::filesystem::recursive_directory_iterator(folder))
        EXPECT_EQ(files::readExact(file.path()).value_or("").find("openkey"), std::string::npos)
            << file.path();
    EXPECT_EQ(log.find("openkey"), std::string::npos);

    while (cAlertLayer::isOpen())
        agree();
    // The tap on the larger package first sends the order that is still waiting. That one fails
    // once and is acknowledged at the second try, which makes two requests; the larger package
    // itself isn't bought. Hence no question of the play money appears, and the balance grows by
    // the 120 of the smallest package.
    server.next({.fail = 1});
    tapOn(package(larger));
    EXPECT_EQ(confirmed(), 2) << "the second one is acknowledged";
    std::vector<std::string> alerts;
    while (cAlertLayer::isOpen())
        alerts.push_back(agree());
    EXPECT_THAT(alerts, Contains("支付正在进行中，请等待上一次支付完成，再次发起支付"));
    EXPECT_THAT(alerts, Not(Contains(HasSubstr("模拟支付"))));
    EXPECT_EQ(diamonds(), before + 120);
    EXPECT_EQ(RechargeManager::getVelmorPayInfo(), "");
}

TEST_F(RechargeTest, ARefusedOrderHoldsUpNoOther)
{
    open();
    const int before = diamonds();
    const auto answerWith = [this](int times) {
        for (int n = 0; n < times; ++n)
            server.next({.fail = 1});
    };
    // Twelve fields separated by commas, beginning with the order's number. The server doesn't
    // know 777.
    const std::string unknown = "777,6,desktop,sign,velmor_006,a,b,c,d,e,1,MQ==";
    // Three refusals without a silence between them. Here the server has answered clearly, so the
    // order no longer counts as the current one and new purchases are possible, though it isn't
    // forgotten, as the logins below show.
    answerWith(3);
    RechargeManager::sendVelmorPayInfo(unknown);
    EXPECT_EQ(confirmed(), 3);
    EXPECT_EQ(RechargeManager::getVelmorPayInfo(), "");
    while (cAlertLayer::isOpen())
        agree();

    tapOn(package(smallest));
    EXPECT_THAT(agree(), HasSubstr("模拟支付")) << "purchases are open again";
    EXPECT_EQ(agree(), "充值成功");
    EXPECT_EQ(diamonds(), before + 120);
    confirmed();

    // A refused order gets one try after a login and its number is told to the player. Entering
    // the town afterwards in the same session must not send it again, so the second count is zero.
    // The second round shows that this holds after another login.
    for (int login = 0; login < 2; ++login) {
        logInAnew();
        EXPECT_EQ(confirmed(), 1) << "one try after each login";
        EXPECT_THAT(agree(), HasSubstr("订单777"));
        EXPECT_FALSE(cAlertLayer::isOpen());
        enterTown();
        EXPECT_EQ(confirmed(), 0);
    }

    // It leaves only when the server names it.
    SceneManager::forgetUser();
    // Now the reply names order 777. One request goes out after the user was forgotten, and the
    // order is gone for good: the next round of forgetting and entering sends nothing.
    server.setReply("pay.OrderPaidRes", {{"order_id", "777"}});
    enterTown();
    EXPECT_EQ(confirmed(), 1);
    SceneManager::forgetUser();
    enterTown();
    EXPECT_EQ(confirmed(), 0);
}

TEST_F(RechargeTest, AnUnansweredOrderStaysTheFirst)
{
    open();
    const std::string order = "777,6,desktop,sign,velmor_006,a,b,c,d,e,1,MQ==";
    // The silence in the middle makes the difference from the test before: the order stays
    // current, and is returned unchanged.
    server.next({.fail = 1});
    server.next({.silent = true});
    server.next({.fail = 1});
    RechargeManager::sendVelmorPayInfo(order);
    EXPECT_EQ(RechargeManager::getVelmorPayInfo(), order);
    // 77 is the beginning of 777. The numbers have to be compared whole, or this reply would
    // strike out an order that it doesn't mean.
    server.push("pay.OrderPaidRes", {{"order_id", "77"}});
    pass(0.2);
    EXPECT_EQ(RechargeManager::getVelmorPayInfo(), order);
    EXPECT_EQ(RechargeManager::getSendPayStatus(), "sending");
    server.push("pay.OrderPaidRes", {{"order_id", "777"}}); // late
    pass(0.2);
    EXPECT_EQ(RechargeManager::getVelmorPayInfo(), "");
    EXPECT_EQ(RechargeManager::getSendPayStatus(), "done");
}

TEST_F(RechargeTest, AFullDiskCostsNoOrder)
{
    open();
    const int before = diamonds();
    tapOn(package(smallest));
    // Set after the question has opened and before it is agreed to, so that writing fails just
    // when the paid order should be kept.
    files::failNext(files::Operation::write, 1000);
    // Four outcomes for three order requests: the one that isn't silent goes to the new connection
    // before the third try. Had it gone to an order, the diamonds would have risen, which the
    // check below excludes.
    for (const bool isSilent : {true, true, false, true}) // the third time over a new connection
        server.next({.silent = isSilent});
    agree();
    EXPECT_EQ(confirmed(), 3);
    EXPECT_EQ(diamonds(), before);
    // The disk works again. The order has outlived the failed writes, and entering the town
    // delivers it with the full 120 diamonds.
    files::failNext(files::Operation::write, 0);
    enterTown();
    EXPECT_EQ(diamonds(), before + 120);
    EXPECT_EQ(RechargeManager::getVelmorPayInfo(), "");
}

TEST_F(RechargeTest, TheTownSendsWhatIsLeftAndNoOrderReplacesAnother)
{
    playMoney::install("velmor");
    // The user's number as decimal digits, in base64, then escaped for an address, since base64
    // can contain characters like + and / that mean something else in a query.
    const std::string user
        = SdkManager::urlEncode(codecs::toBase64(messages::decimal64(kept::userInfo()["user_id"])));
    std::vector<std::string> results;
    for (int n = 0; n < 3; ++n) {
        // Asks the payment server directly and reads the reply as JSON. The popup isn't involved,
        // so results can pile up without being sent.
        const auto ask = [&](const std::string& address) {
            return *json::parse(http::get(services::settings()["paymentServer"].text() + address).body).value;
        };
        const Value order = ask("/order?payment=velmor_006&channel=velmor&user=" + user);
        results.push_back(ask("/charge?order=" + order["order_id"].text())["result"].text());
    }
    const int before = diamonds();
    // Hands over each result twice. Three requests are expected further down, so a duplicate must
    // neither be kept nor sent as a second order.
    for (const std::string& result : results)
        for (int twice = 0; twice < 2; ++twice)
            RechargeManager::keepResult("velmor_006", user, result + "\n");
    RechargeManager::keepResult("velmor_006", user, "\n"); // the user has changed his mind

    // One that was written before orders were encrypted.
    const std::string first = RechargeManager::getVelmorPayInfo();
    // Turns the first order into an old one: the entry under its number, the text up to the first
    // comma, is removed, and the plain text is stored under velmor_payment_info. It must still be
    // found, and still come first.
    credentials::remove("velmor_order_" + first.substr(0, first.find(',')));
    store::set("velmor_payment_info", first);
    EXPECT_EQ(RechargeManager::getVelmorPayInfo(), first);

    server.requests();
    enterTown();
    EXPECT_EQ(confirmed(), 3);
    // The first order carries the extra for a first purchase, the other two don't: 120 + 60 + 60.
    EXPECT_EQ(diamonds(), before + 120 + 60 + 60);
    EXPECT_EQ(RechargeManager::getVelmorPayInfo(), "");
    enterTown();
    EXPECT_EQ(confirmed(), 0);
}

TEST_F(RechargeTest, AfterNinetyMinutesTheChannelWantsANewLogin)
{
    open();
    // The login time is captured once, when the lambda is made, so both offsets count from the
    // same login even though the second tap causes a new one.
    const auto tapAfter = [since = SdkLogin::getSDKLoginTime("plon")](int seconds) {
        clocks::hold(double(since + seconds));
        tapOn(package(smallest));
    };
    // 90 minutes are 5400 seconds. At exactly that age the login still suffices and the purchase
    // begins; one second more leads to the login scene.
    tapAfter(5400);
    EXPECT_TRUE(cAlertLayer::isOpen());
    cancel();
    tapAfter(5401);
    pass(0.1);
    EXPECT_EQ(SceneManager::state().cur_mode, scene_mode::login);
    EXPECT_EQ(SdkLogin::getSDKLoginTime("plon"), clocks::now());
}

TEST_F(RechargeTest, AppleChannelsMakeAnOrderFirst)
{
    struct Case {
        std::string channel;
        int id;
    };
    for (const auto& [channel, id] : {Case{"appstore", 1203}, Case{"pp", 0}}) {
        SCOPED_TRACE(channel);
        const bool isStore = channel == "appstore";
        // The row is copied before its channel is changed, so that the appstore keeps its own. The
        // copy takes over the package's id, which is why 1203 serves for both channels.
        if (!isStore) { // the table has no packages for it
            global_data::vip_buy.set(900, global_data::vip_buy[203].copy());
            global_data::vip_buy[900].set("channel_ab", channel);
        }
        bridge::settings().downloadChannel = channel;
        open(channel);
        const auto buy = [] { tapOn(package(1203)); };
        // Keeps the arguments of the last call with that name. Without such a call the value stays
        // empty and is written as "null", which the check of hideLoadingDialog relies on.
        const auto called = [](std::string_view method) {
            Value arguments;
            for (const bridge::Call& call : bridge::calls())
                if (call.method == method)
                    arguments = call.arguments;
            return json::write(arguments);
        };
        bridge::record(true);
        server.web().next("/pay/order", {.status = 500});
        buy();
        EXPECT_EQ(agree(), "网络连接错误，请重试");
        EXPECT_EQ(called("hideLoadingDialog") != "null", isStore);
        // Three ways of being no order: a record that reports failure, valid JSON of another
        // shape, and text that isn't JSON. They end in the same message, unlike the status 500
        // above, which counts as a network error.
        for (const char* body : {R"({"status": "failure"})", "[]", "?"}) {
            server.web().next("/pay/order", {.body = body});
            buy();
            EXPECT_EQ(agree(), "未能正确获取商品信息，请重试");
        }
        if (isStore) {
            buy();
            EXPECT_THAT(called("onPlaceOrder"),
                AllOf(HasSubstr(R"("orderTotal":3000,"currencyType":"CNY","itemCategory":"钻石")"),
                    HasSubstr(R"("unitPrice":3000,"itemCount":1)")));
            const int before = diamonds();
            agree();
            EXPECT_EQ(agree(), "充值成功");
            EXPECT_EQ(diamonds(), before + 600);
            EXPECT_THAT(
                called("onPay"), HasSubstr(R"("amount":3000,"currencyType":"CNY","payType":"AppStore")"));
        }
        // The next channel needs a popup of its own; popup() would otherwise find this one first.
        tapOn("Panel_Title/Button_Close");
        pass(0.1);
    }
    bridge::settings().paymentUrl = "http://pay.example";
    server.web().requests();
    RechargeManager::doCharge("appstore_030", "MQ==", "local", 30);
    EXPECT_EQ(agree(), "网络连接错误，请重试") << "it isn't encrypted";
}

TEST_F(RechargeTest, WithoutAPaymentChannelNothingIsSold)
{
    // Opens the popup directly, without play money installed before. The tap must end in the
    // message and send nothing to the server.
    Recharge2Java();
    pass(0.5);
    server.requests();
    tapOn(package(1001));
    EXPECT_EQ(agree(), "功能暂未开放");
    EXPECT_THAT(server.requests(), IsEmpty());
}

TEST_F(RechargeTest, OffersAndLevelsFollowWhatTheServerTells)
{
    open();
    // Puts the given fields into the kept user, replaces the list of purchases and then announces
    // the change. The order matters, since the popup reads both when it is notified.
    const auto tell = [](const Value& user, const Value& bought) {
        for (const auto& [name, value] : user.fields())
            kept::userInfo().set(name, value);
        SceneManager::keepData("CommodityBuyInfoRes", bought);
        SceneManager::notifyUpdateUI("purchasesChanged");
    };
    const double now = cUserData::serverNow();
    struct Vip {
        int level, experience;
        std::string shown, next, need, progress;
        double percent;
    };
    // At level 2 with 150 of 300, 150 are needed and the bar stands at 50 percent. From level 15
    // on there is no next level: its labels are hidden, the bar is full and MAX replaces the goal.
    // Level 20 is treated the same way.
    for (const auto& [level, experience, shown, next, need, progress, percent] :
        {Vip{0, 0, "0", "1", "10", "0/10", 0}, Vip{2, 150, "2", "3", "150", "150/300", 50},
            Vip{15, 200000, "15", "", "", "200000/MAX", 100}, Vip{20, 7, "20", "", "", "7/MAX", 100}}) {
        SCOPED_TRACE(level);
        tell({{"vip_level", level}, {"vip_exp", experience}}, Value::list());
        const auto visible = [](std::string_view name) {
            const auto& label = stage::runningScene()->get<Widget>(name);
            return label.visible() ? label.text() : "";
        };
        EXPECT_EQ(visible("VIP_Level_Now"), shown);
        EXPECT_EQ(visible("VIP_Level_Next"), next);
        EXPECT_EQ(visible("Label_VIP_Need_Diamond"), need);
        EXPECT_EQ(visible("Label_VIP_Progress"), progress);
        EXPECT_EQ(stage::runningScene()->get<LoadingBar>("ProgressBar_VIP").percent(), percent);
    }
    look("recharge-highest");

    const std::string usual = global_data::vip_buy[102]["dec"].text();
    // Days are rounded up: one second left is still 1 day, 86,401 seconds are one day and a second
    // and so 2 days. With nothing left the usual description returns.
    for (const auto& [left, shown] : {std::pair{1, "剩余1天\n每日至【日常】中领取"},
             std::pair{86'401, "剩余2天\n每日至【日常】中领取"}, std::pair{0, usual.c_str()}}) {
        tell({{"vip_valid_end", now + left}}, Value::list());
        EXPECT_EQ(offer(card), shown);
    }
    // This is the row of the table itself and not a copy, so the changes below reach the popup.
    // The last line sets the number back to 0 because the table outlives the test.
    const Value monthly = global_data::vip_buy[102], bought = Value::list({{{"key", card}, {"value", 1}}});
    monthly.set("extra_reward_num", 1);
    tell({}, bought);
    EXPECT_EQ(offer(card), usual) << "not its pattern";
    // Three allowed and one bought leave two.
    monthly.set("extra_reward_num", 3);
    tell({}, bought);
    EXPECT_EQ(limit(card), "（限购2次）");
    monthly.set("extra_reward_num", 0);
}

// --- a game that can end at any moment

// The whole game in a process of its own, with the server in another one.
struct Client : StageTest {
    explicit Client(const std::string& folder)
    {
        // The login of the town tests is protected; this local type makes it reachable without a
        // town test being set up.
        struct Login : TownTest {
            using TownTest::logIn;
        };
        // The files must be set to the given folder first, because the settings and the saved game
        // are read from there. That folder is what connects one client with the next.
        files::start(BUILD_DIR "/kit", folder);
        const Value settings = *json::parse(files::readExact(folder + "/settings.json").value()).value;
        cGameSave::reload();
        useSettings(settings, folder);
        playMoney::install("velmor");
        app::start("127.0.0.1", settings["port"].integer());
        frames(2);
        Login::logIn();
        while (cAlertLayer::isOpen())
            agree();
    }
    // Clients are created directly and not run as tests, but the base class demands a body.
    void TestBody() override { }

    static void buy()
    {
        tapOn("Button_user_zuanshi");
        pass(0.5);
        tapOn(package(smallest));
        // Bounded, so that a client whose alerts keep returning still comes to an end.
        for (int n = 0; n < 9 && cAlertLayer::isOpen(); ++n)
            agree();
    }
};

// Is killed after a share of the time that a purchase takes.
[[noreturn]] void buyAndDie(const std::string& folder, double share)
{
    const std::string timeFile = folder + "/time";
    Client client(folder);
    const auto clock = [] {
        return std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count();
    };
    const double begin = clock();
    // The first client finds no time file, sets no timer and buys undisturbed; its duration is
    // written below. Later ones are cut off after their share: with a usual 2 seconds and a share
    // of 0.25 the timer runs for about 0.5 seconds.
    if (const auto usual = files::readExact(timeFile)) {
        // A timer of zero would be switched off instead of firing at once. The lower bound and the
        // added microsecond prevent that.
        const double seconds = std::max(Value(*usual).number() * share, 1e-6);
        const itimerval timer{{}, {time_t(seconds), suseconds_t(std::fmod(seconds, 1) * 1e6) + 1}};
        setitimer(ITIMER_REAL, &timer, nullptr); // nobody handles its signal
    }
    Client::buy();
    if (!files::readExact(timeFile))
        files::writeExact(timeFile, std::to_string(clock() - begin));
    // Ends without destructors or exit handlers, so that even an undisturbed client leaves nothing
    // but what it had already saved.
    std::_Exit(0);
}

[[noreturn]] void lookWhatIsLeft(const std::string& folder)
{
    // A fresh start and login give kept orders their chance to be sent. Exit code 1 tells the
    // parent that one is still waiting.
    Client client(folder);
    std::_Exit(RechargeManager::getVelmorPayInfo().empty() ? 0 : 1);
}

// Either the timer's signal or a regular end with code 0. Death by another signal, such as a
// crash, fails the test.
bool diedOrFinished(int status)
{
    return WIFSIGNALED(status) ? WTERMSIG(status) == SIGALRM : WEXITSTATUS(status) == 0;
}

// KILLS says how often, for whoever has the time.
TEST(PaymentTest, NoneIsLostOrCountedTwiceWhenTheGameIsKilled)
{
    GTEST_FLAG_SET(death_test_style, "threadsafe"); // each client begins this test anew, up to its own line
    const char* const kills = std::getenv("KILLS");
    const int times = kills ? std::atoi(kills) : 6;
    // Set by the parent further down and inherited by its clients. They run this function from the
    // top as well, and by this variable they find the folder and know that a server is already
    // running.
    const char* const given = std::getenv("PAYMENT_TEST");
    const std::string folder = given ? given : testing::TempDir() + "payments_" + std::to_string(getpid());
    std::optional<GameServer> server;
    // Only the parent has a server. In a client the optional stays empty, which does no harm
    // because it exits inside its own EXPECT_EXIT, before the server is used below.
    if (!given) {
        server.emplace(GameServer::Settings{PROJECT_DIR "/server", BUILD_DIR "/kit"});
        Value settings = server->web().clientSettings();
        settings.set("port", server->port());
        std::filesystem::create_directories(folder);
        files::writeExact(folder + "/settings.json", json::write(settings), files::Readers::owner);
        setenv("PAYMENT_TEST", folder.c_str(), 1);
    }

    // By default seven purchases, with shares from 0 over 1/6 up to 1. The one with n = 0 is the
    // undisturbed one that measures the time.
    for (int n = 0; n <= times; ++n)
        EXPECT_EXIT(buyAndDie(folder, double(n) / times), diedOrFinished, "");
    EXPECT_EXIT(lookWhatIsLeft(folder), testing::ExitedWithCode(0), "");

    const auto user = server->user("1");
    // An order is open when it was paid for but its diamonds weren't given. None may be left, and
    // the purchases counted for the user must equal the paid orders: fewer would mean a loss, more
    // a double count.
    int paid = 0, open = 0;
    for (const Value& order : user->world["pay"]["orders"]) {
        paid += order["paid"].truth();
        open += order["paid"].truth() && !order["given"].truth();
    }
    EXPECT_GT(paid, 0);
    EXPECT_EQ(open, 0);
    EXPECT_EQ((*user)["pay"]["bought"][smallest], Value(paid));
    EXPECT_EQ(user->balance(server::id::channelDiamonds), 60 * paid);
    if (kills)
        std::printf("%d purchases, %d of them paid\n", times + 1, paid);
    // Otherwise a repetition in this process would take itself for a client and start no server.
    unsetenv("PAYMENT_TEST");
    std::filesystem::remove_all(folder);
}

}
