/*
 * Checks the node tree: the order of children, lookup by name, path and tag, the events on coming
 * and going, and how places, looks and copies pass from parent to child. A test builds a small
 * tree, changes it and compares names or noted events with an exact list. The witnesses share the
 * fixture's event list, so it shows the order across nodes, and their handlers change the tree in
 * the middle of an event. Removed nodes live until the frame ends, which lets such handlers go on
 * using them.
 */
#include "engine/support.h"

#include "engine/pictures/painter.h"
#include "engine/stage/actions.h"
#include "engine/support_witness.h"

using testing::ElementsAre;

namespace {

std::vector<std::string> names(const Node& parent)
{
    std::vector<std::string> names;
    for (const auto& child : parent.children())
        names.push_back(child->name());
    return names;
}

std::shared_ptr<Node> named(std::string_view name, int tag = -1)
{
    auto node = std::make_shared<Node>();
    node->setName(name);
    node->setTag(tag);
    return node;
}

struct NodeTest : StageTest {
    std::vector<std::string> events;
};

}

TEST_F(NodeTest, ChildrenStandByZThenInOrderOfAdding)
{
    Node& root = scene->make<Node>();
    root.add(named("a"), 5);
    root.add(named("b"), 0);
    root.add(named("c"), 5);
    root.add(named("d"), -1);
    EXPECT_THAT(names(root), ElementsAre("d", "b", "a", "c"));

    // Among equal z the order of adding decides, not the latest setZ: b, raised to 5 after c had
    // it, still stands before c, and a is back in front of both once it returns to 5.
    root.findNode("a")->setZ(100000);
    root.findNode("b")->setZ(5);
    EXPECT_THAT(names(root), ElementsAre("d", "b", "c", "a"));
    root.findNode("a")->setZ(5);
    EXPECT_THAT(names(root), ElementsAre("d", "a", "b", "c"));
}

TEST_F(NodeTest, ChildrenKeepTheirOrderHoweverManyComeAndGo)
{
    Node& root = scene->make<Node>();
    std::vector<std::shared_ptr<Node>> all;
    for (const char* name : {"a", "b", "c", "d", "e", "f", "g", "h"})
        all.push_back(named(name));
    for (const auto& node : all)
        root.add(node);
    // Coming back counts as a new adding, so b ends up behind g, while e with its z of 1 stays
    // last. With a and h gone and i at -1, the children at 0 are c, d, f, g, b.
    all[1]->removeSelf();
    all[7]->removeSelf();
    all[4]->setZ(1);
    root.add(all[1]);
    all[0]->detach();
    root.add(named("i"), -1);
    all[1]->removeSelf();
    root.add(all[1]);
    EXPECT_THAT(names(root), ElementsAre("i", "c", "d", "f", "g", "b", "e"));

    // Asked on the way out, the parent names those that are left.
    std::vector<std::string> left;
    // The handler runs inside removeSelf, when the parent's list has already let go of the node,
    // so neither c nor last is among the names it collects.
    auto& last = root.make<Witness<>>(events, "last");
    last.on = [&](const std::string& event) {
        if (event == "exit")
            left = names(root);
    };
    all[2]->removeSelf();
    last.removeSelf();
    EXPECT_THAT(left, ElementsAre("i", "d", "f", "g", "b", "e"));
    root.removeChildren();
    EXPECT_THAT(names(root), ElementsAre());
}

TEST_F(NodeTest, FindsDirectChildrenFirstThenDepthFirst)
{
    Node& root = scene->make<Node>();
    root.add(named("left"));
    root.add(named("right"));
    root.findNode("left")->add(named("deep"));
    // Only the node that is asked looks through its direct children first. Below them the search
    // follows one branch to its end, so star 1 under deep is met before star 2, although star 2
    // lies higher up.
    root.findNode("deep")->add(named("star", 1));
    root.findNode("left")->add(named("star", 2));
    EXPECT_EQ(root.findNode("star")->tag(), 1);
    root.findNode("right")->add(named("star", 3));
    EXPECT_EQ(root.findNode("star")->tag(), 1);
    root.add(named("star", 4));
    EXPECT_EQ(root.findNode("star")->tag(), 4);

    // Past the slash the search begins at left, whose direct child is star 2. A missing step gives
    // null, and a trailing blank is part of the name.
    EXPECT_EQ(root.findNode("left/star")->tag(), 2);
    EXPECT_EQ(root.findNode("left/none/star"), nullptr);
    EXPECT_EQ(root.findNode("star "), nullptr);
    EXPECT_EQ(root.child(4)->name(), "star");
    EXPECT_EQ(root.child(1), nullptr) << "tags are looked up among direct children only";
}

