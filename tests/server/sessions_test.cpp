// Several clients of one server: whoever asks, it is his own things that are meant.
#include <poll.h>

#include "core/files.h"
#include "core/frames.h"
#include "core/messages.h"
#include "core/tcp.h"
#include "server/accounts.h"
#include "server/few_tactics.h"
#include "server/support.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Talks to the running server over real connections, as several games would at once. A Client
// sends a request and reads frames until its reply or a result comes, keeping the names of all
// others in news. Logging in takes two requests: the first turns an account and its token into a
// game token, the second enters the game with that. SessionsTest registers the message files,
// without which nothing could be encoded, and holds two clients of one server.
class Client {
public:
    explicit Client(GameServer& ownServer)
        : server(ownServer)
        , connection(tcp::connect("127.0.0.1", server.port()))
    {
    }

    // The reply or the outcome. The names of what else comes go to `news`.
    Value ask(const std::string& message, const Value& fields = Value::record())
    {
        const std::string body = messages::encode(message, fields).value();
        connection->write(frames::write(frames::Direction::toServer, message, body).value());
        // "user.UserInfoReq" is answered by "user.UserInfoRes", or by result.ResultInfoPush, which
        // carries a result_id.
        const std::string reply = message.substr(0, message.rfind("Req")) + "Res";
        // Reads no further than the reply, so whatever the server sends after it is found only by
        // the next call.
        for (;;) {
            const frames::Message answer = next();
            if (answer.name == reply || answer.name == "result.ResultInfoPush")
                return messages::decode(answer.name, answer.body).value();
            news.push_back(answer.name);
        }
    }

    Value logIn(const std::string& account)
    {
        const std::string own = server::accounts::newToken(*server.world(), account);
        // Kept after the login, because a lost connection is resumed with this token and not with
        // the account's own.
        token = ask("login.LoginReq", {{"uid", account}, {"token", own}, {"channel", "plon"}})["game_token"];
        return ask("login.LoginGameReq", {{"game_token", token}});
    }

    std::vector<std::string> news;
    Value token; // with which it has entered the game

private:
    frames::Message next()
    {
        for (;;) {
            // One read may have brought several frames, so the reader is asked before waiting.
            // Otherwise a message that is already here could be waited for in vain.
            if (const auto message = reader.next())
                return *message;
            pollfd answer{connection->descriptor(), POLLIN, 0};
            // Five seconds without a byte, or an error, end the test with an exception instead of
            // leaving it waiting for ever.
            if (poll(&answer, 1, 5000) <= 0)
                throw std::runtime_error("the server is silent");
            // May be only part of a frame; the loop goes on until the reader has a whole one.
            reader.add(connection->read().bytes);
        }
    }

    // Declared before the connection, as members are initialised in this order and the connection
    // needs the server's port. The server has to outlive the client.
    GameServer& server;
    std::unique_ptr<tcp::Connection> connection;
    frames::Reader reader{frames::Direction::toClient};
};

struct SessionsTest : WorldTest {
    SessionsTest()
    {
        const Value list
            = json::parse(files::readExact(BUILD_DIR "/kit/proto_list.txt").value()).value.value();
        for (const Value& file : list)
            messages::registerFile(*files::readExact(BUILD_DIR "/kit/" + file.text()));
    }
    // These connect before the constructor's body has registered the messages, which works because
    // they send nothing until a test asks.
    Client first{host}, second{host};
};

Value gold(Client& client)
{
    return client.ask("user.UserInfoReq")["user_info"]["coin"];
}

}

