/*
 * Checks off-screen drawing: nodes are drawn into a Canvas, and its pixels, its saved PNG or its
 * sprite are then compared point by point. flag builds the usual subject, whose two colours give
 * away a picture that is shifted or upside down. Places count from the lower left corner, while
 * image takes its rows from the top.
 */
#include "engine/sprites/canvas.h"
#include "engine/support_pictures.h"

namespace {

using CanvasTest = PicturesTest;

// Red above green, 2 x 2 points, its lower left corner at (x, y).
std::shared_ptr<Sprite> flag(double x, double y)
{
    auto sprite = std::make_shared<Sprite>(pictureOf(image(2, 2, {red, red, green, green})));
    sprite->setAnchor({0, 0});
    sprite->setPosition(x, y);
    return sprite;
}

}

TEST_F(CanvasTest, DrawsANodeAsPlacedOrOnlyItsChildren)
{
    const auto node = flag(3, 1);
    // The child's place counts from the node's: 3 + 4 and 1 + 2 put its green corner at 7/3.
    node->add(flag(4, 2), -1);
    Canvas canvas(10, 6);
    canvas.draw(*node);
    Pixels pixels = canvas.pixels();
    EXPECT_EQ(pixels.width, 10);
    EXPECT_EQ(pixels.height, 6);
    EXPECT_EQ(at(pixels, 3, 1), green);
    EXPECT_EQ(at(pixels, 4, 2), red);
    EXPECT_EQ(at(pixels, 7, 3), green); // the child
    EXPECT_EQ(at(pixels, 5, 1), clear);

    canvas.clear();
    // The node's own place falls away with its picture, so the child's green corner is now at 4/2.
    canvas.drawChildren(*node);
    pixels = canvas.pixels();
    EXPECT_EQ(at(pixels, 3, 1), clear);
    EXPECT_EQ(at(pixels, 4, 2), green);
    EXPECT_EQ(at(pixels, 5, 3), red);
}

TEST_F(CanvasTest, SavesUprightWithStraightAlphaInPlaceOfTheOldPicture)
{
    const Sprite glass(pictureOf(image(1, 2, {{200, 100, 40, 128}, blue})));
    const auto node = std::static_pointer_cast<Sprite>(glass.copy());
    node->setAnchor({0, 0});
    Canvas canvas(1, 2);
    // Saved once while still blank, so that a texture of this name is already loaded when the
    // second save writes over the file. The load after that has to give another texture.
    ASSERT_TRUE(canvas.save("tmp/new folder/card.png"));
    const TexturePtr old = textures::load("new folder/card.png"); // "tmp/" is a search path
    ASSERT_TRUE(old);
    canvas.draw(*node);
    ASSERT_TRUE(canvas.save("tmp/new folder/card.png"));
    EXPECT_NE(textures::load("new folder/card.png"), old);

    const auto saved = Pixels::fromPng(files::read("new folder/card.png").value());
    ASSERT_TRUE(saved);
    EXPECT_EQ(at(*saved, 0, 0), blue);
    const Rgba top = at(*saved, 0, 1);
    EXPECT_EQ(top.alpha, 128);
    // Stored multiplied by its alpha, the red would read as 200 * 128 / 255, about 100. The
    // tolerance of 1 leaves room for rounding only.
    EXPECT_NEAR(top.red, 200, 1);
    EXPECT_NEAR(top.green, 100, 1);
    EXPECT_NEAR(top.blue, 40, 1);

    files::failNext(files::Operation::write);
    EXPECT_FALSE(canvas.save("tmp/new folder/card.png"));
}

// While the window's picture is being built and a clip is open; the canvas clips, too.
TEST_F(CanvasTest, MayBeDrawnWhileTheFrameIsBeingBuilt)
{
    struct Baker : Sprite {
        void draw(Painter& painter) override
        {
            const auto clip = std::make_shared<ClipNode>(Polygon{{0, 0}, {8, 0}, {0, 8}});
            clip->add(std::make_shared<ColourLayer>(Colour{0, 0, 255}));
            Canvas canvas(8, 8);
            canvas.draw(*clip);
            shown = canvas.sprite();
            painter.picture(*shown->picture(), {{0, 0}, {8, 8}});
        }
        std::shared_ptr<Sprite> shown;
    };
    auto& layer = scene->make<ColourLayer>(Colour{255, 0, 0});
    auto& clip = layer.make<ClipNode>(Polygon{{0, 0}, {60, 0}, {0, 60}});
    clip.make<Baker>();
    auto& after = clip.make<ColourLayer>(Colour{0, 255, 0});
    after.setPosition(20, 0);
    stage::frame();
    stage::savePicture(folder + "window.png");
    const auto window = Pixels::fromPng(files::readExact(folder + "window.png").value());
    ASSERT_TRUE(window);
    // At 7/7 the canvas is clear beyond its small triangle, so the red layer shows through. Green
    // at 21/1 and red at 59/59 show that the large clip still holds after the canvas has used one
    // of its own.
    EXPECT_EQ(at(*window, 1, 1), blue);
    EXPECT_EQ(at(*window, 7, 7), red);
    EXPECT_EQ(at(*window, 21, 1), green);
    EXPECT_EQ(at(*window, 59, 59), red);
}

TEST_F(CanvasTest, ItsSpriteOutlivesItAndShowsLaterChanges)
{
    std::shared_ptr<Sprite> sprite;
    {
        Canvas canvas(2, 2);
        // Taken before anything is drawn: the flag drawn next has to appear in it, and to stay
        // when the canvas goes at the end of the block.
        sprite = canvas.sprite();
        canvas.draw(*flag(0, 0));
    }
    sprite->setAnchor({0, 0});
    const Pixels pixels = drawn(*sprite, 2, 2);
    EXPECT_EQ(at(pixels, 0, 0), green);
    EXPECT_EQ(at(pixels, 1, 1), red);
}
