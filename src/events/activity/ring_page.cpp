/*
 * Lets the user exchange three kinds of material for one ring per event. The constructor first
 * fetches his items and whether he has exchanged already, then builds a cell for each row of the
 * shop table. showMaterials compares the stock with the prices and is run again whenever things
 * change. An exchange passes from the tap through a confirmation to the server, and only a reply
 * with rewards sets the flag that blocks a second one.
 */
#include "events/activity/ring_page.h"

#include <cmath>

#include "core/clock.h"
#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/stage/stage.h"
#include "engine/widgets/scroll_view.h"
#include "engine/widgets/text_label.h"
#include "events/activity/activitie_main_layer.h"
#include "events/activity/recharge/rune_stones_layer.h"
#include "events/claims.h"
#include "foundation/data/event_ids.h"
#include "foundation/data/global_data.h"
#include "foundation/data/table_cells.h"
#include "foundation/data/thing_ids.h"
#include "foundation/popups/get_gift_layer.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/mylib.h"
#include "foundation/user/kept.h"
#include "protocol/actions/events.h"
#include "protocol/actions/items.h"

namespace {

constexpr double gap = 6;
constexpr Colour tooFew{255, 0, 0};

struct Material {
    int item;
    std::string_view needed, label; // how many a ring needs; the same names in the cells and above them
};
constexpr Material materials[]{
    {thing_ids::ringBlank, "total_price2", "Label_02_01"},
    {thing_ids::ringInscription, "total_price3", "Label_03_01"},
    {thing_ids::luckStone, "total_price", "Label_04_01"},
};

// Dates and length are both reckoned in the device's time zone. A day begun counts as a whole one:
// 6.5 days are shown as 7.
std::string daysBetween(const Value& from, const Value& to)
{
    constexpr clocks::Zone zone = clocks::Zone::device;
    const auto start = std::int64_t(from.number()), end = std::int64_t(to.number());
    const clocks::Date first = clocks::date(start, zone), last = clocks::date(end, zone);
    return text::format("%02d月%02d日-%02d月%02d日(%d天)",
        {first.month, first.day, last.month, last.day, std::ceil(clocks::days(start, end, zone))});
}

}

RingPage::RingPage(ActivitieMainLayer& shownIn)
    : ActivityPage(shownIn, "Activitie_Ring.json")
{
    // The second request isn't sent if the first fails. In either case the page is left without
    // offers and handlers, and showMaterials can still run because it then finds no offers to go
    // through.
    if (!Actions::ItemInfoReq() || !Actions::OptActivityInfoReq(event_ids::ring))
        return;
    // Anything in the event's item list means that the exchange for this event is already used up.
    exchanged = !SceneManager::getKeepData("OptActivityInfoRes")["activity_info"]["item_list"].empty();
    get<Widget>("Button_01").onTap([this] { openRuneStones(); });
    showPeriods();
    addOffers();
    // Has to follow addOffers, since it fills in the cells made there.
    showMaterials();
}

void RingPage::showPeriods()
{
    const Value event = global_data::activitie_mode[event_ids::ring];
    get<Widget>("Label_01").setText(daysBetween(event["start"], event["end"]));
    get<Widget>("Label_02").setText(daysBetween(event["start"], event["display_end"]));
}

void RingPage::addOffers()
{
    // All offers are stored before any handler refers to one. Growing the vector may move its
    // elements, which would leave the references captured below dangling; nothing may be added to
    // it afterwards.
    for (const auto& [id, row] : global_data::inOrder(global_data::operations_shop))
        offers.push_back({id, row, layouts::get("Activitie_Ring_ScrollView.json")});
    auto& list = get<ScrollView>("ScrollView");
    for (const Offer& offer : offers) {
        claims::showReward(offer.cell->get<Widget>("Equipment1_bg"), offer.row["item_id"]);
        offer.cell->get<Widget>("Button_01").onTap([this, &offer] { offerExchange(offer); });
        list.add(offer.cell);
    }
    list.lineUp(gap, 2);
}

void RingPage::showMaterials()
{
    for (const Material& material : materials)
        get<Widget>("Ring_Kings_Reached_Background")
            .get<Widget>(material.label)
            .setText(text::number(kept::itemCount(material.item)));
    for (const Offer& offer : offers) {
        bool suffices = true;
        for (const Material& material : materials) {
            auto& label = offer.cell->get<TextLabel>(material.label);
            // Having exactly the needed number suffices: 3 of 3 stays plain, 2 of 3 turns red.
            const bool isShort = kept::itemCount(material.item) < offer.row[material.needed].number();
            label.setText(offer.row[material.needed].text());
            // The default colour has to be set as well, because the label may still be red from an
            // earlier run.
            label.setTint(isShort ? tooFew : Colour{});
            // The loop doesn't stop at the first shortage, since the labels of the remaining
            // materials must still be filled in.
            suffices = suffices && !isShort;
        }
        // The two buttons stand in for each other; of these, only Button_01 has been given a
        // handler, so an offer he can't afford can't start an exchange.
        offer.cell->get<Widget>("Button_01").setVisible(suffices);
        offer.cell->get<Widget>("Button_02").setVisible(!suffices);
    }
}

// Fetches the counts anew before drawing. If that fails, the old numbers stay on the screen.
void RingPage::refresh()
{
    if (Actions::ItemInfoReq())
        showMaterials();
}

void RingPage::offerExchange(const Offer& offer)
{
    if (exchanged)
        return mylib::showAlert("本次活动您已经兑换过了，请下期再来");
    const Value name = global_data::equip[offer.row["item_id"]]["equip"];
    // Only the second handler exchanges; the first does nothing. The id is copied, so the handler
    // needs no reference to the offer while the question is open.
    mylib::showAlert(
        text::format("每期活动只能兑换1枚总冠军戒指，是否确认兑换%s", {name}), [] {},
        [this, id = offer.id] { exchange(id); });
}

void RingPage::exchange(int id)
{
    if (!Actions::TakeOptActivityRewardReq(event_ids::ring, id))
        return;
    const Value rewards = SceneManager::getKeepData("TakeOptActivityRewardRes");
    // An empty reply leaves the flag unset, so the user can try again.
    if (rewards.empty())
        return;
    exchanged = true;
    refresh();
    stage::runningScene()->add(get_gift_layer::create({{"items", rewards}}), heights::window);
}

void RingPage::openRuneStones()
{
    // The popup's constructor reads the first entry of this reply, so the request has to come
    // first and an empty reply mustn't open it.
    if (!Actions::TotalPayRewardInfoReq(RuneStonesLayer::type))
        return;
    if (SceneManager::getKeepData("TotalPayRewardInfoRes").empty())
        mylib::showAlert("活动已过期");
    else
        window.openPopup([] { return std::make_shared<RuneStonesLayer>(); });
}
