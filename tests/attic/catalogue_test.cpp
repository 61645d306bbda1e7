// The catalogue of players, generals and equipment, and the ways from its cards to where these are won.
#include "attic/catalogue/cards.h"
#include "attic/catalogue/entries.h"
#include "engine/widgets/page_view.h"
#include "foundation/data/global_data.h"
#include "modes/support.h"

using catalogue::Page;
using testing::ElementsAre;

namespace {

// Opens the catalogue's scene, moves through it by tapping tabs, boxes and arrows, and reads the
// results from the texts, widgets and open layers. The order of entries is tested apart from the
// scene: listed() asks the catalogue for ids straight from the global tables, which the tests fill
// with their own rows. Cards are opened by id over the open catalogue, so open() comes before
// openCard(). Both end with server.requests(), so that asked() later tells what the taps caused
// and not what the opening did.
class CatalogueTest : public ModeTest {
protected:
    static constexpr int withoutGeneral = 100213;
    static constexpr std::string_view fragments = "JRV_Player_Update_Good_Opinion_1136x640";

    void open()
    {
        SceneManager::tranforScene(scene_mode::illustration);
        pass(1);
        server.requests();
    }
    static void choose(std::string_view tabOrBox)
    {
        tapOn(tabOrBox);
        pass(0.5);
    }
    static void turn(std::string_view arrow)
    {
        tapOn(arrow);
        pass(0.5);
    }
    static std::string place() { return text("Slice9_Data_Background/Number"); }
    template <class Card> void openCard(int id)
    {
        catalogue::openCard<Card>(id);
        pass(0.1);
        server.requests();
    }
    // The filter is an index into filters(page), not an id. In these tests 0 lets through
    // everything that belongs to the page, and the ids come back in the order in which they would
    // be shown.
    static std::vector<int> listed(Page page, std::size_t filter)
    {
        std::vector<int> ids;
        for (const Value& id : catalogue::entries(page, catalogue::filters(page)[filter]))
            ids.push_back(id.integer());
        return ids;
    }
};

// Puts an empty value in place of every row. A Value refers to shared data, so this changes the
// global table itself although the reference is const.
void empty(const Value& table)
{
    for (const auto& [id, row] : table.fields())
        table.set(id, {});
}

}

TEST_F(CatalogueTest, TheBestStandFirst)
{
    // Rank goes first, then the id as a number: 9 has S, 2 and 10 share A and so 2 precedes 10
    // although it was set later, and 1 with B is last. Filter 1 finds the centres 9 and 2. Filter
    // 2 finds 10 by its position and 9 by its position2, so a player can stand under two filters.
    const Value &players = global_data::player_only_data, &equip = global_data::equip;
    empty(players);
    players.set(9, {{"rank", "S"}, {"position", "C"}, {"position2", "PF"}});
    players.set(10, {{"rank", "A"}, {"position", "PF"}, {"position2", ""}});
    players.set(2, {{"rank", "A"}, {"position", "C"}});
    players.set(1, {{"rank", "B"}, {"position", "SF"}});
    EXPECT_THAT(listed(Page::players, 0), ElementsAre(9, 2, 10, 1));
    EXPECT_THAT(listed(Page::players, 1), ElementsAre(9, 2));
    EXPECT_THAT(listed(Page::players, 2), ElementsAre(9, 10));

    empty(equip);
    // The higher grade goes first, and equal grades fall back on the id: 11 with grade 7, then the
    // rings 9 and 10 with grade 5. Piece 12 is of the god kind, so it is missing from the
    // equipment page and stands alone on its own.
    const Value ring{{"type", "戒指"}, {"type_id", 3}, {"grade", 5}}, god{{"type", "神装"}, {"type_id", 7}};
    equip.set(10, ring);
    equip.set(9, ring);
    equip.set(11, {{"type", "鞋"}, {"type_id", 6}, {"grade", 7}});
    equip.set(12, god);
    EXPECT_THAT(listed(Page::equipment, 0), ElementsAre(11, 9, 10));
    EXPECT_THAT(listed(Page::equipment, 3), ElementsAre(9, 10));
    EXPECT_THAT(listed(Page::godEquipment, 0), ElementsAre(12));
}

TEST_F(CatalogueTest, AllThatThereIsCanBeLeafedThrough)
{
    open();
    look("catalogue-players");
    EXPECT_EQ(place(), "1/17");
    // On the first page the left arrow changes nothing; it doesn't go round to page 17.
    turn("Button_Left");
    EXPECT_EQ(place(), "1/17");
    turn("Button_Right");
    EXPECT_EQ(place(), "2/17");
    choose("CheckBox_4");
    look("catalogue-forwards");
    // The filter was picked on page 2, and a new choice has to start from its own first page.
    EXPECT_TRUE(place().starts_with("1/"));
    EXPECT_TRUE(stage::runningScene()->get<Widget>("CheckBox_4").touchable());

    choose("Cut_Page_Wujiang");
    look("catalogue-generals");
    EXPECT_EQ(place(), "1/4");
    choose("Cut_Page_Zhuangbei");
    look("catalogue-equipment");
    // The row of boxes is shared by the tabs and shows as many as the tab has filters: equipment
    // goes up to the seventh, god equipment hides even the second.
    EXPECT_TRUE(stage::runningScene()->get<Widget>("CheckBox_7").visible());
    EXPECT_FALSE(stage::runningScene()->get<Widget>("CheckBox_8").visible());
    choose("Cut_Page_Shenzhuang");
    look("catalogue-god-equipment");
    EXPECT_FALSE(stage::runningScene()->get<Widget>("CheckBox_2").visible());

    tapOn("Illustrations/Button_Close");
    pass(1);
    EXPECT_EQ(SceneManager::state().cur_mode, scene_mode::main);
}

