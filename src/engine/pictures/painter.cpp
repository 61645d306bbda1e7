/*
 * Turns pictures, triangles, fills and clips into vertices for the shared batch and sets the
 * OpenGL state they are drawn under. Shapes are placed by the current transform and wait in the
 * batch until a flush; scissor, stencil, framebuffer and projection take effect only then, so
 * whatever changes them has to flush first. Painters form a stack: painting::begin() starts the
 * window's, a Drawing puts another on top, and when that ends the one below sets its state again.
 * Whatever fills the window is also reported to belowPopup(), which tells whether drawing can be
 * skipped for now.
 */
#include "engine/pictures/painter.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <memory>
#include <vector>

#include "engine/pictures/batch.h"
#include "engine/pictures/below.h"
#include "engine/pictures/graphics.h"
#include "engine/pictures/picture.h"

namespace {

constexpr int deepestStencil = 127; // the stencil's highest bit is for scratch work

// Multiplies two bytes as fractions of 255 and rounds to the nearest: 255 changes nothing, and 128
// times 128 gives 16511 / 255, which is 64. Both must be at most 255 for the result to fit.
std::uint8_t times(unsigned a, unsigned b)
{
    return std::uint8_t((a * b + 127) / 255);
}

std::array<std::uint8_t, 4> premultiplied(Colour tint, unsigned alpha)
{
    return {times(tint.red, alpha), times(tint.green, alpha), times(tint.blue, alpha), std::uint8_t(alpha)};
}

// Takes any points with x and y, so it serves both polygons and the batch's float vertices.
template <class Points> Rect boundsOf(const Points& points)
{
    if (points.empty())
        return {};
    Vec2 low{points.front().x, points.front().y}, high = low;
    for (const auto& p : points) {
        low = {std::min<double>(low.x, p.x), std::min<double>(low.y, p.y)};
        high = {std::max<double>(high.x, p.x), std::max<double>(high.y, p.y)};
    }
    return {low, {high.x - low.x, high.y - low.y}};
}

// The corners may go round either way and start with a level or an upright side. Such a shape
// equals its own bounds, which is why pushClip() can leave it to the scissor test.
bool isUprightRectangle(const Polygon& shape)
{
    const auto same = [](double a, double b) { return std::abs(a - b) < 1e-3; };
    if (shape.size() != 4)
        return false;
    const Vec2 a = shape[0], b = shape[1], c = shape[2], d = shape[3];
    return (same(a.y, b.y) && same(b.x, c.x) && same(c.y, d.y) && same(d.x, a.x))
        || (same(a.x, b.x) && same(b.y, c.y) && same(c.x, d.x) && same(d.y, a.y));
}

// Where a picture lies on the screen: its middle, and from there halfway to its right and upper side.
struct Quad {
    Vec2 centre, right, up;
};

// The stored texels may be only a trimmed part of the original, so the area is related to the
// original's size. With an original 100 wide in an area 200 wide the stretch is 2: 40 stored
// texels reach 40 points to either side of the middle, and a trim of 10 moves that middle by 20.
Quad quadOf(const Picture& picture, const Rect& area, const Transform& place)
{
    const Size stored = picture.texels.size;
    const double width = picture.rotated ? stored.height : stored.width;
    const double height = picture.rotated ? stored.width : stored.height;
    const Size original = picture.original;
    const double stretchX = original.width > 0 ? area.size.width / original.width : 0;
    const double stretchY = original.height > 0 ? area.size.height / original.height : 0;
    const double halfX = width * stretchX / 2, halfY = height * stretchY / 2;
    return {place.apply(area.centre() + Vec2{picture.trim.x * stretchX, picture.trim.y * stretchY}),
        {place.a * halfX, place.b * halfX}, {place.c * halfY, place.d * halfY}};
}

Rect boundsOf(const Quad& quad)
{
    // Turned or mirrored, the corners lie at centre ± right ± up, so the absolute parts add up to
    // the farthest reach.
    const Vec2 reach{
        std::abs(quad.right.x) + std::abs(quad.up.x), std::abs(quad.right.y) + std::abs(quad.up.y)};
    return {quad.centre - reach, {2 * reach.x, 2 * reach.y}};
}

// Whether each texel fills one pixel.
bool fallsOnPixels(const Quad& quad, const Picture& picture, double density)
{
    const auto same = [](double a, double b) { return std::abs(a - b) < 1e-3; };
    const auto whole = [same](Vec2 point) {
        return same(point.x, std::round(point.x)) && same(point.y, std::round(point.y));
    };
    const Rect area = boundsOf(quad), texels = picture.texels;
    const Size size = picture.rotated ? Size{texels.size.height, texels.size.width} : texels.size;
    // At a density of 2, a picture 50 points wide needs 100 texels and edges on whole pixels.
    // Mirrored pictures pass too, since bounds have no direction.
    return quad.right.y == 0 && quad.up.x == 0 && whole(area.origin * density) && whole(texels.origin)
        && same(area.size.width * density, size.width) && same(area.size.height * density, size.height);
}

bool isSeen(const Rect& area, const Rect& visible)
{
    // Touching edges don't count, in contrast to Rect::intersects(): such an area fills no pixel
    // in the visible part.
    return area.right() > visible.left() && area.left() < visible.right() && area.top() > visible.bottom()
        && area.bottom() < visible.top();
}

// A fan around the first corner of a convex shape.
std::span<const std::uint16_t> fanOrder(std::size_t corners)
{
    // The list for few corners is the beginning of that for more, so one list serves all and only
    // grows: 4 corners take 0 1 2, 0 2 3. There must be at least 3 corners, or the subtraction
    // below has no sensible result; addFan() sees to it. The span holds until a larger shape makes
    // the list grow.
    static std::vector<std::uint16_t> order;
    for (std::size_t next = order.size() / 3 + 2; next < corners; ++next)
        for (const std::size_t corner : {std::size_t(0), next - 1, next})
            order.push_back(std::uint16_t(corner));
    return std::span(order).first((corners - 2) * 3);
}

// Used again for later targets, so start() has to reset whatever the last use left. From then on
// `clips` is never empty: its first entry is the whole target, and popClip() leaves that one in
// place.
class GlPainter final : public Painter {
public:
    void start(const graphics::Target& on);
    void resume();
    void clear();

