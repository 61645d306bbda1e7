/*
 * Builds the stage list of one trial line and starts a match from the stage chosen there.
 * showStages fills `stages` from the table, gives each entry a button and lets select() take the
 * remembered place. From then on `chosen` is the one source for the details, the opposing team,
 * the cost and the match itself. The path to a match runs from challenge() through the lineup
 * screen to beginMatch(). The number of tries left is worked out anew every frame from the table
 * and the last known match info.
 */
#include "modes/trials/trial_stages_layer.h"

#include <algorithm>
#include <utility>

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/stage/stage.h"
#include "foundation/data/global_data.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/popups/rule_layer.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/game_common.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/kept.h"
#include "foundation/user/lists.h"
#include "foundation/user/user_data.h"
#include "lineup/team_setting_layer.h"
#include "match/court/kinds.h"
#include "modes/rewards.h"
#include "protocol/actions/matches.h"

namespace {

constexpr int trialMatch = int(court::MATCH_MODE::TRIAL);
constexpr int firstFarStage = 3; // from this one on the list begins at its end

constexpr std::string_view usualGround = "Status-Normal-Background-ip.png",
                           chosenGround = "Status-Press-Background-ip.png",
                           lockedGround = "Status-Lock-Background-ip.png";

// The daily allowance is looked up by the line's type, not by its position in the table.
int triesADay(int line)
{
    return Global_Config::getTableCell(global_data::week_time, "type", line)["times"].integer();
}

}

TrialStagesLayer::TrialStagesLayer(
    const TrialLine& ownLine, const Value& lastVisit, std::function<void()> onClose)
    : BasicLayer("Game_PlayersTrial_Main.json")
    , line(ownLine)
    , closed(std::move(onClose))
    , visit(lastVisit)
    , list(get<ScrollView>("background/Level-selective-interface-map-ScrollView"))
{
    if (!line.title.empty())
        get<Image>("Image_white/PVE_JRV_ArtText_Title").setPicture(line.title);
    get<Widget>("Equipment-Button-Close").onTap([this] { close(); });
    get<Widget>("Panel_box_menu/Button_challenge").onTap([this] { challenge(); });
    get<Widget>("Panel_box_menu/Button_Rule").onTap([this] {
        stage::runningScene()->make<RuleLayer>("规则说明", global_data::player_trial);
    });
    get<Widget>("Equipment-Icon-level/Image_medium_box").onTap([this] { showTeam(); });

    // Asking every frame is cheap, since showTries returns while the number stays the same. The
    // direct call after it fills the label before the first frame, and as `shownTries` begins at
    // -1, even a count of 0 gets written.
    everyFrame([this] { showTries(); });
    showTries();
    showStages();
    // Comes after showStages, so that the list has its buttons when it jumps. Without a remembered
    // stage the place counts as 1 and the list stays at its beginning; with place 3 it jumps.
    if (visit[line.type].integer(1) >= firstFarStage)
        list.jumpTo({.x = 100});
}

void TrialStagesLayer::close()
{
    // The callback runs while this layer, which owns the function, is still in place.
    closed();
    removeSelf();
}

int TrialStagesLayer::triesLeft() const
{
    // The used tries stand in the kept answer under `battle_type`, the allowance in the table
    // under `type`. With 3 times a day and a `battle_cnt` of 2, one try is left.
    const Value told
        = Global_Config::getTableCell(SceneManager::getKeepData("WEMatchInfoRes"), "battle_type", line.type);
    return triesADay(line.type) - told["battle_cnt"].integer();
}

// A new day brings new ones while he is here.
void TrialStagesLayer::showTries()
{
    if (triesLeft() == shownTries)
        return;
    shownTries = triesLeft();
    get<Widget>("Panel_Times/Label_Times_Value").setText(text::number(shownTries));
}

void TrialStagesLayer::showStages()
{
    // The three resets belong together. `stages` and `chosen` point at pictures inside the removed
    // buttons, and select() would repaint the old one through `chosen.ground` if that were kept.
    list.removeChildren();
    stages.clear();
    chosen = {};
    findStages();
    for (int place = 1; place <= int(stages.size()); ++place)
        addButton(place);
    list.lineUp();
    // Selecting comes last, because it paints the ground that addButton has stored for the place.
    select(visit[line.type].integer(1));
}

void TrialStagesLayer::findStages()
{
    // The unlock level itself is enough: a stage with `unlock` 20 is open at level 20 and locked
    // at 19.
    for (const auto& [id, row] : global_data::week_match.fields())
        if (row["type"] == Value(line.type))
            stages.push_back({.id = id, .row = row, .isOpen = kept::userLevel() >= row["unlock"].number()});
    // Ids are compared as text, which agrees with their numeric order as long as they have equally
    // many digits. A stage's place is its position here plus 1, so sorting has to be finished
    // before buttons are made.
    std::ranges::sort(stages, {}, [](const Stage& stage) { return stage.id.text(); });
}

