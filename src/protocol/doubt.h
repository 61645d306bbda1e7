// What the server has told of the user is in doubt when a request that changes something wasn't answered, and
// when another day has begun there. It is then asked for anew before he can change anything again.
#pragma once

#include <map>
#include <set>
#include <string>
#include <string_view>

#include "core/frames.h"

namespace cNetwork {

// False from when a request wasn't answered until its handler has ended: whatever else the handler sends
// fails at once. So who goes on after a refusal needn't wait again, but shouldn't take silence for one.
bool isAnswering();
// For who repeats by himself what wasn't answered, as paid orders are.
void tryAgain();

class Doubt {
public:
    // The user has asked for this, so some screen goes by the answer. Other requests aren't remembered.
    void remember(std::string_view request, const std::string& frame);

    void raise() { exists = true; }
    bool isOpen() const { return exists && !known.empty(); }

    std::string questions() const;       // the frames that ask for all of it
    void ask();                          // they have been sent
    void askAgain() { missing.clear(); } // the connection that would have brought the answers is lost
    bool isAsked() const { return !missing.empty(); }
    bool isOverdue() const; // some have come, and the others have had their time
    // No more is waited for now. What stays unanswered twice, while others are answered, isn't asked again.
    void giveUp();
    bool waitsFor(const std::string& reply) const { return missing.contains(reply); }
    bool ends(const frames::Message& answer); // with this one all have come

private:
    struct Question {
        std::string frame; // that has asked it
        int silences = 0;  // how often in a row it hasn't been answered
    };
    bool isServerSilent() const { return missing.size() == known.size(); }

    bool exists = false;
    std::map<std::string, Question> known; // by reply
    std::set<std::string> missing;         // replies that are still to come
    double asked = 0;                      // when, by the clock that is never set back
};

}
