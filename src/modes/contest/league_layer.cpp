/*
 * Shows the league contest on one page and leads the user through it, from entering to watching a
 * match. The page is drawn from the kept panel data, into which the handlers for entries, tickets
 * and rewards write their changes. Most steps send a request, and updateUI turns its answer into
 * the next step. A match comes about through the search animation, the lineup, the request for a
 * target, a check of the team's energy and the challenge, whose answer opens the battle.
 */
#include "modes/contest/league_layer.h"

#include <algorithm>
#include <array>
#include <string>
#include <vector>

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/stage/stage.h"
#include "engine/widgets/image.h"
#include "foundation/data/global_data.h"
#include "foundation/effects/effects.h"
#include "foundation/popups/popups.h"
#include "foundation/popups/ui_property.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/controls.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/game_texts.h"
#include "foundation/user/kept.h"
#include "foundation/user/roster.h"
#include "lineup/team_setting_layer.h"
#include "match/court/kinds.h"
#include "protocol/actions/items.h"
#include "protocol/actions/rivals.h"
#include "protocol/actions/team.h"
#include "protocol/actions/user.h"

namespace {

constexpr int contestMatch = int(court::MATCH_MODE::LEAGUE);
constexpr int contestStage = 8001; // what the court is told
constexpr int contestRanking = 2;  // what the list of ranks shows
constexpr double rowGap = 5;
constexpr int searchSteps = 3;
constexpr Vec2 searchMoved{-2, 5}; // from the middle
constexpr double searchSize = 1.4;

struct Reward {
    std::string_view type, name;
};
constexpr Reward rewards[]{
    {"kEncourage", "安慰奖"}, {"kKeep", "稳定奖"}, {"kNone", "无"}, {"kProgress", "晋级奖"}};

double rule(std::string_view name)
{
    return global_data::league_match[name]["value"].number();
}

Value panel() // as the server has told it; what changes in it is written into it
{
    return SceneManager::getKeepData("LeaguePanelRes");
}

Value theme(const Value& id)
{
    return global_data::league_theme[id];
}

// "2026.12.28-2027.01.03" without the years.
std::string periodOf(const Value& season)
{
    // Four digits and a dot: the example above gives "12.28-01.03". A piece shorter than that
    // gives nothing, whereas substr would throw for a start beyond its end.
    constexpr std::size_t year = 5;
    std::string period;
    for (const std::string& day : text::split(season.text(), "-"))
        period += (period.empty() ? "" : "-") + day.substr(std::min(year, day.size()));
    return period;
}

std::string timeOfDay(double seconds)
{
    // The time comes as seconds since midnight: 45000 makes 750 minutes, shown as 12:30.
    const int minutes = int(seconds) / 60;
    return text::format("%d:%02d", {minutes / 60, minutes % 60});
}

void watchMatch()
{
    SceneManager::tranforScene(scene_mode::battle, {{"stage", contestStage}, {"match", contestMatch}});
}

}

// The list and the buttons are looked up in the page, so it must be made first. Members are
// initialised in the order in which the class declares them, not in the order of this list.
League_layer::League_layer()
    : BasicScene("League_layer")
    , page(make<BasicLayer>("JRV_League_Matches.json"))
    , list(page.get<ScrollView>("ScrollView"))
    , entryButton(page.get<Widget>("Button_Start_Game"))
    , rewardButton(page.get<Widget>("Button_Start_Game_3"))
{
    cUIProperty::createUserPropertyOn(page);
    page.get<Widget>("Button_Close").onTap([] { SceneManager::tranforScene(scene_mode::main); });
    page.get<Widget>("Button_Ranking_List").onTap([this] { openRanking(); });
    page.get<Widget>("Button_Rules").onTap([] {
        Global_Config::showRule("争霸赛规则说明", global_data::league_rule);
    });
    entryButton.onTap([this] { enter(); });
    // Only asks; the panel changes in takeReward, when the answer has come.
    rewardButton.onTap([] { Actions::LeagueReceiveRewardReq(); });

    showPanel();
}

// A search that plays goes on.
bool League_layer::showAnew()
{
    showPanel();
    return true;
}