TEST_F(NodeTest, AskingForWhatIsMissing)
{
    Node& root = scene->make<Node>();
    root.setName("Mail.json");
    root.add(named("Row"));
    EXPECT_EQ(root.find<Node>("Button_Close"), nullptr);
    Node& standIn = root.maybe<Node>("Button_Close");
    standIn.removeSelf();
    EXPECT_EQ(&root.maybe<Node>("Button_2"), &standIn);
    try {
        root.get<Node>("Button_Close");
        FAIL();
    } catch (const std::runtime_error& error) {
        EXPECT_THAT(error.what(),
            testing::AllOf(testing::HasSubstr("Mail.json"), testing::HasSubstr("Button_Close")));
    }
    // Row exists but is a plain Node; a wrong type fails like a missing name.
    EXPECT_THROW(root.get<Scene>("Row"), std::runtime_error);
}

TEST_F(NodeTest, EntersWithinAddChildrenFirstAndLeavesParentsFirst)
{
    const auto parent = std::make_shared<Witness<>>(events, "parent");
    // Children enter before their parent, yet the parent's place already applies: (1, 1) in the
    // child is (30 + 1, 40 + 1) on the screen.
    parent->make<Witness<>>(events, "child").on = [&](const std::string& event) {
        if (event == "enter") {
            EXPECT_EQ(parent->children()[0]->screenPoint({1, 1}), Vec2(31, 41));
        }
    };
    parent->on = [&](const std::string& event) {
        if (event == "enter")
            parent->make<Witness<>>(events, "late");
    };
    parent->setPosition(30, 40);
    EXPECT_THAT(events, ElementsAre());
    scene->add(parent);
    EXPECT_THAT(events, ElementsAre("child enter", "parent enter", "late enter"));
    EXPECT_TRUE(parent->onStage());

    events.clear();
    parent->removeSelf();
    EXPECT_THAT(events,
        ElementsAre(
            "parent exit", "child exit", "late exit", "parent cleanup", "child cleanup", "late cleanup"));
    EXPECT_FALSE(parent->onStage());
    EXPECT_EQ(parent->parent(), nullptr);
}

TEST_F(NodeTest, MovingToAnotherParentKeepsActionsTimersAndEvents)
{
    Node& left = scene->make<Node>();
    Node& right = scene->make<Node>();
    Witness<>& card = left.make<Witness<>>(events, "card");
    int calls = 0;
    card.every(0.1, [&] { ++calls; });
    card.run(act::moveTo(0.2, {60, 0}));
    pass(0.1);
    // A move brings exit and enter but no cleanup, so the timer and the action go on where they
    // were: the second call comes after another 0.1 s, and the move of 0.2 s arrives at 60.
    right.add(card.shared_from_this());
    EXPECT_THAT(events, ElementsAre("card enter", "card exit", "card enter"));
    EXPECT_THAT(left.children(), testing::IsEmpty());
    pass(0.1);
    EXPECT_EQ(calls, 2);
    EXPECT_EQ(card.position(), Vec2(60, 0));
}

TEST_F(NodeTest, HandlersMayTearDownWhatTheyStandIn)
{
    struct {
        const char* name;
        std::function<void(Node& parent, Node& self)> deed;
    } const deeds[] = {
        {"itself", [](Node&, Node& self) { self.removeSelf(); }},
        {"its parent", [](Node& parent, Node&) { parent.removeSelf(); }},
        {"all children", [](Node& parent, Node&) { parent.removeChildren(); }},
        {"twice",
            [](Node& parent, Node& self) { self.removeSelf(), self.removeSelf(), parent.removeSelf(); }},
    };
    for (const std::string event : {"enter", "exit", "cleanup"}) {
        for (const auto& deed : deeds) {
            SCOPED_TRACE(event + " removes " + deed.name);
            events.clear();
            const int before = stage::counts().nodes;
            {
                // The block drops the test's own reference before nodes are counted. The handler
                // captures the parent by reference, since a captured shared pointer would make
                // parent and child keep each other alive.
                const auto parent = std::make_shared<Witness<>>(events, "parent");
                Witness<>& child = parent->make<Witness<>>(events, "child");
                child.on = [&](const std::string& now) {
                    if (now == event)
                        deed.deed(*parent, child);
                };
                scene->add(parent);
                parent->removeSelf();
            }
            for (const char* name : {"parent", "child"}) {
                const auto count
                    = [&](const std::string& what) { return std::ranges::count(events, name + what); };
                EXPECT_EQ(count(" enter"), count(" exit")) << name;
            }
            stage::frame();
            EXPECT_EQ(stage::counts().nodes, before);
        }
    }
}

