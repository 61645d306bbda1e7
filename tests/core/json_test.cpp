// Whatever a server or a file sends is either read right or refused with the place of the damage.
#include "core/json.h"

#include <gmock/gmock.h>

#include <clocale>

#include "core/text.h"

TEST(Json, ReadsAndWritesEveryKind)
{
    // Fields keep their order. A null field is dropped, but a null in a list stays, as the later
    // entries would move up otherwise. When a name comes twice the last value wins in the first
    // one's place, and a last null removes the field. Numbers are written with 14 significant
    // digits, so 9007199254740993 becomes 9.007199254741e+15, and 1e-999 is too small and becomes
    // 0.
    struct {
        const char* text;
        const char* written; // what it comes back as; none: the same
    } const rows[] = {
        {R"({"id":7,"list":[1,2.5,-3,"x",true,false],"in":{"b":"1","a":"2"}})", nullptr},
        {" [ 1 , { \"a\" : [ ] , \"b\" : { } } ]\r\n\t", R"([1,{"a":[],"b":[]}])"},
        {R"(["A\u4e2d\ud83d\ude00\/\"\\\b\f\n\r\t\u0001"])", "[\"A中😀/\\\"\\\\\\b\\f\\n\\r\\t\\u0001\"]"},
        {R"({"a":null,"b":[1,null,2],"\u0063":3})", R"({"b":[1,null,2],"c":3})"},
        {R"({"a":1,"b":2,"a":3})", R"({"a":3,"b":2})"},
        {R"({"a":1,"b":2,"a":null})", R"({"b":2})"},
        {"[1e2,1E-2,-0,0.5,100000000000000000000,1e-999,9007199254740993]",
            "[100,0.01,-0,0.5,1e+20,0,9.007199254741e+15]"},
        {"5", nullptr},
        {R"("text")", nullptr},
        {"null", nullptr},
    };
    for (const auto& row : rows) {
        const json::Parsed parsed = json::parse(row.text);
        ASSERT_TRUE(parsed.value) << row.text << ": " << parsed.error;
        EXPECT_EQ(json::write(*parsed.value), row.written ? row.written : row.text);
    }
}

// Two of three rows have the same field names and every third differs, as in {"id":0,"other":"0"}
// and {"id":1,"name of the row":"1"}. A parser that reuses the names of earlier rows must still
// keep each row's values apart.
TEST(Json, RowsWithEqualFieldsDontMixUpTheirValues)
{
    std::string text = "[";
    for (int n = 0; n < 2000; ++n) {
        const std::string number = std::to_string(n);
        text += "{\"id\":" + number + (n % 3 ? ",\"name of the row\":\"" : ",\"other\":\"") + number + "\"},";
    }
    // Turns the comma after the last row into the end of the list.
    text.back() = ']';
    const json::Parsed parsed = json::parse(text);
    ASSERT_TRUE(parsed.value) << parsed.error;
    EXPECT_EQ(json::write(*parsed.value), text);
}

