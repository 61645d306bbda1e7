// The user's equipment on the server, for tests of the screens about it.
#pragma once

#include "modes/support.h"

class EquipmentTest : public ModeTest {
protected:
    server::User user() { return *server.user("1"); }
    Value piece(int id) { return server::find(user().list("equip", "equip_info_vec"), "equip_id", id); }
    int newPiece(int kind, int level = 0)
    {
        user().give(kind, 1);
        const Value all = user().list("equip", "equip_info_vec"), made = all.at(all.size());
        made.set("level", level);
        return made["equip_id"].integer();
    }
    static void agree() // to what an alert asks
    {
        pass(0.5);
        tapOn(*stage::runningScene()->get<Widget>("Button_Sure").parent()->children().back());
        pass(0.5);
    }
};
