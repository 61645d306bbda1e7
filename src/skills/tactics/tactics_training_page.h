// The page on which five players train a tactic: the user drags them from the strip of those who are free
// onto the five positions, and back.
#pragma once

#include <array>
#include <vector>

#include "foundation/basic_layer.h"
#include "foundation/controls.h"
#include "skills/tactics/trainee_card.h"

class TacticsTrainingPage : public BasicLayer {
public:
    TacticsTrainingPage(); // is hidden at first

    void showTraining(int tactic); // with its trainees, or with empty positions
    void showClock();

private:
    static constexpr std::size_t strip = 5; // comes after the positions, which count from 0

    void addCards();
    TraineeCard& addCard(std::size_t home, Vec2 onScreen);

    void reloadRole(int page);
    void showTrainees();
    void showState();

    void showTargets(const Value& player, std::size_t home);
    void hideTargets();
    bool drop(const TraineeCard& card, std::size_t home, Vec2 finger);

    void start();
    void cancel() const;

    int tactic = 0;
    std::vector<Value> players;        // who can train now, the strongest first
    std::array<int, strip> trainees{}; // by id; 0 on an empty position
    std::array<Widget*, strip + 1> areas{};
    std::vector<Node*> lights;                   // over the positions that would take the dragged player
    std::vector<TraineeCard*> cards, stripCards; // on the positions, in the strip
    int page = 0;                                // of the strip, from 0
    Tabs tabs;
};
