// What the town offers besides its buildings: in the column at its left edge check-in, activities, recharge
// and the diamond shop, then the events that are on; two more have places at its right edge.
#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/widgets/widget.h"
#include "hub/town/side_column.h"

class TownEvents {
public:
    explicit TownEvents(const Node& layout);

    void show(); // those that are on now
    void showRedDots() const;

    void end(int activity); // it is over: its button goes

    Widget& signButton;

private:
    struct RedDot {
        std::weak_ptr<Node> light;
        std::function<bool()> isOn;
    };

    void wireDailyButtons();
    void removeEndedRoll() const;
    void addDailyButtons();
    void addEvents();
    void addStarCards();
    void addChristmas();

    Widget& copyOf(const Widget& button, std::string_view picture, std::string_view caption);
    Widget& add(std::string_view picture, std::string_view caption, std::function<void()> open);
    void light(Widget& button, std::function<bool()> isOn);

    void openQuiz();
    void offerRebate();
    void takeRebate();

    const Node& layout;
    Widget &activityButton, &rechargeButton;
    std::vector<std::weak_ptr<Node>> added; // to the layout
    SideColumn column;
    std::vector<RedDot> redDots;
    std::weak_ptr<Node> quiz, rebate;
    static inline std::weak_ptr<Node> roll; // in the town that was opened last
};