    void picture(const Picture& picture, const Rect& area) override;
    void triangles(const Texture& texture, std::span<const Vertex> corners,
        std::span<const std::uint16_t> order) override;
    void fill(const Polygon& shape, Colour colour, int opacity) override;
    void pushClip(const Polygon& shape, bool inside) override;
    void popClip() override;
    Rect visibleArea() const override { return clips.back().visible; }
    void scrolled() override
    {
        if (isWindow())
            belowPopup().scrolled();
    }

private:
    // Each entry sums up all clips below it as well, so the last one alone says what may be drawn.
    struct Clip {
        Rect visible;       // nothing outside it is drawn
        int stencil = 0;    // what pixels hold that passed all shapes so far
        bool drawn = false; // in the stencil, by this clip
    };

    Batch::Kind kind(const Texture& texture) const
    {
        return {texture.id(), current.second ? current.second->id() : 0, current.program, current.blend};
    }
    // Framebuffer 0 is the window's own; canvases have others.
    bool isWindow() const { return target.framebuffer == 0; }
    // As layers are that only take touches. What a program makes of it is its own affair.
    bool isUnseen() const
    {
        return (current.opacity == 0 && !current.program) || (isWindow() && belowPopup().isHiding());
    }
    // Whether what is drawn over an area of the screen can be seen everywhere in the window.
    bool fillsWindow(const Rect& area) const;
    bool isCover(const Picture& picture, const Quad& quad) const;
    // As what lies behind popups, and darkens the rest.
    bool isSheet(const Polygon& shape, int opacity) const;
    // A colour under the node's tint and opacity.
    std::array<std::uint8_t, 4> shaded(Colour colour, unsigned alpha) const
    {
        // The two alphas are combined before the colour is multiplied: alpha 128 under opacity 128
        // gives 64, and white then becomes 64 in each channel.
        const Colour tint = current.tint;
        return premultiplied(
            {times(colour.red, tint.red), times(colour.green, tint.green), times(colour.blue, tint.blue)},
            times(alpha, unsigned(current.opacity)));
    }
    void addFan(const Batch::Kind& kind, std::span<const Vec2> shape, const Transform& place,
        const std::array<std::uint8_t, 4>& colour);
    void fillNow(std::span<const Vec2> screenShape);
    void fillNow(const Rect& area);
    void drawStencil(const Polygon& screenShape, bool inside, int level, const Rect& area);
    void limitTo(const Rect& area) const;
    void applyClip(const Clip& before);
    void applyClip() const;

