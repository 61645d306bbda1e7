/*
 * Builds the table of methods that answer without a phone: file and codec helpers, query strings
 * for accounts and payments, and app methods that go back through call() to a cTools method.
 * Arguments in a list are counted from 1, those in a record are found by name. The helpers report
 * failure by an empty Value in an answer that still counts as made. Settings are read when a
 * method is called, so later changes to them take effect without a new table.
 */
#include "core/bridge_methods.h"

#include <optional>

#include "core/clock.h"
#include "core/codecs.h"
#include "core/datafile.h"
#include "core/files.h"
#include "core/log.h"

namespace bridge {

namespace {

// Most methods only turn their arguments into a result.
Method plain(Value (*work)(const Value& arguments))
{
    // The answer counts as made even when the work gives an empty Value, so callers have to look
    // at the result to notice a failure. The callback is dropped: these methods have answered in
    // full when they return.
    return [work](const Value& arguments, const Callback&) { return Answer{true, work(arguments)}; };
}

// "?name=value&..." with the arguments in order.
std::string query(const Value& arguments, std::initializer_list<const char*> names)
{
    // For the names user_account and password and the arguments "a b" and "c&d" this gives
    // "?user_account=a%20b&password=c%26d". Values are escaped, names are not, so names have to be
    // plain already.
    std::string result;
    std::size_t place = 0;
    for (const char* name : names)
        result += (result.empty() ? "?" : "&") + std::string(name) + "="
            + codecs::urlEncode(arguments.at(++place).text());
    return result;
}

// --- cTools

Value decodeData(const Value& arguments)
{
    // Two steps can fail, reading the file and finding a stream in it; either way the result is an
    // empty Value.
    const std::optional<std::string> stored = files::read(arguments.at(1).text());
    const auto stream = stored ? datafile::stream(*stored) : std::nullopt;
    return stream ? Value(codecs::toBase64(*stream)) : Value();
}

Value inflate(const Value& arguments)
{
    // Takes what deflate() below returns. Text that isn't base64 and a stream that
    // codecs::inflate() refuses, also for its size, both give an empty Value, whereas a sound
    // stream of nothing gives an empty text.
    const std::optional<std::string> stream = codecs::fromBase64(arguments.at(1).text());
    const std::optional<std::string> text = stream ? codecs::inflate(*stream) : std::nullopt;
    return text ? Value(*text) : Value();
}

Value deflate(const Value& arguments)
{
    // In base64, so that the binary stream can travel as text; inflate() expects it that way.
    return codecs::toBase64(codecs::deflate(arguments.at(1).text()));
}

Value getBase64File(const Value& arguments)
{
    const std::optional<std::string> bytes = files::read(arguments.at(1).text());
    return bytes ? Value(codecs::toBase64(*bytes)) : Value();
}

Value showTimeConsume(const Value& arguments)
{
    // Set in the first call, which therefore reports about 0 s and serves as the start. All labels
    // share this one time: calls at 10 s and 12.5 s report 2.5 s in the second, whatever their
    // labels are.
    static double last = clocks::monotonic();
    const double now = clocks::monotonic();
    logging::write(arguments.at(1).text() + ": " + std::to_string(now - last) + " s");
    last = now;
    return {};
}

// --- SdkManager

Value buildPaymentUrl(const Value& arguments)
{
    // User id and extra parameters come encoded already.
    return settings().paymentUrl + "?payment=" + codecs::urlEncode(arguments.at(1).text())
        + "&user=" + arguments.at(2).text() + "&server=" + codecs::urlEncode(arguments.at(3).text())
        + "&channel=" + codecs::urlEncode(arguments.at(4).text()) + "&" + arguments.at(5).text();
}

Value buildOrderSign(const Value& arguments)
{
    // A bar follows every part, the last one too, and then comes the key: the arguments 7 and gold
    // give the digest of "7|gold|" and the key. Number and order of the arguments thus change the
    // signature, and an empty one still leaves its bar.
    std::string signedText;
    for (const Value& part : arguments)
        signedText += part.text() + "|";
    return codecs::md5(signedText + settings().orderKey);
}

// --- AppController: what a phone's class does for every platform

Answer createFolderIfNeed(const Value& arguments, const Callback&)
{
    const std::string name = arguments["dirName"].text();
    // Nothing is put between the two, so the folder has to end with a slash.
    const Value path = files::writableFolder() + name;
    // Goes through the table and not straight to the files, so that a method put in by answer() is
    // used and the call gets recorded. A failure returns the same answer as a method that doesn't
    // exist.
    if (!call("cTools", "createFolder_android", Value::list({path})).result.truth())
        return {};
    return {true, name + " created"};
}

Answer exitGame(const Value&, const Callback&)
{
    // The table below has no such method. Until answer() puts one in, this call does nothing, and
    // "exit" is returned all the same.
    call("cTools", "exitGame_android");
    return {true, "exit"};
}

}

// Runs while state() is first being set up, and again in reset(). Nothing here may call settings()
// while the table is built, for that would enter the unfinished state(); inside the lambdas it is
// fine, as they run later.
std::map<std::string, Method, std::less<>> ownMethods()
{
    return {
        {"cTools.isDebugVersion", plain([](const Value&) { return Value(settings().debugVersion); })},
        {"cTools.isPubAdminVersion", plain([](const Value&) { return Value(settings().publisherAdmin); })},
        {"cTools.isLoginInner", plain([](const Value&) { return Value(settings().loginInner); })},
        {"cTools.decodeData", plain(decodeData)},
        {"cTools.zip_inflat", plain(inflate)},
        {"cTools.zip_deflat", plain(deflate)},
        {"cTools.getBase64File", plain(getBase64File)},
        {"cTools.showTimeConsume", plain(showTimeConsume)},
        {"cTools.createFolder_android",
            plain([](const Value& arguments) { return Value(files::createFolder(arguments.at(1).text())); })},
        {"SdkManager.getLoginChannel", plain([](const Value&) { return Value(settings().loginChannel); })},
        {"SdkManager.getDownloadChannel",
            plain([](const Value&) { return Value(settings().downloadChannel); })},
        {"SdkManager.getPaymentChannel",
            plain([](const Value&) { return Value(settings().paymentChannel); })},
        {"SdkManager.urlEncode",
            plain([](const Value& arguments) { return Value(codecs::urlEncode(arguments.at(1).text())); })},
        {"SdkManager.urlDecode",
            plain([](const Value& arguments) { return Value(codecs::urlDecode(arguments.at(1).text())); })},
        {"SdkManager.buildFastCreateUserParams", plain([](const Value&) {
             return Value("?channel=" + codecs::urlEncode(settings().loginChannel));
         })},
        {"SdkManager.buildParams", plain([](const Value& arguments) {
             return Value(query(arguments, {"user_account", "password"}));
         })},
        {"SdkManager.buildBindAccountParams", plain([](const Value& arguments) {
             // The order of the names is the order in which arguments are expected: the new
             // account and password are the third and fourth.
             return Value(query(arguments, {"user_account", "password", "new_user_account", "new_password"}));
         })},
        {"SdkManager.buildGetVerificationParams",
            plain([](const Value& arguments) { return Value(query(arguments, {"phone"})); })},
        {"SdkManager.buildVerifyParams", plain([](const Value& arguments) {
             return Value(query(arguments, {"phone", "code"}));
         })},
        {"SdkManager.buildPaymentUrl", plain(buildPaymentUrl)},
        {"SdkManager.buildOrderSign", plain(buildOrderSign)},
        {"AppController.createFolderIfNeed", createFolderIfNeed},
        {"AppController.exitGame", exitGame},
    };
}

}
