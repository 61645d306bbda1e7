/*
 * Turns poses written as words into animation keys per bone. add() reads one line into a map from
 * bone name to stand and stores it by pose name, after working out the directions of limbs that
 * have to reach a spot. keys() then looks the poses up step by step and writes rotate, scale and
 * move tracks. So poses have to be added before steps or other poses name them, and both calls
 * need the same list of bones.
 */
#include "poses.h"

#include <algorithm>
#include <cmath>

using outline::fail;
using outline::Word;

namespace {

constexpr double betweenSamples = 1.0 / 15; // seconds: what lies in a moving hand follows it this closely

std::size_t indexOf(const std::vector<FigureBone>& bones, std::string_view name, const outline::Place& place)
{
    const auto found = std::ranges::find(bones, name, &FigureBone::name);
    if (found == bones.end())
        fail(place, "there is no bone \"" + std::string(name) + '"');
    return static_cast<std::size_t>(found - bones.begin());
}

// As the game moves from one smooth key to the next.
double eased(double share)
{
    // A quarter of the time gives 0.0625 * 2.5 = 0.15625 of the way, half of it gives half.
    return share * share * (3 - 2 * share);
}

Value key(double time, std::initializer_list<double> values, bool evenly)
{
    const Value result = Value::list({std::round(time * 1000) / 1000});
    for (const double value : values)
        result.push(std::round(value * 100) / 100);
    if (!evenly)
        result.push("smooth");
    return result;
}

void push(const Value& tracks, std::string_view bone, std::string_view property, const Value& key)
{
    if (!tracks.has(bone))
        tracks.set(bone, Value::record());
    if (!tracks[bone].has(property))
        tracks[bone].set(property, Value::list());
    tracks[bone][property].push(key);
}

}

void Poses::add(const outline::Line& line, const std::vector<FigureBone>& bones)
{
    if (line.words.size() < 2)
        fail(line.place(), "expected: pose NAME limb=direction ...");
    Pose pose;
    for (auto word = line.words.begin() + 2; word != line.words.end(); ++word) {
        if (word->key != "from") {
            take(*word, pose, bones);
            continue;
        }
        const auto found = all.find(word->text);
        if (found == all.end())
            fail(word->place, "there is no pose \"" + word->text + "\" above");
        // The whole pose is replaced here, so words that stand before from= on the line lose their
        // effect.
        pose = found->second;
    }
    // Reaches wait until the words are read, because the place of the hips depends on the other
    // directions and moves. A reach copied through from= is solved again, so feet stay put when
    // the new pose lowers the hips. Bending adds entries to the map while a reference to the reach
    // is held, which std::map allows.
    for (std::size_t bone = 0; bone < bones.size(); ++bone)
        if (const auto stand = pose.find(bones[bone].name); stand != pose.end() && stand->second.reach)
            bend(pose, bones, bone, *stand->second.reach);
    all[line.words[1].text] = std::move(pose);
}

void Poses::take(const Word& word, Pose& pose, const std::vector<FigureBone>& bones)
{
    const std::size_t dot = word.key.find('.');
    const std::string bone = word.key.substr(0, dot);
    const std::string what = dot == std::string::npos ? "" : word.key.substr(dot + 1);
    const std::size_t index = indexOf(bones, bone, word.place);
    if (what.empty())
        return turn(word, pose, bones, index);
    Stand& stand = pose[bone];
    if (what == "at") {
        const std::vector<double> n = outline::numbers(word, 2, "two numbers: to the right and up");
        // Place and holder exclude each other: a later at= drops the holder, and a later in= wins
        // over the numbers in keys().
        stand.in.reset();
        stand.x = n[0];
        stand.y = n[1];
        stand.moved = true;
    } else if (what == "scale") {
        const std::vector<double> n = outline::numbers(word, 2, "two numbers");
        stand.scaleX = n[0];
        stand.scaleY = n[1];
        stand.scaled = true;
    } else if (what == "to") {
        const bool three = std::ranges::count(word.text, ',') == 2;
        const std::vector<double> n
            = outline::numbers(word, three ? 3 : 2, "two numbers: from the middle and up");
        if (bones[index].parent < 0 || bones[static_cast<std::size_t>(bones[index].parent)].parent < 0)
            fail(word.place, bone + " needs two limbs above it");
        stand.reach = Reach{n[0], n[1], three ? n[2] : 1};
    } else if (what == "in") {
        indexOf(bones, word.text, word.place);
        stand.in = word.text;
    } else
        fail(word.place, "expected LIMB=, LIMB.at=, LIMB.to=, LIMB.in= or LIMB.scale=");
}

