// The game's alert popup, and texts in which coloured runs stand out: "花费[fdc300]20[-]钻石".
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/widgets/text_label.h"

namespace cAlertLayer {

using Action = std::function<void()>;

// With two actions the left button, "取消", runs the first and the right one the second. Every button
// closes the alert before its action runs. Before the first scene the alert waits for one.
void showAlert(std::string_view text, Action first = {}, Action second = {}, Colour textColour = {},
    std::string_view buttonLabel = "");
// The same while the game starts: there is nothing behind it yet that would have to be darkened. Its first
// button always ends the game.
void showStartAlert(
    std::string_view text, Action first = {}, Action second = {}, std::string_view buttonLabel = "");

bool isOpen();    // also while one waits for the first scene
void openWhole(); // those that are just popping up stand there at once

// When a scene is left, alerts that opened after a given one can go on in the next scene. Older ones must
// not: their actions may need the scene that they stood on.
int newestAlert(); // alerts are numbered
void moveAlerts(const Node& from, Node& to, int after);

struct RichLabel {
    std::shared_ptr<Node> node;                      // not yet added anywhere
    double left = 0, bottom = 0, right = 0, top = 0; // the text's bounds, in the node's space
};
// The new label takes font, size and place from the pattern, which is not changed.
RichLabel richLable(const TextLabel& pattern, std::string_view markup, Colour colour = {});

// Lets a text that a user has written stand in such texts: its brackets colour nothing.
std::string plainText(std::string_view written);

}
