// The roster's card looks the same with its baked pictures as with the stretched ones.
#include "engine/layouts/layout.h"
#include "engine/sprites/canvas.h"
#include "foundation/screens/mylib.h"
#include "foundation/support.h"

namespace {

struct CardsTest : GameTest {
    // How many stretched pictures there are, and what the card looks like.
    static std::pair<int, Pixels> look(const std::shared_ptr<Widget>& card)
    {
        card->setAnchor({0, 0});
        card->setPosition(0, 0);
        Canvas canvas(150, 200);
        canvas.draw(*card);
        return {stretchedIn(*card), canvas.pixels()};
    }

    static int stretchedIn(const Node& node)
    {
        const auto* image = dynamic_cast<const Image*>(&node);
        int count = image && image->insets() ? 1 : 0;
        for (const auto& child : node.children())
            count += stretchedIn(*child);
        return count;
    }
};

}

TEST_F(CardsTest, StretchedPicturesAreBaked)
{
    mylib::preHandleNodeWidgetPlayerCenter();
    const auto [stretched, drawn] = look(layouts::load("Players_Dormitory_Information_Player.json"));
    const auto [left, baked] = look(mylib::getNodeWidgetPlayerCenter()->clone());
    EXPECT_GT(stretched, 0);
    EXPECT_EQ(left, 0);
    ASSERT_EQ(drawn.rgba.size(), baked.rgba.size());
    double difference = 0; // pictures between pixels are smoothed a little differently
    for (std::size_t i = 0; i < drawn.rgba.size(); ++i)
        difference += std::abs(drawn.rgba[i] - baked.rgba[i]) * drawn.rgba[i | 3] / 255.0;
    EXPECT_LT(difference / double(drawn.rgba.size()), 0.5);
}
