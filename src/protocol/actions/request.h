// The game's requests by name, called like functions with the fields in their order:
//
//     Actions::GetSponsorBoxReq(guild, box)
//
// Each sends one message and waits. True when the reply came without an error; it is in the reply cache then.
// Arguments that are left out or nothing are not sent. They stand in the headers beside this one, by what
// they are about, so that a new one compiles few files.
#pragma once

#include <array>
#include <initializer_list>
#include <string_view>

#include "core/value.h"

namespace Actions {

// Changes something. When it isn't answered, nobody knows what has become of it, and the user might pay twice
// if it were sent again.
struct Request {
    template <class... Given> bool operator()(const Given&... given) const { return send({Value(given)...}); }
    bool send(std::initializer_list<Value> values) const;

    std::string_view message;
    std::array<std::string_view, 7> fields{};
};

// Leaves the same behind however often it is sent: a question, the end of a match, a lineup that is saved.
struct Repeatable : Request {
    explicit Repeatable(std::string_view message, std::initializer_list<std::string_view> fields = {});
};

// A question about what the user has, or may still do today. The game asks it again by itself when that is in
// doubt. What its reply opens or asks for is only for who waits for it: whenAwaited in protocol/dispatcher.h.
struct UserQuestion : Repeatable {
    explicit UserQuestion(std::string_view message, std::initializer_list<std::string_view> fields = {});
};

// Whether the request of this name is one of those, also for who sends it by its name alone.
bool isRepeatable(std::string_view message);
bool isUserQuestion(std::string_view message);

}