// The first direction is the limb's own, further ones are those of the limbs that hang from it.
void Poses::turn(const Word& word, Pose& pose, const std::vector<FigureBone>& bones, std::size_t limb)
{
    const auto count = static_cast<std::size_t>(std::ranges::count(word.text, ',') + 1);
    for (const double direction : outline::numbers(word, count, "directions in degrees")) {
        // The search below gives the end of the list when nothing hangs from the limb, which
        // matters only if another direction follows. With armL=-48,38 the first limb under armL
        // gets 38.
        if (limb == bones.size())
            fail(word.place, word.key + ": nothing more hangs from it");
        pose[bones[limb].name].direction = direction;
        const auto next = std::ranges::find_if(bones,
            [&](const FigureBone& each) { return each.limb && each.parent == static_cast<int>(limb); });
        limb = static_cast<std::size_t>(next - bones.begin());
    }
}

void Poses::bend(Pose& pose, const std::vector<FigureBone>& bones, std::size_t bone, const Reach& reach)
{
    // A bone's x and y are its offset from its parent, so the length of the upper limb is read
    // from the lower bone, and that of the lower limb from the bone that reaches.
    const auto lower = static_cast<std::size_t>(bones[bone].parent),
               upper = static_cast<std::size_t>(bones[lower].parent);
    const double upperLength = std::hypot(bones[lower].x, bones[lower].y),
                 lowerLength = std::hypot(bones[bone].x, bones[bone].y);
    const Spot hip = placeBetween(pose, pose, 0, bones, upper);
    const double x = reach.x - hip.x, y = reach.y - hip.y;
    // What is out of reach is pointed at with the limbs stretched.
    const double away = std::clamp(
        std::hypot(x, y), std::abs(upperLength - lowerLength) + 0.01, upperLength + lowerLength - 0.01);
    // The law of cosines gives the angle between the sides a and b. The clamp above keeps the
    // triangle from collapsing, so acos gets a value within -1 to 1.
    const auto corner = [](double a, double b, double opposite) {
        return std::acos((a * a + b * b - opposite * opposite) / (2 * a * b)) * 180 / M_PI;
    };
    // Zero is straight down and 90 to the right, so the two limbs must be drawn hanging down. With
    // lengths 30 and 40 and a spot 50 straight below, the corners are 53.13 and 90 degrees: the
    // upper limb points to 53.13 and the lower to -36.87, which ends at 0, -50.
    const double straight = std::atan2(x, -y) * 180 / M_PI;
    const double first = straight + reach.bend * corner(upperLength, away, lowerLength);
    pose[bones[upper].name].direction = first;
    pose[bones[lower].name].direction = first - reach.bend * (180 - corner(upperLength, lowerLength, away));
}

const Poses::Pose& Poses::find(const Step& step) const
{
    const auto found = all.find(step.pose);
    if (found == all.end())
        fail(step.place, "there is no pose \"" + step.pose + '"');
    return found->second;
}

// From its parent's direction to its own. A limb without a direction goes along with what it hangs from.
double Poses::ownRotation(const Pose& pose, const std::vector<FigureBone>& bones, std::size_t bone)
{
    const auto own = pose.find(bones[bone].name);
    if (own == pose.end() || !own->second.direction)
        return 0;
    double above = 0;
    // The nearest limb above that has a direction counts, as those between turn along with it.
    // Under a parent at -9, a limb at -48 is turned by -39.
    for (int at = bones[bone].parent; at >= 0; at = bones[static_cast<std::size_t>(at)].parent)
        if (const auto found = pose.find(bones[static_cast<std::size_t>(at)].name);
            found != pose.end() && found->second.direction) {
            above = *found->second.direction;
            break;
        }
    return *own->second.direction - above;
}

