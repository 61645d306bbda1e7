/*
 * Shows a play by letting a Match run it: an invented report and tables filled only with the
 * document's formations go in, and sprites follow the players and the ball that come out. The
 * report is declared before the match, so it is ready when the match is made from it. On each tick
 * step() looks whether the end has come, then advances the match, then has follow() move the
 * sprites. At the end the scene takes itself off the stage.
 */
#include "formations/play_back.h"

#include <array>
#include <span>
#include <string>

#include "core/log.h"
#include "foundation/device/game_config.h"
#include "match/court/pitch.h"

namespace {

constexpr double longest = 30; // seconds
constexpr Colour others{96, 0, 0};
constexpr int samplePlayer = 100001;

// Two teams of nobody in particular, who play the first document's play again and again, and always score.
simulation::MatchReport reportFor(int play)
{
    simulation::MatchReport report;
    for (auto& players : report.reportPlayers)
        for (int slot = 0; slot < game_config::NUM_PLAYERS + game_config::NUM_SUBS_PLAYERS; ++slot)
            players.push_back({samplePlayer + slot, 100, 100, {}, {}});
    // Counts from 1, so this is team(0), which is given the ball in the constructor.
    report.attackTeamIndex = 1;
    simulation::TurnRecord turn;
    turn.pos = 1;
    // The play's number travels in here: play 7 becomes 107.
    turn.runoff = 100 + play;
    turn.expScore = turn.score = 2;
    report.turns.assign(4 * game_config::MATCH_QUARTER_TURN, turn);
    return report;
}

court::Tables tablesWith(const Value& document)
{
    // The span is a view of the caller's one document, which must exist while the tables are made.
    return {court::Formations(std::span(&document, 1)), Value::record(), Value::record(), Value::record(),
        Value::record()};
}

std::shared_ptr<Sprite> sprite(const std::string& picture)
{
    auto made = Sprite::create(picture);
    return made ? made : std::make_shared<Sprite>();
}

}

std::shared_ptr<cFormation_playBack> cFormation_playBack::create(const Value& document, int play)
{
    logging::write(std::to_string(play));
    return std::make_shared<cFormation_playBack>(document, play);
}

cFormation_playBack::cFormation_playBack(const Value& document, int play)
    : Scene("cFormation_playBack")
    , report(reportFor(play))
    , match({.report = report, .tables = tablesWith(document), .mode = court::MATCH_MODE::PVP})
    , plan(make<Sprite>())
{
    plan.setPicture("tactics_count_2d.png");
    plan.setAnchor({0.5, 1});
    plan.setPosition(stage::middle().x, stage::visibleOrigin().y + stage::visibleSize().height);
    // The plan leans back by the angle and each figure on it forward by the same, so the figures
    // stay upright.
    plan.setTilt(-game_config::PROJECT_ANGLE);
    game_config::B_USE_FULL_3D = true; // for the rest of the run
    cPitch::planSize = plan.size();

    const auto add = [&](const std::shared_ptr<Sprite>& figure) {
        figure->setTilt(game_config::PROJECT_ANGLE);
        plan.add(figure);
        return figure.get();
    };
    for (int id = 0; id < 2; ++id)
        for (court::Player* const player : match.team(id).team_players) {
            const auto figure = sprite(std::to_string(player->position_id) + ".png");
            if (id == 1)
                figure->setTint(others);
            players.emplace_back(player, add(figure));
            player->SetPos(match.team(id).defenceSpot(player->position_id));
        }
    ball = add(sprite("green_edit.png"));

    court::Team& attack = match.team(0);
    attack.at(attack.ballHolder()).pickBall();
    match.setMatchStatus(court::MatchStatus::normal);
    // Places the sprites once before the first tick, so that none is seen at its starting point on
    // the plan.
    follow();
    everyFrame([this](const Tick& tick) { step(tick.step); });
}

void cFormation_playBack::step(double seconds)
{
    elapsed += seconds;
    // The match moves one step per tick, however long the tick was; seconds only count towards the
    // limit. After pop() nothing more may be done here, hence the return.
    if (elapsed > longest || match.status() == court::MatchStatus::server) {
        stage::pop();
        return;
    }
    match.matchStep();
    follow();
}

void cFormation_playBack::follow()
{
    const auto place = [](const court::Actor& actor, Node& node) {
        // A thrown or jumping actor is drawn higher by its height, but its order goes by the spot
        // on the floor.
        node.setPosition(cPitch::pos2D23D_scale(actor.pos).at + Vec2{0, actor.height * cPitch::POS_Z_FACTOR});
        node.setZ(cPitch::drawingOrder(actor.pos));
    };
    for (const auto& [player, figure] : players)
        place(*player, *figure);
    place(match.ball, *ball);
}
