// The all-star challenge, against a game server on the loopback.
#include "engine/widgets/image.h"
#include "foundation/data/global_data.h"
#include "foundation/icons/icon_manager.h"
#include "modes/support.h"
#include "protocol/mode_entries.h"

namespace {

// Walks through the all-star challenge: a side is chosen, then a difficulty, then the lineup, and
// the match is entered. open fixes the stages the server lists before the screen asks for them;
// the other tests let the server answer from the user's level and today's results. As the cases
// show, stages 2001 to 2003 belong to the east and 2004 to 2006 to the west, in order of
// difficulty. cells and chosen look at the running scene anew on each call, so they follow what
// the last tap changed.
class EastWestTest : public ModeTest {
protected:
    void open(std::initializer_list<int> stages)
    {
        const Value list = Value::list();
        for (const int stage : stages)
            list.push({{"stage_id", stage}});
        // Set before the screen opens, because opening it sends the request that this answers.
        server.setReply("pve.AllStarStageMapRes", {{"stage_info_vec", list}});
        sceneMainMenu::openEastWest();
        pass(0.5);
    }

    static bool isShown(std::string_view page)
    {
        // A page is shown and hidden through its parent, so the parent is the one to ask.
        return stage::runningScene()->get<Node>(page).parent()->visible();
    }
    static std::vector<std::shared_ptr<Node>> cells()
    {
        return stage::runningScene()->get<Node>("Difficulty_ScrollView").children();
    }
    static int chosen() // the difficulty with the frame
    {
        // Framed cells are strung together as digits: none gives 0, the second alone 2, the first
        // and third 13. Comparing with one digit therefore also proves that no other cell has the
        // frame.
        int found = 0;
        for (int n = 0; n < int(cells().size()); ++n)
            if (cells()[std::size_t(n)]->get<Node>("Slice9_Background_Selected_Status").visible())
                found = found * 10 + n + 1;
        return found;
    }

    static constexpr std::string_view eastern = "Button_East_Background-01",
                                      western = "Button_East_Background-02",
                                      warning = "East_West_Challenge_Game_Warning",
                                      difficulties = "East_West_Selection_Difficulty";
};

TEST_F(EastWestTest, SidesAndDifficultiesOpenWithTheStages)
{
    struct Case {
        std::initializer_list<int> stages;
        bool east, west;
        int difficulties;
    };
    // In the third case each side has one stage listed, yet two difficulties can be chosen.
    for (const Case& each : {Case{{}, false, false, 0}, Case{{2001, 2002}, true, false, 2},
             Case{{2001, 2004}, true, true, 2}, Case{{2001, 2002, 2003, 2004, 2005, 2006}, true, true, 3}}) {
        open(each.stages);
        for (const auto& [side, isOpen] : {std::pair{eastern, each.east}, std::pair{western, each.west}}) {
            tapOn(side);
            EXPECT_EQ(isShown(warning), !isOpen);
            EXPECT_EQ(isShown(difficulties), isOpen);
            if (!isOpen) {
                look("all-stars-warning");
                // This tap would open the western side if the warning did not lie over it.
                tapOn(western);
                EXPECT_FALSE(isShown(warning)) << "the touch only closes it";
                continue;
            }
            EXPECT_EQ(chosen(), 1);
            for (int n = 1; n <= 3; ++n) {
                tapOn(*cells()[std::size_t(n) - 1]);
                // A tap on a closed difficulty leaves the frame where it was: with two open, the
                // taps give 1, 2 and 2.
                EXPECT_EQ(chosen(), std::min(n, each.difficulties));
            }
            look("all-stars-" + std::to_string(each.difficulties));
            // Leaves the difficulties, so that the buttons of the sides can be tapped again.
            tapOn("Button-Close-ip");
        }
    }
}

TEST_F(EastWestTest, TheChosenStageIsPlayed)
{
    // High enough for the third difficulty, which is chosen below.
    server.user("1")->info().set("level", 60);
    sceneMainMenu::openEastWest();
    pass(0.5);
    look("all-stars");
    tapOn("Button_Star_Store");
    look("all-stars-store");
    tapOn("Equipment_Button_Close");
    tapOn(western);
    // The third cell of the west, which is stage 2006 in the entry checked at the end.
    tapOn(*cells()[2]);
    const auto& drop = stage::runningScene()->get<Image>("Image_12_0");
    // Without a picture the next line would read through a null pointer.
    ASSERT_TRUE(drop.picture());
    EXPECT_EQ(drop.picture()->name, IconManager::getItemIconByID(404012).image);
    tapOn("East_West_Selection_Button");
    pass(0.5);
    // Taps where the first difficulty lies; if the tap came through the lineup, the frame would
    // move to 1.
    tapOn(*cells()[0]);
    EXPECT_EQ(chosen(), 3) << "the lineup lies over it";
    tapOn("Button_startGame");
    EXPECT_EQ(battle, (Value{{"match", 4}, {"stage", 2006}}));
}

TEST_F(EastWestTest, ATeamThatWasBeatenTodayLooksLikeIt)
{
    server.user("1")->info().set("level", 20); // two difficulties, of which only the first is listed
    // The server keeps beaten teams by the stage's number as text. 2005 is the second of the west,
    // so the second of the east, tried first, serves as the comparison.
    server.user("1")->today().set("all_stars_beaten", {{"2005", true}});
    sceneMainMenu::openEastWest();
    pass(0.5);
    for (const auto& [side, isBeaten] : {std::pair{eastern, false}, std::pair{western, true}}) {
        tapOn(side);
        tapOn(*cells()[1]);
        look("all-stars-beaten-" + std::to_string(isBeaten));
        EXPECT_EQ(cells()[1]->get<Node>("Label_Beaten").visible(), isBeaten);
        EXPECT_FALSE(cells()[0]->get<Node>("Label_Beaten").visible());
        // A beaten team can still be chosen and looked at, but the button that leads on takes no
        // touch.
        EXPECT_EQ(stage::runningScene()->get<Widget>("East_West_Selection_Button").touchable(), !isBeaten);
        tapOn("Button-Close-ip");
    }
}

}
