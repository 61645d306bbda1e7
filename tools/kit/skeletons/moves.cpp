/*
 * Turns moves, written as stances at certain times, into animation clips for several views of a
 * figure. Stances are stored as one flat array of numbers, and a move lists them with rising
 * times. clips() samples the timeline thirty times a second, builds a body in space for each
 * moment, projects it to the screen of the view, and thins the samples to the keys that matter.
 * Stances have to be added before another stance or a move names them.
 */
#include "moves.h"

#include <algorithm>
#include <cmath>
#include <optional>

#include "core/text.h"
#include "skeleton_pictures.h"

using outline::fail;
using outline::Line;
using outline::Word;

namespace {

constexpr double degrees = M_PI / 180;

// A place in centimetres along the figure's own ahead and right, with up counted from the floor.
struct Point {
    double ahead = 0, right = 0, up = 0;

    friend Point operator+(Point a, Point b) { return {a.ahead + b.ahead, a.right + b.right, a.up + b.up}; }
    friend Point operator-(Point a, Point b) { return a + b * -1; }
    friend Point operator*(Point a, double k) { return {a.ahead * k, a.right * k, a.up * k}; }
};

double dot(Point a, Point b)
{
    return a.ahead * b.ahead + a.right * b.right + a.up * b.up;
}

double length(Point a)
{
    return std::sqrt(dot(a, a));
}

Point middle(Point a, Point b)
{
    return (a + b) * 0.5;
}

// Measures of his body.
constexpr double upperArm = 30, forearm = 28, palm = 11, thigh = 44, shin = 44, ankle = 14, toes = 17;
constexpr double hipWidth = 10, shoulderWidth = 22, chestHeight = 52, neckHeight = 60, headHeight = 23;
constexpr double ballRadius = 15;

// What can be said of a stance, and where its numbers stand.
struct Field {
    std::string_view name;
    // Where the field starts in Stance::values, and how few and how many numbers it takes. Feet
    // take a fourth number, the heel's angle in degrees. The last field ends at index 31, the end
    // of the array that Body copies.
    std::size_t first, least, most;
};
constexpr std::array fields{Field{"hips", 0, 3, 3}, Field{"turn", 3, 1, 1}, Field{"twist", 4, 1, 1},
    Field{"bend", 5, 1, 1}, Field{"lean", 6, 1, 1}, Field{"head", 7, 1, 1}, Field{"footL", 9, 3, 4},
    Field{"footR", 13, 3, 4}, Field{"handL", 17, 3, 3}, Field{"handR", 20, 3, 3}, Field{"elbowL", 23, 3, 3},
    Field{"elbowR", 26, 3, 3}, Field{"ball", 29, 3, 3}};

constexpr std::size_t placeOf(std::string_view name)
{
    for (const Field& field : fields)
        if (field.name == name)
            return field.first;
    throw "no such field";
}

// Numbers that change their sign when left and right are exchanged.
constexpr std::array sideways{std::size_t(1), placeOf("turn"), placeOf("twist"), placeOf("lean"),
    placeOf("footL") + 1, placeOf("footR") + 1, placeOf("handL") + 1, placeOf("handR") + 1,
    placeOf("elbowL") + 1, placeOf("elbowR") + 1, placeOf("ball") + 1};

// A way to look at him: where on the screen "ahead" points to, counter-clockwise from the right.
struct View {
    std::string_view digit;
    double angle;
};
constexpr std::array views{View{"2", 50}, View{"3", -20}, View{"5", -72}};
constexpr double floorSlope = 0.42; // how much higher on the screen stands what is farther away

constexpr double pointsPerCentimetre = 2;
constexpr double frame = 1.0 / 30;

// Where everything is at one moment, in space.
class Body {
public:
    explicit Body(const Moves::Stance& stance)
        : s(stance.values)
        , hips(point("hips"))
        , hipTurn(s[placeOf("turn")])
        , chestTurn(hipTurn + s[placeOf("twist")])
        , nod(s[placeOf("head")])
        , chest(hips + upright(chestHeight))
        , neck(hips + upright(neckHeight))
        , head(neck + upright(headHeight) * 0.5 + Point{0, 0, headHeight * 0.5})
    {
        for (std::size_t side = 0; side < 2; ++side) {
            const double out = side == 0 ? -1 : 1;
            Arm& arm = arms[side];
            // The shoulder line follows the chest's turn, and a lean to the right lowers the right
            // shoulder and raises the left: at 10 degrees by about 3.8.
            arm.shoulder = chest + turned({0, out * shoulderWidth, 0}, chestTurn)
                + Point{0, 0, -std::sin(s[placeOf("lean")] * degrees) * out * shoulderWidth};
            // An elbow at 0, 0, 0 counts as not given and then points back, outwards and down.
            const Point wish = point(side == 0 ? "elbowL" : "elbowR");
            const Point pole = length(wish) > 0 ? wish : Point{-0.6, out * 0.7, -0.7};
            arm.wrist = point(side == 0 ? "handL" : "handR");
            // The wrist may be moved here to bring it within reach, so the fingers have to be
            // worked out afterwards. They carry on in the forearm's line.
            arm.elbow = joint(arm.shoulder, arm.wrist, upperArm, forearm, pole);
            const Point along = arm.wrist - arm.elbow;
            arm.fingers = arm.wrist + along * (palm / length(along));

            Leg& leg = legs[side];
            leg.hip = hips + turned({0, out * hipWidth, 0}, hipTurn);
            const std::size_t foot = placeOf(side == 0 ? "footL" : "footR");
            leg.heel = s[foot + 3];
            // The heel goes up around the toes.
            const double raised = leg.heel * degrees;
            // Flat, the ankle is 14 above the given place. With the heel up 30 degrees it is 2.3
            // farther ahead and 20.6 up, while the toes stay where they are.
            leg.ankle = point(side == 0 ? "footL" : "footR")
                + Point{toes * (1 - std::cos(raised)), 0, ankle * std::cos(raised) + toes * std::sin(raised)};
            leg.knee = joint(leg.hip, leg.ankle, thigh, shin, {1, out * 0.25, 0.2});
        }
        ball = held(stance.ball);
    }

