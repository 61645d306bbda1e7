// Who buys the fund is paid it back several times over, as he rises.
#include "foundation/data/event_ids.h"
#include "server/events.h"
#include "server/handlers.h"
#include "server/tables.h"

namespace server {

namespace {

// Added to the user's own purchase, so the total shown is 1342 before he buys and 1343 after.
constexpr int othersWhoBought = 1342;
constexpr std::string_view bought = "open_foundation", taken = "fund_get_status";

// The whole fund is one row. In "level", "item" and "num" it holds lists with one entry for each
// payment, and these must be equally long.
Value row(std::string_view column)
{
    return table("operations_foundation")[1][column];
}

int payments()
{
    return int(row("level").size());
}

// Says only that he has bought and has the level, not whether the payment was taken already;
// hasReward asks for that separately. The payment must be between 1 and payments().
bool isDue(const User& user, int payment)
{
    return user["activity"][bought].integer() > 0
        && user.info()["level"].integer() >= row("level").at(std::size_t(payment)).integer();
}

// Everything that can be refused for his state is asked before he pays. The mark set after paying
// makes a second purchase fail.
Value buy(const User& user, const Value&)
{
    needsEvent(user, event_ids::fund);
    require(user["activity"][bought].integer() == 0, Refusal::goodsLimitReached);
    require(user.info()["vip_level"].integer() >= row("vip_level").integer(), Refusal::vipLevelTooLow);
    user.pay(id::diamonds, row("cost").integer());
    user["activity"].set(bought, 1);
    tellRewards(user);
    return {{taken, user["activity"][taken].integer()}};
}

Value take(const User& user, const Value& request)
{
    const int payment = fromOne(request["index"]);
    // Has to come before isDue, which uses the number as a place in the list. Index 0 of the
    // request is payment 1.
    require(payment >= 1 && payment <= payments(), Refusal::noSuchTask);
    require(isDue(user, payment), Refusal::taskIsNotDone);
    markTaken(user["activity"], taken, payment);
    const auto n = std::size_t(payment);
    user.give(amounts(row("item").at(n), row("num").at(n)));
    tellRewards(user);
    return {{taken, user["activity"][taken]}};
}

void tell(const User& user, const Value& info)
{
    const Value own = user["activity"];
    info.set(bought, own[bought].integer());
    info.set(taken, own[taken].integer());
    info.set("fund_total_num", othersWhoBought + own[bought].integer());
}

bool hasReward(const User& user)
{
    for (int payment = 1; payment <= payments(); ++payment)
        if (isDue(user, payment) && !hasTaken(user["activity"], taken, payment))
            return true;
    return false;
}

// `taken` holds one bit for each payment. With 8 payments all are taken at (1 << 8) - 1, which is
// 255.
bool isDone(const User& user)
{
    return user["activity"][taken].integer() == (1 << payments()) - 1;
}

const Handlers handlers{{"activity.BuyFoundationReq", buy}, {"activity.GetFoundationRewardReq", take}};

const Event event{{.id = event_ids::fund, .tell = tell, .hasReward = hasReward, .isDone = isDone}};

}

}
