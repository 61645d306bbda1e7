// The game at its login, with the account service on the loopback. Nobody has played on this device yet.
#pragma once

#include "app/wiring.h"
#include "engine/widgets/edit_box.h"
#include "protocol/hooks.h"
#include "protocol/network.h"
#include "startup/account/login_manager.h"
#include "startup/support.h"

class LoginTest : public StartTest {
protected:
    LoginTest()
    {
        services::settings().set("account", {});
        services::settings().set("announcementServer", {});
        app::start("127.0.0.1", server.port());
        pass(0.5);
    }

    void TearDown() override
    {
        cNetwork::closeConnection();
        cNetwork::hooks() = {};
        StartTest::TearDown();
    }

    static void openLogin() // anew
    {
        SceneManager::tranforScene(scene_mode::login, {}, {}, true);
        pass(0.5);
    }

    static std::string text(std::string_view name) { return stage::runningScene()->get<Widget>(name).text(); }
    static void type(std::string_view box, std::string_view text)
    {
        stage::runningScene()->get<EditBox>(box).setText(text);
    }

    // The open alert's text; says yes to it, which is its right button.
    static std::string agree()
    {
        const std::string told = alert();
        tapOn(*stage::runningScene()->get<Widget>("Button_Sure").parent()->children().back());
        return told;
    }
};
