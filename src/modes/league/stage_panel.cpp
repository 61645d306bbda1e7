/*
 * Shows the chosen stage and starts what can be done with it: the match, more tries, a sweep, or a
 * look at the opposing team. show() keeps the stage in chosen, from which the other methods read,
 * so it comes before them; showTickets() does without it. A match and a sweep first test what they
 * need, then send a request, and go on only if it succeeds. After a sweep or a purchase the counts
 * are updated and changed() is called, by which LeagueCampaignScene selects the stage again and so
 * redraws the panel.
 */
#include "modes/league/stage_panel.h"

#include <algorithm>
#include <cmath>
#include <memory>
#include <utility>

#include "core/text.h"
#include "engine/widgets/image.h"
#include "foundation/data/global_data.h"
#include "foundation/data/thing_ids.h"
#include "foundation/data/unlock_ids.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/game_common.h"
#include "foundation/tips/unlocking.h"
#include "foundation/user/kept.h"
#include "foundation/user/user_data.h"
#include "lineup/team_setting_layer.h"
#include "match/court/kinds.h"
#include "modes/more_tries.h"
#include "modes/rewards.h"
#include "modes/sweep_layer.h"
#include "protocol/actions/matches.h"

namespace league {

namespace {

constexpr int leagueMatch = int(court::MATCH_MODE::JRV);
constexpr int sweepsAtOnce = 10;
constexpr double usualCost = 6; // action points

// Those of the first five, the best one first.
Value leadingPlayer(const Value& club)
{
    Value best;
    // Below zero, so that a player without power still counts. Empty places are skipped, and of
    // equals the first stays.
    double most = -1;
    for (std::size_t place = 1; place <= 5; ++place) {
        const Value player = club["Num"].at(place);
        const double power = global_data::player_data[player]["combat_power"].number();
        if (player && power > most) {
            best = player;
            most = power;
        }
    }
    return best;
}

}

StagePanel::StagePanel(const Node& ownLayout, std::function<void()> onChange)
    : challengeButton(ownLayout.get<Widget>("Panel_box_menu/Button_challenge"))
    , layout(ownLayout)
    , changed(std::move(onChange))
{
    // The handlers hold this, so the panel must stay in place for as long as the buttons can be
    // tapped.
    challengeButton.onTap([this] { challenge(); });
    layout.get<Widget>("Panel_box_menu/Button_blue_x3").onTap([this] { offerSweep(); });
    layout.get<Widget>("Image_medium_box").onTap([this] { showTeam(); });
}

void StagePanel::show(const Stage& stage)
{
    // Kept first, since the methods called below read chosen.
    chosen = stage;
    layout.get<Widget>("Panel_blue_bar/Label_chapter_1").setText(stage.row["StageName"].text());
    layout.get<Widget>("Panel_blue_bar/Label_date").setText(stage.row["StageName2"].text());
    layout.get<Widget>("Panel_blue_bar/Label_time").setText(stage.row["Depict"].text());
    showOpponent();
    showTries();
    showSweep();
    showRewards();
}

void StagePanel::showOpponent()
{
    const Value club = chosen->club();
    layout.get<Widget>("Panel_text/Label_tarvens").setText(club["CLUB"].text());
    layout.get<Widget>("Panel_text/Label_power_number").setText(chosen->row["CPU"].text());
    layout.get<Widget>("Panel_text/Label_12").setText(text::number(cost()));
    // Only the last three digits of the player's id count: 20123 gives portrait 100123.
    IconManager::show(layout.get<Image>("Image_medium_box/JRV_Head_Demo"),
        IconManager::playerPortrait(100'000 + leadingPlayer(club).integer() % 1000));
}

void StagePanel::showTries()
{
    const bool isElite = chosen->campaign == Campaign::elite;
    auto& tries = layout.get<Widget>("Panel_text/Label_challenge_number_0");
    tries.setVisible(isElite);
    tries.setText(text::format("%d/%d", {chosen->triesLeft(), dailyTries}));
    // The same test as in challenge(), so the label says what a tap will do.
    layout.get<Widget>("Button_challenge/Label_challenge")
        .setText(isElite && chosen->triesLeft() <= 0 ? "购买次数" : "挑战");
}

void StagePanel::showSweep()
{
    const bool canSweep = chosen->stars() == mostStars;
    for (const char* const name :
        {"Panel_text/Label_Tickets", "Panel_text/Label_100", "Panel_box_menu/Button_blue_x3"})
        layout.get<Widget>(name).setVisible(canSweep);
    layout.get<Widget>("Button_blue_x3/Sweep_Label").setText(text::number(mostSweeps()));
    showTickets();
}

void StagePanel::showTickets()
{
    layout.get<Widget>("Panel_text/Label_100").setText(text::number(kept::itemCount(thing_ids::sweepTicket)));
}

void StagePanel::showRewards()
{
    const Value &row = chosen->row, &match = chosen->match;
    modes::showRewards(layout,
        {row["ITEM01"], row["ITEM02"], modes::iconOf(row["BAG01"]), modes::iconOf(row["BAG02"]),
            modes::iconOf(match["drop"])});
}

double StagePanel::cost() const
{
    // Rows without a move_cost take the usual 6.
    return chosen->row["move_cost"].number(usualCost);
}

int StagePanel::mostSweeps() const
{
    // An elite stage with 2 tries left allows 2 sweeps; a number below zero is taken as 0.
    return chosen->campaign == Campaign::elite ? std::clamp(chosen->triesLeft(), 0, sweepsAtOnce)
                                               : sweepsAtOnce;
}

void StagePanel::showTeam() const
{
    // The handlers are set in the constructor, before a stage has been shown.
    if (chosen)
        SceneManager::addLayerClass(
            "playerInfo_layer", {{"page", 1}, {"clubID", chosen->opponent()}, {"stageID", chosen->id()}});
}

// --- playing

void StagePanel::challenge()
{
    if (!chosen)
        return;
    // Tries come first: while none are left he is offered more, whatever his action points.
    if (chosen->campaign == Campaign::elite && chosen->triesLeft() <= 0)
        offerTries();
    else if (game_common::checkAcitonPointSufficence(cost()))
        TeamSettingLayer::open([this] { beginMatch(); });
}

void StagePanel::beginMatch()
{
    cUserData::user().action_point = cost();
    // When this fails he stays on the screen, and no battle begins.
    if (!Actions::JRVBattleBeginReq(int(chosen->campaign), chosen->id()))
        return;
    // hadWon is taken from the record as it was before this match.
    SceneManager::tranforScene(scene_mode::battle,
        {{"match", leagueMatch}, {"stage", text::number(chosen->id())}, {"isHome", chosen->isHome()},
            {"club_id", chosen->opponent()}, {"hadWon", chosen->stars() > 0}});
}

// --- more tries of an elite stage

void StagePanel::offerTries()
{
    modes::offerTries({.question = "PURCHASE_CHALLENGE_TIME",
        .privilege = "elite_reset",
        .prices = global_data::diamond_buying_elite_buying,
        .bought = [this] { return chosen->record["stage_buy"].integer(); },
        .request = [this] { return Actions::BuyStageBattleCntReq("kJRVElite", chosen->id()); },
        .done =
            [this] {
                // triesLeft() goes by stage_action_count, so the answer's fields must be in the
                // record before changed() redraws the panel.
                const Value bought = SceneManager::getKeepData("pve.BuyStageBattleCntRes")["stage_info"];
                for (const char* const field : {"stage_action_count", "stage_progress", "stage_buy"})
                    chosen->record.set(field, bought[field]);
                changed();
            }});
}

// --- sweeping: the rewards without the match

void StagePanel::offerSweep()
{
    // The points must do for the most sweeps: 10 at the usual cost need 60.
    if (!Global_Config::isModeUnLock(unlock_ids::sweeping)
        || !game_common::checkAcitonPointSufficence(mostSweeps() * cost()))
        return;
    SweepLayer::confirm([this] { return SweepLayer::comSweepCount(mostSweeps()); }, [this] { sweep(); });
}

// The server decides how many it runs.
void StagePanel::sweep()
{
    // Taken once, before the record changes: a higher stage_action_count would lower mostSweeps().
    const int asked = mostSweeps();
    cUserData::user().action_point = asked * cost();
    if (!Actions::SweepBattleReq(int(chosen->campaign), chosen->id()))
        return;
    const auto results = std::make_shared<SweepLayer>(asked);
    SceneManager::addLayer(results);
    // Tries and tickets are counted by what was run, not by what was asked. With a count of 1, two
    // sweeps make it 3 and leave no tries. Normal stages have no limit of tries to keep here.
    if (chosen->campaign == Campaign::elite)
        chosen->record.set(
            "stage_action_count", chosen->record["stage_action_count"].integer() + results->sweeps());
    kept::changeItemCount(thing_ids::sweepTicket, -results->sweeps());
    changed();
}

}
