// Chinese names by character, and patterns from the game's tables that may be wrong.
#include "core/text.h"

#include <gmock/gmock.h>

#include "core/log.h"

using testing::ElementsAre;

TEST(Text, CountsAndCutsByCharacter)
{
    // Five characters in 14 bytes: three of three bytes each, one of a single byte and one of
    // four.
    constexpr std::string_view name = "詹姆斯K😀";
    EXPECT_EQ(text::length(name), 5u);
    // Places count from 1 and include both ends; negative ones count from the end, so -2 is the
    // fourth of five. A range that reaches past either end is cut to the text: -9 to 1 gives the
    // first character, 3 to 99 the last three. A last place before the first gives an empty text.
    struct {
        std::ptrdiff_t first;
        std::ptrdiff_t last;
        const char* part;
    } const rows[] = {{1, 2, "詹姆"}, {2, 2, "姆"}, {4, -1, "K😀"}, {-2, -1, "K😀"}, {-9, 1, "詹"},
        {0, -5, "詹"}, {3, 99, "斯K😀"}, {3, 2, ""}, {6, 7, ""}, {1, 0, ""}};
    for (const auto& row : rows)
        EXPECT_EQ(text::sub(name, row.first, row.last), row.part) << row.first << " to " << row.last;
    EXPECT_EQ(text::characters(name), U"詹姆斯K😀");
}

TEST(Text, DamagedCharactersCountByteByByte)
{
    // Each byte that belongs to no valid character becomes one U+FFFD, so the length grows with
    // the damage. The first literal of the second row is split because "a" would otherwise be read
    // as a further hex digit.
    struct {
        std::string_view bytes;
        std::u32string characters;
        // Number of bytes before the first damage: 3 for the row that begins with 中, and 0 when
        // the first byte is already bad, even if a good one follows.
        std::size_t sound;
    } const rows[] = {
        {"a\xe4\xb8", U"a\xfffd\xfffd", 1}, // cut off
        {"\xe4\xb8"
         "a",
            U"\xfffd\xfffd"
            U"a",
            0},
        {"\xc0\xaf", U"\xfffd\xfffd", 0},           // longer than needed
        {"\xed\xa0\x80", U"\xfffd\xfffd\xfffd", 0}, // half of a UTF-16 pair
        {"中\xf4\x90\x80\x80", U"中\xfffd\xfffd\xfffd\xfffd", 3},
        {std::string_view("a\0b", 3), std::u32string(U"a\0b", 3), 3},
    };
    for (const auto& row : rows) {
        EXPECT_EQ(text::characters(row.bytes), row.characters);
        EXPECT_EQ(text::length(row.bytes), row.characters.size());
        EXPECT_EQ(text::soundBytes(row.bytes), row.sound);
    }
}

TEST(Text, EveryCharacterSurvivesBothWays)
{
    // The limits of the four UTF-8 lengths: up to 0x7f takes one byte, up to 0x7ff two, up to
    // 0xffff three, and the rest four.
    for (const char32_t character : {0x0, 0x7f, 0x80, 0x7ff, 0x800, 0xffff, 0x10000, 0x10ffff})
        EXPECT_EQ(text::characters(text::utf8(character)), std::u32string(1, character));
}

TEST(Text, PartsOfAPassingTextStay)
{
    const std::string row = "long enough to lie on the heap,and so is this part of the text";
    // The arguments are temporaries that are gone after each statement, so the results have to own
    // their bytes. Views into them would dangle by the time of the checks below.
    const auto parts = text::split(row + ",last", ",");
    const auto last = text::sub(row + "!", -5);
    const auto trimmed = text::trim(row + "   ");
    // The comma is at index 30, so the second part starts at 31.
    EXPECT_THAT(parts, ElementsAre(row.substr(0, 30), row.substr(31), "last"));
    EXPECT_EQ(last, "text!");
    EXPECT_EQ(trimmed, row);
}

TEST(Text, SplitsTrimsAndReplaces)
{
    EXPECT_THAT(text::split("1001,,1002,", ","), ElementsAre("1001", "", "1002", ""));
    // Even an empty text gives one part, so a caller can rely on a first one.
    EXPECT_THAT(text::split("", ","), ElementsAre(""));
    EXPECT_THAT(text::split("a--b", "--"), ElementsAre("a", "b"));
    EXPECT_EQ(text::trim(" \r\n a b\t"), "a b");
    EXPECT_EQ(text::trim(" \n"), "");
    EXPECT_EQ(text::replace("a-b-c", "-", "--"), "a--b--c");
    // An empty search text would match at each place, so the text stays as it is.
    EXPECT_EQ(text::replace("abc", "", "x"), "abc");
}

class Patterns : public testing::Test {
protected:
    Patterns()
    {
        logging::setListener([this](std::string_view line) { lines.emplace_back(line); });
    }
    // The listener holds a pointer to this fixture, so it must not outlive it.
    ~Patterns() override { logging::setListener({}); }

    std::vector<std::string> lines;
};

TEST_F(Patterns, AreFilledIn)
{
    // Numbers and texts are converted to what the pattern asks for, and whole numbers lose their
    // fraction: 30.9 gives 30. Widths and precisions count characters, so "%4s" puts two spaces
    // before 中文. 1.005 is stored slightly below its written value and gives 1.00, while the exact
    // ties 0.25 and -1.25 go to the even digit.
    struct {
        const char* pattern;
        std::vector<Value> values;
        const char* text;
    } const rows[] = {
        {"%02d时%02d分 开赛", {9, 30.9}, "09时30分 开赛"},
        {"%s+%d%%", {"速度", "12"}, "速度+12%"},
        {"%05d|%-4d|%4d|%03d", {-42, 7, 7, 1234}, "-0042|7   |   7|1234"},
        {"%.2f %0.1f %06.1f %f", {1.005, 0.25, -1.25, 1}, "1.00 0.2 -001.2 1.000000"},
        {"%4s|%-3s|%.1s", {"中文", "中", "中文"}, "  中文|中  |中"},
        {"%s %d %x", {1.50, -0.5, 255}, "1.5 0 ff"},
        {"%d", {1e20}, "100000000000000000000"},
        {"", {}, ""},
    };
    for (const auto& row : rows)
        EXPECT_EQ(text::format(row.pattern, row.values), row.text);
    EXPECT_THAT(lines, ElementsAre());
}

TEST_F(Patterns, StayReadableWhenTheyDontFit)
{
    // A placeholder that can't be filled stays as written. One whose value has the wrong kind
    // still uses it up, so "%d %s" with "abc" and "x" gives "%d x", but an unknown one such as
    // "%n" leaves the value for the next.
    struct {
        const char* pattern;
        std::vector<Value> values;
        const char* text;
    } const rows[] = {
        {"%d of %d", {1}, "1 of %d"},
        {"%d", {1, 2}, "1"},
        {"%d %s", {"abc", "x"}, "%d x"},
        {"%s", {Value::list()}, "%s"},
        {"%n%s", {"x"}, "%nx"},
        {"100% 命中 %s", {"x"}, "100% 命中 x"},
        {"%999999999d", {1}, "%999999999d"},
        {"%", {}, "%"},
        {"%5", {}, "%5"},
        {"%d", {0.0 / 0.0}, "%d"},
    };
    for (const auto& row : rows) {
        lines.clear();
        EXPECT_EQ(text::format(row.pattern, row.values), row.text);
        // One line for each bad pattern, also when there are too many values and the text itself
        // looks right.
        EXPECT_EQ(lines.size(), 1u) << row.pattern;
    }
}
