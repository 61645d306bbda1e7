/*
 * Shows a member how the guild's day of sponsoring stands, and lets him sponsor and open the boxes
 * earned. Two values feed the display: guild_info with the guild's figures, and netdata with the
 * log, the times sponsored and the boxes taken. sponsor() and openBox() send a request, write the
 * reply into these values and call setInfo(), which redraws figures, log, bar and boxes. The tier
 * panels depend on tables and the VIP level, and setData() fills them at construction.
 */
#include "guild/gifts/guild_sponsor_layer.h"

#include <algorithm>
#include <cmath>
#include <string>
#include <string_view>

#include "core/text.h"
#include "engine/widgets/bars.h"
#include "engine/widgets/image.h"
#include "engine/widgets/scroll_view.h"
#include "foundation/data/global_data.h"
#include "foundation/effects/effects.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/popups/get_gift_layer.h"
#include "foundation/screens/heights.h"
#include "foundation/screens/mylib.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/kept.h"
#include "foundation/user/user_data.h"
#include "guild/gifts/gift_preview.h"
#include "guild/guild.h"
#include "protocol/actions/guild.h"
#include "protocol/actions/user.h"

namespace {

constexpr int perDay = 1; // sponsorships of a member
constexpr int tiers = 3;
constexpr Colour middleTier{90, 185, 255}, highTier{245, 74, 240};

struct Box {
    std::string_view name, closed, open;
};
// Place n - 1 belongs to box n, whose number is also its row in guild_gift and gives its bit in
// is_get. Changing the order would tie pictures to the wrong costs.
constexpr Box boxLooks[]{
    {"Button_Present_01", "Icon-Rewards-Chests-Coppery-ip.png", "Icon-Rewards-Chests-Open-Coppery-ip.png"},
    {"Button_Present", "Icon-Rewards-Chests-Gold-ip.png", "Icon-Rewards-Chests-Open-Gold-ip.png"},
    {"Button_Present_02", "Icon-Rewards-Chests-Silver-ip.png", "Icon-Rewards-Chests-Open-Silver-ip.png"},
};

double costOf(std::size_t box)
{
    return global_data::guild_gift[double(box)]["cost"].number();
}

// The last box opens when the bar is full.
double percentOfBar(double sponsored)
{
    // The table's size serves as the number of the last box, so its rows have to be numbered from
    // 1 without gaps. If that box costs 400, then 100 sponsored gives 25 percent, and 500 stays at
    // 100.
    const double whole = costOf(global_data::guild_gift.size());
    return whole > 0 ? std::min(100.0, 100 * sponsored / whole) : 0;
}

void fillLogRow(Widget& row, const Value& entry)
{
    row.get<Widget>("Label_Person").setText(entry["name"].text());
    auto& tier = row.get<TextLabel>("Label_01");
    const int kind = entry["sponsor_type"].integer();
    tier.setText(kind == 1 ? "初级赞助" : kind == 2 ? "中级赞助" : "高级赞助");
    // The lowest tier keeps the colour of the layout.
    if (kind != 1)
        tier.setColour(kind == 2 ? middleTier : highTier);
}

// The guild's figures as a sponsorship has left them.
void updateBrief(const Value& guild, const Value& told)
{
    for (const std::string_view field : {"exp", "cur_number", "max_number", "activeness", "one_day_exp"})
        guild.set(field, told[field].number());
    // A missing level counts as 1, while the figures above have no such default.
    guild.set("lv", told["lv"].number(1));
}

}

GuildSponsorLayer::GuildSponsorLayer(const SceneManager::Answer& closed)
    : BasicLayer("JRV_Union_Menmber_Sponsor.json")
    , guild_info(guild::brief())
    , netdata(SceneManager::getKeepData("association.GetSponsorTimesRes"))
    , onClose(closed)
{
    get<Widget>("Button_Close").onTap([this] {
        // The callback gets the last tier sponsored here. It runs before removeSelf(), while the
        // layer that holds both is sure to exist.
        if (onClose)
            onClose(sponsor_return_type);
        removeSelf();
    });
    get<Widget>("Button_04").onTap([] { SceneManager::openLayer("guild_sponsor_topten_layer"); });
    for (std::size_t box = 1; box <= boxes; ++box)
        get<Widget>(boxLooks[box - 1].name).onTap([this, box] { tapBox(box); });
    const Value told = netdata["brief"];
    guild_info.set("one_day_exp", told["one_day_exp"]);
    // The day's figure is taken over in any case, but exp only if the answer has it; otherwise the
    // one from the guild's record stays.
    if (told.has("exp"))
        guild_info.set("exp", told["exp"]);
    setInfo();
    setData();
}

