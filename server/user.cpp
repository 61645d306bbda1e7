/*
 * Keeps what a user has in his records and changes it for the requests. The id of a thing decides
 * where its amount stands: in a field of its own for currencies, as separate records for
 * equipment, or as a number in a shelf's list. give() and pay() do the checks and side effects,
 * while add() just writes. Records are handles, so setting a field on what find(), info() or
 * thing() returns changes the user himself. Action points are stored relative to ap_start_time,
 * which is why they are read through count() and written through setActionPoints().
 */
#include "server/user.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numeric>
#include <stdexcept>

#include "server/learning.h"
#include "server/roles.h"
#include "server/tables.h"

namespace server {

namespace {

// A thing of which the records hold one total under a fixed field. pay() refuses with whenShort
// unless its caller names another refusal.
struct Currency {
    int id;
    std::string_view field;
    Refusal whenShort;
    bool inInfo = true; // a field of the user_info, or else one beside it
};
constexpr std::array<Currency, 15> currencies{{
    {id::gold, "coin", Refusal::notEnoughGold},
    {id::diamonds, "money", Refusal::notEnoughDiamonds},
    {id::honour, "honour", Refusal::notEnoughHonour, false},
    {id::prestige, "prestige", Refusal::notEnoughPrestige},
    {id::actionPoints, "action_point", Refusal::notEnoughActionPoints},
    {id::userExperience, "exp", Refusal::userLevelTooLow},
    {id::giftDiamonds, "gift_money", Refusal::notEnoughDiamonds},
    {id::peakCoins, "peak_coins", Refusal::notEnoughPeakCoins, false},
    {id::cityTokens, "sanguo_token", Refusal::notEnoughCityTokens},
    {id::channelDiamonds, "velmor_money", Refusal::notEnoughDiamonds},
    {id::channelGiftDiamonds, "velmor_gift_money", Refusal::notEnoughDiamonds},
    {id::refreshTickets, "refresh_tickets", Refusal::notEnoughRefreshTickets, false},
    {id::quizPoints, "quiz_points", Refusal::notEnoughQuizPoints, false},
    {id::guildCoins, "guild_coins", Refusal::notEnoughGuildCoins, false},
    {id::lottoSlips, "lotto_slips", Refusal::notEnoughLottoSlips, false},
}};

// Presents are spent first.
constexpr std::array diamondKinds{
    id::giftDiamonds, id::channelGiftDiamonds, id::diamonds, id::channelDiamonds};

// What else is counted stands in a list of its package, a record for each kind of thing.
struct Shelf {
    id::Range ids;
    std::string_view package, list, name, number;
    Refusal whenShort;
};
constexpr std::array<Shelf, 5> shelves{{
    {id::players, "role", "role_info_vec", "role_template_id", "same_role_num", Refusal::notEnoughFragments},
    {id::items, "item", "item_info_vec", "item_template_id", "item_count", Refusal::notEnoughItems},
    {id::souls, "skill", "skill_info_vec", "skill_template_id", "soul_num", Refusal::notEnoughSouls},
    {id::strategistFragments, "skill", "strategist_skill_vec", "skill_template_id", "soul_num",
        Refusal::notEnoughStrategistFragments},
    {id::sacredPieces, "healthcenter", "god_equip_list", "piece_id", "piece_num",
        Refusal::notEnoughGodPieces},
}};

// Of equipment each piece has a record of its own.
bool isEquipment(int id)
{
    return id::equipment.holds(id);
}

// Null means that the id is no currency; callers then go on to equipment or the shelves.
const Currency* currencyOf(int id)
{
    const auto* currency = std::ranges::find(currencies, id, &Currency::id);
    return currency == currencies.end() ? nullptr : currency;
}

// An id on no shelf is a mistake of the calling code, so it ends in a logic_error and not in a
// Refusal.
const Shelf& shelfOf(int id)
{
    const auto* shelf = std::ranges::find_if(shelves, [&](const Shelf& row) { return row.ids.holds(id); });
    if (shelf == shelves.end())
        throw std::logic_error(std::to_string(id) + " is nothing that a user counts");
    return *shelf;
}

// Messages have no room for larger numbers, and what is beyond them is lost.
int sum(int a, int b)
{
    // Added as doubles, because two amounts of 2,000,000,000 would overflow an int before they
    // could be limited.
    return Value(double(a) + b).integer();
}

// For whoever has had none of it.
Value firstOf(const Shelf& shelf, int id)
{
    if (shelf.package == "role")
        return newRole(id);
    // Starting at -1 lets the first soul pay for the skill: three souls of a new one leave
    // soul_num at 2.
    if (shelf.list == "skill_info_vec") // whose first soul is the skill itself
        return {{shelf.name, id}, {"level", 1}, {"exp", 0}, {shelf.number, -1}};
    return {{shelf.name, id}};
}

}

// Covers the same three kinds of storage as balance(), so an id that passes here doesn't make
// shelfOf() throw there.
bool isCounted(int id)
{
    return currencyOf(id) || isEquipment(id)
        || std::ranges::any_of(shelves, [id](const Shelf& shelf) { return shelf.ids.holds(id); });
}

Value addedUp(const Value& rewards)
{
    const Value sums = Value::list();
    for (const Value& reward : rewards) {
        // Merging {1, 5}, {2, 3}, {1, 7} gives {1, 12}, {2, 3}, in the order of first appearance.
        // The sums are built on copies, so the caller's rewards keep their amounts.
        if (const Value same = find(sums, "res_id", reward["res_id"].number()))
            same.set("res_val", sum(same["res_val"].integer(), reward["res_val"].integer()));
        else
            sums.push(reward.copy());
    }
    return sums;
}

Value find(const Value& list, std::string_view field, double number)
{
    const auto found = std::find_if(
        list.begin(), list.end(), [&](const Value& record) { return record[field].number() == number; });
    // The first match is returned as the stored record, not as a copy; callers write through it
    // and test the empty Value for "none".
    return found == list.end() ? Value() : *found;
}

Value ofToday(const Clock& clock, const Value& counts)
{
    const clocks::Date date = clock.date();
    // One number per date: 7 March 2031 becomes (2031 * 100 + 3) * 100 + 7 = 20310307.
    const Value day = (date.year * 100 + date.month) * 100 + date.day;
    // A record without a date differs as well, so a new one is stamped here. Clearing drops all
    // the counters at once, so none has to be reset by name.
    if (counts["date"] != day) {
        counts.clear();
        counts.set("date", day);
    }
    return counts;
}

User::User(World& ownWorld, std::string ownAccount, Value ownRecords)
    : world(ownWorld)
    , account(std::move(ownAccount))
    , records(std::move(ownRecords))
{
}

Value User::operator[](std::string_view package) const
{
    return world.open(account, records, package);
}

Value User::list(std::string_view package, std::string_view name) const
{
    return begun((*this)[package], name, Value::list());
}

Value User::info() const
{
    return begun((*this)["user"], "user_info", Value::record());
}

double User::newNumber(const Value& list, std::string_view field) const
{
    const Value last = (*this)["last_numbers"];
    // The stored number covers records that have been deleted, the loop those that got their
    // numbers elsewhere. With 7 stored and 5 the highest in the list, the next is 8.
    double number = last[field].number();
    for (const Value& record : list)
        number = std::max(number, record[field].number());
    last.set(field, ++number);
    return number;
}

int User::balance(int id) const
{
    if (const Currency* currency = currencyOf(id))
        return (currency->inInfo ? info() : (*this)["user"])[currency->field].integer();
    if (isEquipment(id)) {
        const Value pieces = list("equip", "equip_info_vec");
        // There is no stored total for equipment; its amount is the number of pieces with this
        // template.
        return int(std::count_if(pieces.begin(), pieces.end(),
            [&](const Value& piece) { return piece["equip_template_id"] == Value(id); }));
    }
    const Shelf& shelf = shelfOf(id);
    return find(list(shelf.package, shelf.list), shelf.name, id)[shelf.number].integer();
}

int User::count(int id) const
{
    const int amount = balance(id);
    // Regained points fill up to INIT_MOVE but don't cut what lies above it. With a limit of 100
    // and 20 regained, 30 stored count as 50, 90 as 100 and 130 as 130.
    if (id == id::actionPoints)
        return std::max(amount, int(std::min(amount + regained(), setting("INIT_MOVE"))));
    if (id != id::diamonds)
        return amount;
    // The kinds are read with balance(), since count(id::diamonds) would come back to this sum.
    return std::accumulate(diamondKinds.begin(), diamondKinds.end(), 0,
        [&](int all, int kind) { return sum(all, balance(kind)); });
}

void User::pay(int id, int amount) const
{
    const Currency* currency = currencyOf(id);
    pay(id, amount, currency ? currency->whenShort : shelfOf(id).whenShort);
}

void User::pay(int id, int amount, Refusal whenShort) const
{
    // A negative amount would turn the subtraction below into a gift.
    require(amount >= 0, Refusal::badRequest);
    // Tested before the first change, so a refused payment leaves the records as they were.
    require(count(id) >= amount, whenShort);
    if (id != id::diamonds)
        return add(id, -amount);
    // Paying 50 with 20 gift diamonds, no channel gifts and 100 diamonds takes 20, 0, 30 and 0.
    // The check above was made on the sum of these kinds, so the parts cover the amount.
    for (const int kind : diamondKinds) {
        const int part = std::min(amount, balance(kind));
        add(kind, -part);
        amount -= part;
    }
}

void User::give(int id, int amount) const
{
    if (amount == 0)
        return; // or he would meet the thing for the first time
    // A running total of gold received; pay() goes straight to add(), so spending doesn't lower
    // it.
    if (id == id::gold)
        (*this)["task"].set("gold_earned", (*this)["task"]["gold_earned"].number() + amount);
    // Experience may raise the level, and addExperience() then calls give() again for action
    // points. That ends there, as action points take the last branch.
    if (id == id::userExperience)
        addExperience(amount);
    else if (isEquipment(id))
        addEquipment(id, amount);
    else
        add(id, amount);
    // Comes after add(), so that the new fragments are already counted.
    if (id::strategistFragments.holds(id))
        learnStrategistSkills(*this);
}

Value User::give(const Value& rewards) const
{
    // Rewards are given in order, so when equipment is refused, the entries before it have been
    // given already.
    for (const Value& reward : rewards)
        give(reward["res_id"].integer(), reward["res_val"].integer());
    return rewards;
}

Value User::giveWhatFits(const Value& rewards) const
{
    const Value came = Value::list();
    for (const Value& reward : rewards) {
        const int id = reward["res_id"].integer(), amount = reward["res_val"].integer();
        // The places are counted anew for each reward. With 3 free, two pieces of one kind and two
        // of another come as 2 and 1.
        const int fitting = isEquipment(id) ? std::min(amount, freePlaces()) : amount;
        give(id, fitting);
        if (fitting > 0)
            came.push({{"res_id", id}, {"res_val", fitting}});
    }
    return came;
}

// Old bags may hold more than they have places for.
int User::freePlaces() const
{
    const int places = (*this)["equip"]["max_equip_count"].integer();
    // Without the floor at 0, 102 pieces in 100 places would make giveWhatFits() hand on an amount
    // of -2.
    return std::max(0, places - int(list("equip", "equip_info_vec").size()));
}

// give() asks this for equipment alone. Whoever wants the stack limit of an item kept has to call
// it before giving; what is neither equipment nor in the item table has no limit here.
void User::needsRoom(int id, int amount) const
{
    if (isEquipment(id))
        require(freePlaces() >= amount, Refusal::equipmentBagIsFull);
    else if (const Value item = table("item")[id])
        require(count(id) + amount <= item["STACK"].integer(), Refusal::itemStackIsFull);
}

Value User::items(bool (*wanted)(int id)) const
{
    const Value items = Value::list();
    // Spent items keep their record with a count of 0, so these are left out.
    for (const Value& item : list("item", "item_info_vec"))
        if (item["item_count"].number() > 0 && wanted(item["item_template_id"].integer()))
            items.push(item);
    return {{"item_info_vec", items}};
}

// Writes without checking, and takes negative amounts from pay(). Action points go another way,
// because their stored number isn't the one that the user has.
void User::add(int id, int amount) const
{
    if (id == id::actionPoints)
        return setActionPoints(count(id) + amount);
    if (const Currency* currency = currencyOf(id))
        return (currency->inInfo ? info() : (*this)["user"]).set(currency->field, sum(balance(id), amount));
    const Value record = thing(id);
    const std::string_view number = shelfOf(id).number;
    record.set(number, sum(record[number].integer(), amount));
}

Value User::thing(int id) const
{
    const Shelf& shelf = shelfOf(id);
    const Value things = list(shelf.package, shelf.list);
    // Looked up again after the push, so that the caller gets the record that stands in the list.
    if (!find(things, shelf.name, id))
        things.push(firstOf(shelf, id));
    return find(things, shelf.name, id);
}

void User::addEquipment(int id, int amount) const
{
    // Room for the whole amount is required before the first piece is added, so it is all or none.
    needsRoom(id, amount);
    const Value pieces = list("equip", "equip_info_vec");
    for (; amount > 0; --amount)
        pieces.push({{"equip_id", newNumber(pieces, "equip_id")}, {"equip_template_id", id}, {"level", 0}});
    if (freePlaces() == 0) // what matches bring from now on is lost, so he is warned
        push("notify.GameInfoNotify", {{"euqip_bag_full", true}});
}

void User::addExperience(int amount) const
{
    const Value user = info();
    const int before = user["level"].integer();
    int level = before;
    double experience = user["exp"].number() + amount;
    // Captures level by reference, so each call reads the row of the level reached so far.
    const auto needed = [&] { return table("exp")[level]["exp"].number(); };
    // If level 5 needs 100 and level 6 needs 150, then 80 points and 200 more lead to level 7 with
    // 30 left over.
    for (; level < setting("MAX_USER_LEVEL") && experience >= needed(); ++level)
        experience -= needed();
    // The limit matters at MAX_USER_LEVEL, where the loop stops although there may be more than
    // enough; below it the remainder is smaller anyway.
    user.set("exp", std::min(experience, needed()));
    if (level == before)
        return;
    user.set("level", level);
    give(id::actionPoints, (level - before) * int(setting("LEVEL_UP_MOVE")));
    // The table holds the increase for each level, not the total, so going from 5 to 7 adds rows 6
    // and 7.
    for (int reached = before + 1; reached <= level; ++reached)
        user.set(
            "salary_cap", user["salary_cap"].number() + table("salarycap")[reached]["salary_cap"].number());
    learnTactics(*this);
    learnStrategistSkills(*this);
    push("notify.GameInfoNotify", {{"new_level", level}});
}

bool User::owns(int id) const
{
    // A record alone proves nothing, since collected fragments begin one too; signing is what sets
    // the stars.
    return find(list("role", "role_info_vec"), "role_template_id", id)["stars"].number() > 0;
}

Value User::role(int id) const
{
    require(owns(id), Refusal::playerNotSigned);
    return find(list("role", "role_info_vec"), "role_template_id", id);
}

void User::sign(int id) const
{
    // Takes over a record that fragments have begun, so they are kept. Ask owns() first, because
    // signing again would put the stars back to the card's.
    const Value role = thing(id);
    role.set("stars", table("player_data")[id]["start_star"]);
    updateAttributes(role);
}

bool User::isTraining(int id) const
{
    // Goes through role(), so a player who isn't signed is refused here and not reported as free.
    return role(id)["role_status"] == Value("kUpdateTastics");
}

Value User::freeRole(int id) const
{
    require(!isTraining(id), Refusal::playerInTraining);
    return role(id);
}

Value User::told(const Value& role) const
{
    // A copy, or the lists added below would be stored with the role.
    const Value all = role.copy(), wearer = role["role_template_id"];
    const auto worn = [&](std::string_view package, std::string_view things) {
        const Value his = Value::list();
        for (const Value& thing : list(package, things))
            if (thing["role_template_id"] == wearer)
                his.push(thing);
        return his;
    };
    all.set("equipped_info_vec", worn("equip", "equip_info_vec"));
    all.set("baskball_skill_vec", worn("skill", "skill_info_vec"));
    return all;
}

Value User::lineup(std::string_view type) const
{
    for (const Value& team : list("team", "team_info_vec"))
        if (team["team_type"] == Value(type))
            return team;
    throw Refusal::noSuchLineup;
}

// A lineup holds only ids; how far the user has come with a tactic or a skill stands with these.
Value User::toldLineup(const Value& lineup) const
{
    // The levels are filled into a copy, since in the stored lineup they would be outdated after
    // the next upgrade.
    const Value team = lineup.copy();
    for (const Value& tactic : team["tactics_info_vec"])
        tactic.set("level",
            find(list("tactics", "tactics_info_vec"), "tactics_id", tactic["tactics_id"].number())["level"]);
    if (const Value skill = team["coach_skill_info"])
        skill.set("level",
            find(list("skill", "strategist_skill_vec"), "skill_template_id",
                skill["skill_template_id"].number())["level"]);
    return team;
}

bool User::hasUnlocked(int part) const
{
    return info()["level"].number() >= table("unlock")[part]["level"].number();
}

void User::needsUnlocked(int part) const
{
    require(hasUnlocked(part), Refusal::userLevelTooLow);
}

double User::now() const
{
    return double(world.clock.now());
}

Value User::today() const
{
    return ofToday(world.clock, (*this)["today"]);
}

int User::vipAllows(std::string_view column) const
{
    return table("vip_function")[info()["vip_level"].number()][column].integer();
}

void User::buyToday(std::string_view counter, int allowed, std::string_view prices, int more) const
{
    const int made = today()[counter].integer();
    // Compared by subtraction, so a huge `more` can't overflow. With 5 allowed and 3 made, up to 2
    // pass.
    require(more > 0 && more <= allowed - made, Refusal::noPurchasesLeftToday);
    pay(id::diamonds, price(prices, made, more));
    // Counted after the payment, so a refusal for lack of diamonds uses up no purchase.
    today().set(counter, made + more);
}

void User::push(std::string_view message, const Value& fields) const
{
    world.pushes.push_back({account, std::string(message), fields});
}

double User::regained() const
{
    const double passed = double(world.clock.now()) - info()["ap_start_time"].number();
    // Only whole intervals count: at 1 point per 300 seconds, 650 seconds give 2. There is no
    // upper limit here; count() applies it.
    return std::floor(passed / setting("MOVE_RESTORE_INTERVAL")) * setting("MOVE_RESTORE_POINT");
}

// The client adds to the points that it was last told what has been regained since `ap_start_time`, up to a
// limit. So we keep them without that part, which can take them below 0.
void User::setActionPoints(int points) const
{
    // With a limit of 100 and 20 regained, 15 points are stored as -5, and count() makes 15 of
    // them again. From the limit upwards nothing is regained, so the number is stored as it is.
    info().set("action_point", points < setting("INIT_MOVE") ? points - regained() : points);
}

void User::restartActionPoints() const
{
    // Read before ap_start_time moves, as the regained part is reckoned from it.
    const int points = count(id::actionPoints);
    const auto interval = setting("MOVE_RESTORE_INTERVAL");
    const auto now = double(world.clock.now());
    // Keeps the interval that has begun: 650 seconds at 300 each leave 50, so the new start lies
    // 50 seconds back and the next point comes no later. At the limit the clock starts from now.
    const double begun
        = points < setting("INIT_MOVE") ? std::fmod(now - info()["ap_start_time"].number(), interval) : 0;
    info().set("ap_start_time", now - begun);
    info().set("ap_elapse_time", begun);
    info().set("action_point", points);
}

}
