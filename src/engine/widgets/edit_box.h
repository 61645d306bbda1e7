// One line that the user types into, Chinese too. Drawn and covered like any node.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/pictures/skin.h"
#include "engine/stage/stage.h"
#include "engine/texts/label.h"
#include "engine/widgets/widget.h"

enum class InputMode { any, email, phone, number }; // which keyboard a phone shows; every text can be typed

class EditBox : public Widget, private TextTarget {
public:
    EditBox()
        : EditBox(Size{200, 40})
    {
    }
    explicit EditBox(Size size, std::string_view background = "");
    WidgetKind kind() const override { return WidgetKind::editBox; }

    void setText(std::string_view text) override; // doesn't call the handlers
    std::string text() const override { return content; }
    void setStyle(const TextStyle& style); // font, size, colour and outline; the text stands in the middle
    const TextStyle& style() const { return look; }
    void setPlaceholder(std::string_view text);
    void setPlaceholderColour(Colour colour);
    void setMaxLength(int characters); // 0: no limit
    void setPassword(bool on);
    void setMode(InputMode mode) { inputMode = mode; }
    InputMode mode() const { return inputMode; }
    bool setBackground(std::string_view picture, From from = From::either);
    void setInsets(std::optional<Insets> borders);

    void onChange(std::function<void(const std::string&)> handler); // every change by the user
    void onReturn(std::function<void(const std::string&)> handler); // Enter, or the focus went elsewhere
    void onConfirm(std::function<void()> handler);                  // Enter alone, after the input has ended
    void beginInput();
    void endInput();
    void goToNext(bool back = false); // as the Tab key does
    bool typing() const { return stage::hasTextFocus(*this); }

    void draw(Painter& painter) override;
    std::shared_ptr<Node> copy() const override;
    void onExit() override;

protected:
    void touched(TouchEvent event, const Touch& touch) override;

private:
    void typed(std::string_view text) override;
    void pasted(std::string_view text) override;
    void composing(std::string_view text) override;
    void keyPressed(int key, bool shift) override;
    void focusLost() override;
    Rect textArea() const override;
    bool secret() const override { return password; }

    void erase(std::size_t first, std::size_t last); // characters
    void moveCaret(std::size_t to);
    void confirm();
    void edited();
    void show(); // lays out what is to be seen
    void drawCaret(Painter& painter) const;
    std::string masked(std::string_view text) const;
    std::string beforeCaret() const; // what is shown of it
    double widthOf(std::string_view text) const;
    std::size_t characterAt(double x) const;

    std::string content, unfinished, placeholder;
    std::size_t caret = 0; // characters before it
    int longest = 0;
    bool password = false, caretShown = false;
    InputMode inputMode = InputMode::any;
    TextStyle look;
    Colour placeholderColour{118, 134, 182};
    Skin background;
    std::optional<Insets> borders;
    std::function<void(const std::string&)> changeHandler, returnHandler;
    std::function<void()> confirmHandler;
    Label shown;
    double scrolled = 0; // how far the text has moved to the left, so that the caret stays in view
    TimerHandle blinking;
};
