#include "protocol/doubt.h"

#include <algorithm>
#include <utility>

#include "core/messages.h"
#include "protocol/actions/user.h"
#include "protocol/session.h"

namespace cNetwork {

namespace {

constexpr std::string_view balances = "user.UserResValueReq";

// What the server tells of the user: what he has, what it costs him, and how often he may still do a thing.
// With the modules it tells what is new for him, which the town's red dots show.
constexpr std::string_view records[]{"activity.ActivityInfoReq", "activity.LotteryCardInfoReq",
    "activity.OptActivityInfoReq", "activity.OptShopInfoReq", "activity.TotalPayRewardInfoReq",
    "association.GetSponsorTimesReq", "card.CardInfoReq", "diamond_shop.DiamondShopInfoReq",
    "equip.EquipInfoReq", "equip.EquipPieceInfoReq", "healthcenter.GodEquipCenterInfoReq",
    "healthcenter.HealthCenterInfoReq", "item.ItemInfoReq", "item.PracticeInfoReq", "league.LeaguePanelReq",
    "limitcard.CardInfoReq", "module.UserModuleInfoReq", "newquiz.NewQuizInfoReq",
    "opt_open_server.OptOpenServerInfoReq", "pve.AllStarStageMapReq", "pve.BackToBackInfoReq",
    "pve.GetJRVDailyReq", "pve.JRVStageMapReq", "pve.SanGuoStageMapReq", "pvp.PVPRankMainReq",
    "role.RoleInfoReq", "shop.ShopInfoReq", "sign.MoneySignInfoReq", "sign.SignInfoReq", "skill.SkillInfoReq",
    "tactics.TacticsInfoReq", "task.AchievementInfoReq", "task.RewardTaskInfoReq", "task.TaskInfoReq",
    "user.UserInfoReq", balances, "vip_shop.VipShopInfoReq", "wematch.WEMatchInfoReq",
    "xmasquiz.XmasQuizInfoReq"};

// Questions about anything else, and what leaves the same behind however often it is sent: a match ends once,
// an order is paid once, and a lineup that is saved twice is saved.
constexpr std::string_view harmless[]{"association.FindAssociationReq", "association.GetApplyListMessageReq",
    "association.GetAssociationLogReq", "association.GetAssociationReq", "association.GetLeaveMessageListReq",
    "association.GetSponsorRankReq", "building.BuildingInfoReq", "guide.UserGuideInfoReq",
    "guide.UserGuideUpdateReq", "healthcenter.RobBattleRecordReq", "healthcenter.RobBattleReportReq",
    "healthcenter.SearchPanelReq", "league.LeagueRankPanelReq", "mail.MailInfoReq", "mail.MailListReq",
    "newquiz.NewQuizOddsReq", "notify.ChangeTeamFlagReq", "notify.GetNoticeListReq", "notify.LoginNoticeReq",
    "pay.CommodityBuyInfoReq", "pay.OrderPaidReq", "pve.AllStarBattleEndReq", "pve.BackToBackBattleEndReq",
    "pve.JRVBattleEndReq", "pve.SanGuoBattleEndReq", "pve.SaveBBTeamInfoReq", "pve.VipTrainBattleEndReq",
    "pvp.PVPRankChallengeCDReq", "pvp.PVPRankPanelReq", "pvp.PVPRankRecordReq", "pvp.PVPRankReportReq",
    "role.PreviewNextStarReq", "server_time.ServerTimeReq", "skill.MilitarySkillInfoReq",
    "team.CreateTeamReq", "team.SaveTeamInfoReq", "team.TeamInfoReq", "user.ChangeHeadReq",
    "user.CreatePlayerReq", "user.GetEastWestMvpInfoReq", "user.LookUpUserInfoReq", "user.SkipVideoReq",
    "user.UpdateVelmorUserInfoReq", "wematch.BattleEndReq"};

bool tellsOfUser(std::string_view request)
{
    return std::ranges::find(records, request) != std::end(records);
}

// Each screen asks for the balances that it shows. In doubt are all.
std::string askForBalances()
{
    using namespace Actions::CURRENCY_ID;
    const Value all = Value::list({gold, gem, acition_point, gift_gem, velmor_gem, velmor_gift_gem, honor,
        reputation, backtoback, quiz, guild});
    const auto body = messages::encode(balances, {{"res_id_list", all}});
    return frames::write(frames::Direction::toServer, balances, body.value_or("")).value_or("");
}

// An outcome tells the name of its request.
std::string repliesTo(const frames::Message& message)
{
    if (message.name != outcomePush)
        return message.name;
    const Value outcome = messages::decode(message.name, message.body).value_or(Value());
    return replyTo(outcome["message_req_name"].text());
}

}

bool mayBeRepeated(std::string_view request)
{
    return tellsOfUser(request) || std::ranges::find(harmless, request) != std::end(harmless);
}

void Doubt::remember(std::string_view request, const std::string& frame)
{
    if (tellsOfUser(request))
        known.insert_or_assign(std::string(request), request == balances ? askForBalances() : frame);
}

std::string Doubt::questions() const
{
    std::string frames;
    for (const auto& [request, frame] : known)
        frames += frame;
    return frames;
}

void Doubt::ask()
{
    for (const auto& [request, frame] : known)
        missing.insert(replyTo(request));
}

bool Doubt::ends(const frames::Message& answer)
{
    if (missing.empty() || missing.erase(repliesTo(answer)) == 0 || !missing.empty())
        return false;
    exists = false;
    return true;
}

}
