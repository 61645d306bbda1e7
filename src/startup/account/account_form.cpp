/*
 * Gives the account forms their pages, input boxes and ways out. turnTo() swaps the page, boxFor()
 * puts a real input box in the place of a field of the layout, and sendByEnter() links the boxes.
 * onEnter() hides the popup behind the form; goBack() shows it again and finish() removes it.
 * Popup and page are held weakly, since the tree of nodes owns them and they may go first.
 */
#include "startup/account/account_form.h"

#include <iterator>
#include <utility>

#include "engine/layouts/layout.h"

namespace {

constexpr double fontSize = 24, largerThanField = 15; // points
constexpr std::size_t shortest = 6, longest = 15;     // bytes of a password

}

AccountForm::AccountForm(std::weak_ptr<Node> opener, std::string_view layout)
    : openedBy(std::move(opener))
{
    // Without a layout the form starts empty, and the derived class has to call turnTo() before it
    // looks for widgets.
    if (!layout.empty())
        turnTo(layout);
}

void AccountForm::onEnter()
{
    BasicLayer::onEnter();
    if (const auto popup = openedBy.lock())
        popup->setVisible(false);
}

Widget& AccountForm::turnTo(std::string_view layout)
{
    const std::shared_ptr<Widget> next = layouts::get(layout);
    next->maybe<Widget>("Button_Manage_Account").setVisible(false); // some packages still have it
    // The old page goes before the new one comes, so that a search by name can't find a widget of
    // the old one.
    if (const auto last = shownPage.lock())
        last->removeSelf();
    add(next);
    mylib::autoScaleWidget4DifferentResolution(*next);
    shownPage = next;
    return *next;
}

EditBox& AccountForm::boxFor(std::string_view name, mylib::EditStyle style)
{
    auto& field = get<Widget>(name);
    field.setVisible(false);
    const auto [width, height] = field.size();
    // Replaces whatever size the caller has set, but only in this copy of the style.
    style.fontSize = fontSize;
    // A field of 200 by 40 gets a box of 215 by 55.
    const auto box
        = mylib::createEditBox({width + largerThanField, height + largerThanField}, field.position(), style);
    box->setName(field.name());
    // The hidden field gives up its name, so a later search by that name finds the box.
    field.setName("");
    field.parent()->add(box);
    return *box;
}

void AccountForm::sendByEnter(std::initializer_list<EditBox*> boxes, Widget& button)
{
    // The last box gets this handler too, until the line after the loop gives it the button's.
    // There must be at least one box, as that line steps back from the end.
    for (EditBox* const box : boxes)
        box->onConfirm([box] { box->goToNext(); });
    (*std::prev(boxes.end()))->onConfirm([&button] {
        // Enter does no more than a finger could: a button out of reach isn't pressed.
        if (button.isInReach())
            button.tap();
    });
}

TextLabel& AccountForm::errorLine(std::string_view name)
{
    auto& line = get<TextLabel>(name);
    line.setColour(mylib::redColor);
    line.setText("");
    return line;
}

bool AccountForm::isRightLength(std::string_view password)
{
    // Bytes count, not characters: two Chinese characters in UTF-8 are 6 bytes and already long
    // enough.
    return password.size() >= shortest && password.size() <= longest;
}

void AccountForm::goBack()
{
    if (const auto popup = openedBy.lock())
        popup->setVisible(true);
    // Comes last, because the form may not outlive its removal.
    removeSelf();
}

void AccountForm::finish()
{
    if (const auto popup = openedBy.lock())
        popup->removeSelf();
    removeSelf();
}
