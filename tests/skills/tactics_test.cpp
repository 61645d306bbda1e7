// The training camp, played against a game server on the loopback: what a tactic is worth, who trains it, and
// how its training ends, whatever the user is looking at.
#include <algorithm>
#include <map>

#include "engine/widgets/bars.h"
#include "engine/widgets/scroll_view.h"
#include "foundation/user/roster.h"
#include "foundation/user/user_data.h"
#include "protocol/actions/team.h"
#include "skills/support.h"
#include "skills/tactics/trainee_card.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

// The user's players, where they play and as the attacking lineup has them.
constexpr int C = 100013, PF = 100173, SF_SG = 100008, SG_SF = 100083, SG_PG = 100107;

// Uses the training camp as a finger would: it opens a tactic, drags player cards between the
// strip and the five positions, and starts or cancels the training. Cards are found by where they
// lie on the screen and not by their place in the node tree, so the helpers see what the user
// sees. open() ends by emptying the server's list of requests. Changes to the server's data, such
// as endTraining(), must come before it to be part of what the screen shows.
class TacticsScreenTest : public TrainingTest {
protected:
    void open()
    {
        SceneManager::tranforScene(scene_mode::tactics);
        pass(1);
        server.requests();
    }

    // Goes over the information page. While another tactic trains, or at the highest level, its
    // button leaves the training page closed, and the helper doesn't check that.
    void openTraining(int tactic)
    {
        tapTactic(tactic);
        tapOn("Button_Update");
    }

    static bool isOpenPage(std::string_view layout)
    {
        return stage::runningScene()->get<Widget>(layout).parent()->visible();
    }
    static bool shows(std::string_view name) { return stage::runningScene()->get<Widget>(name).visible(); }
    static Vec2 middle(const Node& node)
    {
        return node.screenPoint({node.size().width / 2, node.size().height / 2});
    }

    // Of the training page, from left to right.
    static std::vector<TraineeCard*> cardsIn(std::string_view place)
    {
        // The cards are children of the whole page, not of the place they lie on. So the loop
        // climbs to the node directly below the scene and takes those visible cards whose middle
        // is within the area.
        const auto& area = stage::runningScene()->get<Widget>(place);
        // Sorted by x, which gives the order from left to right. Of two cards with the same x just
        // one would remain, so the area should be a single row.
        std::map<double, TraineeCard*> byPlace;
        const Node* page = &area;
        while (page->parent() != stage::runningScene().get())
            page = page->parent();
        for (const auto& child : page->children())
            if (auto* const card = dynamic_cast<TraineeCard*>(child.get());
                card && card->visible() && area.holds(middle(*card)))
                byPlace[card->position().x] = card;
        std::vector<TraineeCard*> cards;
        for (const auto& [x, card] : byPlace)
            cards.push_back(card);
        return cards;
    }
    // Positions count from 0 to 4 as point guard, shooting guard, small forward, power forward and
    // centre; 0 as the result means that nobody stands there.
    static int at(int position)
    {
        const auto cards = cardsIn("Image_Background_Unselect_" + std::to_string(position));
        return cards.empty() ? 0 : cards.front()->getInfo()["role_template_id"].integer();
    }
    static std::vector<int> offered()
    {
        std::vector<int> players;
        for (const TraineeCard* const card : cardsIn("ScrollView_zhanshu"))
            players.push_back(card->getInfo()["role_template_id"].integer());
        return players;
    }

    // The user looks for him on all pages of the strip.
    static void dragTo(int player, std::string_view place)
    {
        // Back to the beginning first, so that the search doesn't depend on which page an earlier
        // drag has left open.
        for (int page = 0; page < 9; ++page)
            tapOn("Button_Top_Left");
        for (int page = 0; page < 9; ++page) {
            // Looks at the positions as well as the strip, so that a player who is already placed
            // can be moved on or taken back.
            for (const std::string_view area : {"Background_Bottom", "ScrollView_zhanshu"})
                for (const TraineeCard* const card : cardsIn(area))
                    if (card->getInfo()["role_template_id"] == Value(player)) {
                        drag(middle(*card), middle(stage::runningScene()->get<Widget>(place)));
                        pass(0.3);
                        return;
                    }
            tapOn("Button_Top_Right");
        }
        // Stops the test here; without the card the following checks would fail for a less obvious
        // reason.
        throw std::runtime_error("no card of " + std::to_string(player));
    }
    static void fillPositions()
    {
        // The index is the position, so the order is that of at(): the point guard first and the
        // centre last.
        const int players[]{SG_PG, SG_SF, SF_SG, PF, C};
        for (int position = 0; position < 5; ++position)
            dragTo(players[position], "Image_Background_Unselect_" + std::to_string(position));
    }
};

}

