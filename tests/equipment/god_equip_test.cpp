// The window for god equipment, played against a game server on the loopback.
#include "core/text.h"
#include "equipment/god/god_rules.h"
#include "equipment/support.h"
#include "foundation/data/global_data.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/screens/mylib.h"
#include "foundation/user/kept.h"
#include "foundation/user/user_data.h"
#include "players/worn_piece.h"
#include "protocol/actions/items.h"
#include "protocol/actions/team.h"
#include "protocol/actions/user.h"
#include "protocol/mode_entries.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// God equipment of the grown club.
constexpr int worn = 7020, crown = 7021, spareCrown = 7052;
constexpr int crownKind = 390002, fodder = 390013, betterFodder = 390014;
// The slash is part of each prefix, so a widget's name can be put straight behind it. isShown()
// cuts it off again to reach the page itself.
constexpr std::string_view strengthening = "Mystical_Equipment_Update_01/",
                           refining = "Mystical_Equipment_Update_02/";

// The fixture plays the window's opener: open() hands over a callback, and what the window answers
// ends up in consumed. Both pages hold widgets of the same names, so most helpers take the page's
// prefix first.
class GodEquipTest : public EquipmentTest {
protected:
    void open(int id, int tab = 1)
    {
        // Pieces and stones were changed at the server, so both are asked for again before the
        // window reads them.
        Actions::EquipInfoReq();
        Actions::ItemInfoReq();
        SceneManager::openLayer(
            "god_equip_layer", {{"equip_id", id}, {"tab", tab}}, [this](const Value& ids) {
                // Each answer replaces the one before, so a test sees the ids of the last step
                // only. The vector belongs to the fixture because the window answers long after
                // open() has returned.
                consumed.clear();
                for (const Value& each : ids)
                    consumed.push_back(each.integer());
            });
        pass(0.2);
        server.requests();
    }
    // Nothing but these, besides the crown.
    void clearBag()
    {
        // The crown's record is fetched before the list is emptied, since it couldn't be found in
        // the list afterwards, and is then put back.
        const Value all = user().list("equip", "equip_info_vec"), kept = piece(crown);
        all.clear();
        all.push(kept);
    }

    static void tap(std::string_view page, std::string_view name)
    {
        tapOn(std::string(page) + std::string(name));
        pass(0.1);
    }
    static std::string on(std::string_view page, std::string_view name)
    {
        const auto& widget = stage::runningScene()->get<Widget>(std::string(page) + std::string(name));
        return widget.visible() ? widget.text() : "";
    }
    // A page is hidden through its parent, so the page's own visibility wouldn't tell.
    static bool isShown(std::string_view page)
    {
        return stage::runningScene()->get<Widget>(page.substr(0, page.size() - 1)).parent()->visible();
    }
    // A slot counts as filled when its button for removal is visible. "134" means that slots 2 and
    // 5 are free.
    static std::string filledSlots()
    {
        std::string filled;
        for (int slot = 1; slot <= 5; ++slot)
            if (stage::runningScene()->get<Widget>("Upgrade_Close_0" + std::to_string(slot)).visible())
                filled += std::to_string(slot);
        return filled;
    }
    // One tap sets the tick and another takes it away. Rows count from 1.
    static void tick(int row)
    {
        const auto& list = stage::runningScene()->get<Node>("Mystical_Equipment_Material/ScrollView");
        list.children().at(std::size_t(row) - 1)->get<Widget>("Icon_Completed").tap();
    }

    // The ids from the window's last answer, in the order in which it gave them.
    std::vector<int> consumed;
};