    graphics::Target target;
    std::vector<Clip> clips;
    Polygon clipShape; // on the screen; kept, so that clipping takes no memory in every frame
};

void GlPainter::start(const graphics::Target& on)
{
    target = on;
    // Pixels per point: 1920 pixels for 960 points give 2.
    density = target.area.width > 0 ? target.width / target.area.width : 1;
    clips.assign(1, {{{0, 0}, target.area}});
    current = {};
    // Has to come before the glClear below: it binds the framebuffer and sets the scissor that
    // keeps the clearing within this target.
    resume();
    if (target.framebuffer != 0) // an error may have cut short what was drawn there before
        glClear(GL_STENCIL_BUFFER_BIT);
}

// Sets everything that another painter may have changed. The batch must be empty by then, which
// startPainter() and finishPainter() see to by flushing first.
void GlPainter::resume()
{
    const auto width = GLfloat(target.area.width), height = GLfloat(target.area.height);
    const GLfloat up = target.rowsFromTop ? -1 : 1;
    // Column by column, this maps x from 0 to width onto -1 to 1, and y likewise. With rows from
    // the top, y is turned over, so that the design's upper edge lands in the first row.
    batch().setProjection(
        {2 / width, 0, 0, 0, 0, up * 2 / height, 0, 0, 0, 0, 1, 0, -1, -up, 0, 1}, target.area);
    glBindFramebuffer(GL_FRAMEBUFFER, target.framebuffer);
    glViewport(target.x, target.y, target.width, target.height);
    applyClip();
}

// Clears the whole framebuffer, not only the target's part of it. Call it before any clip is
// pushed: it sets the stencil to 0, and with it the levels that open clips compare with.
void GlPainter::clear()
{
    // Scissor and stencil mask would hold back glClear; applyClip() puts the scissor back
    // afterwards.
    glDisable(GL_SCISSOR_TEST);
    glStencilMask(0xff);
    // A canvas starts out transparent, the window opaque.
    glClearColor(0, 0, 0, target.framebuffer == 0 ? 1 : 0);
    glClearStencil(0);
    // The depth isn't used, but cleared together with the stencil it takes less time.
    glClear(GL_COLOR_BUFFER_BIT | GL_STENCIL_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
    applyClip();
}

void GlPainter::picture(const Picture& picture, const Rect& area)
{
    const Quad quad = quadOf(picture, area, current.place);
    const Rect bounds = boundsOf(quad);
    // Comes before the test for unseen pictures: covers have to be counted while hiding, and the
    // awaited one ends the hiding and is then drawn itself.
    if (isCover(picture, quad))
        belowPopup().cover();
    if (isUnseen() || !isSeen(bounds, clips.back().visible))
        return;
    const Size whole = picture.texture->size();
    const auto left = float(picture.texels.left() / whole.width),
               right = float(picture.texels.right() / whole.width);
    // Rows are stored from the top, so the lower bound of `texels` is the picture's upper edge.
    const auto first = float(picture.texels.bottom() / whole.height),
               last = float(picture.texels.top() / whole.height);
    const std::array<std::uint8_t, 4> colour = premultiplied(current.tint, unsigned(current.opacity));

    Batch::Kind looks = kind(*picture.texture);
    // A program may sample in its own way, so pictures drawn with one are never marked as
    // unscaled.
    looks.unscaled = !looks.program && fallsOnPixels(quad, picture, density);
    BatchVertex* corner = batch().corners(4);
    const auto put = [&](double sideways, double upwards, float u, float v) {
        corner->x = float(quad.centre.x + sideways * quad.right.x + upwards * quad.up.x);
        corner->y = float(quad.centre.y + sideways * quad.right.y + upwards * quad.up.y);
        corner->u = u;
        corner->v = v;
        corner->colour = colour;
        // The mask's coordinates follow the quad's corners rather than the texels, so a trimmed or
        // turned picture still gets the mask upright across what is drawn.
        corner->secondU = sideways > 0 ? 65535 : 0;
        corner->secondV = upwards > 0 ? 0 : 65535;
        ++corner;
    };
    // Stored turned, the upper left corner lies at the upper right.
    const bool turned = picture.rotated;
    put(-1, 1, turned ? right : left, first);
    put(1, 1, right, turned ? last : first);
    put(-1, -1, left, turned ? first : last);
    put(1, -1, turned ? left : right, last);
    // The corners come as upper left, upper right, lower left, lower right; both triangles share
    // the side from 1 to 2.
    static constexpr std::array<std::uint16_t, 6> order{0, 1, 2, 1, 2, 3};
    batch().draw(looks, bounds, 4, order);
}

void GlPainter::triangles(
    const Texture& texture, std::span<const Vertex> corners, std::span<const std::uint16_t> order)
{
    // 16-bit indices couldn't reach further corners, so a larger mesh is left out altogether.
    if (isUnseen() || corners.size() > Batch::mostVertices)
        return;
    const Batch::Kind looks = kind(texture);
    const std::span placed(batch().corners(corners.size()), corners.size());
    const auto part = [](float share) { return std::uint16_t(std::clamp(share, 0.0f, 1.0f) * 65535); };
    std::ranges::transform(corners, placed.begin(), [&](const Vertex& corner) -> BatchVertex {
        const Vec2 point = current.place.apply({corner.x, corner.y});
        return {float(point.x), float(point.y), corner.u, corner.v,
            shaded({corner.red, corner.green, corner.blue}, corner.alpha), part(corner.u), part(corner.v)};
    });
    // Corners that aren't drawn need no cleaning up: corners() doesn't advance, so the next shape
    // overwrites them.
    if (const Rect bounds = boundsOf(placed); isSeen(bounds, clips.back().visible))
        batch().draw(looks, bounds, corners.size(), order);
}

void GlPainter::fill(const Polygon& shape, Colour colour, int opacity)
{
    // Reported before the fill is added, because sheet() may copy what has been drawn so far or
    // draw the kept picture, and both belong below this sheet.
    if (isSheet(shape, opacity))
        belowPopup().sheet();
    if (isUnseen())
        return;
    Batch::Kind looks = kind(white());
    looks.unscaled = !looks.program; // one texel has nothing to smooth
    addFan(looks, shape, current.place, shaded(colour, unsigned(std::clamp(opacity, 0, 255))));
}

// Any clip that cuts something off the window, by rectangle or by stencil, rules this out.
bool GlPainter::fillsWindow(const Rect& area) const
{
    constexpr double tolerance = 0.01; // points; less than from a pixel's border to its middle
    const Rect whole{{0, 0}, target.area};
    return isWindow() && clips.back().stencil == 0 && clips.back().visible == whole
        && area.left() <= tolerance && area.bottom() <= tolerance && area.right() >= whole.right() - tolerance
        && area.top() >= whole.top() - tolerance;
}

// Each condition excludes a way for something below to shine through. Turned pictures are refused
// because their bounds could fill the window while its corners stay bare. The quad holds only the
// stored texels, so trimmed borders don't count as covered.
bool GlPainter::isCover(const Picture& picture, const Quad& quad) const
{
    return picture.texture->isOpaque() && current.opacity == 255 && current.blend == Blend::normal
        && !current.program && quad.right.y == 0 && quad.up.x == 0 && fillsWindow(boundsOf(quad));
}

bool GlPainter::isSheet(const Polygon& shape, int opacity) const
{
    // The product of both opacities decides: 100 under a full 255 is just enough, and so is 200
    // under 128, with 25600 against 25500.
    constexpr int dark = 100 * 255;
    const Transform& place = current.place;
    // Without a turn, two opposite corners tell the whole rectangle.
    return opacity * current.opacity >= dark && shape.size() == 4 && place.b == 0 && place.c == 0
        && fillsWindow(boundsOf(Polygon{place.apply(shape[0]), place.apply(shape[2])}));
}

void GlPainter::addFan(const Batch::Kind& kind, std::span<const Vec2> shape, const Transform& place,
    const std::array<std::uint8_t, 4>& colour)
{
    if (shape.size() < 3 || shape.size() > Batch::mostVertices)
        return;
    const std::span placed(batch().corners(shape.size()), shape.size());
    std::ranges::transform(shape, placed.begin(), [&](Vec2 corner) -> BatchVertex {
        const Vec2 point = place.apply(corner);
        // The middle of the white texel, where no neighbour can mix in.
        return {float(point.x), float(point.y), 0.5f, 0.5f, colour, 0, 0};
    });
    batch().draw(kind, boundsOf(placed), shape.size(), fanOrder(shape.size()));
}

// --- clipping: upright rectangles by the scissor test, everything else in the stencil. A pixel there
// holds the number of shapes that it has passed.

void GlPainter::pushClip(const Polygon& shape, bool inside)
{
    clipShape.clear();
    for (const Vec2 point : shape)
        clipShape.push_back(current.place.apply(point));

    // A copy, since push_back() may move the entries.
    const Clip outer = clips.back();
    Clip clip{outer.visible, outer.stencil};
    // Only a clip that keeps the inside narrows the rectangle; one that cuts a shape out leaves it
    // as it is and always needs the stencil, even for a rectangle.
    if (inside)
        clip.visible = outer.visible.common(boundsOf(clipShape));
    const bool hasShape = shape.size() >= 3 && !(inside && isUprightRectangle(clipShape));
    const bool shows = clip.visible.size.width > 0 && clip.visible.size.height > 0;
    if (hasShape && shows && clip.stencil < deepestStencil) {
        // While the window hides, nothing is written, but the level still counts up. That stays
        // consistent because covers and sheets count only at stencil level 0, so hiding can't end
        // within such a clip.
        clip.drawn = !isWindow() || !belowPopup().isHiding();
        if (clip.drawn) {
            // Waiting shapes must be drawn before the stencil changes under them.
            batch().flush();
            drawStencil(clipShape, inside, clip.stencil, clip.visible);
        }
        ++clip.stencil;
    }
    clips.push_back(clip);
    // drawStencil() leaves its own scissor and stencil settings behind; the raised level differs
    // from the outer one, so everything is set anew.
    applyClip(outer);
}

void GlPainter::popClip()
{
    // The first entry is the target itself and stays.
    if (clips.size() == 1)
        return;
    const Clip ended = clips.back();
    clips.pop_back();
    if (ended.drawn) {
        batch().flush();
        limitTo(ended.visible);
        glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
        // The stencil test still compares with the ended level, so only pixels that passed its
        // shape go down, say from 3 to 2, and match the outer clip again.
        glStencilOp(GL_KEEP, GL_KEEP, GL_DECR);
        fillNow(ended.visible);
        glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    }
    applyClip(ended);
}

// Raises the pixels that pass from `level` to level + 1. At level 2, a pixel in the shape first
// becomes 0x82. If the inside is kept, it ends as 3 and those around stay 2; if the shape is cut
// out, those around become 3 and it goes back to 2. No scratch bit is left set.
void GlPainter::drawStencil(const Polygon& screenShape, bool inside, int level, const Rect& area)
{
    constexpr GLuint scratch = 0x80;
    limitTo(area);
    glEnable(GL_STENCIL_TEST);
    glStencilMask(0xff);
    glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);

    // A fan of triangles turns the scratch bit over once for each that covers a pixel: an odd number of
    // times inside the shape, concave or not.
    glStencilMask(scratch);
    // The mask leaves out the scratch bit, or a pixel turned over once would fail for the next
    // triangle.
    glStencilFunc(GL_EQUAL, level, 0x7f);
    glStencilOp(GL_KEEP, GL_KEEP, GL_INVERT);
    fillNow(screenShape);
    glStencilMask(0xff);

    if (!inside) {
        // Here the scratch bit is compared too, so only pixels outside the shape match and go up.
        glStencilFunc(GL_EQUAL, level, 0xff);
        glStencilOp(GL_KEEP, GL_KEEP, GL_INCR);
        fillNow(area);
    }
    // Only the scratch bit is compared: where it is set, it goes and the new level is written.
    glStencilFunc(GL_NOTEQUAL, inside ? level + 1 : level, scratch);
    glStencilOp(GL_KEEP, GL_KEEP, GL_REPLACE);
    fillNow(area);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
}

// Flushes at once, because the caller changes the stencil settings right after. The shape is
// already on the screen and needs no placement; its colour doesn't matter, as the callers have
// switched colour writing off.
void GlPainter::fillNow(std::span<const Vec2> screenShape)
{
    addFan({white().id(), 0, nullptr, Blend::normal}, screenShape, {}, {});
    batch().flush();
}

void GlPainter::fillNow(const Rect& area)
{
    fillNow(area.corners());
}

void GlPainter::limitTo(const Rect& area) const
{
    // As triangles are filled: the pixels whose middle lies inside.
    const auto pixel = [](double edge) { return int(std::ceil(edge - 0.5)); };
    const double stretchX = target.width / target.area.width, stretchY = target.height / target.area.height;
    // With rows from the top, a clip from 20 to 50 in a target 100 high begins 50 from the top.
    const double from = target.rowsFromTop ? target.area.height - area.top() : area.bottom();
    const int left = pixel(area.left() * stretchX), right = pixel(area.right() * stretchX);
    const int first = pixel(from * stretchY), last = pixel((from + area.size.height) * stretchY);
    glEnable(GL_SCISSOR_TEST);
    // OpenGL refuses a negative width or height.
    glScissor(target.x + left, target.y + first, std::max(0, right - left), std::max(0, last - first));
}

// What waits to be drawn still belongs to the clip before.
void GlPainter::applyClip(const Clip& before)
{
    const Clip& clip = clips.back();
    // An unchanged clip causes no flush, so shapes from before and after it can still share a
    // call.
    if (clip.visible == before.visible && clip.stencil == before.stencil)
        return;
    batch().flush();
    applyClip();
}

void GlPainter::applyClip() const
{
    const Clip& clip = clips.back();
    limitTo(clip.visible);
    if (clip.stencil == 0) {
        glDisable(GL_STENCIL_TEST);
        return;
    }
    glEnable(GL_STENCIL_TEST);
    // Pixels that failed one of the shapes hold a lower number and don't match.
    glStencilFunc(GL_EQUAL, clip.stencil, 0xff);
    glStencilOp(GL_KEEP, GL_KEEP, GL_KEEP);
}

std::array<GLint, 4> viewport()
{
    std::array<GLint, 4> area{};
    glGetIntegerv(GL_VIEWPORT, area.data());
    return area;
}

// The window's painter at the bottom; a canvas may be drawn while a frame is being built, and one within
// another. Painters are kept for the next frame.
std::vector<std::unique_ptr<GlPainter>> painters;
// How many painters are in use; the last of them is drawing. They are held by pointer, so
// references to them stay good when the list grows.
std::size_t depth = 0;

GlPainter& startPainter(const graphics::Target& target)
{
    // What waits was meant for the target before, so it goes out while that is still bound.
    batch().flush();
    if (depth == painters.size())
        painters.push_back(std::make_unique<GlPainter>());
    GlPainter& painter = *painters[depth++];
    painter.start(target);
    return painter;
}

void finishPainter()
{
    // Goes out under this painter's target and clip, before the one below sets its own.
    batch().flush();
    if (--depth > 0)
        painters[depth - 1]->resume();
}

}

