// How officers and the president lead a guild: applications, roles, settings, and its end.
#include "guild/support.h"

#include "engine/widgets/scroll_view.h"
#include "guild/guild.h"
#include "guild/inputs.h"

namespace {

// Plays account "1" as an officer or the president and checks what comes of each step on screen,
// in the requests sent and on the server. A test arranges users and roles on the server,
// openMenu() opens the home in a role with the menu above it, and openFromMenu() goes on to one
// popup. The helpers find widgets through popup(), so the layer has to be open when they are
// called. A bare server.requests() drops what was sent so far, so that the next call tells of the
// step under test alone.
class ManagementTest : public GuildTest {
protected:
    // The popup that has a widget with this name.
    static Node& popup(std::string_view name)
    {
        // The first layer in the order of the scene's children wins, so a name that the home and
        // the menu share, such as Button_03, is no use as a key. Without a match the name itself
        // is thrown. The reference goes stale once the layer is closed.
        const auto& layers = stage::runningScene()->children();
        const auto found = std::ranges::find_if(
            layers, [&](const std::shared_ptr<Node>& layer) { return layer->findNode(name) != nullptr; });
        return found == layers.end() ? throw std::runtime_error(std::string(name)) : **found;
    }
    static std::vector<std::shared_ptr<Node>> rows(std::string_view layout)
    {
        // Returned by value, so the shared pointers keep a row alive for the whole statement, even
        // if tapping its button makes the popup drop it. Ask again after a change, as the numbers
        // shift.
        return popup(layout).get<ScrollView>("ScrollView").children();
    }
    void openMenu(int position, double number = legends)
    {
        openHome(position, number);
        tapOn("Button_03");
        pass(0.3);
    }
    void openFromMenu(std::string_view button)
    {
        tapOn(popup("JRV_Union_Manage").get<Widget>(button));
        pass(0.3);
    }
    static bool isAvailable(std::string_view layout, std::string_view button)
    {
        return popup(layout).get<Widget>(button).touchable();
    }

