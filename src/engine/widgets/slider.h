// A knob on a bar, beside a list or below a quantity.
#pragma once

#include "engine/pictures/skin.h"
#include "engine/widgets/widget.h"

class ScrollView;

// Lies flat, 0 at the left end. Turned by 90 degrees it stands upright, 0 at the top.
class Slider : public Widget {
public:
    Slider();
    WidgetKind kind() const override { return WidgetKind::slider; }

    double percent() const { return shown; } // 0 to 100
    void setPercent(double percent); // doesn't call the handler; ignored while the user drags the knob
    // Called when the user has moved the knob. A new handler replaces the old.
    void onChange(std::function<void(double percent)> handler);
    bool dragged() const { return dragging; }

    double barLength() const { return size().width; }
    // For a slider that is as long as the list beside it: how long all that the list holds is. The knob then
    // takes up the visible share of the bar. 0: the knob is as long as its picture.
    void setContentLength(double length);
    double knobLength() const;
    // Beside a list that is in view as a whole there is no slider to see or touch.
    bool needed() const;

    bool setBar(std::string_view name, From from = From::either); // false when missing: the old one stays
    bool setKnob(std::string_view name, From from = From::either);
    void setBarInsets(std::optional<Insets> borders); // makes it a nine-slice; none: ends that
    void setKnobInsets(std::optional<Insets> borders);

    bool takesTouches() const override { return Widget::takesTouches() && needed(); }
    void draw(Painter& painter) override;
    std::shared_ptr<Node> copy() const override;

protected:
    void touched(TouchEvent event, const Touch& touch) override;
    bool rolled(Vec2 way) override;

private:
    friend class ScrollView; // which may be bound to the slider
    double knobCentre() const;
    void dragTo(double centre);
    void released();

    struct Dress {
        Skin bar, knob;
        std::optional<Insets> barInsets, knobInsets;
        double contentLength = 0;
    };
    Dress dress;
    double shown = 0;
    bool dragging = false;
    bool hasMissed = false; // where its list is now, since the user last moved the knob
    double grip = 0;        // from the knob's centre to the finger
    std::function<void(double)> changeHandler;
    std::weak_ptr<ScrollView> bound;
};