TEST_F(SessionsTest, NobodyIsAnsweredBeforeHeHasLoggedIn)
{
    const Value refused = int(Refusal::notLoggedIn);
    EXPECT_EQ(first.ask("user.UserInfoReq")["result_id"], refused);
    EXPECT_EQ(first.ask("login.LoginGameReq", {{"game_token", "guessed"}})["result_id"], refused);
    EXPECT_EQ(first.ask("role.RoleInfoReq")["result_id"], refused);
    const auto logInBy = [this](const char* channel) {
        return first.ask("login.LoginReq", {{"uid", "1"}, {"token", "guessed"}, {"channel", channel}});
    };
    for (const char* channel : {"plon", ""})
        EXPECT_EQ(logInBy(channel)["result_id"], refused);
    // Through this channel the same token is accepted, but the uid belongs to a different account
    // there, so entering leads to the creation of a player.
    const Value token = logInBy("velmor")["game_token"];
    EXPECT_EQ(first.ask("login.LoginGameReq", {{"game_token", token}})["result"], Value("kCreatePlayer"))
        << "he is another one there";
}

TEST_F(SessionsTest, EachAccountHasItsOwnThings)
{
    EXPECT_EQ(first.logIn("1")["result"], Value("kEnterGame"));
    EXPECT_EQ(second.logIn("2")["result"], Value("kCreatePlayer"));
    const double before = gold(second).number();
    // Gives the difference, so that he has exactly 500 whatever he had before.
    host.user("1")->give(id::gold, 500 - host.user("1")->count(id::gold));
    EXPECT_EQ(gold(first), Value(500));
    EXPECT_EQ(gold(second), Value(before));

    host.user("2")->give(id::userExperience, 1000);
    // The notice of the new level is read along with an answer, so both clients have to ask
    // something before their news can be compared.
    gold(first);
    gold(second);
    EXPECT_THAT(first.news, IsEmpty());
    EXPECT_THAT(second.news, ElementsAre("notify.GameInfoNotify")) << "his new level";
}

TEST_F(SessionsTest, AnAccountIsUsedInOnePlace)
{
    first.logIn("1");
    second.logIn("1");
    // The second login has ended the first. Its client learns of that with the next request: the
    // notice comes before the refusal and so ends up in its news.
    EXPECT_EQ(first.ask("user.UserInfoReq")["result_id"], Value(int(Refusal::notLoggedIn)));
    EXPECT_THAT(first.news, ElementsAre("login.OfflineNotify"));
    EXPECT_GT(gold(second).number(), 0);
}

// Its user may have gone on playing at another device meanwhile.
TEST_F(SessionsTest, OnlyWhoEnteredLastComesBackWhenHisConnectionWasLost)
{
    first.logIn("1");
    second.logIn("1");
    Client late{host};
    // Only the token is taken from the earlier client; the request goes out over the new
    // connection.
    const auto comeBack = [&](const Client& before) {
        return late.ask("login.ReLoginGameReq", {{"game_token", before.token}})["result_id"];
    };
    EXPECT_EQ(comeBack(first), Value(int(Refusal::inUseElsewhere)));
    // The second try with the outdated token gets a different code and no further notice, so the
    // news below holds just one.
    EXPECT_EQ(comeBack(first), Value(int(Refusal::notLoggedIn)));
    EXPECT_THAT(late.news, ElementsAre("login.OfflineNotify")) << "once, though games try three times";
    EXPECT_GT(gold(second).number(), 0);
    // A success has no result_id, and the empty Value counts as false. The token works although
    // the second client's connection is still open.
    EXPECT_FALSE(comeBack(second));
    EXPECT_GT(gold(late).number(), 0);
}

TEST_F(SessionsTest, WhatIsDueHappensBeforeTheNextAnswer)
{
    first.logIn("1");
    first.ask("tactics.TacticsStudyReq", training());
    const auto inTraining = [this] {
        return first.ask("tactics.TacticsInfoReq")["tactics_info_vec"].at(1)["train_player_vec"].size();
    };
    EXPECT_EQ(inTraining(), 5u);
    // Only the clock moves here and nothing else is called, so the server itself has to finish the
    // training of all five before it answers.
    world.clock.advance(30 * 86'400);
    EXPECT_EQ(inTraining(), 0u);
}
