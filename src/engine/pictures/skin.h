// How widgets draw their pictures: stretched over an area, as a nine-slice, or only a part.
#pragma once

#include <memory>
#include <optional>
#include <string_view>

#include "engine/pictures/painter.h"
#include "engine/pictures/picture.h"

// The borders of a nine-slice, in points of its picture: they keep their size when it is stretched. If all
// are 0, each takes a third of the picture. Wherever borders are listed, they stand in this order.
struct Insets {
    double left = 0, bottom = 0, right = 0, top = 0;
    friend bool operator==(const Insets&, const Insets&) = default;
};

class Skin {
public:
    // False when the picture is missing and has no substitute: the old one stays.
    bool load(std::string_view name, From from = From::either);
    void set(const Picture& picture);

    explicit operator bool() const { return shown != nullptr; }
    const Picture* picture() const { return shown.get(); }
    Size size() const; // the picture's own; 0 x 0 without one

    void draw(Painter& painter, const Rect& area, const std::optional<Insets>& insets = {}) const;
    // Only a part of the picture (in its own points, y up), stretched over the area.
    void drawPart(Painter& painter, const Rect& part, const Rect& area) const;
    // Only a sector, in shares of a full turn clockwise from the top.
    void drawSector(Painter& painter, const Rect& area, double from, double to) const;

private:
    std::shared_ptr<const Picture> shown; // copies of a widget share it
};
