/*
 * Shows one tactic with its five places, adds up the experience that the placed players bring per
 * hour, and starts or cancels the training. showTraining() fills the page from the records, and
 * showState() then sets buttons, effect and dragging by which tactic is in training. The placed
 * players live in `board`, which calls showRate() when they change. start() and cancel() only send
 * requests; the page changes when its owner calls showTraining() after the reply.
 */
#include "skills/tactics/tactics_training_page.h"

#include <algorithm>
#include <memory>
#include <utility>
#include <vector>

#include "core/text.h"
#include "engine/widgets/bars.h"
#include "foundation/data/global_data.h"
#include "foundation/data/tactics_training.h"
#include "foundation/effects/effects.h"
#include "foundation/popups/popups.h"
#include "foundation/screens/controls.h"
#include "foundation/screens/mylib.h"
#include "foundation/user/game_texts.h"
#include "foundation/user/kept.h"
#include "foundation/user/roster.h"
#include "foundation/user/user_data.h"
#include "lineup/team_record.h"
#include "protocol/actions/items.h"
#include "protocol/actions/team.h"
#include "skills/tactics/tactics_records.h"
#include "skills/tactics/trainee_card.h"

namespace {

constexpr int stripLight = 128; // opacity

// Counted from the centre, as the board does: PG is place 4, where trainingPlace() puts trainee 0.
enum { C, PF, SF, SG, PG }; // places of a lineup

double hourlyExperience(const Role& role)
{
    return tactics_training::hourlyExperience(
        global_data::tactics_player_exp[role.stars()], role.card()["rank_id"], role.level());
}

}

TacticsTrainingPage::TacticsTrainingPage()
    : BasicLayer("Tactics_Training.json")
    , board(*this,
          {
              .card = [this] { return std::make_shared<TraineeCard>(*this); },
              .light = cFX::createSettingSelect,
              .stripLight = stripLight,
          },
          {.places = lineup::starters}, {.changed = [this] { showRate(); }})
{
    board.chooseTab(PlayerBoard::allPlayers);
    inMiddle(get<Node>("Training_fx"), cFX::createTacticsTrain());

    get<Widget>("Panel_Title/Button_close").onTap([this] { setVisible(false); });
    get<Widget>("Button_Training").onTap([this] { start(); });
    get<Widget>("Button_Cancel").onTap([this] { cancel(); });
    get<Widget>("Button_Rule").onTap([] {
        Global_Config::showRule("战术训练规则说明", global_data::league_rule);
    });
    setVisible(false);
}

void TacticsTrainingPage::showTraining(int id)
{
    // Set first, because showState() and showClock() read it below, and start() and cancel()
    // later.
    tactic = id;
    const Value known = skills::tactic(id), level = global_data::tactics_level[known["level"]];
    std::vector<Value> free = lineup::strongestFirst(kept::roles()), trainees(lineup::starters);
    // Players in training leave the strip, so this tactic's trainees stand only on their
    // positions. Erasing keeps the order by strength.
    std::erase_if(free, Global_Config::isTraining);
    // The record counts its trainees from 1, the loop from 0. The first one in the record, the
    // point guard, goes to place 4, the last one to place 0.
    for (std::size_t trainee = 0; trainee < trainees.size(); ++trainee)
        trainees[skills::trainingPlace(trainee)] = kept::role(known["train_player_vec"].at(trainee + 1));
    board.show(std::move(free), std::move(trainees));
    // The rate is summed from the board, so the board must be filled before.
    showRate();

    get<Widget>("Label_Zhanshu").setText(global_data::all_tactics[id]["tac_name"].text());
    get<Widget>("Label_Level").setText(known["level"].text());
    skills::showExperience(get<Widget>("Slice9_Tactic_Details_Experience_Background_Area/Label_35"),
        get<LoadingBar>("Slice9_Tactic_Details_Experience_Background_Area/ProgressBar_34"), known);
    get<Widget>("Training/Label_Num_02").setText(text::number(level["hp_cost"].number()));
    showState();
    setVisible(true);
}

void TacticsTrainingPage::renew()
{
    // This button still tells how the page was drawn last: visible means that the tactic was in
    // training. It has to be read before showTraining() sets it anew.
    const bool trained = get<Widget>("Button_Cancel").visible();
    std::vector<Value> placed;
    // Only the ids are taken from the board; the players are looked up again, since their records
    // may have changed. This too must come before showTraining(), which replaces the lineup.
    for (const Role player : board.lineup())
        placed.push_back(kept::role(player.id()));
    showTraining(tactic);
    // If the tactic was in training, the board held its trainees and not a choice of the user. If
    // one is in training now, nobody may be placed. In both cases what showTraining() has drawn
    // stands.
    if (trained || skills::tacticInTraining() > 0)
        return;
    board.field(std::move(placed));
    showRate();
}

void TacticsTrainingPage::showRate()
{
    double hourly = 0;
    for (const Value& trainee : board.lineup())
        hourly += hourlyExperience(trainee);
    get<Widget>("Training/Label_Num_01").setText(text::format("%d/小时", {hourly}));
}

// Nobody changes places while they train.
void TacticsTrainingPage::showState()
{
    // While tactic 3 trains, its own page shows the cancel button and the effect. The page of
    // tactic 5 shows the training button, but its players can't be dragged either. With 0 nobody
    // trains and dragging is on.
    const int training = skills::tacticInTraining();
    board.letDrag(training == 0);
    get<Widget>("Button_Cancel").setVisible(training == tactic);
    get<Widget>("Button_Training").setVisible(training != tactic);
    // At the highest level there is nothing left to train for.
    setAvailable(get<Widget>("Button_Training"), !skills::isHighest(skills::tactic(tactic)));
    get<Node>("Training_fx").setVisible(training == tactic);
    showClock();
}

void TacticsTrainingPage::showClock()
{
    const double begin = skills::tactic(tactic)["study_begin_time"].number();
    // This is the time since the start, not the time left: a start at 1000 and a server time of
    // 1090 give 90. Without a start it is 0, and a start that lies ahead of the server's clock
    // doesn't count below 0.
    const double passed = begin > 0 ? std::max(0.0, cUserData::serverNow() - begin) : 0;
    get<Widget>("Training/Label_Num_03").setText(Global_Config::getTimerShow(passed, true));
}

// --- the training

void TacticsTrainingPage::start()
{
    // The lineup has an entry for an empty place too, so each one is tested and not their number.
    if (!std::ranges::all_of(board.lineup(), [](const Value& trainee) { return bool(trainee); }))
        return mylib::showAlert("球员位置不能为空，请补满!");
    const double energy = global_data::tactics_level["1"]["hp_cost"].number(); // whatever the tactic's level
    // The lineup is read inside the callback, so the request names those who are on the board when
    // it runs.
    Global_Config::showRoleEnergy(energy, [this] {
        const auto at
            = [this](std::size_t place) { return board.lineup()[place]["role_template_id"].integer(); };
        // The request wants the players in an order of its own, here places 4, 1, 3, 2 and 0. The
        // names of the places keep them from being mixed up.
        if (Actions::TacticsStudyReq(tactic, at(PG), at(PF), at(SG), at(SF), at(C)))
            Actions::ItemInfoReq(); // the drinks are gone
    });
}

void TacticsTrainingPage::cancel() const
{
    // The first handler does nothing, the second sends the request. The id is copied, so the popup
    // doesn't depend on the page.
    mylib::showAlert(
        "亲，是否要取消训练!", [] {}, [id = tactic] { Actions::TacticsStudyCancelReq(id); });
}
