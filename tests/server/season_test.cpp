// The events of Christmas and the New Year: when they end, and what is sent for them.
#include <filesystem>

#include <unistd.h>

#include "core/codecs.h"
#include "core/text.h"
#include "foundation/data/event_ids.h"
#include "server/calendar.h"
#include "server/edition.h"
#include "server/events.h"
#include "server/payments.h"
#include "server/support.h"

namespace {

// Plays through the seasons' events by moving the clock and looking at what the requests and the
// newest mail then say. The fixtures for one season share a world in memory: place and pay prepare
// it, and sleep moves the time and lets what is due happen. ChristmasEachYear starts whole servers
// one after another on the same world file instead, each at a held date. A payment takes two
// calls, as the charge needs the number that the order returned.
void pay(server::World& world, const char* package)
{
    // The buyer is named by the Base64 of his id in decimal digits: 12 becomes "12" and then
    // "MTI=".
    const std::string buyer = codecs::toBase64(text::number(world.user("1").info()["user_id"].number()));
    const Value order = server::payments::answer(
        world, "/pay/order", {{"payment", package}, {"user", buyer}, {"channel", "appstore"}});
    server::payments::answer(world, "/pay/charge", {{"order", order["order_id"]}});
}

// Edition has to be the first base: bases are constructed in this order, so the season is chosen
// before WorldTest makes its world.
struct SeasonRules : Edition, WorldTest {
    explicit SeasonRules(std::string_view season)
        : Edition(season)
    {
        ask("activity.ActivityInfoReq");
    }

