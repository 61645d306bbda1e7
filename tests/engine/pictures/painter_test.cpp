/*
 * Draws through a Painter into small pictures and compares single pixels or whole images with what
 * is expected. Most tests hand a lambda to a Drawer node, which runs it when the node is drawn;
 * the result comes back as pixels. Image literals list their top row first, whereas at() counts y
 * from the bottom. Several tests aim at drawing that is gathered before it goes out: order, large
 * amounts, and textures that change in between.
 */
#include <random>

#include "engine/pictures/painter.h"
#include "engine/pictures/program.h"
#include "engine/support_pictures.h"

namespace {

// A node that draws what a test tells it to.
struct Drawer : Node {
    // With the anchor at the lower left, the coordinates a test draws with are those of the
    // resulting picture.
    explicit Drawer(std::function<void(Painter&)> how)
        : drawing(std::move(how))
    {
        setAnchor({0, 0});
    }
    void draw(Painter& painter) override { drawing(painter); }
    std::function<void(Painter&)> drawing;
};

Polygon rectangle(double left, double bottom, double right, double top)
{
    return {{left, bottom}, {right, bottom}, {right, top}, {left, top}};
}

class PainterTest : public PicturesTest {
protected:
    // The node lives just for this call, so the lambda may refer to the caller's locals.
    static Pixels draw(int width, int height, std::function<void(Painter&)> how)
    {
        Drawer drawer(std::move(how));
        return drawn(drawer, width, height);
    }
};

}

// The same 3 x 2 picture, whole, and trimmed and turned in a sheet.
TEST_F(PainterTest, SheetFramesLookLikeThePictureTheyStandFor)
{
    const Picture whole = pictureOf(image(4, 3,
        {
            clear, red, green, blue,    //
            clear, white, black, red,   //
            clear, clear, clear, clear, //
        }));
    // Its upper right 3 x 2 pixels, turned clockwise, somewhere in a sheet.
    const TexturePtr sheet = textureOf(image(4, 4,
        {
            blue, blue, blue, blue,   //
            blue, white, red, blue,   //
            blue, black, green, blue, //
            blue, red, blue, blue,    //
        }));
    // The texels are counted from the sheet's top left and give the turned size, 2 x 3. The trim
    // is the way from the middle of the original to the middle of what is left: (2.5, 2) - (2,
    // 1.5) = (0.5, 0.5).
    const Picture frame{sheet, {{1, 1}, {2, 3}}, true, {0.5, 0.5}, {4, 3}, ""};
    for (const bool flipX : {false, true})
        for (const bool flipY : {false, true}) {
            const auto show = [&](const Picture& picture) {
                Drawer drawer([&](Painter& painter) { painter.picture(picture, {{1, 1}, {4, 3}}); });
                drawer.setSize({6, 5});
                drawer.setFlipped(flipX, flipY);
                return drawn(drawer, 8, 6);
            };
            const Pixels expected = show(whole);
            // Ties the reference itself to a known place, so that two equally wrong pictures don't
            // pass. Red is in column 1 of the top row, drawn from (1, 1), thus at (2, 3). Flipping
            // within the 6 x 5 node gives 5 - 2 = 3 and 4 - 3 = 1.
            EXPECT_EQ(at(expected, flipX ? 3 : 2, flipY ? 1 : 3), red);
            EXPECT_EQ(show(frame).rgba, expected.rgba) << flipX << flipY;
        }
}

