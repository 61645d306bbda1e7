// Guilds: who may join, who may do what to whom, and what they bring. Account "1" plays with others, who are
// users like him.
#include "server/guilds.h"

#include "server/support.h"

namespace {

// Guild ids don't fit into 32 bits. A double holds whole numbers of this size exactly, so they may
// be compared with ==.
constexpr double legends = 100200300001, // takes everybody with the level
    earlyBirds = 100200300002;           // decides on applications

// Requests are sent as whoever "account" names, and the helpers act on the guild in "number".
// Tests change both as they go: as() or a plain assignment switches the user, found() or an
// assignment the guild. Most steps therefore depend on the switch before them.
class AssociationTest : public WorldTest {
protected:
    // A user with a level and money enough for anything here.
    double as(const std::string& who)
    {
        // The account stays switched until the next change. The fields below are set anew on each
        // call, so a test that needs another level has to set it after as().
        account = who;
        user().info().set("level", 40);
        user().info().set("user_name", "经理" + who);
        user().info().set("money", 5000);
        return field("user_id");
    }

    // The user is its president.
    void found(int mode = 2)
    {
        // need_confirm 1 turns a joining user into an applicant, 2 lets him in at once. Tests that
        // only need members use the default.
        const Value reply = ask("association.CreateAssociationReq",
            {{"name", "新星"}, {"logo_id", 2}, {"background_id", 3}, {"min_lv", 16}, {"need_confirm", mode}});
        number = reply["association_id"].number();
    }
    // 0 means that the request was accepted, not that the user is a member: with need_confirm 1 he
    // has merely applied. His guild_id tells the two apart.
    int join() { return refusal("association.ApplyToAssociationReq", {{"association_id", number}}); }
    int promote(double who, int role)
    {
        // The wanted position is sent as the operation type, so the server::position values can be
        // passed straight on.
        return refusal("association.SetAssociationPerReq", {{"user_id", who}, {"operation_type", role}});
    }
    int remove(double who)
    {
        return refusal("association.DeletePlayerReq", {{"user_id", Value::list({who})}});
    }
    Value brief()
    {
        // A guild that no longer exists gives an empty list, and at(1) of it is none. The test
        // that dissolves a guild relies on this.
        return ask("association.FindAssociationReq", {{"association_id", number}})["asso_brief"].at(1);
    }
    Value record(double who)
    {
        // Looks in the guild of the current account and not in "number", so the account has to be
        // a member.
        return server::find(ask("association.GetAssociationReq")["association_player"], "member_id", who);
    }
    Value newestMail(const std::string& reader)
    {
        // Reads the reader's mails from the world, so the account needn't be switched. New mails
        // are added at the end.
        const Value mails = world.user(reader).list("mail", "mail_list");
        return mails.at(mails.size())["mail_title"];
    }

