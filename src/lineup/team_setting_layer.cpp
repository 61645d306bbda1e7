/*
 * Shows one lineup with its players, tactics and salaries, and leads on to the match, the editors
 * and the popups. open() fetches the records first, because the constructor shows what is kept.
 * The two editors replace this screen and take `start` and the type along; the popups lie above it
 * and report back through callbacks. showSalaries() stores the figures by which startMatch()
 * decides, so a purchase must lead back to it. When the screen is entered, teach() picks what the
 * tutorial points at.
 */
#include "lineup/team_setting_layer.h"

#include <algorithm>
#include <array>
#include <utility>

#include "core/text.h"
#include "foundation/data/global_data.h"
#include "foundation/data/unlock_ids.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/controls.h"
#include "foundation/screens/mylib.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/tips/unlocking.h"
#include "lineup/looks.h"
#include "lineup/team_add_gong_zi_mao_layer.h"
#include "lineup/team_change_player_layer.h"
#include "lineup/team_gong_zi_mao_alert.h"
#include "lineup/team_one_key_add_power.h"
#include "lineup/team_record.h"
#include "lineup/team_zhan_shu_choice_layer.h"
#include "protocol/actions/items.h"
#include "protocol/actions/team.h"
#include "tutorial/guide_manager.h"

namespace {

constexpr double outPlayersSize = 20;
constexpr double untilAdvice = 0.4; // seconds after a refusal, which has risen out of its way by then

// Substitutes are counted from the right.
struct PlaceNames {
    std::string_view card, energy; // the button, and what holds the bar and the heart
};
// In the order of the places, C to PG and then the bench, so the numbers run backwards: place 5,
// the substitute C, has the widgets with 5, and place 9 those with 1. A starter's bar sits in the
// same panel as his button.
constexpr std::array<PlaceNames, lineup::places> placeNames{{
    {"Panel_c/Button_player", "Panel_c"},
    {"Panel_pf/Button_player", "Panel_pf"},
    {"Panel_sf/Button_player", "Panel_sf"},
    {"Panel_sg/Button_player", "Panel_sg"},
    {"Panel_pg/Button_player", "Panel_pg"},
    {"Button_tibu5", "ImageView_LoadingBar_bg_05"},
    {"Button_tibu4", "ImageView_LoadingBar_bg_04"},
    {"Button_tibu3", "ImageView_LoadingBar_bg_03"},
    {"Button_tibu2", "ImageView_LoadingBar_bg_02"},
    {"Button_tibu1", "ImageView_LoadingBar_bg_01"},
}};

struct TacticNames {
    std::string_view button, label;
};
// In the order of the quarters: index 2 is the third quarter, whose label is the first of the
// second half.
constexpr std::array<TacticNames, 4> tacticNames{{
    {"Button_quarter1", "Tactics_First_Half_Name_01"},
    {"Button_quarter2", "Tactics_First_Half_Name_02"},
    {"Button_quarter3", "Tactics_second_Half_Name_01"},
    {"Button_quarter4", "Tactics_second_Half_Name_02"},
}};

bool isTrial(std::string_view teamType)
{
    return teamType == kept::innerTrialTeam || teamType == kept::outerTrialTeam;
}

// The lowest VIP level at which a whole lineup can be refreshed at once.
int refillLevel()
{
    std::vector<int> levels;
    // The levels are keys and come as text, so they are turned into numbers before the least is
    // sought; as text, 10 would come before 2.
    for (const auto& [level, row] : global_data::vip_function.fields())
        if (row["one_hp"].number() > 0)
            levels.push_back(Value(level).integer());
    // An empty list has no least element to read. It gives 0, which refill() treats as open to
    // everybody.
    return levels.empty() ? 0 : *std::ranges::min_element(levels);
}

}

void TeamSettingLayer::open(std::function<void()> start, std::string_view teamType)
{
    // The first request that fails ends the chain, and the screen doesn't open.
    if (Actions::RoleInfoReq() && Actions::TeamInfoReq() && Actions::ItemInfoReq())
        SceneManager::openLayer<TeamSettingLayer>(std::move(start), teamType);
}