TEST_F(NodeTest, WhatAHandlerPutsElsewhereDuringAMoveStaysThere)
{
    Node& goal = scene->make<Node>();
    Node& other = scene->make<Node>();
    Witness<>& card = scene->make<Witness<>>(events, "card");
    const auto kept = card.shared_from_this();
    card.on = [&](const std::string& event) {
        if (event == "exit")
            std::exchange(card.on, {}), other.add(kept);
    };
    // Taking the card from its old parent runs the handler in the middle of add. The handler has
    // put the card under other by then, so the outer add must give up, or two parents would list
    // the same child.
    goal.add(kept);
    EXPECT_EQ(card.parent(), &other);
    EXPECT_TRUE(goal.children().empty());

    // This time the handler hangs the goal below the card while the card is on its way into the
    // goal. Finishing the add would close a ring of parents, so the card stays without one and
    // only kept holds it.
    card.on = [&](const std::string& event) {
        if (event == "exit")
            card.add(goal.shared_from_this());
    };
    goal.add(kept); // by now the goal lies below the card
    EXPECT_EQ(goal.parent(), &card);
    EXPECT_EQ(card.parent(), nullptr);
}

TEST_F(NodeTest, RemovedNodesLiveUntilTheFrameEnds)
{
    std::weak_ptr<Node> weak;
    bool alive = false;
    {
        Node& node = scene->make<Node>();
        weak = node.weak_from_this();
        // The running function belongs to the node, so the node has to outlive its own removal
        // until the function has returned.
        node.after(0, [&] {
            node.removeSelf();
            alive = !weak.expired();
        });
    }
    stage::frame();
    EXPECT_TRUE(alive);
    EXPECT_TRUE(weak.expired());
}

TEST_F(NodeTest, ScreenPointsGoThroughScaledTurnedAndMirroredParents)
{
    Node& parent = scene->make<Node>();
    parent.setPosition(100, 50);
    parent.setRotation(90); // clockwise: x now points down
    parent.setScale(2, 1);
    Node& child = parent.make<Node>();
    child.setSize({10, 20});
    child.setAnchor({0, 0});
    child.setPosition(5, 7);
    child.setScale(-1, 1);
    // The mirrored child puts (3, 4) at (5 - 3, 7 + 4) = (2, 11). The parent's scale makes that
    // (4, 11), the clockwise quarter turn makes it (11, -4), and the parent's position is added
    // last.
    const Vec2 point = child.screenPoint({3, 4});
    EXPECT_NEAR(point.x, 100 + 11, 1e-9);
    EXPECT_NEAR(point.y, 50 - 4, 1e-9);
    EXPECT_NEAR(child.ownPoint(point).x, 3, 1e-9);
    EXPECT_TRUE(child.holds(point));
    // The child is 10 wide, so 11 lies beyond it. Mirroring lets its box reach left from x = 5 to
    // -5.
    EXPECT_FALSE(child.holds(child.screenPoint({11, 4})));
    EXPECT_EQ(child.box(), (Rect{{-5, 7}, {10, 20}}));
    parent.setScale(0);
    EXPECT_FALSE(child.holds({100, 50})) << "nothing is left of it";
}

