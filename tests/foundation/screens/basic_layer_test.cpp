// What all screens can do.
#include "foundation/screens/basic_layer.h"

#include "engine/widgets/image.h"
#include "foundation/popups/offers.h"
#include "foundation/support.h"

namespace {

struct BasicLayerTest : GameTest { };

}

TEST_F(BasicLayerTest, PlacesItemsInAGrid)
{
    // Items are counted from 1 and rows fill from the top, while y grows upwards. Seven items at
    // three a row make three rows, so item 1 stands two row steps up, at 2 * (80 + 10) = 180. Item
    // 6 is the third of the middle row, two column steps of 60 + 5 to the right.
    const basic_layer::Grid grid{
        .count = 7, .perRow = 3, .rowHeight = 80, .rowGap = 10, .columnWidth = 60, .columnGap = 5, .left = 7};
    EXPECT_EQ(basic_layer::getPosWithParams(grid, 1), (Vec2{7, 180}));
    EXPECT_EQ(basic_layer::getPosWithParams(grid, 6), (Vec2{7 + 2 * 65, 90}));
    EXPECT_EQ(basic_layer::getPosWithParams(grid, 7), (Vec2{7, 0}));
}

TEST_F(BasicLayerTest, WritesHoursToOneDecimal)
{
    // The clock is held and each number is how long ago the given time was. 4000 / 3600 is 1.11
    // and gives "1.1", whole hours lose their decimal, and a time still to come gives "0".
    const std::pair<double, std::string> cases[]{
        {5400, "1.5"}, {4000, "1.1"}, {7200, "2"}, {-50, "0"}, {0.1, "0.0"}};
    clocks::hold(1'700'000'000);
    for (const auto& [seconds, text] : cases)
        EXPECT_EQ(BasicLayer::getTimeDurationInHours(1'700'000'000 - seconds), text);
    clocks::release();
}

TEST_F(BasicLayerTest, OnlyPicturesThatExistReplaceAWidget)
{
    Widget root;
    auto& widget = root.make<Widget>();
    widget.setPosition(30, 40);
    EXPECT_FALSE(BasicLayer::replaceSpriteWithPicName(widget, "no-such-picture.png"));
    EXPECT_EQ(root.children().size(), 1u);
    const auto sprite = BasicLayer::replaceSpriteWithPicName(widget, "Panel-Plain.png");
    ASSERT_TRUE(sprite);
    EXPECT_EQ(sprite->position(), (Vec2{30, 40}));
    EXPECT_EQ(root.children().size(), 1u);
}

TEST_F(BasicLayerTest, ShowsTheLetterOfARank)
{
    Image image;
    BasicLayer::replaceRankSpriteWithIndex(image, 8);
    ASSERT_TRUE(image.picture());
    EXPECT_EQ(image.picture()->name, "Text-Character-S-ip.png");
    // Ranks outside the known ones leave the picture set for rank 8 in place.
    for (const int rank : {0, 10}) {
        BasicLayer::replaceRankSpriteWithIndex(image, rank);
        EXPECT_EQ(image.picture()->name, "Text-Character-S-ip.png");
    }
}

TEST_F(BasicLayerTest, ALayoutThatIsMissingNamesItself)
{
    EXPECT_THAT([] { BasicLayer("NoSuchScreen.json"); },
        testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr("NoSuchScreen.json")));
}