TeamSettingLayer::TeamSettingLayer(std::function<void()> begin, std::string_view type)
    : BasicLayer("Team_Main.json")
    , start(std::move(begin))
    , teamType(type)
    , startButton(get<Widget>("Button_startGame"))
    , changeButton(get<Widget>("Button_Change_Team_0"))
    , salaryFigures(get<TextLabel>("Add_Coins/Coins_Numbers"))
{
    get<Widget>("Button_close").onTap([this] { removeSelf(); });
    startButton.onTap([this] { startMatch(); });
    changeButton.onTap([this] { changePlayers(); });
    get<Widget>("MainInterface_Button_Add").onTap([this] { raiseSalaryCap(); });
    auto& tacticsButton = get<Widget>("Tactics_First_Half_Edit");
    tacticsButton.onTap([this] { changeTactics(); });
    setAvailable(tacticsButton, !isTrial(teamType));
    auto& refillButton = get<Widget>("Button_add_strength");
    refillButton.onTap([this] { refill(); });
    if (teamType == kept::backToBackTeam)
        showOutPlayers(refillButton);

    get<Widget>("Slice9_Data_Background_02/Text_02").setText(lineup::title(teamType));
    // `begin` has been moved from by now, so `start` must be asked. Without it there is no match
    // to begin, and startMatch() merely closes the screen.
    if (!start)
        get<Widget>("Button_startGame_Text").setText("确定");
    showPlayers();
    showTactics();
    showSalaries();
    GuideManager::offer("TeamSettingLayer.changeButton", changeButton);
    GuideManager::offer("TeamSettingLayer.startButton", startButton);
}

// Nobody recovers in the ladder; its run ends when too many are out.
void TeamSettingLayer::showOutPlayers(Widget& refillButton)
{
    // Held in a variable, so that begin() and end() below belong to the same list. These are all
    // his cards in the ladder, not only the ten in the lineup.
    const Value players = lineup::players(teamType);
    const Value most = global_data::initial["back_player_over"]["value"];
    const auto out = std::count_if(players.begin(), players.end(), lineup::isOut);
    // The text is made in the button's parent, so the button's position can be taken over as it
    // is.
    auto& text = refillButton.parent()->make<TextLabel>(
        text::format("已淘汰球员%d/%d", {out, most}), TextStyle{.size = outPlayersSize});
    text.setPosition(refillButton.position());
    refillButton.setVisible(false);
}

// Meant to run once for each screen, since it appends to `places`: a second run would leave twenty
// entries.
void TeamSettingLayer::showPlayers()
{
    const std::vector<Value> players = lineup::lineUp(teamType);
    get<Widget>("Slice9_Data_Background_01/Text_01_0").setText(text::number(lineup::power(players)));
    for (std::size_t place = 0; place < lineup::places; ++place) {
        const auto& [card, energy] = placeNames[place];
        const auto& holder = get<Widget>(energy);
        places.emplace_back(get<Widget>(card), holder.get<LoadingBar>("LoadingBar"), holder.get<Node>("tx"),
            players[place], teamType == kept::backToBackTeam);
    }
}

void TeamSettingLayer::showTactics()
{
    const Value tactics = lineup::team(teamType)["tactics_info_vec"];
    for (std::size_t half = 0; half < tacticNames.size(); ++half) {
        // The list counts from 1, so index 0 reads the first tactic. With id 0 the button keeps
        // the layout's look and gets no action.
        const int id = tactics.at(half + 1)["tactics_id"].integer();
        if (id == 0)
            continue;
        auto& button = get<Widget>(tacticNames[half].button);
        lineup::showTactic(button.get<Image>("Icon_Skill_1"), get<Widget>(tacticNames[half].label), id);
        button.setTag(id);
        // The capture refers to the widget itself, not to a variable of the loop, so it still
        // holds when the button is tapped. The tag set above brings the id along.
        button.onTap([&button] { tips_layer::createTips(button.tag(), {}, button); }); // its card opens
    }
}

void TeamSettingLayer::showSalaries()
{
    // Both figures are stored, as startMatch() compares them later. With salaries of 100 and a cap
    // of 90 the warning stays; once the cap is 110, the callback of the purchase brings us here
    // again and clears it.
    salaries = lineup::salaries(lineup::lineUp(teamType));
    salaryCap = lineup::salaryCap();
    salaryFigures.setText(text::format("%d/%d", {salaries, salaryCap}));
    if (salaries <= salaryCap)
        salaryFigures.setColour({}); // else it keeps the layout's warning
}

