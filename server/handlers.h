// What the server does when it is asked. Each file in handlers/ holds the requests of one package; being
// there is enough for it to take part. See README.md for one to copy.
#pragma once

#include <initializer_list>
#include <string_view>
#include <utility>

#include "core/value.h"
#include "server/user.h"

namespace server {

// Changes what the user has, and gives the fields of the reply, or nothing when there is nothing to tell.
using Handler = Value (*)(const User& user, const Value& request);

struct Handlers {
    Handlers(std::initializer_list<std::pair<std::string_view, Handler>> requests);
};

// Requests count some things from 0, tables from 1.
inline int fromOne(const Value& index)
{
    return Value(index.number() + 1).integer();
}

// Throws the refusal, and then nothing has changed.
Value handle(World& world, const std::string& account, const std::string& message, const Value& request);

// What time alone brings about for a user, as the end of a training. The server looks for it once a second,
// before it answers anybody; what it pushes reaches him at once. Whether something is due is best read from
// `user.records`: user["..."] copies the whole package, as it may be changed.
struct Happening {
    using Step = void (*)(const User& user);
    explicit Happening(Step step);
};
void letHappen(World& world);

// A package's part in notify.GameInfoNotify, which tells the user in the town what is new for him.
struct News {
    using Teller = void (*)(const User& user, const Value& news);
    explicit News(Teller teller);
};
Value newsFor(const User& user);

}
