// Lists and records as screens use them: shared, changed during loops, deeply nested.
#include "core/value.h"

#include <gtest/gtest.h>

#include <cmath>
#include <limits>
#include <stdexcept>

#include "core/json.h"

TEST(Value, IsSmall)
{
    // Guards the size, which grows with any larger member added to the class.
    EXPECT_EQ(sizeof(Value), 16u);
}

TEST(Value, IsShownByFailedTests)
{
    // The empty braces in the list make a Value of no kind, which is written as null.
    const Value shown{{"id", 7}, {"names", Value::list({"7", {}})}};
    EXPECT_EQ(testing::PrintToString(shown), R"({"id":7,"names":["7",null]})");
}

TEST(Value, AbsentAndForeignKindsReadAsEmpty)
{
    // A field set to an empty Value is not stored, so this record has three fields. That is why
    // place 4 is already past the end below, as is 0, since places count from 1.
    const Value record{{"zero", 0}, {"empty", ""}, {"no", false}, {"gone", Value()}};
    // Zero and the empty text count as true; a stored false and an absent field do not.
    EXPECT_TRUE(record["zero"]);
    EXPECT_TRUE(record["empty"]);
    EXPECT_FALSE(record["no"]);
    EXPECT_TRUE(record.has("no"));
    EXPECT_FALSE(record.has("gone"));
    // Reading on through something absent gives absent again, so a chain needs no checks in
    // between.
    EXPECT_EQ(record["gone"]["deeper"].at(3).number(), 0);
    EXPECT_EQ(record["gone"].text("none"), "none");
    EXPECT_EQ(record["empty"].text("none"), "");
    EXPECT_EQ(record.at(0), Value());
    EXPECT_EQ(record.at(4), Value());
    // A number has no items, so the loop must not run at all.
    for (const Value& item : record["zero"])
        ADD_FAILURE() << item.text();
}

TEST(Value, NumbersAndTextsTurnIntoEachOther)
{
    const double nan = std::numeric_limits<double>::quiet_NaN();
    // The -1 and "otherwise" are the fallbacks passed below; they appear where a value doesn't
    // convert. A text has to be a number as a whole, apart from spaces around it, so "12 apples"
    // fails. Integers drop the fraction towards zero, -2.9 to -2, and stop at the limits of int.
    struct {
        Value value;
        double number;
        int integer;
        const char* text;
    } const rows[] = {
        {"42", 42, 42, "42"},
        {" +1.5e3 ", 1500, 1500, " +1.5e3 "},
        {"12 apples", -1, -1, "12 apples"},
        {"inf", -1, -1, "inf"},
        {"", -1, -1, ""},
        {-2.9, -2.9, -2, "-2.9"},
        {1e300, 1e300, std::numeric_limits<int>::max(), "1e+300"},
        {-1e300, -1e300, std::numeric_limits<int>::min(), "-1e+300"},
        {0.1 + 0.2, 0.1 + 0.2, 0, "0.3"},
        {true, -1, -1, "otherwise"},
    };
    for (const auto& row : rows) {
        EXPECT_EQ(row.value.number(-1), row.number) << row.text;
        EXPECT_EQ(row.value.integer(-1), row.integer) << row.text;
        EXPECT_EQ(row.value.text("otherwise"), row.text);
    }
    EXPECT_EQ(Value(nan).integer(), 0);
    EXPECT_FALSE(Value(nan) == Value(nan));
}

TEST(Value, LongAndShortTextsKeepAllBytes)
{
    // 13 to 15 bytes are about what a Value of 16 bytes could hold in itself, and 300 has to lie
    // elsewhere. The zeros and the final 0xff show that no byte ends a text early.
    for (const std::size_t size : {0, 13, 14, 15, 300}) {
        std::string bytes(size, '\0');
        if (size > 0)
            bytes.back() = '\xff';
        const Value value = bytes;
        const Value other = value;
        EXPECT_EQ(other.bytes(), bytes);
        EXPECT_EQ(value, Value(bytes));
        EXPECT_NE(value, Value(bytes + 'x'));
    }
}

TEST(Value, ListsAndRecordsAreShared)
{
    const Value reply{{"player", {{"level", 1}}}};
    const Value player = reply["player"];
    // The const covers the handle and not the record behind it, so the change is seen through each
    // Value that shares the record.
    player.set("level", 2);
    EXPECT_EQ(reply["player"]["level"], 2);
    EXPECT_TRUE(player.is(reply["player"]));

    const Value copy = reply.copy();
    EXPECT_EQ(copy, reply);
    // The copy is deep: the inner record is a new one as well, so level 3 does not reach the
    // original.
    EXPECT_FALSE(copy["player"].is(player));
    copy["player"].set("level", 3);
    EXPECT_EQ(player["level"], 2);
}

TEST(Value, RowsThatCameWithTheSameFieldsChangeAlone)
{
    const Value rows = *json::parse(R"([{"id":1,"name":"a"},{"id":2,"name":"b"},{"id":3,"name":"c"}])").value;
    // The three rows arrive with identical field names. A field added to one or removed from
    // another must not show up in the rest.
    rows.at(1).set("mark", true);
    rows.at(2).set("id", Value());
    EXPECT_EQ(json::write(rows), R"([{"id":1,"name":"a","mark":true},{"name":"b"},{"id":3,"name":"c"}])");
}

