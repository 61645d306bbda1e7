/*
 * Finds opponents to rob and keeps two countdowns: choice exists while somebody can be picked, and
 * cooldown is the wait that can be paid away. Replies arrive through updateUI and change the
 * state, while updateTime redraws the seconds and ends what has run out. A tap on an opponent
 * either starts the robbery or asks for his team, and that reply is then joined with lookedUp,
 * which the tap has stored.
 */
#include "growth/factory/robbing_panel.h"

#include <array>
#include <string>

#include "engine/widgets/bars.h"
#include "engine/widgets/image.h"
#include "foundation/data/unlock_ids.h"
#include "foundation/icons/portraits.h"
#include "foundation/scenes/price_question.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/controls.h"
#include "foundation/tips/unlocking.h"
#include "foundation/user/game_texts.h"
#include "growth/factory/factory_rules.h"
#include "growth/factory/rob_match.h"
#include "modes/defence.h"
#include "protocol/actions/rivals.h"
#include "protocol/actions/user.h"
#include "tutorial/guide_manager.h"

namespace {

constexpr int timeToChoose = 30; // seconds
constexpr double drinksOfFullBar = 25;
constexpr std::array places{"Panel_userinfo_01", "Panel_userinfo_02", "Panel_userinfo_03"};

}

RobbingPanel::RobbingPanel()
    : BasicLayer("Snatch-Opponent-Choose-Interface.json")
    , searchButton(get<Widget>("9slice_Black_Background/Button_lingqu_1"))
    , secondsLabel(get<Widget>("Opponent-Choose-Second-Number"))
    , priceLabel(searchButton.get<Widget>("AtlasLabel_zuanshi_num_0"))
    , cooldownBox(get<Widget>("9slice_Black_Background/Panel_Fight"))
{
    setVisible(false);
    takeFactory();
    offerRecords(get<Widget>("Button_recorde"));
    get<Widget>("Equipment-Button-Close").onTap([this] { setVisible(false); });
    searchButton.onTap([this] { search(); });
    cooldownBox.get<Widget>("Button_lingqu").onTap([this] { offerReset(); });
}

// Starts the countdown from the stored factory info, so that has to be current before the call.
void RobbingPanel::takeFactory()
{
    cooldown = Countdown(factory::secondsUntil(factory::info()["next_challenge_time"]));
    updateBattleTime();
    priceLabel.setText(factory::searchPrice());
    modes::showDefence(*this);
}

void RobbingPanel::open()
{
    if (!Global_Config::isModeUnLock(unlock_ids::robbingDrinks))
        return;
    setVisible(true);
    // Opponents of an earlier search are dropped here, even if their half minute isn't over.
    showSearch();
}

void RobbingPanel::offerRecords(Widget& button)
{
    button.onTap([] { Actions::RobBattleRecordReq(); });
    if (!Global_Config::isModeUnLock(unlock_ids::robbingDrinks, false))
        setAvailable(button, false);
}

void RobbingPanel::updateUI(std::string_view event, const Value& data)
{
    if (event == "healthcenter.SearchTargetRes") {
        setVisible(true); // the user has paid for them, however late they come
        updateSearch(data["target_info_vec"]);
    } else if (event == "healthcenter.SearchPanelRes") {
        takeSearch(data);
    } else if (event == "healthcenter.ResetSearchTimeRes") {
        cooldown = {};
        updateBattleTime();
    } else if (event == "team.TeamInfoRes") {
        modes::showDefence(*this);
    } else if (event == "user.LookUpUserInfoRes") {
        // Only the team is taken from the reply. The rest comes from lookedUp, so the last
        // opponent tapped is the one shown.
        SceneManager::addLayerClass(
            "playerInfo_layer", {{"page", 3}, {"team", data["team_info"]}, {"info", lookedUp}});
    }
}

void RobbingPanel::updateTime()
{
    // While time is left only the figures change, not which control is visible. That is why a wait
    // set by takeSearch leaves the search button in place until updateBattleTime runs.
    if (cooldown.left() == 0)
        updateBattleTime();
    else
        showCooldown();
    if (!choice)
        return;
    // The label appears with the first tick after a search, and showSearch hides it again in the
    // tick that finds 0 seconds left.
    secondsLabel.setText(std::to_string(choice->left()));
    secondsLabel.setVisible(true);
    if (choice->left() == 0)
        showSearch();
}

