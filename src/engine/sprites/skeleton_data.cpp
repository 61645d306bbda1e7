/*
 * Reads skeleton files into bones, slots, attachments and clips, and answers what a clip makes of
 * them at a given time. load() goes through a cache whose reader parses the JSON and hands it to
 * Reader; that turns names into indexes and throws at the first thing it can't accept, which ends
 * as a log line and a null pointer. Afterwards the data is only read: placeOf(), attachmentOf()
 * and colourOf() look up the tracks of a clip by bone or slot index and fall back on the rest
 * pose. They rely on clips having one entry for each bone and slot.
 */
#include "engine/sprites/skeleton_data.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <stdexcept>

#include "core/files.h"
#include "core/json.h"
#include "core/log.h"
#include "engine/pictures/file_cache.h"

namespace {

using Values = SkeletonKey::Values;

// What a track without keys adds or multiplies by, so that the rest pose comes out unchanged.
constexpr Values noTurn{}, noMove{}, noStretch{1, 1};

// Reads one file; what is wrong in it is thrown as a text that says where, and what was expected.
class Reader {
public:
    // Keeps only a reference, so the parsed file must outlive the reader.
    explicit Reader(const Value& file)
        : root(file)
    {
    }
    SkeletonData read();

private:
    [[noreturn]] static void fail(const std::string& where, const std::string& expected)
    {
        throw std::runtime_error(where + " should be " + expected);
    }

    static Vec2 pair(const Value& value, Vec2 otherwise)
    {
        // Elements count from 1: [10, 4] gives x = at(1) = 10 and y = at(2) = 4. A missing or
        // shorter list gives the fallback.
        return value.size() < 2 ? otherwise : Vec2{value.at(1).number(), value.at(2).number()};
    }

    int attachment(const Value& name, const std::string& where) const;
    static Values colour(const Value& value, const std::string& where);
    static SkeletonKey::Reached reached(const std::string& how, const std::string& where);
    void readBone(const Value& bone);
    void readAttachment(std::string_view name, const Value& attachment);
    void readSlot(const Value& slot);
    SkeletonClip clip(const std::string& name, const Value& clip) const;
    SkeletonClip::Slot slotTracks(const Value& slot, const std::string& where, double& length) const;

    // Calls `read` with each key and its time, and lengthens the clip to hold it.
    template <class Read>
    static void readKeys(const Value& keys, const std::string& where, double& length, const Read& read);
    static SkeletonTrack track(
        const Value& keys, std::size_t values, const std::string& where, double& length);

