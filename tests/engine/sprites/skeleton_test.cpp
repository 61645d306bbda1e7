/*
 * Checks skeletons against a small figure whose places can be reckoned by hand. The fixture writes
 * figure, atlas and picture as files; the tests load them by name, play clips and move time on
 * with advance or with stage frames. Results are read in two ways: listen gathers what is told in
 * one string, while expectSeen and isBlank draw the skeleton into a canvas and look at its points.
 */
#include "engine/sprites/skeleton.h"

#include "engine/sprites/canvas.h"
#include "engine/support_pictures.h"

namespace {

// One picture on a stick. It stands at 1/1; "walk" moves it along and speaks, "still" only places it.
constexpr std::string_view figure = R"({
    "bones": [{"name": "root"}, {"name": "stick", "parent": "root", "at": [1, 1]}],
    "slots": [{"name": "flag", "bone": "stick", "attachment": "red"}],
    "attachments": {"red": {}, "green": {}},
    "clips": {
        "walk": {"length": 1,
            "bones": {"stick": {"move": [[0, 4, 0], [1, 8, 0]]}},
            "events": [[0, "a"], [0.25, "b"], [1, "c"]]},
        "still": {"bones": {"stick": {"move": [[0, 0, 4]]}}},
        "tiny": {"length": 1e-9, "events": [[0, "t"]]}
    }})";

// One page of 4 x 2 points with two regions: red is the left half, and green, from x 2 on, the
// right.
constexpr std::string_view colours = "colours.png\nsize: 4,2\n"
                                     "red\n  xy: 0, 0\n  size: 2, 2\n"
                                     "green\n  xy: 2, 0\n  size: 2, 2\n";

class SkeletonTest : public PicturesTest {
protected:
    SkeletonTest()
    {
        put("flag.json", std::string(figure));
        put("flag.atlas", std::string(colours));
        put("flag.bin", "");
        put("colours.png", image(4, 2, {red, red, green, green, red, red, green, green}));
    }

    std::shared_ptr<Skeleton> flag(std::string_view data = "flag.json") const
    {
        return std::make_shared<Skeleton>(data, "flag.atlas");
    }

    // Writes down what a skeleton tells.
    void listen(Skeleton& skeleton, std::function<void(const SkeletonEvent&)> then = {})
    {
        // Takes the place of the handler set before; two at once would write each event twice. The
        // event is written down before then is called, so it is in told even if then throws or
        // lets go of the skeleton.
        skeleton.onEvent([this, then](const SkeletonEvent& event) {
            // Indexed by the value of the type, so the order has to be that of the enum. An event
            // of the clip is written with its own name in quotes and does not use the table.
            constexpr const char* types[] = {"start", "complete", "end"};
            told
                += event.type == SkeletonEvent::Type::event ? "'" + event.name + "'" : types[int(event.type)];
            told += " ";
            if (then)
                then(event);
        });
    }

    std::string told;
};

// Where the picture's lower left corner is seen, and its colour.
void expectSeen(Node& skeleton, int x, int y, Rgba colour)
{
    Canvas canvas(16, 16);
    canvas.draw(skeleton);
    const Pixels pixels = canvas.pixels();
    EXPECT_EQ(at(pixels, x, y), colour);
    EXPECT_EQ(at(pixels, x + 1, y + 1), colour);
    // The columns beside the picture must be clear, which fixes its place and its width of 2. For
    // x 0 the left one is column -1, outside the canvas, and has to read as clear too.
    EXPECT_EQ(at(pixels, x - 1, y), clear);
    EXPECT_EQ(at(pixels, x + 2, y), clear);
}

bool isBlank(Node& skeleton)
{
    Canvas canvas(16, 16);
    canvas.draw(skeleton);
    return std::ranges::all_of(canvas.pixels().rgba, [](int channel) { return channel == 0; });
}

}

