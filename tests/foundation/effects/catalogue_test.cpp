// The catalogue of effects, and that the asset package has them all.
#include "foundation/effects/effects.h"

#include <set>

#include "engine/support_pictures.h"
#include "foundation/data/data_state.h"
#include "foundation/effects/samples.h"

namespace {

// Digits are squares whose red says which digit they are; signs are green, the first one darkest.
class DigitsTest : public PicturesTest {
protected:
    DigitsTest()
    {
        constexpr int side = 4; // neighbours must not shine in
        // Room for 30 squares: ten digits in two styles and at most ten signs. More signs would be
        // painted beyond the end of the pixels, so side * 30 has to grow with the list of names.
        Pixels colours{side * 30, side, std::vector<std::uint8_t>(side * side * 30 * 4)};
        std::string atlas = "colours.png\n";
        int count = 0;
        const auto region = [&](const std::string& name, int red, int green) {
            // Squares stand side by side, so the third starts at x = 8. Atlas, attachments and
            // pixels all go by the same count, which therefore rises only at the end.
            atlas += name + "\n  xy: " + std::to_string(count * side) + ", 0\n  size: 4, 4\n";
            attachments += (count ? ", \"" : "\"") + name + "\": {\"size\": [6, 6]}";
            for (int x = count * side; x < (count + 1) * side; ++x)
                for (int y = 0; y < side; ++y) {
                    std::uint8_t* const texel = &colours.rgba[std::size_t(y * colours.width + x) * 4];
                    texel[0] = std::uint8_t(red);
                    texel[1] = std::uint8_t(green);
                    texel[3] = 255;
                }
            ++count;
        };
        for (int digit = 0; digit < 10; ++digit) {
            // The two styles differ by 100: a 7 is 170 in this one and 70 in the other, so a test
            // sees which was used.
            region("buff/shuzi/" + std::to_string(digit), digit * 10 + 100, 0);
            region("goumaijinbi/" + std::to_string(digit), digit * 10, 0);
        }
        int sign = 0;
        // Signs have no red, and their green rises by 10 each, so the second name reads as 20.
        for (const std::string_view name : cFX::skill_property_attachment_name)
            region(std::string(name), 0, ++sign * 10);
        put("colours.png", colours);
        // Both skeletons find the same regions, though each takes its own atlas by name.
        for (const char* name : {"buff", "goumaijinbi"})
            put(std::string(name) + ".atlas", atlas);
    }

    // Writes a skeleton with one bone for each slot, 12 apart. All slots start with a 9 of the
    // first style, which reads as 190, so a slot that the effect forgets to fill is noticed.
    void makeSkeleton(
        const std::string& name, const std::vector<std::string>& slots, const std::string& clips)
    {
        std::string bones = R"({"name": "root"})", shown;
        for (std::size_t i = 0; i < slots.size(); ++i) {
            const std::string bone = "b" + std::to_string(i);
            bones += R"(, {"name": ")" + bone + R"(", "at": [)" + std::to_string(i * 12) + ", 0]}";
            shown += (i ? ", " : "") + std::string(R"({"name": ")") + slots[i] + R"(", "bone": ")" + bone
                + R"(", "attachment": "buff/shuzi/9"})";
        }
        put(name + ".json",
            "{\"bones\": [" + bones + "], \"slots\": [" + shown + "], \"attachments\": {" + attachments
                + "}, \"clips\": {" + clips + "}}");
    }

    // What the slots show: their colour's only part, or -1.
    static std::vector<int> shownBy(const EffectPtr& effect, double scale, int slots)
    {
        effect->setPosition(10, 10);
        const Pixels pixels = drawn(*effect, 60, 20);
        std::vector<int> shown;
        for (int i = 0; i < slots; ++i) {
            // The middle of each slot: at scale 0.5 they lie at x = 10, 16, 22 and 28.
            const Rgba colour = at(pixels, 10 + int(i * 12 * scale), 10);
            // One of red and green is always 0 in these squares, so the sum keeps the value. Alpha
            // tells an empty slot from a 0 of the second style, which is black.
            shown.push_back(colour.alpha ? colour.red + colour.green : -1);
        }
        return shown;
    }

    // Filled by the constructor with one JSON member for each region, and put into each skeleton
    // by makeSkeleton.
    std::string attachments;
};

}

TEST_F(DigitsTest, AttributesChangeByThreeDigitsBesideTheirSign)
{
    makeSkeleton("buff", {"buff/10/2fen", "buff/shuzi/+2", "buff/shuzi/+3", "buff/shuzi/+4"},
        R"("shuxing+abc": {}, "shuxing-abc": {})");
    constexpr double scale = 0.5;
    // The sign comes first, then 25 filled up to three digits: 0, 2 and 5 read as 100, 120 and
    // 150.
    EXPECT_THAT(shownBy(cFX::createUpFX(2, 25), scale, 4), testing::ElementsAre(20, 100, 120, 150));
    EXPECT_THAT(shownBy(cFX::createUpFX(10, 7), scale, 4), testing::ElementsAre(100, 100, 100, 170));
    // Of a longer number the last three digits remain: 1234 shows 234.
    EXPECT_THAT(shownBy(cFX::createDownFX(1, 1234), scale, 4), testing::ElementsAre(10, 120, 130, 140));
}