    struct Arm {
        Point shoulder, elbow, wrist, fingers;
    };
    struct Leg {
        Point hip, knee, ankle;
        double heel = 0;
    };

    // The order of these members matters: they are initialised in it, and chest, neck and head are
    // worked out from the numbers, the hips and the hip turn above them.
    std::array<double, 32> s;
    Point hips;
    double hipTurn, chestTurn, nod;
    Point chest, neck, head, ball;
    std::array<Arm, 2> arms;
    std::array<Leg, 2> legs;

private:
    Point point(std::string_view name) const
    {
        const std::size_t at = placeOf(name);
        return {s[at], s[at + 1], s[at + 2]};
    }

    static Point turned(Point p, double toLeft)
    {
        const double c = std::cos(toLeft * degrees), n = std::sin(toLeft * degrees);
        return {p.ahead * c + p.right * n, p.right * c - p.ahead * n, p.up};
    }

    // From the hips along the spine.
    Point upright(double far) const
    {
        // A positive bend goes forwards and a positive lean to the right, as the hips are turned.
        // With one of the two at 0 the distance is kept exactly; with both it grows slightly.
        const double bend = s[placeOf("bend")] * degrees, lean = s[placeOf("lean")] * degrees;
        return turned(
            {far * std::sin(bend), far * std::sin(lean), far * std::cos(bend) * std::cos(lean)}, hipTurn);
    }

    // The elbow or knee between two joints, on the side to which the pole points. What is out of reach is
    // pointed at.
    static Point joint(Point from, Point& to, double upper, double lower, Point pole)
    {
        Point way = to - from;
        // Staying 0.5 short of full length and 1 above the shortest keeps the triangle open, and
        // the distance above 0 for the division below. An arm of 30 and 28 spans 3 to 57.5.
        const double distance = std::clamp(length(way), std::abs(upper - lower) + 1, upper + lower - 0.5);
        way = length(way) > 0 ? way * (1 / length(way)) : Point{0, 0, -1};
        to = from + way * distance;
        // The law of cosines gives how far along the line the joint sits, and Pythagoras how far
        // beside it. A leg of 44 and 44 spanning 80 has its knee 40 along and 18.3 aside.
        const double along = (distance * distance + upper * upper - lower * lower) / (2 * distance);
        const double aside = std::sqrt(std::max(0.0, upper * upper - along * along));
        // The part of the pole that goes across the line. If the pole runs along the line nothing
        // is left, and the lower limit in the division puts the joint on the line instead of
        // dividing by 0.
        const Point out = pole - way * dot(pole, way);
        return from + way * along + out * (aside / std::max(length(out), 1e-6));
    }

