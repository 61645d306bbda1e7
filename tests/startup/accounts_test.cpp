// Accounts on this device: what is remembered of them, and how a user gets one.
#include <algorithm>

#include <SDL_keycode.h>

#include "core/credentials.h"
#include "core/store.h"
#include "startup/account/register_layer.h"
#include "startup/account/sdk_login.h"
#include "startup/login_support.h"

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

// Tests how accounts are created, kept and chosen on a device, first through LoginManager alone,
// then through the chooser, the forms and the registration by phone. The list of accounts is in
// store.json and the passwords in credentials.bin. Tests damage these files, put back older
// contents or make writes fail, and files::forget() makes the client read them again as a new run
// would. The forms are typed into and tapped, and the outcome is read from the hints and from
// LoginManager. Answers about phones arrive later, so those tests wait with happens().
constexpr const char* manager = "manager@club.example"; // whom the account service knows

struct AccountsOfDeviceTest : LoginTest {
    static std::vector<std::string> known() // the newest first
    {
        std::vector<std::string> names;
        for (const LoginManager::SavedAccount& account : LoginManager::getAllUser())
            names.push_back(account.userName);
        return names;
    }

    // Joins the contents of all files below the writable folder, so that a search for a secret
    // doesn't depend on which file it might be in. A file that cannot be read counts as empty.
    static std::string everyFile()
    {
        std::string all;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(files::writableFolder()))
            if (entry.is_regular_file())
                all += files::readExact(entry.path()).value_or("");
        return all;
    }
};

}

TEST_F(AccountsOfDeviceTest, PlacesOfForgottenAccountsStayEmpty)
{
    for (const char* name : {"a@b.example", "c@d.example", "e@f.example"})
        ASSERT_EQ(LoginManager::register_(name, "secret1"), LoginManager::success);
    // The three accounts have the tags 1, 2 and 3. Removing 2 leaves a gap, and the next account
    // gets 4, so a tag never comes to mean somebody else.
    LoginManager::removeUserBasicInfoByTag(2);
    EXPECT_THAT(known(), ElementsAre("e@f.example", "a@b.example"));
    LoginManager::register_("g@h.example", "secret1");
    EXPECT_THAT(known(), ElementsAre("g@h.example", "e@f.example", "a@b.example"));
    EXPECT_EQ(LoginManager::getAllUser().front().tag, 4);
}

TEST_F(AccountsOfDeviceTest, PasswordsAndTokensAreNotWrittenPlainly)
{
    ASSERT_TRUE(store::set("channel_login_password", "from an old version"));
    EXPECT_EQ(LoginManager::getPassword(), "from an old version");
    // The first reading moves an old plain password to its new place and deletes the entry in the
    // store; the second reading shows that it has arrived there.
    EXPECT_FALSE(store::get("channel_login_password"));
    EXPECT_EQ(LoginManager::getPassword(), "from an old version");

    ASSERT_TRUE(store::set("channel_login_token", "old token"));
    // With the write failing, the move must not delete the old entry, or the token would be lost.
    // It is still returned to the caller.
    files::failNext(files::Operation::write);
    EXPECT_EQ(LoginManager::getToken(), "old token");
    EXPECT_EQ(store::get("channel_login_token").text(), "old token") << "it had no other place yet";

    ASSERT_EQ(LoginManager::login(manager, "basketball"), LoginManager::success);
    const std::string written = everyFile();
    // The name has to be found, which proves that the search sees the saved data at all; otherwise
    // the three checks below would pass on nothing.
    EXPECT_THAT(written, HasSubstr(manager));
    EXPECT_THAT(written, Not(HasSubstr("basketball")));
    EXPECT_THAT(written, Not(HasSubstr("old token")));
    EXPECT_THAT(written, Not(HasSubstr(LoginManager::getToken())));
}

// The password that the device has kept would be the earlier one's.
TEST_F(AccountsOfDeviceTest, AServerThatStartsAnewGivesNoGuestAnEarlierName)
{
    // Copied before the first guest exists. Putting it back makes the server forget him, while the
    // device still remembers him.
    const Value atStart = (*server.world())["account"]["accounts"].copy();
    LoginManager::loginQuick();
    (*server.world())["account"].set("accounts", atStart);
    LoginManager::loginQuick();
    // Had the second guest been given the first one's name, the list would hold one entry.
    EXPECT_EQ(known().size(), 2u);
}