TEST_F(SkeletonTest, TellsAllThatAStepPasses)
{
    // These names serve a figure without data: there is no gone.json, yet Pass3 played once tells
    // both. In a loop it tells neither.
    skeletons::setEventNames("Pass3", {"ball_leave", "huidang"});
    // An event is told once, by the step that reaches its time: of the steps 0.25 and 0.5 the
    // first tells 'b'. Looping for 2.3 seconds makes two full rounds and 0.3 of a third, enough
    // for 'a' and 'b'. Thirty steps of 1/30 must reach the end at 1, although that fraction is
    // inexact in binary. Looped, still and tiny tell one round and no more; at its length of 1e-9,
    // tiny would otherwise go round 100 / 1e-9 times in a single step.
    const struct {
        const char* file;
        const char* clip;
        bool loop;
        std::vector<double> steps;
        const char* expected;
    } cases[] = {
        {"flag.json", "walk", false, {}, ""},
        {"flag.json", "walk", false, {0, 0}, "start "},
        {"flag.json", "walk", false, {100, 100}, "start 'a' 'b' 'c' complete end "},
        {"flag.json", "walk", false, {0.25, 0.5}, "start 'a' 'b' "},
        {"flag.json", "walk", false, std::vector<double>(29, 1.0 / 30), "start 'a' 'b' "},
        {"flag.json", "walk", false, std::vector<double>(30, 1.0 / 30), "start 'a' 'b' 'c' complete end "},
        {"flag.json", "walk", true, {2.3}, "start 'a' 'b' 'c' complete 'a' 'b' 'c' complete 'a' 'b' "},
        {"flag.json", "still", false, {0.01, 1}, "start complete end "},
        {"flag.json", "still", true, {100, 100}, "start complete "},
        {"flag.json", "tiny", false, {0.01}, "start 't' complete end "},
        {"flag.json", "tiny", true, {100, 100}, "start 't' complete "},
        {"flag.json", "gone", false, {0, 0.01, 1}, "start '' complete end "},
        {"gone.json", "Pass3", false, {0.01, 1}, "start 'ball_leave' 'huidang' complete end "},
        {"gone.json", "Pass3", false, {0}, "start 'ball_leave' 'huidang' complete end "},
        {"gone.json", "Pass3", true, {0.01, 1}, "start complete "},
    };
    for (const auto& [file, clip, loop, steps, expected] : cases) {
        SCOPED_TRACE(std::string(file) + " " + clip + (loop ? " loops" : " once"));
        told.clear();
        const auto skeleton = flag(file);
        skeleton->play(clip, loop);
        // Listening begins after play, and start is still heard: the first advance tells it, even
        // one of 0. Without a step nothing is told.
        listen(*skeleton);
        for (const double step : steps)
            skeleton->advance(step);
        EXPECT_EQ(told, expected);
        // The name stays after the clip has ended, and also if the figure has no such clip.
        EXPECT_EQ(skeleton->clip(), clip);
    }
}

