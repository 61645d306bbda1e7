// How rewards are revealed, the popup that shows them, and what equipment says of itself.
#include "engine/sprites/canvas.h"
#include "engine/sprites/sprite.h"
#include "engine/widgets/text_label.h"
#include "foundation/data/global_data.h"
#include "foundation/effects/effect.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/popups/get_gift_layer.h"
#include "foundation/support.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class RewardTest : public GameTest {
protected:
    RewardTest() { global_data::load(); }

    // Adds the popup to the scene high above the rest and returns it, so a test can go on looking
    // at it after it has left the scene.
    std::shared_ptr<get_gift_layer> open(const Value& rewards)
    {
        const auto popup = get_gift_layer::create(rewards);
        scene->add(popup, 999);
        return popup;
    }

    // The rewards in view: their names and where on the screen their middles are.
    struct Panel {
        std::string name;
        double x;
        // Lets the matchers compare whole panels, name and place together.
        bool operator==(const Panel&) const = default;
    };
    // A reward counts as in view once its name is fully opaque and its panel visible, so one that
    // is still fading in is left out. The middle is converted to screen coordinates, which takes
    // the scale of the parents into account.
    static std::vector<Panel> panelsOf(const Node& popup)
    {
        std::vector<Panel> panels;
        for (const auto& child : popup.children().front()->children())
            if (const auto* const name = child->find<Widget>("Label_Name"); name && name->opacity() == 255)
                if (child->visible())
                    panels.push_back({name->text(), child->screenPoint({child->size().width / 2, 0}).x});
        return panels;
    }
};

// Rewards come in two forms, with res_id and res_val or with item_template_id and item_count. The
// popup has to read both.
const Value gold{{"res_id", 1}, {"res_val", 500}}, diamonds{{"res_id", 2}, {"res_val", 5}};
const Value player{{"item_template_id", 100007}, {"item_count", 1}};

}

TEST_F(RewardTest, EquipmentTellsWhatEachAttributeGains)
{
    // Of levels that are listed twice the last strengthening counts, but the first refinement.
    global_data::god_strength["3"].set("str_lv", Value::list({0, 4, 4}));
    // Level 4 is listed twice, so strengthening adds 20 and not 10; the refinement of 2 below adds
    // 0.05 and not 0.5.
    global_data::god_strength["3"].set("strength_value_total", Value::list({0, 10, 20}));
    global_data::god_refine["3"].set("str_lv", Value::list({0, 2, 2}));
    global_data::god_refine["3"].set("refine_value_total", Value::list({0, 0.05, 0.5}));
    const auto sacred = [](double share) {
        return Value{
            {"flag", 8}, {"type_id", "7"}, {"grade", 3}, {"rebound", 100}, {"rebound_percentage", share}};
    };
    const Value plain{{"flag", 9.7}, {"type_id", 1}, {"disturb", 10}, {"disturb_value", 2}, {"rebound", 5}};
    const Value all{{"flag", 512}, {"type_id", 1}, {"disturb", 10}, {"value", 1.5}};
    // For ordinary equipment the gain is its value times the level: 2 * 3 = 6 on top of 10, or 1.5
    // * 3 = 4.5. The sacred piece is worked out as (100 + 20) * (1 + 0.1 + 0.05) = 138, a gain of
    // 38. At level 0 its own share still counts, 100 * 1.1 = 110, and without any gain the
    // brackets are dropped.
    const struct {
        Value row;
        int level, refinement;
        std::string text;
    } cases[]{
        {plain, 3, 0, "干扰: +16 ( 10+ 6 )\n篮板: +5 ( 5+ 0 )\n"},
        {plain, 0, 0, "干扰: +10\n篮板: +5\n"},
        {all, 3, 0, "全属性: +14.5 ( 10+ 4.5 )\n"},
        {sacred(0.1), 4, 2, "篮板: +138 ( 100+ 38 )\n"},
        {sacred(0.1), 0, 0, "篮板: +110 ( 100+ 10 )\n"},
        {sacred(0), 0, 0, "篮板: +100\n"},
    };
    for (const auto& [row, level, refinement, text] : cases) {
        global_data::equip.set("399999", row);
        const auto shown = IconManager::getEquipDesc(399999, level, refinement);
        EXPECT_EQ(shown.text, text);
        // The number of lines has to agree with the text, in which each line ends with a break.
        EXPECT_EQ(shown.lines, std::ranges::count(text, '\n'));
    }
}

