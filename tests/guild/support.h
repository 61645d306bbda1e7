// A user and his guild. Account "1" plays; others are users of the same server, whose requests go straight to
// it.
#pragma once

#include "foundation/user/kept.h"
#include "lineup/support.h"
#include "protocol/actions/guild.h"
#include "protocol/actions/user.h"
#include "protocol/mode_entries.h"
#include "server/guilds.h"
#include "server/handlers.h"

class GuildTest : public LineupTest {
protected:
    static constexpr double legends = 100200300001, // takes everybody with the level
        earlyBirds = 100200300002;                  // decides on applications

    GuildTest()
    {
        server.world()->clock.hold({2015, 6, 10, 7}); // before others give
        SceneManager::sendMessage("user.UserInfoReq");
    }

    void openNoGuild()
    {
        ASSERT_TRUE(Actions::GuildInfoReq());
        SceneManager::tranforScene(scene_mode::noGuild);
        pass(1);
        server.requests();
    }

    // He belongs to the guild, in this role, and sees its home.
    void openHome(int position = server::position::member, double number = legends)
    {
        server.user("1")->info().set("guild_id", number);
        {
            const auto world = server.world();
            const server::Guild guild = server::ownGuild(world->user("1"));
            guild.promote(guild.member(world->user("1").info()["user_id"].number()), position);
        }
        Actions::UserInfoReq();
        sceneGuild::enterGuild();
        pass(1);
        server.requests();
    }

    // What another user's client asks.
    void askAs(const std::string& account, const std::string& message, const Value& request)
    {
        server::handle(*server.world(), account, message, request);
    }

    static bool isAt(std::string_view scene) { return stage::runningScene()->name() == scene; }
    static std::string answer() // to a question, with yes
    {
        pass(0.5);
        const std::string coloured = alertText(),
                          question = coloured.empty() ? text("Mention_Text") : coloured;
        confirm();
        pass(0.5);
        return question;
    }
};
