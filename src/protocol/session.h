// What the client holds of the game server while a user is logged in. Requests and the login share it.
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
    std::deque<frames::Message> early; // came before `tcp` was in use, and are still to be dispatched
};
Session& session();

// What answers a request: the message of its name, or one that only says how it ended.
std::string replyTo(std::string_view request);
inline constexpr std::string_view outcomePush = "result.ResultInfoPush";

// The seconds until the wall clock, which counts whole ones, has moved on by more than so many.
double untilPast(int wholeSeconds);

}
