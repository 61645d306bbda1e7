/*
 * Sets the look and state of widgets that screens already own. Tabs keeps the number of the chosen
 * tab: a tap or a call of choose stores it, marks every tab anew and then calls for the page. The
 * other functions keep nothing and change just the widget or list they are given.
 */
#include "foundation/screens/controls.h"

#include <algorithm>

#include "engine/pictures/program.h"
#include "engine/widgets/button.h"
#include "engine/widgets/scroll_view.h"
#include "engine/widgets/text_label.h"
#include "foundation/device/shader.h"

namespace {

constexpr Colour quietColour{201, 214, 255};
constexpr std::string_view tabMark = "isTab"; // among a widget's free values

// Widgets that are neither check boxes nor buttons are left as they are.
void mark(Widget& tab, bool chosen)
{
    if (auto* const box = dynamic_cast<CheckBox*>(&tab))
        box->setChecked(chosen);
    else if (auto* const button = dynamic_cast<Button*>(&tab))
        button->setHighlighted(chosen);
}

}

Tabs::Tabs(std::vector<Widget*> all, std::function<void(int tab)> showPage)
    : tabs(std::move(all))
    , show(std::move(showPage))
{
    for (std::size_t n = 0; n < tabs.size(); ++n) {
        tabs[n]->values().set(tabMark, true);
        // The handler holds this, which is why Tabs can't be copied and has to stay at its address
        // while the widgets can be tapped.
        tabs[n]->onTap([this, tab = int(n) + 1] {
            if (tab == current)
                mark(*tabs[std::size_t(tab) - 1], true); // a check box has lost its tick
            else
                choose(tab);
        });
    }
}

void Tabs::choose(int tab)
{
    // Stored before the page is shown, so that show already gets the new number from chosen().
    current = tab;
    for (std::size_t n = 0; n < tabs.size(); ++n)
        mark(*tabs[n], int(n) + 1 == tab);
    show(tab);
}

bool isTab(Widget& widget)
{
    return widget.values()[tabMark].truth();
}

void writeInto(Widget& text, std::string_view words, double room)
{
    text.setScale(1);
    text.setText(words);
    // Words 200 wide in a room of 150 get scale 0.75; narrower ones are never enlarged. The lower
    // limit of 1 keeps an empty text from dividing by zero.
    text.setScale(std::min(1.0, room / std::max(text.size().width, 1.0)));
}

void sayWhenEmpty(ScrollView& list, std::string_view words)
{
    if (list.children().empty())
        inMiddle(list, std::make_shared<TextLabel>(words, TextStyle{.colour = quietColour}));
}

void setAvailable(Widget& widget, bool on)
{
    widget.setTouchable(on);
    setGrey(widget, !on);
}

void setGrey(Widget& widget, bool grey)
{
    // No program means the usual look again.
    setSubtreeProgram(widget, grey ? programs::get(cShader::gray) : nullptr);
}

void makeLesserChoice(Widget& widget)
{
    if (auto* const button = dynamic_cast<Button*>(&widget)) {
        button->setPicture("Button-Blue-Normal.png");
        button->setPicture(Button::State::pressed, "Button-Blue-Press.png");
    }
}
