// How users find, found and join guilds, and what they see in the home of theirs.
#include "guild/inputs.h"
#include "guild/support.h"

#include "engine/widgets/edit_box.h"
#include "engine/widgets/scroll_view.h"
#include "foundation/data/global_data.h"
#include "foundation/screens/alert_layer.h"
#include "foundation/user/user_data.h"
#include "guild/guild.h"
#include "guild/guild_scene.h"
#include "protocol/actions/user.h"
#include "protocol/support_doubt.h"

namespace {

// Users without a guild, on the three pages for joining, finding and founding. The helpers search
// within one page, because the pages use the same names, such as ScrollView and Button_01.
class NoGuildTest : public GuildTest {
protected:
    static Widget& page(std::string_view list = "JRV_Union_PageCut_Join")
    {
        return stage::runningScene()->get<Widget>(list);
    }
    static Widget& row(std::size_t number)
    {
        // Rows count from 1. A missing row or a child that is no widget throws and so fails the
        // test.
        return dynamic_cast<Widget&>(*page().get<ScrollView>("ScrollView").children().at(number - 1));
    }
    static EditBox& box(std::string_view field) { return inputIn(page(field)); }
    static void found(const std::string& name)
    {
        pass(2.5);
        box("Slice9_Data_Background_01").setText(name);
        tapOn(page("JRV_Union_PageCut_Creat").get<Widget>("Panel_Button/Button"));
        // Two frames are enough for the toast or the question to appear. The question stays open,
        // and the caller confirms it with answer().
        frames(2);
    }
};

TEST_F(NoGuildTest, ShowsWhomOneCanJoinAndHow)
{
    // The second guild asks for level 20. At 19 the tap only brings a toast; at 20, fetched by
    // UserInfoReq, it goes through.
    server.user("1")->info().set("level", 19);
    Actions::UserInfoReq();
    openNoGuild();
    look("guild-join");
    EXPECT_EQ(row(1).get<Widget>("Union_Name").text(), "街头传奇");
    EXPECT_EQ(row(1).get<Widget>("Union_Member_Num").text(), "(05/30)");
    // Button_02 joins at once and Button_01 applies, and a row shows the one that fits its guild.
    // So the first tap further down leaves the user without a guild, while the last one leads
    // straight into it.
    EXPECT_FALSE(row(1).get<Widget>("Button_01").visible());
    EXPECT_TRUE(row(1).get<Widget>("Button_02").visible());
    EXPECT_TRUE(row(2).get<Widget>("Button_01").visible());

    tapOn(row(2).get<Widget>("Button_01"));
    EXPECT_EQ(toast(), "您的球队等级未达到该联盟的要求");
    server.user("1")->info().set("level", 20); // just enough
    Actions::UserInfoReq();
    tapOn(row(2).get<Widget>("Button_01"));
    EXPECT_EQ(answer(), "是否加入联盟“晨练俱乐部”？");
    EXPECT_EQ(kept::userInfo()["guild_id"].number(), 0) << "they decide first";
    EXPECT_TRUE(isAt("sceneNoGuild"));

    tapOn(row(1).get<Widget>("Button_02"));
    answer();
    pass(1);
    EXPECT_TRUE(isAt("sceneGuild"));
    EXPECT_EQ(server.user("1")->info()["guild_id"].number(), legends);
}

TEST_F(NoGuildTest, FindsGuildsByTheirNumber)
{
    openNoGuild();
    tapOn("PageCut_Union_Find");
    look("guild-find");
    auto& input = box("Slice9_Tactic_Details_Experience_Background_Area");
    const auto search = [&](const std::string& number) {
        pass(2.5);
        input.setText(number);
        tapOn(page("JRV_Union_PageCut_Find").get<Widget>("Button_01"));
        frames(2);
    };
    // Nothing, letters, a leading blank and a sign are all refused on the device, so no request
    // goes out.
    for (const std::string wrong : {"", "12a", " 1", "-5"}) {
        search(wrong);
        EXPECT_EQ(toast(), "请输入正确的联盟ID") << wrong;
    }
    EXPECT_TRUE(server.requests().empty());
    search("100200300002");
    const auto& list = page("JRV_Union_PageCut_Find").get<ScrollView>("ScrollView");
    ASSERT_EQ(list.children().size(), 1u);
    EXPECT_EQ(dynamic_cast<Widget&>(*list.children().front()).get<Widget>("Union_Name").text(), "晨练俱乐部");
    look("guild-found");
    search("100200300009");
    // Each search replaces the rows of the last one. When nothing is found, the only child is the
    // text itself.
    EXPECT_EQ(dynamic_cast<Widget&>(*list.children().front()).text(), "没有找到联盟");
}

TEST_F(NoGuildTest, FoundsOneForDiamonds)
{
    openNoGuild();
    tapOn("PageCut_Union_Creat");
    look("guild-create");
    const auto& form = page("JRV_Union_PageCut_Creat");
    EXPECT_EQ(form.get<Widget>("Slice9_Data_Background_03/Label").text(), "8");
    // The choice runs in a circle: left of the first level, 8, comes the last, 70, and a step to
    // the right leads back to 8.
    tapOn(form.get<Widget>("Button_Left_02"));
    EXPECT_EQ(form.get<Widget>("Slice9_Data_Background_03/Label").text(), "70") << "the last one";
    tapOn(form.get<Widget>("Button_Right_02"));
    tapOn(form.get<Widget>("Button_Left_01"));
    EXPECT_EQ(form.get<Widget>("Slice9_Data_Background_02/Label").text(), "自由加入");
    EXPECT_FALSE(form.get<Widget>("Union_Text_06").visible());

    // Blanks alone count as an empty name.
    found("  ");
    EXPECT_EQ(toast(), "联盟名称不能为空");
    // Eight characters are one too many. The name is refused and the box is cut to the first
    // seven, while nothing is sent yet.
    found("一二三四五六七八");
    EXPECT_EQ(toast(), "联盟名称太长");
    EXPECT_EQ(box("Slice9_Data_Background_01").text(), "一二三四五六七");
    EXPECT_TRUE(server.requests().empty());

    const double before = cUserData::diamonds();
    // The blank inside is dropped as well, so the guild is called 新星. Founding it costs 500
    // diamonds.
    found("新 星");
    answer();
    pass(1);
    ASSERT_TRUE(isAt("sceneGuild"));
    look("guild-new");
    EXPECT_EQ(text("Union_Name"), "新星");
    EXPECT_EQ(text("Union_Text"), "无联盟宣言");
    EXPECT_EQ(cUserData::diamonds(), before - 500);
}

TEST_F(NoGuildTest, StaysWhenItCannotBeFounded)
{
    openNoGuild();
    tapOn("PageCut_Union_Creat");
    // The server refuses with an error of its own, which has to appear with its number and leave
    // the user where they are.
    server.setReply("association.CreateAssociationRes", {{"error_id", 7}});
    // Square brackets would be read as a colour in the rich text of the question, so they are
    // shown as their full-width forms.
    found("新[00f]星");
    EXPECT_EQ(answer(), "是否花费500钻石创建联盟“新［00f］星”？");
    EXPECT_EQ(text("Mention_Text"), "联盟创建失败。ID:7");
    EXPECT_TRUE(isAt("sceneNoGuild"));
    EXPECT_EQ(kept::userInfo()["guild_id"].number(), 0);
}

TEST_F(NoGuildTest, WhoHasFoundedOneIsLedThereThoughTheAnswerWasLost)
{
    openNoGuild();
    tapOn("PageCut_Union_Creat");
    found("新星");
    // The cut hits the next request, and that is the founding itself: found() only brings up the
    // question, and answer() sends it.
    server.next({.cut = true});
    answer();
    confirmOne();
    pass(2);
    ASSERT_TRUE(isAt("sceneGuild"));
    EXPECT_EQ(text("Union_Name"), "新星");
}

TEST_F(NoGuildTest, WhoIsTakenInMeanwhileIsNotAskedWhetherToFoundOne)
{
    openNoGuild();
    tapOn("PageCut_Union_Creat");
    found("新星");
    {
        // He is admitted on the server while the question to found a guild is open, so the client
        // doesn't know of it yet. The block lets go of the world before anything else is asked of
        // the server.
        const auto world = server.world();
        server::guildOf(*world, legends).admit(world->user("1").info()["user_id"].number());
    }
    raiseDoubt();
    EXPECT_TRUE(endDoubt());
    // The question was already there, so it can still be answered. After that he must land in the
    // guild that took him in, with no further alert.
    EXPECT_EQ(answer(), "是否花费500钻石创建联盟“新星”？");
    pass(1);
    EXPECT_TRUE(isAt("sceneGuild"));
    EXPECT_FALSE(cAlertLayer::isOpen());
}

TEST_F(NoGuildTest, IsNoMemberYetWhenTheGuildHasBegunToDecideOnApplications)
{
    openNoGuild();
    // Set after the list was loaded: the row still offers to join at once, but the server now
    // takes this as an application. The client must go by the answer and not by the button that
    // was tapped.
    server::guildOf(*server.world(), legends).brief.set("need_confirm", 1);
    tapOn(row(1).get<Widget>("Button_02"));
    answer();
    pass(1);
    EXPECT_TRUE(isAt("sceneNoGuild"));
    EXPECT_EQ(kept::userInfo()["guild_id"].number(), 0);
}

TEST_F(NoGuildTest, IsAMemberWhenAnotherUserHasAgreed)
{
    // The second user needs a level, a name and the 500 diamonds before the server lets them found
    // a guild, here one that decides on applications.
    server.user("2")->info().set("level", 40);
    server.user("2")->info().set("user_name", "二号经理");
    server.user("2")->give(server::id::diamonds, 500);
    askAs("2", "association.CreateAssociationReq", {{"name", "新星"}, {"min_lv", 16}, {"need_confirm", 1}});
    openNoGuild();
    tapOn("PageCut_Union_Find");
    box("Slice9_Tactic_Details_Experience_Background_Area").setText("100200300004");
    tapOn(page("JRV_Union_PageCut_Find").get<Widget>("Button_01"));
    tapOn(page("JRV_Union_PageCut_Find").get<ScrollView>("ScrollView").get<Widget>("Button_01"));
    answer();
    // Accepted while the applicant still has the list open. Their client hears nothing of it here
    // and must learn it when it enters the guild.
    askAs("2", "association.AgreeJoinAssociationReq", {{"user_id", server.user("1")->info()["user_id"]}});

    tapOn("Button_Close");
    pass(1);
    sceneGuild::enterGuild();
    pass(1);
    ASSERT_TRUE(isAt("sceneGuild"));
    EXPECT_EQ(text("Union_Member_Num"), " 2/20");
    EXPECT_EQ(text("Player_Name"), "二号经理") << "the president comes first";
}

struct HomeTest : GuildTest {
    // Acts on the server alone: the client goes on believing in its guild until it asks again.
    void removeUser()
    {
        const auto world = server.world();
        const server::User user = world->user("1");
        server::ownGuild(user).dismiss(user.info()["user_id"].number());
    }
};

// One line for each row, with name, role and level, in the order of the children and not by their
// position.
std::vector<std::string> shownMembers()
{
    std::vector<std::string> rows;
    for (const auto& child : stage::runningScene()->get<ScrollView>("ScrollView").children()) {
        const auto& row = dynamic_cast<Widget&>(*child);
        rows.push_back(row.get<Widget>("Player_Name").text() + " " + row.get<Widget>("Player_Grade_01").text()
            + " " + row.get<Widget>("Player_Level").text());
    }
    return rows;
}

TEST_F(HomeTest, ShowsTheGuildAndItsMembersByRole)
{
    openHome();
    ASSERT_TRUE(isAt("sceneGuild"));
    look("guild-home");
    // The president, then the officer, then the members by falling level: 44, 32, 26, 22.
    EXPECT_THAT(shownMembers(),
        testing::ElementsAre("最后一投 主席 Lv.62", "铁血防守 官员 Lv.56", "后场指挥官 会员 Lv.44",
            "篮球经理 会员 Lv.32", "夜训狂人 会员 Lv.26", "篮下霸王 会员 Lv.22"));
    EXPECT_EQ(text("Union_Member_Num"), " 6/30");
    EXPECT_EQ(text("Union_Exper_Num"), "340/25000");
    EXPECT_FALSE(stage::runningScene()->get<Widget>("Button_03").touchable());

    // From here on only the data kept on the client changes, and entering the scene again builds
    // it from that. A logo without a picture must not stop it, and an empty manifesto becomes a
    // single blank.
    guild::brief().set("logo_id", 99); // there is no such picture
    guild::brief().set("manifesto", "");
    for (const Value& member : guild::members())
        if (guild::isUser(member))
            member.set("position", guildMemberLayer::ROLE_OFFICER);
    SceneManager::tranforScene(scene_mode::guild);
    pass(1);
    EXPECT_EQ(text("Union_Text"), " ");
    EXPECT_TRUE(stage::runningScene()->get<Widget>("Button_03").touchable());
}

TEST_F(HomeTest, WhoWasRemovedMeanwhileStaysWhereHeIs)
{
    openHome();
    tapOn("Button_Close");
    pass(1);
    // Removed between two visits, so the client still has the old guild_id. Entering must ask the
    // server, tell the user, and set the id to 0.
    removeUser();
    sceneGuild::enterGuild();
    pass(1);
    EXPECT_TRUE(isAt("MainScene"));
    EXPECT_EQ(text("Mention_Text"), "您还没有加入联盟");
    EXPECT_EQ(kept::userInfo()["guild_id"].number(), 0) << "he can look for another one";
}

TEST_F(HomeTest, WhoIsRemovedHasNoHomeThere)
{
    openHome();
    removeUser();
    // This time the home is open when the news arrives, and it has to close by itself.
    tellAnew(Actions::UserInfoReq);
    pass(1);
    EXPECT_TRUE(isAt("MainScene"));
}

}