    Point held(Moves::Stance::Ball where) const
    {
        const auto in = [&](std::size_t side) {
            const Arm& arm = arms[side];
            const Point along = arm.fingers - arm.wrist;
            return arm.fingers + along * (ballRadius * 0.6 / palm) + Point{ballRadius * 0.3, 0, 0};
        };
        using enum Moves::Stance::Ball;
        switch (where) {
        case left:
            return in(0);
        case right:
            return in(1);
        case both:
            return middle(in(0), in(1));
        default:
            return point("ball");
        }
    }
};

// The stances of a move, and what lies between them.
class Timeline {
public:
    Timeline(const std::vector<Moves::Key>& all, double clipLength, bool isLoop)
        : keys(all)
        , length(clipLength)
        , loops(isLoop)
    {
    }

    // The ball may change hands between two stances, and is gone on the way to one without it.
    Body at(double time, std::optional<Point>& ball) const
    {
        // Finds the first key after this moment. Before the first key and from the last one on,
        // both ends are the same key, so the span is 0 and the stance stands still.
        std::size_t next = 0;
        while (next < keys.size() && keys[next].time <= time)
            ++next;
        const std::size_t last = next == 0 ? 0 : next - 1;
        if (next == keys.size())
            next = last;
        Moves::Stance now = keys[last].stance;
        const double span = keys[next].time - keys[last].time;
        const double share = span > 0 ? (time - keys[last].time) / span : 0;
        if (span > 0)
            for (std::size_t channel = 0; channel < now.values.size(); ++channel)
                now.values[channel] = between(channel, last, next, share);
        // Both bodies have the same limbs and differ in who holds the ball, so the ball goes
        // straight from one grip to the other. On the way to or from a stance without it the ball
        // stays unset, but at the very time of a stance that has it, it is there.
        const Body body(now);
        now.ball = keys[next].stance.ball;
        using enum Moves::Stance::Ball;
        if (keys[last].stance.ball != none && (now.ball != none || share == 0))
            ball = body.ball + (Body(now).ball - body.ball) * share;
        return body;
    }

private:
    double value(std::size_t key, std::size_t channel) const { return keys[key].stance.values[channel]; }

    // Without a stop at every stance, and without going too far at the outermost ones.
    double slope(std::size_t key, std::size_t channel) const
    {
        const bool first = key == 0, final = key + 1 == keys.size();
        if ((first || final) && !loops)
            return 0;
        // In a loop the first and last key are the same stance, so the key before the first is the
        // last but one, and the key after the last is the second. The spans count on the loop
        // starting at time 0.
        const std::size_t before = first ? keys.size() - 2 : key - 1, after = final ? 1 : key + 1;
        const double here = value(key, channel);
        const double spanBefore = first ? length - keys[before].time : keys[key].time - keys[before].time,
                     spanAfter = final ? keys[after].time : keys[after].time - keys[key].time;
        const double in = (here - value(before, channel)) / spanBefore,
                     out = (value(after, channel) - here) / spanAfter;
        // A turning point, or a level stretch on either side, gets a flat slope, which keeps the
        // curve from passing the stance's value.
        if (in * out <= 0)
            return 0;
        const double mean = (value(after, channel) - value(before, channel)) / (spanBefore + spanAfter);
        // Three times the smaller neighbouring slope is a bound that keeps a cubic from
        // overshooting. With 1 before and 10 after over equal spans, the mean of 5.5 is cut to 3.
        const double most = 3 * std::min(std::abs(in), std::abs(out));
        return std::clamp(mean, -most, most);
    }

    double between(std::size_t channel, std::size_t from, std::size_t to, double t) const
    {
        const double span = keys[to].time - keys[from].time;
        const double a = value(from, channel), b = value(to, channel);
        const double rise = slope(from, channel) * span, fall = slope(to, channel) * span;
        // A cubic Hermite curve: a at t = 0 and b at t = 1, with the slopes scaled to the span.
        // With both slopes 0 it comes to a + (b - a) * t * t * (3 - 2 * t).
        return a + t * (rise + t * (3 * (b - a) - 2 * rise - fall + t * (2 * (a - b) + rise + fall)));
    }

