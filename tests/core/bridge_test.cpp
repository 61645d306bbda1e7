/*
 * Calls methods by the names of their class and method and checks the answer, which tells whether
 * the call was made and what came back. A few methods work by themselves, and tests script others
 * with a fixed value or a function. Scripts, settings and the browser are shared by the whole
 * process, so the fixture clears them around each test. What a script passes to its callback waits
 * until background::deliver() runs.
 */
#include "core/bridge.h"

#include "core/background.h"
#include "core/codecs.h"
#include "core/datafile.h"
#include "support_files.h"

namespace {

class BridgeTest : public FilesTest {
protected:
    BridgeTest() { bridge::reset(); }
    // The browser is taken away separately, since the one set in a test refers to that test's
    // local variables.
    ~BridgeTest() override
    {
        bridge::reset();
        bridge::setBrowser({});
    }
};

}

TEST_F(BridgeTest, OnlyTwoMethodsOfThePhoneClassAnswerUnscripted)
{
    const bridge::Answer created
        = bridge::call("AppController", "createFolderIfNeed", {{"dirName", "asset1_0_0"}});
    EXPECT_TRUE(created.made);
    EXPECT_EQ(created.result, Value("asset1_0_0 created"));
    EXPECT_TRUE(std::filesystem::is_directory(files::writableFolder() + "asset1_0_0"));

    // A name that leads out of the writable folder counts as a call not made.
    EXPECT_FALSE(bridge::call("AppController", "createFolderIfNeed", {{"dirName", "../out"}}).made);

    bool ended = false;
    // exitGame of the phone class ends in this cTools method. The script returns no result, so the
    // "exit" below comes from the phone class itself.
    bridge::answer("cTools", "exitGame_android", [&](const Value&, const bridge::Callback&) {
        ended = true;
        return bridge::Answer{true, {}};
    });
    EXPECT_EQ(bridge::call("AppController", "exitGame").result, Value("exit"));
    EXPECT_TRUE(ended);

    for (const char* method : {"deviceModle", "getBundleVersion", "scheduleLocalNotification"}) {
        EXPECT_FALSE(bridge::call("AppController", method).made) << method;
        EXPECT_FALSE(bridge::has("AppController", method)) << method;
    }
}

TEST_F(BridgeTest, StoredTablesAreDecodedAndInflated)
{
    pack("club.txt", datafile::pack("{\"1\":{}}"));
    // The first call gives the stream still packed, and the second inflates it. A missing table or
    // a broken stream gives none.
    const Value stream = bridge::call("cTools", "decodeData", Value::list({"club.txt", true})).result;
    EXPECT_EQ(bridge::call("cTools", "zip_inflat", Value::list({stream})).result, Value("{\"1\":{}}"));
    EXPECT_TRUE(bridge::call("cTools", "decodeData", Value::list({"missing.txt", true})).result.isNone());
    EXPECT_TRUE(bridge::call("cTools", "zip_inflat", Value::list({"?"})).result.isNone());
}

TEST_F(BridgeTest, SettingsDecideWhatTheBuildSaysOfItself)
{
    // The values before any change are checked first. Later calls see the new settings at once, so
    // they are read at each call.
    EXPECT_EQ(bridge::call("SdkManager", "getLoginChannel").result, Value("plon"));
    EXPECT_EQ(bridge::call("cTools", "isPubAdminVersion").result, Value(false));
    bridge::settings().loginChannel = "velmor";
    bridge::settings().publisherAdmin = true;
    EXPECT_EQ(bridge::call("SdkManager", "getLoginChannel").result, Value("velmor"));
    EXPECT_EQ(bridge::call("cTools", "isPubAdminVersion").result, Value(true));
}

TEST_F(BridgeTest, QueriesKeepEveryCharacterOfAPassword)
{
    // An unescaped "&" would begin another parameter and "=" would blur name and value. The space
    // becomes %20, not a plus sign.
    const Value query = bridge::call("SdkManager", "buildParams", Value::list({"a@b.cn", "p&w=d 1"})).result;
    EXPECT_EQ(query, Value("?user_account=a%40b.cn&password=p%26w%3Dd%201"));
}

TEST_F(BridgeTest, TestsScriptAnswersAndReadTheCalls)
{
    const char* payment = "com/maker/pay/Parvel";
    bridge::answer(payment, "isPlaying", false);
    bridge::answer(payment, "doCharge", [](const Value& arguments, const bridge::Callback& callback) {
        callback(arguments.at(1).text() + ",paid");
        return bridge::Answer{true, {}};
    });
    // Switched on before the calls, so that isPlaying is number 0 and doCharge number 1.
    bridge::record(true);
    std::string result;
    EXPECT_TRUE(bridge::call(payment, "isPlaying").made);
    EXPECT_TRUE(bridge::call(payment, "doCharge", Value::list({"order"}), [&](const Value& text) {
        result = text.text();
    }).made);
    EXPECT_EQ(result, ""); // calls from the native side arrive with the next frame
    background::deliver();
    EXPECT_EQ(result, "order,paid");
    ASSERT_EQ(bridge::calls().size(), 2u);
    EXPECT_EQ(bridge::calls()[1].className, payment);
    EXPECT_EQ(bridge::calls()[1].method, "doCharge");
    EXPECT_EQ(bridge::calls()[1].arguments, Value::list({"order"}));
}

TEST_F(BridgeTest, OnlyWebPagesAreOpened)
{
    std::vector<std::string> opened;
    // Without a browser even a good address gives false.
    EXPECT_FALSE(bridge::openWebPage("https://a.cn/"));
    bridge::setBrowser([&](const std::string& url) {
        opened.push_back(url);
        return true;
    });
    // Two of the seven pass: an address needs http or https in front, and the last but one differs
    // from the first by what follows a space.
    for (const char* url : {"https://a.cn/", "http://a.cn/?b=1", "file:///etc/passwd", "javascript:x", "a.cn",
             "https://a.cn/ --option", ""})
        bridge::openWebPage(url);
    EXPECT_EQ(opened, (std::vector<std::string>{"https://a.cn/", "http://a.cn/?b=1"}));
}
