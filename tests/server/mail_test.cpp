// Mails, and what is attached to them.
#include "server/mails.h"
#include "server/support.h"

using testing::ElementsAre;

namespace {

// Sends mails straight into the user's record and then reads and empties them through requests. A
// new mail goes to the end of the list, where the tests look for it.
struct MailTest : WorldTest { };

}

TEST_F(MailTest, AttachmentsAreTakenOnce)
{
    const std::size_t before = ask("mail.MailListReq")["mail_list"].size();
    sendMail(user(), 10003, {"a|b", 5}, Value::list({{{"item_id", id::gold}, {"item_num", 70}}}));
    EXPECT_THAT(pushed(), ElementsAre(R"(1 notify.GameInfoNotify {"new_mail":true})"));
    const Value mails = ask("mail.MailListReq")["mail_list"];
    ASSERT_EQ(mails.size(), before + 1);
    // A bar separates the parts of a title, so the one inside "a|b" becomes a slash and the title
    // still has three parts.
    EXPECT_EQ(mails.at(mails.size())["mail_title"], Value("10003|a/b|5"));
    const Value mail{{"mail_id", mails.at(mails.size())["mail_id"]}};
    EXPECT_EQ(ask("mail.MailInfoReq", mail)["mail_detail_info"]["attach_list"].size(), 1u);

    const int gold = user().count(id::gold);
    ask("mail.GetMailAttachReq", mail);
    EXPECT_EQ(user().count(id::gold), gold + 70);
    // Sent after the first mail was emptied, to show that its id isn't given to the next one.
    sendMail(user(), 10003, {"a", 5}, Value::list({{{"item_id", id::gold}, {"item_num", 70}}}));
    EXPECT_EQ(refusal("mail.GetMailAttachReq", mail), int(Refusal::noSuchMail)) << "the next is another one";
    EXPECT_EQ(refusal("mail.GetMailAttachReq", {{"mail_id", 1}}), int(Refusal::attachmentIsTaken))
        << "has none";

    for (const Value& left : ask("mail.MailListReq")["mail_list"])
        ask("mail.MailInfoReq", {{"mail_id", left["mail_id"]}});
    EXPECT_EQ(server::newsFor(user())["new_mail"], Value(false));
}

TEST_F(MailTest, WhatWasLeftIsListedOnce)
{
    // Gold occurs twice and is added up where it came first: 5000 + 700 = 5700.
    sendLeftRewards(user(), "充值返利",
        Value::list({{{"res_id", id::gold}, {"res_val", 5000}}, {{"res_id", id::luckStone}, {"res_val", 1}},
            {{"res_id", id::gold}, {"res_val", 700}}}));
    const Value mails = user().list("mail", "mail_list");
    EXPECT_EQ(mails.at(mails.size())["attach_list"],
        Value::list(
            {{{"item_id", id::gold}, {"item_num", 5700}}, {{"item_id", id::luckStone}, {"item_num", 1}}}));
}
