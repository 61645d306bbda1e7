// Requests on the game connection, pushes beside them, and what happens when the connection is lost.
#include <filesystem>

#include "core/clock.h"
#include "core/tcp.h"
#include "engine/pictures/program.h"
#include "engine/pictures/texture.h"
#include "engine/sprites/skeleton.h"
#include "engine/stage/audio.h"
#include "foundation/settings/sound_manager.h"
#include "protocol/support.h"

using std::string_literals::operator""s;
using testing::AllOf;
using testing::Contains;
using testing::Each;
using testing::ElementsAre;
using testing::Ge;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Le;
using testing::SizeIs;

namespace {

// Sends requests through SceneManager::sendMessage to a test server that misbehaves on demand, and
// compares what the caller, the server and the user learn of it. A test queues what shall befall
// the coming answers with server.next, then asks, then reads the records. asked() and alerts()
// hand out what has gathered since they were last read, so a check inside a loop sees its own
// round alone, whereas heard grows until it is cleared. The constructor logs in, so that each test
// starts on a live connection.
struct ConnectionTest : ServerTest {
    ConnectionTest() { logIn(); }

    static bool askTime() { return SceneManager::sendMessage("server_time.ServerTimeReq"); }
    // Gives the bytes of a frame without sending them, so that a Mishap can place them before or
    // after a reply. Code 0 reports success, another one a refusal.
    std::string outcome(std::string_view request, int code = 0)
    {
        return server.frame("result.ResultInfoPush", {{"message_req_name", request}, {"result_id", code}});
    }
    std::string token(std::string_view text)
    {
        return server.frame("login.UpdateGameToken", {{"game_token", text}});
    }
};

// The iterator holds a descriptor of its own while it counts, so the number is too high by the
// same amount at each call. Only compare it with another result of this function.
int openFiles()
{
    const std::filesystem::directory_iterator files("/proc/self/fd");
    return int(std::distance(begin(files), end(files)));
}

// Looks at direct children alone and gives null as long as no spinner has been made.
const Skeleton* spinner()
{
    for (const auto& child : stage::notificationNode().children())
        if (const auto* found = dynamic_cast<Skeleton*>(child.get()))
            return found;
    return nullptr;
}

}

TEST_F(ConnectionTest, AnswersComeWholeHoweverTheyAreSent)
{
    const struct {
        const char* what;
        GameServer::Mishap mishap;
        bool succeeds = true;
    } cases[]{
        {"at once", {}},
        {"byte by byte", {.split = true}},
        {"late", {.delay = 0.2}},
        {"as an error", {.fail = 987654}, false},
    };
    for (const auto& [what, mishap, succeeds] : cases) {
        server.next(mishap);
        EXPECT_EQ(askTime(), succeeds) << what;
        EXPECT_THAT(asked(), ElementsAre("server_time.ServerTimeReq")) << what;
    }
    // Read once after the loop: the three answers that came whole have added no alert, and the
    // refusal exactly one.
    EXPECT_THAT(alerts(), ElementsAre("illegal request "));
}

TEST_F(ConnectionTest, MessagesAreDispatchedInTheirOrder)
{
    // The token lies before the reply and is handled within the wait. The three outcomes lie
    // behind it and stay queued when askTime() returns.
    server.next({.before = token("second"), .after = outcome("a") + outcome("b") + outcome("c")});
    EXPECT_TRUE(askTime());
    EXPECT_EQ(cUserData::user().user_token, "second");
    EXPECT_THAT(heard, IsEmpty()) << "what came behind the reply has time";
    // One queued message is dispatched per frame, so heard has 1, 2 and then 3 entries.
    for (const std::size_t count : {1, 2, 3}) {
        stage::frame();
        EXPECT_EQ(heard.size(), count);
    }
    EXPECT_THAT(heard, ElementsAre("a 0", "b 0", "c 0"));
}