TEST_F(NodeTest, FiguresOnATiltedCourtStandUpright)
{
    Node& court = scene->make<Node>();
    court.setTilt(-35);
    Node& player = court.make<Node>();
    player.setPosition(0, 100);
    player.setTilt(35);
    // The court's tilt shortens 100 to 100 * cos 35° = 81.915. The player's opposite tilt cancels
    // it for his own height, so 50 stays 50.
    EXPECT_NEAR(player.screenPoint({0, 0}).y, 81.915, 0.001);
    EXPECT_NEAR(player.screenPoint({0, 50}).y - player.screenPoint({0, 0}).y, 50, 1e-9);
}

namespace {

// copy must create the subclass itself and let copyTo fill it; a class derived from this one
// without its own copy would come out as a plain Card.
class Card : public Node {
public:
    std::shared_ptr<Node> copy() const override
    {
        auto twin = std::make_shared<Card>();
        copyTo(*twin);
        return twin;
    }
    bool copiesWithParent() const override { return true; }
};

}

TEST_F(NodeTest, CopiesLooksAndWidgetsButNoHandlers)
{
    const auto card = std::make_shared<Card>();
    card->setName("card");
    card->setTag(600001);
    card->setOpacity(300);
    card->passTint(true);
    card->setVisible(false);
    card->values().set("id", 7);
    int calls = 0;
    card->every(0, [&] { ++calls; });
    // The plain Node does not copy with its parent and is left behind. The nameless Card has z -1
    // and stands first in the twin too, so z is copied as well.
    card->make<Card>().setName("caption");
    card->add(named("added by code"));
    card->add(std::make_shared<Card>(), -1);

    const auto twin = card->copy();
    EXPECT_EQ(twin->name(), "card");
    EXPECT_EQ(twin->tag(), 600001);
    EXPECT_EQ(twin->opacity(), 255);
    EXPECT_TRUE(twin->passesTint());
    EXPECT_FALSE(twin->visible());
    EXPECT_TRUE(twin->values().empty());
    EXPECT_THAT(names(*twin), ElementsAre("", "caption"));
    scene->add(twin);
    frames(2);
    EXPECT_EQ(calls, 0);
}

namespace {

// Notes how nodes are drawn, without drawing anything.
class NotingPainter : public Painter {
public:
    void picture(const Picture&, const Rect&) override { }
    void triangles(const Texture&, std::span<const Vertex>, std::span<const std::uint16_t>) override { }
    void fill(const Polygon&, Colour, int) override { }
    void pushClip(const Polygon&, bool) override { }
    void popClip() override { }
    Rect visibleArea() const override { return {{0, 0}, {960, 640}}; }
};

class Drawn : public Node {
public:
    Drawn(std::vector<std::string>& list, std::string_view name)
        : drawn(list)
    {
        setName(name);
    }
    void draw(Painter& painter) override
    {
        drawn.push_back(name() + " " + std::to_string(painter.look().opacity) + " "
            + std::to_string(painter.look().tint.red));
    }

private:
    std::vector<std::string>& drawn;
};

}

TEST_F(NodeTest, OpacityAndTintReachTheSubtreeOnlyWhenPassedOn)
{
    Drawn root(events, "root");
    root.setOpacity(128);
    root.setTint({100, 0, 0});
    Drawn& child = root.make<Drawn>(events, "child");
    child.setOpacity(51);
    child.make<Drawn>(events, "leaf");
    // A child with a z below 0 is drawn before its parent. The hidden one and the one at x = 5000,
    // outside the painter's visible area, must not be drawn at all.
    root.add(std::make_shared<Drawn>(events, "behind"), -1);
    root.make<Drawn>(events, "hidden").setVisible(false);
    Drawn& away = root.make<Drawn>(events, "away");
    away.setSize({10, 10});
    away.setPosition(5000, 0);

    NotingPainter painter;
    painting::paint(root, painter, {});
    EXPECT_THAT(events, ElementsAre("behind 255 255", "root 128 100", "child 51 255", "leaf 255 255"));

    events.clear();
    root.passOpacity(true);
    root.passTint(true);
    painting::paint(root, painter, {});
    // The child gets 128 * 51 / 255 = 25.6, rounded to 26. The leaf gets 128 and not 26, because
    // the child hands on what came from root but not its own 51.
    EXPECT_THAT(events, ElementsAre("behind 128 100", "root 128 100", "child 26 100", "leaf 128 100"));

    root.setSubtreeOpacity(7);
    EXPECT_EQ(child.children()[0]->opacity(), 7);
}
