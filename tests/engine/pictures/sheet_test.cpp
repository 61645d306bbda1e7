/*
 * Writes small plist sheets into the test's files, loads them and looks their frames up by name.
 * The helpers nest: area() gives a field for frame(), whose results are joined for list(). Frames,
 * the load hook and the substitute are shared by the whole program, so what one test sets must be
 * taken back. A picture name may mean a frame or a file, and From selects which of them is looked
 * for.
 */
#include "engine/pictures/sheets.h"
#include "engine/support_pictures.h"

namespace {

class SheetTest : public PicturesTest {
protected:
    // The left half is red, the right half green, 4 x 2 pixels in all. Sheets in the ui folder
    // call it "a.png", as the name is taken relative to the sheet.
    SheetTest() { put("ui/a.png", image(4, 2, {red, red, green, green, red, red, green, green})); }
    // The tests' functions refer to their own local variables, which are gone by now; neither may
    // be called again.
    ~SheetTest() override
    {
        sheets::setHook({});
        pictures::setSubstitute({});
    }

    static std::string list(const std::string& picture, const std::string& frames)
    {
        return "<plist><dict><key>picture</key><string>" + picture + "</string><key>frames</key><dict>"
            + frames + "</dict></dict></plist>";
    }

    static std::string frame(const std::string& name, const std::string& fields)
    {
        return "<key>" + name + "</key><dict>" + fields + "</dict>";
    }

    // Four numbers: left, top, width and height in texels.
    static std::string area(const std::string& numbers)
    {
        return "<key>area</key><string>" + numbers + "</string>";
    }
};

}

TEST_F(SheetTest, FramesAreFoundByNameUntilTheirSheetGoes)
{
    put("ui/a.plist",
        list("a.png",
            frame("left.png", area("0 0 2 2"))
                + frame("turned.png",
                    area("2 0 2 1") + "<key>rotated</key><true/><key>trim</key><string>0.5 -1</string>"
                        + "<key>size</key><string>4 6</string>")));
    put("ui/b.plist", list("a.png", frame("left.png", area("2 0 2 2"))));
    // A file named like a frame; its size of 3 x 3 tells which of the two was found.
    put("left.png", image(3, 3, std::vector<Rgba>(9, blue)));

    EXPECT_TRUE(sheets::load("ui/a.plist"));
    // Loading a sheet again succeeds and does not list its frames twice.
    EXPECT_TRUE(sheets::load("ui/a.plist"));
    EXPECT_EQ(sheets::frames("ui/a.plist"), (std::vector<std::string>{"left.png", "turned.png"}));
    const auto turned = pictures::find("turned.png", From::frame);
    ASSERT_TRUE(turned);
    EXPECT_TRUE(turned->rotated);
    EXPECT_EQ(turned->trim, (Vec2{0.5, -1}));
    EXPECT_EQ(turned->original, (Size{4, 6}));

    // When nothing is found, the answer is a rectangle at (-1, -1), which equals none of those
    // expected.
    const auto left = [](From from) {
        const auto found = pictures::find("left.png", from);
        return found ? found->texels : Rect{{-1, -1}, {}};
    };
    const Rect first{{0, 0}, {2, 2}}, second{{2, 0}, {2, 2}}, file{{0, 0}, {3, 3}};
    // A frame goes before a file of the same name.
    EXPECT_EQ(left(From::either), first);
    EXPECT_EQ(left(From::file), file);
    // The sheet loaded last hides the equal name of the earlier one. Removing it brings the
    // earlier frame back, and with the last sheet gone only the file is left.
    sheets::load("ui/b.plist");
    EXPECT_EQ(left(From::frame), second);
    sheets::remove("ui/b.plist");
    EXPECT_EQ(left(From::frame), first);
    sheets::remove("ui/a.plist");
    EXPECT_FALSE(pictures::find("left.png", From::frame));
    EXPECT_EQ(left(From::either), file);
}

