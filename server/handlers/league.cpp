// The league contest: a few matches for each entry, against whoever is found, and decided here.
#include "server/handlers.h"
#include "server/matches.h"
#include "server/tables.h"

namespace server {

namespace {

double rule(std::string_view name)
{
    return table("league_match")[name]["value"].number();
}

Value panel(const User& user)
{
    return begun(user["league"], "panel", Value::record());
}

// The matches of this entry, in the order in which they were played.
Value records(const User& user)
{
    return begun(panel(user), "record_vec", Value::list());
}

Value search(const User& user, const Value&)
{
    bool full = true;
    for (const Value& player : ownTeam(user)["players"])
        full = full && player["energy"].number() >= setting("INIT_PLAYER_HP");
    return {{"team_energy_full", full}};
}

struct Played {
    Value record, reply;
};

Played play(const User& user, const Value& opponent)
{
    const Decided match = decideMatch(user.world, ownTeam(user), rival(user.world, opponent["user_id"]).team);
    tire(user);
    const int level = opponent["level"].integer(); // nobody counts his matches, so it stands in for them
    return {{{"target_name", opponent["user_name"]}, {"target_win", level / 4}, {"target_failure", level / 6},
                {"attack_score", match.score.own}, {"defend_score", match.score.other},
                {"win_flag", match.score.won()}},
        {{"battle_report", match.report}}};
}

Value challenge(const User& user, const Value&)
{
    require(panel(user)["already_open"].truth(), Refusal::contestIsClosed);
    require(double(records(user).size()) < rule("match_times"), Refusal::noFreeContestsLeft);
    const Played played = play(user, anyRivals(user.world, 1).at(1));
    records(user).push(played.record);
    return played.reply;
}

// A lost match may be played again, but not often.
Value playAgain(const User& user, const Value& request)
{
    const auto place = static_cast<std::size_t>(request["index"].integer()) + 1;
    const Value lost = require(records(user).at(place), Refusal::noRematchPossible);
    require(!lost["win_flag"].truth(), Refusal::noRematchPossible);
    const bool oneMore = double(records(user).size()) >= rule("match_reset_times");
    const int used = panel(user)["rematch_count"].integer();
    require(used < rule("initial_reset") + oneMore, Refusal::noRematchPossible);

    Value opponent;
    for (const Value& other : user.world["rival"]["list"])
        if (other["user_name"] == lost["target_name"])
            opponent = other;
    const Played played = play(user, require(opponent, Refusal::noOpponentFound));
    records(user).setAt(place, played.record);
    panel(user).set("rematch_count", used + 1);
    return played.reply;
}

const Handlers handlers{
    {"league.LeaguePanelReq", [](const User& user, const Value&) { return panel(user); }},
    {"league.SearchTargetReq", search},
    {"league.ChallengeTargetReq", challenge},
    {"league.RematchReq", playAgain},
};

}

}
