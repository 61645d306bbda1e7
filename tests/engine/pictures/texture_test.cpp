/*
 * Follows textures from file to screen: loading, caching, background reading, a lost graphics
 * context and reduced colour depth. The tests put files in place, load them by name and draw them
 * into a single pixel to see the texels. A loaded texture may get its contents only when it is
 * drawn, so a successful load alone says little about the pixels. The cache and the returned
 * pointers are separate: a texture can leave the cache and still be drawn by whoever holds it.
 */
#include "engine/pictures/texture.h"

#include <thread>

#include "core/background.h"
#include "engine/support_pictures.h"

namespace {

const Pixels dot = image(1, 1, {red});

class TextureTest : public PicturesTest {
protected:
    // Shows the whole texture untrimmed from the lower left; for larger ones just one corner pixel
    // is seen.
    static Rgba seen(const TexturePtr& texture)
    {
        Sprite sprite(Picture{texture, {{0, 0}, texture->size()}, false, {}, texture->size(), ""});
        sprite.setAnchor({0, 0});
        return at(drawn(sprite, 1, 1), 0, 0);
    }

    // Reports are handed out by deliver() on the calling thread, so merely waiting would not bring
    // them. Yielding lets the worker get on.
    static void waitForBackground()
    {
        while (background::busy()) {
            background::deliver();
            std::this_thread::yield();
        }
    }
};

}

TEST_F(TextureTest, DamagedPicturesAnswerNoneAndAreNamedInTheLog)
{
    const std::string whole = image(64, 64, std::vector<Rgba>(64 * 64, red)).toPng();
    std::string tooLarge = dot.toPng();
    // In a PNG, width and height are two big-endian 32 bit numbers from byte 16 on. The length is
    // given because the text contains zeros.
    tooLarge.replace(16, 8, std::string("\0\1\0\0\0\1\0\0", 8)); // 65536 x 65536
    put("cut.png", whole.substr(0, whole.size() / 2));
    put("empty.png", std::string());
    put("text.png", "no picture at all");
    put("huge.png", tooLarge);
    for (const char* name : {"cut.png", "empty.png", "text.png", "huge.png", "missing.png", "../up.png"}) {
        log.clear();
        EXPECT_FALSE(textures::load(name));
        EXPECT_NE(log.find(name), std::string::npos) << log;
    }
}

TEST_F(TextureTest, LargePicturesAreThereWhenTheyAreDrawn)
{
    put("large.png", image(600, 600, std::vector<Rgba>(600 * 600, red)));
    // Drawn right after loading, with no frame or wait in between.
    EXPECT_EQ(seen(textures::load("large.png")), red);
}

TEST_F(TextureTest, PicturesThatAreDamagedInsideStayBlank)
{
    std::string bytes = dot.toPng();
    // The data starts 4 bytes after "IDAT", and its first two bytes are the zlib header, so this
    // spoils the compressed contents. The picture's own header stays readable, which is why
    // loading still gives a texture.
    bytes[bytes.find("IDAT") + 6] ^= 0x55;
    put("dot.png", bytes);
    const TexturePtr texture = textures::load("dot.png");
    ASSERT_TRUE(texture);
    EXPECT_EQ(seen(texture), clear);
    EXPECT_NE(log.find("dot.png"), std::string::npos) << log;
}

TEST_F(TextureTest, WhatNobodySeesIsReadWhenItIsDrawnAllTheSame)
{
    put("dot.png", dot);
    // With frames not being drawn, the size must be known at once and the texels must come when
    // asked for.
    stage::drawFrames(false);
    const TexturePtr texture = textures::load("dot.png");
    EXPECT_EQ(texture->size(), Size(1, 1));
    EXPECT_EQ(seen(texture), red);
}

