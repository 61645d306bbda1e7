// A node that writes down what happens to it, in a list that a test shares out.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/stage/node.h"

template <class Kind = Node> class Witness : public Kind {
public:
    Witness(std::vector<std::string>& list, std::string_view name)
        : events(list)
    {
        this->setName(name);
    }
    void onEnter() override { tell("enter"); }
    void onTransitionFinish() override { tell("finish"); }
    void onExit() override { tell("exit"); }
    void onCleanup() override { tell("cleanup"); }

    std::function<void(const std::string&)> on;

private:
    void tell(const std::string& event)
    {
        events.push_back(this->name() + " " + event);
        if (on)
            on(event);
    }
    std::vector<std::string>& events;
};
