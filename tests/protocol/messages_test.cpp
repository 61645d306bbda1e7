// The vocabulary of client and game server: each message has a description, and each that the server sends a
// branch.
#include "core/messages.h"
#include "protocol/support.h"
#include "vocabulary.h"

using testing::Contains;
using testing::UnorderedElementsAreArray;

struct MessagesTest : ServerTest { };

TEST_F(MessagesTest, AllCanBeWrittenAndRead)
{
    // The next line makes sure that the list isn't empty or badly filtered; over an empty list the
    // loop would pass without testing anything.
    const std::vector<std::string> names = messagesLike("\\w+");
    ASSERT_THAT(names, Contains("role.RoleInfoReq"));
    for (const std::string& name : names) {
        // The record has no fields, so each message must be writable with nothing filled in, and
        // what was written must be readable again.
        const std::optional<std::string> body = messages::encode(name, Value::record());
        ASSERT_TRUE(body) << name;
        EXPECT_TRUE(messages::decode(name, *body)) << name;
    }
}

TEST_F(MessagesTest, WhatTheServerSendsHasABranch)
{
    std::vector<std::string> answered;
    using namespace dispatcher;
    for (const auto family :
        {outcomeBranches, loginBranches, userBranches, matchBranches, shopBranches, eventBranches}) {
        for (const Branch& branch : family())
            answered.emplace_back(branch.message);
    }
    // The comparison works both ways and counts duplicates: it fails for a message without a
    // branch, for a branch whose message doesn't exist, and for one listed in two families.
    EXPECT_THAT(answered, UnorderedElementsAreArray(messagesLike("\\w+(Res|Push|Notify)|UpdateGameToken")));
}
