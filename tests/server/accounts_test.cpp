// The account service: who gets in, and that a token opens one user's things only.
#include "server/accounts.h"

#include "core/codecs.h"
#include "server/support.h"

namespace {

// Every request goes through answer() on the fixture's own world, so accounts, codes and tokens
// made by one call are there for the next. Tests read either the reply's "status" or its "message"
// number, and turn a token back into a user through userOf(), which throws Refusal when the token
// doesn't count.
struct AccountsTest : WorldTest {
    Value call(const char* path, const Value& parameters = {})
    {
        // "KEY" is the key that reports have to be signed with. The test of signed reports appends
        // the same word, so the two must change together.
        return server::accounts::answer(world, path, parameters, "KEY");
    }
    int problem(const char* path, const Value& parameters)
    {
        return call(path, parameters)["message"].integer();
    }
    std::string userOf(const Value& reply)
    {
        // The uid stays "1" whoever the token belongs to. A guest still comes out as his own "sys"
        // user, so it is the token that decides and not the uid sent with it.
        return server::accounts::userOf(
            world, {{"uid", "1"}, {"token", reply["user_token"]}, {"channel", "plon"}});
    }
    static Value named(const std::string& name, const std::string& password)
    {
        return {{"user_account", name}, {"password", password}};
    }
};

}

TEST_F(AccountsTest, AGuestKeepsHisThingsUnderANewName)
{
    const Value guest = call("/auth/registerQuick");
    const std::string user = userOf(guest);
    EXPECT_THAT(user, testing::HasSubstr("sys"));
    // Binding proves the old name and password and brings the new pair in the same request.
    Value binding = named(guest["user_account"].text(), guest["password"].text());
    binding.set("new_user_account", "wang@club.example");
    binding.set("new_password", "secret1");
    EXPECT_EQ(call("/auth/bindEmail", binding)["status"].text(), "success");
    EXPECT_EQ(userOf(call("/auth/login", named("wang@club.example", "secret1"))), user);
    // The old name stops working once it is bound, so an account has one name at a time.
    EXPECT_EQ(problem("/auth/login", named(guest["user_account"].text(), guest["password"].text())), 1001);
}

TEST_F(AccountsTest, StrangersAreRefused)
{
    // The codes tell the cases apart: 1002 for a wrong password, 1003 for a name in use, 1009 for
    // a name that is neither address nor number, 1010 for a password that is too short. Five
    // letters are too few, while the seven of "secret1" pass elsewhere.
    EXPECT_EQ(problem("/auth/login", named("manager@club.example", "guess")), 1002);
    EXPECT_EQ(problem("/auth/register", named("manager@club.example", "secret1")), 1003);
    EXPECT_EQ(problem("/auth/register", named("wang", "secret1")), 1009);
    EXPECT_EQ(problem("/auth/register", named("wang@club.example", "short")), 1010);
    // An empty record stands for a reply without a token.
    EXPECT_THROW(userOf(Value::record()), Refusal);
    EXPECT_EQ(userOf(call("/auth/login", named("manager@club.example", "basketball"))), "1");
}

TEST_F(AccountsTest, WhoeverTakesAFormerNameBeginsAnew)
{
    const std::string user = userOf(call("/auth/register", named("wang@club.example", "secret1")));
    Value binding = named("wang@club.example", "secret1");
    binding.set("new_user_account", "li@club.example");
    binding.set("new_password", "secret2");
    EXPECT_EQ(call("/auth/bindEmail", binding)["status"].text(), "success");
    // The former name is free again, but its new owner must not get the first user's id, which
    // moved on to the new name with the account.
    EXPECT_NE(userOf(call("/auth/register", named("wang@club.example", "secret3"))), user);
    EXPECT_EQ(userOf(call("/auth/login", named("li@club.example", "secret2"))), user);
}

TEST_F(AccountsTest, NamesAreOneShortLine)
{
    // Each name has its @, so it is refused for something else: a line break, the Unicode line
    // separator, a byte that UTF-8 never uses, or a length of 302 bytes.
    const std::vector<std::string> names{
        "a@b\nc", "a@b\xE2\x80\xA8", "a@b\xFF", "a@" + std::string(300, 'b')};
    for (const std::string& name : names)
        EXPECT_EQ(problem("/auth/register", named(name, "secret1")), 1009) << name;
}

TEST_F(AccountsTest, NobodyCanReadPasswords)
{
    call("/auth/register", named("wang@club.example", "secret1"));
    // Searches everything stored about accounts, so a password kept in clear under any field would
    // be found.
    EXPECT_THAT(json::write(world["account"]), testing::Not(testing::HasSubstr("secret1")));
}

TEST_F(AccountsTest, ATokenEndsByNewerOnesOfItsUserOnly)
{
    const Value login = call("/auth/login", named("manager@club.example", "basketball"));
    const auto logInOften = [this](const char* user) {
        for (int n = 0; n < 300; ++n)
            server::accounts::newToken(world, user);
    };
    // 300 tokens for another user leave the login alone, which they wouldn't if tokens were
    // counted for all users together. The same number for user "1" pushes it out.
    logInOften("wang");
    EXPECT_EQ(userOf(login), "1");
    logInOften("1");
    EXPECT_THROW(userOf(login), Refusal);
}

TEST_F(AccountsTest, APhoneNumberHasToBeShown)
{
    const Value phone{{"phone", "13800138000"}};
    EXPECT_EQ(problem("/auth/register", named("13800138000", "secret1")), 1007);
    EXPECT_EQ(call("/mobileauth/getVerification", phone)["status"].text(), "success");
    // A second code isn't sent right after the first.
    EXPECT_EQ(problem("/mobileauth/getVerification", phone), 1019);
    EXPECT_EQ(problem("/mobileauth/verify", {{"phone", "13800138000"}, {"code", "wrong"}}), 1007);
    // The code is taken from the world's own store, as the test has no phone to receive it on.
    const Value code = world["account"]["codes"]["13800138000"]["code"];
    EXPECT_EQ(call("/mobileauth/verify", {{"phone", "13800138000"}, {"code", code}})["user_account"].text(),
        "13800138000");
    // The same registration was refused with 1007 above. It passes now because the number has been
    // verified, and the number itself becomes the user id.
    EXPECT_EQ(userOf(call("/auth/register", named("13800138000", "secret1"))), "13800138000");
}

TEST_F(AccountsTest, ReportsAreSignedAndFresh)
{
    const std::string now = std::to_string(world.clock.now());
    // The signature is the MD5 of the bare values in this order, then the time and the key: "a b",
    // "k&", "t", "p", "q", "velmor". The space and the & show that they are signed as they are,
    // without URL encoding.
    const Value report{{"user_id", "a b"}, {"session_id", "k&"}, {"pay_token", "t"}, {"pf", "p"},
        {"pfkey", "q"}, {"channel", "velmor"}, {"timestamp", now},
        {"sign", codecs::md5("a bk&tpqvelmor" + now + "KEY")}};
    EXPECT_EQ(call("/auth/saveUserInfo", report)["status"].text(), "success");
    world.clock.advance(3600);
    EXPECT_EQ(problem("/auth/saveUserInfo", report), 1013);
    report.set("pf", "x");
    // The report is an hour old and now wrongly signed too. 1012 instead of 1013 shows that the
    // signature is checked before the age.
    EXPECT_EQ(problem("/auth/saveUserInfo", report), 1012);
}
