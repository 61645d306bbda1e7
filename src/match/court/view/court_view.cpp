/*
 * Shows a match that it reads but doesn't change. showArena must come first, because it stores the
 * match and makes the arena; showNextPlayer is then repeated until it returns false, when the ball
 * is made and the camera settles. From then on step moves camera, scenery and flashes by one fixed
 * step, while follow runs once a frame and places players, ball and court between the latest two
 * steps. Calls about a player find his figure by address and show nothing on him if he has none.
 * Skill layers watch the match's show times and remove themselves when these run out.
 */
#include "match/court/view/court_view.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <utility>

#include "core/datafile.h"
#include "core/files.h"
#include "core/json.h"
#include "core/log.h"
#include "core/random.h"
#include "core/text.h"
#include "foundation/device/game_config.h"
#include "foundation/effects/effects.h"
#include "foundation/screens/mylib.h"
#include "foundation/settings/sound_manager.h"
#include "match/court/pitch.h"
#include "match/court/view/player_skeleton.h"

namespace court {

namespace {

constexpr double figureSize = game_config::ANIM_SIZE_SCALE;
// Within the court's picture, the darkness lies above the actors and a caster above the darkness,
// so he stays lit while the others dim.
constexpr int actorZ = game_config::ACTOR_INITIAL_Z_ORDER, darkZ = 2 * actorZ, casterZ = 3 * actorZ;
// These two order children of the view itself and aren't compared with the z of players on the
// pitch.
constexpr int flashZ = 5000, strategistZ = darkZ;
constexpr int darkness = 196, strategistDarkness = 200;
constexpr double strategistSize = 0.8 * figureSize;

constexpr int shakes = 10;           // points, either way
constexpr double cameraLazy = 32;    // the share of the way that it moves in a step
constexpr double cameraReach = 0.35; // of the stadium's width, from its middle

// Above a player's feet, in points: the middle of his head, and that of a caption over it.
constexpr double headHeight = 80, aboveHead = PLAYER_HEIGHT + 30;
constexpr Size captionSize{90, 36}; // with its margins

// Plays once, at the speed of the frames, and is gone.
class Show : public Node {
public:
    Show(const std::string& skeleton, std::string_view clip, double scale)
        : figure(make<Skeleton>(skeleton + ".json", skeleton + ".atlas", scale))
    {
        figure.runByItself(false);
        // The event just sets a flag. Removal waits for the next frame, so the figure isn't taken
        // away in the middle of its own advance.
        figure.onEvent(
            [this](const SkeletonEvent& event) { ended |= event.type == SkeletonEvent::Type::end; });
        figure.play(clip, false);
        everyFrame([this](const Tick& tick) {
            if (ended)
                removeSelf();
            else
                figure.advance(tick.step);
        });
    }

