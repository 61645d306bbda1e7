/*
 * Shows the achievements by page and lets the user claim their stages one after another. The
 * constructor flattens the table into stages per page and pairs them with the server's records by
 * achievement; what is listed, marked as news or claimable follows from comparing the two. A claim
 * only sends a request: the reply comes to updateUI, which corrects the kept records and redraws.
 * The tutorial is led along the way, through the first claimable button.
 */
#include "events/achievement_layer.h"

#include <algorithm>
#include <string>

#include "core/text.h"
#include "events/reward_rows.h"
#include "foundation/data/global_data.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/screens/controls.h"
#include "foundation/user/lists.h"
#include "foundation/user/user_data.h"
#include "protocol/actions/events.h"
#include "protocol/actions/user.h"
#include "tutorial/guide_manager.h"

namespace {

namespace currency = Actions::CURRENCY_ID;
using GuideManager::mode;
using reward_rows::Reward;

constexpr int pages = 5;
// Clubs numbered up to and including this one get the western reward, those above it the eastern.
constexpr int lastWesternClub = 15;
constexpr double rowGap = 5;

constexpr reward_rows::Places rewardPlaces{
    {{"Icon_Background", "Text_Achievement_Number"}, {"Icon_Background_1", "Label_Gold_Number"}}};

std::string tabOf(int page)
{
    return text::format("BackGround/Panel_Cut_Page/Check_Box_%02d", {page});
}

std::vector<Widget*> tabsOf(const Node& layout)
{
    std::vector<Widget*> tabs;
    for (int page = 1; page <= pages; ++page)
        tabs.push_back(&layout.get<Widget>(tabOf(page)));
    return tabs;
}

// Some stages have another one for each conference.
std::optional<Reward> thingOf(const Value& item, const Value& western, const Value& eastern)
{
    // The reward of the user's own conference goes first; the common one is used only if there is
    // none.
    const auto own = reward_rows::thing(cUserData::user().jrv_team_id <= lastWesternClub ? western : eastern);
    return own ? own : reward_rows::thing(item);
}

// Beside a thing there is room for only one amount.
std::vector<Reward> rewardsOf(const std::optional<Reward>& thing, const Value& diamonds, const Value& gold)
{
    std::vector<Reward> rewards;
    if (thing)
        rewards.push_back(*thing);
    if (diamonds.number() != 0)
        rewards.push_back({currency::gem, diamonds});
    // Gold comes last and gives way when both places are taken: a thing, 50 diamonds and 1000 gold
    // show as the thing and the diamonds.
    if (gold.number() != 0 && rewards.size() < rewardPlaces.size())
        rewards.push_back({currency::gold, gold});
    return rewards;
}

Value achievements()
{
    return SceneManager::getKeepData("task.AchievementInfoRes");
}

// Moves the tutorial on, but only while it is at the achievement section and runs as a script;
// otherwise it does nothing.
void tellNext()
{
    if (GuideManager::isGuide(mode::achievement_finish) && GuideManager::isScript())
        GuideManager::guideScript();
}

}

Value AchievementLayer::Stage::row() const
{
    return global_data::achievement[task];
}

// The callback of the tabs uses the stages and records, so no page may be chosen before the body
// has filled the stages. That is why choose(1) comes last.
AchievementLayer::AchievementLayer()
    : BasicLayer("JRV_Player_Achievement.json")
    , list(get<ScrollView>("ScrollView"))
    , totalLabel(get<Widget>("Text_Achievement_Number"))
    , records(lists::byId(achievements()["achievement_vec"], "task_id"))
    , tabs(tabsOf(*this), [this](int page) {
        showAchievement(page);
        list.jumpTo({.y = 0});
    })
{
    for (const auto& [task, row] : global_data::achievement.fields()) {
        if (row["Used"].at(1).number() <= 0)
            continue;
        // Each name is a stage, so an achievement with three names adds three to the total. The
        // columns are parallel lists counted from 1, and a stage takes its page from its own entry
        // in type_id.
        total += row["Name"].size();
        for (std::size_t at = 1; at <= row["Name"].size(); ++at)
            stages[row["type_id"].at(at).integer()].push_back(
                {Value(task).integer(), row["Num_id"].at(at).number(), at});
    }

    // The handler captures nothing, so it can go on to notify the others after the layer has been
    // removed.
    get<Widget>("Button_Close").onTap([] {
        SceneManager::removeCurLayer();
        SceneManager::notifyUpdateUI("closeLayer");
    });
    showTotal();
    markNews();
    tabs.choose(1);
}

void AchievementLayer::onEnter()
{
    BasicLayer::onEnter();
    // Set while the constructor showed page 1. The pointer is weak, so it comes back empty once a
    // redraw has destroyed the button.
    const auto button = firstClaim.lock();
    const bool hasClaimed = GuideManager::isSection(mode::achievement_finish);
    if (button && GuideManager::isGuide() && !hasClaimed)
        GuideManager::guideMainScene(*button);
    else
        tellNext();
}

// --- how far he is

