/*
 * Shows terms and pays only if they are still the same when the user agrees.
 */
#include "foundation/price_question.h"

#include "foundation/mylib.h"

namespace price_question {

void ask(const Terms& text, const Action& pay, const Action& decline)
{
    const auto open = [decline](const Value& question, const Action& yes) {
        mylib::showAlert(question.text(), decline, yes);
    };
    askBy(open, text, pay, decline);
}

void askBy(const Popup& open, const Terms& terms, const Action& pay, const Action& decline)
{
    const Value shown = terms();
    // If 20 has become 30 meanwhile, the question returns with 30. Empty terms open nothing and
    // count as declined.
    if (shown)
        open(shown, [=] { terms() == shown ? pay() : askBy(open, terms, pay, decline); });
    else if (decline)
        decline();
}

}
