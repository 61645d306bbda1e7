// What most screens and popups are built on, and the backdrop that keeps touches from all below a popup.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/sprites/sprite.h"
#include "engine/stage/stage.h"
#include "engine/widgets/text_label.h"
#include "foundation/screens/screen.h"

class BasicLayer : public Layer, public Screen {
public:
    BasicLayer() = default;
    // Shows the layout, fitted to the screen. Throws when there is no such layout.
    explicit BasicLayer(std::string_view layoutFile);

    void removeSelf(); // closes the screen

    // Shows the letter of a rank from 1 to 9. Other ranks change nothing.
    static void replaceRankSpriteWithIndex(Widget& image, int rank);
    // Puts a sprite in the place of the widget. Without such a picture the widget stays, and the answer is
    // none.
    static std::shared_ptr<Sprite> replaceSpriteWithPicName(Widget& widget, std::string_view picture);
    static std::string getTimeDurationInHours(double startSeconds); // "1.5", cut after the first decimal
};

// A dark sheet that covers everything below it and keeps touches away from it.
class cUIBaseLayer : public ColourLayer {
public:
    explicit cUIBaseLayer(Colour colour = {0, 0, 0}, int opacity = 200);
};
