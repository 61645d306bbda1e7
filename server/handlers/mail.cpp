// The user's mails. What is attached to one is given once, and the mail is gone then.
#include <algorithm>
#include <string>

#include "core/text.h"
#include "server/handlers.h"
#include "server/mails.h"

namespace server {

namespace {

// Works on one list for each user, where new mails go to the end and the first is therefore the
// oldest. Mails come in through sendMail, which makes room, adds the mail and tells the client.
// The requests then list it, mark it as read or hand out what is attached. Functions pass on the
// list's own entries, not copies, and both read and remove depend on that.
constexpr std::size_t mostMails = 200; // a reply has room for no more than 64 KB

Value mails(const User& user)
{
    return user.list("mail", "mail_list");
}

Value mailOf(const User& user, const Value& request)
{
    return require(find(mails(user), "mail_id", request["mail_id"].number()), Refusal::noSuchMail);
}

void remove(const User& user, const Value& mail)
{
    const Value all = mails(user);
    std::size_t place = 1;
    // Looks for this very entry, not for an equal one, and has no other way to stop. So the mail
    // must be in the list, as those from mailOf and leastWanted are.
    while (!all.at(place).is(mail))
        ++place;
    all.removeAt(place);
}

// The oldest that brings nothing any more, or else the oldest.
Value leastWanted(const User& user)
{
    const Value all = mails(user);
    const auto found
        = std::find_if(all.begin(), all.end(), [](const Value& mail) { return mail["attach_list"].empty(); });
    // Needs a list that is not empty, which holds as sendMail asks only when it is full. An unread
    // mail without attachments goes before a read one that has some.
    return found == all.end() ? all.at(1) : *found;
}

Value only(const Value& mail, std::initializer_list<std::string_view> fields)
{
    const Value part = Value::record();
    for (const std::string_view field : fields)
        part.set(field, mail[field]);
    return part;
}

Value showList(const User& user, const Value&)
{
    const Value all = Value::list();
    // Leaves out content and attachments, which read gives for one mail at a time.
    for (const Value& mail : mails(user))
        all.push(only(mail, {"mail_id", "mail_type", "mail_title", "send_time", "has_read"}));
    return {{"mail_list", all}};
}

Value read(const User& user, const Value& request)
{
    const Value mail = mailOf(user, request);
    mail.set("has_read", true);
    return {{"mail_detail_info",
        only(mail, {"mail_id", "mail_type", "mail_title", "mail_content", "attach_list"})}};
}

Value takeAttachments(const User& user, const Value& request)
{
    // Held separately, since the reply still needs the things when the mail has been removed.
    const Value mail = mailOf(user, request), things = mail["attach_list"];
    require(!things.empty(), Refusal::attachmentIsTaken);
    for (const Value& thing : things)
        user.give(thing["item_id"].integer(), thing["item_num"].integer());
    remove(user, mail);
    return {{"mail_id", request["mail_id"]}, {"attach_list", things}};
}

const Handlers handlers{
    {"mail.MailListReq", showList},
    {"mail.MailInfoReq", read},
    {"mail.GetMailAttachReq", takeAttachments},
};

const News news{[](const User& user, const Value& told) {
    const Value all = mails(user);
    told.set(
        "new_mail", std::any_of(all.begin(), all.end(), [](const Value& mail) { return !mail["has_read"]; }));
}};

}

// The client parts the pieces at "|", which a user may have in his name.
void sendMail(const User& user, int row, std::initializer_list<Value> pieces, const Value& attachments)
{
    // Row 12 with the pieces "3" and "a|b" becomes "12|3|a/b".
    std::string title = std::to_string(row);
    for (const Value& piece : pieces)
        title += "|" + text::replace(piece.text(), "|", "/");
    // Room is made before the new mail is added, so the list does not grow beyond 200.
    while (mails(user).size() >= mostMails)
        remove(user, leastWanted(user));
    mails(user).push({{"mail_id", user.newNumber(mails(user), "mail_id")}, {"mail_type", "kMailNeedConv"},
        {"mail_title", title}, {"send_time", user.world.clock.now()}, {"has_read", false},
        {"attach_list", attachments}});
    user.push("notify.GameInfoNotify", {{"new_mail", true}});
}

Value attached(const Value& rewards)
{
    const Value things = Value::list();
    // takeAttachments reads item_id and item_num, so the fields of the rewards are renamed here.
    for (const Value& reward : addedUp(rewards))
        things.push({{"item_id", reward["res_id"]}, {"item_num", reward["res_val"]}});
    return things;
}

void sendLeftRewards(const User& user, const Value& event, const Value& rewards)
{
    // Without this, a user with nothing left would get a mail that brings nothing.
    if (!rewards.empty())
        sendMail(user, mail_ids::leftRewards, {event}, attached(rewards));
}

}
