// All that the server knows: its users, what they share, the time and chance.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/clock.h"
#include "core/value.h"
#include "match/simulation/zero_rand.h"

namespace server {

class User;

// Follows the machine's clock until a test takes it into its own hand.
class Clock {
public:
    std::int64_t now() const; // seconds since 1970
    clocks::Date date() const;

    void hold(const clocks::Date& date); // stands still from here on, and goes on only by advance()
    void advance(std::int64_t seconds);

private:
    std::optional<std::int64_t> held;
    std::int64_t ahead = 0;
};

class World {
public:
    // The folder holds what there is at the start, a file for each package of messages: in world/ what the
    // users share, in newcomer/ what a new user has, and in folders beside it what certain users have
    // instead. In a season the folder of its name says what is different in world/.
    explicit World(std::string startFolder, std::string_view season = "");

    // The user of an account. Who comes for the first time is a newcomer, but the account "1" owns a grown
    // club.
    User user(const std::string& account);
    User addUser(const std::string& account, const std::string& beginning); // "newcomer", "grown"
    std::vector<User> users();
    std::optional<User> find(const Value& userId); // as messages name him

    // What users share of a package: guilds, rankings, notices. Whoever asks first begins it.
    Value operator[](std::string_view package);

    // What the deed changes in all this stays only if it ends without an exception.
    Value attempt(const std::function<Value()>& deed);

    // Goes out when the request has been answered, and not at all if it is refused.
    struct Push {
        std::string account;
        std::string message;
        Value fields;
    };
    std::vector<Push> pushes;

    const std::string season; // as game_config has it; "" for the usual edition

    Clock clock;
    simulation::ZeroRand chance;
    Value oneOf(const Value& list); // any of them, each as often

private:
    struct Kept {
        Value records;
        std::string name;
        Value value;
    };
    Value begin(const std::string& beginning) const;
    Value open(const Value& records, std::string_view name);

    std::string start;
    Value people, shared;                    // by account, by package
    std::optional<std::vector<Kept>> before; // while something is attempted
};

// A field of a record, which is set to the fresh value when it isn't there yet.
Value begun(const Value& record, std::string_view field, const Value& fresh);

}
