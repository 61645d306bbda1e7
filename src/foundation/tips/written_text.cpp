/*
 * Cleans what a user has typed into an edit box in a fixed order: blanks if the rules say so,
 * forbidden words, then character by character signs that the font lacks and the length, so such
 * signs don't count towards the limit. The rest goes back into the box, and the problem found last
 * is returned.
 */
#include "foundation/tips/written_text.h"

#include <string>

#include "core/names.h"
#include "core/text.h"
#include "engine/texts/fonts.h"
#include "foundation/data/global_data.h"
#include "foundation/device/game_config.h"
#include "foundation/tips/tips_layer.h"

namespace {

constexpr double wide = 2, narrow = 1.4; // what a character counts; a Chinese one is wide
constexpr double fontSize = 24;          // any will do to learn whether the font has a character

void tell(std::string_view text)
{
    if (!text.empty())
        tips_layer::createFadeTips(text);
}

bool hasPicture(const std::string& character)
{
    return fonts::textWidth(character, game_config::GAME_FONT, fontSize) > 0;
}

}

Cleaned cleanWriting(EditBox& box, const WritingRules& rules)
{
    const std::string written = rules.keepsBlanks ? box.text() : names::withoutBlanks(box.text());
    // The box stays as it is, and the result is the same as for writing without problems.
    if (written.empty())
        return Cleaned::nothing;
    Cleaned found = Cleaned::nothing;
    const auto report = [&](Cleaned problem, std::string_view words) {
        found = problem;
        tell(words);
    };

    const std::string allowed = global_data::withoutForbiddenWords(written);
    if (allowed != written)
        report(Cleaned::forbiddenWord, rules.forbiddenWord);
    std::string left;
    double width = 0; // the widths are added one by one: that decides which letter is the last
    for (const char32_t code : text::characters(allowed)) {
        const std::string character = text::utf8(code);
        if (!hasPicture(character)) {
            report(Cleaned::strangeSign, rules.strangeSign);
            continue;
        }
        // More than one byte in UTF-8 counts as wide. A limit of 4 gives a width of 8: five plain
        // letters take 7, a sixth would make 8.4.
        width += character.size() > 1 ? wide : narrow;
        if (width <= wide * rules.limit) {
            left += character;
            continue;
        }
        report(Cleaned::tooLong, rules.tooLong);
        // The width is already over the limit, so going on adds nothing to the text and only
        // reports.
        if (!rules.tellsOfEachCharacter)
            break;
    }
    box.setText(left);
    return found;
}
