// Whole players: limbs on bones, dressed in a club's kit. A pose gives each bone its direction.
#include <algorithm>
#include <array>
#include <cmath>
#include <functional>
#include <map>
#include <stdexcept>

#include "person.h"

using colours::black;
using colours::darker;
using colours::lighter;
using colours::mix;
using colours::white;

namespace {

// Lengths in a figure 400 points tall, whose feet stand at 0, 0.
constexpr double hipHeight = 186, torsoLength = 116, upperArm = 60, forearm = 54, thigh = 88, shin = 88;
// The two widths count from the middle to one side, so the shoulder joints lie 102 apart and the
// hip joints 40.
constexpr double shoulderWidth = 51, hipWidth = 20, headSize = 0.86;
// Only figurePart narrows by this; the joints of whole figures stay as they are.
constexpr double slender = 0.86; // how broad a woman is beside a man

const Colour rimLight = colours::fromHex("#9fd0ff");

// Directions in degrees: 0 hangs down, 90 points to the right, -90 to the left, 180 up.
struct Pose {
    double lean = 0;                     // of the torso
    // Both angles are measured from straight down, so the forearm's does not count from the upper
    // arm. In hold the right arm, 34 and -34, has its elbow about 34 to the right of the shoulder
    // and its wrist only about 3.
    std::array<double, 2> left{-14, -6}; // upper arm and forearm on the picture's left
    std::array<double, 2> right{14, 6};
    std::array<double, 2> leftLeg{-8, -4}; // thigh and shin
    std::array<double, 2> rightLeg{8, 4};
    // Moves the hips alone; the feet follow from the angles of the legs, and nothing holds them to
    // the ground. In defend, legs of 46 and 2 degrees reach about 149 down from hips at 152, so a
    // new pose needs a lift that fits its legs.
    double lift = 0; // of the hips: below 0 he crouches, above he jumps
    enum class Ball { none, right, floor } ball = Ball::none;
    bool openHands = false; // who carries no ball makes fists unless he reaches for one
};

using Ball = Pose::Ball;
// What a pose leaves out keeps the value it has in Pose, so stand is all defaults. The fields must
// come in the order in which Pose declares them. std::less<> lets drawFigure look up a string_view
// without making a string.
const std::map<std::string, Pose, std::less<>> poses{
    {"stand", {}},
    {"hold",
        {.left = {-16, 6},
            .right = {34, -34},
            .leftLeg = {-9, -4},
            .rightLeg = {10, 6},
            .ball = Ball::right}},
    {"cross", {.left = {-6, 98}, .right = {6, -84}, .leftLeg = {-12, -5}, .rightLeg = {12, 5}}},
    {"dribble",
        {.lean = 9,
            .left = {-48, 38},
            .right = {32, 12},
            .leftLeg = {-42, 6},
            .rightLeg = {40, -8},
            .lift = -30,
            .ball = Ball::floor}},
    {"shoot",
        {.lean = 2,
            .left = {-158, 160},
            .right = {146, 182},
            .leftLeg = {-14, 4},
            .rightLeg = {10, -8},
            .lift = 26,
            .ball = Ball::right}},
    {"dunk",
        {.lean = 12,
            .left = {-70, -128},
            .right = {150, 168},
            .leftLeg = {-64, 22},
            .rightLeg = {24, -52},
            .lift = 52,
            .ball = Ball::right}},
    {"layup",
        {.lean = 8,
            .left = {-46, 30},
            .right = {158, 174},
            .leftLeg = {-16, -30},
            .rightLeg = {60, -16},
            .lift = 40,
            .ball = Ball::right}},
    {"defend",
        {.left = {-66, -118},
            .right = {66, 118},
            .leftLeg = {-46, 2},
            .rightLeg = {46, -2},
            .lift = -34,
            .openHands = true}},
    {"block",
        {.lean = -6,
            .left = {-150, -172},
            .right = {156, 172},
            .leftLeg = {-12, 4},
            .rightLeg = {20, -34},
            .lift = 44,
            .openHands = true}},
    {"steal",
        {.lean = 16,
            .left = {-60, -30},
            .right = {62, 92},
            .leftLeg = {-52, 4},
            .rightLeg = {50, -14},
            .lift = -40,
            .openHands = true}},
    {"pass",
        {.lean = 6,
            .left = {-52, -16},
            .right = {56, 92},
            .leftLeg = {-24, -10},
            .rightLeg = {28, -4},
            .lift = -10,
            .ball = Ball::right}},
    {"run",
        {.lean = 14,
            .left = {-52, 26},
            .right = {48, 118},
            .leftLeg = {-26, -74},
            .rightLeg = {52, -6},
            .lift = 2}},
    {"cheer",
        {.left = {-140, -176}, .right = {140, 176}, .leftLeg = {-12, -4}, .rightLeg = {12, 4}, .lift = 4}},
    {"point", {.left = {-20, 10}, .right = {128, 148}, .leftLeg = {-12, -5}, .rightLeg = {12, 5}}},
};

struct Point {
    double x, y;
};

// y grows downward, hence the cosine for y: a bone 60 long at 90 degrees ends 60 to the right at
// the same height.
Point along(Point from, double angle, double length)
{
    return {from.x + std::sin(angle * M_PI / 180) * length, from.y + std::cos(angle * M_PI / 180) * length};
}

Look cloth(const Colour& colour)
{
    return {.fill = {{0, lighter(colour, 0.12)}, {1, darker(colour, 0.14)}},
        .line = style::ink(colour),
        .lineWidth = 2,
        .inside = {{darker(colour, 0.42).alpha(0.6), -7, -2, 9}, {lighter(colour, 0.5).alpha(0.5), 3, 2, 5},
            {rimLight.alpha(0.5), -1.6, 0, 1.6}}};
}

// The same light for cloth of several colours, painted over all of them.
const std::vector<Edge> clothLight{
    {black.alpha(0.3), -7, -2, 9}, {white.alpha(0.22), 3, 2, 5}, {rimLight.alpha(0.5), -1.6, 0, 1.6}};

Look flesh(const Colour& colour)
{
    return {.fill = {{0, lighter(colour, 0.06)}, {1, darker(colour, 0.06)}},
        .line = mix(darker(colour, 0.62), colours::fromHex("#120d24"), 0.4),
        .lineWidth = 2,
        .inside = {{darker(colour, 0.34).alpha(0.75), -6, -1, 7}, {lighter(colour, 0.4).alpha(0.55), 3, 1, 4},
            {rimLight.alpha(0.55), -1.6, 0, 1.6}}};
}

// Just the outline of a shape, or all but that.
Look layerOf(Look look, bool outline)
{
    // The outline layer fills the shape with the colour of its line as well, so it is a dark
    // silhouette a little larger than the shape; the other layer then covers all but its border.
    if (outline)
        return {.fill = gradient(look.line), .line = look.line, .lineWidth = look.lineWidth};
    look.lineWidth = 0;
    return look;
}

// Shapes that belong together get one outline around all of them, and no seams at the joints.
class Group {
public:
    explicit Group(Canvas& c)
        : canvas(c)
    {
    }