    // Held by reference, so the keys have to outlive the timeline.
    const std::vector<Moves::Key>& keys;
    double length;
    bool loops;
};

// One property of a bone or slot over time. Keys that lie on the way between others are left out.
class Track {
public:
    void add(double time, double x, double y = 0) { all.push_back({time, x, y}); }
    void addAngle(double time, double angle)
    {
        // Full turns are added until the angle is nearest to the last one, so the bone doesn't
        // spin round: after 170, an angle of -175 becomes 185.
        if (!all.empty())
            angle += 360 * std::round((all.back().x - angle) / 360);
        add(time, angle);
    }

    Value keys(std::size_t numbers, double tolerance) const
    {
        const Value list = Value::list();
        // From each kept sample the stretch grows while the samples it skips stay within the
        // tolerance of a straight line. Samples 0, 1, 2, 3 at equal steps leave just the keys 0
        // and 3. The last sample is kept in any case.
        for (std::size_t first = 0; first < all.size();) {
            list.push(numbers == 1
                    ? Value::list({rounded(all[first].time), rounded(all[first].x)})
                    : Value::list({rounded(all[first].time), rounded(all[first].x), rounded(all[first].y)}));
            std::size_t next = first + 1;
            while (next + 1 < all.size() && isStraight(first, next + 1, tolerance))
                ++next;
            first = next;
        }
        return list;
    }

private:
    struct Key {
        double time, x, y;
    };
    static double rounded(double value) { return std::round(value * 1000) / 1000; }

    bool isStraight(std::size_t from, std::size_t to, double tolerance) const
    {
        for (std::size_t n = from + 1; n < to; ++n) {
            const double share = (all[n].time - all[from].time) / (all[to].time - all[from].time);
            if (std::abs(all[from].x + (all[to].x - all[from].x) * share - all[n].x) > tolerance
                || std::abs(all[from].y + (all[to].y - all[from].y) * share - all[n].y) > tolerance)
                return false;
        }
        return true;
    }

    std::vector<Key> all;
};

struct Spot {
    double x, y;
};

// What is seen of a body from one side, written down moment by moment.
class Picture {
public:
    explicit Picture(const View& view)
        : cosine(std::cos(view.angle * degrees))
        , sine(std::sin(view.angle * degrees))
        , angle(view.angle)
    {
    }

    void add(double time, const Body& body, const std::optional<Point>& ball)
    {
        const double middleDepth = depth(middle(body.hips, body.chest));
        for (std::size_t side = 0; side < 2; ++side) {
            const std::string letter = side == 0 ? "L" : "R";
            const Body::Arm& arm = body.arms[side];
            const Body::Leg& leg = body.legs[side];
            limb(time, "thigh" + letter, leg.hip, leg.knee, thigh);
            limb(time, "shin" + letter, leg.knee, leg.ankle, shin);
            foot(time, "foot" + letter, leg);
            limb(time, "upper-arm" + letter, arm.shoulder, arm.elbow, upperArm);
            limb(time, "forearm" + letter, arm.elbow, arm.wrist, forearm);
            limb(time, "hand" + letter, arm.wrist, arm.fingers, palm);
            const auto put = [&](const std::string& piece, Point at) {
                // An arm piece has to be more than 2 farther away than the middle to go behind, so
                // at equal depth it is drawn before the body.
                layer(time, piece + letter, depth(at) > middleDepth + 2 ? Layer::behind : Layer::before);
            };
            put("upper-arm", middle(arm.shoulder, arm.elbow));
            put("forearm", middle(arm.elbow, arm.wrist));
            put("hand", arm.fingers);
        }
        bone(time, "seat", body.hips, 0, breadth(body.hipTurn), 1);
        const Spot low = seen(body.hips), high = seen(body.neck);
        const double way = std::atan2(low.x - high.x, high.y - low.y) / degrees;
        bone(time, "torso", body.hips, way, breadth(body.chestTurn),
            std::hypot(high.x - low.x, high.y - low.y) / (neckHeight * pointsPerCentimetre));
        bone(time, "head", body.head, way - body.nod * cosine, 1, 1);
        if (ball)
            bone(time, "ball", *ball, 0, 1, 1);
        layer(time, "ball", !ball ? Layer::none : depth(*ball) > middleDepth ? Layer::behind : Layer::before);
    }

    Value bones() const
    {
        const Value result = Value::record();
        for (const auto& [name, tracks] : bodies)
            result.set(name,
                {{"rotate", tracks.rotate.keys(1, 0.8)}, {"move", tracks.move.keys(2, 0.8)},
                    {"scale", tracks.scale.keys(2, 0.015)}});
        return result;
    }

