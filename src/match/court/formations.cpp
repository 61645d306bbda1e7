#include "match/court/formations.h"

#include <algorithm>
#include <string>
#include <utility>

#include "core/log.h"
#include "foundation/device/game_config.h"
#include "match/court/pitch.h"

namespace court {

namespace {

// In half widths of the court. A negative x counts from the left end line, any other from the right one.
Vec2 onCourt(Vec2 point)
{
    // So 0.4 is 0.4 half widths left of the right end line, and -0.4 as far right of the left one.
    // Both axes use the same unit, which keeps distances true.
    const double end = point.x < 0 ? -cPitch::logic_p_half_width : cPitch::logic_p_half_width;
    return {end - point.x * cPitch::logic_p_half_height, point.y * cPitch::logic_p_half_height};
}

Vec2 readPoint(const Value& point)
{
    return {point.at(1).number(), point.at(2).number()};
}

// The documents count positions in an order of their own.
std::size_t inFile(std::size_t position)
{
    // The two orders differ in the first two places: C is 0 here but second in the document, PF
    // the other way round.
    return std::size_t(game_config::ALL_POSITION[position].inEditor);
}

Spots readSpots(const Value& frame)
{
    Spots spots;
    for (std::size_t position = 0; position < spots.size(); ++position) {
        const Value point = frame.at(inFile(position) + 1);
        const int screens = point.at(3).integer();
        // Anything but a slot from 1 to 5 means no screen.
        spots[position] = {onCourt(readPoint(point)), screens >= 1 && screens <= 5 ? screens : 0};
    }
    return spots;
}

// Whoever stands nearest to the ball's spot; of equals the first in the document.
int readHolder(const Value& frame)
{
    const Vec2 ball = readPoint(frame.at(6));
    std::size_t nearest = 0;
    double least = 0;
    for (std::size_t place = 0; place < 5; ++place) {
        const Vec2 way = readPoint(frame.at(place + 1)) - ball;
        // The square is enough for comparing, and saves the root.
        const double distance = vec::dot(way, way);
        if (place == 0 || distance < least) {
            nearest = place;
            least = distance;
        }
    }
    // The place in the document becomes a position: place 0, PF, gives 1.
    return int(inFile(nearest)); // the order is its own inverse
}

Play readPlay(const Value& frames)
{
    Play play;
    // Starts behind the placeholder, so a record with that frame alone gives a play without steps.
    for (std::size_t n = 2; n <= frames.size(); ++n)
        play.steps.push_back({readSpots(frames.at(n)), readHolder(frames.at(n))});
    return play;
}

// What the formation editor begins a new play with.
const Play& standInPlay()
{
    static const Play play{{{{{{onCourt({0.4, 0})}, {onCourt({0.4, 0.5})}, {onCourt({0.4, -0.5})},
                                 {onCourt({0.8, 0.33})}, {onCourt({0.8, -0.33})}}},
        game_config::ID_PG}}};
    return play;
}

const Spots& standInDefence()
{
    static const Spots spots{{{onCourt({-0.4, 0})}, {onCourt({-0.4, 0.5})}, {onCourt({-0.4, -0.5})},
        {onCourt({-0.8, 0.33})}, {onCourt({-0.8, -0.33})}}};
    return spots;
}

}

bool Play::isKeyPlayer(int position) const
{
    return std::ranges::find(steps, position, &Step::holder) != steps.end();
}

Formations::Formations(std::span<const Value> documents)
{
    for (const Value& document : documents) {
        // Each document gets its family, even one without plays, because ids find families by
        // their place.
        Family& family = families.emplace_back();
        const Value defence = document[game_config::KEY_DEF_POS]["pos"].at(1);
        family.defence = defence.empty() ? standInDefence() : readSpots(defence);
        for (const auto& [number, entry] : document.fields()) {
            Play play = readPlay(entry["pos"]);
            // The defenders' record is no play. Empty plays stay out because Play::at() falls back
            // on the first step. If two keys read as the same number, the first is kept.
            if (number != game_config::KEY_DEF_POS && !play.steps.empty())
                family.plays.emplace(Value(number).integer(), std::move(play));
        }
    }
}

const Formations::Family* Formations::family(int runoff) const
{
    // 203 gives 2 and so the second family; 0 or a number past the last gives null.
    const int number = runoff / 100 % 10;
    return number >= 1 && number <= int(families.size()) ? &families[std::size_t(number) - 1] : nullptr;
}

const Play& Formations::play(int runoff) const
{
    if (const Family* found = family(runoff))
        if (const auto play = found->plays.find(runoff % 100); play != found->plays.end())
            return play->second;
    logging::write("formations: there is no set play " + std::to_string(runoff));
    // The map is sorted, so this is the lowest number in the first family.
    return families.empty() || families.front().plays.empty() ? standInPlay()
                                                              : families.front().plays.begin()->second;
}

const Spots& Formations::defence(int runoff) const
{
    // Only the family counts here: an id with an unknown play still gets the defence of its own
    // family.
    if (const Family* found = family(runoff))
        return found->defence;
    return families.empty() ? standInDefence() : families.front().defence;
}

}
