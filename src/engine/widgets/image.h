// A picture in a layout.
#pragma once

#include "engine/pictures/skin.h"
#include "engine/widgets/widget.h"

// As large as its picture, until a layout or setSize gives it another size. A nine-slice takes only the size
// of its first picture.
class Image : public Widget {
public:
    Image() = default;
    explicit Image(std::string_view picture, From from = From::either);
    WidgetKind kind() const override { return WidgetKind::image; }

    // False when the picture is missing and has no substitute: the old one stays.
    bool setPicture(std::string_view name, From from = From::either);
    void setPicture(const Picture& picture);
    const Picture* picture() const { return skin.picture(); }
    void setInsets(std::optional<Insets> borders); // makes it a nine-slice; none: ends that
    const std::optional<Insets>& insets() const { return borders; }

    void draw(Painter& painter) override;
    std::shared_ptr<Node> copy() const override;

private:
    Skin skin;
    std::optional<Insets> borders;
};
