// Shows on the whole screen: they come one after the other, and the screen below waits.
#include "foundation/effects/effects.h"
#include "foundation/popups/show_layer.h"
#include "foundation/support.h"

using testing::ElementsAre;

namespace {

// Queues acts on a show layer and checks the order in which acts start, the show ends and touches
// reach the screen below. The constructor lays a widget over the whole scene that writes "below"
// when tapped, and act() makes acts that write their name as they start. All of them write into
// one list, so a single comparison shows both the order and that no touch got through too early.
class ShowTest : public GameTest {
protected:
    ShowTest()
    {
        auto& below = scene->make<Widget>();
        below.setSize(scene->size());
        below.setPosition(stage::middle());
        below.onTap([this] { told.emplace_back("below"); });
    }

    ShowLayer::Act act(const std::string& name)
    {
        return [this, name](Node& stand) {
            told.push_back(name);
            return inMiddle(stand, cFX::talentUpgrade()); // 1.4 seconds
        };
    }

    std::vector<std::string> told;
};

TEST_F(ShowTest, NothingBelowTakesTouchesUntilTheLastActHasEnded)
{
    const auto show = ShowLayer::open([this] { told.emplace_back("ended"); });
    show->play(act("first"));
    show->play(act("second"));
    pass(1);
    stage::tap({100, 100});
    EXPECT_THAT(told, ElementsAre("first"));
    // Two seconds in all: the first act ended at 1.4 and the second lasts until about 2.8, so this
    // tap is still held back.
    pass(1);
    stage::tap({100, 100});
    EXPECT_THAT(told, ElementsAre("first", "second"));
    pass(1.5);
    stage::tap({100, 100});
    EXPECT_THAT(told, ElementsAre("first", "second", "ended", "below"));
}

TEST_F(ShowTest, ATouchMayLeadToTheNextAct)
{
    const auto show = ShowLayer::open([this] { told.emplace_back("ended"); });
    show->letTouchesHurry();
    show->play(act("first"));
    show->play(act("second"));
    stage::tap({100, 100});
    // No time has passed since the tap, so the tap itself has to start the second act.
    EXPECT_THAT(told, ElementsAre("first", "second"));
    stage::tap({100, 100});
    pass(0.5);
    EXPECT_THAT(told, ElementsAre("first", "second", "ended"));
    // Just the constructor's widget is left: the show has taken itself off the scene.
    EXPECT_EQ(scene->children().size(), 1U);
}

TEST_F(ShowTest, AnActThatFailsDoesntLockTheScreen)
{
    const auto show = ShowLayer::open([this] { told.emplace_back("ended"); });
    show->play([](Node&) -> EffectPtr { throw std::runtime_error("no room for the picture"); });
    pass(0.5);
    stage::tap({100, 100});
    EXPECT_THAT(told, ElementsAre("ended", "below"));
    EXPECT_EQ(std::exchange(errors, {}).size(), 1U);
}

}