TEST_F(ConnectionTest, HowAnEarlierRequestHasEndedSaysNothingOfThisOne)
{
    for (const bool hadSucceeded : {true, false})
        for (const bool succeeds : {true, false}) {
            // The outcome of the other request comes first, within the same wait. It must neither
            // end the wait nor colour its result.
            server.next(
                {.fail = succeeds ? 0 : 2, .before = outcome("user.SkipVideoReq", hadSucceeded ? 0 : 2)});
            EXPECT_EQ(SceneManager::sendMessage("user.CreatePlayerReq", {{"user_name", "小张"}}), succeeds);
            // Each refusal alerts once, whichever request it is about: two refusals make 1 + 1 = 2
            // alerts, two successes none.
            EXPECT_THAT(alerts(), SizeIs(!hadSucceeded + !succeeds)) << "he hears of both";
        }
    // Emptied so that it tells whether the reply was handled. The outcome ends the wait with
    // success before that, hence it is still unset below.
    cUserData::user().server_time = {};
    server.next({.before = outcome("")});
    EXPECT_TRUE(askTime()) << "it can be about any request";
    EXPECT_FALSE(cUserData::user().server_time);
}

TEST_F(ConnectionTest, GivesUpAfterMoreThanEightWholeSeconds)
{
    // Whole seconds are compared. From 1000.0 as from 1000.9 the difference first exceeds 8 at
    // 1009, which is after 9 seconds in one case and 8.1 in the other.
    for (const double start : {1000.0, 1000.9}) {
        clocks::hold(start);
        server.next({.silent = true});
        server.push("result.ResultInfoPush", {{"message_req_name", "meanwhile"}, {"result_id", 0}});
        stage::frame(0);
        {
            const FastWaits fast;
            EXPECT_FALSE(askTime());
        }
        EXPECT_NEAR(double(clocks::microseconds()) / 1e6, 1009.3, 0.3);
        EXPECT_THAT(alerts(), ElementsAre("连接超时 !\n"));
    }
}

TEST_F(ConnectionTest, TheSceneIsRedrawnUnderASpinnerDuringAWait)
{
    constexpr std::size_t enough = 3;
    struct Witness : Node {
        void draw(Painter&) override
        {
            spinnerSeen.push_back(spinner() && spinner()->visible());
            // Asks for the next drawing from within this one, as nothing else in the scene
            // changes. Without it the count might never reach enough, and the server would stay
            // held.
            stage::invalidate();
            if (spinnerSeen.size() == enough)
                heldServer.reset();
        }
        std::vector<bool> spinnerSeen;
        std::shared_ptr<server::World> heldServer; // it answers nobody meanwhile
    };
    auto& witness = stage::runningScene()->make<Witness>();
    stage::drawFrames(true);
    stage::frame(); // the first takes longer than the waits below
    const struct {
        const char* what;
        bool loading, lost;
    } cases[]{{"a reply", false, false}, {"a relogin", false, true}, {"the town", true, false}};
    for (const auto& [what, loading, lost] : cases) {
        // The value is copied into the closure, because the hook stays set after this round's
        // variables are gone.
        cNetwork::hooks().LoginLoading.isLoginLoading = [now = loading] { return now; };
        witness.spinnerSeen.clear();
        if (lost)
            server.disconnect();
        // Nothing is drawn while loading, so the witness would never let go of the server and the
        // answer would never come. A fixed delay makes the wait instead.
        if (loading)
            server.next({.delay = 0.4});
        else
            witness.heldServer = server.world();
        const double start = clocks::monotonic();
        EXPECT_TRUE(askTime());
        // At most one drawing per 0.05 seconds, and one more for the start: a wait of 0.22 seconds
        // allows 4 + 1 = 5.
        const auto most = std::size_t((clocks::monotonic() - start) / 0.05) + 1;
        if (loading)
            EXPECT_THAT(witness.spinnerSeen, IsEmpty());
        else
            EXPECT_THAT(witness.spinnerSeen, AllOf(SizeIs(AllOf(Ge(enough), Le(most))), Each(true))) << what;
        // The spinner is hidden after a wait but remains a child of its node, which this
        // dereference relies on.
        EXPECT_FALSE(spinner()->visible());
    }
}

TEST_F(ConnectionTest, ALostGraphicsContextBringsLooksAndMusicBack)
{
    for (const bool music : {true, false}) {
        // Silences what played before, so that music heard below can only come from the restoring,
        // which must respect the setting.
        soundManager::reset();
        cGameSave::settings().bMusic = music;
        textures::contextLost();
        frames(2);
        EXPECT_FALSE(programs::contextWasRecreated());
        EXPECT_EQ(audio::musicPlaying(), music);
    }
}

