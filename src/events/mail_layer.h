// The mailbox: a list of all mails, and the one that is being read, with what is attached to it. Whoever
// opens it has asked for the list before.
#pragma once

#include "engine/widgets/scroll_view.h"
#include "foundation/screens/basic_layer.h"

class MailLayer : public BasicLayer {
public:
    MailLayer();

    void updateUI(std::string_view event, const Value& data) override;
    bool showAnew() override;

private:
    void showList();
    void fillList();
    void showMail(const Value& mail);
    void read(const Value& mail);
    void forget(const Value& mailId);

    BasicLayer &listView, &detailView;
    ScrollView &list, &detail;
    Widget& receiveButton;
    Value reading; // the id of that mail; nothing while the list is shown
};
