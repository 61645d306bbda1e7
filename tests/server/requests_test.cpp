// Every request that a client can send: whatever it says, the server answers it or refuses it, and the reply
// fits into its frame even when the user has everything.
#include <filesystem>
#include <regex>

#include "core/files.h"
#include "server/mails.h"
#include "server/support.h"

namespace {

std::vector<std::string> allRequests()
{
    const std::regex request("message (\\w+Req)\\b");
    std::vector<std::string> names;
    for (const auto& file : std::filesystem::directory_iterator(PROJECT_DIR "/assets/proto")) {
        const std::string text = files::readExact(file.path()).value();
        for (std::sregex_iterator found(text.begin(), text.end(), request), end; found != end; ++found)
            names.push_back(file.path().stem().string() + "." + found->str(1));
    }
    return names;
}

struct RequestsTest : WorldTest {
    // The server's own faults are no refusals.
    void askEverything()
    {
        for (const std::string& name : allRequests()) {
            // The first is the connection's business, the other is sent by no screen.
            if (name == "login.LoginReq" || name == "tactics.UpgradeTacticsReq")
                continue;
            EXPECT_NO_THROW(refusal(name)) << name;
        }
    }

    void learnEverything(const Value& role)
    {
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
    EXPECT_EQ(allRequests().size(), 207u);
    askEverything();
    account = "a newcomer";
    askEverything();
}

TEST_F(RequestsTest, AreAnsweredToWhoeverHasEverything)
{
    user()["equip"].set("max_equip_count", 300);
    for (const char* name : {"player_data", "item", "equip"})
        for (const auto& [id, row] : table(name).fields())
            user().giveWhatFits(Value::list({{{"res_id", id}, {"res_val", 999}}}));
    for (const auto& [id, row] : table("player_data").fields()) {
        if (!user().owns(Value(id).integer()))
            user().sign(Value(id).integer());
        learnEverything(role(Value(id).integer()));
    }
    for (int n = 0; n < 2000; ++n)
        sendMail(user(), 10003, {"一个名字很长的经理", n}, Value::list({{{"item_id", 1}, {"item_num", 5}}}));
    askEverything();
}
