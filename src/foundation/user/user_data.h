// What the game knows of the user who is logged in: name, club, currencies, action points, red dots.
#pragma once

#include <optional>
#include <string>

#include "core/clock.h"
#include "core/value.h"

namespace cUserData {

// In whole seconds, by a clock that nobody sets. Action points come back by it, as on the server.
double steadyNow();

struct User {
    std::string user_name = "no name";
    int jrv_team_id = 1;      // the club, 1 to 30
    int user_portrait_id = 1; // a player, or a club

    double gem = 0, gift_gem = 0, velmor_gem = 0, velmor_gift_gem = 0; // all four are diamonds
    double gold = 0;
    double reputation = 0;
    double sanguo_token = 0;
    Value balances = Value::record(); // of all currencies by their ids, as the server last told each
    int st_buy_cnt = 0;               // how often the user has bought sanguo tokens

    double held_action_point = 0;                 // as the server last said; change it with setActionPoint
    double last_action_point = -1;                // before the last change; -1 when there was none
    double action_point = 0;                      // what the match being started costs
    double ap_start_time = double(clocks::now()); // server time
    double ap_elapse_time = 0;
    double ap_start_time_client = steadyNow(); // when the last point came back by itself

    struct ServerTime {
        double time, arrival; // the second by clocks::monotonic()
    };
    std::optional<ServerTime> server_time; // as last told; ask serverNow()

    std::string game_server_ip;
    Value game_server_port = "";
    std::string user_token;

    bool mail_flag = false, achievement_flag = false, task_flag = false; // red dots
    bool bag_flag = false;                                               // the equipment store is full

    // When something free is due, in server time.
    double draw_card_time = 0;
    double limit_card_time = 0;
    double drink_recv_time = -1; // -1 when no time has arrived

    Value user_tactics_inuse = Value::record();       // by tactic id
    Value user_tactics_list = Value::record();        // those of the team, by tactic id
    int user_skill_id = 0;                            // the strategist's
    Value level_sanguo_unlock_dict = Value::record(); // stars by stage id
};

User& user();
void reset();
void initFlag();       // no red dots
bool isOnTestServer(); // of the makers: the game server stands in their own network

double diamonds();            // of all four kinds, as the user sees them
double balance(int currency); // by its id, also of those that only some shops take

// What time it is on the server, in whole seconds: what it has last told, and the time that has passed since,
// also while the device slept. It doesn't matter how the device's clock is set, or whether somebody sets it.
double serverNow();
void setServerTime(double now); // as the server has just told it; before that the device's time must do

double getActionPoint();
// Points come back at fixed intervals. With `realign`, those that have passed are done with, and only the
// present one counts towards the next point.
void setActionPoint(double points, bool realign = false);
double getAPRecoved();       // how many points have come back since
double getLastActionPoint(); // before the match, minus what it cost; that cost is then forgotten

std::string clubLogo(const Value& club, bool battle = false); // a file; matches have their own

}
