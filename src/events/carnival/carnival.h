// What the new server's carnival has for the user on each of its days, as the server has told it. What he
// claims is written into the kept reply, from which the red dots are read.
#pragma once

#include <vector>

#include "core/value.h"

class Carnival {
public:
    Carnival();

    static constexpr int days = 7;
    Value info;  // the reply
    int reached; // the days after this one are locked

    Value day(int number) const;       // what he has claimed on it
    Value task(const Value& id) const; // how far he is; nothing when it has expired
    bool hasNews(int day) const;       // something is left to do

    struct Task {
        int id;
        Value row; // of the table `newserver_operations`
    };
    static std::vector<Task> tasks(int day, int kind); // in their order

    // He has been given these.
    static void welcome(const Value& rewards);

private:
    Value dayRecords = Value::record(), taskRecords = Value::record(); // by number and by id
};