// --- the search

// Nobody has been found yet, or those who were have gone.
void RobbingPanel::showSearch()
{
    choice.reset();
    secondsLabel.setVisible(false);
    updateSearch(Value::list());
    if (GuideManager::isGuide(GuideManager::mode::power_pvp_finish))
        GuideManager::guideScript();
}

void RobbingPanel::search()
{
    searchButton.setEnabled(false);
    const bool isPaid = Actions::SearchTargetReq();
    // Asked for even if the search failed: this reply brings takeSearch the current price and
    // wait.
    Actions::SearchPanelReq();
    searchButton.setEnabled(true);
    if (isPaid)
        Actions::currencyReq(Value::list());
}

void RobbingPanel::updateSearch(const Value& targets)
{
    // An empty list starts no countdown and leaves choice alone, so showSearch has to reset it
    // itself.
    if (!targets.empty())
        choice = Countdown(timeToChoose);
    // places counts from 0 and the list from 1. With two targets, places 0 and 1 show them, at(3)
    // finds nothing and the third place is hidden.
    for (std::size_t n = 0; n < places.size(); ++n) {
        auto& place = get<Widget>(places[n]);
        const Value target = targets.at(n + 1);
        place.setVisible(bool(target));
        if (target)
            showTarget(place, target);
    }
}

void RobbingPanel::showTarget(Widget& place, const Value& target)
{
    const Value user = target["user_info"];
    place.get<Widget>("Label_username-01").setText(user["user_name"].text());
    place.get<Widget>("Label_Capability_Number").setText(user["fighting_capacity"].text("0"));
    place.get<Widget>("Label_userlevel-01").setText(user["level"].text("1"));
    place.get<Widget>("Text_Water_Number").setText(target["goods_num"].text("0"));
    // 10 drinks fill 10 / 25 * 100 = 40 percent of the bar.
    place.get<LoadingBar>("9slice-Progress-Blue-01")
        .setPercent(target["goods_num"].number() / drinksOfFullBar * 100);
    cUserData::showPortrait(place.get<Image>("ImageView_user_touxiang-01"), user["head"]);
    place.get<Widget>("Button-Challenge-01").onTap([user] { factory::rob(user["user_id"]); });
    place.get<Widget>("MainInterface-HeadPortraits-Background-1").onTap([this, user] {
        lookedUp = user;
        Actions::LookUpUserInfoReq(user["user_id"]);
    });
}

// A wait that this tells of is counted, but the user can go on searching until he has robbed somebody.
void RobbingPanel::takeSearch(const Value& reply)
{
    priceLabel.setText(reply["search_consume"].text("0"));
    // Zero seconds leave a running cooldown as it is.
    if (const int seconds = factory::secondsUntil(reply["challenge_cd_time"]))
        cooldown = Countdown(seconds);
}

// --- the wait after a robbery

void RobbingPanel::updateBattleTime()
{
    // The two conditions exclude each other, so either the search button or the box with the paid
    // reset is on screen.
    searchButton.setVisible(cooldown.left() == 0);
    cooldownBox.setVisible(cooldown.left() > 0);
    showCooldown();
}

void RobbingPanel::showCooldown()
{
    cooldownBox.get<Widget>("AtlasLabel_wait_time").setText(Global_Config::getTimerShow(cooldown.left()));
    cooldownBox.get<Widget>("AtlasLabel_zuanshi_num")
        .setText(std::to_string(factory::cooldownPrice(cooldown.left())));
}

void RobbingPanel::offerReset()
{
    // A function rather than a finished text, since the price depends on the seconds left when it
    // is called. Once the wait is over it returns an empty value.
    const auto question = [this]() -> Value {
        const int left = cooldown.left();
        if (left == 0)
            return {};
        return Global_Config::gameText("RESET_CHALLENGE_CD", {factory::cooldownPrice(left)});
    };
    price_question::ask(question, [] {
        if (Actions::ResetSearchTimeReq())
            Actions::currencyReq(Value::list());
    });
}
