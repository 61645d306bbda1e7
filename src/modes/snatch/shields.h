// Shields keep other users away from the user's pieces for some hours. He buys them and uses them up here.
#pragma once

#include <optional>
#include <string_view>

#include "foundation/screens/basic_layer.h"
#include "foundation/user/countdown.h"

namespace snatch {

// The popups of the snatch wait hidden on its scene. What has come to the scene meanwhile stays below them.
void showOnTop(Node& popup);

class Shields {
public:
    Shields(Scene& scene, Widget& timeLabel);

    void open();
    void updateUI(std::string_view event, const Value& data);
    void showAnew();

    bool protect() const { return protection && protection->left() > 0; }
    void showTime(); // once a second

private:
    void choose(int shield);
    void confirmUse();
    void showCount();
    void setEnd(const Value& serverTime);

    Widget& timeLabel;
    BasicLayer &kinds, &offer, &confirmation;
    int chosen = 0;                      // its item id
    std::optional<Countdown> protection; // none before the first shield
    double toldEnd = 0;                  // of the protection, by the server's clock
};

}
