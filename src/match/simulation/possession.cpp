/*
 * Plays one possession and writes its TurnRecord. Side, position and set play are drawn first and
 * name shooter and defender; talents and active skills follow and may hand the shot to another.
 * Then come the kind of shot, a possible steal, the shot itself and, after a miss, a block or a
 * rebound with at most one putback. A replay takes the same path but reads the casts from the
 * report. The random numbers therefore have to be drawn in the same order and under the same
 * conditions, or a replay would run differently.
 */
#include "match/simulation/possession.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <limits>

#include "match/simulation/active_skills.h"
#include "match/simulation/passive_skills.h"
#include "match/simulation/player_values.h"

namespace simulation {

namespace {

constexpr std::string_view formulaFile = "formula_data_battle.txt";

// Shares that are no numbers, as those of a play without ball handlers, leave it to slot 5.
int pick(const FiveNumbers& shares, double drawn)
{
    // Takes the shares off one by one: with 0.2, 0.3 and 0.5, a drawn 0.4 leaves 0.2 after slot 1,
    // which is within 0.3, so slot 2 is picked. A rest left by rounding goes to slot 5.
    for (std::size_t i = 0; i < shares.size(); ++i) {
        if (drawn <= shares[i])
            return int(i) + 1;
        drawn -= shares[i];
    }
    return 5;
}

FiveNumbers divideBySum(FiveNumbers shares)
{
    double sum = 0;
    for (const double share : shares)
        sum += share;
    // When all shares are 0 this is 0 / 0, and the NaNs make pick answer 5.
    for (double& share : shares)
        share /= sum;
    return shares;
}

// Each kind of shot sets the shooter's skill against the defender's disturb and block, caps the
// ratio at 2 and has a curve of its own. A ratio of 1 gives about 0.41 for three points, 0.62 for
// a dunk and 0.52 for two points; a ratio of 2 gives 0.72, 1.00 and 0.86. Three points fall
// slightly below 0 at very small ratios, so callers have to expect that.
double shotChance(const Player& shooter, const Player& defender, int value)
{
    const double disturb = effectiveValue(defender, Attribute::disturb);
    const double block = effectiveValue(defender, Attribute::block);
    if (value == 3) {
        const double skill = effectiveValue(shooter, Attribute::point3) * 7
            + effectiveValue(shooter, Attribute::dribble) * 3;
        const double z = std::min(2.0, skill / (disturb * 7 + block * 3));
        return std::log(0.55 * z + 0.96);
    }
    if (value == dunkScore) {
        const double z = std::min(2 * effectiveValue(shooter, Attribute::dunk) / (disturb + block), 2.0);
        return -0.1547 * std::pow(z, 3) + 0.341 * std::pow(z, 2) + 0.4359 * z;
    }
    const double z
        = std::min(2.0, effectiveValue(shooter, Attribute::point2) / (0.3 * disturb + 0.7 * block));
    return std::log(0.78 * z + 1.178) - 0.148;
}

double blockChance(const Player& shooter, const Player& defender)
{
    const double average = effectiveValue(shooter, Attribute::point2) / 3
        + effectiveValue(shooter, Attribute::point3) / 3 + effectiveValue(shooter, Attribute::dunk) / 3;
    return 1 - average / effectiveValue(defender, Attribute::block);
}

FiveNumbers reboundShares(const Team& team, const Tables& tables)
{
    const FiveNumbers& weights = needed(tables.reboundWeights, formulaFile, "COE_REBOUND");
    FiveNumbers shares{};
    for (std::size_t i = 0; i < 5; ++i)
        shares[i] = effectiveValue(*team.players[i], Attribute::rebound) * weights[i];
    return shares;
}

double offensiveReboundChance(const Team& attack, const Team& defence, const Tables& tables)
{
    const auto strength = [&](const Team& team) {
        double sum = 0;
        for (const double share : reboundShares(team, tables))
            sum += share;
        return sum;
    };
    const double own = strength(attack);
    // Equal strength gives 0.4, and even a far stronger attack stays below 0.8.
    return own / (own + strength(defence)) * 0.8;
}

// An attack under way. Shooter, defender and their slot change when somebody else's skill takes the shot.
class Possession {
public:
    Possession(Match& currentMatch, const ReplayTurn* replayedTurn, TurnRecord& newRecord);
    void play();

private:
    struct Organisation {
        double chance;
        int stealer;
    };