// A sheet without a usable picture fails as a whole; a bad frame costs only itself. An area from 3
// with width 2 would end at 5 in a picture 4 wide. "../ui/a.png" would lead to a picture that
// exists, yet it is refused for its path.
TEST_F(SheetTest, DamagedSheetsAreNamedInTheLogAndSoundFramesStay)
{
    const std::string fine = frame("fine.png", area("0 0 2 2"));
    const struct {
        std::string text;
        bool loads;
        std::string complaint;
    } cases[] = {
        {"<plist><dict>", false, "damaged"},
        {"", false, "damaged"},
        {"<plist/>", false, "no picture"},
        {list("b.png", fine), false, "no picture \"b.png\""},
        {list("../ui/a.png", fine), false, "refused"},
        {list("a.png", fine + frame("bad.png", area("3 0 2 2"))), true, "bad.png has an area outside"},
        {list("a.png", fine + frame("bad.png", area("-1 0 2 2"))), true, "bad.png has an area outside"},
        {list("a.png", fine + frame("bad.png", area("0 0 nan 2"))), true, "bad.png needs an area"},
        {list("a.png", fine + frame("bad.png", area("0 0 2"))), true, "bad.png needs an area"},
        {list("a.png", fine + frame("bad.png", "")), true, "bad.png needs an area"},
    };
    for (const auto& [text, loads, complaint] : cases) {
        put("ui/bad.plist", text);
        log.clear();
        EXPECT_EQ(sheets::load("ui/bad.plist"), loads) << text;
        EXPECT_NE(log.find("ui/bad.plist"), std::string::npos) << log;
        EXPECT_NE(log.find(complaint), std::string::npos) << log;
        EXPECT_EQ(pictures::find("fine.png", From::frame).has_value(), loads);
        // Otherwise fine.png of this case would still be found in the next one.
        sheets::remove("ui/bad.plist");
    }
    EXPECT_FALSE(sheets::load("none.plist"));
}

TEST_F(SheetTest, TheHookSeesEveryLoadAndMaySkipIt)
{
    put("ui/a.plist", list("a.png", frame("left.png", area("0 0 2 2"))));
    std::vector<std::string> asked;
    // Refuses the first load and allows the later ones, since the name is added before the count
    // is taken.
    sheets::setHook([&](std::string_view plist) {
        asked.emplace_back(plist);
        return asked.size() > 1;
    });
    EXPECT_FALSE(sheets::load("ui/a.plist"));
    EXPECT_FALSE(pictures::find("left.png", From::frame));
    EXPECT_TRUE(sheets::load("ui/a.plist"));
    // The hook is asked even though the sheet is already loaded, hence three entries.
    EXPECT_TRUE(sheets::load("ui/a.plist"));
    EXPECT_EQ(asked, std::vector<std::string>(3, "ui/a.plist"));
}

TEST_F(SheetTest, MissingPicturesHaveOneSubstitute)
{
    std::vector<std::string> missing;
    pictures::setSubstitute([&](std::string_view name) {
        missing.emplace_back(name);
        return std::string("ui/a.png");
    });
    EXPECT_EQ(pictures::orSubstitute("no.png")->name, "ui/a.png");
    EXPECT_EQ(pictures::orSubstitute("no frame", From::frame)->name, "ui/a.png");
    // Neither "x" nor an empty name reaches the function, as the list below shows; they simply
    // have no picture.
    EXPECT_FALSE(pictures::orSubstitute("x"));
    EXPECT_FALSE(pictures::orSubstitute(""));
    EXPECT_EQ(missing, (std::vector<std::string>{"no.png", "no frame"}));
    EXPECT_NE(log.find("no.png"), std::string::npos);
    EXPECT_NE(log.find("no frame"), std::string::npos);
    // Creating a sprite does not fall back on the substitute.
    EXPECT_FALSE(Sprite::create("no.png"));
}

TEST_F(SheetTest, AnAssetUpdateForgetsSheetsAndPictures)
{
    put("ui/a.plist", list("a.png", frame("left.png", area("0 0 2 2"))));
    sheets::load("ui/a.plist");
    // Frames and cached textures go together, and the sheet can then be read afresh.
    files::forget();
    EXPECT_FALSE(pictures::find("left.png", From::frame));
    EXPECT_TRUE(textures::names().empty());
    EXPECT_TRUE(sheets::load("ui/a.plist"));
    EXPECT_TRUE(pictures::find("left.png", From::frame));
}