TEST(Value, RecordsKeepTheirOrderAndFindEveryFieldWhileTheyGrowAndShrink)
{
    // Two fields for each number, 10000 in all, of which every third numbered one is removed
    // again: 1, 4, 7 and so on, 1667 fields. The 8333 that remain have to close up without
    // changing their order.
    const Value table = Value::record();
    constexpr int rows = 5000;
    const auto longKey = [](int n) { return "a field with a long name " + std::to_string(n); };
    for (int n = 1; n <= rows; ++n) {
        table.set(n, n);
        table.set(longKey(n), -n);
    }
    for (int n = 1; n <= rows; n += 3)
        table.set(n, {});
    std::size_t place = 0;
    for (int n = 1; n <= rows; ++n) {
        const bool removed = n % 3 == 1;
        ASSERT_EQ(table.has(n), !removed) << n;
        ASSERT_EQ(table[longKey(n)], -n);
        if (!removed) {
            // Walks through the expected places: the long key of 1 is at place 1, "2" at 2, the
            // long key of 2 at 3, "3" at 4.
            ASSERT_EQ(table.keyAt(++place), std::to_string(n));
            ASSERT_EQ(table.at(place), n);
        }
        ASSERT_EQ(table.keyAt(++place), longKey(n));
    }
    EXPECT_EQ(table.size(), place);
    // A numeric key is the same as its text, so 3, 3.0 and "3" name one field.
    EXPECT_EQ(table[3.0], 3);
    EXPECT_EQ(table["3"], 3);
}

TEST(Value, EqualRecordsMayDifferInOrder)
{
    // The extra parentheses keep the macro from taking the commas inside the braces as separators
    // of its arguments.
    EXPECT_EQ(
        (Value{{"a", 1}, {"b", Value::list({1, "x"})}}), (Value{{"b", Value::list({1, "x"})}, {"a", 1}}));
    EXPECT_NE((Value{{"a", 1}, {"b", 2}}), (Value{{"a", 1}, {"c", 2}}));
    EXPECT_NE(Value(1), Value("1"));
}

TEST(Value, ItemsMayComeAndGoDuringALoop)
{
    const Value list = Value::list({1, 2, 3, 4, 5});
    std::string seen;
    for (const Value& item : list) {
        seen += item.text() + " ";
        // At item 2 the list goes from 1 2 3 4 5 to 9 1 2 3 4 5, then loses 2 and 1, and ends as 9
        // 3 4 5 6. The loop has to go on with 3: it neither skips an item nor visits the 9 put in
        // before its place, but it does reach the 6 added at the end.
        if (item == 2) {
            list.insertAt(1, 9);
            list.removeAt(3); // itself
            list.removeAt(2); // one before
            list.push(6);
        }
    }
    EXPECT_EQ(seen, "1 2 3 4 5 6 ");
    EXPECT_EQ(list, Value::list({9, 3, 4, 5, 6}));

    const Value record{{"a", 1}, {"b", 2}, {"c", 3}};
    seen.clear();
    for (const auto& [key, value] : record.fields()) {
        // The field is removed while its key and value are still in use, so the loop has to keep
        // both alive.
        record.set(key, {});
        seen += std::string(key) + value.text();
    }
    EXPECT_EQ(seen, "a1b2c3");
    EXPECT_TRUE(record.empty());

    int passes = 0;
    for (const Value& item : list) {
        // The current item must stay readable after this, as the comparison with 9 shows, and no
        // second pass may follow.
        list.clear();
        passes += item == 9;
    }
    EXPECT_EQ(passes, 1);
}

TEST(Value, ListsFillGaps)
{
    const Value list = Value::list();
    // Setting place 3 of an empty list makes null, null, "c". Inserting at 2 then moves the second
    // null to place 3 and "c" to 4.
    list.setAt(3, "c");
    list.insertAt(2, "b");
    EXPECT_EQ(json::write(list), R"([null,"b",null,"c"])");
    // A place past the end is ignored and doesn't raise an error.
    list.removeAt(9);
    EXPECT_EQ(list.size(), 4u);
}

TEST(Value, AnEmptyListTakesFieldsAsItMayHaveBeenARecord)
{
    const Value settings = *json::parse(json::write(Value::record())).value;
    const Value reader = settings;
    // The value turns into a record in place, so the reader that shares it sees the new kind too.
    // From then on it no longer takes items.
    settings.set("music", true);
    EXPECT_TRUE(reader["music"]);
    EXPECT_EQ(reader.kind(), Value::Kind::record);
    EXPECT_THROW(settings.push(1), std::logic_error);
    // An empty Value has nothing behind it that could keep the field, so this is an error and not
    // a silent loss.
    EXPECT_THROW(Value().set("lost", 1), std::logic_error);
}

TEST(Value, DeepNestingIsFreedWithoutDeepStack)
{
    Value nest = Value::list();
    for (int depth = 0; depth < 1'000'000; ++depth) {
        // Lists and records alternate, so the freeing of both kinds is tested.
        const Value outer = depth % 2 ? Value::list({nest}) : Value{{"in", nest}};
        nest = outer;
    }
    // Drops the last hold on a million levels. Freeing them by one nested call per level could
    // exhaust the stack.
    nest = {};
    EXPECT_TRUE(nest.isNone());
}
