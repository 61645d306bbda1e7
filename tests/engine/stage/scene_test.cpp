/*
 * Checks how scenes follow one another on the stage's stack, at once or through a fade. Requests
 * to replace, push or pop are queued and carried out in a later step of the frame, while questions
 * about the running scene and the depth already count them. Scenes made by the fixture write their
 * events into one list, which taken empties, so each check sees only what came since the last one.
 */
#include "engine/support.h"

#include "engine/support_witness.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct SceneTest : StageTest {
    std::vector<std::string> events;

    std::shared_ptr<Witness<Scene>> make(std::string_view name)
    {
        return std::make_shared<Witness<Scene>>(events, name);
    }
    std::vector<std::string> taken() { return std::exchange(events, {}); }
};

}

TEST_F(SceneTest, EventsComeInTheSameOrderWithAndWithoutAFade)
{
    const auto first = make("a");
    first->make<Witness<>>(events, "child");
    stage::replace(first);
    EXPECT_THAT(taken(), IsEmpty()) << "changes wait for their step";
    stage::frame();
    EXPECT_THAT(taken(), ElementsAre("child enter", "a enter", "child finish", "a finish"));

    stage::replace(make("b"));
    stage::frame();
    // The new scene enters before the old one exits, and cleanup comes last. A fade keeps this
    // order and only puts time between the first enter and the rest.
    EXPECT_THAT(
        taken(), ElementsAre("b enter", "a exit", "child exit", "b finish", "a cleanup", "child cleanup"));

    stage::replace(make("c"), stage::usualFade);
    stage::frame();
    EXPECT_TRUE(stage::fading());
    EXPECT_THAT(taken(), ElementsAre("c enter"));
    frames(8);
    // Finish goes to the nodes present when the change ends: early is added during the fade and
    // gets it together with its scene, while late comes afterwards and only enters.
    stage::runningScene()->make<Witness<>>(events, "early");
    EXPECT_THAT(taken(), ElementsAre("early enter"));
    frames(1);
    EXPECT_FALSE(stage::fading());
    EXPECT_THAT(taken(), ElementsAre("b exit", "early finish", "c finish", "b cleanup"));
    stage::runningScene()->make<Witness<>>(events, "late");
    stage::frame();
    EXPECT_THAT(taken(), ElementsAre("late enter"));
}

TEST_F(SceneTest, TheRunningSceneIsTheOneThatWillBeOnTop)
{
    const auto next = make("next");
    bool survives = false;
    timers::after(0, [&] {
        stage::push(make("never"));
        // This replaces the scene that was just pushed and has not entered yet, so the depth is 2:
        // the fixture's scene and next. The popup goes to next before that is on stage and must
        // still be there a second later.
        stage::replace(next, stage::usualFade);
        EXPECT_EQ(stage::runningScene(), next);
        EXPECT_EQ(stage::depth(), 2);
        stage::runningScene()->make<Node>().setName("popup");
    });
    timers::after(1, [&] { survives = next->findNode("popup")->onStage(); });
    pass(1.1);
    EXPECT_TRUE(survives);
    EXPECT_TRUE(stage::pop());
    EXPECT_EQ(stage::runningScene(), scene);
    EXPECT_FALSE(stage::pop()) << "the only scene stays";
    stage::frame();
    EXPECT_TRUE(scene->onStage());
}

TEST_F(SceneTest, ChangesOfOneFrameAreCarriedOutInOrder)
{
    stage::replace(make("a"), stage::usualFade);
    stage::push(make("b"));
    stage::replaceAll(make("c"));
    stage::frame();
    // The push ends the fade of a at once, so a exits without ever having finished. It is only
    // covered then, and its cleanup waits until replaceAll clears the stack.
    EXPECT_THAT(taken(),
        ElementsAre("a enter", "b enter", "a exit", "b finish", "c enter", "b exit", "c finish", "a cleanup",
            "b cleanup"));
    EXPECT_EQ(stage::depth(), 1);
}

