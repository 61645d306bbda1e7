/*
 * Lets the user put five players on the positions of a tactic and start or stop its training. A
 * tap in the list sets chosen and opens the panel; showUpgrade then loads the recorded trainees
 * into assigned and redraws all parts. Taps on players and positions change only assigned and
 * selected, and nothing reaches the server before toggle. Replies come back through updateUI,
 * while updateTime counts down and asks for the end of trainings that have run out.
 */
#include "attic/old_tactics_layer.h"

#include <algorithm>

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/pictures/program.h"
#include "engine/widgets/bars.h"
#include "engine/widgets/scroll_view.h"
#include "foundation/data/global_data.h"
#include "foundation/device/game_config.h"
#include "foundation/device/shader.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/icons/star_row.h"
#include "foundation/screens/heights.h"
#include "foundation/screens/mylib.h"
#include "foundation/user/game_texts.h"
#include "foundation/user/kept.h"
#include "foundation/user/roster.h"
#include "foundation/user/user_data.h"
#include "lineup/looks.h"
#include "lineup/team_record.h"
#include "protocol/actions/team.h"
#include "skills/tactics/tactics_records.h"

namespace {

constexpr std::size_t bonusLines = 3;
constexpr double bonusPerLevel = 2; // percent
constexpr double gap = 5;
constexpr int pauseAfterFailure = 30; // seconds
// The numbers serve as indices of assigned and of ALL_POSITION and as bit numbers in a tactic's
// flag, so their order can't change alone.
enum { C, PF, SF, SG, PG };           // the positions

bool trains(const Value& tactic)
{
    return tactic["study_begin_time"].number() > 0;
}

double secondsLeft(const Value& tactic)
{
    // Stops at 0: with an end at 1000, a server time of 940 gives 60 and one of 1005 gives 0. A
    // tactic that isn't trained gives 0 as well, so callers who need the difference ask trains
    // too.
    return trains(tactic) ? std::max(0.0, tactic["study_end_time"].number() - cUserData::serverNow()) : 0;
}

void showHead(const Node& card, int player)
{
    IconManager::show(card.get<Image>("JRV_Head_Demo"), IconManager::playerPortrait(player));
}

}

// The list is made before the panel, so its callback, which uses the panel, may run only after
// construction.
OldTacticsLayer::OldTacticsLayer()
    : list(make<TacticsList>([this](int tactic) {
        chosen = tactic;
        panel->setVisible(true);
        showUpgrade();
    }))
    , panel(layouts::get("Tactics_Update.json"))
{
    add(panel);
    mylib::autoScaleWidget4DifferentResolution(*panel);
    panel->setVisible(false);
    panel->get<Widget>("Button_Close_Normal").onTap([this] { close(); });
    panel->get<Widget>("Button_Blue_Normal").onTap([this] { toggle(); });
    showTints();
}

// Those whom he has chosen and not sent to training yet are chosen still.
void OldTacticsLayer::takeOver(const Screen& before)
{
    const auto& other = dynamic_cast<const OldTacticsLayer&>(before);
    if (!other.panel->visible())
        return;
    chosen = other.chosen;
    panel->setVisible(true);
    showUpgrade();
    // When a training runs in either screen, the recorded trainees that showUpgrade has just
    // loaded count, and the earlier unsent choice is dropped.
    if (isRunning || other.isRunning)
        return;
    assigned = other.assigned;
    selected = other.selected;
    // Both lists were drawn from the records a moment ago and have to follow the assignment taken
    // over.
    showPlayer();
    showTrain();
}

// It has no scene of its own.
void OldTacticsLayer::onEnter()
{
    BasicLayer::onEnter();
    setZ(heights::window);
}

void OldTacticsLayer::close()
{
    panel->setVisible(false);
    showTints();
}

// Tactics that the club owns are grey until somebody trains them.
void OldTacticsLayer::showTints()
{
    // Tactics without a record are left as the list drew them. For the others a null program takes
    // the grey away again once somebody trains.
    for (const auto& [tactic, button] : list.entries())
        if (const Value known = skills::tactic(tactic))
            button->get<Node>("Icon-Skill-1")
                .setProgram(known["train_player_vec"].empty() ? programs::get(cShader::gray) : nullptr);
}

// --- the chosen tactic

