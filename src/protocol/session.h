// The connection to the game server while a user is logged in, and what has arrived during the login.
// Requests and the login share it.
#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "protocol/doubt.h"
#include "protocol/link.h"

namespace cNetwork {

struct Session {
    std::unique_ptr<Link> tcp;
    bool authenticated = false;        // the server has let the user in
    std::deque<frames::Message> early; // arrived during a login and wait to be dispatched
    Doubt doubt;
    bool isUnanswered = false; // a request of the handler that is running
    bool isClosed = false;     // the user has been told that the connection is lost for good
    std::optional<int> day;    // of the month, on the server
};
Session& session();

// A request waits for this reply right now. One that comes late only tells what has become of things: it
// takes the user nowhere.
bool isAwaited(std::string_view reply);

// What answers a request: the message of its name, or one that only says how it ended.
std::string replyTo(std::string_view request);
inline constexpr std::string_view outcomePush = "result.ResultInfoPush";
// The reply that the message is, or stands for as an outcome. "" for an outcome that doesn't name its
// request.
std::string replyIn(const frames::Message& message);

// A request gives up when the clock, which counts whole seconds, has advanced by more than its limit. Answers
// how long that takes from now: up to a second more than the limit.
double untilPast(int wholeSeconds);

}
