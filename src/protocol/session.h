// The connection to the game server while a user is logged in, and what has arrived during the login.
// Requests and the login share it.
#pragma once

#include <deque>
#include <memory>
#include <string>
#include <string_view>

#include "protocol/link.h"

namespace cNetwork {

struct Session {
    std::unique_ptr<Link> tcp;
    bool authenticated = false;        // the server has let the user in
    std::deque<frames::Message> early; // arrived during a login and wait to be dispatched
};
Session& session();

// What answers a request: the message of its name, or one that only says how it ended.
std::string replyTo(std::string_view request);
inline constexpr std::string_view outcomePush = "result.ResultInfoPush";

// A request gives up when the clock, which counts whole seconds, has advanced by more than its limit. Answers
// how long that takes from now: up to a second more than the limit.
double untilPast(int wholeSeconds);

}
