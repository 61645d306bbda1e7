// Skeletal animation: figures of bones, slots and pictures that play clips and tell of their events. The form
// of their files stands below.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/pictures/picture.h"
#include "engine/sprites/skeleton_data.h"
#include "engine/stage/node.h"

struct SkeletonEvent {
    enum class Type { start, complete, end, event } type;
    std::string clip;
    std::string name; // of an event keyed in the clip
};

class Skeleton : public Node {
public:
    // Never fails. A missing figure or clip draws nothing, but a clip that doesn't loop still sends its
    // events, since screens wait for them.
    Skeleton(std::string_view dataFile, std::string_view atlasFile, double scale = 1);
    static bool exists(std::string_view name); // by the name with ".bin"

    // From 0, its first pose at once. The clip that played before sends nothing more.
    void play(std::string_view clip, bool loop);
    const std::string& clip() const { return playing; }
    // Any step, off stage and hidden too; 0 holds the pose. The events that it passes arrive in here, in
    // order: `start` with the first advance, `complete` after each pass, then `end`, once, unless looping.
    // Handlers may do anything; when they start another clip, the rest of the step lapses.
    void advance(double seconds);
    void runByItself(bool on);    // whether the frame loop advances it while it is on stage; on at first
    void setSpeed(double factor); // for advance() and for the frame loop
    void onEvent(std::function<void(const SkeletonEvent&)> handler);

    double progress() const; // of this pass, from 0 to 1
    // Draws a share of other clips' poses into this one's, 0 to 1, in the order of the calls, so that moves
    // flow into each other. What slots show is the playing clip's. It lasts until the next play or clearMix.
    void mixIn(std::string_view otherClip, double itsProgress, double share);
    void clearMix();
    std::optional<Vec2> placeOf(std::string_view slot) const; // of its bone, in the node's own space

    // These hold whatever clip plays. Unknown names change nothing.
    void hideSlot(std::string_view slot, bool hidden = true);
    void setAttachment(std::string_view slot, std::string_view attachment); // "" gives it back to the clips

    void draw(Painter& painter) override;

protected:
    void animate(double step) override;

private:
    struct Garment { // what an attachment looks like in this skeleton's atlas
        std::optional<Picture> picture;
        Rect area;
    };
    struct Override {
        bool hidden = false;
        int attachment = -1;
    };

    struct Mix {
        const SkeletonClip* clip;
        double time, share;
    };

    bool dress(std::string_view atlasFile);    // false when the atlas lacks some pictures
    Transform placeOn(std::size_t bone) const; // its parent
    bool tell(SkeletonEvent::Type type, const std::string& event = "");
    bool finishPass();

    std::shared_ptr<const SkeletonData> data; // none when the file is missing
    double scale;
    std::vector<Garment> wardrobe;   // by attachment
    std::vector<Override> overrides; // by slot
    std::vector<Transform> places;   // of the bones on the screen, while drawing

    std::string playing;
    const SkeletonClip* current = nullptr; // in `data`, or `standIn`
    SkeletonClip standIn;                  // for a clip that is missing: no pose, only events
    bool loops = false, started = false, over = false;
    double time = 0;
    std::vector<Mix> mixes;
    std::size_t nextEvent = 0;
    unsigned long run = 0; // counts the clips that were started
    double speed = 1;
    std::shared_ptr<const std::function<void(const SkeletonEvent&)>> handler;
};

namespace skeletons {
// Which events a clip of that exact name sends when its data is missing and it doesn't loop; unless set, one
// without a name.
void setEventNames(std::string_view clip, std::vector<std::string> names);
}

// "hero.json" holds the figure, "hero.atlas" says where its pictures lie (engine/pictures/atlas.h). A file
// "hero.bin" beside them, whatever it holds, says that the figure exists.
//
// {"bones": [{"name": "root"},
//     {"name": "arm", "parent": "root", "at": [10, 4], "rotation": 30, "scale": [1, 1]}],
//  "slots": [{"name": "hand", "bone": "arm", "attachment": "hand/open", "colour": "#ffffffff"}],
//  "attachments": {"hand/open": {"region": "hand/open", "at": [0, 0], "rotation": 0, "scale": [1, 1],
//      "size": [20, 30]}},
//  "clips": {"Pass": {"length": 0.6,
//     "bones": {"arm": {"rotate": [[0, 0], [0.3, 45, "smooth"]], "move": [[0, 0, 0]], "scale": [[0, 1, 1]]}},
//     "slots": {"hand": {"attachment": [[0, "hand/open"], [0.2, ""]], "colour": [[0, "#ffffff"]]}},
//     "events": [[0.25, "ball_leave"]]}}}
//
// Rotations are degrees, counter-clockwise; y points up; parents stand before their children, and slots are
// drawn in their order, the first one lowest. One with "adds": true is light on what lies below it. All but
// names may be left out: an attachment's region is then the one of its own name, its size the region's own, a
// clip's length that of its last key.
// Keys are [time, values..., how], in order of time. Those of bones add to the rest pose, scales multiply
// it; colours and attachments replace it, "" shows nothing. The last word says how the key is reached from
// the one before: evenly, "smooth" (starts and ends slowly), or "hold" (jumps there when its time has come).
// Before its first key a bone or colour stands as in that key, a slot shows what it shows at rest.
