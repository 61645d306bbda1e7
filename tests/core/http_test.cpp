/*
 * Runs real requests against small servers on this machine. http::get blocks and returns its
 * reply, while http::post returns at once and its handler runs later, inside background::deliver()
 * on the calling thread. The tests therefore decide when a handler may run, by calling deliver()
 * or by not calling it. The time limit and the redirection are shared by the whole process, so a
 * test that changes them sets them again before it ends.
 */
#include "core/http.h"

#include <gtest/gtest.h>

#include "core/background.h"
#include "core/wait.h"
#include "support_network.h"

using std::string_literals::operator""s;

namespace {

// A frame loop that does nothing but step 2.
bool deliverUntil(const std::function<bool()>& condition)
{
    // Gives up after 500 frames of at least 2 ms each, so a condition that never holds costs about
    // a second instead of hanging the test.
    for (int frame = 0; frame < 500 && !condition(); ++frame) {
        background::deliver();
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    }
    return condition();
}

}

TEST(Http, GetTellsAnswersApart)
{
    WebServer server([](const std::string& path) {
        if (path == "/list")
            return response(200, "\0binary\xff"s);
        if (path == "/empty")
            return response(200, "");
        // Promises 100 bytes and sends 4. The half must not pass for a body, so the row expects
        // status 0 and no text.
        if (path == "/cut")
            return "HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf"s;
        if (path == "/garbage")
            return "nonsense\r\n\r\n"s;
        return response(404, "not here");
    });
    struct Row {
        std::string url;
        int status;
        std::string body;
        bool succeeded;
    };
    // Status 0 stands for no usable answer. An empty 200 was answered but doesn't count as
    // success, and a 404 keeps its body.
    for (const Row& row : {
             Row{server.url("/list"), 200, "\0binary\xff"s, true},
             Row{server.url("/empty"), 200, "", false},
             Row{server.url("/other"), 404, "not here", false},
             Row{server.url("/cut"), 0, "", false},
             Row{server.url("/garbage"), 0, "", false},
             Row{"http://127.0.0.1:1/closed", 0, "", false},
             Row{"file:///etc/hostname", 0, "", false},
             Row{"no address", 0, "", false},
         }) {
        const http::Reply reply = http::get(row.url);
        EXPECT_EQ(reply.status, row.status) << row.url;
        EXPECT_EQ(reply.body, row.body) << row.url;
        EXPECT_EQ(reply.succeeded(), row.succeeded) << row.url;
    }
}

TEST(Http, ASilentServerIsGivenUpAfterTheLimit)
{
    LocalServer server([](int socket) { receive(socket, 1 << 20); });
    const auto start = std::chrono::steady_clock::now();
    EXPECT_FALSE(http::get(server.url("/"), 0.2).answered());
    http::setLimit(0.1);
    EXPECT_FALSE(http::get(server.url("/")).answered());
    http::setLimit(10);
    // Both requests together should take about 0.3 seconds. Had either fallen back to the limit of
    // 10, this would fail.
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(9)); // less than the usual limit
}

TEST(Http, AnEndlessReplyIsCutOff)
{
    LocalServer server([](int socket) {
        // Without a Content-Length the body ends when the connection does, so the 80 MiB would
        // count as a whole reply if nothing refused them.
        sendAll(socket, "HTTP/1.1 200 OK\r\n\r\n");
        for (int megabyte = 0; megabyte < 80; ++megabyte)
            sendAll(socket, std::string(1 << 20, 'x'));
    });
    EXPECT_FALSE(http::get(server.url("/")).answered());
}

TEST(Http, APostIsAnsweredInALaterFrameAndNotDuringAWait)
{
    WebServer server([](const std::string&) { return response(200, R"({"status":"success"})"); });
    const auto owner = std::make_shared<int>();
    std::string answer;
    http::post(
        server.url("/show_game_post.php"), "channel=plon", http::Wanted::json, owner,
        [&](const http::Reply& reply) { answer = reply.body; }, 0.3);

    // The wait is longer than the request may take: the answer comes in meanwhile, and waits too.
    sleepFor(0.5);
    EXPECT_EQ(answer, "");
    background::deliver();
    EXPECT_EQ(answer, R"({"status":"success"})");
    const WebServer::Request request = server.requests().front();
    EXPECT_TRUE(request.head.starts_with("POST /show_game_post.php ")) << request.head;
    EXPECT_NE(request.head.find("Accept: application/json"), std::string::npos) << request.head;
    EXPECT_EQ(request.body, "channel=plon");
}

TEST(Http, NoHandlerRunsAfterItsOwnerIsGone)
{
    WebServer server([](const std::string&) { return response(200, "x"); });
    const auto stays = std::make_shared<int>();
    auto goes = std::make_shared<int>();
    int calls = 0;
    bool late = false;
    http::post(server.url("/1"), "", http::Wanted::text, goes, [&](const http::Reply&) { late = true; });
    http::post(server.url("/2"), "", http::Wanted::text, stays, [&](const http::Reply&) { ++calls; });
    // Lets the third post fail without reaching the server, which is why only two requests are
    // counted below while its handler still adds to the calls.
    http::failNext();
    http::post(server.url("/3"), "", http::Wanted::text, stays, [&](const http::Reply& reply) {
        EXPECT_FALSE(reply.answered());
        ++calls;
    });
    // Comes before the first deliver(), so the first handler had no chance to run while its owner
    // lived.
    goes.reset();
    EXPECT_TRUE(deliverUntil([&] { return calls == 2 && server.requests().size() == 2; }));
    // The server notes a request before its reply is back, so a late handler gets one more chance
    // to show itself.
    background::deliver();
    EXPECT_FALSE(late);
}

TEST(Http, TestsCanRedirectEveryAddress)
{
    WebServer server([](const std::string& path) { return response(200, path); });
    http::redirectTo("127.0.0.1:" + std::to_string(server.port()));
    // Only the connection goes elsewhere: path and query arrive unchanged, and the Host line still
    // names the original server.
    EXPECT_EQ(http::get("https://account.example/auth/login?a=1").body, "/auth/login?a=1");
    http::redirectTo("");
    EXPECT_NE(server.requests().front().head.find("Host: account.example"), std::string::npos);
}
