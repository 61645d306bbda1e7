// How a match opens: the teams meet, the first quarter is announced, and the ball goes up.
#include "core/bridge.h"
#include "engine/pictures/pixels.h"
#include "engine/stage/audio.h"
#include "engine/texts/label.h"
#include "match_screens/opening/match_quarter_loading_layer.h"
#include "match_screens/opening/match_vs_layer.h"
#include "support_overlay.h"

namespace {

using testing::ElementsAre;

// Shows what the match asks for, as its scene does.
struct Opening : court::View {
    // Only a reference to the room is kept, so the room has to outlive this view.
    explicit Opening(Layer& room)
        : ground(room)
    {
    }
    // Needs match to be set, as it is dereferenced here. The layer gets ended, through which it
    // reports that it is over.
    void showVersus(const Ended& ended) override { ground.make<MatchVsLayer>(*match, ended); }
    void showQuarter(int quarter, const Ended& ended) override
    {
        quarters.push_back(quarter);
        ground.make<MatchQuarterLoadingLayer>(quarter, ended);
    }
    void tippedOff() override { inTheAir = true; }

    Layer& ground;
    const court::Match* match = nullptr;
    std::vector<int> quarters;
    bool inTheAir = false;
};

class OpeningTest : public OverlayTest {
protected:
    OpeningTest()
    {
        // Set before the match learns of its view, so that showVersus() can't meet a null pointer.
        view.match = &match;
        match.setView(&view);
    }

    // Moves the stage and then the match by the same step, so that layers and match keep one time.
    // Even a duration as short as one frame gives a full step.
    void run(double seconds)
    {
        for (double passed = 0; passed < seconds; passed += stage::frameSeconds) {
            stage::frame();
            match.update(stage::frameSeconds);
        }
    }

    Pixels picture(const std::string& name) { return Pixels::fromPng(files::read(name).value()).value(); }

    // Members are built after the base class, so ground can already be dereferenced here.
    Opening view{*ground};
};

TEST_F(OpeningTest, LeadsFromTheVersusScreenToTheJumpBall)
{
    std::vector<std::string> heard;
    // The listener holds a reference to a local vector, which is why it is replaced before the
    // test ends.
    audio::setListener([&](std::string_view effect, bool) { heard.emplace_back(effect); });
    const std::size_t before = ground->children().size();
    match.start();
    run(0.5);
    EXPECT_TRUE(heard.empty());
    run(0.2);
    EXPECT_THAT(heard, ElementsAre("doorClosedForMatchStart.wav"));
    // At most 29 steps, or 5.8 seconds: a versus screen that never ends fails the check below
    // instead of hanging the test. Adding 100 gives each picture's number three digits, so that
    // they sort in order.
    for (int moment = 1; view.quarters.empty() && moment < 30; ++moment) {
        run(0.2);
        look("versus-" + std::to_string(100 + moment));
    }
    EXPECT_THAT(view.quarters, ElementsAre(1));
    EXPECT_EQ(ground->children().size(), before + 1) << "the versus screen has gone";
    run(1);
    look("quarter");
    // Single frames find the end of the announcement closely, since the wait for the ball is
    // measured from there.
    while (ground->children().size() > before)
        run(stage::frameSeconds);
    EXPECT_FALSE(view.inTheAir);
    run(0.2); // 0.3 seconds of the match
    EXPECT_FALSE(view.inTheAir);
    run(0.2);
    EXPECT_TRUE(view.inTheAir);
    audio::setListener({});
}

TEST_F(OpeningTest, DrawsACardForEachStarter)
{
    // Opening the layer writes the cards to files, so it can be removed at once and the file
    // examined. Strong red and green with little blue count as gold.
    const auto goldenPixels = [&](int stars) {
        player(0, 0).star = stars;
        open<MatchVsLayer>(match, [] {}).removeSelf();
        const Pixels card = picture("tmp_img_vs_11.png");
        int count = 0;
        for (std::size_t at = 0; at < card.rgba.size(); at += 4)
            count += card.rgba[at] > 200 && card.rgba[at + 1] > 140 && card.rgba[at + 2] < 90;
        return count;
    };
    const int none = goldenPixels(0), two = goldenPixels(2), five = goldenPixels(5);
    // Only differences are compared, because a card may have golden pixels without any star.
    EXPECT_GT(two, none + 100);
    EXPECT_GT(five, two + 150);

    const auto isClear = [&] {
        const Pixels card = picture("tmp_img_vs_25.png");
        // Starts at the fourth byte of a pixel, its alpha, and goes from pixel to pixel.
        for (std::size_t at = 3; at < card.rgba.size(); at += 4)
            if (card.rgba[at] > 0)
                return false;
        return true;
    };
    // Proves that the file holds a player from the earlier layers; otherwise the clear card below
    // would show nothing.
    EXPECT_FALSE(isClear());
    report.reportPlayers[1][4] = {};
    const court::Match thin({.report = report, .tables = court::Tables::ofGame()});
    open<MatchVsLayer>(thin, [] {});
    EXPECT_TRUE(isClear()) << "an empty place shows nobody of an earlier match";
}

TEST_F(OpeningTest, TellsOnlyDevelopersHowStrongTheTeamsAre)
{
    player(0, 0).power = 1200;
    // A substitute's 7 isn't added whole: 1200 and 7 are shown as 1203.
    match.team(0).team_subs_players[0]->power = 7;
    player(1, 4).power = 900;
    const auto shown = [&] {
        auto& versus = open<MatchVsLayer>(match, [] {});
        pass(0.1);
        // Stays empty if the layer has no label among its direct children.
        std::string text;
        for (const auto& child : versus.children())
            if (const auto* const label = dynamic_cast<const Label*>(child.get()))
                text = label->text();
        versus.removeSelf();
        return text;
    };
    EXPECT_EQ(shown(), "");
    cUserData::user().game_server_ip = "172.20.0.9";
    EXPECT_EQ(shown(), "1203 - 900 ");
    // The private range that begins with 172 ends at 31 in the second number, so 20 is inside and
    // 32 just outside.
    cUserData::user().game_server_ip = "172.32.0.9";
    EXPECT_EQ(shown(), "");
    bridge::settings().debugVersion = true;
    EXPECT_EQ(shown(), "1203 - 900 ");
    // The settings are global and would stay changed for later tests.
    bridge::settings().debugVersion = false;
}

}
