/*
 * Shows the New Year's pages as rows built from tables and from replies of the server, and handles
 * the claims and purchases made there. A page fills itself in its constructor: it reads the state
 * first, adds the rows, then lines them up. Claims and purchases go to the server before anything
 * changes on the screen. The counts of red bags and firecrackers live in the window, so that what
 * is claimed on one page can be spent in the shop.
 */
#include "events/seasons/new_year_pages.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "core/clock.h"
#include "core/text.h"
#include "engine/layouts/layout.h"
#include "events/claims.h"
#include "events/seasons/rewards.h"
#include "events/seasons/sheet_layer.h"
#include "foundation/data/event_ids.h"
#include "foundation/data/global_data.h"
#include "foundation/data/table_cells.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/mylib.h"
#include "foundation/tips/tips_layer.h"
#include "protocol/actions/events.h"
#include "protocol/actions/user.h"

namespace {

using claims::State;

constexpr double rowGap = 6;

constexpr std::string_view redBagText = "红包获取方式\n\n"
                                        "1、活动时间内，每天登录游戏可领取红包，还有钻石等好礼。\n\n"
                                        "2、活动时间内，赢下精英赛可获得红包。";
constexpr std::string_view firecrackerText
    = "鞭炮获取方式\n\n活动时间内，在球探中心使用钻石召唤球员必得【鞭炮】。";
constexpr std::string_view rankingText = "排位赛排名奖励\n\n"
                                         "第1名：限量版定制球衣\n"
                                         "第2-9名：钻石x2000、高级经验药水x50、金币x1000000\n"
                                         "第10-99名：钻石x1000、高级经验药水x30、金币x500000\n"
                                         "第100-499名：钻石x500、高级经验药水x20、金币x300000\n"
                                         "第500-999名：钻石x300、高级经验药水x10、金币x200000\n"
                                         "第1000-2000名：钻石x100、高级经验药水x5、金币x100000";

// Fractions of a second are cut off, and the date is that of the device's time zone, not of the
// server's.
clocks::Date dateOf(double time)
{
    return clocks::date(std::int64_t(time), clocks::Zone::device);
}

void showSheet(std::string_view text)
{
    stage::runningScene()->add(
        std::make_shared<SheetLayer>("NY_Reward.json", "bg/Label_2", text), heights::popup);
}

}

// --- a gift for each day

SpringDaysPage::SpringDaysPage(NewYearLayer& shownIn)
    : EventPage("NY_Activitie_Check_In.json")
    , window(shownIn)
{
    // One second earlier, so that an event which ends at midnight ends on its last day.
    const clocks::Date end
        = dateOf(global_data::activitie_mode[std::to_string(event_ids::springDays)]["end"].number() - 1);
    get<Widget>("Image/Label_3")
        .setText(text::format("活动截止时间:%d月%d日 %d:%d 分", {end.month, end.day, end.hour, end.minute}));
    for (const auto& [day, gift] : global_data::inOrder(global_data::newyear))
        addDay(day, gift);
    get<ScrollView>("ScrollView_Check_In").lineUp(rowGap);
}

// The server counts the days from 0, the page from 1: an index of 0 is day 1.
int SpringDaysPage::today() const
{
    return window.activities["spring_cur_index"].integer() + 1;
}

bool SpringDaysPage::isTaken(int day) const
{
    return claims::isTaken(window.activities["spring_award_status"], day);
}

bool SpringDaysPage::hasNews() const
{
    // The index may run past the table. With 7 gifts and an index of 9, today() is 10, but the
    // loop ends at day 7, as later days have nothing to claim.
    const int last = std::min(today(), int(global_data::newyear.size()));
    for (int day = 1; day <= last; ++day)
        if (!isTaken(day))
            return true;
    return false;
}

// Days that he has missed can still be taken.
void SpringDaysPage::addDay(int day, const Value& gift)
{
    const auto row = layouts::get("NY_Activitie_Check_In_Unit.json");
    row->get<Widget>("Label_Day_0").setText(text::format("第 %d 天", {day}));
    // The table keeps things and counts in two cells that belong together by position; here they
    // become one list of rewards.
    const Value rewards = claims::rewards(global_data::cells(gift["item"]), global_data::cells(gift["num"]));
    seasons::showRewards(*row, rewards);
    auto& button = row->get<Widget>("Button_Receive");
    button.onTap([this, day, rewards, &button] { claim(day, rewards, button); });
    // Whether a gift is taken is asked first, then whether its day has come. On day 3, an untaken
    // gift of day 2 can be claimed and that of day 4 is out of reach.
    claims::show(button,
        isTaken(day)        ? State::claimed
            : day > today() ? State::outOfReach
                            : State::claimable);
    get<ScrollView>("ScrollView_Check_In").add(row);
}

