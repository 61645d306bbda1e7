// The screens that are open: how each was made, and what it has read since then. Whatever it has read it
// shows.
#pragma once

#include <functional>
#include <memory>
#include <set>
#include <string>
#include <string_view>
#include <vector>

class Node;

namespace open_screens {

using Keys = std::set<std::string, std::less<>>; // of the reply cache

struct Opened {
    std::weak_ptr<Node> screen;
    std::function<std::shared_ptr<Node>()> make;
    Keys reads = {};
    std::vector<std::weak_ptr<Node>> parts = {}; // that it has brought along
    bool isOutdated = false;
};
using Entry = std::shared_ptr<Opened>;

std::vector<Entry> all(); // in the order of their coming
void add(const Entry& entry);
std::shared_ptr<Node> madeBy(const Entry& entry); // once more, or for the first time; none when that fails
// Whatever it shows now: some scenes bring their panels to the top when they open them.
bool isPart(const Node& child, const Opened& screen);

// As long as this stands, that screen is the one that reads; otherwise the uppermost is.
class Reading {
public:
    explicit Reading(const Entry& entry);
    ~Reading();
    Reading(const Reading&) = delete;
    Reading& operator=(const Reading&) = delete;
};

void reset();

}
