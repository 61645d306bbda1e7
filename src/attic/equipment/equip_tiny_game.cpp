/*
 * Runs a start screen, a game with two circling pictures and a result, all on one pushed scene.
 * The start button adds the game to the running scene, giving up there adds the result, and a
 * touch on the result pops the scene with all three; giving up at the start pops it at once. The
 * time played is static, so it outlasts the screens and the circles go on from where they were.
 */
#include "attic/equipment/equip_tiny_game.h"

#include <cmath>
#include <numbers>

#include "engine/widgets/bars.h"
#include "foundation/popups/offers.h"

namespace {

constexpr double greenRound = 10, bigRound = 2; // seconds for once around
constexpr int timeLost = 100, filled = 10;      // always the same: nothing is counted yet

// A new game goes on where the last one has stopped.
double& playedSeconds()
{
    static double seconds = 0;
    return seconds;
}

}

std::shared_ptr<Node> TinyGameStartLayer::create(const Value& kind, const SceneManager::Answer&)
{
    const auto screen = std::make_shared<TinyGameStartLayer>(TinyGameKind(kind.integer(1)));
    SceneManager::pushScene(std::make_shared<BasicScene>("TinyGameScene"));
    return screen;
}

TinyGameStartLayer::TinyGameStartLayer(TinyGameKind kind)
    : BasicLayer(Global_Config::getFileNameWithSuffix("TinyGameStartLayer.json"))
{
    get<Widget>("Button_startgame").onTap([kind] {
        if (kind == TinyGameKind::equip)
            stage::runningScene()->make<EquipTinyGame>();
    });
    get<Widget>("Button_giveup").onTap(SceneManager::popScene);
}

// The distance between the icon and the green circle in the layout becomes the radius for both
// circles. It is worked out from circleCenter, which therefore has to be declared before
// circleRadius.
EquipTinyGame::EquipTinyGame()
    : BasicLayer(Global_Config::getFileNameWithSuffix("TinyGameEquip.json"))
    , greenCircle(get<Widget>("ImageView_greencircle"))
    , bigCircle(get<Widget>("ImageView_bigcircle"))
    , circleCenter(get<Widget>("ImageView_icon").position())
    , circleRadius(vec::distance(circleCenter, greenCircle.position()))
{
    TimerHandle timer = everyFrame([this](const Tick& tick) {
        placeCircles();
        playedSeconds() += tick.step;
    });
    // The button holds its own copy of the timer's handle. Cancelling stops both the circles and
    // the count of seconds while the result lies over them.
    get<Widget>("Button_giveup").onTap([timer]() mutable {
        timer.cancel();
        stage::runningScene()->make<TinyGameEndLayer>();
    });
}

// The green one turns clockwise from the right, the big one against it from the left.
void EquipTinyGame::placeCircles()
{
    const auto way = [](double round) {
        const double angle = 2 * std::numbers::pi * playedSeconds() / round;
        return Vec2{std::cos(angle), -std::sin(angle)};
    };
    // At 0 seconds way gives (1, 0), which puts green on the right and, with x negated, big on the
    // left. At 2.5 seconds green has done a quarter and big one and a quarter rounds; both get (0,
    // -1) and stand straight below the centre.
    const Vec2 green = way(greenRound), big = way(bigRound);
    greenCircle.setPosition(circleCenter + Vec2{green.x, green.y} * circleRadius);
    bigCircle.setPosition(circleCenter + Vec2{-big.x, big.y} * circleRadius);
}

TinyGameEndLayer::TinyGameEndLayer()
    : BasicLayer(Global_Config::getFileNameWithSuffix("TinyGameResultLayer.json"))
{
    get<Widget>("Label_time_reduce").setText(std::to_string(timeLost));
    get<LoadingBar>("LoadingBar_result").setPercent(filled);
    // Accepting the touch in began is what makes ended come. The point isn't looked at, so a touch
    // anywhere closes the scene.
    listen({
        .began = [](const Touch&) { return true; },
        .ended = [](const Touch&) { SceneManager::popScene(); },
        .swallow = true,
        .beforeSubtree = true,
    });
}