// TeamOneKeyAddPower calls this after it has filled up the kept records, so only the looks have to
// follow.
void TeamSettingLayer::oneKeyPower()
{
    for (const PlayerPlace& place : places)
        place.showFresh();
}

void TeamSettingLayer::startMatch()
{
    // The cap is checked even when the button would only close the screen. A purchase refreshes
    // the figures but doesn't start the match; the user has to tap again.
    if (salaries > salaryCap)
        SceneManager::openLayer<TeamGongZiMaoAlert>([this] { showSalaries(); });
    else if (start)
        start();
    else
        removeSelf();
}

void TeamSettingLayer::raiseSalaryCap()
{
    // What the lineup costs isn't passed on here, unlike in the lineup editor, so the popup's
    // `needed` stays 0.
    SceneManager::openLayer<TeamAddGongZiMaoLayer>([this] { showSalaries(); });
}

void TeamSettingLayer::changePlayers()
{
    // `start` and teamType are members, so they are handed on before this screen removes itself.
    SceneManager::openLayer<TeamChangePlayerLayer>(start, teamType);
    removeSelf();
}

void TeamSettingLayer::changeTactics()
{
    // While tactics are locked no request is sent, and when the request fails this screen stays.
    if (!Global_Config::isModeUnLock(unlock_ids::tactics) || !Actions::TacticsInfoReq())
        return;
    SceneManager::openLayer<TeamZhanShuChoiceLayer>(start, teamType);
    removeSelf();
}

void TeamSettingLayer::refill()
{
    // The popup reckons with the drinks he has, so nothing goes on without the items.
    if (!kept::askItems())
        return;
    const int level = refillLevel();
    // If the level were 3, a user at 2 would be refused and shortly after told of the other way,
    // and one at 3 would go on. Then missing energy of 0 ends in an alert, which is also what
    // happens when the only tired players are in training.
    if (kept::vipLevel() < level) {
        tips_layer::createFadeTips(text::format("解锁该功能需要VIP等级%d", {level}));
        after(
            untilAdvice, [] { tips_layer::createFadeTips("不用VIP：“球员”→“运动饮料”", mylib::greenColor); });
    } else if (lineup::missingEnergy(lineup::lineUp(teamType)) <= 0)
        mylib::showAlert("球员体能已经最佳");
    else
        SceneManager::openLayer<TeamOneKeyAddPower>(teamType, [this] { oneKeyPower(); });
}

void TeamSettingLayer::onEnter()
{
    BasicLayer::onEnter();
    teach();
}

// The tutorial counts the places of the attacking lineup, empty ones too, whatever lineup is shown.
void TeamSettingLayer::teach()
{
    using GuideManager::mode;
    const std::size_t listed = kept::team()["role_info_vec"].size();
    // A nextRow of 0 leaves guideID as it is. Another value belongs to the section that is
    // current, so gotoGuide() has to be called before this.
    const auto pointAtStart = [this](int nextRow = 0) {
        GuideManager::guideMainScene(startButton);
        if (nextRow > 0)
            GuideManager::state().guideID = nextRow;
    };
    if (GuideManager::isGuide(mode::change_player)) {
        // With five places listed the user is sent to change players; from six on that step is
        // skipped and he is led to the match.
        if (listed <= lineup::starters)
            return GuideManager::guideMainScene(changeButton);
        GuideManager::gotoGuide(mode::jrv_battle);
        pointAtStart(7);
    } else if (GuideManager::isGuide(mode::change_forth)) {
        // Seven places or more count as this step done. With fewer, only a waiting script goes on.
        if (listed >= 7) {
            GuideManager::gotoGuide(mode::enter_battle);
            pointAtStart(2);
        } else if (GuideManager::isScript())
            GuideManager::guideScript();
    } else if (GuideManager::isSection(mode::jrv_battle))
        pointAtStart(7);
    else if (GuideManager::isSection(mode::sanguo_battle))
        pointAtStart();
    else if (GuideManager::isSection(mode::enter_battle_again)) {
        // The stage is finished on entering this screen, before the start button is tapped.
        GuideManager::guideFinish(mode::second_finish);
        pointAtStart();
    } else if (GuideManager::isSection(mode::enter_battle)) {
        GuideManager::guideFinish(mode::first_finish);
        pointAtStart();
    }
}
