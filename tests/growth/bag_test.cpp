// The bag: what it shows, and what becomes of what the user sells and uses.
#include "foundation/user/kept.h"
#include "modes/support.h"
#include "protocol/actions/items.h"
#include "protocol/actions/rivals.h"
#include "protocol/actions/team.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Tests the bag through its widgets: the helpers put things into the server's record, open the
// screen and read back what the running scene shows.
class BagTest : public ModeTest {
protected:
    // Replaces what the user has.
    void carry(std::initializer_list<std::pair<int, int>> things)
    {
        // The list is built anew, so what the user had before is gone. The client learns of it
        // when open() asks for the items, so this has to be called first.
        const Value bag = Value::list();
        for (const auto& [id, count] : things)
            bag.push({{"item_template_id", id}, {"item_count", count}});
        server.user("1")->records["item"].set("item_info_vec", bag);
    }
    void open()
    {
        SceneManager::tranforScene(scene_mode::main);
        pass(1);
        // The items are asked for before the bag is entered, so that it finds the reply already
        // kept.
        Actions::ItemInfoReq();
        SceneManager::tranforScene(scene_mode::props);
        pass(1);
        // Takes away the requests that opening has caused, so that a test sees just those of its
        // own taps.
        server.requests();
    }

    // The reference belongs to the running scene, so it is fetched anew for each use and must not
    // be held across a change of scene.
    static const std::vector<std::shared_ptr<Node>>& cells()
    {
        return stage::runningScene()->get<Widget>("ScrollView_Equip").children();
    }
    // Places count from 1, as in the lists. A place beyond the last cell throws.
    static void tapCell(std::size_t place)
    {
        tapOn(*cells().at(place - 1));
        pass(0.1);
    }
    // Of each thing that is shown.
    static std::vector<std::string> counts()
    {
        // There are more cells than things. Cells whose count is hidden are left out, so the
        // result has one entry for each thing, in the order shown.
        std::vector<std::string> shown;
        for (const auto& cell : cells())
            if (const auto& count = cell->get<Widget>("Account"); count.visible())
                shown.push_back(count.text());
        return shown;
    }
    static std::string chosen() { return text("Label_Equipment_Name"); }
    // Joins the names of the visible buttons. Two at once would give a longer text and fail the
    // comparison, and none gives an empty text.
    static std::string action()
    {
        std::string buttons;
        for (const std::string_view button : {"Button_Use", "Button_Detail", "Button_Sold"})
            if (stage::runningScene()->get<Widget>(button).visible())
                buttons += button;
        return buttons;
    }
};

TEST_F(BagTest, TheTownLeadsToIt)
{
    SceneManager::tranforScene(scene_mode::main);
    pass(1);
    stage::runningScene()->get<Widget>("Players_0").tap();
    pass(1);
    look("bag");
    EXPECT_EQ(chosen(), "漏气的旧篮球");
    // The cells are there whether or not something lies in them, so they are compared with a fixed
    // number and the counts with the kept items.
    EXPECT_EQ(cells().size(), 100U);
    EXPECT_EQ(counts().size(), kept::items().size());
    tapOn("Button_Close");
    pass(1);
    EXPECT_EQ(stage::runningScene()->name(), "MainScene");
}

TEST_F(BagTest, AnEmptyBagHasNothingToDo)
{
    carry({});
    open();
    look("bag-empty");
    EXPECT_THAT(counts(), IsEmpty());
    EXPECT_EQ(chosen(), "");
    EXPECT_EQ(action(), "");
    // None of the buttons is visible now. Even when they are tapped directly, nothing may be asked
    // of the server and no popup may open.
    for (const char* const button : {"Button_Use", "Button_Detail", "Button_Sold"})
        stage::runningScene()->get<Widget>(button).tap();
    tapCell(1);
    EXPECT_THAT(asked(), IsEmpty());
    EXPECT_FALSE(isOpen("Props_Sale_Prompt"));
}