    // By piece: when it goes behind the body, and when before it.
    enum class Layer { none, behind, before };
    struct Change {
        double time;
        Layer to;
    };
    const std::map<std::string, std::vector<Change>>& layers() const { return order; }

private:
    struct Tracks {
        Track rotate, move, scale;
    };

    Spot seen(Point p) const
    {
        // Depth lifts a point by 0.42 of itself. In the view at 50 degrees, a point 10 ahead lands
        // 12.9 to the right and 6.4 up.
        return {(p.ahead * cosine + p.right * sine) * pointsPerCentimetre,
            (p.up + depth(p) * floorSlope) * pointsPerCentimetre};
    }
    double depth(Point p) const { return p.ahead * sine - p.right * cosine; } // away from us

    // How wide a chest is that is turned so much further, compared with one that looks straight ahead.
    double breadth(double turn) const
    {
        const auto wide = [](double way) {
            // The seen half width of an ellipse, 23 across the chest and 14 deep. Dividing by the
            // width for looking straight ahead makes an unturned body 1; in the 50 degree view a
            // turn of 40 gives about 1.16.
            return std::hypot(23 * std::sin(way * degrees), 14 * std::cos(way * degrees));
        };
        return wide(angle + turn) / wide(angle);
    }

    void bone(double time, const std::string& name, Point at, double turn, double x, double y)
    {
        const Spot spot = seen(at);
        Tracks& tracks = bodies[name];
        tracks.rotate.addAngle(time, turn);
        tracks.move.add(time, spot.x, spot.y);
        tracks.scale.add(time, x, y);
    }

    void limb(double time, const std::string& name, Point from, Point to, double whole)
    {
        const Spot a = seen(from), b = seen(to);
        const double length = std::hypot(b.x - a.x, b.y - a.y) / (whole * pointsPerCentimetre);
        // The angle counts from straight down, counter-clockwise. The lower limit keeps a limb
        // that points at the viewer from shrinking below a quarter of its length.
        bone(time, name, from, std::atan2(b.x - a.x, a.y - b.y) / degrees, 1, std::max(length, 0.25));
    }

    // Shoes point ahead; the heel's way up is seen from the side only.
    void foot(double time, const std::string& name, const Body::Leg& leg)
    {
        bone(time, name, leg.ankle, -leg.heel * std::abs(cosine), 1, 1);
    }

    void layer(double time, const std::string& name, Layer to)
    {
        // Just the changes are kept; the first entry is written in any case, so a piece has a
        // layer from the first moment.
        std::vector<Change>& changes = order[name];
        if (changes.empty() || changes.back().to != to)
            changes.push_back({time, to});
    }

    double cosine, sine, angle;
    std::map<std::string, Tracks> bodies;
    std::map<std::string, std::vector<Change>> order;
};

// Pieces that can be on either side of the body have a slot before it and one behind; one of them is empty.
Value slotsOf(const Picture& picture)
{
    const Value slots = Value::record();
    const auto show = [&](const std::string& name, const std::string& part, const std::string& shown) {
        for (const Picture::Layer layer : {Picture::Layer::behind, Picture::Layer::before}) {
            const Value keys = Value::list();
            for (const Picture::Change& change : picture.layers().at(name))
                keys.push(
                    Value::list({std::round(change.time * 1000) / 1000, change.to == layer ? shown : ""}));
            slots.set(
                (layer == Picture::Layer::behind ? "behind/" : "") + name + part, {{"attachment", keys}});
        }
    };
    // The side's letter is cut off for the picture: the slot upper-armL/line shows upper-arm/line.
    for (const auto& [name, changes] : picture.layers())
        if (name == "ball")
            show(name, "", name);
        else
            for (const std::string part : {"/line", "/fill"})
                show(name, part, name.substr(0, name.size() - 1) + part);
    return slots;
}

}

const Moves::Stance& Moves::find(const Word& word) const
{
    const auto found = stances.find(word.text);
    if (found == stances.end())
        fail(word.place, "there is no stance \"" + word.text + "\" above");
    return found->second;
}

