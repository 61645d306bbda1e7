#include "engine/sprites/skeleton.h"

#include <cmath>
#include <map>
#include <utility>

#include "core/files.h"
#include "core/log.h"
#include "engine/pictures/atlas.h"
#include "engine/pictures/painter.h"

namespace {

// Seconds. Steps that add up to the time of an event reach it, whatever was lost in rounding.
constexpr double tolerance = 1e-6;
// A loop shorter than this is a still picture: it passes once and stands.
constexpr double shortestLoop = 1e-3;

std::map<std::string, std::vector<std::string>, std::less<>>& eventNames()
{
    // Never destroyed, so it can still be read while other statics are torn down at exit.
    static auto& names = *new std::map<std::string, std::vector<std::string>, std::less<>>;
    return names;
}

std::vector<SkeletonClip::Event> eventsWithoutData(std::string_view clip)
{
    const auto known = eventNames().find(clip);
    // A clip that was never named gets one nameless event; one set with an empty list gets none.
    if (known == eventNames().end())
        return {{0, ""}};
    std::vector<SkeletonClip::Event> events;
    for (const std::string& name : known->second)
        events.push_back({0, name});
    return events;
}

Picture pictureOf(const AtlasRegion& region, TexturePtr texture)
{
    // A rotated region lies on its side in the atlas: one of 20 by 30 takes up 30 by 20 there.
    const Size stored = region.rotated ? Size{region.size.height, region.size.width} : region.size;
    // The distance from the middle of the untrimmed picture to that of the trimmed one. A region
    // 20 wide at offset 6 in an original 40 wide has its middle at 16 instead of 20: 6 + (20 - 40)
    // / 2 = -4.
    const Vec2 trim{region.offset.x + (region.size.width - region.original.width) / 2,
        region.offset.y + (region.size.height - region.original.height) / 2};
    return {std::move(texture), {region.corner, stored}, region.rotated, trim, region.original, ""};
}

std::uint8_t shaded(int own, float slot)
{
    // Both run from 0 to 255, and so does the result: 200 under a slot's 51 gives 40.
    return std::uint8_t(std::lround(float(own) * slot / 255));
}

}

Skeleton::Skeleton(std::string_view dataFile, std::string_view atlasFile, double size)
    : data(skeletons::load(dataFile))
    , scale(size)
{
    if (data && !dress(atlasFile))
        logging::write("skeleton " + std::string(dataFile) + ": " + std::string(atlasFile)
            + " lacks some of its pictures");
    animateByItself(true);
}

bool Skeleton::exists(std::string_view name)
{
    return files::exists(std::string(name) + ".bin");
}

bool Skeleton::dress(std::string_view atlasFile)
{
    // These sizes must be set before any return, since draw() indexes all three by the data's own
    // numbers even when the atlas is missing.
    places.resize(data->bones.size());
    overrides.resize(data->slots.size());
    wardrobe.resize(data->attachments.size());
    const std::shared_ptr<const Atlas> atlas = atlases::load(atlasFile);
    if (!atlas)
        return false;
    // Holds each image once for all its regions. A failed load stays in here as null, so it isn't
    // tried again for the next region.
    std::map<std::string_view, TexturePtr> images;
    bool complete = true;
    for (std::size_t i = 0; i < wardrobe.size(); ++i) {
        const SkeletonData::Attachment& attachment = data->attachments[i];
        const auto region = atlas->find(attachment.region);
        if (region == atlas->end()) {
            complete = false;
            continue;
        }
        const auto [image, isNew] = images.try_emplace(region->second.image);
        if (isNew)
            image->second = textures::load(image->first);
        if (!image->second)
            continue;
        // The area is centred on the origin, so the attachment's place says where the middle goes:
        // 40 by 60 starts at (-20, -30).
        const Size size = attachment.size.value_or(region->second.original);
        wardrobe[i] = {pictureOf(region->second, image->second), {{-size.width / 2, -size.height / 2}, size}};
    }
    return complete;
}