void OldTacticsLayer::showUpgrade()
{
    const Value known = skills::tactic(chosen), trainees = known["train_player_vec"];
    selected = C;
    // Trainees are listed from 1 in an order of their own, and trainingPlace tells the position of
    // each. A missing one has to read as 0, the mark of an empty position. This precedes
    // showPlayer and showTrain, which draw from assigned.
    for (std::size_t trainee = 0; trainee < positions; ++trainee)
        assigned[skills::trainingPlace(trainee)] = trainees.at(trainee + 1).integer();

    const auto& training = panel->get<Node>("Tactics_Training");
    const double percent
        = skills::progress(known["tactics_exp"], global_data::tactics_up[known["level"]]["tac_exp"]);
    training.get<Widget>("Training_Text_01").setText(global_data::all_tactics[chosen]["tac_name"].text());
    training.get<Widget>("Training_Text_04").setText(text::format("%d", {percent}));
    training.get<LoadingBar>("Slice9_Favor_Advanced_Background_01/Slice9_Exp_Advanced").setPercent(percent);
    showBonuses();
    showState();
    showPlayer();
    showTrain();
}

// A line for each position that the tactic helps.
void OldTacticsLayer::showBonuses()
{
    const int flags = global_data::all_tactics[chosen]["flag"].integer();
    // Two percent for each level, so level 4 shows +8% on every line.
    const double bonus = bonusPerLevel * skills::tactic(chosen)["level"].number();
    std::size_t line = 0;
    for (std::size_t position = 0; position < positions && line < bonusLines; ++position) {
        if (!(flags >> position & 1))
            continue;
        ++line;
        panel->get<Widget>(text::format("Training_Up_Text_%02d", {line}))
            .setText(game_config::ALL_POSITION[position].name);
        // The bars are numbered one higher than the texts, because bar 01 shows the progress of
        // the training.
        panel
            ->get<LoadingBar>(
                text::format("Slice9_Favor_Advanced_Background_%02d/Slice9_Exp_Advanced", {line + 1}))
            .setPercent(bonus);
        panel->get<Widget>(text::format("Training_Add_Text_%02d", {line}))
            .setText(text::format("+%d%%", {bonus}));
    }
}

void OldTacticsLayer::showState()
{
    const Value known = skills::tactic(chosen);
    const double level = known["level"].number();
    // Kept for takeOver, which compares the old screen with the new one.
    isRunning = trains(known);
    panel->get<Widget>("Button_Blue_Normal/Train_Text").setText(isRunning ? "终止训练" : "开始训练");
    // While training, the level aimed at is shown: at level 4 the text names 5.
    panel->get<Widget>("Training_Text_02")
        .setText(isRunning ? text::format("正在升至等级 %d", {level + 1}) : text::format("等级 %d", {level}));
    showTime();
}

void OldTacticsLayer::showTime()
{
    panel->get<Widget>("Trainimg_Remain_Time")
        .setText(Global_Config::getTimerShow(secondsLeft(skills::tactic(chosen)), true));
}

// --- who can stand on the selected position

void OldTacticsLayer::showPlayer()
{
    auto& view = panel->get<ScrollView>("Player_ScrollView_01");
    view.removeChildren();
    // Candidates point to buttons inside the rows just removed, so the two are emptied together.
    candidates.clear();
    for (const Value& role : kept::roles()) {
        const int player = role["role_template_id"].integer();
        const bool isAssigned = std::ranges::find(assigned, player) != assigned.end();
        // Players busy with another training are left out, but those assigned here stay in the
        // list, or they couldn't be taken off again.
        if ((Global_Config::isTraining(role) && !isAssigned) || !lineup::plays(role, selected))
            continue;
        const Value card = global_data::player_data[player];
        const auto row = layouts::get("Tactics_Update_Scrollview_01.json");
        showHead(*row, player);
        row->get<Widget>("Player_Name").setText(card["name"].text());
        row->get<Image>("Text_Character_S")
            .setPicture(IconManager::playerQualityIcon(card["rank_id"].integer()));
        row->get<Widget>("Player_Level_Number").setText(role["level"].text());
        row->get<Widget>("Physical_Power_Text")
            .setText(text::format("%d/%d", {role["energy"].number(), Global_Config::player_total_tili()}));
        row->get<LoadingBar>("Slice9_Power_Advanced").setPercent(lineup::energyShare(role) * 100);
        star_row::show(*row, role["stars"]);
        auto& button = row->get<Widget>("Button_Already_Stage_Normal");
        button.onTap([this, player] { choose(player); });
        candidates.push_back({player, &button});
        view.add(row);
    }
    view.lineUp(gap);
    showMarks();
}