TEST_F(DigitsTest, LuckWithGoldShowsAsManyDigitsAsItNeeds)
{
    makeSkeleton("goumaijinbi", {"goumaijinbi/0", "goumaijinbi/1", "goumaijinbi/2"}, R"("X0": {})");
    // A single digit takes the middle slot and empties the others.
    EXPECT_THAT(shownBy(cFX::createGoldCritEffect(5), 1, 3), testing::ElementsAre(-1, 50, -1));
    // Two digits take the last two slots.
    EXPECT_THAT(shownBy(cFX::createGoldCritEffect(12), 1, 3), testing::ElementsAre(-1, 10, 20));
    // Three digits fill all slots and are in the other style, hence 110, 150 and 100 instead of
    // 10, 50 and 0.
    EXPECT_THAT(shownBy(cFX::createGoldCritEffect(150), 1, 3), testing::ElementsAre(110, 150, 100));
}

namespace {

class CatalogueTest : public StageTest {
protected:
    CatalogueTest() { files::start(BUILD_DIR "/kit", folder); }
    void TearDown() override
    {
        // The stage goes first, then the state, and the files last.
        StageTest::TearDown();
        global_data::state = {};
        std::filesystem::remove_all(folder);
    }
    // The process id keeps tests that run at the same time out of each other's folder.
    const std::string folder = testing::TempDir() + "catalogue_" + std::to_string(getpid());
};

}

TEST_F(CatalogueTest, KindsThatThereAreNotMakeNoEffect)
{
    // Each call stands beside its result as text, so that a failure says which one it was.
    const std::vector<std::pair<std::string, EffectPtr>> all{{"createScoutBuy(7)", cFX::createScoutBuy(7)},
        {"createGuideDialog(3)", cFX::createGuideDialog(3)}, {"createEquipAni(3)", cFX::createEquipAni(3)},
        {"createArrowAni(0)", cFX::createArrowAni(0)},
        {"createLeagueAnimation(4)", cFX::createLeagueAnimation(4)},
        {"createBackToBackBaoXiang(5)", cFX::createBackToBackBaoXiang(5)},
        {"createGodSnatchAni(5)", cFX::createGodSnatchAni(5)},
        {"createGodComposeAni(2)", cFX::createGodComposeAni(2)},
        {"createGodComposeAni(6)", cFX::createGodComposeAni(6)}, {"createGiftAni(3)", cFX::createGiftAni(3)}};
    for (const auto& [call, effect] : all)
        EXPECT_EQ(effect, nullptr) << call;
    // Screens need not ask.
    cFX::addAnimationEndEventHandle(nullptr, [] {});
    EXPECT_EQ(inMiddle(*scene, EffectPtr()), nullptr);
}

TEST_F(CatalogueTest, ArgumentsChooseTheClip)
{
    // Has to be there before the effects are made. The two players differ in rank_id alone, and
    // their ids are accepted as numbers and as text.
    global_data::state.fields[global_data::DATA::player_data]
        = {{"7", {{"rank_id", 2}}}, {"8", {{"rank_id", 3}}}};
    const std::vector<std::pair<EffectPtr, std::string>> all{{cFX::createScoutLight(1), "hengguang"},
        {cFX::createScoutLight(5), "xuanguang"}, {cFX::createPowerUpAni(1), "tilishengchan"},
        {cFX::createPowerUpAni(9), "tililingqu"}, {cFX::createGPPlayer(7, 2), "GP_O"},
        {cFX::createGPPlayer(7, 3), "jihuo"}, {cFX::createMatchQuarterLoading(3), "03jie"},
        {cFX::createMatchQuarterLoading(5), "guanjianshike"}, {cFX::createJunshiSkillShow("510001"), "4011"},
        {cFX::createDrawCardNew(1, 4), "chouka_l"}, {cFX::createDrawCardNew(1, 5), "chouka_P"},
        {cFX::createDrawPlayerNew(7), "A_S_"}, {cFX::createDrawPlayerNew("8"), "B_C_"},
        {cFX::createBoxLighting(), "baoxiang_light"}, {cFX::createStarEffect(2), "shengli_2X"}};
    for (const auto& [effect, clip] : all)
        EXPECT_EQ(effect->skeleton.clip(), clip);
}

// A clip that is missing passes within its first moment.
TEST_F(CatalogueTest, ThePackageHasEveryClip)
{
    // A set, because a creator may have several samples and is to count once.
    std::set<std::string_view> creators;
    for (const cFX::Sample& sample : cFX::samples()) {
        creators.insert(sample.creator);
        for (const EffectPtr& effect : sample.make()) {
            ASSERT_TRUE(effect) << sample.creator;
            bool passed = false;
            // Listens before the clip is started again, so that a completion in the very first
            // moment isn't missed.
            effect->skeleton.onEvent(
                [&](const SkeletonEvent& event) { passed |= event.type == SkeletonEvent::Type::complete; });
            // Played without a loop, whatever the sample chose, from its beginning.
            effect->skeleton.play(effect->skeleton.clip(), false);
            effect->skeleton.advance(0.1);
            EXPECT_FALSE(passed) << sample.creator << ' ' << effect->skeleton.clip();
        }
    }
    // Catches a creator whose samples were dropped. Adding a creator to the samples means raising
    // this number.
    EXPECT_EQ(creators.size(), 118u);
}
