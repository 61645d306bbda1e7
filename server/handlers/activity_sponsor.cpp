// A sponsor prepares some gold when the user first gets in touch with him, and hands over twice as much when
// he does so again on a later day.
#include "foundation/data/event_ids.h"
#include "server/events.h"
#include "server/handlers.h"

namespace server {

namespace {

constexpr int handedOver = 200'000;
constexpr std::string_view times = "click_sponsor_times", last = "click_time";

bool canContact(const User& user)
{
    return user["activity"][times].integer() < 2 && !user.today()["sponsor_contacted"];
}

Value contact(const User& user, const Value&)
{
    needsEvent(user, event_ids::sponsor);
    require(canContact(user), Refusal::rewardIsTaken);
    const Value records = user["activity"];
    records.set(times, records[times].integer() + 1);
    records.set(last, user.world.clock.now());
    user.today().set("sponsor_contacted", true);
    if (records[times] == Value(2))
        user.give(id::gold, handedOver);
    tellRewards(user);
    return {{"times", records[times]}, {"click_time", records[last]}};
}

void tell(const User& user, const Value& info)
{
    info.set(times, user["activity"][times].integer());
    info.set(last, user["activity"][last].number());
}

bool isDone(const User& user)
{
    return user["activity"][times].integer() >= 2;
}

const Handlers handlers{{"activity.ContactSponsorReq", contact}};

const Event event{{.id = event_ids::sponsor, .tell = tell, .hasReward = canContact, .isDone = isDone}};

}

}
