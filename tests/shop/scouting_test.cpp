// The scouts, played against a game server on the loopback: when draws are free, what they bring, and how
// that is revealed.
#include "app/everything.h"
#include "core/clock.h"
#include "core/random.h"
#include "core/text.h"
#include "engine/widgets/button.h"
#include "engine/widgets/panel.h"
#include "engine/widgets/scroll_view.h"
#include "foundation/data/global_data.h"
#include "foundation/screens/alert_layer.h"
#include "foundation/user/kept.h"
#include "foundation/user/user_data.h"
#include "protocol/actions/shops.h"
#include "protocol/actions/team.h"
#include "shop/scouting/draw_results_layer.h"
#include "shop/scouting/found_card.h"
#include "tutorial/guide_manager.h"

using GuideManager::mode;
using scouting::Drawn;
using scouting::Shown;
using testing::ElementsAre;

namespace {

constexpr int drink = 403001, medal = 404003, book = 421001, centre = 100013, guard = 100206;

class ScoutingTest : public TownTest {
protected:
    ScoutingTest() { GuideManager::guideFinish(); }

    static Widget& widget(std::string_view name) { return stage::runningScene()->get<Widget>(name); }
    // A node can be visible itself and still not be seen because something above it is hidden, so
    // the whole chain of parents is checked.
    static bool isShown(std::string_view name)
    {
        for (const Node* node = &widget(name); node; node = node->parent())
            if (!node->visible())
                return false;
        return true;
    }

    // Asks the server for the state of the draws and leaves half a second for the answer and the
    // screen.
    static void open()
    {
        Actions::ScoutInfoReq();
        pass(0.5);
    }

    // Until the last card lies there, and the buttons have appeared.
    static void reveal()
    {
        // Waits at most 60 seconds, so that a reveal that hangs fails the check below instead of
        // blocking the run. The further second lets the buttons settle before a test taps on them.
        for (int second = 0; second < 60 && !isShown("Button_confirm"); ++second)
            pass(1);
        EXPECT_TRUE(isShown("Button_confirm"));
        pass(1);
    }

    // Builds a list of things in the form in which the server's replies carry them.
    static Value things(std::initializer_list<std::pair<int, int>> list)
    {
        const Value all = Value::list();
        for (const auto& [id, count] : list)
            all.push({{"item_template_id", id}, {"item_count", count}});
        return all;
    }

    // It turns by chance, too.
    static void keepBannerStill()
    {
        // Tries a seed: 20 numbers from 1 to 100 are drawn, and none may be below 20. If they are
        // evenly spread, about one seed in 70 passes (0.81 to the power of 20), so the search is
        // short.
        const auto stays = [](std::uint64_t seed) {
            chance::seed(seed);
            int lowest = 100;
            for (int second = 0; second < 20; ++second)
                lowest = std::min(lowest, chance::integer(1, 100));
            return lowest >= 20;
        };
        std::uint64_t seed = 1;
        while (!stays(seed))
            ++seed;
        // The trial has used up the numbers it looked at. Seeding again puts them back in front of
        // the banner.
        chance::seed(seed);
    }

    // A player who shows himself on the whole screen, and his name.
    static std::size_t announced()
    {
        // Counts the children of the first such layer: 2 are the player and his name. 0 means that
        // no layer is there, or that it is empty.
        for (const auto& child : stage::runningScene()->children())
            if (dynamic_cast<const ShowLayer*>(child.get()))
                return child->children().size();
        return 0;
    }