TEST_F(RewardTest, ThePopupRevealsOneAfterTheOtherAndThenCloses)
{
    // The two from "items" and the one from "item_info" have to end up in one row of three.
    const auto popup = open({{"items", Value::list({gold, diamonds})}, {"item_info", player}});
    EXPECT_THAT(panelsOf(*popup), IsEmpty());
    std::vector<std::size_t> seen;
    const auto& button = popup->get<Widget>("Button");
    // Runs until the request that ends the reveal. The limit of 200 keeps a reveal that never ends
    // from hanging the test.
    for (int n = 0; n < 200 && requests.empty(); ++n) {
        EXPECT_FALSE(button.visible());
        // The button is still hidden, so tapping its place must not close the popup early.
        tapOn(button);
        const std::size_t count = panelsOf(*popup).size();
        // Notes a count only when it changes. The result 0, 1, 2, 3 shows that no two rewards
        // appeared together and none vanished again.
        if (seen.empty() || seen.back() != count)
            seen.push_back(count);
    }
    EXPECT_THAT(seen, ElementsAre(0, 1, 2, 3));
    const std::string name = global_data::player_data["100007"]["name"].text();
    // Three panels stand 200 apart around 480, the middle of a screen 960 wide.
    EXPECT_THAT(panelsOf(*popup), ElementsAre(Panel{"金币", 280}, Panel{"钻石", 480}, Panel{name, 680}));
    EXPECT_THAT(requests, ElementsAre("user.UserResValueReq"));
    EXPECT_TRUE(popup->parent()) << "the button waits for the last reward";
    tapOn("Button");
    EXPECT_FALSE(popup->parent());
}

TEST_F(RewardTest, APopupWithoutRewardsCanBeClosedAtOnce)
{
    const auto popup = open({{"items", Value::list()}});
    // With nothing to reveal the request goes out at once, and the button is ready without any
    // waiting.
    EXPECT_THAT(requests, ElementsAre("user.UserResValueReq"));
    tapOn("Button");
    EXPECT_FALSE(popup->parent());
}

TEST_F(RewardTest, GoodRewardsGlow)
{
    const Value item{{"res_id", 100007}, {"res_val", 1}};
    // Rank 2 still counts as good and rank 3 no longer does. The glow is recognised by a first
    // child that lies behind the others, at z -1.
    for (const int rank : {2, 3}) {
        global_data::player_data["100007"].set("rank_id", rank);
        const auto popup = open({{"items", Value::list({item})}});
        pass(3);
        const auto& panel = *popup->get<Node>("Label_Name").parent();
        EXPECT_EQ(panel.children().front()->z(), rank == 2 ? -1 : 0);
        // Without this the next round could find the label of the old popup.
        popup->removeSelf();
    }
}

TEST_F(RewardTest, ANewRevealTakesThePlaceOfTheOld)
{
    std::vector<std::string> done;
    // Makes hidden panels with the two parts that the reveal looks for by name. The scene owns
    // them; the gifts hold weak pointers, hence the lock() calls below.
    const auto panels = [&](int count) {
        std::vector<IconManager::Gift> gifts;
        for (int n = 0; n < count; ++n) {
            auto& panel = scene->make<Widget>();
            panel.setSize({100, 100});
            panel.setVisible(false);
            panel.make<Widget>().setName("Equipment");
            panel.make<TextLabel>().setName("Label_Name");
            gifts.push_back({std::static_pointer_cast<Widget>(panel.shared_from_this()), 1});
        }
        return gifts;
    };
    const auto first = panels(2), second = panels(2);
    IconManager::playGiftAniList(first, [&] { done.emplace_back("first"); });
    // Long enough for the first panel to show and too short for the second, so the old reveal is
    // broken off halfway: its second panel stays hidden and its callback is never called.
    pass(0.5);
    IconManager::playGiftAniList(second, [&] { done.emplace_back("second"); });
    pass(5);
    EXPECT_THAT(done, ElementsAre("second"));
    EXPECT_TRUE(first[0].panel.lock()->visible());
    EXPECT_FALSE(first[1].panel.lock()->visible());
    EXPECT_TRUE(second[1].panel.lock()->visible());

    IconManager::playGiftAniList(panels(1), [&] { done.emplace_back("gone"); });
    // The panels vanish in the middle of their reveal. Then the callback must not run, and neither
    // must that of an empty list, so the record below is unchanged.
    scene->removeChildren();
    pass(2);
    IconManager::playGiftAniList({}, [&] { done.emplace_back("empty"); });
    pass(2);
    EXPECT_THAT(done, ElementsAre("second"));
}

