// A figure as its data file describes it (the form stands in engine/sprites/skeleton.h), checked and laid out
// for playing. All skeletons made from one file share it.
#pragma once

#include <array>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/pictures/geometry.h"

struct SkeletonKey {
    enum class Reached { evenly, smooth, hold };
    using Values = std::array<float, 4>;

    double time;
    Values values;
    Reached reached = Reached::evenly;
};

// The keys of one property, in order of time.
struct SkeletonTrack {
    std::vector<SkeletonKey> keys;
    SkeletonKey::Values at(double time, const SkeletonKey::Values& withoutKeys) const;
};

struct SkeletonClip {
    struct Bone {
        SkeletonTrack rotate, move, scale;
    };
    struct Change {
        double time;
        int attachment; // -1: none
    };
    struct Slot {
        std::vector<Change> attachments;
        SkeletonTrack colour;
    };
    struct Event {
        double time;
        std::string name;
    };

    double length = 0;
    std::vector<Bone> bones; // by the figure's bones, as are the slots
    std::vector<Slot> slots;
    std::vector<Event> events;
};

struct SkeletonData {
    struct Bone {
        std::string name;
        int parent = -1; // always before its children
        Vec2 at;
        double rotation = 0; // degrees, counter-clockwise
        Vec2 scale{1, 1};
    };
    struct Slot {
        std::string name;
        int bone = 0;
        int attachment = -1;
        SkeletonKey::Values colour; // red, green, blue, alpha: 0..255
        bool adds = false;          // light: it is added to what lies below
    };
    struct Attachment {
        std::string name, region;
        Transform place; // on the slot's bone
        std::optional<Size> size;
    };

    std::vector<Bone> bones;
    std::vector<Slot> slots; // in drawing order
    std::vector<Attachment> attachments;
    std::map<std::string, SkeletonClip, std::less<>> clips;

    // A bone's placement on its parent; without a clip, at rest.
    Transform placeOf(std::size_t bone, const SkeletonClip* clip, double time) const;
    int attachmentOf(std::size_t slot, const SkeletonClip* clip, double time) const;
    SkeletonKey::Values colourOf(std::size_t slot, const SkeletonClip* clip, double time) const;
};

namespace skeletons {

// None when there is no such file or it is damaged, with a log line that says why.
std::shared_ptr<const SkeletonData> load(std::string_view file);

// The place of the item with that name, or -1.
template <class Item> int indexOf(const std::vector<Item>& items, std::string_view name)
{
    for (std::size_t i = 0; i < items.size(); ++i)
        if (items[i].name == name)
            return int(i);
    return -1;
}

}
