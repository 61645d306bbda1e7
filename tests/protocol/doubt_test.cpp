// What the client does when nobody knows what has become of a request.
#include <chrono>
#include <thread>

#include "core/clock.h"
#include "core/tcp.h"
#include "foundation/screens/mylib.h"
#include "protocol/support.h"
#include "server/ids.h"

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;

namespace {

// Loses the answers to requests that change something, and follows how the client finds out what
// the server has done. While a change is in doubt the client sends no further change; it asks
// again for the data it holds and then announces toldAnew. loseAnswer() brings the doubt about,
// waitForNews() runs frames until the announcement, and the number of machines known to the client
// before and after tells whether the change has reached it.
struct DoubtTest : ServerTest {
    // The gifts come before the requests, so that the first answers already contain them. The last
    // call drops the requests of this preparation from the server's record.
    DoubtTest()
    {
        logIn();
        server.user("7")->give(server::id::diamonds, 5000);
        server.user("7")->today().set("robbed", true); // nobody comes by, of whom a mail would tell
        EXPECT_TRUE(ask("user.UserInfoReq"));
        EXPECT_TRUE(ask("healthcenter.HealthCenterInfoReq"));
        machines = knownMachines();
        stage::frame();
        server.requests();
    }

    static bool ask(std::string_view request, const Value& fields = Value::record())
    {
        return SceneManager::sendMessage(request, fields);
    }
    static bool unlock() { return ask("healthcenter.UnlockNewMachineReq"); }
    // Reads the client's kept copy of the reply and not the server's state, so it only grows once
    // the client has been told.
    static std::size_t knownMachines()
    {
        return SceneManager::getKeepData("HealthCenterInfoRes")["healthcenter_info"]["machine_vec"].size();
    }