void TrialStagesLayer::addButton(int place)
{
    // A reference, not a copy: the pointer to the button's ground must end up in `stages`, where
    // select() finds it.
    Stage& stage = stages[std::size_t(place) - 1];
    const auto button = layouts::get("Game_PlayersTrial_Part.json");
    stage.ground = &button->get<Image>("Level_Image");
    stage.ground->setPicture(stage.isOpen ? usualGround : lockedGround);
    const Value difficulty = stage.row["show_level"];
    auto& cup = button->get<Image>("Image_7");
    cup.setPicture(text::format("Icon-Cup-Difficulty-%d-ip.png", {difficulty}));
    // The cup and the lock label exclude each other: an open stage shows its cup, a locked one the
    // level that opens it.
    cup.setVisible(stage.isOpen);
    button->get<Image>("Level").setPicture(text::format("Text-Difficulty-%d-ip.png", {difficulty}));
    auto& lock = button->get<Widget>("Label_Disable");
    lock.setText(stage.row["unlock"].text() + "级开启");
    lock.setVisible(!stage.isOpen);
    // Locked buttons get no handler, so a tap can't choose a locked stage.
    if (stage.isOpen)
        button->onTap([this, place] { select(place); });
    list.add(button);
}

void TrialStagesLayer::select(int place)
{
    // Also covers a line without stages: place 1 is greater than 0, so `chosen` stays empty and no
    // details are written.
    if (place > int(stages.size()))
        return;
    // The former stage goes back to its usual ground first. If the same stage is tapped again, it
    // is painted usual and then chosen, and so still ends as chosen.
    if (chosen.ground)
        chosen.ground->setPicture(usualGround);
    visit.set(line.type, place);
    // A copy, whose `ground` still points at the picture in the list, so that the next call can
    // repaint it.
    chosen = stages[std::size_t(place) - 1];
    chosen.ground->setPicture(chosenGround);
    showDetails();
}

void TrialStagesLayer::showDetails()
{
    const Value& row = chosen.row;
    get<Widget>("Panel_text/Label_12").setText(row["move_cost"].text());
    get<Widget>("Panel_text/Label_tarvens").setText(row["depict"].text());
    get<Widget>("Panel_text/Label_power_number").setText(row["cpu"].text());
    // The two items are passed as they are, while the bag is first turned into its icon.
    modes::showRewards(*this, {row["item01"], row["item02"], modes::iconOf(row["bag01"])});
    const int player = global_data::convertPlayerID4LoadTexture(row["player_icon"].integer());
    IconManager::show(get<Image>("Image_medium_box/JRV_Head_Demo"), IconManager::playerPortrait(player));
}

void TrialStagesLayer::showTeam() const
{
    const Value& row = chosen.row;
    // Renames the table's columns to the keys sent along with the layer: `passivelv` becomes
    // `plevel`, for instance, and `star` becomes `stars`.
    const Value strength{{"level", row["level"]}, {"plevel", row["passivelv"]}, {"slevel", row["skilllv"]},
        {"coefficient", row["coefficient"]}, {"stars", row["star"]}, {"frame", row["frame"]}};
    SceneManager::addLayerClass(
        "playerInfo_layer", {{"page", 1}, {"clubID", row["team_configuration1"]}, {"stageData", strength}});
}

void TrialStagesLayer::challenge()
{
    // Tries are checked before action points, so a user who lacks both is told about the tries.
    // Only when both suffice does the lineup open, with the line's own team, and the match begins
    // from its callback.
    if (triesLeft() <= 0)
        tips_layer::createFadeTips("今天的挑战次数用尽，请明天再来吧。");
    else if (game_common::checkAcitonPointSufficence(chosen.row["move_cost"].number()))
        TeamSettingLayer::open([this] { beginMatch(); }, line.team);
}

void TrialStagesLayer::beginMatch() const
{
    cUserData::user().action_point = chosen.row["move_cost"].number();
    const double id = chosen.id.number();
    // The scene changes only if the request succeeds; otherwise the user stays where he is.
    if (Actions::WEMatchBattleBeginReq(id))
        SceneManager::tranforScene(scene_mode::battle,
            {{"match", trialMatch}, {"stage", id}, {"club_id", chosen.row["team_configuration1"]},
                {"isHome", false}, {"hadWon", false}});
}
