// Every request that a client can send: whatever it says, the server answers it or refuses it, and the reply
// fits into its frame even when the user has everything.
#include <cctype>
#include <filesystem>
#include <limits>
#include <map>
#include <regex>

#include "core/files.h"
#include "server/mails.h"
#include "server/support.h"
#include "vocabulary.h"

namespace {

// Asks the server for each message whose name matches \w+Req, first with no fields, then with the
// same senseless number in each integer field, then for a user who owns as much as fits. The
// fields come from the proto files themselves: allMessages reads them with a regular expression,
// and askedWith builds a request from them, going down into nested messages. A refusal counts as a
// good answer; only an exception, or a changed balance in the second test, is a failure.
std::vector<std::string> allRequests()
{
    return messagesLike("\\w+Req");
}

struct Field {
    std::string type, name;
    bool isList;
};
using Messages = std::map<std::string, std::vector<Field>>;

// By their names with the package, as "common.Amount".
Messages allMessages()
{
    // Group 1 is filled by the opening line of a message, groups 2 to 4 by a field: "repeated
    // Amount costs = 2" gives "repeated", "Amount" and "costs".
    const std::regex line(R"(message (\w+) \{|(optional|required|repeated) ([\w.]+) (\w+) =)");
    Messages messages;
    for (const auto& file : std::filesystem::directory_iterator(PROJECT_DIR "/assets/proto")) {
        const std::string package = file.path().stem().string() + ".",
                          text = files::readExact(file.path()).value();
        // Points to the message that was opened last. It is null until then, so a field has to
        // follow an opening line; later insertions don't move what a std::map holds.
        std::vector<Field>* fields = nullptr;
        for (std::sregex_iterator found(text.begin(), text.end(), line), end; found != end; ++found) {
            // Empty on an opening line, which is why its first character is looked at only in the
            // branch for fields. There "int32" and "common.Amount" stay as they are, while
            // "Amount" in common.proto becomes "common.Amount".
            const std::string type = found->str(3);
            if (found->str(1) != "")
                fields = &messages[package + found->str(1)];
            else
                fields->push_back({std::islower(type.front()) ? type : package + type, found->str(4),
                    found->str(2) == "repeated"});
        }
    }
    return messages;
}

struct RequestsTest : WorldTest {
    const Messages messagesByName = allMessages();
    const std::vector<Field>& fieldsOf(const std::string& message) { return messagesByName.at(message); }

    // The first is the connection's business, the other is sent by no screen.
    static bool isServed(const std::string& name)
    {
        return name != "login.LoginReq" && name != "tactics.UpgradeTacticsReq";
    }

    // The server's own faults are no refusals.
    void askEverything()
    {
        for (const std::string& name : allRequests())
            if (isServed(name)) {
                // refusal returns a code, also when the request is refused, so only an exception
                // that gets out of it fails here.
                EXPECT_NO_THROW(refusal(name)) << name;
            }
    }

    // The same nonsense in each field of a request.
    Value askedWith(const std::string& message, const Value& number)
    {
        // Types that are neither known messages nor integers, such as strings, are left out; a
        // request with nothing else stays empty and is skipped by the caller. The recursion ends
        // only as long as no message contains itself.
        const Value fields = Value::record();
        for (const auto& [type, name, isList] : fieldsOf(message)) {
            const Value field = messagesByName.contains(type) ? askedWith(type, number) : number;
            if (messagesByName.contains(type) || type.starts_with("int") || type.starts_with("uint"))
                fields.set(name, isList ? Value::list({field}) : field);
        }
        return fields;
    }

    void learnEverything(const Value& role)
    {
        // 5 parts in 10 tiers make 50 lessons, the longest list that this test gives a player.
        const Value lessons = Value::list();
        for (int part = 1; part <= 5; ++part)
            for (int tier = 1; tier <= 10; ++tier)
                lessons.push({{"apart", part}, {"level", tier}});
        role.set("practice_list", lessons);
    }
};

}

TEST_F(RequestsTest, AreAnsweredWhoeverAsks)
{
    // Without this an empty list of requests would let the loops pass with nothing asked.
    ASSERT_THAT(allRequests(), testing::Contains("role.RoleInfoReq"));
    askEverything();
    account = "a newcomer";
    askEverything();
}

TEST_F(RequestsTest, TakeNothingForNumbersThatMakeNoSense)
{
    const auto balances = [this] {
        std::vector<int> all;
        for (const int id :
            {id::gold, id::diamonds, id::honour, id::prestige, id::cityTokens, id::guildCoins})
            all.push_back(user().count(id));
        return all;
    };
    constexpr int most = std::numeric_limits<int>::max();
    // -most - 1 is the smallest int, reached without overflow. 1000 * 65'536 is 65,536,000, whose
    // lower 16 bits are all zero.
    for (const int number : {-1, -most - 1, -999, 1000 * 65'536, most})
        for (const std::string& name : allRequests()) {
            const Value request = askedWith(name, number);
            // The new places of the bag are always the next ones, whatever the request says.
            if (request.empty() || !isServed(name) || name == "equip.UnlockEquipBagReq")
                continue;
            // Taken anew before each request, so that a failure names the request that caused it
            // and not a later one.
            const std::vector<int> before = balances();
            EXPECT_NO_THROW(refusal(name, request)) << name << ' ' << number;
            EXPECT_EQ(balances(), before) << name << ' ' << json::write(request);
        }
}

TEST_F(RequestsTest, AreAnsweredToWhoeverHasEverything)
{
    user()["equip"].set("max_equip_count", 300);
    for (const char* name : {"player_data", "item", "equip"})
        for (const auto& [id, row] : table(name).fields())
            user().giveWhatFits(Value::list({{{"res_id", id}, {"res_val", 999}}}));
    // Giving a player's id adds fragments and doesn't sign him, so whoever is still missing is
    // signed here.
    for (const auto& [id, row] : table("player_data").fields()) {
        if (!user().owns(Value(id).integer()))
            user().sign(Value(id).integer());
        learnEverything(role(Value(id).integer()));
    }
    // The number makes each of the 2000 mails different, and each has an attachment too, which
    // makes the list of mails a very long reply.
    for (int n = 0; n < 2000; ++n)
        sendMail(user(), 10003, {"一个名字很长的经理", n}, Value::list({{{"item_id", 1}, {"item_num", 5}}}));
    askEverything();
}