TEST_F(SkeletonTest, HandlersMayDoAnything)
{
    const auto skeleton = flag();
    // Plays walk afresh and passes far over its end in one step, so whatever a handler does
    // happens in the middle of that step.
    const auto tell = [&](std::function<void(const SkeletonEvent&)> then) {
        told.clear();
        listen(*skeleton, std::move(then));
        skeleton->play("walk", false);
        skeleton->advance(100);
    };

    // The rest of the step lapses, whether another clip is started or the same one again.
    for (const char* next : {"still", "walk"}) {
        tell([&](const SkeletonEvent& event) {
            if (event.name == "b")
                skeleton->play(next, false);
        });
        EXPECT_EQ(told, "start 'a' 'b' ") << next;
    }
    // A clip started at complete takes over before the end is told, so end is missing here.
    tell([&](const SkeletonEvent& event) {
        if (event.type == SkeletonEvent::Type::complete)
            skeleton->play("still", false);
    });
    EXPECT_EQ(told, "start 'a' 'b' 'c' complete ");
    skeleton->onEvent({});
    skeleton->play("walk", false);
    told.clear();

    // Advanced from within: nothing is lost or told twice.
    tell([&](const SkeletonEvent& event) {
        // 'a' stands at 0, so the inner step already tells 'b' at 0.25. The outer step must go on
        // from there with 'c' and not tell 'b' again.
        if (event.name == "a")
            skeleton->advance(0.5);
    });
    EXPECT_EQ(told, "start 'a' 'b' 'c' complete end ");

    // An error in a handler does not keep the end from those who wait for it.
    tell([](const SkeletonEvent& event) {
        if (event.name == "b")
            throw std::runtime_error("no ball");
    });
    EXPECT_EQ(told, "start 'a' 'b' 'c' complete end ");
    // The error is reported under the clip's name; exchange empties the list as it reads it.
    EXPECT_THAT(std::exchange(errors, {}), testing::ElementsAre("clip walk: no ball"));

    // The last one to hold the skeleton lets go of it, and of the handler.
    auto held = flag();
    held->play("walk", false);
    told.clear();
    listen(*held, [&](const SkeletonEvent& event) {
        if (event.name == "a") {
            // This drops the handler that is just running, and the next line drops the skeleton
            // whose advance is still on the stack. advance has to get through both and then tell
            // nothing more.
            held->onEvent({});
            held.reset();
        }
    });
    held->advance(100);
    EXPECT_EQ(told, "start 'a' ");
    EXPECT_EQ(held, nullptr);
}

TEST_F(SkeletonTest, ShowsThePoseOfItsClip)
{
    const auto skeleton = flag();
    // At rest the stick is at 1/1. The picture of 2 x 2 points is centred on it, so its lower left
    // corner is 1 less each way, at 0/0.
    expectSeen(*skeleton, 0, 0, red);
    skeleton->play("walk", false);
    // play alone sets the pose, before any advance. The move adds to the bone's place at rest: 1 +
    // 4 - 1 = 4.
    expectSeen(*skeleton, 4, 0, red);
    skeleton->advance(0.5);
    expectSeen(*skeleton, 6, 0, red);
    skeleton->advance(0);
    expectSeen(*skeleton, 6, 0, red);
    skeleton->setSpeed(2);
    // At double speed 0.1 + 0.15 count as 0.5, which takes the clip from 0.5 to its end at 1. The
    // 7 seconds after that leave the last pose standing: 1 + 8 - 1 = 8.
    skeleton->advance(0.1);
    skeleton->advance(0.15);
    skeleton->advance(7);
    expectSeen(*skeleton, 8, 0, red);
    skeleton->play("still", true);
    expectSeen(*skeleton, 0, 4, red);
    skeleton->play("gone", true);
    EXPECT_TRUE(isBlank(*skeleton));
    skeleton->play("walk", true);
    skeleton->setFlipped(true, false);
    skeleton->setPosition(14, 0);
    // Unflipped, the picture covers 4 to 6. Mirrored about the skeleton's own place at 14, it
    // covers 14 - 6 = 8 to 10.
    expectSeen(*skeleton, 8, 0, red);
    EXPECT_TRUE(isBlank(*flag("gone.json")));
    EXPECT_TRUE(isBlank(*std::make_shared<Skeleton>("flag.json", "gone.atlas")));

    // The scale of 3 goes for bones and picture alike: the stick is at 3/3 and the picture reaches
    // from 0 to 6.
    const auto large = std::make_shared<Skeleton>("flag.json", "flag.atlas", 3);
    Canvas canvas(16, 16);
    canvas.draw(*large);
    EXPECT_EQ(at(canvas.pixels(), 3, 3), red);
    EXPECT_EQ(at(canvas.pixels(), 6, 6), clear);
}

