/*
 * Builds the scenery of a match under the pitch node and moves it along with match time. The
 * ground comes first: one animated figure for a campaign pitch, or a still picture of stands and
 * floor with a live crowd over it. Two hoops follow. The skeletons that stay on the pitch don't
 * run by themselves, so they move when step hands them time. End events send the crowd and a hoop
 * back to their idle clips, so a one-off clip needs no second call.
 */
#include "match/court/view/arena.h"

#include <string_view>
#include <utility>

#include "core/text.h"
#include "engine/sprites/canvas.h"
#include "foundation/device/game_config.h"
#include "match/court/pitch.h"

namespace court {

namespace {

constexpr double size = game_config::ANIM_SIZE_SCALE;
constexpr int hoopZ = game_config::ACTOR_INITIAL_Z_ORDER;
constexpr int standsZ = -3, crowdZ = -2, floorZ = -1;

std::shared_ptr<Skeleton> figure(const std::string& name, std::string_view atlas = "")
{
    // With the default name the view points into a temporary string, which lives until this
    // statement ends.
    const auto made
        = std::make_shared<Skeleton>(name + ".json", atlas.empty() ? name + ".atlas" : atlas, size);
    made->runByItself(false);
    return made;
}

// Painted once into one picture: nothing in it moves.
std::shared_ptr<Sprite> painted(const std::vector<std::shared_ptr<Skeleton>>& layers)
{
    Canvas canvas(int(cPitch::STADIUM_WIDTH), int(cPitch::STADIUM_HEIGHT));
    for (const auto& layer : layers) {
        layer->setPosition(cPitch::STADIUM_WIDTH / 2, cPitch::STADIUM_HEIGHT / 2);
        canvas.draw(*layer);
    }
    return canvas.sprite();
}

}

Arena::Arena(Node& pitch, const Place& place)
{
    addGround(pitch, place);
    const bool isClubs = place.sanguoPitch == 0;
    const std::string hoop = isClubs ? "hoop" : text::format("hoop3guo_%d", {place.sanguoPitch});
    for (int side = 0; side < 2; ++side)
        hoops.at(std::size_t(side)) = makeHoop(pitch, hoop, side, isClubs);
}

void Arena::addGround(Node& pitch, const Place& place)
{
    // A campaign ground leaves crowd null, which is why step and cheer test for it.
    if (place.sanguoPitch != 0) {
        ground = figure(text::format("pitch3guo_%d", {place.sanguoPitch}));
        ground->play("animation2", true);
        return pitch.add(ground, floorZ);
    }
    const std::string club = std::to_string(place.club);
    const auto stands = figure("stadium"), floor = figure("pitch_jrv_30", "all_pitch_img.atlas");
    stands->play(club, true);
    floor->play(club, true);
    // Stands are drawn first and the floor over them; both already show the club's clip.
    pitch.add(painted({stands, floor}), standsZ);
    crowd = figure("crowd");
    crowd->play("calm", true);
    crowd->onEvent([this](const SkeletonEvent& event) {
        if (event.type == SkeletonEvent::Type::end)
            crowd->play("calm", true);
    });
    pitch.add(crowd, crowdZ);
}

void Arena::Hoop::play(const std::string& clip, bool loop) const
{
    skeleton->play(clip + ending, loop);
    if (front)
        front->play(clip + ending, loop);
}

Arena::Hoop Arena::makeHoop(Node& pitch, const std::string& name, int side, bool isClubs)
{
    // Side 1 gets the same picture mirrored by a negative x scale. A club's hoop right of the
    // middle also plays clips such as "normal2".
    const cPitch::Seen seen = cPitch::pos2D23D_scale(cPitch::getGoalLogicPosition(side));
    const auto put = [&](const std::string& part, int z) {
        auto made = figure(part);
        made->setPosition(seen.at);
        made->setScale(side == 0 ? seen.scale : -seen.scale, seen.scale);
        pitch.add(made, z);
        return made;
    };
    Hoop hoop{put(name, hoopZ), nullptr, isClubs && seen.at.x > 0 ? "2" : ""};
    // The front goes one above hoopZ. BallFigure gives a ball in the net hoopZ itself, so the
    // front covers it.
    if (Skeleton::exists(name + "_front"))
        hoop.front = put(name + "_front", hoopZ + 1);
    hoop.play("normal", true);
    return hoop;
}

void Arena::playHoop(int side, HoopClip clip)
{
    // Indexed by HoopClip, so the order must match that enum; at throws beyond the third.
    constexpr std::array names{"toulan", "tankuang", "guanlan"};
    const Hoop& hoop = hoops.at(std::size_t(side));
    // The callback refers to an element of hoops, so the arena must stay where it is.
    hoop.skeleton->onEvent([&hoop](const SkeletonEvent& event) {
        if (event.type == SkeletonEvent::Type::end)
            hoop.play("normal", true);
    });
    hoop.play(names.at(std::size_t(clip)), false);
}

void Arena::step(double seconds)
{
    for (const Hoop& hoop : hoops) {
        hoop.skeleton->advance(seconds);
        if (hoop.front)
            hoop.front->advance(seconds);
    }
    if (ground)
        ground->advance(seconds);
    if (crowd)
        crowd->advance(seconds);
}

void Arena::cheer(bool loud)
{
    if (crowd)
        crowd->play(loud ? "jump" : "cheer", false);
}

}
