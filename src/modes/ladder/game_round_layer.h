// A card of the back-to-back ladder: face down until its round is the next one, then with the opponent, and
// with the chest that opens when he is beaten.
#pragma once

#include "core/value.h"
#include "engine/widgets/widget.h"

class GameRoundLayer : public Node {
public:
    // Whether this visit to the ladder turns the current card over before the user's eyes.
    static bool isShowNextAnimation();
    static void showNoAnimation(); // he has gone elsewhere

    explicit GameRoundLayer(int round);

    void doPlayAnimation(); // the round begins, and the card is turned over
    void showChest();

private:
    void reveal();
    void showOpponent();
    void openChest() const;

    const int round;
    const Value opponent;
    const std::shared_ptr<Widget> card;
    Widget &back, &face, &details; // the details lie on the face
    Node* player = nullptr;        // and so does the opponent's player, once he is revealed
    Widget &chest, &challengeButton;
};
