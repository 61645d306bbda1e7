/*
 * Runs the screen on which a lineup is edited. The board holds the working copy, and its callbacks
 * come back here to refresh the power and salary figures and to move the tutorial on. Nothing is
 * saved before confirm(), which checks the salary cap and the starters and then compares places()
 * with `opened`, the state the screen began with. Only a difference is sent, and showUp hears of
 * it only when save() has succeeded.
 */
#include "lineup/team_change_player_layer.h"

#include <algorithm>
#include <span>
#include <utility>
#include <vector>

#include "core/text.h"
#include "foundation/data/global_data.h"
#include "foundation/effects/effects.h"
#include "foundation/popups/rule_layer.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/mylib.h"
#include "foundation/user/lists.h"
#include "lineup/team_add_gong_zi_mao_layer.h"
#include "lineup/team_change_player_node.h"
#include "lineup/team_record.h"
#include "protocol/actions/items.h"
#include "protocol/actions/matches.h"
#include "protocol/actions/team.h"
#include "tutorial/guide_manager.h"

namespace {

constexpr int stripLight = 44; // opacity
constexpr Colour affordable{255, 255, 255}, tooExpensive{255, 90, 90};

// The tutorial would let the user do nothing but save.
void refuse(std::string_view why)
{
    GuideManager::removeGuide();
    mylib::showAlert(why);
}

Value keptPlaces(std::string_view teamType)
{
    return lineup::team(teamType)["role_info_vec"];
}

// Nobody on places whose player the user doesn't have.
std::vector<Value> fieldedPlayers(const Value& places, std::string_view teamType)
{
    std::vector<Value> players;
    // Places in the list count from 1 and those in the vector from 0, so place 1 becomes element
    // 0. The loop runs to ten however long the list is, because the board needs an entry for each
    // place.
    for (std::size_t place = 1; place <= lineup::places; ++place)
        players.push_back(Global_Config::getTableCell(
            lineup::players(teamType), "role_template_id", places.at(place)["role_template_id"]));
    return players;
}

}

TeamChangePlayerLayer::TeamChangePlayerLayer(
    std::function<void()> start, std::string_view type, const std::shared_ptr<Node>& hidden)
    : LineupEditor("team_changeplayer.json", std::move(start), type, hidden)
    , board(*this,
          {
              .card = [this] { return std::make_shared<TeamChangePlayerNode>(*this, teamType); },
              .light = cFX::createPlayerPos,
              .stripLight = stripLight,
          },
          {
              .places = lineup::places,
              .exchanges = true,
              .isLit = [](auto place, auto home) { return place != home && !GuideManager::isGuide(); },
              .allows = isTaught,
          },
          {
              .changed = [this] { showChange(); },
              .tabChosen =
                  [this] {
                      teachOnStrip();
                      if (onStage()) // else it is the tab with which the screen opens
                          teachOnTab();
                  },
              .taken = [this](const Value& player) { teachTarget(player); },
              .refused = [this] { teachAgain(); },
          })
{
    // The board is filled first, since places() reads it back. A kept id whose player he doesn't
    // have is already nobody in `opened`, so leaving without a change sends no save.
    board.show(lineup::strongestFirst(lineup::players(type)), fieldedPlayers(keptPlaces(type), type));
    opened = places();
    showStrength();
    offerToTutorial();
    board.chooseTab(PlayerBoard::allPlayers);

    get<Widget>("Button_Add_Salary_Cap").onTap([this] { offerSalaryCap(); });
    get<Widget>("Button_Wen").onTap([this] { make<RuleLayer>("阵容配置变更说明", global_data::lineup); });
    get<Widget>("Button_setting_confirm").onTap([this] { confirm(); });
}

void TeamChangePlayerLayer::addShowUpPlayer(std::function<void(const Value& places)> callback)
{
    showUp = std::move(callback);
}

// What he has dragged and not saved yet stays.
bool TeamChangePlayerLayer::showAnew()
{
    // This must be asked before show() replaces what is on the board. After unsaved changes the
    // players are looked up again by the ids in places(), and `opened` stays as it was, so that
    // confirm() still sees the difference.
    const bool isSaved = places() == opened;
    board.show(lineup::strongestFirst(lineup::players(teamType)),
        fieldedPlayers(isSaved ? keptPlaces(teamType) : places(), teamType));
    if (isSaved)
        opened = places();
    showStrength();
    return true;
}

void TeamChangePlayerLayer::showChange()
{
    // This goes before teachOnStrip(), which picks its hint by the section that is current then.
    teachNext();
    showStrength();
    board.turnTo(0);
    teachOnStrip();
}

void TeamChangePlayerLayer::showStrength()
{
    get<Widget>("Label_Force_Num").setText(text::number(lineup::power(board.lineup())));
    showSalaries();
}

void TeamChangePlayerLayer::showSalaries()
{
    const double needed = lineup::salaries(board.lineup()), cap = lineup::salaryCap();
    auto& label = get<TextLabel>("Label_Salary_Cap_Num");
    label.setText(text::format("%d/%d", {needed, cap}));
    // Costs equal to the cap are still affordable, as in confirm(): 100/100 is white, 101/100 red.
    label.setColour(needed <= cap ? affordable : tooExpensive);
}

// --- what follows

Value TeamChangePlayerLayer::places() const
{
    const Value places = Value::list();
    for (const Value& player : board.lineup())
        places.push({{"role_template_id", player["role_template_id"].number()}});
    return places;
}

void TeamChangePlayerLayer::offerSalaryCap()
{
    // The salaries on the board go along, saved or not, so that the popup can offer to buy all
    // that is lacking.
    SceneManager::openLayer<TeamAddGongZiMaoLayer>(
        [this] { showSalaries(); }, lineup::salaries(board.lineup()));
}

void TeamChangePlayerLayer::confirm()
{
    if (lineup::salaries(board.lineup()) > lineup::salaryCap())
        return refuse("工资帽不足");
    // Only the first five places must be filled; the bench may have gaps.
    const auto starters = std::span(board.lineup()).first(lineup::starters);
    if (!std::ranges::all_of(starters, [](const Value& player) { return bool(player); }))
        return refuse("缺少先发球员");
    const Value wanted = places();
    if (wanted == opened)
        return leave();
    if (!save(wanted))
        return;
    leave();
    showUp(wanted);
}

bool TeamChangePlayerLayer::save(const Value& wanted) const
{
    // Each request is sent only when the one before it succeeded, so records are fetched again
    // only after the save. A failure of any of them gives false, and confirm() then keeps the
    // screen open.
    if (teamType == kept::backToBackTeam)
        return Actions::SaveBBTeamInfoReq(wanted) && Actions::BackToBackInfoReq();
    return Actions::SaveTeamInfoReq(wanted, {}, {}, teamType) && Actions::RoleInfoReq()
        && Actions::TeamInfoReq() && Actions::ItemInfoReq();
}
