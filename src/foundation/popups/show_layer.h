// A show on the whole screen: it plays on a dark ground, and until it has ended nothing below takes touches.
// To reveal what the user has won:
//
//     ShowLayer::open()->play([id](Node& stand) { return inMiddle(stand, cFX::createGPPlayer(id)); });
#pragma once

#include <deque>
#include <functional>
#include <memory>

#include "foundation/effects/effect.h"
#include "foundation/screens/basic_layer.h"

class ShowLayer : public cUIBaseLayer {
public:
    using Ended = std::function<void()>;
    // Puts effects on the stand, which is the layer, and answers the one whose end is its own.
    using Act = std::function<EffectPtr(Node& stand)>;

    // `ended` is called a moment after the last act, when the layer has gone.
    ShowLayer(int darkness, Ended ended);
    // Over all that the scene shows, which darkens. `ended` is called before it lights up again.
    static std::shared_ptr<ShowLayer> open(Ended ended = {});
    static constexpr double darkens = 0.15; // seconds

    void play(Act act);                  // when the acts before it have ended
    void playGeneral(const Value& soul); // who has been won, and his name
    bool isOver() const { return over; } // there is no time for another act
    void letTouchesHurry();              // each leads to the end of the present act

private:
    void begin();
    void end();
    void lightUp();
    void hurry() const;

    const Ended next;
    std::deque<Act> acts; // the first one is on
    double lightsUp = 0;  // seconds
    bool over = false;
};
