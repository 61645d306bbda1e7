// What happens on the court beside the players' own clips: sounds, hoops, flashes, labels and skills.
#include <array>
#include <string>

#include "core/files.h"
#include "core/json.h"
#include "engine/stage.h"
#include "foundation/effects/effects.h"
#include "foundation/game_config.h"
#include "foundation/mylib.h"
#include "foundation/sound_manager.h"
#include "match/court/court_view.h"
#include "match/court/log.h"
#include "match/court/pitch.h"

namespace court {

namespace {

constexpr double scale = game_config::ANIM_SIZE_SCALE, strategistScale = 0.8 * scale;
constexpr int strategistDarkness = 200;
// The caster's layer is above that of the darkness over the pitch, which is also twice the base,
// so he stands out while the others are dimmed.
constexpr int layerZ = 2 * game_config::ACTOR_INITIAL_Z_ORDER,
              casterZ = 3 * game_config::ACTOR_INITIAL_Z_ORDER;
constexpr int skillNumbers = 10000; // files are named by the last four digits

// The clip has begun but the effect belongs to no parent yet; the caller places and adds it.
std::shared_ptr<Skeleton> playing(const std::string& skeleton, std::string_view clip, double size = scale)
{
    const auto effect = std::make_shared<Skeleton>(skeleton + ".json", skeleton + ".atlas", size);
    effect->play(clip, false);
    return effect;
}

// Plays once and is gone.
void playOnce(Node& parent, const std::string& skeleton, std::string_view clip, int z)
{
    const std::shared_ptr<Skeleton> effect = playing(skeleton, clip);
    // The listener holds a plain pointer. A shared one, kept inside the effect itself, would never
    // let it go.
    effect->onEvent([node = effect.get()](const SkeletonEvent& event) {
        if (event.type == SkeletonEvent::Type::end)
            node->removeSelf();
    });
    parent.add(effect, z);
}

}

// --- sounds

void CourtView::playSound(Sound sound)
{
    switch (sound) {
    case Sound::whistle:
        return soundManager::playSound_Whistle();
    case Sound::catching:
        return soundManager::playSound_catch();
    case Sound::bounce:
        return soundManager::playSound_Ball_bounce();
    case Sound::shoe_squeak:
        return soundManager::playSound_Shoe_squeak();
    case Sound::net:
        return soundManager::playSound_Net();
    case Sound::dunk:
        return soundManager::playSound_Dunk();
    case Sound::rebound:
        return soundManager::playSound_Ball_rebound();
    case Sound::cheer:
        return soundManager::playSound_cheer();
    case Sound::loudcheer:
        return soundManager::playSound_loudcheer();
    case Sound::shout:
        return soundManager::playSound_shout();
    case Sound::assault:
        return soundManager::playSound_assault();
    }
}

void CourtView::playSkillSound(int skillId)
{
    soundManager::playSound_skillCast(skillId);
}

// --- around the players

// The clips of the right hoop have a 2 behind their names, where it is one of the league's.
std::string CourtView::hoopClip(int hoop, std::string_view clip) const
{
    // Hoop 1 plays "normal2" in a league match and "normal" in SANGUO; hoop 0 always plays the
    // plain name.
    return std::string(clip) + (hoop == 1 && match->mode != MATCH_MODE::SANGUO ? "2" : "");
}

void CourtView::hang(int hoop)
{
    hoops[static_cast<std::size_t>(hoop)]->play(hoopClip(hoop, "normal"), true);
}

void CourtView::playHoop(int hoop, HoopClip clip)
{
    // HoopClip is the index, so the order here has to follow that enum.
    constexpr std::array clips{"toulan", "tankuang", "guanlan"};
    Skeleton& skeleton = *hoops[static_cast<std::size_t>(hoop)];
    // A scoring clip plays once. At its end the hoop goes back to its loop, or it would stand
    // still in the last picture.
    skeleton.onEvent([this, hoop](const SkeletonEvent& event) {
        if (event.type == SkeletonEvent::Type::end)
            hang(hoop);
    });
    skeleton.play(hoopClip(hoop, clips[static_cast<std::size_t>(clip)]), false);
}

void CourtView::flashLight()
{
    log("show flash!!!");
    // It moves on in step(), so a pause of the match holds the flash, too.
    flash.play("animation", false);
}

// --- what happens to somebody

void CourtView::showStatus(const Player& player, std::string_view text)
{
    const auto label = mylib::LabelOutline(text, 35, {225, 225, 40}, {0, 0, 0});
    label->setPosition(0, PLAYER_HEIGHT);
    label->setOpacity(0);
    // Gone after 0.9 seconds: 0.2 to appear, 0.5 to be read, 0.2 to fade. It starts at opacity 0
    // so that it doesn't blink before fading in.
    label->run(act::sequence({act::fadeIn(0.2), act::delay(0.5), act::fadeOut(0.2), act::removeSelf()}));
    // On the part that height lifts, so the label goes up with a jump.
    of(player).spr.add(label);
}

void CourtView::showPassiveSkill(const Player& player, int effect)
{
    const std::string skeleton = "passive_skill_" + std::to_string(effect);
    // Two halves around the player, one behind him and one in front. Both hang on the actor, so
    // they stay on the floor when he jumps.
    playOnce(of(player).actor, skeleton, "down", -1);
    playOnce(of(player).actor, skeleton, "up", 0);
}

void CourtView::showDizzy(const Player& player)
{
    of(player).spr.add(cFX::createDizzyFX());
}

void CourtView::showAura(const Player& player, Aura aura)
{
    // Indexed by Aura, whose order this has to keep. For none the effect is merely hidden and no
    // clip is started.
    constexpr std::array clips{"", "zengyibuff", "xueruobuff", "shuang buff"};
    Effect& effect = *of(player).aura;
    effect.setVisible(aura != Aura::none);
    if (aura != Aura::none)
        effect.play(clips[static_cast<std::size_t>(aura)], true);
}

void CourtView::showAttribute(const Player& player, int kind, int number, bool rises)
{
    of(player).spr.add(rises ? cFX::createUpFX(kind, number) : cFX::createDownFX(kind, number));
}

// --- casts

// The file says which layers a skill has: behind the caster, before him, and over the whole scene.
void CourtView::showSkill(const Player& player, int skillId)
{
    // Skill 54011 reads "skill_4011". Leading zeros are lost: 50012 reads "skill_12".
    const std::string skeleton = "skill_" + std::to_string(skillId % skillNumbers);
    const json::Parsed all = json::parse(files::read("skill_anims.txt").value_or(""));
    // A file that is missing or can't be parsed leaves an empty value in place of the list of
    // layers.
    const Value layers = all.value ? (*all.value)[skeleton + ".json"] : Value();
    Node& actor = of(player).actor;
    // Brings the caster forward until the skill is over; follow() sets the usual order again once
    // skillShowTime is 0.
    actor.setZ(casterZ - static_cast<int>(player.pos.y));
    const auto add = [&](std::string_view layer, Node& parent, Vec2 place, int z) {
        if (!layers[layer].truth())
            return;
        // Called once for each layer that exists, so up to three times in a cast, while endShows()
        // calls showGameUI() once. An override must bear the repetition. A skill without layers
        // leaves the UI alone.
        hideGameUI();
        const std::shared_ptr<Skeleton> effect = playing(skeleton, layer);
        effect->setPosition(place);
        parent.add(effect, z);
        skillLayers.push_back(effect);
    };
    add("down", actor, {}, -1);
    add("up", actor, {}, 0);
    // On the scene instead of the pitch, so that the camera and the shaking don't carry it along.
    add("tanzi", *stage::runningScene(), stage::middle(), 0);
}

void CourtView::showJunshiSkill(int skillId, const Ended& ended)
{
    std::string skeleton = "junshiji_" + std::to_string(skillId % skillNumbers);
    // A strategist without a skeleton borrows another one's, so that there is still an end event
    // to call ended().
    if (!Skeleton::exists(skeleton)) {
        log("军师动画不存在");
        skeleton = "junshiji_4011";
    }
    const auto layer = std::make_shared<ColourLayer>(Colour{0, 0, 0}, strategistDarkness);
    layer->blockTouches();
    const std::shared_ptr<Skeleton> effect = playing(skeleton, "animation", strategistScale);
    effect->setPosition(stage::middle());
    // The callback is copied, since the reference is gone by the time the clip ends. The end of
    // the clip only reports; the layer itself stays until endShows() takes it away.
    effect->onEvent([ended](const SkeletonEvent& event) {
        if (event.type == SkeletonEvent::Type::end)
            ended();
    });
    layer->add(effect);
    stage::runningScene()->add(layer, layerZ);
    strategistLayer = layer;
    hideGameUI();
    // The sound goes by the whole id, not by its last four digits.
    soundManager::Sound{std::to_string(skillId) + std::string(soundManager::SFX_EXT)}();
}

// As soon as the match goes on.
void CourtView::endShows()
{
    // follow() asks in every frame, so it counts only while something is still shown. Otherwise
    // the UI would be told to come back each time.
    const bool skillOver = match->skillShowTime == 0 && !skillLayers.empty();
    const bool strategistOver = match->junshiSkillShowTime == 0 && strategistLayer;
    if (skillOver)
        for (const auto& layer : std::exchange(skillLayers, {}))
            layer->removeSelf();
    if (strategistOver)
        std::exchange(strategistLayer, nullptr)->removeSelf();
    if (skillOver || strategistOver)
        showGameUI();
}

}