    // Another user, with a client of his own.
    void applyAs(const std::string& account, const std::string& name, int level)
    {
        // The application goes to earlyBirds whichever guild the test opens, as legends takes in
        // whoever has the level and leaves nothing to decide.
        server.user(account)->info().set("user_name", name);
        server.user(account)->info().set("level", level);
        askAs(account, "association.ApplyToAssociationReq", {{"association_id", earlyBirds}});
    }
    double idOf(const std::string& account) { return server.user(account)->info()["user_id"].number(); }
    int roleOnServer(double id)
    {
        const auto world = server.world();
        return server::ownGuild(world->user("1")).member(id)["position"].integer();
    }
};

using server::position::member;
using server::position::officer;
using server::position::president;

constexpr auto applications = "JRV_Union_Apply", members = "PageCut_Union_Join";

TEST_F(ManagementTest, ApplicantsAreTakenInOrRefused)
{
    applyAs("2", "第二个用户", 30);
    applyAs("3", "[ff0000]红[-]", 40);
    openMenu(officer, earlyBirds);
    look("guild-manage-officer");
    for (const auto& [button, available] : {std::pair{"Button_01", true}, std::pair{"Button_02", true},
             std::pair{"Button_03", false}, std::pair{"Button_04", false}, std::pair{"Button_05", false}})
        EXPECT_EQ(isAvailable("JRV_Union_Manage", button), available) << button;

    openFromMenu("Button_01");
    look("guild-apply");
    ASSERT_EQ(rows(applications).size(), 2u);
    EXPECT_EQ(rows(applications)[0]->get<Widget>("Player_Name").text(), "[ff0000]红[-]");
    EXPECT_EQ(rows(applications)[0]->get<Widget>("Player_Level").text(), "40");

    server.next({.fail = 1});
    tapOn(rows(applications)[0]->get<Widget>("Button_02"));
    confirmOne();
    EXPECT_EQ(rows(applications).size(), 2u) << "nothing has come of it";

    // Button_01 refuses and Button_02 admits. Row 0 is account 3, who ends with guild_id 0;
    // account 2 then moves up to row 0 and is taken in.
    tapOn(rows(applications)[0]->get<Widget>("Button_01"));
    pass(0.1);
    ASSERT_EQ(rows(applications).size(), 1u);
    // The limit is lowered in the client's copy alone. The one admitted next is the fifth, which
    // gives " 5/ 5", and from then on the client takes the guild for full: the last tap of the
    // test must end in a message without any request.
    guild::brief().set("max_number", 5);
    tapOn(rows(applications)[0]->get<Widget>("Button_02"));
    pass(0.1);
    EXPECT_EQ(popup(applications).get<Widget>("Union_Num_02").text(), " 5/ 5");
    // An empty list still has one row, the notice itself. The size is 1 before and after the
    // admission, so it takes the text to tell them apart.
    ASSERT_EQ(rows(applications).size(), 1U);
    EXPECT_EQ(dynamic_cast<const Widget&>(*rows(applications).front()).text(), "现在没有人申请加入");
    EXPECT_EQ(text("Union_Info/Union_Member_Num"), " 5/ 5") << "the home below has heard of it";
    EXPECT_EQ(roleOnServer(idOf("2")), member);
    EXPECT_EQ(server.user("3")->info()["guild_id"].number(), 0);
    look("guild-apply-empty");

    tapOn(popup(applications).get<Widget>("Button_Close"));
    applyAs("3", "第三个用户", 40);
    openFromMenu("Button_01");
    server.requests();
    tapOn(rows(applications)[0]->get<Widget>("Button_02"));
    EXPECT_EQ(text("Mention_Text"), "联盟成员已满，提升联盟等级可以容纳更多伙伴");
    EXPECT_TRUE(server.requests().empty());
}

TEST_F(ManagementTest, WhoIsTakenInIsNoApplicantThoughTheAnswerWasLost)
{
    applyAs("2", "第二个用户", 30);
    applyAs("3", "第三个用户", 40);
    openMenu(officer, earlyBirds);
    openFromMenu("Button_01");
    // The server carries out the request but its answer is lost: account 3 is a member there while
    // the client still lists two. The list may only shrink once the message is confirmed.
    server.next({.cut = true});
    tapOn(rows(applications)[0]->get<Widget>("Button_02"));
    EXPECT_EQ(rows(applications).size(), 2U) << "nobody knows yet";
    confirmOne();
    pass(1);
    ASSERT_EQ(rows(applications).size(), 1U);
    EXPECT_EQ(rows(applications)[0]->get<Widget>("Player_Name").text(), "第二个用户");
}

TEST_F(ManagementTest, WhoeverIsRefusedSeesWhatAnotherOfficerHasDone)
{
    applyAs("2", "第二个用户", 30);
    applyAs("3", "第三个用户", 40);
    {
        const auto world = server.world();
        // Account 4 is put in as an officer directly, past any application, so that he can refuse
        // an applicant further down.
        server::guildOf(*world, earlyBirds).admit(world->user("4").info()["user_id"].number(), officer);
    }
    openMenu(officer, earlyBirds);
    openFromMenu("Button_01");
    // Too little gold doesn't concern the applicants, so nothing but the one request may go out.
    // An application that account 4 has already refused does concern them, and there the list must
    // come back without account 3.
    server.next({.fail = int(server::Refusal::notEnoughGold)});
    server.requests();
    tapOn(rows(applications)[0]->get<Widget>("Button_02"));
    confirmOne();
    pass(1);
    EXPECT_EQ(server.requests().size(), 1U) << "that says nothing about the guild";

    askAs("4", "association.RefuseJoinAssociationReq",
        {{"association_id", earlyBirds}, {"user_id", idOf("3")}});
    tapOn(rows(applications)[0]->get<Widget>("Button_02"));
    EXPECT_EQ(text("Mention_Text"), "申请已失效");
    confirmOne();
    pass(1);
    ASSERT_EQ(rows(applications).size(), 1U);
    EXPECT_EQ(rows(applications)[0]->get<Widget>("Player_Name").text(), "第二个用户");
}

// Each button of a member's detail, for who looks at whom.
TEST_F(ManagementTest, WhatCanBeDoneWithAMemberDependsOnBothRoles)
{
    constexpr auto detail = "JRV_Union_Member_Manage_Detail";
    struct Case {
        int own;
        std::size_t row; // president, officer, members; the user comes last of his role
        std::string allowed;
    };
    // The letters stand for Button_01, which changes the role, Button_02, which hands over the
    // presidency, and Button_02_0, which removes; y means touchable. So "--y" lets an officer
    // remove a plain member and no more. Row 0 under a president is the user himself, with whom
    // nothing can be done.
    for (const auto& [own, row, allowed] :
        {Case{president, 0, "---"}, Case{president, 2, "yyy"}, Case{president, 3, "yyy"},
            Case{officer, 0, "---"}, Case{officer, 1, "---"}, Case{officer, 3, "--y"}}) {
        {
            const auto world = server.world();
            const server::Guild guild = server::guildOf(*world, legends);
            // Keeps one president in the guild: this member steps down before the user is made
            // president, and gets the role back for the rounds in which the user is an officer.
            guild.promote(guild.member(1000200014), own == president ? member : president);
        }
        openMenu(own);
        openFromMenu("Button_02");
        tapOn(*rows(members).at(row));
        std::string found;
        for (const auto button : {"Button_01", "Button_02", "Button_02_0"})
            found += isAvailable(detail, button) ? 'y' : '-';
        EXPECT_EQ(found, allowed) << own << " looks at row " << row;
    }
    look("guild-detail");
}

TEST_F(ManagementTest, ThePresidentChangesRolesAndRemovesMembers)
{
    {
        const auto world = server.world();
        const server::Guild guild = server::guildOf(*world, legends);
        guild.promote(guild.member(1000200014), member);
        guild.dismiss(1000200011); // the computer's members can't be presidents, so a user takes his place
        guild.admit(idOf("2"), officer);
    }
    server.user("2")->info().set("user_name", "铁血防守");
    openMenu(president);
    openFromMenu("Button_02");
    look("guild-members");
    // Returns the role that the same row number shows after the tap. After a removal that is the
    // next member's, so the result is ignored there.
    const auto press = [&](std::size_t row, std::string_view button) {
        tapOn(*rows(members).at(row));
        tapOn(popup("JRV_Union_Member_Manage_Detail").get<Widget>(button));
        pass(0.1);
        return rows(members).at(row)->get<Widget>("Player_Level_01").text();
    };
    const auto nameIn
        = [&](std::size_t row) { return rows(members).at(row)->get<Widget>("Union_Name").text(); };
    ASSERT_EQ(nameIn(0), "篮球经理");
    ASSERT_EQ(nameIn(1), "铁血防守");
    EXPECT_EQ(press(1, "Button_01"), "会员");
    EXPECT_EQ(press(1, "Button_01"), "官员");
    server.setReply("association.SetAssociationPerRes", {{"result", 0}});
    EXPECT_EQ(press(1, "Button_01"), "官员") << "that reply says that nothing has changed";
    server.setReply("association.SetAssociationPerRes", {});
    // Makes account 2 an officer on the server, whatever the request with the fixed reply did
    // there, so that the server agrees with the row before the next steps.
    askAs("1", "association.SetAssociationPerReq",
        {{"association_id", legends}, {"operation_type", officer}, {"user_id", idOf("2")}});

    const std::string removed = nameIn(2);
    server.requests();
    press(2, "Button_02_0");
    EXPECT_EQ(server.requests().front().fields["user_id"].size(), 1u);
    EXPECT_EQ(rows(members).size(), 5u);
    EXPECT_NE(nameIn(2), removed);
    EXPECT_EQ(popup(members).get<Widget>("Union_Num_02").text(), " 5/30");

    // The rows keep their places when the presidency changes hands: row 1 now reads president, and
    // the user, still in row 0, member.
    EXPECT_EQ(press(1, "Button_02"), "主席");
    EXPECT_EQ(rows(members)[0]->get<Widget>("Player_Level_01").text(), "会员");
    EXPECT_EQ(roleOnServer(idOf("1")), member);
    tapOn(popup(members).get<Widget>("Panel_Button/Button_Close"));
    pass(0.1);
    EXPECT_FALSE(isOpen("JRV_Union_Manage")) << "it isn't for members";
    EXPECT_FALSE(stage::runningScene()->get<Widget>("JRV_Union").get<Widget>("Button_03").touchable());
}

TEST_F(ManagementTest, MembersAreListedWithWhatTheTabTells)
{
    openMenu(officer);
    const double now = cUserData::serverNow();
    constexpr double day = 86'400;
    const auto all = guild::ranked();
    // Entry n + 1 of ranked() is what row n shows. The limit of a month is strict: 30 * 86400 + 1
    // = 2592001 seconds are more than a month, 2592000 are still 30 days. For 0 a time of day is
    // shown, and the pattern accepts today as well as yesterday.
    double ago[]{30 * day + 1, 30 * day, day, 0};
    for (std::size_t n = 0; n < std::size(ago); ++n)
        all.at(n + 1).set("last_online_time", now - ago[n]);
    openFromMenu("Button_02");
    const auto value
        = [&](std::size_t row) { return rows(members).at(row)->get<Widget>("Union_Member_Num").text(); };
    EXPECT_EQ(value(0), "大于一个月");
    EXPECT_EQ(value(1), "30 天前");
    EXPECT_EQ(value(2), "1 天前");
    EXPECT_THAT(value(3), testing::MatchesRegex("(今|昨)日..:.."));

    tapOn("PageCut_Union_Creat");
    look("guild-members-challenges");
    EXPECT_EQ(value(0), "31");
    EXPECT_EQ(rows(members)[0]->get<Widget>("Union_Text_02").text(), "次");
    tapOn("PageCut_Union_Find");
    EXPECT_EQ(value(0), "960");
}

TEST_F(ManagementTest, WhatIsChosenStaysUntilItIsSaved)
{
    openMenu(president);
    openFromMenu("Button_04");
    auto& form = popup("JRV_Union_Set");
    inputIn(form.get<Widget>("Slice9_Data_Background_01")).setText("新名字");
    tapOn(form.get<Widget>("Button_Left_02"));
    // The experience changes while the form is open, to mark the fresh data. The level must stay
    // at the chosen 70 when that data arrives, and the home must show the 400 in the end.
    server::guildOf(*server.world(), legends).brief.set("exp", 400);
    tellAnew([] { Actions::GuildInfoReq(legends); });
    EXPECT_EQ(form.get<Widget>("Slice9_Data_Background_03/Label").text(), "70");

    server.next({.cut = true});
    tapOn(form.get<Widget>("Button_03"));
    confirmOne();
    pass(2);
    EXPECT_FALSE(isOpen("JRV_Union_Set")) << "though the answer was lost";
    tapOn(popup("JRV_Union_Manage").get<Widget>("Button_Close"));
    pass(0.1);
    EXPECT_EQ(text("Union_Info/Union_Name"), "新名字");
    EXPECT_EQ(text("Union_Exper_Num"), "400/25000");
}

TEST_F(ManagementTest, SettingsAndManifestoAreSavedApart)
{
    openMenu(president);
    guild::brief().set("name", "过时的名字");
    openFromMenu("Button_04");
    look("guild-settings");
    auto& form = popup("JRV_Union_Set");
    auto& name = inputIn(form.get<Widget>("Slice9_Data_Background_01"));
    EXPECT_EQ(name.text(), "街头传奇") << "the server was asked anew";

    const auto& level = form.get<Widget>("Slice9_Data_Background_03/Label");
    EXPECT_EQ(level.text(), "8");
    tapOn(form.get<Widget>("Button_Left_02"));
    EXPECT_EQ(level.text(), "70");
    tapOn(form.get<Widget>("Button_Left_01"));
    EXPECT_EQ(form.get<Widget>("Slice9_Data_Background_02/Label").text(), "需要审批");
    tapOn(form.get<Widget>("Button_01"));

    server.requests();
    // Eight characters are one too many: the tap cuts the name to seven and sends nothing. The
    // next name loses its space and is sent, while the manifesto further down keeps its spaces.
    name.setText("一二三四五六七八");
    tapOn(form.get<Widget>("Button_03"));
    EXPECT_EQ(name.text(), "一二三四五六七");
    EXPECT_TRUE(server.requests().empty());
    name.setText("新 名字");
    tapOn(form.get<Widget>("Button_03"));
    pass(0.1);
    EXPECT_FALSE(isOpen("JRV_Union_Set"));
    EXPECT_EQ(text("Union_Info/Union_Name"), "新名字");
    EXPECT_EQ(guild::brief()["name"].text(), "新名字") << "which other screens show";
    const Value sent = server.requests().front().fields;
    EXPECT_EQ(sent.size(), 6u);
    EXPECT_FALSE(sent.has("manifesto"));
    EXPECT_EQ(sent["min_lv"].number(), 70);

    openFromMenu("Button_03");
    look("guild-manifesto");
    auto& notice = popup("JRV_Union_Notice");
    auto& manifesto = inputIn(notice.get<Widget>("Slice9_Data_Background"));
    EXPECT_EQ(manifesto.text(), "一起打球，一起赢球！");
    manifesto.setText("");
    pass(2.5);
    tapOn(notice.get<Widget>("Button_03_1"));
    EXPECT_EQ(toast(), "联盟宣言不可以为空");
    server.requests();
    manifesto.setText("每天 一起 打球");
    tapOn(notice.get<Widget>("Button_03_1"));
    pass(0.1);
    EXPECT_EQ(text("Union_Info/Union_Text"), "每天 一起 打球");
    EXPECT_EQ(server.requests().front().fields.size(), 2u);

    // Neither save may undo the other, so the name from the first and the manifesto from the
    // second are read together. The level is sent as min_lv and kept as need_lv.
    const auto world = server.world(); // the others see it too
    const Value brief = server::guildOf(*world, legends).brief;
    EXPECT_EQ(brief["name"].text() + brief["manifesto"].text(), "新名字每天 一起 打球");
    EXPECT_EQ(brief["need_lv"].number(), 70);
}

TEST_F(ManagementTest, OnlyAnEmptyGuildIsDissolved)
{
    openMenu(president);
    EXPECT_FALSE(isAvailable("JRV_Union_Manage", "Button_05"));
    {
        // With these five gone the user is alone in his guild. The menu is opened again
        // afterwards, so that the client learns of it and Button_05 can be used.
        const auto world = server.world();
        const server::Guild guild = server::ownGuild(world->user("1"));
        for (const double id : {1000200014, 1000200011, 1000200008, 1000200004, 1000200002})
            guild.dismiss(id);
    }
    openMenu(president);
    openFromMenu("Button_05");
    EXPECT_EQ(answer(), "确定要解散联盟吗？解散后联盟等级和赞助记录都会消失。");
    pass(1);
    EXPECT_TRUE(isAt("MainScene"));
    EXPECT_EQ(kept::userInfo()["guild_id"].number(), 0);
}

}
