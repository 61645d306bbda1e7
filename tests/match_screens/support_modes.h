// Matches of all modes, begun as their screens do it, by a user who may play whatever he likes.
#pragma once

#include <initializer_list>
#include <string>

#include "app/support.h"
#include "core/random.h"
#include "foundation/data/global_data.h"
#include "protocol/actions/matches.h"
#include "protocol/actions/team.h"
#include "protocol/actions/user.h"

// Begins matches of several modes with randomly drawn stages, for tests that play whatever comes
// up. refresh first gives user 1 on the server the levels, points and open stages that the modes
// ask for. A begin method then draws a stage or takes a fixed one, sends the mode's begin request
// and returns the answer in a Begun, together with the entry for the match and the name of the
// request that ends it. The draws include both bounds, so the lists and tables drawn from must not
// be empty.
inline int anyOf(std::initializer_list<int> numbers)
{
    return numbers.begin()[chance::integer(0, int(numbers.size()) - 1)];
}

inline int anyRow(const Value& table)
{
    // The position is drawn from 1 to the size, and the key found there is returned, so the ids of
    // the rows may have gaps.
    return Value(table.keyAt(std::size_t(chance::integer(1, int(table.size()))))).integer();
}

class ModesTest : public TownTest {
protected:
    struct Begun {
        bool accepted;
        Value entry; // as the mode's screen opens the match
        // The name of the request that ends a match of this mode.
        std::string end = "";
    };

    // A user who may play everything, as often as he likes.
    void refresh()
    {
        // Changes the server's side alone; the client learns of it by asking. Today's counters are
        // emptied as well, so calling it again between matches gives back the tries that were used
        // up.
        const auto user = server.user("1");
        user->info().set("level", 80);
        user->info().set("vip_level", 12);
        user->info().set("action_point", 1000);
        user->info().set("sanguo_token", 10);
        user->today().set("league_battles", Value::record());
        user->today().set("sanguo_battles", Value::record());
        user->today().set("trials", Value::record());
        user->today().set("vip_trials", 0);
        user->today().set("all_stars_beaten", Value::record());
        // The same list for seven days, so that the outcome does not depend on the weekday on
        // which the tests run.
        const Value everyDay = Value::list();
        for (int day = 0; day < 7; ++day)
            everyDay.push(Value::list({4, 5}));
        (*server.world())["wematch"].set("open_from_sunday", everyDay);
        (*user)["pve"]["ladder"].set("energies", Value::record());
        (*user)["pve"]["ladder"].set("index", 2);
        // league is not written back afterwards: a Value shares its contents, so setting through
        // it changes the user's record itself.
        const Value league = (*user)["pve"]["league"], cities = Value::list();
        for (const auto& [list, stages] : {std::pair("normal_stage_info_vec", global_data::jrv_stage),
                 std::pair("elite_stage_info_vec", global_data::elite_stage)}) {
            // Starts from an empty list, otherwise a second refresh would enter the stages twice.
            league.set(list, Value::list());
            for (const auto& [id, row] : stages.fields())
                league[list].push({{"stage_id", Value(id).number()}});
        }
        // The size is read before the push, so the difficulties run 1, 2, 3 and so on in the order
        // of the table.
        for (const auto& [id, row] : global_data::sanguo_stage.fields())
            cities.push({{"stage_id", Value(id).number()}, {"stage_progress", 2},
                {"stage_difficult", 1 + cities.size()}});
        (*user)["pve"].set("sanguo_stages", cities);
    }

    static Begun league()
    {
        // The flag has to travel with the stage, because leagueStage uses it to choose the
        // schedule in which the stage is looked up.
        const bool elite = chance::integer(0, 1);
        return leagueStage(anyRow(elite ? global_data::elite_stage : global_data::jrv_stage), elite);
    }
    static Begun leagueStage(int stage, bool elite = false)
    {
        const Value row = (elite ? global_data::data_jingying_match_schedule()
                                 : global_data::data_match_schedule())[stage];
        // The opponent is the club under AWAY if that is above 0, otherwise the one under HOME.
        return {Actions::JRVBattleBeginReq(elite ? 2 : 1, stage),
            {{"match", 1}, {"stage", stage}, {"club_id", row[row["AWAY"].number() > 0 ? "AWAY" : "HOME"]}},
            "pve.JRVBattleEndReq"};
    }
    static Begun campaign()
    {
        const int city = anyRow(global_data::sanguo_stage), guardian = chance::integer(1, 3);
        // The guardian picks the column, for example team_configuration2 for 2. The entry repeats
        // the same number, so club and guardian must come from one draw.
        const Value club = global_data::sanguo_stage[city]["team_configuration" + std::to_string(guardian)];
        return {Actions::SanGuoBattleBeginReq(city, club),
            {{"match", 2}, {"stage", city}, {"club_id", club}, {"select_general_index", guardian}},
            "pve.SanGuoBattleEndReq"};
    }
    static Begun allStars()
    {
        const int stage = anyRow(global_data::east_west);
        // Has to come before the branch below, which empties the description in the reply that
        // this request leaves behind.
        const bool accepted = Actions::AllStarBattleBeginReq(stage);
        if (chance::integer(0, 1)) // as from a server that leaves the description to the client
            SceneManager::getKeepData("pve.AllStarBattleBeginRes").set("data", {});
        return {accepted, {{"match", 4}, {"stage", stage}}, "pve.AllStarBattleEndReq"};
    }
    static Begun trial()
    {
        const int stage = anyOf({4001, 4002, 4003, 4004, 4005, 4006});
        return {Actions::WEMatchBattleBeginReq(stage),
            {{"match", 7}, {"stage", stage},
                {"club_id", global_data::week_match[stage]["team_configuration1"]}},
            "wematch.BattleEndReq"};
    }
    static Begun ladder()
    {
        return {Actions::BackToBackBattleBeginReq(), {{"match", 8}, {"stage", 1}, {"club_id", 1}},
            "pve.BackToBackBattleEndReq"};
    }
    static Begun vipTrial()
    {
        // The trial's number goes into the request alone; the entry names just the club that its
        // row has under battle.
        const int trial = chance::integer(1, 6);
        return {Actions::VipTrainBattleBeginReq(trial),
            {{"match", 11}, {"club_id", global_data::vip_trial_resource[trial]["battle"]}},
            "pve.VipTrainBattleEndReq"};
    }

    static void learnOfPlayers()
    {
        // Call it after refresh if the client is to know the new values.
        Actions::RoleInfoReq();
        Actions::TeamInfoReq();
        Actions::SkillInfoReq();
        Actions::MVPInfoReq();
        Actions::SanGuoStageMapReq();
    }
};