    Skeleton& figure;

private:
    bool ended = false;
};

// Which layers a skill's figure has: {"skill_1.json": {"down": 1, "up": 1, "tanzi": 1}}.
Value skillLayers(const std::string& skeleton)
{
    const std::string stored = files::read("skill_anims.txt").value_or("");
    // The file may be packed or plain: if unpacking fails, the stored text is parsed as it is.
    // Text that can't be parsed gives an empty Value.
    const json::Parsed all = json::parse(datafile::unpack(stored).value_or(stored));
    return all.value ? (*all.value)[skeleton + ".json"] : Value();
}

}

std::shared_ptr<const ClipTimings> clipsOfFigure(const Player& player)
{
    // Null tells the caller that there is no figure data for this player and skill.
    const auto figure = cPlayer::figureData({player.player_id, player.report_skill_id});
    return figure ? std::make_shared<const ClipTimings>(*figure) : nullptr;
}

CourtView::CourtView()
    : shaken(make<Node>())
    , pitch(shaken.make<Node>())
    , dark(pitch.make<ColourLayer>(Colour{0, 0, 0}, darkness))
    , flashes(make<Skeleton>("dengguang.json", "dengguang.atlas", figureSize))
{
    shaken.setPosition(stage::middle());
    // Centred and enlarged four times, so that it still covers the screen when the camera has
    // moved the court aside.
    dark.setAnchor({0.5, 0.5});
    dark.setScale(4);
    dark.setZ(darkZ);
    dark.setVisible(false);
    // Time comes from step, so a flash halts when the steps do.
    flashes.runByItself(false);
    flashes.setPosition(stage::middle());
    flashes.setZ(flashZ);
    flashes.play("animation", false);
}

void CourtView::show(const Match& staged, const Look& look)
{
    showArena(staged, look);
    while (showNextPlayer()) { }
}

void CourtView::showArena(const Match& staged, const Look& look)
{
    // Only the address is kept: the match has to outlive the use of this view.
    match = &staged;
    home = look.home;
    arena = std::make_unique<Arena>(pitch, look.place);
}

bool CourtView::showNextPlayer()
{
    // Counts through both teams as one list. With five entries in team 0, the sixth call has
    // number 5, which becomes 0 in team 1. An entry that isn't real still uses up a call and
    // returns true.
    std::size_t number = arrived++;
    for (int id = 0; id < 2; ++id) {
        const auto& all = match->team(id).team_players_raw;
        if (number < all.size()) {
            if (all[number].isReal())
                addPlayer(all[number]);
            return true;
        }
        number -= all.size();
    }
    // Runs at the first call past the last entry. The caller must stop at false, since a further
    // call would make another ball.
    begin();
    return false;
}

void CourtView::addPlayer(const Player& player)
{
    // The pitch owns the figure. The figure keeps a reference to the player, so the team's list
    // must not be reallocated while it is shown.
    players.push_back(&pitch.make<PlayerFigure>(player,
        cPlayer::createPlayerSkeleton(
            {player.player_id, player.report_skill_id}, player.team_id, player.team().club(), home)));
}

void CourtView::begin()
{
    ball = &pitch.make<BallFigure>();
    goThere();
}

void CourtView::goThere()
{
    // This ends because moveCamera cuts fractions off: a small gap moves nothing, and at the edge
    // the clamp holds the camera still.
    do // a match that is under way is seen from where the camera would be by now
        moveCamera();
    while (camera != lastCamera);
    // Zero seconds puts everybody in place without playing time, and the ball goes straight to its
    // target instead of gliding there.
    follow(0);
}

void CourtView::follow(double seconds)
{
    const double between = match->between();
    // A paused match passes zero, so clips and the ball's glide stand still while positions are
    // still set.
    const double matchSeconds = match->isGamePaused() ? 0 : seconds * match->matchTimeScale();
    for (PlayerFigure* const figure : players) {
        figure->follow(match->ball, between, matchSeconds);
        // During a skill the order is left alone, or the caster would lose the z from showSkill
        // and sink below the darkness. The first frame afterwards restores it.
        if (match->skillShowTime == 0)
            figure->setZ(cPitch::drawingOrder(figure->player.pos));
        // For the owner, BallFigure::follow decides whether the ball is in his hand or still on
        // its way there.
        if (!match->ball.owner || match->ball.owner != &figure->player)
            figure->showBall(false);
    }
    // After the players, because the ball's target is the hand of a figure that has already been
    // placed and posed for this frame.
    ball->follow(match->ball, figureOf(match->ball.owner), between, matchSeconds);
    // Must come after follow, which sets the ball's visibility itself.
    if (match->status() == MatchStatus::prepare_tipoff) // the referee has it
        ball->setVisible(false);
    dark.setVisible(match->isDark());
    flashes.setVisible(!match->isGamePaused()); // or they would stand over what the user has opened
    // From 10 to 14 with between at 0.5, the court stands at 12.
    pitch.setPosition(lastCamera + (camera - lastCamera) * between, 0);
    const auto stray = [] { return double(chance::integer(-shakes, shakes)); };
    // Set afresh from the middle each time, so the jolts don't add up and the court returns
    // exactly when the shaking ends.
    shaken.setPosition(stage::middle() + (match->isShaking() ? Vec2{stray(), stray()} : Vec2{}));
}

void CourtView::step()
{
    moveCamera();
    arena->step(stepTime);
    flashes.advance(stepTime);
}

// It looks ahead to the basket that is attacked.
void CourtView::moveCamera()
{
    const Player* const owner = match->ball.owner;
    const double width = stage::visibleSize().width;
    double target = cPitch::pos2D23D_scale(owner ? owner->pos : match->ball.pos).at.x;
    // A quarter of the screen ahead: to the right for team 0, to the left for the other.
    if (owner)
        target += width / 4 * (owner->team_id == 0 ? 1 : -1);
    // The sign turns because camera is the court's shift, not the viewer's: to see what lies at
    // 340, the court goes to -340.
    const double gap = -target - camera;
    // On a screen 960 wide and a stadium of 2000 this is |480 - 700| = 220 points either way.
    const double most = std::abs(width / 2 - cameraReach * cPitch::STADIUM_WIDTH);
    // Kept before the move, since follow blends from the old place to the new one.
    lastCamera = camera;
    // A gap of -340 at time scale 1 gives -10.6, cut to -10. A larger time scale makes the step
    // smaller.
    camera = std::clamp(camera + std::trunc(gap / (cameraLazy * match->matchTimeScale())), -most, most);
}

PlayerFigure* CourtView::figureOf(const Player* player) const
{
    // Compares addresses, so a copy of a player isn't found. A null player, as with a free ball,
    // gives null.
    const auto found
        = std::ranges::find(players, player, [](const PlayerFigure* figure) { return &figure->player; });
    return found == players.end() ? nullptr : *found;
}

// --- what is heard

void CourtView::playSound(Sound sound)
{
    // The two cheers and the assault also stir the crowd, so the arena must exist before they are
    // played.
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
        arena->cheer(false);
        return soundManager::playSound_cheer();
    case Sound::loudcheer:
        arena->cheer(true);
        return soundManager::playSound_loudcheer();
    case Sound::shout:
        return soundManager::playSound_shout();
    case Sound::assault:
        arena->cheer(false);
        return soundManager::playSound_assault();
    }
}

