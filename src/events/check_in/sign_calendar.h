// The calendar of signing in: the user gets something on each day that he comes, and on some days twice as
// much from a certain VIP level on. Whoever reaches that level later on the same day can take the second
// share then.
#pragma once

#include <functional>
#include <vector>

#include "engine/widgets/scroll_view.h"

class SignCalendar {
public:
    // `onSigned` is called when the user has signed in, with a copy of the cell that shows what he got, and
    // with his reward.
    using Signed = std::function<void(const std::shared_ptr<Widget>& cell, const Value& reward)>;
    SignCalendar(ScrollView& ownList, Signed onSigned);
    SignCalendar(const SignCalendar&) = delete;
    SignCalendar& operator=(const SignCalendar&) = delete;

    int today() const { return todaysDay; } // counted from 1; behind the last one when all are done
    Widget* cellToSign() const;             // today's, while something can be had for it

private:
    enum class Tap { signIn, explain, nothing };
    enum class Look { plain, partly, done, doneTwice };
    struct State {
        Look look = Look::plain;
        Tap tap = Tap::signIn;
    };

    static Value daysOf(const Value& calendar);

    Value row(int day) const;
    int timesSigned(int day) const;
    State stateOf(int day, int times) const;
    void showState(int day, int times);
    void signIn(int day);
    void noteSigning(int day, int times) const;

    const Value info, days; // the kept reply, and the table of rewards
    const int vipLevel, todaysDay;
    const Signed signedIn;
    std::vector<Widget*> cells;
};