TEST(Json, DamageIsRefusedWithItsPlace)
{
    // Bytes count from 1 in each line, and a text that just stops is damaged one byte past its
    // end: "[1,2" at byte 5. Bad numbers and words are placed at their first byte, an unclosed
    // text at its opening quote, a raw line break at itself and broken UTF-8 at the first byte of
    // the character.
    struct {
        std::string text;
        const char* place;
    } const rows[] = {
        {"", "line 1, byte 1"},
        {" \n", "line 2, byte 1"},
        {"{\"a\":1,\n\"b\" 2}", "line 2, byte 5"},
        {"[1,2", "line 1, byte 5"},
        {"[1,]", "line 1, byte 4"},
        {"{\"a\":1 \"b\":2}", "line 1, byte 8"},
        {"{\"a\":1,}", "line 1, byte 8"},
        {"{\"a", "line 1, byte 2"},
        {"{\"a\"", "line 1, byte 5"},
        {"{\"a\":", "line 1, byte 6"},
        {"[1] [2]", "line 1, byte 5"},
        {"[1}", "line 1, byte 4"},
        {"[truth]", "line 1, byte 2"},
        {"[nulls]", "line 1, byte 2"},
        {"[01]", "line 1, byte 2"},
        {"[1.]", "line 1, byte 2"},
        {"[+1]", "line 1, byte 2"},
        {"[1\"a\"]", "line 1, byte 2"},
        {"[nan]", "line 1, byte 2"},
        {"[1e999]", "line 1, byte 2"},
        {"[\"\\x\"]", "line 1, byte 5"}, // for what is wrong in a text, its end
        {"[\"\\u12\"]", "line 1, byte 7"},
        {"[\"a\\ud83d\"\n]", "line 1, byte 10"},
        {"{\"\\x\":1}", "line 1, byte 5"},
        {"[\"a\nb\"]", "line 1, byte 4"},
        {"[\"\xe4\xb8\xad\xe4\xb8\"]", "line 1, byte 6"},
        {std::string("[1\0]", 4), "line 1, byte 2"},
    };
    for (const auto& row : rows) {
        const json::Parsed parsed = json::parse(row.text);
        EXPECT_FALSE(parsed.value) << row.text;
        // The colon belongs to the comparison, since "byte 1" would also match "byte 10".
        EXPECT_THAT(parsed.error, testing::StartsWith(std::string(row.place) + ": ")) << row.text;
    }
}

TEST(Json, LimitsHold)
{
    // Well formed, so only its depth can be refused. A parser that called itself for each bracket
    // without a limit would run out of stack here.
    const std::string tower = std::string(5'000'000, '[') + std::string(5'000'000, ']');
    EXPECT_THAT(json::parse(tower).error, testing::HasSubstr("too deep"));
    EXPECT_THAT(json::parse("[[1]]", {.depth = 1}).error, testing::HasSubstr("too deep"));
    // Depth counts lists inside each other, not lists in all: there are three here, but no more
    // than two deep.
    EXPECT_TRUE(json::parse("[[1],[2]]", {.depth = 2}).value);
    EXPECT_EQ(json::parse("[1,2]", {.bytes = 4}).error, "line 1, byte 1: the text is too long");
}

TEST(Json, WhatIsWrittenCanAlwaysBeRead)
{
    // A byte that isn't UTF-8 becomes U+FFFD, and infinity becomes null, as JSON has no form for
    // it.
    const Value odd{{"user_id", std::string_view("\0\xff\x01g", 4)}, {"speed", 1.0 / 0.0}, {"", "empty"}};
    EXPECT_EQ(json::write(odd), "{\"user_id\":\"\\u0000\uFFFD\\u0001g\",\"speed\":null,\"\":\"empty\"}");

    const Value itself = Value::record();
    itself.set("itself", itself);
    EXPECT_TRUE(json::parse(json::write(itself), {.depth = 2000}).value);
    // Empties the record so that it no longer holds itself.
    itself.clear();
}

TEST(Json, NumbersHaveOneFormInEveryLocale)
{
    // Copied, because the next setlocale may overwrite the text that this pointer leads to.
    const std::string before = std::setlocale(LC_ALL, nullptr);
    std::setlocale(LC_ALL, "de_DE.UTF-8"); // a comma for decimals, where it is installed
    struct {
        double number;
        const char* text;
    } const rows[] = {{64, "64"}, {0.5, "0.5"}, {1e20, "1e+20"}, {-0.0, "-0"}, {1.0 / 3, "0.33333333333333"},
        {99999999999999, "99999999999999"}, {123456789012345, "1.2345678901234e+14"}, {1e-5, "1e-05"}};
    for (const auto& row : rows)
        EXPECT_EQ(text::number(row.number), row.text);
    EXPECT_EQ(json::parse("1.5").value->number(), 1.5);
    std::setlocale(LC_ALL, before.c_str());
}