    const Value& root;
    SkeletonData data;
};

SkeletonData Reader::read()
{
    // The order matters, since names are looked up among what has been read already: slots need
    // bones and attachments, and clips need all three.
    for (const Value& bone : root["bones"])
        readBone(bone);
    for (const auto& [name, value] : root["attachments"].fields())
        readAttachment(name, value);
    for (const Value& slot : root["slots"])
        readSlot(slot);
    for (const auto& [name, value] : root["clips"].fields())
        data.clips.emplace(name, clip("clip " + std::string(name), value));
    // Moves the result out, so a Reader is good for one read().
    return std::move(data);
}

void Reader::readBone(const Value& bone)
{
    SkeletonData::Bone result{bone["name"].text(), -1, pair(bone["at"], {}), bone["rotation"].number(),
        pair(bone["scale"], {1, 1})};
    if (bone.has("parent")) {
        // Looked up before this bone is added, so a bone can't be its own parent and no circle can
        // arise. Every parent index is lower than that of its child, which drawing in one pass
        // depends on.
        result.parent = skeletons::indexOf(data.bones, bone["parent"].text());
        if (result.parent < 0)
            fail("the parent of bone " + result.name, "a bone that stands before it");
    }
    data.bones.push_back(std::move(result));
}

void Reader::readAttachment(std::string_view name, const Value& attachment)
{
    SkeletonData::Attachment result{std::string(name), attachment["region"].text(name),
        Transform::placing(
            pair(attachment["at"], {}), attachment["rotation"].number(), pair(attachment["scale"], {1, 1})),
        std::nullopt};
    // Without a size the attachment later takes that of its region, which is known only once an
    // atlas is loaded.
    if (attachment.has("size")) {
        const Vec2 size = pair(attachment["size"], {});
        result.size = Size{size.x, size.y};
    }
    data.attachments.push_back(std::move(result));
}

void Reader::readSlot(const Value& slot)
{
    const std::string name = slot["name"].text(), where = "slot " + name;
    const int bone = skeletons::indexOf(data.bones, slot["bone"].text());
    if (bone < 0)
        fail("the bone of " + where, "one of the figure's");
    data.slots.push_back({name, bone, attachment(slot["attachment"], where), colour(slot["colour"], where),
        slot["adds"].truth()});
}

int Reader::attachment(const Value& name, const std::string& where) const
{
    // -1 stands for showing nothing, whether the name is empty or left out.
    if (name.text().empty())
        return -1;
    const int found = skeletons::indexOf(data.attachments, name.text());
    if (found < 0)
        fail(where + ": " + name.text(), "one of the attachments");
    return found;
}

Values Reader::colour(const Value& value, const std::string& where)
{
    const std::string code = value.text("#ffffffff");
    Values result{255, 255, 255, 255};
    std::size_t channel = 0, place = 1;
    // Takes two hex digits at a time after the first character. "#ff8000" gives 255, 128 and 0,
    // stops with `place` at 7, its full length, and keeps alpha at 255.
    for (; place + 2 <= code.size() && channel < result.size(); place += 2) {
        unsigned part = 0;
        const char* const end = code.data() + place + 2;
        // A pair counts only when both of its characters are hex digits; otherwise `place` stays
        // short of the end and the check below fails.
        if (std::from_chars(code.data() + place, end, part, 16).ptr != end)
            break;
        result[channel++] = float(part);
    }
    // `place` must have come to the very end, which turns away odd digits and extra ones:
    // "#ff80000" has 8 characters, but `place` stops at 7.
    if (!code.starts_with('#') || channel < 3 || place != code.size())
        fail(where + ": colour " + code, "like #ff8000 or #ff8000ff");
    return result;
}

SkeletonKey::Reached Reader::reached(const std::string& how, const std::string& where)
{
    if (how == "smooth")
        return SkeletonKey::Reached::smooth;
    if (how == "hold")
        return SkeletonKey::Reached::hold;
    if (!how.empty())
        fail(where + ": " + how, "smooth, hold or left out");
    return SkeletonKey::Reached::evenly;
}

template <class Read>
void Reader::readKeys(const Value& keys, const std::string& where, double& length, const Read& read)
{
    double last = 0;
    for (const Value& key : keys) {
        const double time = key.at(1).number();
        // `last` starts at 0, so a negative first key fails as well, and so does NaN. Two keys may
        // share a time, which makes a jump.
        if (!(time >= last))
            fail(where, "in order of time, from 0 on");
        last = time;
        // `length` is shared by all tracks of a clip and ends up as the time of its latest key.
        length = std::max(length, time);
        read(key, time);
    }
}

SkeletonTrack Reader::track(const Value& keys, std::size_t values, const std::string& where, double& length)
{
    SkeletonTrack result;
    readKeys(keys, where, length, [&](const Value& key, double time) {
        // A key holds its time and then the values, so a rotation needs at least 2 elements and a
        // move or scale 3.
        if (key.size() <= values)
            fail(where, "keys of a time and " + std::to_string(values) + " numbers");
        SkeletonKey next{time, {}};
        for (std::size_t i = 0; i < values; ++i)
            next.values[i] = float(key.at(i + 2).number());
        // The word follows the last value: in [0.3, 45, "smooth"] the time is at(1), the angle
        // at(2) and the word at(3). When it is left out the key is reached evenly.
        next.reached = reached(key.at(values + 2).text(), where);
        result.keys.push_back(next);
    });
    return result;
}

SkeletonClip::Slot Reader::slotTracks(const Value& slot, const std::string& where, double& length) const
{
    SkeletonClip::Slot result;
    readKeys(slot["attachment"], where + ": attachment", length, [&](const Value& key, double time) {
        // Attachments can't be blended, so a key has no word for how it is reached; an empty name
        // is stored as -1.
        result.attachments.push_back({time, attachment(key.at(2), where)});
    });
    readKeys(slot["colour"], where + ": colour", length, [&](const Value& key, double time) {
        result.colour.keys.push_back({time, colour(key.at(2), where), reached(key.at(3).text(), where)});
    });
    return result;
}

SkeletonClip Reader::clip(const std::string& name, const Value& clip) const
{
    SkeletonClip result;
    // Sized by the figure and not by what the clip mentions, because lookups index without a
    // check. A bone or slot the clip leaves out has empty tracks and stays at rest.
    result.bones.resize(data.bones.size());
    result.slots.resize(data.slots.size());
    double length = 0;
    for (const auto& [bone, tracks] : clip["bones"].fields()) {
        const std::string where = name + ", bone " + std::string(bone);
        const int index = skeletons::indexOf(data.bones, bone);
        if (index < 0)
            fail(where, "one of the figure's");
        result.bones[std::size_t(index)] = {track(tracks["rotate"], 1, where + ": rotate", length),
            track(tracks["move"], 2, where + ": move", length),
            track(tracks["scale"], 2, where + ": scale", length)};
    }
    for (const auto& [slot, tracks] : clip["slots"].fields()) {
        const std::string where = name + ", slot " + std::string(slot);
        const int index = skeletons::indexOf(data.slots, slot);
        if (index < 0)
            fail(where, "one of the figure's");
        result.slots[std::size_t(index)] = slotTracks(tracks, where, length);
    }
    readKeys(clip["events"], name + ": events", length, [&](const Value& event, double time) {
        result.events.push_back({time, event.at(2).text()});
    });
    // Must come after all keys are read, since their latest time is the default. A length given in
    // the file may cut off later pose keys.
    result.length = clip["length"].number(length);
    // advance() goes through all events before it ends a pass, so none may lie beyond the length:
    // with the last event at 0.25, a length of 0.2 is refused. Without events a negative length
    // still is.
    if (result.length < (result.events.empty() ? 0 : result.events.back().time))
        fail(name + ": length", "no less than the time of its last event");
    return result;
}

std::shared_ptr<const SkeletonData> readSkeleton(std::string_view file)
{
    const std::optional<std::string> content = files::read(file);
    if (!content) {
        logging::write("there is no skeleton " + std::string(file));
        return nullptr;
    }
    const json::Parsed parsed = json::parse(*content);
    // Holds the parser's error, or what Reader throws if the parsing went well, so both are
    // reported by the same line below.
    std::string problem = parsed.error;
    if (parsed.value) {
        try {
            return std::make_shared<SkeletonData>(Reader(*parsed.value).read());
        } catch (const std::runtime_error& error) {
            problem = error.what();
        }
    }
    logging::write("skeleton " + std::string(file) + " is damaged: " + problem);
    return nullptr;
}

Vec2 pointOf(const Values& values)
{
    return {values[0], values[1]};
}

}

