// Requests about card draws, shops and payments.
#pragma once

#include "protocol/actions/request.h"

namespace Actions {

// Callable objects for card draws and the various shops, followed by the calls that report a
// payment. A question brings what a shop offers, and the matching request buys or draws from it
// once. Several shops share short message names, so the prefix decides: this object asks
// card.CardInfoReq, while CardInfoReq below asks limitcard.CardInfoReq.
inline const UserQuestion ScoutInfoReq{"card.CardInfoReq"};
inline constexpr Request ScoutDrawReq{"card.DrawCardReq", {"draw_card_type"}};
inline const UserQuestion VipShopInfoReq{"vip_shop.VipShopInfoReq"};
inline constexpr Request TakeShopItemReq{"vip_shop.TakeShopItemReq", {"id"}};
inline const UserQuestion DiamondShopInfoReq{"diamond_shop.DiamondShopInfoReq"};
inline constexpr Request BuyItemReq{"diamond_shop.BuyItemReq", {"item_id"}};
inline const UserQuestion CardInfoReq{"limitcard.CardInfoReq"};
// Sends a request like its neighbours, in spite of how its name ends.
inline constexpr Request DrawCardRes{"limitcard.DrawCardReq", {"draw_card_type"}};
inline const UserQuestion ShopInfoReq{"shop.ShopInfoReq", {"shop_type"}};
inline constexpr Request RefreshListReq{"shop.RefreshListReq", {"shop_type"}};
inline constexpr Request ShopBuyItemReq{"shop.BuyItemReq", {"shop_type", "cell_id"}};
inline constexpr Request ReceivePayBackReq{"pay.ReceivePayBackReq"};

// --- payments
inline const Repeatable CommodityBuyInfoReq{"pay.CommodityBuyInfoReq"};
inline constexpr Request ExchangeCodeActiveReq{"exchange.ExchangeCodeActiveReq", {"code_id"}};

// The members share one type, so an order filled by position can mix them up unnoticed. Those that
// aren't set stay default Values.
struct PaidOrder {
    Value order_id{}, commodity_id{}, channel{}, sign{}, paymentcode{}, openid{}, openkey{}, pay_token{},
        pf{}, pfkey{}, time{};
    Value user_id{}; // URL-encoded
};
bool checkOutOrderInfo(const PaidOrder& order);
// The channel comes last here, though it stands before openid in PaidOrder.
bool sendUserInfo(const Value& openid, const Value& openkey, const Value& pay_token, const Value& pf,
    const Value& pfkey, const Value& channel);

}
