/*
 * Shows one talent of a player beside its next level and raises it for gold. talent() reads the
 * kept record at each call, so setData() shows the new level after a raise without a copy to keep
 * in step. A press passes the checks, then upgrade() raises the talent, redraws and tells the
 * opener. The arrows open a fresh popup for another place and hand the opener's callback on, while
 * onEnter() and close() carry the tutorial along.
 */
#include "attic/players/team_player_talent_upgrade.h"

#include <stdexcept>
#include <utility>

#include "core/text.h"
#include "engine/widgets/image.h"
#include "engine/widgets/text_label.h"
#include "foundation/data/global_data.h"
#include "foundation/effects/effects.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/scenes/renewal.h"
#include "foundation/screens/controls.h"
#include "foundation/screens/game_common.h"
#include "foundation/screens/mylib.h"
#include "foundation/user/kept.h"
#include "foundation/user/user_data.h"
#include "players/player_screen.h"
#include "players/training/talents.h"
#include "tutorial/guide_manager.h"

using GuideManager::mode;

namespace {

constexpr Colour affordable{255, 255, 255};
constexpr double effectScale = 0.5;

// The level is the index into the texts. Beyond the last one the text is empty, and isComplete()
// relies on that.
Value describe(const Value& talent, double level)
{
    return global_data::passiveSkill_data[talent["skill_template_id"]]["REMARK"].at(std::size_t(level));
}

}

// An opener without a callback gets one that does nothing, so upgrade() can call it without a
// test.
TeamPlayerTalentUpgrade::TeamPlayerTalentUpgrade(const Value& argument, SceneManager::Answer opener)
    : BasicLayer("JRV_Player_Gift_Update.json")
    , player(argument["id"])
    , place(argument["place"].integer())
    , answer(opener ? std::move(opener) : [](const Value&) {})
    , upgradeButton(get<Widget>("Button_Blue_Normal_Sure"))
{
    players::ownedRole(player);
    // An empty place is refused here, before setData() and the others read the talent without
    // testing it.
    if (!talent())
        throw std::runtime_error("player " + player.text() + " has no talent " + argument["place"].text());
    upgradeButton.onTap([this] { press(); });
    setData();
    get<Widget>("Button_Close").onTap([this] { close(); });

    auto &left = get<Widget>("Button_Left_Light_Normal"), &right = get<Widget>("Button_Right_Light_Normal");
    inMiddle(left, cFX::createArrowAni(1));
    inMiddle(right, cFX::createArrowAni(2));
    left.onTap([this] { browse(-1); });
    right.onTap([this] { browse(1); });
}

Value TeamPlayerTalentUpgrade::talent() const
{
    return kept::role(player)["passive_skill_vec"].at(std::size_t(place));
}

bool TeamPlayerTalentUpgrade::isComplete() const
{
    // With texts for five levels, a talent at level 5 finds nothing for level 6 and is complete.
    return describe(talent(), talent()["level"].number() + 1).text().empty();
}

bool TeamPlayerTalentUpgrade::canPay() const
{
    // Exactly the price is enough: 500 gold pays for a step of 500.
    return cUserData::user().gold >= talents::stepFrom(talent()).gold;
}

void TeamPlayerTalentUpgrade::updateUI(std::string_view event, const Value&)
{
    renewal::outdateCovered(*this, event);
}

// --- what is shown

