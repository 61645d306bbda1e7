/*
 * Fills one scrolling list with the user's rank and its reward, the rules in words, and the
 * rewards of the first places. The rank comes from the kept reply of the arena, the rest from the
 * data tables. A rank is turned into a tier, and the tier into a span of ranks and its prizes. The
 * rows are lined up once, after all have been added.
 */
#include "modes/arena/rule_explain_layer.h"

#include <string>

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/widgets/text_label.h"
#include "foundation/data/global_data.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/tips/unlocking.h"

namespace {

constexpr int lastTier = 10;   // of the rewards: everybody from there on
constexpr int singleTiers = 3; // which hold one rank each
constexpr double gap = 8;

int lastRank(int tier)
{
    return global_data::pvp_reward[tier]["rank"].integer();
}

int tierOf(int rank)
{
    int tier = 1;
    // A tier includes its last rank. If tier 4 ended at 10 and tier 5 at 20, rank 11 would pass
    // tier 4 and stop at 5. The bound puts all the remaining ranks into the last tier.
    while (tier < lastTier && rank > lastRank(tier))
        ++tier;
    return tier;
}

std::string ranksOf(int tier, int rank)
{
    if (tier == lastTier)
        return "3000名以下";
    // With tiers ending at 10 and 20, the second reads "11 - 20": it begins just after the one
    // before.
    if (tier > singleTiers)
        return text::format("%d - %d", {lastRank(tier - 1) + 1, lastRank(tier)});
    return std::to_string(rank);
}

void showReward(const Widget& place, int tier)
{
    const Value reward = global_data::pvp_reward[tier];
    place.get<Widget>("Label_Diamond").setText(reward["diamond"].text());
    place.get<Widget>("Label_Gold").setText(reward["gold"].text());
    place.get<Widget>("Label_Honor").setText(reward["honor"].text());
}

}

RuleExplainLayer::RuleExplainLayer()
    : BasicLayer("PVP_Qualifying_Rule_BG.json")
    , list(get<ScrollView>("ScrollView"))
{
    get<Widget>("Button_Close").onTap([this] { removeSelf(); });
    const Value arena = SceneManager::getKeepData("PVPRankMainRes");
    const int rank = arena["self_rank"].integer(), top = arena["top_rank"].integer();
    const auto content = layouts::get("PVP_Qualifying_Rule.json");
    showRank(*content, rank);
    // Without a best rank the present one stands in: top 0 and rank 57 show 57. With neither, the
    // layout's own text stays.
    if (top > 0 || rank >= 0)
        content->get<Widget>("Label_Top_Ranking/AtlasLabel_Top_Ranking")
            .setText(text::number(top > 0 ? top : rank));
    list.add(content);
    addRules(*content);
    addRewards();
    list.lineUp(gap);
}

// Who has no rank yet has no reward to expect.
void RuleExplainLayer::showRank(const Widget& content, int rank)
{
    auto& label = content.get<TextLabel>("Label_Ranking");
    label.setVisible(rank >= 0);
    content.get<Widget>("Panel_Reward").setVisible(rank >= 0);
    content.get<Widget>("Label_No_Ranking").setVisible(rank < 0);
    if (rank < 0)
        return;
    const int tier = tierOf(rank);
    // The label's own text is the pattern, so this works only once for a layout: afterwards the
    // placeholders are gone.
    label.setText(text::format(label.text(), {rank, ranksOf(tier, rank)}));
    showReward(content, tier);
}

void RuleExplainLayer::addRules(const Widget& content)
{
    const auto& pattern = content.get<TextLabel>("Rule");
    // The first missing number ends the rules, while one that lacks names is merely passed over.
    for (int n = 1; global_data::pvp_rule.has(n); ++n) {
        const std::string words = global_data::pvp_rule[n]["rules"].text();
        if (Global_Config::namesMissing(words))
            continue;
        const auto rule = std::dynamic_pointer_cast<TextLabel>(pattern.clone());
        rule->setVisible(true);
        rule->setText(words);
        rule->setBox({pattern.box().width, 0});
        list.add(rule);
    }
}

void RuleExplainLayer::addRewards()
{
    std::shared_ptr<Widget> more;
    for (int tier = 1; tier <= singleTiers; ++tier) {
        const auto row = layouts::get("PVP_Qualifying_Rule_RankGift.json");
        auto& name = row->get<Widget>("Rank_Name");
        name.setText(text::format("第%d名", {tier}));
        showReward(*row, tier);
        list.add(row);
        more = name.clone();
    }
    // The loop has left a copy of the third row's name here, so the dots look like the names above
    // them.
    more->setText("... ...");
    list.add(more);
}
