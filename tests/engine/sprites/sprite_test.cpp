/*
 * Checks how a sprite changes its picture, and how layers and clips decide who gets a touch. The
 * touched nodes are part of the scene, stage::tap sends the touches, and listeners write down or
 * count what reaches them.
 */
#include "engine/sprites/sprite.h"

#include "engine/support_pictures.h"

namespace {

using SpriteTest = PicturesTest;

}

TEST_F(SpriteTest, ANewPictureKeepsPlaceAndLooksAndBringsItsSize)
{
    put("wide.png", image(4, 2, std::vector<Rgba>(8, red)));
    Sprite sprite(pictureOf(image(1, 1, {blue})));
    sprite.setPosition(3, 4);
    sprite.setScale(2);
    EXPECT_TRUE(sprite.setPicture("wide.png"));
    EXPECT_EQ(sprite.size(), (Size{4, 2}));
    // A picture that cannot be loaded leaves the size of the one before.
    EXPECT_FALSE(sprite.setPicture("none.png"));
    EXPECT_EQ(sprite.size(), (Size{4, 2}));
    EXPECT_EQ(sprite.position(), (Vec2{3, 4}));
    EXPECT_EQ(sprite.scaleX(), 2);
}

TEST_F(SpriteTest, ABlockingLayerTakesTouchesBelowItButNotThroughItsOpenings)
{
    std::string heard;
    const auto listener = [&heard](const char* who) {
        TouchListener result;
        result.began = [&heard, who](const Touch&) {
            heard += who;
            return true;
        };
        return result;
    };
    scene->make<Layer>().listen(listener("below "));
    // With opacity 0 it cannot be seen, but it has to block.
    auto& blocker = scene->make<ColourLayer>(Colour{}, 0);
    blocker.blockTouches();
    blocker.letThrough({{10, 10}, {20, 20}});
    stage::frame();
    stage::tap({50, 50});
    EXPECT_EQ(heard, "");
    stage::tap({15, 15});
    EXPECT_EQ(heard, "below ");
    scene->make<Layer>().listen(listener("above "));
    stage::tap({50, 50});
    EXPECT_EQ(heard, "below above ");

    // Keeps the node alive while it has no parent, as blocker is a mere reference. Added again, it
    // lies above both listeners, so neither hears the tap.
    const auto kept = blocker.shared_from_this();
    blocker.removeSelf();
    scene->add(kept);
    blocker.blockTouches();
    stage::tap({50, 50});
    EXPECT_EQ(heard, "below above ") << "shown again, it blocks again";
}

TEST_F(SpriteTest, WhatIsClippedAwayCantBeTouched)
{
    auto& clip = scene->make<ClipNode>(Polygon{{0, 0}, {20, 0}, {0, 20}});
    int taps = 0;
    auto& inner = clip.make<ColourLayer>();
    TouchListener listener;
    listener.began = [&](const Touch&) { return ++taps > 0; };
    inner.listen(std::move(listener));
    stage::frame();
    stage::tap({5, 5});
    EXPECT_EQ(taps, 1);
    // The slanted side is where x + y = 20: 5/5 gives 10 and is inside, 15/15 gives 30 and is
    // outside.
    stage::tap({15, 15});
    EXPECT_EQ(taps, 1);
    clip.setInside(false);
    stage::tap({15, 15});
    EXPECT_EQ(taps, 2);
    // In the larger triangle 30 is less than 60, so 15/15 is inside the shape, which is the part
    // now clipped away.
    clip.setShape({{0, 0}, {60, 0}, {0, 60}});
    stage::tap({15, 15});
    EXPECT_EQ(taps, 2);
}
