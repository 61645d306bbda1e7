// The league contest: an entry brings a few matches against opponents whom the server finds. It decides the
// matches, too, and the user watches them.
#pragma once

#include "engine/widgets/scroll_view.h"
#include "foundation/screens/basic_layer.h"
#include "foundation/screens/basic_scene.h"

class League_layer : public BasicScene {
public:
    League_layer();

    void updateUI(std::string_view event, const Value& data) override;
    bool showAnew() override;
    void onEnter() override;

private:
    void showPanel();
    void showSeason();
    void showDescription(const Value& theme, const std::string& period);
    void showStanding();
    void showEntries();
    void showMatches(std::size_t played);

    void showRecords();
    void addRecord(int number, const Value& match);
    void addSearch(bool isOver);
    void offerFirstSearch();

    void enter();
    void showEntry(const Value& reply);
    void offerTicket();
    void takeTicket(const Value& reply);

    void searchPlayerEvent();
    void showSearch(bool on);
    void playSearch(int step);
    void openLineup();
    void meetTarget(bool isFresh);
    void refill();

    void takeReward();
    void openRanking();

    BasicLayer& page;
    ScrollView& list;
    Widget &entryButton, &rewardButton;
    Value lookedUp; // whose players are asked for, from the ranking
};
