// How the files of the layout reader share the work; nobody else includes this.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/value.h"
#include "engine/widgets/widget.h"

namespace layouts {

// Gets "Panel_Mail.at: expected two numbers" for everything that can't be used.
using Complaint = std::function<void(const std::string& what)>;

// What a field should have held: thrown by the readers below, and caught where the field is known by name.
struct Expected {
    std::string what;
};
double numberIn(const Value& value);
bool truthIn(const Value& value);
Vec2 pairIn(const Value& value);

// None when the kind is missing or unknown.
std::shared_ptr<Node> build(const Value& widget, const Complaint& complain);

struct Track {
    enum class Property { position, scale, rotation, opacity, visible };
    struct Key {
        double time;
        Vec2 value;
    };
    std::string node;
    Property property;
    std::vector<Key> keys; // at least one, in order of time
};
struct Timeline {
    std::string name;
    double length = 0;
    bool loops = false;
    std::vector<Track> tracks;
};
std::vector<Timeline> readTimelines(const Value& timelines, const Complaint& complain);
void play(Widget& root, const Timeline& timeline, std::function<void()> done);

}
