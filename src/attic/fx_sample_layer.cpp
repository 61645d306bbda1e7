/*
 * Shows the samples of cFX in a scroll view of five columns, looping ones above the rest. Looping
 * samples are created at once and stay in their cells. The others are only captions; a tap puts
 * the effect into display, a node in the middle of the screen, in place of the one before.
 * Counters in the layer decide which variant a repeated tap gives.
 */
#include "attic/fx_sample_layer.h"

#include <algorithm>
#include <string>

#include "core/text.h"
#include "engine/widgets/button.h"
#include "foundation/effects/effects.h"

namespace {

constexpr int darkness = 196;
constexpr int columns = 5;
constexpr double playingHeight = 170, captionHeight = 44; // of a cell, with and without an effect in it
constexpr double captionSize = 20, kindWidth = 100;
constexpr int skills = 60;
constexpr double courtScale = 0.25;
constexpr int closingEdge = 40;

int rowsOf(bool loops)
{
    // Rounds up, so that a row begun counts as a whole one: 11 samples give (11 + 4) / 5 = 3 rows.
    const auto count = std::ranges::count(cFX::samples(), loops, &cFX::Sample::loops);
    return (int(count) + columns - 1) / columns;
}

}

FX_sample_layer::FX_sample_layer()
    : cUIBaseLayer({0, 0, 0}, darkness)
    , list(make<ScrollView>(size()))
    , display(make<Node>())
{
    list.setAnchor({0, 0});
    const double height = rowsOf(true) * playingHeight + rowsOf(false) * captionHeight;
    list.setInnerSize({size().width, height});
    display.setPosition(size().width / 2, size().height / 2);

    // Those that play all the time stand at the top.
    double top = height;
    for (const bool loops : {true, false}) {
        const double rowHeight = loops ? playingHeight : captionHeight;
        int place = 0;
        for (const cFX::Sample& sample : cFX::samples())
            if (sample.loops == loops) {
                // Cells are placed by their middles. Place 7 is column 2 of row 1, so x is half
                // the width and y is one and a half rows below top.
                const double x = (place % columns + 0.5) * size().width / columns;
                addCell(sample, {x, top - (place / columns + 0.5) * rowHeight});
                ++place;
            }
        top -= rowsOf(loops) * rowHeight;
    }

    auto& close = make<Button>("Button-Close-Normal-ip.png");
    close.setPosition(size().width - closingEdge, size().height - closingEdge);
    close.onTap([this] { removeSelf(); });
}

void FX_sample_layer::addCell(const cFX::Sample& sample, Vec2 middle)
{
    auto& caption = list.make<TextLabel>(sample.caption, TextStyle{.size = captionSize});
    caption.setName(sample.creator);
    caption.setPosition(middle);
    if (!sample.loops) {
        // The tap keeps a reference to the sample, so the samples have to outlive this layer.
        caption.onTap([this, &sample] { show(sample); });
        return;
    }
    caption.setPosition(middle.x, middle.y - playingHeight / 2 + captionSize);
    const std::vector<EffectPtr> kinds = sample.make();
    // Centres the variants on the cell: three of them stand at -100, 0 and +100 from its middle.
    double x = middle.x - double(kinds.size() - 1) * kindWidth / 2;
    for (const EffectPtr& effect : kinds) {
        effect->setPosition(x, middle.y);
        list.add(effect);
        x += kindWidth;
    }
}

void FX_sample_layer::show(const cFX::Sample& sample)
{
    display.removeChildren();
    if (sample.together)
        for (const EffectPtr& effect : sample.make())
            display.add(effect);
    else
        display.add(next(sample));
}

EffectPtr FX_sample_layer::next(const cFX::Sample& sample)
{
    if (sample.creator == "createSkillEffect" || sample.creator == "createPitchEffect") {
        // Runs from 1 to 60 and starts over: 0 becomes 1, and 60 becomes 1 again.
        skill = skill % skills + 1;
        if (sample.creator == "createSkillEffect")
            return cFX::createSkillEffect(text::format("skill_%d", {skill}));
        EffectPtr court = cFX::createPitchEffect();
        court->setScale(courtScale);
        return court;
    }
    const std::vector<EffectPtr> all = sample.make();
    // A creator not seen before starts at 0, so three variants come as 0, 1, 2, 0. The list
    // mustn't be empty, as its size is the divisor.
    return all[turns[sample.creator]++ % all.size()];
}
