// What becomes of texts that users write for others.
#include "foundation/tips/written_text.h"

#include <string>

#include "foundation/data/global_data.h"
#include "foundation/support.h"

namespace {

// Counts its own copy of count down to zero, so zero or a negative count gives an empty text.
std::string times(int count, const std::string& what)
{
    std::string text;
    while (count-- > 0)
        text += what;
    return text;
}

TEST_F(GameTest, WritingIsCleanedOfWhatCannotStand)
{
    global_data::load();
    const WritingRules name{
        .limit = 7, .forbiddenWord = "", .tooLong = "", .strangeSign = "", .keepsBlanks = false};
    const WritingRules message{
        .limit = 70, .forbiddenWord = "", .tooLong = "", .strangeSign = "", .tellsOfEachCharacter = true};
    struct {
        // Refers to one of the two rule sets above, which must outlive the rows.
        const WritingRules& rules;
        std::string written, left;
        Cleaned found;
    } const rows[] = {
        {name, "一二三四五六七", "一二三四五六七", Cleaned::nothing},
        {name, "一二三四五六七八", "一二三四五六七", Cleaned::tooLong},
        {name, times(10, "a"), times(9, "a"), Cleaned::tooLong},
        {name, "A b C", "AbC", Cleaned::nothing},
        {name, "   ", "   ", Cleaned::nothing},
        {name, "\u3000\u00a0", "\u3000\u00a0", Cleaned::nothing},
        {name, "甲\u3000\t乙\u200b", "甲乙", Cleaned::nothing},
        {name, "TopgMs", "tops", Cleaned::forbiddenWord},
        {name, "星\u0001球", "星球", Cleaned::strangeSign},
        {message, "a b", "a b", Cleaned::nothing},
        {message, times(99, "a"), times(99, "a"), Cleaned::nothing},
        {message, times(100, "a"), times(99, "a"), Cleaned::tooLong},
        {message, times(71, "球") + "\u0001", times(70, "球"), Cleaned::strangeSign},
    };
    EditBox box;
    // Length isn't one unit per letter: under the limit of 7, seven Chinese characters stay whole,
    // and so do nine of ten "a". "TopgMs" loses "gM" and comes back in lower case, while "A b C"
    // keeps its capitals. In the last row the strange sign is reported, although the text is cut
    // from 71 to 70 as well.
    for (const auto& row : rows) {
        box.setText(row.written);
        // The call both returns what it found and rewrites the box, so the text is compared after
        // it.
        EXPECT_EQ(int(cleanWriting(box, row.rules)), int(row.found)) << row.written;
        EXPECT_EQ(box.text(), row.left);
    }
}

}