TEST_F(RewardTest, ADrawnPlayerLeavesTheStageAgain)
{
    int done = 0;
    IconManager::drawCardAni("100007", [&] { ++done; });
    pass(0.5);
    EXPECT_EQ(scene->children().size(), 1U);
    // By now the player's name must exist as a texture, wide enough to hold some writing.
    EXPECT_GT(textures::load("player_name_1.png")->size().width, 20);
    pass(6);
    // The callback has to come exactly once, and the scene must be as empty as before the draw.
    EXPECT_EQ(done, 1);
    EXPECT_THAT(scene->children(), IsEmpty());
}

TEST_F(RewardTest, SavesWidgetsForEffects)
{
    Widget& icon = scene->make<Widget>();
    icon.setSize({20, 10});
    icon.setPosition(300, 300);
    // Scale and position must not affect the saved picture, which is expected at the widget's own
    // 20 by 10.
    icon.setScale(3);
    // Covers just the left half, so the picture has one opaque and one transparent side to test.
    auto& red = icon.make<ColourLayer>(Colour{255, 0, 0});
    red.setSize({10, 10});
    red.setAnchor({0, 0});
    IconManager::savePng(icon, "tmp/god_piece_item.png");
    // The file was written below tmp/, yet it is found by its bare name.
    const auto saved = Sprite::create("god_piece_item.png");
    ASSERT_TRUE(saved);
    EXPECT_EQ(saved->size(), (Size{20, 10}));
    Canvas canvas(20, 10);
    saved->setAnchor({0, 0});
    canvas.draw(*saved);
    const Pixels pixels = canvas.pixels();
    // There are four bytes to a pixel and the fourth is the alpha. Index 3 belongs to the first
    // pixel, in the red half; 15 * 4 + 3 = 63 belongs to the sixteenth, in the empty half.
    EXPECT_EQ(pixels.rgba[3], 255);
    EXPECT_EQ(pixels.rgba[15 * 4 + 3], 0);
}

TEST_F(RewardTest, RewardsInAnyNumberKeepApartAndOnTheScreen)
{
    // Converts two opposite corners, so the rectangle includes the scale that a crowded popup
    // gives its panels.
    const auto area = [](const Node& node) {
        const Vec2 from = node.screenPoint({0, 0}),
                   to = node.screenPoint({node.size().width, node.size().height});
        return Rect{from, {to.x - from.x, to.y - from.y}};
    };
    for (const int count : {5, 7, 13}) {
        const Value many = Value::list();
        for (int i = 0; i < count; ++i)
            many.push({{"res_id", 407005}, {"res_val", 1}}); // it has a long name
        const auto popup = open({{"items", many}});
        std::vector<Rect> parts;
        for (const auto& child : popup->children().front()->children())
            for (const auto* part : {"Label_Name", "Equipment"})
                if (const auto* const found = child->findNode(part))
                    parts.push_back(area(*found));
        // Two parts for each reward, so 13 rewards must give 26 rectangles. This guards the loop
        // below from passing on an empty list.
        ASSERT_EQ(parts.size(), 2U * std::size_t(count));
        for (const Rect& part : parts) {
            EXPECT_GE(part.left(), 0);
            EXPECT_LE(part.right(), 960);
            // A rectangle always meets itself, so a count of 1 means that it meets no other.
            EXPECT_EQ(
                std::ranges::count_if(parts, [&](const Rect& other) { return part.intersects(other); }), 1)
                << count;
        }
        popup->removeSelf();
    }
}
