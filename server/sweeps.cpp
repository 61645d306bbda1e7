#include "server/sweeps.h"

#include <algorithm>

#include "foundation/data/unlock_ids.h"
#include "server/ids.h"
#include "server/tables.h"

namespace server {

namespace {

constexpr int mostStars = 3;

int sweepsFor(const User& user, int tries)
{
    require(tries > 0, Refusal::noTriesLeftToday);
    double energy = setting("INIT_PLAYER_HP");
    for (const Value& place : user.lineup("kTeamAttack")["role_info_vec"])
        if (const int player = place["role_template_id"].integer())
            energy = std::min(energy, user.freeRole(player)["energy"].number());
    const int strength = int(energy / setting("BATTLE_CONSUME_HP"));
    require(strength > 0, Refusal::playerTooTired);
    return std::min({tries, strength, sweepsAtOnce});
}

void payTickets(const User& user, int count)
{
    const int held = std::min(count, user.count(id::sweepTicket));
    user.pay(id::sweepTicket, held);
    user.pay(id::diamonds, (count - held) * int(setting("SWEEP_TICKET_DIAMONDS")));
}

}

Value sweep(const User& user, const Sweep& stage)
{
    user.needsUnlocked(unlock_ids::sweeping);
    const int sweeps = sweepsFor(user, stage.tries);
    user.pay(id::actionPoints, sweeps * stage.cost);
    payTickets(user, sweeps);

    const Value settlements = Value::list();
    for (int n = 0; n < sweeps; ++n) {
        tire(user);
        settlements.push(settlement(give(user, stage.winnings()), mostStars));
    }
    Winnings extra;
    extra.add(thingOf(user.world, stage.extra));
    return {{"settlement_info_vec", settlements},
        {"extra_award_item_vec", settlement(give(user, extra), mostStars)["item_tempalte_id_vec"]}};
}

}