TEST_F(GodEquipTest, WhatAPieceIsWorthAndWhatItMakes)
{
    const auto record = [](int kind, int level, int refinement, int exp) {
        return Value{
            {"equip_template_id", kind}, {"level", level}, {"refine_level", refinement}, {"exp", exp}};
    };
    struct {
        Value piece;
        double exp;
    } const rows[] = {
        {record(fodder, 0, 0, 0), 100}, {{{"equip_template_id", fodder}}, 100},
        {record(crownKind, 2, 1, 41), 656}, // (330 + 41 + 200) * 0.8 + 200, rounded down
    };
    const Value all = Value::list();
    for (const auto& row : rows) {
        EXPECT_EQ(god_equipment::getExp(row.piece), row.exp);
        all.push(row.piece);
    }
    // The price is 20 gold for each point of experience, here for 100 + 100 + 656 points together.
    EXPECT_EQ(god_equipment::getCost(all), 856 * 20);

    const auto levels = [&](int level, double exp) {
        return god_equipment::growthBy(record(crownKind, level, 0, 0), exp).levels;
    };
    // A level costs 150 here, but it is gained only with more than that: 150 leaves the piece
    // where it is, 151 lifts it.
    EXPECT_EQ(levels(0, 150), 0) << "it only just reaches the next level";
    EXPECT_EQ(levels(0, 151), 1);
    // From level 18 only two steps remain up to 20, and whatever experience is left over gives no
    // more.
    EXPECT_EQ(levels(18, 1e7), 2) << "there is no higher one";
    EXPECT_EQ(god_equipment::growthBy(record(crownKind, 18, 0, 0), 1e7).bonus, 32);
}

TEST_F(GodEquipTest, TheStoreTellsOfEachPieceWhatItAddsInMatches)
{
    for (const auto& [kind, row] : global_data::equip.fields()) {
        if (!IconManager::isGodMysical(row))
            continue;
        // The three cases are a new piece, one at the highest level, and one that is fully refined
        // as well, so strengthening and refining are each seen to count.
        for (const auto& [level, refinement] : {std::pair{0, 0}, {20, 0}, {20, 10}}) {
            std::string told;
            for (const auto& attribute : IconManager::equipAttributes(row)) {
                const Value piece{
                    {"equip_template_id", kind}, {"level", level}, {"refine_level", refinement}};
                // The description is matched as a regular expression, so the plus sign needs its
                // backslash. What may follow the number on its line is left open.
                told += std::string(attribute.name) + ": \\+"
                    + ::text::number(players::addedBy(piece, attribute.base)) + ".*\n";
            }
            // The expression has to cover the whole text, so an additional line or another order
            // of attributes fails, too.
            EXPECT_THAT(IconManager::getEquipDesc(kind, level, refinement).text, testing::MatchesRegex(told));
        }
    }
}

TEST_F(GodEquipTest, PlainPiecesAreAddedAndUsedUp)
{
    clearBag();
    const int plain = newPiece(crownKind), better = newPiece(betterFodder), first = newPiece(fodder),
              second = newPiece(fodder);
    // The button for adding passes over the next three, as each breaks one of its conditions: a
    // plain piece, worn by nobody, and god equipment.
    newPiece(crownKind, 1);                                     // strengthened
    piece(newPiece(crownKind)).set("role_template_id", centre); // worn
    newPiece(350020);                                           // ordinary
    open(crown);
    look("god-strengthen-empty");
    tapOn("Button_Add");
    EXPECT_EQ(filledSlots(), "1234");
    // The four pieces bring 700. Three levels take 550 of it, and the remaining 150 show up after
    // the strengthening as "150/270".
    EXPECT_EQ(on(strengthening, "Label_555"), "700/150");
    EXPECT_EQ(on(strengthening, "Blue_Half_Transparent_Background/Equipment_Text_04"), "3");
    EXPECT_EQ(on(strengthening, "LINE1/Equipment_Text_04"), "17");
    // 700 points at 20 gold each.
    EXPECT_EQ(on(strengthening, "Figure_Property_Background/Text"), "14000");
    look("god-strengthen");
    tapOn("Upgrade_Close_02");
    EXPECT_EQ(filledSlots(), "134");
    // Fresh data from the server makes the window draw itself again. It mustn't close the gap in
    // slot 2, or the pieces would jump while the user is choosing.
    tellAnew([] { Actions::EquipInfoReq() && Actions::currencyReq(Value::list()); });
    EXPECT_EQ(filledSlots(), "134") << "they stay in their places";
    tapOn("Button_Add");
    EXPECT_EQ(filledSlots(), "1234");

    // Exactly the price: gold that just suffices is enough, and none is left afterwards.
    user().info().set("coin", 14000);
    Actions::currencyReq(Value::list());
    tap(strengthening, "Button_Update");
    EXPECT_THAT(consumed, ElementsAre(first, better, plain, second)) << "in the order of choice";
    EXPECT_EQ(cUserData::user().gold, 0);
    EXPECT_EQ(filledSlots(), "");
    EXPECT_EQ(piece(crown)["level"], Value(3));
    EXPECT_EQ(kept::equipment(crown)["level"], Value(3));
    EXPECT_FALSE(kept::equipment(plain));
    EXPECT_EQ(on(strengthening, "Label_555"), "150/270");
    // What was promised as a gain of 17 has become the present value. With the slots empty there
    // is no further gain to show.
    EXPECT_EQ(on(strengthening, "LINE1/Equipment_Text_02"), "17");
    EXPECT_EQ(on(strengthening, "LINE1/Equipment_Text_04"), "");
}