void CourtView::playSkillSound(int skillId)
{
    soundManager::playSound_skillCast(skillId);
}

// --- what happens on the court

void CourtView::playHoop(int hoop, HoopClip clip)
{
    arena->playHoop(hoop, clip);
}

void CourtView::flashLight()
{
    logging::write("show flash!!!");
    flashes.play("animation", false);
}

void CourtView::showStatus(const Player& player, std::string_view text)
{
    const auto label = mylib::LabelOutline(text, 35, {225, 225, 40}, {0, 0, 0});
    label->setAnchor({0.5, 0});
    label->setPosition(0, PLAYER_HEIGHT);
    label->setOpacity(0);
    // Visible for 0.9 seconds in all, and then it takes itself off the figure.
    label->run(act::sequence({act::fadeIn(0.2), act::delay(0.5), act::fadeOut(0.2), act::removeSelf()}));
    if (PlayerFigure* const figure = figureOf(&player))
        figure->spr.add(label);
}

void CourtView::showPassiveSkill(const Player& player, int effect)
{
    PlayerFigure* const figure = figureOf(&player);
    if (!figure)
        return;
    const std::string skeleton = text::format("passive_skill_%d", {effect});
    figure->add(std::make_shared<Show>(skeleton, "down", figureSize), -1);
    figure->add(std::make_shared<Show>(skeleton, "up", figureSize), 0);
}

void CourtView::showDizzy(const Player& player)
{
    if (PlayerFigure* const figure = figureOf(&player))
        figure->spr.add(cFX::createDizzyFX());
}

void CourtView::showAura(const Player& player, Aura aura)
{
    // Indexed by Aura. The empty first name stands for none, which hides the effect and plays
    // nothing.
    constexpr std::array clips{"", "zengyibuff", "xueruobuff", "shuang buff"};
    PlayerFigure* const figure = figureOf(&player);
    if (!figure)
        return;
    figure->aura.setVisible(aura != Aura::none);
    if (aura != Aura::none)
        figure->aura.play(clips.at(std::size_t(aura)), true);
}

void CourtView::showAttribute(const Player& player, int kind, int number, bool rises)
{
    PlayerFigure* const figure = figureOf(&player);
    if (!figure)
        return;
    const EffectPtr effect = rises ? cFX::createUpFX(kind, number) : cFX::createDownFX(kind, number);
    const Vec2 place = roomAbove(*figure);
    // The place is in the court's points, but the effect hangs on the scaled figure. A place at
    // 300 over feet at 140 with scale 0.8 becomes 200.
    effect->setPosition(0, (place.y - figure->position().y) / figure->scaleX());
    figure->spr.add(effect);
    // The weak pointer lets the effect end by itself; roomAbove then drops its place.
    captions.push_back({effect, place});
}