    // What is added first lies lowest. The shape is only kept here and runs in paint, twice for
    // each part, so whatever it refers to has to live until then.
    void add(Point at, double angle, double mirror, const std::function<void()>& shape, const Look& look)
    {
        parts.push_back({at, angle, mirror, shape, look});
    }

    void paint() const
    {
        // All silhouettes come before all fills. Where a forearm meets an upper arm the fill of
        // one covers the outline of the other, and only the line around the whole arm is left.
        for (const bool outline : {true, false})
            for (const Part& part : parts) {
                const Canvas::Keep state = canvas.keep();
                // A bone's angle grows against the clock and the canvas turns with it, hence the
                // minus. The mirror comes last and so flips only the shape in its own frame;
                // before the turn it would flip the direction of the bone too.
                canvas.move(part.at.x, part.at.y);
                canvas.turn(-part.angle);
                canvas.scale(part.mirror, 1);
                part.shape();
                canvas.paint(layerOf(part.look, outline));
            }
    }

private:
    struct Part {
        Point at;
        double angle, mirror;
        std::function<void()> shape;
        Look look;
    };
    Canvas& canvas;
    std::vector<Part> parts;
};

// A muscle along a bone: half widths at its start, at its thickest (after a third of the length) and at its
// end. It swells more on its outer side.
struct Muscle {
    double start, thick, end;
};

void muscle(Canvas& canvas, double length, const Muscle& m)
{
    cairo_t* pen = canvas.pen();
    const double outer = m.thick * 1.12, inner = m.thick * 0.9;
    cairo_move_to(pen, -m.start, -2);
    cairo_curve_to(pen, -outer * 1.1, length * 0.16, -outer * 1.02, length * 0.45, -m.end, length);
    // Round ends that run past the bone at both joints, so that a bent elbow or knee shows no gap.
    // The handles go 1.2 half widths out and the curve three quarters of that: a forearm of 54
    // reaches about 59.
    cairo_curve_to(pen, -m.end, length + m.end * 1.2, m.end, length + m.end * 1.2, m.end, length);
    cairo_curve_to(pen, inner, length * 0.55, inner * 1.1, length * 0.2, m.start, -2);
    cairo_curve_to(pen, m.start, -m.start * 1.2, -m.start, -m.start * 1.2, -m.start, -2);
    cairo_close_path(pen);
}

void hand(Canvas& canvas, bool fist)
{
    if (fist)
        canvas.path("M-8-4C-12 4-12 14-8 18-3 21 6 21 10 17 13 12 12 2 8-4Z");
    else
        canvas.path("M-7-4C-11 4-11 12-9 18L-8 27Q-6 31-4 27L-3.6 20-2.4 31Q0 34 2 31L2 20 4.4 29Q7 32 8.4 "
                    "28L7.6 17 14 11Q17 6 12 5.5L8 8 7-4Z");
}

void upperArmShape(Canvas& canvas, const Person& p)
{
    // Bulk widens the shoulder and the muscle but not the elbow, which has to fit the 9 at which
    // the forearm starts.
    muscle(canvas, upperArm, {14 + p.bulk, 13.6 + p.bulk, 9});
}

void forearmShape(Canvas& canvas)
{
    muscle(canvas, forearm, {9, 10.8, 6});
}

// Where the muscles of the upper arm meet.
void armLines(Canvas& canvas, const Person& p)
{
    canvas.path("M-13 20C-6 24 2 22 6 14M3 30C6 38 5 46 2 52").stroke(darker(p.skin, 0.4).alpha(0.5), 1.6);
}

void arm(Canvas& canvas, const Person& p, Point shoulder, const std::array<double, 2>& bones, double side,
    bool fist)
{
    const Point elbow = along(shoulder, bones[0], upperArm);
    const Look skin = flesh(p.skin);
    Group group(canvas);
    // From the hand up, so that each part lies over the end of the one below it. The mirror of
    // -side turns the outer side of the shapes away from the body: the left arm, side -1, is drawn
    // as it is and the right one flipped.
    group.add(
        along(elbow, bones[1], forearm + 3), bones[1], -side, [&] { hand(canvas, fist); }, skin);
    group.add(
        elbow, bones[1], -side, [&] { forearmShape(canvas); }, skin);
    group.add(
        shoulder, bones[0], -side, [&] { upperArmShape(canvas, p); }, skin);
    group.paint();
    const Canvas::Keep state = canvas.keep();
    canvas.move(shoulder.x, shoulder.y);
    canvas.turn(-bones[0]);
    canvas.scale(-side, 1);
    armLines(canvas, p);
    if (!fist)
        return;
    // From the upper arm's frame to the forearm's. The frame may be mirrored, so the turn is
    // multiplied by side: for 34 and -34 on the right, -68 in the flipped frame acts as 68 and
    // brings the turn from -34 to 34, which is that of a bone at -34.
    canvas.move(0, upperArm);
    canvas.turn(side * (bones[1] - bones[0]));
    canvas.path("M-5 67V73M0 68V75M5 67V73").stroke(darker(p.skin, 0.5).alpha(0.6), 1.5);
}

void shoe(Canvas& canvas, const Person& p, Point ankle, double side, double tilt)
{
    const Canvas::Keep state = canvas.keep();
    canvas.move(ankle.x, ankle.y);
    // The toes point right and the mirror sends them outward. Since the turn comes inside the
    // mirror, a tilt above 0 lowers the toes on both feet.
    canvas.scale(side, 1);
    canvas.turn(tilt);
    const Colour colour = colours::lightness(p.second) > 0.4 ? p.second : p.main;
    canvas.path("M-14 18H35Q38 25 33 27.5H-12Q-16 26-14 18Z").paint(cloth(white));
    canvas.path("M-12-14H11C12 0 19 5 28 8 35 10 37 15 35 20H-14C-17 8-12-2-12-14Z").paint(cloth(colour));
    canvas.path("M-13 17C0 7 12 16 30 13L33 18Z").fill(p.main);
    canvas.path("M9-6L15-9M11 0L18-3M15 5L22 2").stroke(white, 2.4);
}

void thighShape(Canvas& canvas)
{
    muscle(canvas, thigh, {17, 19, 12});
}

void shinShape(Canvas& canvas)
{
    muscle(canvas, shin, {11.5, 14, 7});
}

void sockShape(Canvas& canvas)
{
    canvas.path("M-10.4 0C-5 2 5 2 10.4 0L8.6 36H-8.6Z");
}

void leg(Canvas& canvas, const Person& p, Point hip, const std::array<double, 2>& bones, double side)
{
    const Point knee = along(hip, bones[0], thigh), ankle = along(knee, bones[1], shin);
    const Look skin = flesh(p.skin);
    Group group(canvas);
    group.add(
        knee, bones[1], -side, [&] { shinShape(canvas); }, skin);
    group.add(
        hip, bones[0], -side, [&] { thighShape(canvas); }, skin);
    group.paint();
    // A group of its own, so that the sock has its own line across the leg. It runs from about 55
    // to 91 along the shin, past the ankle at 88, where the shoe covers its end.
    Group sock(canvas);
    sock.add(
        along(knee, bones[1], shin * 0.62), bones[1], 1, [&] { sockShape(canvas); }, cloth(white));
    sock.paint();
    shoe(canvas, p, ankle, side, std::clamp(-bones[1] * side * 0.8, -40.0, 40.0));
}

void trouserShape(Canvas& canvas)
{
    canvas.path("M-20-6C-23 18-25 42-27 64-14 71 14 71 25 64 24 42 21 18 19-6Z");
}

// Along a hem that lies so low.
void fur(Canvas& canvas, double low)
{
    constexpr double tuft = 9;
    // Eleven circles as far apart as their radius, so that each overlaps the next. The row is 108
    // wide, broader than the garments, and relies on the clip that the caller has set.
    for (double x = -45; x <= 45; x += tuft)
        canvas.circle(x, low, tuft).fill(white);
}

void trouserTrim(Canvas& canvas, const Person& p)
{
    trouserShape(canvas);
    canvas.clip();
    canvas.path("M-28 56C-14 63 14 63 26 56V72H-28Z").fill(p.second);
    canvas.path("M-30 6L-15 6-16 70-30 70Z").fill(p.second);
    if (p.fur)
        fur(canvas, 60);
}

void seatShape(Canvas& canvas)
{
    canvas.path("M-36-14H36C40 4 36 18 24 24 10 32-10 32-24 24-36 18-40 4-36-14Z");
}

// It lies on both legs of the shorts and fades into them, so that no border shows.
Look seatLook(const Colour& colour)
{
    Look look = cloth(colour);
    // Opaque to a little over half, then fading to clear at the lower edge. The lights along the
    // edge have to go, as they would draw the very border that fades.
    look.fill = {{0, lighter(colour, 0.1)}, {0.55, lighter(colour, 0.04)}, {1, colour.alpha(0)}};
    look.inside.clear();
    return look;
}

// One leg of a figure's shorts from the hip at 0, 0 down to the knee, the outer side to the right. Mirrored,
// it is drawn the other way round, so that both legs join to one shape.
void shortsLeg(Canvas& canvas, bool mirrored)
{
    // Flipping a shape turns its direction round, and by cairo's default rule two overlapping
    // shapes of opposite direction cancel out and leave a hole. The reversed text makes up for the
    // flip, so legs and seat all run the same way.
    canvas.path(mirrored ? "M14-15L-20-15C-22 20-23 50-23 74-8 80 16 80 32 73 30 44 24 10 14-15Z"
                         : "M14-15C24 10 30 44 32 73 16 80-8 80-23 74-23 50-22 20-20-15Z");
}

// The legs hang loose, wider below; the seat joins them.
void shorts(Canvas& canvas, const Person& p, Point hips, const Pose& pose)
{
    // The legs of the shorts have their outer side at positive x, unlike the limbs, so they are
    // scaled by side and not by -side. They turn with the thigh alone; the shin has no part in it.
    const auto onLeg = [&](double side, const std::function<void()>& draw) {
        const Canvas::Keep state = canvas.keep();
        canvas.move(hips.x + side * hipWidth, hips.y);
        canvas.turn(-(side < 0 ? pose.leftLeg[0] : pose.rightLeg[0]));
        canvas.scale(side, 1);
        draw();
    };
    // Adds both legs and the seat to one path and paints nothing. It is called anew for the fill,
    // for the clip and for the light at the end.
    const auto whole = [&] {
        for (const double side : {-1.0, 1.0})
            onLeg(side, [&] { shortsLeg(canvas, side < 0); });
        const Canvas::Keep state = canvas.keep();
        canvas.move(hips.x, hips.y);
        canvas.path("M-34-15H34C37 0 35 14 27 22 14 30-14 30-27 22-35 14-37 0-34-15Z");
    };
    Look fabric = cloth(p.main);
    fabric.inside.clear();
    whole();
    canvas.paint(fabric);
    const Canvas::Keep state = canvas.keep();
    whole();
    canvas.clip();
    for (const double side : {-1.0, 1.0})
        onLeg(side, [&] {
            shortsLeg(canvas, side < 0);
            canvas.clip();
            canvas.path("M16-20L35-20 40 80 18 80C20 50 18 10 7-20Z").fill(p.second);
            canvas.path("M-30 65C-14 71 14 71 36 63V84H-30Z").fill(p.second);
            // The cloth turns away from us on the inner side, and falls in folds from the hip.
            canvas.box(-30, 14, 70, 70)
                .fill({{0, darker(p.main, 0.5).alpha(0.5)}, {1, darker(p.main, 0.5).alpha(0)}}, -24, 0, 0, 0);
            canvas.path("M-8 8C-3 26-5 44-11 60M6 22C9 36 8 48 5 58")
                .stroke(darker(p.main, 0.45).alpha(0.4), 2.2);
        });
    {
        const Canvas::Keep place = canvas.keep();
        canvas.move(hips.x, hips.y);
        canvas.path("M0 12C-1 18-1 24 0 30").stroke(darker(p.main, 0.5).alpha(0.6), 2);
    }
    // The light comes last, over stripes and hems as well; that is why fabric went without its
    // own.
    whole();
    canvas.paint({.inside = clothLight});
}

// The torso reaches from the hips at 0 up to the neck.
constexpr double torsoTop = -torsoLength;

double torsoWidth(const Person& p)
{
    // Half the breadth, used to both sides of the middle: a bulk of 3 gives 57.
    return shoulderWidth + p.bulk * 2;
}

void shoulders(Canvas& canvas, const Person& p)
{
    const double wide = torsoWidth(p), top = torsoTop;
    cairo_t* pen = canvas.pen();
    canvas.box(-13, top - 34, 26, 44, 8).paint(flesh(darker(p.skin, 0.16)));
    cairo_move_to(pen, -13, top - 16);
    cairo_curve_to(pen, -22, top - 7, -wide, top - 8, -wide - 4, top + 10);
    cairo_line_to(pen, -wide + 6, top + 40);
    cairo_line_to(pen, wide - 6, top + 40);
    cairo_line_to(pen, wide + 4, top + 10);
    cairo_curve_to(pen, wide, top - 8, 22, top - 7, 13, top - 16);
    cairo_close_path(pen);
    canvas.paint(flesh(p.skin));
}

void vest(Canvas& canvas, const Person& p, bool back)
{
    const double wide = torsoWidth(p), top = torsoTop;
    cairo_t* pen = canvas.pen();
    // One outline for fill, clip and light. Seen from behind the neckline is shallower, its
    // handles 2 below the top of the torso and not 16.
    const auto cut = [&] {
        cairo_move_to(pen, -15, top - 9);
        cairo_curve_to(pen, -13, top + (back ? 2 : 16), 13, top + (back ? 2 : 16), 15, top - 9);
        cairo_line_to(pen, wide - 10, top - 3);
        cairo_curve_to(pen, wide - 15, top + 16, wide - 10, top + 30, wide - 3, top + 36);
        cairo_curve_to(pen, wide - 7, top + 66, 31, -34, 34, 2);
        cairo_curve_to(pen, 12, 8, -12, 8, -34, 2);
        cairo_curve_to(pen, -31, -34, -wide + 7, top + 66, -wide + 3, top + 36);
        cairo_curve_to(pen, -wide + 10, top + 30, -wide + 15, top + 16, -wide + 10, top - 3);
        cairo_close_path(pen);
    };
    Look fabric = cloth(p.main);
    fabric.inside.clear();
    cut();
    canvas.paint(fabric);
    const Canvas::Keep state = canvas.keep();
    cut();
    canvas.clip();
    // The line is 7 wide along the edge of the cloth and the clip takes its outer half, so a
    // border of about 3.5 remains. The armholes below work the same way.
    cairo_move_to(pen, -15, top - 10);
    cairo_curve_to(pen, -13, top + (back ? 2 : 16), 13, top + (back ? 2 : 16), 15, top - 10);
    canvas.stroke(p.second, 7, false);
    for (const double side : {-1.0, 1.0}) {
        cairo_move_to(pen, side * (wide - 10), top - 5);
        cairo_curve_to(
            pen, side * (wide - 15), top + 16, side * (wide - 10), top + 30, side * (wide - 2), top + 37);
        canvas.stroke(p.second, 7, false);
        canvas.polygon({side * 50, top + 36, side * 35, 10, side * 25, 10, side * 37, top + 50})
            .fill(p.second);
    }
    canvas.path("M-30-8C-18-14-10-22-4-32M28-6C20-14 14-18 6-20")
        .stroke(darker(p.main, 0.45).alpha(0.35), 2.4);
    cut();
    canvas.paint({.inside = clothLight});
    // After the light, so that the number is not shaded with the cloth.
    canvas.text(p.number, 0, top + 62, {.size = 40})
        .paint({.fill = gradient(numberColour(p)), .line = style::ink(p.main).alpha(0.7), .lineWidth = 1.8});
}

void torso(Canvas& canvas, const Person& p, bool back)
{
    shoulders(canvas, p);
    vest(canvas, p, back);
}

void ball(Canvas& canvas, Point at, double radius)
{
    const Canvas::Keep state = canvas.keep();
    canvas.move(at.x, at.y);
    canvas.scale(radius / 41, radius / 41);
    const Colour leather = style::colour("leather");
    Look look = style::solid(leather, 1.8);
    canvas.circle(0, 0, 41).paint(look);
    canvas.turn(24);
    canvas.path("M0-41V41M-41 0H41M-30-29C-10-12-10 12-30 29M30-29C10-12 10 12 30 29")
        .stroke(darker(leather, 0.62), 3.4);
}

// Paints from the back to the front: raised arms, legs, shorts, torso, head, lowered arms. The
// ball goes before the right arm, so that the hand lies on it.
void drawPosed(Canvas& canvas, const Person& p, const Pose& pose, bool back)
{
    const Point hips{0, -hipHeight - pose.lift};
    const Point neck = along(hips, 180 - pose.lean, torsoLength);
    const double lean = pose.lean * M_PI / 180;
    const auto shoulder = [&](double side) {
        // The shoulders turn with the torso: when he leans right by 9 degrees, the right one sinks
        // by about 8 and the left one rises by as much.
        return Point{neck.x + side * shoulderWidth * std::cos(lean),
            neck.y + 12 + side * shoulderWidth * std::sin(lean)};
    };
    const Point wristRight = along(along(shoulder(1), pose.right[0], upperArm), pose.right[1], forearm + 16);
    // An upper arm more than 100 degrees from hanging goes behind the head and body. In dunk that
    // is the right one at 150, not the left one at -70.
    const bool raisedLeft = std::abs(pose.left[0]) > 100, raisedRight = std::abs(pose.right[0]) > 100;
    const bool fists = pose.ball == Ball::none && !pose.openHands;
    constexpr double ballSize = 27;

    if (pose.ball == Ball::right && raisedRight)
        ball(canvas, {wristRight.x - 4, wristRight.y - 18}, ballSize);
    if (raisedLeft)
        arm(canvas, p, shoulder(-1), pose.left, -1, fists);
    if (raisedRight)
        arm(canvas, p, shoulder(1), pose.right, 1, fists);
    leg(canvas, p, {hips.x - hipWidth, hips.y}, pose.leftLeg, -1);
    leg(canvas, p, {hips.x + hipWidth, hips.y}, pose.rightLeg, 1);
    shorts(canvas, p, hips, pose);
    {
        const Canvas::Keep state = canvas.keep();
        canvas.move(hips.x, hips.y);
        canvas.turn(pose.lean);
        torso(canvas, p, back);
    }
    {
        const Canvas::Keep state = canvas.keep();
        // The head leans less than the body: with a lean of 9 it is turned by 3.6 and set about 7
        // to the right of the neck.
        canvas.move(neck.x + std::sin(lean) * 44, neck.y - 56);
        canvas.turn(pose.lean * 0.4);
        canvas.scale(headSize, headSize);
        back ? drawHeadFromBehind(canvas, p) : drawWholeHead(canvas, p);
    }
    // The ball's place depends on the forearm: one that points left, as in hold, has it 8 lower
    // and 2 to the left, one that points right, as in pass, 10 to the right.
    if (pose.ball == Ball::right && !raisedRight)
        ball(canvas,
            {wristRight.x - (pose.right[1] < 0 ? 2 : -10), wristRight.y + (pose.right[1] < 0 ? 8 : 0)},
            ballSize);
    // In dribble this leaves the ball's lower edge about 58 above the ground, so it is on its way
    // and not lying there.
    if (pose.ball == Ball::floor)
        ball(canvas, {wristRight.x + 14, wristRight.y + 46}, ballSize);
    if (!raisedLeft)
        arm(canvas, p, shoulder(-1), pose.left, -1, fists);
    if (!raisedRight)
        arm(canvas, p, shoulder(1), pose.right, 1, fists);
}

// --- parts for skeletons, which are seen from three sides: 2 away to the right, 3 to the right, 5 towards us

struct Side {
    double across, ahead; // how much of his breadth is seen, and how far to the right lies what is before him
    bool back;
};

Side sideOf(std::string_view view)
{
    // across and ahead are the sizes of sine and cosine of one angle: about 0.77 and 0.64 for view
    // 2, 0.34 and 0.94 for 3. Every other text is treated as 5, with 0.95 and 0.31.
    const double angle = (view == "2" ? 50 : view == "3" ? -20 : -72) * M_PI / 180;
    return {std::abs(std::sin(angle)), std::cos(angle), view == "2"};
}

// Half the breadth and depth of a chest, from the hips up.
struct Girth {
    double height, breadth, depth;
};
constexpr Girth hipsGirth{0, 34, 25}, waistGirth{36, 31, 22}, chestGirth{74, 41, 27}, strapGirth{108, 25, 14};

double halfWidth(const Girth& girth, const Side& side)
{
    // Half the outline of an ellipse turned by the view's angle. The chest, 41 by 27, measures
    // about 40 from the middle to the edge in view 5 and 29 in view 3.
    return std::hypot(girth.breadth * side.across, girth.depth * side.ahead);
}

void turnedShoulders(Canvas& canvas, const Person& p, const Side& side)
{
    const double wide = halfWidth(chestGirth, side) + 3;
    canvas.box(-11 + side.ahead * 3, -140, 22, 44, 8).paint(flesh(darker(p.skin, 0.16)));
    cairo_t* pen = canvas.pen();
    cairo_move_to(pen, -12, -124);
    cairo_curve_to(pen, -20, -114, -wide, -116, -wide - 1, -98);
    cairo_line_to(pen, -wide + 6, -66);
    cairo_line_to(pen, wide - 6, -66);
    cairo_line_to(pen, wide + 1, -98);
    cairo_curve_to(pen, wide, -116, 20, -114, 12, -124);
    cairo_close_path(pen);
    canvas.paint(flesh(p.skin));
}

void turnedVest(Canvas& canvas, const Person& p, const Side& side)
{
    cairo_t* pen = canvas.pen();
    const double hips = halfWidth(hipsGirth, side), waist = halfWidth(waistGirth, side),
                 chest = halfWidth(chestGirth, side), strap = halfWidth(strapGirth, side);
    // front shifts the neckline, to the right from before and to the left from behind; bow pushes
    // the chest forward and the hem back. The lower limit for neck matters in view 3, where 14
    // would shrink to about 4.8.
    const double front = side.ahead * (side.back ? -8 : 8), bow = side.ahead * 4;
    const double neck = std::max(9.0, 14 * side.across), scoop = side.back ? 6 : 18;
    const auto cut = [&] {
        cairo_move_to(pen, -hips - bow, 4);
        cairo_curve_to(pen, -hips, -20, -waist, -26, -waist, -36);
        cairo_curve_to(pen, -waist, -52, -chest, -60, -chest + 1, -78);
        cairo_curve_to(pen, -chest + 8, -86, -strap - 3, -96, -strap, -114);
        cairo_line_to(pen, front * 0.5 - neck, -116);
        cairo_curve_to(pen, front - neck * 0.7, -116 + scoop, front + neck * 0.7, -116 + scoop,
            front * 0.5 + neck, -116);
        cairo_line_to(pen, strap, -114);
        cairo_curve_to(pen, strap + 3, -96, chest - 8, -86, chest + bow - 1, -78);
        cairo_curve_to(pen, chest + bow, -60, waist + 1, -52, waist, -36);
        cairo_curve_to(pen, waist, -26, hips, -20, hips - bow, 4);
        cairo_curve_to(pen, hips * 0.4, 9, -hips * 0.4, 9, -hips - bow, 4);
        cairo_close_path(pen);
    };
    cut();
    canvas.paint(cloth(p.main));
    const Canvas::Keep state = canvas.keep();
    cut();
    canvas.clip();
    // The stripe down his right side, which is the one that we see; of the other one only its border.
    const double flank = side.back ? 1 : -1;
    // where is a share of half his breadth; 34, 31 and 41 are the breadths of hips, waist and
    // chest in the girths above, so the stripe follows the body. width is added on both sides.
    const auto stripe = [&](double where, double width) {
        canvas.polygon({where * 34 - width, 10, where * 31 - width, -36, where * 41 - width, -84,
            where * 41 + width, -84, where * 31 + width, -36, where * 34 + width, 10});
        canvas.fill(p.second.alpha(0.95));
    };
    stripe(flank * side.across, 4 + 5 * side.ahead);
    // Not so in views 2 and 3. At 1.02 the stripe straddles the edge and the clip leaves just its
    // inner part.
    if (side.across > 0.8)
        stripe(-flank * 1.02, 4);
    cairo_move_to(pen, front * 0.5 - neck, -118);
    cairo_curve_to(
        pen, front - neck * 0.7, -116 + scoop, front + neck * 0.7, -116 + scoop, front * 0.5 + neck, -118);
    canvas.stroke(p.fur ? white : p.second, p.fur ? 18 : 8, false);
    if (p.fur)
        fur(canvas, 3);
    if (p.number.empty()) { // a band across the chest, which can be mirrored
        canvas.box(-60, -70, 120, 15).fill(p.second);
        canvas.box(-60, -51, 120, 5).fill(p.second.alpha(0.9));
        return;
    }
    // The number moves with the chest as it turns and is squeezed like it, to 0.95 in view 5, but
    // to no less than 0.4, which is what view 3 gets.
    canvas.move((side.back ? -1 : 1) * side.ahead * 24, -56);
    canvas.scale(std::max(0.4, side.across), 1);
    canvas.text(p.number, 0, 0, {.size = 46})
        .paint({.fill = gradient(numberColour(p)), .line = style::ink(p.main).alpha(0.7), .lineWidth = 1.8});
}

// From before and behind: the toes point to us, or are hidden.
void turnedShoe(Canvas& canvas, const Person& p, bool back)
{
    const Colour colour = colours::lightness(p.second) > 0.4 ? p.second : p.main;
    if (back) {
        canvas.path("M-13 14H15L18 25Q2 30-14 25Z").paint(cloth(white));
        canvas.path("M-11-14H11C11 0 16 8 17 19H-14C-15 6-11 0-11-14Z").paint(cloth(colour));
        canvas.path("M-4-12H4L5 17H-5Z").fill(p.main);
        return;
    }
    canvas.path("M-15 20C-18 34-10 39 3 39 16 39 21 32 17 20Z").paint(cloth(white));
    canvas.path("M-11-14H11C11 2 17 12 18 22 17 33 10 34 3 34-7 34-15 32-15 21-15 10-11 0-11-14Z")
        .paint(cloth(colour));
    canvas.path("M-8 2H10M-9 8H12M-9 14H14").stroke(white, 2.6);
}

void turnedHead(Canvas& canvas, const Person& p, std::string_view view)
{
    canvas.scale(headSize, headSize);
    if (view == "1")
        drawHeadFromBehind(canvas, p);
    else if (view == "2")
        drawHeadFromBehindLeft(canvas, p);
    else if (view == "3")
        drawHeadFromSide(canvas, p);
    else
        drawWholeHead(canvas, p);
}

// One limb or garment by itself. The joint that it turns about lies at "joint" in the picture.
struct Part {
    std::string_view name;
    std::function<void(Canvas&)> shape; // none: it is drawn by `whole`
    Look look;
    std::function<void(Canvas&)> whole = {}; // on top of the shape, or instead of it
};

// The functions keep a reference to p, so the person has to outlive the list. view and side are
// copied into them.
std::vector<Part> partsOf(const Person& p, const std::string& view)
{
    const Look skin = flesh(p.skin), fabric = cloth(p.main);
    const Side side = sideOf(view);
    return {
        {"upper-arm", [&p](Canvas& c) { upperArmShape(c, p); }, skin, [&p](Canvas& c) { armLines(c, p); }},
        {"forearm", forearmShape, skin},
        {"hand", [](Canvas& c) { hand(c, false); }, skin},
        {"thigh", thighShape, skin},
        {"shin", shinShape, skin},
        {"sock", sockShape, cloth(white)},
        {"shoe", {}, {},
            [&p, view](Canvas& c) {
                view == "3" ? shoe(c, p, {0, 0}, 1, 0) : turnedShoe(c, p, view == "2");
            }},
        {"trouser", trouserShape, fabric, [&p](Canvas& c) { trouserTrim(c, p); }},
        {"seat", seatShape, seatLook(p.main)},
        {"shoulders", {}, {}, [&p, side](Canvas& c) { turnedShoulders(c, p, side); }},
        {"vest", {}, {}, [&p, side](Canvas& c) { turnedVest(c, p, side); }},
        {"head", {}, {}, [&p, view](Canvas& c) { turnedHead(c, p, view); }},
        {"ball", {}, {},
            [](Canvas& c) {
                ball(c, {0, 0}, 27);
            }},
    };
}

// With "only": "line" just what lies around the shape: drawn below all limbs, it leaves no seams at the
// joints.
void figurePart(Canvas& canvas, const Wish& wish)
{
    Person p = person(wish);
    p.turn = 1;
    p.number = wish.text("number");
    const std::vector<Part> parts = partsOf(p, wish.text("view", "5"));
    const auto part = std::ranges::find(parts, wish.text("part"), &Part::name);
    if (part == parts.end())
        throw std::runtime_error("a figure has no part \"" + wish.text("part") + '"');
    // The joint is given in points of the picture, so it is applied before the zoom and stays in
    // its place whatever the size.
    canvas.move(
        wish.value("joint").at(1).number(wish.width / 2), wish.value("joint").at(2).number(wish.height / 2));
    canvas.scale(wish.number("zoom", 1), wish.number("zoom", 1));
    // Narrows about the joint, which therefore stays where it is. Head and ball keep their form.
    if (p.woman && part->name != "head" && part->name != "ball")
        canvas.scale(slender, 1);
    const bool outline = wish.text("only") == "line";
    if (part->shape) {
        part->shape(canvas);
        // Without "only" a shape comes without its outline, so a whole limb takes two pictures,
        // the one with the line below. Parts that have no shape bring their own lines and leave
        // the picture for "line" empty.
        canvas.paint(layerOf(part->look, outline));
    }
    if (part->whole && !outline)
        part->whole(canvas);
}

// The whole player, feet at the picture's lower edge, with room for raised arms. Who leaps needs a "zoom"
// below 1; "sunk" is how much of his legs lies below the picture.
void figure(Canvas& canvas, const Wish& wish)
{
    // At zoom 1 the height holds 462 points of the figure, 20 of them below the ground for the
    // shoes. A "sunk" of 100 puts the ground 80 points below the lower edge.
    const double size = wish.height / 462 * wish.number("zoom", 1);
    canvas.move(wish.width / 2, wish.height + (wish.number("sunk") - 20) * size);
    canvas.scale(size, size);
    canvas.glow(0, 2, 92, 15, black.alpha(0.5), 1.4);
    drawFigure(canvas, person(wish), wish.text("pose", "hold"), wish.text("view") == "back");
}

}

// 0, 0 of the canvas becomes the ground between the feet. An unknown pose throws before anything
// is painted.
void drawFigure(Canvas& canvas, const Person& p, std::string_view pose, bool fromBehind)
{
    const auto found = poses.find(pose);
    if (found == poses.end())
        throw std::runtime_error("there is no pose \"" + std::string(pose) + '"');
    drawPosed(canvas, p, found->second, fromBehind);
}

std::vector<Kind> kinds::figures()
{
    return {{"figure", 260, 430, figure}, {"figure-part", 100, 100, figurePart}};
}
