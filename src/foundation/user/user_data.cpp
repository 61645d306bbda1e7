/*
 * Keeps one shared User record and works out times, balances and action points from it. Two clocks
 * are in play: server time is the last told time plus what the monotonic clock has counted since,
 * while action points are reckoned by the monotonic clock alone. setActionPoint stores what the
 * server says, and getAPRecoved estimates from there what has come back, without changing
 * anything.
 */
#include "foundation/user/user_data.h"

#include <algorithm>
#include <cmath>
#include <cstdint>

#include <arpa/inet.h>

#include "core/log.h"
#include "core/text.h"
#include "foundation/data/global_data.h"

namespace {

double initial(std::string_view name)
{
    return global_data::initial[name]["value"].number();
}

}

namespace cUserData {

User& user()
{
    static User& user = *new User;
    return user;
}

void reset()
{
    // A new record also starts the action point clock at the present moment and drops the told
    // server time, so serverNow falls back on the device's clock.
    user() = {};
}

void initFlag()
{
    user().mail_flag = user().achievement_flag = user().task_flag = user().bag_flag = false;
}

bool isOnTestServer()
{
    in_addr address{};
    // Only a dotted IPv4 address can be read here; a host name or an empty text gives false.
    if (inet_pton(AF_INET, user().game_server_ip.c_str(), &address) != 1)
        return false;
    // The address arrives in network byte order, and the shifts below need the first number in the
    // highest bits.
    const std::uint32_t ip = ntohl(address.s_addr);
    return ip >> 24 == 10 || ip >> 20 == 0xac1 || ip >> 16 == 0xc0a8; // 10.*, 172.16.* to 172.31.*, 192.168.*
}

double diamonds()
{
    return user().gem + user().gift_gem + user().velmor_gem + user().velmor_gift_gem;
}

double balance(int currency)
{
    constexpr int ofGold = 1, ofDiamonds = 2;
    if (currency == ofGold)
        return user().gold;
    return currency == ofDiamonds ? diamonds() : user().balances[currency].number();
}

double steadyNow()
{
    return std::floor(clocks::monotonic());
}

double serverNow()
{
    constexpr double exactness = 1e-6; // of the clock: a whole second must not count as a little less
    const auto& told = user().server_time;
    // Told 1000 at 50.3, the time at 52.3 must be 1002, even if the subtraction yields 1.9999999.
    return told ? told->time + std::floor(clocks::monotonic() - told->arrival + exactness)
                : double(clocks::now());
}

void setServerTime(double now)
{
    user().server_time = {now, clocks::monotonic()};
}

double getActionPoint()
{
    return user().held_action_point;
}

void setActionPoint(double points, bool realign)
{
    const bool first = user().last_action_point == -1;
    // Must come before the held points are overwritten. The first time there is nothing earlier,
    // so both become equal and no change shows.
    user().last_action_point = first ? points : getActionPoint();
    user().held_action_point = points;
    if (realign) {
        const double passed = steadyNow() - user().ap_start_time_client;
        const double interval = initial("MOVE_RESTORE_INTERVAL");
        // With an interval of 300 and 700 seconds passed, the start moves on by 600, and the
        // remaining 100 count towards the next point.
        user().ap_start_time_client += interval > 0 ? std::floor(passed / interval) * interval : 0;
    }
    logging::write(text::format(":setActionPoint , ap_start_time_client:%d ", {user().ap_start_time_client}));
}

double getAPRecoved()
{
    const double missing = initial("INIT_MOVE") - getActionPoint();
    const double interval = initial("MOVE_RESTORE_INTERVAL");
    if (missing <= 0 || interval <= 0)
        return 0;
    const double passed = steadyNow() - user().ap_start_time_client;
    // Never more than is missing. With 10 missing, 700 seconds at 1 point for each 300 give 2; the
    // check above also keeps the upper bound above 0.
    return std::clamp(std::floor(passed / interval) * initial("MOVE_RESTORE_POINT"), 0.0, missing);
}

double getLastActionPoint()
{
    // Reading clears the cost, so a second call gives the points without it taken off.
    return user().last_action_point - std::exchange(user().action_point, 0);
}

std::string clubLogo(const Value& club, bool battle)
{
    return text::format(battle ? "JRV-Battle-LOGO-%d-ip.png" : "JRV-Newbie-LOGO-%d-ip.png", {club.number()});
}

}
