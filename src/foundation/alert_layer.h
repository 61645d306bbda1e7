// The game's alert popup, and texts in which coloured runs stand out: "花费[fdc300]20[-]钻石".
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/text_label.h"

namespace cAlertLayer {

using Action = std::function<void()>;

// With two actions the left button, "取消", runs the first and the right one the second. Every button
// closes the alert before its action runs. Before the first scene the alert waits for one.
void showAlert(std::string_view text, Action first = {}, Action second = {}, Colour textColour = {},
    std::string_view buttonLabel = "");

// The open alerts of a scene that is being left go on in the next one.
void moveAlerts(const Node& from, Node& to);

struct RichLabel {
    std::shared_ptr<Node> node;                      // not yet added anywhere
    double left = 0, bottom = 0, right = 0, top = 0; // around the text, seen from the node
};
// The pattern gives font, size and place; it stays as it is.
RichLabel richLable(const TextLabel& pattern, std::string_view markup, Colour colour = {});

// What a user has written, for use in such texts: its brackets open no run.
std::string plainText(std::string_view written);

}
