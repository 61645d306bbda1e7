#include "events/mail_layer.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/pictures/sheets.h"
#include "engine/widgets/text_label.h"
#include "events/mail_texts.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/controls.h"
#include "foundation/screens/mylib.h"
#include "foundation/user/game_texts.h"
#include "foundation/user/lists.h"
#include "foundation/user/user_data.h"
#include "protocol/actions/events.h"
#include "protocol/actions/user.h"

namespace {

constexpr double rowGap = 5;
constexpr double textWidth = 530, lineHeight = 18;

Value mails() // {mail_id, mail_type, mail_title, send_time, has_read}
{
    return SceneManager::getKeepData("MailListRes");
}

bool isNewer(const Value& a, const Value& b)
{
    return a["send_time"].number() > b["send_time"].number();
}

// How much room the text is given: a generous guess, and never less than it takes.
double write(TextLabel& label, const std::string& words)
{
    int lines = 1;
    for (const std::string_view paragraph : text::split(std::string_view(words), "\n")) {
        label.setText(paragraph);
        lines += 1 + int(std::ceil(label.naturalWidth() / textWidth));
    }
    label.setBox({textWidth, 0}); // as high as it has to be
    label.setText(words);
    return std::max(lines * lineHeight, label.size().height);
}

std::shared_ptr<Widget> attachmentRow(const Value& attachment)
{
    const auto row = layouts::get("Attachment_Unit.json");
    IconManager::loadItem(row->get<Widget>("Image_Icon_Background"), attachment["item_id"]);
    row->get<Widget>("Attachment_Name").setText(IconManager::getItemName(attachment["item_id"]));
    row->get<Widget>("Attachment_Count").setText(text::format("X%d", {attachment["item_num"]}));
    return row;
}

// The text grows downwards: what lies below it keeps to the lower edge.
std::shared_ptr<Widget> bodyOf(const Value& mail)
{
    const auto body = layouts::get("Game_Mail_Detail_Scroll.json");
    auto& title = body->get<Widget>("Label_Title");
    auto& words = body->get<TextLabel>("Label_Text");
    title.setText(mail_texts::title(mail));
    const double usual = words.box().height;
    const Vec2 grown{0, write(words, mail_texts::text(mail)) - usual};
    body->setSize({body->size().width, body->size().height + grown.y});
    title.setPosition(title.position() + grown);
    words.setPosition(words.position() + grown);
    body->get<Widget>("Label_Attachment").setVisible(!mail["attach_list"].empty());
    return body;
}

}

MailLayer::MailLayer()
    : listView(make<BasicLayer>("Game_Mail.json"))
    , detailView(make<BasicLayer>("Game_Mail_Detail.json"))
    , list(listView.get<ScrollView>("ScrollView"))
    , detail(detailView.get<ScrollView>("ScrollView"))
    , receiveButton(detailView.get<Widget>("Button_Receive"))
{
    sheets::load("all_item_icon.plist");
    listView.get<Widget>("Panel_Title/Button_Close").onTap([] {
        SceneManager::removeCurLayer();
        SceneManager::notifyUpdateUI("closeLayer");
    });
    detailView.get<Widget>("Panel_Title/Button_Close").onTap([this] { showList(); });
    showList();
}

void MailLayer::showList()
{
    listView.setVisible(true);
    detailView.setVisible(false);
    reading = {};
    fillList();
}

// As long as a mail is unread, the town has a red dot.
void MailLayer::fillList()
{
    bool& hasNews = cUserData::user().mail_flag;
    hasNews = false;
    list.removeChildren();
    for (const Value& mail : mylib::sorted(mails(), isNewer)) {
        const bool isRead = mail["has_read"].truth();
        hasNews |= !isRead;
        const auto row = layouts::get("Game_Mail_Unit.json");
        row->get<Widget>("Label_32").setText(mail_texts::title(mail));
        row->get<Widget>("Label_32_0_1_2").setText(Global_Config::dayOf(mail["send_time"]));
        row->get<Widget>("Mail-Open").setVisible(isRead);
        row->get<Widget>("Mail-Norma").setVisible(!isRead);
        row->onTap([id = mail["mail_id"]] { Actions::MailInfoReq(id); });
        list.add(row);
    }
    list.lineUp(rowGap);
    sayWhenEmpty(list, "信箱里没有邮件");
}

void MailLayer::showMail(const Value& mail)
{
    const Value attachments = mail["attach_list"];
    listView.setVisible(false);
    detailView.setVisible(true);
    reading = mail["mail_id"];
    receiveButton.setVisible(!attachments.empty());
    receiveButton.onTap([id = mail["mail_id"]] { Actions::GetMailAttachReq(id); });
    detail.removeChildren();
    detail.add(bodyOf(mail));
    for (const Value& attachment : attachments)
        detail.add(attachmentRow(attachment));
    detail.lineUp(rowGap);
    detail.jumpTo({.y = 0});
}

void MailLayer::updateUI(std::string_view event, const Value& data)
{
    if (event == "mail.MailInfoRes")
        read(data["mail_detail_info"]);
    else if (event == "mail.GetMailAttachRes")
        forget(data["mail_id"]);
    else if (event == "new_mail_event" && data.truth() && Actions::MailListReq())
        fillList();
}

// Whoever is reading a mail goes on with it, unless it has gone with what was attached to it.
bool MailLayer::showAnew()
{
    reading && !Global_Config::getTableCell(mails(), "mail_id", reading) ? showList() : fillList();
    return true;
}

void MailLayer::read(const Value& mail)
{
    if (const Value entry = Global_Config::getTableCell(mails(), "mail_id", mail["mail_id"]))
        entry.set("has_read", true);
    showList();
    showMail(mail);
}

void MailLayer::forget(const Value& mailId)
{
    lists::remove(mails(), "mail_id", mailId);
    showList();
    Actions::currencyReq(Value::list());
}
