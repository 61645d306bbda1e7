/*
 * Fills the popup from the tables and the user's data, and refreshes it when purchases change. The
 * constructor does what stays the same and ends with initView, which makes the packages on its
 * first run and later only renews their texts and the VIP part. Each package keeps its table row
 * beside its node, so that a refresh can work out anew what is on offer. A tap on a node hands the
 * row's values to RechargeManager::doCharge.
 */
#include "shop/recharge/recharge_layer.h"

#include <cmath>
#include <string>

#include "core/codecs.h"
#include "core/messages.h"
#include "core/text.h"
#include "engine/layouts/layout.h"
#include "engine/pictures/sheets.h"
#include "engine/stage/stage.h"
#include "engine/widgets/bars.h"
#include "engine/widgets/image.h"
#include "engine/widgets/scroll_view.h"
#include "foundation/data/global_data.h"
#include "foundation/data/table_cells.h"
#include "foundation/device/native.h"
#include "foundation/effects/effects.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/scenes/scene_manager.h"
#include "foundation/settings/chosen_server.h"
#include "foundation/tips/tips_layer.h"
#include "foundation/user/kept.h"
#include "foundation/user/user_data.h"
#include "shop/recharge/recharge_manager.h"
#include "shop/vip_progress.h"

namespace {

constexpr int firstGifts = 4;
constexpr int abreast = 2;
constexpr double gap = 4;
constexpr int monthlyCard = 2; // a reward_type
constexpr double day = 86'400; // seconds

int timesBought(const Value& package)
{
    for (const Value& record : SceneManager::getKeepData("CommodityBuyInfoRes"))
        if (record["key"].number() == package["item_id"].number())
            return record["value"].integer();
    // A package without a record has never been bought.
    return 0;
}

// 0 when no monthly card runs. The last day counts as a whole one.
int cardDaysLeft()
{
    const double left = kept::userInfo()["vip_valid_end"].number() - cUserData::serverNow();
    // With 90,000 seconds left, 90,000 / 86,400 is about 1.04 and rounds up to 2 days. An end that
    // has passed gives a negative number, hence the test before rounding.
    return left > 0 ? int(std::ceil(left / day)) : 0;
}

// What the user gets on top, or how long his monthly card runs on.
std::string offer(const Value& package, bool isUsedUp)
{
    // The column dec2 has two uses: for other packages it is the text once the extra reward is
    // used up, for the monthly card it is a pattern that takes the days left.
    if (package["reward_type"] != Value(monthlyCard))
        return package[isUsedUp ? "dec2" : "dec"].text();
    const int days = cardDaysLeft();
    return days > 0 ? text::format(package["dec2"].text(), {days}) + "\n每日至【日常】中领取"
                    : package["dec"].text();
}

void buy(const Value& package)
{
    // Base64 can contain "+", "/" and "=", which mean something else in a URL; RechargeManager
    // encodes the user once more before he goes into one.
    RechargeManager::doCharge(package["paymentCode"].text(),
        codecs::toBase64(messages::decimal64(kept::userInfo()["user_id"])), chosenServer()["serverid"].text(),
        package["price"].number());
}

}

RechargeLayer::RechargeLayer()
    : BasicLayer("Recharge_Vip.json")
{
    sheets::load("all_item_icon.plist");
    for (const std::string_view badge : {"Image_VIP_Now", "Image_VIP_Next"})
        inMiddle(get<Widget>(badge), cFX::createVIPEffect());
    get<Widget>("Panel_Title/Button_Close").onTap([this] { removeSelf(); });
    get<Widget>("Button_Privilege").onTap([this] { openPrivileges(); });
    showFirstGifts();
    initView();
}

// The server has announced a payment, and has been asked what has changed.
void RechargeLayer::updateUI(std::string_view event, const Value&)
{
    if (event == "purchasesChanged")
        initView();
}

void RechargeLayer::initView()
{
    // The packages have to exist before the loop below. They are made once, because making them
    // again would add the same nodes to the list a second time.
    if (packages.empty())
        makePackages();
    for (const Package& package : packages)
        UpdateNode(package);
    showVip();
}