void League_layer::showPanel()
{
    showSeason();
    showStanding();
    showEntries();
    // The records are appended to the list, so without this each new showing would repeat the
    // rows.
    list.removeChildren();
    showRecords();
}

// --- the season

void League_layer::showSeason()
{
    const std::string period = periodOf(panel()["season_cycle"]);
    page.get<Widget>("Game_Text_02").setText(period);
    page.get<Widget>("Game_Text_04").setText(panel()["join_count"].text());
    // A theme that the table lacks leaves the name, the picture and the description as they were.
    if (const Value current = theme(panel()["theme_id"])) {
        page.get<Widget>("Game_Text").setText(current["theme_name"].text());
        page.get<Image>("Game_Buff").setPicture(current["icon"].text() + ".png");
        showDescription(current, period);
    }
}

void League_layer::showDescription(const Value& current, const std::string& period)
{
    const bool isCurrent = panel()["show_current_theme"].truth();
    // In both texts $1 is replaced by the season's theme and $2 by its period; $3, the theme under
    // show_theme_id, is filled in only for the second.
    std::string description
        = global_data::league_match[isCurrent ? "match_dec_1" : "match_dec_2"]["value"].text();
    description = text::replace(description, "$1", current["theme_name"].text());
    description = text::replace(description, "$2", period);
    if (!isCurrent)
        description = text::replace(description, "$3", theme(panel()["show_theme_id"])["theme_name"].text());
    page.get<Widget>("Text_01_0").setText(description);
}

void League_layer::showStanding()
{
    const auto show = [this](std::string_view figure, std::string_view text) {
        page.get<Widget>(
                "Slice9_Tactic_Details_Experience_Background_Area_" + std::string(figure) + "/Number")
            .setText(text);
    };
    const std::string type = panel()["award_type"].text();
    // A type that isn't in the table shows no words instead of reading past its end.
    const auto* const reward = std::ranges::find(rewards, type, &Reward::type);
    show("01", panel()["current_rank"].text());
    show("02", panel()["current_score"].text());
    show("03", reward == std::end(rewards) ? "" : reward->name);
    setAvailable(rewardButton, type != "kNone");
}

void League_layer::takeReward()
{
    // Written first, since showStanding reads the type back from the panel and turns the button
    // off by it.
    panel().set("award_type", "kNone");
    showStanding();
    // The answer isn't read for what the reward brought, so the items and the balances are asked
    // for anew.
    Actions::ItemInfoReq();
    Actions::currencyReq(Value::list());
}

void League_layer::openRanking()
{
    // The entry tapped in the ranking is remembered for updateUI, which takes only the team from
    // the answer to the look-up. If the request fails, no ranking opens.
    if (Actions::LeagueRankPanelReq())
        SceneManager::openLayer(
            "pvp_rank_layer", {{"mode", contestRanking}}, [this](const Value& entry) { lookedUp = entry; });
}

// --- how much he may play

void League_layer::showEntries()
{
    // He may have joined more often than is free: with 3 free and 5 joined this shows 0, not -2.
    const double free = std::max(0.0, rule("daily_free") - panel()["today_join_count"].number());
    const auto& box = page.get<Widget>("Slice9_Players_Avatar_Background_01");
    box.get<Widget>("Label_02").setText(text::number(free));
    box.get<Widget>("Label_03_1")
        .setText(timeOfDay(rule("application_time_start")) + "~" + timeOfDay(rule("application_time_end")));
}

void League_layer::showMatches(std::size_t played)
{
    // The comparison adds 1 once enough matches are played: with initial_reset 1 and
    // match_reset_times 5, the fifth match raises the rematches from 1 to 2. If one is used by
    // then, "1/2" is shown.
    const int rematches = int(rule("initial_reset")) + (double(played) >= rule("match_reset_times"));
    const auto& figures = page.get<Widget>("Slice9_Lock_Area");
    figures.get<Widget>("Label_02").setText(text::format("%d/%d", {played, rule("match_times")}));
    figures.get<Widget>("Label_06")
        .setText(text::format("%d/%d", {rematches - panel()["rematch_count"].integer(), rematches}));
}