TEST_F(GodEquipTest, TheUserTicksMaterials)
{
    clearBag();
    for (int n = 0; n < 5; ++n)
        newPiece(fodder);
    newPiece(390005, 2);
    open(crown);
    tapOn("Background_Icon_01");
    look("god-materials");
    EXPECT_FALSE(isShown(strengthening));
    EXPECT_EQ(text("Slice9_Data_Background_02/Text_02"), "150");
    // The piece at level 2 holds work that would be lost, so ticking it needs the user's consent
    // first.
    tick(6); // a strengthened one
    pass(0.5);
    EXPECT_EQ(text("Mention_Text"), "装备强化等级:2\n装备精炼等级:0\n确定消耗该装备?");
    agree();
    for (int row = 1; row <= 5; ++row)
        tick(row);
    // More than five can be ticked; the limit is checked only when the choice is confirmed.
    EXPECT_EQ(text("Slice9_Data_Background_03/Text_02"), "6/5");
    tapOn("Mystical_Equipment_Material/Button_Update");
    EXPECT_EQ(toast(), "最多只能选择5件消耗装备");
    // Taking the tick away needs no consent, and five plain pieces of 100 each remain.
    tick(6);
    tapOn("Mystical_Equipment_Material/Button_Update");
    EXPECT_TRUE(isShown(strengthening));
    EXPECT_EQ(filledSlots(), "12345");
    EXPECT_EQ(on(strengthening, "Label_555"), "500/150");

    tapOn("Background_Icon_01");
    // This removes a tick, but closing the page instead of confirming it throws the change away.
    tick(1);
    tapOn("Mystical_Equipment_Material/Button_Close");
    EXPECT_EQ(filledSlots(), "12345") << "the choice stays";
}

