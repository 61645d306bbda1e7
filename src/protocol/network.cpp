#include "protocol/network.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "core/clock.h"
#include "core/files.h"
#include "core/json.h"
#include "core/log.h"
#include "core/messages.h"
#include "core/wait.h"
#include "engine/sprites/skeleton.h"
#include "engine/stage/audio.h"
#include "foundation/device/game_config.h"
#include "foundation/device/shader.h"
#include "foundation/scenes/renewal.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/alert_layer.h"
#include "foundation/screens/mylib.h"
#include "foundation/settings/game_save.h"
#include "foundation/settings/sound_manager.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/told_anew.h"
#include "foundation/user/user_data.h"
#include "protocol/actions/request.h"
#include "protocol/dispatcher.h"
#include "protocol/hooks.h"
#include "protocol/login.h"
#include "protocol/session.h"

namespace cNetwork {

namespace {

constexpr int replyLimit = 8;             // whole seconds
constexpr double spinnerStep = 0.05;      // seconds, for each picture that a wait draws
constexpr std::size_t deepestRequest = 8; // where a reply sets off a request, whose reply sets off another
constexpr double quietLimit = 0.3;        // seconds, in which the game may stand still without a spinner
constexpr int afterMidnight = 3;          // seconds, when the day has changed on the server, too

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

bool handOn(const frames::Message& message)
{
    const bool succeeded = dispatcher::dispatchMessage(message.name, message.body);
    if (session().doubt.ends(message)) {
        renewal::heardNews();
        SceneManager::notifyUpdateUI("toldAnew");
    }
    return succeeded;
}

// --- doubt

// Answers whether the server has told everything anew in time.
bool hearAnew(double limit)
{
    const auto isLast
        = [doubt = session().doubt](const frames::Message& message) mutable { return doubt.ends(message); };
    const Link::Arrived arrived = session().tcp->awaitReply(isLast, limit);
    for (const frames::Message& message : arrived.messages)
        handOn(message);
    return arrived.withReply;
}

bool isConnectionOpen()
{
    return session().tcp && session().tcp->descriptor() >= 0;
}

// As soon as there is a connection.
void endDoubt()
{
    Doubt& doubt = session().doubt;
    if (!isConnectionOpen())
        return; // with it the answers were lost, which says nothing about the questions
    if (doubt.isOverdue())
        doubt.giveUp();
    if (!doubt.isOpen() || doubt.isAsked() || !session().tcp->send(doubt.questions()))
        return;
    doubt.ask();
    told_anew::begin();
    hearAnew(quietLimit);
}

// What is counted by the day begins anew, and so may events. A match isn't disturbed by it.
void noticeNewDay()
{
    if (!session().tcp || !cUserData::user().server_time || dispatcher::isRunning(SceneManager::matchScene))
        return;
    const auto now = std::int64_t(cUserData::serverNow()) - afterMidnight;
    const int today = clocks::date(now, clocks::Zone::device).day;
    const bool isNew = session().day && session().day != today;
    session().day = today;
    if (isNew)
        hooks().assetsDownLoad.readEventDates([] { session().doubt.raise(); });
}

// --- requests

// A connection that is lost brings nothing more, and the user is told when the time is up. If nobody knows
// what has become of the request, there is time to find a new connection over which to ask.
void goWithoutReply(double end)
{
    const auto left = [end] { return end - clocks::monotonic(); };
    while (session().doubt.isOpen() && session().tcp->descriptor() < 0 && left() > 0 && !stage::closing())
        takeBack(left());
    sleepFor(left());
}

void tellTimeout()
{
    session().isUnanswered = true;
    mylib::showAlert("连接超时 !\n");
}

// Waits for the outcome of a request and hands on everything that has come by then. How an earlier one has
// ended, which wasn't answered in time, says nothing about this one.
bool tryReceive2(std::string_view request)
{
    const auto endsWait = [reply = replyTo(request)](const frames::Message& message) {
        const std::string told = replyIn(message);
        return told == reply || told.empty();
    };
    std::deque<frames::Message> received = std::exchange(session().early, {});
    const double end = clocks::monotonic() + untilPast(replyLimit);
    const Link::Arrived arrived = session().tcp->awaitReply(endsWait, end - clocks::monotonic());
    if (!arrived.withReply) {
        if (!Actions::isRepeatable(request)) {
            session().doubt.raise();
            told_anew::remember();
        }
        goWithoutReply(end);
    }
    stage::redrawWhileWaiting({});

    if (!arrived.withReply)
        tellTimeout();
    received.insert(received.end(), arrived.messages.begin(), arrived.messages.end());
    bool succeeded = false;
    for (const frames::Message& message : received)
        succeeded = handOn(message);
    return succeeded && arrived.withReply;
}

// What a lost connection hasn't delivered whole may be sent again.
bool safe_send(std::string_view frame)
{
    if (session().tcp->send(frame) || (reLogin() && session().tcp->send(frame)))
        return true;
    session().isUnanswered = true;
    return false;
}

// The screen that has sent the request showed what may no longer hold. So the user decides again.
bool isWithoutDoubt()
{
    Doubt& doubt = session().doubt;
    if (!doubt.isOpen())
        return true;
    if (!doubt.isAsked() || !isConnectionOpen()) {
        if (!safe_send(doubt.questions()))
            return false;
        doubt.ask();
        told_anew::begin();
    }
    if (hearAnew(untilPast(replyLimit)))
        tips_layer::createFadeTips("数据已更新，请重新操作");
    else {
        isConnectionOpen() ? doubt.giveUp() : doubt.askAgain();
        tellTimeout();
    }
    return false;
}

// A request under way, with the relogin that it may need first: the spinner turns over the screen.
struct Waiting {
    explicit Waiting(std::string_view request)
    {
        cAlertLayer::openWhole(); // nothing moves meanwhile, and the user wants to read
        showConnection();
        if (redraws())
            stage::redrawWhileWaiting(turnSpinner);
        replies.push_back(replyTo(request));
    }
    ~Waiting()
    {
        stage::redrawWhileWaiting({});
        hideConnection();
        replies.pop_back();
    }
    inline static std::vector<std::string> replies; // that are waited for
};

// A question, or what may be sent again.
bool ask(std::string_view name, const std::string& frame)
{
    if (!safe_send(frame) || !tryReceive2(name))
        return false;
    session().doubt.remember(name, frame);
    return true;
}

bool change(std::string_view name, const std::string& frame)
{
    stage::ignoreDoubleClick(); // nobody pays twice
    return isWithoutDoubt() && safe_send(frame) && tryReceive2(name);
}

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

// Runs when all handlers of the frame have ended.
void messageSchedule()
{
    session().isUnanswered = false;
    if (const std::optional<frames::Message> message = nextMessage())
        handOn(*message);
    noticeNewDay();
    if (!session().isUnanswered)
        endDoubt();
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

std::string replyIn(const frames::Message& message)
{
    if (message.name != outcomePush)
        return message.name;
    const Value outcome = messages::decode(message.name, message.body).value_or(Value());
    const std::string request = outcome["message_req_name"].text();
    return request.empty() ? "" : replyTo(request);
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

bool isAwaited(std::string_view reply)
{
    return std::ranges::find(Waiting::replies, reply) != Waiting::replies.end();
}

// When the connection is lost for good, none is looked for until the user has read that.
bool isAnswering()
{
    return !session().isUnanswered && !(session().isClosed && cAlertLayer::isOpen());
}

void tryAgain()
{
    session().isUnanswered = false;
}

bool send_request(std::string_view name, std::string_view body)
{
    if (!session().tcp || !isAnswering())
        return false;
    const std::optional<std::string> frame = frames::write(frames::Direction::toServer, name, body);
    if (!frame) {
        errors::report("the request " + std::string(name) + " is too long");
        return false;
    }
    if (Waiting::replies.size() == deepestRequest) {
        errors::report("replies set off requests without end; the last was " + std::string(name));
        return false;
    }
    const Waiting waiting(name);
    return Actions::isRepeatable(name) ? ask(name, *frame) : change(name, *frame);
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
