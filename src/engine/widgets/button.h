// Buttons and check boxes.
#pragma once

#include <array>

#include "engine/pictures/skin.h"
#include "engine/widgets/text_label.h"
#include "engine/widgets/widget.h"

// A state without a picture of its own looks like the normal one.
class Button : public Widget {
public:
    enum class State { normal, pressed, disabled };

    Button() = default;
    explicit Button(std::string_view picture, From from = From::either);
    WidgetKind kind() const override { return WidgetKind::button; }

    // False when the picture is missing and has no substitute: the old one stays.
    bool setPicture(std::string_view name, From from = From::either)
    {
        return setPicture(State::normal, name, from);
    }
    bool setPicture(State state, std::string_view name, From from = From::either);
    const Picture* picture(State state = State::normal) const;
    void setInsets(std::optional<Insets> borders); // makes it a nine-slice; none: ends that

    // The first text among the children. Where there is none, one is added in the middle.
    TextLabel& caption();
    void setText(std::string_view text) override { caption().setText(text); }
    std::string text() const override;

    void setHighlighted(bool on); // looks pressed, whatever the finger does
    bool highlighted() const { return dress.highlighted; }

    void setSize(Size size) override; // the caption stays in the middle
    void draw(Painter& painter) override;
    std::shared_ptr<Node> copy() const override;

protected:
    void touched(TouchEvent event, const Touch& touch) override;
    void copyButtonTo(Button& twin) const;
    const std::optional<Insets>& insets() const { return dress.insets; }

private:
    struct Dress {
        std::array<Skin, 3> skins; // by state
        std::optional<Insets> insets;
        bool highlighted = false;
    };
    const Skin& skin(State state) const { return dress.skins[std::size_t(state)]; }
    TextLabel* findCaption() const;

    Dress dress;
    bool held = false;
};

// A box with a mark that a tap sets and clears.
class CheckBox : public Button {
public:
    CheckBox() { setTouchable(true); }
    WidgetKind kind() const override { return WidgetKind::checkBox; }

    bool checked() const { return marked; }
    void setChecked(bool on); // doesn't call the handler
    // Called after the user has tapped the box. A new handler replaces the old.
    void onChange(std::function<void(bool checked)> handler);
    bool setMark(std::string_view name, From from = From::either); // the picture of the mark

    void draw(Painter& painter) override;
    std::shared_ptr<Node> copy() const override;

protected:
    void touched(TouchEvent event, const Touch& touch) override;

private:
    Skin mark;
    bool marked = false;
    std::function<void(bool)> changeHandler;
};
