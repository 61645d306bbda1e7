// The texts of layouts: a label that is a widget, so that it can be touched.
#pragma once

#include "engine/texts/label.h"
#include "engine/widgets/widget.h"

class TextLabel : public Widget {
public:
    explicit TextLabel(std::string_view text = "", const TextStyle& style = {}, Size box = {});
    explicit TextLabel(std::shared_ptr<Label> shared); // for copies
    WidgetKind kind() const override { return WidgetKind::text; }

    void setText(std::string_view text) override;
    std::string text() const override { return label->text(); }
    const TextStyle& style() const { return label->style(); }
    void setStyle(const TextStyle& style);
    void setFontSize(double size);
    void setColour(Colour colour); // of the text; the tint multiplies it
    void setBox(Size box);         // as for labels: {0, 0} is as large as the text
    Size box() const { return label->box(); }
    double naturalWidth() const { return label->naturalWidth(); } // of the text unwrapped, also in a box

    void setSize(Size size) override { setBox(size); }
    void draw(Painter& painter) override { label->drawWith(mesh, painter); }
    std::shared_ptr<Node> copy() const override;

protected:
    std::shared_ptr<Label> label; // copies share it until one of them changes

private:
    void change(const std::function<void(Label&)>& how);

    TextMesh mesh; // not the label's: copies may be shown in different sizes
};

// Shows where and how a text is to be typed; screens put an edit box in its place.
class TextField : public TextLabel {
public:
    using TextLabel::TextLabel;
    WidgetKind kind() const override { return WidgetKind::textField; }
    std::shared_ptr<Node> copy() const override;
};