    // The time for an answer runs out at once.
    void loseAnswer(const GameServer::Mishap& mishap)
    {
        pass(0.5); // since the last one: this is no double tap
        server.next(mishap);
        const FastWaits fast(mishap.cut ? 0.25 : 3);
        // The caller sees a failure, though with a cut or late answer the server has unlocked the
        // machine.
        EXPECT_FALSE(unlock());
        EXPECT_THAT(alerts(), ElementsAre("连接超时 !\n"));
    }
    bool isToldAnew() { return std::ranges::find(heard, "toldAnew null") != heard.end(); }
    // Gives up silently after 3000 frames, so the caller has to check what came of it. The sleep
    // leaves real time for the server's answers to arrive.
    void waitForNews()
    {
        for (int n = 0; n < 3000 && !isToldAnew(); ++n) {
            stage::frame();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    }

    std::size_t machines = 0;
};

}

TEST_F(DoubtTest, WhatALostAnswerHasChangedIsToldAnew)
{
    const struct {
        const char* what;
        GameServer::Mishap mishap;
    } cases[]{{"lost with its connection", {.cut = true}}, {"late", {.delay = 1}}};
    for (const auto& [what, mishap] : cases) {
        // The announcement of the previous case would otherwise end waitForNews() at once.
        heard.clear();
        loseAnswer(mishap);
        waitForNews();
        // Each case unlocks one machine on the server, so the expected number rises with every
        // round.
        EXPECT_EQ(knownMachines(), ++machines) << what;
        EXPECT_THAT(shown, IsEmpty()) << what;
        EXPECT_THAT(alerts(), IsEmpty()) << what;
    }
    pass(0.5);
    EXPECT_TRUE(unlock()) << "nothing is in doubt any more";
}

TEST_F(DoubtTest, NothingElseIsChangedBeforeThat)
{
    loseAnswer({.delay = 3});
    stage::frame();
    server.requests();
    // This tap only settles the doubt: the client fetches the data anew and asks the user to
    // repeat the operation. Hence the count is up by 1, from the lost request, and reaches 2 with
    // the next tap.
    EXPECT_FALSE(unlock());
    EXPECT_THAT(asked(), Not(Contains("healthcenter.UnlockNewMachineReq")));
    EXPECT_EQ(knownMachines(), machines + 1);
    EXPECT_THAT(toasts(), ElementsAre("数据已更新，请重新操作"));
    EXPECT_TRUE(unlock());
    EXPECT_EQ(knownMachines(), machines + 2);
}

TEST_F(DoubtTest, WhatIsNeverAnsweredIsNotWaitedForForEver)
{
    loseAnswer({.silent = true});
    // Each round asks about the factory and then about the user, and only the second question is
    // answered. After two silences the first question is dropped, so the fifth request below is
    // about the user alone.
    for (int round = 0; round < 2; ++round) {
        server.next({.silent = true}); // the question about the drink factory
        server.next({});
    }
    server.requests();
    waitForNews();
    EXPECT_TRUE(isToldAnew());
    EXPECT_THAT(asked(),
        ElementsAre("healthcenter.HealthCenterInfoReq", "user.UserInfoReq",
            "healthcenter.HealthCenterInfoReq", "user.UserInfoReq", "user.UserInfoReq"));
    EXPECT_THAT(alerts(), IsEmpty());
    EXPECT_TRUE(unlock());
}

TEST_F(DoubtTest, WhoseAnswersAreLostWithTheConnectionIsNotSilent)
{
    loseAnswer({.silent = true});
    // Here the second question is lost with its connection, twice. That doesn't count as silence,
    // so unlike in the test before it is asked once more.
    for (int round = 0; round < 2; ++round) {
        server.next({});
        server.next({.cut = true}); // the question about the user
        pass(12);
        // Cleared in each round, so the check at the end only sees questions sent after the second
        // loss.
        server.requests();
        EXPECT_TRUE(ask("server_time.ServerTimeReq")) << "over a new connection";
    }
    waitForNews();
    EXPECT_TRUE(isToldAnew());
    EXPECT_THAT(asked(), Contains("user.UserInfoReq"));
}

// As when a router on the way has forgotten it, and nobody says so.
TEST_F(DoubtTest, ADeadLineIsLeftAfterTwoRequests)
{
    // Two taps on a plain request make 2 messages. A change makes 3: the unlock itself and then
    // the two questions about what it has changed, as the second tap doesn't send it again.
    const struct {
        std::string_view request;
        int received; // by the server, until then
    } cases[]{{"user.UserInfoReq", 2}, {"healthcenter.UnlockNewMachineReq", 3}};
    for (const auto& [request, received] : cases) {
        server.requests();
        for (int answer = 0; answer < received; ++answer)
            server.next({.silent = true});
        {
            const FastWaits fast;
            // The second that passes after each tap keeps the next from being taken for a double
            // tap.
            for (int tap = 0; tap < 2; ++tap, pass(1))
                EXPECT_FALSE(ask(request)) << request;
        }
        EXPECT_THAT(alerts(), SizeIs(2)) << request;
        EXPECT_THAT(asked(), SizeIs(received)) << request;
        // The result is left open, since a change in doubt may first have to be cleared up over
        // the new connection. The request after it must succeed.
        ask(request);
        EXPECT_THAT(asked(), Contains("login.ReLoginGameReq")) << request;
        EXPECT_TRUE(ask(request)) << request;
        EXPECT_THAT(alerts(), IsEmpty()) << request;
    }
}

TEST_F(DoubtTest, OneTapWaitsOnce)
{
    loseAnswer({.silent = true});
    server.requests();
    // Still the same frame as the lost answer, so it counts as the same tap and fails without
    // being sent. A new frame makes a new tap.
    EXPECT_FALSE(ask("user.UserInfoReq"));
    EXPECT_THAT(asked(), IsEmpty());
    stage::frame();
    EXPECT_TRUE(ask("user.UserInfoReq")) << "another tap";

    server.disconnect();
    tcp::failNext(3);
    const double start = clocks::monotonic();
    for (int request = 0; request < 3; ++request, stage::frame())
        EXPECT_FALSE(ask("user.UserInfoReq"));
    // One failed relogin takes about 3 seconds. If each of the three requests tried it again they
    // would need 9.
    EXPECT_LT(clocks::monotonic() - start, 4) << "until the user has read that the connection is lost";
    EXPECT_THAT(alerts(), ElementsAre("连接已经关闭"));
    // Reading the alert above has ended the refusals, and the client connects again.
    EXPECT_TRUE(ask("user.UserInfoReq"));
}

TEST_F(DoubtTest, WhatTheUserReadsIsThereWhileHeWaits)
{
    mylib::showAlert("...");
    const auto* const alert = stage::runningScene()->findNode("cAlertLayer");
    EXPECT_EQ(alert->children().front()->scaleX(), 0) << "it is about to pop up";
    // The wait must bring the alert to full size. At scale 0 it would be invisible for as long as
    // the request blocks.
    EXPECT_TRUE(ask("user.UserInfoReq"));
    EXPECT_EQ(alert->children().front()->scaleX(), 1);
}

TEST_F(DoubtTest, ALateReplyLeadsNowhere)
{
    EXPECT_TRUE(ask("pvp.PVPRankMainReq"));
    EXPECT_THAT(shown, ElementsAre("8"));
    // Forgets the reply to the user's own request, so that the rank found at the end can only come
    // from the late one. That one is kept but opens no screen.
    SceneManager::keepData("PVPRankMainRes", {});
    shown.clear();
    arrive("pvp.PVPRankMainRes", R"({"self_rank": 3})");
    arrive("pve.AllStarBattleBeginRes", R"({"stage_id": 2001})");
    arrive("pve.StartNewBBFightRes", "{}");
    arrive("team.CreateTeamRes", "{}");
    EXPECT_THAT(shown, IsEmpty());
    EXPECT_EQ(SceneManager::getKeepData("PVPRankMainRes")["self_rank"], Value(3));
}

TEST_F(DoubtTest, ANewDayIsToldAnew)
{
    EXPECT_TRUE(ask("mail.MailListReq"));
    askFor("association.GetAssociationReq", "{}");
    // Seconds from the server's present time to the midnight in question. If it is 3600 seconds
    // away, the clock is moved by 3599 and the day ends one second later.
    const double midnight
        = double(clocks::seconds({2015, 6, 11}, clocks::Zone::device)) - cUserData::serverNow();
    cUserData::setServerTime(cUserData::serverNow() + midnight - 1);
    stage::frame();
    heard.clear();
    frames(5);
    EXPECT_FALSE(isToldAnew());
    server.requests();
    // Meets the question about the guild, which is sent first.
    server.next({.fail = 8210}); // he has left his guild; who asks himself is led to the town
    pass(6);
    waitForNews();
    EXPECT_TRUE(isToldAnew());
    EXPECT_THAT(alerts(), IsEmpty()) << "he hasn't asked";
    EXPECT_THAT(asked(),
        ElementsAre("association.GetAssociationReq", "healthcenter.HealthCenterInfoReq", "mail.MailListReq",
            "user.UserInfoReq", "user.UserResValueReq"))
        << "no reply sets off another request";
}
