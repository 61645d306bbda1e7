// What members give for their guild, the boxes that it opens, and the ranking.
#include "guild/support.h"

#include "engine/widgets/bars.h"
#include "engine/widgets/image.h"
#include "engine/widgets/scroll_view.h"
#include "foundation/data/global_data.h"
#include "foundation/user/user_data.h"
#include "guild/guild.h"
#include "protocol/actions/user.h"

namespace {

// Opens the sponsoring screen from the home and checks gifts, boxes and the ranking against the
// server and the gift table. open() has to come before the other screen helpers, as it sets the
// pointer that they use; it also drops the requests made on the way. Its ASSERT_TRUE leaves open()
// alone, not the test. Costs are read from the table by cost(), whose boxes count from 1, so the
// expected percentages follow the table.
class SponsorTest : public GuildTest {
protected:
    void open()
    {
        openHome();
        tapOn("Button_04");
        pass(0.5);
        screen = stage::runningScene()->find<Widget>("JRV_Union_Menmber_Sponsor");
        ASSERT_TRUE(screen);
        server.requests();
    }
    std::string shown(std::string_view name) const { return screen->get<Widget>(name).text(); }
    Image& box(std::string_view name) const { return screen->get<Image>(name); }
    std::string give(int tier) const
    {
        // The wait before the tap keeps a toast of an earlier attempt from being taken for this
        // one's. A gift that succeeds answers in Mention_Text instead, so callers then ignore the
        // result.
        pass(2.5);
        tapOn(screen->get<Widget>("Button_0" + std::to_string(tier)));
        frames(2);
        return toast();
    }
    static double cost(int ofBox) { return global_data::guild_gift[ofBox]["cost"].number(); }
    // Just enough for the second box.
    void setToday()
    {
        const auto world = server.world();
        server::ownGuild(world->user("1")).today().set("exp", cost(2));
    }
    double filled() const { return screen->get<LoadingBar>("ProgressBar").percent(); }

