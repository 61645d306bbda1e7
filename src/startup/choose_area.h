// The popup in which the user chooses his game server, and how a server's state is shown everywhere.
#pragma once

#include <functional>

#include "engine/widgets/image.h"
#include "foundation/screens/basic_layer.h"

class cChooseArea : public BasicLayer {
public:
    static constexpr int CODE_FULL = 2, CODE_MAINTAINNING = 3;

    // The call comes when a server has been chosen, before the popup closes.
    explicit cChooseArea(std::function<void()> chosen = {});

    struct Status {
        std::string_view str;
        Colour color;
        std::string_view img; // "": the icon that is there turns grey
    };
    static const Status& statusOf(const Value& server); // a new one's when the code is unknown
    static void showIcon(Image& icon, const Status& status);

private:
    std::shared_ptr<Widget> createCell(const Value& server, std::array<int, 2> place);
    void prepareHeader();
    void showCurrent(const Value& server);
    void choose(const Value& server, std::array<int, 2> place);

    const std::function<void()> chosen;
};