// What the words say, from the first one on; a word by itself is a stance to begin with.
Moves::Stance Moves::read(const std::vector<Word>& words, std::size_t first) const
{
    Stance stance;
    for (std::size_t n = first; n < words.size(); ++n) {
        const Word& word = words[n];
        // These words replace the whole stance, so what stands before them on the line is lost.
        if (word.key.empty() || word.key == "from" || word.key == "mirror") {
            stance = find(word);
            if (word.key != "mirror")
                continue;
            // Left and right are swapped first, then the sideways numbers change sign: a handR of
            // 20, 30, 90 becomes a handL of 20, -30, 90.
            for (const auto [left, right, count] :
                {std::array{placeOf("footL"), placeOf("footR"), std::size_t(4)},
                    std::array{placeOf("handL"), placeOf("handR"), std::size_t(3)},
                    std::array{placeOf("elbowL"), placeOf("elbowR"), std::size_t(3)}})
                std::swap_ranges(&stance.values[left], &stance.values[left] + count, &stance.values[right]);
            for (const std::size_t place : sideways)
                stance.values[place] *= -1;
            if (stance.ball == Stance::Ball::left || stance.ball == Stance::Ball::right)
                stance.ball = stance.ball == Stance::Ball::left ? Stance::Ball::right : Stance::Ball::left;
            continue;
        }
        if (word.key == "event")
            continue;
        // The position in this list is cast to Stance::Ball, so the order has to match the enum's.
        constexpr std::array<std::string_view, 4> holds{"no", "L", "R", "both"};
        const auto hold = std::ranges::find(holds, word.text);
        if (word.key == "ball" && hold != holds.end()) {
            stance.ball = static_cast<Stance::Ball>(hold - holds.begin());
            continue;
        }
        const auto field = std::ranges::find(fields, word.key, &Field::name);
        if (field == fields.end())
            fail(word.place, "a stance has no \"" + word.key + '"');
        const auto count = static_cast<std::size_t>(std::ranges::count(word.text, ',') + 1);
        if (count < field->least || count > field->most)
            fail(word.place, word.key + " takes " + std::to_string(field->least) + " numbers");
        const std::vector<double> numbers = outline::numbers(word, count, "numbers");
        // Clears the field first, so a foot given with three numbers gets a heel of 0 and not the
        // one it inherited.
        std::fill_n(&stance.values[field->first], field->most, 0);
        std::ranges::copy(numbers, &stance.values[field->first]);
        if (word.key == "ball")
            stance.ball = Stance::Ball::free;
    }
    return stance;
}

void Moves::addStance(const Line& line)
{
    // The right side is worked out first, so a stance may be built from the earlier one whose name
    // it takes over.
    stances[nameIn(line)] = read(line.words, 2);
}

std::vector<Moves::Key> Moves::keysOf(const Line& move, const Value& events) const
{
    std::vector<Key> keys;
    for (const Line& row : move.children) {
        const std::optional<double> time = outline::asNumber(row.words.front().text);
        // Strictly rising times keep the spans that Timeline divides by above 0.
        if (!time || (!keys.empty() && *time <= keys.back().time))
            fail(row.place(), "expected a later time, and a stance");
        keys.push_back({*time, read(row.words, 1)});
        if (const Word* const event = findWord(row, "event"))
            events.push(Value::list({*time, event->text}));
    }
    if (keys.size() < 2)
        fail(move.place(), "a move needs two stances");
    return keys;
}

std::vector<Moves::Clip> Moves::clips(const Line& move) const
{
    const Value events = Value::list();
    const std::vector<Key> keys = keysOf(move, events);
    const double length = keys.back().time;
    // A move loops when the numbers of its first and last stance are equal; how the ball is held
    // isn't compared.
    const Timeline timeline(keys, length, keys.front().stance.values == keys.back().stance.values);
    const Word* const only = findWord(move, "view");

    std::vector<Clip> clips;
    for (const View& view : views) {
        if (only && only->text != view.digit)
            continue;
        Picture picture(view);
        // The small amount taken off stops a rounding error from adding a sample at the same time
        // as the last. A length of 0.41 gives 13 steps, the last one cut from 0.433 to 0.41.
        const int steps = static_cast<int>(std::ceil(length / frame - 1e-6));
        for (int step = 0; step <= steps; ++step) {
            const double time = std::min(length, step * frame);
            std::optional<Point> ball;
            const Body body = timeline.at(time, ball);
            picture.add(time, body, ball);
        }
        const Value data{{"length", length}, {"bones", picture.bones()}, {"slots", slotsOf(picture)}};
        if (!events.empty())
            data.set("events", events);
        // The digit is added to the name when the move doesn't choose a view. A chosen view that
        // isn't in the table yields no clips.
        clips.push_back(
            {nameIn(move) + (only ? "" : std::string(view.digit)), std::string(view.digit), data});
    }
    return clips;
}
