// Shields keep other users away from the user's pieces for some hours. He buys them and uses them up here.
#pragma once

#include <string_view>

#include "foundation/basic_layer.h"

namespace snatch {

// The popups of the snatch wait hidden on its scene. What has come to the scene meanwhile stays below them.
void showOnTop(Node& popup);

class Shields {
public:
    Shields(Scene& scene, Widget& timeLabel);

    void open();
    void updateUI(std::string_view event, const Value& data);

    bool protect() const { return secondsLeft > 0; }
    void countDown(); // once a second

private:
    void choose(int shield);
    void confirmUse();
    void showCount();
    void showTime();
    void setEnd(const Value& serverTime);

    Widget& timeLabel;
    BasicLayer &kinds, &offer, &confirmation;
    int chosen = 0; // its item id
    double secondsLeft = 0;
};

}
