// Calls that are due after some time, in the order of their time and then of asking.
#pragma once

#include <algorithm>
#include <functional>
#include <utility>
#include <vector>

namespace court {

class Calls {
public:
    void add(double delay, std::function<void()> call)
    {
        const double due = clock + delay;
        const auto later = std::ranges::upper_bound(calls, due, {}, &Call::due);
        calls.insert(later, {due, std::move(call)});
    }
    void pass(double seconds) { clock += seconds; }

    // The first one that is due; answers whether there was one.
    bool runNext()
    {
        if (calls.empty() || calls.front().due > clock)
            return false;
        const std::function<void()> call = std::move(calls.front().call);
        calls.erase(calls.begin());
        call();
        return true;
    }
    void clear() { calls.clear(); }

private:
    struct Call {
        double due;
        std::function<void()> call;
    };
    double clock = 0;
    std::vector<Call> calls;
};

}
