// The server's world with nobody connected: requests go straight to their handlers, and each reply has to fit
// its message.
#pragma once

#include <cstdlib>
#include <ctime>
#include <limits>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "core/clock.h"
#include "core/json.h"
#include "server/game_server.h"
#include "server/handlers.h"
#include "server/tables.h"

using server::Refusal;
using server::setting;
using server::table;
namespace id = server::id;

// The server's days are the machine's. Here they are the same on every machine.
struct ServerZone {
    explicit ServerZone(double hoursEast = 8) { clocks::setDeviceZone(hoursEast); }
    ~ServerZone() { clocks::setDeviceZone({}); }
    ServerZone(const ServerZone&) = delete;
    ServerZone& operator=(const ServerZone&) = delete;
};

// A place where summer time begins on the last Sunday of March, and ends on that of October.
struct BerlinZone {
    BerlinZone()
    {
        clocks::setDeviceZone({});
        setenv("TZ", "CET-1CEST,M3.5.0,M10.5.0/3", 1);
        tzset();
    }
    ~BerlinZone()
    {
        unsetenv("TZ");
        tzset();
    }
    BerlinZone(const BerlinZone&) = delete;
    BerlinZone& operator=(const BerlinZone&) = delete;
};

class WorldTest : public testing::Test {
protected:
    WorldTest()
    {
        world.clock.hold({2015, 6, 10, 12});
        awaitSnatcher(std::numeric_limits<double>::max()); // nobody comes by, of whom a mail would tell
    }
    void awaitSnatcher(double time) { user()["healthcenter"].set("snatcher_comes", time); }

    Value ask(const std::string& message, const Value& request = {})
    {
        const Value reply = server::handle(world, account, message, request);
        const std::string name = message.substr(0, message.rfind("Req")) + "Res";
        EXPECT_TRUE(!reply || !host.frame(name, reply).empty()) << name;
        return reply;
    }

    // 0 when it is allowed.
    int refusal(const std::string& message, const Value& request = {})
    {
        try {
            ask(message, request);
            return 0;
        } catch (const Refusal code) {
            return int(code);
        }
    }

    server::User user() { return world.user(account); }
    double field(std::string_view name) { return user().info()[name].number(); }
    Value role(int id) { return user().role(id); }

    // What was pushed since the last call.
    std::vector<std::string> pushed()
    {
        std::vector<std::string> texts;
        for (const auto& push : std::exchange(world.pushes, {}))
            texts.push_back(push.account + " " + push.message + " " + json::write(push.fields));
        return texts;
    }

    const ServerZone zone;
    GameServer host{{PROJECT_DIR "/server", BUILD_DIR "/kit"}};
    server::World& world = *host.world();
    std::string account = "1"; // who asks
};
