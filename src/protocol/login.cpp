#include "protocol/login.h"

#include "core/files.h"
#include "core/messages.h"
#include "core/wait.h"
#include "foundation/device/game_config.h"
#include "foundation/device/native.h"
#include "foundation/screens/mylib.h"
#include "foundation/settings/chosen_server.h"
#include "foundation/user/user_data.h"
#include "protocol/dispatcher.h"
#include "protocol/hooks.h"
#include "protocol/network.h"
#include "protocol/session.h"

namespace cNetwork {

namespace {

constexpr int replyLimit = 12;          // whole seconds
constexpr double connectLimit = 12;     // seconds
constexpr int reloginTries = 3;         // each with a pause after it
constexpr double pauseAfterFailure = 1; // seconds

using dispatcher::Origin;

// The server's answer on a connection that is not in use for the game yet.
struct Answer {
    std::deque<frames::Message> earlier;  // what the server sent before it
    std::optional<frames::Message> reply; // none when the login can't go on
};

enum class Alerts { shown, none };

// Only the reply itself lets the user in. An outcome can refuse him when it tells of this very request.
bool answers(const frames::Message& message, std::string_view request)
{
    if (message.name != outcomePush)
        return message.name == replyTo(request);
    const Value outcome = messages::decode(message.name, message.body).value_or(Value());
    return outcome["message_req_name"].text() == request && outcome["result_id"] != Value(0);
}

Answer send_rpc_request(Link& link, std::string_view name, const Value& fields, Alerts alerts,
    double limit = untilPast(replyLimit))
{
    const std::optional<std::string> body = messages::encode(name, fields);
    if (!body)
        return {};
    if (const auto frame = frames::write(frames::Direction::toServer, name, *body))
        link.send(*frame); // a lost connection shows below
    const auto endsWait = [=](const frames::Message& message) { return answers(message, name); };
    Link::Arrived arrived = link.awaitReply(endsWait, limit);
    if (!arrived.withReply) {
        const bool isLost = link.descriptor() < 0;
        if (alerts == Alerts::shown)
            mylib::showAlert(isLost ? " 连接已关闭" : " 连接超时!");
        return {std::move(arrived.messages), {}};
    }
    Answer answer{std::move(arrived.messages), {}};
    answer.reply = std::move(answer.earlier.back());
    answer.earlier.pop_back();
    return answer;
}

bool accept(const Answer& answer)
{
    return answer.reply
        && dispatcher::dispatchMessage(answer.reply->name, answer.reply->body, Origin::loginExchange);
}

// The letters and digits of a file that some distributors put into the package.
Value mediaChannel()
{
    std::optional<std::string> text = files::read("media_info.txt");
    if (!text)
        return {};
    std::erase_if(*text,
        [](char c) { return !(c >= '0' && c <= '9') && !(c >= 'A' && c <= 'Z') && !(c >= 'a' && c <= 'z'); });
    return *text;
}

Value loginFields()
{
    const Account account = hooks().LoginManager.account();
    Value fields{{"uid", account.uid}, {"token", account.token}, {"channel", account.channel},
        {"down_channel", SdkManager::getDownloadChannel()}, {"version", game_config::SERVER_VERSION},
        {"media_channel", mediaChannel()}};
    if (account.channel.text() == "plon")
        fields.set("user_name", account.userName);
    return fields;
}

std::unique_ptr<Link> openGameServer(double limit = connectLimit)
{
    const cUserData::User& user = cUserData::user();
    return Link::open(user.game_server_ip, user.game_server_port.integer(), limit);
}

Value tokenField()
{
    return {{"game_token", cUserData::user().user_token}};
}

// What else the server sends can wait until the game goes on. Only a new token can't: the next try needs it.
void keepForLater(const std::deque<frames::Message>& messages)
{
    for (const frames::Message& message : messages) {
        if (message.name == "login.UpdateGameToken")
            dispatcher::dispatchMessage(message.name, message.body);
        else
            session().early.push_back(message);
    }
}

// The user hears nothing of a refusal: there are more tries, and words of its own for the last one.
bool takesBack(Link& link, double limit)
{
    constexpr std::string_view request = "login.ReLoginGameReq";
    const Answer answer = send_rpc_request(link, request, tokenField(), Alerts::none, limit);
    keepForLater(answer.earlier);
    return answer.reply && answer.reply->name == replyTo(request);
}

}

void login()
{
    const Value server = chosenServer();
    const std::unique_ptr<Link> link
        = Link::open(server["ip"].text(), server["port"].integer(), connectLimit);
    if (!link)
        return mylib::showAlert("无法连接登录服务器 !\n");
    const Answer answer = send_rpc_request(*link, "login.LoginReq", loginFields(), Alerts::shown);
    link->close();
    for (const frames::Message& message : answer.earlier)
        dispatcher::dispatchMessage(message.name, message.body);
    accept(answer);
}

void loginGameServer()
{
    std::unique_ptr<Link> link = openGameServer();
    if (!link)
        return mylib::showAlert("无法连接游戏服务器 !\n");
    const Answer answer = send_rpc_request(*link, "login.LoginGameReq", tokenField(), Alerts::shown);
    const bool accepted = accept(answer);
    Session fresh; // what else there is was the last user's
    fresh.tcp = std::move(session().tcp);
    fresh.authenticated = session().authenticated;
    session() = std::move(fresh);
    keepForLater(answer.earlier);
    if (accepted)
        session().tcp = std::move(link);
}

bool takeBack(double limit)
{
    if (session().tcp)
        keepForLater(session().tcp->rest()); // what had arrived whole isn't lost with the connection
    std::unique_ptr<Link> link = openGameServer(limit);
    if (link && takesBack(*link, limit)) {
        session().tcp = std::move(link);
        session().authenticated = true;
        session().isClosed = false;
        session().doubt.askAgain();
        return true;
    }
    sleepFor(pauseAfterFailure);
    if (link)
        keepForLater(link->rest()); // as that the account is in use elsewhere
    return false;
}

bool reLogin()
{
    for (int attempt = 0; attempt < reloginTries; ++attempt)
        if (takeBack(untilPast(replyLimit)))
            return true;
    session().isClosed = true;
    mylib::showAlert("连接已经关闭", [] { SceneManager::tranforScene(scene_mode::login); });
    return false;
}

void connect2GameServerSuccessfully()
{
    session().authenticated = true;
    stage::runningScene()->add(hooks().LoginLoading.create());
}

}