void TeamPlayerTalentUpgrade::setData()
{
    const Value id = talent()["skill_template_id"];
    const double level = talent()["level"].number();
    IconManager::show(get<Image>("Icon_Skill_Background/Icon_Skill_Demo_1"), IconManager::talent(id));
    get<Widget>("Equipment_Level_Number").setText(text::number(level));
    get<Widget>("Equipment_name").setText(global_data::passiveSkill_data[id]["NAME"].text());

    const auto &present = get<Node>("Level_Present_Text"), &next = get<Node>("Level_Next_Text");
    present.get<Widget>("Level_Present_Text_01").setText(describe(talent(), level).text());
    next.get<Widget>("Level_Present_Text_01")
        .setText(isComplete() ? "天赋等级已达上限" : describe(talent(), level + 1).text());
    // The whole text stands in the first line of each group, so the other two lines are hidden.
    for (const Node* const group : {&present, &next})
        for (const std::string_view unused : {"Level_Present_Text_02", "Level_Present_Text_03"})
            group->maybe<Widget>(unused).setVisible(false);
    showCost();
    showNeeds();
}

void TeamPlayerTalentUpgrade::showCost()
{
    // A complete talent has no next price, so 0 is shown, and the button is labelled as a
    // confirmation because press() then just closes the popup.
    game_common::showPrice(get<TextLabel>("Coins_Number"),
        isComplete() ? 0 : talents::stepFrom(talent()).gold, cUserData::user().gold);
    if (isComplete())
        upgradeButton.get<Widget>("Label_Update").setText("确定");
}

void TeamPlayerTalentUpgrade::showNeeds()
{
    const Value role = kept::role(player);
    const talents::Step step = talents::stepFrom(talent());
    auto& level = get<TextLabel>("Gift_Introduce/level");
    level.setVisible(step.exists);
    get<Widget>("Label_53").setVisible(step.exists);
    level.setText(text::number(step.playerLevel));
    // A step that needs level 21 shows red for a player of level 20; one that needs 20 doesn't.
    level.setColour(role["level"].number() < step.playerLevel ? mylib::redColor : affordable);
    // Without a further step the button stays available, since it still has to close the popup.
    ready = !step.exists || talents::canRise(talent(), role);
    setAvailable(upgradeButton, ready);
}

// --- what the buttons do

void TeamPlayerTalentUpgrade::press()
{
    // Tested before the gold, as a complete talent has no price to compare with.
    if (isComplete())
        return removeSelf();
    if (!canPay())
        return mylib::showAlert("金币不足");
    upgrade();
    talents::teachNext();
}

void TeamPlayerTalentUpgrade::upgrade()
{
    // The callback writes to this local, so it may only run before raise() returns; answer() below
    // needs the flag settled by then.
    bool renewed = false;
    if (!talents::raise(player, talent(), [&] { renewed = true; }))
        return;
    // Reached only after a successful raise. A refused one leaves the popup as it is and the
    // opener hears nothing.
    setData();
    answer(renewed ? "renewed" : "raised");
    const auto effect = cFX::talentUpgrade();
    effect->setScale(effectScale);
    cFX::playAlone(get<Widget>("Icon_Skill_Background"), effect);
}

// Around in a circle. Some players have fewer talents than there are places.
void TeamPlayerTalentUpgrade::browse(int step)
{
    const Value all = kept::role(player)["passive_skill_vec"];
    int other = place;
    do
        other = (other - 1 + step + talents::most) % talents::most + 1;
    while (!all.at(std::size_t(other)));
    // This popup goes only when the other has opened, so a failure leaves the user where he was.
    if (SceneManager::openLayer("TeamPlayerTalentUpgrade", {{"id", player}, {"place", other}}, answer, z()))
        removeSelf();
}

void TeamPlayerTalentUpgrade::close()
{
    removeSelf();
    if (GuideManager::isSection(mode::gift_finish))
        GuideManager::guideMainScene("TeamPlayerInformation.closeButton");
}

void TeamPlayerTalentUpgrade::onEnter()
{
    BasicLayer::onEnter();
    if (!GuideManager::isSection(mode::gift))
        return;
    // setData() has set ready in the constructor already. The button is pointed at only when it
    // can be pressed and the talent is still at level 1; otherwise the lesson moves on.
    if (!ready || talent()["level"].number() > 1)
        talents::teachNext();
    else
        GuideManager::guideMainScene(upgradeButton);
}
