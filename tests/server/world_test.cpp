// A world in a file goes on where its last server ended, however that ended.
#include <array>
#include <csignal>
#include <filesystem>
#include <random>

#include <fcntl.h>
#include <poll.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include "core/files.h"
#include "core/tcp.h"
#include "server/accounts.h"
#include "server/few_tactics.h"
#include "server/mails.h"
#include "server/support.h"

using testing::HasSubstr;

namespace {

constexpr int drink = 403001;
constexpr int reportTo = 9; // a file descriptor

// Gives a test a folder for its world file and removes it afterwards. The world that WorldTest has
// is another one, which knows nothing of the file.
struct WorldFileTest : WorldTest {
    WorldFileTest()
    {
        // A process of sellOn works on the file of the process that started it, and needs no
        // folder.
        if (!given)
            std::filesystem::create_directories(folder);
    }
    // The folder is named after the process id, so a process of sellOn that came to its end
    // wouldn't remove the folder of its parent. Removing one that doesn't exist is no error.
    ~WorldFileTest() override { std::filesystem::remove_all(folder); }

    // Opens the world as a new server would. A file serves one world at a time, so the former one
    // must be destroyed first, which is why the tests below open theirs in blocks. The clock is
    // held after the file has been read, at the same noon each time.
    std::unique_ptr<server::World> open()
    {
        auto opened = std::make_unique<server::World>(start, "", file);
        opened->clock.hold({2015, 6, 10, 12});
        return opened;
    }
    static Value sell(server::World& world)
    {
        return server::handle(
            world, "1", "item.SellItemReq", {{"item_template_id", drink}, {"item_count", 1}});
    }
    // For changes that no request makes. They go through attempt, so that they are still there
    // when another process opens the file.
    static void give(server::World& world, int thing, int count)
    {
        world.attempt([&] {
            world.user("1").give(thing, count);
            return Value();
        });
    }

    // Members are initialized in this order, and file needs the two before it.
    const std::string folder
        = std::filesystem::temp_directory_path() / ("world_test-" + std::to_string(getpid()));
    const char* const given = std::getenv("WORLD_FILE"); // to a process of sellOn
    const std::string file = given ? given : folder + "/club/world.db";
    // Not const, since a test may let open read a changed copy instead.
    std::string start = PROJECT_DIR "/server/start";
};

// Another process, which sells drinks until it is killed, and writes a byte for each that has been granted.
struct Seller {
    pid_t process;
    // The reading end of the pipe. Whoever gets a Seller has to kill the process, wait for it and
    // close this.
    int report;
};
// Starts this very program again with a filter for the one disabled test below. A separate process
// is needed because SIGKILL takes a whole process, and this one has to look at the file
// afterwards.
Seller sellOn(const std::string& file)
{
    std::array<int, 2> ends{};
    if (pipe(ends.data()) != 0)
        throw std::runtime_error("no pipe");
    // Set before the fork, so that the child inherits it, and unset after it, so that later tests
    // in this process make files of their own.
    setenv("WORLD_FILE", file.c_str(), 1);
    const pid_t process = fork();
    if (process == 0) {
        dup2(::open("/dev/null", O_WRONLY), STDOUT_FILENO);
        // A descriptor that dup2 makes stays open through execl, so the new program finds the pipe
        // under a number that it knows.
        dup2(ends[1], reportTo);
        execl("/proc/self/exe", "server_tests", "--gtest_also_run_disabled_tests", "--gtest_brief=1",
            "--gtest_filter=WorldFileTest.DISABLED_SellsUntilItIsKilled", nullptr);
        // Reached if execl failed. _exit ends the child without running what the parent has
        // registered for its own exit, and the parent then reads the end of the pipe instead of a
        // byte.
        _exit(1);
    }
    unsetenv("WORLD_FILE");
    // While this process held a writing end, reading from the pipe wouldn't come to an end after
    // the child's death.
    close(ends[1]);
    return {process, ends[0]};
}

}

