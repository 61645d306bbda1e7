/*
 * Lists the users of a ranking, the arena's or the league contest's, from the reply that the
 * server gave last. The mode picks both the reply to read and whether a row shows points or a
 * level. The reply is read once, in the constructor, so it must have arrived before. A tap on a
 * portrait only sends a request; its answer isn't handled here.
 */
#include "modes/arena/rank_layer.h"

#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/widgets/scroll_view.h"
#include "foundation/icons/portraits.h"
#include "protocol/actions/user.h"

namespace {

constexpr double rowGap = 5;
constexpr int inWords = 3; // so many places

Value entriesOf(RankLayer::Mode mode)
{
    // Whatever isn't the contest counts as the arena, so an unknown number in {mode} shows the
    // arena's ranking.
    const bool isContest = mode == RankLayer::Mode::contest;
    return SceneManager::getKeepData(isContest ? "LeagueRankPanelRes" : "PVPRankPanelRes")["rank_info_vec"];
}

}

RankLayer::RankLayer(const Value& ranking, const SceneManager::Answer& onChoice)
    : BasicLayer("PVP_qualifying_Leaderboard.json")
    , chosen(onChoice)
{
    get<Widget>("Equipment-Button-Close").onTap([this] { removeSelf(); });
    auto& list = get<ScrollView>("PVP_Leaderboard_Rank_ScrollView");
    const auto mode = Mode(ranking["mode"].integer());
    int place = 0;
    for (const Value& entry : entriesOf(mode))
        list.add(rowOf(entry, ++place, mode));
    list.lineUp(rowGap);
}

std::shared_ptr<Widget> RankLayer::rowOf(const Value& entry, int place, Mode mode) const
{
    const auto row = layouts::get("PVP_Leaderboard_Rank_ScrollView.json");
    const auto& panel = row->get<Widget>("Panel_userinfo_1_0");
    const Value user = entry["user_info"];
    auto& frame = panel.get<Widget>("MainInterface-HeadPortraits-Background-1");
    cUserData::showPortrait(frame.get<Image>("ImageView_user_touxiang-01"), user["head"]);
    // The entry is captured by value, as the tap comes long after the loop has moved on.
    frame.onTap([this, entry] {
        if (chosen)
            chosen(entry);
        Actions::LookUpUserInfoReq(entry["user_info"]["user_id"]);
    });
    panel.get<Widget>("Label_userlevel-01")
        .setText(mode == Mode::contest ? text::format("积分  %d", {entry["score"]})
                                       : text::format("Lv.%d", {user["level"]}));
    panel.get<Widget>("PVP_qualifying_interface_mainteam-text_0_1").setText(user["user_name"].text());
    panel.get<Widget>("PVP_qualifying_interface_salary-number_0").setText(user["fighting_capacity"].text());

    auto& words = panel.get<Image>("PVP-Qualifying-ArtText-1st");
    auto& number = panel.get<Widget>("AtlasLabel_2");
    words.setVisible(place <= inWords);
    number.setVisible(place > inWords);
    // The second place gives "PVP-Qualifying-ArtText-2st-ip.png": "st" is the ending for all
    // three. From the fourth row on, the number shown is the server's rank, not the row's
    // position.
    if (place <= inWords)
        words.setPicture(text::format("PVP-Qualifying-ArtText-%dst-ip.png", {place}));
    else
        number.setText(
            text::format("%d:", {entry["rank"]})); // the colon stands for a sign that some strips have
    return row;
}