// --- the matches of this entry

void League_layer::showRecords()
{
    const Value records = panel()["record_vec"];
    const auto played = records.size();
    const bool isOpen = panel()["today_open_flag"].truth(), isEntered = panel()["already_open"].truth();
    const bool isOver = double(played) >= rule("match_times");
    const int cooling = panel()["cool_time"].integer();
    showMatches(played);
    page.get<Widget>("Slice9_Lock_Area/Label_04").setText(Global_Config::getTimerShow(cooling));

    // A new entry needs an open day, no entry under way, and records that are either empty or
    // complete: with match_times 10, four played matches keep the button off.
    setAvailable(entryButton, isOpen && !isEntered && (played == 0 || isOver));
    // Visible just when there are neither records nor a first search to offer, the case in which
    // the list below stays empty.
    page.get<Widget>("League_Start_Background_0").setVisible(played == 0 && !(isOpen && isEntered));
    int number = 0;
    for (const Value& match : records)
        addRecord(++number, match);
    // The search follows the records as the last row. Without records offerFirstSearch places its
    // row by itself, so lineUp is left out there.
    if (played > 0) {
        addSearch(isOver);
        list.lineUp(rowGap);
    } else if (isOpen && isEntered)
        offerFirstSearch();
}

void League_layer::addRecord(int number, const Value& match)
{
    const auto row = layouts::get("JRV_League_Matches_03.json");
    row->get<Widget>("Play_Level").setText(text::number(number));
    row->get<Widget>("Play_Name").setText(match["target_name"].text());
    row->get<Widget>("Play_Win").setText(match["target_win"].text());
    row->get<Widget>("Play_Lose").setText(match["target_failure"].text());
    row->get<Widget>("Text_Score")
        .setText(text::format("%d:%d", {match["attack_score"].number(), match["defend_score"].number()}));
    const bool isLost = !match["win_flag"].truth();
    row->get<Widget>("Icon_Lose_Status").setVisible(isLost);
    auto& again = row->get<Widget>("Button_Again_Match_Normal");
    again.setVisible(isLost);
    // The rows count from 1 and the request from 0: the row numbered 3 sends 2.
    again.onTap([number] { Actions::LeagueRematchReq(number - 1); });
    list.add(row);
}

void League_layer::addSearch(bool isOver)
{
    // One layout serves both cases: the search button while matches remain, the closing label
    // after the last.
    const auto row = layouts::get("JRV_League_Matches_02.json");
    auto& search = row->get<Widget>("Button_Search_Rival_Normal");
    search.setVisible(!isOver);
    search.onTap([this] { searchPlayerEvent(); });
    row->get<Widget>("Label_Over").setVisible(isOver);
    list.add(row);
}

// It stands alone, in the middle of the list.
void League_layer::offerFirstSearch()
{
    // The inner size may still be that of a longer list; set to the visible size, its half is the
    // middle that he sees.
    list.setInnerSize(list.size());
    addSearch(false);
    // The row is found as the last child, so addSearch must have run just before.
    const auto& row = list.children().back();
    row->setAnchor({0.5, 0.5});
    row->setPosition(list.size().width / 2, list.size().height / 2);
}

void League_layer::onEnter()
{
    BasicScene::onEnter();
    list.jumpTo({.y = 100});
}

// --- entering

void League_layer::enter()
{
    // The same limit from which showEntries counts down; beyond it an entry takes a ticket.
    if (panel()["today_join_count"].number() < rule("daily_free"))
        Actions::StartLeagueReq();
    else
        offerTicket();
}

void League_layer::offerTicket()
{
    const double ticket = rule("league_ticket");
    // Worked out at each call, not once here, because takeTicket raises buy_count: with 5 allowed,
    // the count goes from "3/5次" after two purchases to "2/5次" after the third.
    const auto terms = [this]() -> Value {
        const double most = rule("ticket_times");
        return {{"price", rule("new_league_cost")},
            {"times", text::format("%d/%d次", {most - panel()["buy_count"].number(), most})}};
    };
    Global_Config::showBuyItem(
        ticket, terms, [ticket] { Actions::LeagueBuyTicketReq(ticket); }, [] { Actions::StartLeagueReq(); });
}

