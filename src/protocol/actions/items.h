// Requests about items and equipment.
#pragma once

#include "protocol/actions/request.h"

namespace Actions {

// Callable objects for looking at the bag and for wearing, improving, exchanging and selling what
// is in it. The questions bring the lists from which callers take their ids, and the requests then
// spend or change those things, so they aren't repeated when a reply is lost.
inline const UserQuestion ItemInfoReq{"item.ItemInfoReq"};
inline const UserQuestion EquipInfoReq{"equip.EquipInfoReq"};
inline constexpr Request EquipItemReq{"equip.EquipItemReq", {"equip_id", "role_template_id"}};
inline constexpr Request UnequipItemReq{"equip.UnequipItemReq", {"equip_id", "role_template_id"}};
inline constexpr Request StrengthenGoldEquipReq{"equip.StrengthenGoldEquipReq", {"equip_id", "use_equip_id"}};
// Both values are equipment ids, so a swap compiles and names the wrong piece as the one to
// consume.
inline constexpr Request RefineGoldEquipReq{"equip.RefineGoldEquipReq", {"equip_id", "consume_equip_id"}};
inline constexpr Request ExchangeEquipReq{"equip.ExchangeEquipReq", {"equip_id", "target_equip_template_id"}};
inline constexpr Request ExchangeEquipPieceReq{
    "equip.ExchangeEquipPieceReq", {"equip_piece_id", "target_equip_piece_id", "num"}};
inline constexpr Request ComposeEquipPieceReq{
    "equip.ComposeEquipPieceReq", {"itemplate_id", "target_equip_id"}};
inline const UserQuestion PracticeInfoReq{"item.PracticeInfoReq"};
inline constexpr Request UseItemReq{"item.UseItemReq", {"item_id", "item_count"}};
// Takes a template id where UseItemReq takes an item_id. Both convert to Value alike, so the
// compiler won't notice a mix-up.
inline constexpr Request SellItemReq{"item.SellItemReq", {"item_template_id", "item_count"}};
inline constexpr Request SellGarbageReq{"item.SellGarbageReq", {"item_list"}};
inline const UserQuestion EquipPieceInfoReq{"equip.EquipPieceInfoReq"};
inline constexpr Request UpgradeEquipReq{"equip.UpgradeEquipReq", {"equip_id", "number_of_clicks"}};
// Several pieces are sold with one list in one argument.
inline constexpr Request SellEquipReq{"equip.SellEquipReq", {"equip_id_vec"}};
inline constexpr Request UnlockEquipBagReq{"equip.UnlockEquipBagReq", {"unlock_slot"}};

}
