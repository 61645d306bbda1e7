// What screens are built of and what the finger touches. Layout files (engine/layout.h) make trees of
// these; code can make every one of them too.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "engine/node.h"
#include "engine/texture.h"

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

    // Three settings apart, the third being the program; the first two grey nothing. A disabled widget
    // blocks its subtree; an untouchable one leaves touches to its parent.
    bool enabled() const { return traits.enabled; }
    virtual void setEnabled(bool on);
    bool touchable() const { return traits.touchable; }
    void setTouchable(bool on);

    // A touch-enabled widget swallows what begins in its visible part, with or without handlers. There is one
    // handler of each kind: a new one replaces the old. Setting one makes the widget touchable.
    void onTap(std::function<void()> handler); // lifted inside
    void onTouch(std::function<void(TouchEvent, const Touch&)> handler);
    virtual void tap();      // as if the user had tapped it, whatever its settings
    Vec2 touchStart() const; // of the last touch, on the screen
    void keepTouch(bool on); // no scroll view may take the touch over: for cards that are dragged

    // What the widget says: a button's caption, a digit strip's number. Those that say nothing bear it.
    virtual void setText(std::string_view) { }
    virtual std::string text() const { return {}; }

    // Fixes the size: a new picture no longer changes it.
    void setSize(Size size) override;

    std::shared_ptr<Widget> clone() const; // copy() as what it is
    std::shared_ptr<Node> copy() const override;
    bool copiesWithParent() const override { return true; }

    // The size that the layout was designed for when this is the root of one, else the widget's own.
    Size layoutSize() const;
    void setLayoutSize(Size size);

    void onEnter() override;
    void stopListening() override; // those that screens have added
    bool takesTouches() const override { return enabled(); }

protected:
    // What the widget itself makes of its touch, before the handlers hear of it.
    virtual void touched(TouchEvent, const Touch&) { }
    void copyWidgetTo(Widget& twin) const; // with all that nodes have in common
    // A new picture's size becomes the widget's, unless it was fixed. Buttons, bars and nine-slices take
    // only their first picture's.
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
    bool reachable() const; // shown, enabled and on stage, as all around it

    Traits traits;
    TouchListener* ownListener = nullptr; // while there is one
    std::unique_ptr<Handlers> handlers;   // made when first needed: most widgets of a list have none
};

// One call for labels and every kind of widget; absent ones bear it.
void setText(Node* widget, std::string_view text);
void setText(Node& widget, std::string_view text);

// The node and all below it get the program; texts keep their own.
void setSubtreeProgram(Node& tree, const std::shared_ptr<Program>& shader);