    void sleep(int days)
    {
        world.clock.advance(days * std::int64_t(86'400));
        // The clock alone changes no records. Prizes and mails that have become due are there only
        // after this, and the tests read the mails right from the records.
        server::letHappen(world);
    }
    Value newestMail()
    {
        const Value mails = user().list("mail", "mail_list");
        // Lists are counted from 1, so the size is the place of the last mail.
        return mails.at(mails.size());
    }
    // He stands at this place of the arena, and has fought for it. The evenings pay nothing.
    void place(std::size_t rank)
    {
        const Value ranking = Value::list();
        // Twenty places, filled with their own numbers as ids except for his: place(2) gives 1,
        // his id, 3 and so on up to 20.
        for (std::size_t n = 1; n <= 20; ++n)
            ranking.push(n == rank ? field("user_id") : double(n));
        world["pvp"].set("ranking", ranking);
        user()["pvp"].set("has_played", true);
        // With a time that never comes he counts as paid already, so that no daily prize becomes
        // the newest mail in place of the one awaited.
        user()["pvp"].set("paid_at", std::numeric_limits<double>::max());
    }
};

struct NewYearRules : SeasonRules {
    NewYearRules()
        : SeasonRules(game_config::newYear)
    {
    }

    // The colons are needed, because inside the class this member hides the function of the same
    // name.
    void pay() { ::pay(world, "appstore_006"); }
    // What he can take for each day: 1 when he can, 2 when he has.
    std::string states()
    {
        // One digit for each day, in order: "1020000" means that the first day's reward is open
        // and the third day's taken.
        std::string states;
        for (const Value& day : ask("activity.TotalPayRewardInfoReq")["acmlated_pay_info"])
            states += day["reward_list"].at(1)["state"].text();
        return states;
    }
};

struct ChristmasRules : SeasonRules {
    ChristmasRules()
        : SeasonRules(game_config::christmas)
    {
    }
    Value matches() { return ask("xmasquiz.XmasQuizInfoReq")["user_quiz_list"]; }
};

// Whose world outlives its servers.
struct ChristmasEachYear : Edition, testing::Test {
    ChristmasEachYear()
        : Edition(game_config::christmas)
    {
    }
    ~ChristmasEachYear() override
    {
        // The server has to be gone before its world file is removed. Left to the member's own
        // destructor, it would end only after this body.
        server.reset();
        std::filesystem::remove(file);
        clocks::release();
    }

    void startOn(const clocks::Date& date)
    {
        // Assigning the new server would construct it before the old one ends, and both would have
        // the same file open. It also ends before the clock is set to another date.
        server.reset();
        clocks::hold(double(clocks::seconds(date, server::Clock::zone)));
        server = std::make_unique<GameServer>(GameServer::Settings{
            .folder = PROJECT_DIR "/server", .package = BUILD_DIR "/kit", .worldFile = file});
    }
    void attempt(const std::function<void(server::World& world)>& deed) const
    {
        const auto world = server->world();
        world->attempt([&] {
            deed(*world);
            return Value();
        });
    }
    // Something that each user may buy once.
    bool canBuyGoggles() const
    try {
        // To ask is to buy: a true answer uses up the one purchase, so a second call in the same
        // season gives false. The diamonds are given first, so that a refusal doesn't come from a
        // lack of them. Exceptions other than a Refusal pass through and fail the test.
        attempt([](server::World& world) {
            world.user("1").give(id::diamonds, 100);
            server::handle(world, "1", "activity.BuyXmasItemReq", {{"index_id", 7}});
        });
        return true;
    } catch (const Refusal) {
        return false;
    }
    std::string newestMail() const
    {
        const auto user = server->user("1");
        const Value mails = user->list("mail", "mail_list");
        return mails.at(mails.size())["mail_title"].text();
    }

    const ServerZone zone;
    // The process id keeps apart the worlds of test programs that run at the same time.
    const std::string file
        = std::filesystem::temp_directory_path() / ("season_test-" + std::to_string(getpid()));
    std::unique_ptr<GameServer> server;
};

}

TEST_F(NewYearRules, WhatIsPaidOpensTheRewardOfItsDay)
{
    EXPECT_EQ(states(), "0000000");
    pay();
    // Two days after the first it is the third, so places 1 and 3 open and the second stays
    // closed.
    sleep(2);
    pay();
    EXPECT_EQ(states(), "1010000");
    const auto take = [this](int day) {
        return refusal("activity.GetTotalPayRewardReq", {{"id", day}, {"round", 1}});
    };
    EXPECT_EQ(take(2), int(Refusal::taskIsNotDone));
    EXPECT_EQ(take(3), 0);
    EXPECT_EQ(take(3), int(Refusal::rewardIsTaken));
    // This is the ninth day, beyond the seven of the list: what was paid for is still open, and
    // what was taken stays taken.
    sleep(6);
    EXPECT_EQ(states(), "1020000");
}

TEST_F(NewYearRules, TheOrdinaryWindowShowsTheDayThatCounts)
{
    const auto shown = [this] { // of the list it knows only the first
        return ask("activity.TotalPayRewardInfoReq")["acmlated_pay_info"].at(1)["reward_list"].at(1);
    };
    sleep(2);
    EXPECT_EQ(shown()["id"], Value(3)) << "today's";
    EXPECT_EQ(shown()["money"], Value(60));
    pay();
    // Now it is the eighth day. Only the third was paid for, so it is the one left to show, and
    // taking it empties the list.
    sleep(5);
    EXPECT_EQ(shown()["id"], Value(3)) << "can still be taken, though the last day is over";
    ask("activity.GetTotalPayRewardReq", {{"id", 3}, {"round", 1}});
    EXPECT_TRUE(ask("activity.ActivityInfoReq")["total_pay_list"].empty()) << "there is nothing left";
}

TEST_F(NewYearRules, WhatWasPaidForComesByMailInTheEnd)
{
    pay();
    const Value before = newestMail();
    // On the 17th day nothing has been sent yet; one day later the mail is there. Whole mails are
    // compared, so another one with the same title would be noticed unless it were equal in
    // everything.
    sleep(16);
    EXPECT_EQ(newestMail(), before) << "it can still be taken";
    sleep(1);
    const Value left = newestMail();
    EXPECT_EQ(left["mail_title"], Value("10013|充值福利"));
    EXPECT_EQ(left["attach_list"].at(1), (Value{{"item_id", 406017}, {"item_num", 3}}));
    pay();
    sleep(1);
    EXPECT_EQ(newestMail(), left) << "for that there was nothing any more";
}

TEST_F(NewYearRules, EventsEndWithPrizesForTheBest)
{
    place(2);
    const Value before = newestMail();
    sleep(14);
    EXPECT_EQ(newestMail(), before);
    EXPECT_EQ(ask("activity.ActivityInfoReq")["spring_cur_index"], Value(6)) << "the last gift stays";
    // The prize comes 15 days after the start and not after 14. The number behind the bar in its
    // title is his place.
    sleep(1);
    const Value prize = newestMail();
    EXPECT_EQ(prize["mail_title"], Value("10023|2"));
    EXPECT_EQ(prize["attach_list"].at(1), (Value{{"item_id", id::diamonds}, {"item_num", 2000}}));
    sleep(2);
    EXPECT_EQ(newestMail(), prize) << "once";
    for (const int event : {event_ids::springDays, event_ids::rankings, event_ids::shopForItems, 50'000})
        EXPECT_FALSE(server::isOn(user(), event)) << event;
    EXPECT_TRUE(ask("activity.ActivityInfoReq")["total_pay_list"].empty());
    EXPECT_TRUE(server::isOn(user(), event_ids::meals)) << "that is no event of the season's";

    sleep(1);
    server::beginNextSeason(world);
    // Longer than the 15 days after which the first prize came, so a second one would have arrived
    // by now.
    sleep(16);
    EXPECT_EQ(newestMail(), prize) << "he hasn't fought in that one";
}

TEST_F(NewYearRules, DrawsBringFirecrackersWhileSomebodyTakesThem)
{
    const auto bonus = [this] {
        // Enough for one draw each time, so that the second doesn't depend on what the first has
        // left.
        user().give(id::diamonds, 2580);
        return json::write(ask("card.DrawCardReq", {{"draw_card_type", 4}})["operation_item_vec"]);
    };
    EXPECT_EQ(bonus(), R"([{"item_template_id":406018,"item_count":10}])");
    sleep(17);
    EXPECT_EQ(bonus(), R"([{"item_template_id":410011,"item_count":3}])") << "as usual";
}

TEST_F(NewYearRules, TicketsAreOnlySoldForAQuizThatIsHeld)
{
    const auto areSold = [](const Value& shop) {
        return bool(server::find(shop["item_cfg_list"], "item_id", id::quizTicket));
    };
    EXPECT_FALSE(areSold(ask("diamond_shop.DiamondShopInfoReq")));
    // The only change between the two looks at the shop is that the quiz is among the events.
    world["activity"]["activity_list"].push(event_ids::quiz);
    EXPECT_TRUE(areSold(ask("diamond_shop.DiamondShopInfoReq")));
}

TEST_F(ChristmasRules, TheFirstOfTheArenaIsSentAJersey)
{
    place(1);
    sleep(10);
    EXPECT_EQ(newestMail()["mail_title"], Value("10024|1"));
    EXPECT_EQ(newestMail()["attach_list"].at(1)["item_id"], Value(id::jerseyVoucher));
}

TEST_F(ChristmasRules, ItsFirstMatchCanBeBetOnUntilTheEvening)
{
    const BerlinZone here;
    // The process is in Berlin's zone here, while the world's clock is held at 18:55. The bet has
    // to be accepted all the same.
    world.clock.hold({2015, 6, 10, 18, 55});
    user().give(id::christmasQuizTicket, 1);
    const Value bets = Value::list({{{"quiz_id", matches().at(1)["quiz_id"]}, {"left", 1}}});
    EXPECT_EQ(refusal("xmasquiz.ConfirmQuizReq", {{"quiz_list", bets}}), 0);
}

TEST_F(ChristmasRules, WhoHasBetNothingSeesTodaysMatches)
{
    const Value first = matches().at(1)["quiz_id"];
    sleep(1);
    const Value second = matches().at(1);
    EXPECT_FALSE(second["quiz_id"] == first);
    user().give(id::christmasQuizTicket, 2);
    // One ticket for each side. Whichever wins, there is a prize to fetch, so the test needn't
    // know the result.
    for (const char* const side : {"left", "right"}) // so that one is right
        ask("xmasquiz.ConfirmQuizReq",
            {{"quiz_list", Value::list({{{"quiz_id", second["quiz_id"]}, {side, 1}}})}});
    world.clock.hold({2015, 6, 11, 21, 5});
    EXPECT_FALSE(ask("xmasquiz.GetXmasQuizAwardReq")["items"].empty());
    EXPECT_EQ(refusal("xmasquiz.GetXmasQuizAwardReq"), int(Refusal::rewardIsTaken));
    // A day later the list still shows the match that he bet on. The request for the award then
    // brings nothing, but it closes that day, and only after it do new matches appear.
    sleep(1);
    EXPECT_EQ(matches().at(1)["quiz_id"], second["quiz_id"]) << "others of that day are still to be settled";
    EXPECT_TRUE(ask("xmasquiz.GetXmasQuizAwardReq")["items"].empty());
    EXPECT_FALSE(matches().at(1)["quiz_id"] == second["quiz_id"]);
}

TEST_F(ChristmasEachYear, ItBeginsAnewWithTheNextStart)
{
    startOn({2025, 12, 20, 12});
    EXPECT_TRUE(canBuyGoggles());
    // The same season as on the 20th, so the purchase made then still counts after the restart.
    startOn({2025, 12, 31, 12}); // its last day
    EXPECT_FALSE(canBuyGoggles());
    attempt([](server::World& world) { pay(world, "appstore_068"); });
    // The start after the last day sends what was paid for and not taken, and clears the
    // purchases, so the goggles can be bought again.
    startOn({2026, 1, 1, 12});
    EXPECT_EQ(newestMail(), "10013|累计充值") << "for what he has paid and not taken";
    EXPECT_TRUE(canBuyGoggles());
    // The next Christmas clears them once more. No other mail has come, as nothing was paid in
    // between.
    startOn({2026, 12, 24, 12});
    EXPECT_TRUE(canBuyGoggles());
    EXPECT_EQ(newestMail(), "10013|累计充值");
}
