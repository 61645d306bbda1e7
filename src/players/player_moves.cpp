/*
 * Shows a player on a node as an endless performance that needs no input. He dribbles for just
 * over two seconds, then one of three moves is drawn at random, and when its clip ends he dribbles
 * again, or dunks if the skill he played let no ball go. Skeleton events only set flags; perform()
 * reads them once per frame and changes the clip there.
 */
#include "players/player_moves.h"

#include <array>
#include <string>
#include <utility>

#include "core/random.h"
#include "foundation/data/global_data.h"
#include "match/court/clips.h"
#include "match/court/player.h"
#include "match/court/view/player_skeleton.h"

namespace {

using court::Clip;

constexpr double figureSize = 1.2;
constexpr double dribblingTime = 2; // seconds
constexpr int sideways = 3;         // which way he looks
constexpr double runUp = court::frames(5);

class Performer : public Node {
public:
    explicit Performer(int player)
        : figure(cPlayer::createPlayerSkeleton(
            {.player_id = player}, 1, global_data::player_data[player]["club_id"].integer(), true))
    {
        add(figure);
        figure->setScale(figureSize);
        // perform() moves the figure on by the frame's time, so the clip and the dribbling time
        // run on the same clock.
        figure->runByItself(false);
        figure->onEvent([this](const SkeletonEvent& event) { hear(event); });
        play(Clip::dribble);
        everyFrame([this](const Tick& tick) { perform(tick.step); });
    }

private:
    void play(Clip next)
    {
        clip = next;
        time = 0;
        figure->play(court::clipName(next, sideways), next == Clip::dribble);
    }

    void hear(const SkeletonEvent& event)
    {
        if (clip == Clip::skill && event.name == "ball_leave")
            dunksNext = false; // the skill was a shot
        // Kept until perform() next runs. The end of a dribble doesn't count, since time alone
        // ends the dribbling.
        ended |= event.type == SkeletonEvent::Type::end && clip != Clip::dribble;
    }

    void perform(double step)
    {
        if (std::exchange(ended, false)) {
            const bool dunks = std::exchange(dunksNext, false);
            play(dunks ? Clip::dunk : Clip::dribble);
            if (dunks)
                figure->advance(runUp);
        } else if (clip == Clip::dribble && (time += step) > dribblingTime) {
            constexpr std::array moves{Clip::dunk, Clip::jumpShoot, Clip::skill};
            play(moves.at(std::size_t(chance::integer(0, int(moves.size()) - 1))));
            // Set for a skill only; a "ball_leave" event before its end clears it again, and then
            // dribbling follows.
            dunksNext = clip == Clip::skill;
        }
        figure->advance(step);
    }

    const std::shared_ptr<Skeleton> figure;
    Clip clip = Clip::dribble;
    double time = 0; // that he has dribbled
    bool dunksNext = false, ended = false;
};

}

Node& showPlayerSkeletonAnimation(int player, Node& parent, Vec2 position)
{
    auto& performer = parent.make<Performer>(player);
    performer.setPosition(position);
    return performer;
}