// The source is white with alpha 128. Normal: 100 * 127 / 255 + 128 = 178. With opacity 128 as
// well, alpha falls to 128 * 128 / 255 = 64, leaving 75 of the red. The additive modes keep the
// full 100: oneOne gives 100 + 128 = 228, alphaOne adds 64 of blue.
TEST_F(PainterTest, BlendFactorsTintAndOpacity)
{
    const Picture half = pictureOf(image(1, 1, {{255, 255, 255, 128}}));
    const struct {
        Blend blend;
        Colour tint;
        int opacity;
        Rgba expected; // on (100, 0, 0)
    } cases[] = {
        {Blend::normal, {255, 255, 255}, 255, {178, 128, 128}},
        {Blend::normal, {0, 255, 0}, 128, {75, 64, 0}},
        {Blend::oneOne, {255, 255, 255}, 255, {228, 128, 128}},
        {Blend::alphaOne, {0, 0, 255}, 128, {100, 0, 64}},
        {Blend::normal, {255, 255, 255}, 0, {100, 0, 0}},
    };
    for (const auto& [blend, tint, opacity, expected] : cases) {
        const Pixels pixels = draw(1, 1, [&](Painter& painter) {
            painter.fill(rectangle(0, 0, 1, 1), {100, 0, 0}, 255);
            // Starts from the current look so that its other settings remain, and comes after the
            // fill, which must stay untinted.
            Look look = painter.look();
            look.blend = blend;
            look.tint = tint;
            look.opacity = opacity;
            painter.setLook(look);
            painter.picture(half, {{0, 0}, {1, 1}});
        });
        const Rgba seen = at(pixels, 0, 0);
        // One step of tolerance for rounding in the blending.
        EXPECT_NEAR(seen.red, expected.red, 1);
        EXPECT_NEAR(seen.green, expected.green, 1);
        EXPECT_NEAR(seen.blue, expected.blue, 1);
    }
}

// Clips form a stack and each one narrows those below it. The flag tells whether the inside of the
// shape is kept (true) or cut out (false).
TEST_F(PainterTest, ClipsNestAndEnd)
{
    const Polygon arrow{{0, 0}, {20, 0}, {10, 10}, {20, 20}, {0, 20}}; // its right side is notched
    const Pixels pixels = draw(24, 24, [&](Painter& painter) {
        const auto fill = [&](Colour colour) { painter.fill(rectangle(0, 0, 24, 24), colour, 255); };
        painter.pushClip(arrow, true);
        painter.pushClip(rectangle(2, 2, 22, 18), true);
        painter.pushClip({{4, 8}, {8, 8}, {6, 14}}, false);
        fill({255, 0, 0});
        // Takes away the hole and the inner rectangle. The arrow still applies to the strip pushed
        // next, so (10, 0) turns green while (21, 0) stays clear.
        painter.popClip();
        painter.popClip();
        painter.pushClip(rectangle(0, 0, 24, 1), true);
        fill({0, 255, 0});
        painter.popClip();
        painter.popClip();
        painter.fill(rectangle(22, 22, 24, 24), {0, 0, 255}, 255);
    });
    const struct {
        int x, y;
        Rgba expected;
        const char* what;
    } cases[] = {
        {3, 10, red, "inside all shapes"},
        {6, 10, clear, "in the hole"},
        {18, 10, clear, "in the notch"},
        {1, 10, clear, "left of the inner rectangle"},
        {15, 3, red, "below the notch"},
        {10, 0, green, "after the inner clips ended"},
        {21, 0, clear, "outside the arrow"},
        {23, 23, blue, "after all clips ended"},
    };
    for (const auto& [x, y, expected, what] : cases)
        EXPECT_EQ(at(pixels, x, y), expected) << what;
}

// The picture is the right half of its sheet. If the mask were looked up at the sheet's
// coordinates, only its clear half would be used and the left pixel would vanish too. The blue
// half of the sheet would give away wrong texels.
TEST_F(PainterTest, AMaskLiesOverTheWholePictureWhereverItStandsInItsSheet)
{
    const auto program = programs::add("mask", "player_mask.vsh", "player_mask.fsh");
    std::vector<Rgba> halves(16 * 8, blue);
    for (std::size_t place = 0; place < halves.size(); ++place)
        if (place % 16 >= 8)
            halves[place] = red;
    const TexturePtr sheet = textureOf(image(16, 8, halves));
    const TexturePtr mask = textureOf(image(2, 1, {white, clear}));
    const Pixels pixels = draw(8, 8, [&](Painter& painter) {
        Look look = painter.look();
        // The look takes plain pointers; the shared pointers outside the lambda keep program and
        // mask alive while drawing.
        look.program = program.get();
        look.second = mask.get();
        painter.setLook(look);
        painter.picture({sheet, {{8, 0}, {8, 8}}, false, {}, {8, 8}, ""}, {{0, 0}, {8, 8}});
    });
    EXPECT_EQ(at(pixels, 0, 4), red);
    EXPECT_EQ(at(pixels, 7, 4), clear);
}