    // The text of a name ends with the count, so tests that use different counts can tell cards of
    // the same thing apart. Hidden cards are left out.
    static std::vector<std::string> shownCards()
    {
        std::vector<std::string> names;
        for (const auto& card : widget("Scroll_Panel").children())
            if (const auto* const name = card->find<Widget>("Text_Name"); name && card->visible())
                names.push_back(name->text());
        return names;
    }
};

TEST_F(ScoutingTest, TellsWhenDrawsAreFree)
{
    struct Case {
        int kind, used, wait;
        std::string time, free, price; // "" for what isn't shown
    };
    open();
    // The wait of 90061 seconds is 25 hours, 1 minute and 1 second, and hours run on past 24. Kind
    // 1 has five free draws: with five used, no countdown appears even if there is a wait, and the
    // price stays. Kind 3 has a single one.
    for (const auto& [kind, used, wait, time, free, price] : {
             Case{1, 1, 90061, "25:01:01", "", "10000"},
             Case{1, 5, 90061, "", "免费次数：0/5", "10000"},
             Case{1, 1, 0, "", "免费次数：4/5", "免费"},
             Case{1, 5, 0, "", "免费次数：0/5", "10000"},
             Case{3, 1, 60, "00:01:00", "", "280"},
             Case{3, 0, 0, "", "免费次数：1/1", "免费"},
             Case{3, 1, 0, "", "免费次数：0/1", "280"},
         }) {
        SCOPED_TRACE(text::format("%d: %d used, %d seconds", {kind, used, wait}));
        // The reply is handed straight to the screen, so each case is independent of what the
        // server would say.
        SceneManager::notifyUpdateUI("SyncCardInfoRes",
            Value::list({{{"draw_card_type", kind}, {"free_count", used}, {"timeout", wait}}}));
        const std::string panel = kind == 1 ? "Panel_Top/" : "Panel_Bottom/",
                          coin = kind == 1 ? "Gold" : "Diamond";
        // A hidden label gives "", which is how the table writes what isn't shown.
        const auto shown
            = [&](const std::string& name) { return isShown(panel + name) ? text(panel + name) : ""; };
        EXPECT_EQ(shown("Text_Time"), time);
        EXPECT_EQ(isShown(panel + "Text_Time_2"), !time.empty());
        EXPECT_EQ(shown("Text_Free_Times_" + coin), free);
        EXPECT_EQ(shown("Background_Price_" + coin + "/Text_Price"), price);
    }
    EXPECT_EQ(text("Background_Price_Gold_10/Text_Price"), "90000");
    EXPECT_EQ(text("Background_Price_Diamond_10/Text_Price"), "2580");

    // The second entry is of a kind that has no panel here, and must not disturb the first. The 2
    // seconds of wait leave 1 after the first step and have passed after the second, when the draw
    // becomes free.
    SceneManager::notifyUpdateUI(
        "SyncCardInfoRes", Value::list({{{"draw_card_type", 3}, {"timeout", 2}}, {{"draw_card_type", 7}}}));
    clocks::advance(1);
    SceneManager::updateTime();
    EXPECT_EQ(text("Panel_Bottom/Text_Time"), "00:00:01");
    clocks::advance(2);
    SceneManager::updateTime();
    EXPECT_EQ(text("Background_Price_Diamond/Text_Price"), "免费");
}

TEST_F(ScoutingTest, AFreeDrawIsRevealedAndTheNextOneCosts)
{
    open();
    look("scouting");
    // Read before the free draw: that one must leave the gold alone, while the repetition costs
    // 10000 on the server and in the client alike.
    const int gold = server.user("1")->count(server::id::gold);
    tapOn("Panel_Top/Button_Buy");
    pass(0.9);
    look("scouting-pays");
    EXPECT_FALSE(isShown("Button_confirm"));
    reveal();
    look("scouting-one");
    EXPECT_EQ(server.user("1")->count(server::id::gold), gold);
    tapOn("Button_again");
    reveal();
    EXPECT_EQ(server.user("1")->count(server::id::gold), gold - 10000);
    EXPECT_EQ(cUserData::user().gold, gold - 10000);
    tapOn("Button_confirm");
    EXPECT_TRUE(isShown("Panel_Top/Text_Time")) << "until the next free one";
    tapOn("Button_Return");
    pass(1);
    EXPECT_EQ(stage::runningScene()->name(), "MainScene");
}

TEST_F(ScoutingTest, WhoHurriesTheCardsUpDoesntDrawAgain)
{
    open();
    const auto gold = [this] { return server.user("1")->count(server::id::gold); };
    const int before = gold();
    tapOn("Panel_Top/Button_Buy_10");
    // The place is taken while the button is still hidden, so the same finger first hurries the
    // cards and then lies on the button when it appears.
    const Vec2 finger = middleOf(widget("Button_again"));
    int tapsAfterwards = 0;
    // Taps come 0.13 seconds apart, until the button was seen after four of them. Those taps
    // belong to the hurrying, so the gold may have fallen by one ten draw only.
    for (int tap = 0; tap < 600 && tapsAfterwards < 4; ++tap) {
        stage::tap(finger);
        pass(0.13);
        tapsAfterwards += isShown("Button_again");
    }
    EXPECT_EQ(gold(), before - 90000);
    // After half a second without a tap the finger is taken seriously again, and the same tap buys
    // the second ten draw.
    pass(0.5);
    stage::tap(finger);
    EXPECT_EQ(gold(), before - 2 * 90000);
}

TEST_F(ScoutingTest, TicketsArePaidWithBeforeDiamondsAndShown)
{
    const auto diamonds = [this] { return server.user("1")->count(server::id::diamonds); };
    const int before = diamonds();
    // Marks the free draw of kind 3 as used, since a free one would come before the tickets and
    // spoil the count.
    server.user("1")->today().set("free_draws_3", 1);
    open();
    look("scouting-tickets");
    EXPECT_EQ(text("Panel_Bottom/Text_Tickets_10"), "招募券 x1");
    // Three tickets are used up one by one, and the label is empty after the last. The first draw
    // starts from the panel, the others from the button that repeats it. The diamonds are
    // untouched until the fourth draw costs 280.
    for (const std::string left : {"招募券 x2", "招募券 x1", ""}) {
        tapOn(isShown("Button_again") ? "Button_again" : "Panel_Bottom/Button_Buy");
        reveal();
        look("scouting-paid");
        EXPECT_EQ(text("Panel_coins/Text_Tickets"), left);
        EXPECT_EQ(diamonds(), before);
    }
    tapOn("Button_again");
    reveal();
    EXPECT_EQ(diamonds(), before - 280);
    tapOn("Button_confirm");
    EXPECT_EQ(text("Panel_Bottom/Text_Tickets"), "");
}

TEST_F(ScoutingTest, WhoCantPayStaysWhereHeIs)
{
    open();
    // Takes away exactly what he has, so the gold is zero whatever the player started with.
    server.user("1")->pay(server::id::gold, server.user("1")->count(server::id::gold));
    tapOn("Panel_Top/Button_Buy_10");
    pass(0.5);
    look("scouting-poor");
    EXPECT_TRUE(cAlertLayer::isOpen());
    EXPECT_TRUE(isShown("Panel_Top"));
}

TEST_F(ScoutingTest, TenCardsComeToTheMiddleOneAfterTheOther)
{
    // Twelve entries for ten cards. The first entry is what was bought and not a card, and the
    // last one, with 11, is one too many, so the cards carry the counts 1 to 10. The other list is
    // the bonus.
    const Value reply{{"item_template_vec",
                          things({{drink, 10}, {drink, 1}, {drink, 2}, {drink, 3}, {book, 4}, {medal, 5},
                              {medal, 6}, {drink, 7}, {drink, 8}, {drink, 9}, {drink, 10}, {drink, 11}})},
        {"operation_item_vec", things({{407007, 99}, {medal, 1}})}};
    open();
    SceneManager::notifyUpdateUI("DrawCardRes", reply);
    pass(1.3);
    look("scouting-bonus");
    std::vector<std::string> order;
    // Steps of a tenth of a second are fine enough to catch the cards singly. A name is noted when
    // it is first seen, so the list holds the order of appearance; it needs names that differ.
    for (int step = 0; step < 600 && !isShown("Button_confirm"); ++step) {
        pass(0.1);
        for (const std::string& name : shownCards())
            if (std::ranges::find(order, name) == order.end())
                order.push_back(name);
    }
    look("scouting-ten-things");
    std::vector<int> counts;
    // The count is what follows the last space of the name.
    for (const std::string& name : order)
        counts.push_back(Value(name.substr(name.rfind(' ') + 1)).integer());
    EXPECT_THAT(counts, ElementsAre(4, 5, 10, 9, 8, 7, 6, 1, 2, 3));
}

TEST_F(ScoutingTest, PlayersAreAnnouncedAndATapHurriesThem)
{
    int closed = 0, again = 0;
    const std::vector<Drawn> results{{centre, 1, Shown::player, 1}, {guard, 10, Shown::playerAgain, 2},
        {100030, 5, Shown::thing}, {100181, 1, Shown::player, 5}, {book, 1, Shown::thing},
        {350007, 1, Shown::thing}, {407007, 99, Shown::thing}, {drink, 1, Shown::thing},
        {100229, 1, Shown::player, 3}, {drink, 1, Shown::thing}};
    // The two callbacks only count here, so the layer can be tested without a purchase behind it.
    DrawResultsLayer::open(
        6, results, [&] { ++again; }, [&] { ++closed; });
    pass(3.4);
    look("scouting-player");
    const Node* const layer = SceneManager::state().cur_layer.lock().get();
    EXPECT_TRUE(layer);
    EXPECT_EQ(announced(), 2U);
    stage::tap(stage::middle());
    pass(0.5);
    // The first tap has sent the player away. This one comes too late for him, and must not bring
    // up or leave behind another.
    stage::tap(stage::middle()); // he has gone already
    EXPECT_EQ(announced(), 0U);
    look("scouting-flight");
    reveal();
    look("scouting-ten");
    EXPECT_EQ(text("Label_Price"), "2580");

    // The card in the middle is the last child, so it is drawn over its neighbours. Which card
    // that is changes as the ring turns, while its place stays the same.
    const auto front = [] { return widget("Scroll_Panel").children().back(); };
    const double x = front()->position().x;
    const auto first = front();
    drag({600, 300}, {560, 300});
    pass(1);
    EXPECT_NE(front(), first) << "the ring turns on until a card is in the middle";
    EXPECT_EQ(front()->position().x, x);
    look("scouting-turned");
    tapOn("Button_again");
    EXPECT_EQ(again, 1);
    tapOn("Button_confirm");
    EXPECT_EQ(closed, 1);
    pass(0.1);
    EXPECT_TRUE(SceneManager::state().cur_layer.expired());
}

TEST_F(ScoutingTest, FragmentsThatRecruitAPlayerAreShownAsHim)
{
    struct Case {
        int fragments;
        Shown as;
        int stars;
    };
    // Both are put into the tables by this test, so that the thresholds don't depend on the game's
    // data.
    const int rank = 77, player = 100999;
    global_data::star_num.set(rank, {{"favor", Value::list({10, 20, 30})}});
    global_data::player_data.set(player, {{"rank_id", rank}, {"star_favor", 10}});
    // 9 fragments are one short of the 10 that recruit him. 30 give two stars and not three,
    // because what the earlier steps took is used up. 1000 stop at three, the end of the list.
    for (const auto& [fragments, as, stars] : {Case{9, Shown::thing, 0}, Case{10, Shown::playerAgain, 1},
             Case{30, Shown::playerAgain, 2}, Case{1000, Shown::playerAgain, 3}}) {
        // The leading drink stands for what was bought and yields no card, hence the single
        // result.
        const auto drawn
            = scouting::drawnIn({{"item_template_vec", things({{drink, 1}, {player, fragments}})}});
        ASSERT_EQ(drawn.size(), 1u);
        EXPECT_EQ(drawn[0].as, as) << fragments;
        EXPECT_EQ(drawn[0].stars, stars) << fragments;
    }
}

TEST_F(ScoutingTest, FragmentsOfSomebodyNewAreKnownEverywhere)
{
    Actions::RoleInfoReq();
    // Searches for the first id that the roster lacks, so the test holds whoever the player begins
    // with.
    int stranger = 100001;
    while (kept::role(stranger))
        ++stranger;
    // The server's own state gets the fragments too, so that it agrees with the reply fixed in the
    // next line. The client learns of them from the draw.
    server.user("1")->give(stranger, 5);
    server.setReply("card.DrawCardRes", {{"item_template_vec", things({{drink, 1}, {stranger, 5}})}});
    open();
    tapOn("Panel_Top/Button_Buy");
    EXPECT_EQ(kept::role(stranger)["same_role_num"], Value(5));
}

TEST_F(ScoutingTest, WhoComesWholeIsInTheRosterAtOnce)
{
    Actions::RoleInfoReq();
    Value known; // by fragments of his
    // Someone with 0 stars is in the roster through fragments only. Without such a role the test
    // would prove nothing, so it stops at the ASSERT.
    for (const Value& role : kept::roles())
        if (role["stars"].number() == 0)
            known = role["role_template_id"];
    ASSERT_TRUE(known);
    // Recruits him on the server, in step with the reply. The client must show the stars directly
    // after the tap, before the cards are revealed.
    server.user("1")->sign(known.integer());
    server.setReply("card.DrawCardRes",
        {{"item_template_vec", things({{drink, 1}})},
            {"role_card_vec", Value::list({{{"template_id", known}, {"num", 1}, {"stars", 1}}})}});
    open();
    tapOn("Panel_Top/Button_Buy");
    EXPECT_GT(kept::role(known)["stars"].number(), 0);
}

TEST_F(ScoutingTest, APlayerWhomTheTablesLackHasAPlainCard)
{
    // The reply carries a player and no things at all, and his id isn't in the tables. The reveal
    // must still come to its end, with a substitute name.
    const Value players = Value::list({{{"template_id", 199998}, {"num", 1}, {"stars", 3}}});
    DrawResultsLayer::open(5, scouting::drawnIn({{"role_card_vec", players}}));
    reveal();
    look("scouting-unknown");
    EXPECT_THAT(shownCards(), ElementsAre("未知球员 X 1"));
    EXPECT_TRUE(widget("Button_confirm").visible());
}

TEST_F(ScoutingTest, CardsShowHowGoodTheirContentIs)
{
    // The colour follows the content and not the way it came: 100013 is violet both as a player
    // and as fragments. An id that the tables lack gets the grey card.
    for (const auto& [id, as, colour] :
        {std::tuple{100005, Shown::player, "Orange"}, {100013, Shown::playerAgain, "Violet"},
            {100013, Shown::thing, "Violet"}, {100206, Shown::thing, "Grey"}, {drink, Shown::thing, "Grey"},
            {medal, Shown::thing, "Green"}, {350019, Shown::thing, "Blue"}, {199998, Shown::thing, "Grey"}}) {
        const auto card = scouting::cardOf({.id = id, .count = 1, .as = as});
        EXPECT_EQ(dynamic_cast<const Panel&>(*card).picture()->name,
            "Scout-Card-" + std::string(colour) + "-ip.png")
            << id;
    }
}

TEST_F(ScoutingTest, TheBannerGoesRoundUnderTheFinger)
{
    // Has to come before the scene is opened, so that the banner's chance starts from the chosen
    // seed.
    keepBannerStill();
    open();
    // Returns all marked pages, not the first, so the comparison with a single number also proves
    // that no second mark is left.
    const auto page = [] {
        std::vector<int> marked;
        for (int n = 1; n <= 5; ++n)
            if (stage::runningScene()->get<CheckBox>("CheckBox_" + std::to_string(n)).checked())
                marked.push_back(n);
        return marked;
    };
    // Seven drags to the left from page 1: after 5 follows 1 again, and the last one ends on page
    // 3.
    for (const int next : {2, 3, 4, 5, 1, 2, 3}) {
        drag({500, 450}, {300, 450});
        pass(0.8);
        EXPECT_THAT(page(), ElementsAre(next));
    }
    EXPECT_NEAR(stage::runningScene()->get<ScrollView>("ScrollView_Image").percentX(), 40, 0.1);
    // Dragging the other way leads to no earlier page, and neither does the wheel below: both
    // times page 3 remains.
    drag({300, 450}, {500, 450});
    pass(0.8);
    EXPECT_THAT(page(), ElementsAre(3)) << "it comes back";
    stage::turnWheel({500, 450}, -1);
    pass(0.8);
    EXPECT_NEAR(stage::runningScene()->get<ScrollView>("ScrollView_Image").percentX(), 40, 0.1);
}

TEST_F(ScoutingTest, ALayerThatGoesTakesItsPlayerAlong)
{
    DrawResultsLayer::open(5, {{centre, 1, Shown::player, 1}});
    pass(3);
    EXPECT_EQ(announced(), 2U);
    // The announced player hangs on the scene beside the results, not inside them. Removing the
    // layer therefore doesn't remove him by itself.
    SceneManager::removeCurLayer();
    pass(0.1);
    EXPECT_EQ(announced(), 0U);
}

// A reply with less than was bought must not lock the screen.
TEST_F(ScoutingTest, ShortRepliesEnd)
{
    open();
    // No entries at all, then two and three, which are one and two cards behind the leading entry.
    // reveal() fails if the button to leave doesn't appear.
    for (const Value& reply :
        {Value::record(), Value{{"item_template_vec", things({{drink, 1}, {drink, 2}})}},
            Value{{"item_template_vec", things({{drink, 1}, {drink, 2}, {drink, 3}})}}}) {
        SceneManager::notifyUpdateUI("DrawCardRes", reply); // of a ten draw, the kind that it begins with
        reveal();
    }
}

// The one before had timed out, and arrives while this one is revealed.
TEST_F(ScoutingTest, ALateReplyTakesThePlaceOfWhatIsShown)
{
    open();
    // The second reply arrives at different stages of the reveal, from the very beginning to
    // several seconds in. Each time the two cards of the new reply must remain and none of the
    // three old ones.
    for (const double shownFor : {0.05, 1.0, 2.6, 5.0}) {
        SceneManager::notifyUpdateUI("DrawCardRes",
            {{"item_template_vec", things({{drink, 10}, {drink, 1}, {drink, 2}, {drink, 3}})}});
        pass(shownFor);
        SceneManager::notifyUpdateUI(
            "DrawCardRes", {{"item_template_vec", things({{drink, 10}, {drink, 7}, {drink, 8}})}});
        reveal();
        pass(3);
        EXPECT_EQ(shownCards().size(), 2u) << shownFor;
    }
}

class FirstScoutingTest : public ScoutingTest {
protected:
    // Runs after the base constructor has finished the guide, and sets it back to the step with
    // the scouts.
    FirstScoutingTest() { GuideManager::state() = {.modeSection = mode::scout}; }

