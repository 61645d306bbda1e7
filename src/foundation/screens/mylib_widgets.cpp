// Fitting layouts to the screen, and what is done to whole trees of widgets.
#include "core/log.h"
#include "core/text.h"
#include "engine/stage/stage.h"
#include "engine/widgets/button.h"
#include "foundation/data/global_data.h"
#include "foundation/device/game_config.h"
#include "foundation/device/shader.h"
#include "foundation/effects/effects.h"
#include "foundation/screens/mylib.h"

namespace {

constexpr double largeLayout = 700; // high; those were drawn for a finer screen
constexpr std::string_view glowMark = "bFXAdded";

struct StandardButton {
    Size size;
    const cFX::Creator& glow;
};
// Sizes are compared exactly, so a button of 145 by 48 gets no glow.
constexpr StandardButton standardButtons[]{
    {{146, 48}, cFX::createButtonNormal1},
    {{109, 42}, cFX::createButtonNormal2},
    {{142, 44}, cFX::createButtonSanguo},
};

void addGlow(Widget& widget)
{
    const bool glows = widget.kind() == WidgetKind::button || widget.kind() == WidgetKind::image;
    if (!glows || !widget.touchable())
        return;
    for (const auto& [size, glow] : standardButtons)
        if (widget.size() == size)
            inMiddle(widget, glow());
}

}

namespace mylib {

// Sets the scale first, then centres the widget through setUI2Center, which also adds the button
// glows.
void autoScaleWidget4DifferentResolution(Widget& root)
{
    const bool large = root.layoutSize().height > largeLayout;
    const bool usualDesign = stage::designSize().height == game_config::DESIGN_RESOLUTION_HEIGHT;
    // A layout 1536 high comes out at 0.4, about 614, on the usual design and at 0.8 on any other.
    // One of exactly 700 isn't large and keeps scale 1 or 2.
    root.setScale((large ? 0.4 : 1) * (usualDesign ? 1 : 2));
    setUI2Center(root);
}

void setUI2Center(Widget& widget)
{
    widget.setAnchor({0.5, 0.5});
    widget.setPosition(stage::middle());
    addFX2Widget(widget);
}

void keepAspectRatio(Node& node)
{
    const Size screen = stage::windowArea();
    const double ratio = screen.width / screen.height;
    const double design = game_config::DESIGN_RESOLUTION_WIDTH / game_config::DESIGN_RESOLUTION_HEIGHT;
    // Only a screen narrower than the design shrinks the node. For a design of 3:2 and a screen of
    // 4:3 both scales are multiplied by 8/9. The factor goes on top of the present scale, so a
    // second call shrinks again.
    if (ratio >= design)
        return;
    logging::write(text::format("aspect ratio changed: %f - %f", {ratio, design}));
    node.setScale(node.scaleX() * ratio / design, node.scaleY() * ratio / design);
}

void alignWidget2LeftBottom(Size parent, Widget& widget)
{
    const Size screen = stage::visibleSize();
    widget.setAnchor({0, 0});
    // Half the difference in size leads from the corner of a parent centred on the screen to the
    // screen's own corner: a parent 960 wide on a screen of 1136 gives x = -88.
    widget.setPosition((parent.width - screen.width) / 2, (parent.height - screen.height) / 2);
}

// Hides the old node, which stays in the tree, and puts the cover in its place. Without a cover or
// a parent nothing changes, and the old node stays visible.
void coverWidgetWith(Node& old, std::shared_ptr<Node> cover)
{
    if (!cover || !old.parent())
        return;
    Node& parent = *old.parent();
    int place = 0;
    // Siblings still at z 0 get a z by their place, the third one 30, so that the cover can share
    // the old node's z without tying with them. The loop runs before old.z() is read below, since
    // it may change that too.
    for (const auto& sibling : std::vector(parent.children())) {
        ++place;
        if (sibling->z() == 0)
            sibling->setZ(10 * place);
    }
    old.setVisible(false);
    cover->setAnchor(old.anchor());
    cover->setPosition(old.position());
    cover->setRotation(old.rotation());
    cover->setFlipped(old.flippedX(), old.flippedY());
    // Comes last, since the move empties `cover`.
    parent.add(std::move(cover), old.z());
}

void addFX2Widget(Node& widget)
{
    if (!global_data::loaded())
        return; // unmarked, so that a later call adds them
    // A marked child is skipped with all that lies below it. Whoever adds buttons under a marked
    // node later must call this on the new part's parent. The node passed in gets neither mark nor
    // glow itself.
    for (const auto& child : std::vector(widget.children())) {
        if (child->values().has(glowMark))
            continue;
        child->values().set(glowMark, true);
        if (auto* const part = dynamic_cast<Widget*>(child.get()))
            addGlow(*part);
        addFX2Widget(*child);
    }
}

void recursiveSetWidgetShader(Node& widget, std::string_view program)
{
    setSubtreeProgram(widget, programs::get(program));
}

void clippingcircleShader(Widget& image, std::string_view program)
{
    image.setSecondTexture(cShader::trainingMask());
    image.setProgram(programs::get(program));
}

void lockButton(Widget& button)
{
    button.setTouchable(false);
    button.setVisible(false);
    button.setProgram(programs::get(cShader::gray));
}

void bindSlide2ScrollView(Slider& slider, ScrollView& view)
{
    view.bindSlider(slider);
}

std::shared_ptr<EditBox> createEditBox(Size size, Vec2 position, const EditStyle& style)
{
    const auto box = std::make_shared<EditBox>(size);
    // The position is thus the middle of the left edge: a box of 200 by 40 at (10, 100) reaches
    // from 10 to 210 across and from 80 to 120 in height.
    box->setAnchor({0, 0.5});
    box->setPosition(position);
    box->setStyle(
        {.font = std::string(game_config::GAME_FONT), .size = style.fontSize, .colour = style.colour});
    box->setPlaceholder(style.placeholder);
    box->setPassword(style.password);
    box->setMode(style.mode);
    return box;
}

}
