/*
 * Builds the records from which a match starts: a team's players in slot order, its tactics for
 * both halves, and the skill in junshiSkill. The user's team comes from his lineup and roles, the
 * computer's from a club or a list of stars, with Opposition setting its strength. Both kinds of
 * player begin in describe, which lays out the card and adds badges; then attributes, energy,
 * talents and skill are put over it, and seat gives him his place. What equipment and badges add
 * stays apart in equip_plus and is never mixed into the attributes.
 */
#include "foundation/data/match_teams.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>

#include "foundation/data/global_data.h"

namespace match_teams {

namespace {

constexpr std::size_t starters = 5, mostPlayers = 10;
constexpr double tireless = 10'000; // energy, of whom no match can exhaust
constexpr int enhancedFrom = 10;    // the strengthening level at which equipment gets its extra bonus
constexpr int lastMatchSkill = 60;  // of the generals; those behind it don't act in matches
constexpr double usualOffence = 300, usualDefence = 301, usualLevel = 1; // tactics

// Without the speed, which comes last: a match knows none.
constexpr std::span attributes = std::span(global_data::all_player_property_keys).first<9>();

// Ids are compared as numbers and the first match wins. A missing id would count as 0, so callers
// also test the id itself.
Value find(const Value& list, std::string_view field, const Value& id)
{
    for (const Value& record : list)
        if (record[field].number() == id.number())
            return record;
    return {};
}

// An id with its level, or alone where there is no level.
Value levelled(const Value& id, const Value& level)
{
    const Value pair = Value::list({id.number()});
    if (level)
        pair.push(level);
    return pair;
}

// Writes into the record under equip_plus, on top of what equipment gave. That record must
// therefore belong to this player alone.
void addBadges(const Value& player, const Source& source)
{
    const Value bonus = player["equip_plus"];
    for (const int badge : badges(player["player_id"], source.badgeHolders))
        if (const Value row = source.badgeBonuses[badge])
            for (const std::string_view key : global_data::all_player_property_keys)
                bonus.set(key, bonus[key].number() + row[key].number());
}

void setEnergy(const Value& player, double energy, double full)
{
    player.set("energy", energy);
    player.set("max_energy", full);
}

// One bit for each position: positions 2 and 3 give 4 + 8 = 12. The bits are added, so the two
// must differ; a second position of 0 adds nothing.
double positions(const Value& card)
{
    const double second = card["pos_2"].number();
    return std::exp2(card["pos_1"].number()) + (second > 0 ? std::exp2(second) : 0);
}

Value equipmentBonus(const Value& pieces, const Source& source)
{
    const Value bonus = Value::record();
    for (const Value& piece : pieces) {
        const Value row = source.equipment[piece["equip_template_id"]];
        // Without strength tables in the source, such a piece is reckoned like an ordinary one.
        const bool isGod = source.godStrength && isGodEquipment(row);
        for (const std::string_view key : global_data::all_player_property_keys)
            bonus.set(key,
                bonus[key].number()
                    + (isGod ? addedByGodPiece(piece, row, key, source.godStrength, source.godRefinement)
                             : addedBy(row, piece["level"].number(), key)));
    }
    return bonus;
}

// The common start of both kinds of player; nothing if there is no card. The attributes are those
// of the bare card, which userPlayer and computerPlayer then replace with their own.
Value describe(const Value& id, const Value& equipment, const Source& source)
{
    const Value card = source.card(id);
    if (!card)
        return {};
    const Value player{{"player_id", id.number()}, {"rank_id", card["rank_id"]}, {"equip_plus", equipment},
        {"pos_property", positions(card)}};
    for (const std::string_view key : attributes)
        player.set(key, card[key]);
    addBadges(player, source);
    return player;
}

// The first of the skills that he carries, if it is one for matches.
Value skillOf(const Value& role, const Value& skills)
{
    const Value id = role["baskball_skill_vec"].at(1)["skill_template_id"];
    const Value skill = find(skills, "skill_template_id", id);
    // The last four digits decide: 20045 gives 45 and is taken, 20061 gives 61 and is not. The
    // level comes from the user's list of skills, so a skill that isn't in it yields an empty list
    // as well.
    return id && skill && std::fmod(id.number(), 10'000) <= lastMatchSkill ? levelled(id, skill["level"])
                                                                           : Value::list();
}

Value userPlayer(const Value& role, const Value& skills, const Source& source)
{
    const Value player
        = describe(role["role_template_id"], equipmentBonus(role["equipped_info_vec"], source), source);
    if (!player)
        return {};
    // The role's values already contain his development, so they replace the card's instead of
    // being added.
    for (const std::string_view key : attributes)
        player.set(key, role[key]);
    setEnergy(player, role["energy"].number(), source.fullEnergy);
    const Value talents = Value::list();
    for (const Value& talent : role["passive_skill_vec"])
        talents.push(levelled(talent["skill_template_id"], talent["level"]));
    player.set("passiveSkills", talents);
    player.set("activeSkill", skillOf(role, skills));
    // A value of 0.25 gives 125. Without a bonus the field is left out altogether.
    if (const double more = source.superstars[role["superstar_level"].number()]["value"].number(); more > 0)
        player.set("star_buff", 100 + 100 * more); // percent
    return player;
}

Value computerPlayer(const Value& id, const Opposition& match, const Source& source)
{
    // The namespace is needed: the variable declared here hides the function of the same name.
    const Value player = match_teams::player(id, source);
    if (!player)
        return {};
    const Value talents = Value::list(), card = source.card(id);
    for (const std::string_view key : attributes) {
        // Level 1 is the card itself. At level 11, a base of 60 with 2.5 per level grows to 85,
        // and a coefficient of 90 makes that 76 after rounding down. Without a coefficient it is
        // 100 percent.
        const double growth = card[std::string(key) + "_up2"].number() * (match.level - 1);
        player.set(
            key, std::floor(std::floor(card[key].number() + growth) * match.coefficient.number(100) / 100));
    }
    const double energy = match.tires ? source.fullEnergy : tireless;
    setEnergy(player, energy, energy);
    for (const std::string_view column : {"skillid_1", "skillid_2", "skillid_3"})
        if (card[column].number() > 0)
            talents.push(levelled(card[column], match.talentLevel));
    player.set("passiveSkills", talents);
    // Empty for now; computerTeam and allStarTeam put a skill here where there is one.
    player.set("activeSkill", Value::list());
    return player;
}

// The game can do without a substitute. Nobody moves up to an empty place on the bench, or he would be
// exchanged for a player of another position.
void seat(const Value& players, const Value& player, std::size_t slot, const Value& id)
{
    if (player) {
        while (players.size() + 1 < slot)
            players.push({{"player_id", 0}, {"energy", 0}});
        players.push(player);
    } else if (slot <= starters) {
        throw std::runtime_error(
            "a team has no player for slot " + std::to_string(slot) + ": \"" + id.text() + "\"");
    }
}

// What the club's player in this place casts.
Value clubSkill(const Value& club, std::size_t place, const Opposition& match)
{
    // SKILL_ID runs parallel to Num, so the same place belongs to the same player.
    const Value skill = club["SKILL_ID"].at(place);
    return skill.number() > 0 ? levelled(skill, match.skillLevel) : Value::list();
}

Value skillInOwnClub(const Value& player, const Opposition& match, const Source& source)
{
    // Gives nothing if his club doesn't list him, and an empty list if it does but has no skill
    // for him; allStarTeam treats both alike.
    const Value club = source.clubs[source.card(player)["club_id"]];
    for (std::size_t place = 1; place <= club["Num"].size(); ++place)
        if (club["Num"].at(place).number() == player.number())
            return clubSkill(club, place, match);
    return {};
}

// A tactic with its level, as halves list them.
void pushTactic(const Value& half, const Value& chosen, double usual)
{
    const double id = chosen["tactics_id"].number();
    half.push(id > 0 ? id : usual);
    half.push(chosen["level"].number(usualLevel));
}

// He has chosen an offence and a defence for each half.
Value userTactics(const Value& chosen)
{
    // The user's choices lie flat: offence and defence of the first half at 1 and 2, of the second
    // at 3 and 4. Each half becomes offence, level, defence, level.
    const Value halves = Value::list({Value::list(), Value::list()});
    for (std::size_t half = 1; half <= 2; ++half) {
        pushTactic(halves.at(half), chosen.at(2 * half - 1), usualOffence);
        pushTactic(halves.at(half), chosen.at(2 * half), usualDefence);
    }
    return halves;
}

}

// Strengthening makes good things better, but not bad ones worse.
double addedBy(const Value& row, double level, std::string_view attribute, std::string_view perLevel)
{
    // With 10 of its own, 2 per level and an extra 5, a piece gives 28 at level 9 but 35 at level
    // 10. An attribute at 0 or below comes back unchanged.
    const double own = row[attribute].number();
    if (own <= 0)
        return own;
    return own + row[perLevel].number() * level + (level >= enhancedFrom ? row["act_value"].number() : 0);
}

bool isGodEquipment(const Value& row)
{
    constexpr int god = 7;
    return row["type_id"].number() == god;
}

// Strengthening is added first, then the share of that sum, of which only the share is rounded
// down: 20 + 30 with 0.25 gives 50 + 12 = 62. A refinement that is listed as 0 still replaces the
// piece's own share; only a level that isn't listed leaves it.
double addedByGodPiece(const Value& piece, const Value& row, std::string_view attribute,
    const Value& strengths, const Value& refinements)
{
    using global_data::atLevel;
    const double own = row[attribute].number();
    if (own <= 0)
        return own;
    const Value strength = atLevel(strengths[row["grade"]], "strength_value_total", piece["level"].number());
    const Value refinement
        = atLevel(refinements[row["grade"]], "refine_value_total", piece["refine_level"].number());
    const double sum = own + strength.number();
    // Refining replaces the share that the piece comes with.
    const double share
        = (refinement.isNone() ? row[std::string(attribute) + "_percentage"] : refinement).number();
    return sum + std::floor(sum * share);
}

// The campaign's card counts only if the ordinary table has none for this id.
Value Source::card(const Value& player) const
{
    const Value card = players[player];
    return card ? card : campaignPlayers[player];
}

// Takes over what the stage's row tells; members not named here, such as level, tires and
// usesSkills, keep their defaults until the caller sets them.
Opposition opposition(const Value& stage)
{
    return {.coefficient = stage["coefficient"],
        .talentLevel = stage["PassiveLV"],
        .skillLevel = stage["SkillLV"],
        .offence = stage["A_Tactics"],
        .defence = stage["D_Tactics"],
        .tacticsLevel = stage["TacticsLV"]};
}

// The same for a table whose columns are written in small letters.
Opposition trialOpposition(const Value& stage)
{
    return {.coefficient = stage["coefficient"],
        .talentLevel = stage["passivelv"],
        .skillLevel = stage["skilllv"],
        .offence = stage["a_tactics"],
        .defence = stage["d_tactics"],
        .tacticsLevel = stage["tacticslv"]};
}

Value userTeam(const Value& lineup, const Value& roles, const Value& skills, const Source& source)
{
    const Value players = Value::list();
    for (std::size_t slot = 1; slot <= mostPlayers; ++slot) {
        const Value id = lineup["role_info_vec"].at(slot)["role_template_id"];
        // An id that isn't among the user's roles counts as an empty slot, so for a starter it
        // throws in seat.
        const Value role = id ? find(roles, "role_template_id", id) : Value();
        seat(players, role ? userPlayer(role, skills, source) : Value(), slot, id);
    }
    const Value strategist = lineup["coach_skill_info"], id = strategist["skill_template_id"];
    return {{"players", players}, {"tactics", userTactics(lineup["tactics_info_vec"])},
        {"junshiSkill", id.number() > 0 ? levelled(id, strategist["level"]) : Value::list()}};
}

// The club needs only Num, its player ids by place; SKILL_ID is read just when the match uses
// skills.
Value computerTeam(const Value& club, const Opposition& match, const Source& source)
{
    const Value players = Value::list();
    for (std::size_t place = 1; place <= mostPlayers; ++place) {
        const Value id = club["Num"].at(place), player = computerPlayer(id, match, source);
        if (player && match.usesSkills)
            player.set("activeSkill", clubSkill(club, place, match));
        seat(players, player, place, id);
    }
    return {{"players", players}, {"tactics", tactics(match)}, {"junshiSkill", Value::list()}};
}

// All five cast the same skill: that of the last one who has any in his own club.
Value allStarTeam(const Value& stars, const Opposition& match, const Source& source)
{
    const Value ids = Value::list();
    for (const std::string_view column : {"id_01", "id_02", "id_03", "id_04", "id_05"})
        ids.push(stars[column]);
    Value skill = Value::list();
    for (const Value& id : ids)
        if (const Value own = skillInOwnClub(id, match, source); !own.empty())
            skill = own;
    // The five stars pass for a club that has only Num. Places 6 to 10 are empty, which seat
    // allows. The skill has to be set afterwards, since computerPlayer leaves an empty one.
    const Value team = computerTeam({{"Num", ids}}, match, source);
    for (const Value& player : team["players"])
        player.set("activeSkill", skill);
    return team;
}

Value player(const Value& id, const Source& source)
{
    // The empty record has to be a new one each time, because addBadges writes into it.
    return describe(id, Value::record(), source);
}

Value tactics(const Opposition& match)
{
    // All three must be given; if one is missing, the usual tactics replace the whole set.
    const bool told = match.offence && match.defence && match.tacticsLevel;
    const Value half = told
        ? Value::list({match.offence, match.tacticsLevel, match.defence, match.tacticsLevel})
        : Value::list({usualOffence, usualLevel, usualDefence, usualLevel});
    return Value::list({half, half});
}

std::vector<int> badges(const Value& player, const Value& holders)
{
    // The place in this list, counted from 1, is the badge's id in the bonus table, so the order
    // must not change. Whoever holds both western honours gets 1 and 3.
    constexpr std::array<std::string_view, 4> honours{
        "west_weekly_mvp", "east_weekly_mvp", "west_monthly_mvp", "east_monthly_mvp"};
    std::vector<int> badges;
    for (std::size_t i = 0; i < honours.size(); ++i) {
        const Value holder = holders[honours[i]]["mvp_id"];
        // A missing holder would otherwise count as 0 and match a player with id 0.
        if (!holder.isNone() && holder.number() == player.number())
            badges.push_back(int(i) + 1);
    }
    return badges;
}

// The tier is the highest level among the lessons, and one more once five lessons have reached it:
// five at 3 give 4, while 3, 3 and 4 give 4 with only one counted. At 15 it goes no further.
int trainingTier(const Value& lessons)
{
    constexpr int untrained = 1, enoughForNext = 5, highest = 15;
    int tier = 0, inTier = 0;
    for (const Value& lesson : lessons) {
        const int level = lesson["level"].integer();
        // This compares with the tier so far, so it must come before the tier is raised. A higher
        // level starts the count again at 1.
        inTier = level > tier ? 1 : inTier + (level == tier);
        tier = std::max(tier, level);
    }
    if (lessons.empty())
        return untrained;
    return inTier >= enoughForNext && tier < highest ? tier + 1 : tier;
}

int clubNumber(double team)
{
    // Adding 100 between the two remainders brings negative numbers into 0 to 99. Then 1 to 30
    // stay as they are and the rest wrap round: 0 gives 1, 45 gives 16, and -5 becomes 95 and
    // gives 6.
    const int number = int(std::fmod(std::fmod(team, 100) + 100, 100));
    return number >= 1 && number <= 30 ? number : number % 30 + 1;
}

}
