// What the manager makes of his players: who plays, what they learn, drink, wear and carry.
#include <algorithm>
#include <functional>
#include <utility>

#include "core/text.h"
#include "foundation/data/tactic_rules.h"
#include "server/handlers.h"
#include "server/robot/manager.h"
#include "server/roles.h"
#include "server/tables.h"

namespace server {

namespace {

constexpr double fresh = 130; // a player's bar is green: from 120 on it is yellow
constexpr std::size_t starterPlaces = 5, places = 10;
constexpr int bestRank = 1, fragmentsOfStar = 100;
constexpr int enoughPlaces = 15;           // for equipment
constexpr std::size_t copiesKept = 3;      // of god equipment, for refining
constexpr double tooDear = 10, step = 0.1; // prices of salary, in attribute points; see fieldBetterPlayers
constexpr double benchCounts = 0.2;        // as much as the starters
constexpr double habit = 1.05;             // he exchanges a starter only for somebody clearly better

double worthOf(const Value& role)
{
    double sum = 0;
    for (const char* const attribute :
        {"dunk", "disturb", "pass", "point2", "point3", "dribble", "rebound", "steal", "block"})
        sum += role[attribute].number();
    return sum;
}

int idOf(const Value& role)
{
    return role["role_template_id"].integer();
}

bool isGod(const Value& piece)
{
    constexpr int god = 7;
    return table("equip")[piece["equip_template_id"]]["type_id"].integer() == god;
}

// Of the lessons, which come in tiers of five.
int nextTier(const Value& role)
{
    return int(role["practice_list"].size()) / 5 + 1;
}

struct Candidate {
    int player;
    double worth, salary;
    int position, second; // 1 to 5, as lineups have their places

