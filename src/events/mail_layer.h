// The mailbox: a list of all mails, and the one that is being read, with what is attached to it.
#pragma once

#include "engine/scroll_view.h"
#include "foundation/basic_layer.h"

class MailLayer : public BasicLayer {
public:
    explicit MailLayer(const Value& mailList); // {mail_id, mail_type, mail_title, send_time, has_read}

    void updateUI(std::string_view event, const Value& data) override;

private:
    void showList();
    void fillList();
    void askAgain();
    void showMail(const Value& mail);
    void read(const Value& mail);
    void forget(const Value& mailId);

    BasicLayer &listView, &detailView;
    ScrollView &list, &detail;
    Widget& receiveButton;
    Value mails; // the newest first
};