void OldTacticsLayer::showMarks()
{
    // Only the captions change after a choice; the rows themselves depend on the selected position
    // and not on who is assigned.
    for (const auto& [player, button] : candidates)
        button->get<Widget>("Train_Text")
            .setText(std::ranges::find(assigned, player) == assigned.end() ? "训练" : "训练中");
}

// Who stands somewhere already leaves his place, anybody else takes the selected one.
void OldTacticsLayer::choose(int player)
{
    // Keeps a player from holding two positions. With 7 on C and PF selected, choosing 7 empties
    // C, and choosing 9 puts him on PF in place of whoever stood there.
    const auto place = std::ranges::find(assigned, player);
    if (place == assigned.end())
        assigned[selected] = player;
    else
        *place = 0;
    showMarks();
    showTrain();
}

void OldTacticsLayer::showTrain()
{
    auto& view = panel->get<ScrollView>("Player_ScrollView_02");
    view.removeChildren();
    for (std::size_t position = 0; position < positions; ++position) {
        const auto slot = layouts::get("Tactics_Update_Scrollview_02.json");
        slot->get<Widget>("Icon_Players_Avatar_Unselected_Background/Player_Text")
            .setText(game_config::ALL_POSITION[position].name);
        // An empty position asks for role 0, finds none, and its card is hidden.
        const Value role = kept::role(assigned[position]);
        auto& card = slot->get<Widget>("Players_Avatar_Background");
        card.setVisible(bool(role));
        if (role) {
            showHead(card, assigned[position]);
            card.get<Widget>("Players_Level_Background/Player_Text").setText(role["level"].text());
            star_row::show(card, role["stars"], star_row::onCards);
        }
        slot->onTap([this, position] {
            // The candidates depend on the position, so they are listed again; the assignment
            // stays as it is.
            selected = position;
            showPlayer();
        });
        view.add(slot);
    }
    view.lineUp(gap);
}

// --- the training

void OldTacticsLayer::toggle()
{
    // Decided from the record, not from the button's text. The request takes the players as PG,
    // PF, SG, SF, C, which differs from the order in assigned, hence the named indices.
    if (trains(skills::tactic(chosen)))
        Actions::TacticsStudyCancelReq(chosen);
    else if (std::ranges::find(assigned, 0) != assigned.end())
        mylib::showAlert("球员位置不能为空，请补满!");
    else
        Actions::TacticsStudyReq(chosen, assigned[PG], assigned[PF], assigned[SG], assigned[SF], assigned[C]);
}

void OldTacticsLayer::updateUI(std::string_view event, const Value& data)
{
    const bool hasFinished = event == "tactics.TacticsStudyFinishRes";
    // The panel turns to the tactic that has finished, even if the user was looking at another.
    if (hasFinished)
        chosen = data["tactics_id"].integer();
    // A start changes only the state and the time. After an end or a cancellation the roles are
    // fetched first, as showPlayer reads from them who is training, and without them nothing is
    // redrawn.
    if (event == "tactics.TacticsStudyRes")
        showState();
    else if ((hasFinished || event == "tactics.TacticsStudyCancelRes") && Actions::RoleInfoReq())
        showUpgrade();
}

// A training whose time was over a second ago is finished now, unless the server has done so itself.
void OldTacticsLayer::updateTime()
{
    pause = std::max(0, pause - 1);
    for (const Value& tactic : cUserData::user().user_tactics_inuse) {
        // Compares the time left as stored at the previous call, before it is renewed below. If
        // this call stores 0, only the next one asks for the end, which gives the server a second
        // to do it.
        if (trains(tactic) && tactic["study_left_time"] == Value(0))
            finish(tactic);
        tactic.set("study_left_time", secondsLeft(tactic));
    }
    showTime();
}

// The user reads why it failed, and should not read it every second.
void OldTacticsLayer::finish(const Value& tactic)
{
    // During the pause no request is sent at all. One failure holds back every tactic, not just
    // this one: 30 falls by one with each updateTime, and the thirtieth call may ask again.
    if (pause == 0 && !Actions::TacticsStudyFinishReq(tactic["id"]))
        pause = pauseAfterFailure;
}
