// Areas that hold other widgets: with a background, and clipped when asked for.
#pragma once

#include "engine/pictures/skin.h"
#include "engine/widgets/widget.h"

// Panels, scroll views and page views stand on their lower left corner unless anchored elsewhere.
class Panel : public Widget {
public:
    Panel();
    explicit Panel(Size size);
    WidgetKind kind() const override { return WidgetKind::panel; }

    // Stretched over the panel. False when the picture is missing and has no substitute: the old one stays.
    bool setPicture(std::string_view name, From from = From::either);
    const Picture* picture() const { return backdrop.skin.picture(); }
    void setInsets(std::optional<Insets> borders);  // makes it a nine-slice; none: ends that
    void setFill(Colour colour, int opacity = 255); // below the picture

    bool clips() const { return backdrop.clips; }
    void setClipping(bool on); // hides what of the subtree lies outside, and keeps touches from it

    void draw(Painter& painter) override;
    void beforeChildren(Painter& painter) override;
    void afterChildren(Painter& painter) override;
    bool shows(Vec2 ownPoint) const override;
    std::shared_ptr<Node> copy() const override;

protected:
    void copyPanelTo(Panel& twin) const;

private:
    struct Backdrop {
        Skin skin;
        std::optional<Insets> insets;
        std::optional<Colour> fill;
        int fillOpacity = 255;
        bool clips = false;
    };
    Backdrop backdrop;
    bool clipping = false; // while the subtree is drawn
};