TEST_F(SceneTest, AChangeDuringAFadeCutsItShort)
{
    stage::replace(make("a"));
    stage::frame();
    stage::replace(make("b"), stage::usualFade);
    frames(3);
    taken();
    stage::replace(make("c"), stage::usualFade);
    stage::frame();
    // The old fade is closed first: a leaves for good and b becomes the outgoing scene without a
    // finish of its own.
    EXPECT_THAT(taken(), ElementsAre("a exit", "a cleanup", "c enter"));
    frames(9);
    EXPECT_THAT(taken(), ElementsAre("b exit", "c finish", "b cleanup"));
}

TEST_F(SceneTest, DuringAFadeTimeRunsOnlyForTheIncomingScene)
{
    int outgoing = 0, incoming = 0, notification = 0;
    scene->everyFrame([&] { ++outgoing; });
    stage::notificationNode().everyFrame([&] { ++notification; });
    const auto next = make("next");
    next->everyFrame([&] { ++incoming; });
    stage::replace(next, stage::usualFade);
    frames(6);
    EXPECT_EQ(outgoing, 0) << "what it shows may be forgotten already";
    // The incoming scene enters at the end of the first of six frames, after the updates, and so
    // gets five. The outgoing one gets none from the request on, not even in that first frame.
    EXPECT_EQ(incoming, 5);
    EXPECT_EQ(notification, 6);
}

TEST_F(SceneTest, ACoveredSceneStaysWholeAndStandsStill)
{
    const auto below = make("below");
    int calls = 0;
    below->every(0.1, [&] { ++calls; });
    stage::replace(below);
    stage::frame();
    Node& popup = below->make<Node>();
    taken();
    stage::push(make("above"));
    stage::frame();
    // A covered scene exits but gets no cleanup, so its popup and its timer are still there when
    // the pop lets it enter again.
    EXPECT_THAT(taken(), ElementsAre("above enter", "below exit", "above finish"));
    calls = 0;
    pass(1);
    EXPECT_EQ(calls, 0);
    stage::pop();
    stage::frame();
    EXPECT_THAT(taken(), ElementsAre("below enter", "above exit", "below finish", "above cleanup"));
    EXPECT_TRUE(popup.onStage());
    pass(1);
    EXPECT_GE(calls, 9);
}

TEST_F(SceneTest, AHandlerMayReplaceItsOwnSceneAndGoOn)
{
    std::weak_ptr<Scene> old = scene;
    const auto card = scene->make<Node>().weak_from_this();
    // The fixture gives up its reference here, so that the old scene can die with the frame. Until
    // then the handler may go on using the scene it has just replaced.
    std::exchange(scene, {})->after(0, [&] {
        stage::replace(make("a"));
        card.lock()->parent()->removeChildren();
        EXPECT_FALSE(card.expired());
    });
    stage::frame();
    EXPECT_TRUE(card.expired());
    EXPECT_TRUE(old.expired());
    EXPECT_EQ(stage::counts().scenes, 1);
}

TEST_F(SceneTest, ASceneThatEntersMayAskForTheNextOne)
{
    const auto a = make("a");
    a->on = [&](const std::string& event) {
        if (event == "enter")
            stage::replace(make("b"));
    };
    // A request made during enter waits for the next frame, so a gets its finish before b enters.
    stage::replace(a);
    frames(2);
    EXPECT_THAT(taken(), ElementsAre("a enter", "a finish", "b enter", "a exit", "b finish", "a cleanup"));
}

TEST_F(SceneTest, TheNotificationNodeOutlivesScenes)
{
    stage::notificationNode().make<Witness<>>(events, "spinner");
    EXPECT_THAT(taken(), ElementsAre("spinner enter"));
    stage::replaceAll(std::make_shared<Scene>());
    frames(2);
    EXPECT_THAT(events, IsEmpty());
    EXPECT_TRUE(stage::notificationNode().children()[0]->onStage());
}
