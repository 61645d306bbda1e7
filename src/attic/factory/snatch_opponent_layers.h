// How the first drink factory searched for others to rob, and let the user choose one of them.
#pragma once

#include "foundation/screens/basic_layer.h"

class SnatchOpponentSearchLayer : public BasicLayer {
public:
    SnatchOpponentSearchLayer();
    bool showAnew() override;

private:
    void search();
};

class SnatchOpponentChooseLayer : public BasicLayer {
public:
    // A list of opponents: each a user_info, alone or in the record that a search tells of him.
    explicit SnatchOpponentChooseLayer(const Value& opponents);
    bool showAnew() override { return true; } // they were found for these seconds

private:
    static void showOpponent(Widget& panel, const std::string& number, const Value& opponent);
    static void ChallengeBegin(const Value& userId);
    void countDown();

    int secondsLeft;
};
