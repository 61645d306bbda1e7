// The lineup editor: the user drags players from the strip of those who are free onto the ten places of a
// lineup, from one place to another, and back.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string_view>

#include "foundation/user/kept.h"
#include "lineup/lineup_editor.h"
#include "lineup/player_board.h"

class TeamChangePlayerLayer : public LineupEditor {
public:
    explicit TeamChangePlayerLayer(std::function<void()> start = {},
        std::string_view teamType = kept::attackTeam, const std::shared_ptr<Node>& hidden = {});

    // Hears of a changed lineup when it has been saved: ten {role_template_id}, 0 for an empty place.
    void addShowUpPlayer(std::function<void(const Value& places)> callback);
    void onEnter() override;
    bool showAnew() override;

private:
    void showChange();
    void showStrength();
    void showSalaries();
    void offerSalaryCap();

    Value places() const;
    bool save(const Value& wanted) const;
    void confirm();

    // --- the tutorial, in team_change_player_lesson.cpp
    void offerToTutorial();
    void teachOnStrip();
    void teachOnTab();
    void teachTarget(const Value& player);
    static bool isTaught(const Value& player, std::size_t target);
    static void teachNext();
    void teachAgain();
    void teachDragging();
    bool helps(const Role& player, std::size_t place) const;
    std::optional<std::size_t> placeFor(const Role& player) const;
    PlayerCard* helpfulCard() const; // none when nobody is to be dragged
    void skipTask();

    PlayerBoard board;
    Value opened; // what places() was at first
    std::function<void(const Value& places)> showUp = [](const Value&) {};
};
