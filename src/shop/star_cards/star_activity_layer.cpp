/*
 * Shows the event with its ranking, prizes and countdowns, and carries out its single and tenfold
 * draws. Everything is filled from one kept record, which the constructor and takeInfo() read
 * under infoKey. A draw leaves its reply under the same key, so that after the results are closed
 * the information has to be asked for again before it is read. The prices come from the draw
 * table, and a frame handler keeps the countdowns and the buttons up to date.
 */
#include "shop/star_cards/star_activity_layer.h"

#include <string>
#include <utility>

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/widgets/scroll_view.h"
#include "foundation/data/global_data.h"
#include "foundation/effects/effects.h"
#include "foundation/popups/rule_layer.h"
#include "foundation/popups/ui_property.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/controls.h"
#include "foundation/screens/mylib.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/game_texts.h"
#include "foundation/user/user_data.h"
#include "protocol/actions/shops.h"
#include "protocol/actions/user.h"
#include "shop/scouting/draw_results_layer.h"
#include "shop/star_cards/star_reward.h"

namespace {

constexpr std::string_view infoKey = "limitcard.CardInfoRes";
constexpr int singleDraw = 5, tenDraw = 6; // kinds
constexpr int day = 86400;                 // seconds
constexpr int placesShown = 20, rewards = 3;
constexpr double placeGap = 0.6; // in places' heights
constexpr int ownGround = 30;    // opacity

// As much as the scouts take for a draw of that size.
double priceOf(int kind)
{
    // The kinds 5 and 6 fall on the rows 3 and 4 of the table: for tenDraw it is 3 + 6 - 5 = 4.
    constexpr int diamondDraw = 3;
    return global_data::draw[diamondDraw + kind - singleDraw]["diamond"].number();
}

int secondsUntilFree(const Value& info)
{
    // Without a record for the single draw the result is 0, which the screen treats as a free
    // draw.
    for (const Value& record : info["card_info_vec"])
        if (record["draw_card_type"].integer() == singleDraw)
            return record["timeout"].integer();
    return 0;
}

Value cycle(const Value& info)
{
    return global_data::limit_star_points2[info["cycle_id"]];
}

// An empty entry is a place that nobody holds: it gets the waiting text in red and no points. The
// places are filled again with each new ranking, so every property is set both ways; otherwise the
// red or the ground of the user's own place would stay behind.
void fillPlace(Widget& place, int number, const Value& entry, bool isOwn)
{
    auto& name = place.get<TextLabel>("Name");
    auto& points = place.get<TextLabel>("Rank");
    place.setOpacity(isOwn ? ownGround : 0);
    name.setText(
        text::format("%d. %s", {number, entry ? entry["user_info"]["user_name"].text() : "虚位以待......"}));
    name.setColour(entry ? points.style().colour : mylib::redColor);
    points.setText(entry["rank_param"].text());
    points.setVisible(bool(entry));
}

}

// Members are initialised in the order in which the class declares them. info has to stay the
// first, since the cycle, both countdowns and the stars are read from it.
StarActivityLayer::StarActivityLayer()
    : BasicLayer("Limit_SuperStar.json")
    , info(SceneManager::getKeepData(infoKey))
    , shownCycle(info["cycle_id"])
    , remaining(info["surplus_time"].number())
    , untilFree(secondsUntilFree(info))
    , stars(*this, mylib::split(cycle(info)["show_playerid"].text(), ","))
    , single(get<Widget>("Draw_Free"))
    , ten(get<Widget>("Draw_Diamond"))
{
    cUIProperty::createUserPropertyOn(*this);
    inMiddle(get<Node>("Panel_Light"), cFX::createSuperStar());
    get<Widget>("Button_close").onTap([] { SceneManager::tranforScene(scene_mode::main); });
    get<Widget>("Rule").onTap([this] { make<RuleLayer>("限时巨星活动说明", global_data::limit_star_rule); });
    // Whether the draw is free is decided at the tap and not here, as the countdown may have run
    // out in the meantime.
    single.onTap([this] { drawCards(singleDraw, untilFree.left() > 0 ? priceOf(singleDraw) : 0); });
    ten.onTap([this] { drawCards(tenDraw, priceOf(tenDraw)); });

    get<Widget>("Activitie_Time/Time_Label").setText(info["duration_data"].text());
    get<Widget>("Draw_Diamond/Dec").setText(text::number(priceOf(tenDraw)));
    auto& ranking = get<ScrollView>("ScrollView");
    for (int n = 0; n < placesShown; ++n) {
        places.push_back(layouts::get("Limit_SuperStar_Unit.json"));
        ranking.add(places.back());
    }
    ranking.lineUp(placeGap * places.front()->size().height);
    showRanking();
    showRewards();
    showTimes();
    everyFrame([this](const Tick&) {
        // The exchange remembers the time of this frame and yields that of the last one, so the
        // texts are set again only when the server's time has moved on.
        if (const double now = cUserData::serverNow(); std::exchange(second, now) != now)
            showTimes();
    });
}