void League_layer::takeTicket(const Value& reply)
{
    const Value id = reply["item_id"];
    // The reply's number replaces the kept count, so it is a total, while the tip below tells of
    // the one ticket gained.
    kept::setItemCount(id, reply["item_num"].number());
    panel().set("buy_count", panel()["buy_count"].number() + 1);
    Actions::currencyReq(Value::list());
    tips_layer::createGetCodeTips(Value::list({{{"res_id", id}, {"res_val", 1}}}));
}

void League_layer::showEntry(const Value& reply)
{
    // All this must be written before showPanel reads it: an empty record_vec with already_open
    // set is what lets showRecords offer the first search on an open day.
    panel().set("today_join_count", reply["today_join_count"]);
    panel().set("rematch_count", 0);
    panel().set("already_open", true);
    panel().set("record_vec", Value::list());
    panel().set("award_type", "kNone"); // a reward that he hasn't taken comes by mail now
    showPanel();
    Actions::ItemInfoReq(); // it may have taken a ticket
}

// --- the search for an opponent, and the match against him

void League_layer::searchPlayerEvent()
{
    showSearch(true);
    playSearch(1);
}

// It takes the place of the records, whose button stands where it plays, and all touches.
void League_layer::showSearch(bool on)
{
    page.get<Widget>("JRV_League_Matches").setEnabled(!on);
    page.get<Widget>("Panel_Records").setVisible(!on);
    page.get<Widget>("Panel_fx").setVisible(on);
}

void League_layer::playSearch(int step)
{
    // Steps 1 to 3 play in turn, each started by the end of the one before; the call with 4 brings
    // the records back and opens the lineup. The search itself asks the server nothing: the
    // request for a target is handed to the lineup.
    if (step > searchSteps) {
        showSearch(false);
        return openLineup();
    }
    const EffectPtr search
        = inMiddle(page.get<Widget>("Panel_fx"), cFX::createLeagueAnimation(step), searchMoved, 1);
    search->setScale(searchSize);
    cFX::addAnimationEndEventHandle(search, [this, step] { playSearch(step + 1); });
}

// It stays open until the match begins.
void League_layer::openLineup()
{
    SceneManager::openLayer<TeamSettingLayer>([] { Actions::LeagueSearchTargetReq(); });
}

void League_layer::meetTarget(bool isFresh)
{
    // A team with full energy challenges at once; otherwise the user is shown the energy first,
    // and the challenge waits for refill.
    if (isFresh)
        Actions::LeagueChallengeTargetReq();
    else
        Global_Config::showRoleEnergy(Global_Config::getRoleEnergy(), [this] { refill(); });
}

void League_layer::refill()
{
    // If the first request fails the second isn't sent, and if either fails no challenge follows.
    if (!Actions::IncTeamEnergyReq() || !Actions::ItemInfoReq())
        return;
    // An open lineup is recognised by its type; for other layers the cast gives null and they are
    // left alone.
    for (const auto& layer : stage::runningScene()->children())
        if (auto* const lineup = dynamic_cast<TeamSettingLayer*>(layer.get()))
            lineup->oneKeyPower();
    Actions::LeagueChallengeTargetReq();
}

// --- the server's answers

void League_layer::updateUI(std::string_view event, const Value& data)
{
    // Events that aren't named here are passed over. A fresh challenge and a rematch end alike, in
    // the battle scene. The last case joins the team from the answer with the entry that
    // openRanking has remembered.
    if (event == "league.StartLeagueRes")
        showEntry(data);
    else if (event == "league.BuyTicketRes")
        takeTicket(data);
    else if (event == "league.SearchTargetRes")
        meetTarget(data["team_energy_full"].truth());
    else if (event == "league.ChallengeTargetRes" || event == "league.RematchRes")
        watchMatch();
    else if (event == "league.ReceiveRewardRes")
        takeReward();
    else if (event == "user.LookUpUserInfoRes")
        SceneManager::addLayerClass(
            "playerInfo_layer", {{"page", 2}, {"team", data["team_info"]}, {"info", lookedUp}});
}