TEST_F(CatalogueTest, FifteenFillAPage)
{
    const Value& skills = global_data::activeSkill_data;
    // Copied before the table is emptied, because this row is the pattern for every general added
    // below.
    const Value row = skills[500001].copy();
    empty(skills);
    open();
    // No generals still make one page, 15 fill it, and the sixteenth begins another. The counts
    // rise, so the table needn't be emptied in between: each round writes over the earlier rows
    // and adds the rest.
    for (const auto& [count, pages] :
        std::vector<std::pair<int, std::string>>{{0, "1/1"}, {15, "1/1"}, {16, "1/2"}}) {
        for (int n = 1; n <= count; ++n)
            skills.set(500000 + n, row);
        // Choosing the tab again makes the page read the changed table; without it the number
        // would still be that of the round before.
        choose("Cut_Page_Wujiang");
        EXPECT_EQ(place(), pages) << count;
    }
    // The second tap finds no further page, so the place stays 2/2.
    turn("Button_Right");
    turn("Button_Right");
    EXPECT_EQ(place(), "2/2");
    tapOn("ScrollView_WuJiang"); // of the first page, which is out of sight
    EXPECT_FALSE(isOpen("Illustrations_Wujiang"));
    // The sixteenth general is the first of the last page, hence Place_1. It is looked up within
    // that page, since the page before has places of the same names.
    const auto& second = stage::runningScene()->get<PageView>("ScrollView").children().back();
    tapOn(second->get<Widget>("Place_1/Military_Unit"));
    EXPECT_TRUE(isOpen("Illustrations_Wujiang"));
}

TEST_F(CatalogueTest, APlayersCardLeadsToHisFragments)
{
    open();
    openCard<catalogue::PlayerCard>(100001);
    look("catalogue-player");
    EXPECT_EQ(text("player_info_panel/Player_Info"), "中锋");
    EXPECT_EQ(text("Figure_Property_Background_05/Text_01"), "3分");
    EXPECT_EQ(text("Figure_Property_Background_05/Text_02"), "50");
    EXPECT_EQ(text("Achieve_Good_Opinion_Text"), "长坂怒吼/张飞");
    // This player can't be won in any stage, so a notice answers at once and the server isn't
    // asked.
    tapOn("Button_Add_0");
    EXPECT_EQ(text("Mention_Text"), "该球员可通过活动获取");
    EXPECT_THAT(asked(), ElementsAre());
    confirmOne();
    tapOn("Illustrations_Qiuyuan/Button_Close");
    frames(1);

    openCard<catalogue::PlayerCard>(withoutGeneral);
    look("catalogue-player-alone");
    EXPECT_EQ(text("Achieve_Good_Opinion_Text"), "无");
    EXPECT_FALSE(stage::runningScene()->get<Widget>("Button_Blue_Class").touchable());
    // The stages have to be fetched before the sources can be shown. When that fails, the notice
    // comes instead of the fragments' screen, and the same button works on the next try.
    server.next({.fail = 1});
    tapOn("Button_Add_0");
    EXPECT_THAT(asked(), ElementsAre("pve.JRVStageMapReq"));
    EXPECT_FALSE(isOpen(fragments));
    confirmOne();
    tapOn("Button_Add_0");
    EXPECT_THAT(asked(), ElementsAre("pve.JRVStageMapReq", "role.RoleInfoReq"));
    pass(0.5);
    look("catalogue-player-sources");
    EXPECT_TRUE(isOpen(fragments));
}

TEST_F(CatalogueTest, AGeneralsCardLeadsToHisSoulsAndHisPlayer)
{
    open();
    openCard<catalogue::GeneralCard>(500005);
    look("catalogue-general");
    EXPECT_EQ(text("player_info_panel/player_name"), "黄忠");
    // Here the panel opens even though the stages couldn't be fetched: it names the general but
    // keeps the button of the stage hidden. Closing and opening it again asks anew.
    server.next({.fail = 1});
    tapOn("Button_Add");
    pass(0.3);
    EXPECT_EQ(text("Player_Good_Opinion/Player_Good_Opinion_Name"), "黄忠/百步穿杨");
    EXPECT_FALSE(stage::runningScene()->get<Widget>("Player_Training_Button_0").visible());
    confirmOne();
    tapOn("Panel_Sources/Button_Close");
    frames(1);
    // Drops the failed request, so that the list below holds that of the second try alone.
    server.requests();
    tapOn("Button_Add");
    pass(0.3);
    look("catalogue-general-sources");
    EXPECT_THAT(asked(), ElementsAre("pve.SanGuoStageMapReq"));
    EXPECT_EQ(text("Player_Training_Button_0/Player_Training_Number_02"), "?");
    tapOn("Player_Training_Button_0/Icon_Equip_Outline1");
    pass(1);
    EXPECT_EQ(SceneManager::state().cur_mode, scene_mode::pve_SANGUO);
}

TEST_F(CatalogueTest, EquipmentTellsWhatItAddsTo)
{
    open();
    // The row of this piece has its required level set to 0, and the card is still expected to
    // write 1.
    global_data::equip[390002].set("require", 0);
    openCard<catalogue::EquipmentCard>(390002);
    look("catalogue-piece");
    EXPECT_EQ(text("Equipment_Text/Text_03"), "1");
    EXPECT_EQ(text("Equipment_Text/Text_06"), "干扰 : 40\n盖帽 : 40\n");
    EXPECT_TRUE(stage::runningScene()->get<Widget>("Label_2190").visible());
}
