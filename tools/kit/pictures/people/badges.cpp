// The clubs' badges: an emblem that stands out of a shield in the club's colours.
#include <algorithm>

#include "clubs.h"
#include "icons.h"
#include "wish.h"

using colours::black;
using colours::darker;
using colours::lighter;
using colours::mix;
using colours::white;

namespace {

// In a field of 100 x 100.
void outline(Canvas& canvas, std::string_view shape)
{
    // Any other shape, an empty text too, gets the shield of the last branch.
    if (shape == "round")
        canvas.circle(50, 50, 42);
    else if (shape == "hexagon")
        canvas.path("M46 7Q50 5 54 7L86 25Q89 27 89 31V69Q89 73 86 75L54 93Q50 95 46 93L14 75Q11 73 11 "
                    "69V31Q11 27 14 25Z");
    else if (shape == "diamond")
        canvas.path("M45 7Q50 3 55 7L93 45Q97 50 93 55L55 93Q50 97 45 93L7 55Q3 50 7 45Z");
    else if (shape == "crest")
        canvas.path("M50 7C60 12 74 13 86 10 92 30 92 58 78 76 70 86 60 92 50 95 40 92 30 86 22 76 8 58 8 30 "
                    "14 10 26 13 40 12 50 7Z");
    else
        canvas.path("M14 10H86Q90 10 90 14V50C90 72 72 86 50 95 28 86 10 72 10 50V14Q10 10 14 10Z");
}

void badge(Canvas& canvas, const Wish& wish)
{
    const Club club = clubs::find(wish.text("club", "1"));
    const double size = std::min(wish.width, wish.height);
    // The square field sits in the middle: a picture of 160 x 120 gets a badge of 120, moved 20 to
    // the right.
    canvas.move((wish.width - size) / 2, (wish.height - size) / 2);
    canvas.scale(size / 100, size / 100);
    // A light emblem wants a dark ground and the other way round; the rim takes the second colour.
    const Colour rim = colours::lightness(club.second) < 0.5 ? lighter(club.second, 0.12) : club.second;
    const Colour ground = mix(darker(club.main, 0.52), style::colour("night"), 0.35);
    // Works against the scale above, so that the rim's line keeps its strength: at a size of 50
    // the line is 3.6 in the field, which the scale makes 1.8 again. Below 50 the clamp lets it
    // get thinner.
    const double unit = std::clamp(100 / size, 0.8, 2.0);
    outline(canvas, club.shape);
    canvas.paint({.fill = {{0, lighter(rim, 0.45)}, {0.4, rim}, {1, darker(rim, 0.3)}},
        .line = style::ink(rim),
        .lineWidth = 1.8 * unit,
        .below = {{black.alpha(0.5), 0, 1.2, 2.4}},
        .inside = {{white.alpha(0.8), 0, 1.4, 0.9}}});
    {
        // The ground is the same outline shrunk about the middle, which leaves the rim around it.
        // The braces end the Keep, so neither the shrinking nor the clip reaches the emblem.
        const Canvas::Keep state = canvas.keep();
        canvas.move(50, 50);
        canvas.scale(0.87, 0.87);
        canvas.move(-50, -50);
        outline(canvas, club.shape);
        canvas.paint({.fill = {{0, mix(ground, club.main, 0.55)}, {1, ground}},
            .radial = true,
            .line = style::ink(ground),
            .lineWidth = 1.4,
            .inside = {{black.alpha(0.5), 0, 2, 6}}});
        outline(canvas, club.shape);
        canvas.clip();
        canvas.path("M50 0V100M0 50H100M20 10C40 34 40 66 20 90M80 10C60 34 60 66 80 90")
            .stroke(white.alpha(0.09), 2.6);
    }
    // The emblem's box runs from 13 to 87 across and from 12 to 86 down, one higher than the
    // middle. It is drawn after the clip has ended, so it may stand out over the rim.
    const double reach = 74;
    icons::draw(canvas, club.emblem, 50 - reach / 2, 49 - reach / 2, reach, {club.main, club.second});
}

void emblem(Canvas& canvas, const Wish& wish)
{
    const Club club = clubs::find(wish.text("club", "1"));
    const double size = std::min(wish.width, wish.height);
    icons::draw(canvas, club.emblem, (wish.width - size) / 2, (wish.height - size) / 2, size,
        {club.main, club.second});
}

}

std::vector<Kind> kinds::badges()
{
    return {{"badge", 120, 120, badge}, {"emblem", 100, 100, emblem}};
}
