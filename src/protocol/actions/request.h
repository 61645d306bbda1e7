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

struct Request {
    template <class... Given> bool operator()(const Given&... given) const { return send({Value(given)...}); }
    bool send(std::initializer_list<Value> values) const;

    std::string_view message;
    std::array<std::string_view, 7> fields{};
};

}
