// Pictures made while the game runs take the place of packaged ones.
#include "foundation/effects/run_time_atlas.h"

#include "engine/pictures/atlas.h"
#include "engine/support_pictures.h"

using testing::HasSubstr;
using testing::StartsWith;

namespace {

// Makes atlases at run time from single images and a packaged base, and reads back the text that
// was written. Each call rewrites the same tmp.atlas, so a test has to look at the text before it
// makes the next one. The name of that file is returned on success and an empty one on failure, in
// which case the earlier file stays as it was.
class RunTimeAtlasTest : public PicturesTest {
protected:
    RunTimeAtlasTest() { put("base.atlas", std::string("base.png\ncard\n  xy: 0, 0\n  size: 1, 1\n")); }

    static Pixels grey(int width, int height)
    {
        return {width, height, std::vector<std::uint8_t>(std::size_t(width * height) * 4, 128)};
    }
    // A file that was never written gives a word that no expected text contains.
    static std::string written() { return files::read("tmp.atlas").value_or("nothing"); }
};

}

TEST_F(RunTimeAtlasTest, AnEntryStandsBeforeTheBaseAndWins)
{
    put("face.png", grey(3, 2));
    EXPECT_EQ(cFX::createAtlasFile("base.atlas", "card", "face.png"), "tmp.atlas");
    // The new entry takes its size from the image and comes first, then the base follows
    // unchanged. Both have a region called card.
    EXPECT_EQ(written(),
        "\nface.png\nsize: 3,2\nformat: MARK_FOR_NON_PREMUL_ALPHA\nfilter: Linear,Linear\nrepeat: none\n"
        "card\n  rotate: false\n  xy: 0, 0\n  size: 3, 2\n  orig: 3, 2\n  offset: 0, 0\n  index: -1\n\n"
        "\nbase.png\ncard\n  xy: 0, 0\n  size: 1, 1\n");
    // Of two regions with one name the first counts, which is why the entry goes before the base.
    EXPECT_EQ(atlases::load("tmp.atlas")->at("card").image, "face.png");
}

TEST_F(RunTimeAtlasTest, ARewrittenImageIsReadAfresh)
{
    ASSERT_TRUE(files::write("tmp/face.png", grey(3, 2).toPng()));
    cFX::createAtlasFile("base.atlas", "card", "face.png");
    // The same name now has another size, so a size remembered from the first call would show.
    ASSERT_TRUE(files::write("tmp/face.png", grey(5, 4).toPng()));
    cFX::createAtlasFile("base.atlas", "card", "face.png");
    EXPECT_THAT(written(), HasSubstr("size: 5,4\n"));
}

TEST_F(RunTimeAtlasTest, NumberedImagesFollowEachOther)
{
    for (int i = 1; i <= 3; ++i)
        put("lotto" + std::to_string(i) + ".png", grey(i, 1));
    // The number goes before the extension of the image and after the name of the region:
    // lotto3.png becomes cards/003. Four are asked for and three exist, which still makes an
    // atlas.
    EXPECT_EQ(cFX::createAtlasFile("base.atlas", "cards/00", "lotto.png", 4), "tmp.atlas");
    const std::string text = written();
    const std::size_t first = text.find("lotto1.png"), second = text.find("lotto2.png"),
                      third = text.find("lotto3.png"), base = text.find("base.png");
    EXPECT_LT(first, second);
    EXPECT_LT(second, third);
    EXPECT_LT(third, base);
    EXPECT_THAT(text, HasSubstr("\ncards/003\n"));
    EXPECT_THAT(log, HasSubstr("!!!! create base.atlas failed !!!!")); // there is no fourth
}

TEST_F(RunTimeAtlasTest, FractionsOfASizeAreDropped)
{
    // Cut off, not rounded: 30.9 becomes 30.
    EXPECT_THAT(run_time_atlas::entry("a.png", "a", {120.5, 30.9}), HasSubstr("\nsize: 120,30\n"));
}

// The skeleton then wears its own atlas, and no other one's pictures.
TEST_F(RunTimeAtlasTest, WithoutImagesBaseOrRoomThePackagedAtlasIsUsed)
{
    put("face.png", grey(3, 2));
    // A good atlas is written first, so that the failures below have something they could spoil.
    cFX::createAtlasFile("base.atlas", "card", "face.png");
    const std::string before = written();
    EXPECT_EQ(cFX::createAtlasFile("base.atlas", "card", "missing.png"), "");
    EXPECT_EQ(cFX::createDrawCardAtlasFile({}), "");
    EXPECT_EQ(cFX::createTeamSelectAtlasFile(), "");
    EXPECT_EQ(cFX::createVSAtlasFile(), "");
    EXPECT_EQ(cFX::createAtlasFile("missing.atlas", "card", "face.png"), "");
    EXPECT_THAT(log, HasSubstr("there is no atlas missing.atlas"));
    // Has to come directly before the call that is meant to fail, since it concerns the next
    // write. Image and base are both there this time.
    files::failNext(files::Operation::write);
    EXPECT_EQ(cFX::createAtlasFile("base.atlas", "card", "face.png"), "");
    EXPECT_EQ(written(), before);
}

TEST_F(RunTimeAtlasTest, FixedCompositionsNameTheirRegions)
{
    // Any text will do as a base, as it is only copied behind the entries.
    put("choukaxin.atlas", std::string("base"));
    put("VS.atlas", std::string("base"));
    for (const char* image : {"tmp_card_img_4.png", "JRV-Newbie-LOGO-30-ip.png", "tmp_img_vs_25.png",
             "tmp_img_team_1.png", "tmp_img_team_2.png"})
        put(image, grey(1, 1));

    ASSERT_EQ(cFX::createDrawCardAtlasFile(4), "tmp.atlas");
    EXPECT_THAT(written(), StartsWith("tmp_card_img_4.png\n"));
    EXPECT_THAT(written(), HasSubstr("\n003\n"));
    // The entry's own blank line and the one before the base, then the base itself.
    EXPECT_THAT(written(), testing::EndsWith("index: -1\n\n\nbase"));

    ASSERT_EQ(cFX::createTeamSelectAtlasFile(), "tmp.atlas");
    EXPECT_THAT(written(), HasSubstr("\nqiudui_log/JRV-Newbie-LOGO-30-ip\n"));
    // This composition has no base, so the text ends with its last entry.
    EXPECT_THAT(written(), testing::EndsWith("index: -1\n\n"));

    ASSERT_EQ(cFX::createVSAtlasFile(), "tmp.atlas");
    const std::string text = written();
    // The number's region stands between those of the two teams.
    EXPECT_LT(text.find("\nVS/a\n"), text.find("\nVS/25\n"));
    EXPECT_LT(text.find("\nVS/25\n"), text.find("\nVS/b\n"));
}
