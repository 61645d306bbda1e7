// The lineup editor: the user drags players from the strip of those who are free onto the ten places of a
// lineup, from one place to another, and back.
#pragma once

#include <array>
#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "foundation/controls.h"
#include "foundation/kept.h"
#include "lineup/lineup_editor.h"
#include "lineup/team_change_player_node.h"
#include "lineup/team_record.h"

class TeamChangePlayerLayer : public LineupEditor {
public:
    explicit TeamChangePlayerLayer(std::function<void()> start = {},
        std::string_view teamType = kept::attackTeam, const std::shared_ptr<Node>& hidden = {});

    // Hears of a changed lineup when it has been saved: ten {role_template_id}, 0 for an empty place.
    void addShowUpPlayer(std::function<void(const Value& places)> callback);
    void onEnter() override;

private:
    using Card = TeamChangePlayerNode;
    static constexpr std::size_t strip = lineup::places; // comes after the places, which count from 0

    void addCards();
    Card& addCard(std::size_t home, Vec2 onScreen);

    void showPage(int wanted);
    void showLineup();
    void showSalaries();
    void offerSalaryCap();

    bool isFielded(const Value& player) const;
    static bool takes(std::size_t area, const Value& player, std::size_t home);
    void showTargets(const Value& player, std::size_t home);
    void hideTargets();
    bool drop(const Card& card, std::size_t home, Vec2 finger);
    void put(const Value& player, std::size_t home, std::size_t target);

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
    bool offersSomebody() const; // on the strip
    void skipTask();

    const std::vector<Value> players; // all who can play, the strongest first
    std::vector<Value> fielded;       // who stands on the ten places
    const Value opened;               // what places() was at first
    std::array<Widget*, strip + 1> areas{};
    std::vector<Node*> lights;            // over the places that would take the dragged card
    std::vector<Card*> cards, stripCards; // on the places, in the strip
    int page = 0;                         // of the strip, from 0
    std::function<void(const Value& places)> showUp = [](const Value&) {};
    Tabs tabs;
};
