// What the user does with the equipment of one player.
#include "equipment/support.h"
#include "foundation/data/global_data.h"
#include "foundation/user/kept.h"
#include "players/role_update.h"
#include "protocol/actions/items.h"
#include "protocol/actions/team.h"

namespace {

using testing::ElementsAre;

// The slots in this fixture are his: openSlot() passes this id each time, so "worn by star" is
// what puts a piece at the head of the list.
constexpr int star = 100005;                 // a guard of level 31
constexpr int ownRing = 7016, ownGod = 7020; // that he wears
// The numbers go out as the "type" argument of the list's layer, so they are given outright and
// not counted up.
enum Type { rings = 3, godEquipment = 7 };

// The helpers share no state beyond the running scene: openSlot() fills the list, and entry(),
// says() and names() look their widgets up again on each call. A list that is rebuilt after a tap
// is thus read in its new form.
class EquipSlotsTest : public EquipmentTest {
protected:
    // Only the piece's own record is given a wearer. worn() looks into the player's list of
    // equipment instead, and finds the piece there once openSlot() has asked for the roles again.
    int wornPiece(int kind, int level, int wearer)
    {
        const int id = newPiece(kind, level);
        piece(id).set("role_template_id", wearer);
        return id;
    }
    // Worn pieces lie in the same list as free ones, so this undresses the players as well.
    void clearBag() { user().list("equip", "equip_info_vec").clear(); }

    // Tests change the server's records directly, so equipment and roles are asked for again
    // before the window opens. Without that the list would show the club as it was before the
    // changes.
    void openSlot(Type type)
    {
        Actions::EquipInfoReq();
        Actions::RoleInfoReq();
        if (isOpen("player_information_New")) // it makes room for the list
            tapOn("player_information_New/button_close");
        SceneManager::openLayer("TeamPlayerChangeEquipment", {{"id", star}, {"type", int(type)}});
        pass(0.5);
        // The result is dropped on purpose. The calls above have sent requests of their own, and
        // asked() should tell a test only what its own taps have caused.
        server.requests();
    }
    // Both halves are needed: the player's window alone would not prove that the list over it has
    // gone.
    static bool isBackAtPlayer()
    {
        return isOpen("player_information_New") && !isOpen("JRV_Player_Equipment_Change");
    }

