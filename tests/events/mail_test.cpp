// The mailbox: its list, a mail with what is attached to it, and what mails of the system say.
#include "engine/widgets/scroll_view.h"
#include "events/mail_texts.h"
#include "foundation/data/global_data.h"
#include "foundation/user/user_data.h"
#include "hub/town/support.h"
#include "protocol/actions/events.h"
#include "server/mails.h"

namespace {

// The mailbox is one layer with two views, of which the list is child 0 and the opened mail child
// 1. The helpers tell by visibility which of them the player sees.
class MailTest : public InTownTest {
protected:
    // Asks for the list before the layer is added, and drops the requests that this made.
    void open()
    {
        Actions::MailListReq();
        SceneManager::addLayerClass("mail_layer");
        pass(0.1);
        server.requests();
    }

    // Looks the layer up at each call, since a test may call open() again.
    static const Node& view(std::size_t which)
    {
        return *SceneManager::state().cur_layer.lock()->children().at(which);
    }
    // Returned by value: the copy holds the rows until the statement ends, even if tapping one
    // rebuilds the list.
    static auto rows() { return view(0).get<ScrollView>("ScrollView").children(); }
    // Both views are checked, so a list and a mail shown together count as neither.
    static bool isListShown() { return view(0).visible() && !view(1).visible(); }
    static bool isReading() { return view(1).visible() && !view(0).visible(); }
    static Widget& inDetail(std::string_view name) { return view(1).get<Widget>(name); }
};

TEST_F(MailTest, AMailIsReadAndItsAttachmentsAreTaken)
{
    open();
    look("mail-list");
    const std::size_t mails = rows().size();
    EXPECT_EQ(rows().back()->get<Widget>("Label_32_0_1_2").text(), "05-26-2015") << "the oldest is the last";
    EXPECT_TRUE(rows().front()->get<Widget>("Mail-Norma").visible());
    EXPECT_TRUE(cUserData::user().mail_flag);

    // The first try to open a mail is refused; the player gets an alert and stays in the list.
    server.next({.fail = 1});
    tapOn(*rows().front());
    EXPECT_NE(alert(), "");
    EXPECT_TRUE(isListShown());

    const double gold = cUserData::user().gold;
    // The three newest mails have attachments. A mail is removed once these are taken, so the next
    // one is at the front again.
    for (int unread = 3; unread > 0; --unread) {
        tapOn(*rows().front());
        pass(0.1);
        EXPECT_TRUE(isReading());
        look("mail-" + std::to_string(unread));
        EXPECT_TRUE(inDetail("Label_Attachment").visible());
        tapOn(inDetail("Button_Receive"));
        pass(0.1);
        EXPECT_TRUE(isListShown());
        // With unread at 3 one mail is gone, as mails - 4 + 3 = mails - 1; at 1 it is mails - 3.
        EXPECT_EQ(rows().size(), mails - 4 + std::size_t(unread));
    }
    // The three mails together bring 15,000.
    EXPECT_EQ(cUserData::user().gold, gold + 15'000);
    EXPECT_FALSE(cUserData::user().mail_flag);

    // The oldest mail has nothing attached, so there is no button to receive, and closing it leads
    // back to the list.
    tapOn(*rows().back());
    pass(0.1);
    look("mail-plain");
    EXPECT_FALSE(inDetail("Button_Receive").visible());
    tapOn(inDetail("Panel_Title/Button_Close"));
    EXPECT_TRUE(isListShown());
    tapOn("Panel_Title/Button_Close");
    pass(0.1);
    EXPECT_FALSE(isShown("Panel_team/Icon_Prompt_Point"));
}

TEST_F(MailTest, WhatWasTakenIsGoneThoughTheAnswerWasLost)
{
    open();
    const std::size_t mails = rows().size();
    tapOn(*rows().front());
    pass(0.1);
    // Set once the mail is open, so that it strikes the taking of the attachments: the server
    // hands them out, but its answer is lost.
    server.next({.cut = true});
    tapOn(inDetail("Button_Receive"));
    pass(1);
    EXPECT_EQ(alert(), "连接超时 !\n");
    pass(1);
    EXPECT_TRUE(isListShown());
    EXPECT_EQ(rows().size(), mails - 1);
}

TEST_F(MailTest, OneThatArrivesMeanwhileIsThere)
{
    open();
    const std::size_t mails = rows().size();
    // The server sends the mail by itself; the time passed lets the client hear of it.
    const auto arrive = [this] {
        server::sendMail(*server.user("1"), 10001, {"甲"});
        pass(0.3);
    };
    arrive();
    EXPECT_EQ(rows().size(), mails + 1);

    tapOn(*rows().front());
    pass(0.1);
    // A mail that arrives during reading must not throw the reader out; it is in the list when he
    // comes back.
    arrive();
    EXPECT_TRUE(isReading());
    tapOn(inDetail("Panel_Title/Button_Close"));
    EXPECT_EQ(rows().size(), mails + 2);
    EXPECT_TRUE(cUserData::user().mail_flag);
}

TEST_F(MailTest, LongAndEmptyOnesFit)
{
    // Six kinds of things, a million of each, thirty lines of text and thirty mails with long
    // titles are meant to strain the layout.
    const Value things = Value::list(), list = Value::list();
    for (const int id : {1, 2, 100013, 350019, 403001, 500001})
        things.push({{"item_id", id}, {"item_num", 1000000}});
    std::string words;
    for (int line = 0; line < 30; ++line)
        words += "这是一封很长很长的信，讲的是球队这个赛季的每一场比赛，以及更衣室里的每一个笑话。\n";
    for (int id = 1; id <= 30; ++id)
        list.push(
            {{"mail_id", id}, {"mail_title", "竞猜结果：黑鹳俱乐部对阵深海鲨俱乐部"}, {"send_time", id}});
    server.setReply("mail.MailListRes", {{"mail_list", list}});
    server.setReply("mail.MailInfoRes",
        {{"mail_detail_info",
            {{"mail_id", 7}, {"mail_title", "竞猜结果：黑鹳俱乐部对阵深海鲨俱乐部"}, {"mail_content", words},
                {"attach_list", things}}}});
    open();
    look("mail-full");
    tapOn(*rows().front());
    pass(0.1);
    look("mail-long");
    const auto& text = inDetail("Label_Text");
    const auto& attachment = inDetail("Label_Attachment");
    // Heights on the screen grow upwards: the lower edge of the text must not lie below the upper
    // edge of the attachments.
    EXPECT_GE(text.screenPoint({0, 0}).y, attachment.screenPoint({0, attachment.size().height}).y);
    view(1).get<ScrollView>("ScrollView").jumpTo({.y = 100});
    pass(0.1);
    look("mail-long-end");

    server.setReply("mail.MailListRes", {{"mail_list", Value::list()}});
    open();
    look("mail-none");
    // An empty box still has one row, which holds the sentence that there is no mail.
    ASSERT_EQ(rows().size(), 1U);
    EXPECT_EQ(dynamic_cast<const Widget&>(*rows().front()).text(), "信箱里没有邮件");
    EXPECT_FALSE(cUserData::user().mail_flag);
}

TEST_F(MailTest, TemplatesAreFilledIn)
{
    // The name expected for a club comes from the game's own table, not from the test.
    const auto club = [](int id) { return global_data::select_star[id]["CLUB"].text(); };
    struct Case {
        std::string mail, title, text;
    };
    const Value rows = global_data::mail;
    rows.set("1", {{"title", "第$1名"}, {"text", "$2、$1、$12、$3"}});
    for (const char* const result : {"10016", "10017"})
        rows.set(result, {{"title", "竞猜"}, {"text", "比赛$1对阵$2：$3"}});
    // The part before the first bar names the template, the others fill $1, $2 and so on. In
    // "1|100%|$1" the inserted $1 isn't filled again, $12 is $1 followed by a 2, and $3 stays for
    // want of a part. Numbers 31 and 40 take their names from the mail's further parts, while 3
    // and 7 keep the clubs' names.
    const Case cases[]{
        {"1|100%|$1", "第100%名", "$1、100%、100%2、$3"},
        {"1", "第$1名", "$2、$1、$12、$3"},
        {"10016|3|7|2", "竞猜",
            "比赛" + club(3) + "对阵" + club(7) + "：" + global_data::quiz_type[2]["quiz_type"].text()},
        {"10017|31|7|5|总冠军|无|冠军", "竞猜", "竞猜总冠军或" + club(7) + "：冠军"},
        {"10016|3|40|31|甲|乙|丙", "竞猜", "竞猜" + club(3) + "或乙：丙"},
        {"10016|31", "竞猜", "竞猜31或$2：$3"},
        {"unknown|7", "unknown|7", ""},
    };
    for (const Case& c : cases) {
        // Such a mail carries its template and parts in the title alone; its text is made from
        // them, too.
        const Value mail{{"mail_type", "kMailNeedConv"}, {"mail_title", c.mail}};
        EXPECT_EQ(mail_texts::title(mail), c.title);
        EXPECT_EQ(mail_texts::text(mail), c.text);
    }
    // A normal mail is shown as it is, with its bar and its $1. Title and text are joined to
    // compare them at once.
    const Value plain{{"mail_type", "kMailNormal"}, {"mail_title", "1|$1"}, {"mail_content", "$1"}};
    EXPECT_EQ(mail_texts::title(plain) + mail_texts::text(plain), "1|$1$1");
}

}
