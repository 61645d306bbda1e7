#include "protocol/network.h"

#include <utility>

#include "core/clock.h"
#include "core/files.h"
#include "core/json.h"
#include "core/log.h"
#include "core/messages.h"
#include "core/wait.h"
#include "engine/audio.h"
#include "engine/skeleton.h"
#include "foundation/game_config.h"
#include "foundation/game_save.h"
#include "foundation/mylib.h"
#include "foundation/shader.h"
#include "foundation/sound_manager.h"
#include "protocol/dispatcher.h"
#include "protocol/hooks.h"
#include "protocol/session.h"

namespace cNetwork {

namespace {

constexpr int replyLimit = 8;        // whole seconds
constexpr double spinnerStep = 0.05; // seconds, for each picture that a wait draws
constexpr int deepestRequest = 8;    // where a reply sets off a request, whose reply sets off another

std::weak_ptr<Skeleton> spinner;
std::weak_ptr<Node> receiver;

void turnSpinner()
{
    if (const auto turning = spinner.lock())
        turning->advance(spinnerStep);
}

// The screen stays in sight while the game waits, except the one that loads the town.
bool redraws()
{
    return game_config::targetPlatform != game_config::Platform::android && !spinner.expired()
        && !hooks().LoginLoading.isLoginLoading();
}

// Waits for the outcome of a request and hands on everything that has come by then.
bool tryReceive2(std::string_view request)
{
    const auto endsWait = [reply = replyTo(request)](const frames::Message& message) {
        return message.name == reply || message.name == outcomePush;
    };
    std::deque<frames::Message> received = std::exchange(session().early, {});
    const double end = clocks::monotonic() + untilPast(replyLimit);
    const Link::Arrived arrived = session().tcp->awaitReply(endsWait, end - clocks::monotonic());
    // A lost connection brings nothing more, but the user is told when the time is up.
    if (!arrived.withReply)
        sleepFor(end - clocks::monotonic());
    stage::redrawWhileWaiting({});

    if (!arrived.withReply)
        mylib::showAlert("链接超时 !\n");
    received.insert(received.end(), arrived.messages.begin(), arrived.messages.end());
    bool succeeded = false;
    for (const frames::Message& message : received)
        succeeded = dispatcher::dispatchMessage(message.name, message.body);
    return succeeded && arrived.withReply;
}

// What a lost connection hasn't delivered whole may be sent again.
bool safe_send(std::string_view frame)
{
    return session().tcp->send(frame) || (reLogin() && session().tcp->send(frame));
}

// A request under way, with the relogin that it may need first: the spinner turns over the screen.
struct Waiting {
    Waiting()
    {
        showConnection();
        if (redraws())
            stage::redrawWhileWaiting(turnSpinner);
        ++depth;
    }
    ~Waiting()
    {
        stage::redrawWhileWaiting({});
        hideConnection();
        --depth;
    }
    inline static int depth = 0;
};

std::optional<frames::Message> nextMessage()
{
    std::deque<frames::Message>& early = session().early;
    if (early.empty())
        return session().tcp && session().authenticated ? session().tcp->next() : std::nullopt;
    frames::Message message = std::move(early.front());
    early.pop_front();
    return message;
}

// The graphics context was lost, and with it programs and music.
void recoverFromLostContext()
{
    cShader::registerShader(true);
    DEBUG_LOG("all custom shader reloaded");
    if (cGameSave::settings().bMusic)
        audio::musicPlaying() ? soundManager::resumeBackgroundMusic() : soundManager::playMainBGMusic();
}

void messageSchedule()
{
    if (const std::optional<frames::Message> message = nextMessage())
        dispatcher::dispatchMessage(message->name, message->body);
    if (cShader::needsReload())
        recoverFromLostContext();
}

void startMessageThread()
{
    if (const auto old = receiver.lock())
        old->removeSelf();
    Node& node = mylib::notificationNode().make<Node>();
    node.everyFrame(messageSchedule);
    receiver = node.weak_from_this();
}

}

Session& session()
{
    static Session session;
    return session;
}

Hooks& hooks()
{
    static Hooks& hooks = *new Hooks;
    return hooks;
}

// The names of all requests end in "Req".
std::string replyTo(std::string_view request)
{
    return std::string(request.substr(0, request.rfind("Req"))) + "Res";
}

double untilPast(int wholeSeconds)
{
    constexpr int second = 1'000'000;
    return wholeSeconds + 1 - double(clocks::microseconds() % second) / second;
}

void install()
{
    registerProtoFiles();
    startMessageThread();
    dispatcher::install();
    SceneManager::hooks().send = send;
}

void registerProtoFiles()
{
    const json::Parsed names = json::parse(files::read("proto_list.txt").value_or(""));
    if (!names.value) {
        logging::write("the server's messages are unknown: proto_list.txt: " + names.error);
        return;
    }
    for (const Value& name : *names.value) {
        const std::optional<std::string> file = files::read(name.text());
        if (!file || !messages::registerFile(*file))
            logging::write(name.text() + " is missing or damaged, and with it some of the server's messages");
    }
}

bool send_request(std::string_view name, std::string_view body)
{
    if (!session().tcp)
        return false;
    const std::optional<std::string> frame = frames::write(frames::Direction::toServer, name, body);
    if (!frame) {
        errors::report("the request " + std::string(name) + " is too long");
        return false;
    }
    if (Waiting::depth == deepestRequest) {
        errors::report("replies set off requests without end; the last was " + std::string(name));
        return false;
    }
    const Waiting waiting;
    return safe_send(*frame) && tryReceive2(name);
}

bool send(std::string_view name, const Value& fields)
{
    // If it fails, nothing may begin with what the match before has begun with.
    if (name.ends_with("BattleBeginReq"))
        SceneManager::keepData(replyTo(name), {});
    const std::optional<std::string> body = messages::encode(name, fields);
    return body && send_request(name, *body);
}

void closeConnection()
{
    session() = {};
}

bool isConnected()
{
    return session().tcp != nullptr;
}

void showConnection()
{
    if (spinner.expired()) {
        Skeleton& made = mylib::notificationNode().make<Skeleton>("juhua.json", "juhua.atlas", 1);
        made.play("juhua", true);
        made.runByItself(false); // only waits turn it
        made.setPosition(stage::middle());
        spinner = std::static_pointer_cast<Skeleton>(made.shared_from_this());
    }
    spinner.lock()->setVisible(true);
}

void hideConnection()
{
    if (const auto shown = spinner.lock())
        shown->setVisible(false);
}

}
