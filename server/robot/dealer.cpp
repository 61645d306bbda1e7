#include "server/robot/dealer.h"

#include <algorithm>
#include <functional>
#include <iterator>
#include <set>
#include <utility>

#include "foundation/data/gold_exchange.h"
#include "server/robot/manager.h"
#include "server/tables.h"

namespace server {

namespace {

constexpr int stores[]{0, 2, 3, 4, 5};
constexpr int daysAhead = 5;   // for which he buys things
constexpr double cheap = 0.99; // what he buys for gold or diamonds is worth that share of its price
constexpr double bargain = 2;  // and for what is worth so many times its price he saves
constexpr double hope = 50;    // diamonds that he thinks to find when he looks into a shop for the first time
constexpr int mostStars = 5;
constexpr int cards = 6; // of the lotto

bool isMoney(int currency)
{
    return currency == id::gold || currency == id::diamonds;
}

Value lot(const Value& thing, const Value& count)
{
    return Value::list({{{"res_id", thing}, {"res_val", count}}});
}

// Of one more purchase, by how many he has made today.
double nextPrice(const Value& prices, int made)
{
    return prices.at(std::min(std::size_t(made) + 1, prices.size()))["value"].number();
}

}

Dealer::Dealer(Manager& ownManager)
    : manager(ownManager)
{
}

// --- what he is offered

std::vector<Offer> Dealer::goodsOf(int store) const
{
    std::vector<Offer> found;
    for (const Value& goods : manager.ask("shop.ShopInfoReq", {{"shop_type", store}})["item_list"])
        if (!goods["has_buy"])
            found.push_back({"shop.BuyItemReq", {{"shop_type", store}, {"cell_id", goods["cell_id"]}},
                goods["price_type"].integer(), goods["price"].number(),
                lot(goods["item_id"], goods["item_num"])});
    return found;
}

void Dealer::lookForProps(std::vector<Offer>& found) const
{
    const Value props = manager.ask("diamond_shop.DiamondShopInfoReq");
    for (const Value& prop : props["item_cfg_list"]) {
        const int made = find(props["data_list"], "key", prop["id"].number())["value"].integer();
        found.push_back({"diamond_shop.BuyItemReq", {{"item_id", prop["id"]}}, id::diamonds,
            nextPrice(prop["item_prices"], made), lot(prop["item_id"], prop["item_number"])});
    }
    for (const Value& offer : manager.ask("activity.LotteryCardInfoReq")["shop_item_vec"])
        found.push_back({"activity.LotteryExchangeReq", {{"id", offer["id"]}}, id::lottoSlips,
            offer["total_price"].number(), lot(offer["item_id"], offer["num"])});
}

void Dealer::lookForGold(std::vector<Offer>& found) const
{
    const Value user = manager.user().info(), today = manager.user().today();
    const auto add = [&](const char* type, std::string_view prices, const char* made, const Value& things) {
        found.push_back({"user.BuyUserAttrReq", {{"type", type}}, id::diamonds,
            double(price(prices, today[made].integer())), things});
    };
    add("kBuyCoin", "diamond_buying_gold_buying", "buy_coin_count",
        lot(id::gold, gold_exchange::goldEach(user["level"].number())));
    add("kBuyActionPoint", "diamond_buying_move_buying", "buy_action_point_count",
        lot(id::actionPoints, table("diamond")["action_cost"]["movement"]));
}

// Packs for VIPs, the carnival's sales, and the fund, which pays back as he rises.
void Dealer::lookForPacks(std::vector<Offer>& found) const
{
    const auto isOpen = [vip = manager.user().info()["vip_level"].number()](
                            const Value& offer) { return vip >= offer["vip_level"].number(); };
    const Value bought = manager.ask("vip_shop.VipShopInfoReq")["data_list"];
    for (const auto& [id, pack] : table("shop_vip").fields())
        if (isOpen(pack) && !find(bought, "key", Value(id).number()))
            found.push_back({"vip_shop.TakeShopItemReq", {{"id", Value(id).number()}}, id::diamonds,
                pack["price"].number(), amounts(pack["item_id"], pack["num"])});
    for (const Value& day : manager.ask("opt_open_server.OptOpenServerInfoReq")["data_list"])
        if (const Value row = table("newsever_daily_gift")[day["day_index"]];
            day["sale_item_state"] == Value(0))
            found.push_back({"opt_open_server.BuySaleItemReq", {{"day_index", day["day_index"]}},
                id::diamonds, row["price_sale"].number(), amounts(row["id_sale"], row["num_sale"])});
    if (const Value fund = table("operations_foundation")[1];
        isOpen(fund) && manager.ask("activity.ActivityInfoReq")["open_foundation"] == Value(0)) {
        const Value payments = Value::list();
        for (std::size_t n = 1; n <= fund["level"].size(); ++n)
            payments.push(amounts(fund["item"].at(n), fund["num"].at(n)).at(1));
        found.push_back(
            {"activity.BuyFoundationReq", Value::record(), id::diamonds, fund["cost"].number(), payments});
    }
}

std::vector<Offer> Dealer::allOffers() const
{
    std::vector<Offer> all;
    lookForGold(all);
    lookForProps(all);
    lookForPacks(all);
    for (const int store : stores)
        std::ranges::copy(goodsOf(store), std::back_inserter(all));
    return all;
}

void Dealer::comparePrices()
{
    for (const Offer& offer : allOffers())
        market.look(offer);
}

// --- what he wants of it

// Until they have their five stars.
int Dealer::fragmentsMissing(int player) const
{
    const Value card = table("player_data")[player], prices = table("star_num")[card["rank_id"]]["favor"],
                role = find(manager.user().list("role", "role_info_vec"), "role_template_id", player);
    int missing = -role["same_role_num"].integer();
    for (int star = role["stars"].integer(); star < mostStars; ++star)
        missing += prices.at(std::size_t(star) + 1).integer();
    return missing;
}

// Fragments and best seasons of those whom he supports, and of other things as many as he needs within some
// days.
bool Dealer::wants(int thing) const
{
    if (id::currencies.holds(thing))
        return true;
    if (id::players.holds(thing))
        return manager.supports(thing) && fragmentsMissing(thing) > 0;
    if (const int player = table("gp_player_data")[thing]["relation_id"].integer())
        return manager.supports(player) && manager.user().owns(player) && manager.user().count(thing) == 0
            && manager.user().role(player)["gp_list"].empty();
    const auto known = manager.ledger.things.find(thing);
    const double usedADay = known == manager.ledger.things.end() ? 0 : known->second.out / manager.ledger.day;
    return manager.user().count(thing) <= daysAhead * usedADay;
}

// What he wants of it is worth so many times its price. Nothing else does for a player what his best season
// does.
double Dealer::gainOf(const Offer& offer) const
{
    double worth = 0;
    for (const Value& thing : offer.things)
        if (const int id = thing["res_id"].integer(); wants(id))
            worth += market.worthOf(id) * thing["res_val"].number() * (id::peakCards.holds(id) ? bargain : 1);
    return worth / (market.worthOf(offer.currency) * offer.price);
}

int Dealer::spareDiamonds() const
{
    int spare = manager.user().count(id::diamonds);
    for (const auto& [purpose, price] : kept)
        spare -= price;
    return spare;
}

bool Dealer::canPay(const Offer& offer, double gain) const
{
    return offer.price <= (offer.currency == id::diamonds && gain < bargain
                   ? spareDiamonds()
                   : manager.user().count(offer.currency));
}

// The best first. For bargains that he can't pay yet he saves. Gives what he has gained, in diamonds: gold
// and diamonds are good for much else, other currencies only for what their shops have.
double Dealer::take(const std::vector<Offer>& offers, double leastGain)
{
    for (const Offer& offer : offers)
        market.look(offer);
    std::vector<std::pair<double, Offer>> good;
    for (const Offer& offer : offers)
        if (const double gain = gainOf(offer); gain >= leastGain || (gain > 0 && !isMoney(offer.currency)))
            good.emplace_back(gain, offer);
    std::ranges::stable_sort(good, std::greater(), &std::pair<double, Offer>::first);
    std::set<int> saved; // currencies
    double gained = 0;
    for (const auto& [gain, offer] : good) {
        if (saved.contains(offer.currency) || gainOf(offer) == 0)
            continue;
        if (canPay(offer, gain) && manager.does(offer.message, offer.request))
            gained
                += market.worthOf(offer.currency) * offer.price * (isMoney(offer.currency) ? gain - 1 : gain);
        else if (gain >= bargain && manager.user().count(offer.currency) < offer.price)
            saved.insert(offer.currency);
    }
    return gained;
}

// He asks a store for other goods as long as what he usually finds there is worth more than that costs.
void Dealer::search(int store, double leastGain)
{
    auto& [found, looks] = usual.try_emplace(store, hope, 1).first->second;
    for (;;) {
        const Value shown = manager.ask("shop.ShopInfoReq", {{"shop_type", store}});
        const bool isFree = shown["free_cnt_left"].integer() > 0;
        const int cost = isFree ? 0 : price("shopRefresh", shown["refresh_cnt"].integer());
        if ((!isFree && found / looks <= cost)
            || !manager.does("shop.RefreshListReq", {{"shop_type", store}}))
            return;
        found += take(goodsOf(store), leastGain);
        ++looks;
    }
}

void Dealer::takeOffers(double leastGain)
{
    take(allOffers(), leastGain);
    for (const int store : stores)
        search(store, leastGain);
}

void Dealer::takeBargains()
{
    takeOffers(bargain);
}

void Dealer::takeWhatIsCheap()
{
    takeOffers(cheap);
}

// --- what he has

double Dealer::wealth() const
{
    double sum = 0;
    for (const auto& [thing, count] : manager.ledger.held)
        sum += market.worthOf(thing) * count;
    return sum;
}

// --- the lotto

// What the next card costs, when he has turned so many today.
double Dealer::cardPrice(int turned) const
{
    const Value prices = table("lotto_flop");
    const bool isVip = manager.user().info()["vip_level"].integer() > 0;
    return prices[std::min(turned + 1, int(prices.size()))][isVip ? "flop_cost_v" : "flop_cost_v0"].number();
}

// What he can expect to win beyond that with cards of such a worth.
double Dealer::lottoGain(double worth, int turned) const
{
    double gain = 0;
    for (int n = 0; n < cards; ++n)
        gain += std::max(0.0, worth - cardPrice(turned + n));
    return gain;
}

// The prizes lie open until they are shuffled. So he has others dealt until they are good, and turns cards as
// long as those that are left are worth more than the next one costs.
void Dealer::playLotto()
{
    for (;;) {
        const Value game = manager.ask("activity.LotteryCardInfoReq")["lottery_info"];
        if (!game)
            return;
        double worth = 0;
        for (const Value& card : game["lottery_card_vec"])
            worth += market.worthOf(card["key"].integer()) * card["value"].number();
        const bool isOpen = game["lottery_card_vec"].at(1)["status"] == Value(0);
        if (isOpen)
            usualCard += (worth / cards - usualCard) / ++dealsSeen;
        const int turned = game["flop_count"].integer();
        const double gain = isOpen ? lottoGain(worth / cards, turned) : 0;
        const Value prices = table("lotto_diamond_cost");
        const double newCards
            = prices[std::min(game["lottery_refresh"].integer() + 1, int(prices.size()))]["cost"].number();
        if (lottoGain(usualCard, turned) - newCards > gain && manager.does("activity.LotteryRefreshReq"))
            continue;
        if (gain == 0 || !manager.does("activity.LotteryShuffleReq"))
            return;
        turnCards(worth, turned);
    }
}

void Dealer::turnCards(double worth, int turned)
{
    for (int place = 0; place < cards; ++place) {
        const double price = cardPrice(turned + place);
        if (worth / (cards - place) <= price || spareDiamonds() < price)
            return;
        const Value won = manager.ask("activity.LotteryFlopReq", {{"index", place}})["item_info"];
        if (!won)
            return;
        worth -= market.worthOf(won["item_template_id"].integer()) * won["item_count"].number();
    }
}

}
