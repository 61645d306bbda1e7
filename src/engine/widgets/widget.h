// What screens are built of and what the finger touches. Layout files (engine/layouts/layout.h) make trees of
// these; code can make every one of them too.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/pictures/picture.h"
#include "engine/stage/node.h"

enum class WidgetKind {
    widget,
    button,
    checkBox,
    panel,
    image,
    text,
    digits,
    textField,
    loadingBar,
    progress,
    slider,
    scrollView,
    pageView,
    editBox,
    richText
};

// `ended`: lifted inside the widget. `cancelled`: lifted outside, or taken away.
enum class TouchEvent { began, moved, ended, cancelled };

class Widget : public Node {
public:
    Widget();
    ~Widget() override;
    virtual WidgetKind kind() const { return WidgetKind::widget; }

    // Neither a disabled widget nor anything in it takes touches. An untouchable one leaves them to its
    // parent, and what lies in it still takes them. Neither looks grey by itself; setProgram can do that.
    bool enabled() const { return traits.enabled; }
    virtual void setEnabled(bool on);
    bool touchable() const { return traits.touchable; }
    void setTouchable(bool on);

    // A touchable widget takes every touch that begins in its visible part, with or without a handler, and
    // nothing below it hears of that. Setting a handler makes it touchable and replaces the one before.
    void onTap(std::function<void()> handler); // the finger was lifted inside
    void onTouch(std::function<void(TouchEvent, const Touch&)> handler);
    virtual void tap();      // runs the handlers as if the user had tapped, even when it is disabled
    bool isInReach() const;  // a finger on its middle would press it, and nothing above it
    Vec2 touchStart() const; // where the last touch began, on the screen
    void keepTouch(bool on); // for cards that are dragged: no scroll view around it takes the touch away

    // A button's caption, a text, a number in digits. Widgets without a text ignore it.
    virtual void setText(std::string_view) { }
    virtual std::string text() const { return {}; }

    // From then on a new picture no longer changes the size.
    void setSize(Size size) override;

    std::shared_ptr<Widget> clone() const; // the same as copy(), but known to be a widget
    std::shared_ptr<Node> copy() const override;
    bool copiesWithParent() const override { return true; }

    // For a layout's root, the size of the screen that it was designed for; else the widget's own.
    Size layoutSize() const;
    void setLayoutSize(Size size);

    void onEnter() override;
    void stopListening() override; // ends what screens have added; the widget itself goes on taking touches
    bool takesTouches() const override { return enabled(); }

protected:
    // For what the widget itself does when it is touched; the handlers run afterwards.
    virtual void touched(TouchEvent, const Touch&) { }
    virtual bool rolled(Vec2 /*way*/) { return false; } // by the wheel; see TouchListener
    void copyWidgetTo(Widget& twin) const; // all that widgets have in common; includes Node::copyTo
    // Makes the widget as large as its new picture, unless setSize was called. With `onlyFirst` a later
    // picture changes nothing: buttons, bars and nine-slices keep the size of their first one.
    void takePictureSize(Size size, bool onlyFirst = false);

private:
    struct Traits {
        bool enabled = true;
        bool touchable = false;
        bool keepsTouch = false;
        bool sizeFixed = false;
        std::optional<Size> layoutSize;
    };
    struct Handlers;

    Handlers& ownHandlers();
    void listenToTouches();
    void report(TouchEvent event, const Touch& touch);
    Vec2 middle() const;    // on the screen
    bool reachable() const; // shown, enabled and on stage, as all around it

    Traits traits;
    TouchListener* ownListener = nullptr; // while there is one
    std::unique_ptr<Handlers> handlers;   // made when first needed: most widgets of a list have none
};

// Works on labels and on every kind of widget; does nothing when there is none.
void setText(Node* widget, std::string_view text);
void setText(Node& widget, std::string_view text);

// Draws the node and all below it with the program, except texts.
void setSubtreeProgram(Node& tree, const std::shared_ptr<Program>& shader);
