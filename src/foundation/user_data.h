// What the game knows of the user who is logged in: name, club, currencies, action points, red dots.
#pragma once

#include <string>

#include "core/clock.h"
#include "core/value.h"

namespace cUserData {

// Times are seconds; those of the server's clock say so.
struct User {
    std::string user_name = "no name";
    int jrv_team_id = 1;      // the club, 1 to 30
    int user_portrait_id = 1; // a player, or a club

    double gem = 0, gift_gem = 0, velmor_gem = 0, velmor_gift_gem = 0; // all four are diamonds
    double gold = 0;
    double reputation = 0;
    double sanguo_token = 0;
    int st_buy_cnt = 0; // how often such tokens were bought

    double held_action_point = 0;  // as last told by the server; written by setActionPoint only
    double last_action_point = -1; // before the last change; -1 until the first
    double action_point = 0;       // what the match being started costs
    double ap_start_time = double(clocks::now()); // server time
    double ap_elapse_time = 0;
    double ap_start_time_client = double(clocks::now()); // of the last point that came back by itself
    double client_server_time_dt = 0;                    // the device's time minus the server's

    std::string game_server_ip;
    Value game_server_port = "";
    std::string user_token;

    bool mail_flag = false, achievement_flag = false, task_flag = false, power_flag = false; // red dots
    bool bag_flag = false; // the equipment store is full

    // Server times at which something free is due, each with the server's time minus the device's when it
    // arrived.
    double draw_card_time = 0, draw_card_time_count = -1;
    double limit_card_time = 0, limit_card_time_count = -1;
    double drink_recv_time = -1, drink_recv_time_count = -1; // -1 until a time has arrived

    Value user_tactics_inuse = Value::record();       // by tactic id
    Value user_tactics_list = Value::record();        // those of the team, by tactic id
    int user_skill_id = 0;                            // the strategist's
    Value level_sanguo_unlock_dict = Value::record(); // stars by stage id
};

User& user();
void reset();
void initFlag(); // no red dots

double diamonds(); // of all four kinds, as the user sees them

double getActionPoint();
// With `realign`, the clock moves on by the whole intervals that have passed, so that only the unfinished one
// counts towards the next point.
void setActionPoint(double points, bool realign = false);
double getAPRecoved();       // what has come back by itself since
double getLastActionPoint(); // before the match, its cost taken off; the cost is then forgotten

struct Portrait {
    std::string picture;
    bool frame; // of a sheet, else a file
};
Portrait getPortraitIconNameAndTextureType(const Value& id, bool battle = false);

}