bool AchievementLayer::isNext(const Stage& stage) const
{
    // Without a record the achievement isn't listed at all. If stage 2 was the last one claimed,
    // stage 3 is next.
    const Value record = records[stage.task];
    return record && stage.number == record["cur_award_idx"].number() + 1;
}

// Stages are claimed in order. With 4 reached and 2 claimed, stage 3 can be claimed, and stage 4
// has to wait until 3 has been.
bool AchievementLayer::isClaimable(const Stage& stage) const
{
    const Value record = records[stage.task];
    return isNext(stage) && record["cur_idx"].number() > record["cur_award_idx"].number();
}

void AchievementLayer::showTotal()
{
    totalLabel.setText(text::format("%d/%d", {achievements()["finish_num"].number(), total}));
}

// Sets the dot on each tab and, from the same test, the user's achievement_flag, which lives
// outside this layer. It needs up-to-date records.
void AchievementLayer::markNews()
{
    bool& hasNews = cUserData::user().achievement_flag;
    hasNews = false;
    for (int page = 1; page <= pages; ++page) {
        const bool isNew
            = std::ranges::any_of(stages[page], [this](const Stage& stage) { return isClaimable(stage); });
        get<Widget>(tabOf(page) + "/Icon_Prompt_Point").setVisible(isNew);
        hasNews |= isNew;
    }
}

std::string AchievementLayer::progress(const Stage& stage) const
{
    const auto target = reward_rows::target(stage["Conditions"]);
    const double value = records[stage.task]["value"].number();
    const bool isDone = isClaimable(stage);
    // Without a countable target, or with statistics at 1 while the value isn't above the target,
    // it is all or nothing: 3 of 10 reads 0/1.
    if (!target || (value <= *target && stage.row()["statistics"] == Value(1)))
        return isDone ? "1/1" : "0/1";
    // The count is capped at the target: 7 of 10 reads 7/10, and 12 reads 10/10. A claimable stage
    // reads as full whatever the value.
    return text::format("%d/%s", {isDone ? *target : std::min(value, *target), *target});
}

// --- the list

void AchievementLayer::showAchievement(int page)
{
    std::vector<Stage> shown;
    std::ranges::copy_if(
        stages[page], std::back_inserter(shown), [this](const Stage& stage) { return isNext(stage); });
    // Claimable stages come first, and within both groups the higher achievement number. addRow
    // relies on this to find the first claimable button.
    std::ranges::stable_sort(shown, std::ranges::greater(),
        [this](const Stage& stage) { return std::pair(isClaimable(stage), stage.task); });

    list.removeChildren();
    firstClaim.reset();
    for (const Stage& stage : shown)
        addRow(stage);
    list.lineUp(rowGap);
    sayWhenEmpty(list, "这里没有待完成的成就");
    list.setTouchable(!GuideManager::isGuide());
}

void AchievementLayer::addRow(const Stage& stage)
{
    const auto row = reward_rows::create("JRV_Player_Achievement_ScrollView.json", stage["icon"]);
    row->get<Widget>("Label_Achievement_Title").setText(stage["Name"].text());
    row->get<Widget>("Label_Detail").setText(stage["Detail"].text());
    row->get<Widget>("Label_NUmber").setText(progress(stage));

    const auto thing = thingOf(stage["item"], stage["west_item"], stage["east_item"]);
    const auto rewards = rewardsOf(thing, stage["diamond"], stage["gold"]);
    if (thing)
        reward_rows::showThing(*row, thing->id);
    reward_rows::showRewards(*row, rewardPlaces, rewards);
    row->get<Widget>("Text_Achievement_Number_Plus_1").setVisible(rewards.size() > 1);

    auto& receive = row->get<Widget>("Button_Receive");
    receive.setVisible(isClaimable(stage));
    // Takes a copy of the number, because the stage belongs to a list that is gone once the page
    // has been built.
    receive.onTap([task = stage.task] { claim(task); });
    // Only the first row can qualify: if that one isn't claimable, none below it is.
    if (list.children().empty() && isClaimable(stage))
        firstClaim = std::static_pointer_cast<Widget>(receive.shared_from_this());
    list.add(row);
}

void AchievementLayer::claim(int task)
{
    Actions::GetAchievementRewardReq(task);
    tellNext();
}

void AchievementLayer::updateUI(std::string_view event, const Value& data)
{
    if (event != "task.GetAchievementRewardRes")
        return;
    const Value record = data["task_info"], all = achievements()["achievement_vec"];
    // Place 0 means that the achievement isn't among the kept ones, and then nothing is replaced.
    if (const std::size_t place = lists::placeOf(all, "task_id", record["task_id"]))
        all.setAt(place, record);
    Actions::AchievementInfoReq(); // what he has been given counts for others
    // The three displays below all read the records or the kept reply, so the records are rebuilt
    // first.
    records = lists::byId(achievements()["achievement_vec"], "task_id");
    showTotal();
    markNews();
    // Called directly instead of through the tabs, whose callback would also jump back to the top
    // of the list.
    showAchievement(tabs.chosen());
    Actions::currencyReq(Value::list());
}
