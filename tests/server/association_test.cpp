// Guilds, and who may leave which.
#include "server/support.h"

namespace {

struct AssociationTest : WorldTest { };

}

TEST_F(AssociationTest, MembersLeaveOnlyTheirOwnGuild)
{
    const Value all = ask("association.FindAssociationReq")["asso_brief"], id = all.at(1)["association_id"];
    EXPECT_GT(all.size(), 1u);
    user().info().set("guild_id", id);
    const auto members = [&] {
        const Value found = ask("association.FindAssociationReq", {{"association_id", id}})["asso_brief"];
        EXPECT_EQ(found.size(), 1u);
        return found.at(1)["cur_number"].integer();
    };
    const int before = members();
    const Value request{{"association_id", id}, {"user_id", user().info()["user_id"]}};

    account = "2";
    EXPECT_EQ(refusal("association.QuitAssociationReq", request), int(Refusal::inNoGuild));
    EXPECT_EQ(refusal("association.FindAssociationReq", {{"association_id", 5}}), int(Refusal::noSuchGuild));
    account = "1";
    EXPECT_EQ(members(), before);
    EXPECT_EQ(refusal("association.QuitAssociationReq", request), 0);
    EXPECT_EQ(members(), before - 1);
    EXPECT_EQ(field("guild_id"), 0);
}
