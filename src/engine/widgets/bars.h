// Pictures that show how much of something there is.
#pragma once

#include "engine/pictures/skin.h"
#include "engine/widgets/widget.h"

// 0 to 100, fractions kept; what is no number counts as 0.
double clampedPercent(double percent);

// Fills from the left: energy, experience, downloads.
class LoadingBar : public Widget {
public:
    LoadingBar() = default;
    explicit LoadingBar(std::string_view picture, From from = From::either);
    WidgetKind kind() const override { return WidgetKind::loadingBar; }

    double percent() const { return shown; }
    void setPercent(double percent);
    bool setPicture(std::string_view name, From from = From::either); // false when missing: the old one stays
    void setInsets(std::optional<Insets> borders); // a nine-slice is drawn shorter instead of being cut off

    void draw(Painter& painter) override;
    std::shared_ptr<Node> copy() const override;

private:
    Skin skin;
    std::optional<Insets> insets;
    double shown = 100;
};

// Uncovers a picture like the hand of a clock, or from the bottom: cool-downs, training.
class Progress : public Widget {
public:
    enum class Way { radial, upward };

    Progress() = default;
    explicit Progress(std::string_view picture, Way way = Way::radial, From from = From::either);
    WidgetKind kind() const override { return WidgetKind::progress; }

    double percent() const { return shown; }
    void setPercent(double percent);
    bool setPicture(std::string_view name, From from = From::either); // false when missing: the old one stays
    void setWay(Way way);
    void setReversed(bool on); // counter-clockwise, or from the top

    void draw(Painter& painter) override;
    std::shared_ptr<Node> copy() const override;

private:
    Skin skin;
    double shown = 0;
    Way way = Way::radial;
    bool reversed = false;
};