    static Widget& list()
    {
        return stage::runningScene()->get<Widget>("JRV_Player_Equipment_Change/ScrollView");
    }
    // Rows count from 1, as a reader counts them, so entry(1) is child 0.
    static Node& entry(int number) { return *list().children().at(std::size_t(number) - 1); }
    // A hidden widget reads as empty whatever text it still holds, so comparing with "" also
    // checks that a line isn't shown.
    static std::string says(int number, std::string_view name)
    {
        const auto& widget = entry(number).get<Widget>(name);
        return widget.visible() ? widget.text() : "";
    }
    // Name and level are joined, so a ring at level 3 reads as its name with "+3" behind it, and
    // one at level 0 as the bare name.
    static std::vector<std::string> names()
    {
        std::vector<std::string> all;
        for (int number = 1; number <= int(list().children().size()); ++number)
            all.push_back(says(number, "Skill_Text") + says(number, "Level_Number"));
        return all;
    }
    static void tapEntry(int number, std::string_view name)
    {
        tapOn(entry(number).get<Widget>(name));
        pass(0.1);
    }
    // Gives the record from the player's list as the client keeps it. It counts as false when he
    // doesn't wear the piece, and otherwise its level can be read, too.
    static Value worn(int player, int id)
    {
        return server::find(kept::role(player)["equipped_info_vec"], "equip_id", id);
    }
    static std::string nameOf(int kind) { return global_data::equip[kind]["equip"].text(); }
};

TEST_F(EquipSlotsTest, WhatSuitsHimBestComesFirst)
{
    openSlot(rings);
    look("slots");
    EXPECT_TRUE(entry(1).get<Widget>("Button_Blue_Normal_01").visible()) << "he wears it";
    EXPECT_EQ(says(1, "Player_Name"), "诺瓦雷克");
    tapOn("JRV_Player_Equipment_Change/Button_Close");
    EXPECT_TRUE(isBackAtPlayer());

    clearBag();
    openSlot(rings);
    look("slots-none");
    EXPECT_EQ(list().children().size(), 1u) << "what a newcomer reads in the empty list";
    tapOn("JRV_Player_Equipment_Change/Button_Close");

    const int usual = 350011, better = 350020, forLater = 350056; // rings, the last one from level 55 on
    // They are added in another order than the expected one, so a list that merely kept the order
    // of the bag would fail.
    newPiece(forLater);
    wornPiece(better, 0, centre);
    newPiece(usual);
    newPiece(better);
    newPiece(better, 3);
    wornPiece(usual, 0, star);
    newPiece(350010); // no ring
    openSlot(rings);
    look("slots-few");
    // His own ring leads although it is the weakest, then come the free ones from strong to weak,
    // then the one on another player, and last the ring for level 55, which he can't wear at 31.
    // The two plain copies of the better ring read alike here.
    EXPECT_THAT(names(),
        ElementsAre(nameOf(usual), nameOf(better) + "+3", nameOf(better), nameOf(usual), nameOf(better),
            nameOf(forLater)));
}

TEST_F(EquipSlotsTest, APieceIsTakenFromItsWearerAndReplacesTheOldOne)
{
    const int ring = wornPiece(350020, 5, centre);
    // The row is searched by its wearer's name below, so that name must stand for this ring alone.
    // A Value refers to the shared record: set() through the const reference changes what lies in
    // the bag.
    for (const Value& each : user().list("equip", "equip_info_vec")) // he has this one only
        if (each["role_template_id"] == Value(centre) && each["equip_id"] != Value(ring))
            each.set("role_template_id", 0);
    openSlot(rings);
    ASSERT_TRUE(worn(centre, ring));
    int place = 1;
    // The row's place depends on the other rings in the bag, so it is found by name. The assertion
    // before has made sure that the centre wears the ring.
    while (says(place, "Player_Name") != global_data::player_data[centre]["name"].text())
        ++place;
    // The second button puts a piece on; the first one, used further down, takes off what he
    // wears.
    entry(place).get<Widget>("Button_Blue_Normal_02").tap();
    pass(0.5);
    EXPECT_TRUE(isBackAtPlayer());
    EXPECT_TRUE(worn(star, ring));
    // A slot holds one piece, so the new ring pushes out the old, which goes back to the bag with
    // wearer 0. The change has to show with both players and in both pieces.
    EXPECT_FALSE(worn(star, ownRing));
    EXPECT_FALSE(worn(centre, ring));
    EXPECT_EQ(kept::equipment(ownRing)["role_template_id"], Value(0));
    EXPECT_EQ(piece(ring)["role_template_id"], Value(star));

    openSlot(rings);
    tapEntry(1, "Button_Blue_Normal_01");
    EXPECT_TRUE(isBackAtPlayer());
    EXPECT_FALSE(worn(star, ring));
    EXPECT_EQ(piece(ring)["role_template_id"], Value(0));
}

TEST_F(EquipSlotsTest, APieceForHigherLevelsIsRefused)
{
    clearBag();
    newPiece(350056);
    openSlot(rings);
    tapEntry(1, "Button_Blue_Normal_02");
    pass(0.5);
    EXPECT_EQ(text("Mention_Text"), "等级不足");
    // The refusal comes from the client itself, which knows his level of 31 and the ring's 55: no
    // request has gone out.
    EXPECT_TRUE(asked().empty());
}

TEST_F(EquipSlotsTest, StrengtheningUsesUpACopyInTheList)
{
    clearBag();
    const int kind = 350020, ring = wornPiece(kind, 8, star), copy = newPiece(kind);
    // The limit for this grade is put at 9, one above the ring's 8. A single step then reaches it,
    // and the same tap shows both the strengthening and its end.
    global_data::strength_rule["strength_" + global_data::equip[kind]["grade"].text()].set("value", 9);
    openSlot(rings);
    tapEntry(1, "Equipment-Icon-level-01");
    look("slots-strengthen");
    tapOn("Equipment_Update/Button_Update");
    look("slots-strongest");
    // One row is left: the list behind the window has dropped the copy and taken over the new
    // level.
    EXPECT_THAT(names(), ElementsAre(nameOf(kind) + "+9"));
    EXPECT_FALSE(kept::equipment(copy));
    EXPECT_EQ(worn(star, ring)["level"], Value(9));
    EXPECT_EQ(toast(), "强化等级已达到上限");
    EXPECT_FALSE(stage::runningScene()->get<Widget>("Equipment_Update/Button_Update").touchable());

    tapOn("Equipment_Update/Button_Close");
    // At its limit the piece is answered with a prompt when it is tapped in the list.
    tapEntry(1, "Equipment-Icon-level-01");
    pass(0.5);
    EXPECT_EQ(text("Mention_Text"), "已强化到最高等级");
}

// After a time-out the user may be looking at something else by the time the reply comes.
TEST_F(EquipSlotsTest, ALateReplyStillCounts)
{
    openSlot(rings);
    // The copy enters the bag after the list was filled. The request then makes it known to the
    // client, so that its absence at the end means it was removed and not that it was never there.
    const int used = newPiece(350020);
    Actions::EquipInfoReq();
    // Without copy() the new level would go straight into the kept record, and the test would pass
    // before any reply had come.
    Value stronger = kept::equipment(ownRing).copy();
    stronger.set("level", 12);
    // Nothing has asked for this reply, so it has to bring all that is needed: the changed piece
    // and the id of the one used up.
    server.push("equip.UpgradeEquipRes", {{"equip_info", stronger}, {"use_equip_id", used}});
    pass(0.2);
    EXPECT_EQ(kept::equipment(ownRing)["level"], Value(12));
    EXPECT_EQ(worn(star, ownRing)["level"], Value(12));
    EXPECT_FALSE(kept::equipment(used));
}

TEST_F(EquipSlotsTest, GodEquipmentFollowsItsWindow)
{
    Value opened;
    // This layer takes the place of the real window and does what matters to the list: it changes
    // the kept equipment first and then answers with the ids that were used up, so the list is
    // refreshed from data that is already new.
    SceneManager::registerLayer(
        "god_equip_layer", [&](const Value& argument, const SceneManager::Answer& answer) {
            opened = argument;
            kept::updateEquipment({{"equip_id", ownGod}, {"level", 4}, {"refine_level", 2}});
            kept::removeEquipment(7022);
            answer(Value::list({7022}));
            return std::make_shared<Node>();
        });
    openSlot(godEquipment);
    look("slots-god");
    // Only the difference counts: one id is answered below, so one row has to go.
    const std::size_t before = names().size();
    tapEntry(1, "Equipment-Icon-level-01");
    EXPECT_EQ(opened, (Value{{"equip_id", ownGod}, {"tab", 1}}));
    EXPECT_EQ(names().size(), before - 1);
    EXPECT_EQ(says(1, "Level_Number"), "+4");
    EXPECT_EQ(says(1, "Mystical_Text_01_Value"), "2阶");

    // Both values lie beyond the 20 levels and 10 refinements that god equipment can reach.
    kept::equipment(ownGod).set("level", 99);
    kept::equipment(ownGod).set("refine_level", 99);
    tapEntry(1, "Equipment-Icon-level-01");
    pass(0.5);
    EXPECT_EQ(text("Mention_Text"), "强化与精炼已达到最高等级");
}

TEST_F(EquipSlotsTest, TheGreatestSixAttributesAreShown)
{
    clearBag();
    const int all = 350011, many = 350020;
    int value = 0;
    for (const std::string_view attribute : role_update::attributes) {
        global_data::equip[all].set(attribute, 20);
        global_data::equip[all].set(std::string(attribute) + "_value", 3);
        // The second ring gets 1, 2, 3 and so on, with no growth, so the attributes differ and
        // their ranking is known beforehand.
        global_data::equip[many].set(attribute, ++value);
        global_data::equip[many].set(std::string(attribute) + "_value", 0);
    }
    wornPiece(all, 5, star);
    newPiece(many);
    openSlot(rings);
    look("slots-attributes");
    // Attributes that are all equal shrink to one line. At level 5 each is 20 + 5 * 3 = 35, and
    // the second line stays hidden.
    EXPECT_EQ(says(1, "Skill_Text_01") + says(1, "Skill_Number_01"), "全属性+35");
    EXPECT_EQ(says(1, "Skill_Text_02"), "");
    EXPECT_EQ(says(2, "Skill_Number_01"), "+9");
    // The greatest value is 9, so six lines run 9, 8, 7, 6, 5, 4 and the smaller ones are left
    // out.
    EXPECT_EQ(says(2, "Skill_Number_06"), "+4");
}

TEST_F(EquipSlotsTest, TheTutorialPointsAtTheFirstPiece)
{
    GuideManager::state() = {};
    GuideManager::gotoGuide(GuideManager::mode::equip);
    openSlot(rings);
    EXPECT_TRUE(GuideManager::state().guideLayer.expired()) << "he wears the best one";
    EXPECT_TRUE(GuideManager::isSection(GuideManager::mode::equip_finish))
        << "the tutorial goes on all the same";
    // Taking the ring off leaves a free piece at the head of the list, which gives the hand
    // something to point at next time.
    tapEntry(1, "Button_Blue_Normal_01");

    GuideManager::gotoGuide(GuideManager::mode::equip);
    openSlot(rings);
    EXPECT_FALSE(GuideManager::state().guideLayer.expired());
    // While the hand is up the list takes no touches, so it can't be scrolled away from under it.
    EXPECT_FALSE(list().touchable());
}

}
