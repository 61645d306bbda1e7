// What every screen hears of while it is shown: replies that have arrived, and the passing seconds.
#pragma once

#include <string_view>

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
    // lies over it. It is then made anew in its place, unless it answers true: it shows what is known now, or
    // has left, since what it offered has been done.
    virtual bool showAnew() { return false; }
    // It has just been made in the place of that one, which is of the same class. Tabs, texts and scrolling
    // are carried over by themselves; whatever else the user had chosen there he finds here again.
    virtual void takeOver(const Screen& /*before*/) { }
};
