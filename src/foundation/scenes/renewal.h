// Keeps open screens true. The server tells all of the user anew when an answer was lost, and when another
// day has begun. A screen that has read what then comes out otherwise is made anew in its place, as soon as
// nothing lies over it: it shows what it would show if it were opened now.
//
// The scene manager does this for every screen that it opens. One that can't be made anew, since it holds
// what isn't sent yet, say, overrides Screen::showAnew; one that offers something says so by Screen::offers.
// open_screens.h knows who has read what, told_anew.h what has changed.
#pragma once

#include <functional>
#include <memory>
#include <string_view>
#include <vector>

class Node;
class Screen;

namespace renewal {

using Make = std::function<std::shared_ptr<Node>()>;

std::shared_ptr<Node> make(const Make& again); // a screen, and remembers how; none when that fails
std::vector<std::shared_ptr<Node>> popups();   // those that are on the stage, in the order of their coming
void outdate(const Node& screen);              // what it shows has changed otherwise, as by the time
void outdateCovered(const Node& screen);       // what lies over it has changed what it shows
// The same for the updateUI of a screen that shows prices or what the user has: does so when the event tells
// that these have changed.
void outdateCovered(const Node& screen, std::string_view event);
// For questions about what the scene itself holds: if it shows itself anew in its place, it does so at once,
// though the question lies over it.
void catchUp();

// --- what the server tells
// What is read while a screen hears news is what it shows, whatever lies over it.
void hear(const Screen& screen, const std::function<void()>& news);
void heardNews(); // all has been told anew

void reset();

}
