// The accounts of the maker's own system: what the account service answers, and whose things a login opens.
#pragma once

#include <string>
#include <string_view>

#include "core/value.h"
#include "server/world.h"

namespace server::accounts {

// Answers a request by its path, as "/auth/login": {"status": "success", "user_token": …}, or {"status":
// "failure", "message": 1002}. Nothing for paths that the service doesn't have. The key signs reports of
// channel users.
Value answer(World& world, std::string_view path, const Value& parameters, std::string_view reportKey);

// The user whom a login.LoginReq means. Our own get in by their tokens only. Another channel would vouch for
// its users; here they are taken at their word, and so they are never one of ours. Refuses strangers.
std::string userOf(World& world, const Value& login);

// Tokens open a user's things until he has had many newer ones. Refuses those that nobody has been given.
std::string newToken(World& world, const std::string& user);
std::string holderOf(World& world, const Value& token);

// Lets a token log in as a user, whatever accounts there are.
void admit(World& world, const std::string& user, const std::string& token);

// The user begins to play with a token, or returns with it when he had lost his connection. False when he has
// begun anew elsewhere since then: that token has had its day.
bool enterGame(World& world, const std::string& user, const Value& token, bool isReturn);

}