TEST_F(GodEquipTest, WithoutGoldOrAtItsHighestLevelNothingIsStrengthened)
{
    // One short of the 2000 that a single piece of 100 points costs.
    user().info().set("coin", 1999);
    Actions::currencyReq(Value::list());
    clearBag();
    newPiece(fodder);
    open(crown);
    tap(strengthening, "Button_Update"); // with no materials
    tapOn("Button_Add");
    tap(strengthening, "Button_Update");
    EXPECT_EQ(toast(), "金币不足");
    EXPECT_EQ(filledSlots(), "1");
    tap(strengthening, "Button_Close");
    EXPECT_FALSE(stage::runningScene()->findNode("Mystical_Equipment_Update_01"));

    // Time for the last toast to go, so that the next one read is a new one.
    pass(3);
    piece(crown).set("level", 20);
    piece(crown).set("refine_level", 10);
    piece(crown).set("exp", 123456);
    open(crown);
    look("god-strongest");
    EXPECT_EQ(on(strengthening, "Label_555"), "123456/MAX");
    EXPECT_EQ(on(strengthening, "Blue_Half_Transparent_Background/Equipment_Text_02"), "20");
    // Each page shows the other's progress as well: here the refinement of 10, and on the refining
    // page the level of 20.
    EXPECT_EQ(on(strengthening, "Equipment_Text_02"), "10");
    // At the highest level the slots don't lead to the materials, so the page stays.
    tapOn("Background_Icon_01");
    EXPECT_TRUE(isShown(strengthening));
    tap(strengthening, "Button_Update");
    EXPECT_EQ(toast(), "强化等级已达上限");
    pass(3);
    tapOn("Select_CutPage_None_02");
    look("god-most-refined");
    EXPECT_EQ(on(refining, "Figure_Property_Background_01/Number_01"), "");
    EXPECT_EQ(on(refining, "Figure_Property_Background/Text"), "0");
    EXPECT_EQ(on(refining, "Equipment_Text_02"), "20");
    tap(refining, "Button_Update");
    EXPECT_EQ(toast(), "精炼等级已达上限");
    // open() has dropped the earlier requests, so this covers the piece at its limits: neither
    // page has asked the server for anything.
    EXPECT_THAT(asked(), IsEmpty());
}

