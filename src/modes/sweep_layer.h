// What sweeping a stage has brought, match by match. The list grows row by row, and can be closed when it is
// complete. Whoever has swept successfully opens it:
//
//     const auto results = std::make_shared<SweepLayer>(asked);
//     SceneManager::addLayer(results);
#pragma once

#include <cstddef>
#include <functional>
#include <memory>
#include <set>
#include <string_view>

#include "engine/widgets/scroll_view.h"
#include "foundation/popups/show_layer.h"
#include "foundation/screens/basic_layer.h"

class SweepLayer : public BasicLayer {
public:
    static int comSweepCount(int wanted); // as many of them as the lineup has energy for

    // Asks when he hasn't enough tickets for so many.
    static void confirm(const std::function<int()>& sweeps, const std::function<void()>& sweep);

    explicit SweepLayer(int asked); // how many matches; the server may have run fewer

    int sweeps() const { return int(settlements.size()); } // that were run

    void updateUI(std::string_view event, const Value& data) override;

private:
    void showMatch(std::size_t number);
    void showItems(std::size_t number);
    void showWhatFollows(std::size_t number);
    void showEnd();
    void showExtras();

    void follow(double seconds, const std::function<void()>& step);
    void append(const std::shared_ptr<Widget>& row);
    void addItemRows(const Value& items);
    void introduce(const Value& soul);
    void tirePlayers() const;
    void receiveWon() const;
    void close();

    const Value settlements, extras;
    const int expected;
    ScrollView& list;
    Widget& closeButton;
    std::weak_ptr<ShowLayer> generals; // who introduce themselves
    std::set<int> introduced;          // each does so once, even if several matches have brought his soul
};