// Countdowns begin when the answer comes, whatever lies over the screen then.
void StarActivityLayer::updateUI(std::string_view event, const Value&)
{
    if (event == "toldAnew")
        takeInfo();
}

// Starts both countdowns afresh from the new record. The stars and the prizes are left alone: they
// depend on the cycle and are filled by the constructor.
void StarActivityLayer::takeInfo()
{
    info = SceneManager::getKeepData(infoKey);
    remaining = Countdown(info["surplus_time"].number());
    untilFree = Countdown(secondsUntilFree(info));
    showRanking();
    showTimes();
}

bool StarActivityLayer::showAnew()
{
    // In another cycle the stars and prizes on this screen would be the wrong ones, so it can be
    // shown again only while the cycle is the same.
    return info["cycle_id"] == shownCycle;
}

void StarActivityLayer::showRanking()
{
    const Value own = info["self_rank_info"], entries = info["rank_info_vec"];
    get<Widget>("Label_MinDec01/Value").setText(text::number(own["rank"].number()));
    get<Widget>("Label_MinDec02/Value").setText(text::number(own["rank_param"].number()));
    // Places count from 1, in the list as in the user's rank. A rank of 0 or above 20 equals no n,
    // and then no row is marked as his own.
    for (int n = 1; n <= placesShown; ++n)
        fillPlace(*places[std::size_t(n - 1)], n, entries.at(std::size_t(n)), n == own["rank"].integer());
}

void StarActivityLayer::showRewards()
{
    const Value row = cycle(info);
    for (int n = 1; n <= rewards; ++n) {
        const auto told = [&row, n](std::string_view column) { return row[column].at(std::size_t(n)); };
        showStarReward(
            get<TextLabel>(text::format("Label_Dec%02d/Dec", {n})), told("item"), told("name"), told("num"));
    }
}

// --- time

// When the event is over no draw will be free any more.
void StarActivityLayer::showTimes()
{
    // A wait of 0 can mean a free draw or the end of the event, which is why the price below asks
    // isOver() as well.
    const int left = remaining.left(), wait = isOver() ? 0 : untilFree.left();
    for (Widget* const button : {&single, &ten})
        if (isOver() && button->touchable())
            setAvailable(*button, false);
    get<Widget>("Activitie_Time_2/Time_Label")
        .setText(isOver() ? "活动结束" : Global_Config::getTimerShow(left, left < day, true));
    single.get<Widget>("Free_Time").setVisible(wait > 0);
    single.get<Widget>("Free_Time_Value").setText(Global_Config::getTimerShow(wait, true));
    single.get<Widget>("Dec_0").setText(wait > 0 || isOver() ? text::number(priceOf(singleDraw)) : "免费");
}

// --- draws

void StarActivityLayer::drawCards(int kind, double price)
{
    if (isOver())
        return mylib::showAlert("活动结束");
    // A free draw comes with the price 0 and passes here even when the user has no diamonds.
    if (price > cUserData::diamonds())
        return tips_layer::createFadeTips("钻石不足");
    if (!Actions::DrawCardRes(kind == singleDraw ? "kDiamondLimitOneDraw" : "kDiamondLimitTenDraw"))
        return;
    const Value reply = SceneManager::getKeepData(infoKey); // it takes the place of the information
    // Only a single draw starts the wait for the next free one; after ten at once untilFree runs
    // on as it was.
    if (const Value record = reply["card_info"]; record["draw_card_type"].integer() == singleDraw)
        untilFree = Countdown(record["timeout"].number());
    showTimes();
    const auto again = [this, kind, price] {
        setVisible(false);
        drawCards(kind, price);
    };
    DrawResultsLayer::open(kind, scouting::drawnIn(reply), again, [this] { closeResults(); });
    Actions::currencyReq(Value::list()); // last: should it fail, the alert lies above the results
}

void StarActivityLayer::closeResults()
{
    setVisible(true);
    // When the request fails, the old information and ranking stay. The key then still holds the
    // reply to the draw, which must not be taken for information.
    if (!Actions::CardInfoReq())
        return;
    info = SceneManager::getKeepData(infoKey);
    showRanking();
}
