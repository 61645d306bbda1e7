// The guild's members. Officers can remove members, and the president decides on everybody's role.
#pragma once

#include <memory>

#include "engine/widgets/scroll_view.h"
#include "foundation/screens/basic_layer.h"
#include "foundation/screens/controls.h"

class GuildMemberLayer : public BasicLayer {
public:
    GuildMemberLayer();

private:
    void createMemberList(int tab);
    void showRoles(); // the rows stay where they are until the list is made anew
    std::shared_ptr<Node> detailOf(const Value& id); // what can be done with a member
    void changeRole(const Value& member, int role);
    void remove(const Value& member);

    ScrollView& list;
    Value shown; // the members, as their rows
    Tabs tabs;
};