void RechargeLayer::showFirstGifts()
{
    // Both the rows of the table and the names of the widgets count from 1.
    for (int n = 1; n <= firstGifts; ++n) {
        const Value gift = global_data::first_recharge[n];
        auto& icon = get<Widget>("Top_Icon_BackGround_" + std::to_string(n));
        IconManager::loadItem(icon, gift["normal_id"]);
        tips_layer::explainWhileHeld(icon, gift["normal_id"]);
        icon.get<Widget>("num").setText("x" + gift["normal_num"].text());
    }
}

void RechargeLayer::makePackages()
{
    auto& list = get<ScrollView>("ScrollView");
    for (const auto& [key, row] : global_data::inOrder(global_data::vip_buy))
        if (row["channel_ab"].text() == SdkManager::getPaymentChannel()) {
            packages.push_back({row, createNode(row)});
            list.add(packages.back().node);
        }
    // Comes after the loop, since the nodes are placed together: two abreast, 4 apart.
    list.lineUp(gap, abreast);
}

std::shared_ptr<Widget> RechargeLayer::createNode(const Value& package) const
{
    const auto node = layouts::get("Recharge_Unit.json");
    node->setTag(package["item_id"].integer());
    node->get<Widget>("Panel_Red_Flag").setVisible(package["recommend"].number() != 0);
    node->get<Image>("Image_Icon").setPicture(package["icon"].text());
    node->get<Widget>("Label_Title").setText(package["item_name"].text());
    node->get<Widget>("Label_Price").setText(package["price"].text() + "元");
    // Holds the row by value: the tap comes long after the reference passed in here may have
    // ended.
    node->onTap([package] { buy(package); });
    return node;
}

void RechargeLayer::UpdateNode(const Package& package) const
{
    // A limit of 0 means that there is none: the package is never used up and no count is shown.
    // With a limit of 3 and 1 bought, left is 2 and the count is visible; with 3 bought, left is
    // 0, the count disappears and offer takes the other text.
    const int limit = package.row["extra_reward_num"].integer();
    const int left = limit - timesBought(package.row);
    auto& words = package.node->get<Widget>("Label_Preferential");
    auto& times = package.node->get<Widget>("Label_Times_Left");
    words.setText(offer(package.row, limit > 0 && left <= 0));
    times.setVisible(limit > 0 && left > 0);
    times.setText(text::format("（限购%d次）", {left}));
    // Puts the count right behind the words, so it has to follow words.setText: their width
    // depends on the text.
    times.setPosition(words.position().x + words.size().width, times.position().y);
}

void RechargeLayer::showVip()
{
    const VipProgress progress;
    get<Widget>("VIP_Level_Now").setText(std::to_string(progress.level));
    // At the highest level there is no next one. The current level fills in, and the loop below
    // hides this label with everything else that speaks of the next level.
    get<Widget>("VIP_Level_Next").setText(std::to_string(progress.next.value_or(progress.level)));
    get<Widget>("Label_VIP_Need_Diamond").setText(text::number(progress.missing));
    get<Widget>("Label_VIP_Progress").setText(progress.text);
    get<LoadingBar>("ProgressBar_VIP").setPercent(progress.percent);
    for (const std::string_view part : {"Label_VIP_Need_Diamond", "Image_Diamond", "Label_VIP_Next_Recharge",
             "Label_VIP_Next_Recharge_2", "Image_VIP_Next", "VIP_Level_Next"})
        get<Widget>(part).setVisible(progress.next.has_value());
}

// Their gift button leads on into the diamond shop, in whose place this popup isn't needed any more.
void RechargeLayer::openPrivileges()
{
    SceneManager::openLayer(
        "vip_layer", {},
        [self = std::weak_ptr<Node>(shared_from_this())](const Value&) {
            if (const auto shop = self.lock())
                shop->removeSelf();
        },
        heights::popup);
}