TEST_F(BagTest, EachThingHasItsAction)
{
    // The ids lie on the edges of the ranges: 410000 to 419999 are used and 420000 and 420015 have
    // details, while 409999 and 430000, just outside, are sold. 406030 is used although it lies
    // outside the first range.
    carry({{406030, 1}, {410000, 1}, {419999, 1}, {420000, 1}, {420015, 1}, {409999, 1}, {430000, 1}});
    open();
    const char* const actions[]{"Button_Use", "Button_Use", "Button_Use", "Button_Detail", "Button_Detail",
        "Button_Sold", "Button_Sold"};
    for (std::size_t place = 1; place <= std::size(actions); ++place) {
        tapCell(place);
        EXPECT_EQ(action(), actions[place - 1]) << place;
    }
    // The loop has left the seventh thing, 430000, chosen.
    EXPECT_EQ(chosen(), "未知物品") << "no table has it";

    // Place 4 is 420000 and place 5 is 420015. Both have the same button, but only the second
    // opens a form.
    tapCell(4);
    tapOn("Button_Detail");
    EXPECT_FALSE(isOpen("Player_GP")) << "there is no such form";
    tapCell(5);
    tapOn("Button_Detail");
    pass(0.1);
    look("bag-gp");
    EXPECT_EQ(text("Avatar_GP_Name_Background/Label"), "巅峰·诺瓦雷克");
    EXPECT_FALSE(stage::runningScene()->get<Widget>("Image_Part2").visible());
    EXPECT_FALSE(stage::runningScene()->get<Widget>("Button_Act").visible());
}

TEST_F(BagTest, TheUserSellsAsManyAsHeChooses)
{
    carry({{401001, 12}, {401004, 3}, {401008, 2}});
    open();
    tapOn("Button_Sold");
    pass(0.1);
    // Reads the chosen number and the price together, so that one comparison shows whether they
    // still agree.
    const auto offer = [] {
        return text("Lorder_Cost_Text") + " " + text("Slice9_Background_Difficulty_Selection/Coins_Number");
    };
    // The number stays between 1 and what the user has. One piece brings 500, so 2 bring 1000 and
    // all 12 bring 6000, and adding at 12 changes nothing.
    tapOn("Button_Sub");
    EXPECT_EQ(offer(), "1/12 500");
    tapOn("Button_Add");
    EXPECT_EQ(offer(), "2/12 1000");
    tapOn("Button_Max");
    tapOn("Button_Add");
    EXPECT_EQ(offer(), "12/12 6000");
    look("bag-sale");
    tapCell(2); // lies behind the popup
    EXPECT_EQ(chosen(), "漏气的旧篮球");

    // The refused sale leaves the popup open with the number still at 12. One less makes 11, which
    // brings 11 * 500 = 5500 and leaves a single piece.
    server.next({.fail = 1});
    tapOn("Button_Ok");
    pass(0.5);
    tapOn("Button_Sure");
    pass(0.5);
    EXPECT_TRUE(isOpen("Props_Sale_Prompt"));
    // Read after the refusal, so the difference below belongs to the sale that succeeds.
    const double gold = cUserData::user().gold;
    tapOn("Button_Sub");
    tapOn("Button_Ok");
    EXPECT_FALSE(isOpen("Props_Sale_Prompt"));
    EXPECT_EQ(cUserData::user().gold, gold + 5500);
    EXPECT_THAT(counts(), ElementsAre("1", "3", "2"));
    EXPECT_EQ(kept::items().at(1)["item_count"], Value(1));

    // Sells whatever is chosen at the moment, so calling it again works on the thing that the
    // choice has moved to.
    const auto sellAll = [] {
        tapOn("Button_Sold");
        tapOn("Button_Max");
        tapOn("Button_Ok");
    };
    tapCell(2);
    const std::string second = chosen();
    sellAll();
    EXPECT_THAT(counts(), ElementsAre("1", "2"));
    EXPECT_NE(chosen(), second) << "the next has moved up";
    // With the second of two things gone nothing can move up, so the choice goes back to the
    // first. Selling that one too leaves nothing chosen.
    sellAll();
    EXPECT_EQ(chosen(), "漏气的旧篮球") << "the last there is now";
    sellAll();
    EXPECT_EQ(chosen(), "");
}

