// The user's equipment, and the pieces that it is composed from.
#include "server/handlers.h"
#include "server/tables.h"

namespace server {

namespace {

bool isPiece(int id)
{
    return table("item")[id]["equipment_id"].number() > 0;
}

const Handlers handlers{
    {"equip.EquipInfoReq", [](const User& user, const Value&) { return user["equip"]; }},
    {"equip.EquipPieceInfoReq", [](const User& user, const Value&) { return user.items(isPiece); }},
};

}

}
