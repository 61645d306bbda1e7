#include "match/court/view/figures.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "foundation/device/game_config.h"
#include "foundation/effects/effects.h"
#include "foundation/screens/mylib.h"
#include "match/court/pitch.h"

namespace court {

namespace {

constexpr int shadowOpacity = 84;
constexpr double shadowSize = 0.75;
constexpr double benchY = -1.5 * cPitch::logic_p_half_height; // who stands farther off isn't seen

// Seconds of match time.
constexpr double flowTime = 0.12;                    // from clip to clip
constexpr double catchTime = 0.1, releaseTime = 0.3; // in which the ball gets to the hand, and to its own way

// The clips show somebody who runs as fast as he can. Slower ones take shorter steps, and fewer of them.
constexpr double slowestPace = 0.55;
constexpr double breath = 2.4, bounce = 0.433; // of who stands, alone or with the ball
constexpr double headStart = 0.5;              // the longest, of those who box out
constexpr double speedChange = 10;             // how soon the steps follow the speed

constexpr double ballRadius = 8, ballSize = 0.5; // of its picture, which is stored larger
constexpr double ballShadow = 0.5;
constexpr double spin = 260;                    // degrees in a second
constexpr double netReach = 45, netLength = 70; // around the basket, and below the rim

bool isRunning(Clip clip)
{
    return clip == Clip::run || clip == Clip::dribble;
}

Effect& added(Node& parent, const EffectPtr& effect, int z)
{
    parent.add(effect, z);
    return *effect;
}

// How far the dribble is that is heard: it begins in the hand, and is on the floor after two fifths.
double dribbleProgress(const Ball& ball)
{
    constexpr double floor = 0.38;
    const double up = std::clamp(ball.height / BALL_DRIBBLE_HEIGHT, 0.0, 1.0);
    return ball.climb < 0 ? (1 - up) * floor : floor + up * (1 - floor);
}

}

// --- what stands on the floor

Figure::Figure()
    : shadow(make<Node>())
    , spr(make<Node>())
{
    if (const auto picture = mylib::createSprite("shadow.png")) {
        picture->setTint({0, 0, 0});
        picture->setOpacity(shadowOpacity);
        picture->setScale(shadowSize);
        shadow.add(picture);
    }
}

void Figure::stand(const Actor& actor, double between)
{
    const Vec2 at = actor.lastPos + (actor.pos - actor.lastPos) * between;
    const cPitch::Seen seen = cPitch::pos2D23D_scale(at);
    setPosition(seen.at);
    setScale(seen.scale);
    lifted = std::max(0.0, actor.lastHeight + (actor.height - actor.lastHeight) * between);
    spr.setPosition(0, lifted * cPitch::POS_Z_FACTOR);
}

// --- players

PlayerFigure::PlayerFigure(const Player& whom, std::shared_ptr<Skeleton> figure)
    : player(whom)
    , aura(added(*this, cFX::createActiveSkillEffect(), -1))
    , skeleton(*figure)
{
    aura.setVisible(false);
    figure->runByItself(false);
    spr.add(std::move(figure));
    hasBall = true;
    showBall(false);
}

void PlayerFigure::follow(const Ball& ball, double between, double seconds)
{
    setVisible(player.pos.y > benchY);
    if (!visible())
        return;
    stand(player, between);
    const ClipRun& run = player.clip;
    if (clip != run.number)
        startClip(ball);
    side.mirrored = player.mirrored;
    skeleton.setScale(player.mirrored ? -1 : 1, 1);
    skeleton.clearMix();
    if (isRunning(run.clip)) {
        this->run(seconds);
    } else {
        const double time = run.lastTime + (run.time - run.lastTime) * between;
        if (time > shownTime)
            skeleton.advance(time - std::exchange(shownTime, time));
        speed = 0;
    }
    fading = std::max(0.0, fading - seconds / flowTime);
    skeleton.mixIn(lastClip, lastProgress, fading);
}

void PlayerFigure::startClip(const Ball& ball)
{
    const ClipRun& run = player.clip;
    const bool fromSameSide = side.digit == run.digit && side.mirrored == player.mirrored;
    const double progress = skeleton.progress();
    lastClip = std::exchange(clipName, court::clipName(run.clip, run.digit));
    lastProgress = progress;
    fading = fromSameSide && clip != 0 ? 1 : 0;
    clip = run.number;
    side = {run.digit, player.mirrored};
    skeleton.play(clipName, loops(run.clip));
    shownTime = 0;
    if (run.clip == Clip::stand || run.clip == Clip::box_out) // nobody breathes or moves in step
        skeleton.advance(std::fmod(player.player_id * 0.37, run.clip == Clip::stand ? breath : headStart));
    else if (run.clip == Clip::stand_dribble)
        skeleton.advance(dribbleProgress(ball) * bounce);
}

// The steps fit the way: no foot slides.
void PlayerFigure::run(double seconds)
{
    const double now = vec::length(player.velocity);
    speed = speed == 0 ? now : speed + (now - speed) * std::min(1.0, seconds * speedChange);
    const double haste = std::min(1.0, speed / MAX_SPEED);
    const double pace = slowestPace + (1 - slowestPace) * haste;
    skeleton.advance(seconds * pace);
    const Clip standing = player.clip.clip == Clip::run ? Clip::stand : Clip::stand_dribble;
    skeleton.mixIn(court::clipName(standing, player.clip.digit),
        standing == Clip::stand ? 0 : skeleton.progress(), 1 - haste / pace);
}

void PlayerFigure::showBall(bool inHand)
{
    if (std::exchange(hasBall, inHand) == inHand)
        return;
    skeleton.hideSlot("ball", !inHand);
    skeleton.hideSlot("behind/ball", !inHand);
}

Vec2 PlayerFigure::hand() const
{
    const Vec2 inFigure = skeleton.placeOf("ball").value_or(Vec2{0, BALL_DRIBBLE_HEIGHT});
    return position() + Vec2{inFigure.x * skeleton.scaleX(), inFigure.y + spr.position().y} * scaleX();
}

// --- the ball

BallFigure::BallFigure()
    : picture(spr.make<Node>())
{
    if (const auto sprite = mylib::createSprite("item-battle-basketball.png")) {
        sprite->setScale(ballSize);
        picture.add(sprite);
    }
}

// In the net it lies between the ring's two halves.
Vec2 BallFigure::placeOfFree(const Ball& ball, double between)
{
    stand(ball, between);
    shadow.setScale(scaleX() * ballShadow);
    const Vec2 basket = cPitch::getGoalLogicPosition(ball.pos.x < 0 ? 0 : 1);
    const double inside
        = (lifted - cPitch::BASKET_HEIGHT + netLength) / netLength; // 1 at the ring, 0 below the net
    const bool inNet = vec::distance(ball.pos, basket) < netReach && inside > 0;
    if (inNet && !ball.shooting && !ball.rebounced) // it has gone in, and the net leads it down
        setPosition(
            position() + (cPitch::pos2D23D_scale(basket).at - position()) * std::min(1.0, 2 * inside));
    setZ(inNet ? game_config::ACTOR_INITIAL_Z_ORDER : cPitch::drawingOrder(ball.pos));
    return position() + Vec2{0, lifted * cPitch::POS_Z_FACTOR + ballRadius} * scaleX();
}

void BallFigure::follow(const Ball& ball, PlayerFigure* nowWith, double between, double seconds)
{
    const Vec2 free = placeOfFree(ball, between);
    const Vec2 target = nowWith ? nowWith->hand() : free;
    const Facing nowSide = nowWith ? nowWith->facing() : Facing{};
    const bool turned = side.digit != nowSide.digit || side.mirrored != nowSide.mirrored;
    if (std::exchange(holder, nowWith) != nowWith || turned) {
        side = nowSide;
        astray = seenAt - target;
        straying = seconds > 0 ? 1 : 0;
        strayTime = nowWith ? catchTime : releaseTime;
    }
    straying = std::max(0.0, straying - seconds / strayTime);
    seenAt = target + astray * (straying * straying * (3 - 2 * straying));
    spr.setPosition((seenAt - position()) / scaleX());

    const bool flies = !nowWith || straying > 0;
    setVisible(flies);
    if (nowWith) {
        nowWith->showBall(!flies);
        setZ(nowWith->z() + (side.digit == 2 ? -1 : 1)); // he hides it when he looks away from us
    } else if (vec::length(ball.velocity) > 1) {
        picture.setRotation(picture.rotation() + (ball.velocity.x > 0 ? -spin : spin) * seconds);
    }
}

}
