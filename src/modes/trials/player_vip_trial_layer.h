// The VIP trials: six clubs, each with a reward of its own, of which a VIP level opens more and more. They
// are leafed through in threes, and the chosen one is shown large. From here a tab leads to the weekly
// trials.
#pragma once

#include <memory>
#include <vector>

#include "engine/widgets/image.h"
#include "foundation/screens/basic_layer.h"
#include "foundation/screens/controls.h"

class PlayerVipTrialLayer : public BasicLayer {
public:
    // The weekly trials lie over this layer, in the same scene. Without them they are made when the user
    // first asks for them.
    explicit PlayerVipTrialLayer(const std::shared_ptr<Node>& weeklyTrials);

private:
    void addItems();
    void showTab(int tab);
    void openWeeklyTrials();
    void showUser();
    void followUser();

    int currentPage() const; // from 0
    int currentItem() const; // on the page, from 1
    int trialAt(int item) const;
    void showPage();
    void markItems();
    void turnPage(int by);
    void select(int item);
    void step(int by);

    int triesLeft() const;
    void offerTry();
    void fight();
    void openLineup(int trial);

    const Value visit; // page and item that he has left, where the next visit begins
    Node& page;
    Image& chosenPanel;
    Widget &previousPage, &nextPage;
    Node& currencies;
    std::weak_ptr<Node> weeklyTrials;
    Tabs tabs;
    std::vector<Widget*> items;
    int vipLevel = 0, shownTries = 0;
    bool isLocked = false; // the chosen trial, when it was chosen
};
