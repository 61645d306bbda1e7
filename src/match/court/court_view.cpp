/*
 * Turns the state of a match into a tree of nodes. show() has to come first: it keeps a pointer to
 * the match, which must outlive its use here, and builds the hoops, the figures and the ball. From
 * then on the match calls step() in its running steps, for what keeps match time, while follow()
 * runs once a frame and draws everybody between the last two steps, by the share that the match
 * gives.
 */
#include "match/court/court_view.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "core/files.h"
#include "core/random.h"
#include "engine/stage.h"
#include "foundation/effects/effects.h"
#include "foundation/effects/run_time_atlas.h"
#include "foundation/game_config.h"
#include "match/court/pitch.h"

namespace court {

namespace {

constexpr double scale = game_config::ANIM_SIZE_SCALE;
constexpr int darkZ = 2 * game_config::ACTOR_INITIAL_Z_ORDER, flashZ = 5000;
constexpr int darkness = 196, shadowOpacity = 90;

constexpr int shakes = 10;           // points, either way
constexpr double cameraLazy = 32;    // one of so many parts of the way is what it moves in a step
constexpr double cameraReach = 0.35; // of the stadium's width, from its middle

Vec2 between(Vec2 from, Vec2 to, double share)
{
    return from + (to - from) * share;
}

std::shared_ptr<Sprite> pictureOf(std::string_view name)
{
    // A picture that can't be made becomes an empty sprite, so callers use the result unchecked.
    const std::shared_ptr<Sprite> sprite = Sprite::create(name, From::file);
    return sprite ? sprite : std::make_shared<Sprite>();
}

// A page of the club's kit, before the atlas of the figure itself.
std::string kitAtlas(int club, bool home, const std::string& figure)
{
    const std::string body = std::string("all_player_bodys/") + (home ? "zhuchang/" : "kechang/")
        + std::to_string(club) + "/body";
    std::string page = files::read(body + ".atlas").value_or("");
    // The page names its image without a folder, so the 8 letters of "body.png" give way to the
    // whole path. When no atlas gets written, the figure's own one serves.
    if (const std::size_t image = page.find("body.png"); image != std::string::npos)
        page.replace(image, 8, body + ".png");
    const std::string atlas = run_time_atlas::write(page, figure);
    return atlas.empty() ? figure : atlas;
}

}

// --- who is on the court

CourtView::Figure::Figure(Node& pitch)
    : actor(pitch.make<Node>())
    , shadow(actor.make<Node>())
    , spr(actor.make<Node>())
{
    const auto picture = pictureOf("shadow.png");
    picture->setTint({0, 0, 0});
    picture->setOpacity(shadowOpacity);
    shadow.add(picture);
}

void CourtView::Figure::place(const Actor& moved, double share)
{
    const Vec2 at = between(moved.lastPos, moved.pos, share);
    const cPitch::Seen seen = cPitch::pos2D23D_scale(at);
    actor.setPosition(seen.at);
    actor.setScale(seen.scale);
    // Only the picture rises with the height. The shadow hangs on the actor itself and stays on
    // the floor.
    const double height = moved.lastHeight + (moved.height - moved.lastHeight) * share;
    spr.setPosition(0, std::max(0.0, height) * cPitch::POS_Z_FACTOR);
}

CourtView::PlayerFigure::PlayerFigure(
    Node& pitch, const Player& whom, const std::shared_ptr<Skeleton>& figure)
    : Figure(pitch)
    , player(whom)
    , skeleton(*figure)
    , aura(cFX::createActiveSkillEffect())
{
    // animate() alone moves it on, by the time of the player's clip, so that picture and match
    // can't drift apart.
    figure->runByItself(false);
    spr.add(figure);
    aura->setVisible(false);
    actor.add(aura, -1);
}

void CourtView::PlayerFigure::animate(double share)
{
    const ClipRun& run = player.clip;
    // The number is compared, not the clip: somebody who passes twice in a row begins the same
    // clip anew.
    if (std::exchange(clip, run.number) != run.number) {
        skeleton.play(clipName(run.clip, run.digit), loops(run.clip));
        clipTime = 0;
    }
    skeleton.setScale(player.mirrored ? -1 : 1, 1);
    // Blended like the places: from 0.30 to 0.34 with a share of 0.5 gives 0.32. The skeleton gets
    // just the difference from what it has already played, and never goes back.
    const double time = run.lastTime + (run.time - run.lastTime) * share;
    if (time > clipTime)
        skeleton.advance(time - std::exchange(clipTime, time));
}

CourtView::CourtView()
    : CourtView(Look())
{
}

CourtView::CourtView(const Look& wanted)
    : look(wanted)
    , shaken(make<Node>())
    , pitch(shaken.make<Node>())
    , dark(pitch.make<ColourLayer>(Colour{0, 0, 0}, darkness))
    , flash(make<Skeleton>("dengguang.json", "dengguang.atlas", scale))
{
    const auto floor = std::make_shared<Skeleton>("pitch_jrv_30.json", "all_pitch_img.atlas", scale);
    floor->play(std::to_string(look.floorClub), true);
    pitch.add(floor, -1);
    dark.setAnchor({0.5, 0.5});
    dark.setScale(4);
    dark.setZ(darkZ);
    dark.setVisible(false);
    // The flash is a child of the view and not of the pitch, so neither camera nor shaking moves
    // it.
    flash.setZ(flashZ);
    flash.runByItself(false);
}

void CourtView::addHoops()
{
    for (int end = 0; end < 2; ++end) {
        const auto hoop = std::make_shared<Skeleton>("hoop.json", "hoop.atlas", scale);
        const cPitch::Seen seen = cPitch::pos2D23D_scale(cPitch::getGoalLogicPosition(end));
        hoop->runByItself(false);
        hoop->setPosition(seen.at);
        // The second hoop is the first one mirrored.
        hoop->setScale(end == 0 ? seen.scale : -seen.scale, seen.scale);
        pitch.add(hoop, game_config::ACTOR_INITIAL_Z_ORDER);
        // The pitch owns the hoop; this pointer is borrowed. It has to be set before hang(), which
        // plays through it.
        hoops[static_cast<std::size_t>(end)] = hoop.get();
        hang(end);
    }
}

std::shared_ptr<Skeleton> CourtView::createPlayerSkeleton(const Player& player) const
{
    const std::string figure = "player009";
    // With userAtHome false, team 1 gets the home kit: false == false.
    const bool home = (player.team_id == 0) == look.userAtHome;
    return std::make_shared<Skeleton>(
        figure + ".json", kitAtlas(player.team().club(), home, figure + ".atlas"), scale);
}

void CourtView::show(const Match& staged)
{
    // Before addHoops(), since the names of the hoops' clips depend on the mode.
    match = &staged;
    addHoops();
    for (int team = 0; team < 2; ++team)
        for (const Player& player : match->team(team).team_players_raw)
            if (player.isReal())
                players.push_back(
                    std::make_unique<PlayerFigure>(pitch, player, createPlayerSkeleton(player)));
    ball = std::make_unique<Figure>(pitch);
    ball->shadow.setScale(0.5);
    const auto picture = pictureOf("item-battle-basketball.png");
    picture->setAnchor({0.5, 0});
    ball->spr.add(picture);
    follow();
}

void CourtView::follow()
{
    const double share = match->between();
    for (const auto& figure : players) {
        figure->place(figure->player, share);
        figure->animate(share);
        // During a skill the order stays as it is, or the caster would lose the place in front
        // that showSkill() has given him.
        if (match->skillShowTime == 0)
            figure->actor.setZ(cPitch::drawingOrder(figure->player.pos));
    }
    ball->place(match->ball, share);
    ball->shadow.setScale(ball->actor.scaleX() / 2);
    ball->actor.setZ(cPitch::drawingOrder(match->ball.pos));
    dark.setVisible(match->isDark());
    endShows();
    pitch.setPosition(lastCamera + (camera - lastCamera) * share, 0);
    const auto stray = [] { return static_cast<double>(chance::integer(-shakes, shakes)); };
    // A new stray each frame; without shaking it returns to exactly 0.
    shaken.setPosition(match->isShaking() ? Vec2{stray(), stray()} : Vec2{});
}

void CourtView::step()
{
    cameraFollow();
    // These rest while the match is paused, as a paused step doesn't come here.
    for (Skeleton* hoop : hoops)
        hoop->advance(stepTime);
    flash.advance(stepTime);
}

// Looks ahead to the basket that is attacked.
void CourtView::cameraFollow()
{
    const Player* const owner = match->ball.owner;
    const double width = stage::visibleSize().width;
    double target = cPitch::pos2D23D_scale(owner ? owner->pos : match->ball.pos).at.x;
    if (owner)
        target += width / 4 * (owner->team_id == 0 ? 1 : -1);
    // The court moves against the target: to show what lies to the right it goes left, hence the
    // minus.
    const double gap = -target - camera;
    const double most = std::abs(width / 2 - cameraReach * cPitch::STADIUM_WIDTH);
    lastCamera = camera;
    // Truncation leaves the camera at rest near its target. At a time scale of 1.5 a gap of 100
    // moves it by 100 / 48, so 2 points, and a gap of 40 by none. The time scale divides because a
    // faster match has more steps in a second.
    camera = std::clamp(camera + std::trunc(gap / (cameraLazy * match->matchTimeScale())), -most, most);
}

CourtView::PlayerFigure& CourtView::of(const Player& player)
{
    // Nothing catches a miss: the player must be one of those that show() has given a figure, and
    // the same object, as addresses are compared.
    return **std::ranges::find(players, &player, [](const auto& figure) { return &figure->player; });
}

}
