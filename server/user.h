// A user of the server: his records, and what nearly every request does with them.
#pragma once

#include <string>
#include <string_view>

#include "core/value.h"
#include "server/ids.h"
#include "server/refusal.h"
#include "server/world.h"

namespace server {

class User {
public:
    User(World& ownWorld, std::string ownAccount, Value ownRecords);

    World& world;
    const std::string account;
    const Value records; // by package

    // --- his records, in the shapes that the messages have
    // All of a package, as user["mail"], and a list in it. Whoever asks first begins them.
    Value operator[](std::string_view package) const;
    Value list(std::string_view package, std::string_view name) const;
    Value info() const; // his name, level, club: the user_info
    // A number for a new record of the list, such as its "mail_id". None is given twice, whatever has gone
    // meanwhile: who asks for something again must not get what has come in its place.
    double newNumber(const Value& list, std::string_view field) const;

    // --- what he has, of everything that has an id (ids.h)
    int count(int id) const; // diamonds of all kinds together, action points with those regained
    void pay(int id, int amount) const;
    void pay(int id, int amount, Refusal whenShort) const; // where the usual sentence doesn't fit
    void give(int id, int amount) const;    // refuses equipment that his store has no places for
    Value give(const Value& rewards) const; // a list of {res_id, res_val}; gives it back, for the reply
    Value giveWhatFits(const Value& rewards) const; // drops that equipment instead; gives back what has come
    Value items(bool (*wanted)(int id)) const;      // {item_info_vec}, as several pages of his bag are told
    void needsRoom(int id, int amount) const;       // refuses when his bag couldn't take so many
    int freePlaces() const;                         // in his store of equipment
    // As messages tell it: each kind of diamonds alone, action points without those that the client counts.
    int balance(int id) const;

    // --- his players
    bool owns(int id) const;                     // he has signed that one
    Value role(int id) const;                    // refuses when he hasn't
    bool isTraining(int id) const;               // tactics; he neither plays nor drinks then
    Value freeRole(int id) const;                // refuses in this case, too
    Value told(const Value& role) const;         // with the equipment and the skill that he carries
    void sign(int id) const;                     // with the stars that his card begins with
    Value lineup(std::string_view type) const;   // "kTeamAttack" and the others
    Value toldLineup(const Value& lineup) const; // with the levels of its tactics and its skill

    // --- limits
    bool hasUnlocked(int part) const;             // by his level: foundation/data/unlock_ids.h
    void needsUnlocked(int part) const;           // refuses below that level
    Value today() const;                          // a record for counts that begin anew each day
    int vipAllows(std::string_view column) const; // by the table vip_function
    // Pays diamonds for the next purchases of the day, which are counted in today().
    void buyToday(std::string_view counter, int allowed, std::string_view prices, int more = 1) const;

    // --- and the rest
    double now() const; // the server's time, in seconds as messages tell it
    void push(std::string_view message, const Value& fields) const; // see World::pushes
    void restartActionPoints() const;                               // before he is told his whole user_info

private:
    void add(int id, int amount) const;
    Value thing(int id) const; // its record in his list, begun when he has had none yet
    void addEquipment(int id, int amount) const;
    void addExperience(int amount) const;
    double regained() const;
    void setActionPoints(int points) const;
};

bool isCounted(int id); // users can have some of it

// A list of {res_id, res_val} in which each thing stands once, with all that there is of it.
Value addedUp(const Value& rewards);

// The record of a list that has the number in this field; nothing when there is none.
Value find(const Value& list, std::string_view field, double number);

// The same record, emptied when another day has begun since the last call.
Value ofToday(const Clock& clock, const Value& counts);

}