    bool chooseInside();
    const SetPlay& chooseRunoff(bool inside, int position);
    void takeOver(int position);
    std::optional<int> castSkills();
    std::optional<int> decideCasts();
    std::optional<int> replayCast(int team, int type);
    void replayManualCasts(int team, int type);
    void replayStrategistCalls(int castsBefore);
    int chooseShot(bool inside);
    int shootWithSkill(std::optional<int> caster, int value);
    Organisation organiseAttack(const BallHandlers& handlers);
    void finish(bool organised, int stealer);
    void score(int points);
    void putback();
    void trigger(Player& player, int atSlot, Player& ally, Player& opponent, Events events);

    const ShortList<ActiveCast, 2>& casts(int team) const
    {
        return record.activeSkillTriggered[std::size_t(team) - 1];
    }

    Match& match;
    const Tables& tables;
    const ReplayTurn* replayed;
    Team& attack;
    Team& defence;
    const TacticChoice& tactics;
    const Formula& formula;
    TurnRecord& record;
    std::size_t strategistCalls = 0; // that have been replayed
    int slot = 0;
    Player* shooter = nullptr;
    Player* defender = nullptr;
};

// Teams are 1 and 2, so 3 minus one of them is the other. Quarters 1 and 2 use the first entry of
// the tactics, 3 and 4 the second.
Possession::Possession(Match& currentMatch, const ReplayTurn* replayedTurn, TurnRecord& newRecord)
    : match(currentMatch)
    , tables(*match.tables)
    , replayed(replayedTurn)
    , attack(match.team(match.turn.attacking))
    , defence(match.team(3 - match.turn.attacking))
    , tactics(attack.tactics[match.turn.half()])
    , formula(tables.formulas.at(tactics.offence))
    , record(newRecord)
{
}

void Possession::play()
{
    const bool inside = chooseInside();
    const int position
        = pick(inside ? formula.insideRate : formula.outsideRate, match.streams.draw(Stream::position));
    const SetPlay& runoff = chooseRunoff(inside, position);
    record.runoff = runoff.id;
    takeOver(position);

    // These talents belong to the shooter and defender of the set play. When a skill takes over
    // the shot later, finish() triggers with the new pair, so other players' talents may fire
    // there.
    trigger(*shooter, slot, *shooter, *defender, {Event::shoot23, Event::shoot23Dunk, Event::dribble});
    trigger(*defender, slot, *defender, *shooter, {Event::def});
    for (std::size_t i = 0; i < 5; ++i) {
        reCalcActiveSkillEffect(match, *attack.players[i]);
        reCalcActiveSkillEffect(match, *defence.players[i]);
    }
    const std::optional<int> caster = castSkills();

    // chooseShot runs first, being an argument: it draws and judges by the shooter of the set
    // play, even when the caster's skill then replaces both shot and shooter.
    record.expScore = shootWithSkill(caster, chooseShot(inside));
    // Both are drawn in every turn, also in the last one, which nobody can lose to a steal.
    const Organisation organisation = organiseAttack(*runoff.handlers);
    const bool organised = match.streams.draw(Stream::organised) < organisation.chance || match.turn.isLast();
    finish(organised, organisation.stealer);

    // The user casts by hand between two steps, so these casts come after all else in the turn.
    // The last line takes up the strategist calls that came after the last of them.
    if (replayed) {
        replayManualCasts(3 - match.turn.attacking, defenceSkill);
        replayManualCasts(match.turn.attacking, attackSkill);
        replayStrategistCalls(std::numeric_limits<int>::max());
    }
}

bool Possession::chooseInside()
{
    return !(formula.outsideShare > match.streams.draw(Stream::side));
}

const SetPlay& Possession::chooseRunoff(bool inside, int position)
{
    const auto& lists = inside ? formula.insidePlays : formula.outsidePlays;
    const std::vector<SetPlay>& plays = lists[std::size_t(position) - 1];
    if (plays.empty())
        throw TableError(formulaFile, "no set play for position " + std::to_string(position));
    // The answer counts from 1, hence the subtraction below. It comes from the match's generator
    // itself, not from a stream, and an empty list has to be ruled out first.
    const int chosen = match.random.random(int(plays.size()));
    const SetPlay& play = plays[std::size_t(chosen) - 1];
    if (!play.handlers)
        throw TableError("tac_runoff.txt", "row " + std::to_string(play.id) + " is missing or incomplete");
    return play;
}

void Possession::takeOver(int position)
{
    // The defender is whoever has the same slot. Changing one of these without the others would
    // pair the shot with the wrong opponent or report the wrong position.
    slot = position;
    shooter = &attack.at(slot);
    defender = &defence.at(slot);
    record.pos = slot;
}

void Possession::trigger(Player& player, int atSlot, Player& ally, Player& opponent, Events events)
{
    triggerPassiveSkills(match.streams, player, atSlot, ally, opponent, events, record);
}

// Answers the attacking caster's slot.
std::optional<int> Possession::castSkills()
{
    if (!replayed)
        return decideCasts();
    if (!replayed->casts)
        throw std::runtime_error(
            "turn " + std::to_string(match.turn.inMatch) + " of the report lists no casts");
    // The whole list goes into the record first, since replayCast and replayManualCasts look their
    // casts up there. The defence goes before the attack, as in decideCasts.
    record.activeSkillTriggered = *replayed->casts;
    replayCast(3 - match.turn.attacking, defenceSkill);
    return replayCast(match.turn.attacking, attackSkill);
}

std::optional<int> Possession::decideCasts()
{
    const auto casts = [this](int type, Team& team, int position) {
        Player& player = team.at(position);
        const bool isUsers = match.userControlled && player.teamIndex == 1; // who casts when he likes
        return !isUsers && tryCastActiveSkill(match, type, player, position, record);
    };
    // The loop ends with the first cast that succeeds. The slot of the set play goes first; the
    // loop then tries all five, that slot a second time included.
    if (!casts(defenceSkill, defence, slot))
        for (int position = 1; position <= 5; ++position)
            if (casts(defenceSkill, defence, position))
                break;

    if (casts(attackSkill, attack, slot))
        return slot;
    for (const int position : tables.tactics.at(tactics.offence).ranking)
        if (casts(attackSkill, attack, position))
            return position;
    return std::nullopt;
}

// A side casts once by itself. The slot counts even when the cast fails.
std::optional<int> Possession::replayCast(int team, int type)
{
    const auto cast = std::ranges::find(casts(team), false, &ActiveCast::manuel);
    if (cast == casts(team).end())
        return std::nullopt;
    const int caster = cast->pos;
    tryCastActiveSkill(match, type, match.team(team).at(caster), caster, record);
    return caster;
}

void Possession::replayManualCasts(int team, int type)
{
    // The list grows meanwhile, by casts that are not the user's.
    int replayedCasts = 0;
    for (std::size_t i = 0; i < casts(team).size(); ++i)
        if (const ActiveCast cast = casts(team)[i]; cast.manuel) {
            replayStrategistCalls(replayedCasts++);
            manuelReleaseActiveSkill(
                match, {.type = type, .team = team, .slot = cast.pos, .replay = true}, record);
        }
}

// Those that are left and came after no more than so many of the user's casts.
void Possession::replayStrategistCalls(int castsBefore)
{
    const std::vector<int>& calls = replayed->strategistCalls;
    // With calls of 0, 1 and 1, the first goes before the first cast by hand, the other two
    // between it and the second. The counter is a member, so no call is replayed again for the
    // other team. The list has to be in ascending order.
    for (; strategistCalls < calls.size() && calls[strategistCalls] <= castsBefore; ++strategistCalls)
        replayJunshiSkill(match);
}

int Possession::chooseShot(bool inside)
{
    const AttributeValues& strategist = match.strategist(match.turn.attacking).values;
    const Attribute liking = inside ? Attribute::hitDunk : Attribute::hitRate3;
    const double preference = inside ? shooter->insideAttackDunkProb : shooter->outsideAttack3PointProb;
    // The preference is the one that recalcPowers stored. The hit rates are no base attributes, so
    // tiredness doesn't touch them, and they shift the chance directly: 0.5 + 0.1 - 0.05 gives
    // 0.55.
    const double chance = preference + effectiveValue(*shooter, liking) + strategist[liking]
        - effectiveValue(*shooter, Attribute::hitRate) - strategist[Attribute::hitRate];
    const bool bold = match.streams.draw(Stream::shotType) < std::max(chance, 0.0);
    if (!bold)
        return 2;
    return inside ? dunkScore : 3;
}

// When the caster's skill ends in a shot, he takes it; the set play stays.
int Possession::shootWithSkill(std::optional<int> caster, int value)
{
    if (!caster)
        return value;
    const ActiveSkill* skill = attack.at(*caster).activeSkill.row;
    if (!skill || skill->isShoot != 1)
        return value;
    takeOver(*caster);
    return shotValue(*skill);
}

Possession::Organisation Possession::organiseAttack(const BallHandlers& handlers)
{
    FiveNumbers dribbles{};
    FiveNumbers passes{};
    FiveNumbers steals{};
    for (std::size_t i = 0; i < 5; ++i) {
        const double dribble = effectiveValue(*attack.players[i], Attribute::dribble);
        const double pass = effectiveValue(*attack.players[i], Attribute::pass);
        const double disturb = effectiveValue(*defence.players[i], Attribute::disturb);
        const double steal = effectiveValue(*defence.players[i], Attribute::steal);
        dribbles[i] = dribble / disturb;
        passes[i] = pass / steal;
        // The ratios above turned round, so the opponent of a weak ball handler gets a larger
        // share; at the other slots it is 0. Disturb 80 against dribble 100 and steal 60 against
        // pass 50 give 0.24 + 0.84 = 1.08.
        steals[i] = handlers[i] ? disturb / dribble * 0.3 + steal / pass * 0.7 : 0;
    }
    const FiveNumbers& weights = needed(tables.attackFormWeights, formulaFile, "COE_ATTACH_FORM");
    // The order of the sum matters to its last bit.
    const auto weigh = [&](const FiveNumbers& ratios) {
        return (ratios[4] * weights[4] + ratios[3] * weights[3] + ratios[1] * weights[1]
                   + ratios[0] * weights[0] + ratios[2] * weights[2])
            / 12;
    };
    const double form = weigh(dribbles) * 0.3 + weigh(passes) * 0.7;
    // The cap puts the sine at its top: 1.25 * 1.18 + 0.095 = 1.57, about half of pi, beyond which
    // a better form would lower the chance. The best chance is therefore 0.99.
    return {0.99 * std::sin(std::min(form, 1.25) * 1.18 + 0.095),
        pick(divideBySum(steals), match.streams.draw(Stream::stealer))};
}

void Possession::finish(bool organised, int stealer)
{
    // Whatever isn't above 0 is a dunk, which is how dunkScore is told from an ordinary 2.
    const Event shot = record.expScore == 2 ? Event::shoot2
        : record.expScore > 0               ? Event::shoot3
                                            : Event::dunk;
    trigger(*shooter, slot, *shooter, *defender, {shot});
    // Thrown in every turn, even when the ball is lost before.
    const bool made = rollShot(match, *shooter, *defender, record.expScore, record, false);
    // The block is drawn when an organised attack has missed, and the rebound when there was no
    // block either; the other outcomes leave those streams alone.
    if (!organised) {
        record.failId = FailId::steal;
        record.failRelPos = stealer;
        trigger(defence.at(stealer), stealer, *defender, attack.at(stealer), {Event::steal});
    } else if (made) {
        score(record.expScore);
        trigger(*shooter, slot, *shooter, *defender, {Event::scored});
    } else if (match.streams.draw(Stream::block) < blockChance(*shooter, *defender)) {
        record.failId = FailId::block;
        record.failRelPos = slot;
        trigger(*defender, slot, *defender, *shooter, {Event::cap});
    } else if (rebound(match, record)) {
        putback();
    }
}

void Possession::score(int points)
{
    record.score = points;
    match.score(match.turn.attacking) += std::abs(points);
}

void Possession::putback()
{
    const int at = record.failRelPos;
    Player& rebounder = attack.at(at);
    Player& opposite = defence.at(at);
    trigger(rebounder, at, *shooter, opposite, {Event::rebound});
    record.expScore2 = 2;
    // Counts two points but has the chance of a dunk.
    if (rollShot(match, rebounder, opposite, 2, record, true)) {
        score(2);
        trigger(rebounder, at, *shooter, opposite, {Event::scored});
        return;
    }
    // No side is drawn any more: a missed putback goes to the defence, which ends the possession.
    const int next = chooseRebounder(match, false);
    record.failRelPos2 = next;
    trigger(defence.at(next), next, *defender, attack.at(next), {Event::rebound});
}

}

TurnRecord gen_turn_report(Match& match, const ReplayTurn* replayed)
{
    TurnRecord record;
    record.turnCnt = match.turn.inMatch;
    Possession(match, replayed, record).play();
    return record;
}

bool rollShot(Match& match, const Player& shooter, const Player& defender, int value,
    const TurnRecord& record, bool putback)
{
    const int attacking = match.turn.attacking;
    // Drawn before the last turn is looked at, so the stream moves on by one there as well.
    const double drawn = match.streams.draw(Stream::shot);
    const double chance = shotChance(shooter, defender, putback ? dunkScore : value)
        + effectiveValue(shooter, Attribute::atk) + match.strategist(attacking).values[Attribute::atk]
        - effectiveValue(defender, Attribute::def) - match.strategist(3 - attacking).values[Attribute::def];
    const bool made = drawn < std::max(chance, 0.0);
    if (!match.turn.isLast())
        return made;

    // No match ends level: a shot that would level it misses, and one that breaks a tie goes in.
    const int before = match.score(attacking) - std::abs(record.score);
    const int other = match.score(3 - attacking);
    // At 80:80 the shot goes in whatever was drawn. At 78:80 a two-pointer misses, while a
    // three-pointer that was made counts and gives 81:80.
    return before == other || (made && before + std::abs(value) != other);
}

bool rebound(Match& match, TurnRecord& record)
{
    const double chance = offensiveReboundChance(
        match.team(match.turn.attacking), match.team(3 - match.turn.attacking), *match.tables);
    const bool offensive = match.streams.draw(Stream::reboundSide) < chance;
    record.failId = offensive ? FailId::offensiveRebound : FailId::defensiveRebound;
    record.failRelPos = chooseRebounder(match, offensive);
    return offensive;
}

int chooseRebounder(Match& match, bool offensive)
{
    const Team& team = match.team(offensive ? match.turn.attacking : 3 - match.turn.attacking);
    return pick(divideBySum(reboundShares(team, *match.tables)), match.streams.draw(Stream::rebounder));
}

}
