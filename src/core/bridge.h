// The way to what lies outside the game: device, distribution channel, payment and analytics. On a desktop
// a table of methods answers in place of a phone's classes; whatever is not in the table is not there.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "core/value.h"

namespace bridge {

// What this build is and which channels it belongs to.
struct Settings {
    bool debugVersion = false;
    bool publisherAdmin = false; // made for the publication review
    bool loginInner = false;     // uses the hosts of the inner network
    std::string loginChannel = "plon";
    std::string downloadChannel = "plon";
    std::string paymentChannel = "plon";
    std::string paymentUrl; // of the service that makes orders
    std::string orderKey;   // signs payments for the game server
};
Settings& settings();

struct Answer {
    bool made = false; // whether there is such a method
    Value result;
};

// What a method is given to call back with; the call arrives in a later frame.
using Callback = std::function<void(const Value&)>;

// Arguments are a record of named fields for AppController, IapManager and AnalyticsSdk, else a list.
Answer call(std::string_view className, std::string_view method, const Value& arguments = Value::list(),
    const Callback& callback = {});
bool has(std::string_view className, std::string_view method);

// Puts a method into the table, in place of the one that may be there.
using Method = std::function<Answer(const Value& arguments, const Callback& callback)>;
void answer(std::string_view className, std::string_view method, Method answer);
void answer(std::string_view className, std::string_view method, const Value& result); // always the same

// Shows a page in the user's browser, http and https only. The engine says how.
bool openWebPage(const std::string& url);
void setBrowser(std::function<bool(const std::string& url)> browser);

// For tests: settings and table as at start, and the calls made since.
void reset();
struct Call {
    std::string className;
    std::string method;
    Value arguments;
};
void record(bool on);
const std::vector<Call>& calls();

}