Poses::Spot Poses::placeBetween(
    const Pose& from, const Pose& to, double share, const std::vector<FigureBone>& bones, std::size_t bone)
{
    const FigureBone& self = bones[bone];
    // A bone that is held elsewhere counts as unmoved here, so this walk up the parents doesn't
    // jump to the holder.
    const auto moved = [&](const Pose& pose) {
        const auto found = pose.find(self.name);
        return found == pose.end() || found->second.in ? Stand() : found->second;
    };
    const Stand before = moved(from), after = moved(to);
    const double x = self.x + before.x + (after.x - before.x) * share,
                 y = self.y + before.y + (after.y - before.y) * share;
    const double first = ownRotation(from, bones, bone);
    const double rotation = self.rotation + first + (ownRotation(to, bones, bone) - first) * share;
    if (self.parent < 0)
        return {x, y, rotation};
    // The offset is turned by what the parent has turned in total: 10, 0 under a parent at 90
    // degrees lands at 0, 10.
    const Spot above = placeBetween(from, to, share, bones, static_cast<std::size_t>(self.parent));
    const double angle = above.rotation * M_PI / 180;
    return {above.x + x * std::cos(angle) - y * std::sin(angle),
        above.y + x * std::sin(angle) + y * std::cos(angle), above.rotation + rotation};
}

Value Poses::keys(const std::vector<Step>& steps, const std::vector<FigureBone>& bones) const
{
    const Value tracks = Value::record();
    for (std::size_t bone = 0; bone < bones.size(); ++bone) {
        const std::string& name = bones[bone].name;
        const auto standIn = [&](const Step& step) {
            const Pose& pose = find(step);
            const auto found = pose.find(name);
            return found == pose.end() ? Stand() : found->second;
        };
        const auto any = [&](auto wanted) {
            return std::ranges::any_of(steps, [&](const Step& step) { return wanted(standIn(step)); });
        };
        const bool turns = any([](const Stand& stand) { return stand.direction.has_value(); });
        const bool moves = any([](const Stand& stand) { return stand.moved || stand.in; });
        const bool scales = any([](const Stand& stand) { return stand.scaled; });
        for (std::size_t n = 0; n < steps.size(); ++n) {
            const Step& step = steps[n];
            const Stand stand = standIn(step);
            if (turns)
                push(tracks, name, "rotate",
                    key(step.time, {ownRotation(find(step), bones, bone)}, step.evenly));
            if (scales)
                push(tracks, name, "scale", key(step.time, {stand.scaleX, stand.scaleY}, step.evenly));
            if (!moves)
                continue;
            const auto held = [&](const Stand& in, const Pose& from, const Pose& to, double share) {
                // The holder's place counts from the root, while a move key counts from where the
                // bone is drawn, so that offset comes off. This fits a bone whose parent stays at
                // the origin, unturned.
                const Spot hand = placeBetween(from, to, share, bones, indexOf(bones, *in.in, step.place));
                return Spot{hand.x - bones[bone].x, hand.y - bones[bone].y, 0};
            };
            const Spot spot = stand.in ? held(stand, find(step), find(step), 0) : Spot{stand.x, stand.y, 0};
            const bool follows = n > 0 && stand.in && standIn(steps[n - 1]).in == stand.in;
            if (follows) {
                const Step& last = steps[n - 1];
                const double length = step.time - last.time;
                // Between two steps with the same holder the path is a curve, so it is sampled.
                // From 0 to 0.3 that gives keys at 0.067, 0.133, 0.2 and 0.267; the 0.01 keeps a
                // sample from landing on the step's own key.
                for (double time = betweenSamples; time < length - 0.01; time += betweenSamples) {
                    const double share = step.evenly ? time / length : eased(time / length);
                    const Spot between = held(stand, find(last), find(step), share);
                    // The easing is already in the share, so these keys run evenly; smooth ones
                    // would ease twice.
                    push(tracks, name, "move", key(last.time + time, {between.x, between.y}, true));
                }
            }
            push(tracks, name, "move", key(step.time, {spot.x, spot.y}, step.evenly || follows));
        }
    }
    return tracks;
}
