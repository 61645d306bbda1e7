/*
 * Runs shader programs over a one-pixel sprite and reads back the colour. Programs are registered
 * under a name with their two files, and are built when something is first drawn with them, so
 * faults show up after seen() and not after add(). Further tests watch how often a node is redrawn
 * and what is left of a program after a lost graphics context.
 */
#include "engine/pictures/program.h"

#include "core/clock.h"
#include "engine/support_pictures.h"

namespace {

class ProgramTest : public PicturesTest {
protected:
    // The sprite is shared by all calls within a test, so a second texture set on it stays for the
    // calls that follow.
    Rgba seen(const std::shared_ptr<Program>& program)
    {
        sprite.setAnchor({0, 0});
        sprite.setProgram(program);
        return at(drawn(sprite, 1, 1), 0, 0);
    }

    static std::shared_ptr<Program> addGame(const std::string& name)
    {
        return programs::add("shader_" + name, name + ".vsh", name + ".fsh");
    }

    // The usual luma weights give 0.299 * 200 + 0.587 * 100 + 0.114 * 50 = 124.2.
    static constexpr Rgba shade{200, 100, 50}, grey{124, 124, 124};
    Sprite sprite{pictureOf(image(1, 1, {shade}))};
};

}

TEST_F(ProgramTest, TheGamesPrograms)
{
    const TexturePtr mask = textureOf(image(1, 1, {{255, 255, 255, 0}}));
    EXPECT_EQ(seen(addGame("gray")), grey);
    EXPECT_EQ(seen(addGame("player_mask")), shade); // without a mask all of it is shown
    EXPECT_EQ(seen(addGame("gray_mask")), grey);
    // The mask's alpha is 0, so both mask programs now hide everything, while the plain look takes
    // no notice of it.
    sprite.setSecondTexture(mask);
    EXPECT_EQ(seen(programs::get("shader_player_mask")), clear);
    EXPECT_EQ(seen(programs::get("shader_gray_mask")), clear);
    EXPECT_EQ(seen(programs::get(programs::plain)), shade);
    EXPECT_EQ(seen(nullptr), shade);
    EXPECT_FALSE(programs::get("shader_none"));
}

TEST_F(ProgramTest, APulseGoesOnWithoutAnythingElseChanging)
{
    struct Counter : Sprite {
        using Sprite::Sprite;
        void draw(Painter& painter) override
        {
            Sprite::draw(painter);
            ++drawings;
        }
        int drawings = 0;
    };
    // From here on time moves by advance() alone, which makes the brightness levels repeatable.
    clocks::hold(1e9);
    auto& counter = scene->make<Counter>(*sprite.picture());
    frames(3);
    // Once the scene has settled, another frame must not draw the node again. With the pulsing
    // program each frame does, even though the clock stands still.
    const int still = counter.drawings;
    stage::frame();
    EXPECT_EQ(counter.drawings, still);
    counter.setProgram(addGame("sinBrightness"));
    frames(4);
    EXPECT_EQ(counter.drawings, still + 4);

    int darkest = 255, brightest = 0;
    // Walks through 1.2 seconds in steps of 0.1. The levels start from a red of 200, so both ends
    // of the pulse have to turn up among twelve samples.
    for (int step = 0; step < 12; ++step) {
        clocks::advance(0.1);
        const int level = seen(counter.program()).red;
        darkest = std::min(darkest, level);
        brightest = std::max(brightest, level);
    }
    clocks::release();
    EXPECT_LT(darkest, 210);
    EXPECT_EQ(brightest, 255);
}

TEST_F(ProgramTest, FaultyFilesGiveThePlainLookAndALogLine)
{
    put("broken.fsh", "void main() { gl_FragColor = nothing; }");
    const struct {
        const char *vertex, *fragment, *complaint;
    } cases[] = {
        {"missing.vsh", "gray.fsh", "missing.vsh"}, {"gray.vsh", "missing.fsh", "missing.fsh"},
        {"gray.vsh", "broken.fsh", "broken.fsh"},
        {"gray.vsh", "sinBrightness.fsh", "sinBrightness.fsh"}, // they don't link
    };
    for (const auto& [vertex, fragment, complaint] : cases) {
        log.clear();
        // The name is reused, so each add must bring in the new pair of files and not answer with
        // the previous program.
        const auto faulty = programs::add("faulty", vertex, fragment);
        EXPECT_EQ(log, "") << "it is built when something is drawn with it";
        EXPECT_EQ(seen(faulty), shade);
        EXPECT_NE(log.find(complaint), std::string::npos) << log;
    }
}

TEST_F(ProgramTest, ProgramsAreRebuiltInPlaceWhenTheContextWasLost)
{
    const auto gray = addGame("gray");
    EXPECT_FALSE(programs::contextWasRecreated());
    EXPECT_EQ(seen(gray), grey);
    textures::contextLost();
    // A second loss before the rebuild must not cancel the first.
    textures::contextLost();
    EXPECT_TRUE(programs::contextWasRecreated());
    programs::rebuild();
    EXPECT_FALSE(programs::contextWasRecreated());
    // The same object is kept, so whoever holds the pointer can go on drawing with it.
    EXPECT_EQ(programs::get("shader_gray"), gray);
    EXPECT_EQ(seen(gray), grey);
}
