// What tooltips and messages consist of. Only the tips layer's own files use this.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "core/value.h"
#include "engine/widgets/image.h"
#include "engine/widgets/panel.h"
#include "engine/widgets/text_label.h"

namespace tips_layer {

inline constexpr std::string_view framePicture = "Outline-Double-Folio-Tips-ip.png";
inline constexpr Colour hintColour{255, 180, 0}, captionColour{255, 255, 205}, valueColour{};

// A tooltip while it is being filled. `below` is how far a line stands below the upper edge.
class Tip {
public:
    explicit Tip(Panel& panel);

    // Has to be called first. A tooltip with a hint at its foot is as wide as the hint.
    void open(Size size);
    void open(double height, std::string_view hint);

    struct Columns { // where a caption and its value begin
        double caption, value;
    };
    void title(Columns columns, std::string_view caption, const Value& value, Colour colour = valueColour);
    void line(double below, Columns columns, std::string_view caption, const Value& value = {},
        Colour colour = valueColour);
    void paragraph(double top, std::string_view text); // wraps; `top` is counted from the lower edge
    void image(double below, double x, const std::shared_ptr<Widget>& picture);

private:
    static TextLabel& put(Node& on, Vec2 place, std::string_view text, Colour colour);

    Panel& panel;
    TextLabel& hint;
    std::shared_ptr<Panel> titleBar;
    double titleEnd = 0; // where the last part of the title ends, which pushes the next one back
};

std::shared_ptr<Panel> createFrame(Size size);
std::shared_ptr<Panel> createTag(std::string_view first, std::string_view second); // of two lines

// Rises from the middle of the screen and fades.
std::shared_ptr<Image> showMessage(std::string_view text, Colour colour, bool framed);

// Fills the tooltip by the thing's id. For unknown ids it stays empty.
void describe(Tip& tip, double id, const Value& subId);

void createTacticsTips(double id); // the card of a tactic

}
