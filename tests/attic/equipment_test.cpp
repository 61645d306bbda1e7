// The two designs that the game never opens.
#include "attic/equipment/equip_tiny_game.h"
#include "attic/equipment/equipment_layer.h"
#include "engine/widgets/bars.h"
#include "foundation/support.h"

namespace {

// Puts the equipment scene on the stage and plays with its five pieces by touch: dragging,
// changing tabs, ticking for sale and choosing one to upgrade. The tests find the pieces by
// walking the pages of the bag, so a piece that hangs elsewhere for a while isn't counted. The
// tiny game is opened above that scene and has to give it back unchanged.
class EquipPrototypeTest : public GameTest {
protected:
    EquipPrototypeTest()
    {
        stage::replace(std::make_shared<EquipmentScene>());
        frames(2);
    }

    // Those that the bag shows, in its order.
    static std::vector<EquipItem*> items()
    {
        std::vector<EquipItem*> found;
        for (const auto& page : scene().get<Node>("ScrollView_equips").children())
            for (const auto& child : page->children())
                if (auto* const item = dynamic_cast<EquipItem*>(child.get()))
                    found.push_back(item);
        return found;
    }
    static Node& scene() { return *stage::runningScene(); }
    static std::string text(std::string_view name) { return scene().get<Widget>(name).text(); }
    // A position is relative to the parent, and the parent changes during a drag. Screen points
    // can be compared before, during and after it.
    static Vec2 placeOf(const Node& item) { return item.parent()->screenPoint(item.position()); }
};

TEST_F(EquipPrototypeTest, ADraggedPieceReturnsToItsCell)
{
    EquipItem& item = *items().at(1);
    const Vec2 home = placeOf(item);
    // The finger lands 10 beside the centre, yet after the move the centre is expected right under
    // the finger: the piece jumps to it and doesn't keep the distance.
    stage::touchBegan(home + Vec2{10, 0});
    stage::frame();
    stage::touchMoved(home + Vec2{200, -100});
    stage::frame();
    EXPECT_EQ(placeOf(item), home + Vec2(200, -100));
    // While it is dragged the piece belongs to no page of the bag, so four are left; after the
    // flight home there are five again.
    EXPECT_EQ(items().size(), 4U);
    stage::touchEnded(home + Vec2{200, -100});
    pass(0.2);
    EXPECT_EQ(placeOf(item), home);
    EXPECT_EQ(items().size(), 5U);
}

TEST_F(EquipPrototypeTest, TabsShowTheirKind)
{
    tapOn("Button_xiezi");
    EXPECT_TRUE(items().empty());
    tapOn("Button_huju");
    EXPECT_EQ(items().size(), 5U) << "that is what all of them are";
}

TEST_F(EquipPrototypeTest, TickedPiecesAreCounted)
{
    tapOn("Button_sell");
    pass(0.3);
    // The second tap on piece 1 takes its tick away, so 0 and 2 remain: two pieces for 200
    // together.
    for (const int item : {0, 1, 2, 1})
        tapOn(*items().at(std::size_t(item)));
    EXPECT_EQ(text("equip_sell_num"), "2");
    EXPECT_EQ(text("equip_sell_totalprice"), "200");
    EXPECT_FALSE(scene().get<Widget>("Button_upgrade").visible());
    tapOn("Button_sell_return");
    tapOn("Button_upgrade");
    // When upgrading, a tap chooses the piece to work on instead of ticking it for sale.
    tapOn(*items().at(3));
    EXPECT_TRUE(scene().get<Widget>("Button_upgrade_ok").visible());
    EXPECT_EQ(dynamic_cast<EquipmentLayer&>(*scene().children().front()).equip_upgrade.get(), items().at(3));
    tapOn("Button_upgrade_return");
    tapOn("Button_sell");
    // The ticks for sale outlast the visit to the upgrade, and so does their number.
    EXPECT_TRUE(items().at(2)->getCheckBoxSelected());
    EXPECT_EQ(text("equip_sell_num"), "2");
    tapOn("Button_back");
    EXPECT_TRUE(scene().children().empty());
}

TEST_F(EquipPrototypeTest, TheTinyGameLeavesItsSceneAgain)
{
    // Kept to compare by address at the end, which shows that the same layer is back and not a new
    // one.
    EquipmentLayer* const below = dynamic_cast<EquipmentLayer*>(scene().children().front().get());
    // openLayer finds a layer by its name, so the name has to be registered first.
    SceneManager::registerLayer("TinyGameStartLayer", TinyGameStartLayer::create);
    SceneManager::openLayer("TinyGameStartLayer");
    frames(2);
    tapOn("Button_startgame");
    const Vec2 middle = scene().get<Widget>("ImageView_icon").position();
    const Node &green = scene().get<Widget>("ImageView_greencircle"),
               &big = scene().get<Widget>("ImageView_bigcircle");
    const double radius = vec::distance(middle, green.position());
    // Turns the starting offset about the middle by the degrees expected and compares places. The
    // big circle makes 180 degrees a second one way, the green one 36 the other way. The tolerance
    // of 0.15 of the green circle's radius is about 9 degrees on its path.
    const auto goesRound = [&](const Node& circle, double degrees, double seconds) {
        const Vec2 from = circle.position() - middle;
        pass(seconds);
        const Vec2 expected = middle + vec::rotated(from, degrees * 3.14159265 / 180);
        EXPECT_LT(vec::distance(circle.position(), expected), radius * 0.15);
    };
    goesRound(big, 90, 0.5);
    goesRound(green, -90, 2.5);
    // Giving up has to stop the circles as well as show the result, and a tap then closes the
    // game.
    tapOn("TinyGameEquip/Button_giveup");
    const Vec2 stopped = big.position();
    pass(0.5);
    EXPECT_EQ(big.position(), stopped);
    EXPECT_EQ(text("Label_time_reduce"), "100");
    EXPECT_EQ(scene().get<LoadingBar>("LoadingBar_result").percent(), 10);
    stage::tap(stage::middle());
    frames(2);
    EXPECT_EQ(scene().children().front().get(), below) << "only one scene has gone";
}

}
