// Equipment and its fragments are exchanged for the make of another position.
#include "equipment/support.h"
#include "foundation/data/global_data.h"
#include "foundation/user/kept.h"
#include "protocol/actions/items.h"
#include "protocol/actions/team.h"
#include "protocol/mode_entries.h"

namespace {

// Plays the exchange of equipment for the make of another position through the real layers: a
// piece or a pile of fragments is opened, a box is chosen, the prompt is confirmed. Afterwards the
// tests compare the layer's answer, the data kept by the client and the requests sent. The layer
// offers its boxes by number and hands its result to a callback, which the fixture stores for the
// checks. Time has to pass after taps that open or close something before the next node can be
// looked up.
constexpr int star = 100005;                       // a guard
constexpr int forAll = 351061, forGuards = 351004; // the same wristband
constexpr int fragments = 408061, otherFragments = 408001;

class EquipChangeTest : public EquipmentTest {
protected:
    // The subject decides what is exchanged: equip_id names a single piece, id a kind of fragment.
    // The answer arrives only when the exchange is done, so it must be read after confirming.
    void openChange(const Value& subject)
    {
        SceneManager::openLayer("equip_change_layer", subject, [this](const Value& done) { answer = done; });
        pass(0.2);
        server.requests();
    }
    // Builds the node's name with one leading zero, so it fits numbers of a single digit.
    static Node& box(int number)
    {
        return stage::runningScene()->get<Node>("Present_Equip_0" + std::to_string(number));
    }
    static void choose(int number)
    {
        tapOn(box(number).get<Widget>("Icon"));
        pass(0.5);
    }
    // A node that is not found gives a null pointer, which turns into false here.
    static bool isChoosing() { return stage::runningScene()->findNode("Equipment_Change"); }
    static bool isAsking() { return stage::runningScene()->findNode("Panel_child_upgrade"); }

    Value answer;
};

TEST_F(EquipChangeTest, AWornPieceStaysAmongItsWearersPositions)
{
    const int wristband = newPiece(forAll, 4);
    // Put on the player before the two requests below, so that their replies already show the
    // piece as worn.
    piece(wristband).set("role_template_id", star);
    Actions::EquipInfoReq();
    Actions::RoleInfoReq();
    openChange({{"equip_id", wristband}});
    look("exchange");
    EXPECT_EQ(text("Label_2"), "当前装备");
    // The wearer is a guard, so this box is refused with a notice and the prompt for confirming
    // does not open.
    choose(5); // for centres
    EXPECT_EQ(text("Mention_Text"), "当前物品已经被球员装备，只能更换装备球员对应位置的物品。");
    tapOn("Button_Sure");
    pass(0.5);
    EXPECT_FALSE(isAsking());

    choose(2);
    look("exchange-prompt");
    EXPECT_EQ(text("Title_4"), "分卫");
    tapOn("Panel_child_upgrade/Button_Update");
    EXPECT_EQ(toast(), "更换成功");
    // The piece keeps its own number and only its template changes, so the level of 4 survives.
    EXPECT_EQ(answer, (Value{{"equip_id", wristband}, {"equip_template_id", forGuards}}));
    EXPECT_EQ(kept::equipment(wristband)["equip_template_id"], Value(forGuards));
    EXPECT_EQ(kept::equipment(wristband)["level"], Value(4));
    // The player's list of worn equipment holds its own entry for the piece, which has to follow
    // the change as well.
    EXPECT_EQ(server::find(kept::role(star)["equipped_info_vec"], "equip_id", wristband)["equip_template_id"],
        Value(forGuards));
    EXPECT_FALSE(isChoosing() || isAsking());
}

TEST_F(EquipChangeTest, FragmentsAreExchangedInAnyNumberThatCanBeHeld)
{
    user().give(fragments, 20);
    user().give(otherFragments, 90);
    // Counted after giving, as the account may already own some of both kinds.
    const int held = user().count(fragments), owned = user().count(otherFragments);
    sceneMainMenu::openEquip();
    pass(0.5);
    // Leaves room for four more, which the amounts below are measured against.
    global_data::item[otherFragments].set("STACK", owned + 4);
    const auto openFragments = [&] {
        openChange({{"id", fragments}});
        choose(5);
    };
    openFragments();
    EXPECT_EQ(text("Title_2"), std::to_string(owned));
    // The amount starts at 1, so the second tap shows that it does not fall below 0.
    tapOn("Button_Sub");
    tapOn("Button_Sub");
    EXPECT_EQ(text("Lorder_Cost_Text"), "0/" + std::to_string(held));
    // Confirming an amount of 0 closes both layers without a request to the server.
    tapOn("Panel_child_upgrade/Button_Update");
    EXPECT_TRUE(asked().empty());
    EXPECT_FALSE(isChoosing() || isAsking());

    openFragments();
    // Three more make 4, which would bring the total to the stack limit of owned + 4; that is
    // already refused. One less gives owned + 3 and goes through.
    for (int more = 0; more < 3; ++more)
        tapOn("Button_Add");
    look("exchange-fragments");
    tapOn("Panel_child_upgrade/Button_Update");
    pass(0.5);
    EXPECT_EQ(text("Mention_Text"), "兑换数量超过堆叠上限");
    tapOn("Button_Sure");
    pass(0.5);
    tapOn("Button_Sub");
    tapOn("Panel_child_upgrade/Button_Update");
    EXPECT_EQ(answer, Value(true));
    EXPECT_EQ(user().count(otherFragments), owned + 3);
    // The exchange is followed by a fresh request for the fragments, which brings the kept counts
    // up to date.
    EXPECT_THAT(asked(), testing::ElementsAre("equip.ExchangeEquipPieceReq", "equip.EquipPieceInfoReq"));
    EXPECT_FALSE(isChoosing() || isAsking());
}

TEST_F(EquipChangeTest, APieceForAnotherPositionLeavesThePlayersList)
{
    // Starts from an empty list so that exactly the two new pieces are offered.
    user().list("equip", "equip_info_vec").clear();
    newPiece(forGuards);
    newPiece(forAll);
    Actions::EquipInfoReq();
    SceneManager::openLayer("TeamPlayerChangeEquipment", {{"id", star}, {"type", 1}});
    pass(0.5);
    auto& list = stage::runningScene()->get<Node>("JRV_Player_Equipment_Change/ScrollView");
    ASSERT_EQ(list.children().size(), 2U);
    tapOn(list.children().front()->get<Widget>("Equipment-Icon-level-01"));
    pass(0.5);
    // Nobody wears this piece, so the box for centres is allowed here, unlike in the first test.
    choose(5);
    tapOn("Panel_child_upgrade/Button_Update");
    pass(0.1);
    // A piece for centres does not suit the guard, so it drops out. The reference taken before the
    // exchange is still used, so the list has to be refilled in place.
    EXPECT_EQ(list.children().size(), 1U);
}

}
