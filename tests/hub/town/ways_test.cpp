// The ways into the modes that a grown club plays, from the town and from the help, and the way back.
#include "foundation/data/global_data.h"
#include "hub/town/support.h"

namespace {

class TownWaysTest : public InTownTest {
protected:
    // The help's answer that leads there, by its number in the table `documentation`.
    static void followAnswer(int way)
    {
        constexpr int modes = 5; // the subject
        const Value ways = global_data::documentation[modes]["goto1"];
        std::size_t question = 1;
        while (question < ways.size() && ways.at(question) != Value(way))
            ++question;
        tapOn("Button_Help");
        pass(0.1);
        tapOn("Check_Box_0" + std::to_string(modes));
        widget("BackGround/ScrollView").children().at(question - 1)->get<Widget>("Button_Help").tap();
        pass(0.1);
        tapOn("Button_Go");
    }

    // He has arrived, nobody had to explain anything, and he finds back.
    static void expectVisit(std::string_view scene, std::string_view wayBack)
    {
        pass(1);
        EXPECT_EQ(alert(), "");
        ASSERT_EQ(stage::runningScene()->name(), scene);
        tapOn(wayBack);
        pass(1);
        ASSERT_EQ(stage::runningScene()->name(), "MainScene");
    }
};

TEST_F(TownWaysTest, EachModeCanBeReachedAndLeft)
{
    constexpr std::string_view close = "Equipment-Button-Close";
    const struct {
        std::string_view building, name, wayBack;
        int answer = 0; // 0: none leads there
    } modes[]{
        {"Panel_jrv_stadium", "scenePVE_JRV", close, 5},
        {"Button_sanguo_chuanyu", "scenePVE_Sanguo", close, 7},
        {"Panel_qualifying", "scenePVP", "Button_close", 8},
        {"Panel_battle_east_west", "", close, 19},
        {"Panel_backToBack", "BackToBackScene", "Button_Close", 20},
        {"Panel_equip_menu", "League_layer", "Button_Close"},
    };
    for (const auto& mode : modes) {
        SCOPED_TRACE(mode.building);
        visit(mode.building);
        expectVisit(mode.name, mode.wayBack);
        if (mode.answer) {
            followAnswer(mode.answer);
            expectVisit(mode.name, mode.wayBack);
        }
    }
    visit("Panel_drink_factory");
    tapOn("Mod_Mystical_Equipment");
    expectVisit("mystical_snatch_layer", "Button_Close");
}

}
