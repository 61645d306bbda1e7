// The client against a game server on the loopback, with a screen that hears of everything.
#pragma once

#include "foundation/data/global_data.h"
#include "foundation/device/native.h"
#include "foundation/settings/game_save.h"
#include "foundation/support.h"
#include "protocol/dispatcher.h"
#include "protocol/hooks.h"
#include "protocol/network.h"
#include "server/game_server.h"

class ServerTest : public GameTest {
protected:
    ServerTest();
    void TearDown() override;

    void logIn(); // and forgets what was asked, heard and logged meanwhile

    // The server sends a message unasked, and the client takes it up.
    void arrive(const std::string& message, std::string_view fields);

    // The client asks for something, and this is the answer.
    void askFor(const std::string& request, std::string_view fields);

    std::vector<std::string> asked();  // the names of the requests since the last call
    std::vector<std::string> alerts(); // texts of the open ones, oldest first; closes them
    static void answerAlert();         // taps the button of the one on top
    std::vector<std::string> toasts(); // what rises over the scene, oldest first

    // Things to win, for tests that read their names: "金币", "球票" and the players "甲", "乙", "丙".
    static void nameRewards();

    GameServer server{{PROJECT_DIR "/server", BUILD_DIR "/kit"}};
    std::vector<std::string> heard; // events of the screen that is shown
    std::function<void()> onNews;   // what the screen does then
    std::vector<std::string> shown; // scenes by their ids, and what else the login opens
};

// While it stands, waits take no real time: the clocks move on by `step` seconds at every look.
class FastWaits {
public:
    explicit FastWaits(double step = 0.25);
    ~FastWaits();
};