bool GuildSponsorLayer::showAnew()
{
    // The members still hold the values of the earlier answer, so both are fetched again before
    // anything is drawn.
    guild_info = guild::brief();
    netdata = SceneManager::getKeepData("association.GetSponsorTimesRes");
    updateBrief(guild_info, netdata["brief"]);
    setInfo();
    return true;
}

int GuildSponsorLayer::timesLeft() const
{
    // The lower limit lets sponsor() compare with 0 alone: no sponsorship today leaves 1, and one
    // or more leave 0.
    return std::max(0, perDay - netdata["sponsor_times"].integer());
}

// --- the guild and its day

void GuildSponsorLayer::setInfo()
{
    const auto& figures = get<Widget>("Union_Info");
    figures.get<Widget>("Union_Name").setText(guild::nameOf(guild_info));
    figures.get<Widget>("Union_ID_Num").setText(guild_info["association_id"].text());
    guild::showFigures(figures, guild_info);
    get<Widget>("Label_02").setText(std::to_string(timesLeft()));
    showLog();

    // Rounding down keeps the bar from looking full too early: 99.7 percent is shown as 99, while
    // the last box is still locked.
    get<LoadingBar>("ProgressBar").setPercent(std::floor(percentOfBar(guild_info["one_day_exp"].number())));
    for (std::size_t box = 1; box <= boxes; ++box)
        showBox(box);
}

void GuildSponsorLayer::showLog()
{
    guild::showRows(get<ScrollView>("ScrollView"), "JRV_Union_Menmber_Sponsor_ScrollView.json",
        netdata["sponsor_log"], fillLogRow, 0);
}

// --- boxes, counted from 1

GuildSponsorLayer::BoxState GuildSponsorLayer::stateOf(std::size_t box) const
{
    // The cost comes first, so the bit is looked at only for a box that the guild has reached.
    if (guild_info["one_day_exp"].number() < costOf(box))
        return BoxState::locked;
    // Bit box - 1 stands for the box: an is_get of 5, binary 101, means that boxes 1 and 3 are
    // taken and box 2 isn't.
    const bool isTaken = (unsigned(netdata["is_get"].integer()) >> (box - 1) & 1U) != 0;
    return isTaken ? BoxState::opened : BoxState::claimable;
}

// It stands where the bar opens it. One that can be opened shines in the place of its picture.
void GuildSponsorLayer::showBox(std::size_t box)
{
    const Box& look = boxLooks[box - 1];
    const BoxState state = stateOf(box);
    auto& picture = get<Image>(look.name);
    // The same scale as the bar's own is used, so a box that costs half as much as the last stands
    // at half the width. The height stays as laid out.
    picture.setPosition(
        get<Widget>("ProgressBar").size().width * percentOfBar(costOf(box)) / 100, picture.position().y);
    picture.setPicture(state == BoxState::opened ? look.open : look.closed);
    picture.setTouchable(state != BoxState::opened);
    const bool shines = state == BoxState::claimable;
    picture.setOpacity(shines ? 0 : 255);
    EffectPtr& glow = glows[box - 1];
    // setInfo() comes here again and again, so the effect is made once, when the box first shines,
    // and from then on is only shown or hidden.
    if (shines && !glow)
        glow = inMiddle(picture, cFX::createBoxLighting(cFX::boxClip(look.closed)));
    if (glow)
        glow->setVisible(shines);
}

void GuildSponsorLayer::tapBox(std::size_t box)
{
    // The state is worked out at the tap, so it follows the current figures and not the picture
    // drawn earlier.
    switch (stateOf(box)) {
    case BoxState::claimable:
        return openBox(box);
    case BoxState::opened:
        return tips_layer::createFadeTips("礼包已经被领取过了");
    case BoxState::locked:
        const Value gift = global_data::guild_gift[double(box)];
        return GiftPreview::tipsShow(gift["item"], gift["number"]);
    }
}

