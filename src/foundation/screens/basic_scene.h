// What whole screens are built on.
#pragma once

#include <memory>
#include <string_view>

#include "engine/stage/stage.h"
#include "foundation/screens/screen.h"

class BasicScene : public Scene, public Screen {
public:
    explicit BasicScene(std::string_view name = "");
    // A scene that shows one screen and passes on to it all that it hears.
    explicit BasicScene(std::shared_ptr<Node> screen, std::string_view name = "");

    void updateUI(std::string_view event, const Value& data) override;
    void updateTime() override;
    bool showAnew() override;
    void takeOver(const Screen& before) override;

private:
    std::weak_ptr<Screen> shown;
};
