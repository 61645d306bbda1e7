/*
 * Lists the generals' skills that the user has for one player, with the skill of his own general
 * above them, and sends what the user does with them. The constructor builds the list with
 * setData() and then the top with setTitleLayer(); both add to `nodes` and choose `lesson`, the
 * button that the tutorial points to in onEnter(). Giving or taking away waits for the server's
 * consent, changes the kept record and leaves the screen. Raising a skill stays here and draws the
 * levels again.
 */
#include "skills/team_player_change_skill.h"

#include <vector>

#include "engine/layouts/layout.h"
#include "foundation/data/global_data.h"
#include "foundation/data/user_table_manager.h"
#include "foundation/screens/controls.h"
#include "foundation/user/kept.h"
#include "players/holder.h"
#include "protocol/actions/team.h"
#include "protocol/actions/user.h"
#include "skills/generals.h"
#include "skills/soul_sources_layer.h"
#include "tutorial/guide_manager.h"

namespace {

// Of the list when the player has no skill of his own, whose place it takes.
constexpr Size largeGround{735, 465}, largeList{724, 457};

void showSources(const Value& skill)
{
    SoulSourcesLayer::open(skill, SoulSourcesLayer::Tries::ofRevealed);
}

bool fits(const Value& skill, const Value& card)
{
    const double position = global_data::activeSkill_data[skill]["POS_ID"].number();
    // A skill belongs to one position and a player has two fields for his; a match with either is
    // enough.
    return position == card["pos_1"].number() || position == card["pos_2"].number();
}

}

TeamPlayerChangeSkill::TeamPlayerChangeSkill(const Value& subject, const SceneManager::Answer& roster)
    : PlayerScreen("JRV_Player_Skill_Change.json", subject, roster)
    , held(skill())
    , list(get<ScrollView>("ScrollView"))
    , closeButton(get<Widget>("Title_Decorate_Background/Button_Close"))
    , details(make<GeneralSkillPanel>(
          GeneralSkillPanel::Screen{"将魂不足", [this](const Value& skill) { upgrade(skill); }, showSources}))
{
    closeButton.onTap([this] { leave(); });
    // setData() and setTitleLayer() read the kept skills, so these are fetched before.
    generals::fetchMissing();
    // The list goes first: showOwnSkill() may replace the `lesson` that the list has chosen.
    setData();
    setTitleLayer();
    sayWhenEmpty(list, "还没有武将，去三国地域收集将魂吧");
    // The condition holds once he carries something else than when the screen was opened.
    offers([this] { return !(skill() == held); }, [this] { leave(); });
}

// The user goes through the tutorial by giving a skill to the player.
void TeamPlayerChangeSkill::onEnter()
{
    PlayerScreen::onEnter();
    if (!GuideManager::isGuide())
        return;
    list.setTouchable(false);
    // If there is no skill to give, the guide points to the close button, so that the user can
    // still go on.
    GuideManager::guideMainScene(lesson ? *lesson : closeButton);
    GuideManager::gotoGuide(GuideManager::mode::skill_end);
}

void TeamPlayerChangeSkill::takeOver(const Screen& before)
{
    // `before` must be a screen of this same class; the cast to a reference throws otherwise.
    details.showSameAs(dynamic_cast<const TeamPlayerChangeSkill&>(before).details);
}

// --- the list: what he carries comes first, what he can't carry last

void TeamPlayerChangeSkill::setData()
{
    const Value card = global_data::player_data[player];
    std::vector<Value> fitting, others;
    for (const Value& record : kept::skills()) {
        const Value skill = record["skill_template_id"];
        // A skill without a row in the table has no position to compare and no name to show.
        if (!global_data::activeSkill_data[skill])
            continue;
        // Fitting is tested first, so even the skill he carries goes to the end if it doesn't fit.
        // With A, B, C and D kept, C carried and B not fitting, the list reads C, A, D, B.
        if (!fits(skill, card))
            others.push_back(skill);
        else if (skill.number() == held.number())
            fitting.insert(fitting.begin(), skill);
        else
            fitting.push_back(skill);
    }
    for (const Value& skill : fitting)
        addNode(skill, true);
    for (const Value& skill : others)
        addNode(skill, false);
    list.lineUp();
}

