// What every screen hears of while it is shown: replies that have arrived, and the passing seconds.
#pragma once

#include <functional>
#include <string_view>
#include <utility>

#include "core/value.h"

class Screen {
public:
    virtual ~Screen() = default;

    // For what arrives unasked or was asked for by another screen. The event is mostly the name of a reply,
    // and the data the reply; but only some replies raise one (the `event` effects in
    // protocol/*_branches.cpp). What the screen itself asks for it reads from the cache once its request has
    // returned true:
    //
    //     if (Actions::SignReq())
    //         show(SceneManager::getKeepData("SignRes"));
    virtual void updateUI(std::string_view /*event*/, const Value& /*data*/) { }
    virtual void updateTime() { } // once a second

    // The server has told all of the user anew, what this screen has read came out otherwise, and nothing
    // lies over it. It is then made anew in its place, which loses whatever it shows only because of an
    // event. Who has such things, a choice or what isn't sent yet shows himself what is known now, and
    // answers true.
    virtual bool showAnew() { return false; }
    // It has just been made in the place of that one, which is of the same class. Tabs, texts and scrolling
    // are carried over by themselves; whatever else the user had chosen there he finds here again.
    virtual void takeOver(const Screen& /*before*/) { }
    // Whether it needn't be made anew: it has left, since what it offered has been done, or shows itself
    // anew.
    bool seesToItself()
    {
        if (!offerIsDone || !offerIsDone())
            return showAnew();
        afterOffer();
        return true;
    }

protected:
    // For the constructor: this screen offers something that may be done meanwhile, though its answer was
    // lost.
    void offers(std::function<bool()> isDone, std::function<void()> leave)
    {
        offerIsDone = std::move(isDone);
        afterOffer = std::move(leave);
    }

private:
    std::function<bool()> offerIsDone;
    std::function<void()> afterOffer;
};
