// Lists of records lose what is used up, and nothing else.
#include "foundation/user/lists.h"

#include <gtest/gtest.h>

TEST(Lists, ARecordIsKnownByItsId)
{
    // These ids begin with zero bytes, so the length is given. Without it each text would end at
    // its first byte and all ids would be equal.
    const std::string first("\0\0\0\0\0\0\0\1", 8), second("\0\0\0\0\0\0\0\2", 8);
    const Value members = Value::list({{{"member_id", first}}, {{"member_id", second}}});
    EXPECT_FALSE(lists::remove(members, "member_id", std::string("\0\0\0\0\0\0\0\3", 8)));
    // Places count from 1 and 0 means not found. Once the first record is removed, the second
    // moves from place 2 to 1.
    EXPECT_EQ(lists::placeOf(members, "member_id", second), 2u);
    EXPECT_TRUE(lists::remove(members, "member_id", first));
    EXPECT_EQ(lists::placeOf(members, "member_id", second), 1u);
    EXPECT_EQ(lists::placeOf(members, "member_id", first), 0u);
}

TEST(Lists, WhatIsUsedUpLeaves)
{
    const Value bag = Value::list({{{"item_template_id", 403001}, {"item_count", 3}},
        {{"item_template_id", 403002}, {"item_count", 1}}});
    // 3 - 2 leaves 1, so the record stays. The next call brings it to 0 and removes it, and after
    // that even adding 5 returns false and creates nothing.
    EXPECT_TRUE(lists::changeCount(bag, "403001", -2));
    EXPECT_EQ(bag.at(1)["item_count"], 1);
    EXPECT_TRUE(lists::changeCount(bag, 403001, -1));
    EXPECT_FALSE(lists::changeCount(bag, 403001, 5));
    EXPECT_EQ(bag, Value::list({{{"item_template_id", 403002}, {"item_count", 1}}}));
    // Setting a count to 0 removes the record just as using it up does.
    lists::setCount(bag, 403002, 0);
    EXPECT_TRUE(bag.empty());
}

TEST(Lists, MergedOnesTellOfEachThingOnce)
{
    const auto item = [](const Value& id, double count) {
        return Value{{"item_template_id", id}, {"item_count", count}};
    };
    const Value won = Value::list({item(403002, 2), item(403001, 1), item(403002, 3)});
    // The two counts of 403002 add up to 2 + 3 = 5 at the place where that id first stood.
    EXPECT_EQ(lists::merged(won), Value::list({item(403002, 5), item(403001, 1)}));
    EXPECT_EQ(won.at(1), item(403002, 2)) << "the reply stays as it was";
}