void TeamPlayerChangeSkill::addNode(const Value& skill, bool fitting)
{
    const auto row = layouts::get("JRV_Player_Skill_Change_ScrollView.json");
    // The list keeps the row alive; the node made next only holds references to the row and its
    // widgets.
    list.add(row);
    auto& node
        = nodes.emplace_back(*row, TeamPlayerChangeSkillNode::Pictures{"Head_Icon", "Image_57"}, skill);
    players::showHolder(node.root, kept::skill(skill)["role_template_id"], player);
    node.portraitFrame.onTap([this, skill] { details.show(skill); });
    // A skill that doesn't fit can still be looked at, as the portrait has its handler by now, but
    // its two buttons get none.
    if (!fitting)
        return node.setPosError();
    // Only the first visible button counts, which is the one highest in the list.
    if (!lesson && node.giveButton.visible())
        lesson = &node.giveButton;
    node.takeAwayButton.onTap([this, skill] { deactivate(skill); });
    node.giveButton.onTap([this, skill] {
        // activate() has already left this screen when it returns true. In this step of the
        // tutorial the user goes on to the main scene instead.
        if (activate(skill) && GuideManager::isGuide(GuideManager::mode::night_finish))
            SceneManager::tranforScene(scene_mode::main);
    });
}

// --- above it the skill of the general to whom he is bound, even if the user hasn't got it yet

void TeamPlayerChangeSkill::setTitleLayer()
{
    // The table leads from the player to the skill of his general; for many a player there may be
    // no entry, and the list then takes the room.
    if (const Value own = UserTableManager::getPlayerToSkill()[player])
        showOwnSkill(own["ID"]);
    else
        removeTitle();
}

void TeamPlayerChangeSkill::removeTitle()
{
    get<Widget>("Panel_51").removeSelf();
    get<Widget>("BackGround/Background_outline_3").setSize(largeGround);
    list.setSize(largeList);
    // The rows were lined up for the smaller list, so they have to be lined up again after the
    // change of size.
    list.lineUp();
}

void TeamPlayerChangeSkill::showOwnSkill(const Value& skill)
{
    // If the user has this skill, it is also in the list, and two nodes show it.
    auto& node = nodes.emplace_back(
        get<Widget>("Panel_51"), TeamPlayerChangeSkillNode::Pictures{"Image_54", "Image_58"}, skill);
    players::showHolder(node.root, kept::skill(skill)["role_template_id"], player);
    // A skill that the user hasn't got can't be given. Its button leads to where it is found, and
    // `lesson` stays with the list.
    if (!kept::skill(skill)) {
        node.giveButton.get<Widget>("Button_Text_01").setText("获取途径");
        node.giveButton.onTap([skill] { showSources(skill); });
        node.takeAwayButton.setEnabled(false);
        return;
    }
    // His own skill goes before those of the list. If it can't be given, `lesson` becomes empty
    // even when the list had found one, and the guide points to the close button.
    lesson = node.giveButton.visible() ? &node.giveButton : nullptr;
    node.portraitFrame.onTap([this, skill] { details.show(skill); });
    node.giveButton.onTap([this, skill] { activate(skill); });
    node.takeAwayButton.onTap([this, skill] { deactivate(skill); });
}

// --- what the user does with them

bool TeamPlayerChangeSkill::activate(const Value& skill)
{
    // After a refusal nothing has changed, and the screen stays open for another try.
    if (!Actions::ActivateSkillReq(skill, player))
        return false;
    // The last record that names him is what he carries now.
    Value carried{{"skill_template_id", skill}, {"role_template_id", player}};
    // The loop doesn't stop at a match, so a later record replaces an earlier one. If none names
    // him, the pair that was just sent stands.
    for (const Value& record : SceneManager::getKeepData("ActivateSkillRes")["skill_info_vec"])
        if (record["role_template_id"].number() == player.number())
            carried = record;
    kept::updateSkill(carried);
    leave();
    return true;
}

void TeamPlayerChangeSkill::deactivate(const Value& skill)
{
    if (!Actions::DeactivateSkillReq(skill, player))
        return;
    // A holder of 0 means that nobody carries the skill.
    kept::updateSkill({{"skill_template_id", skill}, {"role_template_id", 0}});
    leave();
}

void TeamPlayerChangeSkill::upgrade(const Value& skill)
{
    if (!Actions::UpgradeSkillReq(skill, 1))
        return;
    Actions::currencyReq(Value::list());
    details.renew();
    // Every node is drawn again, because the raised skill can stand both in the list and above it.
    for (TeamPlayerChangeSkillNode& node : nodes)
        node.showLevel();
}