TEST_F(SkeletonTest, AnotherClipFlowsIn)
{
    const auto skeleton = flag();
    skeleton->play("walk", true);
    EXPECT_EQ(skeleton->placeOf("flag"), (Vec2{5, 1}));
    skeleton->mixIn("still", 0, 0.5); // which stands at 1/5
    // Halfway between the two clips: (5 + 1) / 2 and (1 + 5) / 2.
    EXPECT_EQ(skeleton->placeOf("flag"), (Vec2{3, 3}));
    expectSeen(*skeleton, 2, 2, red);
    skeleton->mixIn("none", 0, 1);
    // With the mix gone the place is walk's own again, at half its time 1 + 6 = 7.
    skeleton->clearMix();
    skeleton->advance(0.5);
    EXPECT_EQ(skeleton->placeOf("flag"), (Vec2{7, 1}));
    EXPECT_EQ(skeleton->placeOf("none"), std::nullopt);
}

TEST_F(SkeletonTest, SlotsKeepWhatTheyAreGiven)
{
    const auto skeleton = flag();
    skeleton->setAttachment("flag", "green");
    // Unknown names, here and in the next line, change nothing: the green given before is still
    // there after play.
    skeleton->setAttachment("flag", "unknown");
    skeleton->setAttachment("unknown", "red");
    skeleton->play("walk", true);
    expectSeen(*skeleton, 4, 0, green);
    skeleton->hideSlot("unknown");
    skeleton->hideSlot("flag");
    skeleton->play("still", false);
    EXPECT_TRUE(isBlank(*skeleton));
    skeleton->hideSlot("flag", false);
    expectSeen(*skeleton, 0, 4, green);
    // An empty name gives the slot back what the figure itself puts there, red.
    skeleton->setAttachment("flag", "");
    expectSeen(*skeleton, 0, 4, red);
    flag("gone.json")->hideSlot("flag");
}

// Between keys: evenly, slowly at both ends, or not at all until the time has come.
TEST_F(SkeletonTest, KeysAreReachedAsTheySay)
{
    // The word at the end of a key shapes the way that leads to it from the key before. The clip
    // names no length, so its last key, at 4, sets it.
    put("keys.json", R"({"bones": [{"name": "b", "rotation": 90, "scale": [2, 1]}],
        "slots": [{"name": "s", "bone": "b"}], "attachments": {"red": {}},
        "clips": {"c": {"bones": {"b": {"rotate": [[1, 10], [2, 20], [3, 60, "smooth"], [4, 0, "hold"]],
                                        "scale": [[0, 2, 3]]}},
            "slots": {"s": {"attachment": [[1, "red"], [2, ""]], "colour": [[0, "#000000"], [1, "#ffff0080"]]}}}}
        })");
    const auto data = skeletons::load("keys.json");
    ASSERT_TRUE(data) << log;
    const SkeletonClip& clip = data->clips.at("c");
    EXPECT_EQ(clip.length, 4);
    // Before the first key its value holds already, and after the last one that value stays. At
    // 2.25 a quarter of the smooth way is 3 / 16 - 2 / 64 = 0.15625, so the turn is 20 + 0.15625 *
    // 40 = 26.25. The hold keeps 60 until 4 and then jumps to 0.
    const struct {
        double time, turn;
    } cases[] = {{0, 10}, {1.5, 15}, {2.25, 26.25}, {2.5, 40}, {3.9, 60}, {4, 0}, {9, 0}};
    for (const auto& [time, turn] : cases) {
        const Transform place = data->placeOf(0, &clip, time);
        // Turns add to the bone's rotation of 90, whereas scales multiply: 2 * 2 = 4 along the
        // first axis and 1 * 3 = 3 along the second.
        EXPECT_NEAR(vec::angle({place.a, place.b}) * 180 / 3.14159265358979, 90 + turn, 1e-4) << time;
        EXPECT_NEAR(vec::length({place.a, place.b}), 4, 1e-5);
        EXPECT_NEAR(vec::length({place.c, place.d}), 3, 1e-5);
    }
    // -1 means that nothing is attached, as before the first key and again from the empty name on;
    // 0 is red.
    EXPECT_EQ(data->attachmentOf(0, &clip, 0.9), -1);
    EXPECT_EQ(data->attachmentOf(0, &clip, 1), 0);
    EXPECT_EQ(data->attachmentOf(0, &clip, 2), -1);
    // A colour without alpha digits is opaque, so alpha is halfway from 255 to 128, at 191.5.
    EXPECT_EQ(data->colourOf(0, &clip, 0.5), (SkeletonKey::Values{127.5, 127.5, 0, 191.5}));
}