TEST_F(ConnectionTest, WithoutAConnectionNothingIsSent)
{
    // The client has closed this connection itself, so a request brings no relogin and no alert. A
    // connection that the server drops is replaced, as the next test shows.
    cNetwork::closeConnection();
    EXPECT_FALSE(askTime());
    EXPECT_THAT(asked(), IsEmpty());
    EXPECT_THAT(alerts(), IsEmpty());
}

TEST_F(ConnectionTest, ALostConnectionIsReplaced)
{
    const int before = openFiles();
    for (int round = 0; round < 5; ++round) {
        server.disconnect();
        EXPECT_TRUE(askTime());
        EXPECT_THAT(asked(), ElementsAre("login.ReLoginGameReq", "server_time.ServerTimeReq"));
    }
    // Five rounds that each left a socket open would add at least 5. The margin below that allows
    // for a few descriptors that come and go.
    EXPECT_LT(openFiles(), before + 4) << "and the old one closed";
    EXPECT_THAT(alerts(), IsEmpty());
}

TEST_F(ConnectionTest, WhatHadArrivedSurvivesTheLoss)
{
    server.push("result.ResultInfoPush", {{"message_req_name", "a"}, {"result_id", 0}});
    server.push("result.ResultInfoPush", {{"message_req_name", "b"}, {"result_id", 0}});
    // The two pushes are still unread at this point. The mishap queued next meets the relogin,
    // which is the first request on the new connection.
    server.disconnect();
    // A push is no answer to the relogin, and none of those may end the wait on the new connection.
    server.next({.before = token("third"), .after = token("fourth")});
    EXPECT_TRUE(askTime());
    EXPECT_THAT(heard, ElementsAre("a 0", "b 0"));
    EXPECT_EQ(cUserData::user().user_token, "fourth");
    EXPECT_TRUE(cUserData::user().server_time);
}

TEST_F(ConnectionTest, ARenewedTokenCountsThoughItCameLast)
{
    // The client is left with a token that is out of date, while the valid one waits unread on the
    // connection about to be lost. A single relogin below shows that the push was read before the
    // token was used.
    const std::string renewed = std::exchange(cUserData::user().user_token, "an old one");
    server.push("login.UpdateGameToken", {{"game_token", renewed}});
    server.disconnect();
    EXPECT_TRUE(askTime());
    EXPECT_THAT(asked(), ElementsAre("login.ReLoginGameReq", "server_time.ServerTimeReq"));
}

TEST_F(ConnectionTest, AFrameCutInTheMiddleCostsOneRequest)
{
    // The rest of the frame never comes, so the waiting request ends as a timeout and isn't
    // repeated. The next one, a frame later, succeeds.
    server.next({.cut = true});
    {
        const FastWaits fast;
        EXPECT_FALSE(askTime());
    }
    EXPECT_THAT(alerts(), ElementsAre("连接超时 !\n"));
    stage::frame();
    EXPECT_TRUE(askTime());
}

TEST_F(ConnectionTest, AStreamOutOfStepIsReplaced)
{
    // The first two bytes of a frame hold its length. They are replaced by the highest value.
    const std::string tooLong = "\xff\xff" + token("x").substr(2); // and so it swallows what follows
    // The last member counts how many of five requests fail until the client has a stream in step
    // again. The garbage needs its s suffix, since a plain literal would end at the zero byte.
    const struct {
        const char* what;
        GameServer::Mishap mishap;
        int failures;
    } cases[]{
        {"no message", {.after = "\x01\x00garbage"s}, 0},
        {"two stray bytes behind a reply", {.after = "\xff\xff"}, 1},
        {"two stray bytes before it", {.before = "\xff\xff"}, 1},
        {"a wrong length", {.before = tooLong}, 2},
    };
    const FastWaits fast;
    for (const auto& [what, mishap, failures] : cases) {
        server.next(mishap);
        int failed = 0;
        for (int request = 0; request < 5; ++request, stage::frame())
            failed += !askTime();
        EXPECT_EQ(failed, failures) << what;
        EXPECT_THAT(asked(), Contains("login.ReLoginGameReq")) << what;
    }
}

