// The events that run for a time, by their ids (foundation/data/event_ids.h). Each has a file in handlers/,
// where it is announced; being there is enough for it to take part:
//
//     const Event event{{.id = event_ids::fund, .tell = tellFund, .hasReward = hasFundReward}};
//
// Which of them take place stands in start/world/activity.json, and calendar.h knows when.
#pragma once

#include <string_view>

#include "server/user.h"

namespace server {

struct EventRules {
    int id;
    // What activity.ActivityInfoRes says of it.
    void (*tell)(const User& user, const Value& info) = nullptr;
    // Something can be claimed: the town's button has a red dot.
    bool (*hasReward)(const User& user) = nullptr;
    // He can no longer take part, though others can.
    bool (*isOver)(const User& user) = nullptr;
    // He has had all that there is. The event is over for him from the next day on; until then its page says
    // what he has had.
    bool (*isDone)(const User& user) = nullptr;
    // For events that the game asks about by their id: the activity_info, and a reward, of which the list of
    // {res_id, res_val} is given back.
    Value (*describe)(const User& user) = nullptr;
    Value (*take)(const User& user, const Value& request) = nullptr;
};

struct Event {
    explicit Event(const EventRules& rules);
};

bool isOn(const User& user, int event);
bool isPlanned(const User& user, int event);  // this edition has it, whether or not it runs now
void needsEvent(const User& user, int event); // refuses while it isn't on

// The thing for a season's shop that a match ("league", "elite") or a draw for diamonds ("draw") brings on
// top. None while the shop is closed, since nobody else takes it.
Value seasonsThing(const User& user, std::string_view from);

// What he has paid while the present rewards for payments run, and which of them he has taken: fields of his
// "activity" that begin anew with the next ones, whose number is the "pay_round". It is 0 between two
// seasons.
Value payRecords(const User& user);

// After each claim: the red dot of the town's button may go out, and the event may be done.
void tellRewards(const User& user);

// Gifts that are told as bits, the first as the lowest. Taking one twice is refused.
bool hasTaken(const Value& records, std::string_view field, int gift); // counted from 1
void markTaken(const Value& records, std::string_view field, int gift);

// Rewards in the rows of a table, with their things in `item_id` and `num`. Each can be taken once.
struct RowRewards {
    std::string_view table;
    Value (*taken)(const User& user); // a record that has the ids of those that he has taken
    bool (*isEarned)(const User& user, const Value& row);
    Refusal tooEarly;

    Value states(const User& user) const; // a list of {key, value}: 1 can be taken, 2 has been; no others
    bool canTakeAny(const User& user) const;
    Value take(const User& user, const Value& id) const;
};

int daysSince(const User& user, const Value& time); // 0 on the same day
int daysSinceCreation(const User& user);            // of his account

}