TEST_F(TacticsScreenTest, ATacticShowsWhatItIsWorth)
{
    open();
    look("tactics-list");
    EXPECT_EQ(text("Tactic_Button_1/Label_Level"), "Lv 3");
    EXPECT_TRUE(shows("Tactic_Button_6/Label_Lock"));
    tapTactic(106);
    EXPECT_FALSE(isOpenPage("Tactics_Info"));

    tapTactic(strongInside);
    look("tactics-info");
    EXPECT_EQ(text("Text_Name"), "强攻内线");
    EXPECT_EQ(text("Label_exp"), "120/750");
    EXPECT_EQ(text("Text_C"), "132%");
    // The bar shows half the number, 132 / 2 = 66, so it would be full at 200%.
    EXPECT_EQ(stage::runningScene()->get<LoadingBar>("ProgressBar_C").percent(), 66);
    EXPECT_EQ(text("Text_01_1") + text("Text_02_1") + text("Text_01_3"), "全场紧逼一二二联防105%");
    EXPECT_EQ(text("Text_03_1") + text("Text_04_1"), "半场盯人三二联防");
    EXPECT_EQ(text("Text_05_1") + text("Text_06_1") + text("Text_05_3"), "二三联防夹击持球95%");
    // One tactic trains at a time, and the fixture has outsideShot in training.
    tapOn("Button_Update");
    EXPECT_FALSE(isOpenPage("Tactics_Training")) << "another one trains";
    tapOn("Button_Close");

    openTraining(outsideShot);
    look("tactics-training");
    EXPECT_EQ(text("Label_train"), "训练中");
    EXPECT_TRUE(shows("Button_Cancel"));
    EXPECT_FALSE(shows("Button_Training"));
    EXPECT_EQ(at(4), 100194);
    dragTo(100194, "ScrollView_zhanshu");
    EXPECT_EQ(at(4), 100194) << "he trains";
    // 90061 seconds are 25 hours (90000), one minute and one second. The clock must go on counting
    // hours beyond 24.
    cUserData::user().user_tactics_inuse[outsideShot].set(
        "study_begin_time", cUserData::serverNow() - 90'061);
    SceneManager::updateTime();
    EXPECT_EQ(text("Label_Num_03"), "25:01:01");
}

TEST_F(TacticsScreenTest, AtTheHighestLevelThereIsNothingToTrain)
{
    open();
    const Value tactics = cUserData::user().user_tactics_inuse;
    // Ends the training in the client's copy, so that only the level can be what keeps the page
    // closed below.
    tactics[outsideShot].set("study_begin_time", 0);
    tactics[strongInside].set("level", 10);
    tapTactic(strongInside);
    look("tactics-highest");
    EXPECT_EQ(text("Label_exp"), "MAX");
    tapOn("Button_Update");
    EXPECT_FALSE(isOpenPage("Tactics_Training"));
    tapOn("Button_Close");

    openTraining(outsideShot); // where the last training ends
    server.push("tactics.TacticsStudyFinishRes", {{"tactics_id", outsideShot}, {"tactics_lv", 10}});
    pass(0.3);
    EXPECT_TRUE(shows("Button_Training"));
    // The button is back because the training has ended, but level 10 leaves nothing to train, so
    // it takes no touch.
    EXPECT_FALSE(stage::runningScene()->get<Widget>("Button_Training").touchable());
}

TEST_F(TacticsScreenTest, FivePlayersTrainUntilTheUserCancels)
{
    endTraining();
    open();
    openTraining(strongInside);
    EXPECT_THAT(offered(), SizeIs(6));
    // Kept to show further down that the strip returns to the same order once all positions are
    // empty again.
    const std::vector<int> strongest = offered();
    tapOn("Button_Training");
    EXPECT_EQ(text("Mention_Text"), "球员位置不能为空，请补满!");
    pass(0.5);
    tapOn("Button_Sure");

    // Takes a card up for the picture and lets it go where it lay.
    const Vec2 finger = middle(*cardsIn("ScrollView_zhanshu").at(4));
    stage::touchBegan(finger);
    stage::touchMoved(finger + Vec2{-30, -80});
    pass(0.3);
    look("tactics-dragged");
    stage::touchEnded(finger);
    pass(0.3);
    dragTo(C, "Image_Background_Unselect_0");
    EXPECT_EQ(at(0), 0) << "a centre is no point guard";
    dragTo(SF_SG, "Image_Background_Unselect_1");
    EXPECT_EQ(at(1), SF_SG);
    EXPECT_NE(text("Label_Num_01"), "0/小时");
    // Moving a placed player empties the position he came from; he never stands on two.
    dragTo(SF_SG, "Image_Background_Unselect_2");
    EXPECT_EQ(at(1), 0);
    EXPECT_EQ(at(2), SF_SG);
    dragTo(SG_SF, "Image_Background_Unselect_2");
    EXPECT_EQ(at(2), SG_SF) << "whoever stood there is free again";
    dragTo(SG_SF, "ScrollView_zhanshu");
    tapOn("Table_1");
    EXPECT_EQ(offered(), strongest);
    // The last placed player is back in the strip, so there is no rate left to show.
    EXPECT_EQ(text("Label_Num_01"), "0/小时");

    fillPositions();
    look("tactics-filled");
    tapOn("Button_Training");
    pass(0.3);
    look("tactics-drinks");
    EXPECT_EQ(text("Consume_Text_02"), "20");
    server.requests();
    tapOn("Consume_Button/Button_Blue_Normal_Define");
    const auto requests = server.requests();
    ASSERT_THAT(requests, SizeIs(2));
    // The positions 0 to 4 go out as pg, sg, sf, pf and c, here in the order in which the fields
    // are written and not in that of the screen.
    EXPECT_EQ(requests[0].fields,
        (Value{{"tactics_id", strongInside}, {"pg", SG_PG}, {"pf", PF}, {"sg", SG_SF}, {"sf", SF_SG},
            {"c", C}}));
    // The items are fetched again, since starting has used some up.
    EXPECT_EQ(requests[1].name, "item.ItemInfoReq");
    EXPECT_TRUE(shows("Button_Cancel"));
    EXPECT_EQ(at(4), C);
    EXPECT_TRUE(Global_Config::isTraining(kept::role(C)));

    // Only the server's clock moves, by half an hour, so the experience checked below is what the
    // server reckons for that time.
    server.world()->clock.advance(1800);
    tapOn("Button_Cancel");
    EXPECT_EQ(text("Mention_Text"), "亲，是否要取消训练!");
    pass(0.5);
    tapOn("Button_Sure"); // the left one
    // Declining sends nothing, and the training goes on.
    EXPECT_THAT(asked(), IsEmpty());
    pass(0.5);
    tapOn("Button_Cancel");
    pass(0.5);
    confirm();
    EXPECT_THAT(asked(), ElementsAre("tactics.TacticsStudyCancelReq", "role.RoleInfoReq"));
    EXPECT_TRUE(shows("Button_Training"));
    EXPECT_EQ(at(4), 0);
    EXPECT_EQ(text("Label_Num_03"), "00:00:00");
    EXPECT_FALSE(Global_Config::isTraining(kept::role(C)));
    const double experience = kept::tactic(strongInside)["tactics_exp"].number();
    EXPECT_GT(experience, 120) << "half an hour has brought something";
    EXPECT_EQ(text("Label_35"), Value(experience).text() + "/750");
}

TEST_F(TacticsScreenTest, WhoIsPlacedStaysUntilItIsKnownThatHeTrains)
{
    endTraining();
    open();
    openTraining(strongInside);
    fillPositions();
    setRole(SG_SF, "level", 99); // he has nothing more to learn from it
    // Taken before the new roles arrive. The player keeps his position although the training no
    // longer helps him, but the rate has to follow his new level.
    const std::string rate = text("Label_Num_01");
    tellAnew([] { Actions::RoleInfoReq(); });
    EXPECT_EQ(at(1), SG_SF);
    EXPECT_NE(text("Label_Num_01"), rate);

    tapOn("Button_Training");
    pass(0.3);
    // The answer to the start is lost, so the client cannot know at first whether the training
    // runs. Once the alert is confirmed the screen shows that it does, with the same player in
    // place.
    server.next({.cut = true});
    tapOn("Consume_Button/Button_Blue_Normal_Define");
    confirmOne();
    pass(0.5);
    EXPECT_TRUE(shows("Button_Cancel"));
    EXPECT_EQ(at(1), SG_SF);
}

TEST_F(TacticsScreenTest, ATrainingEndsWhateverTheUserIsLookingAt)
{
    open();
    tapTactic(strongInside);
    // The news concerns another tactic than the one on display; the information page has to change
    // over to the finished one.
    server.push("tactics.TacticsStudyFinishRes",
        {{"tactics_id", outsideShot}, {"tactics_lv", 3}, {"tactics_exp", 7}});
    pass(0.3);
    EXPECT_EQ(text("Text_Name"), "外线投射");
    EXPECT_EQ(text("Text_Level"), "3");
    EXPECT_EQ(text("Label_exp"), "7/750");
    EXPECT_EQ(text("Tactic_Button_2/Label_Level"), "Lv 3");
    EXPECT_EQ(text("Label_train"), "战术训练");

    tapOn("Button_Close");
    tapOn("Equipment_Button_Close");
    pass(1);
    // The push above was just a message, and the server's own data still has the training running.
    // Fetching it restores that state in the client, as the assertion below makes sure.
    Actions::TacticsInfoReq();
    Actions::RoleInfoReq();
    ASSERT_TRUE(Global_Config::isTraining(kept::role(100194)));
    // An hour on the server ends the training while the camp is closed; the client must free the
    // players and book the experience without that screen.
    server.world()->clock.advance(3600);
    pass(0.3);
    EXPECT_FALSE(Global_Config::isTraining(kept::role(100194)));
    EXPECT_THAT(cUserData::user().user_tactics_inuse[outsideShot]["train_player_vec"], IsEmpty());
    EXPECT_GT(kept::tactic(outsideShot)["tactics_exp"].number(), 40);
}
