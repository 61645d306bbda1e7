/*
 * Shows the user's progress to the next VIP level and, apart from that, the privileges of one
 * level that he can leaf through. showProgress() reads a fresh VipProgress, while showLevel()
 * works from the tables and keeps its choice in shownLevel, so either part can be renewed without
 * the other. The gift button fetches what the shop needs and opens it on the tab with the packs.
 */
#include "shop/vip_layer.h"

#include <algorithm>
#include <string>
#include <utility>

#include "core/text.h"
#include "engine/widgets/bars.h"
#include "engine/widgets/text_label.h"
#include "foundation/data/global_data.h"
#include "foundation/device/game_config.h"
#include "foundation/effects/effects.h"
#include "foundation/tips/unlocking.h"
#include "protocol/actions/shops.h"
#include "shop/vip_progress.h"

namespace {

constexpr double textSize = 26;

// Lines in which namesMissing() finds something are left out. The line break goes before each
// further line that is kept, so a dropped first or last line leaves no blank one.
std::string privilegesOf(int level)
{
    std::string offered;
    for (const std::string& line : text::split(global_data::vip_function[level]["dec"].text(), "\n"))
        if (!Global_Config::namesMissing(line))
            offered += (offered.empty() ? "" : "\n") + line;
    return offered;
}

}

VipLayer::VipLayer(SceneManager::Answer onShopOpened)
    : BasicLayer("VIP_Privilege.json")
    , shopOpened(std::move(onShopOpened))
    , privileges(get<ScrollView>("VIP_Privilege_ScrollView"))
{
    get<Widget>("Background_Shadow").setOpacity(0); // the screen below has darkened the rest
    for (const std::string_view badge : {"VIP_Title/Icon_VIP", "Icon_VIP_01", "Icon_VIP_02"})
        inMiddle(get<Widget>(badge), cFX::createVIPEffect());
    inMiddle(get<Widget>("VIP_Title"), cFX::createVIPBGLight(), {}, -1);

    for (const std::string_view button : {"Button_Close_Normal", "Button_Stage_Normal"})
        get<Widget>(button).onTap([this] { removeSelf(); });
    get<Widget>("Button_Left_Light_Normal").onTap([this] { showLevel(shownLevel - 1); });
    get<Widget>("Button_Right_Light_Normal").onTap([this] { showLevel(shownLevel + 1); });
    get<Widget>("Button_VIP_Gift").onTap([this] { openShop(); });
    showProgress();
    // A user on level 3 first sees level 4; one who has no next level sees the highest.
    showLevel(VipProgress().next.value_or(highestVipLevel())); // what he would gain
}

bool VipLayer::showAnew()
{
    // Only the progress can have changed. showLevel() isn't called, since it would scroll the
    // privileges back to their start.
    showProgress();
    return true;
}

void VipLayer::showProgress()
{
    const VipProgress progress;
    get<Widget>("ArtText_Battle_VIP_Privileg_Number_01").setText(std::to_string(progress.level));
    get<Widget>("VIP_Text_02").setText(text::number(progress.missing));
    get<Widget>("VIP_Level_Text").setText(progress.text);
    get<LoadingBar>("Recharge_Advanced_Process").setPercent(progress.percent);
    if (progress.next)
        get<Widget>("ArtText_Battle_VIP_Privileg_Number_02").setText(std::to_string(*progress.next));
    // These parts speak of the next level. Without one they are hidden, and so is the number that
    // was not set above.
    for (const std::string_view part : {"VIP_Text_01", "VIP_Text_02", "Icon_Diamond", "VIP_Text_03",
             "Icon_VIP_02", "ArtText_Battle_VIP_Privileg_Number_02"})
        get<Widget>(part).setVisible(progress.next.has_value());
}

void VipLayer::showLevel(int level)
{
    // The arrow buttons ask for one level less or more without checking, and the clamp stops them
    // at both ends. The inner max keeps the upper bound at 1 or more, as std::clamp needs a range
    // that isn't reversed, even if the table has nothing beyond level 0.
    shownLevel = std::clamp(level, 1, std::max(1, highestVipLevel()));
    get<Widget>("ArtText_Battle_VIP_Privileg_Number").setText(std::to_string(shownLevel));
    get<Widget>("Text_Cost_Number").setText(text::number(vipExperienceFor(shownLevel)));
    // Names the level before the one shown, so "VIP4" for level 5. For level 1 that would be VIP0,
    // and the three parts are hidden.
    get<Widget>("Text_Cost_04").setText("VIP" + std::to_string(shownLevel - 1));
    for (const std::string_view part : {"Text_Cost_03", "Text_Cost_04", "Text_Cost_05"})
        get<Widget>(part).setVisible(shownLevel > 1);

    privileges.removeChildren();
    auto& words = privileges.make<TextLabel>(
        privilegesOf(shownLevel), TextStyle{.font = std::string(game_config::GAME_FONT), .size = textSize});
    words.setAnchor({0, 1});
    // The inner area takes its height from the text, so the text must be made and measured first.
    // It is anchored by its upper left corner and then put at the top edge of that area.
    privileges.setInnerSize({privileges.size().width, words.size().height});
    words.setPosition(0, privileges.innerSize().height);
    privileges.jumpTo({.y = 0});
}

void VipLayer::openShop()
{
    // The shop reads both answers from the kept data, so they are fetched before it opens, and the
    // first failure ends the chain. Without an answer to give, this layer stays open under the
    // shop.
    if (!Actions::VipShopInfoReq() || !Actions::DiamondShopInfoReq()
        || !SceneManager::openLayer("vip_shop", "packs", {}, heights::popup) || !shopOpened)
        return;
    removeSelf();
    shopOpened({});
}
