// What many screens do with their buttons: tabs of which one is chosen, and buttons that are unavailable
// or the lesser choice.
#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "engine/widgets/widget.h"

class ScrollView;

// Tabs of which one is chosen. It looks pressed, or ticked when the tabs are check boxes.
//
//     Tabs tabs{{&get<Widget>("Tab_Mail"), &get<Widget>("Tab_Gift")}, [this](int tab) { showPage(tab); }};
//
// It stands as a member in the screen whose widgets they are.
class Tabs {
public:
    // Nothing is chosen yet: the screen says choose(1) when it is ready to show a page.
    Tabs(std::vector<Widget*> tabs, std::function<void(int tab)> show); // counted from 1
    Tabs(const Tabs&) = delete;
    Tabs& operator=(const Tabs&) = delete;

    void choose(int tab);                  // also when it is the chosen one: its page is shown anew
    int chosen() const { return current; } // 0 for none

private:
    const std::vector<Widget*> tabs;
    const std::function<void(int tab)> show;
    int current = 0;
};
bool isTab(Widget& widget); // of any Tabs

// Writes it smaller where it would be wider than its place.
void writeInto(Widget& text, std::string_view words, double room);

// What an empty list says in its middle, until its next removeChildren.
void sayWhenEmpty(ScrollView& list, std::string_view words);

// Grey and out of reach, or as usual again; texts keep their colour.
void setAvailable(Widget& widget, bool on);
// Only grey: it can be tapped all the same.
void setGrey(Widget& widget, bool grey = true);

// Blue, as the lesser of two choices is, where it is a copy of the yellow button beside it.
void makeLesserChoice(Widget& widget);
