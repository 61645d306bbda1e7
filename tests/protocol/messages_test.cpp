// The vocabulary of client and game server: each message has a description, and each that the server sends a
// branch.
#include <sstream>

#include "core/messages.h"
#include "protocol/support.h"

using testing::UnorderedElementsAreArray;

namespace {

std::vector<std::string> allMessages()
{
    std::istringstream words(files::readExact(PROJECT_DIR "/tests/protocol/messages.txt").value());
    std::vector<std::string> names;
    std::string package;
    for (std::string word; words >> word;) {
        if (word == "#")
            std::getline(words, word);
        else if (word.ends_with(':'))
            package = word.substr(0, word.size() - 1) + '.';
        else if (word.ends_with("Req") || word.ends_with("Res") || word.ends_with("Push")
            || word.ends_with("Notify") || word == "UpdateGameToken")
            names.push_back(package + word);
        else
            names.insert(names.end(), {package + word + "Req", package + word + "Res"});
    }
    return names;
}

}

struct MessagesTest : ServerTest { };

TEST_F(MessagesTest, AllCanBeWrittenAndRead)
{
    const std::vector<std::string> names = allMessages();
    EXPECT_EQ(names.size(), 414u);
    for (const std::string& name : names) {
        const std::optional<std::string> body = messages::encode(name, Value::record());
        ASSERT_TRUE(body) << name;
        EXPECT_TRUE(messages::decode(name, *body)) << name;
    }
}

TEST_F(MessagesTest, WhatTheServerSendsHasABranch)
{
    std::vector<std::string> sent, answered;
    for (const std::string& name : allMessages()) {
        if (!name.ends_with("Req"))
            sent.push_back(name);
    }
    using namespace dispatcher;
    for (const auto family :
        {outcomeBranches, loginBranches, userBranches, matchBranches, shopBranches, eventBranches}) {
        for (const Branch& branch : family())
            answered.emplace_back(branch.message);
    }
    EXPECT_THAT(answered, UnorderedElementsAreArray(sent));
}