    bool plays(std::size_t place) const
    {
        const int wanted = int(place % starterPlaces) + 1;
        return position == wanted || second == wanted;
    }
};

struct Team {
    std::vector<int> players; // 0 for an empty place
    double salaries = 0;
};

// The best for each place, where salary counts against a player at this price.
Team pickTeam(const std::vector<Candidate>& all, std::size_t size, double price)
{
    Team team;
    for (std::size_t place = 0; place < size; ++place) {
        const bool starts = place < starterPlaces;
        const Candidate* best = nullptr;
        double most = starts ? -1e9 : 0;
        for (const Candidate& each : all) {
            const double gain = each.worth * (starts ? 1 : benchCounts) - each.salary * price;
            if (gain > most && each.plays(place) && !std::ranges::count(team.players, each.player)) {
                best = &each;
                most = gain;
            }
        }
        team.players.push_back(best ? best->player : 0);
        team.salaries += best ? best->salary : 0;
    }
    return team;
}

}

std::vector<Value> Manager::players() const
{
    std::vector<Value> all;
    for (const Value& role : user().list("role", "role_info_vec"))
        if (role["stars"].number() > 0)
            all.push_back(role);
    std::ranges::sort(all, std::greater(), worthOf);
    return all;
}

std::vector<Value> Manager::lineup() const
{
    std::vector<Value> all;
    for (const Value& place : user().lineup("kTeamAttack")["role_info_vec"])
        if (const int id = idOf(place))
            all.push_back(user().role(id));
    return all;
}

std::vector<Value> Manager::starters() const
{
    std::vector<Value> five = lineup();
    five.resize(std::min(five.size(), starterPlaces));
    return five;
}

// Of the best players one for each position: whoever has come furthest.
std::vector<Value> Manager::favourites() const
{
    const auto progress = [](const Value& role) {
        return role["stars"].integer() * fragmentsOfStar + role["same_role_num"].integer();
    };
    std::vector<Value> first(starterPlaces);
    for (const Value& role : user().list("role", "role_info_vec"))
        if (const Value card = table("player_data")[idOf(role)]; card["rank_id"] == Value(bestRank)) {
            Value& other = first.at(std::size_t(card["pos_1"].integer()) - 1);
            if (!other || progress(role) > progress(other))
                other = role;
        }
    std::erase_if(first, [](const Value& role) { return !role; });
    return first;
}

// Who is cunning thinks of those, too, who don't start yet.
std::vector<Value> Manager::supported() const
{
    std::vector<Value> all = starters();
    if (isCunning)
        for (const Value& role : favourites())
            if (std::ranges::none_of(all, [&](const Value& other) { return idOf(other) == idOf(role); }))
                all.push_back(role);
    return all;
}

bool Manager::supports(int player) const
{
    const auto isHe = [&](const Value& role) { return idOf(role) == player; };
    const Value card = table("player_data")[player];
    return std::ranges::any_of(supported(), isHe)
        || (card["rank_id"] == Value(bestRank) && std::ranges::none_of(favourites(), [&](const Value& role) {
               return table("player_data")[idOf(role)]["pos_1"] == card["pos_1"];
           }));
}

// A star who has just come is worth little until he has had the drinks that lie there for him.
Value Manager::grown(const Value& role) const
{
    double experience = 0;
    for (const int bottle : id::experienceDrinks)
        experience += user().count(bottle) * table("item")[bottle]["PARAMETER"].number();
    const Value later = role.copy();
    addExperience(later, experience, user().info()["level"].number());
    return later;
}

// Salaries must stay below a cap, so each point of salary has a price in attributes: the lowest at which the
// team can be paid.
Value Manager::bestTeam(const std::vector<Value>& from, std::size_t size) const
{
    const Value now = user().lineup("kTeamAttack")["role_info_vec"];
    std::vector<Candidate> all;
    for (const Value& role : from) {
        const Value card = table("player_data")[idOf(role)];
        bool starts = false;
        for (std::size_t place = 1; place <= starterPlaces; ++place)
            starts = starts || idOf(now.at(place)) == idOf(role);
        all.push_back({idOf(role), worthOf(grown(role)) * (starts ? habit : 1), role["salary"].number(),
            card["pos_1"].integer(), card["pos_2"].integer()});
    }
    const double cap = user().info()["salary_cap"].number();
    Team team;
    for (double price = 0; price < tooDear; price += step)
        if (team = pickTeam(all, size, price); team.salaries <= cap)
            break;
    const Value fielded = Value::list();
    for (const int player : team.players)
        fielded.push({{"role_template_id", player}});
    return fielded;
}

void Manager::fieldBetterPlayers()
{
    const Value fielded = bestTeam(players(), places);
    if (fielded == user().lineup("kTeamAttack")["role_info_vec"])
        return;
    for (const char* const type : {"kTeamAttack", "kTeamDefend", "kTeamWMInner", "kTeamWMOuter"})
        does("team.SaveTeamInfoReq", {{"team_info", {{"team_type", type}, {"role_info_vec", fielded}}}});
}

// --- what he makes of them

void Manager::drink(int player, const std::string& message, const std::array<int, 3>& bottles,
    std::string_view field, double limit)
{
    constexpr int atOnce = 5;
    for (const int bottle : bottles)
        while (user().role(player)[field].number() < limit) {
            const int count = std::min(atOnce, user().count(bottle));
            if (count == 0
                || !does(message,
                    {{"role_id", player},
                        {"item_list", Value::list({{{"res_id", bottle}, {"res_val", count}}})}}))
                break;
        }
}

void Manager::refreshTeam()
{
    for (const Value& player : starters())
        drink(idOf(player), "role.IncRolePowerReq", id::energyDrinks, "energy", fresh);
}

void Manager::train(const Value& player)
{
    const Value id = player["role_template_id"];
    const double highest = table("exp")[user().info()["level"]]["player_level"].number();
    drink(idOf(player), "role.IncRoleExpReq", id::experienceDrinks, "level", highest);
    for (const Value& talent : player["passive_skill_vec"].copy())
        does("skill.UpgradePassiveSkillReq",
            {{"role_template_id", id}, {"skill_template_id", talent["skill_template_id"]}});
}

// One after the other: all have use for the same books.
void Manager::giveLessons()
{
    for (const Value& player : lineup()) {
        const int id = idOf(player), tier = nextTier(user().role(id));
        for (int part = 1; part < 5; ++part)
            lessons
                += does("role.PracticeRoleReq", {{"role_template_id", id}, {"apart", part}, {"level", tier}});
        does("role.BreakThroughRoleReq", {{"role_template_id", id}, {"apart", 5}, {"level", tier}});
        if (nextTier(user().role(id)) == 1)
            return;
    }
}

// One that he has won, and that has the books for the next lessons of somebody who starts.
int Manager::stageForBooks() const
{
    for (const Value& player : starters()) {
        const int tier = nextTier(player);
        const int position = table("player_data")[idOf(player)]["pos_1"].integer();
        for (int part = 1; part < 5; ++part) {
            const Value lesson = table("lesson")[position * 100'000 + part * 1000 + tier];
            if (lesson["prelevel"].number() > player["level"].number())
                continue;
            for (const auto& [item, count] : {std::pair("item1", "num1"), {"item2", "num2"}})
                if (lesson[count].integer() > 0
                    && user().count(lesson[item].integer()) < lesson[count].integer())
                    for (const Value& stage : stages())
                        if (const Value row = table("jrv_stage")[stage["stage_id"]];
                            stage["star_rating"].number() > 0
                            && (row["ITEM01"] == lesson[item] || row["ITEM02"] == lesson[item]))
                            return stage["stage_id"].integer();
        }
    }
    return stages().at(std::max<std::size_t>(1, stages().size() - 1))["stage_id"].integer();
}

Manager::Star Manager::nextStar(const Value& player) const
{
    const Value card = table("player_data")[idOf(player)], prices = table("star_num")[card["rank_id"]];
    const auto star = std::size_t(player["stars"].integer()) + 1;
    const std::string medals = prices["item_id2"].at(star).text();
    if (medals.empty())
        return {};
    const int medal = Value(text::split(medals, ";").at(std::size_t(card["pos_1"].integer()) - 1)).integer();
    return {.medal = medal,
        .gold = prices["gold"].at(star).integer(),
        .hasFragments = user().count(idOf(player)) >= prices["favor"].at(star).integer(),
        .hasMedals = user().count(medal) >= prices["item_num2"].at(star).integer()};
}

// What he keeps for drinks, and for the dearest star that lacks nothing else.
int Manager::reserve() const
{
    int star = 0;
    for (const Value& player : supported())
        if (const Star next = nextStar(player); next.hasFragments && next.hasMedals)
            star = std::max(star, next.gold);
    return 10'000 + 1'000 * user().info()["level"].integer() + star;
}

void Manager::addStars()
{
    for (const Value& player : supported()) {
        while (does("role.UpgradeRoleQualityReq", {{"role_template_id", player["role_template_id"]}})) { }
        while (does("role.UseSuperStarStoneReq", {{"role_id", player["role_template_id"]}})) { }
    }
    for (const Value& item : user().list("item", "item_info_vec").copy())
        if (id::peakCards.holds(item["item_template_id"]) && item["item_count"].number() > 0)
            does("role.EvolutionGpReq", {{"gp_id", item["item_template_id"]}});
}

// After a refused request the user's records are others than before, so they are looked up anew.
int Manager::ownerOf(
    std::string_view package, std::string_view list, std::string_view number, const Value& thing) const
{
    return idOf(find(user().list(package, list), number, thing[number].number()));
}

// Each starter wears the best piece for each place that no other starter has.
void Manager::equip()
{
    for (const Value& item : user().list("item", "item_info_vec").copy())
        if (id::equipmentPieces.holds(item["item_template_id"]))
            while (does("equip.ComposeEquipPieceReq", {{"itemplate_id", item["item_template_id"]}})) { }
    std::vector<Value> pieces;
    for (const Value& piece : user().list("equip", "equip_info_vec"))
        pieces.push_back(piece);
    const auto row = [](const Value& piece) { return table("equip")[piece["equip_template_id"]]; };
    std::ranges::stable_sort(pieces, std::greater(),
        [&](const Value& piece) { return row(piece)["grade"].number() * 100 + piece["level"].number(); });
    const auto wearerOf
        = [this](const Value& piece) { return ownerOf("equip", "equip_info_vec", "equip_id", piece); };
    std::vector<int> served;
    for (const Value& player : starters()) {
        served.push_back(idOf(player));
        std::vector<Value> filled;
        for (const Value& piece : pieces) {
            const Value type = row(piece)["type_id"];
            if (std::ranges::count(filled, type))
                continue;
            const int wearer = wearerOf(piece);
            if (wearer == idOf(player)
                || (!std::ranges::count(served, wearer)
                    && does("equip.EquipItemReq",
                        {{"equip_id", piece["equip_id"]}, {"role_template_id", idOf(player)}})))
                filled.push_back(type);
        }
    }
    // The worst ones make room for what matches bring.
    for (auto piece = pieces.rbegin(); piece != pieces.rend() && user().freePlaces() < enoughPlaces; ++piece)
        if (!isGod(*piece) && !std::ranges::count(served, wearerOf(*piece)))
            does("equip.SellEquipReq", {{"equip_id_vec", Value::list({(*piece)["equip_id"]})}});
}

// Stones and copies refine a worn piece; whatever else of its kind lies there strengthens it.
void Manager::improveGodEquipment()
{
    for (const Value& player : starters())
        for (const Value& worn : user().list("equip", "equip_info_vec").copy()) {
            if (idOf(worn) != idOf(player) || !isGod(worn))
                continue;
            const Value copies = Value::list(), others = Value::list();
            const int wanted
                = table("god_refine")[table("equip")[worn["equip_template_id"]]["grade"]]["refine_cost"]
                      .at(std::size_t(worn["refine_level"].integer()) + 1)
                      .integer();
            for (const Value& piece : user().list("equip", "equip_info_vec"))
                if (idOf(piece) == 0 && isGod(piece)) {
                    const bool isCopy = piece["equip_template_id"] == worn["equip_template_id"];
                    (isCopy && int(copies.size()) < wanted ? copies : others).push(piece["equip_id"]);
                }
            does("equip.RefineGoldEquipReq", {{"equip_id", worn["equip_id"]}, {"consume_equip_id", copies}});
            if (others.size() > copiesKept)
                does("equip.StrengthenGoldEquipReq",
                    {{"equip_id", worn["equip_id"]}, {"use_equip_id", Value::list({others.at(1)})}});
        }
}

// What is left of the gold goes where it does most: into the piece that has had the least.
void Manager::strengthenEquipment()
{
    while (user().count(id::gold) > reserve()) {
        std::vector<Value> worn;
        for (const Value& player : starters())
            for (const Value& piece : user().list("equip", "equip_info_vec"))
                if (idOf(piece) == idOf(player))
                    worn.push_back(piece);
        std::ranges::stable_sort(
            worn, std::less(), [](const Value& piece) { return piece["level"].number(); });
        if (std::ranges::none_of(worn, [&](const Value& piece) {
                return does("equip.UpgradeEquipReq", {{"equip_id", piece["equip_id"]}});
            }))
            return;
    }
}

// A mission of the day asks for it also when all that they wear is as strong as can be.
void Manager::strengthenSpares()
{
    int left = 5;
    for (const Value& piece : user().list("equip", "equip_info_vec").copy())
        if (idOf(piece) == 0 && left > 0)
            left -= does("equip.UpgradeEquipReq", {{"equip_id", piece["equip_id"]}});
}

void Manager::giveSkills()
{
    std::vector<Value> skills;
    for (const Value& skill : user().list("skill", "skill_info_vec"))
        skills.push_back(skill);
    std::ranges::stable_sort(
        skills, std::greater(), [](const Value& skill) { return skill["level"].number(); });
    const auto bearerOf = [this](const Value& skill) {
        return ownerOf("skill", "skill_info_vec", "skill_template_id", skill);
    };
    std::vector<int> served;
    for (const Value& player : starters()) {
        served.push_back(idOf(player));
        for (const Value& skill : skills)
            if (const int bearer = bearerOf(skill); bearer == idOf(player)
                || (!std::ranges::count(served, bearer)
                    && does("skill.ActivateSkillReq",
                        {{"role_template_id", idOf(player)},
                            {"skill_template_id", skill["skill_template_id"]}})))
                break;
    }
    for (const Value& skill : skills)
        if (std::ranges::count(served, bearerOf(skill)))
            while (user().count(id::gold) > reserve()
                && does("skill.UpgradeSkillReq", {{"skill_template_id", skill["skill_template_id"]}})) { }
}

void Manager::chooseTactics()
{
    Value best[2];
    double most[2]{};
    for (const Value& known : user().list("tactics", "tactics_info_vec")) {
        const Value row = table("tactics")[known["tactics_id"]];
        const bool defends = row["ATT_ID"].integer() == 2;
        double effect = 0;
        for (const char* const position : {"C", "PF", "SF", "SG", "PG"})
            effect += tactic_rules::effect(row, position, known["level"].number());
        if (effect > most[defends]) {
            most[defends] = effect;
            best[defends] = {{"tactics_id", known["tactics_id"]}};
        }
    }
    does("team.SaveTeamInfoReq",
        {{"team_info",
            {{"team_type", "kTeamAttack"},
                {"tactics_info_vec", Value::list({best[0], best[1], best[0], best[1]})}}}});
}

}