// In a crowd a caption stands so high that it hides no head and no other caption.
Vec2 CourtView::roomAbove(const PlayerFigure& figure)
{
    std::vector<Vec2> taken;
    for (const PlayerFigure* const other : players)
        if (other != &figure && other->visible())
            taken.push_back(other->position() + Vec2{0, headHeight * other->scaleX()});
    // Places of vanished captions are freed first, or new ones would be pushed up for nothing.
    std::erase_if(captions, [](const Caption& caption) { return caption.effect.expired(); });
    for (const Caption& caption : captions)
        taken.push_back(caption.place);
    // From low to high, one pass is enough: a push clears everything lower, and just higher ones
    // can still be in the way.
    std::ranges::sort(taken, {}, &Vec2::y);
    Vec2 place = figure.position() + Vec2{0, aboveHead * figure.scaleX()};
    // From 100, with others at 90 and 120 close by in x, the first pushes it to 126 and the second
    // to 156. Exactly 36 apart counts as free.
    for (const Vec2 other : taken)
        if (std::abs(other.x - place.x) < captionSize.width
            && std::abs(other.y - place.y) < captionSize.height)
            place.y = other.y + captionSize.height;
    return place;
}

// --- skills

void CourtView::showSkill(const Player& player, int skillId)
{
    PlayerFigure* const figure = figureOf(&player);
    if (!figure)
        return;
    // Lifts him over the darkness; follow leaves this z alone until the show time is over.
    figure->setZ(casterZ - int(player.pos.y));
    // Just the last four digits name the pictures: 14011 gives 4011.
    const int number = skillId % 10000;
    const std::string skeleton = text::format("skill_%d", {number});
    const Value layers = skillLayers(skeleton);
    if (layers["down"].truth())
        playSkillLayer(*figure, skeleton, "down", {}, -1);
    if (layers["up"].truth())
        playSkillLayer(*figure, skeleton, "up", {}, 0);
    // Unlike the other two, this layer belongs to the view and stays in mid-screen, wherever the
    // caster stands.
    if (layers["tanzi"].truth())
        playSkillLayer(*this, skeleton, "tanzi", stage::middle(), darkZ);
    // The base class has no panels, so this part needs a derived screen that gives a place.
    if (const std::optional<Vec2> panel = skillPanel(player)) {
        const auto words = std::make_shared<Show>("skill_tanzi", "animation", 1);
        words->figure.setAttachment("ziban/cisha", text::format("active_skill_text/skill_text_%d", {number}));
        words->setPosition(*panel);
        // Takes the words away when the skill is over, even if their clip still plays. The
        // reference avoids a node that owns itself through its callback.
        words->everyFrame([this, &shown = *words] {
            if (match->skillShowTime == 0)
                shown.removeSelf();
        });
        add(words, darkZ);
    }
}

// It lasts as long as the match stands still for it.
void CourtView::playSkillLayer(
    Node& parent, const std::string& skeleton, std::string_view clip, Vec2 at, int z)
{
    // Called for each layer, as is showGameUI at its end: one skill can do both up to three times,
    // so overrides must bear repeats.
    hideGameUI();
    const auto made = std::make_shared<Skeleton>(skeleton + ".json", skeleton + ".atlas", figureSize);
    made->play(clip, false);
    made->setPosition(at);
    made->everyFrame([this, &layer = *made] {
        if (match->skillShowTime > 0)
            return;
        layer.removeSelf();
        showGameUI();
    });
    parent.add(made, z);
}

void CourtView::showJunshiSkill(int skillId, const Ended& ended)
{
    std::string skeleton = text::format("junshiji_%d", {skillId % 10000});
    if (!Skeleton::exists(skeleton)) {
        logging::write("军师动画不存在");
        skeleton = "junshiji_4011";
    }
    // The sound is named by the whole id, not by its last four digits as the picture is.
    const std::string sound = std::to_string(skillId) + std::string(soundManager::SFX_EXT);
    soundManager::Sound{sound}();
    hideGameUI();
    const auto layer = std::make_shared<ColourLayer>(Colour{0, 0, 0}, strategistDarkness);
    layer->blockTouches();
    Skeleton& figure = layer->make<Skeleton>(skeleton + ".json", skeleton + ".atlas", strategistSize);
    figure.setPosition(stage::middle());
    // Holds a copy of ended, because the event comes long after this method has returned.
    figure.onEvent([ended](const SkeletonEvent& event) {
        if (event.type == SkeletonEvent::Type::end)
            ended();
    });
    figure.play("animation", false);
    // The clip's end doesn't remove the layer; that waits for the match's own count, and then the
    // panels return.
    layer->everyFrame([this, &night = *layer] {
        if (match->junshiSkillShowTime > 0)
            return;
        night.removeSelf();
        showGameUI();
    });
    add(layer, strategistZ);
}

}