void Skeleton::play(std::string_view clip, bool loop)
{
    playing = clip;
    const SkeletonClip* found = nullptr;
    if (data)
        if (const auto known = data->clips.find(clip); known != data->clips.end())
            found = &known->second;
    if (!found) {
        standIn = {};
        if (!loop)
            standIn.events = eventsWithoutData(playing);
    }
    current = found ? found : &standIn;
    mixes.clear();
    loops = loop;
    started = over = false;
    time = 0;
    nextEvent = 0;
    // Tells a tell() that is still waiting for its handler that its clip is no longer the one
    // playing.
    ++run;
    changed();
}

void Skeleton::advance(double seconds)
{
    if (!current)
        return;
    const std::shared_ptr<Node> alive = weak_from_this().lock(); // whatever handlers do
    // `started` is set before the handler is called, so an advance() from within it doesn't send
    // the start again.
    if (!std::exchange(started, true) && !tell(SkeletonEvent::Type::start))
        return;
    double left = seconds * speed;
    // Written this way round to catch NaN as well. A zero or negative speed ends here too, so time
    // never runs backwards, and events at time 0 wait for the first step above zero.
    if (!(left > 0) || !std::isfinite(left)) {
        if (current != &standIn)
            return;
        left = 0; // without data there is no pose to hold, and screens wait for the end
    }
    if (!over && visible() && onStage())
        changed();
    // A handler may have advanced this very clip: each turn begins where it stands now.
    while (!over) {
        // Each turn goes to the next event or, when none is left, to the end of the pass. A loop
        // of 0.6 with an event at 0.25, advanced by 0.7 from 0, sends the event with 0.45 left,
        // completes with 0.1 left, and stops at 0.1 of the next pass.
        const bool isEvent = nextEvent < current->events.size();
        const double stop = isEvent ? current->events[nextEvent].time : current->length;
        const double distance = std::max(0.0, stop - time);
        if (distance > left + tolerance) {
            time += left;
            return;
        }
        time = stop;
        left = std::max(0.0, left - distance);
        // `nextEvent` moves on before the handler runs, so an advance() from within it doesn't
        // send the same event twice.
        const bool goesOn
            = isEvent ? tell(SkeletonEvent::Type::event, current->events[nextEvent++].name) : finishPass();
        if (!goesOn)
            return;
    }
}

// Answers whether the clip goes on: the handler may have started another one.
bool Skeleton::tell(SkeletonEvent::Type type, const std::string& event)
{
    if (!handler)
        return true;
    const auto called = handler; // it may set another one
    const unsigned long told = run;
    const SkeletonEvent news{type, playing, event};
    errors::guard("clip " + news.clip, [&] { (*called)(news); });
    return told == run;
}

bool Skeleton::finishPass()
{
    if (!loops) {
        over = true;
        // A handler that starts another clip on `complete` keeps the old one from sending `end`.
        return tell(SkeletonEvent::Type::complete) && tell(SkeletonEvent::Type::end);
    }
    // A loop of length 0 would never use up the step, and advance() would turn forever.
    if (current->length < shortestLoop) {
        over = true;
    } else {
        time = 0;
        nextEvent = 0;
    }
    return tell(SkeletonEvent::Type::complete);
}

void Skeleton::animate(double step)
{
    advance(step);
}

void Skeleton::runByItself(bool on)
{
    animateByItself(on);
}

void Skeleton::setSpeed(double factor)
{
    speed = factor;
}

void Skeleton::onEvent(std::function<void(const SkeletonEvent&)> called)
{
    handler = called ? std::make_shared<const std::function<void(const SkeletonEvent&)>>(std::move(called))
                     : nullptr;
}

void Skeleton::hideSlot(std::string_view slot, bool hidden)
{
    const int index = data ? skeletons::indexOf(data->slots, slot) : -1;
    if (index < 0)
        return;
    overrides[std::size_t(index)].hidden = hidden;
    changed();
}

void Skeleton::setAttachment(std::string_view slot, std::string_view attachment)
{
    const int index = data ? skeletons::indexOf(data->slots, slot) : -1;
    const int shown = data ? skeletons::indexOf(data->attachments, attachment) : -1;
    // Only the empty name may go on without an attachment; its -1 is what hands the slot back.
    if (index < 0 || (shown < 0 && !attachment.empty()))
        return;
    overrides[std::size_t(index)].attachment = shown;
    changed();
}

