// The user's players: signing them, raising their stars and superstar levels, and what they drink.
#include <algorithm>
#include <utility>

#include "core/text.h"
#include "foundation/data/unlock_ids.h"
#include "server/handlers.h"
#include "server/ids.h"
#include "server/roles.h"
#include "server/tables.h"

namespace server {

namespace {

// Both addStar, which refuses a further star from here on, and setStars, which cuts off anything
// above, keep to this limit.
constexpr int mostStars = 5;
constexpr int breakthrough = 5; // the last lesson of a tier, after the other four

using id::superstarStone;
// Each stone adds this much to superstar_exp, whichever level the player is at, so only the number
// of stones per use varies.
constexpr double pointsOfStone = 20;
constexpr double luck = 0.1; // with nearly all points, this is the chance to rise without the rest

// What stones have brought towards a player's next superstar level is lost when the day ends.
void forgetOldPoints(const User& user)
{
    // The date of the last look is kept once for the user, not per player, so one comparison
    // decides for all of them.
    const Value today = user.today()["date"], counted = user["superstar"];
    // Without a recorded date there is nothing to compare with: points stay, and only the date is
    // noted below.
    if (counted.has("date") && counted["date"] != today)
        for (const Value& role : user.list("role", "role_info_vec"))
            if (role.has("superstar_exp"))
                role.set("superstar_exp", 0);
    // This has to come after the comparison, or every day would look like the one already counted.
    counted.set("date", today);
}

Value showRoles(const User& user, const Value&)
{
    // Old points go first, so that the list doesn't show any which useStone would then drop.
    forgetOldPoints(user);
    const Value roles = Value::list();
    for (const Value& role : user.list("role", "role_info_vec"))
        roles.push(user.told(role));
    return {{"role_info_vec", roles}};
}

void setStars(const Value& role, int stars)
{
    // Attributes depend on the stars, so they are worked out again after each change.
    role.set("stars", std::min(stars, mostStars));
    updateAttributes(role);
}

// What the bottles are worth together. They are gone then.
double drink(const User& user, const Value& given, const std::array<int, 3>& kinds)
{
    double worth = 0;
    for (const Value& bottles : given) {
        const int id = bottles["res_id"].integer(), count = bottles["res_val"].integer();
        // The kind is checked before these bottles are paid, so experience drinks can't be used up
        // for energy, nor the other way round.
        require(std::ranges::find(kinds, id) != kinds.end(), Refusal::notForUse);
        user.pay(id, count);
        // Three bottles with a PARAMETER of 50 add 150.
        worth += table("item")[id]["PARAMETER"].number() * count;
    }
    return worth;
}

Value giveExperience(const User& user, const Value& request)
{
    const Value role = user.freeRole(request["role_id"].integer());
    const double userLevel = user.info()["level"].number();
    // This must stand before drink, which takes the bottles while it adds up their worth.
    require(canLearn(role, userLevel), Refusal::playerLevelIsHighest);
    addExperience(role, drink(user, request["item_list"], id::experienceDrinks), userLevel);
    return {{"role_id", role["role_template_id"]}, {"exp", role["exp"]}, {"level", role["level"]},
        {"role_info", user.told(role)}};
}

Value giveEnergy(const User& user, const Value& request)
{
    const Value role = user.freeRole(request["role_id"].integer());
    const double before = role["energy"].number(), full = setting("INIT_PLAYER_HP");
    require(before < full, Refusal::playerIsFresh);
    // What goes beyond full is lost: with 90 of 100, drinks worth 30 give 100.
    role.set("energy", std::min(full, before + drink(user, request["item_list"], id::energyDrinks)));
    return {{"role_id", role["role_template_id"]}, {"energy", role["energy"]}};
}

// The material for a star is another one for each position.
int materialFor(const Value& card, const Value& prices, std::size_t star)
{
    // The cell for a star holds item ids separated by semicolons, one for each position. Positions
    // count from 1 and the split parts from 0, so position 3 reads index 2.
    const auto byPosition = text::split(prices["item_id2"].at(star).text(), ";");
    return Value(byPosition.at(std::size_t(card["pos_1"].integer()) - 1)).integer();
}

// Signs the player, or gives him his next star.
Value addStar(const User& user, const Value& request)
{
    const int id = request["role_template_id"].integer();
    const Value card = require(table("player_data")[id], Refusal::noSuchPlayer);
    // For a player who isn't signed yet nothing is found, and 0 stars stand for that from here on.
    const int stars = find(user.list("role", "role_info_vec"), "role_template_id", id)["stars"].integer();
    require(stars < mostStars, Refusal::starsAreHighest);
    // Signing is open to everybody; only further stars wait for the unlocking.
    if (stars > 0)
        user.needsUnlocked(unlock_ids::stars);

    const Value prices = table("star_num")[card["rank_id"].number()];
    // The price lists count from 1, so the next star is also the place to read: with 2 stars, the
    // third entries of favor, item_id2, item_num2 and gold apply.
    const auto star = std::size_t(stars) + 1;
    const int material = materialFor(card, prices, star), count = prices["item_num2"].at(star).integer();
    // The player's own id is also the item id of his fragments.
    user.pay(id, prices["favor"].at(star).integer());
    user.pay(material, count, Refusal::notEnoughStarMaterial);
    user.pay(id::gold, prices["gold"].at(star).integer());

    if (stars == 0)
        user.sign(id);
    else
        setStars(user.role(id), stars + 1);
    return {{"role_info", user.told(user.role(id))}, {"item_vec", Value::list({material})},
        {"num_vec", Value::list({count})}};
}

// His GP card and fragments of him make a player what he was in his best season, once and for all.
Value evolve(const User& user, const Value& request)
{
    const int card = request["gp_id"].integer();
    const Value form = require(table("gp_player_data")[card], Refusal::noGpCard);
    const Value role = user.role(form["relation_id"].integer());
    // The list doubles as the mark that this was done: it is filled below, and a second card is
    // refused before anything is paid.
    require(role["gp_list"].empty(), Refusal::gpFormIsUnlocked);
    user.pay(card, 1, Refusal::noGpCard);
    user.pay(form["relation_id"].integer(), form["cost_favor"].integer());
    role.set("gp_list", Value::list({card}));
    updateAttributes(role);
    return {{"role_info", user.told(role)}};
}

Value previewStar(const User& user, const Value& request)
{
    const Value role = user.told(user.role(request["role_id"].integer()));
    // No price is asked, and at five stars the limit in setStars leaves five.
    setStars(role, role["stars"].integer() + 1);
    return {{"role_info", role}};
}

bool knows(const Value& role, int part, int tier)
{
    const Value done = role["practice_list"];
    return std::any_of(done.begin(), done.end(), [&](const Value& lesson) {
        return lesson["apart"] == Value(part) && lesson["level"] == Value(tier);
    });
}

// The lesson that he asks for, if this player may take it now.
Value nextLesson(const Value& role, int part, int tier)
{
    const int position = table("player_data")[role["role_template_id"].number()]["pos_1"].integer();
    require(part >= 1 && tier >= 1 && tier < 1000, Refusal::badRequest); // or it would be another lesson
    // Position, part and tier make up the key: position 2, part 3, tier 4 is 203004. A tier of
    // 1001 in part 1 would read as tier 1 of part 2, hence the limit above.
    const Value lesson
        = require(table("lesson")[position * 100'000 + part * 1000 + tier], Refusal::badRequest);
    require(!knows(role, part, tier), Refusal::lessonIsDone);
    // Since a breakthrough needs all four lessons of its tier, asking for the last one is enough
    // to keep the tiers in order.
    require(tier == 1 || knows(role, breakthrough, tier - 1), Refusal::lessonsBeforeAreMissing);
    require(role["level"].number() >= lesson["prelevel"].number(), Refusal::lessonNeedsPlayerLevel);
    return lesson;
}

void learn(const Value& role, int part, int tier)
{
    // The first lesson needs a list to be put into.
    if (role["practice_list"].empty())
        role.set("practice_list", Value::list());
    role["practice_list"].push({{"apart", part}, {"level", tier}});
    updateAttributes(role);
}

Value takeLesson(const User& user, const Value& request)
{
    const Value role = user.role(request["role_template_id"].integer());
    const int part = request["apart"].integer(), tier = request["level"].integer();
    // The fifth part has to go through breakThrough, which checks the four others.
    require(part < breakthrough, Refusal::badRequest);
    const Value lesson = nextLesson(role, part, tier);
    // A lesson takes up to three materials; an id of 0 means that the place is unused.
    for (const auto& [item, count] : {std::pair{"item1", "num1"}, {"item2", "num2"}, {"item3", "num3"}})
        if (const int material = lesson[item].integer(); material > 0)
            user.pay(material, lesson[count].integer(), Refusal::notEnoughTrainingMaterial);
    user.pay(id::gold, lesson["price"].integer());
    learn(role, part, tier);
    return {{"role_info", user.told(role)}, {"apart", part}, {"level", tier}};
}

// It costs nothing: the four lessons were the price.
Value breakThrough(const User& user, const Value& request)
{
    const Value role = user.role(request["role_template_id"].integer());
    const int tier = request["level"].integer();
    require(request["apart"] == Value(breakthrough), Refusal::badRequest);
    // Tiers need no check of their own here, as nextLesson has let him into this one only after
    // the breakthrough before.
    for (int part = 1; part < breakthrough; ++part)
        require(knows(role, part, tier), Refusal::lessonsBeforeAreMissing);
    require(!knows(role, breakthrough, tier), Refusal::lessonIsDone);
    learn(role, breakthrough, tier);
    return {{"role_info", user.told(role)}};
}

Value useStone(const User& user, const Value& request)
{
    user.needsUnlocked(unlock_ids::superstars);
    // Points of an earlier day must be gone before they are added to below.
    forgetOldPoints(user);
    const Value role = user.role(request["role_id"].integer());
    const int level = role["superstar_level"].integer();
    // The row of the next level holds the price and the points needed; where there is none, he is
    // refused before paying.
    const Value next = require(table("legend")[level + 1], Refusal::superstarLevelIsHighest);
    const int stones = next["cost"].integer();
    user.pay(superstarStone, stones, Refusal::notEnoughSuperstarStones);

    const double points = role["superstar_exp"].number() + pointsOfStone * stones,
                 share = points / next["maxexp"].number();
    // With maxexp 1000 and 400 points, 5 stones make 500: a share of 0.5 and a chance of 0.05.
    // From a share of 1 he rises for certain.
    const bool rises = share >= 1 || user.world.chance.random() < share * luck;
    role.set("superstar_level", level + int(rises));
    // Rising uses up all points, also those beyond maxexp; otherwise they stay and help the next
    // try that day.
    role.set("superstar_exp", rises ? 0 : points);
    return {{"role_info", user.told(role)}, {"item_id", superstarStone},
        {"item_num", user.count(superstarStone)}};
}

const Handlers handlers{
    {"role.RoleInfoReq", showRoles},
    {"role.PracticeRoleReq", takeLesson},
    {"role.BreakThroughRoleReq", breakThrough},
    {"role.IncRoleExpReq", giveExperience},
    {"role.IncRolePowerReq", giveEnergy},
    {"role.UpgradeRoleQualityReq", addStar},
    {"role.PreviewNextStarReq", previewStar},
    {"role.EvolutionGpReq", evolve},
    {"role.UseSuperStarStoneReq", useStone},
};

}

}
