// What the editors of a lineup have in common: whose lineup it is, and where the user goes from there.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "foundation/screens/basic_layer.h"

class LineupEditor : public BasicLayer {
protected:
    // The user goes on to the lineup screen, where `start` begins his match; without it he only looks after
    // his lineup. `hidden` is a screen that has made room and is shown again. Without a match it is all that
    // he goes back to.
    LineupEditor(std::string_view layout, std::function<void()> start, std::string_view teamType,
        const std::shared_ptr<Node>& hidden);

    void leave();
    bool isShown() const; // not while another scene takes its place: nothing may be laid over that

    const std::string teamType;

private:
    const std::function<void()> startMatch;
    const std::weak_ptr<Node> hiddenScreen;
};