TEST_F(ConnectionTest, RequestsThatSetOffEachOtherEnd)
{
    // Handling this push sends another request, whose wait meets the next push, and so on. Two
    // rounds of 8 use 16 of the 50 answers, so it is the client's limit that ends the chain and
    // not a lack of pushes.
    for (int answer = 0; answer < 50; ++answer)
        server.next({.before = server.frame("shop.RefreshListRes", Value::record())});
    for (int round = 0; round < 2; ++round) {
        EXPECT_TRUE(askTime());
        EXPECT_THAT(asked(), SizeIs(8));
    }
    // Both rounds reach the limit, but it is reported once.
    EXPECT_THAT(errors, SizeIs(1));
    errors.clear();
}

TEST_F(ConnectionTest, AServerThatNeverStopsSendingIsLeft)
{
    // One case has many messages, the other much text: 100 times 1'000'000 makes 100 million
    // characters in few messages. A limit on the number of messages alone would miss the second.
    const struct {
        const char* what;
        std::size_t length; // of each
        int count;
    } cases[]{{"small messages", 1, 100'000}, {"packed ones", 1'000'000, 100}};
    for (const auto& [what, length, count] : cases) {
        std::string flood;
        const std::string one = outcome(std::string(length, 'x'));
        for (int sent = 0; sent < count; ++sent)
            flood += one;
        server.next({.before = flood});
        log.clear();
        EXPECT_FALSE(askTime()) << what;
        EXPECT_THAT(log, Contains(HasSubstr("messages without end"))) << what;
        EXPECT_THAT(alerts(), ElementsAre("连接超时 !\n")) << what;
        stage::frame();
        EXPECT_TRUE(askTime()) << "over another connection";
    }
}

TEST_F(ConnectionTest, LongRequestsArriveWhole)
{
    const std::string name(3'000'000, 'x');
    SceneManager::sendMessage("user.CreatePlayerReq", {{"user_name", name}}); // which is refused
    const std::vector<GameServer::Request> received = server.requests();
    ASSERT_EQ(received.size(), 1u);
    // Compared by hand, because EXPECT_EQ would print both strings of three million characters on
    // a failure.
    EXPECT_TRUE(received[0].fields["user_name"].text() == name);
}

TEST_F(ConnectionTest, AfterThreeTriesTheUserLogsInAnew)
{
    server.disconnect();
    // Uses up all the tries of one relogin. With a second's pause after each, the request takes 3
    // seconds.
    tcp::failNext(3);
    const double start = clocks::monotonic();
    EXPECT_FALSE(askTime());
    EXPECT_NEAR(clocks::monotonic() - start, 3, 0.2) << "a pause after each, the last one too";
    EXPECT_THAT(shown, IsEmpty());
    answerAlert();
    EXPECT_THAT(shown, ElementsAre("14"));
}

TEST_F(ConnectionTest, WhatTheServerSaysBehindARefusalIsHeard)
{
    server.disconnect();
    // The notice follows the first of three refusals. Its connection is given up for the next try,
    // yet it must be kept and dispatched in the frame after the alert.
    server.next({.fail = 5, .after = server.frame("login.OfflineNotify", {{"result_id", 1}})});
    server.next({.fail = 5});
    server.next({.fail = 5});
    EXPECT_FALSE(askTime());
    EXPECT_THAT(alerts(), ElementsAre("连接已经关闭"));
    stage::frame();
    EXPECT_THAT(alerts(), ElementsAre("您已经在别处登录"));
}

TEST_F(ConnectionTest, AReloginNeedsNoOldConnection)
{
    // After this a plain request would just return false. An explicit reLogin() opens a connection
    // on which requests and pushes work again.
    cNetwork::closeConnection();
    EXPECT_TRUE(cNetwork::reLogin());
    EXPECT_TRUE(askTime());
    arrive("result.ResultInfoPush", R"({"message_req_name": "a", "result_id": 0})");
    EXPECT_THAT(heard, ElementsAre("a 0"));
}