    Widget* screen = nullptr;
};

TEST_F(SponsorTest, AMemberGivesOnceADay)
{
    server.user("1")->info().set("vip_level", 0);
    // Both kinds of money are set, so that 49 is all he has and tier 2 is already too dear. The
    // 1000 diamonds given later leave the VIP level as the one obstacle to tier 3.
    server.user("1")->info().set("gift_money", 0);
    server.user("1")->info().set("money", 49);
    open();
    look("sponsor");
    EXPECT_EQ(shown("Button_03/Label"), "VIP3开启");
    EXPECT_EQ(give(2), "钻石不足");
    EXPECT_EQ(give(3), "钻石不足") << "which comes before the VIP level";
    server.user("1")->give(server::id::diamonds, 1000);
    Actions::currencyReq(Value::list());
    EXPECT_EQ(give(3), "VIP等级不足");
    EXPECT_TRUE(shown("Label_02") == "1");

    const double gold = cUserData::user().gold;
    give(1);
    EXPECT_EQ(text("Mention_Text"), "赞助成功，感谢对联盟的支持！");
    pass(0.5);
    tapOn("Button_Sure");
    look("sponsor-done");
    EXPECT_EQ(shown("Label_02"), "0");
    EXPECT_EQ(cUserData::user().gold, gold - 20'000);
    EXPECT_EQ(server.user("1")->count(server::id::guildCoins), 180);
    EXPECT_EQ(screen->get<ScrollView>("ScrollView").children().size(), 1u);
    give(1);
    EXPECT_EQ(text("Mention_Text"), "今日联盟赞助已完成，再次感谢您对联盟的支持！");
    pass(0.5);
    tapOn("Button_Sure");

    tapOn(screen->get<Widget>("Button_Close"));
    pass(0.2);
    EXPECT_EQ(text("Union_Exper_Num"), "360/25000") << "in the home, too";
    const auto& home = stage::runningScene()->get<Widget>("JRV_Union");
    EXPECT_TRUE(home.parent()->visible());
    const auto& members = home.get<ScrollView>("ScrollView").children();
    const auto own = std::ranges::find_if(members, [](const std::shared_ptr<Node>& row) {
        return row->get<Widget>("Player_Name").text() == "篮球经理";
    });
    ASSERT_NE(own, members.end());
    EXPECT_EQ((*own)->get<Widget>("Player_Act_Num").text(), "20") << "what he has just given counts";
}

TEST_F(SponsorTest, ShowsWhatTheServerTellsAnew)
{
    open();
    EXPECT_EQ(shown("Label_02"), "1");
    // The gift is recorded on the server behind the client's back, so the screen goes on showing 1
    // until it is told anew.
    server.user("1")->today().set("guild_sponsorships", 1); // whose answer was lost
    setToday();
    tellAnew([] { Actions::GetSponsorTimesReq(legends); });
    EXPECT_EQ(shown("Label_02"), "0");
    EXPECT_EQ(filled(), 100 * cost(2) / cost(3));
}

TEST_F(SponsorTest, BoxesOpenWhenAllHaveGivenEnough)
{
    // setToday() looks up the user's own guild, which openHome() gives him, so the home is opened
    // once before open() does it again.
    openHome();
    setToday();
    open();
    look("sponsor-boxes");
    EXPECT_EQ(filled(), 100 * cost(2) / cost(3));
    EXPECT_EQ(box("Button_Present").opacity(), 0) << "it shines";
    EXPECT_EQ(box("Button_Present_02").opacity(), 255);

    // The third box isn't reached yet, so a tap shows what is inside, and a tap elsewhere closes
    // that again.
    tapOn(box("Button_Present_02"));
    pass(0.2);
    look("sponsor-preview");
    EXPECT_TRUE(stage::runningScene()->find<Widget>("Item_Style"));
    stage::tap({40, 40});
    pass(0.2);
    EXPECT_FALSE(stage::runningScene()->find<Widget>("Item_Style"));

    const int potions = server.user("1")->count(403005);
    tapOn(box("Button_Present"));
    pass(4);
    look("sponsor-gift");
    EXPECT_EQ(server.user("1")->count(403005), potions + 3);
    EXPECT_EQ(box("Button_Present").opacity(), 255);
    // Opening the second box uses up that box alone; the first, reached as well, can still be
    // opened.
    EXPECT_FALSE(box("Button_Present").touchable());
    EXPECT_TRUE(box("Button_Present_01").touchable());
}

TEST_F(SponsorTest, EachBoxStandsWhereTheBarOpensIt)
{
    global_data::guild_gift[1].set("cost", 100); // as an update can bring it
    open();
    const Node& bar = screen->get<Widget>("ProgressBar");
    int number = 0;
    // Boxes 1, 2 and 3 in the order of their costs, which the names don't tell. The middle of each
    // must stand at cost / cost(3) of the bar's width: the first, at 100, near 100 / cost(3), the
    // third at the right end. Screen points are compared, so the parents of box and bar don't
    // matter.
    for (const std::string_view name : {"Button_Present_01", "Button_Present", "Button_Present_02"}) {
        const Node& shown = box(name);
        EXPECT_NEAR(shown.screenPoint({shown.size().width / 2, 0}).x,
            bar.screenPoint({bar.size().width * cost(++number) / cost(3), 0}).x, 0.01)
            << name;
    }
}

TEST_F(SponsorTest, TheRankingListsEveryMember)
{
    open();
    tapOn(screen->get<Widget>("Button_04"));
    pass(0.5);
    look("sponsor-ranking");
    const auto& ranking = stage::runningScene()->get<Widget>("JRV_Union_Sponsor");
    EXPECT_EQ(ranking.get<ScrollView>("ScrollView").children().size(), 6u);
    EXPECT_EQ(ranking.get<Widget>("Data_Team_Name").text(), "最后一投");
    EXPECT_EQ(ranking.get<Widget>("Data_Team_Defen").text(), "4740");
    tapOn(ranking.get<Widget>("Button_Close"));
    pass(0.2);
    EXPECT_FALSE(stage::runningScene()->find<Widget>("JRV_Union_Sponsor"));
}

}
