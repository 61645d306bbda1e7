/*
 * Turns the server's list of stages into the records that the map shows, and answers questions
 * about one chosen stage. The reveal takes three passes: the cities told, then the strongholds
 * beside a won city, then the still locked neighbours of whatever has been won. Two numberings
 * meet here: records carry the server's number, while byId, Target::stage and the city table use
 * the map's id. The list and byId share their records, so renewing one in place changes both
 * views.
 */
#include "modes/sanguo/stages.h"

#include <algorithm>

#include "core/text.h"
#include "foundation/data/global_data.h"
#include "foundation/data/sanguo_stages.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/user/user_data.h"

namespace sanguo {

namespace {

constexpr std::size_t cityDigits = 4; // of its id, which a stronghold's has twice

bool isStronghold(const Value& record)
{
    return record["stage_id"].number() >= sanguo_stages::firstStronghold;
}

bool isWon(const Value& record) // in part at least
{
    return record["stage_progress"].number() > 0;
}

// The server tells of those that are unlocked.
Value recordOf(const Value& told, bool isUnlocked = true)
{
    const Value record{{"stage_id", told["stage_id"].number()}, {"bUnlocked", isUnlocked}};
    // Missing counts become 0, so a stage of which only the number is given makes a complete,
    // unbeaten record.
    for (const char* const count : {"star_rating", "stage_action_count", "stage_progress", "stage_buy"})
        record.set(count, told[count].number(0));
    // Left out when it isn't told, so that renew() keeps the difficulty that the record already
    // has.
    if (told.has("stage_difficult"))
        record.set("stage_difficult", told["stage_difficult"]);
    return record;
}

std::string shownId(const Value& record)
{
    return sanguo_stages::convertDataToStageId(record["stage_id"].number());
}

struct Ends {
    std::string first, last;
};
// 10011002 gives 1001 and 1002. The minimum keeps substr from throwing on an id shorter than four
// digits, whose last end is then empty.
Ends citiesOf(const std::string& stronghold)
{
    return {stronghold.substr(0, cityDigits), stronghold.substr(std::min(cityDigits, stronghold.size()))};
}

class Reveal {
public:
    void addCities(const Value& stages)
    {
        for (const Value& stage : stages)
            if (!isStronghold(stage))
                add(recordOf(stage));
    }

    void addStrongholds(const Value& stages)
    {
        for (const Value& stage : stages) {
            if (!isStronghold(stage))
                continue;
            const Ends cities = citiesOf(shownId(stage));
            // Needs addCities() to have run, because a city that isn't in byId counts as not won.
            if (isWon(found.byId[cities.first]) || isWon(found.byId[cities.last]))
                add(recordOf(stage));
        }
    }

    void addNeighbours(const Value& stage)
    {
        const std::string id = shownId(stage);
        if (isStronghold(stage)) {
            const Ends cities = citiesOf(id);
            discover(cities.first);
            discover(cities.last);
            return;
        }
        // The column lists the cities at the other ends. The smaller number goes first, so 1003
        // beside 1001 gives 10011003, whichever of the two was won.
        for (const std::string& other :
            text::split(global_data::pve_sanguo_stage[id]["stronghold"].text(), ","))
            if (!other.empty())
                discover(Value(id).number() < Value(other).number() ? id + other : other + id);
    }

    Revealed found{Value::list(), Value::record()};

private:
    void add(const Value& record)
    {
        found.list.push(record);
        found.byId.set(shownId(record), record);
    }

    void discover(const std::string& id)
    {
        // A stage that is already known stays as it is, so a locked neighbour can't replace what
        // the server has told.
        if (!found.byId.has(id))
            add(recordOf({{"stage_id", sanguo_stages::convertStageIdToData(Value(id).number())}}, false));
    }
};

}

Revealed allUnlockedStages(const Value& told)
{
    const Value first = global_data::select_star[cUserData::user().jrv_team_id]["sanguo_stage_id"];
    const Value stages = told.empty() ? Value::list({{{"stage_id", first}}}) : told;
    Reveal reveal;
    reveal.addCities(stages);
    reveal.addStrongholds(stages);
    // Walks the told stages and not found.list, which addNeighbours() lengthens meanwhile.
    for (const Value& stage : stages)
        if (isWon(stage))
            reveal.addNeighbours(stage);
    return reveal.found;
}

void renew(const Value& record, const Value& told)
{
    for (const auto& [field, value] : recordOf(told).fields())
        record.set(field, value);
}

std::string defaultStage(const Value& revealed)
{
    // The lowest rank wins. At difficulty 3 an unlocked city has -3, a locked one 125 and a
    // stronghold 253. Difficulties have to stay below 128, or the kinds would overlap.
    const auto rank = [](const Value& record) {
        const int kind = isStronghold(record) ? 2 : record["bUnlocked"].truth() ? 0 : 1;
        return kind * 128 - record["stage_difficult"].number(0);
    };
    Value best = revealed.at(1);
    // Among equal ranks the earlier record stays.
    for (const Value& record : revealed)
        if (rank(record) < rank(best))
            best = record;
    return shownId(best);
}

Value Target::city() const
{
    return global_data::pve_sanguo_stage[stage];
}

double Target::id() const
{
    return sanguo_stages::convertStageIdToData(Value(stage).number());
}

double Target::difficulty() const
{
    // Taken from the kept list of revealed stages, not from this target's own record.
    return sanguo_stages::getDifficultOfCity(SceneManager::getKeepData(sanguo_stages::revealed), id());
}

bool Target::isLocked() const
{
    // A stronghold has no row, so it doesn't count as locked even when its record says that it
    // isn't unlocked.
    return city() && !record["bUnlocked"].truth();
}

int Target::guardians() const
{
    return id() < sanguo_stages::firstStronghold ? sanguo_stages::guardians : 1;
}

int Target::next() const
{
    // Once all are beaten, the turn stays with the last guardian.
    return std::min(guardians(), beaten() + 1);
}

int Target::triesLeft() const
{
    return sanguo_stages::dailyTries - sanguo_stages::triesMade(record, guardian);
}

Value Target::club() const
{
    const Value row = city();
    // Strongholds share the club of row 1; their difficulty changes just the power shown.
    return row ? row[text::format("team_configuration%d", {guardian})]
               : global_data::sanguo_stronghold[1]["team_configuration"];
}

Value Target::power() const
{
    const double difficult = difficulty();
    const Value row = city()
        ? global_data::pve_sanguo_stage_config[sanguo_stages::guardianRow(difficult, guardian)]
        : global_data::sanguo_stronghold[difficult];
    return row["CPU"];
}

}