void SpringDaysPage::claim(int day, const Value& rewards, Widget& button)
{
    // The request counts days from 0, so day 1 is sent as 0. When it fails, the row stays
    // claimable.
    if (!Actions::GetSpringGiftReq(day - 1))
        return;
    // The new status replaces the old one in the window's activities, which isTaken and hasNews
    // read. It has to be there before markNews, or this day would still count as news.
    window.activities.set("spring_award_status", SceneManager::getKeepData("GetSpringGiftRes"));
    claims::show(button, State::claimed);
    // The shop works with the window's own counts, so red bags and firecrackers among the gifts
    // have to be added there as well.
    window.countIn(rewards);
    claims::receive(rewards);
    window.markNews();
    Actions::currencyReq(Value::list());
}

// --- the shop

RedBagPage::RedBagPage(NewYearLayer& shownIn)
    : EventPage("NY_Activitie_Red_Bag.json")
    , window(shownIn)
{
    // Taken from the window rather than from the kept items, so that the labels agree with what
    // buy checks.
    get<Widget>("Label_Red_Bag_Number").setText(text::number(window.redBagCount));
    get<Widget>("Label_Red_Boom_Number").setText(text::number(window.itemBoomCount));
    const Value event = global_data::activitie_mode[event_ids::shopForItems];
    get<Widget>("Image/Label_1").setText("活动时间：" + period(event["start"], event["end"]));
    // Exchanging has a later limit of its own, display_end, while the line above ends with the
    // event itself.
    get<Widget>("Image/Label_2").setText("兑换时间：" + period(event["start"], event["display_end"]));
    get<Widget>("Button_Receive_0").onTap([] { showSheet(redBagText); });
    get<Widget>("Button_Red_Boom_Receive_0").onTap([] { showSheet(firecrackerText); });
    // Read before the rows are added, since addGoods calls showButton, which needs the counts.
    for (const Value& record : SceneManager::getKeepData("OptShopInfoRes"))
        bought[record["key"].integer()] = record["value"].integer();
    for (const auto& [id, goods] : global_data::inOrder(global_data::operations_shop))
        addGoods(id, goods);
    get<ScrollView>("ScrollView_Level_Up").lineUp(rowGap);
}

void RedBagPage::addGoods(int id, const Value& goods)
{
    const auto row = layouts::get("NY_Activitie_Red_Bag_Unit.json");
    auto& icon = row->get<Widget>("Background_Icon_1");
    claims::showReward(icon, goods["item_id"]);
    icon.get<Widget>("num").setText(goods["num"].text());
    // A count is shown for two or more; a single thing stands without a number.
    icon.get<Widget>("num").setVisible(goods["num"].number() > 1);
    row->get<Widget>("Text_2").setText("消耗:" + goods["total_price"].text("0"));
    row->get<Widget>("Text_Boom").setText("消耗:" + goods["total_price2"].text("0"));
    auto& button = row->get<Widget>("Button_Receive");
    button.onTap([this, id, goods, &button] { buy(id, goods, button); });
    showButton(id, goods, button);
    get<ScrollView>("ScrollView_Level_Up").add(row);
}

void RedBagPage::showButton(int id, const Value& goods, Widget& button)
{
    // With a limit of 2, counts of 0 and 1 leave the button as it is, and 2 makes it sold out.
    // Goods without a record start at 0.
    if (bought[id] >= goods["times"].integer())
        claims::show(button, State::outOfReach, "售空");
}

