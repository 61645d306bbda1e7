/*
 * Clones the "char-1" part of the match's layout and fills the copy with a player's data, so one
 * layout serves as the pattern for many panels. show() sets who is seen and how tired he is, and
 * showCooldown() moves the dark mask over his skill. The members are initialised in the order of
 * their declaration: the clone has to come first, because the others are looked up in it or added
 * to it.
 */
#include "match_screens/controls/skill_panel.h"

#include <utility>

#include "engine/layouts/layout.h"
#include "engine/pictures/program.h"
#include "foundation/device/game_config.h"
#include "foundation/device/shader.h"
#include "foundation/effects/effects.h"
#include "foundation/icons/icon_manager.h"
#include "foundation/screens/mylib.h"
#include "match_screens/controls/stamina.h"

namespace {

constexpr Vec2 lightAt{-8, 1};                    // seen from where the blocks or the bar begin
constexpr double nameSize = 32, nameHeight = 0.9; // of the glow's

// How much of its cooldown a skill still has before it, in percent.
double restOf(const court::Skill& skill)
{
    // A skill with cd 8 and mCD 2 has 99.9 * 2 / 8 = 24.975 percent left. A cd of 0 counts as
    // ready, which also avoids the division by zero.
    return skill.cd > 0 ? 99.9 * skill.mCD / skill.cd : 0;
}

// Darkens the skill's icon for as long as it rests, like the hand of a clock.
Progress& addCooldown(const Widget& panel)
{
    auto& ground = panel.get<Image>("Skill-Area/ui-battle-skillButton-portrait-background");
    const auto mask = std::make_shared<Progress>();
    // The mask borrows the ground's own picture and size, so that it darkens just that shape.
    if (const Picture* const picture = ground.picture())
        mask->setPicture(picture->name);
    mask->setSize(ground.size());
    mask->setReversed(true);
    mylib::coverWidgetWith(ground, mask);
    // The local pointer ends here, so the reference relies on the widget tree to hold the mask.
    return *mask;
}

Effect& addLight(const Widget& power)
{
    const EffectPtr light = staminaLight();
    // A layout has either the blocks or the bar. The first block is looked for with find(), which
    // may come back empty, and the bar takes its place then.
    auto* beside = power.find<Widget>("ui-battle-tiredness-block-1_01");
    if (!beside)
        beside = &power.get<Widget>("SanGuo_Battle_Tiredness_Block");
    const Rect box = beside->box();
    light->setPosition(Vec2{box.left(), box.centre().y} + lightAt);
    // It goes to the block's own parent, because its position was reckoned from the block's box.
    beside->parent()->add(light, beside->z());
    return *light;
}

Label& addName(Widget& panel)
{
    const auto name = std::make_shared<Label>("",
        TextStyle{.font = std::string(game_config::GAME_FONT), .size = nameSize, .alignX = AlignX::centre});
    name->setPosition(panel.get<Widget>("JRV-Player-Head-161").size().width / 2,
        panel.get<Widget>("ui-outerGlow").size().height * nameHeight);
    name->setVisible(game_config::DEBUG_INFO);
    panel.add(name);
    return *name;
}

}

std::shared_ptr<Widget> matchLayout(court::MATCH_MODE mode)
{
    return layouts::get(mode == court::MATCH_MODE::SANGUO ? "Battle_SanGuo.json" : "Battle_JRV.json");
}

SkillPanel::SkillPanel(const Widget& layout, int position)
    : panel(layout.get<Widget>("char-1").clone())
    , glow(panel->get<Widget>("ui-outerGlow"))
    , power(panel->get<Widget>("power"))
    , icon(panel->get<Image>("Skill-Area/skill"))
    , cooldown(addCooldown(*panel))
    , light(addLight(power))
    , name(addName(*panel))
{
    setSize(panel->size());
    panel->setAnchor({0, 0});
    panel->setPosition(0, 0);
    panel->setVisible(true);
    add(panel);
    panel->get<Widget>("positionName").setText(game_config::ALL_POSITION.at(std::size_t(position)).chinese);
    panel->get<Widget>("Icon-Substitution").setVisible(false);
    glow.setVisible(false);
    glow.setProgram(programs::get(cShader::sinBrightness)); // it pulses
    mylib::keepAspectRatio(*this);
}

void SkillPanel::show(const court::Player& player)
{
    // For a new player the mask jumps to his own rest. Otherwise showCooldown() would find the
    // last player's rest still there and play the recovery effect for a newcomer whose skill was
    // ready all along. The old pointer is only compared, never followed.
    if (std::exchange(shown, &player) != &player)
        cooldown.setPercent(player.skill ? restOf(*player.skill) : 0);
    IconManager::show(
        panel->get<Image>("JRV-Player-Head-161"), IconManager::playerPortrait(player.player_id));
    panel->get<Image>("Avatar_Quality_Violet_2_Background")
        .setPicture(IconManager::playerBorder(player.train_lv).icon);
    name.setText(player.property["name"].text());
    icon.setVisible(player.skill.has_value());
    if (player.skill)
        IconManager::show(icon, IconManager::generalSkill(player.skill->id));
    showStamina(power, light, player);
}

void SkillPanel::showCooldown(const court::Skill& skill)
{
    const double left = restOf(skill);
    // The effect belongs to the step from resting to ready: 24.975 before and 0 now plays it, 0
    // before and 0 now doesn't. So the old percent must be read before the new one is set.
    if (cooldown.percent() > 0 && left == 0)
        inMiddle(icon, cFX::createSkillCDRecoverEffect());
    cooldown.setPercent(left);
}