TEST_F(GodEquipTest, RefiningTakesStonesAndTheLeastOfTheCopies)
{
    clearBag();
    piece(crown).set("refine_level", 2);
    // The only copy that may be used up, as the next one is worn. It is strengthened, which brings
    // the question below.
    const int strong = newPiece(crownKind, 3);
    piece(newPiece(crownKind)).set("role_template_id", centre);
    // Brings the stones to exactly 15 whatever the club owns, and the gold is set to the exact
    // price, so that one step uses up both.
    user().give(405001, 15 - user().count(405001));
    user().info().set("coin", god_equipment::refiningStep(piece(crown), "gold_cost"));
    Actions::currencyReq(Value::list());
    open(crown, 2);
    const auto share = [](int level) { // its own, and what refining has added
        // The table holds totals and not single steps, and its places count from 1: refinement 0
        // is at place 1, refinement 2 at place 3.
        const Value added
            = global_data::god_refine[global_data::equip[crownKind]["grade"]]["refine_value_total"];
        const double own = global_data::equip[crownKind]["disturb_percentage"].number();
        return text::format("%0.1f%%", {100 * (own + added.at(std::size_t(level) + 1).number())});
    };
    EXPECT_FALSE(isShown(strengthening));
    EXPECT_EQ(on(refining, "Figure_Property_Background_01/Number_01"), "15/15");
    EXPECT_EQ(on(refining, "Figure_Property_Background_01_1/Number_01"), "1/1") << "not the worn one";
    EXPECT_EQ(on(refining, "LINE1/Equipment_Text_02"), share(2));
    EXPECT_EQ(on(refining, "LINE1/Equipment_Text_04"), "1.0%");
    look("god-refine");
    tap(refining, "Button_Update");
    pass(0.5);
    EXPECT_EQ(text("Mention_Text"), "材料中含有强化或者精炼过的装备,是否继续?");
    // The request waits for the user's answer, so up to here nothing has been used up.
    EXPECT_THAT(asked(), IsEmpty());
    agree();
    EXPECT_THAT(consumed, ElementsAre(strong));
    EXPECT_EQ(piece(crown)["refine_level"], Value(3));
    EXPECT_EQ(kept::itemCount(405001), 0);
    // Stones that are used up leave no entry with a count of zero behind.
    EXPECT_FALSE(server::find(kept::items(), "item_template_id", 405001));
    EXPECT_EQ(on(refining, "Blue_Half_Transparent_Background/Equipment_Text_02"), "3阶");
    EXPECT_EQ(on(refining, "LINE1/Equipment_Text_02"), share(3));
    EXPECT_EQ(on(refining, "Figure_Property_Background_01_1/Number_01"), "0/1");
    const auto& price
        = stage::runningScene()->get<TextLabel>(std::string(refining) + "Figure_Property_Background/Text");
    EXPECT_EQ(price.style().colour, mylib::redColor) << "there is no gold left";

    // With plenty of gold the missing stones and copy are what stops the step.
    user().give(server::id::gold, 100'000);
    Actions::currencyReq(Value::list());
    tap(refining, "Button_Update");
    EXPECT_EQ(toast(), "精炼材料不足");
    pass(3);
    // Now both gold and materials are missing, and the order of the checks decides what the user
    // reads.
    user().info().set("coin", 0);
    Actions::currencyReq(Value::list());
    tap(refining, "Button_Update");
    EXPECT_EQ(toast(), "金币不足") << "is told first";
}

TEST_F(GodEquipTest, TheStoreAndTheWearerHaveWhatWasDone)
{
    // The wearer's equipment has to be known before the change, as it is checked at the end.
    Actions::RoleInfoReq();
    sceneMainMenu::openEquip();
    pass(0.5);
    tapOn("CheckBox_God");
    tapOn("Button_upgrade_01");
    pass(0.2);
    tapOn("Button_gold_add");
    EXPECT_TRUE(stage::runningScene()->findNode("Recharge")) << "the bar with his gold stays in view";
    tapOn("Recharge/Button_Close");
    tapOn("Button_Add");
    tap(strengthening, "Button_Update");
    look("god-strengthened");
    pass(1);
    tap(strengthening, "Button_Close");
    look("god-store");
    const Value level = piece(worn)["level"],
                wearer = kept::role(piece(worn)["role_template_id"])["equipped_info_vec"];
    EXPECT_GT(level.integer(), 3);
    EXPECT_EQ(text("Panel_MysticalEqpt/Label_name_Update"), level.text());
    // The level stands in the piece and again in its wearer's list, and both have to follow.
    EXPECT_EQ(server::find(wearer, "equip_id", worn)["level"], level);
    // The store's second button opens the same window on its refining page.
    tapOn("Button_upgrade_02");
    pass(0.2);
    EXPECT_TRUE(isShown(refining));
}

// What is done on one page shows on the other.
TEST_F(GodEquipTest, ThePagesFollowEachOther)
{
    // From refinement 1 the next step takes no copy; from 2 it does. One refinement here is thus
    // enough to see both kinds of step.
    piece(spareCrown).set("refine_level", 1);
    open(spareCrown);
    tapOn("Button_Add");
    tapOn("Select_CutPage_None_02");
    EXPECT_EQ(on(refining, "Figure_Property_Background_01_1/Number_01"), "") << "this step takes no copy";
    tap(refining, "Button_Update");
    tap(refining, "Select_CutPage_None_01");
    // Refining has changed the piece for which the materials were chosen, so they have to be
    // chosen anew.
    EXPECT_EQ(filledSlots(), "") << "the choice is dropped";
    EXPECT_EQ(on(strengthening, "Equipment_Text_02"), "2");
    tapOn("Button_Add"); // the other crown among them
    tap(strengthening, "Button_Update");
    tapOn("Select_CutPage_None_02");
    // The strengthening has used up the other crown, so the copy that this step needs is missing.
    EXPECT_EQ(on(refining, "Figure_Property_Background_01_1/Number_01"), "0/1");
    tap(refining, "Button_Close");

    // At this level of the user the tab for refining is hidden. The client has to ask for the new
    // level before the window opens.
    user().info().set("level", 27);
    Actions::UserInfoReq();
    open(worn);
    EXPECT_FALSE(stage::runningScene()->get<Widget>("Select_CutPage_None_02").visible());
    EXPECT_FALSE(SceneManager::openLayer("god_equip_layer", {{"equip_id", 1}})) << "there is no such piece";
}

}
