// The currency bar, and the checks whether the user can pay.
#include "foundation/popups/ui_property.h"
#include "foundation/screens/game_common.h"

#include "foundation/data/global_data.h"
#include "foundation/device/native.h"
#include "foundation/support.h"
#include "foundation/user/kept.h"

namespace {

// The offers that the game would show are written down instead: the kind for an exchange and -1
// for a purchase of action points.
class CurrencyTest : public GameTest {
protected:
    CurrencyTest()
    {
        global_data::load();
        native::install();
        // The hooks are global, so leftovers of another test are cleared before the one needed
        // here is set.
        game_common::hooks() = {};
        game_common::hooks().exchangeLayer = {.showExchange = [this](int kind) { offers.push_back(kind); },
            .purchaseAP = [this] { offers.push_back(-1); }};
        // With the clock held, action points come back only when a test advances it.
        clocks::hold(1'700'000'000);
        cUserData::reset();
    }
    // The hooks hold lambdas that capture this fixture and must not outlive it.
    ~CurrencyTest() override { game_common::hooks() = {}; }

    // Looks for an alert in the running scene and gives "" when there is none, so tests can also
    // check that nothing was said.
    std::string shownAlert() const
    {
        const auto* const text = stage::runningScene()->findNode("Mention_Text");
        return text ? dynamic_cast<const Widget&>(*text).text() : "";
    }

    std::vector<int> offers;
};

}

TEST_F(CurrencyTest, CountsAllKindsOfDiamonds)
{
    // 60 bought and 40 given diamonds make exactly 100: that is enough for 100 and one short of
    // 101.
    cUserData::user().gem = 60;
    cUserData::user().gift_gem = 40;
    EXPECT_TRUE(game_common::checkGemSufficence(100));
    EXPECT_EQ(shownAlert(), "");
    EXPECT_FALSE(game_common::checkGemSufficence(101));
    EXPECT_EQ(shownAlert(), global_data::game_text["NOT_ENOUGH_GEM"]["TEXT"].text());
}

TEST_F(CurrencyTest, OffersActionPointsAtOnce)
{
    cUserData::setActionPoint(5);
    // Three intervals restore three points, so the user has 5 + 3 = 8. The points are counted at
    // the moment of the check, without any frame in between.
    clocks::advance(3 * global_data::initial["MOVE_RESTORE_INTERVAL"]["value"].number());
    EXPECT_TRUE(game_common::checkAcitonPointSufficence(8));
    EXPECT_TRUE(offers.empty());
    EXPECT_FALSE(game_common::checkAcitonPointSufficence(9));
    EXPECT_EQ(offers, std::vector{-1});
    EXPECT_EQ(shownAlert(), "");
}

TEST_F(CurrencyTest, TakesSpentItemsOffTheList)
{
    // Builds lists in the form in which the server's items are kept.
    const auto items = [](std::initializer_list<std::pair<int, int>> counts) {
        const Value list = Value::list();
        for (const auto& [id, count] : counts)
            list.push({{"item_template_id", id}, {"item_count", count}});
        return list;
    };
    // The list covers the odd cases: 1 is used up exactly, 2 is overdrawn, 3 appears twice and
    // loses 4 - 1 - 1 = 2, and 9 isn't owned. Entries that reach zero or less go, and 4 is left
    // alone.
    const Value spent = items({{1, 5}, {2, 9}, {3, 1}, {3, 1}, {9, 1}});
    game_common::updateItemInfoRes(spent);
    // Spending before any items have been kept must not create a list.
    EXPECT_FALSE(kept::items());

    kept::takeItems(items({{1, 5}, {2, 3}, {3, 4}, {4, 1}}));
    game_common::updateItemInfoRes(spent);
    EXPECT_EQ(kept::items(), items({{3, 2}, {4, 1}}));
}

TEST_F(CurrencyTest, TheBarFollowsTheUserAndItsButtonsLeadToMore)
{
    scene->setName("MainScene");
    const auto bar = cUIProperty::createUserPropertyOn(*scene);
    // Changed after the bar was made: the bar has to pick it up with the next frame, and rounds
    // 12.2 up to 13.
    cUserData::user().gold = 12.2;
    stage::frame();
    EXPECT_EQ(bar->get<Widget>("Label_user_gold").text(), "13");
    tapOn("Button_gold_add");
    tapOn("Button_tili_add");
    EXPECT_EQ(offers, (std::vector{1, 2}));

    // The recharge layer opens only after the server has told its time. With that request refused
    // the button must do nothing, and it must work again later.
    refused = {"server_time.ServerTimeReq"};
    SceneManager::registerLayer("recharge_layer", [](const Value&, const SceneManager::Answer&) {
        auto shop = std::make_shared<Node>();
        shop->setName("recharge");
        return shop;
    });
    tapOn("Button_user_zuanshi");
    EXPECT_FALSE(scene->findNode("recharge"));
    refused = {};
    tapOn("Button_user_zuanshi");
    EXPECT_TRUE(scene->findNode("recharge"));
}

TEST_F(CurrencyTest, OutsideOfTheTownTheBarMovesToTheScene)
{
    // Puts the bar on a child of the scene, not on the scene itself, so that a later move shows in
    // its parent. The scene fades in as usual.
    const auto place = [](std::string_view name) {
        const auto shown = std::make_shared<Scene>(name);
        stage::replace(shown, stage::usualFade);
        frames(2);
        return cUIProperty::createUserPropertyOn(shown->make<Node>());
    };
    const auto inTown = place("MainScene");
    // Longer than the half second after which a bar elsewhere moves.
    pass(1.2);
    EXPECT_NE(inTown->parent(), stage::runningScene().get());

    const auto inShop = place("sceneShop");
    Node* const first = inShop->parent();
    pass(0.2);
    // Covers the scene before the bar's half second is over, so the move falls due while scenes
    // are changing.
    stage::push(std::make_shared<Scene>("over"), 0);
    stage::frame();
    stage::pop(0.9); // a long fade: the bar waits for its end
    // 0.2 and 0.7 seconds are well past the half second, yet the fade of 0.9 is still running, so
    // the bar must not have moved.
    pass(0.7);
    EXPECT_EQ(inShop->parent(), first);
    pass(0.5);
    ASSERT_NE(inShop->parent(), first);
    // The bar now belongs to the scene and has to survive the end of its first parent.
    first->removeSelf();
    cUserData::user().gold = 77;
    frames(2);
    EXPECT_EQ(inShop->get<Widget>("Label_user_gold").text(), "77") << "it goes on after its move";
}

TEST_F(CurrencyTest, TheBarStaysBelowAPopupThatHasBeenOpenedMeanwhile)
{
    const auto shop = std::make_shared<Scene>("sceneShop");
    stage::replace(shop);
    stage::frame();
    const auto bar = cUIProperty::createUserPropertyOn(shop->make<Node>());
    Node* const screen = bar->parent();
    // Made after the bar, hence above it. Moving to the end of the scene's children would put the
    // bar on top of this popup.
    const auto& popup = shop->make<Node>();
    pass(1);
    EXPECT_NE(bar->parent(), screen);
    EXPECT_EQ(shop->children().back().get(), &popup);
}

TEST_F(CurrencyTest, TheBarStaysBehindWhenItsSceneGivesWayInThatVeryMoment)
{
    // The exact frame of the move isn't assumed; the loop tries ten neighbouring ones so that one
    // of them meets it.
    for (int wait = 10; wait < 20; ++wait) { // frames; it moves after half a second
        const auto left = std::make_shared<Scene>("sceneShop"), next = std::make_shared<Scene>("next");
        stage::replace(left);
        stage::frame();
        cUIProperty::createUserPropertyOn(left->make<Node>());
        frames(wait);
        // Replaces the scene from a timer, so the change happens inside a frame, close to the
        // bar's own move. The bar must not turn up in the new scene.
        timers::after(0, [&] { stage::replace(next); });
        frames(2);
        EXPECT_TRUE(next->children().empty()) << wait;
    }
}
