// The timelines of layouts: named movements of several widgets at once.
#include <algorithm>
#include <array>
#include <cmath>

#include "core/log.h"
#include "engine/layouts/layout.h"
#include "engine/layouts/layout_reader.h"

namespace layouts {

namespace {

constexpr int timelineTag = -7001; // of the action that runs them, out of the way of screens' own

// Ties the name used in layouts to a property; where pair is set, readKey refuses a key with a
// single number.
struct Named {
    std::string_view name;
    Track::Property property;
    bool pair;
};
constexpr std::array properties{Named{"at", Track::Property::position, true},
    Named{"scale", Track::Property::scale, false}, Named{"rotation", Track::Property::rotation, false},
    Named{"opacity", Track::Property::opacity, false}, Named{"visible", Track::Property::visible, false}};

// Trees on which some timeline has been played, to stop them all.
std::vector<std::weak_ptr<Node>>& played()
{
    static std::vector<std::weak_ptr<Node>> roots;
    return roots;
}

// Reads a time and one or two numbers, counted from 1. A single number fills both halves, so {0.5,
// 2} for scale becomes 2 across and 2 up, while "at" refuses it. Visibility is kept as 1 or 0 in
// x, which apply turns back into a truth.
Track::Key readKey(const Value& key, const Named& property)
{
    const Value first = key.at(2);
    const double time = numberIn(key.at(1));
    if (property.property == Track::Property::visible)
        return {time, {truthIn(first) ? 1.0 : 0.0, 0}};
    const double x = numberIn(first);
    if (key.size() == 3)
        return {time, {x, numberIn(key.at(3))}};
    if (property.pair)
        throw Expected{"keys of a time and two numbers"};
    return {time, {x, x}};
}

Track readTrack(const Value& track)
{
    const std::string name = track["property"].text();
    const auto property = std::ranges::find(properties, name, &Named::name);
    if (property == properties.end())
        throw Expected{"a property: at, scale, rotation, opacity or visible"};
    Track read{track["node"].text(), property->property, {}};
    for (const Value& key : track["keys"])
        read.keys.push_back(readKey(key, *property));
    // valueAt reads the first key without asking whether there is one.
    if (read.keys.empty())
        throw Expected{"at least one key"};
    // Stable, so that keys of the same time stay as written: the later one then holds from that
    // moment on, which makes a sudden jump possible.
    std::ranges::stable_sort(read.keys, {}, &Track::Key::time);
    return read;
}

// Whatever is thrown for one track or key gives up the whole timeline, so that none is played in
// part.
Timeline readTimeline(std::string_view name, const Value& timeline)
{
    Timeline read{std::string(name), numberIn(timeline["length"]), timeline["loop"].truth(), {}};
    for (const Value& track : timeline["tracks"])
        read.tracks.push_back(readTrack(track));
    return read;
}

// Before the first key its value holds, after the last key that one's. In between the value runs
// evenly: with 10 at 1 s and 30 at 3 s, 1.5 s gives 10 + 20 * 0.25 = 15. Visibility doesn't blend
// but keeps the last key's value until the next is reached.
Vec2 valueAt(const Track& track, double time)
{
    const auto next = std::ranges::upper_bound(track.keys, time, {}, &Track::Key::time);
    if (next == track.keys.begin())
        return next->value;
    const Track::Key& last = *std::prev(next);
    if (next == track.keys.end() || track.property == Track::Property::visible)
        return last.value;
    // upper_bound finds a key strictly later than time, and last is not later, so the divisor
    // can't be 0 even when keys share a time.
    return last.value + (next->value - last.value) * ((time - last.time) / (next->time - last.time));
}

void apply(Node& node, Track::Property property, Vec2 value)
{
    switch (property) {
    case Track::Property::position:
        return node.setPosition(value);
    case Track::Property::scale:
        return node.setScale(value.x, value.y);
    case Track::Property::rotation:
        return node.setRotation(value.x);
    case Track::Property::opacity:
        // Blending gives fractions, which are rounded to the nearest whole number: 127.5 becomes
        // 128.
        return node.setOpacity(int(std::lround(value.x)));
    case Track::Property::visible:
        return node.setVisible(value.x != 0);
    }
}

// A track and the node that it moves, as long as that lives.
struct Running {
    Track track;
    std::weak_ptr<Node> node;
};

}

// A timeline that can't be read is reported by its name and left out; the others are still
// returned.
std::vector<Timeline> readTimelines(const Value& timelines, const Complaint& complain)
{
    std::vector<Timeline> all;
    for (const auto& [name, timeline] : timelines.fields())
        try {
            all.push_back(readTimeline(name, timeline));
        } catch (const Expected& expected) {
            complain("timelines." + std::string(name) + ": expected " + expected.what);
        }
    return all;
}

void play(Widget& root, const Timeline& timeline, std::function<void()> done)
{
    std::vector<Running> running;
    for (const Track& track : timeline.tracks) {
        // The root is compared first, so that a track can move the root itself; a name that isn't
        // found costs only its own track.
        Node* node = track.node == root.name() ? &root : root.findNode(track.node);
        if (node)
            running.push_back({track, node->weak_from_this()});
        else
            logging::write("timeline " + timeline.name + ": no node named " + track.node);
    }
    // Holds copies of the tracks and the length, as it runs on after play has returned. Nodes are
    // held weakly: one that has gone is passed over and the others move on.
    const auto step = [running, length = timeline.length](Node&, double progress) {
        for (const Running& each : running)
            if (const auto node = each.node.lock())
                apply(*node, each.track.property, valueAt(each.track, progress * length));
    };
    step(root, 0); // else the next picture would show how it ends
    const ActionPtr once = act::change(timeline.length, step);
    // Drops trees that have gone, or the list would grow with each timeline played.
    std::erase_if(played(), [](const std::weak_ptr<Node>& each) { return each.expired(); });
    played().push_back(root.weak_from_this());
    // A looping timeline never gets to done. Otherwise an empty done is replaced by a function
    // that does nothing, since calling an empty std::function throws.
    root.run(timeline.loops ? act::forever(once)
                            : act::sequence({once, act::call(done ? std::move(done) : [] {})}),
        timelineTag);
}

void stopTimelines(Widget& root)
{
    root.stopActions(timelineTag);
}

void releaseTimelines()
{
    // The list is emptied before the first tree is stopped, so that nothing added meanwhile can
    // disturb the loop.
    for (const auto& each : std::exchange(played(), {}))
        if (const auto root = each.lock())
            root->stopActions(timelineTag);
}

}