TEST_F(BagTest, WhatAChestHoldsComesIntoTheBag)
{
    carry({{410005, 2}, {403001, 5}});
    open();
    tapOn("Button_Use");
    pass(0.5);
    look("bag-chest");
    // One chest is left of two. 403001 has grown from 5 to 15, and the 5 and the 1 are new. The
    // second chest adds the same again: 25, 10 and 2.
    EXPECT_THAT(counts(), ElementsAre("1", "15", "5", "1"));
    tapOn("Button_Use");
    EXPECT_THAT(counts(), ElementsAre("25", "10", "2")) << "the empty chest is gone";
    EXPECT_EQ(action(), "Button_Sold");

    // Currencies and equipment stay out of it, and it grows when it must.
    const Value many = Value::list({{{"res_id", 1}, {"res_val", 9}}, {{"res_id", 350001}, {"res_val", 1}}});
    // A hundred further ids beside what is already there need more than a hundred cells.
    for (int id = 405000; id < 405100; ++id)
        many.push({{"res_id", id}, {"res_val", 1}});
    // Hands the reply straight to the screens, without a request or the server's own record.
    SceneManager::notifyUpdateUI("UseItemRes", {{"item_id", 403001}, {"item_count", 99}, {"res_list", many}});
    EXPECT_EQ(counts().size(), 102U);
}

TEST_F(BagTest, OtherScreensKnowWhatChestsHeld)
{
    const auto all = [](const Value& list, std::string_view field) {
        double sum = 0;
        for (const Value& record : list)
            sum += record[field].number();
        return sum;
    };
    // Reads the kept reply at each call, so the same function serves before and after the chests
    // are opened.
    const auto sacredPieces = [&] {
        return all(
            SceneManager::getKeepData("healthcenter.GodEquipCenterInfoRes")["god_equip_list"], "piece_num");
    };
    const auto fragments = [&] { return all(kept::roles(), "same_role_num"); };
    // These replies must be kept before the chests are opened, or there would be no earlier
    // numbers to compare with.
    Actions::EquipInfoReq();
    Actions::GodEquipCenterInfoReq();
    Actions::RoleInfoReq();
    const double piecesBefore = sacredPieces(), fragmentsBefore = fragments();
    carry({{410002, 1}, {410007, 1}, {410011, 1}});
    open();
    // There is one chest of each kind. An emptied chest leaves the bag and the choice passes to
    // the next, so the same button opens all three.
    for (int chest = 0; chest < 3; ++chest) {
        tapOn("Button_Use");
        pass(0.5);
    }
    const auto user = server.user("1");
    EXPECT_EQ(kept::equipment().size(), user->list("equip", "equip_info_vec").size());
    EXPECT_GT(sacredPieces(), piecesBefore);
    // Agreement with the server would also hold if neither side had changed, so the growth is
    // checked on its own line before it.
    EXPECT_EQ(sacredPieces(), all(user->list("healthcenter", "god_equip_list"), "piece_num"));
    EXPECT_GT(fragments(), fragmentsBefore);
    EXPECT_EQ(fragments(), all(user->list("role", "role_info_vec"), "same_role_num"));
}

TEST_F(BagTest, WhatNobodyBuysIsNotForSale)
{
    carry({{406014, 1}, {401001, 1}});
    open();
    look("bag-priceless");
    tapOn("Button_Sold");
    EXPECT_FALSE(isOpen("Props_Sale_Prompt"));
    // The second thing does open the popup, which shows that the button works and that the first
    // was held back for its own sake.
    tapCell(2);
    tapOn("Button_Sold");
    EXPECT_TRUE(isOpen("Props_Sale_Prompt"));
}

TEST_F(BagTest, AVoucherIsExchangedByMail)
{
    carry({{406030, 9}});
    open();
    const std::size_t mails = server.user("1")->list("mail", "mail_list").size();
    tapOn("Button_Use");
    EXPECT_EQ(toast(), "兑换成功,请到邮箱查看!");
    EXPECT_EQ(server.user("1")->list("mail", "mail_list").size(), mails + 1);
    // The first three exchanges bring 9 vouchers down to 6. The fourth is turned down and takes
    // nothing.
    tapOn("Button_Use");
    tapOn("Button_Use");
    // Gives the earlier toasts time to go, so that the one read below comes from the last tap.
    pass(2.5);
    tapOn("Button_Use");
    EXPECT_EQ(toast(), "活动已结束!");
    EXPECT_THAT(counts(), ElementsAre("6"));
}

}
