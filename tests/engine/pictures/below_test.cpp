/*
 * Checks what a saved picture of the window shows at one corner pixel while something above the
 * red ground covers it, moves or goes away. The tests alternate changes to the scene with stage
 * frames, and the number of frames in between decides whether the ground may still be shown as it
 * was. Taking the picture shows pending changes, so no frame is needed before it.
 */
#include "core/files.h"
#include "engine/support_pictures.h"
#include "engine/widgets/scroll_view.h"

namespace {

// One green pixel, stored without alpha.
constexpr unsigned char greenPng[]{0x89, 'P', 'N', 'G', '\r', '\n', 0x1a, '\n', 0, 0, 0, 13, 'I', 'H', 'D',
    'R', 0, 0, 0, 1, 0, 0, 0, 1, 8, 2, 0, 0, 0, 0x90, 0x77, 0x53, 0xde, 0, 0, 0, 12, 'I', 'D', 'A', 'T', 8,
    0xd7, 0x63, 0x60, 0xf8, 0xcf, 0, 0, 2, 2, 1, 0, 0xaa, 0x2a, 0x9e, 0x27, 0, 0, 0, 0, 'I', 'E', 'N', 'D',
    0xae, 0x42, 0x60, 0x82};

class BelowTest : public PicturesTest {
protected:
    // The window's upper right corner, as the user sees it next.
    Rgba corner() const
    {
        stage::savePicture(folder + "window.png");
        return at(*Pixels::fromPng(*files::readExact(folder + "window.png")), 95, 63);
    }

    ColourLayer& ground = scene->make<ColourLayer>(Colour{255, 0, 0});
};

TEST_F(BelowTest, WhatAPictureHasCoveredIsSeenAsSoonAsThatHasGone)
{
    // The bytes contain zeros, so the length has to be given; as a C string they would end early.
    put("green.png", std::string(reinterpret_cast<const char*>(greenPng), sizeof greenPng));
    const auto cover = Sprite::create("green.png");
    cover->setScale(200);
    scene->add(cover);
    frames(3);
    EXPECT_EQ(corner(), green);
    // At 200 the one-pixel sprite reaches the corner, at 20 it does not.
    cover->setScale(20);
    EXPECT_EQ(corner(), red);
    cover->setScale(200);
    frames(3);
    cover->setOpacity(0);
    EXPECT_EQ(corner(), red);
}

TEST_F(BelowTest, WhatLiesBelowAPopupStandsStillWhileItsListScrolls)
{
    auto& popup = scene->make<Layer>();
    popup.make<ColourLayer>(Colour{0, 0, 0}, 128);
    auto& list = popup.make<ScrollView>(Size{40, 40});
    list.setPosition(40, 30);
    list.setInnerSize({40, 400});
    double percent = 0;
    // Each call moves the list by another 2 percent. The calls add up to 92, so the end is not
    // reached and each one is a real change.
    const auto scroll = [&] { list.jumpTo({.x = {}, .y = percent += 2}); };
    for (int n = 0; n < 3; ++n) {
        scroll();
        stage::frame();
    }
    // Black at opacity 128 leaves 255 * 127 / 255 = 127 of the ground's colour.
    const Rgba darkRed{127, 0, 0}, darkBlue{0, 0, 127};
    ground.setTint({0, 0, 255});
    // The list moves again after the tint has changed, so the ground is still seen in its old
    // colour.
    scroll();
    EXPECT_EQ(corner(), darkRed);
    stage::frame();
    EXPECT_EQ(corner(), darkBlue) << "the list has come to rest";

    for (int n = 0; n < 40; ++n) {
        scroll();
        stage::frame();
        if (n == 3)
            ground.setTint({255, 0, 0});
    }
    // The tint turned red after the fourth round; 36 rounds of steady scrolling later it must have
    // come through.
    scroll();
    EXPECT_EQ(corner(), darkRed) << "nothing stands still for long";
    scroll();
    popup.removeSelf();
    EXPECT_EQ(corner(), red);
}

}