namespace graphics {

void finishWith(GLuint texture)
{
    batch().finishWith(texture);
}

// `before` is declared ahead of `painter`, so the viewport is read before startPainter() changes
// it.
Drawing::Drawing(const Target& target)
    : before(viewport())
    , painter(startPainter(target))
{
}

Drawing::~Drawing()
{
    finishPainter();
    // The painter below has already set its state again; only a drawing outside any other has to
    // give back the window and its viewport.
    if (depth > 0)
        return;
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
    glViewport(before[0], before[1], before[2], before[3]);
    glDisable(GL_SCISSOR_TEST);
    glDisable(GL_STENCIL_TEST);
}

void Drawing::clear()
{
    static_cast<GlPainter&>(painter).clear();
}

}

namespace painting {

Painter& begin(Size area, bool clear)
{
    batch().forget(); // of a frame that an error cut short
    // Painters left over from such a frame are dropped from the stack but kept for use.
    depth = 0;
    // The viewport must be the window's when a frame begins, as the target is taken from it.
    const std::array<GLint, 4> on = viewport();
    const graphics::Target window{0, on[0], on[1], on[2], on[3], area};
    belowPopup().begin(window);
    GlPainter& painter = startPainter(window);
    if (clear)
        painter.clear();
    return painter;
}

void end()
{
    if (depth > 0)
        finishPainter();
}

Pixels readWindow(int width, int height)
{
    Pixels result{width, height, std::vector<std::uint8_t>(std::size_t(width) * std::size_t(height) * 4)};
    glPixelStorei(GL_PACK_ALIGNMENT, 4);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, result.rgba.data());
    const std::size_t row = std::size_t(width) * 4;
    // OpenGL hands over the bottom row first, so rows trade places: with 5 of them 0 and 4, then 1
    // and 3, while the middle one stays.
    for (int y = 0; y < height / 2; ++y)
        std::swap_ranges(result.rgba.begin() + std::ptrdiff_t(std::size_t(y) * row),
            result.rgba.begin() + std::ptrdiff_t(std::size_t(y + 1) * row),
            result.rgba.begin() + std::ptrdiff_t(std::size_t(height - 1 - y) * row));
    for (std::size_t i = 3; i < result.rgba.size(); i += 4)
        result.rgba[i] = 255; // a window has no alpha
    return result;
}

void close()
{
    // Waiting shapes name textures of the context that ends here, so they are dropped rather than
    // drawn.
    batch().forget();
    graphics::nextGeneration(false);
}

}