    // True when a child of the guide's overlay lies within one unit of the widget's middle on the
    // screen. Without an overlay nothing is pointed at.
    static bool isPointedAt(std::string_view name)
    {
        const auto overlay = GuideManager::state().guideLayer.lock();
        const Size size = widget(name).size();
        const Vec2 middle = widget(name).screenPoint({size.width / 2, size.height / 2});
        return overlay && std::ranges::any_of(overlay->children(), [&](const auto& child) {
            return vec::length(child->position() - middle) < 1;
        });
    }
    // Read from the server's records, so it shows what has been saved and not what the client
    // believes.
    double progress() { return server.user("1")->records["guide"]["user_guide_progress"].number(); }
    static void listen() // to somebody who speaks
    {
        for (int n = 0; n < 2; ++n) {
            stage::tap({480, 500});
            pass(0.5);
        }
    }
};

TEST_F(FirstScoutingTest, LeadsThroughTwoDrawsBackToTheTown)
{
    open();
    listen();
    look("scouting-first");
    EXPECT_TRUE(isPointedAt("Panel_Top/Button_Buy"));
    // The guide points at the single draw, so this tap must have no effect: the panel remains and
    // no draw begins.
    tapOn("Panel_Top/Button_Buy_10");
    EXPECT_TRUE(isShown("Panel_Top")) << "out of reach";
    tapOn("Panel_Top/Button_Buy");
    EXPECT_EQ(progress(), 4);
    pass(0.5);
    // The button for more gold would normally lead elsewhere. An unchanged number of layers shows
    // that it is blocked while the guide runs.
    const std::size_t before = stage::runningScene()->children().size();
    tapOn("Button_gold_add");
    EXPECT_EQ(stage::runningScene()->children().size(), before) << "he would lose his way";
    reveal();
    look("scouting-first-card");
    EXPECT_TRUE(isPointedAt("Button_confirm"));
    tapOn("Button_confirm");
    pass(0.2);
    EXPECT_TRUE(isPointedAt("Panel_Bottom/Button_Buy"));
    tapOn("Panel_Bottom/Button_Buy");
    EXPECT_EQ(progress(), 5);
    reveal();
    tapOn("Button_confirm");
    pass(0.5);
    listen();
    pass(1);
    EXPECT_EQ(stage::runningScene()->name(), "MainScene");
}

// He has used his free draw, and left before that was saved.
TEST_F(FirstScoutingTest, GoesOnWithoutADrawThatHeCantPay)
{
    // Starts at the second of the two draws. The next free one is put 1000 seconds ahead by the
    // server's clock, and diamonds and tickets are taken away, so that no way of paying is left.
    GuideManager::state() = {.modeSection = mode::scout_ten};
    (*server.user("1"))["card"].set("next_free_3", server.world()->clock.now() + 1000);
    constexpr int ticket = 406001;
    for (const int means : {server::id::diamonds, ticket})
        server.user("1")->pay(means, server.user("1")->count(means));
    open();
    tapOn("Panel_Bottom/Button_Buy");
    pass(0.5);
    // The progress moves on although the draw failed. Otherwise he would be stuck at a step that
    // he can't pay for.
    EXPECT_EQ(progress(), 5);
    EXPECT_TRUE(cAlertLayer::isOpen());
    tapOn("Button_Sure");
    pass(0.5);
    listen();
    pass(1);
    EXPECT_EQ(stage::runningScene()->name(), "MainScene");
}

}