// Shapes of one look go out together, but none may slip below what it covers.
TEST_F(PainterTest, WhatIsDrawnLaterLiesAbove)
{
    constexpr int side = 100;
    const Rgba colours[] = {red, green, blue, white};
    std::vector<Picture> dots;
    // A texture for each colour, so that a change of colour is a change of texture.
    for (const Rgba& colour : colours)
        dots.push_back(pictureOf(image(1, 1, {colour})));
    // A fixed seed, and a remainder instead of a standard distribution, whose results may differ
    // between libraries. Each run draws the same shapes.
    std::mt19937 random(7);
    const auto upTo = [&](int most) { return int(random() % unsigned(most + 1)); };
    std::vector<Rgba> expected(side * side, clear);
    const Pixels pixels = draw(side, side, [&](Painter& painter) {
        for (int n = 0; n < 2000; ++n) {
            const int left = upTo(side - 1), bottom = upTo(side - 1), look = upTo(3);
            // Every fiftieth shape may be up to 60 wide and high, the others up to 8. That mixes
            // much overlap with many shapes that don't touch. Zero is possible and must leave no
            // trace.
            const int width = upTo(n % 50 ? 8 : 60), height = upTo(n % 50 ? 8 : 60);
            painter.picture(
                dots[std::size_t(look)], {{double(left), double(bottom)}, {double(width), double(height)}});
            // Shapes may reach beyond the right and upper edges, so the model is cut there.
            for (int y = bottom; y < std::min(bottom + height, side); ++y)
                for (int x = left; x < std::min(left + width, side); ++x)
                    expected[std::size_t(y * side + x)] = colours[look];
        }
    });
    for (int place = 0; place < side * side; ++place)
        ASSERT_EQ(at(pixels, place % side, place / side), expected[std::size_t(place)]) << place;
}

// At whole positions each pixel's middle meets the middle of a texel and the colours stay pure. At
// 2.5 the middle of pixel 3 lies 1.0 into the picture, exactly between black and white, which
// gives 128.
TEST_F(PainterTest, PicturesAreSmoothOnlyBetweenPixels)
{
    const Picture edge = pictureOf(image(2, 1, {black, white}));
    const Pixels pixels = draw(8, 1, [&](Painter& painter) {
        for (const double x : {0.0, 2.5, 6.0})
            painter.picture(edge, {{x, 0}, {2, 1}});
    });
    for (const int x : {0, 6}) {
        EXPECT_EQ(at(pixels, x, 0), black);
        EXPECT_EQ(at(pixels, x + 1, 0), white);
    }
    EXPECT_NEAR(at(pixels, 3, 0).red, 128, 1);
}

// 20000 quads have 80000 corners, more than the 65536 that a 16 bit index can tell apart. Each
// quad fills its own pixel, so a lost or misplaced one leaves a gap.
TEST_F(PainterTest, MoreQuadsThanOneCallCanTake)
{
    const Picture dot = pictureOf(image(1, 1, {red}));
    const Pixels pixels = draw(200, 100, [&](Painter& painter) {
        for (int place = 0; place < 20000; ++place)
            painter.picture(dot, {{double(place % 200), double(place / 200)}, {1, 1}});
    });
    for (int place = 0; place < 20000; ++place)
        ASSERT_EQ(at(pixels, place % 200, place / 200), red) << place;
}

TEST_F(PainterTest, ATextureMayBeChangedOrFreedRightAfterItWasDrawn)
{
    const Pixels pixels = draw(3, 1, [&](Painter& painter) {
        TexturePtr page = textureOf(image(1, 1, {red}));
        // Refers to the variable page, so each call draws whatever texture it holds by then.
        const auto put = [&](double x) {
            painter.picture({page, {{0, 0}, {1, 1}}, false, {}, {1, 1}, ""}, {{x, 0}, {1, 1}});
        };
        put(0);
        const std::uint8_t greenTexel[] = {0, 255, 0, 255};
        // What has been drawn before must keep the old texel, even if it has not gone out yet.
        textures::writePage(*page, 0, 0, 1, 1, greenTexel);
        put(1);
        // The next texture may be given the graphics name of the freed one; the earlier quads must
        // not pick up its blue.
        page.reset();
        page = textureOf(image(1, 1, {blue}));
        put(2);
    });
    EXPECT_EQ(at(pixels, 0, 0), red);
    EXPECT_EQ(at(pixels, 1, 0), green);
    EXPECT_EQ(at(pixels, 2, 0), blue);
}
