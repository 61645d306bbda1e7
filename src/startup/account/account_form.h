// What the forms for accounts have in common: boxes to type into, a line that says what is wrong, and the way
// back to the popup that has opened them. That one is hidden meanwhile.
#pragma once

#include <initializer_list>
#include <memory>
#include <string_view>

#include "engine/widgets/edit_box.h"
#include "foundation/screens/basic_layer.h"
#include "foundation/screens/mylib.h"

class AccountForm : public BasicLayer {
public:
    void onEnter() override;
    bool showAnew() override { return true; } // it knows nothing of his club

protected:
    explicit AccountForm(std::weak_ptr<Node> opener, std::string_view layout = "");

    Widget& turnTo(std::string_view layout); // in the place of the page before
    // Takes the place and the name of a text field in the layout.
    EditBox& boxFor(std::string_view field, mylib::EditStyle style);
    // Enter goes on from box to box, and in the last one it presses the button.
    static void sendByEnter(std::initializer_list<EditBox*> boxes, Widget& button);
    TextLabel& errorLine(std::string_view name);

    static bool isRightLength(std::string_view password); // 6 to 15 bytes

    void goBack(); // to the popup that has opened the form
    void finish(); // neither is needed any more

private:
    const std::weak_ptr<Node> openedBy;
    std::weak_ptr<Widget> shownPage;
};
