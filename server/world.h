// All that the server knows: its users, what they share, the time and chance.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/clock.h"
#include "core/value.h"
#include "match/simulation/zero_rand.h"
#include "server/database.h"

namespace server {

class User;

// Begins with the machine's clock and goes on by itself, also when that is set, until a test takes it into
// its own hand. Its days are those of the machine, as the client's are.
class Clock {
public:
    static constexpr clocks::Zone zone = clocks::Zone::device;

    Clock();

    std::int64_t now() const; // seconds since 1970
    clocks::Date date() const;

    // Days are dates, numbered from the first of 1970. When the clocks are changed one lasts an hour more or
    // less.
    int today() const;
    static int dayOf(double time);
    static double timeOn(int day, double hour = 0); // when the clocks show that hour

    void hold(const clocks::Date& date); // stands still from here on, and goes on only by advance()
    void advance(std::int64_t seconds);
    bool isHeld() const { return held.has_value(); }

private:
    std::optional<std::int64_t> held;
    std::int64_t ahead; // of the time since the machine has started or, held, of that moment
};

class World {
public:
    // The folder holds what there is at the start, a file for each package of messages: in world/ what the
    // users share, in newcomer/ what a new user has, and in folders beside it what certain users have
    // instead. In a season the folder of its name says what is different in world/.
    //
    // Without a file the world lasts as long as this. With one it goes on where the last one ended that had
    // the file, and what the folder has got since then is added to it.
    explicit World(std::string startFolder, std::string_view season = "", const std::string& file = "");

    // The user of an account. Who comes for the first time is a newcomer, but the account "1" owns a grown
    // club.
    User user(const std::string& account);
    User addUser(const std::string& account, const std::string& beginning); // "newcomer", "grown"
    bool knows(const std::string& account) const;                           // user() would found nobody new
    std::vector<User> users();
    std::optional<User> find(const Value& userId); // as messages name him

    // What users share of a package: guilds, rankings, notices. Whoever asks first begins it.
    Value operator[](std::string_view package);

    // What the deed changes in all this stays only if it ends without an exception. It is in the file then,
    // so every change to a world that has one needs an attempt around it.
    Value attempt(const std::function<Value()>& deed);

    // A package of a user's records or, without an account, of those that users share: begun when there is
    // none, and kept as it was while something is attempted.
    Value open(std::string_view account, const Value& records, std::string_view package);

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
    Value oneOf(const Value& list);                     // any of them, each as often
    Value someOf(const Value& list, std::size_t count); // so many, if there are, all different

private:
    // How an owner's records were before the attempt: which packages he had, and copies of those that were
    // opened since then.
    struct Kept {
        std::string account;
        Value records, packages, opened;
        bool isNew;
    };
    Kept& keep(std::string_view account, const Value& records, bool isNew = false);
    std::vector<Database::Row> changes() const;
    void undo();

    Value patterns(const std::string& beginning) const; // what stands in the folder
    Value begin(const std::string& beginning) const;    // the same, filled in
    void load(const std::string& file);
    void goOnInTime();
    void renew();

    const std::string start;
    std::unique_ptr<Database> database;
    Value people, shared;                    // by account, by package
    std::optional<std::vector<Kept>> before; // while something is attempted
};

// A field of a record, which is set to the fresh value when it isn't there yet.
Value begun(const Value& record, std::string_view field, const Value& fresh);

}
