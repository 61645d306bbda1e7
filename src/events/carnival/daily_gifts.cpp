/*
 * Fills a day's page with three units: a thing on sale, the gift for coming and the gift for
 * paying. What they offer comes from the day's row in the gift table, and what the user has
 * already taken from the day's record in the carnival. A tap sends a request; once that succeeds,
 * the handler reads the kept reply, notes the outcome in the record, redraws the button and hands
 * the new things to Carnival::welcome.
 */
#include "events/carnival/daily_gifts.h"

#include <memory>
#include <string>
#include <string_view>

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "events/claims.h"
#include "foundation/data/global_data.h"
#include "foundation/data/table_cells.h"
#include "foundation/popups/ui_property.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/user_data.h"
#include "protocol/actions/events.h"

namespace {

constexpr std::size_t places = 3; // for the things of a gift

struct Gift {
    int type;                              // as the server calls it
    std::string_view claimed, ids, counts; // a field of the day's record, and columns
};
// Both last as long as the program does. The tap handler in giftOf relies on that, as it holds
// only a reference to its gift.
constexpr Gift forComing{0, "daily_gift", "item", "num"},
    forPaying{1, "pay_info", "item_recharge", "num_recharge"};

Value rowOf(int day)
{
    return global_data::newsever_daily_gift[day];
}

// A count of 1 or less is hidden, so a single thing bears no "x1".
void showThing(Widget& icon, const Value& id, const Value& count)
{
    claims::showReward(icon, id);
    auto& label = icon.get<Widget>("Label");
    label.setVisible(count.number() > 1);
    label.setText("x" + count.text());
}

// --- what is sold

void showSold(Widget& unit, const Value& record, const Value& row)
{
    const int limit = row["limit_num"].integer();
    // With a limit of 100 and 37 sold, the text says that 63 are left.
    unit.get<Widget>("Text").setText(
        text::format("仅限前%d人购买(剩余%d件)", {limit, limit - record["sale_item_has_buy"].integer()}));
    const bool isBought = record["sale_item_state"].number() > 0;
    claims::show(unit.get<Widget>("Button_Receive"),
        isBought ? claims::State::claimed : claims::State::claimable, isBought ? "已购买" : "购买");
}

// Whether any are left the server decides.
void buy(Widget& unit, int day, const Value& record)
{
    const Value row = rowOf(day);
    if (cUserData::diamonds() < row["price_sale"].number())
        return tips_layer::createFadeTips("钻石不足");
    if (!Actions::BuySaleItemReq(day))
        return;
    const Value reply = SceneManager::getKeepData("BuySaleItemRes");
    // The reply's count replaces the old one, rather than adding 1 to it, as others may have
    // bought in the meantime.
    record.set("sale_item_has_buy", reply["item_has_buy"]);
    record.set("sale_item_state", 1);
    showSold(unit, record, row);
    Carnival::welcome(reply["data_list"]);
}

std::shared_ptr<Widget> saleOf(int day, const Value& record)
{
    const auto made = layouts::get("Scroll_Activitie_Daily_Gift_Unit1.json");
    Widget& unit = *made;
    const Value row = rowOf(day);
    showThing(unit.get<Widget>("Background_Icon_1"), row["id_sale"], row["num_sale"]);
    unit.get<Widget>("Image_Price_Old").setText(row["price"].text());
    unit.get<Widget>("AtlasLabel_Price_New").setText(row["price_sale"].text());
    // The button belongs to the unit, so its handler refers to the unit without owning it. With a
    // shared pointer the two would keep each other alive.
    unit.get<Widget>("Button_Receive").onTap([&unit, day, record] { buy(unit, day, record); });
    showSold(unit, record, row);
    return made;
}

// --- gifts

void claim(Widget& button, int day, const Gift& gift, const Value& record)
{
    // A failed request leaves the record and the button as they were.
    if (!Actions::TakeRewardReq(day, gift.type))
        return;
    record.set(gift.claimed, 1);
    claims::show(button, claims::State::claimed);
    Carnival::welcome(SceneManager::getKeepData("TakeRewardRes")["data_list"]);
}

std::shared_ptr<Widget> giftOf(int day, const Gift& gift, const Value& record, std::string_view title)
{
    const auto unit = layouts::get("Scroll_Activitie_Daily_Gift_Unit2.json");
    unit->get<Widget>("Text_Title").setText(title);
    const Value ids = global_data::cells(rowOf(day)[gift.ids]),
                counts = global_data::cells(rowOf(day)[gift.counts]);
    // The cells of a table entry count from 1, as do the icons in the layout.
    for (std::size_t n = 1; n <= places; ++n)
        showThing(unit->get<Widget>("Background_Icon_" + std::to_string(n)), ids.at(n), counts.at(n));
    auto& button = unit->get<Widget>("Button_Receive");
    button.onTap([&button, day, &gift, record] { claim(button, day, gift, record); });
    claims::show(
        button, record[gift.claimed].number() > 0 ? claims::State::claimed : claims::State::claimable);
    return unit;
}

}

void showDailyGifts(ScrollView& list, const Carnival& carnival, int day, std::function<void()> leave)
{
    const Value record = carnival.day(day), needed = rowOf(day)["recharge"];
    list.add(saleOf(day, record));
    list.add(giftOf(day, forComing, record, "今日登录奖励"));

    const auto paying = giftOf(day, forPaying, record, text::format("累计充值%d元", {needed.number() / 10}));
    // With 300 needed and 120 paid, the title asks for 30 yuan and the button leads to paying.
    // From 300 on, or once the gift is claimed, the button stays as giftOf made it.
    if (record[forPaying.claimed].number() == 0
        && carnival.info["user_pay_info"].number() < needed.number()) {
        auto& button = paying->get<Widget>("Button_Receive");
        claims::show(button, claims::State::claimable, "前往充值");
        // This has to take the place of the claiming handler that giftOf has set.
        button.onTap([leave = std::move(leave)] {
            cUIProperty::openChargeLayer();
            leave();
        });
    }
    list.add(paying);
}