// Goods may cost both red bags and firecrackers. Both are checked against the window's counts
// before the request, and the first one lacking decides which tip appears.
void RedBagPage::buy(int id, const Value& goods, Widget& button)
{
    const double redBags = goods["total_price"].number(), firecrackers = goods["total_price2"].number();
    if (window.redBagCount < redBags)
        return tips_layer::createFadeTips("新年红包不足，赶紧去收集吧。");
    if (window.itemBoomCount < firecrackers)
        return tips_layer::createFadeTips("新年鞭炮不足，赶紧去收集吧。");
    if (!Actions::BuyXmasItemReq(id))
        return;
    tips_layer::createGetCodeTips(
        Value::list({Value{{"res_id", goods["item_id"]}, {"res_val", goods["num"]}}}));
    // Counted before showButton, so that the last permitted purchase closes the row at once.
    ++bought[id];
    showButton(id, goods, button);
    // The window's counts are lowered by hand, as nothing here reads them anew. Without this the
    // next purchase would be checked against what has already been spent.
    window.redBagCount -= redBags;
    window.itemBoomCount -= firecrackers;
    window.upBagCount();
}

// --- the ranking

RankingPage::RankingPage(NewYearLayer&)
    : EventPage("NY_Activitie_Game.json")
{
    get<Widget>("Label_People_0")
        .setText("　　活动结束时，将按照排位赛的排名发放奖励。第一名可获得定制球衣一件，获奖玩家会收到游戏内"
                 "邮件。");
    get<Widget>("Label_People_0_1")
        .setText("　　活动结束后，第1名会在邮件中收到正品球衣兑换券，使用后凭兑换码在官方商城领取定制球衣。"
                 "第2-2000名的奖励通过邮件发放。活动详情请留意游戏公告。");
    get<Widget>("Button_Receive").onTap([] { showSheet(rankingText); });
}

// --- a reward for what is paid each day

DailyRechargePage::DailyRechargePage(NewYearLayer& shownIn)
    : EventPage("NY_Activitie_Recharge.json")
    , window(shownIn)
    , days(mylib::sorted(claims::payRecords(true),
          [](const Value& a, const Value& b) { return a["start"].number() < b["start"].number(); }))
{
    // Without records there is no first or last day to read the period from, so the page keeps the
    // texts of its layout.
    if (days.empty())
        return;
    // The records are sorted by their start and count from 1, so the first opens the period and
    // the last closes it.
    const double start = days.at(1)["start"].number(), close = days.at(days.size())["close"].number();
    const clocks::Date from = dateOf(start), to = dateOf(close);
    // A day that has begun counts as a whole one: a span of 6.5 days is shown as 7.
    get<Widget>("Image/Label")
        .setText(text::format("活动时间:%d月%d日 %d:%d - %d月%d日 %d:%d（%d天）",
            {from.month, from.day, from.hour, from.minute, to.month, to.day, to.hour, to.minute,
                std::ceil(clocks::days(std::int64_t(start), std::int64_t(close), clocks::Zone::device))}));
    for (const Value& record : days)
        addDay(record);
    get<ScrollView>("ScrollView_Recharge").lineUp(rowGap);
}

void DailyRechargePage::addDay(const Value& record)
{
    const auto row = layouts::get("NY_Activitie_Recharge_Unit.json");
    const clocks::Date date = dateOf(record["start"].number());
    row->get<Widget>("Label_Day").setText(text::format("%d月%d日", {date.month, date.day}));
    // Of a record's rewards the first is the one shown; claim takes the same one, so the two must
    // stay alike.
    const Value reward = record["reward_list"].at(1);
    seasons::showRewards(*row, reward["item_list"]);
    auto& button = row->get<Widget>("Button_Receive");
    button.onTap([this, record, &button] { claim(record, button); });
    // The state comes with the record from the server, so nothing is worked out from dates here.
    claims::showTold(button, reward["state"]);
    get<ScrollView>("ScrollView_Recharge").add(row);
}

void DailyRechargePage::claim(const Value& record, Widget& button)
{
    const Value reward = record["reward_list"].at(1);
    // Both the reward's id and the round of its record are needed to name what is claimed. A
    // failed request leaves the record and the button unchanged.
    if (!Actions::GetTotalPayRewardReq(reward["id"], record["round"]))
        return;
    reward.set("state", 2);
    claims::show(button, State::claimed);
    // What is counted and shown comes from the reply, not from the list in the row.
    const Value rewards = SceneManager::getKeepData("GetTotalPayRewardRes");
    window.countIn(rewards);
    tips_layer::createGetCodeTips(rewards);
    Actions::currencyReq();
}
