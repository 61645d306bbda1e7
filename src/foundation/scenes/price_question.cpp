#include "foundation/scenes/price_question.h"

#include "engine/stage/stage.h"
#include "foundation/scenes/renewal.h"
#include "foundation/screens/mylib.h"

namespace {

// The scene may be what knows them, and the question keeps it from showing what is told anew. If that leads
// the user elsewhere, there is nothing to ask any more.
Value asTheyAreNow(const price_question::Terms& terms)
{
    const auto scene = stage::runningScene();
    renewal::catchUp();
    return scene == stage::runningScene() ? terms() : Value();
}

void offer(const Value& shown, const price_question::Popup& open, const price_question::Terms& terms,
    const price_question::Action& pay, const price_question::Action& decline)
{
    if (shown)
        open(shown, [=] {
            const Value now = asTheyAreNow(terms);
            now == shown ? pay() : offer(now, open, terms, pay, decline);
        });
    else if (decline)
        decline();
}

}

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
    offer(asTheyAreNow(terms), open, terms, pay, decline);
}

}