TEST_F(AccountsOfDeviceTest, AnAddressOfOnesOwnIsNoGuests)
{
    EXPECT_TRUE(LoginManager::isGuestName("sys123456"));
    // It begins with "sys" like the guest's name, so the beginning alone must not decide.
    EXPECT_FALSE(LoginManager::isGuestName("system@club.example"));
}

TEST_F(AccountsOfDeviceTest, LoginsGrowOld)
{
    clocks::hold(1'500'000'000);
    LoginManager::login(manager, "basketball");
    // A login lasts 1800 seconds here: after 1799 it still holds, and with the next second it has
    // run out.
    clocks::advance(1799);
    EXPECT_FALSE(LoginManager::isTimeout());
    clocks::advance(1);
    EXPECT_TRUE(LoginManager::isTimeout());

    for (const auto& [channel, seconds] :
        std::initializer_list<std::pair<std::string, int>>{{"360", 36000}, {"uc", 3600}, {"tembril", 7200}}) {
        EXPECT_TRUE(SdkLogin::isSDKTimeout(channel)) << "never logged in";
        // The limit differs from the one above: after exactly `seconds` the login still holds, and
        // it has run out one second later.
        store::set(channel + "_sdk_login_time", clocks::now() - seconds);
        EXPECT_FALSE(SdkLogin::isSDKTimeout(channel));
        clocks::advance(1);
        EXPECT_TRUE(SdkLogin::isSDKTimeout(channel));
    }
    // This channel has no limit, so it counts as valid although no login was ever noted.
    EXPECT_FALSE(SdkLogin::isSDKTimeout("pp"));
}

TEST_F(AccountsOfDeviceTest, RefusalsAreExplainedAndChangeNothing)
{
    // The code may come as a number or as text. Unknown codes and a success without a token get
    // the general refusal. A status of 500 counts as a network error even with a body that tells
    // of success, and so does a body that isn't JSON.
    const struct {
        const char* body;
        int status;
        const char* told;
    } cases[]{
        {R"({"status":"failure","message":1003})", 200, "注册失败，该账号已被注册"},
        {R"({"status":"failure","message":"1021"})", 200, "注册失败，用户无法短信验证"},
        {R"({"status":"failure","message":1022})", 200, "注册失败"},
        {R"({"status":"failure","message":"busy"})", 200, "注册失败"},
        {R"({"status":"success"})", 200, "注册失败"}, // without a token
        {R"({"status":"success"})", 500, "网络连接错误，请检查网络连接"},
        {"<html>", 200, "网络连接错误，请检查网络连接"},
    };
    for (const auto& [body, status, told] : cases) {
        server.web().next("/auth/register", {.status = status, .body = body});
        EXPECT_EQ(LoginManager::register_("a@b.example", "secret1"), told) << body;
    }
    // Name and password are right here; the plain http address alone has to stop the login.
    services::settings().set("accountServer", "http://account.example");
    EXPECT_EQ(LoginManager::login(manager, "basketball"), "网络连接错误，请检查网络连接") << "unencrypted";
    EXPECT_EQ(LoginManager::getUserName(), "");
    EXPECT_FALSE(LoginManager::isLogin());
    EXPECT_THAT(known(), ElementsAre());
}

// --- the chooser

TEST_F(AccountsOfDeviceTest, AGuestBindsHisAccountAndKeepsHisClub)
{
    look("chooser-first");
    tapOn("Button_Quick");
    const std::string guest = LoginManager::getUserName();
    EXPECT_TRUE(LoginManager::isTemp());
    // Agreeing leads straight to the form for binding.
    EXPECT_THAT(agree(), HasSubstr("现在是否绑定账号？"));
    look("form-bind");
    EXPECT_EQ(text("Button_Register/Text"), "绑定");
    type("TextField_UserName", "wang@club.example");
    type("TextField_Password", "secret1");
    type("TextField_Reconfirm", "secret1");
    tapOn("Button_Register");
    EXPECT_FALSE(isShown("Panel_Register"));
    EXPECT_EQ(LoginManager::getUserName(), "wang@club.example");
    EXPECT_FALSE(LoginManager::isTemp());
    // The new name replaces the guest's in the list and doesn't stand beside it.
    EXPECT_THAT(known(), ElementsAre("wang@club.example"));
    const Value accounts = (*server.world())["account"]["accounts"];
    // On the server the address points to the guest's user, which is how the club stays his.
    EXPECT_EQ(accounts["wang@club.example"]["user"].text(), guest);
}

// Both names would be refused after a restart.
TEST_F(AccountsOfDeviceTest, WhoeverIsBoundIsKnownByHisNewNameWhateverFollows)
{
    const std::string address = "wang@club.example", password = "secret1";
    const struct {
        const char* what;
        const char* path;
        server::Web::Mishap mishap;
    } cases[]{
        {"the login after it fails", "/auth/login", {.status = 500, .body = "busy"}},
        {"the answer is lost", "/auth/bindEmail", {.cut = true}},
    };
    int n = 0;
    for (const auto& [what, path, mishap] : cases) {
        SCOPED_TRACE(what);
        // The number in front gives each case an address of its own, since the first one is
        // already bound when the second case begins.
        const std::string name = std::to_string(++n) + address;
        LoginManager::reset();
        ASSERT_EQ(LoginManager::loginQuick(), LoginManager::success);
        const std::string guest = LoginManager::getUserName();
        server.web().next(path, mishap);
        // In both cases the server has bound the account, but the client cannot tell and reports a
        // network error.
        EXPECT_EQ(LoginManager::bind(name, password), "网络连接错误，请检查网络连接");
        files::forget(); // as the next run does
        // Binding again with the same name and password has to succeed and not be refused because
        // the name is taken.
        EXPECT_EQ(LoginManager::bind(name, password), LoginManager::success);
        EXPECT_EQ(LoginManager::getUserName(), name);
        // Logs in with the password as it was saved, to show that it belongs to the new name.
        EXPECT_EQ(LoginManager::login(name, LoginManager::getPassword()), LoginManager::success);
        EXPECT_FALSE(LoginManager::isTemp());
        EXPECT_THAT(known(), Not(Contains(guest)));
    }
    EXPECT_THAT(known(), ElementsAre("2" + address, "1" + address));
}

TEST_F(AccountsOfDeviceTest, AnAccountCountsOnlyWhenItIsSaved)
{
    // Enough failures for every write until the 0 below ends them.
    files::failNext(files::Operation::write, 1000);
    tapOn("Button_Quick");
    EXPECT_THAT(alert(), HasSubstr("账号未能保存"));
    EXPECT_EQ(LoginManager::getUserName(), "");
    EXPECT_FALSE(LoginManager::isLogin());
    files::failNext(files::Operation::write, 0);
    // Empties the list of requests, so that the next check shows whether the second attempt asked
    // the server for another account.
    server.web().requests();
    EXPECT_EQ(LoginManager::loginQuick(), LoginManager::success);
    EXPECT_THAT(server.web().requests(), ElementsAre()) << "it is the same account";

    files::failNext(files::Operation::write, 1000);
    // Unlike a new guest, this user knows his name and password, so the login counts even when
    // nothing can be saved.
    EXPECT_EQ(LoginManager::login(manager, "basketball"), LoginManager::success) << "he can come back";
    EXPECT_EQ(LoginManager::getPassword(), "basketball");
    files::failNext(files::Operation::write, 0);
}

TEST_F(AccountsOfDeviceTest, ADamagedListOfAccountsCostsNoPassword)
{
    LoginManager::loginQuick();
    const std::string password = LoginManager::getPassword();
    const std::string list = *files::readExact(files::writableFolder() + "store.json");
    // Half of the file is no complete JSON, so the list cannot be read, while the passwords in
    // their own file are untouched.
    files::write("store.json", list.substr(0, list.size() / 2));
    files::forget();
    openLogin();
    EXPECT_THAT(alert(), HasSubstr("账号记录已损坏"));
    look("accounts-damaged");
    // Logging in while the list is damaged writes a new list and another password. Neither may
    // cost the earlier guest his.
    LoginManager::loginQuick();
    files::write("store.json", list); // somebody has mended it
    files::forget();
    LoginManager::choose(LoginManager::getAllUser().front());
    EXPECT_EQ(LoginManager::getPassword(), password);
}

TEST_F(AccountsOfDeviceTest, WhoseSavedPasswordsAreDamagedIsTold)
{
    LoginManager::loginQuick();
    files::write("credentials.bin", "rust");
    openLogin();
    EXPECT_THAT(alert(), HasSubstr("保存的密码已损坏"));
    LoginManager::login(manager, "basketball");
    // Showing the alert has used up the report of the loss, so nothing is left to be taken here.
    EXPECT_FALSE(credentials::takeLoss()) << "once";
}

// The passwords are written first.
TEST_F(AccountsOfDeviceTest, AKillWhileALoginIsSavedLeavesTheOneBefore)
{
    LoginManager::loginQuick();
    const std::string guest = LoginManager::getUserName(), password = LoginManager::getPassword();
    const std::string list = *files::readExact(files::writableFolder() + "store.json");
    LoginManager::login(manager, "basketball");
    // Puts the older list back beside the newer passwords, which is the state between the two
    // writes of a login.
    files::write("store.json", list);
    files::forget();
    EXPECT_EQ(LoginManager::getUserName(), guest);
    // The guest's password must survive the later login, or the list would name an account that
    // nobody can enter.
    EXPECT_EQ(LoginManager::getPassword(), password);
}

TEST_F(AccountsOfDeviceTest, TheProfileLetsOnlyGuestsBindTheirAccount)
{
    LoginManager::loginQuick();
    SceneManager::openLayer("userInfoLayer");
    tapOn("Information_Button_03");
    ASSERT_TRUE(isShown("TextField_Reconfirm"));
    EXPECT_EQ(text("Button_Register/Text"), "绑定");
    tapOn("Label_Accept_User_Agreement");
    look("agreement-over-profile");
    tapOn("ok");
    EXPECT_FALSE(isShown("ok")) << "it lies below the form";
    type("TextField_UserName", "wang@club.example");
    type("TextField_Password", "secret1");
    type("TextField_Reconfirm", "secret1");
    tapOn("Button_Register");
    EXPECT_EQ(LoginManager::getUserName(), "wang@club.example");
    SceneManager::openLayer("userInfoLayer");
    // The account has an address now, so the profile offers no binding any more.
    EXPECT_FALSE(isShown("Information_Button_03"));
}

TEST_F(AccountsOfDeviceTest, TheChooserOffersWhoHasPlayedHere)
{
    LoginManager::register_("a@b.example", "secret1");
    LoginManager::loginQuick();
    const std::string guest = LoginManager::currentCaption();
    EXPECT_THAT(guest, testing::MatchesRegex("游客@[0-9]+"));
    for (const char* name :
        {"basketball.manager.2015@mail.club.example", "e@f.example", "g@h.example", "i@j.example"})
        LoginManager::register_(name, "secret1");
    openLogin();
    look("chooser-account");
    EXPECT_TRUE(isShown("Button_Selector"));
    EXPECT_FALSE(isShown("Button_Quick"));
    EXPECT_EQ(text("Button_Upper"), "登　　录");
    EXPECT_EQ(text("Button_Lower"), "注　　册");

    tapOn("Button_Selector");
    look("chooser-list");
    tapOn(guest);
    // With a guest chosen the lower button binds his account; with a registered one it leads to
    // the registration.
    EXPECT_EQ(text("Button_Lower"), "绑定（注册为正式用户）");
    EXPECT_TRUE(LoginManager::isTemp());
    tapOn("Button_Selector");
    tapOn(guest + "/Button_Delete");
    alert();
    // In this alert the button of that name declines, so the six accounts remain and the list
    // stays open for the next tap.
    tapOn("Button_Sure"); // "取消"
    EXPECT_EQ(known().size(), 6u);
    tapOn(guest + "/Button_Delete");
    EXPECT_THAT(agree(), HasSubstr("数据永远丢失"));
    EXPECT_EQ(LoginManager::getUserName(), "a@b.example") << "the oldest takes its place";
    EXPECT_FALSE(LoginManager::isTemp());
    EXPECT_EQ(text("Button_Lower"), "注　　册");

    tapOn("Button_Upper");
    EXPECT_FALSE(isShown("Button_Upper"));
    EXPECT_TRUE(LoginManager::isLogin());
}

// Behind its last row lies the button that logs in.
TEST_F(AccountsOfDeviceTest, TheWholeRowLeadsToAnotherAccount)
{
    LoginManager::register_("a@b.example", "secret1");
    openLogin();
    tapOn("Button_Selector");
    const Node& row = stage::runningScene()->get<Widget>("Button_Other");
    // A point near the corner, away from the caption: the row has to catch the touch over its full
    // area, or the button behind it would log in.
    stage::tap(row.screenPoint({10, 10}));
    EXPECT_FALSE(LoginManager::isLogin());
    EXPECT_TRUE(isShown("TextField_Password"));
}

TEST_F(AccountsOfDeviceTest, WithoutTheLastAccountTheChooserBeginsAnew)
{
    LoginManager::register_("a@b.example", "secret1");
    openLogin();
    tapOn("Button_Selector");
    tapOn("a@b.example/Button_Delete");
    EXPECT_EQ(LoginManager::getUserName(), "");
    EXPECT_TRUE(isShown("Button_Quick"));
    // Without an account the two buttons change places: registering is above and logging in below.
    EXPECT_EQ(text("Button_Upper"), "注　　册");
    EXPECT_EQ(text("Button_Lower"), "登　　录");
}

TEST_F(AccountsOfDeviceTest, WhoLogsOutMayComeBack)
{
    LoginManager::register_("a@b.example", "secret1");
    openLogin();
    tapOn("Button_Upper");
    stage::frame();
    EXPECT_EQ(text("Label_account"), "a@b.example");
    look("login-account");
    tapOn("Label_account");
    look("manage");
    EXPECT_EQ(text("Label_Text_02"), "a@b.example");
    tapOn("Button_Logout");
    look("chooser-after-logout");
    // Logging out clears the current name but leaves the account in the list, from which it is
    // chosen again below.
    EXPECT_EQ(LoginManager::getUserName(), "");
    EXPECT_EQ(text("Button_Lower"), "登　　录");
    tapOn("Button_Selector");
    tapOn("a@b.example");
    // No password is typed: the saved one is used.
    tapOn("Button_Upper");
    EXPECT_TRUE(LoginManager::isLogin());
}

// --- the forms

namespace {

// The frame between the text and the key lets the box take the text in before Enter is handled.
void enter(std::string_view text) // into the box that has the focus
{
    stage::typeText(text);
    stage::frame();
    stage::pressKey(SDLK_RETURN);
    stage::frame();
}

}

TEST_F(AccountsOfDeviceTest, EnterLeadsThroughAFormAndSendsIt)
{
    tapOn("Button_Lower");
    tapOn("TextField_UserName");
    enter(manager);
    // Enter in the first box moves the focus on and sends nothing, so no complaint about the empty
    // password appears. The next enter() relies on that focus.
    EXPECT_EQ(text("Hint_Error"), "") << "the password is still to come";
    enter("basketball");
    EXPECT_TRUE(LoginManager::isLogin());
    EXPECT_FALSE(isShown("Button_Lower"));
}

TEST_F(AccountsOfDeviceTest, EnterPressesNoButtonThatAFingerCouldNot)
{
    tapOn("Button_Upper");
    // The box is ticked at first, so this tap removes the consent, and Enter in the last field
    // must not get round the locked button.
    tapOn("CheckBox_Accept_User_Agreement");
    tapOn("TextField_UserName");
    for (const auto* text : {"wang@club.example", "123456", "123456"})
        enter(text);
    EXPECT_FALSE(LoginManager::isLogin());
    tapOn("CheckBox_Accept_User_Agreement");
    tapOn("TextField_Reconfirm");
    // Types nothing and just presses Enter; the three fields still hold their texts.
    enter("");
    EXPECT_TRUE(LoginManager::isLogin());
}

TEST_F(AccountsOfDeviceTest, TheLoginFormSaysWhatIsWrong)
{
    tapOn("Button_Lower");
    EXPECT_FALSE(isShown("Button_Lower"));
    // The account is judged before the password, and both before anything is sent. 5 and 16
    // characters are refused by the form, while 6 bytes and 15 characters pass and get their
    // answer from the server.
    const struct {
        const char *account, *password, *told;
    } cases[]{
        {"", "", "账号不能为空!"},
        {"13800138000", "", "请输入正确的邮箱地址!"},
        {manager, "", "密码不能为空!"},
        {manager, "12345", "密码输入规则有误或者含有非法字符!"},
        {manager, "1234567890123456", "密码输入规则有误或者含有非法字符!"},
        {manager, "密码", "登录失败，密码输入错误"}, // six bytes
        {"who@club.example", "123456789012345", "登录失败，该账号不存在"},
    };
    for (const auto& [account, password, told] : cases) {
        type("TextField_UserName", account);
        type("TextField_Password", password);
        tapOn("Button_Login");
        EXPECT_EQ(text("Hint_Error"), told);
    }
    look("form-login");
    tapOn("Button_Return");
    EXPECT_TRUE(isShown("Button_Lower"));
    tapOn("Button_Lower");
    type("TextField_UserName", manager);
    type("TextField_Password", "basketball");
    tapOn("Button_Login");
    // After the return above the chooser was there again; a successful login has to close both.
    EXPECT_FALSE(isShown("Button_Lower")) << "the chooser has gone with the form";
    EXPECT_TRUE(LoginManager::isLogin());
}

TEST_F(AccountsOfDeviceTest, TheRegistrationSaysWhatIsWrong)
{
    // Supplies the text that the link to the agreement shows further down.
    files::write("tmp/UserAgreement.txt", "用户协议\n\n一、账号\n您的账号由您本人使用。");
    tapOn("Button_Upper");
    // Each row gets one step further than the one before, and the last reaches the server, which
    // already knows that name.
    const struct {
        const char *account, *password, *again, *told;
    } cases[]{
        {"", "", "", "账号不能为空"},
        {"wang", "", "", "请输入正确的邮箱地址!"},
        {"wang@club.example", "", "", "密码不能为空!"},
        {"wang@club.example", "12345", "", "密码长度必须在6~15位之间并且不包含特殊字符!"},
        {"wang@club.example", "123456", "", "请再次输入密码!"},
        {"wang@club.example", "123456", "123457", "两次密码不一致!"},
        {manager, "123456", "123456", "注册失败，该账号已被注册"},
    };
    for (const auto& [account, password, again, told] : cases) {
        type("TextField_UserName", account);
        type("TextField_Password", password);
        type("TextField_Reconfirm", again);
        tapOn("Button_Register");
        EXPECT_EQ(text("Hint_Error"), told);
    }
    look("form-register");

    tapOn("Label_Accept_User_Agreement");
    look("agreement");
    tapOn("ok");
    // Only the name is replaced. Both passwords are still 123456 from the last case, so the
    // missing consent is the one thing left to stop the registration.
    type("TextField_UserName", "wang@club.example");
    tapOn("CheckBox_Accept_User_Agreement");
    look("form-refused");
    tapOn("Button_Register");
    EXPECT_FALSE(LoginManager::isLogin());
    tapOn("CheckBox_Accept_User_Agreement");
    tapOn("Button_Register");
    EXPECT_TRUE(LoginManager::isLogin());
    EXPECT_FALSE(isShown("Button_Upper"));
}

namespace {

// Runs the registration by phone, which takes the place of the form for addresses while `lock` is
// set. Its three steps share TextField_Password, for the number, then the code, then the password.
// Label_20, Label_21 and Label_22 tell which step is shown.
struct PhoneTest : AccountsOfDeviceTest {
    PhoneTest()
    {
        // Set before the button is tapped, because it decides which form opens.
        register_layer::lock = true;
        tapOn("Button_Upper");
        type("TextField_Password", phone);
    }
    void TearDown() override
    {
        // The flag is global and would otherwise lead the tests that follow to the phone form.
        register_layer::lock = false;
        AccountsOfDeviceTest::TearDown();
    }

    // Reads the code from the server's data, as no message reaches the test. It is there only
    // after a code has been requested.
    std::string code() { return (*server.world())["account"]["codes"][phone]["code"].text(); }

    const std::string phone = "13800138000";
};

}

TEST_F(PhoneTest, ACodeProvesThatTheNumberIsHis)
{
    look("phone-1");
    tapOn("Button_Register");
    ASSERT_TRUE(happens([] { return isShown("Label_21"); }));
    look("phone-2");
    EXPECT_EQ(text("Time"), "(60s)");
    pass(2);
    EXPECT_EQ(text("Time"), "(58s)");
    // With 58 seconds left this tap must do nothing: the list below holds a single request.
    tapOn("Button_Text");
    EXPECT_EQ(server.web().requests(), std::vector<std::string>{"/mobileauth/getVerification"});

    type("TextField_Password", "wrong");
    tapOn("Button_Register");
    // A wrong code leaves the user at the second step, where he can type another.
    EXPECT_TRUE(happens([] { return text("Label_21") == "验证码不正确或已过期"; }));
    type("TextField_Password", code());
    tapOn("Button_Register");
    ASSERT_TRUE(happens([] { return isShown("Label_22"); }));
    look("phone-3");
    tapOn("Button_Register");
    EXPECT_EQ(text("Label_22"), "密码不能为空!");
    type("TextField_Password", "short");
    tapOn("Button_Register");
    EXPECT_EQ(text("Label_22"), "注册失败，密码不符合规则");

    tapOn("Button_Return");
    // Going back a step doesn't restart the countdown, so the wait cannot be seen as starting
    // anew.
    EXPECT_NE(text("Time"), "(60s)") << "it has gone on";
    tapOn("Button_Return");
    EXPECT_TRUE(isShown("Label_20"));
}

TEST_F(PhoneTest, WhatIsOnItsWayIsNotSentAgain)
{
    // Holds the answer back, so that the repeated Enter and the tap on the button all fall into
    // the time of waiting.
    server.web().next("/mobileauth/getVerification", {.delay = 0.1});
    for (int times = 0; times < 2; ++times) {
        tapOn("TextField_Password");
        enter("");
    }
    tapOn("Button_Register");
    ASSERT_TRUE(happens([] { return isShown("Label_21"); }));
    EXPECT_EQ(std::ranges::count(server.web().requests(), "/mobileauth/getVerification"), 1);
    // The block on repeated sending has to end with each answer, also with a refusal, or the right
    // code could not follow the wrong one.
    for (const auto& typed : {std::string("wrong"), code()}) { // each is answered
        type("TextField_Password", typed);
        tapOn("Button_Register");
        ASSERT_TRUE(happens([] { return isShown("Label_22") || !text("Label_21").empty(); }));
    }
    // Label_21 may still show the first refusal when the loop looks for the second time, so its
    // wait can end early. This one waits for the last step itself.
    EXPECT_TRUE(happens([] { return isShown("Label_22"); }));
}

TEST_F(PhoneTest, AnotherCodeMayBeAskedForAfterAMinute)
{
    tapOn("Button_Register");
    ASSERT_TRUE(happens([] { return isShown("Label_21"); }));
    // Runs out the countdown on the screen. The server's clock is another one and stands still, so
    // it refuses until it is moved on by a minute as well.
    pass(60.1);
    EXPECT_EQ(text("Time"), "");
    tapOn("Button_Text");
    EXPECT_TRUE(happens([] { return text("Label_21") == "短信发送时间限制"; })); // by the server's clock
    server.world()->clock.advance(60);
    tapOn("Button_Text");
    EXPECT_TRUE(happens([] { return !text("Time").empty(); }));
    // The refusal from before has to go once a new code is on its way.
    EXPECT_EQ(text("Label_21"), "");
}

TEST_F(PhoneTest, LateAnswersFindNobody)
{
    server.web().next("/mobileauth/getVerification", {.delay = 0.05});
    tapOn("Button_Register");
    tapOn("Button_Return");
    EXPECT_TRUE(isShown("Button_Upper"));
    // The delay of the answer is real time, which pass() doesn't provide. After the sleep the
    // answer is there, and the frames that follow would deliver it to a form that has closed.
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
    pass(0.5);
    EXPECT_FALSE(isShown("Label_21"));
    EXPECT_TRUE(isShown("Button_Upper"));
}

TEST_F(PhoneTest, AGuestBindsHisNumber)
{
    // Leaves the registration that the fixture has opened; the same layer is then opened with 1,
    // which makes it bind the guest's account.
    tapOn("Button_Return");
    LoginManager::loginQuick();
    SceneManager::openLayer("register_layer", 1);
    EXPECT_EQ(text("Password_Set_Title"), "手机账号绑定");
    type("TextField_Password", phone);
    tapOn("Button_Register");
    ASSERT_TRUE(happens([] { return isShown("Label_21"); }));
    type("TextField_Password", code());
    tapOn("Button_Register");
    ASSERT_TRUE(happens([] { return isShown("Label_22"); }));
    EXPECT_EQ(text("Button_Register/Text"), "完成绑定");
    type("TextField_Password", "secret1");
    tapOn("Button_Register");
    EXPECT_FALSE(isShown("Label_22"));
    // The number itself becomes the name of the account, and it no longer counts as a guest's.
    EXPECT_EQ(LoginManager::getUserName(), phone);
    EXPECT_FALSE(LoginManager::isTemp());
}
