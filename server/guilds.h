// Guilds: who is in which one, in what role, and what it has come to together.
#pragma once

#include <string_view>

#include "core/value.h"
#include "server/user.h"

namespace server {

// What a member's `position` says. An officer decides on applications, a president on everything.
namespace position {
inline constexpr int member = 1, officer = 2, president = 3;
}

class Guild {
public:
    Guild(World& world, const Value& brief);

    World& world;
    const Value brief; // its name, level and the like, without what told() counts

    Value told() const;                      // the brief as the game gets it
    Value list(std::string_view name) const; // "members", "applicants", "log", "messages"
    Value today() const;                     // a record that is emptied each day

    // --- its people: users, and those of the file start/world/rival.json. They go by their user ids.
    Value member(double id) const;             // refuses when he isn't there
    Value applicant(double id) const;          // refuses when he has thought better of it
    Value people(std::string_view name) const; // one of the two lists, with names and levels
    bool isFull() const;
    void apply(double id) const;
    void refuse(double id) const;
    void admit(double id, int position = position::member) const; // refuses when it is full
    void dismiss(double id) const;
    void promote(const Value& member, int position) const;

    // --- what happens
    // The event is the end of a row's name in the table `game_text`, as JOIN of GUILD_LOG_JOIN.
    void note(std::string_view event, double by = 0, double to = 0) const;
    void write(std::string_view list, const Value& entry) const; // "log" or "messages": the oldest make room
    void sponsor(const Value& member, int tier, double time) const; // he has given what the tier costs

private:
    void addExperience(int amount) const;
};

Value guilds(World& world);                 // the briefs of all
Guild guildOf(World& world, double number); // refuses when there is none
Guild ownGuild(const User& user);           // refuses when he is in none
void close(const Guild& guild);

// Guilds show what a member has done within seven days. In the user's "association" stand lists of it, his
// "challenges" and "contribution".
void countForWeek(const Value& deeds, double time, int amount);

}