double Skeleton::progress() const
{
    return current && current->length > 0 ? time / current->length : 0;
}

void Skeleton::mixIn(std::string_view otherClip, double itsProgress, double share)
{
    if (!data || !(share > 0))
        return;
    // The pointer stays valid because this skeleton shares ownership of the data. Progress becomes
    // seconds here: 0.5 of a clip of 0.6 is 0.3.
    if (const auto other = data->clips.find(otherClip); other != data->clips.end())
        mixes.push_back({&other->second, itsProgress * other->second.length, share});
    changed();
}

void Skeleton::clearMix()
{
    mixes.clear();
}

// Mixed as placements, not as angles: limbs that touched each other still do.
Transform Skeleton::placeOn(std::size_t bone) const
{
    Transform place = data->placeOf(bone, current, time);
    // Each mix works on the result of those before it, so order counts: 0 mixed by half with 10
    // and then by half with 20 gives 5, then 12.5.
    for (const Mix& mix : mixes) {
        const Transform other = data->placeOf(bone, mix.clip, mix.time);
        const auto blend = [&](double own, double its) { return own + (its - own) * mix.share; };
        place = {blend(place.a, other.a), blend(place.b, other.b), blend(place.c, other.c),
            blend(place.d, other.d), blend(place.tx, other.tx), blend(place.ty, other.ty)};
    }
    return place;
}

std::optional<Vec2> Skeleton::placeOf(std::string_view slot) const
{
    const int index = data ? skeletons::indexOf(data->slots, slot) : -1;
    if (index < 0)
        return std::nullopt;
    Transform place;
    // Climbs from the slot's bone to the root, putting each parent on the left, as root * arm *
    // hand.
    for (int bone = data->slots[std::size_t(index)].bone; bone >= 0;
         bone = data->bones[std::size_t(bone)].parent)
        place = placeOn(std::size_t(bone)) * place;
    return place.apply({}) * scale;
}

void Skeleton::draw(Painter& painter)
{
    // Before the first play() `current` is null, and the figure is drawn at rest.
    if (!data || current == &standIn)
        return;
    const Look own = painter.look();
    const Transform whole = own.place * Transform{scale, 0, 0, scale, 0, 0};
    // One pass is enough because a parent has a lower index than its children, which the reader of
    // the data insists on.
    for (std::size_t i = 0; i < places.size(); ++i) {
        const int parent = data->bones[i].parent;
        places[i] = (parent < 0 ? whole : places[std::size_t(parent)]) * placeOn(i);
    }

    Look look = own;
    for (std::size_t i = 0; i < overrides.size(); ++i) {
        const Override& fixed = overrides[i];
        const int shown = fixed.attachment >= 0 ? fixed.attachment : data->attachmentOf(i, current, time);
        if (fixed.hidden || shown < 0 || !wardrobe[std::size_t(shown)].picture)
            continue;
        const SkeletonKey::Values colour = data->colourOf(i, current, time);
        if (shaded(own.opacity, colour[3]) == 0)
            continue;
        look.place = places[std::size_t(data->slots[i].bone)] * data->attachments[std::size_t(shown)].place;
        look.tint = {shaded(own.tint.red, colour[0]), shaded(own.tint.green, colour[1]),
            shaded(own.tint.blue, colour[2])};
        look.opacity = shaded(own.opacity, colour[3]);
        look.blend = data->slots[i].adds ? Blend::oneOne : own.blend;
        painter.setLook(look);
        painter.picture(*wardrobe[std::size_t(shown)].picture, wardrobe[std::size_t(shown)].area);
    }
    // Gives the painter back the look it came with, whatever the last slot had set.
    painter.setLook(own);
}

namespace skeletons {

void setEventNames(std::string_view clip, std::vector<std::string> names)
{
    eventNames().insert_or_assign(std::string(clip), std::move(names));
}

}