TEST_F(TextureTest, TheCacheKeepsWhatIsHeldOrShown)
{
    for (const char* name : {"shown.png", "held.png", "unused.png", "dropped.png"})
        put(name, dot);
    const TexturePtr shown = textures::load("shown.png");
    EXPECT_EQ(textures::load("shown.png"), shown);
    // Holding puts the picture into the cache without a separate load.
    textures::hold("held.png");
    textures::load("unused.png");
    const TexturePtr dropped = textures::load("dropped.png");
    EXPECT_EQ(textures::names().size(), 4u);

    // Removes just unused.png, whose pointer was not kept. dropped.png is still in use and has to
    // be dropped by name; an unknown name changes nothing.
    textures::dropUnused();
    textures::drop("dropped.png");
    textures::drop("never seen.png");
    EXPECT_EQ(textures::names(), (std::vector{folder + "package/held.png", folder + "package/shown.png"}));
    EXPECT_EQ(seen(dropped), red);
    // The old pointer still draws, but a new load makes a new texture.
    EXPECT_NE(textures::load("dropped.png"), dropped);

    files::forget(); // an asset update; what is held is so for the whole run
    // No pointer is kept here, yet the texture stays, because the hold outlasts forget(). The
    // shown one is no longer listed, although its pointer is still there.
    textures::load("held.png");
    textures::dropUnused();
    EXPECT_EQ(textures::names(), std::vector{folder + "package/held.png"});
}

TEST_F(TextureTest, ANewFileIsSeenOnceTheOldPictureIsDropped)
{
    put("card.png", dot);
    const TexturePtr old = textures::load("card.png");
    put("card.png", image(1, 1, {green}));
    // The cache answers by name and does not notice the changed file.
    EXPECT_EQ(seen(textures::load("card.png")), red);
    textures::drop("card.png");
    EXPECT_EQ(seen(textures::load("card.png")), green);
    EXPECT_EQ(seen(old), red);
}

TEST_F(TextureTest, LoadsInTheBackgroundAndReportsOnTheMainThread)
{
    put("a.png", dot);
    put("bad.png", "bad");
    std::vector<std::string> reports;
    const auto load = [&](const char* name) {
        textures::loadInBackground(name, [&reports, name, main = std::this_thread::get_id()](bool loaded) {
            EXPECT_TRUE(std::this_thread::get_id() == main);
            reports.push_back(name + std::string(loaded ? " loaded" : " failed"));
        });
    };
    load("a.png");
    load("bad.png");
    load("missing.png");
    EXPECT_TRUE(reports.empty()); // never inside the call
    waitForBackground();
    // The readings may end in any order.
    std::ranges::sort(reports);
    EXPECT_EQ(reports, (std::vector<std::string>{"a.png loaded", "bad.png failed", "missing.png failed"}));

    // The load must be answered from the cache. The failure is then still waiting and is taken
    // back with a count of 0, so that it hits no later reading.
    files::failNext(files::Operation::read); // which a second reading would run into
    EXPECT_TRUE(textures::load("a.png"));
    files::failNext(files::Operation::read, 0);
}

TEST_F(TextureTest, PicturesComeBackWhenTheGraphicsContextWasLost)
{
    put("a.png", dot);
    // One can be read again from its file; the other was made from pixels and has no file to come
    // back from.
    const TexturePtr loaded = textures::load("a.png"), made = textureOf(image(1, 1, {blue}));
    const auto look = [&] { return std::vector{seen(loaded), seen(made)}; };
    const std::vector before{red, blue};
    EXPECT_EQ(look(), before);
    textures::contextLost();
    EXPECT_EQ(look(), before);
    stage::close(); // everything on the graphics card goes
    stage::open(small);
    EXPECT_EQ(look(), before);
}

// Four bits a channel give steps of 255 / 15 = 17: 100 becomes 6 * 17 = 102 and 200 becomes 12 *
// 17 = 204. The setting is off again before drawing, so it counts at the time of loading.
TEST_F(TextureTest, SixteenBitPicturesHaveSixteenShadesAChannel)
{
    put("a.png", image(1, 1, {{100, 200, 255}}));
    textures::use16Bit(true);
    const TexturePtr texture = textures::load("a.png");
    textures::use16Bit(false);
    EXPECT_EQ(seen(texture), (Rgba{102, 204, 255}));
}
