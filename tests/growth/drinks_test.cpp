// Experience potions and sports drinks: who gets how many, what stops him, and what the server hears of it.
#include "engine/widgets/bars.h"
#include "foundation/data/global_data.h"
#include "foundation/user/kept.h"
#include "growth/drinks/player_center_add_exp_node.h"
#include "growth/drinks/player_center_add_power_node.h"
#include "growth/player_center_main_layer.h"
#include "modes/support.h"
#include "protocol/actions/team.h"

namespace {

using GuideManager::mode;
using testing::ElementsAre;
using testing::IsEmpty;

constexpr int first = 100013, second = 100173, training = 100194;

class PlayerDrinksTest : public ModeTest {
protected:
    // Set on the server before any screen opens, so the player arrives in the roster already in
    // training.
    PlayerDrinksTest() { server.user("1")->role(training).set("role_status", "kUpdateTastics"); }

    // The requests that entering the roster causes are taken away before the button is tapped, so
    // told() starts from there.
    void open(std::string_view button)
    {
        SceneManager::tranforScene(scene_mode::player_cover);
        pass(1.5);
        server.requests();
        tapOn(button);
        pass(0.1);
    }
    void openPotions() { open("Button_Level_Update"); }
    void openSportsDrinks() { open("Button_Physical_Power"); }

    // Looks in the one list of cards that the roster and the drinks screens share, so it works on
    // both. An unknown player throws, which names him in the failure.
    static PlayerCenterNodeLayer& card(int player)
    {
        for (const auto& card : *PlayerCenterMainLayer::scrolltb())
            if (card->tag() == player)
                return *card;
        throw std::runtime_error("no card of " + std::to_string(player));
    }
    static std::string bar(int player)
    {
        return card(player).get<Widget>("AtlasLabel_progressbar_num_youhao").text();
    }
    static std::size_t shown()
    {
        const auto& cards = *PlayerCenterMainLayer::scrolltb();
        // Cards that a screen doesn't offer stay in the list but are hidden, so its size alone
        // wouldn't tell.
        return std::size_t(std::ranges::count_if(cards, [](const auto& card) { return card->visible(); }));
    }
    static std::string held(int size)
    {
        return text("Slice9_Background_Stamina_0" + std::to_string(size) + "/Liquid_Medicine_Number_02");
    }

    // Leaves the finger down. The caller has to end it with letGo(), which lifts it at the same
    // point of the card.
    static void hold(int player, double seconds)
    {
        stage::touchBegan(card(player).screenPoint({75, 118}));
        pass(seconds);
    }
    static void letGo(int player)
    {
        stage::touchEnded(card(player).screenPoint({75, 118}));
        frames(1);
    }
    // The clock's next second has just begun.
    static void awaitSecond()
    {
        // Runs frames until the clock reads differently. What follows then has nearly a whole
        // second before the next change, which tests with short waits depend on.
        for (const auto now = clocks::now(); clocks::now() == now;)
            frames(1);
    }

