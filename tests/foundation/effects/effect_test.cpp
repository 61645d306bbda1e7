// Effects play their clip, tell of it, and leave the stage by themselves.
#include "foundation/effects/effects.h"

#include "engine/support_pictures.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Plays clips of a small skeleton on a stage and checks what effects report, when handlers run and
// when effects leave. The fixture writes this skeleton to a file and registers a listener that
// puts each report into told as one line. Tests start a clip with play, let frames or seconds pass
// and then compare told and the effect's parent. The numbers in the tests follow from the length
// of 0.5 and the event at 0.2.
constexpr std::string_view show = R"({"bones": [{"name": "root"}], "clips": {
    "once": {"length": 0.5, "events": [[0.2, "lightAura"]]},
    "+20_add": {"length": 1}, "add": {"length": 1}, "1_ADD": {"length": 1}}})";

class EffectTest : public PicturesTest {
protected:
    EffectTest()
    {
        put("show.json", std::string(show));
        cFX::setListener([this](std::string_view event, const Value& data) {
            const std::string name = data["eventData"]["name"].text();
            told.push_back(std::string(event) + ' ' + data["type"].text() + ' ' + data["animation"].text()
                + (name.empty() ? "" : ' ' + name));
        });
    }
    // The listener holds this fixture, so it must not outlive it.
    ~EffectTest() override { cFX::setListener({}); }

    EffectPtr play(std::string_view clip, bool loop)
    {
        const EffectPtr effect = cFX::createSkeletonEffect("show", clip, loop);
        scene->add(effect);
        return effect;
    }

    std::vector<std::string> told;
};

}

TEST_F(EffectTest, OneThatPlaysOnceTellsOfItsEndAndIsGoneInThatFrame)
{
    const EffectPtr effect = play("once", false);
    cFX::addAnimationEndEventHandle(effect, [&] {
        told.emplace_back("handler");
        // Handlers may still rely on the effect being on the stage; it leaves only after them.
        EXPECT_TRUE(effect->parent());
    });
    // The clip's end falls into the fifteenth frame, and the effect is gone in that same frame.
    frames(14);
    EXPECT_TRUE(effect->parent());
    frames(1);
    EXPECT_THAT(told,
        ElementsAre("animation start once", "animation event once lightAura", "animation complete once",
            "handler", "animation end once"));
    EXPECT_FALSE(effect->parent());
}

TEST_F(EffectTest, AKeptOneStaysUntilItIsNoLongerKept)
{
    const EffectPtr effect = play("once", false);
    effect->bKeepAfterEnded = true;
    // Far beyond the clip's end at 0.5, so only the flag keeps it there.
    pass(2);
    EXPECT_TRUE(effect->parent());
    effect->bKeepAfterEnded = false;
    frames(1);
    EXPECT_FALSE(effect->parent());
}

TEST_F(EffectTest, ALoopingOneIsSilentAndStays)
{
    const EffectPtr effect = play("once", true);
    cFX::addAnimationEndEventHandle(effect, [&] { told.emplace_back("handler"); });
    cFX::addAnimationHandleByEvent(effect, [&] { told.emplace_back("event"); });
    // Time for four rounds of the clip, with its event in each, and still neither handler may run.
    pass(2);
    EXPECT_THAT(told, IsEmpty());
    EXPECT_TRUE(effect->parent());
}

TEST_F(EffectTest, TheClipsOwnEventsCountOnlyWhenAskedFor)
{
    int calls = 0;
    const EffectPtr deaf = play("once", false), hearing = play("once", false);
    // Setting the callback alone isn't enough. Were it called, the count would rise by 100 and not
    // by 1.
    deaf->eventFuncCallBack = [&] { calls += 100; };
    cFX::addAnimationHandleByEvent(hearing, [&] { ++calls; });
    // Past the event at 0.2 but before the end at 0.5, when both effects would leave.
    pass(0.3);
    EXPECT_EQ(calls, 1);
    EXPECT_EQ(deaf->children().size(), 1u);
    // The circle of light lies behind the skeleton.
    ASSERT_EQ(hearing->children().size(), 2u);
    // Later children are drawn over earlier ones, so the skeleton has to be the last.
    EXPECT_EQ(hearing->children().back().get(), &hearing->skeleton);
}

TEST_F(EffectTest, AFailingHandlerNeitherSilencesNorKeepsTheEffect)
{
    const EffectPtr effect = play("once", false);
    cFX::addAnimationEndEventHandle(effect, [] { throw std::runtime_error("the panel has gone"); });
    pass(0.6);
    // The end is reported even though the handler threw before it.
    EXPECT_EQ(told.back(), "animation end once");
    EXPECT_FALSE(effect->parent());
    // Takes the errors out of the list as it compares them.
    EXPECT_THAT(std::exchange(errors, {}), ElementsAre(testing::HasSubstr("the panel has gone")));
}

TEST_F(EffectTest, OnlyClipsThatEndInAddAreLight)
{
    // The ending needs its underscore and small letters, so the other two names are drawn as
    // usual.
    for (const auto& [clip, blend] : {std::pair("+20_add", Blend::oneOne), std::pair("add", Blend::normal),
             std::pair("1_ADD", Blend::normal)})
        EXPECT_EQ(play(clip, true)->skeleton.blend(), blend) << clip;
}
