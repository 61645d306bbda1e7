// The guild's members. Officers can remove members, and the president decides on everybody's role.
#pragma once

#include "engine/scroll_view.h"
#include "foundation/basic_layer.h"
#include "foundation/controls.h"

class GuildMemberLayer : public BasicLayer {
public:
    GuildMemberLayer();

private:
    void createMemberList(int tab);
    void showRoles(); // the rows stay where they are until the list is made anew
    void openDetail(const Value& member);
    void changeRole(const Value& member, int role);
    void remove(const Value& member);
    void close();

    const Value own; // the user's record among the members
    ScrollView& list;
    Tabs tabs;
};
