#include "growth/player_recruit_layer.h"

#include <string>
#include <utility>

#include "core/text.h"
#include "engine/image.h"
#include "engine/sheets.h"
#include "foundation/data/global_data.h"
#include "foundation/data/user_table_manager.h"
#include "foundation/icon_manager.h"
#include "foundation/kept.h"
#include "foundation/scene_manager.h"
#include "foundation/user_data.h"
#include "growth/player_center_scene.h"
#include "players/role_update.h"
#include "protocol/actions.h"
#include "tutorial/guide_manager.h"

using GuideManager::mode;

namespace {

constexpr Colour affordable{255, 255, 255}, tooExpensive{255, 90, 90};

std::string positionName(const Value& position)
{
    return global_data::posCstr[position]["pos_c"].text();
}

// The skill that belongs to him, and the general who teaches it.
std::string partner(const Value& player)
{
    const Value skill = UserTableManager::getPlayerToSkill()[player];
    return skill ? skill["NAME"].text() + "/" + skill["GENERAL"].text() : "无";
}

}

PlayerRecruitLayer::PlayerRecruitLayer(
    const Value& id, double fragments, double needed, std::function<void()> done)
    : BasicLayer("JRV_Player_Recruit.json")
    , player(id)
    , recruited(std::move(done))
    , commitButton(get<Widget>("Button_Blue_Normal"))
{
    setZ(PlayerCenterScene::belowCurrencies);
    get<Widget>("Button_Close").onTap([this] { removeSelf(); });
    commitButton.onTap([this] { recruit(); });
    get<Widget>("Text_Opinion_Number").setText(text::format("%d/%d", {fragments, needed}));
    const Value row = global_data::player_data[player];
    showPlayer(row);
    showPrice(row);
}

void PlayerRecruitLayer::onEnter()
{
    BasicLayer::onEnter();
    if (GuideManager::isGuide())
        GuideManager::guideMainScene(commitButton);
}

void PlayerRecruitLayer::showPlayer(const Value& row)
{
    sheets::load(IconManager::playerPortraits);
    get<Image>("JRVhead_18").setPicture(IconManager::playerPortrait(player), From::frame);
    for (int star = 1; star <= 5; ++star)
        get<Widget>(text::format("Icon_Evaluate_Star_%02d", {star}))
            .setVisible(star <= row["start_star"].number());
    get<Widget>("Player_Good_Opinion_Name").setText(row["name"].text());
    const std::string second = positionName(row["position2"]);
    get<Widget>("Position_02").setText(positionName(row["position"]));
    get<Widget>("Position_03").setText(second.empty() ? "）" : "/" + second + "）");
    get<Widget>("Partner_Hero_Name").setText(partner(player));
    get<Widget>("Player_Text_01").setText(row["describe"].text());
}

void PlayerRecruitLayer::showPrice(const Value& row)
{
    const double gold = global_data::star_num[row["rank_id"]]["gold"].at(1).number();
    auto& price = get<TextLabel>("Coins_Number");
    price.setText(text::number(gold));
    price.setColour(gold <= cUserData::user().gold ? affordable : tooExpensive);
}

// Whether he has the gold for it is the server's to say.
void PlayerRecruitLayer::recruit()
{
    if (!Actions::UpgradeRoleQualityReq(player))
        return;
    teachNext();
    Actions::currencyReq(Value::list());
    const Value role = SceneManager::getKeepData("UpgradeRoleQualityRes")["role_info"];
    if (role_update::isAbout(player, role))
        kept::replaceRole(role);
    recruited();
    reveal();
}

void PlayerRecruitLayer::teachNext()
{
    if (GuideManager::isGuide(mode::gift))
        GuideManager::saveProgress(mode::recruit);
    else if (GuideManager::isGuide(mode::add_power)) {
        GuideManager::removeGuide();
        GuideManager::saveProgress(mode::recruit);
    }
}

void PlayerRecruitLayer::reveal()
{
    get<Widget>("Background").setVisible(false);
    IconManager::drawCardAni(player, [this, self = weak_from_this()] {
        if (!self.expired())
            removeSelf();
    });
}
