// An evening with the players, as one tap leads to the next: whatever one screen has done for a player, the
// others know of it.
#include "foundation/data/global_data.h"
#include "foundation/user/kept.h"
#include "growth/player_center_main_layer.h"
#include "modes/support.h"

namespace {

// Walks a single evening through the game's own screens: roster, player card, lessons, next tier,
// level, upgrade, evolution, equipment, skill and stones, then back out to the bag. Each tap needs
// the screen that the previous one opened, so the steps can't be reordered. The helpers first
// stock the test server's user "1". The power shown on the card is compared after the steps that
// raise it. At the end the roster and the client's item counts are held against what the server
// has.
class EveningTest : public ModeTest {
protected:
    static constexpr int star = 100005, gpCard = 420015; // what makes him evolve

    static Widget& on(std::string_view name) { return stage::runningScene()->get<Widget>(name); }
    static void tap(std::string_view name, double seconds = 0.4)
    {
        tapOn(name);
        pass(seconds);
    }
    static PlayerCenterNodeLayer& card()
    {
        // Empty entries of the roster are skipped. The card is looked up again on each call, so
        // nobody holds a reference to one that has been replaced.
        for (const auto& card : *PlayerCenterMainLayer::scrolltb())
            if (card && card->tag() == star)
                return *card;
        throw std::runtime_error("no card");
    }
    // Gives the difference, so that he ends with exactly this count: with 70 in hand and 60
    // wanted, the amount given is -10.
    void have(int id, int count) { server.user("1")->give(id, count - server.user("1")->count(id)); }
    void haveAllThatHeNeeds()
    {
        for (int material = 404001; material <= 404015; ++material)
            have(material, 60);
        have(star, 500);
        have(server::id::gold, 3'000'000);
        // Parts 2 to 4 lead to the lesson rows 502003, 503003 and 504003. An item of 0 in a row
        // means no book and is passed over.
        for (int part = 2; part <= 4; ++part) // of the third tier, for his position
            for (const std::string_view item : {"item1", "item2", "item3"})
                if (const int book = global_data::lesson[500003 + part * 1000][item].integer())
                    have(book, 20);
    }
};

TEST_F(EveningTest, APlayerGrowsInEveryWay)
{
    haveAllThatHeNeeds();
    SceneManager::tranforScene(scene_mode::main);
    pass(1);
    tap("Players", 2);
    look("evening-roster");
    tapOn(card());
    pass(0.5);
    // The power before anything is trained, against which the first step is measured.
    double power = number("Character_Back/AtlasLabel_150");
    // Moves the mark up after each comparison, so each step has to add power by itself and can't
    // live on the gain of an earlier one.
    const auto expectStronger = [&] {
        const double now = number("Character_Back/AtlasLabel_150");
        EXPECT_GT(now, power);
        power = now;
    };

    tap("Background/PageCut_02");
    // The same three parts for which books were handed out above; all must be trained before the
    // button for the next tier is tapped.
    for (const std::string lesson : {"2", "3", "4"}) {
        tap("Player_Tianfu/Player_Tianfu_Back_0" + lesson);
        tap("Button_Train", 1.5);
    }
    look("evening-lessons");
    tap("Training_Blue_Normal", 2);
    tap("New_Lockable_Success/Button_Sure");
    look("evening-next-tier");
    expectStronger();
    tap("Background/PageCut_03");
    tap("Button_Add_02");
    expectStronger();

    tap("button/button_upgrade");
    tap("Button_Sure", 2.5);
    tap("Panel_74");
    expectStronger();
    EXPECT_TRUE(on("player_star4").visible());
    tap("Button_GP");
    tap("Button_Act", 4); // he is celebrated meanwhile
    look("evening-evolved");
    expectStronger();

    tap("player_equip_panel/Equipment2_bg");
    look("evening-equipment");
    tap("JRV_Player_Equipment_Change/Button_Close");
    tap("Icon_Frame_SanGuo1");
    look("evening-skill");
    tap("JRV_Player_Skill_Change/Button_Close");
    tap("Background/PageCut_04");
    tap("New_Info_ScrollView_07/Button_Train");
    // The point is taken before the touch begins, so that press and release fall on the same spot.
    const Vec2 stone = on("Cost_Image").screenPoint({50, 50});
    const int stones = server.user("1")->count(406031);
    // The finger stays down for a second while the picture is taken. A plain tap would begin and
    // end at once and show nothing of the held state.
    stage::touchBegan(stone);
    pass(1);
    look("evening-stones");
    stage::touchEnded(stone);
    pass(5);
    EXPECT_LT(server.user("1")->count(406031), stones);
    // The box can be in the scene and still be hidden, so it is its parent's visibility that
    // decides whether there is something to close.
    if (on("Breakthrough_Succeed_Background").parent()->visible())
        tap("Breakthrough_Succeed_Background/Button_Sure");
    tap("Button_Return");
    if (isOpen("Mention_Text")) { // the points that he has are lost tomorrow
        confirm();
        pass(0.5);
    }

    tap("button_close");
    look("evening-grown");
    // The roster lies under the card all this time; its small card must show the new star without
    // being opened anew.
    EXPECT_TRUE(card().get<Widget>("ImageView_star4").visible());
    tap("Button_Level_Update");
    tapOn(card());
    pass(0.1);
    tap("Experience_Update/Button_Close");
    tap("Players_Dormitory_Information/Button_close", 1.5);
    tap("Players_0", 1.5);
    look("evening-bag");
    EXPECT_EQ(server.user("1")->count(gpCard), 0);
    // Goes through what the client keeps, so an entry that the evening has used up must also agree
    // with the server.
    for (const Value& item : kept::items())
        EXPECT_EQ(item["item_count"], Value(server.user("1")->count(item["item_template_id"].integer())))
            << item["item_template_id"].text();
}

}
