/*
 * Runs the client against a test game server, with scenes that merely note what happens to them.
 * The constructor prepares account, hooks and scene factories and opens the login scene; after
 * logIn() a test lets messages arrive or sends requests. Events pass through Witness into `heard`,
 * and the factories write into `shown`, while asked(), alerts() and toasts() collect requests and
 * texts. Much of the client's state is global, so TearDown resets it for the next test.
 */
#include "protocol/support.h"

#include "core/clock.h"
#include "core/json.h"
#include "core/tcp.h"
#include "core/wait.h"
#include "engine/texts/label.h"
#include "server/accounts.h"

namespace {

// Turns each event into one line, the name and its data as JSON, and hands it on. An event without
// data reads "currencyChanged null".
class Witness : public BasicScene {
public:
    Witness(std::string_view name, std::function<void(const std::string&)> hear)
        : BasicScene(name)
        , heard(std::move(hear))
    {
    }
    void updateUI(std::string_view event, const Value& data) override
    {
        heard(std::string(event) + " " + json::write(data));
    }

private:
    std::function<void(const std::string&)> heard;
};

}

ServerTest::ServerTest()
{
    native::install();
    cGameSave::settings() = {};
    server.world()->addUser("7", "grown");
    // The token must be the one that the account hook below returns, and the user must have been
    // added before.
    server::accounts::admit(*server.world(), "7", "account-token");
    // The client finds the server through this list, under the port that the server has got.
    global_data::game_servers
        = Value::list({Value::list({{{"ip", "127.0.0.1"}, {"port", server.port()}, {"serverid", "1"}}})});
    for (const scene_mode mode : {scene_mode::main, scene_mode::login, scene_mode::pick_name,
             scene_mode::choose_team, scene_mode::battle, scene_mode::pvp}) {
        SceneManager::registerScene(mode, [this, mode](const Value&, const Value&) {
            const std::string id = std::to_string(int(mode));
            shown.push_back(id);
            // The arena gets its name "scenePVP", the other scenes are named by their number. The
            // news is stored before `onNews` runs, so the callback finds it in `heard`.
            return std::make_shared<Witness>(
                mode == scene_mode::pvp ? "scenePVP" : id, [this](const std::string& news) {
                    heard.push_back(news);
                    if (onNews)
                        onNews();
                });
        });
    }
    // Hooks are global; this drops the ones that an earlier test has set, before the network is
    // installed.
    cNetwork::hooks() = {};
    cNetwork::hooks().LoginManager.account = [] {
        return cNetwork::Account{"7", "account-token", "plon", "小王"};
    };
    cNetwork::hooks().LoginLoading.create = [this] {
        shown.emplace_back("loader");
        return std::make_shared<Node>();
    };
    cNetwork::install();
    // The login scene is opened and its entry in `shown` removed, so that a test starts with an
    // empty list.
    SceneManager::tranforScene(scene_mode::login, {}, {}, true);
    stage::frame();
    shown.clear();
}

void ServerTest::TearDown()
{
    // The connection is closed first, while the tables and the rest of the test are still there.
    // The redirection and the planned failure of tcp are then set back to 0.
    cNetwork::closeConnection();
    global_data::state = {};
    tcp::redirectTo(0);
    tcp::failNext(0);
    GameTest::TearDown();
}

void ServerTest::logIn()
{
    cNetwork::login();
    // A failed ASSERT leaves only this function, not the test that called it.
    ASSERT_TRUE(cNetwork::isConnected());
    server.requests();
    heard.clear();
    shown.clear();
    log.clear();
}

void ServerTest::arrive(const std::string& message, std::string_view fields)
{
    // Malformed JSON in a test throws here instead of sending an empty message.
    server.push(message, json::parse(fields).value.value());
    stage::frame();
}

void ServerTest::askFor(const std::string& request, std::string_view fields)
{
    // Replaces the last three letters, so "pve.StartNewBBFightReq" is answered by
    // "pve.StartNewBBFightRes". The name has to end in "Req".
    server.setReply(request.substr(0, request.size() - 3) + "Res", json::parse(fields).value.value());
    EXPECT_TRUE(SceneManager::sendMessage(request)) << request;
}

std::vector<std::string> ServerTest::asked()
{
    std::vector<std::string> names;
    for (const GameServer::Request& request : server.requests())
        names.push_back(request.name);
    return names;
}

std::vector<std::string> ServerTest::alerts()
{
    std::vector<std::string> texts;
    while (const auto* text = stage::runningScene()->find<Widget>("Mention_Text")) {
        texts.push_back(text->text());
        Node* popup = const_cast<Widget*>(text);
        // Climbs from the text to the popup that hangs directly on the scene, and removes that as
        // a whole. If it stayed, the search would find the same text again and the loop wouldn't
        // end.
        while (popup->parent() != stage::runningScene().get())
            popup = popup->parent();
        popup->removeSelf();
    }
    return texts;
}

void ServerTest::answerAlert()
{
    pass(0.5); // it pops in
    tapOn("Button_Sure");
}

std::vector<std::string> ServerTest::toasts()
{
    pass(1.5); // each comes a little after the one before, and goes after 2 s
    std::vector<std::string> texts;
    // A toast is recognised by its build: a child of the scene whose first child is a label. Other
    // nodes are passed over.
    for (const auto& child : stage::runningScene()->children()) {
        const auto* label = child->children().empty()
            ? nullptr
            : dynamic_cast<const Label*>(child->children().front().get());
        if (label)
            texts.push_back(label->text());
    }
    return texts;
}

// Replaces these three tables altogether, so rows that a test has put there before are lost.
void ServerTest::nameRewards()
{
    using namespace global_data;
    state.fields[DATA::currency] = {{"1", {{"name", "金币"}}}};
    state.fields[DATA::item] = {{"403001", {{"NAME", "球票"}}}};
    state.fields[DATA::player_data]
        = {{"100001", {{"name", "甲"}}}, {"100002", {{"name", "乙"}}}, {"100003", {{"name", "丙"}}}};
}

// Each look at the clock during a wait moves it by `step`; with 0.25 a wait of one second takes
// about four looks.
FastWaits::FastWaits(double step)
{
    setWaitHook([step] {
        clocks::advance(step);
        return true;
    });
}

FastWaits::~FastWaits()
{
    // There is one hook for all waits, so the end of one FastWaits also ends the effect of any
    // other that still stands.
    setWaitHook({});
}
