// What the manager's requests have brought and taken, and on which days.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "server/user.h"

namespace server {

struct Flow {
    double in = 0, out = 0;
};
using Sources = std::map<std::string, std::map<int, Flow>>; // by message, then by period

class Ledger {
public:
    static constexpr int daysInPeriod = 10;

    int day = 1;

    // After each request that was granted.
    void enter(const User& user, const std::string& message, const Value& request);

    // On which days the request was granted; for one task only, if it is told. A task that has stages is paid
    // several times.
    const std::vector<int>& daysOf(const std::string& message, const Value& task = {}) const;

    std::map<int, int> held;          // by id, also fragments of players
    std::map<int, Flow> things;       // the same
    std::map<int, Sources> sourcesOf; // the same

private:
    std::map<std::string, std::vector<int>> granted;
};

}