    // {player, how many of each size} for each request.
    std::vector<std::string> told()
    {
        // Taking the requests also clears them, so some tests call this just to drop what came
        // before. Requests without an item list are passed over, and "100013 1 2 0" means one
        // small, two medium and no large drink for that player.
        std::vector<std::string> requests;
        for (const GameServer::Request& request : server.requests()) {
            if (!request.fields.has("item_list"))
                continue;
            std::string drunk = request.fields["role_id"].text();
            for (const Value& drink : request.fields["item_list"])
                drunk += " " + drink["res_val"].text();
            requests.push_back(drunk);
        }
        return requests;
    }
};

TEST_F(PlayerDrinksTest, ATapGivesOnePotionAndTheNextPlayerSendsThem)
{
    openPotions();
    look("exp");
    EXPECT_EQ(text("Label_total_num"), "20");
    EXPECT_EQ(shown(), 20U);
    EXPECT_EQ(bar(first), "0/6120");
    EXPECT_EQ(held(1) + " " + held(2) + " " + held(3), "40 12 1");

    awaitSecond();
    // The first potion is a small one worth 100, the next two are medium ones worth 500 each,
    // which makes 1100. The card and the numbers held change at once, while the server hears
    // nothing yet.
    tapOn(card(first));
    tapOn("Slice9_Background_Stamina_02");
    tapOn(card(first));
    tapOn(card(first));
    pass(0.2);
    look("exp-drinking");
    EXPECT_EQ(bar(first), "1100/6120");
    EXPECT_EQ(held(1) + " " + held(2), "39 10");
    EXPECT_THAT(told(), IsEmpty());

    // Tapping another player sends what the first has drunk. This tap also gives the second a
    // medium potion, which waits in turn until someone else is tapped.
    tapOn(card(second));
    EXPECT_THAT(told(), ElementsAre("100013 1 2 0"));
    EXPECT_EQ(kept::role(first)["exp"], Value(1100));
    EXPECT_EQ(server.user("1")->count(403005), 10);
    tapOn(card(first));
    tapOn(card(second));
    EXPECT_THAT(told(), ElementsAre("100173 0 1 0", "100013 0 1 0"));
}

TEST_F(PlayerDrinksTest, WhatWasRefusedGoesOnceMoreWhenTheScreenCloses)
{
    openPotions();
    tapOn(card(first));
    // Applies to the next request, which the tap on the second player sends for the first.
    server.next({.fail = 1});
    tapOn(card(second));
    confirmOne();
    // Drops the refused request, so that what is left comes from closing alone.
    told();
    tapOn("Button_Close");
    auto requests = told();
    // Both players have a potion to send and their order isn't part of the rule, so the requests
    // are sorted before they are compared.
    std::ranges::sort(requests);
    EXPECT_THAT(requests, ElementsAre("100013 1 0 0", "100173 1 0 0"));
    EXPECT_EQ(server.user("1")->count(403004), 38);
    EXPECT_EQ(kept::itemCount(403004), 38);
}

TEST_F(PlayerDrinksTest, WhatTheServerDoesNotAnswerIsDrunkOnce)
{
    openPotions();
    tapOn("Slice9_Background_Stamina_02");
    for (int potion = 0; potion < 3; ++potion)
        tapOn(card(first));
    // The server carries the request out but its reply is lost. Sending it again would take the
    // three potions twice: 12 - 3 - 1 = 8 is right, and a repeat would leave 5.
    server.next({.cut = true});
    tapOn(card(second));
    confirmOne();
    pass(1);
    EXPECT_EQ(held(2), "8") << "and one for the second";
    EXPECT_EQ(bar(first), "1500/6120");
    tapOn("Button_Close");
    EXPECT_EQ(server.user("1")->count(403005), 8);
    EXPECT_EQ(kept::itemCount(403005), 8);
}

TEST_F(PlayerDrinksTest, TheCardsShowWhatIsToldAnewHereAndBackInTheRoster)
{
    const auto level = [] { return card(first).get<Widget>("AtlasLabel_player_level").text(); };
    openPotions();
    tapOn(card(first));
    // The new 300 comes from the server, and the unsent potion's 100 is added on top, which gives
    // 400. That potion is still sent afterwards, as one.
    setRole(first, "exp", 300);
    setRole(first, "stars", 5);
    tellAnew([] { Actions::RoleInfoReq(); });
    EXPECT_TRUE(card(first).get<Widget>("ImageView_star5").visible());
    EXPECT_EQ(bar(first), "400/6120") << "with what isn't sent yet";
    tapOn(card(second));
    EXPECT_THAT(told(), ElementsAre("100013 1 0 0"));

    tapOn("Button_Close");
    pass(0.1);
    setRole(first, "level", 44);
    tellAnew([] { Actions::RoleInfoReq(); });
    EXPECT_EQ(level(), "44");
}

TEST_F(PlayerDrinksTest, MorePotionsFromTheDiamondShopAreThereAtOnce)
{
    openPotions();
    tapOn(card(first));
    // One of 40 is drunk but not sent, and 5 arrive: 40 - 1 + 5 = 44. Showing the kept count alone
    // would give the drunk one back.
    kept::receive(Value::list({{{"res_id", 403004}, {"res_val", 5}}}));
    EXPECT_EQ(held(1), "44");
}

TEST_F(PlayerDrinksTest, AHeldCardDrinksFromTheNextSecondOn)
{
    openPotions();
    awaitSecond();
    // Until the clock's next second the finger may still be meant as a tap, so nothing is drunk in
    // the first 0.9 seconds.
    hold(first, 0.9);
    EXPECT_EQ(held(1), "40");
    pass(0.4);
    const double left = Value(held(1)).number();
    // The number drunk depends on how the frames fall, so a range is checked and not an exact
    // count.
    EXPECT_LT(left, 37);
    EXPECT_GT(left, 25);
    letGo(first);
    EXPECT_EQ(Value(held(1)).number(), left) << "none for lifting the finger";

    // Three seconds are enough to drink all that is left. The count stops at 0 and the toast tells
    // why.
    hold(first, 3);
    EXPECT_EQ(held(1), "0");
    EXPECT_EQ(toast(), "小量经验药水不足");
    letGo(first);

    // Whoever scrolls gives nothing.
    const Vec2 middle = card(first).screenPoint({75, 118});
    tapOn("Slice9_Background_Stamina_02");
    drag(middle, middle + Vec2{0, 60});
    // Waits longer than a hold needs to begin, so a drag that was taken for one would show in the
    // count.
    pass(1.5);
    EXPECT_EQ(held(2), "12");
}

TEST_F(PlayerDrinksTest, LevelsArePassedUpToTheUsersLimit)
{
    // At the user's level 32 players may reach 32, which takes 7090.
    const struct {
        int level, exp, held;
        double worth;
        std::string bar, level2, toast;
    } cases[]{
        {30, 6000, 1, 120, "6120/6120", "30", ""},
        {30, 6000, 1, 121, "1/6590", "31", ""},
        {31, 0, 1, 6590 + 7090 + 5, "7089/7090", "32", ""},
        {32, 7089, 1, 100, "7089/7090", "32", "球队32级时，球员最高可以升到32级"},
        {32, 0, 0, 100, "0/7090", "32", "小量经验药水不足"},
    };
    SceneManager::tranforScene(scene_mode::player_cover);
    pass(1.5);
    // From 6000, 120 fill the bar at 6120 without a new level, and 121 lead to level 31 with 1
    // left over. In the third row 6590 pass level 31, and the remaining 7095 are cut to 7089, one
    // below what 32 takes. From there a further potion is refused.
    for (const auto& wanted : cases) {
        SCOPED_TRACE(wanted.bar);
        // The card stands alone with a record made for the row, so neither the roster nor the
        // server has a part in the result.
        PlayerCenterNodeLayer widget;
        widget.bind(
            {{"role_template_id", first}, {"stars", 1}, {"level", wanted.level}, {"exp", wanted.exp}}, {});
        // Just the first size is filled in, because drink(0) below uses no other.
        Drinks potions{{{403004, "小量经验药水不足", wanted.worth, double(wanted.held)}, {}, {}}};
        PlayerCenterAddExpNode player(widget, potions);
        // A potion counts as drunk exactly in the rows that expect no toast.
        EXPECT_EQ(player.drink(0), wanted.toast.empty());
        EXPECT_EQ(widget.get<Widget>("AtlasLabel_progressbar_num_youhao").text(), wanted.bar);
        EXPECT_EQ(widget.get<Widget>("AtlasLabel_player_level").text(), wanted.level2);
        EXPECT_EQ(toast(), wanted.toast);
        // Lets a toast disappear before the next row reads its own.
        pass(2.5);
    }

    PlayerCenterNodeLayer widget;
    widget.bind({{"role_template_id", first}, {"stars", 1}, {"level", 80}}, {});
    // No potions are held either, yet the message is about the full level, so that is checked
    // before the supply.
    Drinks none{};
    EXPECT_FALSE(PlayerCenterAddExpNode(widget, none).drink(0));
    EXPECT_EQ(text("Mention_Text"), "等级已满");
}

TEST_F(PlayerDrinksTest, WhatTheServerRefusesIsSentAgain)
{
    openPotions();
    awaitSecond();
    tapOn(card(first));
    server.next({.fail = 1});
    tapOn(card(second));
    pass(0.5);
    tapOn("Button_Sure");
    pass(0.5);
    // The kept player still has 0 because the server has agreed to nothing. The card goes on
    // showing the 100 that are waiting to be sent.
    EXPECT_EQ(kept::role(first)["exp"], Value(0));
    EXPECT_EQ(bar(first), "100/6120");
    awaitSecond();
    // Adds a second small potion to the refused one. This tap also sends the other player's
    // potion, which told() drops, so closing has one request left, with both potions in it.
    tapOn(card(first));
    told();
    tapOn("Button_Close");
    EXPECT_THAT(told(), ElementsAre("100013 2 0 0"));
}

TEST_F(PlayerDrinksTest, ALateReplyForAnotherPlayerChangesNobody)
{
    openPotions();
    // The reply names the second player although the first one's potion was sent. Neither may take
    // its level 9.
    server.setReply("role.IncRoleExpRes", {{"role_id", second}, {"exp", 5}, {"level", 9}});
    tapOn(card(first));
    tapOn("Button_Close");
    EXPECT_EQ(kept::role(first)["level"], Value(30));
    EXPECT_EQ(kept::role(second)["level"], Value(29));
}

TEST_F(PlayerDrinksTest, TheRosterGetsItsCardsBack)
{
    openPotions();
    EXPECT_EQ(bar(training), "战术训练中...");
    tapOn("Equipment_Button_Zf");
    pass(0.1);
    look("exp-centres");
    EXPECT_EQ(text("Label_total_num"), std::to_string(shown()));
    EXPECT_LT(shown(), 20U);
    // Keeps the address of the card. The comparison after closing shows that the roster gets the
    // same object back and not a new one.
    const auto* const sameCard = &card(first);
    tapOn("Button_Close");
    pass(0.5);
    look("exp-closed");
    EXPECT_THAT(told(), IsEmpty());
    EXPECT_EQ(&card(first), sameCard);
    // The 5 cards that the drinks screen had hidden are visible again, and the next two lines
    // check that a changed label and a moved bar are as the roster needs them.
    EXPECT_EQ(shown(), 25U);
    EXPECT_EQ(card(training).get<Widget>("Text_Friendly").text(), "碎片");
    EXPECT_EQ(card(training).get<Widget>("AtlasLabel_progressbar_num_youhao").position().x, 88);

    Value opened;
    // Replaces the player's screen with a bare node that notes whose id it was opened with.
    SceneManager::registerLayer("TeamPlayerInfo", [&](const Value& player, const auto&) {
        opened = player["id"];
        return std::make_shared<Node>();
    });
    tapOn(card(first));
    EXPECT_EQ(opened, Value(first)) << "a tap leads to the player again";
}

TEST_F(PlayerDrinksTest, SportsDrinksBringBackEnergy)
{
    setRole(first, "energy", 30);
    openSportsDrinks();
    look("power");
    EXPECT_EQ(bar(first), "30/200");
    EXPECT_TRUE(card(first).get<Widget>("Panel_Energy").visible()) << "it covers what the roster told";
    // One small drink brings 20, so 30 becomes 50.
    tapOn(card(first));
    EXPECT_EQ(bar(first), "50/200");
    // Sports drinks flow at once, without waiting for the next second: 0.35 seconds give three,
    // which is 60 more and makes 110.
    hold(first, 0.35);
    EXPECT_EQ(std::ranges::count_if(card(first).children(),
                  [](const auto& part) { return dynamic_cast<const Effect*>(part.get()) != nullptr; }),
        1)
        << "more lights would hide him";
    letGo(first);
    EXPECT_EQ(bar(first), "110/200") << "one in each tenth of a second";
    look("power-drinking");

    tapOn("Slice9_Background_Stamina_03");
    // The large drink stops at the cap of 200. The next tap finds him full, so it takes no drink
    // and the number held stays at 1.
    tapOn(card(first));
    EXPECT_EQ(bar(first), "200/200");
    tapOn(card(first));
    EXPECT_EQ(toast(), "球员体力充沛,不需要继续补充");
    EXPECT_EQ(held(3), "1");
    // The button's name has a small c here, unlike the one on the potions screen.
    tapOn("Button_close");
    // The tap and the hold go together as 1 + 3 = 4 small drinks, with the one large drink in the
    // same request.
    EXPECT_THAT(told(), ElementsAre("100013 4 0 1"));
    EXPECT_EQ(kept::role(first)["energy"], Value(200));
    EXPECT_FALSE(card(first).get<Widget>("Panel_Energy").visible());
}

TEST_F(PlayerDrinksTest, TheTutorialLeadsThroughTheDrinks)
{
    // The guide layer is held weakly, so it counts as pointing only while the layer is alive.
    const auto points = [] { return !GuideManager::state().guideLayer.expired(); };
    // The guide's state is shared, so the test starts from an empty one.
    GuideManager::state() = {};
    openSportsDrinks();
    GuideManager::gotoGuide(mode::power);
    tapOn(card(first));
    EXPECT_TRUE(points()) << "at the button that leads back";
    tapOn("Button_close");
    EXPECT_EQ(server.user("1")->records["guide"]["user_guide_progress"], Value(399));
    EXPECT_FALSE(points());

    GuideManager::gotoGuide(mode::exp_begin);
    SceneManager::openLayer("PlayerCenterAddExpLayer");
    EXPECT_TRUE(points()) << "at a position";
    // Without removing the layer first, the check below would be met by the old one and would not
    // show that a new one has come.
    GuideManager::removeGuide();
    stage::runningScene()->get<Widget>("Equipment_Button_All").tap();
    EXPECT_TRUE(points()) << "at a player";
    GuideManager::removeGuide();
    tapOn(card(first));
    // Giving the potion takes the tutorial on to its next section.
    EXPECT_TRUE(GuideManager::isSection(mode::exp_other));
}

}
