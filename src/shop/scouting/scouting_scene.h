// The scouts: players, their fragments and other things are drawn for gold or diamonds, one or ten at a time.
// Now and then a single draw is free. What it brings and costs is the server's.
#pragma once

#include <array>
#include <string_view>

#include "foundation/screens/basic_layer.h"
#include "foundation/screens/basic_scene.h"
#include "foundation/user/countdown.h"
#include "shop/scouting/draw_results_layer.h"
#include "shop/scouting/scouting_banner.h"

class ScoutingScene : public BasicScene {
public:
    // With what the server says of each kind of draw: a list of {draw_card_type, free_count, timeout}.
    explicit ScoutingScene(const Value& kinds);

    void updateUI(std::string_view event, const Value& data) override;
    // It hears of all that it shows, and may just be revealing what has been drawn.
    bool showAnew() override { return true; }
    void updateTime() override;
    void onEnter() override;

private:
    struct Kind {
        int freeUsed = 0;
        Countdown wait; // until the next free draw
    };
    static constexpr int kindCount = 4; // gold, ten for gold, diamonds, ten for diamonds

    void keep(const Value& record, int kind);
    void showKinds();
    void showFreeDraws(int kind);

    void press(int kind);
    void drawAgain();
    void drawCards(int kind);
    void showResults(const Value& reply);
    void closeResults();

    void saveGuide() const;
    void leadOn();

    BasicLayer& screen;
    DrawResultsLayer& results;
    scouting::Banner banner;
    std::array<Widget*, kindCount> buttons, prices;
    std::array<Kind, kindCount> kinds;
    int current = 2; // the kind that was drawn last
};
