// The help: questions by subject, an answer to each, and the way to what the answer speaks of. What it says
// stands in the table `documentation`.
#pragma once

#include <vector>

#include "engine/widgets/scroll_view.h"
#include "foundation/screens/basic_layer.h"
#include "foundation/screens/controls.h"

class HelpLayer : public BasicLayer {
public:
    HelpLayer();

    bool showAnew() override { return true; } // it says the same to everybody

private:
    std::vector<Widget*> showTabs();
    void showSubject(int subject);
    void openPage(int guide);
    void openAnswer(int subject, std::size_t question);

    ScrollView& questions;
    Node* chosenCaption = nullptr; // it stands out of the others
    Tabs tabs;
};