TEST_F(SkeletonTest, DamagedDataSaysWhatIsWrong)
{
    const struct {
        const char* data;
        const char* problem;
    } cases[] = {
        {R"({"bones": [{"name": "a", "parent": "b"}, {"name": "b"}]})",
            "the parent of bone a should be a bone that stands before it"},
        {R"({"slots": [{"name": "s", "bone": "x"}]})", "the bone of slot s should be one of the figure's"},
        {R"({"bones": [{"name": "a"}], "clips": {"c": {"bones": {"a": {"move": [[1, 0, 0], [0, 0, 0]]}}}}})",
            "clip c, bone a: move should be in order of time, from 0 on"},
        {R"({"bones": [{"name": "a"}], "clips": {"c": {"bones": {"a": {"move": [[1, 0]]}}}}})",
            "clip c, bone a: move should be keys of a time and 2 numbers"},
        {R"({"bones": [{"name": "a"}], "slots": [{"name": "s", "bone": "a", "colour": "red"}]})",
            "slot s: colour red should be like #ff8000 or #ff8000ff"},
        {R"({"clips": {"c": {"length": 1, "events": [[2, "late"]]}}})",
            "clip c: length should be no less than the time of its last event"},
    };
    for (const auto& [data, problem] : cases) {
        // The cases share one name, so each load has to see the new text and not answer from an
        // earlier one.
        put("bad.json", data);
        log.clear();
        EXPECT_FALSE(skeletons::load("bad.json"));
        EXPECT_EQ(log, "skeleton bad.json is damaged: " + std::string(problem) + "\n");
    }
}

// Every use writes the run-time atlas anew; who was made from an earlier one keeps his looks.
TEST_F(SkeletonTest, RunTimeAtlasIsReadForEachSkeleton)
{
    put("tmp_head.png", image(2, 2, {blue, blue, blue, blue}));
    ASSERT_TRUE(
        files::write("tmp/tmp.atlas", "\ntmp_head.png\nred\n  size: 2, 2\n\n\n" + std::string(colours)));
    // Both pages of this atlas have a region called red; blue shows that the first page wins.
    const auto first = std::make_shared<Skeleton>("flag.json", "tmp.atlas");
    ASSERT_TRUE(files::write("tmp/tmp.atlas", colours));
    const auto second = std::make_shared<Skeleton>("flag.json", "tmp.atlas");
    // Drawn after the file has been written over, so blue shows that first does not go back to it.
    expectSeen(*first, 0, 0, blue);
    expectSeen(*second, 0, 0, red);

    // The figure itself is read once, until the package has been updated.
    const auto data = skeletons::load("flag.json");
    EXPECT_EQ(skeletons::load("flag.json"), data);
    files::forget();
    EXPECT_NE(skeletons::load("flag.json"), data);
    EXPECT_TRUE(Skeleton::exists("flag"));
    EXPECT_FALSE(Skeleton::exists("flag.json"));
}

TEST_F(SkeletonTest, RunsByItselfOnStageOnly)
{
    auto& own = scene->make<Skeleton>("flag.json", "flag.atlas");
    auto& byHand = scene->make<Skeleton>("flag.json", "flag.atlas");
    byHand.runByItself(false);
    const auto outside = flag();
    for (Skeleton* skeleton : {&own, &byHand, outside.get()}) {
        listen(*skeleton);
        skeleton->play("walk", false);
    }
    // Out of sight it has to run on all the same.
    own.setVisible(false);
    stage::frame(0.1);
    // The three write into the same string, so a single start means that one of them ran: byHand
    // waits for its caller, and outside is not on stage.
    EXPECT_EQ(told, "start 'a' ");
    for (int i = 0; i < 20; ++i)
        stage::frame(0.1);
    EXPECT_EQ(told, "start 'a' 'b' 'c' complete end ");
}