void GuildSponsorLayer::openBox(std::size_t box)
{
    if (!Actions::GetSponsorBoxReq(guild_info["association_id"], box))
        return;
    const Value reply = SceneManager::getKeepData("association.GetSponsorBoxRes");
    // Without rewards no window opens, but the boxes taken are still brought up to date below.
    if (const Value rewards = reply["data_list"]; !rewards.empty())
        stage::runningScene()->add(get_gift_layer::create({{"items", rewards}}), heights::window);
    // stateOf() reads these bits, so they must be in place before the redraw, or the box would go
    // on shining.
    netdata.set("is_get", reply["is_get"]);
    setInfo();
}

// --- the three tiers

void GuildSponsorLayer::setData()
{
    const int vip = kept::vipLevel();
    for (int tier = 1; tier <= tiers; ++tier) {
        const Value terms = global_data::guild_guild_contribute[tier];
        const std::string number = std::to_string(tier);
        const auto& panel = get<Widget>("Member_Sponsor_Background_0" + number);
        panel.get<Widget>("Slice9_Data_Background_01/Label_01").setText("联盟经验");
        panel.get<Widget>("Slice9_Data_Background_01/Label_02").setText("+" + terms["con_exp"].text());
        panel.get<Widget>("Slice9_Data_Background_02").setVisible(false);
        panel.get<Image>("Slice9_Data_Background_03/Icon_Gold")
            .setPicture(IconManager::itemInfo(terms["con_type"].integer()).smallIcon);
        panel.get<Widget>("Slice9_Data_Background_03/Label_01").setText(terms["con_num"].text());
        panel.get<Widget>("Slice9_Data_Background_04/Label_02").setText("+" + terms["guild_coin"].text());

        auto& button = get<Widget>("Button_0" + number);
        // The button works even when the VIP level is too low; sponsor() then tells the user why
        // nothing happens.
        button.onTap([this, tier] { sponsor(tier); });
        // A tier without a VIP condition keeps the label of the layout. If it needs 3, a user at 2
        // reads "VIP3开启" and one at 3 reads "点击赞助".
        if (const int needed = terms["con_pre"].integer(); needed > 0)
            button.get<Widget>("Label").setText(
                vip < needed ? text::format("VIP%d开启", {needed}) : "点击赞助");
    }
}

bool GuildSponsorLayer::canPay(const Value& terms) const
{
    // Any currency but gold is treated as diamonds, in the amount compared as well as in the
    // message.
    const bool inGold = terms["con_type"].integer() == Actions::CURRENCY_ID::gold;
    const double held = inGold ? cUserData::user().gold : cUserData::diamonds();
    if (held >= terms["con_num"].number())
        return true;
    tips_layer::createFadeTips(inGold ? "金币不足" : "钻石不足");
    return false;
}

void GuildSponsorLayer::sponsor(int tier)
{
    const Value terms = global_data::guild_guild_contribute[tier];
    // The reasons to refuse are checked before anything is sent, and the first one found is the
    // one he hears: with too little money and too low a VIP level, he is told of the money.
    if (timesLeft() == 0)
        return mylib::showAlert("今日联盟赞助已完成，再次感谢您对联盟的支持！");
    if (!canPay(terms))
        return;
    if (kept::vipLevel() < terms["con_pre"].number())
        return tips_layer::createFadeTips("VIP等级不足");
    if (!Actions::SponsorAssociationReq(guild_info["association_id"], tier))
        return;
    // Set only after success, so that closing the layer doesn't report a tier that was refused.
    sponsor_return_type = tier;
    mylib::showAlert("赞助成功，感谢对联盟的支持！");
    const Value reply = SceneManager::getKeepData("association.SponsorAssociationRes");
    // The reply replaces just these three fields; the rest of netdata stays. They and the guild's
    // figures have to be written before setInfo() draws them.
    for (const std::string_view field : {"sponsor_log", "sponsor_times", "is_get"})
        netdata.set(field, reply[field]);
    updateBrief(guild_info, reply["brief"]);
    setInfo();
    Actions::currencyReq(Value::list());
}
