// The equipment store, played against a game server on the loopback.
#include "equipment/attributes.h"
#include "equipment/support.h"
#include "foundation/data/global_data.h"
#include "foundation/data/match_teams.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/user/kept.h"
#include "foundation/user/lists.h"
#include "foundation/user/user_data.h"
#include "players/worn_piece.h"
#include "protocol/actions/items.h"
#include "protocol/actions/team.h"
#include "protocol/mode_entries.h"
#include "tutorial/new_guide_manager.h"

namespace {

// Pieces and things of the grown club.
constexpr int ring = 7012, spareRing = 7037; // 350020: worn at level 2, and lying in the bag at level 0
constexpr int godCrown = 7021;
constexpr int ringFragment = 407009, exchangeableFragment = 408061;

// The tests change the server's records, open the store from the main menu and read the panels by
// name. Cells are numbered from 1 and include empty places, so listed() and not the number of
// cells tells how many pieces are shown.
class EquipTest : public EquipmentTest {
protected:
    void open()
    {
        sceneMainMenu::openEquip();
        pass(0.5);
        // Opening the store sends requests, too. They are dropped here so that asked() tells only
        // of what the test does afterwards.
        server.requests();
    }

    static Node& page(std::string_view name) { return stage::runningScene()->get<Node>(name); }
    static std::string on(std::string_view panel, std::string_view name)
    {
        return page(panel).get<Widget>(name).text();
    }
    static bool isShown(std::string_view name) { return stage::runningScene()->get<Widget>(name).visible(); }
    // A closed prompt remains in the scene, and it is its parent that is hidden. Looking for the
    // node would therefore find it open or closed.
    static bool isPromptOpen(std::string_view name) { return page(name).parent()->visible(); }
    // The tabs have scroll views of the same name, so the panel around it decides which one is
    // meant.
    static Node& cell(int number, std::string_view where = "Panel_info")
    {
        return *page(where).get<Node>("ScrollView_Equip").children().at(std::size_t(number) - 1);
    }
    // Free places are cells as well. Only those with a visible icon hold something.
    static int listed()
    {
        const auto& cells = page("Panel_info").get<Node>("ScrollView_Equip").children();
        return int(std::ranges::count_if(
            cells, [](const auto& each) { return each->template get<Widget>("Icon_Image").visible(); }));
    }
    void openFragments() // those of the ring are chosen
    {
        open();
        tapOn("CheckBox_suipian");
        const Value fragments = SceneManager::getKeepData("EquipPieceInfoRes")["item_info_vec"];
        // The cells follow the order of the kept list, so the fragment's place in that list is
        // also the number of its cell.
        tapOn(cell(int(lists::placeOf(fragments, "item_template_id", ringFragment)), "Patch"));
    }
    // Turns the label into a number, so that it can be compared with what is worked out from the
    // tables.
    static double reached(std::string_view panel, std::string_view name)
    {
        return Value(on(panel, name)).number();
    }
    // Reads the panel for ordinary pieces only; god equipment has its name on another one.
    static std::string name() { return on("Equipment_4", "Panel_NormalEqpt/Label_name"); }
};

TEST_F(EquipTest, PiecesAreListedByTypeWithTheChosenOneBeside)
{
    newPiece(350010, 10); // the most that its grade allows, with an attribute more
    open();
    look("equip");
    EXPECT_EQ(text("Label_55"), "54/60");
    // The label counts 54 pieces but 46 are listed here: god equipment takes places in the store
    // and has a tab of its own.
    EXPECT_EQ(listed(), 46);
    EXPECT_EQ(name(), "职业干扰护腕");
    EXPECT_EQ(on("Equipment_4", "Label_User_Name_0"), global_data::player_data[centre]["name"].text());
    EXPECT_TRUE(isShown("Button_Lock_01"));

    tapOn("CheckBox_jiezhi");
    const int rings = listed();
    EXPECT_LT(rings, 46);
    EXPECT_EQ(name(), "职业抢断戒指");
    const std::string chosen = name();
    // Behind the last ring the cells are empty. A tap on one must leave the choice alone, or the
    // panel beside would have nothing to show.
    tapOn(cell(rings + 1)); // an empty one
    EXPECT_EQ(name(), chosen);

    tapOn("CheckBox_God");
    look("equip-god");
    EXPECT_FALSE(isShown("Button_addpackage"));
    // God equipment has a strengthening button of its own, which takes the place of the ordinary
    // one on this tab.
    EXPECT_TRUE(isShown("Button_upgrade_01"));
    EXPECT_FALSE(isShown("Button_upgrade"));
    EXPECT_EQ(on("Equipment_4", "Panel_MysticalEqpt/Label_name"), "疾风之靴");
    tapOn("CheckBox_Equip");
    EXPECT_EQ(listed(), rings) << "the filter stays";
}

TEST_F(EquipTest, AnEmptyBagHasOnlyPlaces)
{
    user().list("equip", "equip_info_vec").clear();
    // Fragments and training items come from this list, so it has to be empty for the other tabs
    // to be empty as well.
    user().list("item", "item_info_vec").clear();
    open();
    look("equip-empty");
    EXPECT_EQ(text("Label_55"), "0/60");
    EXPECT_FALSE(isShown("Equipment_4"));
    tapOn("Button_upgrade");
    EXPECT_FALSE(isPromptOpen("Equipment_Update"));
    EXPECT_TRUE(asked().empty());

    // Each button needs something chosen to work on, so with nothing in its tab it may not be
    // offered.
    const std::pair<const char*, const char*> offers[]{{"CheckBox_Equip", "Button_upgrade"},
        {"CheckBox_Equip", "Button_sell"}, {"CheckBox_suipian", "Patch/Button_Use"},
        {"CheckBox_suipian", "Patch/Button_Sold"}, {"CheckBox_Train", "Patch/Button_Sold_Train"},
        {"CheckBox_God", "Button_upgrade_01"}, {"CheckBox_God", "Button_sell"}};
    for (const auto& [tab, button] : offers) {
        tapOn(tab);
        EXPECT_FALSE(isShown(button)) << tab << " " << button;
    }
}

TEST_F(EquipTest, APieceAddsInMatchesWhatEveryScreenShows)
{
    for (const auto& [id, row] : global_data::equip.fields()) {
        const auto attributes = IconManager::equipAttributes(row);
        // God equipment gets -1, so the loop over the levels doesn't run for it.
        const int highest = IconManager::isGodMysical(row) ? -1 : equipment::highestLevel(row);
        for (int level = 0; level <= highest; ++level) {
            // The keys of the table are text, while a piece carries its kind as a number.
            const Value piece{{"equip_template_id", Value(id).number()}, {"level", level}};
            const auto lines = equipment::attributeLines(row, level, 1);
            for (std::size_t n = 0; n < attributes.size(); ++n) {
                const double added = match_teams::addedBy(row, level, attributes[n].base);
                // Three separate calculations have to agree: the line on the screen, the sum used
                // in matches and the one for a player's worn piece. The lines are compared by
                // index, so they must also keep the order of the attributes.
                ASSERT_DOUBLE_EQ(lines[n].now, added) << id << " +" << level;
                ASSERT_DOUBLE_EQ(players::addedBy(piece, attributes[n].base), added) << id << " +" << level;
            }
        }
    }
}

TEST_F(EquipTest, StrengtheningUsesACopyAndShowsEverywhere)
{
    // Pieces 7001 to 7011 turn into a kind that the ring filter leaves out. They aren't removed,
    // so the store still holds 53.
    for (int strange = 7001; strange < ring; ++strange) // so that the ring comes first
        piece(strange).set("equip_template_id", 350001);
    // The wearer's equipment is checked further down, so the roles have to be known before the
    // piece changes.
    Actions::RoleInfoReq();
    open();
    tapOn("CheckBox_jiezhi");
    tapOn("Button_upgrade");
    look("equip-strengthen");
    const Value row = global_data::equip[350020];
    // The ring is at level 2, so the window shows the base value plus twice the growth now, and
    // plus three times the growth after the step.
    EXPECT_EQ(
        reached("Equipment_Update", "Number_01"), row["steal"].number() + 2 * row["steal_value"].number());
    EXPECT_EQ(
        reached("Equipment_Update", "Number_03"), row["steal"].number() + 3 * row["steal_value"].number());

    tapOn("Button_Update");
    EXPECT_FALSE(piece(spareRing));
    EXPECT_FALSE(kept::equipment(spareRing));
    // One copy was used up, which leaves 52 of the 53.
    EXPECT_EQ(text("Label_55"), "52/60");
    const Value wearer = kept::role(piece(ring)["role_template_id"]);
    EXPECT_EQ(server::find(wearer["equipped_info_vec"], "equip_id", ring)["level"], Value(3));
    EXPECT_EQ(on("Equipment_Update", "Equipment_Number_01_2"), "+3");
    // The window has moved on: the price is now that of the step from level 3.
    EXPECT_EQ(reached("Equipment_Update", "Cost_Number"), equipment::strengtheningCost(row, 3));

    pass(0.5);
    look("equip-strengthened");
    tapOn("Button_Update");
    // The window is closed right after the tap. The long wait gives everything that still follows
    // the strengthening time to happen, and none of it may bring the window back.
    tapOn("Equipment_Update/Button_Close");
    pass(3);
    EXPECT_FALSE(isPromptOpen("Equipment_Update")) << "it stays closed";
    EXPECT_EQ(on("Equipment_4", "Panel_NormalEqpt/Label_name_Update"), "+4");
    EXPECT_EQ(text("Label_55"), "52/60") << "there was no other copy";
}

TEST_F(EquipTest, TheStrongestPieceIsNotStrengthened)
{
    // Piece 7001 heads the list and is therefore the one chosen on opening. Level 20 is beyond
    // what its grade allows.
    piece(7001).set("level", 20);
    open();
    tapOn("Button_upgrade");
    pass(0.5);
    EXPECT_EQ(text("Mention_Text"), "已强化到最高等级");
    EXPECT_TRUE(asked().empty());
}

TEST_F(EquipTest, MarkedPiecesAreSold)
{
    open();
    tapOn("Button_sell");
    const int free = listed();
    EXPECT_LT(free, 45) << "what somebody wears isn't for sale";
    tapOn(cell(2));
    // The second tap on the same cell takes the mark away again, so of cells 2 and 3 only one
    // stays marked.
    tapOn(cell(3));
    tapOn(cell(3));
    EXPECT_EQ(text("Equipment_Number"), "1");
    tapOn("Button_Green_Quality");
    // The filter is changed after marking. Marks belong to the pieces and not to the cells in
    // view, so the number and the price still cover everything marked.
    tapOn("CheckBox_jiezhi");
    look("equip-sell");
    const int marked = int(reached("Equipment_Sold_3", "Equipment_Number"));
    EXPECT_GT(marked, 1);
    // The price has to be read before the sale, which sets the panel back to zero.
    const double price = reached("Equipment_Sold_3", "Label_2197"), gold = cUserData::user().gold;
    // The flag for a full store is raised by hand, so that its fall shows that the sale has worked
    // it out anew.
    cUserData::user().bag_flag = true;

    tapOn("Button_upgrade_ok");
    EXPECT_EQ(cUserData::user().gold, gold + price);
    EXPECT_FALSE(cUserData::user().bag_flag);
    EXPECT_EQ(text("Label_55"), std::to_string(53 - marked) + "/60");
    EXPECT_EQ(text("Equipment_Number"), "0");
    tapOn("CheckBox_all");
    // With the filter off, just the marked pieces are missing from what was for sale.
    EXPECT_EQ(listed(), free - marked);
    tapOn("Button_show");
    EXPECT_TRUE(isShown("Equipment_4"));
}

// The next one behind it takes its place, not one that happens to have its number.
TEST_F(EquipTest, TheChosenPieceStaysChosenWhenOthersAreSold)
{
    // This refers to the server's own list, so clear() empties the bag itself. The loop then fills
    // cells 1 to 5 with kinds 350001 to 350005.
    const Value all = user().list("equip", "equip_info_vec");
    all.clear();
    for (int kind = 350001; kind <= 350005; ++kind)
        newPiece(kind);
    open();
    tapOn("Button_sell");
    for (const int sold : {1, 2, 4})
        tapOn(cell(sold));
    // Two taps choose the third piece and leave it unmarked. After the sale only 350003 and 350005
    // remain, so the chosen one has moved from cell 3 to cell 1.
    tapOn(cell(3));
    tapOn(cell(3));
    tapOn("Button_upgrade_ok");
    EXPECT_EQ(name(), global_data::equip[350003]["equip"].text());
    // Now the chosen piece itself is sold, and the one behind it, 350005, moves up and is chosen.
    tapOn(cell(1));
    tapOn("Button_upgrade_ok");
    EXPECT_EQ(name(), global_data::equip[350005]["equip"].text());
}

TEST_F(EquipTest, TheBagIsEnlargedForDiamonds)
{
    open();
    tapOn("Button_addpackage");
    agree();
    // One purchase adds five places, from 60 to 65.
    EXPECT_EQ(text("Label_55"), "53/65");
    // The new limit is set at the server, so the store is opened again to learn of it. At 300
    // places no more are sold.
    user()["equip"].set("max_equip_count", 300);
    open();
    tapOn("Button_addpackage");
    pass(0.5);
    EXPECT_EQ(text("Mention_Text"), "无法扩充");
}

TEST_F(EquipTest, GodEquipmentFollowsItsWindow)
{
    open();
    tapOn("CheckBox_God");
    const int pieces = listed();
    tapOn(cell(2));
    // The request goes out without the window, as the store has to follow the changed equipment
    // and not the window's buttons.
    Actions::StrengthenGoldEquipReq(godCrown, Value::list({7022, 7023}));
    EXPECT_EQ(listed(), pieces - 2);
    EXPECT_EQ(on("Equipment_4", "Panel_MysticalEqpt/Label_name_Update"), piece(godCrown)["level"].text());
    tapOn("CheckBox_Equip");
    // Two of the 53 pieces were used up.
    EXPECT_EQ(text("Label_55"), "51/60") << "god equipment takes places, too";
}

// Whatever makes room or takes it. The warning comes only when the last place is taken.
TEST_F(EquipTest, TheStoreIsMarkedAsFullWhileItIs)
{
    // The prompt takes a moment to come up, so an immediate look would miss it.
    const auto isWarned = [] {
        pass(0.5);
        return stage::runningScene()->findNode("Mention_Text") != nullptr;
    };
    // With 53 pieces in the store this leaves exactly one place, which the composed ring takes.
    user()["equip"].set("max_equip_count", 54);
    user().give(ringFragment, 20);
    open();
    EXPECT_FALSE(cUserData::user().bag_flag);
    Actions::ComposeEquipPieceReq(ringFragment);
    EXPECT_TRUE(cUserData::user().bag_flag);
    EXPECT_TRUE(isWarned());
    agree();
    // The same full store is reported once more. The flag stays, but the warning belongs to the
    // moment of filling up.
    Actions::EquipInfoReq();
    EXPECT_FALSE(isWarned()) << "he knows";

    // Two pieces go, which leaves 52 of 54: the flag falls without a prompt.
    Actions::StrengthenGoldEquipReq(godCrown, Value::list({7022, 7023}));
    EXPECT_FALSE(cUserData::user().bag_flag);
    EXPECT_EQ(text("Label_55"), "52/54");
    EXPECT_FALSE(isWarned());

    // Now the limit comes down to the 52 pieces, so the store is full without anything having been
    // added. The flag has to come from the data at login.
    user()["equip"].set("max_equip_count", 52);
    logInAnew();
    EXPECT_TRUE(cUserData::user().bag_flag) << "before he has looked";
    EXPECT_TRUE(isShown("Equipment/Icon_Prompt_Point_Full"));
}

TEST_F(EquipTest, FragmentsBecomeEquipment)
{
    (*server.user("1"))["guide"].set("all_process", Value::list());
    user().give(ringFragment, 10);
    openFragments();
    look("fragments");
    const std::string fragment = on("Patch", "Label_Equipment_Name");
    EXPECT_EQ(fragment, global_data::item[ringFragment]["NAME"].text());
    tapOn("Patch/Button_Use");
    pass(0.5);
    EXPECT_EQ(NewGuideManager::newGuideId().size(), 1U) << "for the first piece";
    // The list of guides is shared and outlasts the scene, so it is emptied before the next test.
    NewGuideManager::newGuideId().clear();
    EXPECT_EQ(text("Label_55"), "54/60");
    // Looked up only after the composing, so the label is compared with the reduced number.
    const Value left = server::find(
        SceneManager::getKeepData("EquipPieceInfoRes")["item_info_vec"], "item_template_id", ringFragment);
    EXPECT_EQ(on("Patch", "Label_Equipment_Number"), left["item_count"].text());
}

TEST_F(EquipTest, TrainingItemsAreSoldInAnyNumber)
{
    open();
    tapOn("CheckBox_Train");
    look("training");
    EXPECT_FALSE(isShown("Patch/Panel_equip_buttons"));
    // The Value refers to the kept list and isn't a copy, so its size and its first entry below
    // are those after each sale. Its at() counts from 1.
    const Value items = SceneManager::getKeepData("item.PracticeInfoRes")["item_info_vec"];
    const std::size_t kinds = items.size();
    const int first = items.at(1)["item_template_id"].integer(), owned = items.at(1)["item_count"].integer();
    // The first sale takes two.
    ASSERT_GT(owned, 1);
    tapOn("Button_Sold_Train");
    // The number starts at 1 and doesn't go below it, so this tap changes nothing. The next one
    // makes it 2, which is what the server's count must fall by.
    tapOn("Button_Sub");
    EXPECT_EQ(text("Lorder_Cost_Text"), "1/" + std::to_string(owned));
    tapOn("Button_Add");
    tapOn("Button_Ok");
    EXPECT_EQ(user().count(first), owned - 2);
    EXPECT_FALSE(stage::runningScene()->findNode("Props_Sale_Prompt"));

    tapOn("Button_Sold_Train");
    tapOn("Button_Max");
    look("sell-prompt");
    tapOn("Button_Ok");
    // Selling all of a kind removes its entry. The next kind moves up to the first place, and the
    // panel has to show that one.
    EXPECT_EQ(items.size(), kinds - 1);
    EXPECT_EQ(on("Patch", "Label_Equipment_Name"),
        global_data::item[items.at(1)["item_template_id"]]["NAME"].text());
}

TEST_F(EquipTest, TheTutorialLeadsThroughStrengthening)
{
    GuideManager::state() = {};
    GuideManager::gotoGuide(GuideManager::mode::strength);
    open();
    EXPECT_TRUE(GuideManager::isSection(GuideManager::mode::strength_begin));
    // The first hint is taken down, so that a layer found after the tap must be a new one.
    GuideManager::removeGuide();
    stage::runningScene()->get<Widget>("Button_upgrade").tap();
    EXPECT_FALSE(GuideManager::state().guideLayer.expired()) << "a hand points at the button";
    tapOn("Button_Update");
    EXPECT_TRUE(GuideManager::isSection(GuideManager::mode::strength_finish));
    EXPECT_THAT(asked(), testing::Contains("equip.UpgradeEquipReq"));
}

}