TEST_F(WorldFileTest, DISABLED_SellsUntilItIsKilled)
{
    const auto kept = open();
    // The sale comes before its byte, so there is never a byte without a sale. A kill between the
    // two leaves one sale that wasn't reported.
    do
        sell(*kept);
    while (write(reportTo, ".", 1) == 1);
}

TEST_F(WorldFileTest, GoesOnWithAllThatWasGranted)
{
    std::string token;
    double id = 0;
    {
        const auto kept = open();
        kept->attempt([&] {
            token = server::accounts::newToken(*kept, "wang");
            return Value();
        });
        server::handle(*kept, "wang", "user.CreatePlayerReq", {{"user_name", "小王"}});
        id = kept->user("wang").info()["user_id"].number();
        // Refused, so it must leave the first name in the file, and the next user's number as it
        // was.
        EXPECT_THROW(
            server::handle(*kept, "wang", "user.CreatePlayerReq", {{"user_name", std::string(22, 'a')}}),
            Refusal);
    }
    const auto kept = open();
    EXPECT_EQ(server::accounts::holderOf(*kept, token), "wang");
    EXPECT_EQ(kept->user("wang").info()["user_name"], Value("小王"));
    // The user "li" is new here. His number follows directly on that of "wang", so the numbering
    // goes on from the file.
    EXPECT_EQ(kept->user("li").info()["user_id"].number(), id + 1);
    // The file holds tokens and accounts, so the comparison is exact: the owner may read and
    // write, and nobody else has a right to it.
    EXPECT_EQ(std::filesystem::status(file).permissions(),
        std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
}

// Accounts are made over HTTP. A game that is connected needn't log in anew when its server has restarted,
// and one that begins later finds it where its settings say.
TEST_F(WorldFileTest, AServerThatStartsAgainKnowsItsUsers)
{
    const GameServer::Settings settings{
        .folder = PROJECT_DIR "/server", .package = BUILD_DIR "/kit", .worldFile = file};
    std::string name, password;
    Value token, told;
    {
        GameServer first(settings);
        told = first.web().clientSettings();
        const std::string address = told["accountServer"].text();
        // The port is what follows the last colon of the address.
        const auto connection = tcp::connect("127.0.0.1", std::stoi(address.substr(address.rfind(':') + 1)));
        connection->write("GET /auth/registerQuick HTTP/1.1\r\nHost: localhost\r\nConnection: close\r\n\r\n");
        std::string reply;
        // The reply may come in pieces. The account is a flat object, so its first closing brace
        // ends it. Each wait for more is limited to five seconds.
        while (reply.find('}') == std::string::npos) {
            pollfd answer{connection->descriptor(), POLLIN, 0};
            ASSERT_GT(poll(&answer, 1, 5000), 0);
            reply += connection->read().bytes;
        }
        const Value guest = json::parse(reply.substr(reply.find('{'))).value.value();
        name = guest["user_account"].text();
        password = guest["password"].text();
        // What the guest was told is kept outside the block, since the first server must be gone
        // before the second opens the file.
        token = guest["user_token"];
    }
    GameServer second(settings);
    // The same settings mean the same addresses, so a connected game finds the second server where
    // the first one was.
    EXPECT_EQ(second.web().clientSettings(), told);
    EXPECT_EQ(server::accounts::holderOf(*second.world(), token), name);
    EXPECT_EQ(server::accounts::answer(*second.world(), "/auth/login",
                  {{"user_account", name}, {"password", password}}, "")["status"],
        Value("success"));
}

TEST_F(WorldFileTest, TimeChangesItToo)
{
    {
        const auto kept = open();
        server::handle(*kept, "1", "tactics.TacticsStudyReq", training());
        kept->clock.advance(30 * 86'400);
        // The trainings end by the passing of time and not by a request, and this too has to reach
        // the file. The world opened below doesn't let anything happen, so the empty lists can't
        // come from there.
        server::letHappen(*kept);
    }
    const auto kept = open();
    for (const Value& tactic : kept->user("1").list("tactics", "tactics_info_vec"))
        EXPECT_TRUE(tactic["train_player_vec"].empty()) << tactic["tactics_id"].text();
}

// The arena's cooldown and the goods that are sold out would last until the date that the clock has shown.
TEST_F(WorldFileTest, DaysGoOnWhenTheClockIsPutBack)
{
    constexpr int honour = 2;
    // One visit at a time of the device, given as a day of June that may run over: day 100 is 8
    // September and day 110 is 18 September. It tells whether shop and arena were open, and if so
    // uses both up, so that a second visit on the same day finds them closed.
    const auto visit = [&](int day, int hour) {
        // The world takes its date from the device while it is constructed, so the device's clock
        // is held just that long. open wouldn't do, since it sets a date of its own.
        clocks::hold(double(clocks::seconds({2015, 6, day, hour}, clocks::Zone::device)));
        server::World kept(start, "", file);
        clocks::release();
        server::letHappen(kept);
        const Value goods
            = server::handle(kept, "1", "shop.ShopInfoReq", {{"shop_type", honour}})["item_list"];
        const Value arena = server::handle(kept, "1", "pvp.PVPRankMainReq", {});
        const bool isOpen = !goods.at(1)["has_buy"] && arena["fight_cooling_time"] == Value(0);
        if (isOpen) {
            // Makes sure that the purchase can be paid for.
            give(kept, id::honour, 1000);
            server::handle(kept, "1", "shop.BuyItemReq", {{"shop_type", honour}, {"cell_id", 1}});
            server::handle(kept, "1", "pvp.PVPRankChallengeReq",
                {{"user_id", arena["rank_info_vec"].at(1)["user_info"]["user_id"]}});
        }
        return isOpen;
    };
    EXPECT_TRUE(visit(100, 20));
    EXPECT_FALSE(visit(100, 20)) << "nothing is new yet";
    // From September back to June: 2 June at 17, 3 June at 18 and so on. Each visit is a day and
    // an hour after the last one, and must count as a new day although the file has seen a much
    // later date.
    for (const int day : {2, 3, 4, 5})
        EXPECT_TRUE(visit(day, 15 + day)) << "later every day";
    EXPECT_TRUE(visit(110, 12)) << "the clock is right again";
    clocks::hold(double(clocks::seconds({2015, 6, 110, 12}, clocks::Zone::device)));
    const auto kept = std::make_unique<server::World>(start, "", file);
    clocks::release();
    EXPECT_EQ(kept->clock.date().month, 9) << "and nobody misses days";
}

// Killed at any moment, it has what was answered, and at most the one deed more whose answer was under way.
TEST_F(WorldFileTest, SurvivesKills)
{
    constexpr int drinks = 900'000;
    const int price = table("item")[drink]["GOLD"].integer();
    double gold = 0;
    {
        const auto kept = open();
        // Tops the drinks up to exactly this number, so many that the sellers don't run out of
        // them.
        give(*kept, drink, drinks - kept->user("1").count(drink));
        gold = kept->user("1").count(id::gold);
    }
    // A fixed seed, so the waits are the same in each run, though not the moments at which the
    // kills strike.
    std::mt19937 random(7);
    int answered = 0, left = drinks;
    for (int kill = 0; kill < 20; ++kill) {
        const Seller seller = sellOn(file);
        char piece[4096];
        // Waits for the first sale, so that the kill meets a seller at work and not one that is
        // still starting. A failed read gives -1, which counts as 0 and is caught by the assertion
        // below.
        int count = int(std::max<ssize_t>(read(seller.report, piece, 1), 0)); // it has begun
        usleep(random() % 5000);
        ::kill(seller.process, SIGKILL);
        // After this the process is gone for certain, and the file is free to be opened here.
        waitpid(seller.process, nullptr, 0);
        // Bytes written before the kill are still in the pipe. The read gives 0 once they are used
        // up, as no writing end is left.
        for (ssize_t more; (more = read(seller.report, piece, sizeof piece)) > 0;)
            count += int(more);
        close(seller.report);
        ASSERT_GT(count, 0);

        const auto kept = open();
        const int now = kept->user("1").count(drink);
        // With 37 bytes read and 900,000 drinks before, 899,963 or 899,962 may be left. The second
        // is a sale that was saved before its byte was written.
        ASSERT_THAT(left - now, testing::AnyOf(count, count + 1)) << "kill " << kill;
        // A sale is saved whole: for each drink that is gone, its price has come in.
        ASSERT_EQ(kept->user("1").count(id::gold), gold + double(drinks - now) * price);
        // Taken from the file and not from the count, so an unreported sale isn't charged to the
        // next round.
        left = now;
        answered += count;
    }
    // Each round has at least one sale, so more than 20 means that the kills didn't all come
    // directly after the first.
    EXPECT_GT(answered, 20);
}

// The user is refused what couldn't be saved, and nothing of it has happened.
TEST_F(WorldFileTest, AFullDiskTakesNothing)
{
    const auto kept = open();
    sell(*kept);
    const int before = kept->user("1").count(drink);
    rlimit usual{};
    getrlimit(RLIMIT_FSIZE, &usual);
    // A write beyond the limit raises SIGXFSZ, which by default ends the process. Ignored, it lets
    // the write fail with an error, as on a full disk.
    const auto handler = std::signal(SIGXFSZ, SIG_IGN);
    // The hard limit stays as it is, since a process without privileges couldn't raise it again.
    const rlimit full{4096, usual.rlim_max};
    setrlimit(RLIMIT_FSIZE, &full);
    EXPECT_THROW(sell(*kept), std::runtime_error);
    // A second time, since the first failure mustn't leave the world in a state in which the next
    // sale seems to succeed.
    EXPECT_THROW(sell(*kept), std::runtime_error);
    // The limit holds for whatever files this process writes, so it is lifted before the test goes
    // on.
    setrlimit(RLIMIT_FSIZE, &usual);
    std::signal(SIGXFSZ, handler);
    EXPECT_EQ(kept->user("1").count(drink), before);
    // The world that was refused goes on without being opened again, and the two failed sales
    // aren't made up for: one drink is gone, not three.
    sell(*kept);
    EXPECT_EQ(kept->user("1").count(drink), before - 1);
}

TEST_F(WorldFileTest, ServesOneServerAtATime)
{
    const auto kept = open();
    try {
        open();
        FAIL() << "a second server would undo what this one does";
    } catch (const std::runtime_error& error) {
        EXPECT_THAT(error.what(), HasSubstr("another game is using it"));
    }
}

TEST_F(WorldFileTest, BeginsAnewWithoutItsFile)
{
    const Seller seller = sellOn(file); // killed, it leaves what SQLite keeps beside the file
    char sold = 0;
    // The first byte means that the file exists and that a sale has been written.
    ASSERT_EQ(read(seller.report, &sold, 1), 1);
    kill(seller.process, SIGKILL);
    waitpid(seller.process, nullptr, 0);
    close(seller.report);
    ASSERT_TRUE(std::filesystem::remove(file));
    const auto fresh = open();
    // The fixture's own world still has the drinks of the start data. An equal count shows that
    // the sales didn't come back from what was left beside the file.
    EXPECT_EQ(fresh->user("1").count(drink), user().count(drink));
}

// A new version brings goods, records and lineups to those who are there already, and takes nothing of
// theirs.
TEST_F(WorldFileTest, TakesInNewStartData)
{
    const std::string own = folder + "/start";
    std::filesystem::copy(start, own, std::filesystem::copy_options::recursive);
    // open reads start at each call, so from here on the worlds begin with the copy, which may be
    // edited.
    start = own;
    // Values share their records, so edit can change the data through a const reference, and the
    // same data is then written back.
    const auto change = [&](const std::string& name, const std::function<void(const Value& data)>& edit) {
        const Value data = json::parse(files::readExact(own + name).value()).value.value();
        edit(data);
        ASSERT_TRUE(files::writeExact(own + name, json::write(data)));
    };
    std::size_t mails = 0;
    {
        const auto kept = open();
        // The present of this mail is taken before the data changes, so it would show if the mail
        // were brought again.
        server::handle(*kept, "wang", "mail.GetMailAttachReq", {{"mail_id", 1}});
        server::handle(*kept, "wang", "user.CreatePlayerReq", {{"user_name", "小王"}});
        sendMail(kept->user("1"), 10003, {"小王", 1});
        server::handle(*kept, "1", "pvp.PVPRankMainReq", {});
        mails = kept->user("wang").list("mail", "mail_list").size();
    }
    // A lineup that is new, and another starter in one that the users already have: the first
    // should reach them, the second shouldn't.
    change("/newcomer/team.json", [](const Value& data) {
        data["team_info_vec"].push({{"team_type", "kTeamNew"}, {"role_info_vec", Value::list()}});
        data["team_info_vec"].at(1)["role_info_vec"].at(1).set("role_template_id", 100013);
    });
    // The new player has just these two fields. The level that is looked for below has to be
    // filled in when he is brought to "wang".
    change("/newcomer/role.json", [](const Value& data) {
        data["role_info_vec"].push({{"role_template_id", 100013}, {"stars", 1}});
    });
    // A name that must not replace the user's own, and a field that he doesn't have yet.
    change("/newcomer/user.json", [](const Value& data) {
        data["user_info"].set("user_name", "无名");
        data.set("new_counter", 5);
    });
    // The world's own tables behave differently from a user's record: new codes appear, and a
    // changed amount replaces the old one.
    change("/world/exchange.json", [](const Value& data) {
        data["codes"].set("NEW", {{"gift", "season"}});
        data["gifts"]["season"].at(1).set("res_val", 7);
    });
    change("/world/rival.json", [](const Value& data) { data["list"].at(1).set("level", 99); });
    // The second opening finds the new data already taken in, and must not add it again.
    for (int again = 0; again < 2; ++again) {
        const auto kept = open();
        const Value best = server::handle(*kept, "1", "pvp.PVPRankPanelReq", {})["rank_info_vec"].at(1);
        EXPECT_EQ(best["user_info"]["level"], Value(99)) << "he is the strongest now";
        const server::User wang = kept->user("wang");
        EXPECT_EQ(wang.lineup("kTeamNew")["team_type"], Value("kTeamNew"));
        EXPECT_EQ(wang.lineup("kTeamAttack")["role_info_vec"].size(), 5u) << "newcomers' starters aren't his";
        EXPECT_TRUE(wang.role(100013).has("level")) << "he is whole";
        EXPECT_EQ(wang.info()["user_name"], Value("小王"));
        EXPECT_EQ(wang["user"]["new_counter"], Value(5));
        EXPECT_EQ(wang.list("mail", "mail_list").size(), mails) << "its present isn't given twice";
        EXPECT_TRUE((*kept)["exchange"]["codes"].has("NEW"));
        EXPECT_EQ((*kept)["exchange"]["gifts"]["season"].at(1)["res_val"], Value(7));
        // Redeemed at the end of the first round, so the second opens a world in which the new
        // code has been used.
        if (again == 0)
            server::handle(*kept, "wang", "exchange.ExchangeCodeActiveReq", {{"code_id", "NEW"}});
    }
}

TEST_F(WorldTest, HasTheDaysOfItsMachine)
{
    // Holds for the length of this test: the server's day is that of a machine at offset 0.
    const ServerZone london(0);
    world.clock.hold({2015, 6, 10, 12, 30});
    EXPECT_EQ(clocks::date(world.clock.now(), clocks::Zone::device).hour, 12);
    user().today().set("count", 1);
    world.clock.advance(11 * 3600); // half past 23, while it is another day further east
    EXPECT_TRUE(user().today().has("count"));
    // Half past midnight, so today gives a fresh record without the count.
    world.clock.advance(3600);
    EXPECT_FALSE(user().today().has("count"));
}
