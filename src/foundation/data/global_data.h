// The game's design tables: players, clubs, items, stages, prices, texts. Each is there under its name, as in
// global_data::player_data["100001"]["name"]; rows are shared, and some screens add fields to them.
#pragma once

#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>

#include "core/value.h"
#include "foundation/data/table_fields.h"

namespace global_data {

// --- more names for some tables, and data that is derived from them
inline const Value& activeSkill_data = state.fields[DATA::active_skill];
inline const Value& passiveSkill_data = state.fields[DATA::passive_skill];
inline const Value& passiveSkill_upgrade_data = state.fields[DATA::passive_skill_up];
inline const Value& pve_jrv_data = state.fields[DATA::jrv_stage];
inline const Value& all_club_data = state.fields[DATA::club];
inline const Value& all_tactics = state.fields[DATA::tactics];
inline const Value& all_star = state.fields[DATA::allstar];
inline const Value& pve_sanguo_stage = state.fields[DATA::sanguo_stage];
inline const Value& pve_sanguo_stage_config = state.fields[DATA::sanguo_stage_config];
inline const Value& general_player_mapping_data = state.fields[DATA::general_player_map];
inline const Value& error_code = state.fields[DATA::result];
inline const Value& salary = state.fields[DATA::salarycap];
inline const Value& activitie_mode = state.fields[DATA::limit_time];

inline const std::array<Value, 7>& all_formation_data = state.all_formation_data; // 1 to 6
inline const Value& player_only_data = state.player_only_data; // without those of the campaigns
inline const Value& player_general_mapping_data = state.player_general_mapping_data; // card to general
inline Value& game_servers = state.game_servers;

// --- the columns of a player's attributes
using Keys = std::array<std::string_view, 10>;
inline constexpr Keys all_player_property_keys{
    "dunk", "disturb", "pass", "point2", "point3", "dribble", "rebound", "steal", "block", "max_speed"};

// --- prices and pictures
// The price of the n-th purchase. Beyond the table's last row it is the highest price in the table.
double diamondBuyingCost(double n, const Value& priceTable);

// Some rows have a list of levels in `str_lv`, and parallel lists in other columns. Answers what such a
// column has for a level; nothing for levels that aren't listed.
enum class Listed { first, last }; // when a level is listed twice
Value atLevel(const Value& row, std::string_view column, double level, Listed counts = Listed::first);

std::string_view getCurrencyIconByType(double type);
int convertTacticsID(int tacticsId);           // the tactic whose icon is shown for this one
int convertPlayerID4LoadTexture(int playerId); // the player whose portrait is shown for this one

// --- who plays whom in the league and the elite campaign, by stage
Value data_match_schedule();
Value data_jingying_match_schedule();

// Takes forbidden words out of a text. If there are any, the rest comes back in lower case.
std::string withoutForbiddenWords(const std::string& text);

// --- start-up and updates

// A table is missing without which the game cannot go on. The text is meant for the user.
struct MissingTable : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// Loads everything, again when it was loaded before: every table is a new one then. When it throws
// MissingTable, what was loaded before stays.
void load();
bool loaded();

// One stored table by its file name, "shop.txt"; nothing when it is missing or damaged.
Value load_datafile(const std::string& fileName);

// The tables of the match simulation. They are exactly as in the files, so that matches come out the same on
// every device.
std::shared_ptr<const simulation::Tables> matchTables();

}