Values SkeletonTrack::at(double time, const Values& withoutKeys) const
{
    if (keys.empty())
        return withoutKeys;
    // The first key later than `time`. Of keys that share a time, the last one therefore holds
    // from that moment on.
    const auto next = std::ranges::upper_bound(keys, time, {}, &SkeletonKey::time);
    if (next == keys.begin())
        return next->values;
    const SkeletonKey& last = *std::prev(next);
    // After the last key its values stay; before a "hold" key those of the key before it do, until
    // its time has come.
    if (next == keys.end() || next->reached == SkeletonKey::Reached::hold)
        return last.values;
    // Never divides by zero: `next` is later than `time`, and `last` is not.
    auto share = float((time - last.time) / (next->time - last.time));
    // Flat at both ends. From 0 at time 0 to 45 at 0.3, time 0.1 is a third of the way; smoothed
    // that becomes 7/27, so the angle is about 11.7 instead of 15.
    if (next->reached == SkeletonKey::Reached::smooth)
        share = share * share * (3 - 2 * share);
    Values result{};
    for (std::size_t i = 0; i < result.size(); ++i)
        result[i] = last.values[i] + (next->values[i] - last.values[i]) * share;
    return result;
}

Transform SkeletonData::placeOf(std::size_t bone, const SkeletonClip* clip, double time) const
{
    const Bone& rest = bones[bone];
    if (!clip)
        return Transform::placing(rest.at, rest.rotation, rest.scale);
    const SkeletonClip::Bone& tracks = clip->bones[bone];
    const Vec2 stretch = pointOf(tracks.scale.at(time, noStretch));
    // Moves and turns add to the rest pose and scales multiply it: a rest of 30 degrees with a key
    // of 45 gives 75, a rest scale of 2 with 1.5 gives 3.
    return Transform::placing(rest.at + pointOf(tracks.move.at(time, noMove)),
        rest.rotation + double(tracks.rotate.at(time, noTurn)[0]),
        {rest.scale.x * stretch.x, rest.scale.y * stretch.y});
}

int SkeletonData::attachmentOf(std::size_t slot, const SkeletonClip* clip, double time) const
{
    if (clip) {
        const auto& changes = clip->slots[slot].attachments;
        // The last change at or before `time` counts. With "hand/open" at 0 and "" at 0.2, time
        // 0.1 shows the hand and 0.2 gives -1, nothing. Before the first change the slot's own
        // attachment holds.
        const auto next = std::ranges::upper_bound(changes, time, {}, &SkeletonClip::Change::time);
        if (next != changes.begin())
            return std::prev(next)->attachment;
    }
    return slots[slot].attachment;
}

Values SkeletonData::colourOf(std::size_t slot, const SkeletonClip* clip, double time) const
{
    // The slot's own colour serves only when the track has no keys; otherwise the keyed colour
    // takes its place entirely.
    return clip ? clip->slots[slot].colour.at(time, slots[slot].colour) : slots[slot].colour;
}

namespace skeletons {

std::shared_ptr<const SkeletonData> load(std::string_view file)
{
    // Never destroyed, so it stays usable while other statics are torn down at exit.
    static FileCache<SkeletonData>& cache = *new FileCache<SkeletonData>(readSkeleton);
    return cache.load(file);
}

}