    double number = 0;
};

TEST_F(AssociationTest, AGuildIsFoundedForDiamondsUnderANameOfItsOwn)
{
    as("1");
    // A wish that would be granted. Each row below spoils one field of it, so the refusal can only
    // come from that field.
    const Value wish{{"name", "新星"}, {"min_lv", 16}, {"need_confirm", 2}};
    struct {
        const char* field;
        Value value;
        Refusal why;
    } const rows[] = {
        {"name", "", Refusal::nameIsEmpty},
        {"name", "街头传奇", Refusal::guildNameIsTaken},
        {"name", "我是gm", Refusal::guildNameIsForbidden},
        {"min_lv", 17, Refusal::badRequest},
        {"need_confirm", 3, Refusal::badRequest},
    };
    for (const auto& row : rows) {
        // Without the copy, set() would change the wish itself and the faults would pile up from
        // row to row.
        const Value request = wish.copy();
        request.set(row.field, row.value);
        EXPECT_EQ(refusal("association.CreateAssociationReq", request), int(row.why)) << row.value.text();
    }
    const int before = user().count(id::diamonds);
    found();
    EXPECT_EQ(user().count(id::diamonds), before - 500);
    EXPECT_EQ(field("guild_id"), number);
    EXPECT_EQ(brief()["cur_number"], Value(1));
    // The name is taken by now as well, so this also shows that membership is checked before the
    // name.
    EXPECT_EQ(refusal("association.CreateAssociationReq", wish), int(Refusal::inGuildAlready));
}

TEST_F(AssociationTest, OthersJoinOrAreDecidedOn)
{
    as("1");
    found(1);
    const double other = as("2");
    EXPECT_EQ(join(), 0);
    EXPECT_EQ(join(), int(Refusal::appliedAlready));
    EXPECT_EQ(field("guild_id"), 0);
    // The account is still the applicant, who belongs to no guild and so can't decide for one.
    EXPECT_EQ(refusal("association.AgreeJoinAssociationReq", {{"user_id", other}}), int(Refusal::inNoGuild))
        << "not by himself";
    as("1");
    const Value applicants = ask("association.GetApplyListMessageReq")["association_player"];
    EXPECT_EQ(server::find(applicants, "member_id", other)["name"], Value("经理2"));
    EXPECT_EQ(refusal("association.AgreeJoinAssociationReq", {{"user_id", other}}), 0);
    EXPECT_EQ(refusal("association.AgreeJoinAssociationReq", {{"user_id", other}}),
        int(Refusal::applicationIsOutdated));
    EXPECT_EQ(brief()["cur_number"], Value(2));
    const double refused = as("5");
    join();
    as("1");
    // Drops what earlier steps have pushed. ElementsAre then demands exactly one message for the
    // refusal, the news of the mail.
    pushed();
    ask("association.RefuseJoinAssociationReq", {{"user_id", refused}});
    EXPECT_THAT(pushed(), testing::ElementsAre(testing::HasSubstr(R"("new_mail":true)")));
    EXPECT_EQ(newestMail("2"), Value("10010|新星"));
    EXPECT_EQ(newestMail("5"), Value("10011|新星"));

    // Who joins another guild takes his applications back.
    const double third = as("3");
    EXPECT_EQ(join(), 0);
    // "number" is still the first guild, where his application waits. The second guild takes him
    // by his level at once, and the president's late consent finds nothing to agree to.
    EXPECT_EQ(refusal("association.ApplyToAssociationReq", {{"association_id", legends}}), 0);
    EXPECT_EQ(field("guild_id"), legends);
    as("1");
    EXPECT_EQ(refusal("association.AgreeJoinAssociationReq", {{"user_id", third}}),
        int(Refusal::applicationIsOutdated));

    as("4");
    // Has to come after as(), which sets level 40.
    user().info().set("level", 19);
    number = earlyBirds;
    EXPECT_EQ(join(), int(Refusal::guildNeedsUserLevel));
}

TEST_F(AssociationTest, TheComputersPresidentsLetInWhoeverApplies)
{
    as("1");
    number = earlyBirds;
    EXPECT_EQ(join(), 0);
    // Without time passing nothing is decided. After 600 seconds the same call lets the applicant
    // in, and he gets the mail that a human president's consent would bring.
    server::letHappen(world);
    EXPECT_EQ(field("guild_id"), 0) << "not at once";
    world.clock.advance(600);
    server::letHappen(world);
    EXPECT_EQ(field("guild_id"), earlyBirds);
    EXPECT_EQ(newestMail("1"), Value("10010|晨练俱乐部"));
}

TEST_F(AssociationTest, RolesDecideWhoMayDoWhat)
{
    const double president = as("1");
    // The default mode lets the others in as soon as they join, so no consent is needed below.
    found();
    const double officer = as("2");
    join();
    const double member = as("3");
    join();
    const double another = as("4");
    join();
    as("1");
    EXPECT_EQ(promote(officer, server::position::officer), 0);

    struct {
        const char *who, *message;
        Value request;
    } const forbidden[] = {
        {"3", "association.GetApplyListMessageReq", {}},
        {"3", "association.DeletePlayerReq", {{"user_id", Value::list({another})}}},
        {"3", "association.SetAssociationPerReq", {{"user_id", member}, {"operation_type", 3}}},
        {"2", "association.SetAssociationPerReq", {{"user_id", officer}, {"operation_type", 3}}},
        {"2", "association.DeletePlayerReq", {{"user_id", Value::list({president})}}},
        {"2", "association.DeletePlayerReq", {{"user_id", Value::list({officer})}}},
        {"2", "association.SetAssociationReq", {{"manifesto", "我是主席"}}},
        {"2", "association.DeleteAssociationReq", {}},
    };
    for (const auto& [who, message, request] : forbidden) {
        account = who;
        EXPECT_EQ(refusal(message, request), int(Refusal::guildLeadersOnly)) << who << " " << message;
    }

    account = "2";
    // The same officer may remove an ordinary member.
    EXPECT_EQ(remove(member), 0);
    EXPECT_EQ(remove(member), int(Refusal::memberHasLeft));
    account = "3";
    EXPECT_EQ(newestMail("3"), Value("10012|新星"));
    EXPECT_EQ(field("guild_id"), 0);
    EXPECT_EQ(refusal("association.GetAssociationReq"), int(Refusal::inNoGuild));
    // Being removed doesn't bar anybody from coming back the same day. Leaving of one's own will
    // does, as the president finds out at the end of this test.
    EXPECT_EQ(join(), 0) << "he hasn't left by himself";

    account = "1";
    // While others are in the guild its president can neither dissolve it nor leave. He has to
    // hand it over first.
    EXPECT_EQ(refusal("association.DeleteAssociationReq"), int(Refusal::guildHasMembers));
    EXPECT_EQ(refusal("association.QuitAssociationReq"), int(Refusal::leaderMayNotLeave));
    constexpr double computers = 1000200010;
    // Puts a player run by the computer straight into the guild, without an application.
    server::ownGuild(user()).admit(computers);
    EXPECT_EQ(promote(computers, server::position::president), int(Refusal::memberWontPreside))
        << "he would never hand it back";
    EXPECT_EQ(promote(another, server::position::president), 0);
    // Handing over makes the former president an ordinary member, so the guild doesn't end up with
    // two. Only this lets him quit below.
    EXPECT_EQ(record(president)["position"], Value(server::position::member));
    EXPECT_EQ(record(another)["position"], Value(server::position::president));
    EXPECT_EQ(refusal("association.QuitAssociationReq"), 0);
    EXPECT_EQ(join(), int(Refusal::leftGuildToday));
    world.clock.advance(86'400);
    EXPECT_EQ(join(), 0);
}

TEST_F(AssociationTest, OnlyWhatARequestNamesIsChanged)
{
    as("1");
    found();
    EXPECT_EQ(
        refusal("association.SetAssociationReq", {{"association_id", number}, {"manifesto", "冲！"}}), 0);
    // Without an id the request is meant for the user's own guild. The manifesto set before and
    // the logo from the founding must both survive it.
    EXPECT_EQ(refusal("association.SetAssociationReq", {{"name", "老星"}, {"min_lv", 20}}), 0);
    const Value now = brief();
    EXPECT_EQ(now["name"], Value("老星"));
    EXPECT_EQ(now["manifesto"], Value("冲！"));
    EXPECT_EQ(now["need_lv"], Value(20));
    EXPECT_EQ(now["logo_id"], Value(2));
    EXPECT_EQ(refusal("association.SetAssociationReq", {{"association_id", legends}, {"name", "别人的"}}),
        int(Refusal::inNoGuild));

    // Allowed here because the founder is the only member.
    EXPECT_EQ(refusal("association.DeleteAssociationReq", {{"association_id", number}}), 0);
    EXPECT_EQ(field("guild_id"), 0);
    EXPECT_TRUE(brief().isNone());
    EXPECT_EQ(join(), int(Refusal::noSuchGuild));
}

TEST_F(AssociationTest, MembersReadWhatOthersWriteAndDo)
{
    as("1");
    found();
    as("2");
    join();
    EXPECT_EQ(refusal("association.LeaveMessageReq", {{"content", "大家好"}}), 0);
    as("1");
    const Value message = ask("association.GetLeaveMessageListReq")["message"].at(1);
    EXPECT_EQ(message["leave_message"], Value("大家好"));
    EXPECT_EQ(message["name"], Value("经理2"));
    const Value log = ask("association.GetAssociationLogReq")["association_log"];
    EXPECT_EQ(log.at(1)["log_type"], Value("GUILD_LOG_CREATE"));
    // The log has its oldest entry first.
    EXPECT_EQ(log.at(2)["log_type"], Value("GUILD_LOG_JOIN"));
    EXPECT_EQ(log.at(2)["name"], Value("经理2"));
}

// A reply has room for 64 KB. ask() sees to it that it fits.
TEST_F(AssociationTest, NothingGrowsUntilItCannotBeRead)
{
    as("1");
    found();
    const std::string longest(210, 'x');
    // 210 bytes are the most a message may have, and one more is refused.
    EXPECT_EQ(refusal("association.LeaveMessageReq", {{"content", longest + "x"}}), int(Refusal::badRequest));
    for (int n = 0; n < 300; ++n)
        ask("association.LeaveMessageReq", {{"content", longest}});
    ask("association.LeaveMessageReq", {{"content", "最后"}});
    const Value board = ask("association.GetLeaveMessageListReq")["message"];
    // 301 messages were left and the oldest 101 are gone. 200 of the longest make 42,000 bytes of
    // text, which leaves room for names and times in 64 KB. All 301 would nearly fill it with text
    // alone.
    EXPECT_EQ(board.size(), 200u);
    EXPECT_EQ(board.at(200)["leave_message"], Value("最后"));
    // The guilds are put into the world directly, with long texts, so that only the limit of 200
    // keeps the search's reply small enough.
    for (int n = 0; n < 500; ++n)
        server::guilds(world).push({{"association_id", 200'000'000'000.0 + n}, {"name", "七个字的联盟名"},
            {"manifesto", longest.substr(0, 75)}, {"lv", 1}, {"exp", 4999}});
    EXPECT_EQ(ask("association.FindAssociationReq")["asso_brief"].size(), 200u);
}

TEST_F(AssociationTest, TheComputersMembersGiveDuringTheDay)
{
    as("1");
    found();
    const server::Guild guild = server::guildOf(world, number);
    // Four members, with the ids from 1000200010 to 1000200013.
    for (double other = 1000200010; other < 1000200014; ++other)
        guild.admit(other);
    const auto given = [&] { return ask("association.GetSponsorTimesReq")["brief"]["one_day_exp"].number(); };
    constexpr double leader = 1000200010;
    world.clock.hold({2015, 6, 11, 7});
    EXPECT_EQ(given(), 0);
    world.clock.hold({2015, 6, 12, 7});
    EXPECT_EQ(given(), 0);
    // The morning of the 12th shows nothing for today yet, but the gift of the 11th has been
    // entered afterwards.
    EXPECT_EQ(record(leader)["active_contibute"], Value(100)) << "yesterday, though the user only came early";
    world.clock.hold({2015, 6, 12, 21});
    // Four members give 100 each by the evening. Asking again must not add to it.
    EXPECT_EQ(given(), 400);
    EXPECT_EQ(given(), 400) << "once a day";
    ask("association.SponsorAssociationReq", {{"sponsor_id", 2}});
    EXPECT_EQ(refusal("association.GetSponsorBoxReq", {{"box_id", 1}}), 0);

    guild.member(leader).set("position", server::position::officer);
    world.clock.hold({2015, 6, 13, 21});
    // The officer gives 450 and the three others 100 each, 750 together.
    EXPECT_EQ(given(), 750) << "leaders give more";
    EXPECT_EQ(record(leader)["middle_sponsor_times"], Value(2));
    EXPECT_EQ(record(leader)["advanced_sponsor_times"], Value(1));
    // The officer gave 100 on the 11th, 100 on the 12th and 450 on the 13th. The first two count
    // as middle sponsorships, the last as an advanced one.
    EXPECT_EQ(record(leader)["active_contibute"], Value(650));

    world.clock.advance(30 * 86'400); // nobody has looked meanwhile
    // Only the last seven days are made up for, 7 times 450. The 23 days before them add nothing
    // to the total either, which grows from 650 to 3800.
    EXPECT_EQ(record(leader)["active_contibute"], Value(7 * 450));
    EXPECT_EQ(record(leader)["total_sponsor_exp"], Value(650 + 7 * 450));
    EXPECT_EQ(given(), 750);
}

TEST_F(AssociationTest, SponsorshipsRaiseTheGuildAndOpenBoxesForAll)
{
    as("1");
    user().info().set("vip_level", 3);
    found();
    // Writes into the guild itself. A sponsorship of 450 makes 5050, the level takes 5000 of it,
    // and 50 remain at level 2.
    server::guildOf(world, number).brief.set("exp", 4600);
    const Value reply = ask("association.SponsorAssociationReq", {{"sponsor_id", 3}});
    EXPECT_EQ(reply["sponsor_times"], Value(1));
    EXPECT_EQ(reply["brief"]["lv"], Value(2));
    EXPECT_EQ(reply["brief"]["exp"], Value(50));
    EXPECT_EQ(reply["brief"]["max_number"], Value(25));
    EXPECT_EQ(reply["brief"]["one_day_exp"], Value(450));
    // Another kind of sponsorship doesn't help: there is one a day, whichever it is.
    EXPECT_EQ(
        refusal("association.SponsorAssociationReq", {{"sponsor_id", 1}}), int(Refusal::sponsoredToday));
    EXPECT_EQ(refusal("association.GetSponsorBoxReq", {{"box_id", 2}}), int(Refusal::notEnoughSponsorship));

    as("2");
    join();
    EXPECT_EQ(
        refusal("association.SponsorAssociationReq", {{"sponsor_id", 3}}), int(Refusal::vipLevelTooLow));
    EXPECT_EQ(refusal("association.SponsorAssociationReq", {{"sponsor_id", 2}}), 0);
    const Value box = ask("association.GetSponsorBoxReq", {{"box_id", 1}});
    EXPECT_EQ(box["is_get"], Value(1));
    EXPECT_EQ(box["data_list"].size(), 2u);
    EXPECT_EQ(refusal("association.GetSponsorBoxReq", {{"box_id", 1}}), int(Refusal::rewardIsTaken));
    as("1");
    // The box was opened by what the guild gave together, but whether it has been taken is noted
    // for each user.
    EXPECT_EQ(refusal("association.GetSponsorBoxReq", {{"box_id", 1}}), 0) << "everybody has his own";

    world.clock.advance(86'400);
    const Value tomorrow = ask("association.GetSponsorTimesReq");
    // The day's count, log and sum begin again, while the member's active contribution still
    // includes yesterday's 450.
    EXPECT_EQ(tomorrow["sponsor_times"], Value(0));
    EXPECT_TRUE(tomorrow["sponsor_log"].empty());
    EXPECT_EQ(tomorrow["brief"]["one_day_exp"], Value(0));
    EXPECT_EQ(record(field("user_id"))["active_contibute"], Value(450));
    world.clock.advance(7 * 86'400);
    // Eight days after the sponsorship it has dropped out of the active contribution. The total
    // keeps it.
    EXPECT_EQ(record(field("user_id"))["active_contibute"], Value(0));
    EXPECT_EQ(record(field("user_id"))["total_sponsor_exp"], Value(450));
}

}
